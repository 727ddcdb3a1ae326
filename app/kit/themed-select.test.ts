// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import './themed-select';

const trigger = () => document.querySelector<HTMLElement>('.themed-select')!;
/**
 * Each call replaces the whole select, so the wait leaves the observer time to build a trigger for
 * the new one.
 */
const draw = async (...hands: string[]) => {
  const options = hands.map((hand) => `<option>${hand}</option>`).join('');
  document.querySelector('main')!.innerHTML = `<select aria-label="Main">${options}</select>`;
  await vi.waitFor(() => expect(trigger()).toBeTruthy());
};
const option = (index: number) => document.querySelector<HTMLElement>(`[data-option-index="${index}"]`);

test('an open menu outlives a page drawn anew, unless the choice is another one', async () => {
  document.body.innerHTML = '<main></main>';
  const chosen = vi.fn(({ target }: Event) => (target as HTMLSelectElement).value);
  document.addEventListener('change', chosen);
  await draw('Awa', 'Noé');
  trigger().click();
  // The same label and options make the new select heir to the open menu.
  await draw('Awa', 'Noé');
  expect(trigger().getAttribute('aria-expanded')).toBe('true');
  option(1)!.click();
  expect(chosen).toHaveReturnedWith('Noé');
  expect(document.querySelector('select')!.value).toBe('Noé');

  trigger().click();
  // With one option fewer the offer differs, no select inherits the menu, and its options must
  // leave the page.
  await draw('Awa');
  await vi.waitFor(() => expect(option(0)).toBeNull());
});
