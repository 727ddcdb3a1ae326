import { botThinkingDelay } from '../../shared/bots';
import {
  applyAction,
  chooseBotAction,
  type GameState,
  hasWithdrawn,
  isSpectator,
  LOCAL_PLAYER,
  viewFor,
} from '../../shared/game';
import { hub } from '../core/hub';
import { persistSoon } from '../core/persist';
import { state } from '../core/state';
import { isTableBusy, tableIdleAt } from '../core/table-budget';
import { toast } from '../core/toast';
import { setMode } from '../core/whereabouts';
import { recordResults } from './results';

export const TOURNAMENT_OVER = 'Le tournoi est terminé. Vous pouvez jouer une nouvelle partie.';

/**
 * Nobody looks on once the player has left the tournament, but a new game waits for its end. The robots play
 * for this long, then the page has a breath.
 */
const UNATTENDED_STRETCH = 30;
/** Who wants to play again waits no longer than this. */
const LONGEST_WAIT = 1000;

let scheduled: { key: string; timer: ReturnType<typeof setTimeout> } | undefined;

export function cancelBot(): void {
  clearTimeout(scheduled?.timer);
  scheduled = undefined;
}

const isTableShown = () => state.page.route === 'game' && state.page.mode === 'offline';

/**
 * Brings the waiting robot in line with the local game. Whoever still plays finds the table as it was left;
 * the robots go on behind other screens only for players who have nothing more to do in the round.
 */
export function queueBot(): void {
  const game = state.offline;
  if (!game || state.page.appSuspended || !isRobotNext(game)) {
    cancelBot();
    return;
  }
  // A new pace counts at once, also for the robot that is already thinking.
  const key = [state.offlineId, game.version, state.settings.botPace].join(':');
  if (scheduled?.key === key) return;
  cancelBot();
  const move = () => {
    scheduled = undefined;
    if (state.offline === game) playRobot(game);
  };
  scheduled = { key, timer: setTimeout(move, delayBefore(game)) };
}

function isRobotNext(game: GameState): boolean {
  const left = hasWithdrawn(game);
  if (!left && !isSpectator(game) && !isTableShown()) return false;
  if (game.phase === 'roundOver') return left;
  return game.phase === 'playing' && Boolean(currentPlayer(game)?.bot);
}

const currentPlayer = (game: GameState) => game.players.find(({ id }) => id === game.currentPlayerId);

function delayBefore(game: GameState): number {
  if (hasWithdrawn(game)) return 0;
  const motion = isTableShown() ? Math.max(0, tableIdleAt(state.table) - Date.now()) : 0;
  return botThinkingDelay(currentPlayer(game)!.hand.length, state.settings.botPace) + motion;
}

function playRobot(game: GameState): void {
  if (isTableShown() && isTableBusy(state.table)) {
    queueBot();
    return;
  }
  const isUnattended = hasWithdrawn(game);
  try {
    playOn(game, isUnattended ? UNATTENDED_STRETCH : 0);
    // The result of each round is saved, and nobody misses a move in between.
    if (!isUnattended) persistSoon();
    showMove(state.offline!);
  } catch (error) {
    toast((error as Error).message, 'error');
  }
}

/** The robots move once, and go on for as long as the stretch lasts. */
function playOn(game: GameState, stretch: number): void {
  const end = performance.now() + stretch;
  let next = game;
  do {
    next = afterMove(next);
    accept(next);
  } while (next.phase !== 'tournamentOver' && performance.now() < end);
}

function accept(game: GameState): void {
  state.offline = game;
  if (game.phase !== 'playing' && state.page.mode === 'offline') recordResults(viewFor(game, LOCAL_PLAYER));
}

/** Who wants to play again hardly waits for the tournament that was given up: what is left of it has no winner. */
export function finishTournament(game: GameState): void {
  cancelBot();
  // Its result counts, also when the player has looked for company meanwhile.
  setMode('offline');
  playOn(game, LONGEST_WAIT);
  const rest = state.offline!;
  if (rest.phase !== 'tournamentOver')
    accept({ ...rest, phase: 'tournamentOver', version: rest.version + 1 });
}

function afterMove(game: GameState): GameState {
  const { currentPlayerId, phase } = game;
  const action =
    phase === 'roundOver'
      ? ({ type: 'nextRound' } as const)
      : chooseBotAction(game, currentPlayerId, state.setup.difficulty);
  return applyAction(game, currentPlayerId, action);
}

/** A render asks for the next move itself; behind another screen the game goes on without one. */
function showMove(game: GameState): void {
  if (isTableShown()) hub.render();
  else if (game.phase !== 'tournamentOver') queueBot();
  else {
    toast(TOURNAMENT_OVER);
    if (state.page.mode === 'offline') hub.render();
  }
}
