import type { Delivery, Inbox, NotificationDevice } from '../../../shared/protocol/notices';
import { asRecord } from '../../../shared/values';
import { api } from '../../core/api';
import { downloaded } from '../../core/downloaded';
import { emit, on } from '../../core/events';
import { hub } from '../../core/hub';
import { askShell, native, nativeCall } from '../../core/native';
import { onOwnerChange } from '../../core/owner';
import { currentSession } from '../../core/server';
import { session } from '../../core/session';
import { state } from '../../core/state';
import { askAnnouncements, currentBinding, registerDevice } from './device';
import { type AnnouncementFlags, announcementFlags } from './flags';
import {
  type AnnouncementIntent,
  announcementIntent,
  resolveAnnouncementIntent,
  takeAddressIntent,
} from './intent';
import { openAnnouncementAction } from './open-action';
import { canPopup, noticeInteractionSafe, removePopup, shownPopup, showPopup } from './popup';
import { tellSanctions } from './sanctions';
import { systemNotices } from './system-notices';
import { unreadIn } from './unread';

const TICK = 15_000;
const FIRST_TICK = 1200;
const FAILURE_PAUSE = 30_000;
const REGISTRATION_LIFE = 60_000;
const BADGE_LIFE = 60_000;
/** Every drawing of the page asks whether something may be shown; the server is asked less often. */
const ASK_PAUSE = 5000;
const MOST_CHECKED = 8;
const LONG_AGO = Number.NEGATIVE_INFINITY;

const unregistered = () => ({
  device: undefined as NotificationDevice | undefined,
  /** The session for which the device is registered. */
  binding: '',
  /** What the server was told at the last registration. */
  shape: '',
  registeredAt: LONG_AGO,
});

const client = {
  ...unregistered(),
  isTicking: false,
  /** Something came up that the running tick may have passed already. */
  ticksAgain: false,
  failedAt: LONG_AGO,
  claimedAt: LONG_AGO,
  checkedAt: LONG_AGO,
  refreshedAt: LONG_AGO,
  badgeAt: LONG_AGO,
  /** A count that arrives while an older one is still being fetched wins. */
  badgeRevision: 0,
  /** The flags as they were last told to the worker or the shell. */
  told: '',
  intent: takeAddressIntent(),
};

const since = (moment: number) => Date.now() - moment;
const tellWorker = (message: object) => navigator.serviceWorker?.controller?.postMessage(message);

function tellFlags(flags: Partial<AnnouncementFlags> & { clear: boolean }): void {
  if (native) askShell('notificationState', JSON.stringify(flags));
  else tellWorker({ type: 'kv-announcement-state', ...flags });
}

/** Tells everybody who could show an announcement whether it may be shown now. Called at every render. */
export function syncAnnouncementSafety(): void {
  const binding = currentBinding();
  const isRegistered = client.device !== undefined && client.binding === binding;
  const flags = announcementFlags(systemNotices.permission);
  flags.system &&= isRegistered;
  const told = { ...flags, clear: client.device !== undefined && !isRegistered };
  if (flags.blocked || !flags.foreground || state.settings.notifyUpdates === false) removePopup();
  const signature = `${JSON.stringify(told)}${state.server}|${currentSession()?.token}`;
  if (signature !== client.told) {
    client.told = signature;
    tellFlags(told);
    if (isRegistered) {
      const { id: deviceId, token } = client.device!;
      const isWanted = () => client.told === signature;
      askAnnouncements('state', { deviceId, token, ...told }, { keepalive: true, isWanted }).catch(() => {});
    }
  }
  // At the table every move draws the page; there is nothing to ask for then.
  if (!flags.blocked) setTimeout(tick);
}

/** The one thing that the client does again and again. What fails, it tries again after a pause. */
async function tick(): Promise<void> {
  if (client.isTicking || document.hidden || since(client.failedAt) < FAILURE_PAUSE) return;
  client.isTicking = true;
  try {
    if (!currentSession()) await session();
    const binding = currentBinding();
    if (binding) await follow(binding);
  } catch {
    client.failedAt = Date.now();
  } finally {
    client.isTicking = false;
    if (client.ticksAgain) hurry();
  }
}

