import { api } from '../../core/api';
import { hub } from '../../core/hub';
import { persist } from '../../core/persist';
import { currentSession } from '../../core/server';
import { codeOf } from '../../core/server-errors';
import { type DepartedRoom, state } from '../../core/state';
import { toast } from '../../core/toast';
import { isShutOut } from './gone';

/** Asks whether a tournament that the player left has ended; called again and again, so a failure may pass. */
export async function monitorDepartedRoom(): Promise<void> {
  const { departedRoom: departed } = state;
  if (!departed || departed.finished || departed.server !== state.server || document.hidden) return;
  const { code, server } = departed;
  let canReturn: boolean | undefined;
  try {
    if (departed.pending) await tellDeparture(departed);
    ({ canReturn } = await api(`/v1/rooms/${code}/status`));
  } catch (error) {
    if (isShutOut(error) && state.departedRoom === departed) {
      state.departedRoom = undefined;
      persist();
    }
    return;
  }
  // A slow answer may come after that of a later question.
  if (!canReturn || departed.finished || state.departedRoom !== departed) return;
  departed.finished = true;
  // The home screen has the way back.
  state.spectatorRoom = { code, server, userId: currentSession()?.id };
  persist();
  toast('Le tournoi quitté est terminé. Vous pouvez revenir au salon.');
  if (state.page.route === 'home') hub.render();
}

async function tellDeparture(departed: DepartedRoom): Promise<void> {
  await api(`/v1/rooms/${departed.code}/message`, 'POST', { type: 'leave' }).catch((error) => {
    // The room may have let the player go by itself. Any other refusal leaves them a member, and they ask again.
    if (codeOf(error) !== 'tournament-left') throw error;
  });
  delete departed.pending;
  persist();
}
