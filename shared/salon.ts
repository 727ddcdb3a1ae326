/*
 * Turns an unknown value into a complete salon, field by field. Each helper reads its part of the
 * raw record, asks the access object what may be used, and falls back to a default or leaves the
 * entry out. normalizeSalon first settles the choices that others depend on, then assembles the
 * record, then merges the model settings if the library is known, and lays out the decorations
 * last from the finished salon. The lists and maps built here follow fixed keys or the order of
 * the input, so that a second pass gives the same result.
 */
import { CATALOG } from './catalog';
import { isCardTier } from './catalog-tiers';
import type { RightsList } from './cosmetic-access';
import { DECOR_KINDS, isDecorKind } from './decor-kinds';
import { decorModelId, FULL_TURN, normalizeDecorLayout } from './decor-placement';
import { LEGACY_MODEL_ROWS } from './legacy-model-data';
import { libraryId } from './object-library-ids';
import type { LibraryContext } from './object-registry';
import { type SalonAccess, salonAccess } from './salon-access';
import { DEFAULT_SALON, type Placement, type Point, type Position3d, type Salon } from './salon-record';
import { modelSettings, tableEffects, tableTuning } from './salon-tables';
import { asList, asRecord, bounded, isFiniteNumber, isRecord, type UnknownRecord } from './values';

export * from './salon-record';

/**
 * Runs from seat-0 to seat-19, well beyond the largest seat count, so places and styles of seats
 * that are not in use at present are kept.
 */
const SEAT_KEYS = Array.from({ length: 20 }, (_, index) => `seat-${index}`);
/**
 * Typed as unknown so that includes takes a raw value; the text '4' doesn't match the number 4.
 */
const SEAT_COUNTS: readonly unknown[] = [0, 2, 4, 6];

type CatalogField = 'table' | 'background' | 'back' | 'mascot' | 'chair';

const isColor = (value: unknown): value is string =>
  typeof value === 'string' && /^#[0-9a-f]{6}$/i.test(value);

/**
 * The first permitted id wins, in this order: the saved one, the default, then the catalogue from
 * top to bottom. For tables only the entries marked as studio come into question. If none is
 * permitted, a table may still come from anyTable; other fields end as an empty string.
 */
function catalogChoice(field: CatalogField, input: UnknownRecord, access: SalonAccess): string {
  const candidates = CATALOG.filter((item) => item.kind === field && (field !== 'table' || item.studio));
  const ids = [input[field], DEFAULT_SALON[field], ...candidates.map((item) => item.id)];
  return ids.find((id) => access.allowed(field, id)) ?? ((field === 'table' && access.anyTable()) || '');
}

function cardBackChoice(input: UnknownRecord, back: string, access: SalonAccess): string {
  // Only the first of the three that is filled in gets a chance. If cardBack is set but refused,
  // cardTier isn't tried and the already settled `back` is used.
  const id = input.cardBack || input.cardTier || input.back;
  if (access.allowed('back', id) || access.prepared('cards', id)) return id;
  return isCardTier(id) && access.usable(`cards-${id}`, `korvane.cards.${id}`) ? id : back;
}

/** One of the older choices of a room part or decoration slot, or a prepared model made for it. */
const isChoice = (field: string, value: unknown, access: SalonAccess): value is string =>
  !!LEGACY_MODEL_ROWS[field]?.some(([choice]) => choice === value) || access.prepared(field, value);

/**
 * The value has to be a known choice before its library id is formed and asked about; failing
 * either test gives `none`, which differs by part: 'studio' for the interior, 'none' for the
 * others.
 */
const roomPart = (field: string, input: UnknownRecord, none: string, access: SalonAccess): string => {
  const value = input[field];
  return isChoice(field, value, access) && access.usable(libraryId(field, value)) ? value : none;
};

function objectChoices(input: UnknownRecord, access: SalonAccess): string[] {
  // A missing list means the default objects, but an empty one is respected and stays empty. Of
  // duplicates the first keeps its position.
  const objects: readonly unknown[] = Array.isArray(input.objects) ? input.objects : DEFAULT_SALON.objects;
  return [...new Set(objects)].filter((id) => access.allowed('object', id));
}

/** The entries of a map that stand under one of the keys and are records. */
function pick<Value>(
  map: unknown,
  keys: readonly string[],
  copy: (entry: UnknownRecord) => Value,
): Record<string, Value> {
  const entries = asRecord(map);
  return Object.fromEntries(
    keys.flatMap((key) => {
      // Asking for an own property keeps out what the map merely inherits. An absent key gives
      // false, which is no record, and so is left out.
      const entry = Object.hasOwn(entries, key) && entries[key];
      return isRecord(entry) ? [[key, copy(entry)]] : [];
    }),
  );
}

/**
 * Each missing or unusable number gets its own fallback: `{ x: 400 }` becomes x 100, y 75, scale
 * 100.
 */
const placement = ({ x, y, scale }: UnknownRecord): Placement => ({
  x: bounded(x, 0, 100, 50),
  y: bounded(y, 0, 100, 75),
  scale: bounded(scale, 65, 140, 100),
});

