import type { FriendAction, FriendList, FriendSalon } from '../../../shared/protocol/friends';
import { asRecord } from '../../../shared/values';
import type { api } from '../../core/api';
import { usableSalon } from '../../core/rights';
import type { State } from '../../core/state';

const PAUSE_AFTER_FAILURE = 10_000;
const PAUSE_AFTER_REFUSED_SALON = 30_000;
const PAUSE_BEFORE_NEXT_SALON = 500;

/** Whom a piece of work was begun for. Its result is dropped when that has changed meanwhile. */
export interface Ticket {
  epoch: number;
  server: string;
  /** The session's id; null as long as there is no session. */
  id: string | null;
}

interface Services {
  state: State;
  api: typeof api;
  session(): Promise<unknown>;
  serverUrl(): string;
  /** Takes every list that the server has sent. */
  updated(list: FriendList): void;
  /** Tells the player what an action has done. */
  notify(sentence: string): void;
  visit(salon: FriendSalon): void;
  onError?(): void;
  /** How long a list lasts that nobody has changed here, in milliseconds. */
  freshFor(): number;
  now?(): number;
}

function confirmation(action: FriendAction, targetId: string, { incoming }: FriendList): string {
  if (action === 'accept') return 'Vous êtes maintenant amis. Vos salons peuvent être visités.';
  if (action !== 'request') return 'Votre liste d’amis est mise à jour.';
  return incoming.some(({ id }) => id === targetId)
    ? 'Une demande de ce joueur vous attend dans Mes amis.'
    : 'Demande d’amitié envoyée.';
}

/**
 * The player's friends on the current server. Answers arrive late, and by then the player may have signed out,
 * changed the server or asked for something newer: each answer counts only for whom it was asked.
 */
