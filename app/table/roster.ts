import type { GameView, PlayerView } from '../../shared/game';

/** Who sits at the table. The loser of a round keeps the seat until the next one begins. */
export function tableRoster(
  game: Pick<GameView, 'players' | 'eliminatedIds' | 'phase' | 'loserId'>,
): PlayerView[] {
  const { players, eliminatedIds, phase, loserId } = game;
  return players.filter(
    ({ id, eliminated }) =>
      !(eliminated || eliminatedIds.includes(id)) || (phase !== 'playing' && id === loserId),
  );
}
