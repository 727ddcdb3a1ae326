import type { StudioConfiguration } from '../../../shared/protocol/studio';
import { displaySalon } from '../../core/game-salon';
import { roundKey } from '../../core/game-view';
import { state } from '../../core/state';
import { wantsMotion } from '../../table/calls/place';
import { drawnBy } from '../device';
import { studioConfiguration } from './configuration';
import { showFailure } from './failure';
import { position } from './position';
import { type Preparation, prepareLibrary } from './prepared-library';
import {
  awaitAnswer,
  isActive,
  message,
  objectMessage,
  showsViewer,
  studio,
  tellActive,
} from './studio-state';

export type Wanted = Omit<StudioConfiguration, 'requestId' | 'library' | 'active'>;

/** What the screen wants to see. */
function wanted(host: HTMLElement): Wanted {
  const { settings } = state;
  const { route } = state.page;
  const { roomLayoutUI, modelContext, libraryInspect, modelInspect } = state.studio;
  const isGame = host.dataset.room3d === 'game';
  const isHome = route === 'salon';
  // The processor has the page to draw as well: one still picture after each change.
  const isSlow = drawnBy() === 'processor';
  const configuration = studioConfiguration({
    salon: displaySalon(),
    table: studio.table!,
    mode: isGame ? 'game' : 'preview',
    route,
    playerIds: studio.roster,
    seatCount: Number(host.dataset.seatCount),
    seatKey: studio.game && roundKey(studio.game),
    // An older piece is looked at only together with its entry of the library.
    inspect: (isHome && !modelContext && libraryInspect && modelInspect) || null,
    view: host.dataset.studioView ?? (state.studio.studioRoomView ? 'room' : 'orbit'),
    reduceMotion: !wantsMotion() || isSlow,
    graphics: isSlow ? 'economy' : (settings.graphics as StudioConfiguration['graphics']),
  });
  const enabled = isHome && Boolean(roomLayoutUI?.editing);
  return {
    ...configuration,
    universe: host.dataset.room3d === 'universe',
    placement: { enabled, selected: roomLayoutUI?.selected ?? '' },
  };
}

/** The frame shows what the screen wants: the screen's own waiting texts go. */
function readyHost(host: HTMLElement): void {
  delete host.dataset.error;
  studio.failure = undefined;
  studio.isTableReady = host.dataset.room3d === 'game';
  const { collection, appliedInterior } = studio;
  Object.assign(host.dataset, { ready: 'true', collection, environment: appliedInterior });
  host.closest('.room-stage')?.classList.add('room3d-ready');
  for (const waiting of host.querySelectorAll('.studio-loading, .room3d-loading, .studio-error'))
    waiting.remove();
  position();
}

/** Brings the frame's page in line with the salon on show; nothing is sent when it shows that already. */
export async function configure(isLatest: () => boolean): Promise<void> {
  const { host } = studio;
  if (!studio.table || !host?.isConnected || !studio.isLoaded) return;
  const preparation = await prepareLibrary(displaySalon());
  if (!isLatest() || !host.isConnected) return;

  if (!(await show(wanted(host), preparation))) return;
  // Another screen may have come meanwhile; it asks for itself.
  if (host !== studio.host || !host.isConnected) return;
  readyHost(host);
  tellActive();
}

/**
 * Has the frame's page show this, and settles once it does; false when it can't, or something newer is asked for. Nothing
 * is sent when it shows that already. All that changes the whole picture comes through here, so what is noted of it holds.
 */
export async function show(configuration: Wanted, preparation: Preparation): Promise<boolean> {
  const key = `${preparation.number} ${studio.collection} ${JSON.stringify(configuration)}`;
  if (key === studio.applied) return true;
  if (key !== studio.applying?.key) ask(key, configuration, preparation);
  const request = studio.applying!;
  const isGood = await request.result;
  if (studio.applying === request) {
    studio.applying = undefined;
    if (isGood) studio.applied = key;
  }
  return isGood;
}

function ask(key: string, configuration: Wanted, { library }: Preparation): void {
  studio.applying?.settle(false);
  studio.applied = '';
  const requestId = ++studio.requestId;
  studio.applying = {
    key,
    ...awaitAnswer(() => {
      if (requestId === studio.requestId) showFailure('La scène ne répond pas.');
    }),
  };
  position();
  if (!showsViewer()) {
    message('configure', { requestId, ...configuration, library, active: isActive() });
    return;
  }
  const item = library.models.find(({ id }) => id === library.inspect?.id);
  if (!item) {
    studio.applying.settle(false);
    studio.applying = undefined;
    throw new Error('Cet objet n’est plus disponible.');
  }
  // Until another object is there, its picture is seen, and not what the frame does meanwhile.
  if (item.id !== studio.viewed?.item.id) delete studio.host?.dataset.ready;
  const { resourceUrls, role, allowedModelIds, settings } = library;
  const { reduceMotion } = configuration;
  studio.viewed = {
    ...{ item, resourceUrls, role, allowedModelIds, reduceMotion },
    values: settings[item.id] ?? {},
  };
  objectMessage({ type: 'configure', requestId, ...studio.viewed });
}
