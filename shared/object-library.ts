// The door of the object library for everybody outside `shared`.
export * from './object-library-categories';
export * from './object-library-definitions';
export * from './object-library-ids';
export * from './object-library-tools';
export { OBJECT_COLLECTIONS, OBJECT_REGISTRY_VERSION } from './object-registry-data';
