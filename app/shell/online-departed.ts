import { api } from '../core/api';
import { hub } from '../core/hub';
import { persist } from '../core/persist';
import { state } from '../core/state';
import { toast } from '../core/toast';

/** Asks whether a tournament that the player left has ended; called again and again, so a failure may pass. */
export async function monitorDepartedRoom(): Promise<void> {
  const { departedRoom: departed } = state;
  if (!departed || departed.finished || departed.server !== state.server || document.hidden) return;
  const status = await api<{ canReturn?: boolean }>(`/v1/rooms/${departed.code}/status`).catch(
    () => undefined,
  );
  if (!status?.canReturn || state.departedRoom !== departed) return;
  departed.finished = true;
  persist();
  toast('Le tournoi quitté est terminé. Vous pouvez revenir au salon.');
  if (state.route === 'home') hub.render();
}
