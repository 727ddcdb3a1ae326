/*
 * Checks which tier and reason win when wishes and device limits conflict, and when measured costs
 * mark a device as slow. The first test derives the whole decision from the expected reason; the
 * second feeds updateRenderBudget its own result over and over.
 */
import { expect, test } from 'vitest';
import { type QualityInputs, qualityPolicy, type RenderBudget, updateRenderBudget } from './quality';

test.each<[string, QualityInputs]>([
  ['Détails complets', {}],
  ['Détails complets', { players: 12, memory: 4.5, cores: 5, thermal: 1 }],
  ['Fluidité adaptée à votre table', { players: 13 }],
  ['Fluidité adaptée à votre table', { cores: 4 }],
  ['Fluidité adaptée à votre table', { slow: true }],
  ['Détails complets', { choice: 'quality', players: 20, memory: 2, cores: 2, slow: true }],
  ['Économie de batterie', { choice: 'quality', batterySaver: true }],
  ['Téléphone chaud', { choice: 'economy', batterySaver: true, thermal: 2 }],
  ['Votre choix', { choice: 'economy', players: 20 }],
])('%s: %o', (reason, inputs) => {
  const isFull = reason === 'Détails complets';
  expect(qualityPolicy(inputs)).toEqual({
    tier: isFull ? 'quality' : 'economy',
    pixelRatio: isFull ? 1.35 : 0.85,
    frameInterval: isFull ? 0 : 1000 / 30,
    shadows: isFull,
    reason,
  });
});

test('a device is slow from the thirtieth slow render on, and stays so', () => {
  const renders = (count: number, cost: number, budget?: RenderBudget) =>
    Array.from({ length: count }).reduce<RenderBudget | undefined>(
      (previous) => updateRenderBudget(previous, cost),
      budget,
    );
  // Twenty-nine renders are one too few for a verdict, and a steady 12 ms only touches the limit,
  // which has to be exceeded.
  expect(renders(29, 50)!.slow).toBe(false);
  expect(renders(30, 12)!.slow).toBe(false);
  // The hundred quick renders pull the average down to almost 1 ms, yet the flag holds.
  expect(renders(100, 1, renders(30, 50))).toMatchObject({ count: 130, slow: true });
});
