import type { Order, OrderStatus } from '../../../shared/protocol/shop';
import { registerControls } from '../../core/actions';
import { api } from '../../core/api';
import { sameOwner } from '../../core/owner';
import { session } from '../../core/session';
import { toast } from '../../core/toast';
import { html, icon, type Markup } from '../../kit';
import { moment } from '../../kit/moment';
import { commerce, ensureCommerce, money } from './commerce';
import { empty, failure } from './no-content';
import { equipObjects, itemAvailable } from './use-objects';
import './orders.css';

const STATUSES: Record<OrderStatus, [label: string, tone: string]> = {
  creating: ['Préparation', ''],
  pending: ['En attente', 'warn'],
  paid: ['Paiement confirmé', 'good'],
  claimed: ['Pack offert obtenu', 'good'],
  failed: ['Paiement non abouti', 'bad'],
  review: ['Vérification nécessaire', 'warn'],
  refunded: ['Droits d’achat retirés', ''],
};

export function orderList(error: string): Markup {
  const { orders, ordersError } = commerce();
  // Whoever has just paid must never read that there is no order because a request has failed.
  if (!orders.length && !ordersError && !error) {
    return empty(
      'book',
      'Aucune commande',
      'Vos paiements et leurs confirmations apparaîtront ici. Les objets offerts restent directement accessibles.',
    );
  }
  return html`${ordersError && failure(ordersError)}<ul class="rows orders">${orders.map(orderRow)}</ul>`;
}

function orderRow({ id, offerName, status, totalXaf, createdAt, objectIds }: Order): Markup {
  const [label, tone] = STATUSES[status] ?? [status, ''];
  return html`<li><div><h2>${offerName}</h2><p><b class="${tone}">${label}</b> · ${money(totalXaf)}</p><small>${moment(createdAt)}</small></div>${
    status === 'pending' &&
    html`<button type="button" class="btn small" data-commerce-check="${id}">${icon('refresh')}Vérifier le paiement</button>`
  }${
    (status === 'paid' || status === 'claimed') &&
    html`<button type="button" class="btn small" data-commerce-equip="${id}"${
      !objectIds.every(itemAvailable) && html` disabled`
    }>${icon('check')}Équiper les objets</button>`
  }</li>`;
}

async function check(orderId: string): Promise<void> {
  const isSame = sameOwner();
  await api(`/v1/commerce/orders/${encodeURIComponent(orderId)}`, 'POST', {});
  if (!isSame()) return;
  await session();
  await ensureCommerce(true);
  toast('L’état de la commande a été actualisé.');
}

registerControls({
  commerceCheck: check,
  commerceEquip: (id) => equipObjects(commerce().orders.find((order) => order.id === id)?.objectIds ?? []),
});
