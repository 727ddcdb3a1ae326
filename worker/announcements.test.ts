/*
 * Runs the handlers that `handleAnnouncements` registers against a made-up service worker: `self`,
 * `caches` and `fetch` are replaced before each test, and the handlers are registered on them
 * afterwards. `tell` and `push` send events through `dispatch`, which waits for the work the
 * handlers announce. `heard` gathers, in order, messages to pages, outcomes reported to the server
 * and opened addresses, while `notices` holds the notifications that are still open. The tests
 * compare these two lists.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Announcement } from '../shared/protocol/notices';
import { handleAnnouncements } from './announcements';

interface Page {
  id: string;
  url: string;
  visibilityState: string;
  frameType: string;
  focus(): Promise<void>;
  postMessage(message: { type: string }, ports?: MessagePort[]): void;
}

/**
 * The body is longer than the 1200 characters that a notification is expected to show, so the
 * tests also see it cut.
 */
const announcement = {
  id: 'a'.repeat(32),
  title: 'Nouveau',
  body: 'x'.repeat(2000),
  action: { label: 'Voir' },
};
let pages: Page[];
let notices: { title: string; options: NotificationOptions; close(): void }[];
/** What the pages and the server have heard. */
let heard: string[];
let listeners: Record<string, (event: object) => void>;
let isAccepted: boolean;

/** A page that answers what it is asked; without an answer it is silent. */
const page = (id: string, changes: Partial<Page> = {}, answer?: object): Page => ({
  id,
  url: 'https://korvane.test/#home',
  visibilityState: 'visible',
  frameType: 'top-level',
  focus: async () => {},
  // A message that brings a port is a question and is answered through that port; one without is
  // merely recorded.
  postMessage: (message, ports) => {
    if (!ports) heard.push(`${id}: ${message.type}`);
    else if (answer) ports[0]!.postMessage(answer);
  },
  ...changes,
});

async function dispatch(type: string, event: object): Promise<void> {
  const work: Promise<unknown>[] = [];
  listeners[type]!({ ...event, waitUntil: (promise: Promise<unknown>) => work.push(promise) });
  // The list is read as soon as the listener returns, so a promise passed to `waitUntil` later
  // than that would not be awaited.
  await Promise.all(work);
}
/**
 * The source id tells the handler which page speaks; it need not be the id of a page in `pages`.
 */
const tell = (source: string, flags: object) =>
  dispatch('message', { data: { type: 'kv-announcement-state', ...flags }, source: { id: source } });
const push = (changes: Partial<Announcement> = {}) =>
  dispatch('push', {
    data: {
      json: () => ({
        type: 'korvane-announcement',
        lease: 'lease',
        announcement: { ...announcement, ...changes },
      }),
    },
  });

beforeEach(() => {
  [pages, notices, heard, listeners, isAccepted] = [[], [], [], {}, true];
  const stored = new Map<string, Response>();
  vi.stubGlobal('caches', {
    open: async () => ({
      // The body of a response can be read just once, so every reader gets a copy and the stored
      // entry stays usable.
      match: async (key: string) => stored.get(key)?.clone(),
      put: async (key: string, entry: Response) => void stored.set(key, entry),
    }),
  });
  vi.stubGlobal('fetch', async (_: string, { body }: { body: string }) => {
    heard.push(JSON.parse(body).outcome);
    return Response.json({ accepted: isAccepted });
  });
  vi.stubGlobal('self', {
    addEventListener: (type: string, listener: (event: object) => void) => {
      // One listener is kept per type; a second one for the same type would replace the first.
      listeners[type] = listener;
    },
    clients: { matchAll: async () => pages, openWindow: async (url: string) => void heard.push(url) },
    registration: {
      // A real notification has its tag and data directly on itself, so the options are spread
      // over the copy. `close` still removes the original from `notices`.
      getNotifications: async () => notices.map((notice) => ({ ...notice, ...notice.options })),
      showNotification: async (title: string, options: NotificationOptions) => {
        const notice = { title, options, close: () => void notices.splice(notices.indexOf(notice), 1) };
        notices.push(notice);
      },
    },
  });
  // This has to follow the stubs, since the listeners are registered on the stubbed `self`.
  handleAnnouncements();
});
afterEach(() => void vi.unstubAllGlobals());

