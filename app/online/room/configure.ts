import type { RoomMessage } from '../../../shared/protocol/room';
import { hub } from '../../core/hub';
import { persist } from '../../core/persist';
import { roomMessage } from '../../core/room-message';
import { state } from '../../core/state';
import { toast } from '../../core/toast';

/** The select shows the room's own value again when the room refuses. */
export async function configureRoom(label: string, message: RoomMessage): Promise<void> {
  try {
    await hub.pending(label, () => roomMessage(message));
  } catch (error) {
    toast((error as Error).message, 'error');
  }
  hub.render();
}

export const changeRoomDecks = (deckCount: number): Promise<void> =>
  configureRoom('Mise à jour des paquets…', { type: 'decks', deckCount });

export async function changeRoomCards(cardsPerPlayer: number): Promise<void> {
  const rules = { ...state.room!.rules, cardsPerPlayer };
  await configureRoom('Mise à jour de la distribution…', { type: 'rules', rules });
  if (!state.room) return;
  state.rules = { ...state.room.rules };
  persist();
}
