// @vitest-environment happy-dom

import { expect, it, onTestFinished, vi } from 'vitest';
import { createGameServer } from '../../../server/app';
import type { SectionName } from '../../../shared/protocol/account';
import type { Session } from '../../../shared/protocol/session';
import { found } from '../../core/fixtures';
import '../../core/boot';
import { api } from '../../core/api';
import { installHub } from '../../core/hub';
import { initialState } from '../../core/initial-state';
import { currentSession } from '../../core/server';
import { session } from '../../core/session';
import { state } from '../../core/state';
import { authenticate, logout } from '../sign-in/session';
import { accountBackup, guestBackup } from './backups';
import { chooseAccountData, pullAccount, syncAccount } from './sync';

const ORIGIN = 'http://localhost:3000';
const PASSWORD = 'une longue nuit de jeu';

/** A device that has just registered an account, and another one of the same player. */
async function twoDevices() {
  // Each call builds its own server with its data in memory, so accounts and revisions from one
  // test can't reach the next.
  const game = createGameServer({ data: ':memory:' });
  onTestFinished(() => void game.close());
  const line = { losesReplies: false };
  vi.stubGlobal('fetch', async (address: string, { method, headers, body }: RequestInit) => {
    const reply = await game.api.request(address, { method, headers, body });
    // The server has already handled the request here: whatever it stored stays stored, and only
    // the answer goes missing. Reads still get theirs, so a device can look without learning what
    // became of its upload.
    if (line.losesReplies && method === 'POST') throw new Error('lost');
    return reply;
  });
  document.body.innerHTML = '<div id="toast-root"></div>';
  installHub({ render() {} });
  localStorage.clear();
  // Damaged copies must keep nobody out.
  localStorage.setItem('korvane.account-backups.v1', '[null, {"owner": "guest"}]');
  const data = { profile: { name: 'Ana', avatar: 'gold' } };
  Object.assign(state, initialState({ data, recovered: false }), { server: ORIGIN });
  const registers = (name: string) =>
    authenticate('register', {
      ...{ name, email: `${name}@exemple.fr`, consent: true },
      ...{ password: PASSWORD, confirmation: PASSWORD },
    });
  await registers('Ana');

  // Speaks with the server directly, past the stubbed fetch, so lost replies don't touch it and
  // this device's state learns nothing of it. The token is that of the current session, which
  // makes the writer the same player.
  const changesElsewhere = async (name: SectionName, change: object) => {
    const headers = { Authorization: `Bearer ${currentSession()!.token}` };
    const held = await (await game.api.request('/v1/sync', { headers })).json();
    const { revision, value } = held.sections[name];
    // The change is laid over the value just read, so the section's other fields survive. A field
    // given as undefined drops out in JSON.stringify and is thus removed from the account.
    const changes = { [name]: { revision, value: { ...value, ...change } } };
    await game.api.request('/v1/sync', { method: 'POST', headers, body: JSON.stringify({ changes }) });
  };
  const writesElsewhere = (bio: string) => changesElsewhere('profile', { bio });
  const writes = async (bio: string) => {
    found.profile.bio = bio;
    await syncAccount();
  };
  return { line, registers, writes, writesElsewhere, changesElsewhere };
}

it('takes what another device writes, also when this one had once sent the same in vain', async () => {
  const { line, writes, writesElsewhere } = await twoDevices();
  line.losesReplies = true;
  await writes('Bonsoir');
  expect(state.cloud?.status).toBe('offline');
  line.losesReplies = false;
  // The upload of "Bonsoir" was written down as unanswered, so this pull sends it again under the
  // same id and settles it. Were it still open later, the same text from the other device could
  // pass for this one's own.
  await pullAccount();
  await writes('Bonne nuit');
  await writesElsewhere('Bonsoir');
  await pullAccount();
  expect(state.profile.bio).toBe('Bonsoir');
});

