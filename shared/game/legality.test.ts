/*
 * Checks which cards of one mixed hand are legal in different positions, going through legalCards.
 * Each row changes just the top card, rules or pending attack that it is about.
 */
import { expect, it } from 'vitest';
import { legalCards } from '.';
import { idsIn, type Position, position } from './fixtures';

/**
 * Every name occurs once, and the expected lists must follow this order because legalCards keeps
 * the order of the hand.
 */
const hand = '3h 3s 5d 9c 2d 7s Jd Qc Kh Ah As red black';
const attack = { amount: 2, hasJoker: false, lastRank: '7', sourceId: 'P2' } as const;
const aceAttack = { count: 1, targetId: 'P1', sourceId: 'P3' };

it.each<[string, Omit<Position, 'hands'>, string]>([
  ['rank, suit and the joker of its colour', { top: '5c' }, '5d 9c Jd Qc black'],
  ['the colour of a joker', { top: 'red' }, '3h 5d 2d Jd Kh Ah red'],
  ['the suit that a jack asked for', { top: 'Jh', requiredSuit: 'spades' }, '3s 7s Jd As black'],
  ['a wild 2', { top: '5c', rules: { twoWild: true } }, '5d 9c 2d Jd Qc black'],
  ['anything after a last jack', { top: 'Jh', freePlay: true }, hand],
  ['defences and counterattacks', { attack }, '7s Jd Qc Kh red black'],
  [
    'only counterattacks where defences are off',
    { attack, rules: { jackBlocksJoker: false, kingTransfers: false, queenTargets: false, twoWild: true } },
    '7s red black',
  ],
  ['an ace against an ace', { aceAttack }, 'Ah As'],
  ['nothing out of turn', { currentPlayerId: 'P2' }, ''],
])('allows %s', (_, from, legal) => {
  // Three hands keep more than two players active; in a duel an ace attack would not limit the
  // answer to aces.
  const game = position({ hands: [hand, '4h', '4d'], ...from });
  expect(legalCards(game, 'P1').map(({ id }) => id)).toEqual(idsIn(game, 'P1', legal));
});
