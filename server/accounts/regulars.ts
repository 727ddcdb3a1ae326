import type { Context } from 'hono';
import type { Store } from '../core/database';
import type { Env } from '../core/http';
import { NETWORK, type NetworkLimit } from '../core/limits';
import { networkLimit } from '../core/network';
import type { Timers } from '../core/timers';

type Clock = Pick<Timers, 'now'>;

/** The player, if that is somebody who is known here; otherwise nobody. */
export type Regulars = (playerId: string | undefined) => string;

const FIRST_EVENING = 12 * 60 * 60_000;
/** Whoever has finished a round by then has played on an earlier day. */
export const earlierDay = ({ now }: Clock): number => now() - FIRST_EVENING;

/**
 * Guests are made in a moment, by the thousand, and so are rounds between them. Whoever has played here before today is
 * somebody whom a neighbour's deeds don't concern.
 */
export function regularPlayers(store: Store, timers: Clock): Regulars {
  const find = store.prepare('SELECT id FROM players WHERE id = ? AND first_round_at <= ?').pluck();
  return (playerId) => (playerId && (find.get(playerId, earlierDay(timers)) as string | undefined)) || '';
}

/** Refuses what is too much for one network's newcomers together. */
export function newcomersLimit(store: Store, timers: Clock, most: NetworkLimit) {
  const limit = networkLimit(timers, most);
  const regular = regularPlayers(store, timers);
  return (c: Context<Env>, amount?: number): void => limit(c, regular(c.get('playerId')), amount);
}

/**
 * Asked wherever something is about to be kept for a player, with the bytes that come on top of what was kept before. Those
 * that are given up come back: who changes a photo again and again keeps one.
 */
export type Keep = (c: Context<Env>, bytes: number) => void;

/** The one account of all that a network's newcomers leave here. */
export function keptBytes(store: Store, timers: Clock): Keep {
  const limit = newcomersLimit(store, timers, NETWORK.keptBytes);
  return (c, bytes) => {
    if (bytes) limit(c, bytes);
  };
}
