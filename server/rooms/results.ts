import type { OfficialResults } from '../../shared/protocol/account';
import type { Store } from '../core/database';
import type { RoomRecord } from './record';

const SHOWN_GAMES = 30;

/**
 * Notes what the end of a round means for everybody who has played it. A game is over for whoever loses a round,
 * and for the winner of the last one. Who gave up has finished nothing.
 */
export function resultStorage(store: Store): (before: Partial<RoomRecord>, room: RoomRecord) => void {
  // Robots and deleted players are no players, and have no results.
  const countRound = store.prepare(
    'UPDATE players SET rounds = rounds + 1, first_round_at = coalesce(first_round_at, ?) WHERE id = ?',
  );
  const addGame = store.prepare(`
    INSERT INTO finished_games (player_id, won, players, at) SELECT id, ?, ?, ? FROM players WHERE id = ?`);

  return ({ game: before }, { game, usedAt }) => {
    if (before?.phase !== 'playing' || !game || game.phase === 'playing') return;
    const { finishedIds, loserId, winnerId, players } = game;
    for (const { id, withdrawn } of players) {
      if (withdrawn || !(id === loserId || finishedIds.includes(id))) continue;
      countRound.run(usedAt, id);
      if (id === loserId || id === winnerId)
        addGame.run(Number(id === winnerId), players.length, Date.now(), id);
    }
  };
}

export function officialResults(store: Store): (playerId: string) => OfficialResults {
  const rounds = store.prepare('SELECT rounds FROM players WHERE id = ?').pluck();
  const totals = store.prepare(
    'SELECT COUNT(*) AS completed, COALESCE(SUM(won), 0) AS wins FROM finished_games WHERE player_id = ?',
  );
  const history = store.prepare(`
    SELECT won, at AS date, players FROM finished_games WHERE player_id = ? ORDER BY at DESC LIMIT ${SHOWN_GAMES}`);
  return (playerId) => ({
    totals: totals.get(playerId) as OfficialResults['totals'],
    hands: { completed: rounds.get(playerId) as number },
    history: (history.all(playerId) as { won: number; date: number; players: number }[]).map((game) => ({
      ...game,
      won: !!game.won,
    })),
  });
}
