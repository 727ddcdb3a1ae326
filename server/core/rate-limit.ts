import type { Context } from 'hono';
import { crowded, type Env, Refusal } from './http';
import type { Limit } from './limits';
import type { Timers } from './timers';

export interface RateLimit {
  isSpent(key: string): boolean;
  spend(key: string, amount?: number): void;
  /** Counts one more time, or as many as it takes, unless the key has none left: then this sentence refuses it. */
  take(key: string, refusal: string, amount?: number): void;
  /** Gives the key all its times back. */
  clear(key: string): void;
  /** How long until the key has one more time, in milliseconds. */
  wait(key: string): number;
}

/** Whoever brings ever new keys pushes out the oldest ones, and fills no memory. */
const MOST_KEYS = 200_000;
/** The clock counts whole milliseconds; sums of their fractions are never quite even. */
const TICK = 1;
/** So long a page asks again by itself, before its player hears of it. */
const MOMENT = 10_000;

/**
 * Lets each key do something so many times in a row. What it has used comes back little by little, all of it in `per`
 * milliseconds: nobody waits for an hour to be over, and never do all come back in the same moment.
 */
export function rateLimit({ now }: Pick<Timers, 'now'>, { most, per }: Limit): RateLimit {
  /** When each key will have everything back, the latest used last. */
  const backAt = new Map<string, number>();
  const one = per / most;
  const wait = (key: string) => {
    const left = (backAt.get(key) ?? 0) - now() + one - per;
    return left > TICK ? left : 0;
  };
  const isSpent = (key: string) => wait(key) > 0;
  const spend = (key: string, amount = 1) => {
    const at = now();
    // Whoever goes on after the last one doesn't wait longer for it.
    const before = Math.min(Math.max(at, backAt.get(key) ?? 0), at + per);
    backAt.delete(key);
    backAt.set(key, before + amount * one);
    for (const [oldest, back] of backAt) {
      if (back > at && backAt.size <= MOST_KEYS) break;
      backAt.delete(oldest);
    }
  };
  return {
    isSpent,
    spend,
    take(key, refusal, amount) {
      const left = wait(key);
      if (left > MOMENT) throw new Refusal(429, refusal, { retryAfterSeconds: Math.ceil(left / 1000) });
      if (left) throw crowded(left, refusal);
      spend(key, amount);
    },
    clear: (key) => void backAt.delete(key),
    wait,
  };
}

/** Refuses what the asking player does too often. */
export function playerLimit(timers: Pick<Timers, 'now'>, most: Limit) {
  const limit = rateLimit(timers, most);
  return (c: Context<Env>, amount = 1): void =>
    limit.take(c.get('playerId'), 'Trop de demandes à la fois. Patientez un peu, puis réessayez.', amount);
}
