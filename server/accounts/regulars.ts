import type { Context } from 'hono';
import type { Store } from '../core/database';
import type { Env } from '../core/http';
import type { NetworkLimit } from '../core/limits';
import { networkLimit } from '../core/network';
import type { Timers } from '../core/timers';

/** The player, if that is one who has finished a round here; otherwise nobody. */
export type Regulars = (playerId: string | undefined) => string;

/** Guests are made in a moment, by the thousand. Whoever has played is somebody whom a neighbour's deeds don't concern. */
export function regularPlayers(store: Store): Regulars {
  const find = store.prepare('SELECT id FROM players WHERE id = ? AND rounds > 0').pluck();
  return (playerId) => (playerId && (find.get(playerId) as string | undefined)) || '';
}

/** Refuses what is too much for one network's newcomers together. */
export function newcomersLimit(store: Store, timers: Pick<Timers, 'now'>, most: NetworkLimit) {
  const limit = networkLimit(timers, most);
  const regular = regularPlayers(store);
  return (c: Context<Env>, amount?: number): void => limit(c, regular(c.get('playerId')), amount);
}
