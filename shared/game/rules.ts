import type { GameRules } from './types';

export const DEFAULT_RULES: Readonly<GameRules> = {
  cardsPerPlayer: 4,
  sevenPenalty: 2,
  jokerPenalty: 4,
  mixedPenalties: true,
  playDrawnCard: true,
  finishSpecial: true,
  aceChainsAtTwo: true,
  maxAcesAboveTwo: 1,
  restrictedOpening: true,
  jackBlocksJoker: true,
  kingTransfers: true,
  queenTargets: true,
  twoWild: false,
  doubleAtTwo: true,
  turnSeconds: 45,
};

/** Two keys have one value each: the game plays by it whatever a saved rule set says. */
const RANGES: Partial<Record<keyof GameRules, [number, number]>> = {
  cardsPerPlayer: [2, 10],
  sevenPenalty: [1, 8],
  jokerPenalty: [1, 12],
  maxAcesAboveTwo: [1, 1],
  turnSeconds: [30, 120],
};

/** Rule sets come from saves, presets and other people's servers, so anything may stand in them. */
export function normalizeRules(input: unknown = {}): GameRules {
  const given = Object(input) as Record<string, unknown>;
  const rules: Record<string, unknown> = { ...DEFAULT_RULES };
  for (const [key, initial] of Object.entries(DEFAULT_RULES)) {
    const value = given[key];
    if (typeof value !== typeof initial) continue;
    if (typeof value === 'boolean') rules[key] = value;
    if (Number.isInteger(value)) rules[key] = value;
  }
  for (const [key, [least, most]] of Object.entries(RANGES)) {
    rules[key] = Math.min(most, Math.max(least, rules[key] as number));
  }
  rules.mixedPenalties = true;
  return rules as unknown as GameRules;
}
