/*
 * Checks how later loads a screen, using a loader that fails once and then succeeds, and a render
 * that notes what it drew.
 */
import { expect, test, vi } from 'vitest';
import { html } from '../../shared/markup';
import { installHub } from '../core/hub';
import { setRoute } from '../core/whereabouts';
import { isArriving, later, type Screen } from './later';

test('a screen that failed to arrive is fetched again, and drawn when it is there', async () => {
  const load = vi.fn<() => Promise<Screen>>().mockRejectedValueOnce(new Error('offline'));
  load.mockResolvedValue(() => html`<h1>Historique</h1>`);
  const screen = later('history', load);
  const shown: string[] = [];
  const render = () => void shown.push(screen().toString());
  installHub({ render });
  setRoute('history');

  render();
  // The second drawing joins the download already under way, so the loader has run once when its
  // failure brings the third drawing.
  render();
  await vi.waitFor(() => expect(shown).toHaveLength(3));
  expect(load).toHaveBeenCalledOnce();
  expect(shown[2]).toContain('data-action="history"');
  // Drawing the error page cleared the failure, so this fourth drawing loads again, and the
  // arrival brings the fifth.
  render();
  await vi.waitFor(() => expect(shown).toHaveLength(5));
  expect(shown[4]).toBe('<h1>Historique</h1>');
  expect(isArriving('history')).toBe(false);

  setRoute('home');
  later('about', load)();
  await vi.waitFor(() => expect(isArriving('about')).toBe(false));
  expect(shown, 'no drawing for a screen that is not shown').toHaveLength(5);
});
