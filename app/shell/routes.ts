import { html } from '../../shared/markup';
import { header } from '../kit/index';
import { pageName } from './frame-routes';
import type { Screen } from './later';

/** The page of a screen that is still being built. */
const announced =
  (route: string): Screen =>
  () =>
    html`<section class="stack">${header(pageName(route), 'Cette page est en préparation.')}</section>`;

/** Every screen of the application. Names come from outside, from an address or an attribute, so it is a map. */
const ROUTES = new Map<string, Screen>(
  [
    'devices',
    'diagnostic',
    'welcome',
    'updates',
    'friends',
    'visit',
    'practice',
    'home',
    'setup',
    'rules',
    'online',
    'game',
    'tutorial',
    'salon',
    'shop',
    'inventory',
    'account',
    'notifications',
    'help',
    'legal',
    'history',
    'settings',
    'profile',
    'about',
  ].map((route) => [route, announced(route)]),
);

export const isRoute = (name: string): boolean => ROUTES.has(name);

export const screenOf = (route: string): Screen => ROUTES.get(route) ?? ROUTES.get('home')!;
