/*
 * Drives a running server over HTTP through registration, sign-in, codes by mail, new passwords
 * and the sections that devices share. Every test gets its own server, a guest called Ana, timers
 * that the test moves by hand and a list that collects the mails instead of sending them. Codes
 * are read out of the text of those mails, so the request that sends one has to come first.
 * Registering, signing in and changing a password answer with a new session, from which the
 * helpers make a new player; the old one is kept where a test shows that its token has ended.
 */
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import type { Availability, Registration, SavedSections, SyncSnapshot } from '../../shared/protocol/account';
import type { AccountDetails, Session } from '../../shared/protocol/session';
import { gather, manualTimers, player, playRound, serve, type TestPlayer } from '../test-kit';
import type { Mail } from './mail';

const PASSWORD = 'une nuit de cartes';
const MINUTE = 60_000;

let server: Awaited<ReturnType<typeof serve>>;
let timers: ReturnType<typeof manualTimers>;
/**
 * In the order of sending: `mails[0]` is the first of a test, `mails.at(-1)` the newest.
 */
let mails: Mail[];
let ana: TestPlayer;

beforeEach(async () => {
  mails = [];
  timers = manualTimers();
  // `void` drops the new length that `push` returns, since a mail function promises nothing. It
  // succeeds at once, so the server counts each mail as sent.
  const mail = async (sent: Mail) => void mails.push(sent);
  server = await serve({ timers, mail });
  ana = await player(server.origin, 'Ana');
});
afterEach(() => server.close());

/** The code, and the second one, which counts after it whatever others have tried. */
const codesIn = ({ text }: Mail) => text.match(/\d{3} \d{3}/g)!.map((code) => code.replace(' ', ''));
const codeIn = (mail: Mail) => codesIn(mail)[0]!;
/**
 * Six digits like a real code but never the right one, so that a refusal comes from the guess and
 * not from its form.
 */
const wrong = (code: string) => (code === '000000' ? '000001' : '000000');

async function register(guest: TestPlayer, name: string, email = `${name}@exemple.fr`) {
  const form = { name, email, password: PASSWORD, confirmation: PASSWORD, consent: true };
  const { status, data } = await guest.post<Registration>('/v1/account/register', form, 'registration');
  if (status !== 200) throw new Error(data.error);
  return { data, account: await player(server.origin, '', data) };
}
/**
 * Doesn't throw when it is refused: tests read the status, and the device is of use only after a
 * 200.
 */
const signIn = async (identifier: string, password = PASSWORD) => {
  const guest = await player(server.origin, 'Joueur');
  const { status, data } = await guest.post<Session>('/v1/account/login', { identifier, password });
  return { status, device: await player(server.origin, '', data) };
};
/**
 * Each change names the revision it is based on, by which the server notices that another device
 * was faster.
 */
const save = (device: TestPlayer, changes: SavedSections) =>
  device.post<SyncSnapshot>('/v1/sync', { changes });

it('turns a guest with results into an account that another device finds again', async () => {
  const table = await gather(server.origin, ['Bea', 'Carl']);
  await table.players[0].say(table.code, { type: 'start' });
  await playRound(table);
  const [guest] = table.players;
  // Registers the same guest twice with the same form; the second call has to give the same id
  // instead of complaining that the name is taken.
  await register(guest, 'Béa', 'bea@exemple.fr');
  // The first answer got lost.
  const { data, account } = await register(guest, 'Béa', 'bea@exemple.fr');
  expect(data).toMatchObject({ id: guest.id, name: 'Béa', account: true, emailSent: true });
  timers.pass(MINUTE);
  expect((await guest.get('/v1/me')).status, 'the guest is no more').toBe(401);

  const { device } = await signIn('BEA@exemple.fr');
  const { officialResults } = (await device.get<SyncSnapshot>('/v1/sync')).data;
  expect(officialResults).toMatchObject({ totals: { completed: 1 }, hands: { completed: 1 } });
  expect(officialResults!.history).toMatchObject([{ players: 2 }]);

  // From the first mail, although the guest has registered again since: the repetition hasn't
  // ended its code.
  const digits = codeIn(mails[0]);
  // `pending: false` means the address the account has; a new one that still waits is confirmed
  // with `true`.
  const verify = (code: string) => account.post('/v1/account/verify', { code, pending: false });
  expect((await verify(wrong(digits))).status).toBe(400);
  expect((await verify(digits)).status).toBe(200);
  expect((await verify(digits)).status, 'a code counts once').toBe(400);
  expect((await device.get<AccountDetails>('/v1/account')).data.emailVerified).toBe(true);
});

