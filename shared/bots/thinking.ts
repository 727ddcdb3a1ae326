export type BotPace = 'quick' | 'normal' | 'relaxed';

const PACES: Record<BotPace, { base: number; variation: number }> = {
  quick: { base: 1100, variation: 500 },
  normal: { base: 2300, variation: 1500 },
  relaxed: { base: 4100, variation: 2400 },
};

/** A robot's thinking time in milliseconds: more cards give it more to think about. */
export function botThinkingDelay(cardCount: number, pace: BotPace = 'relaxed', random = Math.random): number {
  const { base, variation } = PACES[pace] ?? PACES.relaxed;
  const reading = Math.min(900, 65 * Math.max(0, cardCount));
  return Math.round(base + reading + random() * variation);
}
