import { tell } from './field-errors';

/** A number that the field doesn't take: nobody writes it down, and the field says what it takes. */
export function refusesNumber(field: Element): boolean {
  if (!(field instanceof HTMLInputElement) || field.type !== 'number' || field.validity.valid) return false;
  tell(field);
  return true;
}

/** As with the Tab key, so with a finger: what is typed takes the place of the number that stood there. */
export function selectTappedNumbers(): void {
  let focused: Element | null = null;
  const remember = () => {
    focused = document.activeElement;
  };
  document.addEventListener('pointerdown', remember, { capture: true });
  document.addEventListener('click', ({ target }) => {
    if (target instanceof HTMLInputElement && target.type === 'number' && target !== focused) target.select();
  });
}
