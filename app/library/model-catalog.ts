export {
  assignModel,
  categoryModels,
  MODEL_CATEGORIES,
  modelDescriptor,
  selectedModel,
} from '../../shared/object-library';
