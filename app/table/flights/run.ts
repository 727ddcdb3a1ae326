/*
 * Turns a batch of new game events into card flights. playBack takes the moment of each event from
 * the shared timeline, and a handler for its kind plans the flights and hands them back, so that
 * the next event can wait for their landing. The handlers share one Run: plays move its top card
 * on, and draws take their cards off its awaited list, so the events have to be handled in order.
 * What follows a landing goes through afterwards, which drops it once the table has been cleared.
 */
import {
  CARD_DRAW_STEP_MS,
  CARD_FLIGHT_MS,
  CARD_STEP_MS,
  cardTimeline,
  type TimelineJob,
} from '../../../shared/game/timeline';
import type { Card, GameEvent, GameView } from '../../../shared/game/types';
import { currentIdentity } from '../../core/server';
import { gameSound } from '../../core/sound';
import { state } from '../../core/state';
import { touch } from '../../kit/parts';
import { presentCardEffect } from '../calls/effects';
import { type Flight, flight } from './flight';
import { type CardFrame, captureCardFrame, placeInHand } from './frame';
import { conceal, heldPlace, letGo, reveal, turnUp } from './hand';
import { removeProgress, showProgress } from './layer';
import { motion, pace } from './motion';
import { coverPile, liftPile, type Pile, type Play } from './pile';
import { afterwards, later, motionBudget } from './steps';

/** New events of a round that is on show, and what the table looked like before them. */
export interface News {
  game: GameView;
  /** Names the round. */
  key: string;
  events: readonly GameEvent[];
  before: CardFrame;
  /** The card that lay on the pile. */
  top: Card;
  /** The own cards that are new, in hand order. */
  added: readonly string[];
}

interface Run extends News {
  now: CardFrame;
  me: string;
  start: number;
  /** The new own cards that no draw has brought yet. */
  awaited: string[];
}

interface Job extends TimelineJob {
  /** From the start of the run, at the speed that the player has chosen. */
  delay: number;
  after: Promise<unknown>;
}

const JOBS: Partial<Record<GameEvent['kind'], (run: Run, job: Job) => Flight[]>> = {
  recycle,
  play,
  draw,
  penalty: draw,
};

/** A play that changes the card on the pile. */
export const coversTop = ({ kind, underPile, cards }: GameEvent) =>
  kind === 'play' && !underPile && Boolean(cards?.length);

/**
 * An empty list resolves at once, so a draw without visible cards still gets to its closing steps.
 */
const landed = (flights: readonly Flight[]) => Promise.all(flights.map((card) => card.landed));

/** Lets the cards of new events fly one event after the other, behind all that still flies. */
export function playBack(news: News): number {
  const start = Date.now();
  const run = { ...news, now: captureCardFrame(), me: currentIdentity(), start, awaited: [...news.added] };
  // The time that earlier motion still needs, or 0 when it is over. With 500 ms left and the fast
  // factor 0.9, a job at 1000 gets the delay 500 + 900 = 1400.
  const base = Math.max(0, (state.table.motionUntil ?? 0) - start);
  const { jobs, duration } = cardTimeline(news.events);
  for (const job of jobs) {
    const delay = base + job.at * pace();
    // The promise read here belongs to the job before; the next line replaces it with this job's
    // own landing, for the job that follows.
    const planned = { ...job, delay, duration: job.duration * pace(), after: motion.lastPlayback };
    motion.lastPlayback = landed(JOBS[job.event.kind]!(run, planned));
  }
  // The handlers run within the loop, so the draws have taken their cards by now. New cards that
  // no draw has claimed have no landing that would uncover them.
  run.awaited.forEach(reveal);
  const length = base + duration * pace();
  motionBudget(start + length);
  return length;
}

/**
 * The new drawing is asked only for a player who had no seat in the former one.
 */
const seatOf = ({ before, now }: Run, playerId = '') =>
  before.players.get(playerId) ?? now.players.get(playerId);

const ownPlace = (run: Run) => run.now.hand ?? seatOf(run, run.me);

/** Some played cards go back into the bank. */
function recycle({ game, now }: Run, { delay, duration, after }: Job): Flight[] {
  // At normal speed the three cards leave at 0, 85 and 170 ms. A job of 1000 ms gives each 800, so
  // the last is planned to end at 970, still inside the job; short jobs stop at 200 a card.
  const flights = [0, 1, 2].map((number) =>
    flight(now.top, now.bank, {
      kind: 'shuffle',
      delay: delay + number * 85 * pace(),
      duration: Math.max(200, duration - 200 * pace()),
      after,
      onStart: number ? undefined : startShuffle,
    }),
  );
  afterwards(landed(flights), () => {
    delete document.body.dataset.recycling;
    writeCaption(`Banque · ${game.bankCount}`);
    gameSound('bank-refill');
  });
  return flights;
}

