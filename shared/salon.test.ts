/*
 * Tests normalizeSalon from three sides: single fields of a record, the rights and library that
 * limit a choice, and the promise that a normalised salon passes through again unchanged. The
 * tables of cases compare only the fields they name, whereas the last test compares whole results
 * as text. Two helpers make the surroundings: one a library context, the other a list of rights.
 */
import { describe, expect, test, vi } from 'vitest';
import { catalogTokens } from './cosmetic-access';
import { effectiveTools, objectDefinitions } from './object-library';
import type { Availability, LibraryItem } from './object-registry';
import { DEFAULT_SALON, normalizeSalon } from './salon';

// Vitest lifts this call above the imports, so the modules under test already load the fixtures in
// place of the registry data.
vi.mock('./object-registry-data', () => import('./object-registry-fixtures'));

/**
 * A library in which each definition is published and free, save for the ids whose availability
 * the argument overrides.
 */
const library = (withdrawn: Record<string, Availability> = {}) => ({
  items: objectDefinitions().map(
    (definition): LibraryItem => ({
      ...definition,
      published: true,
      publicationStatus: 'published',
      availability: withdrawn[definition.id] ?? 'free',
      tools: effectiveTools(definition),
    }),
  ),
});

/**
 * The rights that follow from a catalogue with a single entry. Lists of this kind can be joined,
 * as the tests below do by spreading them.
 */
const rule = (id: string, availability: Availability, productId = '') =>
  catalogTokens([{ id, availability, productId }]);

// toEqual also fails on an extra key that holds a value, so this pins down the whole shape of a
// salon made without a library.
test('an empty record becomes the default salon', () => {
  expect(normalizeSalon({})).toEqual({
    ...DEFAULT_SALON,
    cardBack: 'back-classic',
    positions3d: {},
    decorLayout: { version: 1, items: {} },
  });
});

// toMatchObject lets further keys pass in objects but wants arrays to match in full, so the
// decorations row also proves that the second plant and the sofa are gone. Lighting shows the two
// ways a number can go: 10 is raised to the lower bound 25, while the text '70' is no number and
// yields the default 65.
test.each([
  ['numbers are brought into their range', { lighting: 10 }, { lighting: 25 }],
  ['a number written as text is none', { lighting: '70' }, { lighting: 65 }],
  ['only four seat counts exist', { seatCount: 3 }, { seatCount: 4 }],
  ['a colour has six digits', { feltColor: '#12345' }, { feltColor: '' }],
  ['old saves name a tier', { cardTier: 'tier_2_standard' }, { cardBack: 'tier_2_standard' }],
  [
    'only what stands in the salon has a place',
    { placements: { 'object-lamp': {}, 'seat-19': { x: 200 }, 'seat-20': {}, deck: 4 } },
    { placements: { 'seat-19': { x: 100, y: 75, scale: 100 } } },
  ],
  [
    'a camera needs both of its points',
    { camera3d: { position: [0, 20, 1], target: [1, 2, 9] } },
    { camera3d: { position: [0, 13, 1], target: [1, 2, 6] } },
  ],
  ['decorations stand once', { decorations: ['plant', 'plant', 'sofa'] }, { decorations: ['plant'] }],
  [
    'each collection of tables has its own light',
    { tableTuning: { 'table-interactive-zen': { bump: 5, normal: 1 }, 'table-ruby': { env: 1 } } },
    { tableTuning: { 'table-interactive-zen': { bump: 2 } } },
  ],
  ['a prepared model needs a known library', { table: 'atelier-tables-01' }, { table: DEFAULT_SALON.table }],
])('%s', (_, input, expected) => {
  expect(normalizeSalon(input)).toMatchObject(expected);
});

describe('rights', () => {
  // The product id given here is the very text that the second row adds to the rights, which turns
  // the same chair from refused to kept.
  const royal = rule('chair-royal', 'premium', 'korvane.chair.royal');

  test.each([
    ['what is not bought gives way', { chair: 'chair-royal' }, royal, { chair: 'chair-club' }],
    [
      'what is bought stays',
      { chair: 'chair-royal' },
      [...royal, 'korvane.chair.royal'],
      { chair: 'chair-royal' },
    ],
    ['room parts too', { furniture: 'oak' }, rule('furniture-oak', 'premium', 'x'), { furniture: 'none' }],
    ['and decorations', { decorations: ['vase'] }, rule('vase-ceramic', 'blocked'), { decorations: [] }],
  ])('%s', (_, input, rights, expected) => {
    expect(normalizeSalon(input, rights)).toMatchObject(expected);
  });

  test('a known library brings its prepared models, and takes them away', () => {
    const salon = {
      table: 'atelier-tables-01',
      cardBack: 'atelier-cards-25',
      seatStyles: { 'seat-1': 'atelier-seats-06' },
      decorations: ['plant'],
      decorModels: { plant: 'atelier-horizons-03' },
      modelSettings: { 'atelier-tables-01': { exposure: 9 } },
    };
    // Everything but the exposure has to survive as it was put in; the 9 is brought down to 1.8.
    expect(normalizeSalon(salon, [], library())).toMatchObject({
      ...salon,
      modelSettings: { 'atelier-tables-01': { exposure: 1.8 } },
    });
    // Withdrawing a decoration's model costs only the model: the plant stays in the list, while
    // decorModels loses its entry. The table has to fall back to the default.
    const without = library({ 'atelier-tables-01': 'removed', 'atelier-horizons-03': 'blocked' });
    expect(normalizeSalon(salon, [], without)).toMatchObject({
      table: DEFAULT_SALON.table,
      cardBack: 'atelier-cards-25',
      decorations: ['plant'],
      decorModels: {},
    });
  });
});

