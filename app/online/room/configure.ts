/*
 * Sends the choices for difficulty, pace, cards and decks to the room as soon as a field changes.
 * They all go through `configureRoom`, which shows a pending label, turns a refusal into a toast
 * and renders in either case. The number of cards goes one step further: once the room agrees, its
 * rules become the player's own too.
 */
import type { Difficulty } from '../../../shared/game';
import type { BotPace, RoomMessage } from '../../../shared/protocol/room';
import { registerFields } from '../../core/actions';
import { hub } from '../../core/hub';
import { change } from '../../core/persist';
import { roomMessage } from '../../core/room-message';
import { state } from '../../core/state';
import { toast } from '../../core/toast';

/** The select shows the room's own value again when the room refuses; the answer is then false. */
async function configureRoom(label: string, message: RoomMessage): Promise<boolean> {
  try {
    await hub.pending(label, () => roomMessage(message));
    return true;
  } catch (error) {
    toast((error as Error).message, 'error');
    return false;
  } finally {
    hub.render();
  }
}

export const changeRoomDecks = (deckCount: number): Promise<boolean> =>
  configureRoom('Mise à jour des paquets…', { type: 'decks', deckCount });

async function changeRoomCards(cardsPerPlayer: number): Promise<void> {
  const rules = { ...state.online.room!.rules, cardsPerPlayer };
  const isAccepted = await configureRoom('Mise à jour de la distribution…', { type: 'rules', rules });
  // The room may have been left while the request ran, and then there is nothing to copy from.
  if (!isAccepted || !state.online.room) return;
  // Taken from the room's record rather than from the message sent, so that the player's own rules
  // match what the room holds now.
  const { rules: agreed } = state.online.room;
  change((shared) => (shared.rules = { ...agreed }));
}

registerFields({
  roomDifficulty: (_, { value }) =>
    configureRoom('Mise à jour du niveau…', { type: 'difficulty', difficulty: value as Difficulty }),
  roomPace: (_, { value }) =>
    configureRoom('Mise à jour du rythme…', { type: 'pace', pace: value as BotPace }),
  roomCards: (_, { value }) => changeRoomCards(Number(value)),
  roomDecks: (_, { value }) => changeRoomDecks(Number(value)),
});
