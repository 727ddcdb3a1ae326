import type { Context } from 'hono';
import { growingPauses } from '../core/growing-pauses';
import { crowded, type Env, Refusal } from '../core/http';
import { EVERYBODY, NETWORK, PAUSES } from '../core/limits';
import { networkLimit, networkOf } from '../core/network';
import { rateLimit } from '../core/rate-limit';
import type { Services } from '../services';
import type { Asker } from './codes';
import { installationOf, type KnownDevices } from './known-devices';
import { waitForTurn } from './password-threads';
import { hashPassword, isPassword } from './passwords';
import type { Account } from './records';
import { wrongPassword } from './refusals';
import { newcomersLimit, regularPlayers } from './regulars';

/** Longer than this nobody waits for a password to be looked at: the page comes again by itself. */
const PATIENCE = 3000;

/** Stands between the accounts and whoever guesses at passwords and codes. */
export interface Guard {
  /** Whoever has forgotten the password and asks for a code; strangers in a busy network wait for their turn. */
  forgetful(c: Context<Env>, account: Account | undefined): Asker & { device: string };
  /** The device on which such a code is brought. */
  deviceWithCode(c: Context<Env>, account: Account | undefined): string;
  /** The player who has a code sent to an address of any choice. */
  strangerTo(c: Context<Env>): Asker;
  /** The account that the password opens. Fails for any password once too many were tried. */
  openedBy(c: Context<Env>, identifier: string, password: string): Promise<Account | undefined>;
  /** Refuses whoever doesn't know the account's password. */
  requirePassword(c: Context<Env>, account: Account, password: string): Promise<void>;
  /** The digest of a new password for the account, whose owner has proved to be that. */
  digest(c: Context<Env>, playerId: string, password: string): Promise<string>;
  /** The digest for an account that is only about to be made; in a crowd its page comes again. */
  firstDigest(c: Context<Env>, password: string): Promise<string>;
}

export function createGuard(
  { sessions: { accounts }, store, timers }: Pick<Services, 'sessions' | 'store' | 'timers'>,
  devices: KnownDevices,
): Guard {
  const guesses = growingPauses(timers, PAUSES.guesses);
  /** Those at devices on which the account has never been used, however many networks they come from. */
  const strangers = rateLimit(timers, EVERYBODY.strangersAtAccount);
  const limitForgetful = networkLimit(timers, NETWORK.forgottenPasswords);
  const limitCodes = networkLimit(timers, NETWORK.codes);
  const limitPasswords = networkLimit(timers, NETWORK.passwords);
  const limitRegistrations = newcomersLimit(store, timers, NETWORK.registrations);
  const regular = regularPlayers(store, timers);

  /**
   * Who asks to get into an account: a stranger by the network, and whoever is at a device of the account by that. So
   * nothing that strangers do makes its owner wait there.
   */
  const askerOf = (c: Context<Env>, account?: Account) => {
    const isOwner = !!account && devices.isKnown(c, account.playerId);
    const network = networkOf(c);
    const device = installationOf(c) ?? network;
    return { device, key: isOwner ? device : network, isOwner };
  };

  /**
   * Anybody can make up devices, and make some accounts. So whoever is known here has turns apart from the others when
   * at a device of the account, and so has who comes again.
   */
  const lineOf = (c: Context<Env>, owner?: string) =>
    regular(owner) ? 'owner' : c.get('isAwaited') ? 'awaited' : 'stranger';
  const requireTurn = (c: Context<Env>, name: string, owner?: string) => {
    const turn = [networkOf(c), lineOf(c, owner), owner ?? name];
    if (waitForTurn(turn) > PATIENCE) throw crowded(1000 + waitForTurn([networkOf(c), 'awaited', name]));
    return turn;
  };

  const openedBy: Guard['openedBy'] = async (c, identifier, password) => {
    const account = accounts.find(identifier);
    const { key: asker, isOwner, device } = askerOf(c, account);
    const whom = account?.playerId ?? identifier.toLowerCase();
    const key = `${whom} ${asker}`;
    const wait = guesses.wait(key);
    if (wait) {
      const details = { retryAfterSeconds: Math.ceil(wait / 1000) };
      throw new Refusal(429, 'Trop d’essais. Patientez quelques minutes avant de recommencer.', details);
    }
    const turn = requireTurn(c, device, isOwner ? whom : undefined);
    if (!isOwner) limitPasswords(c);
    // Once many have tried, each further one is left two tries in a row.
    guesses.count(key, !isOwner && strangers.isSpent(whom) ? 5 : 1);
    if (!isOwner) strangers.spend(whom);
    const isRight = await isPassword(password, account?.password, turn);
    // That took a while, in which the password may have been changed.
    if (!isRight || accounts.find(identifier)?.password !== account?.password) return undefined;
    guesses.clear(key);
    return account;
  };

  return {
    forgetful: (c, account) => {
      const asker = askerOf(c, account);
      if (!asker.isOwner) limitForgetful(c);
      return asker;
    },
    deviceWithCode: (c, account) => {
      const { isOwner, device } = askerOf(c, account);
      if (!isOwner) limitCodes(c);
      return device;
    },
    strangerTo: (c) => ({
      key: c.get('playerId'),
      isOwner: false,
      stranger: { installation: installationOf(c), network: networkOf(c) },
    }),
    openedBy,
    requirePassword: async (c, account, password) => {
      if (!(await openedBy(c, account.username, password))) throw wrongPassword();
    },
    digest: (c, playerId, password) => hashPassword(password, [networkOf(c), 'owner', playerId]),
    firstDigest: async (c, password) => {
      const playerId = c.get('playerId');
      const turn = requireTurn(c, playerId);
      limitRegistrations(c);
      return hashPassword(password, turn);
    },
  };
}
