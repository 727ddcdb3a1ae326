import { element } from '../kit/fill';
import { html } from '../kit/index';

type Control = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement;

/** What a field lacks, in the player's language and not in the browser's. */
function sentenceFor(field: Control): string {
  const { validity, type, validationMessage } = field;
  const { min, max, minLength } = field as HTMLInputElement;
  if (validity.customError) return validationMessage;
  if (validity.valueMissing)
    return type === 'checkbox' ? 'Cochez cette case pour continuer.' : 'Remplissez ce champ.';
  if (type === 'email') return 'Écrivez une adresse e-mail complète, comme awa@exemple.fr.';
  if (validity.tooShort) return `Écrivez au moins ${minLength} caractères.`;
  if (type === 'number') return `Choisissez un nombre entier de ${min} à ${max}.`;
  if (field.getAttribute('inputmode') === 'numeric') return 'Écrivez les 6 chiffres du code.';
  return 'Écrivez exactement le mot demandé.';
}

const errors = new WeakMap<Control, HTMLElement>();
let count = 0;

const descriptions = (field: Control) =>
  (field.getAttribute('aria-describedby') ?? '').split(' ').filter(Boolean);

function withdraw(field: Control): void {
  const error = errors.get(field);
  if (!error) return;
  error.remove();
  errors.delete(field);
  field.removeAttribute('aria-invalid');
  const others = descriptions(field).filter((id) => id !== error.id);
  if (others.length) field.setAttribute('aria-describedby', others.join(' '));
  else field.removeAttribute('aria-describedby');
}

export function tell(field: Control): void {
  const sentence = sentenceFor(field);
  withdraw(field);
  field.setAttribute('aria-invalid', 'true');
  const known = descriptions(field);
  // Some fields have a line of their own for what the server says about them.
  if (known.some((id) => document.getElementById(id)?.textContent === sentence)) return;
  const id = `field-error-${++count}`;
  // Within a label it would become a part of the field's name; as a description it is read all the same.
  const error = element(html`<small class="field-error" id="${id}" aria-hidden="true">${sentence}</small>`);
  const place = field.closest('.field');
  if (place) place.append(error);
  else (field.closest('form > *') ?? field).after(error);
  errors.set(field, error);
  field.setAttribute('aria-describedby', [...known, id].join(' '));
}

/** Takes the place of the browser's own bubbles: each field says what it lacks, and the first one takes the focus. */
export function explainFields(): void {
  document.addEventListener(
    'invalid',
    (event) => {
      event.preventDefault();
      const field = event.target as Control;
      tell(field);
      const first = field.form?.querySelector(':is(input, textarea, select):invalid');
      if (!first || first === field) field.focus();
    },
    { capture: true },
  );
  document.addEventListener('input', ({ target }) => {
    const field = target as Control;
    if (errors.has(field)) withdraw(field);
    // No further digit makes a number smaller.
    if (field.validity?.rangeOverflow) tell(field);
  });
}
