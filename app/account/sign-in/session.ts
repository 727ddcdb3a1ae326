import type { Registration } from '../../../shared/protocol/account';
import type { Session } from '../../../shared/protocol/session';
import { accountSession, activeAccount } from '../../core/account-session';
import { api } from '../../core/api';
import { gameView } from '../../core/game-view';
import { type Change, change } from '../../core/persist';
import { lastSeat } from '../../core/save';
import { currentSession, serverUrl } from '../../core/server';
import { ServerError } from '../../core/server-errors';
import { session } from '../../core/session';
import { switchPlayers } from '../../core/session-life';
import { unchanged } from '../../core/stale';
import { type SharedState, state } from '../../core/state';
import { handOver } from '../leave-rooms';
import { beginGeneration, currentGeneration, ownCloud, refresh } from '../sync/account-state';
import { accountBackup, backUp, guestBackup } from '../sync/backups';
import { chooseAccountData, hasUnsentChanges, pullAccount, syncAccount } from '../sync/sync';
import { applyValues, untouchedValues } from '../sync/values';

export type EntryKind = 'login' | 'register';

/** Only the latest request to sign in or out may change who is signed in. */
let attempt = 0;

/**
 * Whoever plays does so in all tabs: a game that runs in another one holds the player as well. That tab may have been
 * closed, and the game be over: the server knows, and as long as it runs the home screen leads there.
 */
function isAtTable(): boolean {
  const { room, table } = state.online;
  const playsElsewhere = !room && table !== undefined && table === lastSeat()?.code;
  return (
    playsElsewhere ||
    (state.page.mode === 'online' && gameView() !== undefined && gameView()!.phase !== 'tournamentOver')
  );
}

/** Fails once somebody else is signed in, or another request of this kind has been made. */
function currentRequest(): () => void {
  const isCurrent = unchanged(() => [attempt, currentGeneration(), serverUrl(), currentSession()?.id]);
  return () => {
    if (!isCurrent()) throw new Error('Le compte a changé. Relancez votre demande.');
  };
}

/**
 * From here on this device belongs to the new session's player, or to nobody. All of it is saved at once: no other tab
 * ever sees one player with the choices of another.
 */
export function switchPlayer(server: string, next: Session | undefined, alter: Change = () => {}): void {
  const held = state.auths[server] && { ...state.auths[server] };
  const isSamePlayer = next !== undefined && next.id === held?.id;
  beginGeneration();
  change((shared) => {
    if (next) shared.auths[server] = next;
    else delete shared.auths[server];
    // Whoever signs in again goes on where the device and the account last agreed; an open question is asked anew.
    const { cloud } = shared;
    shared.cloud = isSamePlayer && cloud && !cloud.remote ? { ...cloud, status: 'ready' } : undefined;
    // A guest who registers keeps what the guest could use, and the rooms that were being prepared.
    if (!isSamePlayer) Object.assign(shared, { ...NOBODYS, entitlements: [], ownedDecks: 1 });
    alter(shared);
  });
  handOver(held);
}

/** What somebody has typed for their next rooms. */
const NOBODYS = { publicRoomDraft: undefined, privateRoomDraft: undefined, matchmakingPreferences: {} };

/** The new guests in whose name an account was asked for in vain, by server; the answer may have got lost. */
const standIns = new Map<string, Session>();

/** A registration turns the open guest session into the account. One that has ended gives way to a new guest. */
async function openGuest(): Promise<void> {
  const server = serverUrl();
  const standIn = standIns.get(server);
  if (currentSession()?.expired) {
    change(({ auths }) => {
      if (standIn) auths[server] = standIn;
      else delete auths[server];
    });
  }
  // A guest who is here already may only have missed the answer, which the server gives again to the same token.
  const held = currentSession();
  if (!held || held.revoked) await session();
}

/** Nothing has come of a registration: the account that has ended is here again, with all that this device held of it. */
function takeBack(server: string, ended: Session, rights: Partial<SharedState>): void {
  if (serverUrl() !== server || accountSession()) return;
  const guest = currentSession();
  if (guest && !guest.revoked) standIns.set(server, guest);
  else standIns.delete(server);
  change((shared) => {
    shared.auths[server] = ended;
    Object.assign(shared, rights);
  });
  const { values } = accountBackup()!;
  change((shared) => applyValues(shared, values));
}

