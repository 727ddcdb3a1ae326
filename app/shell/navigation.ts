import { consumeAccountLink } from '../account/door';
import { hub, type RouteSnapshot } from '../core/hub';
import { state } from '../core/state';
import { createRouteHistory } from './route-history';

/** The tab's own storage; browsers that forbid it throw at the first touch. */
const tabStorage = {
  getItem: (key: string) => sessionStorage.getItem(key),
  setItem: (key: string, value: string) => sessionStorage.setItem(key, value),
};

export const navigation = createRouteHistory({
  history,
  storage: tabStorage,
  address: () => location.pathname + location.search,
  onMove(snapshot, { to, accept, restore }) {
    // The back button closes what lies over the page first, as it does on a phone.
    const moved =
      !hub.closeBackOverlay() && hub.navigate(snapshot.route, { fromPop: true, popIndex: to, snapshot });
    if (moved) accept();
    else restore();
  },
});

/** A link or the player changed the address of the open page. A move through the history carries its entry's state. */
export function followAddress(): void {
  if (history.state) return;
  consumeAccountLink();
  navigation.follow(() => {
    const route = location.hash.slice(1);
    // The first run comes first; its own two pages belong to it.
    if (!state.screens.onboardingPending || ['welcome', 'account'].includes(route)) {
      hub.navigate(route, { replace: false });
    }
  });
}

export const routeSnapshot = (): RouteSnapshot => {
  const { route, mode } = state.page;
  const { accountMode = 'login', legalTab = '' } = state.account;
  return { route, mode, accountMode, legalTab };
};

const isInRoom = ({ route, mode }: RouteSnapshot) =>
  mode === 'online' && (route === 'online' || route === 'game');

/**
 * Notes the route on show in the browser's history. A room's lobby and its table are one place there: going
 * back from either leads out of the room, and never to a table that is closed by now.
 */
export function recordRoute(replace = false): void {
  const next = routeSnapshot();
  const current = navigation.current();
  navigation.commit(next, replace || (current !== undefined && isInRoom(current) && isInRoom(next)));
}
