import { endAdvice } from '../../older/door';
import { closeProfileSubview } from '../account/door';
import { hub } from '../core/hub';
import { state } from '../core/state';
import { closeThemedSelect } from '../kit/themed-select';
import { closeSocial, isSocialOpen } from '../online/talk/door';
import { closeAdvancedStudio, closeUniverseOverlay } from '../salon/door';
import { closeOnboardingSubview } from '../screens/onboarding/onboarding';
import { closeReactionTray } from '../table/reactions/tray';
import { closeModal, dialogKind } from './dialog';
import { closeLudoMenu } from './frame-menu';
import { navigation } from './navigation';

function closeConversation(): boolean {
  if (!isSocialOpen()) return false;
  closeSocial();
  return true;
}

/** Closing the suit choice gives its play up, so one step covers both. */
function closeDialog(): boolean {
  if (!dialogKind()) return false;
  closeModal();
  return true;
}

export function closeMascot(): boolean {
  const wasOpen = endAdvice();
  if (wasOpen) hub.render();
  return wasOpen;
}

/** From the topmost to the lowest; each says whether it had something to close. */
const OVERLAYS: readonly (() => boolean | undefined)[] = [
  closeProfileSubview,
  closeOnboardingSubview,
  () => window.kvDismissMigrationNotice?.(),
  () => window.kvDismissReleaseNotice?.(),
  closeAdvancedStudio,
  closeThemedSelect,
  () => closeReactionTray(true),
  closeLudoMenu,
  closeDialog,
  closeConversation,
  closeMascot,
  closeUniverseOverlay,
];

export const closeBackOverlay = (): boolean => OVERLAYS.some((close) => close());

/** The back button of the page and of the phone; false when there is nothing left to go back from. */
export function goBack(): boolean {
  if (closeBackOverlay()) return true;
  const previous = navigation.previous();
  if (previous) {
    const { entry, index } = previous;
    hub.navigate(entry.route, { snapshot: entry, historyTarget: index });
  } else if (state.page.route !== 'home') hub.navigate('home', { replace: true });
  else return false;
  return true;
}
