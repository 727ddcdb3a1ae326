import { type AnyGame, hasWithdrawn, isSpectator } from '../../../shared/game';
import { tournamentRunning } from '../../core/game-session';
import { isPageHeld } from '../../core/hold-page';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { begunFields } from '../../kit/begun-fields';
import { isOccupied } from '../attention';
import { updates } from './status';

const isPlayedBy = (id: string, game: AnyGame) =>
  tournamentRunning(game) && !hasWithdrawn(game, id) && !isSpectator(game, id);

/** A hand lies on the table, here or on the server. */
export function isPlaying(): boolean {
  const { offline, activeSession } = state;
  const { route } = state.page;
  const { room } = state.online;
  return (
    route === 'game' ||
    isPlayedBy('you', offline) ||
    Boolean(activeSession && !activeSession.lobby) ||
    Boolean(room && !room.inLobby && isPlayedBy(currentIdentity(), room.game))
  );
}

/** The page may go away and come back as a new version without taking anything from the player. */
export const canApplyUpdate = (): boolean =>
  !state.screens.onboardingPending &&
  !document.hidden &&
  !state.online.recoveringActive &&
  !state.table.familyChoice &&
  !isOccupied('#release-splash') &&
  !begunFields().length &&
  !isPageHeld() &&
  !isPlaying();

/** Messages of the page go after four seconds; a new version that comes by itself lets them be read. */
export const isMessageShown = (): boolean => document.querySelector('.toast') !== null;

/** Android covers the page with questions of its own. */
export const canApplyApkUpdate = (): boolean => canApplyUpdate() && !updates.isApplying && !isOccupied();
