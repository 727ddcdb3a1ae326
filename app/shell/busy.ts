import { coverApplication } from '../core/inert';
import { state } from '../core/state';
import { type FocusSnapshot, rememberFocus, restoreFocus } from '../kit/focus';
import { showWaiting } from '../kit/waiting';

/** The control in use, and where to find it again once the page has been drawn anew. */
export interface Origin {
  control: Element | null;
  place: FocusSnapshot | undefined;
}

const root = (id: string) => document.getElementById(id)!;

/** What wants the focus as soon as controls can take it again. */
let focusWhenFree: (() => void) | undefined;
let pressed: Origin | undefined;
let taskWhenFree: (() => void) | undefined;
/** The page says that an action runs. */
let isShown = false;

/** Nothing can take the focus while an action runs; the last wish is then granted at its end. */
export function moveFocus(move: () => void): void {
  if (state.page.busy) focusWhenFree = move;
  else move();
}

/** A new page has no place for what wanted the focus on the former one. */
export const forgetFocus = (): void => {
  focusWhenFree = undefined;
};

/** The control that started a running action has lost the focus to it. */
export const focusOrigin = (): Origin =>
  (state.page.busy && pressed) || { control: document.activeElement, place: rememberFocus(root('app')) };

/** Runs at once, or after the running action. Only the last task is kept. */
export function whenFree(task: () => void): void {
  if (state.page.busy) taskWhenFree = task;
  else task();
}

/** Runs one long action at a time under a message; while one runs, another is not even started. */
export async function pending<T>(message: string, task: () => Promise<T> | T): Promise<T | undefined> {
  if (state.page.busy) return undefined;
  const app = root('app');
  pressed = focusOrigin();
  const { place } = pressed;
  focusWhenFree = place && (() => document.activeElement === document.body && restoreFocus(app, place));
  Object.assign(state.page, { busy: true, busyMessage: message });
  let stopWaiting = () => {};
  // An action that is over by the next frame, as a move against robots, leaves the page as it is.
  const frame = requestAnimationFrame(() => {
    stopWaiting = showWaiting(message);
    isShown = true;
    syncPending();
  });
  try {
    return await task();
  } finally {
    cancelAnimationFrame(frame);
    stopWaiting();
    Object.assign(state.page, { busy: false, busyMessage: '' });
    if (isShown) syncPending();
    isShown = false;
    // Giving the focus back measures the page, which the next frame does anyway.
    requestAnimationFrame(() => {
      focusWhenFree?.();
      forgetFocus();
    });
    const next = taskWhenFree;
    taskWhenFree = undefined;
    next?.();
  }
}

/** Brings the page in line with the busy state; a render does it again for its new controls. */
export function syncPending(): void {
  const { busyMessage } = state.page;
  const busy = state.page.busy && isShown;
  const app = root('app');
  const dialogs = root('modal-root');
  app.classList.toggle('busy', busy);
  app.setAttribute('aria-busy', String(busy));
  coverApplication('busy', busy);
  dialogs.inert = busy;
  const status = root('network-status');
  const message = busy ? busyMessage : '';
  // A screen reader reads out the same words again.
  if (status.textContent !== message) status.textContent = message;
  for (const place of [app, dialogs]) {
    if (busy) disableControls(place);
    else enableControls(place);
  }
}

type Control = HTMLButtonElement | HTMLInputElement | HTMLSelectElement;

/** Marked, so that a control which its screen had disabled stays so afterwards. */
function disableControls(place: HTMLElement): void {
  for (const control of place.querySelectorAll<Control>('button, input, select')) {
    if (control.disabled) continue;
    control.disabled = true;
    control.dataset.pendingDisabled = '1';
  }
}

function enableControls(place: HTMLElement): void {
  for (const control of place.querySelectorAll<Control>('[data-pending-disabled]')) {
    control.disabled = false;
    delete control.dataset.pendingDisabled;
  }
}
