/*
 * Turns a guest into an account, and before that tells the form whether a name and an address can
 * be had. The availability answer reserves nothing, so registration checks both again. There the
 * slow digest comes first, then the checks and the new records in one go, then the mail and the
 * new session side by side.
 */
import { randomInt } from 'node:crypto';
import { z } from 'zod';
import { cleanPlayerName } from '../../shared/player-name';
import type { Availability, Registration } from '../../shared/protocol/account';
import { body, Refusal, sessionOver } from '../core/http';
import { NETWORK } from '../core/limits';
import { networkLimit } from '../core/network';
import { email, publicName, registration } from './input';
import { type Accounts, nameKey } from './records';
import { EMAIL_TAKEN, emailTaken, NAME_TAKEN, nameTaken } from './refusals';
import { regularPlayers } from './regulars';
import { type AccountServices, signedIn } from './signed-in';

const formSoFar = z.object({ name: z.string().optional(), email: z.string().optional() });

/** Tells while somebody fills the form in whether a name and an address are free. */
export function registerAvailability({ api, sessions, store, timers }: AccountServices): void {
  const { accounts } = sessions;
  const limitQuestions = networkLimit(timers, NETWORK.availability);
  const regular = regularPlayers(store, timers);

  // The input's own rules come first, and the records are asked only if it keeps them. The first
  // complaint becomes the message, so 'Disponible' stands for the one case without any.
  const answer = (input: z.ZodType, value: string, isFree: () => boolean, taken: string) => {
    const { error } = input.safeParse(value);
    const message = error?.issues[0]?.message ?? (isFree() ? 'Disponible' : taken);
    return { available: message === 'Disponible', message };
  };

  api.post('/v1/account/availability', async (c) => {
    // No session is required here: without one, asking is undefined and no account counts as one's
    // own.
    const asking = sessions.playerOf(c);
    limitQuestions(c, regular(asking));
    const asked = await body(c, formSoFar);
    const { fields }: Availability = { fields: {} };
    const { name, email: address } = asked;
    if (name !== undefined) {
      // Compared in its cleaned form; the name that the asker's own account bears counts as free.
      const isFree = () => accounts.isNameFree(cleanPlayerName(name), asking);
      fields.name = answer(publicName, name, isFree, NAME_TAKEN);
    }
    if (address !== undefined) {
      // Free means that nobody has the address or that the asker does.
      const isFree = () => [undefined, asking].includes(accounts.find(address.trim())?.playerId);
      fields.email = answer(email, address, isFree, EMAIL_TAKEN);
    }
    return c.json({ fields });
  });
}

/** The guest becomes the account: friends, rights and results stay. */
export function registerRegistration(services: AccountServices): void {
  const { api, sessions, profiles, guard, mails, codes, mail } = services;
  const { accounts } = sessions;

  api.post('/v1/account/register', sessions.requirePlayer, async (c) => {
    const input = await body(c, registration);
    const playerId = c.get('playerId');
    // Other requests run during this wait. From here to accounts.add nothing is awaited, so within
    // this process no one can take the name or address between check and entry. An await in
    // between would break that.
    const password = await guard.firstDigest(c, input.password);
    if (accounts.of(playerId)) throw new Refusal(409, 'Vous avez déjà un compte.');
    // The guest may have been deleted meanwhile, or have got a new recovery code and shut this device out.
    const isOpen = sessions.sessionsOf(playerId).some(({ id }) => id === c.get('sessionId'));
    if (!isOpen) throw sessionOver();
    if (!accounts.isNameFree(input.name)) throw nameTaken();
    if (accounts.find(input.email)) throw emailTaken();
    const username = newUsername(input.name, accounts);
    // The account must exist before the next steps: the mail reads it back.
    accounts.add({ playerId, username, email: input.email, password }, input.name);
    // A name alone leaves avatar, photo and the rest of the guest's profile as they are.
    profiles.publish(playerId, { name: input.name });
    // Both outcomes are handled at once, so a mail that fails while the session is made becomes
    // false and no unhandled rejection. The account stays either way.
    const sending = mails.send(accounts.of(playerId)!, 'verify', input.email, guard.strangerTo(c)).then(
      () => true,
      () => false,
    );
    // The page may lose its line while the mail is sent. It asks again then, and the session that it gets must be the last.
    const session = signedIn(c, services, sessions.replaceAll(c, playerId, true));
    const emailSent = await sending;
    session.details.verificationChallenge = { resendAt: codes.resendAt('verify', input.email, playerId) };
    return c.json({ ...session, emailSent, mailConfigured: !!mail } satisfies Registration);
  });
}

/**
 * 'Zoé B.' becomes 'zoeb' and, say, 'zoeb-48213'. A name without Latin letters or digits leaves
 * nothing and gets 'joueur'. The number lies between 1000 and 999,999, and is drawn again until no
 * account has the result.
 */
function newUsername(name: string, accounts: Accounts): string {
  const letters = nameKey(name).replace(/[^a-z0-9]/g, '');
  for (;;) {
    const username = `${letters.slice(0, 12) || 'joueur'}-${randomInt(1000, 1_000_000)}`;
    if (!accounts.find(username)) return username;
  }
}
