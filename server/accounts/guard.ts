import type { Context } from 'hono';
import { growingPauses } from '../core/growing-pauses';
import { type Env, Refusal } from '../core/http';
import { EVERYBODY, NETWORK, PAUSES } from '../core/limits';
import { networkLimit, networkOf } from '../core/network';
import { rateLimit } from '../core/rate-limit';
import type { Services } from '../services';
import type { Asker } from './codes';
import { installationOf, type KnownDevices } from './known-devices';
import { hashPassword, isPassword } from './passwords';
import type { Account } from './records';
import { wrongPassword } from './refusals';

/** Stands between the accounts and whoever guesses at passwords and codes. */
export interface Guard {
  /** Whoever asks for a code, or brings one; a network that does so too often is refused. */
  askerForCode(c: Context<Env>, account: Account | undefined): Asker & { device: string };
  /** The account that the password opens. Fails for any password once too many were tried. */
  openedBy(c: Context<Env>, identifier: string, password: string): Promise<Account | undefined>;
  /** Refuses whoever doesn't know the account's password. */
  requirePassword(c: Context<Env>, account: Account, password: string): Promise<void>;
  /** The digest of a new password, which takes a while. */
  digest(c: Context<Env>, password: string): Promise<string>;
  /** Refuses a network that has too many passwords worked out. */
  limitPasswords(c: Context<Env>): void;
}

export function createGuard(
  { sessions: { accounts }, timers }: Pick<Services, 'sessions' | 'timers'>,
  devices: KnownDevices,
): Guard {
  const guesses = growingPauses(timers, PAUSES.guesses);
  /** Those at devices on which the account has never been used, however many networks they come from. */
  const strangers = rateLimit(timers, EVERYBODY.strangersAtAccount);
  const limitCodes = networkLimit(timers, NETWORK.codes);
  const limitPasswords = networkLimit(timers, NETWORK.passwords);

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

  const openedBy: Guard['openedBy'] = async (c, identifier, password) => {
    const account = accounts.find(identifier);
    const { key: asker, isOwner } = askerOf(c, account);
    if (!isOwner) limitPasswords(c);
    const whom = account?.playerId ?? identifier.toLowerCase();
    const key = `${whom} ${asker}`;
    const wait = guesses.wait(key);
    if (wait) {
      const details = { retryAfterSeconds: Math.ceil(wait / 1000) };
      throw new Refusal(429, 'Trop d’essais. Patientez quelques minutes avant de recommencer.', details);
    }
    // Once many have tried, each further one is left two tries in a row.
    guesses.count(key, !isOwner && strangers.isSpent(whom) ? 5 : 1);
    if (!isOwner) strangers.spend(whom);
    const isRight = await isPassword(password, account?.password, asker);
    // That took a while, in which the password may have been changed.
    if (!isRight || accounts.find(identifier)?.password !== account?.password) return undefined;
    guesses.clear(key);
    return account;
  };

  return {
    askerForCode: (c, account) => {
      const asker = askerOf(c, account);
      if (!asker.isOwner) limitCodes(c);
      return asker;
    },
    openedBy,
    requirePassword: async (c, account, password) => {
      if (!(await openedBy(c, account.username, password))) throw wrongPassword();
    },
    digest: (c, password) => hashPassword(password, networkOf(c)),
    limitPasswords,
  };
}
