// @vitest-environment happy-dom

import { beforeEach, expect, test, vi } from 'vitest';
import type { MatchmakingTicket } from '../../../shared/protocol/discovery';
import { found } from '../../core/fixtures';
import '../../core/boot';
import { emit, on } from '../../core/events';
import { installHub } from '../../core/hub';
import { state } from '../../core/state';
import { SEARCH_ACTIONS, updateSearch } from './search';
import { isSearching } from './search-view';

/**
 * Every address that is asked for has to begin with this, since the stub below cuts off just as
 * many characters to get the path.
 */
const server = 'http://localhost:3000';
const joins: string[] = [];
// Nobody enters a room in these tests; the wish to enter is written down, and its count is what
// matters.
on('korvane-discovery-join', (code) => joins.push(code));
installHub({ render: () => {}, navigate: () => true });

/** What the server says of the search, and how long that takes. */
const answer = vi.fn<(path: string, body: unknown) => Promise<MatchmakingTicket> | MatchmakingTicket>();
// Health and account are answered here and never reach `answer`, so its calls hold the questions
// about the search alone. When `answer` rejects, the fetch rejects too, as with a lost connection.
vi.stubGlobal('fetch', async (address: string, options: RequestInit) => {
  const path = address.slice(server.length);
  if (path === '/health') return Response.json({ service: 'Korvane', paymentsConfigured: false });
  if (path === '/v1/me') return Response.json({ id: 'awa', name: 'Awa', account: {} });
  return Response.json(await answer(path, options.body));
});

// Each test starts signed in, in no room and with a search under way. This resets `state` and the
// list of joins, not what a module keeps in variables of its own.
beforeEach(() => {
  joins.length = 0;
  Object.assign(state, { server, auths: { [server]: { id: 'awa', token: 'x', account: true } } });
  Object.assign(state.online, { room: undefined });
  Object.assign(state.discovery, { searchTicket: { status: 'searching' }, searchError: '' });
});

test('a room that was found is entered once, and again only after a failure', async () => {
  // The same answer stands for all three questions below, so only the error in between can explain
  // the second entry.
  answer.mockReturnValue({ status: 'matched', roomCode: 'AAAAAA' });
  await updateSearch();
  await updateSearch();
  expect(joins).toEqual(['AAAAAA']);
  emit('korvane-discovery-error', 'Ce salon est complet.');
  expect(state.discovery.searchError).toBe('Ce salon est complet.');
  await updateSearch();
  expect(joins).toEqual(['AAAAAA', 'AAAAAA']);
  emit('korvane-discovery-left');
});

test('a search ends with the session that has asked for it, also when another device has ended that', async () => {
  // The ticket said `searching` a moment ago and no question is asked, so the event alone has to
  // end the search.
  emit('korvane-session-ended');
  expect(isSearching()).toBe(false);
});

test('a search that ends by itself says so, and one that was called off stays so', async () => {
  // The ticket here still says `searching` while the server knows of no search: that is how one
  // that ran out is told.
  answer.mockReturnValue({ status: 'idle' });
  await updateSearch();
  expect(state.discovery.searchError).toMatch(/^Votre recherche a expiré/);
  // Now both sides say `idle`, which is no news, and the message has to outlast it.
  await updateSearch();
  expect(state.discovery.searchError, 'the next question does not wipe it').toMatch(
    /^Votre recherche a expiré/,
  );

  // The first half has ended the search, so the second needs a new one. The message is still
  // there, and calling off has to clear it.
  state.discovery.searchTicket = { status: 'searching' };
  let arrive = (_: MatchmakingTicket) => {};
  answer.mockImplementation((path) =>
    path.endsWith('/cancel')
      ? { status: 'idle' }
      : new Promise((resolve) => {
          // Keeps the answer back until the test lets it go. Before the question gets here,
          // `arrive` does nothing.
          arrive = resolve;
        }),
  );
  // Not awaited, as it can't end before `arrive` is called. The search is called off meanwhile,
  // and the older answer comes last; it must not bring the search back.
  const late = updateSearch();
  await SEARCH_ACTIONS.cancel();
  arrive({ status: 'searching' });
  await late;
  expect([state.discovery.searchTicket, state.discovery.searchError]).toEqual([{ status: 'idle' }, '']);
});

test('who wants other people for the same game leaves the room with the search, or not at all', async () => {
  // Text, as a form gives it; the request below has to carry numbers. One pack is wished for while
  // the room plays with two, so the test can tell which of them is sent.
  const wish = { players: '4', rules: 'classic', language: 'any', voice: 'optional', decks: '1' };
  const rules = { ...state.rules, cardsPerPlayer: 7 };
  const discovery = { kind: 'match', capacity: 4, language: 'fr', voice: 'optional', ready: [] };
  Object.assign(state.online, { room: { code: 'AAAAAA', discovery, rules, deckCount: 2, members: [] } });
  found.matchmakingPreferences = wish;
  // Takes away the answers and calls of the test before. The failure has to leave the player in
  // the room.
  answer.mockReset().mockRejectedValue(new Error('lost'));
  await expect(SEARCH_ACTIONS.another()).rejects.toThrow('Serveur inaccessible');
  expect(state.online.room?.code).toBe('AAAAAA');

  answer.mockReset().mockReturnValue({ status: 'searching' });
  await SEARCH_ACTIONS.another();
  // The list must match in length too, so exactly one question was asked. The room's seven cards
  // turn the wished `classic` into `custom`; fields of the body not named here are free.
  expect(answer.mock.calls.map(([path, wishes]) => [path, JSON.parse(String(wishes))])).toMatchObject([
    [
      '/v1/matchmaking',
      {
        replacedRoom: 'AAAAAA',
        players: 4,
        rules: 'custom',
        customRules: { cardsPerPlayer: 7 },
        // The other pack on the table was the host's.
        decks: 1,
      },
    ],
  ]);
  expect(state.online.room).toBeUndefined();
  expect(state.matchmakingPreferences, 'what was chosen in the form stays').toEqual(wish);
});
