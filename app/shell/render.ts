import type { GameView } from '../../shared/game';
import type { Markup } from '../../shared/markup';
import { syncServerMigrationNotice } from '../account/door';
import { gameView } from '../core/game-view';
import { hub } from '../core/hub';
import { currentIdentity } from '../core/server';
import { state } from '../core/state';
import { theme } from '../core/theme';
import { fill } from '../kit/fill';
import { type FocusSnapshot, focusHeading, rememberFocus, restoreFocus } from '../kit/focus';
import { Part, redraw, remember } from '../kit/parts';
import { renewAroundFocus } from '../kit/renew';
import { syncDiscoveryRoute } from '../online/directory/door';
import { syncFriendsRoute } from '../online/friends/door';
import { syncSocial } from '../online/talk/door';
import { syncRemoteAvatars } from '../people/remote-photos';
import { pendingPlay } from '../play/pending';
import { tablePictures, unveilTable, veilTable } from '../play/prepare';
import { queueBot } from '../play/robots';
import { turnClock } from '../play/turn-clock';
import { preloadSelectedGameSalon, syncExactStudio } from '../salon/door';
import { syncComfort } from '../screens/settings/comfort';
import { syncServiceRoute } from '../services/help/door';
import { syncAnnouncementSafety } from '../services/notices/door';
import { disposeCardPreview, syncStoreAccess } from '../services/shop/door';
import { mascotHint } from '../table/advice';
import { preparePresentation, presentGame } from '../table/calls/announce';
import {
  animateCardFrame,
  type CardFrame,
  captureCardFrame,
  restoreCardLayout,
  syncCardMotion,
} from '../table/flights/animate';
import { noteHandScroll } from '../table/hand/scroll';
import { settleTable } from '../table/place/settle';
import { veiledTable } from '../table/screen';
import { syncTurnClock } from '../table/turn-clock-badge';
import { forgetFocus, moveFocus, syncPending } from './busy';
import { closeModal, dialogKind } from './dialog';
import { leadBackToFirstRun } from './first-run-account';
import { ludoShell } from './frame';
import { isArriving } from './later';
import { screenOf } from './routes';

/** Each render makes what an earlier one still wanted to do on the table superfluous. */
let latest = 0;
let lastPage = '';
/**
 * A field that is taken off the page while somebody types in it says at that moment what it holds, and whoever hears it
 * may want to draw: that waits until this drawing stands, which doesn't know the news yet.
 */
let isDrawing = false;
let isOutdated = false;

/** What the player takes for one page: entering a room opens another one, although the route stays. */
const page = () =>
  state.page.route === 'online' ? `online ${state.online.room?.code ?? ''}` : state.page.route;

/** Draws the page anew from the state, and carries over what must not be interrupted by that. */
export function render(): void {
  if (isDrawing) {
    isOutdated = true;
    return;
  }
  syncServerMigrationNotice();
  syncAnnouncementSafety();
  if (state.page.appSuspended) {
    syncSocial(state.online.room);
    return;
  }
  // Where everything stands is read before anything changes: the page need not be laid out for that.
  const before = captureCardFrame();
  noteHandScroll();
  const scroll = window.scrollY;
  theme();
  const game = gameView();
  preparePresentation(game);
  syncCardMotion();
  if (!game?.canWatchHands) state.table.watchTarget = undefined;
  veilTable(game);
  const turn = ++latest;
  if (isTableOpening()) {
    // A table that was looked for on this route opens at its own heading, as every page does.
    lastPage = '';
    fill(document.getElementById('app')!, ludoShell(veiledTable()));
    void painted().then(hub.render);
    return;
  }
  loadForRoute();
  refreshDialog(game);

  isDrawing = true;
  try {
    draw(game, before, scroll);
  } finally {
    isDrawing = false;
  }
  if (isOutdated) {
    isOutdated = false;
    render();
    return;
  }

  syncPending();
  syncSocial(state.online.room);
  preloadSelectedGameSalon();
  // Any of these calls may have changed what the table shows.
  const shown = gameView();
  syncComfort(shown);
  void syncExactStudio(shown).then(() => settle(turn, shown, before));
  syncTurnClock();
}

