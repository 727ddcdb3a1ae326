import type { Card } from '../../../shared/game/types';
import { emit } from '../../core/events';
import { state } from '../../core/state';
import type { Box } from './frame';
import { animationFactor } from './pace';

/** What the flights remember between two drawings of the table; all of it goes when the table is cleared. */
export const motion = {
  /** Counts the clears: work that was begun before one does nothing after it. */
  epoch: 0,
  /** Flying cards, and the cards that lie in for others, while they are on the page. */
  onScreen: new Set<HTMLElement>(),
  /** One entry for each flight that is planned or in the air. */
  pending: new Set<object>(),
  /** Plays whose cards have not all landed; the first card of a round's pile counts as one. */
  pendingPlays: 0,
  /** The new top card stays hidden until then; 0 when nothing covers it. */
  topUntil: 0,
  /** Shows the former top card from the drawing of the table to the start of the next play. */
  pendingTop: undefined as HTMLElement | undefined,
  /** Resolves when everything planned so far has landed. */
  lastPlayback: Promise.resolve() as Promise<unknown>,
  /** How many cards of the deal have reached each seat, by player id. */
  received: new Map<string, number>(),
  /** Own cards on their way to the hand. */
  concealed: new Set<string>(),
  /** Own cards that have been played and still wait for their flight, by card id. */
  waiting: new Map<Card['id'], { place: Box; element: HTMLElement }>(),
};

/** What every duration is multiplied by. */
export const pace = () => animationFactor(state.settings.animationSpeed);

export const publishPending = () => {
  state.table.cardMotionPending = motion.pending.size;
};

/** Tells the page and the 3D view whether cards move. */
export const announceMotion = (moving: boolean) => emit('korvane-card-motion', moving);
