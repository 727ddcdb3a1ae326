import { deckCapacity } from '../../shared/catalog';
import { state } from '../core/state';
import { fill } from '../kit/fill';
import { capacityHTML } from './neighbours';

/** Refreshes the bank of the new-game screen in place, so that the field in use is not drawn anew. */
export function updateCapacity(): void {
  const panel = document.getElementById('bank-capacity');
  if (panel) fill(panel, capacityHTML());
  const launch = document.getElementById('launch-game') as HTMLButtonElement | null;
  if (!launch) return;
  const { setup, rules, ownedDecks } = state;
  const { bank } = deckCapacity(setup.players, rules.cardsPerPlayer, setup.decks);
  launch.disabled = bank <= 0 || setup.decks > ownedDecks;
}
