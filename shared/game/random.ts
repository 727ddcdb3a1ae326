import type { GameState } from './types';

type Seeded = Pick<GameState, 'seed'>;

/** A linear congruential generator: small enough to be saved with the game, and the same everywhere. */
export function random(game: Seeded): number {
  game.seed = (Math.imul(game.seed, 1664525) + 1013904223) >>> 0;
  return game.seed / 2 ** 32;
}

export function shuffle<T>(game: Seeded, items: T[]): T[] {
  for (let i = items.length - 1; i > 0; i--) {
    const j = Math.floor(random(game) * (i + 1));
    [items[i], items[j]] = [items[j]!, items[i]!];
  }
  return items;
}