it('takes a former token for nothing but the request whose answer got lost', async () => {
  const form = (name: string) => ({
    ...{ name, email: 'ana@exemple.fr', consent: true },
    ...{ password: PASSWORD, confirmation: PASSWORD },
  });
  // `ana` keeps the token of the guest she was, so every call comes with a token that the first
  // one has ended.
  const registerAgain = (name = 'Ana') =>
    ana.post<Registration>('/v1/account/register', form(name), 'registration');
  await registerAgain();
  expect((await ana.post('/v1/profile/rotate')).status).toBe(401);
  expect((await ana.get('/v1/me')).status).toBe(401);
  // The same request with another name isn't a repetition, so the former token doesn't count for
  // it.
  expect((await registerAgain('Anaïs')).status).toBe(401);
  const question = { name: 'Ana', email: 'ana@exemple.fr' };
  // The account already holds this name and this address, yet they must be free for her: otherwise
  // the form would stop her before she could repeat the request.
  const { fields } = (await ana.post<Availability>('/v1/account/availability', question)).data;
  expect(fields, 'the form is checked before it is sent again').toMatchObject({
    name: { available: true },
    email: { available: true },
  });
  const { data } = await registerAgain();
  const account = await player(server.origin, '', data);
  const change = { password: PASSWORD, newPassword: 'une autre nuit de cartes', email: '' };
  const changed = await account.post<Session>('/v1/account/security', change);
  // A change of password has ended the token it was sent with, and here there is no second answer
  // for a repetition. Only the session in `changed` goes on.
  expect((await account.post('/v1/account/security', change)).status).toBe(401);
  expect((await account.get('/v1/me')).status, 'what came of the first answer has ended').toBe(401);
  const owner = await player(server.origin, '', changed.data);
  expect((await owner.get('/v1/me')).status).toBe(200);
});

it('makes nobody wait for a mail server, and starts no pause when nothing could be sent', async () => {
  // Called anew for each mail, so replacing it decides whether the next attempt fails, succeeds or
  // hangs. A mail enters `sent` only once its answer has resolved.
  let answer = (): Promise<void> => Promise.reject(new Error('out of order'));
  const sent: Mail[] = [];
  const mail = (one: Mail) => answer().then(() => void sent.push(one));
  // A second server with a mail function of its own. `afterEach` closes only the shared one, so
  // this one is closed separately.
  const { origin, close } = await serve({ timers, mail });
  onTestFinished(close);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const join = async (name: string) => {
    const guest = await player(origin, name);
    const form = { name, email: `${name}@exemple.fr`, consent: true };
    const passwords = { password: PASSWORD, confirmation: PASSWORD };
    const { data } = await guest.post<Registration>('/v1/account/register', { ...form, ...passwords });
    return { data, account: await player(origin, name, data) };
  };

  const { data, account } = await join('Rosa');
  // The failed mail has given its pause back: `resendAt` is 0, and the next attempts get 503 for
  // the mail server, then 200, and only then 429 for asking too soon.
  expect(data).toMatchObject({ emailSent: false, details: { verificationChallenge: { resendAt: 0 } } });
  expect((await account.post('/v1/account/resend')).status).toBe(503);
  answer = async () => {};
  expect((await account.post('/v1/account/resend')).status).toBe(200);
  expect((await account.post('/v1/account/resend')).status, 'one has been sent').toBe(429);

  let fail = (_: Error) => {};
  // Resolves when the server hands over the mail, which then hangs until `fail` is called.
  const asked = new Promise<void>((begun) => {
    answer = () => {
      begun();
      return new Promise((_, reject) => {
        fail = reject;
      });
    };
  });
  const joining = join('Theo');
  // The server starts its patience of 5000 together with the mail. Time that passed before that
  // would count for nothing, and the registration would wait for ever.
  await asked;
  timers.pass(5000);
  expect((await joining).data.emailSent, 'it is on its way').toBe(true);
  // Has to come before `fail`, so that the second attempt finds a mail server that works.
  answer = async () => {};
  fail(new Error('too slow'));
  // The next attempt is set only after the failure has been noticed, a moment later. Time is
  // therefore passed again on each try until a timer was there to run. Rosa's two failed mails
  // never entered the list.
  await vi.waitFor(() => {
    timers.pass(5000);
    expect(sent.map(({ to }) => to)).toEqual(['Rosa@exemple.fr', 'Theo@exemple.fr']);
  });
});

