/*
 * Ties each route name to the function that draws its screen. `isRoute` is the gate: `navigate`
 * turns down a name it rejects, and the start falls back to `home`. `screenOf` then gives the
 * screen, with a shared substitute for names outside the map. Screens imported at the top come
 * with this module, while those made by `lazy` import theirs through `later`.
 */
import { clubHome } from '../../older/door';
import type { Markup } from '../../shared/markup';
import { gameView } from '../core/game-view';
import { state } from '../core/state';
import { sessionRecovery } from '../online/room/recovery';
import { gameSalonGate } from '../online/room/salon-gate';
import { navigationHome as ludoHome } from '../screens/home';
import { onboardingScreen } from '../screens/onboarding/onboarding';
import { navigationSetup } from '../screens/setup/setup';
import { tableScreen } from '../table/screen';
import { later, type Screen } from './later';

/**
 * The order decides what a player sees on this one route: recovery first, then the gate, then the
 * table.
 */
function game(): Markup {
  // Comes before any look at the game, because a game against robots may wait on this same route
  // while an online table is being found again.
  if (state.online.recoveringActive) return sessionRecovery();
  // A gate that returns null or undefined lets the table through, and only then is `gameView()`
  // read.
  return gameSalonGate() ?? tableScreen(gameView());
}

/** A screen that few players open first, by its name in the module that it comes with. */
const lazy = <Name extends string>(
  route: string,
  load: () => Promise<Record<Name, Screen>>,
  name: Name,
): [string, Screen] => [route, later(route, async () => (await load())[name])];

/** Every screen of the application. Names come from outside, from an address or an attribute, so it is a map. */
const ROUTES = new Map<string, Screen>([
  lazy('devices', () => import('../online/devices/devices'), 'playerDevicesScreen'),
  lazy('diagnostic', () => import('../online/devices/diagnostic'), 'connectionDiagnosticScreen'),
  ['welcome', onboardingScreen],
  lazy('updates', () => import('../services/updates/screen'), 'updatesScreen'),
  lazy('friends', () => import('../online/friends/screen'), 'friendsScreen'),
  lazy('visit', () => import('../online/friends/visit'), 'visitScreen'),
  lazy('practice', () => import('../screens/learning/practice'), 'practiceScreen'),
  ['home', ludoHome],
  ['setup', navigationSetup],
  lazy('rules', () => import('../screens/rules/rules'), 'rules'),
  lazy('online', () => import('../online/directory/community'), 'communityScreen'),
  ['game', game],
  lazy('tutorial', () => import('../screens/learning/tutorial'), 'tutorial'),
  lazy('salon', () => import('../salon/universe/screen'), 'modelSalonScreen'),
  lazy('shop', () => import('../services/shop/store-screen'), 'boutiqueScreen'),
  lazy('inventory', () => import('../services/shop/store-screen'), 'inventoryScreen'),
  lazy('account', () => import('../account/account-screen'), 'accountScreen'),
  lazy('notifications', () => import('../services/notices/screen'), 'serviceNotifications'),
  lazy('help', () => import('../services/help/screen'), 'serviceHelp'),
  lazy('legal', () => import('../services/notices/documents'), 'serviceLegal'),
  lazy('history', () => import('../screens/history'), 'historyScreen'),
  lazy('settings', () => import('../screens/settings/settings'), 'settingsScreen'),
  lazy('profile', () => import('../account/profile/page'), 'fullProfile'),
  lazy('about', () => import('../screens/about'), 'about'),
]);

/**
 * The match is exact. An address without a hash gives an empty name, which is no key here, so the
 * start opens `home`.
 */
export const isRoute = (name: string): boolean => ROUTES.has(name);

/**
 * Filled by the first unknown name and reused for the following ones, so `later` runs once for all
 * of them.
 */
let elsewhere: Screen | undefined;

/** A place that no screen belongs to still has a way on, whose code comes only then. */
export const screenOf = (route: string): Screen =>
  ROUTES.get(route) ?? (elsewhere ??= later(route, clubHome));
