import type { GameView } from '../../../shared/game';
import { currentIdentity } from '../../core/server';
import { tableRoster } from '../../table/roster';

/** Who sits at the table, in the order of the seats with the local player first; a spectator changes nothing. */
export function rosterOf(game: GameView): string[] {
  const ids = tableRoster(game).map(({ id }) => id);
  const own = Math.max(0, ids.indexOf(currentIdentity()));
  return [...ids.slice(own), ...ids.slice(0, own)];
}
