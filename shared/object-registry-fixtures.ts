/*
 * Builds registry entries from little more than an id and a kind, and exports them under the names
 * that the object library imports, so that a test can load this module instead of the registry
 * data. The resource list describes files for the table and the card model only, with sizes and
 * types derived from their paths.
 */
import type { ObjectCollection, ObjectModel, ResourceFile } from './object-registry';

// A registry of four models, for tests that must not depend on how the real objects are drawn.

const sourceHash = 'a'.repeat(64);

/**
 * The id must end in a dash and two digits, because both the collection and the number are cut
 * from it: atelier-tables-01 gives atelier-tables and 1. isPreparedObject expects the same
 * collection and this renderer. The defaults are read from the settings, so the two cannot
 * disagree.
 */
function model(id: string, kind: string, settings: ObjectModel['configSchema'] = {}): ObjectModel {
  const collection = id.slice(0, -3);
  return {
    id,
    value: id,
    kind,
    category: kind,
    collection,
    sourceModel: Number(id.slice(-2)),
    name: id,
    description: '',
    style: 'Simple',
    classification: { category: 'Simple' },
    materials: [],
    palettes: [{ primary: '#112233', accent: '#445566' }],
    sourceHash,
    renderer: 'procedural-collections-v1',
    thumbnail: `previews/${id}.webp`,
    presentation: { native: true, offlineAfterDownload: true, classicFacesInGame: false, cameraPresets: {} },
    resourceRefs: [`runtime/${collection}.js`, `previews/${id}.webp`],
    provenance: {
      sourceFile: '',
      sha256: sourceHash,
      sourceModel: 1,
      sourcePriceReference: null,
      pricesAreNotLive: true,
    },
    configSchema: settings,
    defaults: Object.fromEntries(Object.entries(settings).map(([key, tool]) => [key, tool.default])),
    sourceTools: {},
    presentationCommands: [],
  };
}

/**
 * The table and the card model share this one object, so a test that changed it would affect both.
 */
const exposure = {
  exposure: {
    type: 'number',
    label: 'Exposition',
    scope: 'renderer',
    min: 0.4,
    max: 1.8,
    step: 0.01,
    default: 1.12,
  },
} as const;

export const OBJECT_REGISTRY_VERSION = 2;
/**
 * May be empty, but must exist, because the library re-exports it along with the version.
 */
export const OBJECT_COLLECTIONS: ObjectCollection[] = [];
export const OBJECT_MODELS: ObjectModel[] = [
  model('atelier-tables-01', 'table', exposure),
  model('atelier-seats-06', 'furniture'),
  model('atelier-cards-25', 'cards', exposure),
  model('atelier-horizons-03', 'plant'),
];

/** Every file holds its own path as text. */
const FILES = [
  ['runtime/atelier-tables.js', '8dc07ca7073f039c51a37782b070daa2b1c0ae192e304cb570a2bd90e9a734c0'],
  ['runtime/atelier-cards.js', '9fead8de57f171d226661979aee3fcd044a6c1997e53e5dafcc3e3984ec1f138'],
  ['previews/atelier-tables-01.webp', '7c035ab8908794fb69dd2f78b6777dc54cdff385e12d895a8c04ea1ab4c4e78f'],
  ['previews/atelier-cards-25.webp', '47bce99b84e3aa23b58078658558bcb6c535a36aed8021a32a6c9c861742fce4'],
] as const;

/**
 * As each file contains just its path in plain ASCII, the length of the path is also the size in
 * bytes: 25 for runtime/atelier-tables.js. A changed path therefore needs a new digest in the list
 * above.
 */
export const OBJECT_RESOURCE_FILES: ResourceFile[] = FILES.map(([path, sha256]) => ({
  path,
  mime: path.endsWith('.js') ? 'text/javascript' : 'image/webp',
  sha256,
  bytes: path.length,
}));
