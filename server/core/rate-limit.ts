import type { Context } from 'hono';
import { type Env, Refusal } from './http';
import type { Limit } from './limits';
import type { Timers } from './timers';

export interface RateLimit {
  isSpent(key: string): boolean;
  spend(key: string, amount?: number): void;
  /** Counts one more time, or as many as it takes, unless the key has none left: then this sentence refuses it. */
  take(key: string, refusal: string, amount?: number): void;
  /** Gives the key all its times back. */
  clear(key: string): void;
  /** How long the present stretch still lasts. */
  wait(): number;
}

/** Lets each key do something so many times in a stretch of time; all begin a new stretch together. */
export function rateLimit(timers: Pick<Timers, 'now'>, { most, per }: Limit): RateLimit {
  const counts = new Map<string, number>();
  let end = 0;
  const count = (key: string) => {
    if (timers.now() >= end) {
      counts.clear();
      end = timers.now() + per;
    }
    return counts.get(key) ?? 0;
  };
  const isSpent = (key: string) => count(key) >= most;
  const spend = (key: string, amount = 1) => void counts.set(key, count(key) + amount);
  return {
    isSpent,
    spend,
    take(key, refusal, amount) {
      if (isSpent(key)) throw new Refusal(429, refusal);
      spend(key, amount);
    },
    clear: (key) => void counts.delete(key),
    wait: () => Math.max(0, end - timers.now()),
  };
}

/** Refuses what the asking player does too often. */
export function playerLimit(timers: Pick<Timers, 'now'>, most: Limit) {
  const limit = rateLimit(timers, most);
  return (c: Context<Env>, amount = 1): void =>
    limit.take(c.get('playerId'), 'Trop de demandes à la fois. Patientez un peu, puis réessayez.', amount);
}
