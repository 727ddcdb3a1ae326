import { registerActions } from '../core/actions';
import { hub } from '../core/hub';
import { change } from '../core/persist';
import { state } from '../core/state';
import { changeRoomDecks } from '../online/room/configure';
import { buyDeckDialog } from '../services/shop/door';

/** One more pack for the game that is being prepared: one that the player owns, else the offer to buy it. */
async function addDeck(): Promise<void> {
  const { ownedDecks, setup } = state;
  const { room } = state.online;
  const { route } = state.page;
  if (room && !room.game && route === 'online' && room.deckCount < ownedDecks) {
    await changeRoomDecks(room.deckCount + 1);
  } else if (route === 'setup' && setup.decks < ownedDecks) {
    change(({ setup }) => setup.decks++);
    hub.render();
  } else await buyDeckDialog();
}

registerActions({ 'buy-deck': addDeck });
