/*
 * Draws the packs or the orders of the shop from the snapshot that commerce holds, and binds the
 * retry and buy buttons. The view decides first: on orders, the inventory flag changes neither
 * title nor list.
 */
import { registerControls } from '../../core/actions';
import { header, html, type Markup } from '../../kit';
import { buy } from './checkout';
import { commerceSnapshot, commerceView, ensureCommerce } from './commerce';
import { failure } from './no-content';
import { orderList } from './orders';
import { packList } from './packs';
import { commerceTabs, otherPage } from './tabs';

/** What stands in the shop beside the objects: packs and orders. */
export function commerceStoreScreen(inventory: boolean): Markup {
  const isOrders = commerceView() === 'orders';
  const { loaded, error } = commerceSnapshot();
  const title = isOrders ? 'Mes commandes' : inventory ? 'Mes packs' : 'Les packs du salon';
  const text = isOrders
    ? 'Vos achats, de la demande à la confirmation.'
    : 'Des objets existants réunis pour composer votre univers.';
  // A failed load also counts as loaded, so the error stands above whatever list is still held and
  // the loading line goes.
  return html`<div class="store">${header(title, text, otherPage(inventory))}
<div class="store-bar">${commerceTabs()}</div>${error && failure(error)}${
    !loaded && html`<p class="muted" role="status">Chargement de la boutique…</p>`
  }${loaded && (isOrders ? orderList(error) : packList(inventory, error))}</div>`;
}

registerControls({
  // Forced, since a retry must not be put off by the 30 seconds of freshness.
  commerceRetry: () => ensureCommerce(true),
  commerceBuy: buy,
});
