import { rememberFocus, restoreFocus } from './focus';

/** A control rests while what it has asked for is under way, and has the focus back afterwards. */
export async function resting(control: HTMLElement, task: () => unknown): Promise<void> {
  const button = control as HTMLButtonElement;
  const place = rememberFocus(document.body);
  button.disabled = true;
  try {
    await task();
  } finally {
    button.disabled = false;
    if (document.activeElement === document.body) restoreFocus(document.body, place);
  }
}
