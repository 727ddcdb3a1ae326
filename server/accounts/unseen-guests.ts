import { logError } from '../core/log';
import type { Services } from '../services';

const MINUTE = 60_000;
const YEAR = 365 * 24 * 60 * MINUTE;
/** So few that no table notices, and still everybody's turn comes within days. */
const AT_ONCE = 200;

/**
 * Guests who have not been seen for a year go, with all that they have left here. Whoever has paid for something stays:
 * the recovery code opens it again.
 */
export function forgetUnseenGuests({
  store,
  timers,
  sessions,
}: Pick<Services, 'store' | 'timers' | 'sessions'>): void {
  const next = store.prepare(`
    SELECT id, created_at < @since
      AND NOT EXISTS (SELECT 1 FROM accounts WHERE player_id = players.id)
      AND NOT EXISTS (SELECT 1 FROM sessions WHERE player_id = players.id AND seen_at >= @since)
      AND NOT EXISTS (SELECT 1 FROM orders WHERE player_id = players.id AND received > 0)
      AND NOT EXISTS (SELECT 1 FROM store_purchases WHERE player_id = players.id) AS isUnseen
    FROM players WHERE id > @after ORDER BY id LIMIT ${AT_ONCE}`);
  let after = '';
  const look = () => {
    if (!store.open) return;
    timers.after(MINUTE, look);
    try {
      const players = next.all({ after, since: timers.now() - YEAR }) as { id: string; isUnseen: number }[];
      after = players.at(-1)?.id ?? '';
      for (const { id, isUnseen } of players) if (isUnseen) sessions.deletePlayer(id);
    } catch (error) {
      logError('Guests who are long gone could not be forgotten', error);
    }
  };
  timers.after(MINUTE, look);
}
