import { INTERFACE_VERSION } from '../../shared/version';
import { consumeAccountLink, startAccount, startServerMigrationNotice } from '../account/door';
import { firstScreen, isLineSpared } from '../core/ahead';
import { on } from '../core/events';
import { gameView } from '../core/game-view';
import { installHub } from '../core/hub';
import { type FirstRoute, initialSessionRoute } from '../core/initial-state';
import { native } from '../core/native';
import { createScopedRefresh } from '../core/scoped-refresh';
import { currentIdentity } from '../core/server';
import { session } from '../core/session';
import { connectSound } from '../core/sound';
import { state } from '../core/state';
import { toast } from '../core/toast';
import { setMode, setRoute } from '../core/whereabouts';
import { libraryArrival, loadLibrary } from '../library/lazy';
import { startAppPresence } from '../online/friends/door';
import { monitorDepartedRoom } from '../online/room/departed';
import { connectOnline, recoverWhenReachable } from '../online/room/entry';
import { receiveInvitation } from '../online/room/invitation';
import { synchronizeRoomView } from '../online/room/session';
import { initializeOnboarding, startOnboarding } from '../screens/onboarding/onboarding';
import { startAnnouncements } from '../services/notices/door';
import { startUpdates } from '../services/updates/door';
import { startTurnClockBadge } from '../table/turn-clock-badge';
import { fetchAhead } from './ahead';
import { closeBackOverlay, goBack } from './back';
import { betweenPresses } from './between-presses';
import { pending, whenFree } from './busy';
import { clipboard } from './clipboard';
import { closeModal, dialogKind, modal } from './dialog';
import { followVisibility, pause, resume } from './lifecycle';
import { listen } from './listeners';
import { navigation, recordRoute, routeSnapshot } from './navigation';
import { setNotificationCount } from './notification-count';
import { render } from './render';
import { goOn, offerReopening } from './reopen';
import { navigate } from './router';
import { isRoute } from './routes';
import './rare-actions';
import '../online/room/actions';
import '../play/watch-hand';
import '../play/actions';

const CONNECTION_CHECK = 5000;
const ACCOUNT_MODES = ['register', 'login', 'forgot'];

installHub({
  render: betweenPresses(render),
  navigate,
  modal,
  closeModal,
  offerReopening,
  pending,
  synchronizeRoomView,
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

const silently = () => {};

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
  const name = takeAccountLink() ? 'account' : location.hash.slice(1);
  return isRoute(name) ? name : 'home';
}

/** A link from a mail counts once, so a saved game or room waits until the player goes back to it. */
const firstRoute = (): FirstRoute =>
  consumeAccountLink() ? { route: 'account', mode: 'offline' } : initialSessionRoute(state, requestedRoute());

/** Whoever works on the game on this machine wants to see the page as it is now. */
async function forgetStoredPage(): Promise<void> {
  for (const worker of (await navigator.serviceWorker?.getRegistrations()) ?? []) await worker.unregister();
}

/**
 * The salon is brought in line with the library as soon as that is here, and its objects get their names and pictures.
 * News of the library come again and again: they take no field from under the player's hands.
 */
async function followLibrary(): Promise<void> {
  const library = await libraryArrival;
  on(
    'korvane-library-changed',
    createScopedRefresh(() => !library.onLibraryRoute()),
  );
  library.startObjectLibrary();
}

/** Who has none yet gets the library early; without a line, when there is one again. */
function fetchLibrary(): void {
  if (!isLineSpared()) loadLibrary().catch(silently);
}

/** Whoever has never played lays down a first card before they pay for music. */
async function firstMove(): Promise<void> {
  const hasMoved = () => gameView()?.events.some(({ playerId }) => playerId === currentIdentity());
  if (state.stats.played > 0 || hasMoved()) return;
  await new Promise<void>((moved) =>
    on('korvane-card-motion', (moving) => {
      if (!moving && hasMoved()) moved();
    }),
  );
}

/** What nobody waits for leaves the line and the processor to the first screen. */
async function startRest(): Promise<void> {
  await firstScreen();
  startServerMigrationNotice();
  startUpdates();
  startAnnouncements();
  fetchLibrary();
  addEventListener('online', fetchLibrary);
  const sound = await import('../table/sound/play');
  sound.playMusicAfter(Promise.all([ahead, firstMove()]));
  connectSound(sound);
}

const first = firstRoute();
state.online.recoveringActive = Boolean(first.recoverCode);
setRoute(initializeOnboarding(first.route));
setMode(state.page.route === 'online' ? 'online' : first.mode);
startOnboarding();
navigation.init(routeSnapshot());
render();

// Nothing from here on is waited for: the page can be used, with or without a server.
startAccount();
session().catch(silently);
startAppPresence();
void followLibrary();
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
addEventListener('online', recoverWhenReachable);
const ahead = fetchAhead().catch(silently);
startRest().catch(silently);
goOn().catch(silently);