it('asks nothing about its own changes, however many answers get lost', async () => {
  const { line, writes } = await twoDevices();
  line.losesReplies = true;
  await writes('Bonjour');
  // This sends "Bonjour" a second time, since an unanswered upload goes before newer choices. Once
  // the pull gets its answer, "Bonjour" is the base, "Bonsoir" the only change since, and a
  // further round sends that without a question.
  await writes('Bonsoir');
  line.losesReplies = false;
  await pullAccount();
  await vi.waitFor(() => expect(state.cloud?.status).toBe('synced'));
  expect((await api('/v1/sync')).sections).toMatchObject({
    profile: { value: { bio: 'Bonsoir' } },
  });
});

it('leaves the settings of an earlier and of a later version alone', async () => {
  const { changesElsewhere } = await twoDevices();
  // Without mascot the value looks like one from an earlier version, with confetti like one from a
  // later. The comparison fills the first from the defaults and ignores the second, so neither
  // counts as a change made here.
  await changesElsewhere('preferences', { mascot: undefined, confetti: 'gold', volume: 0.5 });
  await pullAccount();
  await syncAccount();
  expect([state.cloud?.status, state.settings.volume]).toEqual(['synced', 0.5]);
  const saved = async () => (await api('/v1/sync')).sections.preferences!;
  // Revision 2 is the write from elsewhere; an upload by syncAccount would have moved it on.
  expect((await saved()).revision, 'nobody has changed anything here').toBe(2);
  // A real change does send the section, and valueToSend lays it over the saved value: volume
  // becomes 0.4 while confetti, which this version doesn't use, stays.
  found.settings.volume = 0.4;
  await syncAccount();
  expect((await saved()).value).toMatchObject({ volume: 0.4, confetti: 'gold' });

  // On a device that has just been signed in, nobody has chosen anything yet.
  Object.assign(state, initialState({ data: {}, recovered: false }), { server: ORIGIN, auths: state.auths });
  // A volume of 0.4 and a name would count as the player's own choices, but they equal what the
  // account holds. A question needs both a difference and something to protect.
  found.settings.volume = 0.4;
  found.profile = { name: 'Ana', avatar: 'gold' } as typeof found.profile;
  await pullAccount();
  expect(state.cloud?.status).toBe('synced');
});

it('asks once, however long the question stands', async () => {
  const { writes, writesElsewhere } = await twoDevices();
  await writesElsewhere('De l’ordinateur');
  // The account has moved on since the last agreement, so the upload is refused and the server's
  // copy comes back. Both sides have changed the bio, which leaves a conflict.
  await writes('Du téléphone');
  expect(state.cloud?.status).toBe('conflict');
  await writesElsewhere('Encore de l’ordinateur');
  // While a question stands, a pull only replaces the remote copy. The choice then builds on the
  // newest revision; with the older one, its upload would be refused and the player asked again.
  await pullAccount();
  await chooseAccountData(true);
  expect(state.cloud?.status).toBe('synced');
  expect((await api('/v1/sync')).sections).toMatchObject({
    profile: { value: { bio: 'Du téléphone' } },
  });
});

it('puts together what two devices have saved, and asks only about what both have changed', async () => {
  const { changesElsewhere } = await twoDevices();
  const preset = (name: string) => ({ name });
  const saved = async () => {
    const { presets, preferences } = (await api('/v1/sync')).sections;
    return { ...presets!.value, ...preferences!.value };
  };
  for (const round of [1, 2, 3]) {
    await changesElsewhere('presets', { rulesets: [preset(`Noël ${round}`), ...state.rulePresets] });
    await changesElsewhere('preferences', { volume: round / 10 });
    found.rulePresets = [preset(`Été ${round}`), ...state.rulePresets];
    // Sound changes here and volume elsewhere: one section, two fields, so they are merged without
    // a question.
    found.settings.sound = !found.settings.sound;
    // One call takes two rounds: the first upload is refused and merged with the reply, the second
    // sends the result. In round 1 that is Été 1 before Noël 1, with volume 0.1.
    await syncAccount();
    expect(state.cloud?.status).toBe('synced');
    const rulesets = [preset(`Été ${round}`), preset(`Noël ${round}`)];
    expect(state).toMatchObject({ rulePresets: rulesets, settings: { volume: round / 10 } });
    expect(await saved()).toMatchObject({ rulesets, volume: round / 10, sound: state.settings.sound });
    // Both sides had agreed on these presets, so emptying the list is a change of its own and must
    // not bring them back.
    found.rulePresets = [];
    await syncAccount();
    expect((await saved()).rulesets).toEqual([]);
  }

  // The volumes differ on purpose. The first pass ends with 0.9 agreed, so in the second 0.8 here
  // and 0.1 elsewhere are both changes; 0.9 again would be none, and 0.1 would be taken unasked.
  for (const [local, volume] of [
    [true, 0.9],
    [false, 0.8],
  ] as const) {
    await changesElsewhere('presets', { rulesets: [preset('Noël')] });
    await changesElsewhere('preferences', { volume: 0.1 });
    found.rulePresets = [preset('Été')];
    found.settings.volume = volume;
    await syncAccount();
    expect(state.cloud?.status).toBe('conflict');
    await chooseAccountData(local);
    expect(state.cloud?.status).toBe('synced');
    expect(state.settings.volume).toBe(local ? volume : 0.1);
    // The presets had been merged without a clash before the question was answered. Taking the
    // account's data replaces them all the same, so Été goes.
    expect(state.rulePresets).toEqual(local ? [preset('Été'), preset('Noël')] : [preset('Noël')]);
    expect(await saved()).toMatchObject({ rulesets: state.rulePresets, volume: state.settings.volume });
    expect(accountBackup()!.values.preferences.volume, 'what is given up is kept').toBe(volume);
    found.rulePresets = [];
    await syncAccount();
  }
});

