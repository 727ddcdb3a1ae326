import { isTyping } from '../core/scoped-refresh';
import { identity } from './focus';

type Field = HTMLInputElement | HTMLTextAreaElement;

/** What was typed since the last form was sent. A page drawn anew shows it as if it had always stood there. */
const typed = new Map<string, string>();
addEventListener('input', ({ target }) => typed.set(identity(target as Field), (target as Field).value));
addEventListener('submit', () => typed.clear());
// Some forms are sent by an action.
addEventListener('click', ({ target }) => (target as Element).closest('form [data-action]') && typed.clear());

/** What has been written into forms and not sent yet; a page opened anew would show those forms empty. */
export const begunFields = (): Field[] =>
  Array.from(document.querySelectorAll<Field>('form :is(input, textarea)')).filter(
    (field) =>
      isTyping(field) &&
      (field.value !== field.defaultValue || (field.value && field.value === typed.get(identity(field)))),
  );
