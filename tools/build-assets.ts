import { buildObjects } from './objects/build';
import { buildSounds } from './sounds/build';

/** Makes what the page needs and what code makes quickly and always alike; none of it is committed. */
await Promise.all([buildSounds(), buildObjects()]);
