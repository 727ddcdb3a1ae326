// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { DEFAULT_RULES } from '../../../shared/game';
import type { Room } from '../../../shared/protocol/room';
import { initialState } from '../../core/initial-state';
import { state } from '../../core/state';
import { spaced } from '../../core/typography';
import { setMode } from '../../core/whereabouts';
import { element } from '../../kit/fill';
import { hostControls } from './host-controls';

test('the host sees what the bank holds, and nobody else', () => {
  // The id sits in auths under the same address as server, which makes "me" the player for whom
  // the controls are drawn.
  Object.assign(state, initialState({ data: {}, recovered: false }), {
    server: 'https://jeu.example',
    auths: { 'https://jeu.example': { id: 'me', token: 't' } },
  });
  setMode('online');
  const room = {
    hostId: 'me',
    deckCount: 1,
    members: [{ id: 'me' }, { id: 'p1' }, { id: 'p2' }],
    rules: { ...DEFAULT_RULES, cardsPerPlayer: 7 },
  } as Room;
  const controls = element(hostControls(room)!);
  // Three hands of 7 take 21 of the 54 cards, which leaves 33. The expected bank is one lower, so
  // one card is counted in neither the hands nor the bank.
  expect(controls.querySelector('.notice')!.textContent).toBe(
    spaced('3 joueurs × 7 cartes · 54 disponibles · 32 dans la banque.'),
  );
  expect(controls.querySelector('[data-room-cards] [selected]')!.textContent).toBe('7');
  // Only hostId differs from the room above, so nothing but the host check can make the controls
  // disappear.
  expect(hostControls({ ...room, hostId: 'p1' })).toBeUndefined();
});
