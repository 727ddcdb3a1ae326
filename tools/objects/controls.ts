/*
 * Describes the tools that the screens can offer for a model: the original page's widgets, the
 * commands, and a schema of settings with their defaults. Tables, seats and rooms go through one
 * builder, roomPageControls, and differ by a few values; cards have lists of their own. The
 * remaining kinds get a reduced set cut from the table's tools. All of it is computed while the
 * module loads, so a constant has to stand above those that are built from it. controlsOf then
 * picks a finished set by kind.
 */
import { CARDS } from '../../objects/cards/models';
import { byNumber } from '../../objects/kit/model';
import type {
  ModelSettings,
  ObjectTool,
  PresentationCommand,
  SourceChoice,
  SourceTools,
  ToolChoice,
  ToolSchema,
  ToolScope,
  ToolValue,
} from '../../shared/object-registry';
import { twoDigits } from './two-digits';

type Pair<V> = [value: V, label: string];
/**
 * The pairs' order is kept and becomes the order of the choices: ['duo', 'Boîte + Cartes'] turns
 * into { value: 'duo', label: 'Boîte + Cartes' }.
 */
const choices = <V extends string | number>(pairs: Pair<V>[]) =>
  pairs.map(([value, label]) => ({ value, label }));

/**
 * `value` has to be one of the values in `list`, and of the same type. Nothing here compares the
 * two, so renaming a choice means looking for its default as well.
 */
const choice = (label: string, scope: ToolScope, list: ToolChoice[], value: ToolValue): ObjectTool => ({
  type: 'choice',
  label,
  scope,
  choices: list,
  default: value,
});
const toggle = (label: string, scope: ToolScope, value: boolean): ObjectTool => ({
  type: 'boolean',
  label,
  scope,
  default: value,
});
/**
 * The default is in the same unit as the range, which arrives as one tuple of minimum, maximum and
 * step.
 */
const slider = (
  label: string,
  scope: ToolScope,
  [min, max, step]: [number, number, number],
  value: number,
): ObjectTool => ({ type: 'number', label, scope, min, max, step, default: value });

/**
 * Spread flat into a collection's record, so these field names are also names in the registry.
 */
export interface Controls {
  sourceTools: SourceTools;
  presentationCommands: PresentationCommand[];
  configSchema: ToolSchema;
  /**
   * Holds exactly the keys of `configSchema`.
   */
  defaults: ModelSettings;
}

/**
 * Defaults are read from the schema instead of being passed in, so a new tool can't be left
 * without one. For tables this gives paletteIndex 0, lightMood "signature", exposure 1.12 and so
 * on.
 */
const controls = (
  sourceTools: SourceTools,
  presentationCommands: PresentationCommand[],
  configSchema: ToolSchema,
): Controls => ({
  sourceTools,
  presentationCommands,
  configSchema,
  defaults: Object.fromEntries(Object.entries(configSchema).map(([key, tool]) => [key, tool.default])),
});

/**
 * For a collection whose models carry their own tools: the record then has the usual fields, but
 * empty.
 */
export const NO_CONTROLS = controls({}, [], {});

const ROOM_ANGLES: SourceChoice[] = choices([
  ['overview', "📐 Vue d'ensemble"],
  ['sofa', '🛋\uFE0F Immersion Canapé'],
  ['focal', '🔥 Foyer & Fenêtre'],
  ['top', '🗺\uFE0F Plan Zénithal'],
  ['cornerLeft', '↙\uFE0F Angle Gauche'],
  ['cornerRight', '↘\uFE0F Angle Droit'],
]);

/**
 * Commands refer to these ids and mostly borrow their labels from here, so an id that changes must
 * change in roomPageControls too. Some buttons, such as those that close a panel, have no command.
 */
const ROOM_BUTTONS: [id: string, label: string][] = [
  ['toggle-sidebar-btn', '20 Salons'],
  ['prev-room-btn', ''],
  ['next-room-btn', ''],
  ['toggle-cutaway-btn', '🧱 Murs Auto'],
  ['toggle-inspector-btn', 'Studio & Angles'],
  ['close-sidebar-btn', '✕'],
  ['close-inspector-btn', 'Masquer'],
  ['auto-orbit-btn', '🔄 Orbite Auto'],
  ['cam-rot-left', '↺'],
  ['cam-rot-right', '↻'],
  ['cam-tilt-up', '↑'],
  ['cam-tilt-down', '↓'],
  ['cam-zoom-in', '＋'],
  ['cam-zoom-out', '－'],
  ['cam-reset', 'Centrer'],
  ['toggle-lamps-btn', '💡 Lampes & Feu'],
];

