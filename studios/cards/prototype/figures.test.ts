/*
 * Checks the pure arithmetic behind the figures, with no stage or page: relief and tint on tiny
 * hand-made portraits, drags on a copied pose, and the motion at one moment.
 */
import { expect, test } from 'vitest';
import { foldedDegrees } from './angles';
import { DRAGS, motionOf, perCharState } from './poses';
import { relief, tint } from './relief';

/**
 * Pixels are given as red, green, blue and alpha, and laid out flat like canvas data.
 */
const pixels = (...colours: [number, number, number, number][]) => new Uint8ClampedArray(colours.flat());

/** The grey of each pixel. */
const heights = (...row: [number, number, number, number][]) =>
  Array.from(relief(pixels(...row), row.length)).filter((_, at) => at % 4 === 0);

test('a row of the portrait is domed between its outermost visible pixels', () => {
  const white: [number, number, number, number] = [255, 255, 255, 255];
  const empty: [number, number, number, number] = [255, 255, 255, 0];
  // The empty ends stay at 0, the outermost visible pixels rise to 125 and the middle one to 255.
  expect(heights(empty, white, white, white, empty)).toEqual([0, 125, 255, 125, 0]);
  // Faint pixels alone have no outline to be domed between; the faintest don't count at all.
  expect(heights([255, 255, 255, 20], [255, 255, 255, 21], [255, 255, 255, 40])).toEqual([0, 5, 9]);
});

test('a tint reaches what can be seen', () => {
  // The last two pixels differ only in alpha: 21 is still tinted, 20 is left alone.
  const portrait = pixels([255, 100, 0, 255], [10, 10, 10, 21], [10, 10, 10, 20]);
  tint(portrait, '#10B981');
  expect([...portrait]).toEqual([188, 124, 36, 255, 12, 59, 43, 21, 10, 10, 10, 20]);
});

test('a drag turns, moves or poses a figure as far as it can go', () => {
  const pose = { ...perCharState.karim_joker!, posX: 7.3, headYawDeg: 44 };
  expect(DRAGS.rotate(pose, 100, 100)).toEqual({ yawRad: 1.6, pitchRad: 0.55 });
  // The pose starts out of bounds at 7.3 and is brought back to 4.5 even without a sideways move.
  expect(DRAGS.move(pose, 0, -500)).toEqual({ posX: 4.5, posY: 2 });
  expect(DRAGS.pose(pose, 1, -1)).toEqual({ headYawDeg: 44, armPoseDeg: 0 });
  expect(DRAGS.pose(pose, 6, -2)).toEqual({ headYawDeg: 45, armPoseDeg: 1 });
  // An angle of 3.5 radians is about 200.5°, which folds to -159; one and a half turns give 180,
  // not -180.
  expect([3 * Math.PI, 3.5, -3.5, 0.05].map(foldedDegrees)).toEqual([180, -159, 159, 3]);
});

test('figures breathe out of step and celebrate together', () => {
  // Counts the different heights at the same moment: three when idle, one in victory.
  const bobs = (mode: 'idle' | 'victory') =>
    new Set(['sofia_queen', 'pimlo_bot', 'pimlo_gold'].map((id) => motionOf(id, mode, 0.1).bob)).size;
  expect([bobs('idle'), bobs('victory')]).toEqual([3, 1]);
});
