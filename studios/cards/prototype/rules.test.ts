/*
 * Checks how plays are judged, what whole packs hold and what drawing does when the bank runs
 * short. Where a match is needed, position sets it up from card texts first, then the rule is
 * called with the human's hand. The match lives in the shared appState, so a test that changes it
 * directly does so after position and before the call.
 */
import { expect, it, vi } from 'vitest';
import { position } from './fixtures';
import { buildDecks, drawCardsForPlayer, validateMoveSelection } from './rules';
import { appState } from './state';

// Vitest hoists this above the imports, so the rules load these empty functions in place of the
// page's and run without saving or speech.
vi.mock('./page', () => ({ saveOfflineState() {}, setPimloSpeech() {} }));

/** The human lays the first cards of the hand; the last two columns are how many, and why not. */
type Case = [what: string, from: Parameters<typeof position>[0], count: number, refusal?: string];

/**
 * Spread into a case, this puts a penalty of two cards from 7s on the table, against which a Jack
 * is no defence.
 */
const attack = { activePenalty: 2, penaltySourceType: '7' } as const;
/**
 * With a joker in the penalty, the Jack of clubs may defend.
 */
const jokerAttack = { activePenalty: 4, penaltySourceType: 'JOKER', penaltyHasJoker: true } as const;
/**
 * The number of further hands decides which rules apply: two opponents here, a duel with the
 * single foe.
 */
const others = ['10♣ 9♦', '10♠ 9♣'];
const foe = ['10♣ 9♦'];
const DEFEND = 'Pénalité de +2 cartes en cours';

// The human's hand comes first in hands, and the cards to lay come first in it, so their order
// counts: 9♣ 9♠ fits the 3♣, while 9♠ 9♣ is refused.
it.each<Case>([
  ['nothing', { hands: ['5♥', ...others], reference: '5♣' }, 0, 'Sélectionne au moins une carte'],
  ['a card of the suit', { hands: ['5♥ 6♠', ...others], reference: '9♥' }, 1],
  [
    'a card that fits nothing',
    { hands: ['5♥ 6♠', ...others], reference: '9♣' },
    1,
    'La première carte (5♥ (Cœur)) ne correspond ni à la famille ni à la valeur de la référence (9♣ (Trèfle)).',
  ],
  ['a joker of the colour', { hands: ['JOKER♥ 6♠', ...others], reference: '9♦' }, 1],
  ['a joker of the other colour', { hands: ['JOKER♠ 6♠', ...others], reference: '9♦' }, 1, 'La première'],
  ['a diamond on a red joker', { hands: ['3♦ 6♠', ...others], reference: 'JOKER♥' }, 1, 'La première'],
  [
    'the colour after a paid joker',
    { hands: ['5♣ 6♠', ...others], reference: 'JOKER♠', jokerColorConstraint: 'black' },
    1,
  ],
  ['a joker against a 7', { hands: ['JOKER♠ 6♠', ...others], reference: '7♥', ...attack }, 1],
  [
    'a joker against a 7 when penalties don’t mix',
    { hands: ['JOKER♠ 6♠', ...others], reference: '7♥', ...attack, rules: { mixedPenalties: false } },
    1,
    DEFEND,
  ],
  ['a Jack against 7s alone', { hands: ['J♥ 6♠', ...others], reference: '7♥', ...attack }, 1, DEFEND],
  ['a Jack against a joker', { hands: ['J♣ 6♠', ...others], reference: 'JOKER♥', ...jokerAttack }, 1],
  ['a King against 7s', { hands: ['K♣ 6♠', ...others], reference: '7♥', ...attack }, 1],
  [
    'a pair of Kings against 7s',
    { hands: ['K♣ K♥ 6♠', ...others], reference: '7♥', ...attack },
    2,
    'Les défenses avec',
  ],
  [
    'a suit that was not asked for',
    { hands: ['5♦ 6♠', ...others], reference: 'J♦', demandedSuit: 'hearts' },
    1,
    'Famille imposée par le Valet : tu dois jouer du Cœur (ou un Valet / Joker de bonne couleur).',
  ],
  [
    'a joker of the suit asked for',
    { hands: ['JOKER♥ 6♠', ...others], reference: 'J♠', demandedSuit: 'diamonds' },
    1,
  ],
  [
    'anything but an ace under a block',
    { hands: ['5♥ A♠', ...others], reference: 'A♥', activeAceBlocks: 1 },
    1,
    'Tu es ciblé par un blocage d’As',
  ],
  ['two of a rank', { hands: ['9♣ 9♠ 2♥', ...others], reference: '3♣' }, 2],
  [
    'two of a rank, the wrong one first',
    { hands: ['9♠ 9♣ 2♥', ...others], reference: '3♣' },
    2,
    'La première',
  ],
  ['the same card of two packs', { hands: ['9♣ 9♣ 2♥', ...others], reference: '3♣' }, 2, 'À plus de deux'],
  [
    'more aces than allowed',
    { hands: ['A♣ A♠ 2♥', ...others], reference: '3♣' },
    2,
    'La limite d’As par tour à plus de deux joueurs est réglée sur 1.',
  ],
  ['a wild 2 alone', { hands: ['2♠ 2♣ 5♥', ...others], reference: '9♦', rules: { twoWild: true } }, 1],
  [
    'two wild 2s',
    { hands: ['2♠ 2♣ 5♥', ...others], reference: '9♦', rules: { twoWild: true } },
    2,
    'Le 2 passe-partout doit obligatoirement se poser seul.',
  ],
  ['an ace with its companion in a duel', { hands: ['A♥ 9♥ 2♠', ...foe], reference: '5♥' }, 2],
  ['a chain of aces in a duel', { hands: ['A♥ A♠ 9♠', ...foe], reference: '5♥' }, 3],
  [
    'a chain of aces where it is switched off',
    { hands: ['A♥ A♠ 9♠', ...foe], reference: '5♥', rules: { duelAceChain: false } },
    3,
    'Les chaînes de plusieurs As en duel sont désactivées dans les règles.',
  ],
  ['an open chain of aces', { hands: ['A♥ A♠ 9♠', ...foe], reference: '5♥' }, 2, 'Une chaîne d’As en duel'],
  [
    'an ace with a companion of another suit',
    { hands: ['A♥ 9♠ 2♠', ...foe], reference: '5♥' },
    2,
    'La carte d’accompagnement (9♠ (Pique)) doit être de la même famille que le dernier As (Cœur).',
  ],
  ['a pair of two packs in a duel', { hands: ['9♠ 9♠ 2♥', ...foe], reference: '9♦' }, 2],
  [
    'three of a rank in a duel',
    { hands: ['9♠ 9♥ 9♣ 2♥', ...foe], reference: '9♦' },
    3,
    'En duel, le doublage',
  ],
  [
    'a last King where no power ends a hand',
    { hands: ['K♥', ...foe], reference: '5♥', rules: { finishOnSpecial: false } },
    1,
    'L’option « Fin sur carte spéciale »',
  ],
  [
    'a last pair of 7s there',
    { hands: ['7♥ 7♠', ...foe], reference: '5♥', rules: { finishOnSpecial: false } },
    2,
  ],
])('judges a play: %s', (_, from, count, refusal) => {
  const [human] = position(from);
  const result = validateMoveSelection(human!.hand.slice(0, count), human!.hand);
  // A valid play yields undefined, and so does a case without a refusal, so the two compare equal.
  // Otherwise part of the message is enough.
  expect(result.valid ? undefined : result.reason).toEqual(refusal && expect.stringContaining(refusal));
});