/**
 * The values in which the three pages differ. In `opened` and `furnished` the first item names the
 * command, while the key and label after it describe the setting. `opened` also says how it
 * starts; `furnished` needs no such item because it starts switched on.
 */
interface RoomPage {
  exposure: number;
  fov: [min: number, max: number, value: number];
  opened: [action: string, key: string, label: string, value: boolean];
  furnished: [action: string, key: string, label: string];
}

/** Tables, seats and rooms were prepared from three pages with one layout. */
function roomPageControls({ exposure, fov, opened, furnished }: RoomPage): Controls {
  // Used for the page's slider and for the `fov` setting, which therefore share their limits and
  // starting value.
  const [fovMin, fovMax, fovValue] = fov;
  // A null label is looked up by button id, so that button must be in ROOM_BUTTONS. A null id
  // means that no button stands behind the command, which then has to bring its own label, as
  // `inspectPart` does. Id and label can't both be null.
  const commands: [action: string, sourceId: string | null, label: string | null, scope: ToolScope][] = [
    ['previousModel', 'prev-room-btn', 'Modèle précédent', 'host'],
    ['nextModel', 'next-room-btn', 'Modèle suivant', 'host'],
    [opened[0], 'toggle-cutaway-btn', null, 'object'],
    ['toggleAutoRotate', 'auto-orbit-btn', null, 'host'],
    ['rotateLeft', 'cam-rot-left', null, 'host'],
    ['rotateRight', 'cam-rot-right', null, 'host'],
    ['tiltUp', 'cam-tilt-up', null, 'host'],
    ['tiltDown', 'cam-tilt-down', null, 'host'],
    ['zoomIn', 'cam-zoom-in', null, 'host'],
    ['zoomOut', 'cam-zoom-out', null, 'host'],
    ['resetCamera', 'cam-reset', null, 'host'],
    [furnished[0], 'toggle-lamps-btn', null, 'object'],
    ['inspectPart', null, 'Examiner un élément 3D', 'host'],
  ];
  // Label by button id: "cam-rot-left" gives "↺".
  const buttonLabels = new Map(ROOM_BUTTONS);
  // Exposure appears in two units. The page's slider counts in hundredths, from 40 to 180, and the
  // setting runs from 0.4 to 1.8, so 1.12 becomes 112 for the slider. Rounding removes the
  // remainder that a floating-point product can leave.
  return controls(
    {
      filters: choices([
        ['all', 'Tous (20)'],
        ['Fantasy', 'Fantasy'],
        ['Sci-Fi', 'Sci-Fi'],
        ['Classique', 'Riche'],
        ['Simple', 'Épuré'],
      ]),
      buttons: ROOM_BUTTONS.map(([id, label]) => ({ id, label })),
      selects: [],
      ranges: [
        { id: 'spectrum-slider', min: 0, max: 19, value: 0 },
        { id: 'exposure-slider', min: 40, max: 180, value: Math.round(exposure * 100) },
        { id: 'fov-slider', min: fovMin, max: fovMax, value: fovValue },
      ],
      cameraPresets: ROOM_ANGLES,
    },
    commands.map(([action, sourceId, label, scope]) => ({
      key: action,
      ...(sourceId && { sourceId }),
      label: label ?? buttonLabels.get(sourceId!)!,
      action,
      scope,
    })),
    {
      paletteIndex: choice(
        'Palette de matériaux',
        'object',
        choices([
          [0, 'Originale'],
          [1, 'Chaude'],
          [2, 'Minérale'],
        ]),
        0,
      ),
      lightMood: choice(
        'Ambiance lumineuse',
        'renderer',
        choices([
          ['signature', '✨ Signature'],
          ['day', '☀\uFE0F Grand Jour'],
          ['sunset', '🌅 Heure Dorée'],
          ['night', '🌙 Nuit Intime'],
        ]),
        'signature',
      ),
      exposure: slider('Exposition', 'renderer', [0.4, 1.8, 0.01], exposure),
      fov: slider('Champ de vision', 'camera', [fovMin, fovMax, 1], fovValue),
      cameraPreset: choice('Angle de vue', 'camera', ROOM_ANGLES, 'overview'),
      autoOrbit: toggle('Orbite automatique', 'camera', false),
      [opened[1]]: toggle(opened[2], 'object', opened[3]),
      [furnished[1]]: toggle(furnished[2], 'object', true),
    },
  );
}

