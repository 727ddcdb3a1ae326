import { salonModelIds } from '../../../shared/object-library';
import type { LibraryItem } from '../../../shared/object-registry';
import type { InspectedObject, PreparedLibrary } from '../../../shared/protocol/studio';
import type { ShownSalon } from '../../core/game-salon';
import { currentSession } from '../../core/server';
import { state } from '../../core/state';
import { ensureObjectResources, libraryItems, libraryModel } from '../../library/library';
import { settingsIn } from './object-commands';

/** The prepared object that "Mon univers" is about, wherever else the player may be meanwhile. */
const lookedAt = (): InspectedObject | undefined =>
  state.page.route === 'salon' ? state.studio.libraryInspect : undefined;

/** The object that is shown by itself, or the room that it is; in its place in the salon it is nothing special. */
function shownAlone(): InspectedObject | null {
  const inspect = lookedAt();
  if (!inspect) return null;
  if (inspect.mode === 'object') return inspect;
  const item = libraryModel(inspect.id);
  return item && !item.legacy && item.category === 'interior' && !state.studio.modelContext ? inspect : null;
}

async function prepare(salon: ShownSalon): Promise<PreparedLibrary> {
  const inspected = lookedAt()?.id;
  const ids = new Set([...salonModelIds(salon), ...(inspected ? [inspected] : [])]);
  const found = [...ids].map(libraryModel).filter((item): item is LibraryItem => item !== null);
  const models = [...new Map(found.map((item) => [item.id, item])).values()];
  const downloads = models
    .filter(({ id, legacy }) => !legacy || id === inspected)
    .map(({ id }) => ensureObjectResources(id));
  const resources = await Promise.all(downloads);
  return {
    models,
    resourceUrls: Object.assign({}, ...resources.map(({ urls }) => urls)),
    settings: Object.fromEntries(models.map((item) => [item.id, settingsIn(salon, item)])),
    inspect: shownAlone(),
    role: 'player',
    allowedModelIds: libraryItems()
      .filter(({ published, availability }) => published !== false && availability !== 'removed')
      .map(({ id }) => id),
    salon,
  };
}

/** Its identity says whether the 3D view has seen it: equal contents come as the same record. */
export interface Preparation {
  number: number;
  library: PreparedLibrary;
}

let last: { key: string; work: Promise<Preparation>; hasFailed?: boolean } | undefined;
let held: { text: string; preparation: Preparation } | undefined;

async function compare(work: Promise<PreparedLibrary>): Promise<Preparation> {
  const library = await work;
  const text = JSON.stringify(library);
  if (held?.text !== text) {
    held = { text, preparation: { number: (held?.preparation.number ?? 0) + 1, library } };
  }
  return held.preparation;
}

/**
 * The salon's prepared objects with their verified files. Every drawing of the page asks, so the answer comes from
 * memory as long as nothing has changed; that goes for a failed download too.
 */
export function prepareLibrary(salon: ShownSalon): Promise<Preparation> {
  const { inventoryAccess } = state;
  const { objectLibrary } = state.library;
  const { modelContext } = state.studio;
  const key = JSON.stringify([
    salon,
    lookedAt(),
    modelContext,
    objectLibrary?.server,
    objectLibrary?.version,
    inventoryAccess?.revision,
    currentSession()?.id,
  ]);
  if (last?.key !== key) {
    const attempt: typeof last = { key, work: compare(prepare(structuredClone(salon))) };
    attempt.work.catch(() => {
      attempt.hasFailed = true;
    });
    last = attempt;
  }
  return last.work;
}

/** The player asks for another attempt, or the line is back. */
export const forgetPreparation = (): void => {
  last = undefined;
};

/** Another screen or another game begins: what has failed before it need not fail there. */
export const forgetFailedPreparation = (): void => {
  if (last?.hasFailed) last = undefined;
};
