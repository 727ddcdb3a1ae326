/*
 * Adds two endpoints to the API: one changes either the password or the address of an account, the
 * other deletes a profile. Input is checked first, then the guard asks for the account's password,
 * and only after that is something changed. A new password counts at once and ends the former
 * sessions, while a new address stays pending until its code is confirmed.
 */
import type { Context } from 'hono';
import { z } from 'zod';
import type { SecurityReply } from '../../shared/protocol/account';
import { body, type Env, Refusal } from '../core/http';
import { email, newPassword, password } from './input';
import type { Account } from './records';
import { emailTaken, wrongPassword } from './refusals';
import { type AccountServices, accountOf, signedIn } from './signed-in';

const DELETE_WORD = 'SUPPRIMER';

/**
 * A missing field reads as an empty one, so the handler can tell what is wanted by which field is
 * filled.
 */
const text = z.string().default('');
const change = z.object({ password, newPassword: text, email: text });
const farewell = z.object({ confirm: text, password: password.default('') });

/** What only somebody who knows the password may do. */
export function registerSecurity(services: AccountServices): void {
  const { api, sessions, guard } = services;
  const { requirePlayer } = sessions;

  api.post('/v1/account/security', requirePlayer, async (c) => {
    const input = await body(c, change);
    const account = accountOf(c, services);
    // Equal when both fields are filled or both are empty; exactly one gets through.
    if (!input.newPassword === !input.email)
      throw new Refusal(400, 'Effectuez une seule modification à la fois.');
    const wanted = input.email ? email.safeParse(input.email) : newPassword.safeParse(input.newPassword);
    if (!wanted.success) throw new Refusal(400, wanted.error.issues[0]!.message);
    await guard.requirePassword(c, account, input.password);
    const reply = input.email
      ? changeAddress(c, services, account, wanted.data)
      : changePassword(c, services, account, wanted.data);
    return c.json(await reply);
  });

  api.post('/v1/profile/delete', requirePlayer, async (c) => {
    const input = await body(c, farewell);
    if (input.confirm !== DELETE_WORD) throw new Refusal(400, `Écrivez ${DELETE_WORD} pour confirmer.`);
    const id = c.get('playerId');
    const account = sessions.accountOf(id);
    // Guests have no password, so for them the written word is enough.
    if (account) await guard.requirePassword(c, account, input.password);
    sessions.deletePlayer(id);
    return c.json({ deleted: true });
  });
}

async function changePassword(
  c: Context<Env>,
  services: AccountServices,
  { playerId, password: former }: Account,
  wanted: string,
): Promise<SecurityReply> {
  const { sessions, devices, guard } = services;
  // Other requests may run during this await, so the password is compared again afterwards, with
  // nothing awaited before the change.
  const digest = await guard.digest(c, playerId, wanted);
  // Somebody who has read the code of a forgotten password has locked this device out meanwhile.
  if (sessions.accountOf(playerId)?.password !== former) throw wrongPassword();
  sessions.accounts.change(playerId, { password: digest });
  devices.keepOnly(c, playerId);
  const message = 'Votre mot de passe est changé. Vos autres appareils sont déconnectés.';
  // The asking session ends with the others, so the page has to go on with the token in this
  // reply.
  return { ...signedIn(c, services, sessions.replaceAll(c, playerId)), message };
}

/** The new address replaces the old one once it is confirmed. */
async function changeAddress(
  c: Context<Env>,
  { sessions: { accounts }, mails, guard }: AccountServices,
  account: Account,
  wanted: string,
): Promise<SecurityReply> {
  if (accounts.find(wanted)) throw emailTaken();
  const pause = await mails.send(account, 'change', wanted, guard.strangerTo(c));
  // Noted after the sending, so a mail that fails leaves the account as it was.
  accounts.change(account.playerId, { pendingEmail: wanted });
  const message = 'Un code de confirmation a été envoyé à la nouvelle adresse.';
  return { pendingEmail: wanted, message, ...pause };
}