function startShuffle(): void {
  document.body.dataset.recycling = 'true';
  writeCaption('Mélange…');
  gameSound('shuffle');
}

function writeCaption(text: string): void {
  const caption = document.querySelector('.bank-pile small');
  if (!caption) return;
  caption.textContent = text;
  touch(caption);
}

function play(run: Run, { event, delay, duration, after }: Job): Flight[] {
  const { id, cards = [], playerId, underPile } = event;
  // `until` is a time of the clock, because the pile compares it with Date.now(), while `delay`
  // counts from now.
  const pile = preparePile(run, event, { delay, after, until: run.start + delay + duration });
  const seat = seatOf(run, playerId) ?? ownPlace(run);
  const flights: Flight[] = [];
  for (const [index, card] of cards.entries()) {
    // A place held for the card wins over its place in the former drawing, and the seat serves
    // when neither is known. Each card waits until the one before has landed; the first has a gap
    // of 0.
    flights.push(
      flight(heldPlace(card.id) ?? run.before.cards.get(card.id) ?? seat, run.now.top, {
        card,
        delay: delay + index * CARD_STEP_MS * pace(),
        after: flights.at(-1)?.landed ?? after,
        gap: index && (CARD_STEP_MS - CARD_FLIGHT_MS) * pace(),
        under: underPile,
        onLand: () => {
          gameSound('play', { eventKey: `${run.key}:card:${id}:${index}` });
          pile?.lay(card);
        },
      }),
    );
  }
  afterwards(landed(flights), () => {
    for (const card of cards) letGo(card.id);
    // For a play that covers the pile, this lowers the count of pending plays at once. The release
    // 35 ms later reads that count to decide whether the table's own top card may show again.
    pile?.settle();
    later(() => {
      pile?.release();
      presentCardEffect(run.key, event);
    }, 35);
  });
  return flights;
}

function preparePile(run: Run, event: GameEvent, times: Omit<Play, 'former' | 'place'>): Pile | undefined {
  const { top: former, now } = run;
  if (!now.top || !event.cards?.length) return undefined;
  const play = { former, place: now.top, ...times };
  if (!coversTop(event)) return liftPile(play);
  // The next play of this run has to cover this card, not the one that lay there before the news.
  // `play` already holds the former one.
  run.top = event.cards.at(-1)!;
  return coverPile(play);
}

/** Cards of a draw or a penalty leave the bank one behind the other; own ones go to their place in the hand. */
function draw(run: Run, { event, delay, after, count = 0, visualCount = 0 }: Job): Flight[] {
  const { before, now, me, game, key } = run;
  const { playerId, kind } = event;
  const isMine = playerId === me;
  // With a, b and c awaited, a draw of two takes a and b and leaves c to the next draw. Draws of
  // other players take nothing, so `card` is undefined for them below.
  const taken = isMine ? run.awaited.splice(0, count) : [];
  taken.forEach(conceal);
  const seat = isMine ? ownPlace(run) : (seatOf(run, playerId) ?? ownPlace(run));
  const name = game.players.find(({ id }) => id === playerId)?.name;
  const label = [kind === 'penalty' ? 'Pénalité' : 'Pioche', name].filter(Boolean).join(' · ');
  const step = CARD_DRAW_STEP_MS * pace();

  const flights: Flight[] = [];
  for (let index = 0; index < visualCount; index++) {
    const card = taken[index];
    // Unlike in a play, a card waits only for the start of the one before, so several can be in
    // the air. Without a place in the hand it flies to the seat.
    flights.push(
      flight(before.bank ?? now.bank, (card === undefined ? undefined : placeInHand(now, card)) ?? seat, {
        kind: 'draw',
        delay: delay + index * step,
        after: flights.at(-1)?.started ?? after,
        gap: index && step,
        onStart: () => showProgress(label, index + 1, count),
        onLand: () => card && turnUp(card),
      }),
    );
  }
  afterwards(landed(flights), () => {
    // Covers the whole draw, including cards beyond visualCount, which had no flight to turn them
    // up.
    taken.forEach(reveal);
    removeProgress();
    if (kind === 'penalty') presentCardEffect(key, event);
  });
  return flights;
}
