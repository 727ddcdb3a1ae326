import { registerControls } from '../../core/actions';
import { hub } from '../../core/hub';
import { state } from '../../core/state';
import { focusHeading } from '../../kit/focus';

/** Opens one part of the profile page; `overview` is the page itself. */
export function showProfileView(view: string): void {
  state.profileView = view;
  hub.render();
  scrollTo({ top: 0, behavior: 'instant' });
  focusHeading();
}

/** Going back leads from a part of the profile page to the page; false when there is nothing to close. */
export function closeProfileSubview(): boolean {
  const { route, profileView = 'overview' } = state;
  if (route !== 'profile' || profileView === 'overview') return false;
  showProfileView('overview');
  return true;
}

registerControls({
  profileView: showProfileView,
  accountMode(mode) {
    state.accountMode = mode;
    scrollTo({ top: 0, behavior: 'instant' });
    hub.navigate('account');
  },
  legal(tab) {
    state.legalTab = tab;
    hub.navigate('legal');
  },
});
