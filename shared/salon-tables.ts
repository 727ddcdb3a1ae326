/*
 * Brings the saved light numbers and effect switches of the studio tables into bounds, and merges
 * them with the newer settings that are kept per model. tableEffects and tableTuning read the raw
 * record on their own and pass it through the same entry filter. modelSettings runs after them: it
 * takes their results, lays the record's newer settings over the older values and writes the
 * outcome back into both maps, so that the three agree for each table it settles.
 */
import { STUDIO_TABLES } from './catalog';
import { salonModelIds } from './object-library-ids';
import { normalizeModelSettings } from './object-library-tools';
import type { ModelSettings } from './object-registry';
import type { SalonAccess } from './salon-access';
import type { Salon } from './salon-record';
import { asRecord, clamp, isFiniteNumber, isRecord } from './values';

const STUDIO_IDS = new Set(STUDIO_TABLES.map((table) => table.id));

const EFFECTS = ['particles', 'wireframe', 'autoRotate', 'godrays', 'dynamicLight', 'sockets'];
const TUNING = ['exposure', 'env', 'normal', 'bloom', 'bump'];

type Ranges = Record<string, readonly [min: number, max: number]>;
const SIGNATURE_RANGES: Ranges = {
  exposure: [0.6, 2.2],
  env: [0.2, 3],
  normal: [0.2, 2.5],
  bloom: [0, 1.6],
};
const INTERACTIVE_RANGES: Ranges = { exposure: [0.5, 2], env: [0, 2.5], bump: [0.1, 2] };

/** Settings of models that the salon does not show are remembered too, up to a point. */
const MOST_REMEMBERED = 250;

const studioEntries = (input: unknown, access: SalonAccess) =>
  Object.entries(asRecord(input)).filter(
    ([id, entry]) => STUDIO_IDS.has(id) && isRecord(entry) && (!access.libraryKnown || access.usable(id)),
  ) as [string, Record<string, unknown>][];

export const tableEffects = (input: unknown, access: SalonAccess) =>
  Object.fromEntries(
    studioEntries(input, access).map(([id, entry]) => [id, chosen(entry, EFFECTS, 'boolean')]),
  ) as Salon['tableEffects'];

/**
 * An id with `-signature-` in it is held to one set of ranges, any other to the interactive set.
 * An interactive table with bump 5 and normal 1 comes out as bump 2 alone, since normal has no
 * range there.
 */
export function tableTuning(input: unknown, access: SalonAccess): Salon['tableTuning'] {
  const tuning: Salon['tableTuning'] = {};
  for (const [id, entry] of studioEntries(input, access)) {
    const ranges = id.includes('-signature-') ? SIGNATURE_RANGES : INTERACTIVE_RANGES;
    const numbers = Object.entries(ranges).flatMap(([key, [min, max]]) => {
      const value = entry[key];
      return isFiniteNumber(value) ? [[key, clamp(value, min, max)] as const] : [];
    });
    // A table without one usable number gets no entry, not an empty one.
    if (numbers.length) tuning[id] = Object.fromEntries(numbers);
  }
  return tuning;
}

/**
 * Walks the given keys and not those of the record, so the result has the same key order whatever
 * order the input had.
 */
const chosen = (values: Record<string, unknown>, keys: readonly string[], type: string) =>
  Object.fromEntries(keys.filter((key) => typeof values[key] === type).map((key) => [key, values[key]]));

/**
 * The settings of every model in use and of those that the player set before. A studio table keeps its light
 * and effects in the two older maps as well, which the scenes read.
 */
export function modelSettings(
  input: Record<string, unknown>,
  salon: Pick<Salon, 'tableTuning' | 'tableEffects'>,
  access: SalonAccess,
): Required<Pick<Salon, 'modelSettings' | 'tableTuning' | 'tableEffects'>> {
  const held = asRecord(input.modelSettings);
  const tuning = { ...salon.tableTuning };
  const effects = { ...salon.tableEffects };
  const settings: Record<string, ModelSettings> = {};
  // The limit counts only the ids remembered in the record; those in use and those in the two
  // older maps are added regardless. The set lets each id be settled once.
  const ids = new Set([
    ...salonModelIds(salon),
    ...Object.keys(held).slice(0, MOST_REMEMBERED),
    ...Object.keys(tuning),
    ...Object.keys(effects),
  ]);
  for (const id of ids) {
    // An id that access finds no model for gets no settings, but its entries in the copied tuning
    // and effects stay.
    const model = access.model(id);
    if (!model) continue;
    const studio = STUDIO_IDS.has(id);
    // For other models this is false, and spreading false adds nothing. The newer settings are
    // spread last below, so they win over the older maps.
    const older = studio && {
      ...asRecord(asRecord(input.tableEffects)[id]),
      ...asRecord(asRecord(input.tableTuning)[id]),
    };
    const values = normalizeModelSettings(model, { ...older, ...asRecord(held[id]) }, model.tools);
    if (Object.keys(values).length) settings[id] = values;
    if (studio) {
      tuning[id] = chosen(values, TUNING, 'number') as Record<string, number>;
      effects[id] = chosen(values, EFFECTS, 'boolean') as Record<string, boolean>;
    }
  }
  return { modelSettings: settings, tableTuning: tuning, tableEffects: effects };
}
