import { emit, type KorvaneEvents, on } from '../core/events';
import { gameView } from '../core/game-view';
import { hub } from '../core/hub';
import { hearOthers, persist, persistSoon } from '../core/persist';
import { connectRoom } from '../core/room-stream';
import { SAVE_KEY, takeGame } from '../core/save';
import { createScopedRefresh } from '../core/scoped-refresh';
import { pauseAudio, resumeAudio } from '../core/sound';
import { state } from '../core/state';
import { resumeCommunications } from '../online/talk/door';
import { cancelBot, queueBot } from '../play/robots';
import { turnClock } from '../play/turn-clock';
import { pausePresentation, resetPresentation, resumePresentation } from '../table/calls/announce';
import { pauseCardMotion, resumeCardMotion, skipCardBacklog } from '../table/flights/animate';

let suspendedVersion: number | undefined;

/** The page is out of sight: everything that moves, sounds or counts stands still. */
export function pause(): void {
  if (state.page.appSuspended) return;
  state.page.appSuspended = true;
  suspendedVersion = gameView()?.version;
  emit('korvane-application-active', false);
  persist();
  emit('korvane-presence-pause');
  pauseAudio();
  pauseCardMotion();
  pausePresentation();
  turnClock.pause();
  cancelBot();
}

export function resume(): void {
  if (!state.page.appSuspended) {
    resumeAudio();
    resumeCommunications();
    return;
  }
  hearOthers();
  takeGame();
  state.page.appSuspended = false;
  emit('korvane-application-active', true);
  resumeCardMotion();
  resumePresentation();
  turnClock.resume();
  catchUp();
  emit('korvane-presence-resume');
  resumeAudio();
  if (state.page.mode === 'online' && state.online.room && state.online.connection === 'disconnected') {
    connectRoom(state.online.room.code, () => hub.synchronizeRoomView());
  }
  hub.render();
  resumeCommunications();
}

/** The table may have gone on meanwhile, online or in another tab; what happened there is not played back. */
function catchUp(): void {
  const game = gameView();
  if (!game || game.version === suspendedVersion) return;
  skipCardBacklog(game);
  resetPresentation();
}

/** What is typed outlasts what another window brings. */
const refresh = createScopedRefresh(() => true);

/** Two windows side by side may hold the same local game. Only the one that the player uses plays on with it. */
function followOthers({ movesAhead, hasMore }: KorvaneEvents['korvane-saved-elsewhere']): void {
  // A page out of sight looks when it comes back.
  if (state.page.appSuspended) return;
  if (hasMore) refresh();
  // The other window saved before the last moves made here had reached it.
  if (movesAhead < 0) persistSoon();
  if (movesAhead <= 0) return;
  const isAtTable = state.page.mode === 'offline' && state.page.route === 'game';
  // The window in front has no part in a game that runs in another one.
  if (!isAtTable && !document.hasFocus()) takeGame();
  else if (isAtTable) {
    pause();
    // The other window's last move can arrive just after the player has turned to this one.
    if (document.hasFocus()) comeForward();
  }
}

function comeForward(): void {
  if (!state.page.appSuspended || document.hidden) return;
  resume();
  queueBot();
}

export function followVisibility(): void {
  addEventListener('storage', ({ key }) => {
    if (key === SAVE_KEY) hearOthers();
  });
  on('korvane-saved-elsewhere', followOthers);
  addEventListener('focus', comeForward);
  document.addEventListener('visibilitychange', () => {
    if (document.hidden) pause();
    else {
      resume();
      queueBot();
    }
  });
  addEventListener('pagehide', persist);
}
