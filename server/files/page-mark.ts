import { networkInterfaces } from 'node:os';

/** What phones in the same network must type where this machine says "localhost". */
export function originInNetwork(origin: string): string | undefined {
  const url = new URL(origin);
  if (!['localhost', '127.0.0.1', '[::1]'].includes(url.hostname)) return undefined;
  const addresses = Object.values(networkInterfaces()).flatMap((addresses) => addresses ?? []);
  const address = addresses.find(({ family, internal }) => family === 'IPv4' && !internal)?.address;
  if (!address) return undefined;
  url.hostname = address;
  return url.origin;
}

/**
 * Tells the page that it comes from a game server, which it then plays on. Copies of the page that lie elsewhere
 * lack the mark and look for the official one. What friends in the same network must type is only for somebody here.
 */
export const markPage = (page: string, inNetwork = ''): string =>
  page.replace('</title>', `</title>\n    <meta name="korvane-game-server" content="${inNetwork}" />`);
