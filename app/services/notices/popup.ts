/*
 * Shows a delivered announcement as a modal dialog and tells the server, by the lease, whether it
 * was shown or put off. `popup` holds the dialog on screen; its buttons and the Escape key go
 * through removePopup, which clears that variable and gives the focus back. The dialog opens
 * before the server has answered, and goes again if the answer is no acceptance or the session has
 * changed meanwhile.
 */
import { validAnnouncementAction } from '../../../shared/announcement-action';
import type { Delivery } from '../../../shared/protocol/notices';
import { emit } from '../../core/events';
import { state } from '../../core/state';
import { fill } from '../../kit/fill';
import { isOccupied } from '../attention';
import { askAnnouncements, currentBinding } from './device';
import {
  announcementMarkup,
  applyNotificationAppearance,
  closeNotificationDialog,
  openNotificationDialog,
} from './dialog';
import { announcementFlags } from './flags';
import { openAnnouncementAction } from './open-action';

interface Popup {
  id: string;
  dialog: HTMLDialogElement;
  /** Gets the focus back. */
  origin: Element | null;
}
let popup: Popup | undefined;

export const shownPopup = (): string | undefined => popup?.id;

export function removePopup(): void {
  if (!popup) return;
  const { dialog, origin } = popup;
  // Cleared before the dialog closes, so a further call finds nothing to do.
  popup = undefined;
  closeNotificationDialog(dialog, origin);
}

/** Nothing else has the player's attention. */
export function noticeInteractionSafe(): boolean {
  // The permission decides only `system`, which isn't read here.
  const { blocked, foreground } = announcementFlags('');
  return !blocked && foreground && !isOccupied();
}

/** On the page of notifications the announcement stands already. */
export const canPopup = (): boolean => noticeInteractionSafe() && state.page.route !== 'notifications';

const acknowledge = (lease: string, outcome: 'shown' | 'deferred') =>
  askAnnouncements<{ accepted: boolean }>('ack', { lease, outcome });

/** Shows what the server has handed to this page, and takes it away again when the server no longer means it. */
export async function showPopup({ lease, announcement }: Delivery): Promise<void> {
  const binding = currentBinding();
  if (!canPopup()) {
    await acknowledge(lease, 'deferred');
    return;
  }
  if ((announcement.expiresAt ?? Infinity) <= Date.now()) return;
  const dialog = dialogFor(announcement);
  // The focus must be noted before the dialog opens, because opening moves it.
  const mine = { id: announcement.id, dialog, origin: document.activeElement };
  popup = mine;
  document.getElementById('announcement-root')!.append(dialog);
  openNotificationDialog(dialog);

  // A failed request counts as not accepted, whereas a failed 'deferred' above rejects to the
  // caller.
  const isAccepted = await acknowledge(lease, 'shown').then(
    ({ accepted }) => accepted === true,
    () => false,
  );
  // The player may have closed the dialog during the wait: the event is still sent. On the other
  // branch, comparing with `mine` keeps a later popup from being removed in its place.
  if (isAccepted && currentBinding() === binding) {
    emit('korvane-announcement-shown', { id: announcement.id, channel: 'popup' });
  } else if (popup === mine) removePopup();
}

function dialogFor({ title, body, action, appearance }: Delivery['announcement']): HTMLDialogElement {
  const way = validAnnouncementAction(action);
  const dialog = document.createElement('dialog');
  dialog.className = 'release-splash announcement-popup';
  dialog.setAttribute('aria-labelledby', 'announcement-title');
  dialog.setAttribute('aria-describedby', 'announcement-description');
  // An invalid action gives undefined and thus no button; `onPress` then finds no element and does
  // nothing.
  fill(dialog, announcementMarkup({ title, body, action: way }));
  if (appearance) applyNotificationAppearance(dialog, appearance);
  dialog.addEventListener('cancel', (event) => {
    // The browser's own closing would leave the element in the page and `popup` set.
    event.preventDefault();
    removePopup();
  });
  const onPress = (name: string, act: () => void = () => {}) =>
    dialog.querySelector(`[data-announcement-${name}]`)?.addEventListener('click', () => {
      // The dialog goes first, so that the focus is back before `act` opens something else.
      removePopup();
      act();
    });
  onPress('later');
  onPress('open', () => emit('korvane-extra-route', 'notifications'));
  onPress('action', () => openAnnouncementAction(way));
  return dialog;
}
