import type { Card } from '../../shared/game/types';
import { face, hide, layCard, show, takeAway } from './card-flights-cards';
import { type Box, topPicture } from './card-flights-frame';
import { motion } from './card-flights-motion';
import { later } from './card-flights-steps';

export const hideTop = () => hide(topPicture());
export const showTop = () => show(topPicture());

/** The new top card has not landed yet. */
export const isTopAwaited = () => motion.pendingPlays > 0 || Date.now() < motion.topUntil;

/** Shows the former top card on a newly drawn table, until the play that covers it begins. */
export function keepFormerTop(card: Card, place: Box): void {
  motion.pendingTop ??= layCard(card, place, 'on-pile');
}

const cardsOnPile = () => document.querySelectorAll('.on-pile').length;

function holdTop(until: number): void {
  motion.topUntil = Math.max(motion.topUntil, until);
  hideTop();
  later(
    () => {
      if (!motion.pendingPlays && Date.now() >= motion.topUntil - 10) showTop();
    },
    until + 12 - Date.now(),
  );
}

/** The pile during one play. */
export interface Pile {
  lay: (card: Card) => void;
  /** All cards of the play lie on it. */
  settle: () => void;
  /** The drawn table may show its own top card again, unless another play is to come. */
  release: () => void;
}

interface Play {
  former: Card;
  place: Box;
  delay: number;
  until: number;
}

/** Keeps the former top card on show from the start of a play, and lays the played cards on it as they land. */
export function coverPile({ former, place, delay, until }: Play): Pile {
  let stack: HTMLElement | undefined;
  motion.pendingPlays++;
  holdTop(until);
  later(() => {
    takeAway(motion.pendingTop);
    motion.pendingTop = undefined;
    stack = layCard(former, place, 'on-pile');
  }, delay);
  return {
    lay: (card) => stack?.append(face(card)),
    settle: () => motion.pendingPlays--,
    release: () => {
      // The next play may begin much later, and only then covers the pile itself.
      if (motion.pendingPlays && cardsOnPile() === 1) motion.pendingTop = stack;
      else takeAway(stack);
      if (!motion.pendingPlays) showTop();
    },
  };
}

/** A card that slips under the pile is seen to do so: the top card lies over it. */
export function liftPile({ former, place, delay }: Omit<Play, 'until'>): Pile {
  let stack: HTMLElement | undefined;
  later(() => {
    stack = layCard(former, place, 'on-pile');
  }, delay);
  return { lay: () => {}, settle: () => {}, release: () => takeAway(stack) };
}
