/*
 * Checks the sentences shown around the hand against real game views, plus two small helpers for
 * the pace of the flights. Each table row builds a position, turns it into the view of P1 and
 * compares only the telling part of the text. The rows also pin down which sentence wins when
 * several could apply.
 */
import { expect, test } from 'vitest';
import { applyAction, viewFor } from '../../../shared/game';
import { idsIn, type Position, position } from '../../../shared/game/fixtures';
import { animationFactor, isFreshRound } from '../flights/pace';
import { selectionPreview, unavailableCard } from './refusals';

type Fields = Omit<Position, 'hands'> & { others?: string[] };

/**
 * Unless a row says otherwise there is one opponent with two cards, so the position is a duel.
 */
const table = (hand: string, { others = ['9d 9h'], ...fields }: Fields) =>
  position({ hands: [hand, ...others], ...fields });

/**
 * Two opponents with one card each. Three hands in play switch the previews from the duel wording
 * to the one for a larger table.
 */
const three = { others: ['9d', '9h'] };
/**
 * The amounts expected below start from these 2 cards: two sevens add 2 each and a joker adds 4,
 * so both rows reach 6. A single seven reaches 4.
 */
const attack = { amount: 2, hasJoker: false, lastRank: '7', sourceId: 'P2' } as const;

test.each<[selected: string, hand: string, fields: Fields, begin: string]>([
  ['5c', '5c 8d', {}, '1 carte dans l’ordre indiqué. Confirmez'],
  ['8c 8d', '8c 8d 5h', {}, '2 cartes dans l’ordre indiqué.'],
  ['7c 7d', '7c 7d 5h', { attack }, 'L’attaque passe à 6 cartes.'],
  ['red', 'red 5h', { attack }, 'L’attaque passe à 6 cartes.'],
  ['7c', '7c', { ...three, attack }, 'L’attaque passe à 4 cartes. Zobra validé : seuls les autres'],
  ['Kc', 'Kc 5h', { attack }, 'Les 2 cartes passent au joueur suivant.'],
  [
    'Qc',
    'Qc 5h',
    { attack },
    'Vous choisirez qui recevra les 2 cartes. Le tour reprendra après cette cible.',
  ],
  ['Jc', 'Jc 5h', { attack }, 'Le valet annule cette attaque.'],
  ['Jc', 'Jc 5h', {}, 'Vous choisirez la famille après validation.'],
  ['Jc', 'Jc', three, 'Votre dernier valet laisse la famille libre.'],
  [
    'Ac',
    'Ac 5h',
    { ...three, aceAttack: { count: 1, targetId: 'P1', sourceId: 'P2' } },
    'Blocage de 2 tour(s)',
  ],
  ['Ac', 'Ac 5c', {}, 'Ajoutez une carte de la famille du dernier As'],
  ['Ac', 'Ac 5h', {}, 'Sans compagnon'],
  [
    'Ac black',
    'Ac black 5h',
    {},
    'Le joker de même couleur accompagne le dernier As. Il crée une attaque de 4',
  ],
  ['Ac 7c', 'Ac 7c 5h', {}, 'Le 7 de même famille accompagne le dernier As. Il crée une attaque de 2'],
  ['Ac 5c', 'Ac 5c 5h', {}, 'La carte de même famille ferme la chaîne'],
  ['5c', '5c', three, 'Votre main sera vide : Zobra !'],
  ['5c', '5c', {}, 'Zobra ! L’adversaire a 20 secondes'],
  [
    '7c',
    '7c',
    { ...three, rules: { finishSpecial: false } },
    'La fin par 7, Valet, As ou joker est désactivée',
  ],
  ['Ac', 'Ac', { rules: { finishSpecial: false } }, 'Sans compagnon'],
  ['5c', '5c', { duelFinish: { playerId: 'P2', responderId: 'P1' } }, 'Double Zobra :'],
  ['', '5c', {}, ''],
])('%s of %s with %o: %s', (selected, hand, fields, begin) => {
  const game = table(hand, fields);
  const text = selectionPreview(viewFor(game, 'P1'), idsIn(game, 'P1', selected));
  // Only the beginning is compared. For an empty expectation the end becomes undefined, so the
  // whole text must be empty; slice(0, 0) would match any sentence.
  expect(text.slice(0, begin.length || undefined)).toBe(begin);
});

// Some rows set two conditions to fix the order of the tests: with both a drawn card and an
// attack, the drawn card is the one explained.
test.each<[card: string, fields: Fields, part: string]>([
  ['9h', { phase: 'roundOver' }, 'La manche est terminée.'],
  ['9h', { currentPlayerId: 'P2' }, 'Vos cartes seront disponibles à votre tour.'],
  ['9h', { duelFinish: { playerId: 'P2', responderId: 'P1' } }, 'Répondez au Zobra'],
  ['9h', { drawnCardId: 'x', attack }, 'Seule la carte que vous venez de piocher'],
  ['9h', { attack }, 'contre les 2 cartes de pénalité'],
  ['red', {}, 'Le joker rouge se pose sur cœur ou carreau.'],
  ['9h', { aceAttack: { count: 1, targetId: 'P1', sourceId: 'P2' }, ...three }, 'Répondez avec un As'],
  ['9h', {}, 'ne correspond pas à la famille ou à la valeur'],
  ['9c', { requiredSuit: 'hearts' }, 'ne correspond pas à la famille Cœur ou à la valeur'],
])('%s can’t be played with %o', (name, fields, part) => {
  const game = table(`${name} 5s`, fields);
  const view = viewFor(game, 'P1');
  // The card named in the row comes first in the hand. The 5s behind it is only there to make a
  // hand of two.
  expect(unavailableCard(view, 'P1', view.hand[0])).toContain(part);
});

// The announcement of the round alone still counts as fresh, a played card ends that, and a
// missing view is not fresh.
test('a round is fresh until something happens', () => {
  const game = position({ hands: ['5c 6d', '9d 9h'], top: '5h' });
  game.events = [{ id: 1, kind: 'system', text: 'Manche 1 : 2 joueurs, 2 cartes chacun.' }];
  expect(isFreshRound(viewFor(game, 'P1'))).toBe(true);
  const moved = applyAction(game, 'P1', { type: 'play', cardIds: idsIn(game, 'P1', '5c') });
  expect(isFreshRound(viewFor(moved, 'P1'))).toBe(false);
  expect(isFreshRound(undefined)).toBe(false);
});

// The factor is smaller for a faster pace: 0.9 for fast, 1.2 for slow.
test('cards fly at the chosen pace', () => {
  expect([animationFactor('fast'), animationFactor('slow'), animationFactor('normal')]).toEqual([
    0.9, 1.2, 1,
  ]);
});
