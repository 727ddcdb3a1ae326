import { type DecorKind, isDecorKind } from './decor-kinds';
import { LEGACY_MODEL_ROWS } from './legacy-model-data';
import { MOST_PLACES } from './limits';
import { isPreparedModelId, libraryId } from './object-library-ids';
import { asList, asRecord, bounded, clamp, isFiniteNumber, isRecord, isText } from './values';

export interface DecorPosition {
  /** What the slot showed when the position was recorded: another model has its own place. */
  modelId: string;
  /** Along the two axes of the floor, from -1 to 1; 0 is the slot's own place. */
  u: number;
  v: number;
  /** About the vertical axis, in radians. */
  rotation: number;
  /** Counts from a place inside the furnished room. Without it, from where that room once left the piece: maybe outside. */
  inside?: true;
}

/** Where the player put the objects that can be moved. A slot without an entry stands at its own place. */
export interface DecorLayout {
  version: 1;
  items: Record<string, DecorPosition>;
}

export const FULL_TURN = 2 * Math.PI;

const DEFAULT_SEATS = 4;

/** What a decoration shows unless told; nothing where only prepared models exist. */
export const defaultDecor = (kind: string): string => LEGACY_MODEL_ROWS[kind]?.[0]?.[0] ?? '';

export const decorModelId = (kind: DecorKind, model: unknown): string =>
  libraryId(kind, isText(model) && model ? model : defaultDecor(kind));

const seatModelId = (seat: string) =>
  isPreparedModelId(seat) || seat.startsWith('chair-') ? seat : `furniture-${seat}`;

/** The objects that a player may move on the floor, each with the model that it shows. */
export function placementSlots(input: unknown): Record<string, string> {
  const salon = asRecord(input);
  const slots: Record<string, string> = {};
  if (isText(salon.table) && salon.table) slots.table = salon.table;

  const seats = Number.isInteger(salon.seatCount)
    ? clamp(salon.seatCount as number, 0, MOST_PLACES)
    : DEFAULT_SEATS;
  const styles = asRecord(salon.seatStyles);
  const furniture = salon.furniture !== 'none' && salon.furniture;
  for (let index = 0; index < seats; index++) {
    const seat = styles[`seat-${index}`] || furniture || salon.chair;
    if (isText(seat) && seat) slots[`seat-${index}`] = seatModelId(seat);
  }

  for (const id of asList(salon.objects)) if (isText(id)) slots[id] = id;

  const models = asRecord(salon.decorModels);
  for (const slot of asList(salon.decorations)) {
    if (!isDecorKind(slot)) continue;
    const model = decorModelId(slot, models[slot]);
    slots[`decor-${slot}`] = model;
    // Sconces hang in pairs.
    if (slot === 'sconces') slots['decor-sconces-1'] = model;
  }

  for (const field of ['carpet', 'curtains']) {
    const value = salon[field];
    if (isText(value) && value && value !== 'none') slots[field] = libraryId(field, value);
  }
  return slots;
}

/** The recorded positions that still hold for what the salon shows now. */
export function normalizeDecorLayout(value: unknown, salon: unknown): DecorLayout {
  const items: DecorLayout['items'] = {};
  if (isRecord(value) && value.version === 1 && isRecord(value.items)) {
    for (const [slot, modelId] of Object.entries(placementSlots(salon))) {
      const item = asRecord(value.items[slot]);
      const { u, v, rotation } = item;
      if (item.modelId !== modelId || ![u, v, rotation].every(isFiniteNumber)) continue;
      items[slot] = {
        modelId,
        u: bounded(u, -1, 1, 0),
        v: bounded(v, -1, 1, 0),
        rotation: bounded(rotation, -FULL_TURN, FULL_TURN, 0),
        ...(item.inside === true && { inside: true }),
      };
    }
  }
  return { version: 1, items };
}
