/*
 * Sets the date back under steadyClock while the running time goes on.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { steadyClock } from './timers';

afterEach(() => void vi.restoreAllMocks());

it('measures on when the clock of the computer is set back, and comes to agree with it again', () => {
  let date = Date.UTC(2027, 0, 1);
  let running = 0;
  vi.spyOn(Date, 'now').mockImplementation(() => date);
  vi.spyOn(performance, 'now').mockImplementation(() => running);
  const pass = (ms: number) => {
    date += ms;
    running += ms;
  };
  const now = steadyClock();
  const before = now();
  date -= 60_000;
  pass(10_000);
  // The clock is 60,000 ms ahead and loses a tenth of the 10,000 that pass: -50,000 + 60,000 -
  // 1000 = 9000.
  expect(now() - before).toBe(9000);
  pass(20 * 60_000);
  expect(now()).toBe(date);
});