it('says once when the account has no room for what was saved', async () => {
  await twoDevices();
  found.salonPresets = [{ name: 'Trop grand', salon: 'x'.repeat(2_100_000) }];
  const messages = document.getElementById('toast-root')!;
  await syncAccount();
  expect(messages.textContent).toContain('prennent trop de place');
  messages.replaceChildren();
  // The refused upload was forgotten, so this is a new attempt and fails too. The choices are
  // those that failed before, which keeps the message from appearing twice.
  await syncAccount();
  expect([state.cloud?.status, messages.textContent]).toEqual(['offline', '']);
});

it('asks nothing when another tab has sent something while this one was listening', async () => {
  const { writesElsewhere } = await twoDevices();
  const pull = pullAccount();
  await writesElsewhere('D’un autre onglet');
  await pull;
  const { sections } = await api('/v1/sync');
  // Answers with an older profile revision than the account has by now. Compared with the newer
  // agreement, that would be a conflict over an older remote copy.
  const late = vi.fn(async () =>
    Response.json({ sections: { ...sections, profile: { revision: 1, value: {} } } }),
  );
  const { fetch } = globalThis;
  vi.stubGlobal('fetch', async () => {
    // Plays the other tab: the agreement changes between request and answer. The revisions noted
    // before the request no longer match, so the late reply is dropped.
    found.cloud = { ...state.cloud!, sections };
    return late();
  });
  await pullAccount();
  vi.stubGlobal('fetch', fetch);
  expect(late).toHaveBeenCalled();
  expect(state.cloud?.status).toBe('synced');
});

it('keeps the guest’s own copy when an account that has ended gives way to a new one', async () => {
  const { line, registers } = await twoDevices();
  const guest = guestBackup();
  found.profile.bio = 'Du compte';
  const ended = currentSession() as Session;
  Object.assign(ended, { expired: true, revoked: true });
  found.entitlements = ['bought'];
  await expect(registers('Ana'), 'the name is taken').rejects.toThrow('déjà pris');
  line.losesReplies = true;
  await expect(registers('Bea')).rejects.toThrow();
  const { profile, entitlements } = state;
  // Neither failed attempt may have changed anything: the ended session, its profile and its
  // entitlements are all still there.
  expect([currentSession(), profile.bio, entitlements]).toEqual([ended, 'Du compte', ['bought']]);
  line.losesReplies = false;
  await registers('Bea');
  await session();
  expect(currentSession()?.id).not.toBe(ended.id);
  expect(guestBackup()).toEqual(guest);
});

