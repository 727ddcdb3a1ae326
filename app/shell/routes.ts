import { html, type Markup } from '../../shared/markup';
import { gameView } from '../core/game-view';
import { state } from '../core/state';
import { header } from '../kit/index';
import { isSelectableCard } from '../table/card-selection';
import { tableScreen } from '../table/table-screen';
import { pageName } from './frame-routes';
import type { Screen } from './later';
import { gameSalonGate, sessionRecovery } from './neighbours';

/** The page of a screen that is still being built. */
const announced =
  (route: string): Screen =>
  () =>
    html`<section class="stack">${header(pageName(route), 'Cette page est en préparation.')}</section>`;

function game(): Markup {
  if (state.recoveringActive) return sessionRecovery();
  const gate = gameSalonGate();
  if (gate.toString()) return gate;
  return tableScreen(gameView(), (card, shown) => isSelectableCard(shown, state.selected, card));
}

/**
 * Every screen of the application. Names come from outside, from an address or an attribute, so it is a map.
 * Screens that few players open first come through `later(route, () => import('…').then(({ screen }) => screen))`.
 */
const ROUTES = new Map<string, Screen>([
  ['devices', announced('devices')],
  ['diagnostic', announced('diagnostic')],
  ['welcome', announced('welcome')],
  ['updates', announced('updates')],
  ['friends', announced('friends')],
  ['visit', announced('visit')],
  ['practice', announced('practice')],
  ['home', announced('home')],
  ['setup', announced('setup')],
  ['rules', announced('rules')],
  ['online', announced('online')],
  ['game', game],
  ['tutorial', announced('tutorial')],
  ['salon', announced('salon')],
  ['shop', announced('shop')],
  ['inventory', announced('inventory')],
  ['account', announced('account')],
  ['notifications', announced('notifications')],
  ['help', announced('help')],
  ['legal', announced('legal')],
  ['history', announced('history')],
  ['settings', announced('settings')],
  ['profile', announced('profile')],
  ['about', announced('about')],
]);

export const isRoute = (name: string): boolean => ROUTES.has(name);

export const screenOf = (route: string): Screen => ROUTES.get(route) ?? ROUTES.get('home')!;
