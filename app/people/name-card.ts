import { SUIT_SYMBOL, SUITS } from '../../shared/game';
import { html, type Markup } from '../kit';
import './name-card.css';

/**
 * Somebody of whom only the name is known: a card with the initial as its rank. The suit follows from the id, so
 * that it stays theirs everywhere.
 */
export function nameCard({ id, name }: { id: string; name: string }): Markup {
  const suit = SUITS[[...id].reduce((sum, sign) => (sum * 31 + sign.charCodeAt(0)) % 997, 7) % SUITS.length]!;
  // A whole character, also when it is an emoji.
  const initial = ([...name.trim()][0] ?? '?').toUpperCase();
  return html`<span class="name-card ${suit}" aria-hidden="true"><b>${initial}</b><i>${SUIT_SYMBOL[suit]}</i></span>`;
}
