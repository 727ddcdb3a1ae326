// @vitest-environment happy-dom

import { beforeEach, expect, test } from 'vitest';
import { found } from '../../core/fixtures';
import { initialState } from '../../core/initial-state';
import { state } from '../../core/state';
import { html } from '../../kit';
import { element } from '../../kit/fill';
import { paceSelect, rosterEditor } from './panels';

beforeEach(() => void Object.assign(state, initialState({ data: {}, recovered: false })));

/**
 * Looks for the `selected` attribute that the markup wrote. A browser picks a first option by
 * itself, which would hide a missing mark.
 */
const marked = (shown: Element, select: string) =>
  shown.querySelector<HTMLOptionElement>(`${select} [selected]`)?.value;
const editor = () => element(html`<div>${rosterEditor()}</div>`);

// One place is the player's own, so 5 places give 4 robots. The huge number stands for anything
// typed into the field: it is cut to 20 places, hence 19 rows.
test.each([
  [2, 1, 'votre adversaire'],
  [5, 4, 'vos 4 adversaires'],
  [2_000_000_000, 19, 'vos 19 adversaires'],
])('a table of %i has a row for each of %i robots', (players, rows, whom) => {
  found.setup.players = players;
  const shown = editor();
  expect(shown.querySelectorAll('[data-bot-name]')).toHaveLength(rows);
  expect(shown.querySelector('summary')!.textContent).toBe(`Personnaliser ${whom}`);
});

test('a robot keeps the name and the emblem that the player gave it', () => {
  // The null leaves the first robot as it comes; slot 1 is the second robot.
  found.setup.botProfiles = [null, { name: '"><img src=x>', avatar: 'koda' }];
  const shown = editor();
  // The angle brackets are gone but the quote stays, so the `value` attribute still has to hold
  // it.
  expect(shown.querySelector<HTMLInputElement>('[data-bot-name="1"]')!.value).toBe('"img src=x');
  expect(marked(shown, '[data-bot-avatar="1"]')).toBe('koda');
  expect(shown.querySelector('img')).toBeNull();
});

test('the pace of an online room is bound to the room, an unknown one marks nothing', () => {
  const room = element(paceSelect('quick', 'data-room-pace'));
  expect(marked(room, '[data-room-pace]')).toBe('quick');
  expect(marked(element(paceSelect('hurried')), '[data-pace]')).toBeUndefined();
});