/** A salon that uses everything, in part beyond what is allowed. */
const crowded = {
  table: 'table-interactive-zen',
  cardBack: 'tier_3_epic',
  cardTier: 'tier_2_standard',
  chair: 'chair-royal',
  seatCount: 6,
  objects: ['object-lamp', 'object-robot', 'object-lamp'],
  placements: { table: { x: 1, y: 2, scale: 3 }, 'object-lamp': { x: 400 }, 'seat-3': {} },
  positions3d: { mascot: { x: 9, rotation: 9 }, 'seat-2': { z: -2 } },
  seatStyles: { 'seat-0': 'atelier-seats-06', 'seat-4': 'chair-club' },
  camera3d: { position: [1, 2, 30], target: [0, 0, 0] },
  interior: 'walnut',
  furniture: 'oak',
  carpet: 'jute',
  decorations: ['sconces', 'plant', 'books'],
  decorModels: { sconces: 'modern', plant: 'atelier-horizons-03', vase: 'glass' },
  tableTuning: { 'table-interactive-zen': { env: 9 }, 'table-signature-cyber': { bloom: 1 } },
  tableEffects: { 'table-interactive-casino': { sockets: true, wireframe: 1 } },
  modelSettings: { 'atelier-cards-25': { exposure: 0 }, 'plant-basket': { scale: 70 }, unknown: {} },
  decorLayout: {
    version: 1,
    items: {
      'seat-0': { modelId: 'atelier-seats-06', u: 3, v: 0.5, rotation: 9 },
      'decor-sconces-1': { modelId: 'sconces-modern', u: 0, v: -1, rotation: 0 },
      carpet: { modelId: 'carpet-wool', u: 0, v: 0, rotation: 0 },
    },
  },
};

test('a normalised salon comes back unchanged, whatever it was made from', () => {
  // A fixed seed yields the same sequence in each run, so a failing round can be repeated. The
  // first step gives 7 * 48271 = 337897, and random(8) would return 1 for it. The products stay
  // far below 2^53, so the arithmetic is exact.
  let seed = 7;
  const random = (below: number) => {
    seed = (seed * 48271) % 2147483647;
    return seed % below;
  };
  const any = <T>(list: readonly T[]) => list[random(list.length)]!;
  const ids = objectDefinitions().flatMap(({ id, value }) => [id, value]);
  // The 10n is a sharp probe: JSON.stringify throws on a bigint, so one that slipped into a salon
  // would fail the test at once.
  const nonsense = [null, undefined, '', 'none', 'studio', true, -0, 2.5, Number.NaN, -Infinity, 10n, [], {}];
  // About one value in eight is replaced by an id, by nonsense or by the whole crowded salon, and
  // about one key in twenty is renamed to an id. The replacement is not spoiled further, which
  // keeps the recursion finite. The outermost value can be replaced too, so the input is not
  // always a record.
  const spoil = (value: unknown): unknown => {
    if (!random(8)) return any([any(ids), any(nonsense), crowded]);
    if (Array.isArray(value)) return value.map(spoil);
    if (typeof value !== 'object' || value === null) return value;
    return Object.fromEntries(
      Object.entries(value).map(([key, entry]) => [random(20) ? key : any(ids), spoil(entry)]),
    );
  };
  const contexts = [
    undefined,
    library(),
    library({ 'table-interactive-zen': 'blocked', 'back-classic': 'removed' }),
  ];
  // Both passes of a round need the same rights and context, since a change in either may rightly
  // change the salon.
  for (let round = 0; round < 1000; round++) {
    const rights = [...rule(any(ids), 'premium', 'korvane.chair.royal'), ...rule(any(ids), 'blocked')];
    const context = any(contexts);
    const once = normalizeSalon(spoil(crowded), rights, context);
    // Comparing the text covers the order of keys as well, which toEqual would overlook.
    expect(JSON.stringify(normalizeSalon(once, rights, context))).toBe(JSON.stringify(once));
  }
});
