/*
 * Decides which tools of a model the players get and which values those tools accept.
 * effectiveTools joins settings and commands in one schema, copies each tool, lets narrow apply
 * the overrides to the copy and then fits the default to the new limits. normalizeModelSettings
 * takes those tools and turns stored input into one value per setting. Overrides that ask for too
 * much throw an error with status 400, whereas unsuitable values are quietly clamped or replaced
 * by a default.
 */
import type {
  ModelSettings,
  ObjectTool,
  PresentationCommand,
  ToolChoice,
  ToolOverride,
  ToolSchema,
  ToolValue,
} from './object-registry';
import { asRecord, clamp, isFiniteNumber, isRecord } from './values';

/** What the tool operations read of a model. */
export interface ToolModel {
  configSchema: ToolSchema;
  presentationCommands: PresentationCommand[];
}

/**
 * A command can be allowed or forbidden, but has no value to limit.
 */
const COMMAND_FIELDS = ['allowed'];
const SETTING_FIELDS = ['allowed', 'default', 'min', 'max', 'choices'];

/** The game server answers with the status when an administrator sends such overrides. */
const refusal = (message: string) => Object.assign(new Error(message), { status: 400 });

/** A bare value becomes a choice that is labelled with itself. */
export const choiceList = (choices: readonly unknown[]): ToolChoice[] =>
  choices.map((choice) => {
    // An object without a label is labelled with its value, so { value: 2 } reads "2".
    const { value, label } = isRecord(choice) ? choice : { value: choice, label: undefined };
    return { value: value as ToolChoice['value'], label: String(label ?? value) };
  });

/**
 * Compares strictly: the text "1" does not match the number 1.
 */
const offered = (choices: readonly ToolChoice[], value: unknown) =>
  choices.some((choice) => choice.value === value);

/**
 * A missing bound leaves that side open.
 */
const within = (tool: ObjectTool, value: number) =>
  clamp(
    value,
    isFiniteNumber(tool.min) ? tool.min : -Infinity,
    isFiniteNumber(tool.max) ? tool.max : Infinity,
  );

/**
 * A value of the wrong type gives the default, while a number out of range is moved to the nearest
 * bound. With 65 to 140 and default 100, 3 becomes 65 but the text "80" becomes 100. The step is
 * not applied.
 */
export function normalizedToolValue(tool: ObjectTool, value: unknown): ToolValue {
  if (tool.type === 'number') return within(tool, isFiniteNumber(value) ? value : Number(tool.default));
  if (tool.type === 'boolean') return typeof value === 'boolean' ? value : Boolean(tool.default);
  if (tool.type === 'color') {
    return typeof value === 'string' && /^#[0-9a-f]{6}$/i.test(value)
      ? value.toLowerCase()
      : String(tool.default);
  }
  const choices = tool.choices ?? [];
  if (offered(choices, value)) return value as ToolValue;
  // Narrowing can remove the default itself; the first remaining choice then replaces it.
  return offered(choices, tool.default) ? tool.default : (choices[0]?.value ?? tool.default);
}

/** The model's settings and its commands, one tool each. */
function toolSchema(model: ToolModel): ToolSchema {
  // The copy keeps the commands added below out of the model's own schema.
  const schema = { ...model.configSchema };
  for (const command of model.presentationCommands) {
    // If a setting and a command share a key, the setting stays.
    schema[command.key] ??= { ...command, type: 'command', default: false };
  }
  return schema;
}

function narrowBounds(tool: ObjectTool, model: ObjectTool, override: ToolOverride) {
  for (const bound of ['min', 'max'] as const) {
    const value = override[bound];
    if (value === undefined) continue;
    if (tool.type !== 'number' || !isFiniteNumber(value)) throw refusal('Limite d’outil invalide.');
    // Measured against the untouched model, so an override can tighten a bound but never widen it.
    const beyond = bound === 'min' ? value < (model.min ?? -Infinity) : value > (model.max ?? Infinity);
    if (beyond) throw refusal('Une limite ne peut pas dépasser celle du modèle original.');
    tool[bound] = value;
  }
  // Each bound can be valid alone and still cross the other: within 0.5 to 2, a minimum of 1.5 and
  // a maximum of 1 both pass above. Tools without bounds pass, since comparing undefined is false.
  if (tool.min! > tool.max!) throw refusal('La limite minimale dépasse la limite maximale.');
}

