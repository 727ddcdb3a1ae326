/*
 * Keeps one 3D room for the page and carries its canvas from host to host as screens are rendered.
 * A sync first writes the wanted host, mode and game onto the room, waits for the first load if
 * there has been none, enters the host, waits for the reference models, and then rebuilds and
 * draws. Other syncs can run during these waits, so after each one it checks that the room still
 * belongs to its host. The events, timers and exported helpers below act on the same shared room.
 */
import { on } from '../../app/core/events';
import { state } from '../../app/core/state';
import { html } from '../../app/kit';
import { element, fill } from '../../app/kit/fill';
import { wantsMotion } from '../../app/table/calls/place';
import type { GameView } from '../../shared/game/types';
import { buildArchitecture } from './architecture';
import { openCamera, resetCamera, showView } from './camera';
import { type CardAnchor, cardAnchors } from './card-anchors';
import { createRoom } from './create';
import { applyQuality, readDevice } from './device';
import { showFans } from './fan';
import { isOnShow } from './frame';
import { ensureReferenceModels, loadModels } from './models';
import type { Room, RoomMode } from './record';
import { recycleBank } from './recycle-bank';
import { pruneModelLibrary } from './reference-models';
import { isNarrow, resize } from './resize';
import { isSalonView, shownSalon } from './salon';
import { isArranging, selectCurrent } from './selection';
import { surfaceOf } from './surface';
import './room-3d.css';

/** There is one for the whole page; it moves from screen to screen. */
let room: Room | undefined;
/**
 * Set while the first load runs, so that syncs arriving meanwhile await the same load instead of
 * starting a second one.
 */
let opening: Promise<void> | undefined;
const sizes = new ResizeObserver(() => room?.resize());

/**
 * More players than this mark the surface as crowded: 8 give "false", 9 give "true", and without a
 * game the count is 0.
 */
const CROWD = 8;

/** Shows the room in the page's first element with `data-room3d`, as the page is now. Called after every render. */
export async function syncRoom3D(game?: GameView): Promise<void> {
  const host = document.querySelector<HTMLElement>('[data-room3d]');
  if (!host) return unmount();
  try {
    await show(host, game);
  } catch (error) {
    console.error('Korvane 3D:', (error as Error).message);
    // A newer sync may have moved the room to another host, whose canvas must stay. After a failed
    // open() there is no room left and the test is false as well.
    if (room?.host === host) unmount();
    // The flat salon takes over.
    surfaceOf({ host, mode: host.dataset.room3d as RoomMode })?.classList.remove('room3d-ready');
    host.dataset.error = 'true';
    fill(
      host,
      html`<p class="room3d-error">La vue 3D n’a pas pu s’ouvrir sur cet appareil. L’aperçu du salon reste disponible.</p>`,
    );
  }
}

/** Nothing moves while nobody looks. */
function rest(shown: Room): void {
  shown.action?.cancel();
  cancelAnimationFrame(shown.frame);
  shown.frame = 0;
}

/**
 * Takes the canvas out of the page but keeps the room with its renderer and models, so the next
 * screen can use them without loading again.
 */
function unmount(): void {
  if (!room) return;
  rest(room);
  // A show() that is still waiting compares this with its own host, finds a difference and stops.
  room.host = undefined;
  sizes.disconnect();
  room.renderer.domElement.remove();
}

async function show(host: HTMLElement, game?: GameView): Promise<void> {
  const mode = host.dataset.room3d as RoomMode;
  room ??= createRoom(host, mode);
  const shown = room;
  // Written before the first wait, so the latest call decides: an earlier one for another host
  // turns stale, and an earlier one for the same host goes on with the newest game.
  Object.assign(shown, { host, mode, game, isPortrait: mode === 'game' && isNarrow() });
  /** Another screen may have taken the room while this one waited for it. */
  const isStale = () => shown.host !== host || !host.isConnected;

  if (!shown.isReady) await (opening ??= open(shown));
  if (isStale()) return;
  enter(shown, host);
  // A room that was ready before skips open(), yet the salon or game to show may have changed
  // since its models were loaded.
  await ensureReferenceModels(shown);
  if (isStale()) return;

  // Nothing from here on is awaited, so no other call can take the room between these steps.
  shown.rebuild();
  resize(shown);
  selectCurrent(shown);
  pruneModelLibrary(shown.library, shown.wantedModels);
  describe(shown, host);
  shown.requestDraw();
}

