/*
 * Renders a flat playing card as markup. cardFace gives the index, figure and name that go inside,
 * and renderCardHTML wraps them in a button or a plain div.
 */
import { html, type Markup, nothing } from '../../../shared/markup';
import { frenchRank } from './rules';
import type { Card } from './state';

const PICTURED: Card['rank'][] = ['J', 'Q', 'K', 'JOKER'];

/** Courts and jokers wear their portrait, the others one sewn suit; the letters are French. */
export function cardFace(card: Card, jokerName: string): Markup {
  // Names the portrait file, by colour for a joker and by suit and rank for a court. Other cards
  // work it out too but don't use it.
  const picture = card.isJoker ? `joker-${card.jokerColor}` : `${card.suit}-${card.rank}`;
  const figure = PICTURED.includes(card.rank)
    ? html`<span class="card-figure" style="background-image: url(/studios/cards/figures/${picture}.svg)">${card.suitSymbol}</span>`
    : html`<span class="card-suit ${card.suit}">${card.suitSymbol}</span>`;
  return html`<span class="card-index"><b>${frenchRank(card)}</b><i>${card.suitSymbol}</i></span>${figure}<span class="card-name">${card.isJoker ? jokerName : card.suitName}</span>`;
}

export const colourName = ({ color }: Card) => (color === 'red' ? 'ROUGE' : 'NOIR');

export function renderCardHTML(
  card: Card | null,
  isSelected = false,
  isClickable = false,
  badgeText = '',
): Markup {
  if (!card) return nothing;
  const look = `playing-card ${card.color} ${card.isJoker ? 'joker' : ''} ${isSelected ? 'selected' : ''}`;
  // An empty badge text is falsy, so no number span is made.
  const inside = html`${cardFace(card, colourName(card))}${badgeText && html`<span class="select-number">${badgeText}</span>`}`;
  // Only the button carries the card's id and its pressed state; a div shows selection by class
  // alone.
  return isClickable
    ? html`<button type="button" class="${look}" data-card-id="${card.id}" aria-pressed="${String(isSelected)}">${inside}</button>`
    : html`<div class="${look}">${inside}</div>`;
}
