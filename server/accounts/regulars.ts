import type { Store } from '../core/database';

/** The player, if that is one who has finished a round here; otherwise nobody. */
export type Regulars = (playerId: string | undefined) => string;

/** Guests are made in a moment, by the thousand. Whoever has played is somebody whom a neighbour's deeds don't concern. */
export function regularPlayers(store: Store): Regulars {
  const find = store.prepare('SELECT id FROM players WHERE id = ? AND rounds > 0').pluck();
  return (playerId) => (find.get(playerId) as string | undefined) ?? '';
}
