// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { installHub } from '../../core/hub';
import { initialState } from '../../core/initial-state';
import { state } from '../../core/state';
import { fill } from '../../kit/fill';
import { listenToControls } from '../../shell/controls';
import { configurationControls } from './presets';

listenToControls();
installHub({ render() {} });

const draw = () => fill(document.body, configurationControls());
const names = () => (state.rulePresets as { name: string }[]).map(({ name }) => name);

function save(name: string): void {
  draw();
  document.querySelector('input')!.value = name;
  document.querySelector('form')!.requestSubmit();
}

beforeEach(() => void Object.assign(state, initialState({ data: {}, recovered: false })));

test('twelve configurations are kept, the newest first; a blank name saves nothing', () => {
  for (let number = 1; number <= 13; number++) save(`Soirée ${number} `);
  save('   ');
  expect(names()).toHaveLength(12);
  expect([names()[0], names().at(-1)]).toEqual(['Soirée 13', 'Soirée 2']);
});

test('what a configuration from elsewhere leaves out or gets wrong stays as it is', () => {
  state.setup.players = 6;
  state.settings.botPace = 'quick';
  state.rulePresets = [
    null,
    { name: 'Ailleurs', rules: { cardsPerPlayer: 99, twoWild: 'yes' }, setup: { players: '3', decks: 2 } },
  ];
  draw();
  document.querySelector<HTMLElement>('[data-rule-preset-load="1"]')!.click();
  expect(state.rules).toMatchObject({ cardsPerPlayer: 10, twoWild: false });
  expect(state.setup).toMatchObject({ players: 6, decks: 2, difficulty: 'normal' });
  expect(state.settings.botPace).toBe('quick');
});
