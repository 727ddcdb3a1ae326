/*
 * Checks the generated registry data against itself: the delivered files against the paths that
 * models, collections and fonts name, then the tools, palettes, choices and names of the models.
 * The tests share one index of the files by path. Nothing is built or read from disk here, so a
 * failure points at the data or at a count written in a test.
 */
import { expect, test } from 'vitest';
import {
  OBJECT_COLLECTIONS,
  OBJECT_MODELS,
  OBJECT_REGISTRY_VERSION,
  OBJECT_RESOURCE_FILES,
} from '../../shared/object-registry-data';

/**
 * A path that is listed twice collapses into one entry, which the comparison of sizes below turns
 * into a failure.
 */
const files = new Map(OBJECT_RESOURCE_FILES.map((file) => [file.path, file]));

test('every file that a model, a collection or a font names is delivered exactly once', () => {
  expect(OBJECT_REGISTRY_VERSION).toBe(2);
  expect(files.size).toBe(OBJECT_RESOURCE_FILES.length);
  const named = [
    ...OBJECT_MODELS.flatMap(({ resourceRefs, thumbnail }) => [...resourceRefs, thumbnail]),
    ...OBJECT_COLLECTIONS.flatMap(({ runtime, fontFaces = [] }) => [
      runtime,
      ...fontFaces.flatMap(({ path, license }) => [path, license]),
    ]),
  ];
  // Comparing whole sets works both ways: a named path without a file fails, and so does a file
  // that nothing names.
  expect(new Set(named)).toEqual(new Set(files.keys()));
  for (const { path, mime, sha256, bytes } of OBJECT_COLLECTIONS.flatMap(({ fontFaces = [] }) => fontFaces)) {
    expect(files.get(path)).toEqual({ path, mime, sha256, bytes });
  }
});

test('models take their tools from their collections, and each Horizons piece those of its kind', () => {
  const tools = (id: string) => Object.keys(OBJECT_MODELS.find((model) => model.id === id)!.configSchema);
  const [table, seat, room] = ['atelier-tables-01', 'atelier-seats-01', 'atelier-rooms-01'].map(tools);
  expect([table, seat, room, tools('atelier-cards-01')].map((keys) => keys!.length)).toEqual([8, 8, 8, 18]);
  const kinds = { 'atelier-horizons-01': table, 'atelier-horizons-05': seat, 'atelier-horizons-10': room };
  // The arrays are compared in order, so the tools must also come in the same sequence.
  for (const [id, keys] of Object.entries(kinds)) expect(tools(id)).toEqual(keys);
  for (const {
    id,
    collection,
    resourceRefs,
    palettes,
    configSchema,
    presentationCommands,
  } of OBJECT_MODELS) {
    expect(resourceRefs.slice(0, 2)).toEqual([`runtime/${collection}.js`, `previews/${id}.webp`]);
    // A model without a palette tool, or with one that lists no choices, must have exactly one
    // palette.
    expect(palettes.length).toBe(configSchema.paletteIndex?.choices?.length ?? 1);
    expect(presentationCommands.length).toBeGreaterThan(0);
  }
});

test('a choice of the card comparison shows the title of the deck that it names', () => {
  const { choices = [] } = OBJECT_MODELS.find(({ id }) => id === 'atelier-cards-01')!.configSchema
    .compareLeft!;
  const decks = OBJECT_MODELS.filter(({ kind }) => kind === 'cards');
  expect(choices).toEqual(
    decks.map(({ id, sourceModel, name }) => ({ value: sourceModel, label: `#${id.slice(-2)} ${name}` })),
  );
  // What the game table tints a back with before its picture is drawn.
  expect(decks.filter(({ palettes: [first] }) => !/^#[\da-f]{6}$/.test(String(first!.primary)))).toEqual([]);
});

test('every object has a name and a picture of its own', () => {
  expect(new Set(OBJECT_MODELS.map(({ name }) => name)).size).toBe(OBJECT_MODELS.length);
  expect(new Set(OBJECT_MODELS.map(({ thumbnail }) => files.get(thumbnail)!.sha256)).size).toBe(
    OBJECT_MODELS.length,
  );
});
