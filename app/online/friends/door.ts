/**
 * What other rooms call of the friends. All of it works in the background and comes after the first page, so until
 * then these calls are quiet.
 */
type Background = typeof import('./background');

let background: Background | undefined;
let arrival: Promise<Background | undefined> | undefined;

function arrive(): Promise<Background | undefined> {
  arrival ??= import('./background').then(
    (code) => {
      background = code;
      return code;
    },
    () => {
      // The next render tries again.
      arrival = undefined;
      return undefined;
    },
  );
  return arrival;
}

export const refreshFriends = async (force?: boolean): Promise<void> =>
  (await arrive())?.refreshFriends(force);

let hasStarted = false;

/** The page has been drawn: from now on the server may know that somebody is here. */
export async function startAppPresence(): Promise<void> {
  hasStarted = true;
  // The browser shows the first page before it fetches anything for this.
  await new Promise((shown) => setTimeout(shown));
  (await arrive())?.startAppPresence();
}

/** Called at every render: brings what the route on show needs. */
export function syncFriendsRoute(): void {
  background?.syncFriendsRoute();
  background?.syncPlayerNetworkRoute();
  if (hasStarted && !background) void startAppPresence();
}
