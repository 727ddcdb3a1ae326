// The door of the library client: what the server publishes, and the verified files that show it.
export type { LibraryDependencies } from './library-host';
export {
  getLibraryContext,
  libraryAssumedItem,
  libraryCollections,
  libraryItems,
  libraryKnownModel,
  libraryModel,
  libraryTools,
} from './library-items';
export { initializeObjectLibrary, libraryReady, onLibraryRoute, startObjectLibrary } from './library-refresh';
export {
  ensureObjectResources,
  libraryThumbnail,
  objectModule,
  prepareLibraryThumbnail,
  thumbnailResourceURL,
} from './library-resources';
