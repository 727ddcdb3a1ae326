/*
 * Registers placeholders for actions whose code is downloaded at the first press. Importing a
 * module registers its real handlers under the same names, and the placeholder then dispatches the
 * name again to reach them. A name missing from the module would lead back to the placeholder.
 */
import { registerActions } from '../core/actions';
import { downloaded } from '../core/downloaded';
import { sameView } from '../core/same-view';
import { dispatch } from './clicks';

/** What few players press is downloaded then, and registers what it really does under the same names. */
function registerRare(load: () => Promise<unknown>, ...names: string[]): void {
  for (const name of names)
    registerActions({
      async [name](control) {
        // Taken before the download, so that a press is dropped if the player has moved to another
        // view meanwhile.
        const isHere = sameView();
        await downloaded(load());
        return isHere() && dispatch(name, control);
      },
    });
}

registerRare(() => import('./information-dialogs'), 'privacy', 'credits');
registerRare(() => import('../play/add-deck'), 'buy-deck');
registerRare(() => import('../online/room/answer-invitation'), 'view-invitation');
registerRare(
  () => import('../online/room/member-actions'),
  'copy-code',
  'start-room',
  'apply-room-rules',
  'leave-room',
  'confirm-leave-room',
  'add-bot',
  'rejoin-table',
  'rematch-start',
  'return-lobby',
);
registerRare(() => import('../online/room/share-invitation'), 'invite-friends');
registerRare(() => import('../online/room/member-dialogs'), 'player-details', 'exclude-player');
registerRare(
  () => import('../account/guest-actions'),
  'show-recovery',
  'rotate-code',
  'restore-profile',
  'delete-profile',
  'check-connection',
);
