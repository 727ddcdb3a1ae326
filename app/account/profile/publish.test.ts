// @vitest-environment happy-dom

import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { found } from '../../core/fixtures';
import { initialState } from '../../core/initial-state';
import { persist } from '../../core/persist';
import { state } from '../../core/state';
import { publishGuestProfile } from './publish';

const SERVER = 'https://jeu.example';
let told: unknown[];
let answer: () => Promise<void>;

beforeEach(() => {
  vi.useFakeTimers();
  Object.assign(state, initialState({ data: {}, recovered: false }), { server: SERVER });
  // What was last told is remembered per session for as long as the module lives, so a fresh id
  // keeps one test from silencing the next.
  found.auths[SERVER] = { id: crypto.randomUUID(), token: 'secret' };
  told = [];
  answer = async () => {};
  vi.stubGlobal('fetch', async (address: string, { body }: RequestInit) => {
    told.push([address.slice(SERVER.length), JSON.parse(String(body))]);
    await answer();
    return new Response('{}');
  });
});
afterEach(() => vi.useRealTimers());

function rename(name: string): void {
  found.profile.name = name;
  persist();
}

it('tells the server once, a moment after the last of several changes', async () => {
  rename('Awa');
  await vi.advanceTimersByTimeAsync(300);
  rename('Awa D.');
  // The second change starts the pause of 400 ms again: after 399 nothing is sent, and one more
  // millisecond sends the last name only.
  await vi.advanceTimersByTimeAsync(399);
  expect(told).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  expect(told).toEqual([['/v1/profile', { name: 'Awa D.', avatar: 'gold' }]]);
  // Saving an unchanged profile starts the timer again, but the text equals the one last told.
  persist();
  await vi.advanceTimersByTimeAsync(1000);
  expect(told, 'nothing new to tell').toHaveLength(1);
});

it('also tells what has changed while it was telling', async () => {
  // The name changes after the first body was recorded and before its answer, so the loop finds a
  // difference and sends a second time.
  answer = async () => {
    if (told.length === 1) found.profile.name = 'Léo';
  };
  await publishGuestProfile();
  expect(told).toMatchObject([
    ['/v1/profile', { name: 'Joueur' }],
    ['/v1/profile', { name: 'Léo' }],
  ]);
});

it('never fails, tries again, and leaves accounts alone', async () => {
  // A failed request is not remembered as told, so the same profile goes out again on the next
  // call.
  answer = () => Promise.reject(new Error('no line'));
  await publishGuestProfile();
  answer = async () => {};
  await publishGuestProfile();
  expect(told).toHaveLength(2);
  found.auths[SERVER] = { id: 'registered', token: 'secret', account: true };
  await publishGuestProfile();
  expect(told).toHaveLength(2);
});
