/*
 * Turns orders into labels and buttons, and lets the player have a pending payment checked again.
 * The markup reads orders from the commerce snapshot, and the button carries the order's id to
 * `check`. That asks the server about the order, then reloads the session and the commerce data.
 */
import type { Order, OrderStatus } from '../../../shared/protocol/shop';
import { registerControls } from '../../core/actions';
import { api } from '../../core/api';
import { sameOwner } from '../../core/owner';
import { session } from '../../core/session';
import { toast } from '../../core/toast';
import { html, icon, type Markup } from '../../kit';
import { commerceSnapshot, ensureCommerce } from './commerce';
import './under-way.css';

const STATUSES: Record<OrderStatus, [label: string, tone: string]> = {
  creating: ['Préparation', ''],
  pending: ['En attente', 'warn'],
  paid: ['Paiement confirmé', 'good'],
  claimed: ['Pack offert obtenu', 'good'],
  failed: ['Paiement non abouti', 'bad'],
  review: ['Vérification nécessaire', 'warn'],
  refunded: ['Droits d’achat retirés', ''],
};

export function orderStatus({ status }: Order): Markup {
  // A status without an entry in the table appears under its raw name and without a tone.
  const [label, tone] = STATUSES[status] ?? [status, ''];
  return html`<b class="order-status ${tone}">${label}</b>`;
}

/** By this number the player and the team speak of an order. */
export const orderNumber = ({ id }: Order): string => id.slice(0, 8).toUpperCase();

export const checkButton = ({ id, offerName, status }: Order): Markup | false =>
  status === 'pending' &&
  html`<button type="button" class="btn small" data-commerce-check="${id}" aria-label="Vérifier le paiement : ${offerName}">${icon('refresh')}Vérifier le paiement</button>`;

/** What the player has ordered of this and doesn't have yet. */
export function orderUnderWay(isMeant: (order: Order) => boolean): Markup | false {
  // The first match in the snapshot's order wins, so a second order under way for the same thing
  // isn't shown.
  const order = commerceSnapshot().orders.find(
    (other) => ['creating', 'pending', 'review'].includes(other.status) && isMeant(other),
  );
  return (
    !!order &&
    html`<div class="order-under-way"><p>${orderStatus(order)} · commande ${orderNumber(order)}</p>${checkButton(order)}</div>`
  );
}

async function check(orderId: string): Promise<void> {
  // Taken before the request: if the owner has changed by the time the answer arrives, nothing is
  // reloaded and no message appears.
  const isSame = sameOwner();
  await api(`/v1/commerce/orders/${encodeURIComponent(orderId)}`, 'POST', {});
  if (!isSame()) return;
  await session();
  await ensureCommerce(true);
  toast('L’état de la commande a été actualisé.');
}

registerControls({ commerceCheck: check });
