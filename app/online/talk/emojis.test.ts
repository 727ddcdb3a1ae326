// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { insertChatEmoji } from './emojis';

// Length counts UTF-16 units: the star takes one, the face two. So 499 + 1 fits into 500, 499 + 2
// does not, and 500 - 2 + 2 does.
test.each([
  ['the last place takes a short emoji', 499, 0, '⭐', true],
  ['but no long one', 499, 0, '😀', false],
  ['unless it replaces as much', 500, 2, '😀', true],
  ['and nothing that is not ours', 3, 0, 'x', false],
])('%s', (_, length, selected, emoji, fits) => {
  const field = document.createElement('textarea');
  field.maxLength = 500;
  field.value = 'a'.repeat(length);
  field.setSelectionRange(1, 1 + selected);
  // Stays empty unless an input event fires, so a refusal must be silent.
  let heard = '';
  field.addEventListener('input', () => {
    heard = field.value;
  });
  expect(insertChatEmoji(field, emoji)).toBe(fits);
  expect(heard).toBe(fits ? `a${emoji}${'a'.repeat(length - selected - 1)}` : '');
});
