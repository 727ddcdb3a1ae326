// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import '../../core/boot';
import { installHub } from '../../core/hub';
import { initialState } from '../../core/initial-state';
import { currentSession } from '../../core/server';
import { state } from '../../core/state';
import { fill } from '../../kit/fill';
import { listenToControls } from '../../shell/controls';
import { accountEntryView } from './entry-view';
import './forms';

const SERVER = 'https://jeu.example';
const PASSWORD = 'une longue nuit de jeu';

it('tells why a registration was refused, also to somebody who gets a first session on the way', async () => {
  listenToControls();
  installHub({ render() {} });
  Object.assign(state, initialState({ data: {}, recovered: false }), { server: SERVER });
  // The registration route is not listed here, so its request gets the 503 whose text the form has
  // to show.
  const replies: Record<string, object> = {
    '/health': { service: 'Korvane' },
    '/v1/session': { id: 'awa', token: 't', recoveryToken: 'session.r' },
    '/v1/me': { id: 'awa', name: 'Joueur' },
    '/v1/account/availability': { fields: {} },
  };
  vi.stubGlobal('fetch', async (address: string) => {
    const reply = replies[address.slice(SERVER.length)];
    return reply ? Response.json(reply) : Response.json({ error: 'Revenez ce soir.' }, { status: 503 });
  });
  fill(document.body, accountEntryView({ mode: 'register' }));
  const form = document.querySelector('form')!;
  const typed = { name: 'Awa', email: 'awa@exemple.fr', password: PASSWORD, confirmation: PASSWORD };
  for (const [name, value] of Object.entries(typed))
    form.querySelector<HTMLInputElement>(`[name=${name}]`)!.value = value;
  // A dispatched event skips the browser's own validation, so the unticked consent box doesn't
  // hold the form back.
  form.dispatchEvent(new Event('submit', { bubbles: true, cancelable: true }));
  await vi.waitFor(() => expect(form.querySelector('[role=status]')!.textContent).toBe('Revenez ce soir.'));
  // The player has changed from nobody to `awa` during the request. Had `submit` counted that as a
  // change for a registration, it would have dropped the error and the text above would never
  // appear.
  expect(currentSession()?.id).toBe('awa');
  expect(form.querySelector<HTMLInputElement>('[name=password]')!.value, 'secrets are gone').toBe('');
});
