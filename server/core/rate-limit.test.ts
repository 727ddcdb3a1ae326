/*
 * Drives rateLimit with a clock that moves only when a test moves it, so every wait can be worked
 * out beforehand. Keys are emptied and given time, and then `take` is refused once for a short
 * wait and once for a long one.
 */
import { expect, it } from 'vitest';
import { rateLimit } from './rate-limit';

it.each([
  { most: 10, per: 60_000 },
  { most: 12, per: 10_000 },
  { most: 3, per: 86_400_000 },
  { most: 1000, per: 10_000 },
])('gives $most times in a row, and each back after its part of $per ms', ({ most, per }) => {
  let now = Date.UTC(2026, 0, 1);
  const limit = rateLimit({ now: () => now }, { most, per });
  const takeAll = (key = 'Ana') => {
    let taken = 0;
    for (; !limit.isSpent(key); taken++) limit.spend(key);
    return taken;
  };
  expect(takeAll()).toBe(most);
  expect(limit.wait('Ana')).toBeCloseTo(per / most, 0);
  now += Math.ceil(per / most);
  expect([takeAll(), takeAll('Bo')], 'nobody waits for the others').toEqual([1, most]);
  now += per / 2;
  expect(Math.abs(takeAll() - most / 2)).toBeLessThanOrEqual(1);
  // Whoever insists doesn't wait longer for it afterwards.
  for (let time = 0; time < 5 * most; time++) limit.spend('Ana');
  // However often it was spent, the key is at most `per` and one part away from having all back.
  // After `per` that one part is still out: 9 of 10.
  now += per;
  expect(takeAll()).toBeGreaterThanOrEqual(most - 1);
});

it('says in how long there is another time, and lets the page wait for it when that is soon', () => {
  const quick = rateLimit({ now: () => 0 }, { most: 2, per: 4000 });
  quick.take('Ana', 'Non.', 2);
  // Both times are used: 4000 + 2000 - 4000 = 2000 ms are left, less than MOMENT, so the refusal
  // carries a code. The hour below is more, and has none.
  expect(() => quick.take('Ana', 'Non.')).toThrow(
    expect.objectContaining({ status: 429, details: { code: 'crowded', retryAfterSeconds: 2 } }),
  );
  const slow = rateLimit({ now: () => 0 }, { most: 1, per: 3_600_000 });
  slow.take('Ana', 'Non.');
  expect(() => slow.take('Ana', 'Non.')).toThrow(
    expect.objectContaining({ status: 429, details: { retryAfterSeconds: 3600 } }),
  );
});