/**
 * Same rule as for placement, with the origin as fallback; an x of 9 becomes 6.
 */
const position3d = ({ x, y, z, rotation, scale }: UnknownRecord): Position3d => ({
  x: bounded(x, -6, 6, 0),
  y: bounded(y, 0, 3, 0),
  z: bounded(z, -6, 6, 0),
  rotation: bounded(rotation, -FULL_TURN, FULL_TURN, 0),
  scale: bounded(scale, 65, 140, 100),
});

/**
 * Anything but three finite numbers rejects the whole point, whereas a number out of reach is only
 * pulled in: with a reach of 13, [0, 20, 1] becomes [0, 13, 1].
 */
function point(value: unknown, reach: number): Point | undefined {
  if (!Array.isArray(value) || value.length !== 3 || !value.every(isFiniteNumber)) return undefined;
  return value.map((axis) => bounded(axis, -reach, reach, 0)) as Point;
}

/**
 * Half a camera is none: if one point is unsound the result is undefined, and normalizeSalon then
 * omits the key altogether.
 */
function camera(value: unknown): Salon['camera3d'] {
  const { position, target } = asRecord(value);
  const from = point(position, 13);
  const to = point(target, 6);
  return from && to && { position: from, target: to };
}

function seatStyles(input: unknown, access: SalonAccess): Salon['seatStyles'] {
  const styles = asRecord(input);
  return Object.fromEntries(
    SEAT_KEYS.flatMap((key) => {
      const style = styles[key];
      return access.allowed('chair', style) || access.prepared('furniture', style) ? [[key, style]] : [];
    }),
  );
}

/**
 * Settles which model each slot wears, without asking whether an older choice is usable;
 * decorations does that when it decides which slots stand.
 */
const decorModels = (input: unknown, access: SalonAccess): Salon['decorModels'] => {
  const models = asRecord(input);
  return Object.fromEntries(
    Object.keys(DECOR_KINDS).flatMap((slot) => {
      const model = models[slot];
      return isChoice(slot, model, access) ? [[slot, model]] : [];
    }),
  );
};

/**
 * A slot is judged together with its chosen model, so the models must be settled first. Unknown
 * kinds and repeats drop out.
 */
const decorations = (input: unknown, models: Salon['decorModels'], access: SalonAccess): string[] =>
  [...new Set(asList(input).filter(isDecorKind))].filter((slot) =>
    access.usable(decorModelId(slot, models[slot])),
  );

/**
 * Makes a sound salon that the player may use out of any record, however old or foreign. What the player may
 * not use gives way to something that everybody has. Its own result comes back unchanged.
 */
export function normalizeSalon(
  value: unknown,
  rights: RightsList = [],
  context?: Pick<LibraryContext, 'items'> | null,
): Salon {
  // Anything that is not a record counts as an empty one, so even null leads to a full salon.
  const input = asRecord(value);
  const access = salonAccess(rights, context);
  const back = catalogChoice('back', input, access);
  const objects = objectChoices(input, access);
  const models = decorModels(input.decorModels, access);
  const camera3d = camera(input.camera3d);
  // Only these may have a place. The objects are the permitted ones, so the place of a refused
  // object goes with it.
  const places = ['table', 'deck', 'mascot', ...objects, ...SEAT_KEYS];

  const salon: Omit<Salon, 'decorLayout'> = {
    table: catalogChoice('table', input, access),
    background: catalogChoice('background', input, access),
    back,
    mascot: catalogChoice('mascot', input, access),
    chair: catalogChoice('chair', input, access),
    feltColor: isColor(input.feltColor) ? input.feltColor : '',
    lighting: bounded(input.lighting, 25, 90, DEFAULT_SALON.lighting),
    seatCount: SEAT_COUNTS.includes(input.seatCount) ? (input.seatCount as number) : DEFAULT_SALON.seatCount,
    objects,
    placements: pick(input.placements, places, placement),
    positions3d: pick(input.positions3d, places, position3d),
    seatStyles: seatStyles(input.seatStyles, access),
    cardBack: cardBackChoice(input, back, access),
    ...(camera3d && { camera3d }),
    timeOfDay: input.timeOfDay === 'night' ? 'night' : 'day',
    interior: roomPart('interior', input, 'studio', access),
    exterior: roomPart('exterior', input, 'none', access),
    decorModels: models,
    furniture: roomPart('furniture', input, 'none', access),
    curtains: roomPart('curtains', input, 'none', access),
    carpet: roomPart('carpet', input, 'none', access),
    tableTuning: tableTuning(input.tableTuning, access),
    decorations: decorations(input.decorations, models, access),
    tableEffects: tableEffects(input.tableEffects, access),
  };
  // Replaces the tuning and effects set above with the merged ones and adds modelSettings. Without
  // a known library that key is not written. It has to happen before the layout, which is worked
  // out from this salon.
  if (access.libraryKnown) Object.assign(salon, modelSettings(input, salon, access));
  return { ...salon, decorLayout: normalizeDecorLayout(input.decorLayout, salon) };
}
