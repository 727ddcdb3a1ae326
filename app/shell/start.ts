import { INTERFACE_VERSION } from '../../shared/version';
import { consumeAccountLink, startAccount, startServerMigrationNotice } from '../account/door';
import { installHub } from '../core/hub';
import { initialSessionRoute } from '../core/initial-state';
import { native } from '../core/native';
import { session } from '../core/session';
import { connectSound } from '../core/sound';
import { state } from '../core/state';
import { toast } from '../core/toast';
import { setMode, setRoute } from '../core/whereabouts';
import { loadLibrary } from '../library/lazy';
import { startAppPresence } from '../online/friends/door';
import { monitorDepartedRoom } from '../online/room/departed';
import { connectOnline, joinInvitation, recoverWhenReachable } from '../online/room/entry';
import { receiveInvitation } from '../online/room/invitation';
import { synchronizeRoomView } from '../online/room/session';
import { downloadTablePictures } from '../play/pictures';
import { initializeOnboarding, startOnboarding } from '../screens/onboarding/onboarding';
import { startAnnouncements } from '../services/notices/door';
import { startUpdates } from '../services/updates/door';
import { startTurnClockBadge } from '../table/turn-clock-badge';
import { closeBackOverlay, goBack } from './back';
import { betweenPresses } from './between-presses';
import { pending, whenFree } from './busy';
import { clipboard } from './clipboard';
import { closeModal, dialogKind, modal } from './dialog';
import { downloadScreens } from './later';
import { followVisibility, pause, resume } from './lifecycle';
import { listen } from './listeners';
import { navigation, recordRoute, routeSnapshot } from './navigation';
import { setNotificationCount } from './notification-count';
import { render } from './render';
import { navigate } from './router';
import { isRoute } from './routes';
import './information-dialogs';
import '../account/guest-actions';
import '../online/room/actions';
import '../play/add-deck';
import '../play/watch-hand';
import '../play/actions';

const CONNECTION_CHECK = 5000;
const ACCOUNT_MODES = ['register', 'login', 'forgot'];

installHub({
  render: betweenPresses(render),
  navigate,
  modal,
  closeModal,
  pending,
  synchronizeRoomView,
  joinInvitation,
  clipboard,
  closeBackOverlay,
  back: goBack,
  recordRoute,
  whenFree,
  dialogKind,
  setNotificationCount,
});
Object.assign(window, {
  korvaneVersion: INTERFACE_VERSION,
  kvPause: pause,
  kvResume: resume,
  kvBack: goBack,
});
listen();
startTurnClockBadge();
followVisibility();

/** A link may open the account screen in a mode; it must not do so again after a reload. */
function takeAccountLink(): boolean {
  const address = new URL(location.href);
  const mode = address.searchParams.get('account') ?? '';
  if (!ACCOUNT_MODES.includes(mode)) return false;
  state.account.accountMode = mode;
  address.searchParams.delete('account');
  history.replaceState(history.state, '', address);
  return true;
}

function requestedRoute(): string {
  const name = consumeAccountLink() || takeAccountLink() ? 'account' : location.hash.slice(1);
  return isRoute(name) ? name : 'home';
}

/** Whoever works on the game on this machine wants to see the page as it is now. */
async function forgetStoredPage(): Promise<void> {
  for (const worker of (await navigator.serviceWorker?.getRegistrations()) ?? []) await worker.unregister();
}

/** The salon is brought in line with the library as soon as that is here; without a line, when there is one again. */
function startLibrary(): void {
  loadLibrary().then(
    (library) => {
      // Only now the top line knows what a prepared table is called.
      if (state.page.route === 'game') render();
      return library.startObjectLibrary();
    },
    () => {},
  );
}

const first = initialSessionRoute(state, requestedRoute());
state.online.recoveringActive = Boolean(first.recoverCode);
setRoute(initializeOnboarding(first.route));
setMode(state.page.route === 'online' ? 'online' : first.mode);
startOnboarding();
navigation.init(routeSnapshot());
render();

// Nothing from here on is waited for: the page can be used, with or without a server.
startServerMigrationNotice();
startAccount();
startUpdates();
startAnnouncements();
const silently = () => {};
const decks = state.ownedDecks;
session().then(() => {
  // What the player may use is drawn on the first screens.
  if (state.ownedDecks !== decks) render();
}, silently);
startAppPresence();
startLibrary();
addEventListener('online', startLibrary);
if (new URLSearchParams(location.search).has('join')) receiveInvitation(location.href);
if (state.page.recoveredSave) {
  const told = 'Une partie de la sauvegarde était illisible. Vos données récupérables ont été conservées.';
  setTimeout(toast, 300, told);
}
// The recovery screen tells of a failure.
if (first.recoverCode) connectOnline(first.recoverCode).catch(silently);
if (!native && ['localhost', '127.0.0.1'].includes(location.hostname)) forgetStoredPage().catch(silently);
void monitorDepartedRoom();
setInterval(monitorDepartedRoom, CONNECTION_CHECK);
setInterval(recoverWhenReachable, CONNECTION_CHECK);
const pictures = downloadScreens().then(downloadTablePictures);
import('../table/sound/play').then((sound) => {
  sound.playMusicAfter(pictures);
  connectSound(sound);
}, silently);