/** What has to be done for one session; each step gives up when another one has taken its place. */
async function follow(binding: string): Promise<void> {
  const isCurrent = () => currentBinding() === binding;
  if (client.binding !== binding) {
    Object.assign(client, unregistered(), { binding });
    removePopup();
  }
  await systemNotices.look();
  await keepRegistered(binding);
  if (isCurrent()) await readInbox(isCurrent);
  // Whoever was just sent away reads about that, and not what held before: the next tick knows.
  if (isCurrent() && !client.ticksAgain) tellSanctions();
  if (isCurrent()) await withdrawOutdated(isCurrent);
  if (!isCurrent()) return;
  if (state.page.route === 'notifications' && since(client.refreshedAt) > TICK) {
    client.refreshedAt = Date.now();
    emit('korvane-announcement-refresh');
  }
  await claim(isCurrent);
}

async function keepRegistered(binding: string): Promise<void> {
  const flags = announcementFlags(systemNotices.permission);
  const { subscription } = systemNotices;
  const shape = JSON.stringify([flags, subscription]);
  if (client.device && client.shape === shape && since(client.registeredAt) <= REGISTRATION_LIFE) return;
  const device = await registerDevice(binding, flags, subscription);
  if (currentBinding() !== binding) return;
  Object.assign(client, { device, shape, registeredAt: Date.now() });
  if (native) {
    await nativeCall('configureAnnouncements', { deviceId: device.id, token: device.token, ...flags });
  }
  if (currentBinding() === binding) syncAnnouncementSafety();
}

function showBadge(count: number): void {
  client.badgeAt = Date.now();
  hub.setNotificationCount('announcements', count);
}

async function readInbox(isCurrent: () => boolean): Promise<void> {
  const isFollowed = client.intent !== undefined && noticeInteractionSafe();
  if (since(client.badgeAt) <= BADGE_LIFE && !isFollowed) return;
  const { badgeRevision } = client;
  const inbox = await api('/v1/inbox');
  if (!isCurrent()) return;
  if (!client.ticksAgain) tellSanctions(inbox);
  if (client.badgeRevision === badgeRevision) showBadge(unreadIn(inbox));
  await followIntent(inbox, isCurrent);
}

/** The notice may have been withdrawn, or say something else by now: the server's word counts. */
async function followIntent(listed: Inbox, isCurrent: () => boolean): Promise<void> {
  const { intent } = client;
  if (!intent || !noticeInteractionSafe()) return;
  const { id } = intent;
  let inbox = listed;
  if (id && !inbox.announcements.some((announcement) => announcement.id === id)) {
    inbox = await api(`/v1/inbox?announcement=${encodeURIComponent(id)}`);
    if (!isCurrent() || client.intent !== intent || !noticeInteractionSafe()) return;
  }
  client.intent = undefined;
  if (openAnnouncementAction(resolveAnnouncementIntent(intent, inbox), { system: true })) return;
  emit('korvane-extra-route', 'notifications');
  if (!id) return;
  // The page that listens comes with the first visit.
  await downloaded(import('./actions'));
  emit('korvane-focus-notification', { id });
}

/** Takes down what has been read on another device, or withdrawn. */
async function withdrawOutdated(isCurrent: () => boolean): Promise<void> {
  if (since(client.checkedAt) < ASK_PAUSE) return;
  const shown = new Set([shownPopup(), ...(await systemNotices.shown())].filter((id) => id !== undefined));
  const ids = [...shown].slice(0, MOST_CHECKED);
  if (ids.length === 0 || !client.device) return;
  client.checkedAt = Date.now();
  const { id: deviceId, token } = client.device;
  const { valid } = await askAnnouncements<{ valid: string[] }>('validity', { deviceId, token, ids });
  if (!isCurrent()) return;
  for (const id of ids) if (!valid.includes(id)) emit('korvane-announcement-read', { id });
}

