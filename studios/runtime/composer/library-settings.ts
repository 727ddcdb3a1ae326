/*
 * Brings a model's settings into a usable form and decides whether one of its presentation
 * commands may run. Both read the same `tools` entries, where `allowed: false` locks a key: a
 * locked setting falls back to its default, and a command that would change it is refused.
 */
import { normalizedToolValue } from '../../../shared/object-library-tools';
import type { LibraryItem, ModelSettings } from '../../../shared/object-registry';

const COMPARED = ['compareLeft', 'compareCenter', 'compareRight'];

/**
 * Pads to two digits: 7 gives atelier-cards-07, 12 gives atelier-cards-12.
 */
const cardModel = (number: unknown) => `atelier-cards-${String(number).padStart(2, '0')}`;

/** One sound value for every setting of a model, within what the server leaves to the players. */
export function normalizeLibrarySettings(
  { configSchema, tools }: Pick<LibraryItem, 'configSchema'> & Partial<Pick<LibraryItem, 'tools'>>,
  input: ModelSettings = {},
  allowedIds: readonly string[] = [],
): ModelSettings {
  // Filled from the schema's keys alone, so unknown keys in the input are dropped.
  const settings: ModelSettings = {};
  for (const [key, schema] of Object.entries(configSchema)) {
    // A tool may override the schema's fields except the type. The spread makes a new object, so
    // narrowing its choices below leaves the schema as it was; an empty `allowedIds` narrows
    // nothing.
    const tool = { ...schema, ...tools?.[key], type: schema.type };
    // Only decks that the player may use can lie side by side.
    if (COMPARED.includes(key) && allowedIds.length)
      tool.choices = (tool.choices ?? []).filter(({ value }) => allowedIds.includes(cardModel(value)));
    // For a locked key the input is not even looked at.
    settings[key] = normalizedToolValue(tool, tool.allowed === false ? tool.default : input[key]);
  }
  return settings;
}

/** The settings that an object's command changes. */
const COMMAND_FIELDS: Record<string, string[]> = {
  toggleBox: ['boxOpen'],
  flipCard: ['cardFlipped'],
  toggleFan: ['fanned'],
  toggleExploded: ['explodedView', 'exploded'],
  toggleAutoRotate: ['autoOrbit', 'autoRotate'],
  toggleAccessories: ['showTableDecor', 'showCushionAndOttoman'],
  toggleCutaway: ['smartCutaway'],
  toggleLamps: ['lampsEnabled'],
  flipAll: ['deckAllFlipped'],
  toggleFoil: ['foilEnabled'],
  toggleSound: ['soundEnabled'],
  showStudio: ['galleryMode'],
  showDeck54: ['galleryMode'],
  showMatrix: ['galleryMode'],
  showCompare: ['galleryMode'],
  compareExtremes: ['galleryMode', ...COMPARED],
  addCompare: COMPARED,
};

type CommandModel = Pick<LibraryItem, 'configSchema' | 'presentationCommands'> &
  Partial<Pick<LibraryItem, 'tools'>>;

export const commandOf = ({ presentationCommands }: CommandModel, name: string) =>
  presentationCommands.find(({ key, action }) => key === name || action === name);

/** A command is refused like the settings that it would change. */
export function libraryCommandAllowed(model: CommandModel, name: string): boolean {
  const command = commandOf(model, name);
  if (!command) return false;
  const { tools = {}, configSchema } = model;
  const locked = (key: string) => tools[key]?.allowed === false;
  // A model without any tools passes this test, but once it lists some, the command's own key must
  // be among them.
  if (locked(command.key) || (Object.keys(tools).length && !tools[command.key])) return false;
  // Fields that the model's schema lacks do not count: with only `explodedView` in the schema, a
  // lock on `exploded` does not stop `toggleExploded`. An action without an entry in the table
  // passes.
  return !(COMMAND_FIELDS[command.action] ?? []).some((field) => field in configSchema && locked(field));
}
