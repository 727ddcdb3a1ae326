import { Refusal } from './http';
import type { Timers } from './timers';

export interface RateLimit {
  isSpent(key: string): boolean;
  spend(key: string): void;
  /** Counts one more time, or refuses it with this sentence. */
  take(key: string, refusal: string): void;
  /** Gives the key all its times back. */
  clear(key: string): void;
  /** How long the present stretch still lasts. */
  wait(): number;
}

/** Lets each key do something so many times in a stretch of time; all begin a new stretch together. */
export function rateLimit(timers: Pick<Timers, 'now'>, most: number, stretch: number): RateLimit {
  const counts = new Map<string, number>();
  let end = 0;
  const count = (key: string) => {
    if (timers.now() >= end) {
      counts.clear();
      end = timers.now() + stretch;
    }
    return counts.get(key) ?? 0;
  };
  const isSpent = (key: string) => count(key) >= most;
  const spend = (key: string) => void counts.set(key, count(key) + 1);
  return {
    isSpent,
    spend,
    take(key, refusal) {
      if (isSpent(key)) throw new Refusal(429, refusal);
      spend(key);
    },
    clear: (key) => void counts.delete(key),
    wait: () => Math.max(0, end - timers.now()),
  };
}
