// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { DEFAULT_RULES } from '../../shared/game';
import type { Room } from '../../shared/protocol/room';
import { initialState } from '../core/initial-state';
import { state } from '../core/state';
import { spaced } from '../core/typography';
import { addControls } from './added-controls';

// Gives each test a fresh state and page. The key in auths repeats the server address, which ties
// the token to the server in use.
beforeEach(() => {
  Object.assign(state, initialState({ data: {}, recovered: false }), {
    server: 'https://jeu.example',
    auths: { 'https://jeu.example': { id: 'me', token: 't' } },
  });
  Object.assign(state.page, { route: 'online', mode: 'online' });
  document.body.innerHTML =
    '<main id="main-content"><div class="screen-grid"><section></section><aside class="panel"></aside></div></main>';
});

test('the host sees what the bank holds', () => {
  // The host has the same id as the signed-in account, and three members with seven cards each
  // give the numbers expected below.
  state.online.room = {
    hostId: 'me',
    deckCount: 1,
    members: [{ id: 'me' }, { id: 'p1' }, { id: 'p2' }],
    rules: { ...DEFAULT_RULES, cardsPerPlayer: 7 },
  } as Room;
  addControls();
  // Three times seven is 21, and 54 − 21 leaves 33; the expected bank is one card fewer, 32.
  expect(document.querySelector('.notice')?.textContent).toBe(
    spaced('3 joueurs × 7 cartes · 54 disponibles · 32 dans la banque.'),
  );
  expect(document.querySelector('[data-room-cards] [selected]')?.textContent).toBe('7');
});
