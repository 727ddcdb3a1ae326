import { hub } from '../core/hub';
import { coverApplication } from '../core/inert';
import { state } from '../core/state';
import { fill } from '../kit/fill';
import { restoreFocus } from '../kit/focus';
import { html, iconButton, type Markup } from '../kit/index';
import { syncRemoteAvatars } from '../people/remote-photos';
import { pendingPlay } from '../play/pending';
import { focusOrigin, moveFocus, type Origin } from './busy';

const root = () => document.getElementById('modal-root')!;

let kind = '';
let origin: Origin | undefined;

/** The kind of the open dialog; empty when none is open. */
export const dialogKind = (): string => kind;

export function modal(title: Markup | string, body: Markup, opened = 'generic', closing = 'Fermer'): void {
  // Its pictures are in the page by then.
  setTimeout(syncRemoteAvatars);
  // A dialog that takes the place of another one returns the focus to where the first came from.
  const focus = focusOrigin();
  if (!root().contains(focus.control)) origin = focus;
  kind = opened;
  fill(
    root(),
    html`<div class="scrim" data-kind="${opened}"><section id="dialog" class="panel modal" role="dialog" aria-modal="true" aria-labelledby="dialog-title" tabindex="-1"><header><h2 id="dialog-title">${title}</h2>${iconButton(closing, 'close', html`data-action="close-modal"`)}</header>${body}</section></div>`,
  );
  coverApplication('dialog', true);
  // A question in the middle of a turn begins with its first answer, one for a name with the field.
  const first = ['family', 'queen', 'own-name'].includes(opened)
    ? '.modal > :not(header) :is(button, input)'
    : 'button, input, select';
  moveFocus(() => root().querySelector<HTMLElement>(first)?.focus());
}

export function closeModal(): void {
  if (!kind) return;
  const abandoned = kind === 'family' && Boolean(state.table.familyChoice);
  if (kind === 'family') {
    state.table.familyChoice = undefined;
    pendingPlay.action = undefined;
  }
  root().replaceChildren();
  kind = '';
  coverApplication('dialog', false);
  const opener = origin;
  origin = undefined;
  moveFocus(() => returnFocus(opener));
  if (abandoned) hub.render();
}

function returnFocus({ control, place }: Partial<Origin> = {}): void {
  if (control?.isConnected) {
    (control as HTMLElement).focus({ preventScroll: true });
    return;
  }
  restoreFocus(document.getElementById('app')!, place);
  if (document.activeElement !== document.body) return;
  const top = document.querySelectorAll<HTMLElement>('.table-top button, .topbar button');
  // Wide screens hide the button of the menu.
  const target = Array.from(top).find((entry) => entry.getClientRects().length);
  target?.focus({ preventScroll: true });
}
