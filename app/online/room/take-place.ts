import { downloaded } from '../../core/downloaded';
import { codeOf } from '../../core/server-errors';
import { state } from '../../core/state';
import { monitorDepartedRoom } from './departed';

/** What a request that leads into a room says of the place that the player has elsewhere. */
export interface Word {
  leavesRoom?: true;
}

/**
 * Every way into a room runs through here. While it would cost the player a running game, or company, the server refuses it; then
 * the player decides, and it runs again with their word.
 */
export async function takePlace(enter: (word: Word) => Promise<unknown>): Promise<void> {
  // A game that was left without a connection needs no question.
  if (state.departedRoom?.pending) await monitorDepartedRoom();
  try {
    await enter({});
  } catch (error) {
    if (codeOf(error) !== 'seated-elsewhere') throw error;
    const { askToLeaveGame } = await downloaded(import('./leave-game'));
    askToLeaveGame(() => enter({ leavesRoom: true }));
  }
}
