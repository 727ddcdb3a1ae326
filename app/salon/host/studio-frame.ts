import type { GameView } from '../../../shared/game';
import { isPreparedModelId } from '../../../shared/object-library-ids';
import { on } from '../../core/events';
import { displaySalon, selectedSalonSnapshot } from '../../core/game-salon';
import { roundKey } from '../../core/game-view';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { html } from '../../kit';
import { element, fill } from '../../kit/fill';
import { libraryModel, libraryReady } from '../../library/library';
import { playsIn3d } from '../device';
import { configure } from './configure';
import { NOT_LOADED, showFailure } from './failure';
import { forgetViewport, position } from './position';
import { forgetFailedPreparation } from './prepared-library';
import { rosterOf } from './roster';
import { areCardsFlying, keepTableIn3d, layoutPlayers, showFlatTable } from './studio-overlay';
import { awaitAnswer, message, objectMessage, showsViewer, studio, studioWindow } from './studio-state';
import { studioTable } from './tables';
import './frame.css';

/** Every synchronisation makes what an older one still waits for superfluous. */
let generation = 0;

const sizes = new ResizeObserver(() => {
  position();
  layoutPlayers();
});

/** The last failure that the player was told. */
let told: unknown;

let synchronizing: Promise<void> = Promise.resolve();

/** Brings the 3D view in line with the screen that has just been drawn. */
export function syncExactStudio(game?: GameView): Promise<void> {
  synchronizing = synchronize(game);
  return synchronizing;
}

/** A newer drawing of the page takes over from an older one: settles when nothing is left to be done. */
export async function studioSettled(): Promise<void> {
  let last: Promise<void> | undefined;
  while (last !== synchronizing) {
    last = synchronizing;
    await last;
  }
}

/** The screen that was drawn last, and the round on it. */
let place = '';

/** What could not be had on one screen, or in one round, is asked for again on the next. */
function tryAgainElsewhere(game?: GameView): void {
  const now = `${state.page.route} ${game ? roundKey(game) : ''}`;
  if (now === place) return;
  place = now;
  forgetFailedPreparation();
  if (studio.failure) studio.collection = '';
  delete document.querySelector<HTMLElement>('[data-room3d]')?.dataset.error;
}

async function synchronize(game?: GameView): Promise<void> {
  const turn = ++generation;
  const isLatest = () => turn === generation;
  tryAgainElsewhere(game);
  sizes.disconnect();
  const host = document.querySelector<HTMLElement>('[data-room3d]');
  const isGame = host?.dataset.room3d === 'game';
  const salon = displaySalon();
  studio.host = host ?? undefined;
  studio.game = isGame ? (game ?? studio.game) : undefined;
  if (!host || !salon.table || (isGame && (!playsIn3d() || lowWindow.matches))) {
    rest();
    if (isGame) {
      showFlatTable();
      // There is nothing to try again here.
      delete host.dataset.error;
      host.replaceChildren();
    } else if (host) fill(host, WITHOUT_TABLE);
    return;
  }

  studio.roster = studio.game ? rosterOf(studio.game) : [];
  studio.table = studioTable(salon.table);
  describe(host);
  makeHolder();
  // In a game it is a picture behind the table: the keyboard and screen readers go past it.
  studio.holder!.inert = isGame;
  if (isGame) keepTableIn3d();
  // At the flat table nobody waits for a broken scene; the notice beside it offers another attempt.
  if (isGame && host.dataset.error) return;
  const arena = isGame && document.querySelector('.table-arena');
  // Both are told at once, after the browser has laid out the page anyway.
  for (const watched of [host, arena]) if (watched) sizes.observe(watched);

  // A page that has no size yet could not draw anything.
  position();
  if (isPageMissing()) {
    // Building a table takes the page's time, which belongs to the cards; it begins when they lie still.
    if (isGame && (state.table.tablePreparing || areCardsFlying())) return;
    load(pageToShow());
  }
  if (!studio.isLoaded) await studio.loading?.result;
  if (!isLatest()) return;
  // The screen may have been drawn anew since the picture was lost: the notice stays until there is one again.
  if (studio.failure && !host.dataset.error && !(isGame && studio.isLoaded)) showFailure(studio.failure);
  if (!studio.isLoaded) return;
  if (isGame && isPreparedModelId(salon.table) && !libraryModel(salon.table)) {
    // A page that opens in the middle of a game: another table would only stand in for the player's own.
    await libraryReady().catch(() => {});
    if (!isLatest()) return;
    studio.table = studioTable(salon.table);
    describe(host);
  }
  try {
    await configure(isLatest);
    if (isLatest()) layoutPlayers();
  } catch (failure) {
    if (!isLatest()) return;
    showFailure(NOT_LOADED);
    // Every drawing finds the same failure until the player asks for another attempt.
    if (failure === told) return;
    told = failure;
    toast((failure instanceof Error && failure.message) || NOT_LOADED, 'error');
  }
}

