export {
  assignModel,
  categoryModels,
  modelDescriptor,
  selectedModel,
} from '../../shared/object-library';
