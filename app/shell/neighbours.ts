import type { GameView } from '../../shared/game';
import { type Markup, nothing } from '../../shared/markup';
import { downloaded } from '../core/downloaded';
import type { StorePurchase } from '../core/native';

/**
 * Services of neighbouring rooms that the shell calls and that are not built yet. Each answers as a service does
 * that has nothing to do. Whoever builds one replaces its line by `export { name } from '…'`.
 */
const quiet = () => {};
const no = () => false;
const done = () => Promise.resolve();

// app/account
export const refreshAccountDetails: () => Promise<unknown> = done;
export const startServerMigrationNotice: () => void = quiet;
export const syncServerMigrationNotice: () => void = quiet;
export { publishGuestProfile } from '../account/guest-profile';
export { closeProfileSubview } from '../account/profile-links';
export { syncRemoteAvatars } from '../account/remote-photos';

// app/online
export const stopCommunications: () => void = quiet;
export const resumeCommunications: () => void = quiet;
export const syncFriendsRoute: () => void = quiet;
export const refreshFriends: (force?: boolean) => Promise<unknown> = done;
export const friendPlayerButton: (id: string) => Markup = () => nothing;
export const syncDiscoveryRoute: () => void = quiet;
export const syncPlayerNetworkRoute: () => void = quiet;
export const startAppPresence: () => void = quiet;
export { closeSocial, isSocialOpen, openSocial, syncSocial } from '../online/conversation';
export { privateRoomInput } from '../online/private-room';

// app/services
export const startUpdates: () => void = quiet;
export const startAnnouncements: () => void = quiet;
export const syncAnnouncementSafety: () => void = quiet;
export const syncServiceRoute: () => void = quiet;
export const syncStoreAccess: () => void = quiet;
export const disposeCardPreview: () => void = quiet;
// The store is asked for rarely, so it is not part of the first download.
const store = () => downloaded(import('../services/store'));
export const buyDeckDialog = async () => (await store()).buyDeckDialog();
export const purchase = async (productId: string) => (await store()).purchase(productId);
export const confirmPurchases = async (purchases: StorePurchase[]) =>
  (await store()).confirmPurchases(purchases);

// app/salon
export const syncExactStudio: (game?: GameView) => Promise<unknown> = done;
export const waitForStudioFrame: () => Promise<unknown> = done;
export const preloadSelectedGameSalon: () => void = quiet;
export const closeAdvancedStudio: () => boolean = no;
export const closeUniverseOverlay: () => boolean = no;

// app/screens
export { comfortSettings, syncComfort } from '../screens/comfort';
export { receiveInvitation } from '../screens/invitation';
export { paceSelect, rosterEditor, soundSettings } from '../screens/setup-panels';
