import type { Card } from '../../../shared/game/types';
import { face, hide, layCard, show, takeAway } from './cards';
import { type Box, topPicture } from './frame';
import { motion } from './motion';
import { afterwards, later } from './steps';

export const hideTop = () => hide(topPicture());
const showTop = () => show(topPicture());

/** The new top card has not landed yet. */
export const isTopAwaited = () => motion.pendingPlays > 0 || Date.now() < motion.topUntil;

/**
 * Shows the former top card on a newly drawn table, until the play that covers it begins. While earlier plays are
 * to land, the pile shows theirs.
 */
export function keepFormerTop(card: Card, place: Box): void {
  if (!motion.pendingPlays) motion.pendingTop ??= layCard(card, place, 'on-pile');
}

/** While a round is dealt there is no pile yet. */
export function emptyPile(): void {
  motion.pendingPlays++;
  hideTop();
}

/** The first card lies. The drawn table may show a later one already, if somebody has played in the meantime. */
export function openPile(card: Card, place: Box | undefined): void {
  motion.pendingPlays--;
  if (motion.pendingPlays && place) motion.pendingTop = layCard(card, place, 'on-pile');
  else showTop();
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

export interface Play {
  former: Card;
  place: Box;
  delay: number;
  /** What lands before the play begins. */
  after: Promise<unknown>;
  until: number;
}

const atStart = ({ delay, after }: Pick<Play, 'delay' | 'after'>, run: () => void) =>
  later(() => afterwards(after, run), delay);

/** Keeps the former top card on show from the start of a play, and lays the played cards on it as they land. */
export function coverPile({ former, place, until, ...start }: Play): Pile {
  let stack: HTMLElement | undefined;
  motion.pendingPlays++;
  holdTop(until);
  atStart(start, () => {
    takeAway(motion.pendingTop);
    motion.pendingTop = undefined;
    stack = layCard(former, place, 'on-pile');
  });
  return {
    lay: (card) => stack?.append(face(card)),
    settle: () => motion.pendingPlays--,
    release: () => leavePile(stack),
  };
}

function leavePile(stack: HTMLElement | undefined): void {
  // The next play may begin much later, and only then covers the pile itself.
  if (motion.pendingPlays && cardsOnPile() === 1) motion.pendingTop = stack;
  else takeAway(stack);
  if (!motion.pendingPlays) showTop();
}

/** A card that slips under the pile is seen to do so: the top card lies over it. */
export function liftPile({ former, place, ...start }: Omit<Play, 'until'>): Pile {
  let stack: HTMLElement | undefined;
  atStart(start, () => {
    stack = layCard(former, place, 'on-pile');
  });
  return { lay: () => {}, settle: () => {}, release: () => leavePile(stack) };
}
