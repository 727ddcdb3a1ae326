import { normalizedToolValue } from '../../../shared/object-library';
import type { LibraryItem, ModelSettings, ObjectTool, ToolValue } from '../../../shared/object-registry';
import type { Salon } from '../../../shared/salon';
import { asRecord, isText } from '../../../shared/values';
import { holdPageWhile } from '../../core/hold-page';
import { restoredSalon } from '../../core/initial-state';
import { ownSalon } from '../../core/rights';
import { state, type UniverseUI } from '../../core/state';
import { libraryItems, libraryModel, libraryTools } from '../../library/library';
import { modelDescriptor } from '../../library/model-catalog';
import { editedSalon } from '../edited-salon';
import { collectionForItem, effectiveSettings, kindOf, publicObject } from './catalog';
import { withoutObject } from './places';

// The salon that is being tried out: nothing of it is kept before the player says so.

holdPageWhile(() => state.studio.preview !== undefined);

/** The salon on show. */
export const working = editedSalon;

/** The salon to change, a copy of the saved one at first. */
export const draft = (): Salon => {
  state.studio.preview ??= structuredClone(ownSalon());
  return state.studio.preview;
};

const FIRST_TOOLS: UniverseUI = {
  collection: 'atelier-tables',
  category: 'all',
  style: 'all',
  query: '',
  panel: 'choose',
  open: true,
  focusId: '',
};

export const universeUI = (): UniverseUI => {
  state.studio.universeUI ??= { ...FIRST_TOOLS };
  return state.studio.universeUI;
};

/** An object of the library, as this page calls it. */
export { libraryModel as universeObject };

/** The object that the page speaks of; none when the library is empty. */
export function focusUniverseObject(): LibraryItem | undefined {
  const { table } = working();
  const id = state.studio.libraryInspect?.id ?? (state.studio.preview && universeUI().focusId);
  return (
    libraryModel(id || table) ?? libraryModel(table) ?? libraryItems().find((item) => publicObject(item))
  );
}

/** Follows the object in the list of the collection where it is found. */
export const focusOn = (item: LibraryItem): void =>
  void Object.assign(universeUI(), { focusId: item.id, collection: collectionForItem(item).id });

/** Shows the object alone, or in the salon; a room is always shown as the salon that it is. */
export function inspect(item: LibraryItem, mode: 'object' | 'room', modelContext: boolean): void {
  state.studio.libraryInspect = { id: item.id, mode };
  state.studio.modelContext = modelContext;
  state.studio.modelInspect = modelContext
    ? undefined
    : (modelDescriptor(kindOf(item), item.value) ?? undefined);
  state.studio.studioRoomView = mode === 'room';
}

export function showSalon(): void {
  state.studio.libraryInspect = undefined;
  state.studio.modelInspect = undefined;
  state.studio.modelContext = true;
  state.studio.studioRoomView = true;
}

export function dropDraft(): void {
  state.studio.preview = undefined;
  showSalon();
  universeUI().focusId = ownSalon().table;
}

/** What every tool of the object is set to, commands aside. */
export function settingsOf(item: LibraryItem): ModelSettings {
  const { tableTuning, tableEffects, modelSettings } = working();
  const tools = libraryTools(item.id);
  const stored = { ...tableTuning?.[item.id], ...tableEffects?.[item.id], ...modelSettings?.[item.id] };
  const values = effectiveSettings(item, tools, stored);
  return Object.fromEntries(
    settingTools(item).map(([key, tool]) => [key, normalizedToolValue(tool, values[key])]),
  );
}

/** The tools that the player may use, commands aside. */
const settingTools = (item: LibraryItem): [string, ObjectTool][] =>
  Object.entries(libraryTools(item.id)).filter(
    ([, { type, allowed }]) => type !== 'command' && allowed !== false,
  );

export function changeSetting({ id }: LibraryItem, key: string, value: ToolValue): void {
  const salon = draft();
  salon.modelSettings = { ...salon.modelSettings, [id]: { ...salon.modelSettings?.[id], [key]: value } };
}

/** Sets the object as its makers did, and returns these settings. */
export function resetSettings(item: LibraryItem): ModelSettings {
  const defaults = Object.fromEntries(settingTools(item).map(([key, tool]) => [key, tool.default]));
  const salon = draft();
  salon.modelSettings = { ...salon.modelSettings, [item.id]: defaults };
  return defaults;
}

export function removeObject(item: LibraryItem): void {
  const salon = withoutObject(draft(), item);
  state.studio.preview = salon;
  showSalon();
  universeUI().focusId = salon.table;
}

const RECENTRING = ['resetCamera', 'camera-reset', 'recenter'];
/** Card tiers know only how to start again. */
const recentres = (item: LibraryItem, { action = '' }: ObjectTool) =>
  RECENTRING.includes(action) || (item.legacy && action === 'reset');

export interface Command {
  key: string;
  tool: ObjectTool;
}

/** The object's own way to bring the view back to its beginning. */
export function recentreCommand(item: LibraryItem): Command | undefined {
  const found = Object.entries(libraryTools(item.id)).find(
    ([, tool]) => tool.type === 'command' && recentres(item, tool),
  );
  return found && { key: found[0], tool: found[1] };
}

export function canRecenter(item: LibraryItem | undefined): boolean {
  const command = item && recentreCommand(item);
  return command ? command.tool.allowed !== false : Boolean(item?.legacy);
}

export interface SalonPreset {
  name: string;
  salon: Salon;
}

/** Presets also come from older saves and from other devices. */
export function readPreset(saved: unknown): SalonPreset {
  const { name, salon } = asRecord(saved);
  return { name: isText(name) ? name : '', salon: restoredSalon(salon) };
}
