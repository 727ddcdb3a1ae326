/*
 * Confirms addresses and resets forgotten passwords by means of six-digit codes. A signed-in
 * player has a code sent for the current or the pending address and types it in; whoever is signed
 * out asks for one and brings it back with a new password. A code counts for one purpose and one
 * address, so sending and redeeming must settle on the same pair. A right code is used up as it is
 * redeemed, before the account is changed.
 */
import { z } from 'zod';
import type { CodeReply, ResetReply, VerifyReply } from '../../shared/protocol/account';
import { body, Refusal } from '../core/http';
import { code, email, newPassword } from './input';
import { emailTaken, wrongCode } from './refusals';
import { type AccountServices, accountOf } from './signed-in';

const confirmation = z.object({ code, pending: z.boolean().default(false) });
const newCode = z.object({ pending: z.boolean().default(false) });

/** An address counts once its owner has typed the code that was sent there. */
export function registerConfirmation(services: AccountServices): void {
  const { api, sessions, codes, mails, guard } = services;
  const { requirePlayer, accounts } = sessions;

  api.post('/v1/account/verify', requirePlayer, async (c) => {
    const { code: digits, pending } = await body(c, confirmation);
    const { playerId, pendingEmail, email: current } = accountOf(c, services);
    const [purpose, address] = pending ? (['change', pendingEmail] as const) : (['verify', current] as const);
    // Without a pending address the check ends before redeem, so no wrong try is noted, yet the
    // answer is that for a wrong code.
    if (!address || !codes.redeem(playerId, purpose, address, digits)) throw wrongCode();
    if (pending) {
      // The code is already used up here: a player refused at this point needs another one to try
      // again.
      if (accounts.find(address)) throw emailTaken();
      accounts.change(playerId, { email: address, pendingEmail: null, emailVerified: true });
    } else accounts.change(playerId, { emailVerified: true });
    const message = pending ? 'Votre nouvelle adresse est confirmée.' : 'Votre adresse est confirmée.';
    const reply: VerifyReply = { message, userId: playerId, requiresLogin: false };
    return c.json(reply);
  });

  api.post('/v1/account/resend', requirePlayer, async (c) => {
    const { pending } = await body(c, newCode);
    const account = accountOf(c, services);
    // Both refusals come before anything is sent, and this one makes sure that the pending address
    // below is there.
    if (pending && !account.pendingEmail)
      throw new Refusal(409, 'Aucune nouvelle adresse n’est à confirmer.');
    if (!pending && account.emailVerified) throw new Refusal(409, 'Cette adresse est déjà vérifiée.');
    const [purpose, address] = pending
      ? (['change', account.pendingEmail!] as const)
      : (['verify', account.email] as const);
    const pause = await mails.send(account, purpose, address, guard.strangerTo(c));
    const reply: CodeReply = { message: 'Un nouveau code vous a été envoyé.', ...pause };
    return c.json(reply);
  });
}

const forgotten = z.object({ email });
const reset = z.object({ email, code, password: newPassword });

/** The way back for whoever has forgotten the password. */
export function registerReset({ api, sessions, codes, mails, devices, guard }: AccountServices): void {
  const { accounts } = sessions;

  // Nobody learns here who has an account: the answer is the same, and comes before a mail is written.
  api.post('/v1/account/forgot', async (c) => {
    const { email: address } = await body(c, forgotten);
    // The account only decides who is asking: one of its known devices asks under its own key, any
    // other under its network's and within a limit.
    const asker = guard.forgetful(c, accounts.find(address));
    // The pause comes back at once and not as a promise, whose fields the spread below would lose.
    const pause = mails.sendUnseen(() => accounts.find(address), address, asker);
    const message = 'Si un compte utilise cette adresse, un code vient de lui être envoyé.';
    const reply: CodeReply = { message, ...pause };
    return c.json(reply);
  });

  api.post('/v1/account/reset', async (c) => {
    const input = await body(c, reset);
    const account = accounts.find(input.email);
    // Found the same way as when the code was asked for: by the installation, or else by the
    // network.
    const device = guard.deviceWithCode(c, account);
    // The code's digest takes the address letter by letter, so a capital typed differently would
    // spoil a right code; the account's own spelling goes first.
    const address = account?.email ?? input.email;
    // Redeeming stands before the test for an account, so that a try for an unknown address is
    // worked through and noted as well.
    if (!codes.redeem(account?.playerId, 'reset', address, input.code, device) || !account) throw wrongCode();
    // From here on the code is spent. If working out the digest fails, the old password stays and
    // a new code is needed.
    const { playerId } = account;
    // Whoever has read the code reads the mails of this address.
    accounts.change(playerId, {
      password: await guard.digest(c, playerId, input.password),
      emailVerified: true,
    });
    // Sessions end only once the new password is stored; otherwise the old one could open another
    // while the digest is worked out.
    sessions.revoke(sessions.sessionsOf(playerId).map(({ id }) => id));
    devices.keepOnly(c, playerId);
    // Adds this device if the account did not know it yet; one noted within the last day is left
    // as it is.
    devices.note(c, playerId);
    const message = 'Votre nouveau mot de passe est enregistré. Reconnectez vos appareils.';
    const reply: ResetReply = { message, userId: playerId };
    return c.json(reply);
  });
}
