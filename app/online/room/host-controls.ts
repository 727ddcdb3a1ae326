/*
 * Builds the panel in which the host of a room without a game sets the deal and the robots. The
 * figures come from the room that is passed in, while the player's identity and the number of
 * owned decks come from shared state. The bank that deckCapacity works out decides both the look
 * of the notice and the advice that ends it.
 */
import { deckCapacity } from '../../../shared/catalog';
import type { Room } from '../../../shared/protocol/room';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { button, choices, field, html, type Markup, options } from '../../kit';
import { addDeckButton } from '../../screens/setup/bank-capacity';
import { paceSelect } from '../../screens/setup/panels';
import './configure';

/** How the next game of a room is dealt, and how its robots play: the host chooses that before it begins. */
export function hostControls(room: Room): Markup | undefined {
  const { members, rules, deckCount, discovery, difficulty, pace } = room;
  if (room.game || room.hostId !== currentIdentity()) return undefined;
  const { bank, comfortable } = deckCapacity(members.length, rules.cardsPerPlayer, deckCount);
  const cards = range(2, 10);
  // Who owns 3 decks can pick 1 to 3, and who owns 12 still stops at 8.
  const decks = range(1, Math.min(8, state.ownedDecks));
  return html`<div class="stack"><hr><div class="field-pair">${field(
    'Cartes par joueur',
    html`<select data-room-cards>${options(cards, rules.cardsPerPlayer)}</select>`,
  )}${field('Paquets', html`<select data-room-decks>${options(decks, deckCount)}</select>`)}</div>
<p class="${bank <= 0 ? 'notice error' : 'notice'}"><span>${members.length} joueur${members.length > 1 && 's'} × ${rules.cardsPerPlayer} cartes · ${
    deckCount * 54
  } disponibles · <b>${bank} dans la banque</b>.${advice(bank, comfortable)}</span></p>
<div class="cluster">${addDeckButton()}${button('Toutes les règles', 'rules', {
    class: 'link small',
  })}</div>${
    discovery?.kind !== 'match' &&
    html`${field(
      'Niveau des robots',
      html`<select data-room-difficulty>${choices(
        [
          ['easy', 'Facile'],
          ['normal', 'Équilibré'],
          ['hard', 'Stratège'],
        ],
        difficulty,
      )}</select>`,
    )}${paceSelect(pace ?? 'relaxed', 'data-room-pace')}`
  }</div>`;
}

/**
 * Both ends are included: range(2, 10) has length 9 and runs from 2 to 10. A last below first
 * gives an empty list.
 */
const range = (first: number, last: number) =>
  Array.from({ length: last - first + 1 }, (_, index) => first + index);

/**
 * A bank of exactly 0 is already too small, as it is for the notice's error class. Each text opens
 * with a space because it follows a full stop directly.
 */
function advice(bank: number, comfortable: boolean): string {
  if (bank <= 0) return ' Ajoutez un paquet ou réduisez la distribution.';
  return comfortable ? '' : ' Une banque plus fournie est recommandée.';
}
