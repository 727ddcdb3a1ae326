/*
 * Works out, from the session, the settings, the game and the page, what may be shown at the
 * moment of the call. Nothing is kept between calls, so a caller that has waited must ask again.
 */
import { currentIdentity, currentSession } from '../../core/server';
import { state } from '../../core/state';
import { announcementGameBlocked } from './game-gate';

/** What may be shown now. */
export interface AnnouncementFlags {
  blocked: boolean;
  foreground: boolean;
  popup: boolean;
  system: boolean;
}

export function announcementFlags(permission: string): AnnouncementFlags {
  const { notifyUpdates, announcementsPopup, announcementsSystem } = state.settings;
  const session = currentSession();
  // Unset counts as wanted here and for popups; system notices need an explicit true.
  const isWanted = notifyUpdates !== false;
  return {
    blocked:
      Boolean(session?.expired || session?.revoked) ||
      announcementGameBlocked(state, currentIdentity()) ||
      document.body.dataset.onboardingActive === 'true',
    foreground: document.visibilityState === 'visible',
    popup: isWanted && announcementsPopup !== false,
    system: isWanted && announcementsSystem === true && permission === 'granted',
  };
}
