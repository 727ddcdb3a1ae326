/*
 * Connects the named actions of the play screens to what they do. Moves go through perform, and
 * several other actions split on whether the player is in an online room: there the room is told
 * or left, otherwise the local game and the router handle it. Importing the module is enough, as
 * the registration runs at load. Entries with a waiting text give a message to go with the work;
 * the others are plain functions.
 */
import { isSpectator } from '../../shared/game';
import { registerActions } from '../core/actions';
import { tournamentRunning } from '../core/game-session';
import { gameView } from '../core/game-view';
import { hub } from '../core/hub';
import { change } from '../core/persist';
import { roomMessage } from '../core/room-message';
import { currentIdentity } from '../core/server';
import { state } from '../core/state';
import { toast } from '../core/toast';
import { leaveOnlineTable } from '../online/room/session';
import { playSelected } from './choices';
import { confirmExitGame } from './confirm-exit';
import { showAdvice, showConversation, showPlayers, showSound } from './dialogs';
import { exitGameDialog } from './exit-dialog';
import { perform } from './perform';
import { dealNewGame, returnToTable, startOffline } from './start';
import { turnClock } from './turn-clock';

const isOnline = () => state.page.mode === 'online' && Boolean(state.online.room);

async function startNextRound(): Promise<void> {
  await perform({ type: 'nextRound' });
  // Read after the move, because the round may have ended with the room back in its lobby; then
  // there is no game to show.
  if (isOnline() && !state.online.room?.inLobby) hub.navigate('game');
}

async function reclaimTurn(): Promise<void> {
  if (!isOnline()) {
    // Offline the turn clock lives on this device, so nothing has to be sent.
    turnClock.reclaim();
    return;
  }
  await roomMessage({ type: 'reclaimTurn' });
  hub.render();
}

function resumeOffline(): void {
  // The offline game resumes only without a room. Otherwise the player is told to leave it first
  // and taken to the online page, so the two never run side by side from here.
  if (!state.online.room) {
    returnToTable();
    return;
  }
  toast('Quittez votre salon avant de reprendre la partie hors ligne.');
  hub.navigate('online');
}

/** Whoever still holds cards at an online table is asked first; offline the router asks. */
function exitGame(): unknown {
  if (!isOnline()) return hub.back();
  const game = gameView();
  // A spectator has no hand to lose and leaves without a question, as does anybody once the
  // tournament isn't running.
  const plays = tournamentRunning(game) && !isSpectator(game, currentIdentity());
  return plays ? exitGameDialog() : leaveOnlineTable();
}

function finishQuickGuide(): void {
  // Stored through change, so the guide counts as done in the persisted state before the page is
  // drawn again.
  change((shared) => (shared.quickGuideDone = true));
  hub.render();
}

registerActions({
  'play-cards': { run: playSelected, waiting: 'Validation des cartes…' },
  draw: { run: () => perform({ type: 'draw' }), waiting: 'Pioche en cours…' },
  pass: { run: () => perform({ type: 'pass' }), waiting: 'Fin du tour…' },
  'next-round': { run: startNextRound, waiting: 'Préparation de la manche…' },
  'reclaim-turn': { run: reclaimTurn, waiting: 'Reprise de votre main…' },

  'start-offline': startOffline,
  'confirm-new-game': dealNewGame,
  resume: resumeOffline,

  'exit-game': exitGame,
  'confirm-exit-game': confirmExitGame,
  'round-lobby': () => (isOnline() ? leaveOnlineTable() : hub.navigate('home')),
  back: () => hub.back(),
  'close-modal': () => hub.closeModal(),
  'quick-guide-done': finishQuickGuide,

  roster: showPlayers,
  'game-help': showAdvice,
  mascot: showAdvice,
  'game-audio': showSound,
  chat: showConversation,
});
