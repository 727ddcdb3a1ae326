// @vitest-environment happy-dom

import { beforeEach, expect, it, vi } from 'vitest';
import { found } from '../../core/fixtures';
import { initialState } from '../../core/initial-state';
import { state } from '../../core/state';
import { fill } from '../../kit/fill';
import { listenToControls } from '../../shell/controls';
import { profileDetails } from './details';

// The forms are handled by listeners on the page, so they must be in place before the first
// submit.
listenToControls();

const SERVER = 'https://jeu.example';
let asked: string[];
let replies: Record<string, unknown>;

beforeEach(() => {
  Object.assign(state, initialState({ data: { profile: { name: 'Awa' } }, recovered: false }), {
    server: SERVER,
  });
  Object.assign(state.account, { profileView: 'edit' });
  asked = [];
  replies = {};
  vi.stubGlobal('fetch', async (address: string) => {
    const path = address.slice(SERVER.length);
    asked.push(path);
    // A path without a prepared reply gets an empty object, which the code reads as no objection
    // and no other name.
    return Response.json(replies[path] ?? {});
  });
});

/** What the form says after it was sent with these values, empty once it is closed. */
async function send(values: Record<string, string>): Promise<string> {
  document.body.replaceChildren();
  fill(document.body, profileDetails());
  const form = document.querySelector('form')!;
  for (const [name, value] of Object.entries(values))
    form.querySelector<HTMLInputElement>(`[name=${name}]`)!.value = value;
  form.dispatchEvent(new Event('submit', { bubbles: true, cancelable: true }));
  // The save runs on after the event returns; this short real wait lets the stubbed requests
  // finish.
  await new Promise((later) => setTimeout(later, 20));
  return state.account.profileView === 'overview' ? '' : form.querySelector('[role=status]')!.textContent!;
}

const TOO_SHORT = 'Choisissez un pseudo d’au moins deux caractères.';

// The length counts after cleaning: '<L>' and '< L >' both come down to one letter and are
// refused, while thirty characters are cut to 24.
it.each([
  [' <Lé> ', 'Lé', ''],
  ['<L>', 'Awa', TOO_SHORT],
  ['< L >', 'Awa', TOO_SHORT],
  ['abcdefghijklmnopqrstuvwxyz1234', 'abcdefghijklmnopqrstuvwx', ''],
])('makes a public name of "%s"', async (typed, name, sentence) => {
  // The leading space shows that trimming comes before cutting: the other way round only 159
  // letters would be left of the 160.
  expect(await send({ name: typed, bio: ` ${'a'.repeat(170)}` })).toBe(sentence);
  expect(state.profile.name).toBe(name);
  if (!sentence) expect(state.profile).toMatchObject({ bio: 'a'.repeat(160), languages: 'Français' });
  expect(asked, 'a guest’s profile is published after the save').toEqual([]);
});

it('asks the server about a new name of an account, and about nothing else', async () => {
  found.auths[SERVER] = { id: 'me', token: 'secret', account: true };
  // The name is still 'Awa', so even an account saves its new presentation without a request.
  expect(await send({ bio: 'Bonsoir' })).toBe('');
  expect(asked).toEqual([]);

  // The save before closed the form, and `send` reads the view 'overview' as success, so it has to
  // be opened again.
  state.account.profileView = 'edit';
  replies['/v1/account/availability'] = { fields: { name: { available: false, message: 'Déjà pris.' } } };
  expect(await send({ name: 'Léo', bio: 'Salut' })).toBe('Déjà pris.');
  expect(state.profile).toMatchObject({ name: 'Awa', bio: 'Bonsoir' });

  replies = {
    '/v1/account/availability': { fields: {} },
    // The getter runs when the name is posted, between the question and the save. The save must
    // then keep the new avatar and take the server's 'Léo 2' over the typed 'Léo'.
    get '/v1/profile'() {
      // What another device has changed arrives in the meantime.
      found.profile = { ...state.profile, avatar: 'rose' };
      return { name: 'Léo 2' };
    },
  };
  expect(await send({ name: 'Léo' })).toBe('');
  expect(state.profile).toMatchObject({ name: 'Léo 2', avatar: 'rose' });
});
