/*
 * Gives the page French words and icon names for the choices, tools and commands of an object.
 * Fixed tables come first, looked up by value or action; after them comes the object's own label
 * without its leading signs, and last the bare value or key.
 */
import type { ObjectTool, ToolChoice } from '../../../shared/object-registry';

const CHOICES: Record<string, string> = {
  day: 'Jour',
  night: 'Nuit',
  sunset: 'Coucher de soleil',
  signature: 'Signature',
  overview: 'Vue d’ensemble',
  sofa: 'Assise',
  focal: 'Détail',
  top: 'Dessus',
  cornerLeft: 'Angle gauche',
  cornerRight: 'Angle droit',
  studio: 'Studio',
  gold: 'Or & ambre',
  cyber: 'Néon',
  daylight: 'Lumière naturelle',
  hearts: 'Cœur',
  diamonds: 'Carreau',
  clubs: 'Trèfle',
  spades: 'Pique',
  jokers: 'Jokers',
  ace: 'As',
  jack: 'Valet',
  queen: 'Dame',
  king: 'Roi',
  black_joker: 'Joker noir',
  red_joker: 'Joker rouge',
  orbit: 'Orbite',
  room: 'Salon',
  detail: 'Détail',
};

const COMMANDS: Record<string, string> = {
  previousModel: 'Modèle précédent',
  nextModel: 'Modèle suivant',
  rotateLeft: 'Tourner à gauche',
  rotateRight: 'Tourner à droite',
  tiltUp: 'Incliner vers le haut',
  tiltDown: 'Incliner vers le bas',
  zoomIn: 'Rapprocher',
  zoomOut: 'Éloigner',
  resetCamera: 'Recentrer',
  toggleExploded: 'Vue éclatée',
  toggleAccessories: 'Afficher les accessoires',
  toggleAutoRotate: 'Rotation automatique',
  inspectPart: 'Examiner un élément 3D',
};

/**
 * Only keys written in the table count: a value such as "constructor" gives undefined, not what
 * every object inherits.
 */
const own = (labels: Record<string, string>, name: string) =>
  Object.hasOwn(labels, name) ? labels[name] : undefined;

/** The makers of the objects put signs before their words; the page has its own icons. */
const wordsOf = (label: string) => label.replace(/^(?:\d\uFE0F?\u20E3|[^\p{L}\p{N}+])+/u, '');

/**
 * A value 7 labelled "★ Or" becomes "Or"; labelled "★" alone it leaves an empty text, which ||
 * passes over, and becomes "7".
 */
export const choiceLabel = ({ value, label }: ToolChoice): string =>
  own(CHOICES, String(value)) ?? (wordsOf(label) || String(value));

export const toolLabel = (key: string, { action = '', label }: ObjectTool): string =>
  own(COMMANDS, action) ?? (wordsOf(label) || key);

/**
 * The order matters, as the first pattern that matches wins: "resetDeck" would get 'refresh', not
 * 'layers'. A tool without an action matches none and gets 'play'.
 */
const COMMAND_ICONS: readonly [action: RegExp, icon: string][] = [
  [/reset|rotate/i, 'refresh'],
  [/zoomIn/, 'plus'],
  [/zoomOut/, 'minus'],
  [/screen|compare/i, 'copy'],
  [/advanced/i, 'settings'],
  [/gallery|matrix|deck/i, 'layers'],
];

export const commandIcon = ({ action = '' }: ObjectTool): string =>
  COMMAND_ICONS.find(([pattern]) => pattern.test(action))?.[1] ?? 'play';
