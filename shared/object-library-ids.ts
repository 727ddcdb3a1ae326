import { PREPARED_KINDS } from './prepared-models-data';
import { asList, asRecord, isText } from './values';

/** Every prepared model with its kind. */
const kinds = new Map<unknown, string>();
for (const [collection, list] of Object.entries(PREPARED_KINDS)) {
  let kind = '';
  for (const [index, next] of list.split(' ').entries()) {
    kind = next || kind;
    if (kind !== '-') kinds.set(`${collection}-${String(index + 1).padStart(2, '0')}`, kind);
  }
}

export const preparedKind = (id: unknown): string | undefined => kinds.get(id);

export const isPreparedModelId = (value: unknown): boolean => kinds.has(value);

export function isPreparedObject(
  item: { id: string; renderer?: string; collection?: string } | null | undefined,
): boolean {
  return (
    isPreparedModelId(item?.id) &&
    item!.renderer === 'procedural-collections-v1' &&
    item!.collection === item!.id.slice(0, -3)
  );
}

/**
 * The library id behind what a salon field or decoration slot stores: prepared models are stored by their
 * id, older pieces by a value that is unique only within the field.
 */
export const libraryId = (field: string, value: string): string =>
  isPreparedModelId(value) ? value : `${field}-${value}`;

const CATALOG_FIELDS = ['table', 'chair', 'back', 'mascot', 'background'];
const ROOM_FIELDS = ['interior', 'exterior', 'furniture', 'curtains', 'carpet'] as const;

/** Every library object that a salon uses, each once. */
export function salonModelIds(input: unknown): string[] {
  const salon = asRecord(input);
  const models = asRecord(salon.decorModels);
  const back = salon.cardBack;
  const ids = [
    ...CATALOG_FIELDS.map((field) => salon[field]).filter((id) => id !== ''),
    isText(back) && back.startsWith('tier_') ? `cards-${back}` : back,
    ...ROOM_FIELDS.map((field) => {
      const value = salon[field];
      return isText(value) && value !== 'none' && value !== 'studio' && libraryId(field, value);
    }),
    ...asList(salon.objects),
    ...asList(salon.decorations).map((slot) => {
      const value = isText(slot) && models[slot];
      return isText(value) && libraryId(slot as string, value);
    }),
    ...Object.values(asRecord(salon.seatStyles)),
  ];
  return [...new Set(ids.filter(isText))];
}
