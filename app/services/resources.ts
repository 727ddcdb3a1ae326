import type { Inbox, ServiceDocument } from '../../shared/protocol/notices';
import type { Support } from '../../shared/protocol/support';
import { registerControls } from '../core/actions';
import { api } from '../core/api';
import { emit } from '../core/events';
import { createScopedRefresh } from '../core/scoped-refresh';
import { state } from '../core/state';
import { html, icon, type Markup } from '../kit';
import { unreadIn } from './notices/unread';
import './service.css';
import { access, currentOwner, isCurrent, type Owner, onOwnerChange } from '../core/owner';

const FRESH_FOR = 15_000;

interface Replies {
  support: Support;
  inbox: Inbox;
  documents: { documents: ServiceDocument[] };
}
type Resource = keyof Replies;

/** What each service page shows. */
const RESOURCES = new Map<string, Resource>([
  ['help', 'support'],
  ['notifications', 'inbox'],
  ['legal', 'documents'],
]);
const isOnShow = () => RESOURCES.has(state.page.route);

interface Cache {
  owner: Owner;
  replies: Partial<Replies>;
  errors: Partial<Record<Resource, string>>;
  /** When the last load of each ended, be it with an error. */
  at: Partial<Record<Resource, number>>;
  /** The load under way; a reload puts another one in its place. */
  load?: object;
}

const emptyCache = (): Cache => ({ owner: currentOwner(), replies: {}, errors: {}, at: {} });
let cache = emptyCache();

/** What was loaded for whoever plays now. */
function currentCache(): Cache {
  if (isCurrent(cache.owner)) cache.owner = currentOwner();
  else cache = emptyCache();
  return cache;
}

export const reply = <R extends Resource>(resource: R): Replies[R] | undefined =>
  currentCache().replies[resource] as Replies[R] | undefined;

/** Draws the page anew, unless somebody is typing there. */
export const refreshService = createScopedRefresh(isOnShow);

/** An announcement that the player has followed here stays in the list, be it read or old. */
let focused = '';
export const focusAnnouncement = (id: string): void => {
  focused = id;
};
export const focusedAnnouncement = () => focused;

async function inbox(): Promise<Inbox> {
  const reply = await api('/v1/inbox');
  const isListed = (id: string) => reply.announcements.some((announcement) => announcement.id === id);
  if (!focused || isListed(focused)) return reply;
  const wider = await api(`/v1/inbox?announcement=${encodeURIComponent(focused)}`);
  const added = wider.announcements.filter(({ id }) => !isListed(id));
  added.sort((a, b) => Number(b.id === focused) - Number(a.id === focused));
  return { ...reply, announcements: [...added, ...reply.announcements] };
}

const REQUESTS: { [R in Resource]: () => Promise<Replies[R]> } = {
  support: () => api('/v1/support'),
  inbox,
  documents: () => api('/v1/documents'),
};

async function load<R extends Resource>(held: Cache, resource: R): Promise<void> {
  const mine = {};
  held.load = mine;
  const isWanted = () => currentCache() === held && held.load === mine;
  try {
    await access();
    const answer = await REQUESTS[resource]();
    if (!isWanted()) return;
    held.replies[resource] = answer as Partial<Replies>[R];
    delete held.errors[resource];
    if (resource === 'inbox') emit('korvane-inbox-count', { count: unreadIn(held.replies.inbox) });
  } catch (error) {
    if (!isWanted()) return;
    held.errors[resource] = (error as Error).message;
  } finally {
    if (isWanted()) {
      held.at[resource] = Date.now();
      held.load = undefined;
      refreshService();
    }
  }
}

/** Called at every render: brings what the page on show needs, unless it is fresh. */
export function syncServiceRoute(): void {
  const resource = RESOURCES.get(state.page.route);
  if (!resource || !state.server) return;
  const held = currentCache();
  if (held.load || Date.now() - (held.at[resource] ?? Number.NEGATIVE_INFINITY) < FRESH_FOR) return;
  void load(held, resource);
}

/** Asks the server again at once; a load under way no longer counts. */
export function reloadService(): void {
  const held = currentCache();
  held.load = undefined;
  held.at = {};
  syncServiceRoute();
  refreshService();
}

/** Why the page on show has nothing to show yet, or nothing new. */
export function serviceStatus(): Markup | undefined {
  const resource = RESOURCES.get(state.page.route);
  if (!resource) return undefined;
  const { errors, replies, load: running } = currentCache();
  const error = errors[resource];
  if (error) {
    const title = navigator.onLine ? 'Connexion momentanément indisponible' : 'Vous êtes hors ligne';
    return html`<div class="service-status" role="status"><p><b>${title}</b><span>${error}</span></p><button type="button" class="btn" data-service-refresh${
      running && html` aria-busy="true"`
    }>${icon('refresh')}Réessayer</button></div>`;
  }
  if (replies[resource] && !running) return undefined;
  return html`<p class="service-status muted" role="status">Chargement de vos informations…</p>`;
}

// Nothing of the former player may stay in view, not even while somebody types.
onOwnerChange(() => {
  focused = '';
  cache = emptyCache();
  if (isOnShow()) emit('korvane-refresh');
});
registerControls({ serviceRefresh: reloadService });
addEventListener('online', () => {
  if (isOnShow()) reloadService();
});
