import { randomInt } from 'node:crypto';
import type { Context } from 'hono';
import { z } from 'zod';
import { cleanPlayerName } from '../../shared/player-name';
import type {
  Availability,
  CodeReply,
  Registration,
  ResetReply,
  SecurityReply,
  VerifyReply,
} from '../../shared/protocol/account';
import type { AccountDetails, Me, Session } from '../../shared/protocol/session';
import { growingPauses } from '../core/growing-pauses';
import { body, type Env, Refusal } from '../core/http';
import { networkLimit, networkOf } from '../core/network';
import { rateLimit } from '../core/rate-limit';
import { officialResults } from '../rooms/results';
import type { Services } from '../services';
import { createCodeMails } from './code-mails';
import { createCodes } from './codes';
import { code, email, newPassword, password, publicName, registration } from './input';
import { installationOf, knownDevices } from './known-devices';
import { hashPassword, isPassword } from './passwords';
import { type Account, nameKey } from './records';
import { accountSections } from './sections';
import { markOf, sessionOver } from './sessions';
import { registerSync } from './sync';

const MINUTE = 60_000;
const DELETE_WORD = 'SUPPRIMER';
const NAME_TAKEN = 'Ce pseudonyme est déjà pris.';
const EMAIL_TAKEN = 'Un compte utilise déjà cette adresse.';

