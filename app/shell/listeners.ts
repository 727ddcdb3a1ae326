/*
 * Connects browser events and the application's own events to the shell: history, storage and keys
 * on one side, routes, dialogs, redraws, counts and purchases on the other. Most handlers just
 * pass the event on to the module that does the work. The end of a session is handled here,
 * because it clears the online state before it moves the player.
 */
import { downloaded } from '../core/downloaded';
import { on } from '../core/events';
import { tellFailure } from '../core/failure';
import { hub } from '../core/hub';
import { clearLocal } from '../core/persist';
import { SAVE_KEY } from '../core/save';
import { state } from '../core/state';
import { toast } from '../core/toast';
import { setMode, setRoute } from '../core/whereabouts';
import { synchronizeRoomView } from '../online/room/session';
import { restorePurchases, takePurchases } from '../services/shop/purchases';
import { listenToControls } from './controls';
import { closeModal, modal } from './dialog';
import { explainFields } from './field-errors';
import { onKey } from './keyboard';
import { followAddress, navigation } from './navigation';
import { setNotificationCount } from './notification-count';
import { selectTappedNumbers } from './number-fields';

/** Everything that reaches the shell from the page, from other rooms and from the Android application. */
export function listen(): void {
  // A step through the history can fire both events. followAddress returns at once when the entry
  // carries a state, so such a step is not also taken for a new link.
  addEventListener('popstate', navigation.pop);
  addEventListener('hashchange', followAddress);
  addEventListener('storage', ({ key, newValue }) => {
    // Erased in another tab; this one would write everything again.
    if (key === SAVE_KEY && newValue === null) clearLocal();
  });
  document.addEventListener('keydown', onKey);
  listenToControls();
  explainFields();
  selectTappedNumbers();

  // Both helpers look up the hub's method when the event arrives, not while listening is being set
  // up.
  const goTo = (route: string) => () => void hub.navigate(route);
  const render = () => hub.render();
  on('korvane-extra-route', (route) => hub.navigate(route));
  on('korvane-open-studio', goTo('salon'));
  on('korvane-preview-room-salon', goTo('visit'));
  on('korvane-visit-salon', goTo('visit'));
  on('korvane-return-room-salon', goTo('online'));
  on('korvane-refresh', render);
  on('korvane-scene-update', render);
  on('korvane-discovery-update', synchronizeRoomView);
  on('korvane-open-dialog', ({ title, body }) => modal(title, body));
  on('korvane-close-dialog', closeModal);
  on('korvane-fullscreen-help', (help) => {
    // The help code is fetched when it is asked for; a failed download goes to tellFailure.
    downloaded(import('../table/full-screen/help')).then((code) => code.fullScreenHelp(help), tellFailure);
  });
  on('korvane-social-count', ({ count }) => setNotificationCount('social', count));
  on('korvane-session-ended', leaveEndedSession);
  on('korvane-purchases', takePurchases);
  on('korvane-resume', restorePurchases);
}

/**
 * The order matters: replace is worked out from the page still on show, before setMode and
 * setRoute change it. From an online table it is true and the account page takes over that history
 * entry; from an offline game it is false and a new entry is added.
 */
function leaveEndedSession(): void {
  // Going back must not lead to a table that is closed; a local one goes on.
  const replace = state.page.mode === 'online' && state.page.route === 'game';
  state.activeSession = undefined;
  Object.assign(state.online, { room: undefined, recoveringActive: false, recoveryError: undefined });
  setMode('offline');
  setRoute('home');
  hub.navigate('account', { replace });
  toast('Cette session a été déconnectée ou a expiré. Reconnectez-vous.');
}
