/*
 * Checks the order and the lifetime of friend requests against a server played by the test. The
 * fake `api` leaves each request open in `calls`, and a test answers or refuses it at the moment
 * it chooses, so late and crossed answers can be staged. What the code under test reports back
 * lands in `state.online`, `told` and `visited`. Timers are fake, and `clock` is a second,
 * separate time that the tests move by hand.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import type { FriendList, FriendSalon } from '../../../shared/protocol/friends';
import type { SavedState, State } from '../../core/state';
import { createFriendRequests } from './friend-requests';

const SERVER = 'https://jeu.example';
const person = (id: string) => ({ id, name: id });
const list = (friends: string[], incoming: string[] = []): FriendList => ({
  me: { friendCode: 'ABC' },
  friends: friends.map(person),
  incoming: incoming.map(person),
  outgoing: [],
});

/**
 * One open request. `answer` and `fail` settle it and then wait until the code that depended on it
 * has run, so a test can check the outcome right after awaiting them.
 */
interface Call {
  request: string;
  answer(reply: unknown): Promise<void>;
  fail(sentence: string): Promise<void>;
}

let state: State;
let clock: number;
let calls: Call[];
let told: string[];
let visited: string[];
let requests: ReturnType<typeof createFriendRequests>;

/** Lets everything go on that waits for no answer. */
const settle = async () => void (await vi.advanceTimersByTimeAsync(0));

beforeEach(() => {
  vi.useFakeTimers();
  clock = 0;
  calls = [];
  told = [];
  visited = [];
  state = {
    server: SERVER,
    page: { route: 'friends' },
    online: {},
    studio: {},
    salon: { table: 'oak' },
    auths: { [SERVER]: { id: 'me', token: 'x', account: true } },
  } as unknown as State;
  // Built anew for each test, so that no queue or rest period is carried over from the one before.
  requests = createFriendRequests({
    state,
    api: <Reply>(path: string, method = 'GET', body?: unknown) =>
      new Promise<Reply>((resolve, reject) => {
        const { action, targetId } = (body ?? {}) as Record<string, string>;
        // Calls are numbered in the order in which they were sent. The label joins method, path,
        // action and target and drops missing parts, as in `POST /v1/friends request leo`.
        calls.push({
          request: [method, path, action, targetId].filter(Boolean).join(' '),
          answer(reply) {
            resolve(reply as Reply);
            return settle();
          },
          fail(sentence) {
            reject(new Error(sentence));
            return settle();
          },
        });
      }),
    session: async () => {},
    serverUrl: () => state.server,
    updated: (friends) => void (state.online.friendsData = friends),
    notify: (sentence) => void told.push(sentence),
    visit: ({ owner }: FriendSalon) => void visited.push(owner.id),
    freshFor: () => 14_000,
    // Advancing the fake timers leaves this value alone; only a change to `clock` makes time pass
    // for code that asks `now`.
    now: () => clock,
  });
});

const asked = () => calls.map(({ request }) => request);

// The refresh is sent first but answered last. Its list still has leo as an incoming request and
// must not overwrite the newer one that the action brought.
it('never shows a list that is older than what the player has just done', async () => {
  const refresh = requests.refresh();
  await settle();
  const action = requests.act({ action: 'accept', targetId: 'leo' });
  await settle();
  await calls[1]!.answer(list(['leo']));
  await calls[0]!.answer(list([], ['leo']));
  await Promise.all([refresh, action]);
  expect(state.online.friendsData).toEqual(list(['leo']));
});

// Only one action is on its way at a time: the removal of zoe goes out once the first request is
// answered. After `invalidate`, the second action yields `false` although the server replied, and
// the third is never sent, which leaves 2 calls.
it('sends actions one after the other, and none for a player who has signed out', async () => {
  void requests.act({ action: 'request', targetId: 'leo' });
  const second = requests.act({ action: 'remove', targetId: 'zoe' });
  const third = requests.act({ action: 'remove', targetId: 'max' });
  await settle();
  expect(asked()).toEqual(['POST /v1/friends request leo']);
  await calls[0]!.answer(list([], ['leo']));
  expect(told).toEqual(['Une demande de ce joueur vous attend dans Mes amis.']);
  expect(asked()).toEqual(['POST /v1/friends request leo', 'POST /v1/friends remove zoe']);
  requests.invalidate();
  await calls[1]!.answer(list([]));
  expect([await second, await third]).toEqual([false, false]);
  expect([calls.length, state.online.friendsData]).toEqual([2, undefined]);
});

it.each<[string, () => void]>([
  ['the player has signed out', () => requests.invalidate()],
  ['the server has changed', () => void (state.server = 'https://autre.example')],
])('drops a list that arrives when %s', async (_, change) => {
  void requests.refresh();
  await settle();
  // The change falls between question and answer, so the check has to be made when the list
  // arrives, not only when it is requested.
  change();
  await calls[0]!.answer(list(['leo']));
  expect(state.online.friendsData).toBeUndefined();
});

// Leo's salon is dropped because zoe was asked for afterwards, and max's because the player went
// to another page before the answer came.
it('opens only the salon that the player waits for', async () => {
  const salonOf = (id: string) => ({ owner: person(id), salon: {} });
  void requests.visitSalon('leo');
  await settle();
  void requests.visitSalon('zoe');
  await settle();
  await calls[0]!.answer(salonOf('leo'));
  await calls[1]!.answer(salonOf('zoe'));
  void requests.visitSalon('max');
  await settle();
  Object.assign(state.page, { route: 'home' });
  await calls[2]!.answer(salonOf('max'));
  expect(visited).toEqual(['zoe']);
});

it('publishes a guest’s salon when it changes, and rests after a refusal', async () => {
  // An entry without `account` makes the player a guest.
  (state as SavedState).auths[SERVER] = { id: 'me', token: 'x' };
  void requests.publishOwnSalon();
  (state as SavedState).salon = { table: 'elm' } as unknown as State['salon'];
  // There is no `settle` before this, so `publishOwnSalon` has to reach `api` synchronously.
  await calls[0]!.answer({});
  expect(state.online.salonSynced, 'it has changed on the way').toBe(false);
  // The test doesn't publish again itself: the changed salon must go out on its own within these
  // 500 ms.
  await vi.advanceTimersByTimeAsync(500);
  await calls[1]!.answer({});
  expect(state.online.salonSynced).toBe(true);
  // The salon is unchanged, so this must send nothing. A call here would stay unanswered and the
  // test would hang.
  await requests.publishOwnSalon();
  (state as SavedState).salon = { table: 'fir' } as unknown as State['salon'];
  void requests.publishOwnSalon();
  await calls[2]!.fail('Serveur inaccessible.');
  // The refusal came at 0. At 29,000 the count stays at 3, and at 30,000 the next attempt is let
  // through as the fourth call.
  clock += 29_000;
  await requests.publishOwnSalon();
  expect(calls).toHaveLength(3);
  clock += 1000;
  void requests.publishOwnSalon();
  expect(calls).toHaveLength(4);
});
