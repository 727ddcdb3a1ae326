/*
 * Pins down which cards may join a selection and which ones light up, comparing both answers as
 * strings of card names. Each case builds a position, takes P1's view of it and puts every card of
 * the hand to the two rules. Nothing is mocked, so a change in the shared game rules can fail here
 * too.
 */
import { expect, test } from 'vitest';
import { viewFor } from '../../../shared/game';
import { idsIn, type Position, position } from '../../../shared/game/fixtures';
import { canAppendSelection, isSelectableCard } from './selection';

/** What may be played after the selected cards, and what the table lights up. */
function choices(
  selected: string,
  hand: string,
  fields: Omit<Position, 'hands'> & { others?: string[] } = {},
) {
  // A single opponent by default makes a duel; a case that needs a third hand passes its own list.
  const { others = ['9d 9h'], ...rest } = fields;
  const game = position({ hands: [hand, ...others], ...rest });
  const view = viewFor(game, 'P1');
  const ids = idsIn(game, 'P1', selected);
  const cards = ids.map((id) => view.hand.find((card) => card.id === id)!);
  const names = hand.split(' ');
  // Names and cards are paired by index, so the view has to keep the hand in the order of the
  // string.
  const pick = (test: (card: (typeof view.hand)[number]) => boolean) =>
    names.filter((_, index) => test(view.hand[index]!)).join(' ');
  return [
    pick((card) => canAppendSelection(view, cards, card)),
    pick((card) => isSelectableCard(view, ids, card)),
  ];
}

const attack = { amount: 2, hasJoker: false, lastRank: '7', sourceId: 'P2' } as const;

// After the fields come the cards that can be appended, then those lit. With 8c chosen from 8c 8d
// 5h, 5h is lit but not appended: a tap would choose it instead.
test.each([
  ['with three hands a play is one card', '8c', '8c 8d 8h', { others: ['9d', '9h'] }, '', '8c'],
  ['a double in a round for two', '8c', '8c 8d 5h', {}, '8d', '8c 8d 5h'],
  ['no third card', '8c 8d', '8c 8d 8h', {}, '', '8c 8d'],
  [
    'no double in a duel that began with three',
    '8c',
    '8c 8d',
    { others: ['9d', ''], finishedIds: ['P3'] },
    '',
    '8c',
  ],
  ['an ace chain and what closes it', 'Ah', 'Ah As 7h red 7c', {}, 'As 7h red', 'Ah As 7h red 7c'],
  ['closed by a card', 'Ah 7h', 'Ah 7h As red', {}, '', 'Ah 7h'],
  ['chains switched off', 'Ah', 'Ah As 7h', { rules: { aceChainsAtTwo: false } }, '7h', 'Ah 7h'],
  ['two sevens against a penalty', '7c', '7c 7s Kc', { attack }, '7s', '7c 7s Kc'],
  ['a king defends alone', 'Kc', 'Kc Ks', { attack }, '', 'Kc Ks'],
  ['a wild 2 goes alone', '2c', '2c 2d', { rules: { twoWild: true } }, '', '2c 2d'],
  ['a drawn card goes alone', '8c', '8c 8d', { drawn: true }, '', '8c'],
] as [string, string, string, object, string, string][])('%s', (_, selected, hand, fields, appended, lit) => {
  const { drawn, ...rest } = fields as { drawn?: boolean };
  const drawnCardId = drawn ? '0-clubs-8' : null;
  expect(choices(selected, hand, { top: '5c', drawnCardId, ...rest })).toEqual([appended, lit]);
});

test('a second ace of the same family stays dark while a chain is built', () => {
  // The second Ah has to fail before `isPlayable` is asked, or being legal by itself would light
  // it.
  expect(choices('Ah', 'Ah Ah As', { top: '5h' })).toEqual(['As', 'Ah As']);
});