it('takes few wrong codes, and none that is old', async () => {
  const { account } = await register(ana, 'Ana');
  const verify = (code: string) => account.post('/v1/account/verify', { code });
  const resend = () => account.post<{ retryAfterSeconds?: number }>('/v1/account/resend', {});
  const first = codeIn(mails[0]);
  for (let tries = 0; tries < 4; tries++) expect((await verify(wrong(first))).status).toBe(400);
  // No time has passed since the registration sent its mail, so the whole minute is left.
  expect(await resend()).toMatchObject({ status: 429, data: { retryAfterSeconds: 60 } });
  timers.pass(MINUTE);
  expect((await resend()).status).toBe(200);
  timers.pass(10 * MINUTE);
  const codes = codesIn(mails[1]);
  expect((await verify(codes[0]!)).status, 'it is old').toBe(400);
  const answers: number[] = [];
  // Tries a wrong code, the second, the first and the second again. After ten minutes the first no
  // longer counts alone, and the second counts only straight after it, so just the last of the
  // four gets through.
  for (const code of [wrong(codes[1]!), codes[1]!, ...codes]) answers.push((await verify(code)).status);
  expect(answers, 'both codes of the mail count together').toEqual([400, 400, 400, 200]);
});

/** Somebody who comes from a network, perhaps from a device that keeps its number, and perhaps with a session. */
const from =
  (network: string, installation?: string, token?: string) =>
  async (path: string, body: object): Promise<number> => {
    // The server takes the network from this header, so one machine can play many. A number or
    // token that isn't given leaves its header out altogether. Only the status comes back.
    const headers = {
      'X-Forwarded-For': network,
      ...(installation && { 'X-KV-Installation': installation }),
      ...(token && { Authorization: `Bearer ${token}` }),
    };
    const options = { method: 'POST', headers, body: JSON.stringify(body) };
    return (await fetch(`${server.origin}/v1/account/${path}`, options)).status;
  };

it('leaves strangers few guesses a day, and never makes the owner wait for them', async () => {
  const address = 'ana@exemple.fr';
  await register(ana, 'Ana', address);
  // Signs in with the right password before the guessing starts, so that the account knows the
  // number of her phone.
  const owner = from('203.0.113.1', 'the-number-of-her-phone');
  expect(await owner('login', { identifier: address, password: PASSWORD })).toBe(200);

  let checked = 0;
  const before = mails.length;
  const newPassword = 'un mot de passe choisi par un autre';
  // Forty rounds of twelve minutes make eight hours, well within one day. Starting at 10 keeps two
  // digits in each number, so every round has its own addresses.
  for (let round = 10; round < 50; round++) {
    timers.skip(12 * MINUTE);
    // Each time from another part of one network, and once from anywhere.
    const house = from(`2001:db8:1:1${round}::1`, `invented-number-${round}`);
    // 403 says that the password was compared and found wrong. Guesses turned away before that
    // have another status and aren't counted.
    if ((await house('login', { identifier: address, password: 'devine' })) === 403) checked++;
    for (const guesser of [house, from(`198.51.100.${round}`)]) {
      await guesser('forgot', { email: address });
      await guesser('reset', { email: address, code: '123456', password: newPassword });
    }
  }
  expect(checked).toBeLessThan(30);
  // Eighty requests for a code were made. With fewer than 30 mails and five guesses for each, the
  // chance stays at 145 in a million or less.
  const sent = mails.length - before;
  expect(sent, 'each is worth five guesses in a million').toBeLessThan(30);

  expect(await owner('forgot', { email: address })).toBe(200);
  // The server answers first and writes the mail in a `setImmediate` of its own. Without this wait
  // the newest mail could still be an older one.
  await new Promise(setImmediate);
  const [digits, second] = codesIn(mails.at(-1)!);
  const bring = (who: typeof owner, code: string) =>
    who('reset', { email: address, code, password: newPassword });
  // Shares the owner's network but has no number of a device, so even the right first code doesn't
  // help, and these six tries mustn't use up hers.
  const thief = from('203.0.113.1');
  for (let tries = 0; tries < 6; tries++) expect(await bring(thief, digits!)).not.toBe(200);
  expect(await bring(owner, digits!), 'so many have guessed that one code isn’t enough').toBe(400);
  expect(await bring(owner, second!)).toBe(200);
  expect(await owner('login', { identifier: address, password: newPassword })).toBe(200);
});

