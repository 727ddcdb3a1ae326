/*
 * Plays a list of server answers to `fetchInTurn` and checks which one it returns, after how many
 * requests and how much waiting.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fetchInTurn } from './crowd';

// The clock is faked along with the timers, so `took` holds the pauses alone.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const crowded = (retryAfterSeconds: number) =>
  Response.json({ code: 'crowded', error: 'Trop de monde.', retryAfterSeconds }, { status: 503 });

// Each pause is stretched by up to a quarter: 3 s and 0.4 s make 3400 to 4250 ms, and four pauses
// of 4 s make 16 to 20 s.
it.each<[string, answers: () => Response[], attempts: number, status: number, from: number, to: number]>([
  ['waits as long as it is told', () => [crowded(3), crowded(0.4), Response.json({})], 3, 200, 3400, 4250],
  ['gives up after some 20 seconds', () => Array(9).fill(crowded(4)), 5, 503, 16_000, 20_000],
  ['waits for no turn that is too far away', () => [crowded(60)], 1, 503, 0, 0],
  ['takes any other refusal for an answer', () => [new Response('<html>', { status: 503 })], 1, 503, 0, 0],
])('%s', async (_, answers, attempts, status, from, to) => {
  const ask = vi.fn<() => Promise<Response>>();
  for (const answer of answers()) ask.mockResolvedValueOnce(answer);
  const start = Date.now();
  const result = fetchInTurn(ask).then((answer) => ({ answer, took: Date.now() - start }));
  await vi.advanceTimersByTimeAsync(60_000);
  const { answer, took } = await result;
  expect([answer.status, ask.mock.calls.length]).toEqual([status, attempts]);
  expect(took).toBeGreaterThanOrEqual(from);
  expect(took).toBeLessThanOrEqual(to);
});
