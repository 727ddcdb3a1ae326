/*
 * Sends forms through their registered submissions and passes field events to their bindings. A
 * sending locks its form until it settles; success forgets the typed text as begun, while a
 * failure is told in the form's own notice or, failing that, as a toast.
 */
import { type Field, type FieldBinding, submissionOf, writeField } from '../core/actions';
import { OutdatedError } from '../core/downloaded';
import { sentenceOf, tellFailure } from '../core/failure';
import { sending } from '../kit/begun-fields';
import { refusesNumber } from './number-fields';

/** A form that is still being worked on isn't sent again. */
const sent = new WeakSet<HTMLFormElement>();

/**
 * A form drawn away during the wait has no visible notice any more, so null sends the message
 * elsewhere.
 */
const statusOf = (form: HTMLFormElement) =>
  form.isConnected ? form.querySelector<HTMLElement>('.notice[role="status"], .notice[role="alert"]') : null;

export async function onSubmit(event: SubmitEvent): Promise<void> {
  const form = event.target as HTMLFormElement;
  const submission = submissionOf(form);
  if (!submission) return;
  event.preventDefault();
  if (sent.has(form)) return;
  sent.add(form);
  // Taken before the wait, so that what is typed meanwhile still counts as begun.
  const forget = sending(form);
  try {
    // An answer of exactly false means refused: the text stays begun. Undefined counts as success.
    if ((await submission(form, new FormData(form))) !== false) forget();
  } catch (error) {
    const status = error instanceof OutdatedError ? null : statusOf(form);
    if (!status) return tellFailure(error as Error);
    status.hidden = false;
    status.classList.add('error');
    status.textContent = sentenceOf(error as Error);
  } finally {
    sent.delete(form);
  }
}

const isField = (target: EventTarget | null): target is Field =>
  target instanceof HTMLInputElement ||
  target instanceof HTMLSelectElement ||
  target instanceof HTMLTextAreaElement;

const listener =
  (moment: keyof FieldBinding) =>
  ({ target }: Event): void => {
    // Numbers are checked on change only, not while they are being typed.
    if (!isField(target) || (moment === 'change' && refusesNumber(target))) return;
    writeField(target, moment).catch((error: Error) => tellFailure(error));
  };

export const onChange = listener('change');
export const onInput = listener('input');
