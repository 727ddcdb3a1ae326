/*
 * Translates what happens in a game into the sound to play and its base gain, before mood and
 * volume are applied. soundOf accepts any text and falls back on the tap.
 */
import type { AudioName } from './data';

/**
 * A kind need not share its sound's name: 'success' plays 'victory'. The satisfies clause checks
 * each sound against the list while keeping the exact keys.
 */
const SOUNDS = {
  tap: ['tap', 0.42],
  play: ['card-play', 0.8],
  draw: ['card-draw', 0.8],
  shuffle: ['shuffle', 0.8],
  attack: ['attack', 0.8],
  penalty: ['penalty', 0.8],
  stopped: ['stopped', 0.8],
  'jack-command': ['jack-command', 0.8],
  defense: ['defense', 0.8],
  turn: ['turn', 0.8],
  success: ['victory', 0.8],
  round: ['round', 0.8],
  tinka: ['tinka', 0.8],
  zobra: ['zobra', 0.8],
  defeat: ['defeat', 0.8],
  'card-slide': ['card-slide', 0.8],
  'attack-seven': ['attack-seven', 0.8],
  'attack-joker': ['attack-joker', 0.8],
  ace: ['ace', 0.8],
  transfer: ['transfer', 0.8],
  redirect: ['redirect', 0.8],
  'bank-empty': ['bank-empty', 0.8],
  'bank-refill': ['bank-refill', 0.8],
  message: ['message', 0.8],
  counterattack: ['counterattack', 0.8],
  'double-zobra': ['double-zobra', 0.8],
} as const satisfies Record<string, [AudioName, number]>;

/**
 * Comes from the keys above, so a new entry there is at once a valid kind.
 */
export type SoundKind = keyof typeof SOUNDS;

/** Some kinds arrive as plain text from a game's log; those without a sound of their own tap. */
export const soundOf = (kind: string): readonly [AudioName, number] =>
  Object.hasOwn(SOUNDS, kind) ? SOUNDS[kind as SoundKind] : ['tap', 0.8];
