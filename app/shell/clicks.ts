import type { Suit } from '../../shared/game';
import { actionNamed } from '../core/actions';
import { hub } from '../core/hub';
import { state } from '../core/state';
import { toast } from '../core/toast';
import { chooseSuit, chooseTarget } from '../play/choices';
import { selectCard } from '../play/selection';
import { pending } from './busy';
import { isRoute } from './routes';
import { isStrayTap } from './stray-taps';
import { WAITING_LABELS } from './waiting-labels';

/** Runs the command that a control carries. Its name may also be that of a screen, for plain ways there. */
export async function dispatch(action: string, control: HTMLElement): Promise<void> {
  if (isRoute(action)) hub.navigate(action);
  else await actionNamed(action)?.(control);
}

function runAction(action: string, control: HTMLElement): unknown {
  const message = WAITING_LABELS.get(action);
  return message ? pending(message, () => dispatch(action, control)) : dispatch(action, control);
}

/** What a control can ask for, by its attribute; the first that it carries counts. */
const REQUESTS: readonly [attribute: string, run: (value: string, control: HTMLElement) => unknown][] = [
  ['route', (route) => hub.navigate(route)],
  ['card', selectCard],
  ['family', (suit) => chooseSuit(suit as Suit)],
  ['target', chooseTarget],
  ['action', runAction],
];

/** What the browser itself refuses, it explains in English and to programmers. */
const sentenceOf = (error: Error) =>
  error instanceof TypeError || error instanceof DOMException ? '' : error.message;

export async function onClick(event: MouseEvent): Promise<void> {
  const control = (event.target as Element).closest<HTMLButtonElement>('button, a');
  if (!control || control.disabled || state.busy) return;
  const request = REQUESTS.find(([attribute]) => control.dataset[attribute]);
  if (!request) return;
  const [attribute, run] = request;
  const value = control.dataset[attribute]!;
  if (isStrayTap(event as PointerEvent, `${attribute} ${value}`)) return;
  try {
    await run(value, control);
  } catch (error) {
    toast(sentenceOf(error as Error) || 'Cette action n’a pas pu être effectuée.', 'error');
  }
}
