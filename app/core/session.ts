import type { Me, Session } from '../../shared/protocol/session';
import { api, CONNECTION_CHANGED, renewSession } from './api';
import { emit } from './events';
import { change, hearOthers } from './persist';
import { noteCareful } from './repeats';
import { applyInventoryState, reconcileCatalogAccess } from './rights';
import { currentSession, serverUrl } from './server';
import { UnheardError } from './server-errors';
import { changeSession, installSession, type Opening, opening } from './session-life';
import { state } from './state';

/** A guest session that ends within this time is renewed when it is opened. */
const RENEWAL_MARGIN = 60 * 60 * 1000;

/** Whether the server can take payments, as it said at the last opening. */
export let paymentsConfigured = false;

/**
 * Opens the session of the current server, checks it and brings the player's rights up to date. Everybody who
 * asks while it opens gets the same one.
 */
export async function session(): Promise<Session> {
  const server = serverUrl();
  const playerId = currentSession()?.id;
  const { current } = opening;
  if (current?.server === server && current.playerId === playerId) return current.result;
  const mine = { server, playerId } as Opening;
  opening.current = mine;
  mine.result = open(mine).finally(() => {
    if (opening.current === mine) opening.current = undefined;
  });
  return mine.result;
}

/** Refuses to go on for a player or a server that has been exchanged during a wait. */
function assertCurrent({ server, playerId }: Opening, sentence: string): Session | undefined {
  const held = currentSession();
  if (serverUrl() !== server || held?.id !== playerId) throw new Error(sentence);
  return held;
}

const met = new Set<string>();

/** Until a server has been met, nobody knows whether it tells a repeated request from a new one. */
export const meetServer = async (): Promise<unknown> => met.has(serverUrl()) || session();

async function open(mine: Opening): Promise<Session> {
  if (currentSession()?.revoked) throw new Error('Cette session a été déconnectée. Reconnectez-vous.');
  const health = await api('/health', 'GET', undefined, true);
  if (health?.service !== 'Korvane') throw new UnheardError();
  paymentsConfigured = health.paymentsConfigured === true;
  if (health.answersOnce) noteCareful(mine.server);
  met.add(mine.server);
  if (serverUrl() !== mine.server) throw new Error('Le serveur a changé. Relancez votre demande.');

  const held = assertCurrent(mine, CONNECTION_CHANGED);
  if (!held) await createGuest(mine);
  else if (needsRenewal(held)) await renewGuest(mine, held);

  const me = await api(needsRecoveryCode(currentSession()!) ? RECOVERY_QUERY : '/v1/me');
  assertCurrent(mine, 'Le compte a changé. Relancez votre demande.');
  applyRights(me, mine.server);
  await settleProfile(me);
  return currentSession()!;
}

async function createGuest(mine: Opening): Promise<void> {
  const guest = await api('/v1/session', 'POST', { name: state.profile.name }, true);
  if (serverUrl() !== mine.server) throw new Error(CONNECTION_CHANGED);
  // Another tab may have become a guest first, or signed in: all of them are one player.
  hearOthers();
  if (!currentSession()) installSession(mine.server, guest);
  mine.playerId = currentSession()!.id;
}

const needsRenewal = ({ account, recoveryToken, expiresAt }: Session) =>
  !account && (!recoveryToken || (expiresAt ?? Infinity) - Date.now() < RENEWAL_MARGIN);

/** Guests of earlier versions hold no code, or an old one that renews nothing once their token has ended. */
const needsRecoveryCode = ({ account, recoveryToken }: Session) =>
  !account && !recoveryToken?.startsWith('session.');
const RECOVERY_QUERY = '/v1/me?sessionRecovery=1';

async function renewGuest(mine: Opening, guest: Session): Promise<void> {
  const { token } = guest;
  if (needsRecoveryCode(guest) && (guest.expiresAt ?? Infinity) > Date.now()) {
    const { recoveryToken } = await api(RECOVERY_QUERY);
    // The question itself renews a session whose token the server no longer takes.
    if (assertCurrent(mine, CONNECTION_CHANGED)!.token !== token) return;
    if (recoveryToken) changeSession((held) => (held.recoveryToken = recoveryToken));
  }
  await renewSession(currentSession()!);
}

function applyRights(me: Me, server: string): void {
  const decks = state.ownedDecks;
  const latest = applyInventoryState(me, server, me.id);
  const { entitlements, catalogPublication: items } = me;
  change((shared) => {
    shared.entitlements = Array.isArray(entitlements) ? entitlements : [];
    shared.ownedDecks = me.deckCount ?? 1;
    if (latest)
      shared.catalogPublication = Array.isArray(items) ? { server, userId: me.id, items } : undefined;
  });
  reconcileCatalogAccess();
  // What the player may use is drawn on the first screens, and may be known only at a later try.
  if (state.ownedDecks !== decks) emit('korvane-refresh');
}

async function settleProfile({ account, recoveryToken, name: known }: Me): Promise<void> {
  changeSession((held) => {
    if (account) held.details = account;
    else if (recoveryToken) held.recoveryToken = recoveryToken;
  });
  const { name } = state.profile;
  if (!account && known !== name) await api('/v1/profile', 'POST', { name });
}
