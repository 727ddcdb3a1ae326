import { expect, test } from 'vitest';
import { normalsOf } from './normals';

/** Heights of a 4 × 4 picture, and the way a point of its second row faces. */
const facing = (height: (x: number, y: number) => number, { x = 1, strength = 3.5 } = {}) => {
  const heights = new Uint8ClampedArray(64).fill(255);
  for (let at = 0; at < 16; at++) heights[at * 4] = height(at % 4, Math.floor(at / 4));
  const at = (x + 4) * 4;
  return [...normalsOf(heights, 4, 4, strength).slice(at, at + 4)];
};

test('a slope faces away from its higher side, on the graphics card as in the picture', () => {
  expect(facing(() => 90)).toEqual([127, 127, 255, 255]);
  expect(facing((x) => x * 80, { strength: 0 })).toEqual([127, 127, 255, 255]);
  // Higher to the right: faces left.
  expect(facing((x) => (x > 1 ? 255 : 0))).toEqual([0, 127, 136, 255]);
  // Opposite edges meet: the same step seen from the first column leads down to the left.
  expect(facing((x) => (x > 1 ? 255 : 0), { x: 0 })).toEqual([254, 127, 136, 255]);
  // Higher further down: faces up, and up is more green.
  expect(facing((_, y) => (y > 1 ? 255 : 0))).toEqual([127, 254, 136, 255]);
});