it('leaves nothing of an account to the next guest when the former guest’s copy is lost', async () => {
  await twoDevices();
  found.rulePresets = [{ name: 'Du compte' }];
  Object.assign(state.settings, { volume: 0.1 });
  // The preset has to reach the server before the sign-out, or the sign-in at the end would have
  // nothing to bring back.
  await syncAccount();
  // Without the guest's copy, signing out has to fall back on the defaults rather than leave the
  // account's values standing.
  localStorage.removeItem('korvane.account-backups.v1');
  await logout();
  expect(state).toMatchObject({ rulePresets: [], settings: { volume: 0.75 }, profile: { name: 'Joueur' } });
  await authenticate('login', { identifier: 'Ana@exemple.fr', password: PASSWORD, consent: false });
  expect(state).toMatchObject({ rulePresets: [{ name: 'Du compte' }], cloud: { status: 'synced' } });
});

it('leads out of an account that has ended, also without a connection', async () => {
  await twoDevices();
  found.profile.bio = 'Du compte';
  Object.assign(currentSession() as Session, { expired: true, revoked: true });
  // Every request fails from here on, so signing out can't depend on an answer.
  vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')));
  await logout();
  expect([currentSession(), state.profile.bio]).toEqual([undefined, undefined]);
});

it('asks before a guest’s choices replace those of the account that was made on this device', async () => {
  const { writes } = await twoDevices();
  await writes('Du compte');
  await logout();
  found.profile.bio = 'De l’invité';
  await authenticate('login', { identifier: 'Ana@exemple.fr', password: PASSWORD, consent: false });
  // The guest's bio differs from the account's and is worth protecting. Until the player chooses,
  // nothing is uploaded, so the server still holds "Du compte".
  expect(state.cloud?.status).toBe('choose');
  expect((await api('/v1/sync')).sections).toMatchObject({
    profile: { value: { bio: 'Du compte' } },
  });
});

it('keeps a guest who registers in the room where the others wait', async () => {
  const { registers } = await twoDevices();
  await logout();
  await session();
  const room = await api('/v1/rooms', 'POST', {});
  Object.assign(state.online, { room });
  Object.assign(state.page, { mode: 'online' });
  await registers('Bea');
  expect([state.online.room?.code, state.page.mode]).toEqual([room.code, 'online']);
  // The server is asked as well, since the room in the local state would look the same if the seat
  // had stayed with the guest.
  expect((await api(`/v1/rooms/${room.code}/presence`)).hostId).toBe(currentSession()?.id);
  await logout();
  expect([state.online.room, state.page.mode]).toEqual([undefined, 'offline']);
});

it('takes a guest who signs in to another account out of the room where the others wait', async () => {
  await twoDevices();
  const { code } = await api('/v1/rooms', 'POST', {});
  await logout();
  await session();
  state.online.room = await api(`/v1/rooms/${code}/join`, 'POST', {});
  expect(state.online.room.members).toHaveLength(2);
  await authenticate('login', { identifier: 'Ana@exemple.fr', password: PASSWORD, consent: false });
  // The guest's seat may be given up only after the sign-in has resolved, so the member list is
  // polled. Of the two members, only the account's own remains.
  await vi.waitFor(async () => {
    const { members } = await api(`/v1/rooms/${code}/presence`);
    expect(members.map(({ id }) => id)).toEqual([currentSession()!.id]);
  });
});

it('asks nothing of somebody who signs in again, unless both copies have changed since', async () => {
  const { writes, writesElsewhere } = await twoDevices();
  const signsInAgain = async () => {
    Object.assign(currentSession() as Session, { expired: true, revoked: true });
    await authenticate('login', { identifier: 'Ana@exemple.fr', password: PASSWORD, consent: false });
    return state.cloud?.status;
  };
  await writes('Bonjour');
  await writesElsewhere('Bonsoir');
  // Only the account has moved since "Bonjour" was agreed on, so its text is taken. In the next
  // step only this device has, and its text wins.
  expect([await signsInAgain(), state.profile.bio]).toEqual(['synced', 'Bonsoir']);
  found.profile.bio = 'Bonne nuit';
  expect([await signsInAgain(), state.profile.bio]).toEqual(['synced', 'Bonne nuit']);
  await writesElsewhere('De l’ordinateur');
  found.profile.bio = 'Du téléphone';
  expect(await signsInAgain()).toBe('conflict');
  expect(await signsInAgain(), 'the question is still open').toBe('choose');
});
