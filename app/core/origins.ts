import { parseAddress } from '../../shared/address';
import { KORVANE_ADMIN, KORVANE_SERVER, KORVANE_SITE } from '../../shared/official-origins';

/** Where the services answered before they moved. Old invitations and old Android shells still say so. */
const RETIRED_ORIGINS: readonly string[] = [
  'https://korvane.example',
  'https://play.korvane.example',
  'https://api.korvane.example',
  'https://serveur.korvane.example',
  'https://admin.korvane.example',
  'https://tableau.korvane.example',
  'https://site.korvane.example',
  'https://bienvenue.korvane.example',
];

const OFFICIAL = { game: KORVANE_SERVER, admin: KORVANE_ADMIN, site: KORVANE_SITE };

const LOOPBACK_HOSTS = ['localhost', '127.0.0.1', '::1', '[::1]'];
/** The address by which the Android emulator reaches the machine that it runs on. */
const EMULATOR_HOST = '10.0.2.2';

export const isLoopbackHost = (hostname: string) => LOOPBACK_HOSTS.includes(hostname);
export const isDevelopmentHost = (hostname: string) => isLoopbackHost(hostname) || hostname === EMULATOR_HOST;

const isBare = (url: URL) => !url.username && !url.password && !url.search && !url.hash;

export const migratedGameOrigin = (origin: string): string =>
  RETIRED_ORIGINS.includes(origin) ? KORVANE_SERVER : origin;

export interface ServerTrust {
  /** Servers on this very machine count too. */
  development?: boolean;
  /** The server that this page comes from: it is trusted already, also over plain HTTP. */
  own?: string;
}

/** The origin of an address that a player or an invitation names; refusals are shown as they are. */
export function validateServerAddress(value: string, { development, own }: ServerTrust = {}): string {
  const url = parseAddress(value);
  if (!url) throw new Error('Utilisez une adresse de serveur complète, qui commence par https://.');
  if (!isBare(url) || !['https:', 'http:'].includes(url.protocol))
    throw new Error('Utilisez une adresse de serveur HTTPS sans identifiants ni paramètres.');
  const isTrusted = url.origin === own || (development && isDevelopmentHost(url.hostname));
  if (url.protocol === 'http:' && !isTrusted)
    throw new Error('Utilisez HTTPS. Le HTTP de développement est réservé à la connexion locale USB.');
  return url.origin;
}

/** Where the game server is: players are never asked for it. */
export function defaultServer(page: {
  origin: string;
  hostname: string;
  nativeServer: string;
  /** The server that has delivered the page, when it is a game server. */
  own?: string;
}): string {
  const url = parseAddress(page.nativeServer);
  if (url?.protocol === 'https:' && isBare(url)) return migratedGameOrigin(url.origin);
  return page.own ?? (isLoopbackHost(page.hostname) ? page.origin : KORVANE_SERVER);
}

/** A link to one of our services that is safe to show, whatever address was configured for it. */
export function publicServiceURL(kind: string, value: string): string {
  const own = Object.hasOwn(OFFICIAL, kind) ? OFFICIAL[kind as keyof typeof OFFICIAL] : KORVANE_SERVER;
  const url = parseAddress(value);
  const foreign = [...RETIRED_ORIGINS, ...Object.values(OFFICIAL).filter((origin) => origin !== own)];
  const safe = url?.protocol === 'https:' && !url.username && !url.password && !foreign.includes(url.origin);
  return safe ? url.href : `${own}/`;
}
