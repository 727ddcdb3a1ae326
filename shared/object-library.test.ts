/*
 * Checks the object library together with the placement of objects in a salon. The older pieces
 * come from the real lists, while the prepared models come from the four fixtures. The definitions
 * are built once when the module loads and are shared by the tests, which only read them; the
 * tests that change a salon or read one use plain objects made here.
 */
import { describe, expect, test, vi } from 'vitest';
import { normalizeDecorLayout, placementSlots } from './decor-placement';
import {
  assignModel,
  categoryModels,
  effectiveTools,
  normalizedToolValue,
  normalizeModelSettings,
  objectDefinitions,
  salonModelIds,
  selectedModel,
} from './object-library';
import type { LibraryItem, ObjectTool } from './object-registry';

// Vitest hoists this call above the imports, so the library already sees the fixtures when the
// definitions below are built.
vi.mock('./object-registry-data', () => import('./object-registry-fixtures'));

const definitions = new Map(objectDefinitions().map((definition) => [definition.id, definition]));
/**
 * Has the interactive tools: exposure from 0.5 to 2 starting at 1.2, and env from 0 to 2.5
 * starting at 1.35. The expectations below depend on these numbers.
 */
const studioTable = definitions.get('table-interactive-zen')!;

/**
 * Unless overridden, a number without bounds whose default is 100.
 */
const tool = (fields: Partial<ObjectTool>): ObjectTool => ({
  type: 'number',
  label: '',
  scope: 'object',
  default: 100,
  ...fields,
});

test('every older object has a definition: tables, rows, tiers and the rest of the catalogue', () => {
  const older = [...definitions.values()].filter((definition) => definition.legacy);
  // Tables, rows, tiers and other catalogue pieces, in the order of the title. Choices of none are
  // not counted, but adding or removing an older piece changes the sum.
  expect(older).toHaveLength(10 + 37 + 5 + 26);
  // The defaults follow from the first entry of each choice list and the initial value of the
  // number.
  expect(definitions.get('cards-tier_2_standard')).toMatchObject({
    value: 'tier_2_standard',
    productId: 'korvane.cards.tier_2_standard',
    defaults: { mode: 'deck', spec: 'spec_joker_red', open: 35 },
  });
  expect(definitions.get('mascot-mint')).toMatchObject({
    selectable: true,
    thumbnail: 'assets/card-mascot-mint.webp',
    configSchema: {},
  });
});

/**
 * The default of 100 differs from both bounds, which tells a fallback from a clamped value.
 */
const bounds = tool({ min: 65, max: 140 });
const color = tool({ type: 'color', default: '#ffffff' });
/**
 * The default is 0, so a check for truthiness in place of equality would show up.
 */
const choices = tool({
  type: 'choice',
  default: 0,
  choices: [0, 1, 2].map((value) => ({ value, label: '' })),
});

// Columns: case name, tool, value given, value expected.
test.each([
  ['below the range', bounds, 3, 65],
  ['a number as text', bounds, '80', 100],
  ['capitals in a colour', color, '#AABBCC', '#aabbcc'],
  ['a short colour', color, '#abc', '#ffffff'],
  ['a choice', choices, 1, 1],
  ['a choice as text', choices, '1', 0],
])('a tool value: %s', (_, of, value, expected) => {
  expect(normalizedToolValue(of, value)).toBe(expected);
});

describe('a publication narrows tools', () => {
  test('within what the model offers', () => {
    const tools = effectiveTools(studioTable, {
      exposure: { max: 1.5 },
      env: { min: 1.5 },
      cameraPreset: { choices: ['room', 'top'] },
      particles: { allowed: false, default: false },
      recenter: { allowed: false },
    });
    expect(tools.exposure).toMatchObject({ min: 0.5, max: 1.5, default: 1.2 });
    // The default of 1.35 falls below the new minimum and is raised to it.
    expect(tools.env).toMatchObject({ min: 1.5, default: 1.5 });
    // The choices return to the model's order, and since "orbit" is gone the first one left
    // becomes the default.
    expect(tools.cameraPreset).toMatchObject({
      default: 'top',
      choices: [
        { value: 'top', label: 'top' },
        { value: 'room', label: 'room' },
      ],
    });
    expect(tools.recenter).toMatchObject({ type: 'command', allowed: false });
    // Three cases at once: a forbidden tool, a number above the narrowed maximum and a key that is
    // no setting.
    const settings = normalizeModelSettings(studioTable, { particles: true, exposure: 9, other: 1 }, tools);
    expect(settings).toMatchObject({ particles: false, exposure: 1.5 });
    // Commands such as recenter must not turn up among the settings.
    expect(Object.keys(settings)).toEqual(Object.keys(studioTable.configSchema));
  });

  // Each row breaks one rule and expects that rule's own message, so the order of the checks
  // matters too. The last row passes the bound check with a maximum of 1 and fails only because
  // 1.2 lies above it.
  test.each([
    [[], 'Les réglages des outils sont invalides.'],
    [{ toString: {} }, 'Outil inconnu : toString'],
    [{ env: 3 }, 'Réglage d’outil invalide : env'],
    [{ recenter: { default: true } }, 'Propriété d’outil non modifiable : default'],
    [{ env: { allowed: 1 } }, 'Autorisation d’outil invalide.'],
    [{ particles: { min: 0 } }, 'Limite d’outil invalide.'],
    [{ exposure: { max: 3 } }, 'Une limite ne peut pas dépasser celle du modèle original.'],
    [{ exposure: { min: 1.5, max: 1 } }, 'La limite minimale dépasse la limite maximale.'],
    [{ cameraPreset: { choices: [] } }, 'Choix d’outil invalides.'],
    [{ cameraPreset: { choices: ['moon'] } }, 'Un choix ne fait pas partie du modèle original.'],
    [{ exposure: { max: 1, default: 1.2 } }, 'Valeur par défaut hors des limites : exposure'],
  ])('and refuses %j', (overrides, message) => {
    expect(() => effectiveTools(studioTable, overrides)).toThrow(
      expect.objectContaining({ message, status: 400 }),
    );
  });
});

