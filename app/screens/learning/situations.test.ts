/*
 * Checks that practice deals are repeatable, that each exercise's listed answer reaches its goal,
 * and that other moves get the right sentence. A legal move that misses the goal returns one,
 * while a move refused by the rules throws one.
 */
import { expect, test } from 'vitest';
import { evaluatePractice, PRACTICES, practiceGame } from './situations';

test('an exercise deals the rest of one pack, the same each time', () => {
  // Writes each hand as one string; slice(2) drops the "0-" in front of every id.
  const hands = (id: string) =>
    practiceGame(id).players.map(({ hand }) => hand.map((card) => card.id.slice(2)).join(' '));
  expect(hands('seven')).toEqual([
    'clubs-7 spades-9',
    'hearts-A hearts-2 hearts-3',
    'hearts-4 hearts-5 hearts-6',
  ]);
  expect(hands('duel')).toEqual(['hearts-A spades-A spades-6 clubs-4', 'hearts-2 hearts-3 hearts-4']);
  expect(hands('unknown')).toEqual(hands('seven'));
  // The pack has 54 cards: one on the table, two for the player and three for each of two
  // opponents leave 45.
  const { drawPile } = practiceGame('seven');
  expect([drawPile.length, drawPile.at(-1)!.id]).toEqual([45, '0-joker-1']);
});

test.each(PRACTICES)('$id: the answer reaches the goal', ({ id, answer, target, explanation }) => {
  expect(evaluatePractice(id, answer, target)).toEqual({ success: true, explanation });
});

const MISSED = 'Ce coup est autorisé, mais essayez de réaliser l’objectif indiqué.';
test.each([
  ['another target', 'queen', ['0-spades-Q'], 'coach', MISSED],
  ['no target', 'queen', ['0-spades-Q'], undefined, 'Choisissez un adversaire encore en jeu.'],
  ['half of the chain', 'duel', ['0-hearts-A'], undefined, MISSED],
  [
    'a companion for the drawn ace',
    'drawn-ace',
    ['0-hearts-A', '0-hearts-6'],
    undefined,
    'Seule la carte qui vient d’être piochée peut être jouée.',
  ],
])('%s is told apart from the goal', (_, id, cards, target, sentence) => {
  // Brings both kinds of refusal to one string. An unexpected success becomes 'success', which
  // can't match an expected sentence.
  const explanation = () => {
    try {
      const { success, explanation } = evaluatePractice(id, cards, target);
      return success ? 'success' : explanation;
    } catch (error) {
      return (error as Error).message;
    }
  };
  expect(explanation()).toBe(sentence);
});