it('takes few guesses from those who try codes all over, and lets in whoever reads a mail', async () => {
  const password = 'un mot de passe choisi par un autre';
  const bring = (who: ReturnType<typeof from>, email: string, code: string) =>
    who('reset', { email, code, password });
  await register(ana, 'Ana', 'ana@exemple.fr');
  const [email, owner] = ['ana@exemple.fr', from('203.0.113.1', 'the-number-of-her-new-phone')];
  const thief = from('198.51.100.1');
  // Whoever asks, the mail goes to Ana's address. The test reads it in her place and hands on the
  // codes as it likes.
  const mailFor = async (who: typeof owner) => {
    expect(await who('forgot', { email })).toBe(200);
    await new Promise(setImmediate);
    return codesIn(mails.at(-1)!);
  };

  // Others may have asked in her place so often that hers is refused: she has got their mails.
  const [first, second] = await mailFor(thief);
  timers.skip(50 * MINUTE);
  // The elements are awaited from left to right, and that order matters: the first code is refused
  // but opens the way for the second.
  expect([await bring(owner, email, first!), await bring(owner, email, second!)]).toEqual([400, 200]);

  // 550 wrong guesses from 110 networks, five for each address, and none of them at Ana's. After
  // them even the right first code is refused, while both codes in order still let the owner in.
  for (let index = 0; index < 110; index++)
    for (let guess = 0; guess < 5; guess++)
      await bring(from(`198.51.100.${index}`), `player-${index}@exemple.fr`, '123456');
  const codes = await mailFor(thief);
  expect(await bring(thief, email, codes[0]!), 'a guess that would have been right').toBe(400);
  expect([await bring(owner, email, codes[0]!), await bring(owner, email, codes[1]!)]).toEqual([400, 200]);
});

it('sends few codes to an address with which accounts are made over and over', async () => {
  for (const name of ['Eva', 'Evi', 'Evo', 'Evu']) {
    const { account } = await register(await player(server.origin, name), name, 'victim@exemple.fr');
    for (let time = 0; time < 5; time++) {
      // A minute each time, so that the pause between two mails isn't what holds them back.
      // Unhindered, four accounts with one mail and five repetitions would make 24.
      timers.pass(MINUTE);
      await account.post('/v1/account/resend');
    }
    // Sets the address free; otherwise the next registration would be refused and `register` would
    // throw.
    await account.post('/v1/profile/delete', { confirm: 'SUPPRIMER', password: PASSWORD });
  }
  expect(mails.length).toBeLessThan(20);
  // Comes from another network, with a number of her own and Ana's guest session, and must get her
  // mail although the address has had so many.
  const owner = from('198.51.100.1', 'the-number-of-her-phone', ana.session.token);
  const passwords = { password: PASSWORD, confirmation: PASSWORD };
  const before = mails.length;
  await owner('register', { name: 'Ana', email: 'victim@exemple.fr', consent: true, ...passwords });
  expect(mails.length, 'its owner registers herself').toBe(before + 1);
});

it('sends no player’s codes to ever new addresses', async () => {
  const { account } = await register(ana, 'Ana');
  // Each address is new, so no limit for one address can help; only one for the player does.
  // Without it there would be 16 mails, counting that of the registration.
  for (let time = 0; time < 15; time++) {
    const change = { password: PASSWORD, newPassword: '', email: `stranger-${time}@exemple.fr` };
    await account.post('/v1/account/security', change);
  }
  expect(mails.length).toBeLessThan(12);
});