/**
 * Also the stock from which DECOR_CONTROLS is cut, so a change to the exposure or to a host
 * command here reaches the decor pieces.
 */
export const TABLE_CONTROLS = roomPageControls({
  exposure: 1.12,
  fov: [24, 70, 38],
  opened: ['toggleExploded', 'explodedView', 'Vue éclatée', false],
  furnished: ['toggleAccessories', 'showTableDecor', 'Accessoires de la table'],
});

/**
 * Same exposure and limits as the tables, with a slightly narrower starting view, 36 instead of
 * 38, and another key for the accessories.
 */
export const SEAT_CONTROLS = roomPageControls({
  exposure: 1.12,
  fov: [24, 70, 36],
  opened: ['toggleExploded', 'explodedView', 'Vue éclatée', false],
  furnished: ['toggleAccessories', 'showCushionAndOttoman', 'Coussin et repose-pieds'],
});

/**
 * Here the `opened` setting starts as true, unlike the exploded view of tables and seats. The
 * field of view starts wider, at 44, and may go up to 75.
 */
export const ROOM_CONTROLS = roomPageControls({
  exposure: 1.08,
  fov: [28, 75, 44],
  opened: ['toggleCutaway', 'smartCutaway', 'Murs et plafond automatiques', true],
  furnished: ['toggleLamps', 'lampsEnabled', 'Lampes et feu'],
});

/**
 * Keys must exist in `from`: the `!` quiets the type checker but a missing key would still yield
 * undefined. DECOR_CONTROLS uses it on the schema and on the defaults, and both calls need the
 * same keys to stay in step.
 */
const pick = <V>(from: Record<string, V>, keys: string[]) =>
  Object.fromEntries(keys.map((key) => [key, from[key]!]));

/** What is left for a piece that has no parts to take off and no side that matters more than the others. */
const DECOR_CONTROLS: Controls = {
  sourceTools: {},
  presentationCommands: TABLE_CONTROLS.presentationCommands.filter(({ scope }) => scope === 'host'),
  configSchema: pick(TABLE_CONTROLS.configSchema, ['paletteIndex', 'lightMood', 'exposure', 'autoOrbit']),
  defaults: pick(TABLE_CONTROLS.defaults, ['paletteIndex', 'lightMood', 'exposure', 'autoOrbit']),
};

/** The tools of a model whose collection mixes the kinds. */
export function controlsOf(kind: string): Omit<Controls, 'sourceTools'> {
  // An unlisted kind falls back to the decor set, which has no field of view, no camera preset and
  // neither of the two object toggles.
  const { configSchema, defaults, presentationCommands } =
    { table: TABLE_CONTROLS, furniture: SEAT_CONTROLS, interior: ROOM_CONTROLS }[kind] ?? DECOR_CONTROLS;
  // Picked out by name because the chosen set also holds `sourceTools`, which would otherwise slip
  // into each model's row when the result is spread there. The parts are not cloned: models of one
  // kind share the same schema, defaults and commands, so none may be changed in place.
  return { configSchema, defaults, presentationCommands };
}

/**
 * Serves both the page's camera presets and the `cameraMode` setting.
 */
const CARD_ANGLES = choices([
  ['duo', 'Boîte + Cartes'],
  ['box', 'Focus Boîte 3D'],
  ['card', 'Focus Carte 3D'],
]);

/**
 * A null action marks a button without a command, and a missing scope means "object". The action
 * also becomes the command's key, and two buttons lead to `showStudio`, so a key alone doesn't
 * identify a command; its `sourceId` does.
 */
