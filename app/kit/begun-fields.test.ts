// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { begunFields } from './begun-fields';

const draw = (name: string) => {
  document.body.innerHTML = `<form><input name="name" value="${name}"><button type="button" data-action="join"></button></form>`;
  return document.querySelector('input')!;
};

test('what was typed is begun until it is sent, and no other field of that name with it', () => {
  const field = draw('Awa');
  expect(begunFields()).toEqual([]);
  field.value = 'Awa-Marie';
  field.dispatchEvent(new Event('input', { bubbles: true }));
  expect(begunFields()).toEqual([field]);
  // The new field's default is already the typed text; it still counts because "Awa" was stored as
  // what stood before.
  const anew = draw('Awa-Marie');
  expect(begunFields()).toEqual([anew]);
  // Same form and name, but the value differs from the stored text, so it isn't taken for
  // something typed.
  draw('Salon de Awa');
  expect(begunFields()).toEqual([]);

  draw('Awa-Marie');
  document.querySelector('button')!.click();
  expect(begunFields()).toEqual([]);
});
