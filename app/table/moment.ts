import type { Card, GameView, ObservedHand, PlayerView } from '../../shared/game';
import { isHandSpectator } from '../core/game-session';
import { currentIdentity } from '../core/server';
import { state } from '../core/state';
import { canReclaimTurn } from '../core/turn-clock-state';
import { isBeingDealt } from './flights/animate';
import { selectedCards } from './hand/selection';
import { tableRoster } from './roster';

/** The table as the local player finds it; every region of the screen is drawn from this. */
export interface Moment {
  game: GameView;
  me: string;
  online: boolean;
  roster: PlayerView[];
  isMyTurn: boolean;
  isFinished: boolean;
  isEliminated: boolean;
  isSpectator: boolean;
  /** A temporary robot plays the player's hand. */
  canReclaim: boolean;
  observed: ObservedHand | null;
  /** The cards on show in the hand row. */
  shown: readonly Card[];
  selected: readonly Card[];
}

export function momentOf(game: GameView): Moment {
  const me = currentIdentity();
  const isFinished = game.finishedIds.includes(me);
  const isEliminated = game.eliminatedIds.includes(me);
  const isSpectator = isHandSpectator(game, me);
  const canReclaim = canReclaimTurn();
  const observed = game.canWatchHands ? game.observedHand : null;
  const isOnTurn = game.phase === 'playing' && game.currentPlayerId === me;
  return {
    game,
    me,
    online: state.page.mode === 'online',
    roster: tableRoster(game),
    isMyTurn: isOnTurn && !isFinished && !isEliminated && !canReclaim && !isBeingDealt(game),
    isFinished,
    isEliminated,
    isSpectator,
    canReclaim,
    observed,
    shown: observed?.cards ?? (isSpectator ? [] : game.hand),
    selected: selectedCards(game, state.table.selected),
  };
}
