/*
 * Turns the settings and the port into the lines printed at the start, and into the origin under
 * which a browser on this machine opens the game. The greeting takes that origin first, derives
 * the address for other devices from it, and drops the lines that don't apply.
 */
import { isIPv6 } from 'node:net';
import { originInNetwork } from './files/page-mark';
import type { Settings } from './settings';

/**
 * No browser can open these as a host, and an unset address counts among them, so originOf puts
 * localhost in their place.
 */
const EVERYWHERE = [undefined, '0.0.0.0', '::'];
const HERE = ['localhost', '127.0.0.1', '::1'];

/** Where a browser on this machine finds the game. */
export function originOf({ address, certificate }: Settings, port: number): string {
  const isHere = EVERYWHERE.includes(address) || HERE.includes(address!);
  // An IPv6 address needs brackets, or its colons would run into the port: 2001:db8::1 with port
  // 8081 gives [2001:db8::1]:8081.
  const host = isHere ? 'localhost' : isIPv6(address!) ? `[${address}]` : address;
  return `${certificate ? 'https' : 'http'}://${host}:${port}`;
}

/** Tells whoever has started the server what it does with their settings. */
export function greeting(settings: Settings, port: number): string {
  const { address, mail, voices } = settings;
  const origin = originOf(settings, port);
  const elsewhere = EVERYWHERE.includes(address) && originInNetwork(origin);
  const mails = !mail
    ? 'Mails are off: players confirm no addresses and get no new passwords.'
    : 'folder' in mail
      ? `Mails to players become files in ${mail.folder}`
      : `Mails to players go through ${new URL(mail.server).host}, from ${mail.from}`;
  const relay = voices.turn.length
    ? `Voices that find no direct way are relayed by ${voices.turn.join(', ')}`
    : 'No server relays voices (KORVANE_TURN): some players in different networks will not hear each other.';
  return [
    `Korvane is ready: ${origin}/`,
    elsewhere && `Phones on the same network open ${elsewhere}/`,
    `It listens on ${EVERYWHERE.includes(address) ? 'all addresses of this machine' : `${address} alone`}, port ${port}.`,
    mails,
    relay,
  ]
    .filter(Boolean)
    .join('\n');
}
