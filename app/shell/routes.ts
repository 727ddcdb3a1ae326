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

/**
 * Every screen of the application. Names come from outside, from an address or an attribute, so it is a map.
 * Screens that few players open first come through `later(route, () => import('…').then(({ screen }) => screen))`.
 */
const ROUTES = new Map<string, Screen>([
  [
    'devices',
    later('devices', () =>
      import('../online/devices/devices').then(({ playerDevicesScreen }) => playerDevicesScreen),
    ),
  ],
  [
    'diagnostic',
    later('diagnostic', () =>
      import('../online/devices/diagnostic').then(
        ({ connectionDiagnosticScreen }) => connectionDiagnosticScreen,
      ),
    ),
  ],
  ['welcome', onboardingScreen],
  [
    'updates',
    later('updates', () => import('../services/updates/screen').then(({ updatesScreen }) => updatesScreen)),
  ],
  [
    'friends',
    later('friends', () => import('../online/friends/screen').then(({ friendsScreen }) => friendsScreen)),
  ],
  ['visit', later('visit', () => import('../online/friends/visit').then(({ visitScreen }) => visitScreen))],
  [
    'practice',
    later('practice', () =>
      import('../screens/learning/practice').then(({ practiceScreen }) => practiceScreen),
    ),
  ],
  ['home', navigationHome],
  ['setup', navigationSetup],
  ['rules', later('rules', () => import('../screens/rules/rules').then(({ rules }) => rules))],
  [
    'online',
    later('online', () =>
      import('../online/directory/community').then(({ communityScreen }) => communityScreen),
    ),
  ],
  ['game', game],
  [
    'tutorial',
    later('tutorial', () => import('../screens/learning/tutorial').then(({ tutorial }) => tutorial)),
  ],
  [
    'salon',
    later('salon', () => import('../salon/universe/screen').then(({ universeScreen }) => universeScreen)),
  ],
  [
    'shop',
    later('shop', () => import('../services/shop/store-screen').then(({ boutiqueScreen }) => boutiqueScreen)),
  ],
  [
    'inventory',
    later('inventory', () =>
      import('../services/shop/store-screen').then(({ inventoryScreen }) => inventoryScreen),
    ),
  ],
  [
    'account',
    later('account', () => import('../account/account-screen').then(({ accountScreen }) => accountScreen)),
  ],
  [
    'notifications',
    later('notifications', () =>
      import('../services/notices/screen').then(({ notificationsScreen }) => notificationsScreen),
    ),
  ],
  ['help', later('help', () => import('../services/help/screen').then(({ helpScreen }) => helpScreen))],
  [
    'legal',
    later('legal', () =>
      import('../services/notices/documents').then(({ documentsScreen }) => documentsScreen),
    ),
  ],
  [
    'history',
    later('history', () => import('../screens/history').then(({ historyScreen }) => historyScreen)),
  ],
  [
    'settings',
    later('settings', () =>
      import('../screens/settings/settings').then(({ settingsScreen }) => settingsScreen),
    ),
  ],
  [
    'profile',
    later('profile', () => import('../account/profile/page').then(({ fullProfile }) => fullProfile)),
  ],
  ['about', later('about', () => import('../screens/about').then(({ about }) => about))],
]);

export const isRoute = (name: string): boolean => ROUTES.has(name);

export const screenOf = (route: string): Screen => ROUTES.get(route) ?? ROUTES.get('home')!;
