/*
 * Pins down persona choice, robot names and thinking times with fixed inputs, chance being
 * replaced by 0.5.
 */
import { expect, it } from 'vitest';
import { botPersona, botThinkingDelay, createBotRoster } from '.';

// With 19 personas, seat 20 wraps round to 1 (Nova) and seat -3 counts as 3 (Iris).
it('finds a persona by its id, else by the seat', () => {
  expect(botPersona('leo', 3).name).toBe('Léo');
  expect([botPersona('gold', 20), botPersona(null, -3), botPersona()].map(({ name }) => name)).toEqual([
    'Nova',
    'Iris',
    'Atlas',
  ]);
});

// A name that cleaning leaves empty gives way to the persona's, and two robots may share a
// persona, as seats 1 and 3 do.
it('names the robots of a set-up with holes', () => {
  const profiles = [
    { name: '  Max\u0007>' },
    { avatar: 'iris' },
    null,
    { name: '\u2800 \u202e' },
    { name: 'x'.repeat(30) },
  ];
  expect(createBotRoster(6, profiles)).toEqual([
    { id: 'robot-0', name: 'Max', avatar: 'atlas', bot: true },
    { id: 'robot-1', name: 'Iris', avatar: 'iris', bot: true },
    { id: 'robot-2', name: 'Milo', avatar: 'milo', bot: true },
    { id: 'robot-3', name: 'Iris', avatar: 'iris', bot: true },
    { id: 'robot-4', name: 'x'.repeat(24), avatar: 'orion', bot: true },
    { id: 'robot-5', name: 'Nala', avatar: 'nala', bot: true },
  ]);
});

// Twenty cards reach the cap on reading time: 2300 + 900 + 0.5 × 1500 = 3950. A negative count
// reads as no cards.
it.each([
  [20, 'normal', 3950],
  [-4, 'quick', 1350],
  [2, undefined, 5430],
] as const)('thinks over %i cards at pace %s for %i ms', (cards, pace, delay) => {
  expect(botThinkingDelay(cards, pace, () => 0.5)).toBe(delay);
});
