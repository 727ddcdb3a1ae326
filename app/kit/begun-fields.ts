import { isTyping } from '../core/scoped-refresh';
import { identity } from './focus';

type Field = HTMLInputElement | HTMLTextAreaElement;

/** Where something was typed since the last form was sent. A page drawn anew shows it as if it had always stood there. */
const typed = new Set<string>();
addEventListener('input', ({ target }) => typed.add(identity(target as Field)));
addEventListener('submit', () => typed.clear());

/** What has been written into forms and not sent yet; a page opened anew would show those forms empty. */
export const begunFields = (): Field[] =>
  Array.from(document.querySelectorAll<Field>('form :is(input, textarea)')).filter(
    (field) =>
      isTyping(field) && (field.value !== field.defaultValue || (field.value && typed.has(identity(field)))),
  );