/** A registration also says what has become of the mail with the code. */
type Entered = Session & Partial<Registration>;

async function ask(
  kind: EntryKind,
  input: Record<string, unknown>,
  isLatest: () => boolean,
): Promise<Entered> {
  if (kind === 'register') await openGuest();
  if (!isLatest()) throw new Error('Le compte a changé. Relancez votre demande.');
  const check = currentRequest();
  const reply = await api(`/v1/account/${kind}`, 'POST', input, kind === 'login');
  check();
  return reply;
}

/** Signs in, or makes an account of the guest. What the account has saved comes to this device. */
export async function authenticate(kind: EntryKind, input: Record<string, unknown>): Promise<Entered> {
  if (isAtTable()) throw new Error('Terminez ou quittez la partie en ligne avant de changer de compte.');
  const reply = await switchPlayers(() => enter(kind, input));
  // Whatever fails from here on, the player is signed in, and the next pull makes up for it.
  await session()
    .then(() => pullAccount())
    // Whoever registers has just chosen what this device holds.
    .then(() =>
      kind === 'register' && ownCloud()?.status === 'choose' ? chooseAccountData(true) : undefined,
    )
    .catch(() => {});
  return reply;
}

async function enter(kind: EntryKind, input: Record<string, unknown>): Promise<Entered> {
  const mine = ++attempt;
  const server = serverUrl();
  // Before a new guest takes the place of an account that has ended: the former guest's copy must not be lost to it.
  backUp();
  const account = accountSession();
  const ended = account?.expired ? { ...account } : undefined;
  const { profile, entitlements, ownedDecks, catalogPublication, inventoryAccess } = state;
  const { name } = profile;
  const reply = await ask(kind, input, () => mine === attempt).catch((error) => {
    if (ended && mine === attempt)
      takeBack(server, ended, { entitlements, ownedDecks, catalogPublication, inventoryAccess });
    throw error;
  });
  standIns.delete(server);
  switchPlayer(server, reply, ({ profile }) => {
    if (kind === 'register') profile.name = reply.name || String(input.name) || name;
  });
  return reply;
}

/** What the account hasn't got yet would be gone for the player's other devices. */
async function sendLastChanges(check: () => void): Promise<void> {
  // Whoever has just signed in may have changed something before the account was heard of.
  if (activeAccount() && !ownCloud())
    await pullAccount().catch((error) => {
      if (!(error instanceof ServerError)) throw error;
    });
  const isOver = accountSession()?.expired || ['choose', 'expired'].includes(ownCloud()?.status ?? '');
  if (isOver || !hasUnsentChanges()) return;
  await syncAccount();
  check();
  if (!hasUnsentChanges()) return;
  const sentence =
    'Vos changements ne sont pas encore synchronisés. Résolvez le conflit ou rétablissez la connexion avant de vous déconnecter.';
  throw new Error(sentence);
}

/** This device is a guest's again, who may be somebody else: nothing of the account is left to them. */
export const returnToGuest = (server: string, values = untouchedValues()): void =>
  switchPlayer(server, undefined, (shared) => applyValues(shared, values));

/** Signs out, and brings back what this device held as a guest. */
export async function logout(all = false): Promise<void> {
  if (isAtTable()) throw new Error('Quittez la partie en ligne avant de vous déconnecter.');
  attempt++;
  const check = currentRequest();
  await sendLastChanges(check);
  await switchPlayers(async () => {
    const server = serverUrl();
    check();
    // The device may have room for one copy only.
    const guest = guestBackup();
    backUp();
    // A session that the server has ended needs no server to leave it.
    if (!currentSession()?.revoked) {
      await api('/v1/account/logout', 'POST', { all }).catch((error) => {
        if (!(error instanceof ServerError && error.status === 401)) throw error;
      });
    }
    check();
    returnToGuest(server, guest);
  });
  refresh();
}