const CARD_BUTTONS: [id: string, label: string, action: string | null, scope?: ToolScope][] = [
  ['tab-studio', 'Studio 3D Interactif', 'showStudio'],
  ['tab-deck54', '🃏 Les 54 Cartes en 3D', 'showDeck54'],
  ['tab-matrix', 'Catalogue & Matrice (50)', 'showMatrix'],
  ['tab-compare', 'Comparateur', 'showCompare'],
  ['btn-prev-model', '◀ Préc.', 'previousModel', 'host'],
  ['btn-next-model', 'Suiv. ▶', 'nextModel', 'host'],
  ['btn-sound-toggle', '🔊 Son', 'toggleSound', 'host'],
  ['btn-clear-search', '✕', null],
  ['btn-toggle-box', '📦 Ouvrir le Coffret', 'toggleBox'],
  ['btn-flip-card', '🔄 Retourner Carte (Recto/Verso)', 'flipCard'],
  ['btn-fan-cards', '🃏 Déployer Éventail (5 Cartes)', 'toggleFan'],
  ['btn-explode-view', '✨ Inspection Éclatée', 'toggleExploded'],
  ['btn-autorotate', '⟳ Rotation: ON', 'toggleAutoRotate', 'host'],
  ['btn-add-compare', '⚖\uFE0F Comparer', 'addCompare'],
  ['btn-deck54-flip-all', '🔄 Tout Retourner (Recto / Verso 3D)', 'flipAll'],
  ['btn-deck54-float-toggle', '✨ Relief & Foil Modèle: ON', 'toggleFoil'],
  ['btn-preset-extremes', 'Comparer Extrêmes (#01 vs #25 vs #50)', 'compareExtremes'],
  ['btn-back-to-3d', 'Retour au Studio 3D', 'showStudio'],
];

const FAMILIES = choices([
  ['hearts', '♥ Cœurs (Rouge)'],
  ['diamonds', '♦ Carreaux (Rouge)'],
  ['clubs', '♣ Trèfles (Noir)'],
  ['spades', '♠ Piques (Noir)'],
  ['jokers', '🃏 Jokers · à part'],
]);
/**
 * Ranks are strings throughout, "2" to "10" included, so a comparison with a number would not
 * match. Jokers and special cards are in the same list as the ordinary ranks.
 */
const RANKS = choices([
  ['ace', 'A — As'],
  ['2', '2 — Deux'],
  ['3', '3 — Trois'],
  ['4', '4 — Quatre'],
  ['5', '5 — Cinq'],
  ['6', '6 — Six'],
  ['7', '7 — Sept'],
  ['8', '8 — Huit'],
  ['9', '9 — Neuf'],
  ['10', '10 — Dix'],
  ['jack', 'J — Valet'],
  ['queen', 'Q — Dame'],
  ['king', 'K — Roi'],
  ['black_joker', '🃏 Joker Noir'],
  ['red_joker', '🃏 Joker Rouge'],
  ['TINKA', '★ TINKA! Suprême'],
  ['AS', "♠ As d'Or Tinka"],
  ['PLUS4', '⚡ +4 Chaos Royal'],
  ['SEPT', '7\uFE0F\u20E3 7 Miroir Magique'],
  ['INVERSION', '🔄 Inversion Temporelle'],
  ['PASSE', '🛡\uFE0F Bouclier Passe-Tour'],
  ['ROI', '👑 Roi des Arcanes'],
]);
const FACE_STYLES = choices([
  ['hybrid', '✨ Carte SVG + Finition 3D du Modèle'],
  ['classic-svg', '🃏 Carte Classique SVG Pure'],
  ['custom-3d', '👑 Gravure Intégrale du Modèle'],
]);
const LIGHTING = choices([
  ['studio', '💡 Studio Réaliste PBR'],
  ['gold', '✨ Galerie Or & Ambre'],
  ['cyber', '🔮 Nébuleuse Néon'],
  ['daylight', '☀\uFE0F Lumière Naturelle'],
]);
const SURFACES = choices([
  ['obsidian', 'Marbre Obsidienne'],
  ['felt', 'Tapis Feutre Casino'],
  ['walnut', 'Noyer Impérial'],
  ['void', 'Vide Cosmique'],
]);
/**
 * Unlike the lists above, this one has no select on the page; it feeds the `galleryMode` setting
 * alone.
 */
const GALLERIES = choices([
  ['studio', 'Studio 3D Interactif'],
  ['deck54', '🃏 Les 54 Cartes en 3D'],
  ['matrix', 'Catalogue & Matrice (50)'],
  ['compare', 'Comparateur'],
]);
/**
 * Sorted on a copy, since sort works in place and CARDS is shared with other modules. The values
 * are numbers, so the defaults 1, 25 and 50 of the comparison below must be numbers of existing
 * cards.
 */
