import { onDemand } from '../../core/on-demand';

/** What goes on in the background between players. It comes after the first page; until then it is quiet. */
const background = onDemand(() => import('./background'));

export const refreshFriends = async (force?: boolean): Promise<void> =>
  (await background.load()).refreshFriends(force);

let hasStarted = false;

/** The page has been drawn: from now on the server may know that somebody is here. */
export function startAppPresence(): void {
  hasStarted = true;
  // The browser shows the first page before it fetches anything for this; without a connection the next render tries.
  setTimeout(() => {
    background.load().then(
      (loaded) => loaded.startAppPresence(),
      () => {},
    );
  });
}

/** Called at every render: brings what the route on show needs. */
export function syncFriendsRoute(): void {
  const here = background.now();
  here?.syncFriendsRoute();
  here?.syncPlayerNetworkRoute();
  if (hasStarted && !here) startAppPresence();
}