test('a category offers its choices, and puts them into a salon', () => {
  // The choice of none comes after the models, and for the interior its value is "studio".
  expect(categoryModels('interior').at(-1)).toMatchObject({ value: 'studio', none: true });
  expect(categoryModels('table').some((choice) => choice.none)).toBe(false);

  const salon: Record<string, unknown> = { decorations: ['plant', 'vase'] };
  // The plant stands there without a recorded model, so its default is reported.
  expect(selectedModel(salon, 'plant')).toBe('terracotta');
  expect(assignModel(salon, 'plant', 'ceramic')).toBe(true);
  expect(assignModel(salon, 'vase', 'none')).toBe(true);
  // Courtyard sets the night, and the "none" that follows leaves it, hence the timeOfDay expected
  // at the end.
  expect(assignModel(salon, 'exterior', 'courtyard')).toBe(true);
  expect(assignModel(salon, 'exterior', 'none')).toBe(true);
  expect(assignModel(salon, 'carpet', 'gold')).toBe(false);
  // The context offers this item, but its category is not among the known ones.
  const unheardOf = { id: 'atelier-horizons-99', value: 'atelier-horizons-99', category: 'aquarium' };
  const context = { items: [unheardOf as LibraryItem] };
  expect(assignModel(salon, 'aquarium', unheardOf.value, context), 'from a newer server').toBe(false);
  expect(salon).toEqual({
    decorations: ['plant'],
    decorModels: { plant: 'ceramic' },
    exterior: 'none',
    timeOfDay: 'night',
  });
});

/**
 * Sconces have no model, and only one of the two seats has its own style, so the fallbacks are
 * exercised as well.
 */
const furnished = {
  table: 'atelier-tables-01',
  chair: 'chair-club',
  cardBack: 'tier_3_epic',
  interior: 'studio',
  furniture: 'oak',
  carpet: 'jute',
  seatCount: 2,
  seatStyles: { 'seat-1': 'atelier-seats-06' },
  objects: ['object-lamp'],
  decorations: ['sconces', 'plant'],
  decorModels: { plant: 'ceramic' },
};

test('a salon names the objects it uses and the places they stand at', () => {
  // The order is that of salonModelIds: catalogue fields, card back, room fields, objects,
  // decorations, seat styles. The studio interior and the sconces without a model add nothing.
  expect(salonModelIds(furnished)).toEqual([
    ...['atelier-tables-01', 'chair-club', 'cards-tier_3_epic', 'furniture-oak', 'carpet-jute'],
    ...['object-lamp', 'plant-ceramic', 'atelier-seats-06'],
  ]);
  // Here the sconces do count, with their default model and at two places. Seat 0 falls back to
  // the salon's furniture, while seat 1 keeps its own style.
  expect(placementSlots(furnished)).toEqual({
    table: 'atelier-tables-01',
    'seat-0': 'furniture-oak',
    'seat-1': 'atelier-seats-06',
    'object-lamp': 'object-lamp',
    'decor-sconces': 'sconces-brass',
    'decor-sconces-1': 'sconces-brass',
    'decor-plant': 'plant-ceramic',
    carpet: 'carpet-jute',
  });
});

test('a recorded position holds while the same model stands there', () => {
  // All three numbers are out of range: they are expected back as 1, -1 and one full turn.
  const place = { u: 3, v: -7, rotation: 10 };
  // The carpet was recorded for wool but jute lies there, and the plant has a coordinate given as
  // text, so both are dropped.
  const items = {
    'seat-0': { modelId: 'furniture-oak', ...place },
    carpet: { modelId: 'carpet-wool', ...place },
    'decor-plant': { modelId: 'plant-ceramic', ...place, u: '0' },
  };
  expect(normalizeDecorLayout({ version: 1, items }, furnished).items).toEqual({
    'seat-0': { modelId: 'furniture-oak', u: 1, v: -1, rotation: 2 * Math.PI },
  });
  // Another version discards every position and yields an empty layout of version 1.
  expect(normalizeDecorLayout({ version: 2, items }, furnished)).toEqual({ version: 1, items: {} });
});
