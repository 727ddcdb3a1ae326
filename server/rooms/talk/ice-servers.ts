import { createHmac } from 'node:crypto';
import type { IceServer } from '../../../shared/protocol/talk';

const HOUR = 60 * 60 * 1000;
/** The credentials change this often, and each is worth as much again. */
const STRETCH = 6 * HOUR;

/** Addresses stand in one setting, with commas between them. */
export interface IceSettings {
  KORVANE_STUN?: string;
  KORVANE_TURN?: string;
  /** The secret that this server shares with the TURN server. */
  KORVANE_TURN_SECRET?: string;
}

const addresses = (setting = '') =>
  setting
    .split(',')
    .map((address) => address.trim())
    .filter(Boolean);

/**
 * What helps the player's device to reach the others. On one machine or in one house nothing is needed. Whoever
 * has credentials for the TURN server can send anything through it, so they end on their own.
 */
export function iceServers(settings: IceSettings, playerId: string, now: number): IceServer[] {
  const stun = addresses(settings.KORVANE_STUN);
  const turn = addresses(settings.KORVANE_TURN);
  const secret = settings.KORVANE_TURN_SECRET;
  const servers: IceServer[] = stun.length ? [{ urls: stun }] : [];
  if (turn.length && secret) {
    const end = (Math.floor(now / STRETCH) + 2) * STRETCH;
    const username = `${end / 1000}:${playerId}`;
    const credential = createHmac('sha1', secret).update(username).digest('base64');
    servers.push({ urls: turn, username, credential });
  }
  return servers;
}
