// @vitest-environment happy-dom

import { beforeEach, expect, test, vi } from 'vitest';
import { found } from '../../core/fixtures';
import { initialState } from '../../core/initial-state';
import { state } from '../../core/state';
import { fill } from '../../kit/fill';
import { tutorial } from '../learning/tutorial';
import { settingsScreen } from './settings';

// Assigns into the existing object, because every module holds the same `state`; `void` keeps the
// hook from returning it.
beforeEach(() => void Object.assign(state, initialState({ data: {}, recovered: false })));

/**
 * Takes any function that draws a screen, which lets the tutorial share it.
 */
function show(screen = settingsScreen): HTMLElement {
  fill(document.body, screen());
  return document.body;
}

test('whoever asked the device for calm can’t choose how fast cards fly', () => {
  // Draws the screen afresh at each call, so the calls after the mock see the reduced motion.
  const speed = () => show().querySelector<HTMLSelectElement>('[data-animation-speed]')!;
  expect(speed().disabled).toBe(false);
  vi.spyOn(window, 'matchMedia').mockReturnValue({ matches: true } as MediaQueryList);
  expect(speed().disabled).toBe(true);
  expect(speed().closest('label')!.textContent).toContain('Les animations sont réduites ou désactivées.');
});

test('a browser has no settings of a phone, and may not know its version', () => {
  const { textContent } = show();
  expect(textContent).not.toContain('Sur cet appareil');
  expect(textContent).toContain('Éditeur et informations');
});

test('the place of a longer course leads to the last lesson', () => {
  // A saved place beyond the 15 lessons is brought to the last one, and a negative one to the
  // first.
  found.tutorial = 40;
  expect(show(tutorial).textContent).toContain('Étape 15 sur 15');
  found.tutorial = -3;
  expect(show(tutorial).textContent).toContain('Étape 1 sur 15');
});
