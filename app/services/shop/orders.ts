/*
 * Draws the player's orders from the commerce snapshot, with the actions that fit each status, and
 * equips the objects of an order on request. The markup carries only the order's id; the click
 * handler looks the order up again in the snapshot of that moment.
 */
import type { Order } from '../../../shared/protocol/shop';
import { registerControls } from '../../core/actions';
import { html, icon, type Markup } from '../../kit';
import { moment } from '../../kit/moment';
import { commerceSnapshot, money } from './commerce';
import { empty, failure } from './no-content';
import { checkButton, orderNumber, orderStatus } from './under-way';
import { equipObjects, itemAvailable } from './use-objects';
import './orders.css';

export function orderList(error: string): Markup {
  const { orders, ordersError } = commerceSnapshot();
  // Whoever has just paid must never read that there is no order because a request has failed.
  if (!orders.length && !ordersError && !error) {
    return empty(
      'book',
      'Aucune commande',
      'Vos paiements et leurs confirmations apparaîtront ici. Les objets offerts restent directement accessibles.',
    );
  }
  // Orders already known stay listed beneath a failure notice. The error argument merely holds
  // back the empty message; its text isn't drawn here.
  return html`${ordersError && failure(ordersError)}<ul class="rows orders">${orders.map(orderRow)}</ul>`;
}

/**
 * An order under review gets a way to write to the team, a paid or claimed one gets the equip
 * button. That button is disabled as soon as one object is unavailable: two out of three is not
 * enough.
 */
function orderRow(order: Order): Markup {
  const { id, offerName, status, totalXaf, createdAt, objectIds } = order;
  return html`<li><div><h2>${offerName}</h2><p>${orderStatus(order)} · ${money(totalXaf)}</p><small>Commande ${orderNumber(order)} · ${moment(createdAt)}</small>${
    status === 'review' &&
    html`<p class="order-help">L’équipe regarde ce paiement de près. Pour lui en parler, donnez-lui le numéro de la commande.</p>`
  }</div>${checkButton(order)}${
    status === 'review' &&
    html`<button type="button" class="btn small" data-route="help">${icon('help')}Écrire à l’équipe</button>`
  }${
    (status === 'paid' || status === 'claimed') &&
    html`<button type="button" class="btn small" data-commerce-equip="${id}"${
      !objectIds.every(itemAvailable) && html` disabled`
    }>${icon('check')}Équiper les objets</button>`
  }</li>`;
}

// An id that is no longer in the snapshot gives an empty list instead of an exception.
registerControls({
  commerceEquip: (id) =>
    equipObjects(commerceSnapshot().orders.find((order) => order.id === id)?.objectIds ?? []),
});
