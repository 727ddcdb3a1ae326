import type { Context } from 'hono';
import type { Store } from '../core/database';
import type { Env } from '../core/http';
import { NETWORK } from '../core/limits';
import { networkLimit } from '../core/network';
import type { Timers } from '../core/timers';

/** The player, if that is one who has finished a round here; otherwise nobody. */
export type Regulars = (playerId: string | undefined) => string;

/** Guests are made in a moment, by the thousand. Whoever has played is somebody whom a neighbour's deeds don't concern. */
export function regularPlayers(store: Store): Regulars {
  const find = store.prepare('SELECT id FROM players WHERE id = ? AND rounds > 0').pluck();
  return (playerId) => (playerId && (find.get(playerId) as string | undefined)) || '';
}

/** Refuses more than one network's newcomers may leave on the disk, in bytes. */
export function newcomersLimit(store: Store, timers: Pick<Timers, 'now'>) {
  const limit = networkLimit(timers, NETWORK.newcomersBytes);
  const regular = regularPlayers(store);
  return (c: Context<Env>, bytes: number): void => limit(c, regular(c.get('playerId')), bytes);
}
