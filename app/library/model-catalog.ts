export {
  assignModel,
  categoryById,
  categoryModels,
  MODEL_CATEGORIES,
  modelDescriptor,
  selectedModel,
} from '../../shared/object-library';
