// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import type { GameEvent } from '../../../shared/game/types';
import { connectSound, type SoundSystem } from '../../core/sound';
import { state } from '../../core/state';
import { createGameEffectLedger, gameEffect, presentCardEffect } from './effects';

// Amounts become numbers that are not below zero: '4' gives 4, -2 gives 0 and a missing one gives
// 0. A record of the effect goes before the cue, and a cue by itself counts only for a play, so
// the last row expects nothing.
test.each([
  ['play', { effect: { kind: 'attack', amount: '4', attackRank: 'JOKER' } }, 'attack-joker', 'Attaque +4'],
  ['play', { effect: { kind: 'attack', amount: -2, attackRank: '7' } }, 'attack-seven', 'Attaque +0'],
  ['penalty', { effect: { kind: 'paid', amount: 1 } }, 'penalty', '1 carte reçue'],
  ['penalty', { effect: { kind: 'paid' } }, 'penalty', '0 cartes reçues'],
  ['play', { effect: { kind: 'ace', amount: 2 }, cue: 'ace' }, 'ace', 'As · 2 tours'],
  ['system', { effect: { kind: 'double-zobra', amount: 2 } }, 'double-zobra', 'Double Zobra'],
  ['play', { cue: 'ace' }, 'ace', 'As'],
  ['draw', { cue: 'ace' }, undefined, undefined],
])('a %s event with %j', (kind, fields, sound, label) => {
  const effect = gameEffect({ kind, ...fields } as GameEvent);
  expect([effect?.sound, effect?.label]).toEqual([sound, label]);
});

test('the ledger forgets the oldest event first', () => {
  const ledger = createGameEffectLedger(2);
  // With room for two, taking 3 pushes out 1.
  for (const id of [1, 2, 3]) expect(ledger.take('round', { id })).toBe(true);
  expect([1, 2, 3].map((id) => ledger.has('round', id))).toEqual([false, true, true]);
  expect(ledger.take('round', { id: 3 })).toBe(false);
});

test('an effect is seen and heard once a round, and only on the table', async () => {
  vi.useFakeTimers();
  const heard: string[] = [];
  connectSound({ gameSound: (kind) => void heard.push(kind!), syncAmbience: () => {} } as SoundSystem);
  // Without motion no animation is asked of the simulated page; the label still comes and goes by
  // its timer.
  Object.assign(state, { settings: { motion: false } });
  Object.assign(state.page, { route: 'game' });
  document.body.innerHTML = '<div id="top-card"></div>';
  const event = { id: 5, kind: 'play', effect: { kind: 'cancel', amount: 0 } } as GameEvent;
  const labels = () => document.querySelectorAll('.card-role-effect.effect-cancel').length;

  presentCardEffect('r1', event);
  // Same round and same id: the ledger refuses it, so there is still one label and one sound.
  presentCardEffect('r1', event);
  expect([labels(), heard]).toEqual([1, ['defense']]);
  vi.advanceTimersByTime(1100);
  expect(labels()).toBe(0);

  // The id is the same, but under another round it counts as new.
  presentCardEffect('r2', event);
  expect(labels()).toBe(1);
  document.body.dataset.route = 'home';
  // The clock stands still here, so it is leaving the table that removes the label and not its
  // timer.
  await Promise.resolve();
  expect(labels()).toBe(0);
});
