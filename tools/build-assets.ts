import { fileURLToPath } from 'node:url';
import { buildObjects } from './objects/build';
import { buildSounds } from './sounds/build';

/**
 * Makes what the page needs and what code makes quickly and always alike; none of it is committed. What is there already
 * and up to date is left alone, so everything that needs it can ask for it.
 */
export default async function buildAssets(): Promise<void> {
  await Promise.all([buildSounds(), buildObjects()]);
}

if (process.argv[1] === fileURLToPath(import.meta.url)) await buildAssets();
