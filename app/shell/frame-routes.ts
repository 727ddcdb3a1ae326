/**
 * Holds the navigation's data and the questions asked of it by route: the page's name, the tab to
 * light up and whether the tabs are hidden. The two lists of destinations are separate, so a label
 * may differ between them, as "Jouer en ligne" and "Jouer" do for the same route.
 */
export interface Destination {
  route: string;
  label: string;
  icon: string;
}

export const DESTINATIONS: readonly Destination[] = [
  { route: 'home', label: 'Accueil', icon: 'home' },
  { route: 'setup', label: 'Duel', icon: 'play' },
  { route: 'online', label: 'Jouer en ligne', icon: 'users' },
  { route: 'shop', label: 'Boutique', icon: 'shop' },
  { route: 'tutorial', label: 'Apprendre', icon: 'book' },
  { route: 'profile', label: 'Mon profil', icon: 'user' },
  { route: 'help', label: 'Aide et assistance', icon: 'help' },
  { route: 'settings', label: 'Paramètres', icon: 'settings' },
];

/** The tabs of a phone. */
export const MOBILE_DESTINATIONS: readonly Destination[] = [
  { route: 'home', label: 'Accueil', icon: 'home' },
  { route: 'online', label: 'Jouer', icon: 'play' },
  { route: 'shop', label: 'Boutique', icon: 'shop' },
  { route: 'profile', label: 'Profil', icon: 'user' },
];

/**
 * Destinations lend their labels to the page names; only routes outside that list need an entry
 * here. A later entry for the same route would win.
 */
const PAGE_NAMES = new Map([
  ...DESTINATIONS.map(({ route, label }) => [route, label] as const),
  ['devices', 'Mes appareils'],
  ['diagnostic', 'Diagnostic'],
  ['account', 'Mon compte'],
  ['friends', 'Mes amis'],
  ['visit', 'Visite'],
  ['salon', 'Mon univers'],
  ['rules', 'Règles'],
  ['history', 'Historique'],
  ['practice', 'Entraînement'],
  ['inventory', 'Mes objets'],
  ['about', 'À propos'],
  ['notifications', 'Notifications'],
  ['legal', 'Documents'],
  ['updates', 'Mises à jour'],
]);

export const pageName = (route: string): string => PAGE_NAMES.get(route) ?? 'Korvane';

/** Which routes light up which tab; a route of no family lights none. */
const FAMILIES: Record<string, readonly string[]> = {
  home: ['home'],
  online: ['online', 'setup', 'rules', 'tutorial', 'practice'],
  shop: ['shop', 'inventory'],
  profile: [
    'profile',
    'account',
    'settings',
    'devices',
    'diagnostic',
    'history',
    'friends',
    'salon',
    'about',
    'legal',
  ],
};

/**
 * "rules" gives "online", while "help" gives undefined. A route listed in two families would light
 * the first.
 */
export const mobileDestination = (route: string): string | undefined =>
  Object.keys(FAMILIES).find((tab) => FAMILIES[tab]!.includes(route));

/**
 * The salon belongs to the profile family, yet shows no tabs.
 */
export const mobileNavigationHidden = (route: string, onboarding = false): boolean =>
  onboarding || ['welcome', 'game', 'salon', 'visit'].includes(route);
