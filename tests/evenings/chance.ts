/** Chance that a seed repeats. */
export interface Chance {
  /** From 0 up to 1. */
  (): number;
  among<Value>(values: readonly Value[]): Value;
  /** A whole number below this. */
  below(limit: number): number;
}

/**
 * The same seed gives the same row of numbers, because each call moves a 32-bit state one fixed
 * stride on and then mixes it.
 */
export function chance(seed: number): Chance {
  let state = seed >>> 0;
  const next = () => {
    state = (state + 0x6d2b79f5) >>> 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
  const below = (limit: number) => Math.floor(next() * limit);
  return Object.assign(next, {
    below,
    // An empty list gives undefined despite the type, as below(0) is 0.
    among: <Value>(values: readonly Value[]) => values[below(values.length)]!,
  });
}
