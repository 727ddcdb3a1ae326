// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { state } from '../../core/state';
import { fill } from '../../kit/fill';
import { privateRoomCreationFields, privateRoomInput } from './private-room';

// Three decks are set up but two are owned, so the usual room below gets two.
Object.assign(state, { server: '', auths: {}, profile: { name: 'Awa' }, setup: { decks: 3 }, ownedDecks: 2 });
const type = (id: string, value: string) => {
  const field = document.querySelector<HTMLInputElement>(`#private-room-${id}`)!;
  field.value = value;
  // The listener sits on the document, so the event has to bubble up to it.
  field.dispatchEvent(new Event('input', { bubbles: true }));
};

test('a room without wishes is the player’s usual one; typed wishes outlive their form', () => {
  const usual = { admissionMode: 'private', name: 'Salon de Awa', capacity: 4, deckCount: 2 };
  expect(privateRoomInput()).toEqual(usual);
  fill(document.body, privateRoomCreationFields());
  type('name', ' La nuit ');
  type('capacity', '12');
  // One deck now, because the form was drawn without a draft and its select stands at 1, which
  // goes before the setup.
  expect(privateRoomInput()).toMatchObject({ name: 'La nuit', capacity: 12, deckCount: 1 });
  document.body.replaceChildren();
  expect(privateRoomInput()).toMatchObject({ name: 'La nuit', capacity: 12, deckCount: 1 });

  fill(document.body, privateRoomCreationFields());
  // Spaces alone count as no name, in the form and in the draft.
  type('name', '   ');
  expect(privateRoomInput().name).toBe('Salon de Awa');
});