export function createFriendRequests(services: Services) {
  const { state, api, session, serverUrl, updated, notify, visit } = services;
  const { onError = () => {}, freshFor, now = Date.now } = services;

  let epoch = 0;
  let cacheOwner: string | undefined;
  let refreshedAt = -Infinity;
  let retryRefreshAt = -Infinity;
  let refreshWork: Ticket | undefined;
  let publishWork: Ticket | undefined;
  /** The salon that the server has last got from each player of this device. */
  const published = new Map<string, string>();
  let retryOwner: string | undefined;
  let retryAt = 0;
  let publishTimer: ReturnType<typeof setTimeout> | undefined;
  let observedRoute = state.page.route;
  let routeEpoch = 0;
  let visitId = 0;
  let mutationRevision = 0;
  let actionQueue: Promise<unknown> = Promise.resolve();

  const record = () => state.auths[serverUrl()];
  const ownerKey = () => `${serverUrl()}:${record()?.id ?? ''}`;
  const ticket = (): Ticket => ({ epoch, server: serverUrl(), id: record()?.id ?? null });

  /** A first session may have been opened for the work itself; that changes nothing for whoever allows it. */
  function current({ epoch: begun, server, id }: Ticket, allowSessionCreation = false): boolean {
    const held = record();
    if (begun !== epoch || server !== serverUrl() || held?.expired || held?.revoked) return false;
    return id === null ? allowSessionCreation || !held : held?.id === id;
  }

  async function establish(work: Ticket): Promise<boolean> {
    await session();
    if (current(work, true)) work.id = record()?.id ?? null;
    return work.id !== null && current(work);
  }

  function accept(list: FriendList, work: Ticket, revision: number): boolean {
    if (revision !== mutationRevision || !current(work)) return false;
    cacheOwner = ownerKey();
    refreshedAt = now();
    updated(list);
    return true;
  }

  async function refresh(force = false): Promise<void> {
    if (refreshWork && current(refreshWork, true)) return;
    const isFresh = now() < Math.max(retryRefreshAt, refreshedAt + freshFor());
    if (!force && cacheOwner === ownerKey() && isFresh) return;
    const work = ticket();
    refreshWork = work;
    state.online.friendError = '';
    try {
      if (!(await establish(work))) return;
      await publishOwnSalon();
      if (!current(work)) return;
      const revision = mutationRevision;
      accept(await api('/v1/friends'), work, revision);
    } catch (error) {
      if (!current(work, true)) return;
      state.online.friendError = (error as Error).message;
      cacheOwner = ownerKey();
      retryRefreshAt = now() + PAUSE_AFTER_FAILURE;
      // The page that tells of the failure no longer waits for the list.
      if (refreshWork === work) refreshWork = undefined;
      onError();
    } finally {
      if (refreshWork === work) refreshWork = undefined;
    }
  }

  /** Guests send their salon here; that of an account goes the way of everything that an account keeps. */
  async function publishOwnSalon(): Promise<void> {
    const held = record();
    const owner = ownerKey();
    if (held?.account) {
      const cloud = asRecord(state.cloud);
      state.online.salonSynced = cloud.owner === owner && cloud.status === 'synced';
      return;
    }
    if (!held || held.revoked || held.expired || state.studio.preview) return;
    if (publishWork && current(publishWork, true)) return;
    if (owner === retryOwner && now() < retryAt) return;
    const signature = JSON.stringify(usableSalon(state.salon));
    if (published.get(owner) === signature) return;
    const isSame = () => JSON.stringify(usableSalon(state.salon)) === signature;

    const work = ticket();
    publishWork = work;
    try {
      await api('/v1/salon', 'POST', { salon: usableSalon(state.salon) });
      if (!current(work)) return;
      published.set(owner, signature);
      state.online.salonSynced = isSame();
    } catch {
      if (!current(work)) return;
      retryOwner = owner;
      retryAt = now() + PAUSE_AFTER_REFUSED_SALON;
      state.online.salonSynced = false;
    } finally {
      if (publishWork === work) publishWork = undefined;
      if (current(work) && !isSame()) {
        clearTimeout(publishTimer);
        publishTimer = setTimeout(publishOwnSalon, PAUSE_BEFORE_NEXT_SALON);
      }
    }
  }

  /** Actions reach the server one after the other, in the order of the taps. */
  function act(input: { action: FriendAction; targetId: string }): Promise<boolean> {
    const work = ticket();
    const result = actionQueue.then(() => perform(input, work));
    actionQueue = result.catch(() => {});
    return result;
  }

  async function perform(input: { action: FriendAction; targetId: string }, work: Ticket): Promise<boolean> {
    if (!current(work, true)) return false;
    try {
      if (!(await establish(work))) return false;
      const list = await api('/v1/friends', 'POST', input);
      if (!current(work)) return false;
      mutationRevision++;
      if (!accept(list, work, mutationRevision)) return false;
      notify(confirmation(input.action, input.targetId, list));
      return true;
    } catch (error) {
      if (current(work, true)) throw error;
      return false;
    }
  }

  async function visitSalon(friendId: string): Promise<boolean> {
    routeChanged();
    const work = ticket();
    const begun = routeEpoch;
    const mine = ++visitId;
    const isWanted = () => {
      routeChanged();
      return current(work, true) && routeEpoch === begun && visitId === mine;
    };
    try {
      if (!(await establish(work)) || !isWanted()) return false;
      const salon = await api(`/v1/friends/${encodeURIComponent(friendId)}/salon`);
      if (!isWanted()) return false;
      visit(salon);
      return true;
    } catch (error) {
      if (isWanted()) throw error;
      return false;
    }
  }

  /** Whoever has gone on to another page no longer waits for the salon. */
  function routeChanged(): void {
    if (state.page.route === observedRoute) return;
    observedRoute = state.page.route;
    routeEpoch++;
    visitId++;
  }

  /** Another player uses this device now. */
  function invalidate(): void {
    epoch++;
    visitId++;
    mutationRevision++;
    actionQueue = Promise.resolve();
    refreshWork = undefined;
    publishWork = undefined;
    cacheOwner = undefined;
    refreshedAt = -Infinity;
    retryRefreshAt = -Infinity;
    retryOwner = undefined;
    retryAt = 0;
    published.clear();
    clearTimeout(publishTimer);
    Object.assign(state.online, {
      friendsData: undefined,
      friendError: '',
      salonSynced: false,
      visitingSalon: undefined,
    });
  }

  return {
    busy: () => Boolean(refreshWork),
    ticket,
    current,
    invalidate,
    routeChanged,
    publishOwnSalon,
    refresh,
    act,
    visitSalon,
  };
}