const COMPARED = [...CARDS].sort(byNumber).map(({ number, name }) => ({
  value: number,
  label: `#${twoDigits(number)} ${name}`,
}));

/**
 * The named lists are passed both to the page's selects and to the schema, so a choice added to
 * one of them shows up in both. Turning buttons into commands drops the one without an action:
 * eighteen buttons give seventeen commands. Previous, next, sound and rotation go to the host, the
 * others to the object.
 */
export const CARD_CONTROLS = controls(
  {
    // No `filters`: the screens then offer the ranges of `filter-tier` instead.
    buttons: CARD_BUTTONS.map(([id, label]) => ({ id, label })),
    selects: [
      {
        id: 'filter-tier',
        choices: choices([
          ['all', 'Toutes les gammes (50)'],
          ['Classique', '1. Classique (#01–#10)'],
          ['Spéciale', '2. Édition Spéciale (#11–#20)'],
          ['Collectionneur', '3. Collectionneur (#21–#30)'],
          ['Prestige', '4. Prestige & Luxe (#31–#40)'],
          ['Mythique', '5. Ultra-Premium (#41–#50)'],
        ]),
      },
      {
        id: 'filter-style',
        choices: choices([
          ['all', 'Tous les styles (50)'],
          ['Simple', 'Simple & Minimaliste'],
          ['Traditionnel', 'Traditionnel & Club'],
          ['Moderne', 'Moderne & Néo-Pop'],
          ['Fantaisie', 'Fantaisie & Thématique'],
          ['Haute Fantaisie', 'Haute Fantaisie & épique'],
        ]),
      },
      {
        id: 'sort-select',
        choices: choices([
          ['id-asc', 'Classique → Premium (#01–#50)'],
          ['id-desc', 'Premium → Classique (#50–#01)'],
          ['fantasy-asc', 'Plus Simple → Plus Fantaisie'],
          ['fantasy-desc', 'Plus Fantaisie → Plus Simple'],
        ]),
      },
      { id: 'select-card-family', choices: FAMILIES },
      { id: 'select-card-rank', choices: RANKS },
      { id: 'select-face-style', choices: FACE_STYLES },
      { id: 'select-lighting', choices: LIGHTING },
      { id: 'select-surface', choices: SURFACES },
      { id: 'deck54-model-select', choices: [] },
    ],
    ranges: [],
    cameraPresets: CARD_ANGLES,
  },
  CARD_BUTTONS.flatMap(([sourceId, label, action, scope = 'object']) =>
    action ? [{ key: action, sourceId, label, action, scope }] : [],
  ),
  {
    cardFamily: choice('Famille de la carte', 'presentation', FAMILIES, 'spades'),
    cardRank: choice('Carte à examiner', 'presentation', RANKS, 'ace'),
    faceStyle: choice('Finition du recto', 'presentation', FACE_STYLES, 'hybrid'),
    lighting: choice('Éclairage', 'renderer', LIGHTING, 'studio'),
    surface: choice('Socle du studio', 'presentation', SURFACES, 'obsidian'),
    cameraMode: choice('Cadrage', 'camera', CARD_ANGLES, 'duo'),
    boxOpen: toggle('Ouvrir le coffret', 'object', false),
    cardFlipped: toggle('Retourner la carte', 'object', false),
    fanned: toggle('Éventail de cinq cartes', 'object', true),
    exploded: toggle('Vue éclatée', 'object', false),
    autoRotate: toggle('Rotation automatique', 'camera', true),
    foilEnabled: toggle('Relief et foil des 54 cartes', 'presentation', true),
    soundEnabled: toggle('Effets sonores du studio', 'presentation', true),
    galleryMode: choice('Présentation', 'presentation', GALLERIES, 'studio'),
    deckAllFlipped: toggle('Retourner les 54 cartes', 'presentation', false),
    compareLeft: choice('Comparaison gauche', 'presentation', COMPARED, 1),
    compareCenter: choice('Comparaison centre', 'presentation', COMPARED, 25),
    compareRight: choice('Comparaison droite', 'presentation', COMPARED, 50),
  },
);