const ready = { blocked: false, popup: true };
const hidden = { visibilityState: 'hidden' };
const atTable = { url: 'https://korvane.test/#game' };

test.each<[string, there: () => Page[], outcome: string[]]>([
  ['no page is open', () => [], ['shown']],
  ['the page is hidden', () => [page('a', hidden, ready)], ['shown']],
  ['the page is in view', () => [page('a', {}, ready)], ['a: kv-announcement-wakeup', 'deferred']],
  ['the page in view shows none', () => [page('a', {}, { ...ready, popup: false })], ['shown']],
  ['a hidden page is at a table', () => [page('a', { ...hidden, ...atTable }, ready)], ['deferred']],
  ['a page asks for quiet', () => [page('a', hidden, { ...ready, blocked: true })], ['deferred']],
  ['a page says nothing', () => [page('a', hidden)], ['deferred']],
  [
    'the page in view is another one',
    () => [page('a', { url: 'https://korvane.test/studios/cards.html' })],
    ['shown'],
  ],
  ['only a frame in a page is at a table', () => [page('a', { ...atTable, frameType: 'nested' })], ['shown']],
])('an announcement when %s', async (_, there, outcome) => {
  // A page that is gone by the time of the push has switched system notifications on. The outcome
  // therefore depends on the pages of the case, not on a missing consent.
  pages = [page('former', {}, ready)];
  await tell('former', { system: true, blocked: false });
  pages = there();
  await push();
  expect(heard).toEqual(outcome);
  // One notice with the body cut from 2000 to 1200 characters is expected when `shown` was
  // reported, and none otherwise.
  expect(notices.map(({ options }) => options.body?.length)).toEqual(outcome[0] === 'shown' ? [1200] : []);
});

// Both pages would answer that they are not blocked, yet what `a` said earlier holds back the
// first push. Once `a` is no longer among the open pages, its word stops counting and the second
// push is shown.
test('a page that was closed in mid-game no longer asks for quiet; one that is open does', async () => {
  pages = [page('a', hidden, ready), page('b', hidden, ready)];
  await tell('a', { system: true, blocked: true });
  await push();
  expect(heard).toEqual(['deferred']);
  pages = [pages[1]!];
  await push();
  expect(heard).toEqual(['deferred', 'shown']);
});

// The first push comes before any consent and the second has expired by a millisecond; both are
// deferred. The third is reported as shown, but the server answers that it is not accepted, and no
// notice remains.
test('nothing is shown that was not wanted, has ended, or that the server takes back', async () => {
  await push();
  await tell('a', { system: true });
  await push({ expiresAt: Date.now() - 1 });
  isAccepted = false;
  await push();
  expect([heard, notices]).toEqual([['deferred', 'deferred', 'shown'], []]);
});

test('signing out closes what is shown, and a click leads to the announcement', async () => {
  await tell('a', { system: true });
  await push();
  const notification = {
    tag: 'korvane-announcement',
    data: notices[0]!.options.data,
    close: notices[0]!.close,
  };
  // The click closes the notice and opens an address with the announcement's id; the chosen button
  // adds `announcementAction=1`.
  await dispatch('notificationclick', { notification, action: 'announcement-action' });
  expect([notices.length, heard.at(-1)]).toEqual([
    0,
    `/?announcement=${announcement.id}&announcementAction=1`,
  ]);
  await push();
  await tell('a', { system: true, clear: true });
  expect(notices).toEqual([]);
  // After the clearing message a further push is deferred too, although that same message carried
  // `system: true`.
  await push();
  expect([heard.at(-1), notices.length]).toEqual(['deferred', 0]);
});
