import { html, icon, type Markup } from '../../kit';
import { commerceSnapshot, money } from './commerce';
import type { StoreItem } from './items';

/** The price of an object that has to be bought: gold in the lamplight, a paper tag elsewhere. */
export function commerceObjectAction({ id, name, owned, premium }: StoreItem, isLit = false): Markup | false {
  if (!premium || owned) return false;
  const { offers, loaded } = commerceSnapshot();
  const offer = offers.find(({ kind, objectIds }) => kind === 'object' && objectIds[0] === id);
  const look = isLit ? 'btn primary' : 'price-tag';
  if (!offer)
    return html`<button type="button" class="${look}" data-commerce-buy="" disabled>${loaded ? 'Prix à venir' : '…'}</button>`;
  const price = money(offer.totalXaf);
  return html`<button type="button" class="${look}" data-commerce-buy="${offer.id}" aria-label="Acheter ${name}, ${price}">${
    isLit && icon('shop')
  }${price}</button>`;
}
