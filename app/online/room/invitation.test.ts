// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import type { Room } from '../../../shared/protocol/room';
import { actionNamed } from '../../core/actions';
import { installHub } from '../../core/hub';
import { initialState } from '../../core/initial-state';
import { state } from '../../core/state';
import { invitationNotice, receiveInvitation } from './invitation';
import './share-invitation';

/**
 * Actions are found by name in the registry that the imported modules fill on loading, which is
 * why share-invitation is imported without a binding.
 */
const run = async (action: string) => actionNamed(action)!(document.body);
const toasted = () => document.querySelector('#toast-root')!.textContent;
/**
 * One mock serves all the tests and keeps its calls, so they read lastCall, the dialog opened most
 * recently.
 */
const modal = vi.fn();

// Each test starts in room ABC123 on jeu.example with no invitation pending. The room is put in
// after the reset, which would otherwise replace it.
beforeEach(() => {
  document.body.innerHTML = '<div id="toast-root"></div>';
  installHub({ modal, render() {} });
  Object.assign(state, initialState({ data: {}, recovered: false }), { server: 'https://jeu.example' });
  Object.assign(state.online, { room: { code: 'ABC123' } as Room });
});

test('a newer invitation replaces the older, a broken one does not', () => {
  receiveInvitation('https://jeu.example/?join=abc123');
  receiveInvitation('korvane://join?server=https://autre.example&room=DEF456');
  const held = { code: 'DEF456', server: 'https://autre.example' };
  expect(state.online.pendingInvitation).toEqual(held);
  // Parsing throws before anything is assigned, so the invitation held until then survives and
  // only the toast appears.
  receiveInvitation('https://jeu.example/?join=bonjour');
  expect(toasted()).toBe('Le code de cette invitation est invalide.');
  expect(state.online.pendingInvitation).toEqual(held);
});

test('the link of the room that the player is in asks nothing', () => {
  // Without this element invitationNotice returns early, and the first expectation would hold for
  // the wrong reason.
  document.body.innerHTML += '<main id="main-content"></main>';
  const notice = () => document.querySelector('.invitation-notice b')?.textContent;
  receiveInvitation('https://jeu.example/?join=ABC123');
  invitationNotice();
  expect(notice()).toBeUndefined();
  // The code is the same but the server isn't. Both must match before an invitation counts as the
  // player's own room, so this one is shown.
  receiveInvitation('https://autre.example/?join=ABC123');
  invitationNotice();
  expect(notice()).toBe('Invitation au salon ABC123');
});

test('over the table, which stays in the page, the notice follows the invitation', async () => {
  document.body.innerHTML += '<main id="main-content"></main>';
  const notices = () => Array.from(document.querySelectorAll('.invitation-notice b'), (b) => b.textContent);
  // The second pass finds the notice of the first still in the page. Its data-invitation differs,
  // so it must be replaced, not joined by another.
  for (const code of ['AAA111', 'BBB222']) {
    receiveInvitation(`https://autre.example/?join=${code}`);
    invitationNotice();
    expect(notices()).toEqual([`Invitation au salon ${code}`]);
  }
  // Dismissing only clears the invitation here, since render does nothing in these tests; the next
  // invitationNotice takes the old notice away.
  await run('dismiss-invitation');
  invitationNotice();
  expect(notices()).toEqual([]);
});

test('a friend on the same network gets an address that a phone can open', async () => {
  document.body.innerHTML += '<meta name="korvane-game-server" content="http://192.168.1.20:8080">';
  // The player is connected to the page's own origin, yet the link must carry the address from the
  // meta element. It also carries inviteCode, FED321, in place of the room's code ABC123.
  state.server = location.origin;
  state.online.room!.inviteCode = 'FED321';
  await run('invite-friends');
  const dialog = String(modal.mock.lastCall![1]);
  expect(dialog).toContain('value="http://192.168.1.20:8080/?join=FED321"');
  expect(dialog).toContain('<svg');
});

test('the room of a machine at home can’t be shared', async () => {
  state.server = 'http://127.0.0.1:8080';
  // The dialog still opens and explains itself, whereas copying and sharing reject with the
  // reason.
  await run('invite-friends');
  expect(String(modal.mock.lastCall![1])).toContain('Cette connexion USB est réservée aux essais.');
  const refusal = 'Configurez le serveur public HTTPS pour partager cette invitation.';
  await expect(run('copy-invitation')).rejects.toThrow(refusal);
  await expect(run('share-invitation')).rejects.toThrow(refusal);
});

// Browsers report a share sheet that the user closes as AbortError, which is no failure. Other
// errors must reach the caller.
test.each([
  ['AbortError', true],
  ['NotAllowedError', false],
])('a share sheet that ends with %s is silent: %s', async (name, isSilent) => {
  const share = vi.fn().mockRejectedValue(new DOMException('Refusé', name));
  vi.stubGlobal('navigator', { share });
  // The promise is kept without awaiting it, so that either outcome can be checked below.
  const shared = run('share-invitation');
  if (isSilent) await shared;
  else await expect(shared).rejects.toThrow('Refusé');
  expect(share).toHaveBeenCalledWith({
    title: 'Korvane',
    text: 'Rejoins ma table',
    url: 'https://jeu.example/?join=ABC123',
  });
  vi.unstubAllGlobals();
});
