import { type Markup, nothing } from '../../../shared/markup';

/** What other rooms call of the friends. What is not built yet is quiet. */
export const refreshFriends = (_force?: boolean): Promise<unknown> => Promise.resolve();
export const friendPlayerButton = (_playerId: string): Markup => nothing;
/** Called at every render: brings what the route on show needs. */
export const syncFriendsRoute = (): void => {};
export const syncPlayerNetworkRoute = (): void => {};
export const startAppPresence = (): void => {};
