import { join } from 'node:path';

/** Where the build puts the files of the prepared objects, each under its path in the registry. */
export const OBJECT_FILES = join(import.meta.dirname, '../.cache/objects');