const WITHOUT_TABLE = html`<p class="studio-error">Les tables sont momentanément indisponibles.</p>`;

/** The hand leaves so little of these windows that only the flat table shows everything. */
const lowWindow = matchMedia(
  '(max-width: 639px) and (max-height: 599px), (max-height: 379px), (min-width: 1024px) and (min-height: 521px) and (max-height: 599px)',
);
lowWindow.addEventListener('change', () => {
  if (studio.game) void syncExactStudio();
});

function rest(): void {
  delete studio.host?.dataset.ready;
  studio.holder?.toggleAttribute('data-resting', true);
  message('active', { value: false });
}

function describe(host: HTMLElement): void {
  const isOnline = Boolean(studio.game) && state.page.mode === 'online';
  const selected = isOnline ? selectedSalonSnapshot(state) : undefined;
  Object.assign(host.dataset, {
    table: studio.table!.id,
    seatCount: studio.game ? studio.roster.length : (displaySalon().seatCount ?? 4),
    salonOwner: selected?.ownerId ?? '',
    salonRevision: selected?.revision ?? '',
  });
}

export function makeHolder(): void {
  if (studio.holder) return;
  studio.holder = element(html`<div id="exact-studio-root" data-resting></div>`);
  // Before the application: a game is drawn over it without being lifted.
  document.body.prepend(studio.holder);
}

const inspected = () => (state.page.route === 'salon' && state.studio.libraryInspect) || undefined;

function pageToShow(): typeof studio.collection {
  const object = inspected();
  return object?.mode === 'object' && libraryModel(object.id)
    ? 'object-preview'
    : studio.table!.studio.collection;
}

const isPageMissing = () => !studio.frame || studio.collection !== pageToShow();

/** Puts another page into the frame. */
export function load(page: typeof studio.collection): void {
  if (showsViewer()) objectMessage({ type: 'dispose' });
  studioWindow()?.kvStudioDispose?.();
  studio.loading?.settle(false);
  studio.applying?.settle(false);
  forgetViewport();

  // Until the next picture is there, the screen shows what it has itself.
  delete studio.host?.dataset.ready;
  const { name, studio: scene } = studio.table!;
  const shown = page === 'object-preview' ? libraryModel(inspected()!.id)!.name : name;
  const frame = document.createElement('iframe');
  frame.title = `Aperçu 3D · ${shown}`;
  frame.sandbox.add('allow-scripts', 'allow-same-origin');
  frame.src = `studios/${page}.html?theme=${encodeURIComponent(scene.theme)}`;
  Object.assign(studio, {
    frame,
    collection: page,
    isLoaded: false,
    failure: undefined,
    isTableReady: false,
    viewed: undefined,
    applied: '',
    applying: undefined,
    loading: awaitAnswer(() =>
      showFailure('La scène prend trop de temps à charger.', { isAnnounced: false }),
    ),
  });
  // A page that can't be had at all leaves the browser's own in its place.
  frame.addEventListener('load', () => {
    if (frame !== studio.frame || studioWindow()) return;
    studio.loading?.settle(false);
    showFailure(NOT_LOADED);
  });
  studio.holder!.replaceChildren(frame);
}

const FENCE = 16;
const after = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** A new table comes with its room when that was built while the player was choosing; the deal waits no longer. */
const PATIENCE = 300;

/** Settles once the graphics card has finished the picture that was asked for last. */
export async function waitForStudioFrame(): Promise<void> {
  const { frame } = studio;
  if (!studio.isLoaded) return;
  const end = performance.now() + PATIENCE;
  await Promise.race([synchronizing, after(PATIENCE)]);
  while (frame === studio.frame && studio.isLoaded && performance.now() < end) {
    if (studioWindow()?.kvStudioFrameReady?.() !== false) return;
    await after(FENCE);
  }
}

/** How long the cards must have lain still. */
const CALM = 300;
let calm: ReturnType<typeof setTimeout> | undefined;

on('korvane-card-motion', (moving) => {
  clearTimeout(calm);
  if (moving || !studio.game || !isPageMissing()) return;
  calm = setTimeout(() => {
    if (studio.host?.isConnected && isPageMissing()) void syncExactStudio();
  }, CALM);
});
