// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { viewFor } from '../../shared/game';
import { type Position, position } from '../../shared/game/fixtures';
import { gameGuidance } from './advice';

/**
 * The player's own hand is a separate argument, so rows may give only the hands of the `others`.
 */
type Fields = Omit<Position, 'hands'> & { others?: string[] };

/**
 * Builds a position seen by P1 and returns the guidance for it. Two other hands by default make a
 * table of three. `fields` is spread last, so a row such as `top: 'red'` replaces the 5 of clubs.
 */
const advice = (hand: string, { others = ['9d 9h', '9s'], ...fields }: Fields) =>
  gameGuidance(viewFor(position({ hands: [hand, ...others], top: '5c', ...fields }), 'P1'), 'P1');

/**
 * One other hand makes a round that began with two. That differs from three hands with P3 in
 * `finishedIds`, where two are left of three, and the rows expect different advice for each.
 */
const duel = { others: ['9d 9h'] };
/**
 * `as const` keeps `lastRank` the literal '7' instead of a plain string. The single-card row
 * spreads this object and sets `amount` to 1, which checks the singular "1 carte".
 */
const attack = { amount: 3, hasJoker: false, lastRank: '7', sourceId: 'P2' } as const;
const block = { count: 2, targetId: 'P1', sourceId: 'P2' };

// Some rows combine conditions to fix which one wins: an eliminated P1 is told so even while a
// `duelFinish` is running. In the penalty row the hand starts with the king, yet the text names
// the 7 first and passes over the 4. Where a part ends in the opening words of the next sentence,
// as with "Toutes", it also proves that nothing stands between the two.
test.each<[moment: string, hand: string, fields: Fields, part: string]>([
  ['end of the tournament', '6c', { phase: 'tournamentOver' }, 'lancez une nouvelle partie'],
  ['end of a round', '6c', { phase: 'roundOver' }, 'Les joueurs qualifiés peuvent reprendre'],
  [
    'out of the game, whatever the duel does',
    '',
    { eliminatedIds: ['P1'], duelFinish: { playerId: 'P2', responderId: 'P3' } },
    'Vous êtes éliminé',
  ],
  ['last answer', '6c', { duelFinish: { playerId: 'P2', responderId: 'P1' } }, 'Vous avez 20 secondes'],
  [
    'the other’s last answer',
    '',
    { duelFinish: { playerId: 'P1', responderId: 'P2' } },
    'P2 peut encore poser',
  ],
  ['finished', '', { finishedIds: ['P1'], currentPlayerId: 'P2' }, 'Votre main est vide !'],
  ['another’s turn', '6c', { currentPlayerId: 'P3' }, 'Au tour de P3.'],
  [
    'answers to a penalty, in their order',
    'Kh 7d 4d',
    { attack },
    'Vous recevez 3 cartes de pénalité. Dans votre main : le 7 ajoute 2 cartes ; le roi transmet au joueur suivant. Toutes',
  ],
  ['a single card', '6c', { attack: { ...attack, amount: 1 } }, 'Vous recevez 1 carte de pénalité.'],
  ['a queen that may not answer', 'Qh', { attack, rules: { queenTargets: false } }, 'Aucune défense jouable'],
  ['a block and an ace', 'Ah', { aceAttack: block }, 'Vous pouvez répondre avec un As'],
  ['a block and no ace', '6c', { aceAttack: block }, 'Passez ce tour'],
  [
    'an ace just drawn in a duel',
    'Ac 6c',
    { ...duel, drawnCardId: '0-clubs-A' },
    'Cet As pioché peut être posé seul',
  ],
  ['a card just drawn', '6c', { drawnCardId: '0-clubs-6' }, 'La carte que vous venez de piocher est jouable'],
  ['free play', '6c', { freePlay: true }, 'Le dernier valet laisse le jeu libre'],
  ['a joker', 'black', {}, 'Hors pénalité, le joker rouge'],
  ['a wild 2', '2d', { rules: { twoWild: true } }, 'Votre 2 passe-partout'],
  ['nothing to play', '6d', { rules: { playDrawnCard: false } }, 'Votre tour se terminera après la pioche.'],
  ['a family', '6d', { requiredSuit: 'diamonds' }, 'Famille demandée : Carreau.'],
  ['on a joker', '6d', { top: 'red' }, 'Le joker rouge laisse jouer une carte de cœur ou de carreau'],
  ['a table of three', '6c', {}, 'À plus de deux mains actives'],
  ['a round for two', '6c', duel, 'Cette manche commencée à deux autorise deux cartes'],
  ['the last two of three', '6c', { finishedIds: ['P3'] }, 'Cette manche a commencé à plus de deux'],
  [
    'a duel without doubles and chains',
    '6c',
    { ...duel, rules: { doubleAtTwo: false, aceChainsAtTwo: false } },
    'Les chaînes de plusieurs As sont désactivées. Vous pouvez aussi',
  ],
])('%s', (_, hand, fields, part) => {
  // Only a part of the text is compared, so wording around it may change freely, but the part
  // itself must match to the letter.
  expect(advice(hand, fields)).toContain(part);
});
