import { applyAction, type GameAction, hasWithdrawn, LOCAL_PLAYER } from '../../shared/game';
import { feedback } from '../core/feedback';
import { gameView } from '../core/game-view';
import { hub } from '../core/hub';
import { nextTask } from '../core/next-task';
import { pageId } from '../core/page-id';
import { persistSoon } from '../core/persist';
import { roomMessage } from '../core/room-message';
import { currentIdentity } from '../core/server';
import { state } from '../core/state';
import { isTableBusy } from '../core/table-budget';
import { canReclaimTurn } from '../core/turn-clock-state';
import { recordResults } from './results';
import { turnClock } from './turn-clock';

/** Cards in the air belong to earlier moves, and the player has not seen the result of those yet. */
export function assertTableStill(): void {
  if (isTableBusy(state.table)) throw new Error('Les cartes terminent leur animation.');
}

/** Sends one move of the local player to the rules or to the room. Every refusal is a sentence for the player. */
export async function perform(action: GameAction): Promise<void> {
  assertTableStill();
  const online = state.page.mode === 'online';
  const advances = action.type === 'nextRound';
  // The next round may also be started from the room's lobby, where no game is on show.
  const game = gameView() ?? (online && advances ? state.online.room?.game : undefined);
  if (!game) throw new Error('Commencez une partie.');
  if (!advances && hasWithdrawn(game, currentIdentity())) throw new Error('Vous avez quitté ce tournoi.');

  const move = { ...action, version: game.version };
  if (online) await playOnline(move);
  else playOffline(move);

  state.table.selected = [];
  feedback(advances ? 'shuffle' : 'silent');
  const shown = gameView();
  if (shown) recordResults(shown);
  // The press and the drawing each get a frame of their own: together they would cost the cards their first one.
  await nextTask();
  hub.render();
}

async function playOnline(action: GameAction): Promise<void> {
  if (state.online.connection !== 'connected') throw new Error('Attendez la reconnexion avant de jouer.');
  await roomMessage({ type: 'action', action, page: pageId });
}

function playOffline(action: GameAction): void {
  const advances = action.type === 'nextRound';
  if (!advances && canReclaimTurn()) throw new Error('Reprenez votre main avant de jouer.');
  state.offline = applyAction(state.offline!, LOCAL_PLAYER, action);
  // Whoever has the next round dealt is there again, and plays it.
  if (advances) turnClock.reclaim();
  else turnClock.responded();
  persistSoon();
}
