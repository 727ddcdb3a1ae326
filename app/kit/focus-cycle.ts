const CONTROLS = 'button, input, textarea, select, summary, a[href], [tabindex="0"]';

/** Tab goes round inside of a dialog: from the last control to the first, and back with Shift. */
export function keepFocusInside(dialog: Element, event: KeyboardEvent): void {
  const controls = [...dialog.querySelectorAll<HTMLButtonElement>(CONTROLS)].filter(
    (control) => !control.disabled && control.tabIndex >= 0 && control.getClientRects().length > 0,
  );
  const [first, last] = [controls[0], controls.at(-1)];
  if (!first || !last) return;
  const focused = document.activeElement as HTMLButtonElement;
  const inside = controls.includes(focused);
  const edge = event.shiftKey ? first : last;
  if (inside && focused !== edge) return;
  event.preventDefault();
  (event.shiftKey ? last : first).focus();
}
