/*
 * Follows what is typed or pasted into the account forms: codes, the address for recovery, and
 * names or addresses that must be free. Importing the module is enough to register its handlers
 * and the paste listener. Verdicts go into the field's custom validity, which holds back the
 * browser's own submission, and availability answers also appear in the field's hint.
 */
import type { Availability } from '../../../shared/protocol/account';
import { registerControls, registerFields } from '../../core/actions';
import { html, icon } from '../../kit';
import { fill } from '../../kit/fill';
import { recovery } from './codes';
import { checkAccountAvailability } from './requests';

/** What was pasted or typed as a code, without the spaces that make it readable in a mail. */
export const normalizeAccountCode = (value: unknown): string => String(value ?? '').replace(/\s/g, '');

function takeCode(field: HTMLInputElement): void {
  field.value = normalizeAccountCode(field.value);
  const isWhole = field.value === '' || /^\d{6}$/.test(field.value);
  field.setCustomValidity(isWhole ? '' : 'Saisissez les 6 chiffres du code reçu.');
  // The element after the field shows one character per place: "12" fills two and empties the
  // rest.
  const places = field.nextElementSibling?.children ?? [];
  for (const [index, place] of [...places].entries()) place.textContent = field.value[index] ?? '';
}

/** Empties fields as the player would, so that whatever follows the typing does too. */
export function emptyFields(selector: string, place: ParentNode = document): void {
  for (const field of place.querySelectorAll<HTMLInputElement>(selector)) {
    field.value = '';
    // Setting a value from script fires no input event, so it is sent by hand.
    field.dispatchEvent(new Event('input', { bubbles: true }));
  }
}

const PAUSE_IN_TYPING = 500;

type CheckedName = keyof Availability['fields'];

/**
 * The hint must be the first id in aria-describedby; a field without that attribute throws here.
 */
const hintOf = (field: HTMLInputElement) =>
  document.getElementById(field.getAttribute('aria-describedby')!.split(' ')[0]!)!;

function showAnswer(
  field: HTMLInputElement,
  { available, message }: { available: boolean; message: string },
): void {
  field.setCustomValidity(available ? '' : message);
  field.ariaInvalid = available ? null : 'true';
  const hint = hintOf(field);
  fill(hint, html`${available && icon('check')}${message}`);
  hint.dataset.available = String(available);
}

/** Shows what the server says about the fields of the form; true when all of them are free. */
export function showAvailability(form: HTMLFormElement, { fields }: Availability): boolean {
  for (const [name, answer] of Object.entries(fields)) {
    const field = form.elements.namedItem(name);
    if (field instanceof HTMLInputElement) showAnswer(field, answer);
  }
  // Answers without a matching input count as well.
  return Object.values(fields).every(({ available }) => available);
}

/**
 * One timer per name, so typing an address doesn't cancel the check of a name.
 */
const timers: Partial<Record<CheckedName, ReturnType<typeof setTimeout>>> = {};

function askWhileTyping(name: CheckedName, field: HTMLInputElement): void {
  clearTimeout(timers[name]);
  // Must come before the validity test below, or an earlier refusal would keep a new value from
  // being asked about.
  field.setCustomValidity('');
  field.ariaInvalid = null;
  const hint = hintOf(field);
  hint.textContent = '';
  delete hint.dataset.available;
  const { value } = field;
  if (!value || !field.validity.valid) return;
  timers[name] = setTimeout(async () => {
    // A reply for "ana" is dropped once the field says "anna" or has left the page.
    const isCurrent = () => field.isConnected && field.value === value;
    if (!isCurrent()) return;
    hint.textContent = 'Vérification…';
    try {
      const { fields } = await checkAccountAvailability({ [name]: value });
      if (isCurrent() && fields[name]) showAnswer(field, fields[name]);
    } catch {
      // The field stays valid, so a failed check doesn't block the form.
      if (isCurrent()) hint.textContent = 'La disponibilité sera vérifiée lors de l’inscription.';
    }
  }, PAUSE_IN_TYPING);
}

registerControls({
  revealPassword(_, button) {
    const field = button.previousElementSibling as HTMLInputElement;
    const isShown = field.type === 'password';
    field.type = isShown ? 'text' : 'password';
    button.ariaPressed = String(isShown);
    button.ariaLabel = isShown ? 'Masquer le mot de passe' : 'Afficher le mot de passe';
  },
});
registerFields({
  accountCode: { input: (_, field) => takeCode(field as HTMLInputElement) },
  recoveryEmail: {
    input: (_, { value }) => {
      recovery.email = value.trim();
    },
  },
  checkAvailability: {
    input: (name, field) => askWhileTyping(name as CheckedName, field as HTMLInputElement),
  },
});

// A pasted code is the whole code, whatever stood there before.
document.addEventListener('paste', (event) => {
  const field = event.target as HTMLInputElement;
  const text = event.clipboardData?.getData('text');
  if (!text || field.dataset?.accountCode === undefined) return;
  // Keeps the browser from inserting at the caret: with "12" in the field, pasting "345 678" gives
  // "345678".
  event.preventDefault();
  field.value = text;
  takeCode(field);
});