function narrowChoices(tool: ObjectTool, choices: unknown) {
  if (tool.type !== 'choice' || !Array.isArray(choices) || !choices.length) {
    throw refusal('Choix d’outil invalides.');
  }
  // Choices may be sent bare or as objects; only their values are compared.
  const kept = choiceList(choices);
  const original = tool.choices ?? [];
  if (!kept.every((choice) => offered(original, choice.value))) {
    throw refusal('Un choix ne fait pas partie du modèle original.');
  }
  // Filtering the original keeps the model's order and labels and drops repeats: room, top comes
  // out as top, room. It also makes a new list instead of editing the shared one.
  tool.choices = original.filter((choice) => offered(kept, choice.value));
}

function narrow(tool: ObjectTool, model: ObjectTool, key: string, override: unknown) {
  if (!isRecord(override)) throw refusal(`Réglage d’outil invalide : ${key}`);
  const fields = tool.type === 'command' ? COMMAND_FIELDS : SETTING_FIELDS;
  const foreign = Object.keys(override).find((field) => !fields.includes(field));
  if (foreign !== undefined) throw refusal(`Propriété d’outil non modifiable : ${foreign}`);

  const { allowed, choices, default: initial } = override as ToolOverride;
  if (allowed !== undefined) {
    if (typeof allowed !== 'boolean') throw refusal('Autorisation d’outil invalide.');
    tool.allowed = allowed;
  }
  // Limits and choices must be narrowed before the default is checked, because the default has to
  // fit what is left.
  narrowBounds(tool, model, override);
  if (choices !== undefined) narrowChoices(tool, choices);
  if (initial !== undefined) {
    // A default that would be altered is refused, not corrected: with a maximum of 1, 1.2 would
    // turn into 1. A colour in capitals fails likewise.
    if (normalizedToolValue(tool, initial) !== initial) {
      throw refusal(`Valeur par défaut hors des limites : ${key}`);
    }
    tool.default = initial;
  }
}

/**
 * The model's tools as a publication leaves them to the players. Throws when it asks for more than the model
 * has. Lists of choices are long and shared with the model: nobody changes them in place.
 */
export function effectiveTools(model: ToolModel, overrides: unknown = {}): ToolSchema {
  if (!isRecord(overrides)) throw refusal('Les réglages des outils sont invalides.');
  const schema = toolSchema(model);
  // Own keys only, so an inherited name such as toString is not taken for a tool.
  const unknown = Object.keys(overrides).find((key) => !Object.hasOwn(schema, key));
  if (unknown !== undefined) throw refusal(`Outil inconnu : ${unknown}`);

  const tools: ToolSchema = {};
  for (const [key, original] of Object.entries(schema)) {
    // narrow writes to this copy and reads the model's bounds from the original.
    const tool: ObjectTool = { ...original, allowed: true };
    if (Object.hasOwn(overrides, key)) narrow(tool, original, key, overrides[key]);
    // An inherited default may now lie outside: 1.35 with a new minimum of 1.5 becomes 1.5.
    if (tool.type !== 'command') tool.default = normalizedToolValue(tool, tool.default);
    tools[key] = tool;
  }
  return tools;
}

/** One sound value for each setting of the model; what is no setting of it vanishes. */
export function normalizeModelSettings(
  model: ToolModel,
  input: unknown,
  tools: ToolSchema = effectiveTools(model),
): ModelSettings {
  const values = asRecord(input);
  const settings: ModelSettings = {};
  for (const [key, tool] of Object.entries(tools)) {
    if (tool.type === 'command') continue;
    // A forbidden tool ignores the input and holds its default.
    settings[key] = normalizedToolValue(tool, tool.allowed === false ? tool.default : values[key]);
  }
  return settings;
}
