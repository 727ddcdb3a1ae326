// @vitest-environment happy-dom

import { beforeEach, expect, test } from 'vitest';
import { found } from '../core/fixtures';
import { installHub } from '../core/hub';
import { initialState } from '../core/initial-state';
import { state } from '../core/state';
import { spaced } from '../core/typography';
import { fill } from '../kit/fill';
import { listenToControls } from '../shell/controls';
import { historyScreen } from './history';

const draw = () => fill(document.body, historyScreen());
installHub({ render: draw });
listenToControls();

beforeEach(() => {
  Object.assign(state, initialState({ data: {}, recovered: false }));
  found.stats.history = [
    { won: true, date: Date.UTC(2026, 2, 4, 12), players: 4, mode: 'offline' },
    { won: false, date: null as unknown as number, players: 2, mode: 'offline' },
  ];
  draw();
});

test('a result says how it ended, against whom and when', () => {
  const [first, second] = document.querySelectorAll('li');
  expect(first!.textContent).toMatch(/^VictoireContre les robots ·\s4 joueurs4 mars 2026/);
  expect(first!.querySelector('time')!.dateTime).toBe('2026-03-04T12:00:00.000Z');
  expect(second!.textContent).toBe(spaced('Tournoi terminéContre les robots · 2 joueursDate non disponible'));
});

test('a filter without results says so', () => {
  document.querySelector<HTMLElement>('[data-history-mode="online"]')!.click();
  expect(document.querySelector('[aria-pressed="true"]')!.textContent).toBe('Entre joueurs');
  expect(document.body.textContent).toContain('Aucune partie terminée dans cette catégorie.');
  document.querySelector<HTMLElement>('[data-history-mode="offline"]')!.click();
  expect(document.querySelectorAll('li')).toHaveLength(2);
});
