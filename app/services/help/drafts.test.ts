// @vitest-environment happy-dom

import { beforeEach, expect, test } from 'vitest';
import { found } from '../../core/fixtures';
import { initialState } from '../../core/initial-state';
import { state } from '../../core/state';
import { removeDraft, saveDraft, visibleDrafts } from './drafts';

const server = 'https://jeu.example';
/**
 * Replaces the whole session map: with an id it holds one session for `server`, without one it is
 * empty.
 */
const signIn = (id?: string) => {
  found.auths = id ? { [server]: { id, token: 't' } } : {};
};
const save = (key: string, message = 'Bonjour', subject = 'Le micro') =>
  saveDraft({ subject, category: 'technical', message }, key, {});
const visible = () => visibleDrafts().map(({ id }) => id);

beforeEach(() => {
  Object.assign(state, initialState({ data: {}, recovered: false }), { server });
  signIn('awa');
});

test('a draft keeps its place when it is saved again, and the oldest gives way', () => {
  // Each new draft goes in front, so these thirty reach the limit with `d30` at index 0, `d2` at
  // 28 and `d1` at 29.
  for (let index = 1; index <= 30; index++) save(`d${index}`);
  save('d2', 'Bonsoir');
  expect([visible()[28], visibleDrafts()[28].message]).toEqual(['d2', 'Bonsoir']);
  // The thirty-first pushes `d1` off the end and moves `d2` from index 28 to 29.
  save('d31');
  expect([visible().length, visible()[0], visible().at(-1)]).toEqual([30, 'd31', 'd2']);
  expect(save('empty', '', '')).toBe(false);
});

test('a draft belongs to whoever wrote it, on that server; one without a session belongs to everybody', () => {
  save('awa');
  signIn();
  save('nobody');
  expect(visible()).toEqual(['nobody']);
  signIn('basile');
  expect(visible()).toEqual(['nobody']);
  // `removeDraft` acts only on a draft that the current player can see, so `basile` leaves the one
  // of `awa` in place.
  removeDraft('awa');
  signIn('awa');
  expect(visible()).toEqual(['nobody', 'awa']);
  // The id stays the same, but the draft `awa` carries the first server's address. `nobody` is
  // `local`, which passes before servers are compared.
  state.server = 'https://other.example';
  found.auths = { [state.server]: { id: 'awa', token: 't' } };
  expect(visible()).toEqual(['nobody']);
});

test('a draft of an earlier version can still be sent', () => {
  // Without an `ownerId` an entry reads as `local`, and its `kind` stands in for the subject. The
  // `serverId` keeps the second one out.
  found.feedbackDrafts = [
    { id: 'LOCAL-A', kind: 'Vocal', description: 'Rien.', expected: 'Du son.', createdAt: 5 },
    { id: 'SENT', kind: 'Achat', description: 'Déjà envoyé.', serverId: '1' },
  ];
  expect(visibleDrafts()).toMatchObject([
    {
      id: 'LOCAL-A',
      subject: 'Vocal',
      category: 'technical',
      message: 'Rien.\n\nRésultat attendu : Du son.',
    },
  ]);
});
