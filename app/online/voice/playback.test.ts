// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest';
import { createVoicePlayback } from './playback';

beforeEach(() => {
  vi.useFakeTimers();
});

/** An audio element that refuses to play for the reasons given, in order, and plays then. */
function setUp(...refusals: string[]) {
  const audio = Object.assign(new EventTarget(), {
    paused: true,
    ended: false,
    error: null,
    srcObject: null as unknown,
    play: vi.fn(async () => {
      // Each call uses up one refusal; with the list empty, the element plays.
      const refusal = refusals.shift();
      if (refusal) throw new DOMException('', refusal);
      audio.paused = false;
    }),
  });
  const track = Object.assign(new EventTarget(), { readyState: 'live' }) as MediaStreamTrack;
  const onBlocked = vi.fn();
  // Hands back the very track it was given, because resume compares the held track by identity
  // before it attaches anew.
  const makeStream = (one: MediaStreamTrack) =>
    ({ active: true, getTracks: () => [one] }) as unknown as MediaStream;
  const options = { getTrack: () => track, enabled: () => true, onBlocked, makeStream };
  return { audio, onBlocked, playback: createVoicePlayback(audio as unknown as HTMLAudioElement, options) };
}

it('waits for the player where the browser wants a press first', async () => {
  const { audio, onBlocked, playback } = setUp('NotAllowedError');
  expect(await playback.resume()).toBe(false);
  // A refusal for want of a press schedules no retry, so even ten seconds bring no second call.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(audio.play).toHaveBeenCalledTimes(1);
  expect(await playback.resume()).toBe(true);
  expect(onBlocked.mock.calls).toEqual([[true], [false]]);
});

it('tries again by itself, three times in six seconds', async () => {
  // Six refusals outlast one burst: the first call and three retries use four, and the next burst
  // meets the last two.
  const { audio, playback } = setUp(...Array(6).fill('AbortError'));
  await playback.resume();
  await vi.advanceTimersByTimeAsync(5000);
  expect(audio.play).toHaveBeenCalledTimes(4);
  // Seven seconds have now passed since the burst began, more than its six, so check may open a
  // new one. Its first two retries fail as calls five and six, and call seven plays.
  await vi.advanceTimersByTimeAsync(2000);
  playback.check();
  await vi.advanceTimersByTimeAsync(5000);
  expect(audio.paused).toBe(false);
  playback.dispose();
  audio.paused = true;
  // After dispose the pause event finds no listener, so the count stays at seven.
  audio.dispatchEvent(new Event('pause'));
  await vi.advanceTimersByTimeAsync(5000);
  expect(audio.play).toHaveBeenCalledTimes(7);
});
