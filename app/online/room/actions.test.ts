// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { LOCAL_PLAYER, viewFor } from '../../../shared/game';
import { localGame } from '../../../shared/game/fixtures';
import type { Member, Room } from '../../../shared/protocol/room';
import { actionNamed } from '../../core/actions';
import '../../core/boot';
import { installHub } from '../../core/hub';
import { initialState } from '../../core/initial-state';
import { disconnectRoom } from '../../core/room-stream';
import { state } from '../../core/state';
import { closeModal, modal } from '../../shell/dialog';
import './actions';
import './member-actions';
import './member-dialogs';

const SERVER = 'https://jeu.example';
/**
 * A game seen by the local player, put into the room by the tests that need one under way.
 */
const game = viewFor(localGame({ hands: ['8c 9h', '4h 6h', '4d 6d'] }), LOCAL_PLAYER);
/**
 * The names carry markup so that a dialog which failed to escape them would show it.
 */
const members = [LOCAL_PLAYER, 'other'].map((id) => ({ id, name: `<i>${id}</i>` }) as Member);

let asked: string[];
const dialog = () => document.getElementById('modal-root')!;
/**
 * Looks the action up as a click would; an unregistered name fails here at once.
 */
const run = (action: string, control: HTMLElement = document.body) => actionNamed(action)!(control);

afterEach(disconnectRoom);
beforeEach(() => {
  asked = [];
  // Room messages are logged by their body, since they share one path and differ in content; other
  // requests are logged by path.
  vi.stubGlobal('fetch', async (address: string, { body }: RequestInit) => {
    const path = new URL(address).pathname;
    asked.push(path.endsWith('/message') ? String(body) : path);
    // The health reply names the service, and everything else is answered with the current room,
    // so that a join gets a room back.
    return path === '/health'
      ? Response.json({ service: 'Korvane' })
      : Response.json({ id: LOCAL_PLAYER, ...state.online.room });
  });
  document.body.innerHTML =
    '<div id="app"><input id="invite-code"></div><div id="modal-root"></div><div id="toast-root"></div>';
  // State is shared between the tests, so each starts from a fresh copy with a signed-in session
  // for the stubbed server.
  Object.assign(state, initialState({ data: {}, recovered: false }), {
    server: SERVER,
    auths: { [SERVER]: { id: LOCAL_PLAYER, token: 't', recoveryToken: 'session.t' } },
  });
  Object.assign(state.page, { mode: 'online' });
  Object.assign(state.online, {
    room: { code: 'AB12CD', serverTime: 1, hostId: LOCAL_PLAYER, members } as unknown as Room,
  });
  installHub({ render: vi.fn(), modal, closeModal, navigate: () => true });
});

// The first code is trimmed and put in capitals; the second is one character short; the third has
// a G, which is no hexadecimal digit.
it.each([
  [' ab12cd ', '/v1/rooms/AB12CD/join'],
  ['AB12C', undefined],
  ['AB12CG', undefined],
])('the code "%s" asks for %s', async (code, path) => {
  document.querySelector('input')!.value = code;
  const joined = run('join-room') as Promise<void>;
  if (!path) {
    await expect(joined).rejects.toThrow('Saisissez le code de 6 caractères du salon.');
    // A malformed code is refused before anything reaches the network.
    expect(asked).toEqual([]);
  } else {
    await joined;
    // Joining may ask for other things on the way, so only the presence of this path is checked.
    expect(asked).toContain(path);
  }
});

it('asks before the room of a running game is left', async () => {
  state.online.room!.game = game;
  await run('leave-room');
  expect(dialog().textContent).toContain('Quitter la table\u202f?');
  // Opening the question must not leave the room by itself.
  expect(asked).toEqual([]);
});

it('says that a player who leaves the room can’t come back before the tournament is over', async () => {
  // A game together with the lobby flag leads to the other wording, about the last round.
  Object.assign(state.online.room!, { game, inLobby: true });
  await run('leave-room');
  expect(dialog().textContent).toContain('vous ne pourrez revenir qu’après sa dernière manche');
  expect(asked).toEqual([]);
  await run('confirm-leave-room');
  expect(asked).toEqual([JSON.stringify({ type: 'leaveSalon' })]);

  // A player listed as finished loses nothing by leaving: no confirmation is run here, yet a
  // second request follows the first.
  state.online.room = { members, inLobby: true, game: { ...game, finishedIds: [LOCAL_PLAYER] } } as Room;
  await run('leave-room');
  expect(asked).toHaveLength(2);
});

it('lets the host send a member away, whatever the name', async () => {
  const control = document.createElement('button');
  // No member has this id, as when somebody left between drawing and click, so no dialog opens.
  control.dataset.playerId = 'gone';
  run('player-details', control);
  expect(dialog().childElementCount).toBe(0);

  control.dataset.playerId = 'other';
  run('player-details', control);
  // The button comes out of the dialog itself, so the player id must survive from one dialog to
  // the next.
  run('exclude-player', dialog().querySelector<HTMLElement>('[data-action="exclude-player"]')!);
  // The tags appear as text, which proves that the name was not parsed as markup.
  expect(dialog().querySelector('h2')!.textContent).toBe('Exclure <i>other</i>\u202f?');
  await run('confirm-exclude-player', dialog().querySelector<HTMLElement>('[data-action^="confirm"]')!);
  expect(asked).toEqual([JSON.stringify({ type: 'kick', targetId: 'other' })]);
  expect(dialog().childElementCount).toBe(0);
});
