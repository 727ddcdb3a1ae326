// @vitest-environment happy-dom

import { beforeEach, expect, it } from 'vitest';
import type { DecorLayout } from '../../../shared/decor-placement';
import { normalizeSalon } from '../../../shared/salon';
import { emit } from '../../core/events';
import { found } from '../../core/fixtures';
import { initialState } from '../../core/initial-state';
import { state } from '../../core/state';
import { arranging, isArranging, setPlacementMode, stepBack, takeLayout } from './arranging';

/**
 * Only `u` differs between these layouts, so its value tells which gesture is being shown.
 */
const tableAt = (u: number): DecorLayout => ({
  version: 1,
  items: { table: { modelId: state.salon.table, u, v: 0, rotation: 0 } },
});
const shown = () => state.studio.preview!.decorLayout.items.table?.u;

// The state is shared by the whole module. The mode is switched on last, because that records the
// server and session as the scope and empties the history.
beforeEach(() => {
  Object.assign(state, initialState({ data: {}, recovered: false }), { server: 'https://jeu.test' });
  Object.assign(state.page, { route: 'salon' });
  Object.assign(state.studio, { preview: undefined });
  found.salon = normalizeSalon({});
  setPlacementMode(true);
});

// The 41 gestures push 41 earlier layouts, and the limit of 40 drops the starting one. The 41st
// undo therefore finds nothing, and 0.01 stays.
it('goes back through the last forty gestures, and forth again until the next one', () => {
  for (let gesture = 1; gesture <= 41; gesture++) takeLayout(tableAt(gesture / 100));
  for (let step = 0; step < 41; step++) stepBack('undo');
  expect(shown()).toBe(0.01);
  stepBack('redo');
  expect(shown()).toBe(0.02);
  // The 3D view reports where things stand, also when nothing has moved.
  takeLayout(tableAt(0.02));
  // Forty undos filled the redo list and one redo took a step out. The repeated 0.02 must not
  // empty it.
  expect(arranging.redo).toHaveLength(39);
  takeLayout(tableAt(0.5));
  expect(stepBack('redo')).toBeUndefined();
  stepBack('undo');
  expect([shown(), state.salon.decorLayout.items]).toEqual([0.02, {}]);
});

// Two separate ways out: the event stops the mode, and a changed server alone makes the recorded
// scope differ.
it('ends with the account that began it, and keeps the draft', () => {
  takeLayout(tableAt(0.3));
  emit('korvane-account-changed');
  expect([isArranging(), state.studio.universeUI!.panel, shown()]).toEqual([false, 'choose', 0.3]);
  setPlacementMode(true);
  state.server = 'https://autre.test';
  expect(isArranging()).toBe(false);
});
