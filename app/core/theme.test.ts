// @vitest-environment happy-dom

import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { playAndroidShell } from '../../tests/android-shell';
import { found } from './fixtures';
import { setRoute } from './whereabouts';

// The shell is there before the page: the core looks for it once, while it is loaded.
playAndroidShell({ members: { serverUrl: 'https://maison.example/jeu' }, answers: { share: null } });
// Static imports would be hoisted above the call that puts the shell in place, so these modules
// are awaited after it.
await import('./boot');
const { nativeCall } = await import('./native');
const { feedback } = await import('./feedback');
const { state } = await import('./state');
const { mascotAsset, theme } = await import('./theme');
const { toast } = await import('./toast');

const shell = window.androidShell!;
/**
 * Empties the list as it reads it: each call gives only what the shell was asked since the last
 * one.
 */
const requests = () => shell.requests.splice(0);

beforeEach(() => {
  vi.useFakeTimers();
  requests();
});
afterEach(() => {
  vi.useRealTimers();
});

it('plays on the server that the Android shell names', () => {
  expect(state.server).toBe('https://maison.example');
  expect(document.body.dataset.native).toBe('true');
});

it('asks the shell, and gives up when it stays silent', async () => {
  const status = nativeCall('deviceStatus');
  const share = nativeCall('share', { text: 'AB12CD' });
  // The expectation is attached before the clock moves, since a rejection during the advance would
  // otherwise have no handler.
  const silence = expect(share).rejects.toThrow(
    'La fonction Android ne répond pas. Réessayez dans un instant.',
  );
  // Holds for calls made from here on; the first one has already met the silent answer and still
  // waits.
  shell.answers.share = { error: 'Partage refusé.' };
  const refusal = expect(nativeCall('share')).rejects.toThrow('Partage refusé.');
  await vi.advanceTimersByTimeAsync(25_000);
  expect(await status).toEqual({ thermal: 0, batterySaver: false });
  await silence;
  await refusal;
  expect(requests()[1]).toEqual({ method: 'share', data: { text: 'AB12CD' } });
});

it('keeps the screen awake at the table, and says so once', () => {
  // The first "home" is sent because nothing has been asked before, and the second "game" repeats
  // what is known, so four steps make three requests.
  for (const route of ['home', 'game', 'game', 'home']) {
    setRoute(route);
    theme();
  }
  expect(requests().map(({ data }) => data.active)).toEqual([false, true, false]);
});

it('vibrates only for players who want it', () => {
  feedback('silent');
  found.settings.haptics = false;
  feedback('silent');
  expect(requests().map(({ method }) => method)).toEqual(['vibrate']);
});

// 95 is capped at 0.9 and leaves 0.1, 10 is raised to 0.25 and leaves 0.75, and no value counts as
// 65.
it.each([
  [95, '0.1'],
  [10, '0.75'],
  [undefined, '0.35'],
])('lighting of %s leaves a shade of %s', (lighting, shade) => {
  // Five digits are no full colour, so the felt expected below is the catalogue table's.
  Object.assign(state.salon, { lighting, table: 'atelier-tables-01', feltColor: '#12345' });
  theme();
  const { style } = document.documentElement;
  expect(style.getPropertyValue('--room-shade')).toBe(shade);
  expect(style.getPropertyValue('--felt')).toBe('#105342');
  expect(['mascot-gala', 'mascot-mint', 'mascot-classic'].map(mascotAsset)).toEqual([
    'assets/card-mascot-gala.webp',
    'assets/card-mascot-mint.webp',
    'assets/card-mascot.webp',
  ]);
});

it('shows one message at a time, each for its own time, and never as markup', () => {
  document.body.innerHTML = '<div id="toast-root"></div>';
  const shown = () => document.getElementById('toast-root')!.textContent;
  toast('<b>Premier</b>');
  vi.advanceTimersByTime(1000);
  toast('Second', 'error');
  expect(shown()).toBe('Second');
  // Now 5100 ms have passed. The first message's timer would have fired at 4200 and emptied the
  // root; the second's is due at 5200.
  vi.advanceTimersByTime(4100);
  expect(shown()).toBe('Second');
  vi.advanceTimersByTime(100);
  expect(shown()).toBe('');
  toast('<b>Troisième</b>');
  // Had the text been parsed as HTML, textContent would have lost the tags.
  expect(shown()).toBe('<b>Troisième</b>');
});
