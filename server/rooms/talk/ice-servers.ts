import { createHmac } from 'node:crypto';
import type { IceServer } from '../../../shared/protocol/talk';

const HOUR = 60 * 60 * 1000;
/** The credentials change this often, and each is worth as much again. */
const STRETCH = 6 * HOUR;

/** The servers by which players' devices find each other (STUN), and those that relay what can't go directly (TURN). */
export interface VoiceSettings {
  stun: string[];
  turn: string[];
  /** The secret that this server shares with the TURN server. */
  secret?: string;
}

export const NO_HELP: VoiceSettings = { stun: [], turn: [] };

/**
 * What helps the player's device to reach the others. On one machine or in one house nothing is needed. Whoever
 * has credentials for the TURN server can send anything through it, so they end on their own.
 */
export function iceServers(
  { stun, turn, secret }: VoiceSettings,
  playerId: string,
  now: number,
): IceServer[] {
  const servers: IceServer[] = stun.length ? [{ urls: stun }] : [];
  if (turn.length && secret) {
    const end = (Math.floor(now / STRETCH) + 2) * STRETCH;
    const username = `${end / 1000}:${playerId}`;
    const credential = createHmac('sha1', secret).update(username).digest('base64');
    servers.push({ urls: turn, username, credential });
  }
  return servers;
}
