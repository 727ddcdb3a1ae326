import { hub } from '../core/hub';
import { isTyping } from '../core/scoped-refresh';
import { state } from '../core/state';

/** Something on the page has the player's attention already. `besides` is a dialog that doesn't count. */
export const isOccupied = (besides?: string): boolean =>
  state.page.busy ||
  Boolean(hub.dialogKind()) ||
  document.getElementById('social-root')?.hidden === false ||
  document.querySelector(besides ? `dialog[open]:not(${besides})` : 'dialog[open]') !== null ||
  isTyping(document.activeElement);
