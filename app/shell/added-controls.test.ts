// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { DEFAULT_RULES } from '../../shared/game';
import type { Discovery, Room } from '../../shared/protocol/room';
import { initialState } from '../core/initial-state';
import { type OnlineState, state } from '../core/state';
import { addControls } from './added-controls';

const members = (count: number) =>
  Array.from({ length: count }, (_, index) => ({
    id: index ? `p${index}` : 'me',
    name: 'X',
    connected: true,
  }));
const room = (count: number, changes: Partial<Room> = {}): Room => ({
  ...({ code: 'ABC123', hostId: 'me', deckCount: 1, difficulty: 'normal', serverTime: 0 } as Room),
  members: members(count),
  rules: { ...DEFAULT_RULES, cardsPerPlayer: 7 },
  ...changes,
});
const search = (changes: Partial<Discovery>) => ({
  discovery: { kind: 'match', capacity: 3, ready: ['me', 'p1', 'p2'], ...changes } as Discovery,
});

beforeEach(() => {
  Object.assign(state, initialState({ data: {}, recovered: false }), {
    server: 'https://jeu.example',
    auths: { 'https://jeu.example': { id: 'me', token: 't' } },
  });
  Object.assign(state.page, { route: 'online', mode: 'online' });
  Object.assign(state.online, { connection: 'connected' });
  document.body.innerHTML = `<main id="main-content"><div class="screen-grid">
    <section></section><aside class="panel"><button data-action="start-room"></button></aside></div></main>`;
});

const notice = () => document.querySelector('.notice')?.textContent;
const startDisabled = () => document.querySelector<HTMLButtonElement>('[data-action=start-room]')!.disabled;

test('the host sees what the bank holds', () => {
  state.online.room = room(3);
  addControls();
  expect(notice()).toBe('3 joueurs × 7 cartes · 54 disponibles · 32 dans la banque.');
  expect(document.querySelector('[data-room-cards] [selected]')?.textContent).toBe('7');
});

test.each<[string, Room, Partial<OnlineState>, boolean]>([
  ['three players', room(3), {}, false],
  ['nobody else', room(1), {}, true],
  ['an empty bank', room(8), {}, true],
  ['a broken stream', room(3), { connection: 'reconnecting' }, true],
  ['a complete search', room(3, search({})), {}, false],
  ['an incomplete search', room(2, search({})), {}, true],
  ['somebody who is not ready', room(3, search({ ready: ['me', 'p1'] })), {}, true],
  ['a guest of the room', room(1, { hostId: 'p1' }), {}, false],
])('the launch button with %s', (_, held, changes, disabled) => {
  Object.assign(state.online, changes, { room: held });
  addControls();
  expect(startDisabled()).toBe(disabled);
});
