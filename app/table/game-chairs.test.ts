// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import type { Salon } from '../../shared/salon';
import { state } from '../core/state';
import { gameChairs } from './game-chairs';

/**
 * Reads the markup back as "picture x scale" for each chair, so the expectations don't depend on
 * the rest of the tag.
 */
const chairs = (salon: Partial<Salon>, players?: number) => {
  Object.assign(state, { salon });
  Object.assign(state.page, { mode: 'offline' });
  return [
    ...gameChairs(players)
      .toString()
      .matchAll(/assets\/(.+?)\.webp.+?--seat-x:(.+?);.+?scale:(.+?)"/g),
  ].map(([, picture, x, scale]) => `${picture} ${x} ${scale}`);
};

test('at most four chairs, each with its own look and place', () => {
  // 'gone' is no chair of the catalogue, so seat-1 falls back to chair-club. The placement of
  // seat-2 only has a scale: x stays 35.
  const salon: Partial<Salon> = {
    chair: 'chair-royal',
    seatStyles: { 'seat-1': 'gone' },
    placements: { 'seat-2': { scale: 80 } as never },
  };
  expect(chairs(salon, 6)).toEqual([
    'chair-royal 18% 1',
    'chair-club 82% 1',
    'chair-royal 35% 0.8',
    'chair-royal 65% 1',
  ]);
  // 1.5 is no whole number, so like undefined it gives way to the seat count of 2.
  expect([0, 1, undefined, 1.5].map((players) => chairs({ seatCount: 2 }, players).length)).toEqual([
    0, 1, 2, 2,
  ]);
  expect(chairs({ seatCount: 5 })).toHaveLength(4);
});
