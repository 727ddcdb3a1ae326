/** The official services. A deployment of its own changes these three addresses and nothing else. */
export const KORVANE_SERVER = 'https://jeu.korvane.example';
export const KORVANE_ADMIN = 'https://gestion.korvane.example';
export const KORVANE_SITE = 'https://www.korvane.example';
/** The public site answers with and without its `www`. */
export const KORVANE_SITES: readonly string[] = [KORVANE_SITE, KORVANE_SITE.replace('//www.', '//')];
