import { join } from 'node:path';

/** Where the build puts the files of the prepared objects, each under its path in the registry. */
export const OBJECT_FILES = join(import.meta.dirname, '../../.cache/objects');
/** In that folder: the registry's record of every file, and what is written when a build is complete. */
export const FILE_LIST = 'list.json';
export const BUILD_STAMP = 'stamp';
