import { activeAccount } from '../../core/account-session';
import { registerControls } from '../../core/actions';
import { hub } from '../../core/hub';
import { state } from '../../core/state';
import { focusHeading } from '../../kit/focus';

/** Opens one part of the profile page; `overview` is the page itself. */
export function showProfileView(view: string): void {
  state.account.profileView = view;
  hub.render();
  scrollTo({ top: 0, behavior: 'instant' });
  focusHeading();
}

/** Going back leads from a part of the profile page to the page; false when there is nothing to close. */
export function closeProfileSubview(): boolean {
  const { route } = state.page;
  const { profileView = 'overview' } = state.account;
  if (route !== 'profile' || profileView === 'overview') return false;
  showProfileView('overview');
  return true;
}

registerControls({
  accountMode(mode, { dataset }) {
    Object.assign(state.account, { accountMode: mode, accountNotice: '' });
    state.account.accountVerifyIntent =
      mode === 'verify' || (state.account.accountVerifyIntent && !activeAccount());
    if (dataset.accountVerifyPending)
      state.account.accountVerifyPending = dataset.accountVerifyPending === 'true';
    scrollTo({ top: 0, behavior: 'instant' });
    hub.navigate('account');
  },
  legal(tab) {
    state.account.legalTab = tab;
    hub.navigate('legal');
  },
});
