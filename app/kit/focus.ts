import { updateSelects } from './themed-select';

/** Who had the focus, told by what a new drawing of the same screen keeps, and where the caret stood. */
export interface FocusSnapshot {
  selector: string;
  index: number;
  start?: number;
  end?: number;
  /** The part of the page that takes the focus when the control can't have it back. */
  region?: string;
}

export function rememberFocus(root: Element): FocusSnapshot | undefined {
  const control = document.activeElement;
  if (!control || control === document.body || !root.contains(control)) return undefined;
  const selector = identity(control);
  const index = [...root.querySelectorAll(selector)].indexOf(control);
  const region = control.closest('[id][tabindex="-1"]');
  const { selectionStart, selectionEnd } = control as HTMLInputElement;
  return {
    selector,
    index,
    start: selectionStart ?? undefined,
    end: selectionEnd ?? undefined,
    region: region ? identity(region) : undefined,
  };
}

/** A selector that finds the control again in a new drawing, perhaps among others like it. */
export function identity(control: Element): string {
  if (control.id) return `#${CSS.escape(control.id)}`;
  const radio = control.matches('input[type=radio]');
  const conditions = Array.from(control.attributes, ({ name, value }) => {
    const lasting = name.startsWith('data-') || name === 'name' || (name === 'value' && radio);
    return lasting ? `[${CSS.escape(name)}="${CSS.escape(value)}"]` : '';
  });
  return control.localName + conditions.join('');
}

export function restoreFocus(root: Element, snapshot: FocusSnapshot | undefined): void {
  if (!snapshot) return;
  // The focus may belong on the trigger of a select that was drawn or set free a moment ago.
  updateSelects();
  const { selector, index, start, end = start, region } = snapshot;
  const control = root.querySelectorAll<HTMLInputElement>(selector)[index];
  if (!control || control.matches(':disabled') || !control.getClientRects().length) {
    const place = region ? root.querySelector<HTMLElement>(region) : null;
    // The whole page says nothing about itself that its heading doesn't say.
    if (place?.matches('main')) focusHeading();
    else place?.focus({ preventScroll: true });
    return;
  }
  control.focus({ preventScroll: true });
  if (start === undefined) {
    if (control.type === 'number') moveCaretToEnd(control);
    return;
  }
  try {
    control.setSelectionRange(start, end!);
  } catch {
    // Some kinds of fields have no caret.
  }
}

/** Fields for numbers tell nobody where their caret is, and a new one has it before the first digit. */
function moveCaretToEnd(field: HTMLInputElement): void {
  const { value } = field;
  field.value = '';
  field.value = value;
}

/** Takes the reader to the head of a page that has just been opened. */
export function focusHeading(): void {
  const headings = document.querySelectorAll<HTMLElement>('#main-content :is(h1, h2)');
  const heading = Array.from(headings).find((element) => element.getClientRects().length);
  if (!heading) return;
  heading.tabIndex = -1;
  heading.dataset.routeHeading = 'true';
  heading.focus({ preventScroll: true });
}
