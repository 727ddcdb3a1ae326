/*
 * Builds one uniform definition for each object, whether it is an older piece or a prepared model.
 * For an older piece, legacyObjectDefinition picks settings and commands by its studio or
 * category, lets the piece's own schema override them, and reads the defaults from the result.
 * objectDefinitions collects these in a map by id and then adds the prepared models, so a prepared
 * model replaces an older piece with the same id.
 */
import { legacyObjectItems } from './object-library-categories';
import { choiceList } from './object-library-tools';
import type {
  ObjectDefinition,
  ObjectTool,
  PresentationCommand,
  StudioTheme,
  ToolSchema,
  ToolScope,
} from './object-registry';
import { OBJECT_MODELS } from './object-registry-data';

/** A catalogue piece from before the prepared models, as the catalogue and the salon categories list it. */
export interface LegacyItem {
  id: string;
  kind: string;
  name: string;
  description?: string;
  /**
   * When absent or empty, the kind takes its place.
   */
  category?: string;
  /**
   * When absent or empty, the id takes its place.
   */
  value?: string;
  categoryName?: string;
  thumbnail?: string;
  productId?: string;
  selectable?: boolean;
  historical?: boolean;
  studio?: StudioTheme;
  configSchema?: ToolSchema;
  /** The choice that takes the category's object out of the salon; it is no object itself. */
  none?: boolean;
}

/**
 * An empty product id is replaced too, not only a missing one; the result is built from the item's
 * id, so changing an id changes the product.
 */
const productOf = (item: { id: string; productId?: string }) => item.productId || `korvane.object.${item.id}`;

/**
 * The tuple is read as least, greatest, step and initial value: [0.6, 2.2, 0.05, 1.25] starts at
 * 1.25.
 */
const number = (
  label: string,
  [min, max, step, initial]: readonly [number, number, number, number],
  scope: ToolScope = 'renderer',
): ObjectTool => ({ type: 'number', label, scope, min, max, step, default: initial });

const toggle = (label: string, initial: boolean, scope: ToolScope = 'renderer'): ObjectTool => ({
  type: 'boolean',
  label,
  scope,
  default: initial,
});

/**
 * The first entry becomes the default, so the list must not be empty and reordering it changes
 * what a new object starts with.
 */
const choice = (label: string, choices: readonly unknown[], scope: ToolScope): ObjectTool => {
  const list = choiceList(choices);
  return { type: 'choice', label, scope, choices: list, default: list[0]!.value };
};

/**
 * A theme that is not listed gets 0.55 in signatureTableTools.
 */
const THEME_BLOOM: Record<string, number> = {
  casino: 0.42,
  tavern: 0.68,
  cyber: 0.92,
  zen: 0.35,
  occult: 0.78,
};

/**
 * Each call makes a new tool with its own list, so the two kinds of table share none. The bare
 * names serve as labels too, and "orbit" is the default.
 */
const cameraPreset = () => choice('Angle de vue', ['orbit', 'top', 'detail', 'room'], 'camera');

const signatureTableTools = (theme: string): ToolSchema => ({
  exposure: number('Exposition', [0.6, 2.2, 0.05, 1.25]),
  env: number('Reflets', [0.2, 3, 0.1, 1.6]),
  normal: number('Relief de texture', [0.2, 2.5, 0.1, 1.2]),
  bloom: number('Lueur', [0, 1.6, 0.05, THEME_BLOOM[theme] ?? 0.55]),
  particles: toggle('Particules', true),
  wireframe: toggle('Structure filaire', false),
  autoRotate: toggle('Rotation automatique', false, 'camera'),
  godrays: toggle('Rayons lumineux', true),
  dynamicLight: toggle('Lumière dynamique', true),
  cameraPreset: cameraPreset(),
});

const interactiveTableTools = (): ToolSchema => ({
  exposure: number('Exposition', [0.5, 2, 0.05, 1.2]),
  env: number('Reflets', [0, 2.5, 0.05, 1.35]),
  bump: number('Relief de texture', [0.1, 2, 0.1, 1]),
  particles: toggle('Particules', true),
  wireframe: toggle('Structure filaire', false),
  autoRotate: toggle('Rotation automatique', false, 'camera'),
  sockets: toggle('Points de placement', false, 'presentation'),
  cameraPreset: cameraPreset(),
});

/**
 * Following the first entries, the defaults are the deck, the red joker and an opening of 35.
 */
