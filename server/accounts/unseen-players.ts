import { logError } from '../core/log';
import type { Services } from '../services';

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;
const WEEK = 7 * DAY;
const MONTH = 30 * DAY;
const YEAR = 365 * DAY;
/** So few that no table notices, and still everybody's turn comes within days. */
const AT_ONCE = 200;

interface Row {
  id: string;
  seenAt: number;
  hasAccount: 0 | 1;
  /** Is signed in somewhere, or has a recovery code. */
  hasSession: 0 | 1;
  /** Has a confirmed account, or has paid for something: the recovery code opens it again. */
  stays: 0 | 1;
  /** Has finished a round, found a friend or ordered something. */
  isAtHome: 0 | 1;
}

/**
 * Guests who have not been seen for a year go, with all that they have left here, and so do accounts whose address was
 * never confirmed. Those of which nothing has come go after a month; such a guest loses photo and salon after a week, and
 * the page brings them again. A guest who has signed out can't come back, and goes the next day.
 */
export function forgetUnseenPlayers({
  store,
  timers,
  sessions,
  mail,
}: Pick<Services, 'store' | 'timers' | 'sessions' | 'mail'>): void {
  const next = store.prepare(`
    SELECT players.id, accounts.player_id IS NOT NULL AS hasAccount,
      EXISTS (SELECT 1 FROM sessions WHERE player_id = players.id) AS hasSession,
      max(created_at, left_at, coalesce((SELECT MAX(seen_at) FROM sessions WHERE player_id = players.id), 0)) AS seenAt,
      (accounts.player_id IS NOT NULL AND (email_verified OR @cannotConfirm))
        OR EXISTS (SELECT 1 FROM orders WHERE player_id = players.id AND received > 0)
        OR EXISTS (SELECT 1 FROM store_purchases WHERE player_id = players.id) AS stays,
      rounds > 0
        OR EXISTS (SELECT 1 FROM friendships WHERE player_id = players.id)
        OR EXISTS (SELECT 1 FROM orders WHERE player_id = players.id) AS isAtHome
    FROM players LEFT JOIN accounts ON accounts.player_id = players.id
    WHERE players.id > @after ORDER BY players.id LIMIT ${AT_ONCE}`);
  const forgetPhoto = store.prepare('DELETE FROM photos WHERE player_id = ?');
  const forgetSalon = store.prepare('DELETE FROM salons WHERE player_id = ?');

  const lifeOf = ({ hasAccount, hasSession, isAtHome }: Row) => {
    if (hasAccount) return isAtHome ? YEAR : MONTH;
    return hasSession ? YEAR : DAY;
  };
  const settle = (player: Row) => {
    const { id, seenAt, hasAccount, stays, isAtHome } = player;
    const absence = timers.now() - seenAt;
    if (stays) return;
    if (absence >= lifeOf(player)) sessions.deletePlayer(id);
    else if (absence >= WEEK && !hasAccount && !isAtHome)
      for (const forget of [forgetPhoto, forgetSalon]) forget.run(id);
  };

  let after = '';
  const look = () => {
    if (!store.open) return;
    timers.after(MINUTE, look);
    try {
      const players = next.all({ after, cannotConfirm: Number(!mail) }) as Row[];
      after = players.at(-1)?.id ?? '';
      for (const player of players) settle(player);
    } catch (error) {
      logError('Players who are long gone could not be forgotten', error);
    }
  };
  timers.after(MINUTE, look);
}
