/*
 * Checks the spot that findSpot picks for a square group in one room, as obstacles and the group's
 * half size vary.
 */
import { Box3, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { findSpot } from './room-fit';
import type { Rect } from './room-floor';

/** Eight metres wide and seven deep. */
const box = new Box3(new Vector3(-4, -0.2, -3.5), new Vector3(4, 0, 3.5));
const contains = ({ x, z }: { x: number; z: number }, inset = 0) =>
  Math.abs(x) <= 4 - inset && Math.abs(z) <= 3.5 - inset;
const rect = (minX: number, maxX: number, minZ: number, maxZ: number): Rect => ({ minX, maxX, minZ, maxZ });

// Half 1.5 plus the margin 0.1 puts the first try at z = 3.5 - 1.6 = 1.9. Sideways steps are 8 /
// 28, and the fourth to the left, -8 / 7, is the first whose right edge stays clear of 0.5.
test.each<[string, Rect[], number, object | undefined]>([
  ['as far in front as it goes', [], 1.5, { scale: 1, x: 0, z: 1.9 }],
  ['beside what stands in front', [rect(0.5, 4, 0, 3.5)], 1.5, { scale: 1, x: -8 / 7, z: 1.9 }],
  ['behind what bars the whole front', [rect(-4, 4, 3, 3.5)], 1.2, { scale: 1, x: 0, z: 1.7 }],
  ['in a larger room', [], 4.4, { scale: 1.3, x: 0 }],
  ['nowhere', [rect(-4, 4, -0.2, 3.5)], 1.5, undefined],
])('table and seats stand %s', (_, obstacles, half, spot) => {
  const found = findSpot({ box, contains }, obstacles, { x: half, z: half });
  if (!spot) expect(found).toBeUndefined();
  else
    for (const [key, value] of Object.entries(spot))
      expect([key, found![key as 'x']]).toEqual([key, expect.closeTo(value, 5)]);
});
