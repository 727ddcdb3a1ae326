import { emit } from '../../core/events';
import { state } from '../../core/state';
import { focusHeading } from '../../kit/focus';

/** Opens one part of the profile page; `overview` is the page itself. */
export function showProfileView(view: string): void {
  state.profileView = view;
  emit('korvane-refresh');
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

/** Ways into the rooms of the profile, on buttons of any screen; the first attribute that a button carries counts. */
const WAYS: readonly [attribute: string, go: (value: string) => void][] = [
  ['profileView', showProfileView],
  [
    'accountMode',
    (mode) => {
      state.accountMode = mode;
      scrollTo({ top: 0, behavior: 'instant' });
      emit('korvane-extra-route', 'account');
    },
  ],
  [
    'legal',
    (tab) => {
      state.legalTab = tab;
      emit('korvane-extra-route', 'legal');
    },
  ],
];

document.addEventListener('click', ({ target }) => {
  const button = (target as Element).closest('button');
  for (const [attribute, go] of WAYS) {
    const value = button?.dataset[attribute];
    if (value) return go(value);
  }
});
