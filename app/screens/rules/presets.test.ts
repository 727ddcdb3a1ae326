// @vitest-environment happy-dom

import { beforeEach, expect, test, vi } from 'vitest';
import { found } from '../../core/fixtures';
import { installHub } from '../../core/hub';
import { initialState } from '../../core/initial-state';
import { state } from '../../core/state';
import { html } from '../../kit';
import { fill } from '../../kit/fill';
import { listenToControls } from '../../shell/controls';
import { configurationControls } from './presets';

listenToControls();
// Rendering does nothing here, so a change of state doesn't reach the page until a test calls
// draw().
installHub({ render() {} });

const draw = () => fill(document.body, html`${configurationControls()}<div id="toast-root"></div>`);
const names = () => (state.rulePresets as { name: string }[]).map(({ name }) => name);

/**
 * Goes through the form as a player would. It draws first, so the form belongs to the current
 * state.
 */
function save(name: string): void {
  draw();
  document.querySelector('input')!.value = name;
  document.querySelector('form')!.requestSubmit();
}

// Copies fresh values into the same state object, which the imported modules go on sharing.
beforeEach(() => void Object.assign(state, initialState({ data: {}, recovered: false })));

test('twelve configurations are kept, the newest first, and the player chooses which one gives way', async () => {
  // The trailing space checks trimming: the expected names below have none. The blank name that
  // follows must not be kept.
  for (let number = 1; number <= 12; number++) save(`Soirée ${number} `);
  save('   ');
  save('Une de trop');
  await vi.waitFor(() => expect(document.body.textContent).toContain('Supprimez une configuration'));
  expect([names().length, names()[0], names().at(-1)]).toEqual([12, 'Soirée 12', 'Soirée 1']);
  // Another window has kept one since this page was drawn.
  found.rulePresets = [{ name: 'Ailleurs' }, ...structuredClone(found.rulePresets.slice(1))];
  // The list runs from newest to oldest, so index 3 is Soirée 9, after 12, 11 and 10. Replacing
  // the first entry has not moved it. The deletion leaves eleven, which makes room for one more.
  document.querySelector<HTMLElement>('[data-rule-preset-delete="3"]')!.click();
  expect(names()).not.toContain('Soirée 9');
  save('Une de trop');
  expect([names().length, names()[0], names()[1]]).toEqual([12, 'Une de trop', 'Ailleurs']);
});

test('what a configuration from elsewhere leaves out or gets wrong stays as it is', () => {
  found.setup.players = 6;
  found.settings.botPace = 'quick';
  found.rulePresets = [
    null,
    { name: 'Ailleurs', rules: { cardsPerPlayer: 99, twoWild: 'yes' }, setup: { players: '3', decks: 2 } },
  ];
  draw();
  // The index counts stored entries, including the null in front. Loading entry 1 must therefore
  // work although entry 0 is unusable.
  document.querySelector<HTMLElement>('[data-rule-preset-load="1"]')!.click();
  expect(state.rules).toMatchObject({ cardsPerPlayer: 10, twoWild: false });
  // The text '3' is not taken as a number of players, so 6 stays, while the valid 2 decks beside
  // it are applied.
  expect(state.setup).toMatchObject({ players: 6, decks: 2, difficulty: 'normal' });
  expect(state.settings.botPace).toBe('quick');
});
