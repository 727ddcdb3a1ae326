import type { GameEvent } from '../../../shared/game/types';
import { hide, layCard, show, takeAway } from './cards';
import { type Box, type CardFrame, captureHand, handPicture, middleOf } from './frame';
import { motion, pace } from './motion';

/** As long as a card takes to rise when it is chosen. */
const SLIDE_MS = 180;
const SLIDE_EASING = 'cubic-bezier(0.2, 0.9, 0.3, 1.2)';
const TURN_MS = 150;

export function conceal(id: string): void {
  motion.concealed.add(id);
  hide(handPicture(id));
}

export function reveal(id: string): void {
  motion.concealed.delete(id);
  show(handPicture(id));
}

/** A card that arrived face down is turned over. */
export function turnUp(id: string): void {
  reveal(id);
  handPicture(id)?.animate([{ transform: 'scaleX(0)' }, { transform: 'none' }], {
    duration: TURN_MS * pace(),
    easing: 'ease-out',
  });
}

/** Played cards stay where the hand held them, one over the other as before, until each of them flies. */
export function holdPlayed(events: readonly GameEvent[], { cards }: CardFrame): void {
  const played = new Map(events.flatMap((event) => event.cards ?? []).map((card) => [card.id, card]));
  for (const [id, place] of [...cards].reverse()) {
    const card = played.get(id);
    if (card && !motion.waiting.has(id)) motion.waiting.set(id, { place, element: layCard(card, place) });
  }
}

export const heldPlace = (id: string): Box | undefined => motion.waiting.get(id)?.place;

export function letGo(id: string): void {
  takeAway(motion.waiting.get(id)?.element);
  motion.waiting.delete(id);
}

/** The cards that stay in the hand move together, instead of being somewhere else at once. */
export function closeRanks(before: CardFrame): void {
  const held = Array.from(
    document.querySelectorAll<HTMLElement>('[data-card]'),
    ({ dataset }) => dataset.card,
  );
  if (held.join() === [...before.cards.keys()].join()) return;
  for (const [id, box] of captureHand()) {
    const old = before.cards.get(id);
    if (!old) continue;
    const [from, to] = [middleOf(old), middleOf(box)];
    const [dx, dy] = [from.x - to.x, from.y - to.y];
    if (Math.abs(dx) + Math.abs(dy) < 1) continue;
    const card = document.querySelector(`[data-card="${CSS.escape(id)}"]`);
    card?.animate([{ transform: `translate(${dx}px, ${dy}px)` }, { transform: 'none' }], {
      duration: SLIDE_MS * pace(),
      easing: SLIDE_EASING,
    });
  }
}
