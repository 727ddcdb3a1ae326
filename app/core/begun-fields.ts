import { isTyping } from './scoped-refresh';

type Field = HTMLInputElement | HTMLTextAreaElement;

/** What has been written into forms and not sent yet; drawn anew, those forms would come back empty. */
export const begunFields = (): Field[] =>
  Array.from(document.querySelectorAll<Field>('form :is(input, textarea)')).filter(
    (field) => isTyping(field) && field.value !== field.defaultValue,
  );