it('lets only the drawn card be played after a draw', () => {
  const [human] = position({ hands: ['5♥ 6♥', ...others], reference: '9♥' });
  const [older, drawn] = human!.hand;
  // The id is known only once the hand is dealt. Both hearts fit the 9♥, so the 5♥ alone can fail
  // only because the 6♥ was just drawn.
  appState.match.justDrewCardId = drawn!.id;
  const verdicts = [[older!], [drawn!, older!], [drawn!]].map(
    (cards) => validateMoveSelection(cards, human!.hand).valid,
  );
  expect(verdicts).toEqual([false, false, true]);
});

it('makes whole packs', () => {
  const cards = buildDecks(8);
  // Eight packs of 54 make 432 cards, and equal cards of different packs still need ids of their
  // own.
  expect(new Set(cards.map(({ id }) => id)).size).toBe(432);
  // Without ids, the eight copies fall together into 52 cards and two jokers.
  expect(new Set(cards.map(({ rank, suit }) => rank + suit)).size).toBe(54);
});

// The numbers are the bank, the cards asked for, those drawn and those left. In the first row, 1 +
// 5 recycled - 3 leaves 3; in the second, a bank of 2 with nothing to recycle gives 2 of the 4
// asked for.
it.each([
  ['the recycled cards first', 1, '4♥ 5♥ 6♥ 8♥ 9♥', 3, 3, 3, 'pioche 3 carte(s) (Pénalité)'],
  ['what there is', 2, undefined, 4, 2, 0, 'Réserve épuisée : p_human a pioché 2 carte(s) (Pénalité)'],
])('draws %s', (_, bank, pile, count, drawn, left, log) => {
  const [human] = position({ hands: ['5♥', ...others], reference: '9♥', pile });
  const { match } = appState;
  // Cuts the bank down so that the draw asks for more than it holds.
  match.bank = match.bank.slice(0, bank);
  const cards = drawCardsForPlayer(human!, count, 'Pénalité');
  expect(cards).toHaveLength(drawn);
  expect(human!.hand.slice(1)).toEqual(cards);
  // With a pile, the drawn cards must be its hearts, ahead of the card still in the bank; the row
  // without one passes here.
  expect(cards.every(({ suit }) => !pile || suit === 'hearts')).toBe(true);
  expect([match.bank.length, match.discardPile.length]).toEqual([left, 0]);
  expect(match.publicLog.at(-1)).toContain(log);
});
