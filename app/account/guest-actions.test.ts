// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createGameServer, type GameServer } from '../../server/app';
import type { Room } from '../../shared/protocol/room';
import { actionNamed } from '../core/actions';
import '../core/boot';
import { installHub } from '../core/hub';
import { initialState } from '../core/initial-state';
import { session } from '../core/session';
import { state } from '../core/state';
import { setRoute } from '../core/whereabouts';
import { closeModal, modal } from '../shell/dialog';
import './guest-actions';
import { publishGuestProfile } from './profile/publish';

const ORIGIN = 'http://localhost:3000';
/** One pixel. */
const PHOTO = 'data:image/webp;base64,UklGRhoAAABXRUJQVlA4TA0AAAAvAAAAEAcQERGIiP4HAA==';
let game: GameServer;
let asked: string[];

/**
 * Hands back what the handler returns, so a test can await it or expect its refusal. An action
 * that nobody has registered fails at the call.
 */
const run = (action: string) => actionNamed(action)!(document.body);
const dialog = () => document.getElementById('modal-root')!;
const type = (text: string) => {
  dialog().querySelector('input')!.value = text;
};
/** Another page, on a device that nobody has played on. */
const freshDevice = (name: string) =>
  Object.assign(state, initialState({ data: { profile: { name } }, recovered: false }), { server: ORIGIN });

beforeEach(() => {
  // A new server with its data in memory for each test, so no guest of one test is known in the
  // next.
  game = createGameServer({ data: ':memory:' });
  asked = [];
  vi.stubGlobal('fetch', (address: string, { method, headers, body }: RequestInit) => {
    asked.push(address.slice(ORIGIN.length));
    return game.api.request(address, { method, headers, body });
  });
  document.body.innerHTML =
    '<div id="app"></div><div id="modal-root"></div><div id="toast-root"></div><div id="network-status"></div>';
  installHub({
    render: vi.fn(),
    modal,
    closeModal,
    navigate: (route) => {
      setRoute(route);
      return true;
    },
  });
  freshDevice('Maud');
});
afterEach(() => game.close());

it('brings a guest to another device by their code', async () => {
  const { id } = await session();
  const profile = { name: 'Maud', avatar: 'photo', avatarPhoto: PHOTO, bio: 'Bonsoir', languages: 'Breton' };
  Object.assign(state.profile, profile);
  await publishGuestProfile();
  await run('show-recovery');
  const code = dialog().querySelector('code')!.textContent!;

  freshDevice('Joueur');
  const { id: other } = await session();
  run('restore-profile');
  // 19 characters are one short of the least that restoreProfile accepts, so it refuses by itself
  // and `asked` stays empty.
  type(code.slice(0, 19));
  asked = [];
  await expect(run('confirm-restore-profile')).rejects.toThrow('Ce code semble incomplet.');
  expect(asked).toEqual([]);
  // This one has the right length and gets as far as the server, which turns it down. The session
  // of the other guest must then be back in place.
  type(`${code.slice(0, -4)}xxxx`);
  await expect(run('confirm-restore-profile')).rejects.toThrow();
  expect(state.auths[ORIGIN]!.id, 'a wrong code changes nothing').toBe(other);

  // The spaces are trimmed before the length is checked.
  type(` ${code} `);
  state.online.room = { code: 'ABC123', serverTime: 1 } as Room;
  await run('confirm-restore-profile');
  expect(state.online.room, 'the room of the player before').toBeUndefined();
  expect(state.auths[ORIGIN]!.id).toBe(id);
  expect(state.profile).toEqual(profile);
  expect(dialog().childElementCount).toBe(0);
});

it('brings a guest back by their code where the server tells no more than the name', async () => {
  const { id, recoveryToken } = await session();
  const { fetch } = globalThis;
  // Wraps the stub from beforeEach and answers 404 to the reading of the profile alone, so the
  // name has to come from '/v1/me'.
  vi.stubGlobal('fetch', (address: string, request: RequestInit) =>
    request.method === 'GET' && address.endsWith('/v1/profile')
      ? Promise.resolve(Response.json({ error: 'Adresse introuvable.' }, { status: 404 }))
      : fetch(address, request),
  );
  freshDevice('Joueur');
  run('restore-profile');
  type(recoveryToken!);
  await run('confirm-restore-profile');
  expect(state.auths[ORIGIN]!.id).toBe(id);
  expect(state.profile.name).toBe('Maud');
});

it('exchanges the code, and deletes the profile only when asked to in writing', async () => {
  const { id, token } = await session();
  await run('confirm-rotate-code');
  const renewed = state.auths[ORIGIN]!;
  expect(renewed.id).toBe(id);
  expect(renewed.token).not.toBe(token);

  run('delete-profile');
  // The client sends the word as it was typed; the refusal comes from the server, and the session
  // must still be the very same object afterwards.
  type('oui');
  await expect(run('confirm-delete-profile')).rejects.toThrow();
  expect(state.auths[ORIGIN]).toBe(renewed);
  type('SUPPRIMER');
  await run('confirm-delete-profile');
  expect(state.auths).toEqual({});
  expect(state.profile, 'the next guest must not bring it back').toEqual({ name: 'Joueur', avatar: 'gold' });
  expect(state.page.route).toBe('profile');
});

it.each([
  ['rotate-code', 'security'],
  ['delete-profile', 'login'],
])('leaves %s of an account to its own screen', async (action, mode) => {
  await session();
  // Marking the guest's session as an account is enough, since the actions look at this flag when
  // they run.
  state.auths[ORIGIN]!.account = true;
  await run(action);
  expect(state).toMatchObject({ page: { route: 'account' }, account: { accountMode: mode } });
  expect(dialog().childElementCount).toBe(0);
});
