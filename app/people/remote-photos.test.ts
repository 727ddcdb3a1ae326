// @vitest-environment happy-dom

import { beforeEach, expect, it, vi } from 'vitest';
import { emit } from '../core/events';
import { found } from '../core/fixtures';
import { initialState } from '../core/initial-state';
import { state } from '../core/state';
import { html } from '../kit';
import { fill } from '../kit/fill';
import { profileAvatar } from './avatar';
import { syncRemoteAvatars } from './remote-photos';

const SERVER = 'https://jeu.example';
/**
 * Gives a valid id of 32 hexadecimal digits: 1 becomes 31 zeros and a 1.
 */
const person = (number: number) => number.toString(16).padStart(32, '0');
const webp = (bytes = 10, type = 'image/webp') =>
  new Response(new Uint8Array(bytes), { headers: { 'Content-Type': type } });

let asked: string[];
let answer: () => Response | Promise<Response>;
const released = vi.fn();

beforeEach(() => {
  Object.assign(state, initialState({ data: {}, recovered: false }), { server: SERVER });
  found.auths[SERVER] = { id: 'me', token: 'secret' };
  // The photo cache belongs to the module and outlives a test; this event empties it. It comes
  // before mockReset because emptying releases addresses, which would otherwise count in the next
  // test.
  emit('korvane-account-changed');
  released.mockReset();
  asked = [];
  answer = () => webp();
  let photos = 0;
  vi.stubGlobal('fetch', (address: string, { headers }: RequestInit) => {
    expect(headers).toEqual({ Authorization: 'Bearer secret' });
    asked.push(address);
    return Promise.resolve(answer());
  });
  // Numbers the addresses from 1 in each test, so an expected blob:2 also says that this was the
  // second photo stored.
  Object.assign(URL, { createObjectURL: () => `blob:${++photos}`, revokeObjectURL: released });
});

/** What the portraits of these players show once everything asked for has arrived. */
async function see(ids: readonly string[], revision = '1'): Promise<(string | null)[]> {
  const portraits = ids.map((id) =>
    profileAvatar({ id, name: 'Léo', avatar: 'photo', avatarRevision: revision }, '', 'remote'),
  );
  fill(document.body, html`${portraits}`);
  syncRemoteAvatars();
  // Downloads run unawaited, so the test gives them a moment to finish.
  await new Promise((later) => setTimeout(later, 20));
  // Initials are a span without src, so they show up as null.
  return Array.from(document.querySelectorAll('.profile-avatar'), (portrait) =>
    portrait.firstElementChild!.getAttribute('src'),
  );
}

// Two places share one key and thus one request. A new revision and another session id each make a
// new key, which leads to blob:2 and blob:3.
it('fetches a photo once for all its places, and again for a new one or another player of this device', async () => {
  expect(await see([person(1), person(1)])).toEqual(['blob:1', 'blob:1']);
  expect(await see([person(1)])).toEqual(['blob:1']);
  expect(asked).toEqual([`${SERVER}/v1/profiles/${person(1)}/avatar`]);
  expect(await see([person(1)], '2')).toEqual(['blob:2']);
  found.auths[SERVER] = { id: 'other', token: 'secret' };
  expect(await see([person(1)], '2')).toEqual(['blob:3']);
});

// Forty photos just fit. The first is shown again before the forty-first arrives and still goes,
// because age counts from the download and not from the last use.
it('forgets the oldest of more than 40 photos', async () => {
  await see(Array.from({ length: 40 }, (_, index) => person(index)));
  await see([person(0)]);
  expect(released).not.toHaveBeenCalled();
  await see([person(40)]);
  expect(released.mock.calls).toEqual([['blob:1']]);
});

// The type must match exactly, even without parameters, and 675_001 is one byte over the limit.
it.each<[string, () => Response]>([
  ['a refusal', () => new Response(null, { status: 404, headers: { 'Content-Type': 'image/webp' } })],
  ['another type', () => webp(10, 'image/png')],
  ['a type with more to it', () => webp(10, 'image/webp; charset=utf-8')],
  ['too large a photo', () => webp(675_001)],
])('shows the initials after %s, and asks again', async (_, reply) => {
  answer = reply;
  expect(await see([person(1)])).toEqual([null]);
  answer = () => webp();
  // Getting blob:1 here shows that the refused reply never became an address, and that a failure
  // isn't remembered.
  expect(await see([person(1)])).toEqual(['blob:1']);
});

// The ids fail on capitals, on 31 digits and on a path; the revision 1e3 fails because only digits
// count.
it('asks for nobody whose id is none, and drops what arrives for a player who has left', async () => {
  await see(['A'.repeat(32), 'a'.repeat(31), '../me']);
  await see([person(1)], '1e3');
  expect(asked).toEqual([]);
  let arrive = (_: Response) => {};
  // Holds the reply back until arrive is called, so that the session can change while the download
  // is under way.
  answer = () => new Promise((resolve) => (arrive = resolve));
  await see([person(1)]);
  found.auths[SERVER] = { id: 'other', token: 'secret' };
  arrive(webp());
  await new Promise((later) => setTimeout(later, 20));
  expect(document.querySelector('img')).toBeNull();
});
