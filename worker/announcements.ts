import { fetchInTurn } from '../shared/protocol/crowd';
import type { Announcement } from '../shared/protocol/notices';
import { asRecord, isRecord, isText } from '../shared/values';
import { ask, openPages } from './pages';

declare const self: ServiceWorkerGlobalScope;

const CACHE = 'kv-announcement-state-v1';
const ENTRY = '/__announcement_state';
const TAG = 'korvane-announcement';
const ACTION = 'announcement-action';
const MOST_TEXT = 1200;

/** What the pages have said last. It is stored, because the browser stops the worker whenever it likes. */
interface State {
  /** The ids of the pages on which somebody plays. */
  blocked: string[];
  /** The player wants notices of the system on this device. */
  system: boolean;
}

async function readState(): Promise<State> {
  try {
    const entry = await (await caches.open(CACHE)).match(ENTRY);
    return { blocked: [], system: false, ...(await entry?.json()) };
  } catch {
    return { blocked: [], system: false };
  }
}

async function closeNotices(isMeant: (id: unknown) => boolean = () => true): Promise<void> {
  for (const notice of await self.registration.getNotifications({ tag: TAG }))
    if (isMeant(notice.data?.announcementId)) notice.close();
}

async function keepFlags(message: Record<string, unknown>, source: string | undefined): Promise<void> {
  const former = await readState();
  const pages = (await openPages()).map(({ id }) => id);
  const isBlocked = (id: string) => (id === source ? message.blocked === true : former.blocked.includes(id));
  const state: State = {
    blocked: pages.filter(isBlocked),
    system: !message.clear && (typeof message.system === 'boolean' ? message.system : former.system),
  };
  await (await caches.open(CACHE)).put(ENTRY, new Response(JSON.stringify(state)));
  if (state.blocked.length > 0 || !state.system) await closeNotices();
}

/** Flags are taken in one after the other; what is pushed afterwards sees all of them. */
let flagsKept: Promise<void> = Promise.resolve();
function queueFlags(message: Record<string, unknown>, source: string | undefined): Promise<void> {
  flagsKept = flagsKept.then(() => keepFlags(message, source)).catch(() => {});
  return flagsKept;
}

/** Whether the page is at a table, and whether it may show an announcement itself. Whoever is silent may be playing. */
async function askFlags(page: WindowClient): Promise<{ blocked: boolean; popup: boolean }> {
  const { blocked, popup } = await ask(page, 'kv-announcement-query');
  return { blocked: blocked !== false, popup: popup !== false };
}

async function acknowledge(lease: string, outcome: 'shown' | 'deferred'): Promise<boolean> {
  try {
    const body = JSON.stringify({ lease, outcome });
    const headers = { 'Content-Type': 'application/json' };
    const response = await fetchInTurn(() =>
      fetch('/v1/notifications/ack', { method: 'POST', headers, body, cache: 'no-store' }),
    );
    return response.ok && (await response.json()).accepted === true;
  } catch {
    return false;
  }
}

/** Not every browser draws buttons, and the types of the standard leave these fields out. */
type NoticeOptions = NotificationOptions & {
  actions: { action: string; title: string }[];
  renotify: boolean;
  timestamp: number;
};

function show({ id, title, body, action }: Announcement): Promise<void> {
  const options: NoticeOptions = {
    body: body.slice(0, MOST_TEXT),
    icon: '/assets/icon.svg',
    badge: '/assets/icon.svg',
    tag: TAG,
    renotify: true,
    data: { announcementId: id },
    actions: action ? [{ action: ACTION, title: action.label }] : [],
    timestamp: Date.now(),
  };
  return self.registration.showNotification(title, options);
}

/** Nobody is disturbed at a table, and a page in view shows the announcement itself. */
async function receive(lease: string, announcement: Announcement): Promise<void> {
  await flagsKept;
  const { blocked, system } = await readState();
  const pages = await openPages();
  const answers = await Promise.all(pages.map(askFlags));
  const isPlaying = pages.some(
    ({ id, url }, index) => new URL(url).hash === '#game' || answers[index]!.blocked || blocked.includes(id),
  );
  if (!system || isPlaying || (announcement.expiresAt ?? Infinity) <= Date.now()) {
    await acknowledge(lease, 'deferred');
    return;
  }
  const inView = pages.filter(
    ({ visibilityState }, index) => visibilityState === 'visible' && answers[index]!.popup,
  );
  if (inView.length > 0) {
    for (const page of inView) page.postMessage({ type: 'kv-announcement-wakeup' });
    await acknowledge(lease, 'deferred');
    return;
  }
  try {
    await show(announcement);
  } catch {
    await acknowledge(lease, 'deferred');
    return;
  }
  if (!(await acknowledge(lease, 'shown'))) await closeNotices((id) => id === announcement.id);
}

async function follow(id: unknown, actionRequested: boolean): Promise<void> {
  const announcementId = isText(id) ? id : '';
  const [page] = await openPages();
  if (!page) {
    const query = `announcement=${encodeURIComponent(announcementId)}&announcementAction=${Number(actionRequested)}`;
    await self.clients.openWindow(`/?${query}`);
    return;
  }
  await page.focus();
  page.postMessage({ type: 'kv-open-notifications', announcementId, actionRequested });
}

function pushed(data: PushMessageData | null): Record<string, unknown> {
  try {
    return asRecord(data?.json());
  } catch {
    return {};
  }
}

/** Announcements reach the player through the browser, also while no page is open. */
export function handleAnnouncements(): void {
  self.addEventListener('message', (event) => {
    const message = asRecord(event.data);
    if (message.type === 'kv-announcement-state') {
      event.waitUntil(queueFlags(message, (event.source as Client | null)?.id));
    }
    if (message.type === 'kv-announcement-read') event.waitUntil(closeNotices((id) => id === message.id));
  });
  self.addEventListener('push', (event) => {
    const { type, lease, announcement } = pushed(event.data);
    if (type !== 'korvane-announcement' || !isText(lease) || !lease || !isRecord(announcement)) return;
    event.waitUntil(receive(lease, announcement as unknown as Announcement));
  });
  self.addEventListener('notificationclick', (event) => {
    const { notification, action } = event;
    if (notification.tag !== TAG) return;
    notification.close();
    event.waitUntil(follow(notification.data?.announcementId, action === ACTION));
  });
}
