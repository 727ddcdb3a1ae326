import { LOCAL_PLAYER, withdrawPlayer } from '../../shared/game';
import { tournamentRunning } from '../core/game-session';
import { hub } from '../core/hub';
import { persist } from '../core/persist';
import { state } from '../core/state';
import { leaveOnlineTable } from '../online/room/session';
import { pendingExit } from './exit-dialog';

/** The player really leaves: a robot takes the hand, and the way out that was asked for is taken. */
export async function confirmExitGame(): Promise<void> {
  if (state.page.mode === 'online') {
    await leaveOnlineTable();
    return;
  }
  // The tournament may have ended while the question was open.
  if (tournamentRunning(state.offline)) state.offline = withdrawPlayer(state.offline!, LOCAL_PLAYER);
  state.activeSession = undefined;
  hub.closeModal();
  persist();
  const { target } = pendingExit;
  pendingExit.target = undefined;
  hub.navigate(target?.route ?? 'home', { snapshot: target?.snapshot, historyTarget: target?.historyIndex });
}
