import { isTyping } from '../core/scoped-refresh';
import { identity } from './focus';

type Field = HTMLInputElement | HTMLTextAreaElement;

/**
 * What was typed into each form and hasn't been taken yet, and what stood there before. A page drawn anew shows it as if
 * it had always stood there. Passwords are never kept.
 */
const typed = new Map<string, { text: string; before: string }>();
const keyOf = (field: Field) => identity(field.form!) + identity(field);

addEventListener('input', ({ target }) => {
  const field = target as Field;
  if (!field.form || !isTyping(field) || field.type === 'password') return;
  const key = keyOf(field);
  typed.set(key, { text: field.value, before: typed.get(key)?.before ?? field.defaultValue });
});

/** Called when a form is sent; the answer is called once that has been taken. What was typed meanwhile stays begun. */
export function sending({ elements }: HTMLFormElement): () => void {
  const sent = Array.from(elements as Iterable<Field>, (field) => [keyOf(field), field.value] as const);
  return () => {
    for (const [key, text] of sent) if (typed.get(key)?.text === text) typed.delete(key);
  };
}

/** What has been written into forms and not sent yet; a page opened anew would show those forms empty. */
export const begunFields = (): Field[] =>
  Array.from(document.querySelectorAll<Field>('form :is(input, textarea)')).filter((field) => {
    const { text, before } = typed.get(keyOf(field)) ?? {};
    return text && text === field.value && text !== before;
  });
