import { randomInt } from 'node:crypto';
import type { Card, GameState } from '../../shared/game/types';

/**
 * The engine's shuffles follow from 32 bits of state: whoever sees a few cards of a deal could try every state
 * and know all other hands. So the server deals the hidden cards once more from the secure source. The game
 * stays as fair as it was, and nothing that a player sees tells about the rest.
 */
export function dealAgain(game: GameState): GameState {
  const hidden = [...game.drawPile, ...game.players.flatMap(({ hand }) => hand)];
  shuffleSecretly(hidden);
  for (const player of game.players) player.hand = hidden.splice(0, player.hand.length);
  game.drawPile = hidden;
  return game;
}

/** The same for a bank that was rebuilt from the discard, whose cards everybody has seen. */
export function reshuffleBank(game: GameState): GameState {
  shuffleSecretly(game.drawPile);
  return game;
}

export const secretSeed = () => randomInt(2 ** 32);

function shuffleSecretly(cards: Card[]): void {
  for (let i = cards.length - 1; i > 0; i--) {
    const j = randomInt(i + 1);
    [cards[i], cards[j]] = [cards[j]!, cards[i]!];
  }
}
