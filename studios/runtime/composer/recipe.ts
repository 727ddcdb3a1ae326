/*
 * Turns a studio configuration into the prepared models to compose, or into undefined when none is
 * to be shown. recipeOf keeps the usable models, picks either the inspected one or those the salon
 * names, then normalizes their settings into a key. seatModel reads the finished recipe to find
 * the model of a single seat.
 */
import { isPreparedModelId, isPreparedObject, salonModelIds } from '../../../shared/object-library-ids';
import type { LibraryItem } from '../../../shared/object-registry';
import type { PreparedLibrary, StudioConfiguration } from '../../../shared/protocol/studio';
import { bounded, isText } from '../../../shared/values';
import { normalizeLibrarySettings } from './library-settings';
import type { StageKey } from './stage';

const MOST_SEATS = 20;

const places = (value: unknown): number => Math.round(bounded(value, 0, MOST_SEATS, 4));

/** What a configuration asks to compose; nothing when the page's own table does. */
export interface Recipe {
  key: StageKey;
  library: PreparedLibrary;
  models: Map<string, LibraryItem>;
  allowedIds: string[];
}

/** Only a prepared interior can be shown as a room of its own; any other room is the furnished room's business. */
function inspectionOf({ inspect }: PreparedLibrary, models: Recipe['models']) {
  // A room inspection whose id is no usable interior becomes null, so the salon is composed
  // instead. In other modes an unknown id stays, and recipeOf then gives up.
  return inspect?.mode === 'room' && models.get(inspect.id)?.kind !== 'interior' ? null : (inspect ?? null);
}

export function recipeOf({
  library,
  mode,
  theme,
  playerIds = [],
  decor,
}: StudioConfiguration): Recipe | undefined {
  if (!Array.isArray(library?.models)) return undefined;
  const usable = library.models.filter(
    (model) => isPreparedObject(model) && model.published !== false && model.availability !== 'removed',
  );
  const models = new Map(usable.map((model) => [model.id, model]));
  const salon = library.salon ?? {};
  const allowedIds = Array.isArray(library.allowedModelIds)
    ? [...new Set(library.allowedModelIds.filter(isPreparedModelId))]
    : [...models.keys()];
  const inspect = inspectionOf(library, models);
  if (inspect && !models.has(inspect.id)) return undefined;

  // Ids without a usable model drop out here, so the lookups with "!" further down always find
  // one.
  const inSalon = (id: string) => models.has(id) && models.get(id)!.kind !== 'cards';
  const selected = inspect ? [inspect.id] : salonModelIds(salon).filter(inSalon);
  if (!selected.length) return undefined;
  const barred = (id: string) => !allowedIds.includes(id) || models.get(id)!.availability === 'blocked';
  if (!inspect && selected.some(barred)) throw new Error('Un objet du salon n’est plus autorisé.');

  // Settings of the library replace those of the salon for a model as a whole; the two are not
  // merged.
  const settings = Object.fromEntries(
    selected.map((id) => [
      id,
      normalizeLibrarySettings(
        models.get(id)!,
        library.settings?.[id] ?? salon.modelSettings?.[id],
        allowedIds,
      ),
    ]),
  );
  const versions = selected.map((id) => {
    const { objectVersion, tools, collection } = models.get(id)!;
    return [objectVersion, tools, library.resourceUrls[`runtime/${collection}.js`]];
  });
  // An empty player list counts 0 and falls through to the decor's seats, then the salon's: no
  // players and 6 decor seats ask for 6.
  const key: StageKey = {
    selected,
    inspect,
    settings,
    count: places(playerIds.length || (decor?.seats ?? salon.seatCount)),
    anchorCount: places(salon.seatCount),
    mode,
    theme: inspect || models.has(salon.table ?? '') ? undefined : theme,
    seatStyles: salon.seatStyles,
    older: inspect ? [] : [salon.furniture, salon.interior].filter((id) => !models.has(id ?? '')),
    versions,
  };
  return { key, library: { ...library, salon }, models, allowedIds };
}

/** The model of a seat: its own, or the salon's. */
export function seatModel({ models, library }: Recipe, index: number): LibraryItem | undefined {
  const { seatStyles, furniture } = library.salon;
  const own = seatStyles?.[`seat-${index}`];
  // A style without a usable model falls back to the salon's furniture, but one naming a model of
  // another kind leaves the seat without any.
  const id = own && models.has(own) ? own : furniture;
  const model = isText(id) ? models.get(id) : undefined;
  return model?.kind === 'furniture' ? model : undefined;
}
