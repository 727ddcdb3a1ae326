// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type NamedRefusal, REFUSALS } from '../../../shared/protocol/refusals';
import { actionNamed } from '../../core/actions';
import { installHub } from '../../core/hub';
import { initialState } from '../../core/initial-state';
import type { Invitation } from '../../core/invitations';
import { ServerError } from '../../core/server-errors';
import { state } from '../../core/state';
import { closeModal, modal } from '../../shell/dialog';
import './answer-invitation';

const HOME = 'https://jeu.example';
const invitation: Invitation = { code: 'ABC123', server: HOME };
const run = async (action: string) => actionNamed(action)!(document.body);
const dialog = () => document.querySelector('#dialog')?.textContent;

/** What the server answers whoever wants to come in, and what it says of the room. */
let refusal: NamedRefusal;
let status: object;
let asked: string[];
/**
 * `vi.mock` is lifted above the imports, so the mock it hands out has to be made by `vi.hoisted`;
 * an ordinary constant would not be ready yet when the factory runs.
 */
const join = vi.hoisted(() => vi.fn());
vi.mock('./join-invitation', () => ({ joinInvitation: join }));

beforeEach(() => {
  vi.useFakeTimers();
  document.body.innerHTML = '<div id="app"></div><div id="modal-root"></div><div id="toast-root"></div>';
  asked = [];
  vi.stubGlobal('fetch', async (address: string, { method = 'GET' }: RequestInit = {}) => {
    asked.push(`${method} ${new URL(address).pathname}`);
    return Response.json(status);
  });
  installHub({ modal, render() {}, pending: async (_, task) => task() });
  const auths = { [HOME]: { id: 'me', token: 't' } };
  Object.assign(state, initialState({ data: {}, recovered: false }), { server: HOME, auths });
  state.online.pendingInvitation = invitation;
  // Closing the dialog before the throw means that a dialog found afterwards was opened again in
  // answer to the refusal, not left over from before.
  join.mockReset().mockImplementation(async () => {
    closeModal();
    throw new ServerError(REFUSALS[refusal], 409, { code: refusal });
  });
});
afterEach(() => {
  closeModal();
  vi.useRealTimers();
});

/**
 * Brings the window to the point where it waits: one join refused with `room-playing`, then ten
 * seconds of asking every two seconds. The status still says that a game is on, so the count of
 * joins stays at one.
 */
const waitForGame = async () => {
  refusal = 'room-playing';
  status = { canReturn: false, isPlaying: true };
  await run('view-invitation');
  await run('accept-invitation');
  await vi.advanceTimersByTimeAsync(10_000);
  expect(dialog()).toContain('vous entrerez à ce moment-là');
  expect(join).toHaveBeenCalledOnce();
};

it('says after the game that there is no place left, and waits no longer', async () => {
  await waitForGame();
  refusal = 'room-full';
  // The next question ends the wait and leads to a second join. `room-full` is no reason to wait,
  // so the window must drop its promise.
  status = { canReturn: false, isPlaying: false };
  await vi.advanceTimersByTimeAsync(10_000);
  expect(join).toHaveBeenCalledTimes(2);
  expect(dialog()).toContain(REFUSALS['room-full']);
  expect(dialog()).not.toContain('vous entrerez à ce moment-là');
});

it('makes nobody a member who has closed the window', async () => {
  await waitForGame();
  expect(new Set(asked)).toEqual(new Set(['GET /v1/rooms/ABC123/status']));
  // The status would now end the wait with another join, so only the closed window can be what
  // stops it.
  status = { canReturn: true, isPlaying: false };
  closeModal();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(join).toHaveBeenCalledOnce();
});

it('leads to the room that the window shows, though another link has come meanwhile', async () => {
  refusal = 'room-closed';
  await run('view-invitation');
  // The window keeps the invitation it was opened with; reading `pendingInvitation` again on
  // accept would join DEF456 under a text that names ABC123.
  state.online.pendingInvitation = { code: 'DEF456', server: HOME };
  await run('accept-invitation');
  expect(join).toHaveBeenCalledWith(invitation);
  expect(dialog()).toContain('Salon ABC123');
});
