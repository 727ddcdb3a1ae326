/*
 * Sends the cards of a new round from the bank to the seats and the own hand as a chain of
 * flights. Before the first one leaves, the hand is concealed and each seat count is set to zero
 * in `motion.received`; landings then reveal own cards and raise the counts. The pile's first card
 * flies last, and its landing leads to the cleanup that drops those counts and redraws the page.
 */
import { CARD_DEAL_STEP_MS, distributionDuration } from '../../../shared/game/timeline';
import type { GameView } from '../../../shared/game/types';
import { hub } from '../../core/hub';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { type Flight, flight } from './flight';
import { captureCardFrame, placeInHand } from './frame';
import { conceal, reveal } from './hand';
import { removeProgress, showProgress } from './layer';
import { motion, pace } from './motion';
import { emptyPile, openPile } from './pile';
import { afterwards, later, motionBudget } from './steps';

/** Deals the round card by card, once around the table each time, then turns up the first card of the pile. */
export function deal({ hand, top, rules }: GameView): number {
  const frame = captureCardFrame();
  const { bank, top: pile, players } = frame;
  const me = currentIdentity();
  const step = CARD_DEAL_STEP_MS * pace();
  const total = distributionDuration(players.size, rules.cardsPerPlayer) * pace();

  document.body.dataset.distributing = 'true';
  emptyPile();
  for (const { id } of hand) conceal(id);
  for (const player of players.keys()) motion.received.set(player, 0);
  countAtSeats();

  const flights: Flight[] = [];
  const count = players.size * rules.cardsPerPlayer;
  for (let round = 0; round < rules.cardsPerPlayer; round++) {
    for (const [player, seat] of players) {
      const card = player === me ? hand[round] : undefined;
      const number = flights.length + 1;
      // A card waits for its own delay, then for its predecessor's start plus one step, so a late
      // start pushes the rest back instead of bunching them. With three players, the second
      // player's second card has index 4, hence a delay of four steps.
      flights.push(
        flight(bank, (card && placeInHand(frame, card.id)) ?? seat, {
          card,
          kind: 'draw',
          delay: flights.length * step,
          after: flights.at(-1)?.started,
          gap: flights.length && step,
          onStart: () => showProgress('Distribution', number, count),
          onLand: () => {
            if (card) reveal(card.id);
            motion.received.set(player, round + 1);
            countAtSeats();
          },
        }),
      );
    }
  }
  const dealt = Promise.all(flights.map(({ landed }) => landed));
  const first = flight(bank, pile, { card: top, delay: count * step, after: dealt });
  motion.lastPlayback = first.landed;
  afterwards(first.landed, () => {
    openPile(top, pile);
    later(() => endDeal(hand), 35);
  });
  motionBudget(Date.now() + total);
  // While this is non-zero, `isBeingDealt` can stay true for a round already opened.
  state.table.dealUntil = state.table.motionUntil;
  return total;
}

/** A seat shows the cards that it has been dealt, not those that it will have. */
export function countAtSeats(): void {
  for (const count of document.querySelectorAll<HTMLElement>('[data-player] [data-card-count]')) {
    const { player } = count.closest<HTMLElement>('[data-player]')!.dataset;
    // A received count of 0 is kept; only a seat without an entry falls back to its data
    // attribute.
    const text = String(motion.received.get(player!) ?? count.dataset.cardCount);
    if (count.textContent !== text) count.textContent = text;
  }
}

function endDeal(hand: GameView['hand']): void {
  removeProgress();
  state.table.dealUntil = 0;
  motion.received.clear();
  countAtSeats();
  delete document.body.dataset.distributing;
  // Flights without a start or end place never call `onLand`, so their cards would otherwise stay
  // concealed.
  for (const { id } of hand) reveal(id);
  hub.render();
}
