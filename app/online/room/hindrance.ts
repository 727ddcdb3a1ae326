import { deckCapacity } from '../../../shared/catalog';
import type { Room } from '../../../shared/protocol/room';
import { html, type Markup } from '../../kit';
import { addDeckButton, emptyBank } from '../../screens/setup/bank-capacity';

/** What keeps the host from dealing, said where the game is started, with the way out beside it. */
export function hindrance({ members, rules, deckCount }: Room): Markup | undefined {
  if (members.length < 2) {
    return html`<p class="notice">Il faut au moins deux joueurs : invitez un ami ou ajoutez un robot.</p>`;
  }
  const { bank, minimumDecks } = deckCapacity(members.length, rules.cardsPerPlayer, deckCount);
  if (bank > 0) return undefined;
  return html`<div class="start-remedy">${emptyBank(minimumDecks)}${addDeckButton()}</div>`;
}
