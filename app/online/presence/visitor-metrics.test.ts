// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';

/** What one opening of the page reports: hidden at first, then looked at twice. */
async function open(prepare = () => {}): Promise<{ path: string; body: unknown }[]> {
  // The module under test decides and registers while it is being imported, so a cached copy would
  // do nothing in the second case. Stubs of the case before go too.
  vi.resetModules();
  vi.unstubAllGlobals();
  const sent: { path: string; body: unknown }[] = [];
  vi.stubGlobal('fetch', async (address: URL, { body }: RequestInit) => {
    sent.push({ path: address.pathname, body: JSON.parse(String(body)) });
    return Response.json({});
  });
  let isHidden = true;
  Object.defineProperty(document, 'hidden', { configurable: true, get: () => isHidden });
  prepare();
  await import('./visitor-metrics');
  // Importing while hidden must send nothing yet.
  expect(sent).toEqual([]);
  isHidden = false;
  // Two events against one expected report: the second finds the listener already removed.
  for (const _ of [1, 2]) document.dispatchEvent(new Event('visibilitychange'));
  // One turn of the timer lets the promises behind the report settle before the list is read.
  await new Promise((later) => setTimeout(later));
  return sent;
}

it('counts one view of a page that somebody has looked at', async () => {
  const id = expect.stringMatching(/^[0-9a-f-]{36}$/);
  expect(await open()).toEqual([{ path: '/v1/traffic/view', body: { surface: 'game', id } }]);
});

// Each stub is in place before the import, because the conditions are read once, at load.
it.each<[string, () => void]>([
  ['in a frame', () => vi.stubGlobal('top', {})],
  ['in the Android application', () => vi.stubGlobal('KorvaneNative', {})],
  ['of somebody who wants no counting', () => vi.stubGlobal('navigator', { doNotTrack: '1' })],
])('counts no view %s', async (_, prepare) => {
  expect(await open(prepare)).toEqual([]);
});
