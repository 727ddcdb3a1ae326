/*
 * Puts elements on the motion layer, moves card pictures from one box to another and removes them
 * when they arrive. `put` and `takeAway` keep `onScreen` in step with the layer; `clearTable`
 * takes away what is listed there and raises `epoch`, which silences whatever `later` had planned.
 * Delayed work on these elements belongs in `later`, or it would still run after the table was
 * cleared.
 */
import { face, showAll } from '../../app/table/flights/cards';
import { type Box, middleOf } from '../../app/table/flights/frame';
import { motionLayer } from '../../app/table/flights/layer';
import type { Card } from '../../shared/game/types';

/**
 * Applies to the flight as a whole, so the offsets in the keyframes count eased progress and not
 * elapsed time.
 */
const EASING = 'cubic-bezier(0.16, 1, 0.3, 1)';
const WIDEST = 70;
const USUAL = 65;
const TALL = 1.42;

/** What flies or lies over the table for a moment. */
const onScreen = new Set<HTMLElement>();
let epoch = 0;

export function put(element: HTMLElement, { x, y, width, height }: Box): HTMLElement {
  Object.assign(element.style, {
    left: `${x}px`,
    top: `${y}px`,
    width: `${width}px`,
    height: `${height}px`,
  });
  motionLayer().append(element);
  onScreen.add(element);
  return element;
}

export function takeAway(element: HTMLElement): void {
  element.remove();
  onScreen.delete(element);
}

/** Nothing of what was planned before comes any more. */
export function clearTable(): void {
  epoch++;
  onScreen.forEach(takeAway);
  showAll();
}

export function later(run: () => void, delay: number): void {
  // The timer still fires after a clearing, but the number kept here no longer matches and `run`
  // is skipped.
  const planned = epoch;
  setTimeout(() => planned === epoch && run(), delay);
}

export interface FlightOptions {
  /** Shown face up; without it a card flies face down. */
  card?: Card;
  delay?: number;
  duration?: number;
  /** Slips under the pile. */
  under?: boolean;
}

/** Sends a card from one place to another. */
export function fly(from: Box | undefined, to: Box | undefined, options: FlightOptions = {}): void {
  if (!from || !to) return;
  const { card: shown, delay = 0, duration = 650, under = false } = options;
  // A target of width 0 gives a card of 65 by 92.3 px; one 200 px wide is held to 70 by 99.4.
  const width = Math.min(to.width || USUAL, WIDEST);
  const height = TALL * width;
  const [start, end] = [middleOf(from), middleOf(to)];
  const card = document.createElement('div');
  card.className = 'motion-card';
  card.style.zIndex = under ? '81' : '82';
  card.append(face(shown));
  put(card, { x: start.x - width / 2, y: start.y - height / 2, width, height });
  const way = (under ? slip : glide)(end.x - start.x, end.y - start.y);
  // `fill` holds the first keyframe during the delay, so a gliding card stays invisible until its
  // turn, while a slipping one already shows at its start.
  const animation = card.animate(way, { delay, duration, easing: EASING, fill: 'both' });
  // A flight that ends after `clearTable` calls `takeAway` once more, which changes nothing. The
  // empty handler keeps a cancelled animation from becoming an unhandled rejection.
  animation.finished.then(
    () => takeAway(card),
    () => {},
  );
}

const glide = (dx: number, dy: number): Keyframe[] => {
  const there = `translate(${dx}px, ${dy}px)`;
  return [
    { opacity: 0, transform: 'rotate(-8deg) scale(0.9)' },
    { offset: 0.1, opacity: 1 },
    { offset: 0.9, opacity: 1, transform: there },
    { opacity: 0, transform: there },
  ];
};

/** Past the pile, and from below under its cards. */
const slip = (dx: number, dy: number): Keyframe[] => [
  { opacity: 1, transform: 'rotate(-10deg)' },
  { offset: 0.5, transform: `translate(${0.65 * dx}px, ${0.65 * dy - 25}px) rotate(6deg)` },
  { offset: 0.8, opacity: 1, transform: `translate(${dx + 9}px, ${dy + 15}px)` },
  { opacity: 0, transform: `translate(${dx}px, ${dy}px) scale(0.91)` },
];
