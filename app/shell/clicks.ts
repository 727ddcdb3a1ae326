import { actionNamed, type Request, requestOf, waitingText } from '../core/actions';
import { tellFailure } from '../core/failure';
import { hub } from '../core/hub';
import { state } from '../core/state';
import { sending } from '../kit/begun-fields';
import { isStrayTap } from './stray-taps';

/** Runs the command that a control carries. Its name may also be that of a screen, for plain ways there. */
export function dispatch(action: string, control: HTMLElement): unknown {
  const run = actionNamed(action);
  if (!run) return hub.navigate(action);
  const waiting = waitingText(action);
  return waiting ? hub.pending(waiting, () => run(control)) : run(control);
}

/** The entry of the page on show leads back to the start of that page. */
function follow(route: string): void {
  const isHere = route === state.page.route;
  if (isHere && route === 'profile') state.account.profileView = 'overview';
  hub.navigate(route);
  if (isHere) scrollTo({ top: 0 });
}

/** Screens and actions wait for the running action; what a feature asks for by its own attribute needn't. */
function shellRequest(control: HTMLElement): Request | undefined {
  const { route, action } = control.dataset;
  if (route) return { name: `route ${route}`, run: () => follow(route) };
  if (action) return { name: `action ${action}`, run: () => dispatch(action, control) };
  return undefined;
}

export async function onClick(event: MouseEvent): Promise<void> {
  const control = (event.target as Element).closest<HTMLButtonElement>('button, a');
  if (!control || control.disabled) return;
  const own = shellRequest(control);
  const request = own ?? requestOf(control);
  if (!request || (own && state.page.busy) || isStrayTap(event as PointerEvent, request.name)) return;
  // The golden button of a form sends it, whether it is drawn as such or not.
  if (control.matches('form .primary') && !control.closest('form')!.reportValidity()) return;
  // Some forms are sent by an action.
  const form = control.dataset.action && control.closest('form');
  const forget = form && sending(form);
  try {
    await request.run();
    if (forget) forget();
  } catch (error) {
    tellFailure(error as Error);
  }
}
