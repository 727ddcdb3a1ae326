/*
 * Ties the buttons for rules and card packs to what they do. The actions are registered as soon as
 * the module is loaded, so importing it is enough.
 */
import { EXTRA_DECK } from '../../shared/catalog';
import { DEFAULT_RULES } from '../../shared/game';
import { registerActions } from '../core/actions';
import { hub } from '../core/hub';
import { persist } from '../core/persist';
import { state } from '../core/state';
import { toast } from '../core/toast';
import { changeRoomDecks } from '../online/room/configure';
import { buyDeckDialog, purchase } from '../services/shop/door';

function resetRules(): void {
  // A copy, because changing the rules later would otherwise change the shared defaults as well.
  state.rules = { ...DEFAULT_RULES };
  persist();
  hub.render();
  toast('Les règles classiques sont rétablies.');
}

/** One more pack for the game that is being prepared: one that the player owns, else the offer to buy it. */
async function addDeck(): Promise<void> {
  const { ownedDecks, room, route, setup } = state;
  if (room && !room.game && route === 'online' && room.deckCount < ownedDecks) {
    await changeRoomDecks(room.deckCount + 1);
  } else if (route === 'setup' && setup.decks < ownedDecks) {
    setup.decks++;
    persist();
    hub.render();
  } else await buyDeckDialog();
}

// Each name has to match the action a button asks for. `purchase-item` also needs a `data-product`
// on its button, since that says what is bought.
registerActions({
  'reset-rules': resetRules,
  'buy-deck': addDeck,
  'purchase-deck': () => purchase(EXTRA_DECK),
  'purchase-item': (control) => purchase(control.dataset.product!),
});