/** No screen takes as long to draw as a new table: the press that opens it is answered with the veil that covers it. */
const isTableOpening = (): boolean =>
  Boolean(state.table.tablePreparing) && !document.querySelector('#app .game-table');

function loadForRoute(): void {
  syncFriendsRoute();
  syncDiscoveryRoute();
  syncServiceRoute();
  syncStoreAccess();
}

/** An open dialog belongs to a moment of the game that may have passed. */
function refreshDialog(game: GameView | undefined): void {
  if (dialogKind() === 'game-help') {
    const hint = document.querySelector('#modal-root [data-game-help]');
    if (hint) hint.textContent = mascotHint();
  }
  const onTurn = game?.currentPlayerId === currentIdentity();
  if (dialogKind() === 'queen' && !(onTurn && game?.attack)) closeModal();
  if (!state.table.familyChoice || (onTurn && game?.version === state.table.familyChoiceVersion)) return;
  state.table.familyChoice = undefined;
  pendingPlay.action = undefined;
  if (dialogKind() === 'family') closeModal();
}

function draw(game: GameView | undefined, before: CardFrame, scroll: number): void {
  const { route } = state.page;
  const app = document.getElementById('app')!;
  const samePage = page() === lastPage;
  // A running action has taken the focus, and gives it back itself.
  const focus = samePage && !state.page.busy ? rememberFocus(app) : undefined;
  const onHeading = samePage && Boolean(document.activeElement?.matches('[data-route-heading]'));

  disposeCardPreview();
  drawScreen(app, screenOf(route)(), samePage);
  // In the next frame the browser has to lay out the table anyway.
  if (route === 'game') requestAnimationFrame(settleTable);
  syncRemoteAvatars();
  if (route === 'game') restoreCardLayout(before, game);
  leadBackToFirstRun();

  if (samePage) app.querySelector('.fade-enter')?.classList.remove('fade-enter');
  // Each of the following may make the browser lay the page out, so none comes without need.
  if (scroll > 0) window.scrollTo({ top: samePage ? scroll : 0, behavior: 'instant' });
  if (!dialogKind()) placeFocus(app, samePage && !onHeading, focus);
  // The page that announces a screen is replaced by the screen as by another route.
  lastPage = isArriving(route) ? '' : page();
}

/** A screen that is made of parts stays in the page, and only what is new on it is drawn. */
function drawScreen(app: HTMLElement, screen: Markup, samePage: boolean): void {
  const shown = () => app.querySelector<HTMLElement>('#main-content > [data-part]');
  const live = shown();
  if (screen instanceof Part && live?.dataset.part === screen.name) {
    redraw(live, screen);
    return;
  }
  const next = app.cloneNode() as HTMLElement;
  fill(next, ludoShell(screen));
  if (!(samePage && renewAroundFocus(app, next))) app.replaceChildren(...next.childNodes);
  if (screen instanceof Part) remember(shown()!, screen);
}

function placeFocus(app: HTMLElement, keep: boolean, focus: FocusSnapshot | undefined): void {
  if (!keep) void openAtHeading();
  else if (focus && !app.contains(document.activeElement)) moveFocus(() => restoreFocus(app, focus));
}

/** Finding the heading takes a layout of the whole new page: the browser may first show what it has. */
async function openAtHeading(): Promise<void> {
  forgetFocus();
  const { activeElement } = document;
  await painted();
  if (document.activeElement === activeElement && !dialogKind()) moveFocus(focusHeading);
}

/** After the next frame: its layout is then known, and what begins now is no part of its work. */
const painted = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));

/** What moves on the table goes on once all of it can be seen. */
async function settle(turn: number, game: GameView | undefined, before: CardFrame): Promise<void> {
  const overtaken = () => turn !== latest || state.page.appSuspended;
  if (overtaken()) return;
  await tablePictures();
  await painted();
  if (overtaken()) return;
  unveilTable(game);
  const motion = animateCardFrame(game, before);
  presentGame(game, motion);
  turnClock.sync();
  syncTurnClock();
  queueBot();
}
