import { type GameView, hasWithdrawn } from '../../shared/game';
import { feedback } from '../core/feedback';
import { change } from '../core/persist';
import { currentIdentity } from '../core/server';
import { state } from '../core/state';

const MOST_RESULTS = 30;
const MOST_KEYS = 250;

/** A room plays one tournament after another, and each counts. */
function tournamentKey(): string {
  const { offlineId } = state;
  const { mode } = state.page;
  const { room } = state.online;
  if (mode !== 'online') return `offline:${offlineId}`;
  return `room:${[room?.code, room?.tournamentId].filter(Boolean).join(':')}`;
}

/** Counts the local player's rounds and tournaments, each once however often its end is reported. */
export function recordResults(game: GameView): void {
  if (game.phase === 'playing') return;
  const { mode } = state.page;
  const me = currentIdentity();
  // Whoever enters a room after its tournament may look at the results of the others.
  if (!game.players.some(({ id }) => id === me)) return;
  const tournament = tournamentKey();
  const hasLeft = hasWithdrawn(mode === 'online' ? game : state.offline, me);
  const lost = game.loserId === me;
  const isOut = lost || game.finishedIds.includes(me);
  const isOver = lost || game.phase === 'tournamentOver';
  const won = game.winnerId === me && !hasLeft;
  const result = { won, date: Date.now(), players: game.players.length, mode };
  const { played } = state.stats;

  change(({ stats }) => {
    const isNew = (key: string) => !stats.seen.includes(key) && stats.seen.push(key) > 0;
    // What robots play for somebody who has given up is not that player's.
    if (isOut && !hasLeft && isNew(`${tournament}:round:${game.round}`)) stats.rounds++;
    if (isOver && isNew(`${tournament}:result`)) {
      stats.played++;
      if (won) stats.won++;
      stats.history = [result, ...stats.history].slice(0, MOST_RESULTS);
    }
    stats.seen = stats.seen.slice(-MOST_KEYS);
  });
  if (state.stats.played === played) return;
  // Some browsers forget a page that nobody has opened for a week, and a guest with it.
  if (!played) void navigator.storage?.persist?.().catch(() => {});
  // On the table the fanfare belongs to the announcement, which waits for the last card.
  if (won) feedback(state.page.route === 'game' ? 'silent' : 'success');
}
