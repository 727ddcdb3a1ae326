/*
 * Pins down the deal: the exact shuffle for a seed, who gets which card, which inputs are refused
 * and how odd rules are mended. The expected hands and bank are worked out from a separately
 * shuffled pack, so a change in the order of dealing shows up here.
 */
import { expect, it } from 'vitest';
import { createGame, DEFAULT_RULES, makeDeck, normalizeRules, SPECIAL } from '.';
import { shuffle } from './random';

const players = (count: number) => Array.from({ length: count }, (_, i) => ({ id: `P${i + 1}`, name: 'x' }));

it('shuffles alike everywhere', () => {
  // Both the order and the seed left behind are fixed, since the next shuffle continues from that
  // seed.
  const game = { seed: 0 };
  expect(shuffle(game, [...'abcd'])).toEqual([...'cbda']);
  expect(game.seed).toBe(3519870697);
  expect(makeDeck(2).map(({ id }) => id)).toEqual(expect.arrayContaining(['0-joker-1', '1-hearts-A']));
});

it('deals round by round from the end of the bank and opens with its first ordinary card', () => {
  // The seed -1.5 wraps to 2 ** 32 - 1 and a deckCount of 0 becomes one pack, hence the pack built
  // below.
  const game = createGame({ players: players(3), seed: -1.5, deckCount: 0 });
  const deck = shuffle({ seed: 2 ** 32 - 1 }, makeDeck());
  const opening = deck.findIndex(({ rank }) => !SPECIAL.includes(rank));
  expect(game.discard).toEqual([deck[opening]]);
  expect(game.players[1].hand).toEqual([deck.at(-2), deck.at(-5), deck.at(-8), deck.at(-11)]);
  expect(game.drawPile).toEqual(deck.slice(0, -12).toSpliced(opening, 1));
  const text = 'Manche 1 : 3 joueurs, 4 cartes chacun.';
  expect(game.events).toEqual([{ id: 1, text, kind: 'system' }]);
});

// Eighteen hands of 3 use all 54 cards and leave none to open with. Eight packs would be plenty
// for 21 players, so that row tests the limit on players alone.
it.each<[string, number, object]>([
  ['Choisissez entre 2 et 20 joueurs.', 1, {}],
  ['Choisissez entre 2 et 20 joueurs.', 21, { deckCount: 8 }],
  [
    'Pas assez de cartes. Réduisez la distribution ou ajoutez un paquet.',
    18,
    { rules: { cardsPerPlayer: 3 } },
  ],
])('refuses a deal: %s (%i players)', (message, count, input) => {
  expect(() => createGame({ players: players(count), ...input })).toThrow(message);
});

it('deals to twenty players while one card stays in the bank, but never to one player twice', () => {
  const rules = { cardsPerPlayer: 2 };
  // 54 cards less 40 dealt and 1 turned over leave 13.
  expect(createGame({ players: players(20), rules }).drawPile).toHaveLength(13);
  expect(() => createGame({ players: [...players(2), ...players(1)] })).toThrow(
    'Identifiants de joueurs dupliqués.',
  );
});

it('mends a rule set from anywhere', () => {
  // Numbers out of range move to the nearest limit (12 to 10, 0 to 1, 15 to 30), while 3.5 and
  // 'yes' end up as the defaults.
  const given = {
    cardsPerPlayer: 12,
    sevenPenalty: 0,
    jokerPenalty: 3.5,
    turnSeconds: 15,
    twoWild: 'yes',
    kingTransfers: false,
    mixedPenalties: false,
    maxAcesAboveTwo: 3,
    unknown: 1,
  };
  const mended = { cardsPerPlayer: 10, sevenPenalty: 1, turnSeconds: 30, kingTransfers: false };
  expect(normalizeRules(given)).toEqual({ ...DEFAULT_RULES, ...mended });
  expect(normalizeRules(null)).toEqual(DEFAULT_RULES);
});
