import { isSignedIn } from '../../core/account-session';
import { emit, on } from '../../core/events';
import { state } from '../../core/state';
import '../players/actions';
import { forgetNetwork, hasSession, load } from '../players/network';
import { stopTyping } from '../players/search';

export { startAppPresence } from '../presence/app-presence';
export { refreshFriends, syncFriendsRoute } from './friends';

const CHECK = 15_000;

/** Called at every render: reads what the route on show needs, and everywhere whether somebody asks for the player. */
export function syncPlayerNetworkRoute(): void {
  if (!hasSession()) return;
  void load('notices');
  if (state.page.route === 'friends') {
    void load('invitations');
    void load('blocked');
  }
  if (state.page.route === 'devices') void load('devices');
}

// The page on show was drawn before this code came.
syncPlayerNetworkRoute();
// Before it was opened anew, the player may have asked a host for a place.
if (isSignedIn()) {
  import('../room/admissions').then(
    (admissions) => admissions.updateAdmissionRequests(),
    () => {},
  );
}
setInterval(() => {
  if (!document.hidden) syncPlayerNetworkRoute();
}, CHECK);
on('korvane-social', ({ type }) => {
  if (type !== 'social-updated' && type !== 'friends-updated') return;
  void load('notices', true);
  if (state.page.route !== 'friends') return;
  void load('invitations', true);
  void load('blocked', true);
});
for (const event of ['korvane-account-changed', 'korvane-account-expired', 'korvane-session-ended'] as const)
  on(event, () => {
    forgetNetwork();
    stopTyping();
    emit('korvane-social-count', { count: 0 });
  });
