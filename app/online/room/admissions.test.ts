// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import type { OwnRequest } from '../../../shared/protocol/discovery';
import '../../core/boot';
import { isPageHeld } from '../../core/hold-page';
import { state } from '../../core/state';
import { setRoute } from '../../core/whereabouts';
import { invitationNotice } from './invitation';

it('tells the player on any other page what becomes of a request, and no longer than it lasts', async () => {
  // Set before the import below, because the module starts its intervals on loading and they must
  // run on the fake clock.
  vi.useFakeTimers();
  // Imported here rather than at the top for the sake of those timers.
  const { updateAdmissionRequests } = await import('./admissions');
  document.body.innerHTML = '<main id="main-content"></main><div id="toast-root"></div>';
  const server = 'http://localhost:3000';
  Object.assign(state, { server, auths: { [server]: { id: 'awa', token: 'x', account: true } } });
  setRoute('home');
  // The deadline is fixed once, seven seconds ahead, and every answer below repeats it.
  const request = { id: 'r', roomName: 'Chez Léo', expiresAt: Date.now() + 7000 } as OwnRequest;
  // Gives one answer, lets three seconds pass and returns the toast, the button of the notice and
  // whether the page is held.
  const seen = async (answer: OwnRequest['state'], isTold?: boolean) => {
    vi.stubGlobal('fetch', async () => Response.json({ requests: [{ ...request, state: answer }], isTold }));
    await updateAdmissionRequests();
    await vi.advanceTimersByTimeAsync(3000);
    invitationNotice();
    const notice = document.querySelector('.invitation-notice button')?.textContent;
    return [document.querySelector('#toast-root')!.textContent!.replace(/\s/g, ' '), notice, isPageHeld()];
  };
  expect(await seen('pending'), 'the player has just asked').toEqual(['', undefined, true]);
  // Six seconds have passed by now, one less than the request lasts, so the page is still held.
  expect(await seen('accepted')).toEqual(['Votre place est réservée · Chez Léo', 'Rejoindre', true]);
  // An expired request no longer holds the page, and its notice is gone.
  expect(await seen('expired')).toEqual(['Demande expirée · Chez Léo', undefined, false]);
  // Time for the last toast to go, so that the empty text below proves that no new one came.
  await vi.advanceTimersByTimeAsync(5000);
  // The state is new, but the server marks it as already told, which keeps the toast away.
  expect(await seen('unavailable', true), 'the player knows that nothing comes of it').toEqual([
    '',
    undefined,
    false,
  ]);
});
