import type { Me, Session } from '../../shared/protocol/session';
import { api, CONNECTION_CHANGED, renewSession } from './api';
import { emit } from './events';
import { persist } from './persist';
import { noteCareful } from './repeats';
import { applyInventoryState, reconcileCatalogAccess } from './rights';
import { savedByAnother } from './save';
import { currentSession, serverUrl } from './server';
import { UnheardError } from './server-errors';
import { installSession, type Opening, opening } from './session-life';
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
  const held = currentSession();
  const { current } = opening;
  if (current?.server === server && current.session === held) return current.result;
  const mine = { server, session: held } as Opening;
  opening.current = mine;
  mine.result = open(mine).finally(() => {
    if (opening.current === mine) opening.current = undefined;
  });
  return mine.result;
}

/** Refuses to go on for a player or a server that has been exchanged during a wait. */
function assertCurrent({ server, session }: Opening, sentence: string): void {
  if (serverUrl() !== server || currentSession() !== session) throw new Error(sentence);
}

async function open(mine: Opening): Promise<Session> {
  if (mine.session?.revoked) throw new Error('Cette session a été déconnectée. Reconnectez-vous.');
  const health = await api('/health', 'GET', undefined, true);
  if (health?.service !== 'Korvane') throw new UnheardError();
  paymentsConfigured = health.paymentsConfigured === true;
  if (health.answersOnce) noteCareful(mine.server);
  if (serverUrl() !== mine.server) throw new Error('Le serveur a changé. Relancez votre demande.');

  assertCurrent(mine, CONNECTION_CHANGED);
  if (!mine.session) await createGuest(mine);
  else if (needsRenewal(mine.session)) await renewGuest(mine, mine.session);

  const me = await api(needsRecoveryCode(mine.session!) ? RECOVERY_QUERY : '/v1/me');
  assertCurrent(mine, 'Le compte a changé. Relancez votre demande.');
  applyRights(me, mine.server);
  await settleProfile(me, mine.session!);
  persist();
  return currentSession()!;
}

async function createGuest(mine: Opening): Promise<void> {
  const guest = await api('/v1/session', 'POST', { name: state.profile.name }, true);
  assertCurrent(mine, CONNECTION_CHANGED);
  // A tab that was opened at the same moment has become a guest first: both are one player.
  const other = savedByAnother('auths')?.[mine.server];
  mine.session = other && !other.account && !other.revoked ? other : guest;
  installSession(mine.server, mine.session);
  persist();
}

const needsRenewal = ({ account, recoveryToken, expiresAt }: Session) =>
  !account && (!recoveryToken || (expiresAt ?? Infinity) - Date.now() < RENEWAL_MARGIN);

/** Guests of earlier versions hold no code, or an old one that renews nothing once their token has ended. */
const needsRecoveryCode = ({ account, recoveryToken }: Session) =>
  !account && !recoveryToken?.startsWith('session.');
const RECOVERY_QUERY = '/v1/me?sessionRecovery=1';

async function renewGuest(mine: Opening, guest: Session): Promise<void> {
  if (needsRecoveryCode(guest) && (guest.expiresAt ?? Infinity) > Date.now()) {
    const { recoveryToken } = await api(RECOVERY_QUERY);
    assertCurrent(mine, CONNECTION_CHANGED);
    // The question itself renews a session whose token the server no longer takes.
    if (mine.session !== guest) return;
    if (recoveryToken) guest.recoveryToken = recoveryToken;
  }
  await renewSession(guest);
}

function applyRights(me: Me, server: string): void {
  const decks = state.ownedDecks;
  const latest = applyInventoryState(me, server, me.id);
  state.entitlements = Array.isArray(me.entitlements) ? me.entitlements : [];
  state.ownedDecks = me.deckCount ?? 1;
  if (latest) {
    const { catalogPublication: items } = me;
    state.catalogPublication = Array.isArray(items) ? { server, userId: me.id, items } : undefined;
  }
  reconcileCatalogAccess();
  // What the player may use is drawn on the first screens, and may be known only at a later try.
  if (state.ownedDecks !== decks) emit('korvane-refresh');
}

async function settleProfile(me: Me, held: Session): Promise<void> {
  if (me.account) {
    held.details = me.account;
    return;
  }
  if (me.recoveryToken) held.recoveryToken = me.recoveryToken;
  const { name } = state.profile;
  if (me.name !== name) await api('/v1/profile', 'POST', { name });
}
