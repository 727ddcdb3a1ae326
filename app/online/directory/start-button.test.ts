// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { DEFAULT_RULES } from '../../../shared/game';
import type { Discovery, Room } from '../../../shared/protocol/room';
import '../../core/boot';
import { type OnlineState, state } from '../../core/state';
import { fill } from '../../kit/fill';
import { communityScreen } from './community';

/**
 * The first member is given the id `me`, the same id that `beforeEach` signs in, so the person
 * looking at the screen is present in every room. `members(3)` has the ids `me`, `p1` and `p2`.
 */
const members = (count: number) =>
  Array.from({ length: count }, (_, index) => ({
    id: index ? `p${index}` : 'me',
    name: 'X',
    connected: true,
  }));
/**
 * `changes` is spread last, so a case can replace what stands above it, for instance the host.
 * Eight members with 7 cards each need 56 cards from the single deck, against 21 for three.
 */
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
  const server = 'https://jeu.example';
  Object.assign(state, { server, auths: { [server]: { id: 'me', token: 't' } } });
  Object.assign(state.page, { route: 'online', mode: 'online' });
  // `state` is shared by the cases, so the connection must be put back after the case that sets it
  // to `reconnecting`.
  Object.assign(state.online, { connection: 'connected' });
});

// The last column is the `disabled` property of the launch button. `undefined` means that the
// button is not drawn at all, which is what a guest gets.
test.each<[string, Room, Partial<OnlineState>, boolean | undefined]>([
  ['three players', room(3), {}, false],
  ['nobody else', room(1), {}, true],
  ['an empty bank', room(8), {}, true],
  ['a broken stream', room(3), { connection: 'reconnecting' }, true],
  ['a complete search', room(3, search({})), {}, false],
  ['an incomplete search', room(2, search({})), {}, true],
  ['a search with an empty bank', room(8, search({ capacity: 8, kind: 'public' })), {}, true],
  ['somebody who is not ready', room(3, search({ ready: ['me', 'p1'] })), {}, true],
  ['a guest of the room', room(3, { hostId: 'p1' }), {}, undefined],
])('the launch button with %s', (_, held, changes, disabled) => {
  Object.assign(state.online, changes, { room: held });
  fill(document.body, communityScreen());
  expect(document.querySelector<HTMLButtonElement>('[data-action=start-room]')?.disabled).toBe(disabled);
});

test.each([room(2), room(2, search({ invitesOpen: true }))])(
  'a room that waits can be told as a link',
  (held) => {
    state.online.room = held;
    fill(document.body, communityScreen());
    // The `+` selector demands that the link button directly follows the copy button; with
    // anything between them the test fails.
    expect(document.querySelector('[data-action=copy-code] + *')!.textContent).toBe('Lien et QR code');
  },
);
