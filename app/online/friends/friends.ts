/*
 * Connects the friend requests to the page: it hands them the shared state and the callbacks that
 * draw, runs the taps on friend buttons and decides when a list is asked for. A list that has
 * arrived goes through `updated`, which stores it, refills the friend buttons in the document and
 * redraws the page if something on it differs. Refreshes come from renders, a timer, the tab
 * coming back into view and social events. The player's salon is published shortly after the start
 * and after saves. Account events cancel the waiting publication and drop whatever the requests
 * hold.
 */
import type { FriendAction } from '../../../shared/protocol/friends';
import { registerControls } from '../../core/actions';
import { api } from '../../core/api';
import { copyText } from '../../core/copy';
import { emit, on } from '../../core/events';
import { hub } from '../../core/hub';
import { createScopedRefresh } from '../../core/scoped-refresh';
import { serverUrl } from '../../core/server';
import { session } from '../../core/session';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { button, html } from '../../kit';
import { fill } from '../../kit/fill';
import { resting } from '../../kit/resting';
import { friendPlayerButton } from '../../people/friend-button';
import { freshFor } from '../players/network';
import { followFriendships } from '../players/relation';
import { createFriendRequests } from './friend-requests';

/**
 * A tick only offers a refresh: without force, a list that still counts as fresh is kept and the
 * server is not asked.
 */
const CHECK = 15_000;
const FIRST_PUBLICATION = 1200;
const PAUSE_AFTER_SAVE = 500;

const refreshScreen = createScopedRefresh(() => state.page.route === 'friends');

/** What the page says besides the list. It is drawn anew for news only. */
let told: { synced?: boolean; failed?: boolean } = {};

const requests = createFriendRequests({
  state,
  api,
  session,
  serverUrl,
  freshFor,
  notify: toast,
  updated(list) {
    // Must be compared before the next line stores the list, or it would be compared with itself.
    // The text depends on order, so the same friends in another order count as news.
    const isKnown = JSON.stringify(list) === JSON.stringify(state.online.friendsData);
    state.online.friendsData = list;
    followFriendships(list);
    state.online.friendError = '';
    for (const slot of document.querySelectorAll<HTMLElement>('[data-friend-slot]'))
      fill(slot, friendPlayerButton(slot.dataset.friendSlot!));
    // After a failure even an identical list is drawn, since the error on the page has to go. The
    // first list is drawn too: `told.synced` is still undefined, which differs from both true and
    // false.
    if (!isKnown || told.failed || told.synced !== state.online.salonSynced) refreshScreen();
    // A new object instead of a changed one, so `failed` is cleared as well.
    told = { synced: state.online.salonSynced };
  },
  visit(salon) {
    // Stored before the event goes out, so that its listeners find the salon in the state.
    state.online.visitingSalon = salon;
    emit('korvane-visit-salon');
  },
  onError() {
    // The redraw leads back to `syncFriendsRoute`, but cannot ask again at once: a failure holds
    // back unforced refreshes for 10 seconds.
    told.failed = true;
    refreshScreen();
  },
});

/**
 * These can be taken off the object because they are closures that never use `this`.
 */
export const { publishOwnSalon, refresh: refreshFriends, busy: isLoadingFriends } = requests;

/** Where friends are on show: on their own page, and beside the players of a room. */
const areShown = () =>
  state.page.route === 'friends' || (state.page.mode === 'online' && Boolean(state.online.room));

/** Called at every render. */
export function syncFriendsRoute(): void {
  // Comes first and on every page, so that leaving for one without friends also drops a visit that
  // is still loading.
  requests.routeChanged();
  if (areShown()) void refreshFriends();
}

async function copyCode(): Promise<void> {
  // Needs a loaded list; the button for copying is drawn together with the code.
  const { friendCode } = state.online.friendsData!.me;
  if (!(await copyText(friendCode))) return hub.clipboard(friendCode);
  toast('Code ami copié.');
}

/** The button stands beside the one for a visit, and a friend is not had back without the other's consent. */
function askToRemove(id: string): void {
  const name = state.online.friendsData?.friends.find((friend) => friend.id === id)?.name;
  hub.modal(
    `Retirer ${name} de vos amis ?`,
    html`<p>Vos salons ne seront plus ouverts l’un à l’autre. Pour redevenir amis, il faudra une nouvelle demande.</p>${button(
      'Rester amis',
      'close-modal',
      { class: 'primary wide' },
    )}<button type="button" class="btn wide" data-friend-action="confirm-remove" data-friend-id="${id}">Retirer de mes amis</button>`,
  );
}

registerControls({
  async friendAction(action, control) {
    // Sends nothing yet. The button in the dialog comes back here as `confirm-remove` with the
    // same id, and only that is sent as `remove`.
    if (action === 'remove') return askToRemove(control.dataset.friendId!);
    // Taken before anything is awaited, so that the catch below can tell whether the tap still
    // belongs to the same player.
    const ticket = requests.ticket();
    const { friendId: targetId = '' } = control.dataset;
    const isConfirmed = action === 'confirm-remove';
    const asked = isConfirmed ? 'remove' : action;
    if (isConfirmed) hub.closeModal();
    try {
      await resting(control, async () => {
        if (action === 'refresh') await refreshFriends(true);
        else if (action === 'copy') await copyCode();
        else if (action === 'visit') await requests.visitSalon(targetId);
        else if (await requests.act({ action: asked as FriendAction, targetId })) {
          // A request that has been answered is no news any more.
          emit('korvane-social', { type: 'social-updated' });
        }
      });
    } catch (error) {
      // True lets errors through when the tap began without a session and one was opened for it.
      // Errors of a player who has gone since are dropped.
      if (requests.current(ticket, true)) throw error;
    }
  },
});

let publication = setTimeout(publishOwnSalon, FIRST_PUBLICATION);
// Each save starts the wait again: saves at 0, 200 and 400 ms lead to one publication at 900 ms. A
// save before the first publication replaces that one too.
on('korvane-profile-persisted', () => {
  clearTimeout(publication);
  publication = setTimeout(publishOwnSalon, PAUSE_AFTER_SAVE);
});
on('korvane-social', ({ type }) => {
  // Forced, because the event says that the list has changed however fresh the held one is.
  if (type === 'friends-updated') void refreshFriends(true);
});
setInterval(() => {
  if (!document.hidden && areShown()) void refreshFriends();
}, CHECK);
document.addEventListener('visibilitychange', () => {
  if (!document.hidden && areShown()) void refreshFriends(true);
});
for (const event of ['korvane-account-changed', 'korvane-session-ended', 'korvane-account-expired'] as const)
  on(event, () => {
    // Otherwise a publication planned for the previous player would run for the next one.
    clearTimeout(publication);
    requests.invalidate();
  });
