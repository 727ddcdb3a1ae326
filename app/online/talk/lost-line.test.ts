// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { state } from '../../core/state';
import { followLine } from './lost-line';

it('says that the line is lost when it stays away, and is silent about a hiccup', () => {
  vi.useFakeTimers();
  document.body.innerHTML = '<div id="aloud"></div>';
  const said = () => Array.from(document.querySelectorAll('#aloud p'), ({ textContent }) => textContent);
  const pass = (connection: typeof state.online.connection, ms: number, isDrawn = true) => {
    state.online.connection = connection;
    if (isDrawn) followLine();
    // The time passes after the drawing, so the interval that followLine may have started runs
    // within this step.
    vi.advanceTimersByTime(ms);
  };
  // Each break lasts 3000 ms, below the patience of 4000. The first return isn't drawn, so only
  // the interval can notice it and forget the break.
  for (let hiccup = 0; hiccup < 3; hiccup++) {
    pass('reconnecting', 3000);
    pass('connected', 3000, hiccup > 0);
    expect(said()).toEqual([]);
  }
  pass('reconnecting', 3000);
  // A deliberate end stops the watch, so even 9000 ms bring no announcement.
  pass('disconnected', 9000);
  expect(said()).toEqual([]);
  // Connecting doesn't restart the count: 4000 ms are reached during the second step, and the
  // third adds no second announcement.
  pass('reconnecting', 3000);
  pass('connecting', 3000);
  pass('reconnecting', 3000);
  expect(said()).toEqual(['La connexion au salon est perdue. Reconnexion en cours…']);
  pass('connected', 1000, false);
  expect(said(), 'also on a page that isn’t drawn anew').toHaveLength(2);
  vi.useRealTimers();
});
