/*
 * Decides from the app's state whether announcements have to wait. A game counts only while the
 * player still takes part in it, so one that is won, lost, given up or over holds nothing back.
 */
import type { GameState, GameView } from '../../../shared/game/types';
import type { State } from '../../core/state';

type Game = Pick<GameState | GameView, 'phase' | 'finishedIds' | 'eliminatedIds'> & {
  players: readonly { id: string; withdrawn?: boolean }[];
};

/**
 * Without a game the first comparison fails, and the lines after it never read `game`.
 */
const isPlayedBy = (id: string, game?: Game | null): boolean =>
  game?.phase !== undefined &&
  game.phase !== 'tournamentOver' &&
  game.players.some((player) => player.id === id && !player.withdrawn) &&
  !game.finishedIds.includes(id) &&
  !game.eliminatedIds.includes(id);

/** Nobody is disturbed at the table, on the way back to it, or at the first steps in the game. */
export function announcementGameBlocked(
  {
    activeSession,
    offline,
    screens: { onboardingPending },
    page: { route },
    online: { recoveringActive, room },
  }: State,
  playerId = 'you',
): boolean {
  // Offline the player's id is 'you'; `playerId` matters only in a room.
  return Boolean(
    onboardingPending ||
      route === 'welcome' ||
      route === 'game' ||
      recoveringActive ||
      (activeSession && !activeSession.lobby) ||
      isPlayedBy('you', offline) ||
      (room && !room.inLobby && isPlayedBy(playerId, room.game)),
  );
}
