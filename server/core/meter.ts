import { THREAD } from './limits';

export interface Meter {
  usedBy(key: string): number;
  add(key: string, amount: number): void;
  /**
   * When next to nothing of it will be left, if so many have used it together: whoever has used more is always later,
   * however long both wait.
   */
  forgottenAt(key: string, people: number): number;
}

/** How much of something each one has used lately; half of it is forgotten after a while. */
export function createMeter(now: () => number, halfForgotten: number): Meter {
  /** The latest last. */
  const known = new Map<string, { used: number; at: number }>();
  const usedBy = (key: string) => {
    const { used, at } = known.get(key) ?? { used: 0, at: 0 };
    return used && used * 2 ** ((at - now()) / halfForgotten);
  };
  return {
    usedBy,
    forgottenAt: (key, people) => now() + halfForgotten * Math.log2((usedBy(key) + 1) / people),
    add(key, amount) {
      const used = usedBy(key) + amount;
      known.delete(key);
      known.set(key, { used, at: now() });
      for (const [oldest, { at }] of known) {
        if (at + 20 * halfForgotten > now() && known.size <= THREAD.players) break;
        known.delete(oldest);
      }
    },
  };
}