const cardTierTools = (): ToolSchema => ({
  mode: choice(
    'Présentation',
    [
      { value: 'deck', label: 'Paquet' },
      { value: 'card', label: 'Carte' },
      { value: 'back', label: 'Dos' },
    ],
    'presentation',
  ),
  spec: choice(
    'Carte à examiner',
    [
      { value: 'spec_joker_red', label: 'Joker rouge' },
      { value: 'spec_joker_black', label: 'Joker noir' },
      { value: 'spec_ace_spade', label: 'As de pique' },
      { value: 'spec_seven_heart', label: '7 de cœur' },
      { value: 'spec_jack_club', label: 'Valet de trèfle' },
      { value: 'spec_king_diamond', label: 'Roi de carreau' },
      { value: 'spec_queen_heart', label: 'Dame de cœur' },
      { value: 'spec_two_wild', label: '2 passe-partout' },
    ],
    'presentation',
  ),
  open: number('Ouverture du paquet', [0, 100, 1, 35], 'presentation'),
});

/**
 * The rotation is in radians and allows one full turn either way.
 */
const furnishingTools = (): ToolSchema => ({
  scale: number('Échelle', [65, 140, 1, 100], 'object'),
  rotation: number('Rotation', [-2 * Math.PI, 2 * Math.PI, 0.01, 0], 'object'),
});

/**
 * Categories that are flat pictures: they get no settings, and therefore empty defaults.
 */
const PICTURES = ['back', 'mascot', 'background'];

/**
 * The studio is looked at before the category, so a piece with a studio gets table tools whatever
 * its category says. Any collection other than signature gets the interactive set.
 */
function legacyTools(item: LegacyItem, category: string): ToolSchema {
  if (item.studio) {
    return item.studio.collection === 'signature'
      ? signatureTableTools(item.studio.theme)
      : interactiveTableTools();
  }
  if (category === 'cards') return cardTierTools();
  return PICTURES.includes(category) ? {} : furnishingTools();
}

/**
 * The key is what overrides use to address the command, and it may differ from the action:
 * "recenter" triggers "camera-reset".
 */
const command = (key: string, label: string, action: string, scope: ToolScope): PresentationCommand => ({
  key,
  label,
  action,
  scope,
  configKeys: [],
});

/**
 * Cards get their own pair of commands and no "recenter". Everything else can be recentred, and a
 * piece with a studio also opens its advanced settings.
 */
function legacyCommands(item: LegacyItem, category: string): PresentationCommand[] {
  if (category === 'cards') {
    return [
      command('flip', 'Retourner', 'flip', 'presentation'),
      command('reset', 'Recentrer', 'reset', 'camera'),
    ];
  }
  const recenter = command('recenter', 'Recentrer la vue', 'camera-reset', 'camera');
  return item.studio
    ? [recenter, command('advanced', 'Réglages complets du modèle', 'legacy-advanced', 'presentation')]
    : [recenter];
}

/**
 * The item is spread first so that the completed fields below replace its own, including empty
 * strings.
 */
export function legacyObjectDefinition(item: LegacyItem): ObjectDefinition {
  const category = item.category || item.kind;
  // The item's schema wins key by key. The defaults must be taken after this merge, or an
  // overridden tool would keep the default of the tool it replaced.
  const configSchema = { ...legacyTools(item, category), ...item.configSchema };
  return {
    ...item,
    value: item.value || item.id,
    category,
    collection: 'legacy',
    legacy: true,
    renderer: 'legacy-original-v1',
    description: item.description || '',
    thumbnail: item.thumbnail || '',
    configSchema,
    defaults: Object.fromEntries(Object.entries(configSchema).map(([key, tool]) => [key, tool.default])),
    presentationCommands: legacyCommands(item, category),
    resourceRefs: [],
    productId: productOf(item),
  };
}

/** Everything that can stand in a salon: the older pieces, then the prepared models. */
export function objectDefinitions(
  legacyItems: readonly LegacyItem[] = legacyObjectItems(),
): ObjectDefinition[] {
  // Setting an id again replaces the definition but keeps its first position in the order.
  const definitions = new Map<string, ObjectDefinition>();
  for (const item of legacyItems) {
    // A choice of none is no object, and an item without an id could not be looked up.
    if (item.id && !item.none) definitions.set(item.id, legacyObjectDefinition(item));
  }
  for (const model of OBJECT_MODELS) {
    // Prepared models bring their own settings, defaults and commands; just the origin flag and
    // the product id are added.
    definitions.set(model.id, { ...model, legacy: false, productId: productOf(model) });
  }
  return [...definitions.values()];
}
