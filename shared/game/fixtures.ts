import { makeDeck, SUITS } from './cards';
import { createGame } from './deal';
import { LOCAL_PLAYER } from './standing';
import type { Card, GameRules, GameState } from './types';

export interface Position extends Partial<Omit<GameState, 'players' | 'rules'>> {
  /** one hand a player, for P1, P2 … in seat order */
  hands: string[];
  top?: string;
  /** cards under the top card */
  under?: string;
  /** the cards left to draw, the top card last; all that lie nowhere else when absent */
  bank?: string;
  rules?: Partial<GameRules>;
  skips?: Record<string, number>;
}

/** Finds cards by short names: "7h", "10s", "As", "red" and "black" for the jokers. */
function take(deck: Card[], names = ''): Card[] {
  return names
    .split(' ')
    .filter(Boolean)
    .map((name) => {
      const joker = ['black', 'red'].indexOf(name);
      const suit = SUITS.find(([initial]) => initial === name.at(-1));
      const index = deck.findIndex((card) =>
        joker < 0
          ? card.suit === suit && card.rank === name.slice(0, -1)
          : card.id.endsWith(`joker-${joker}`),
      );
      if (index < 0) throw new Error(`No card ${name} left`);
      return deck.splice(index, 1)[0]!;
    });
}

/** A game in the given position; P1 is on turn unless the position says otherwise. */
export function position({
  hands,
  top = '5c',
  under,
  bank,
  rules,
  skips = {},
  ...fields
}: Position): GameState {
  const players = hands.map((_, index) => ({ id: `P${index + 1}`, name: `P${index + 1}` }));
  const game = createGame({ players, rules, deckCount: fields.deckCount ?? 2, seed: 112 });
  const deck = makeDeck(game.deckCount);
  game.players.forEach((player, index) => {
    player.hand = take(deck, hands[index]);
    player.skipTurns = skips[player.id] ?? 0;
  });
  game.discard = [...take(deck, under), ...take(deck, top)];
  game.drawPile = bank === undefined ? deck : take(deck, bank);
  game.events = [];
  return Object.assign(game, fields);
}

/** The ids of cards in a hand, by their short names. */
export function idsIn(game: GameState, playerId: string, names: string): string[] {
  const player = game.players.find(({ id }) => id === playerId)!;
  return take([...player.hand], names).map(({ id }) => id);
}

/** The position as an offline game: the local player on the first seat, robots on the others. */
export function localGame(from: Position): GameState {
  const renamed = (key: string, value: unknown) => (value === 'P1' && key !== 'name' ? LOCAL_PLAYER : value);
  const game: GameState = JSON.parse(JSON.stringify(position(from)), renamed);
  for (const player of game.players) player.bot = player.id !== LOCAL_PLAYER;
  return game;
}