async function claim(isCurrent: () => boolean): Promise<void> {
  const { popup } = announcementFlags(systemNotices.permission);
  if (!client.device || !popup || !canPopup() || since(client.claimedAt) < ASK_PAUSE) return;
  client.claimedAt = Date.now();
  const { id: deviceId, token } = client.device;
  const body = { deviceId, token, channel: 'popup' };
  const { delivery } = await askAnnouncements<{ delivery?: Delivery }>('claim', body);
  if (delivery && isCurrent()) await showPopup(delivery);
}

/** Whatever else the client waits for, it now looks at once. */
function hurry(): void {
  client.ticksAgain = client.isTicking;
  Object.assign(client, { failedAt: LONG_AGO, badgeAt: LONG_AGO, claimedAt: LONG_AGO });
  void tick();
}

/** The settings of this device have changed: the server hears of it at once. */
export function registerAnew(): void {
  client.shape = '';
  hurry();
}

function queueIntent(intent: AnnouncementIntent | undefined): void {
  if (!intent) return;
  client.intent = intent;
  hurry();
}

function takeShellIntent(): void {
  const { __korvanePendingAnnouncementIntent: value } = window;
  delete window.__korvanePendingAnnouncementIntent;
  queueIntent(announcementIntent(value));
}

/** Nothing that was meant for the former player may still be shown. */
function forgetPlayer(): void {
  removePopup();
  tellFlags({ blocked: true, foreground: !document.hidden, system: false, clear: true });
  Object.assign(client, unregistered(), { told: '', failedAt: LONG_AGO });
  client.badgeRevision++;
  hub.setNotificationCount('announcements', 0);
  client.badgeAt = LONG_AGO;
  syncAnnouncementSafety();
}

function forgetNotice({ id }: { id: string }): void {
  client.badgeAt = LONG_AGO;
  client.badgeRevision++;
  if (shownPopup() === id) removePopup();
  if (native) nativeCall('clearAnnouncement', { announcementId: id }).catch(() => {});
  else tellWorker({ type: 'kv-announcement-read', id });
}

function hearWorker({ data, ports }: MessageEvent): void {
  const message = asRecord(data);
  if (message.type === 'kv-announcement-query') {
    const { blocked, popup } = announcementFlags(systemNotices.permission);
    ports[0]?.postMessage({ blocked, popup });
  }
  if (message.type === 'kv-announcement-wakeup') hurry();
  if (message.type === 'kv-open-notifications') {
    queueIntent(announcementIntent({ ...message, id: message.announcementId, openInbox: true }));
  }
}

function listen(): void {
  on('korvane-profile-persisted', syncAnnouncementSafety);
  onOwnerChange(forgetPlayer);
  document.addEventListener('visibilitychange', () => {
    syncAnnouncementSafety();
    if (!document.hidden) {
      client.failedAt = LONG_AGO;
      void tick();
    }
  });
  navigator.serviceWorker?.addEventListener('controllerchange', () => {
    client.told = '';
    syncAnnouncementSafety();
  });
  navigator.serviceWorker?.addEventListener('message', hearWorker);
  on('korvane-announcement-read', forgetNotice);
  on('korvane-inbox-count', ({ count }) => {
    if (!Number.isInteger(count) || count < 0) return;
    client.badgeRevision++;
    showBadge(count);
  });
  on('korvane-social', (message) => {
    if (message.type === 'sanction' || message.type === 'discovery-closed') hurry();
  });
  on('korvane-onboarding-state', () => {
    client.badgeAt = LONG_AGO;
    syncAnnouncementSafety();
  });
  on('korvane-open-announcement-action', (action) =>
    queueIntent(announcementIntent({ action, openInbox: true })),
  );
  on('korvane-open-notifications', () => queueIntent(announcementIntent({ openInbox: true })));
  on('korvane-announcement-intent', takeShellIntent);
}

export function startAnnouncements(): void {
  const root = document.createElement('div');
  root.id = 'announcement-root';
  root.role = 'status';
  document.body.append(root);
  listen();
  takeShellIntent();
  setInterval(tick, TICK);
  setTimeout(tick, FIRST_TICK);
  syncAnnouncementSafety();
}
