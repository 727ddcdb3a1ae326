/*
 * Checks how `spreadLabels` stacks names that collide and holds them inside the area.
 */
import { expect, test } from 'vitest';
import { spreadLabels } from './labels';

test('names at one place move up until they can be read, and stay on the table', () => {
  const climbed = (height: number, x: number) =>
    spreadLabels(Array(3).fill({ x, y: 200, width: 60, height }), 300).map((label) => [
      label.x,
      200 - label.y,
    ]);
  expect(climbed(10, 150)).toEqual([0, 14, 28].map((up) => [150, up]));
  // The third finds no room in four tries.
  expect(climbed(15, 0)).toEqual([0, 28, 56].map((up) => [33, up]));
  // x stops at 300 - 30 - 3 = 267, y at 15 + 2 = 17.
  const edge = { x: 400, y: -5, width: 60, height: 15 };
  expect(spreadLabels([edge], 300)).toEqual([{ ...edge, x: 267, y: 17 }]);
});
