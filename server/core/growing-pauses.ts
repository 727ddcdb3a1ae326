import type { Timers } from './timers';

const DAY = 24 * 60 * 60 * 1000;
/** Whoever brings ever new keys pushes out the oldest ones, and fills no memory. */
const MOST_KEYS = 100_000;

interface Rule {
  /** So many times are let through in a row, */
  free: number;
  /** with this pause between them. */
  least?: number;
  /** After that the pauses begin with this one and double, */
  first: number;
  /** up to this one. */
  longest: number;
}

export interface GrowingPauses {
  /** How long the key still has to wait. */
  wait(key: string): number;
  /** One more time, or as many at once as it weighs. */
  count(key: string, weight?: number): void;
  /** The latest time came to nothing: it starts no pause, unless there were many before. */
  excuse(key: string): void;
  clear(key: string): void;
}

/** Makes whoever does something again and again wait longer each time. A quiet day, and all is forgotten. */
export function growingPauses(
  { now }: Pick<Timers, 'now'>,
  { free, least = 0, first, longest }: Rule,
): GrowingPauses {
  /** The latest last. */
  const known = new Map<string, { times: number; at: number }>();
  const pauseAfter = (times: number) =>
    times <= free ? least : Math.min(longest, first * 2 ** (times - free - 1));
  return {
    wait: (key) => {
      const { times, at } = known.get(key) ?? { times: 0, at: 0 };
      return times ? Math.max(0, at + pauseAfter(times) - now()) : 0;
    },
    count: (key, weight = 1) => {
      const former = known.get(key);
      const times = former && former.at + DAY > now() ? former.times : 0;
      known.delete(key);
      known.set(key, { times: times + weight, at: now() });
      for (const [oldest, { at }] of known) {
        if (at + DAY > now() && known.size <= MOST_KEYS) break;
        known.delete(oldest);
      }
    },
    excuse: (key) => {
      const latest = known.get(key);
      if (latest && latest.times <= free) latest.at = now() - least;
    },
    clear: (key) => void known.delete(key),
  };
}