/** Moves the canvas into its new place and makes it what this place needs. */
function enter(shown: Room, host: HTMLElement): void {
  const { mode, renderer, controls, game } = shown;
  const isSalon = isSalonView(shown);
  const canvas = renderer.domElement;
  const surface = surfaceOf(shown);
  if (!surface) throw new Error('Il manque la place du salon dans la page.');
  // Replacing the children also removes the loading text. When the canvas is already in this host,
  // nothing is replaced and the note isn't added a second time.
  if (canvas.parentElement !== host) {
    host.replaceChildren(canvas);
    if (isSalon) host.append(element(html`<p class="room3d-preview-note">Version d’essai 3D</p>`));
  }
  surface.classList.add('room3d-ready');
  surface.dataset.crowded = String((game?.players.length ?? 0) > CROWD);
  // Drops the elements of the former screen before the new ones are watched.
  sizes.disconnect();
  sizes.observe(host);
  // In a game the surface is the table arena, found apart from the host, so a change in the size
  // of either must count.
  if (!isSalon) sizes.observe(surface);

  // While furniture is being arranged a drag moves a piece; the same drag must not turn the camera
  // too.
  controls.enabled = isSalon && !isArranging(shown);
  controls.enableDamping = wantsMotion();
  canvas.tabIndex = isSalon ? 0 : -1;
  canvas.ariaLabel = isArranging(shown)
    ? 'Salon 3D : glissez le meuble sélectionné ou utilisez les flèches'
    : 'Salon 3D : glissez pour tourner, pincez pour zoomer';
  applyQuality(shown);
  void readDevice(shown);
  // cameraMode still holds the mode of the last entry here, so the camera is opened on a change of
  // mode and not on every render. It must be updated after this test.
  if (isSalon && shown.cameraMode !== mode) openCamera(shown);
  shown.cameraMode = mode;
}

/** Loads what the first picture needs. After a failure the next screen starts again with a new room. */
async function open(opened: Room): Promise<void> {
  try {
    await loadModels(opened);
    await ensureReferenceModels(opened);
    buildArchitecture(opened);
    resetCamera(opened, false);
    opened.isReady = true;
  } catch (error) {
    // Browsers allow only a limited number of WebGL contexts, so this one is given up before
    // another room creates its own.
    opened.renderer.dispose();
    opened.renderer.forceContextLoss();
    // With no room left, the next show() creates one; a room that is kept would hold a disposed
    // renderer.
    room = undefined;
    throw error;
  } finally {
    // Cleared after a failure too, or later calls would keep awaiting the same rejected promise.
    opening = undefined;
  }
}

/** Notes on the host what it shows. */
function describe({ mode, seats, ...shown }: Room, host: HTMLElement): void {
  const { table, chair, background, seatCount } = shownSalon({ mode });
  const isGame = mode === 'game';
  const figures = seats.filter(({ group }) => group);
  const isOnline = isGame && state.page.mode === 'online';
  // A dataset stores strings, so a missing value would read "undefined"; that is why the salon
  // owner falls back to an empty text and the seat count of a salon to 4.
  Object.assign(host.dataset, {
    ready: 'true',
    seatCount: isGame ? seats.length : (seatCount ?? 4),
    actorCount: figures.length,
    importedActorCount: figures.filter(({ head }) => !head).length,
    environment: shown.environment?.root.name ?? background,
    table,
    chair,
    salonOwner: (isOnline && state.online.room?.decor?.selected?.ownerId) || '',
  });
  // An earlier failure on the same host may have left its mark.
  delete host.dataset.error;
}

export function setRoomDealing(isDealing: boolean): void {
  if (!room) return;
  showFans(room, isDealing);
  room.requestDraw();
}

/**
 * Does nothing when there is no room or no running action.
 */
export const cancelRoomEffects = (): void => room?.action?.cancel();

export const roomCardAnchors = (): Map<string, CardAnchor> => (room ? cardAnchors(room) : new Map());

/**
 * Resolves to false at once when there is no room.
 */
export const animateRoomBankRecycle = async ({ duration = 3400 } = {}): Promise<boolean> =>
  !!room && recycleBank(room, duration);

/** What drawing the room takes; nothing before it exists. */
export function room3DMetrics() {
  if (!room) return undefined;
  const { renderer, library, quality, budget } = room;
  const { render, memory } = renderer.info;
  return {
    calls: render.calls,
    triangles: render.triangles,
    geometries: memory.geometries,
    textures: memory.textures,
    cachedModels: library.size,
    quality: quality.tier,
    renderAverageMs: budget.average ?? 0,
  };
}

/**
 * Requests that come before the room is ready are dropped, not queued. A lost selection does no
 * harm, since show() selects the current piece itself.
 */
const whenReady = (act: (ready: Room) => void) => {
  if (room?.isReady) act(room);
};

on('korvane-camera-reset', () => whenReady((ready) => resetCamera(ready)));
on('korvane-room-view', (name) => whenReady((ready) => showView(ready, name)));
on('korvane-room-selection', () =>
  whenReady((ready) => {
    selectCurrent(ready);
    ready.requestDraw();
  }),
);

document.addEventListener('visibilitychange', () => {
  if (!room) return;
  if (document.hidden) rest(room);
  else room.requestDraw();
});

setInterval(() => {
  if (room && isOnShow(room)) void readDevice(room);
}, 30_000);

// Listening on the document also reaches fields that a later render puts into the page.
document.addEventListener('input', ({ target }) => {
  if (!(target as Element).matches('[data-salon], [data-scene-scale]')) return;
  // Whoever else hears the field writes its value into the salon first.
  setTimeout(() =>
    whenReady((ready) => {
      // The new choice may need other models, so the rebuild waits until they are there.
      ensureReferenceModels(ready)
        .then(() => {
          ready.signature = '';
          ready.rebuild();
        })
        .catch((error: Error) => console.error('Korvane 3D:', error.message));
    }),
  );
});