/** Registered players: how they get in, stay in, change what they sign in with, and leave. */
export function registerAccounts(services: Services): void {
  const { api, store, sessions, profiles, rights, timers, mail } = services;
  const { requirePlayer, accounts } = sessions;
  const codes = createCodes(store, timers);
  const mails = createCodeMails(codes, timers, mail);
  const devices = knownDevices(services);
  const guesses = growingPauses(timers, { free: 9, first: MINUTE / 2, longest: 60 * MINUTE });
  /** Those at devices on which the account has never been used, however many networks they come from. */
  const strangers = rateLimit(timers, 100, 60 * MINUTE);
  const limitCodes = networkLimit(timers, 60, 10 * MINUTE);
  const limitPasswords = networkLimit(timers, 200, 10 * MINUTE);
  // Plenty for a school's class that registers, too little for a list of addresses.
  const limitQuestions = networkLimit(timers, 600, 10 * MINUTE);
  registerSync(services);
  const sections = accountSections(store);
  const resultsOf = officialResults(store);

  const detailsOf = (account: Account): AccountDetails => ({
    email: account.email,
    emailVerified: account.emailVerified,
    pendingEmail: account.pendingEmail ?? '',
    mailConfigured: !!mail,
    username: account.username,
    verificationChallenge: { resendAt: codes.resendAt('verify', account.email, account.playerId) },
    emailChangeChallenge: {
      resendAt: codes.resendAt('change', account.pendingEmail ?? '', account.playerId),
    },
    verificationRequired: !!mail && !account.emailVerified,
  });

  const accountOf = (c: Context<Env>): Account => {
    const account = accounts.of(c.get('playerId'));
    if (!account) throw new Refusal(403, 'Connectez-vous à votre compte.');
    return account;
  };

  const signedIn = (c: Context<Env>, session: Session) => {
    devices.note(c, session.id);
    return {
      ...session,
      name: profiles.personOf(session.id).name,
      details: detailsOf(accounts.of(session.id)!),
    };
  };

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

  /** The account that the password opens. Fails for any password once too many were tried. */
  const openedBy = async (c: Context<Env>, identifier: string, given: string) => {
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
    const isRight = await isPassword(given, account?.password);
    // That took a while, in which the password may have been changed.
    if (!isRight || accounts.find(identifier)?.password !== account?.password) return undefined;
    guesses.clear(key);
    return account;
  };

  const requirePassword = async (c: Context<Env>, account: Account, given: string) => {
    if (!(await openedBy(c, account.username, given))) throw wrongPassword();
  };

  const newUsername = (name: string) => {
    const base =
      nameKey(name)
        .replace(/[^a-z0-9]/g, '')
        .slice(0, 12) || 'joueur';
    for (;;) {
      const username = `${base}-${randomInt(1000, 1_000_000)}`;
      if (!accounts.find(username)) return username;
    }
  };

  api.get('/v1/me', requirePlayer, (c) => {
    const id = c.get('playerId');
    const account = accounts.of(id);
    const me: Me = { id, name: profiles.personOf(id).name, ...rights.of(id) };
    if (account) {
      me.account = detailsOf(account);
      devices.note(c, id);
    }
    if (!account && c.req.query('sessionRecovery') === '1') me.recoveryToken = sessions.recoveryTokenFor(c);
    return c.json(me);
  });

  api.post('/v1/account/availability', async (c) => {
    limitQuestions(c);
    const asked = await body(c, z.object({ name: z.string().optional(), email: z.string().optional() }));
    const asking = sessions.playerOf(c);
    const answer = (input: z.ZodType, value: string, isFree: () => boolean, taken: string) => {
      const { error } = input.safeParse(value);
      const message = error?.issues[0]?.message ?? (isFree() ? 'Disponible' : taken);
      return { available: message === 'Disponible', message };
    };
    const { fields }: Availability = { fields: {} };
    const { name, email: address } = asked;
    if (name !== undefined) {
      const isFree = () => accounts.isNameFree(cleanPlayerName(name), asking);
      fields.name = answer(publicName, name, isFree, NAME_TAKEN);
    }
    if (address !== undefined) {
      const isFree = () => [undefined, asking].includes(accounts.find(address.trim())?.playerId);
      fields.email = answer(email, address, isFree, EMAIL_TAKEN);
    }
    return c.json({ fields });
  });

  // The guest becomes the account: friends, rights and results stay.
  api.post('/v1/account/register', requirePlayer, async (c) => {
    const input = await body(c, registration);
    const mark = await markOf(c);
    const playerId = c.get('playerId');
    limitPasswords(c);
    const hash = await hashPassword(input.password);
    // The guest may have been deleted meanwhile.
    if (!sessions.sessionsOf(playerId).length) throw sessionOver();
    const known = accounts.of(playerId);
    if (known) {
      // The answer to the first attempt may have got lost.
      const isRepeated = known.email === input.email && (await openedBy(c, known.email, input.password));
      if (!isRepeated) throw new Refusal(409, 'Vous avez déjà un compte.');
      const session = signedIn(c, sessions.replaceAll(c, playerId, mark));
      return c.json({ ...session, emailSent: !!mail, mailConfigured: !!mail } satisfies Registration);
    }
    if (!accounts.isNameFree(input.name)) throw new Refusal(409, NAME_TAKEN);
    if (accounts.find(input.email)) throw new Refusal(409, EMAIL_TAKEN);
    const account = { playerId, username: newUsername(input.name), email: input.email, password: hash };
    accounts.add(account, input.name);
    profiles.publish(playerId, { name: input.name });
    const sending = mails.send(accounts.of(playerId)!, 'verify', input.email).then(
      () => true,
      () => false,
    );
    // Before the mail is sent, which may take longer than the page waits: it asks again then, and gets the last word.
    const session = signedIn(c, sessions.replaceAll(c, playerId, mark));
    const reply: Registration = { ...session, emailSent: await sending, mailConfigured: !!mail };
    return c.json(reply);
  });

  api.post('/v1/account/login', async (c) => {
    const { identifier, password: given } = await body(
      c,
      z.object({ identifier: z.string().trim().max(254), password }),
    );
    const account = await openedBy(c, identifier, given);
    if (!account) throw new Refusal(403, 'L’adresse ou le mot de passe est incorrect.');
    return c.json(signedIn(c, sessions.open(c, account.playerId)));
  });

  api.post('/v1/account/logout', requirePlayer, async (c) => {
    const { all } = await body(c, z.object({ all: z.boolean().default(false) }));
    const own = [c.get('sessionId')];
    sessions.revoke(all ? sessions.sessionsOf(c.get('playerId')).map(({ id }) => id) : own);
    if (all) devices.keepOnly(c, c.get('playerId'));
    return c.json({});
  });

  api.get('/v1/account', requirePlayer, (c) => c.json(detailsOf(accountOf(c))));

  api.get('/v1/account/export', requirePlayer, (c) => {
    const { email: address, emailVerified, pendingEmail, username, playerId } = accountOf(c);
    const { name } = profiles.personOf(playerId);
    return c.json({
      exportedAt: new Date(timers.now()).toISOString(),
      account: { id: playerId, name, username, email: address, emailVerified, pendingEmail },
      sections: sections.of(playerId),
      officialResults: resultsOf(playerId),
      rights: rights.of(playerId),
      sessions: sessions.sessionsOf(playerId).map(({ id: _, ...session }) => session),
    });
  });

  api.post('/v1/account/verify', requirePlayer, async (c) => {
    const { code: digits, pending } = await body(c, z.object({ code, pending: z.boolean().default(false) }));
    const { playerId, pendingEmail, email: current } = accountOf(c);
    const [purpose, address] = pending ? (['change', pendingEmail] as const) : (['verify', current] as const);
    if (!address || !codes.redeem(playerId, purpose, address, digits)) throw wrongCode();
    if (pending) {
      if (accounts.find(address)) throw new Refusal(409, EMAIL_TAKEN);
      accounts.change(playerId, { email: address, pendingEmail: null, emailVerified: true });
    } else accounts.change(playerId, { emailVerified: true });
    const message = pending ? 'Votre nouvelle adresse est confirmée.' : 'Votre adresse est confirmée.';
    const reply: VerifyReply = { message, userId: playerId, requiresLogin: false };
    return c.json(reply);
  });

  api.post('/v1/account/resend', requirePlayer, async (c) => {
    const { pending } = await body(c, z.object({ pending: z.boolean().default(false) }));
    const account = accountOf(c);
    if (pending && !account.pendingEmail)
      throw new Refusal(409, 'Aucune nouvelle adresse n’est à confirmer.');
    if (!pending && account.emailVerified) throw new Refusal(409, 'Cette adresse est déjà vérifiée.');
    const pause = pending
      ? await mails.send(account, 'change', account.pendingEmail!)
      : await mails.send(account, 'verify', account.email);
    const reply: CodeReply = { message: 'Un nouveau code vous a été envoyé.', ...pause };
    return c.json(reply);
  });

  // Nobody learns here who has an account: the answer comes before the address is looked up.
  api.post('/v1/account/forgot', async (c) => {
    const { email: address } = await body(c, z.object({ email }));
    const asker = askerOf(c, accounts.find(address));
    if (!asker.isOwner) limitCodes(c);
    const pause = mails.sendUnseen(() => accounts.find(address), address, asker);
    const message = 'Si un compte utilise cette adresse, un code vient de lui être envoyé.';
    const reply: CodeReply = { message, ...pause };
    return c.json(reply);
  });

  api.post('/v1/account/reset', async (c) => {
    const input = await body(c, z.object({ email, code, password: newPassword }));
    const account = accounts.find(input.email);
    const { device, isOwner } = askerOf(c, account);
    if (!isOwner) limitCodes(c);
    if (!account || !codes.redeem(account.playerId, 'reset', account.email, input.code, device))
      throw wrongCode();
    const { playerId } = account;
    // Whoever has read the code reads the mails of this address.
    accounts.change(playerId, { password: await hashPassword(input.password), emailVerified: true });
    sessions.revoke(sessions.sessionsOf(playerId).map(({ id }) => id));
    devices.keepOnly(c, playerId);
    const message = 'Votre nouveau mot de passe est enregistré. Reconnectez vos appareils.';
    const reply: ResetReply = { message, userId: playerId };
    return c.json(reply);
  });

  api.post('/v1/account/security', requirePlayer, async (c) => {
    const text = z.string().default('');
    const input = await body(c, z.object({ password, newPassword: text, email: text }));
    const account = accountOf(c);
    const { playerId } = account;
    if (!input.newPassword === !input.email)
      throw new Refusal(400, 'Effectuez une seule modification à la fois.');
    const change = input.email ? email.safeParse(input.email) : newPassword.safeParse(input.newPassword);
    if (!change.success) throw new Refusal(400, change.error.issues[0]!.message);
    await requirePassword(c, account, input.password);
    if (input.newPassword) {
      const hash = await hashPassword(change.data);
      // Somebody who has read the code of a forgotten password has locked this device out meanwhile.
      if (accounts.of(playerId)?.password !== account.password) throw wrongPassword();
      accounts.change(playerId, { password: hash });
      devices.keepOnly(c, playerId);
      const message = 'Votre mot de passe est changé. Vos autres appareils sont déconnectés.';
      const reply: SecurityReply = { ...signedIn(c, sessions.replaceAll(c, playerId)), message };
      return c.json(reply);
    }
    if (accounts.find(change.data)) throw new Refusal(409, EMAIL_TAKEN);
    const pause = await mails.send(account, 'change', change.data);
    accounts.change(playerId, { pendingEmail: change.data });
    const message = 'Un code de confirmation a été envoyé à la nouvelle adresse.';
    const reply: SecurityReply = { pendingEmail: change.data, message, ...pause };
    return c.json(reply);
  });

  api.post('/v1/profile/delete', requirePlayer, async (c) => {
    const input = await body(
      c,
      z.object({ confirm: z.string().default(''), password: password.default('') }),
    );
    if (input.confirm !== DELETE_WORD) throw new Refusal(400, `Écrivez ${DELETE_WORD} pour confirmer.`);
    const id = c.get('playerId');
    const account = accounts.of(id);
    if (account) await requirePassword(c, account, input.password);
    sessions.deletePlayer(id);
    return c.json({ deleted: true });
  });
}

const wrongPassword = () => new Refusal(403, 'Le mot de passe actuel est incorrect.');
const wrongCode = () => new Refusal(400, 'Ce code est incorrect ou n’est plus valable.');