it('trusts no device only because somebody with a session says that it is one', async () => {
  const { data } = await register(ana, 'Ana', 'ana@exemple.fr');
  const attempt = (device: string, password: string) =>
    from('198.51.100.1', device)('login', { identifier: 'ana@exemple.fr', password });
  await attempt('the-number-of-her-phone', PASSWORD);
  // Ten wrong passwords from the same network, so that only a device the account knows still gets
  // in from there.
  for (let tries = 0; tries < 10; tries++) await attempt('the-number-of-a-stranger', 'devine');
  // Both numbers now come with a valid session. That must not make the invented one known: it gets
  // 429 even with the right password, while the phone that has signed in with it gets 200.
  for (const device of ['the-number-of-her-phone', 'the-number-that-is-invented']) {
    const headers = { Authorization: `Bearer ${data.token}`, 'X-KV-Installation': device };
    await fetch(`${server.origin}/v1/me`, { headers });
  }
  expect(await attempt('the-number-that-is-invented', PASSWORD)).toBe(429);
  expect(await attempt('the-number-of-her-phone', PASSWORD)).toBe(200);
});

it('gives a name and an address to one account, whatever accents and capitals say', async () => {
  const { account } = await register(ana, 'Élodie', 'elodie@exemple.fr');
  const other = await player(server.origin, 'elodie');
  const ask = async (who: TestPlayer, name: string, email: string) => {
    const { data } = await who.post<{ fields: Record<string, { available: boolean }> }>(
      '/v1/account/availability',
      { name, email },
    );
    return [data.fields.name.available, data.fields.email.available];
  };
  expect(await ask(other, 'ELODIE', 'Elodie@exemple.fr')).toEqual([false, false]);
  // What an account holds itself counts as free for it, or it couldn't keep its own name in a
  // form.
  expect(await ask(account, 'ELODIE', 'Elodie@exemple.fr')).toEqual([true, true]);
  await expect(register(other, 'elodie', 'b@exemple.fr')).rejects.toThrow('déjà pris');
  await expect(register(other, 'Bo', 'ELODIE@exemple.fr')).rejects.toThrow('déjà cette adresse');

  // The two refusals have left the guest as it was, so its token can still register.
  const bo = (await register(other, 'Bo')).account;
  const profile = { name: 'Elodie', avatar: 'toon-3', bio: 'Bonsoir' };
  const reply = await save(bo, { profile: { revision: 0, value: profile } });
  // The avatar and the bio are taken, but not the name: a profile can't bring in by the back door
  // a name that registration refuses.
  expect(reply.data.sections.profile!.value).toEqual({ ...profile, name: 'Bo' });
  const { code } = (await bo.post('/v1/rooms')).data;
  expect((await bo.get(`/v1/rooms/${code}/presence`)).data.members[0]).toMatchObject({
    name: 'Bo',
    avatar: 'toon-3',
  });
});

it('asks which choice to keep only when two devices have changed the same one', async () => {
  const { account: phone } = await register(ana, 'Ana');
  const felt = (colour: string, revision: number) => ({ salon: { revision, value: { felt: colour } } });
  expect((await save(phone, felt('green', 0))).data.sections.salon!.revision).toBe(1);
  // Based on revision 0 although 1 exists, but the value is the one already kept, so it is no
  // conflict.
  expect((await save(phone, felt('green', 0))).status, 'the reply got lost').toBe(200);

  const { device: laptop } = await signIn('ana@exemple.fr');
  const tutorial = { revision: 0, value: { step: 2 } };
  // Only `salon` is in conflict, yet `tutorial` isn't kept either: changes sent together are taken
  // together or not at all. Based on revision 1, both go through.
  const refused = await save(laptop, { ...felt('red', 0), tutorial });
  expect(refused).toMatchObject({ status: 409, data: { conflicts: ['salon'] } });
  expect(refused.data.sections, 'nothing was taken').toEqual(felt('green', 1));
  expect((await save(laptop, { ...felt('red', 1), tutorial })).status).toBe(200);

  await phone.post('/v1/account/verify', { code: codeIn(mails[0]) });
  const photo = 'x'.repeat(2_000_000);
  expect((await save(phone, { presets: { revision: 0, value: { photo } } })).status).toBe(200);
  expect((await save(await player(server.origin, 'Zoé'), {})).status, 'a guest has no copy').toBe(403);
});

