import type { Markup } from '../../shared/markup';
import { gameView } from '../core/game-view';
import { state } from '../core/state';
import { sessionRecovery } from '../online/room/recovery';
import { gameSalonGate } from '../online/room/salon-gate';
import { navigationHome } from '../screens/home';
import { onboardingScreen } from '../screens/onboarding/onboarding';
import { navigationSetup } from '../screens/setup/setup';
import type { Selectable } from '../table/hand/hand';
import { isSelectableCard } from '../table/hand/selection';
import { tableScreen } from '../table/screen';
import { later, type Screen } from './later';

function game(): Markup {
  if (state.recoveringActive) return sessionRecovery();
  const selectable: Selectable = (card, shown) => isSelectableCard(shown, state.selected, card);
  return gameSalonGate() ?? tableScreen(gameView(), selectable);
}

/** A screen that few players open first. */
const lazy = (route: string, load: () => Promise<Screen>): [string, Screen] => [route, later(route, load)];

/** Every screen of the application. Names come from outside, from an address or an attribute, so it is a map. */
const ROUTES = new Map<string, Screen>([
  lazy('devices', () =>
    import('../online/devices/devices').then(({ playerDevicesScreen }) => playerDevicesScreen),
  ),
  lazy('diagnostic', () =>
    import('../online/devices/diagnostic').then(
      ({ connectionDiagnosticScreen }) => connectionDiagnosticScreen,
    ),
  ),
  ['welcome', onboardingScreen],
  lazy('updates', () => import('../services/updates/screen').then(({ updatesScreen }) => updatesScreen)),
  lazy('friends', () => import('../online/friends/screen').then(({ friendsScreen }) => friendsScreen)),
  lazy('visit', () => import('../online/friends/visit').then(({ visitScreen }) => visitScreen)),
  lazy('practice', () => import('../screens/learning/practice').then(({ practiceScreen }) => practiceScreen)),
  ['home', navigationHome],
  ['setup', navigationSetup],
  lazy('rules', () => import('../screens/rules/rules').then(({ rules }) => rules)),
  lazy('online', () =>
    import('../online/directory/community').then(({ communityScreen }) => communityScreen),
  ),
  ['game', game],
  lazy('tutorial', () => import('../screens/learning/tutorial').then(({ tutorial }) => tutorial)),
  lazy('salon', () => import('../salon/universe/screen').then(({ universeScreen }) => universeScreen)),
  lazy('shop', () => import('../services/shop/store-screen').then(({ boutiqueScreen }) => boutiqueScreen)),
  lazy('inventory', () =>
    import('../services/shop/store-screen').then(({ inventoryScreen }) => inventoryScreen),
  ),
  lazy('account', () => import('../account/account-screen').then(({ accountScreen }) => accountScreen)),
  lazy('notifications', () =>
    import('../services/notices/screen').then(({ notificationsScreen }) => notificationsScreen),
  ),
  lazy('help', () => import('../services/help/screen').then(({ helpScreen }) => helpScreen)),
  lazy('legal', () => import('../services/notices/documents').then(({ documentsScreen }) => documentsScreen)),
  lazy('history', () => import('../screens/history').then(({ historyScreen }) => historyScreen)),
  lazy('settings', () => import('../screens/settings/settings').then(({ settingsScreen }) => settingsScreen)),
  lazy('profile', () => import('../account/profile/page').then(({ fullProfile }) => fullProfile)),
  lazy('about', () => import('../screens/about').then(({ about }) => about)),
]);

export const isRoute = (name: string): boolean => ROUTES.has(name);

let elsewhere: Screen | undefined;

/** A place that no screen belongs to still has a way on, whose code comes only then. */
export const screenOf = (route: string): Screen =>
  ROUTES.get(route) ??
  (elsewhere ??= later(route, () => import('../older/club/home').then(({ clubHome }) => clubHome)));
