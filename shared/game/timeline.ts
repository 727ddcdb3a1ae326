import { isFiniteNumber } from '../values';
import type { GameEvent } from './types';

// All durations in milliseconds, at the usual speed.

/** One card's way from one place to another. */
export const CARD_FLIGHT_MS = 520;
/** From card to card: in one play, in one draw or penalty, in the opening deal. */
export const CARD_STEP_MS = 620;
export const CARD_DRAW_STEP_MS = 240;
export const CARD_DEAL_STEP_MS = 210;
/** The played cards go back into the bank. */
export const RECYCLE_MS = 1000;

const AFTER_PLAY = 35;
const AFTER_DRAW = 50;

export interface TimelineJob {
  event: GameEvent;
  /** From the start of the run. */
  at: number;
  duration: number;
  /** The cards of a draw or a penalty, and how many of them are seen flying. */
  count?: number;
  visualCount?: number;
}

export interface Timeline {
  jobs: TimelineJob[];
  duration: number;
}

/** The opening deal: its last card lands, then the first card of the pile. */
export const distributionDuration = (players: number, cards: number): number =>
  Math.max(0, players * cards - 1) * CARD_DEAL_STEP_MS + 2 * CARD_FLIGHT_MS;

const flightsInARow = (count: number, step: number) => CARD_FLIGHT_MS + (count - 1) * step;

/** What an event shows, and the pause after it; nothing when no card moves. */
function motionOf({ kind, cards, amount }: GameEvent) {
  if (kind === 'recycle') return { duration: RECYCLE_MS, rest: 0 };
  if (kind === 'play') {
    return { duration: flightsInARow(cards?.length || 1, CARD_STEP_MS), rest: AFTER_PLAY };
  }
  if (kind !== 'draw' && kind !== 'penalty') return undefined;
  const count = isFiniteNumber(amount) ? Math.max(0, Math.trunc(amount)) : 1;
  const duration = flightsInARow(count, CARD_DRAW_STEP_MS);
  return count ? { duration, rest: AFTER_DRAW, count, visualCount: count } : undefined;
}

/** Lays new events of the log out one after the other, as they happened. */
export function cardTimeline(events: readonly GameEvent[]): Timeline {
  const jobs: TimelineJob[] = [];
  let at = 0;
  for (const event of events) {
    const motion = motionOf(event);
    if (!motion) continue;
    const { rest, ...job } = motion;
    jobs.push({ event, at, ...job });
    at += job.duration + rest;
  }
  return { jobs, duration: at };
}