it('finds the way back after a forgotten password, without saying who has an account', async () => {
  const { account } = await register(ana, 'Ana');
  const stranger = await player(server.origin, 'Zoé');
  // Gives back status and body together, so that the comparisons below cover all a stranger could
  // tell two answers apart by.
  const forgot = async (email: string) => {
    const { status, data } = await stranger.post('/v1/account/forgot', { email });
    return { status, data };
  };
  const known = await forgot('ana@exemple.fr');
  expect(known.status).toBe(200);
  expect(await forgot('nobody@exemple.fr')).toEqual(known);
  // Asked a second time, both still answer alike, though only one address has an account. The list
  // below shows that no further mail went out: one is from the registration, one from the first
  // request.
  expect(await forgot('ana@exemple.fr')).toEqual(await forgot('nobody@exemple.fr'));
  expect(mails.map(({ to }) => to)).toEqual(['Ana@exemple.fr', 'Ana@exemple.fr']);

  const digits = codeIn(mails[1]);
  const reset = (email: string, code: string) =>
    stranger.post('/v1/account/reset', { email, code, password: 'une autre nuit de cartes' });
  // A wrong code for a real account looks the same as a code for an address that nobody has.
  expect(await reset('ana@exemple.fr', wrong(digits))).toEqual(await reset('nobody@exemple.fr', digits));
  // Signs in with the old password while the reset is under way. Whichever comes first, that
  // device must have no session afterwards.
  const [done, late] = await Promise.all([reset('ana@exemple.fr', digits), signIn('ana@exemple.fr')]);
  expect(done.status).toBe(200);
  expect((await late.device.get('/v1/me')).status, 'whoever came in meanwhile is out again').toBe(401);
  expect((await account.get('/v1/me')).status, 'every device signs in again').toBe(401);
  expect((await signIn('ana@exemple.fr')).status).toBe(403);
  expect((await signIn('ana@exemple.fr', 'une autre nuit de cartes')).status).toBe(200);
});

it('changes password and address only for who knows the password', async () => {
  const { account } = await register(ana, 'Ana');
  const { device: other } = await signIn('ana@exemple.fr');
  // An empty field leaves that part as it is; `password` is the present one, which every change
  // needs.
  const change = (what: object, password = PASSWORD) =>
    account.post<Session>('/v1/account/security', { password, newPassword: '', email: '', ...what });
  expect((await change({ email: 'new@exemple.fr' }, 'un mauvais mot de passe')).status).toBe(403);
  expect((await change({ email: 'new@exemple.fr' })).status).toBe(200);
  const details = async (who: TestPlayer) => (await who.get<AccountDetails>('/v1/account')).data;
  // The old address stays in force until the code sent to the new one has been entered.
  expect(await details(account)).toMatchObject({ email: 'Ana@exemple.fr', pendingEmail: 'new@exemple.fr' });
  await account.post('/v1/account/verify', { code: codeIn(mails.at(-1)!), pending: true });
  expect(await details(account)).toMatchObject({ email: 'new@exemple.fr', pendingEmail: '' });

  const { data } = await change({ newPassword: 'une autre nuit de cartes' });
  expect((await other.get('/v1/me')).status).toBe(401);
  // The change has ended the sessions from before, so the account goes on with the one in the
  // answer.
  const renewed = await player(server.origin, '', data);
  expect((await renewed.get('/v1/me')).status).toBe(200);

  const leave = (password: string) => renewed.post('/v1/profile/delete', { confirm: 'SUPPRIMER', password });
  expect((await leave(PASSWORD)).status).toBe(403);
  expect((await leave('une autre nuit de cartes')).status).toBe(200);
  // A deleted account answers like a wrong password.
  expect((await signIn('new@exemple.fr', 'une autre nuit de cartes')).status).toBe(403);
});
