import type { Offer, Order, OrderStatus } from '../../../shared/protocol/shop';
import { registerControls } from '../../core/actions';
import { api } from '../../core/api';
import { session } from '../../core/session';
import { toast } from '../../core/toast';
import { header, html, icon, type Markup } from '../../kit';
import { libraryModel } from '../../library/library';
import { libraryImage } from '../../salon/universe/picture';
import { buy } from './checkout';
import { commerce, commerceView, ensureCommerce, money, requireAccount, samePlayer } from './commerce';
import { examineTogether } from './examine';
import { commerceTabs, otherPage } from './tabs';
import { equipObjects, itemAvailable } from './use-objects';
import './commerce-screen.css';

const STATUSES: Record<OrderStatus, [label: string, tone: string]> = {
  creating: ['Préparation', ''],
  pending: ['En attente', 'warn'],
  paid: ['Paiement confirmé', 'good'],
  claimed: ['Pack offert obtenu', 'good'],
  failed: ['Paiement non abouti', 'bad'],
  review: ['Vérification nécessaire', 'warn'],
  refunded: ['Droits d’achat retirés', ''],
};

export function commerceStoreScreen(inventory: boolean): Markup {
  const isOrders = commerceView() === 'orders';
  const { loaded, error } = commerce();
  const title = isOrders ? 'Mes commandes' : inventory ? 'Mes packs' : 'Les packs du salon';
  const text = isOrders
    ? 'Vos achats, de la demande à la confirmation.'
    : 'Des objets existants réunis pour composer votre univers.';
  return html`<div class="store">${header(title, text, otherPage(inventory))}
<div class="store-bar">${commerceTabs()}</div>${error && failure(error)}${
    !loaded && html`<p class="muted" role="status">Chargement de la boutique…</p>`
  }${loaded && (isOrders ? orderList(error) : packList(inventory, error))}</div>`;
}

const failure = (text: string): Markup =>
  html`<div class="notice error" role="alert"><p>${text}</p><button type="button" class="btn small" data-commerce-retry>${icon('refresh')}Réessayer</button></div>`;

const empty = (symbol: string, title: string, text: string): Markup =>
  html`<div class="empty-state">${icon(symbol)}<h2>${title}</h2><p class="muted">${text}</p></div>`;

function orderList(error: string): Markup | false {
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
  return html`<li><div><h2>${offerName}</h2><p><b class="${tone}">${label}</b> · ${money(totalXaf)}</p>${moment(createdAt)}</div>${
    status === 'pending' &&
    html`<button type="button" class="btn small" data-commerce-check="${id}">${icon('refresh')}Vérifier le paiement</button>`
  }${
    (status === 'paid' || status === 'claimed') &&
    html`<button type="button" class="btn small" data-commerce-equip="${id}"${
      !objectIds.every(itemAvailable) && html` disabled`
    }>${icon('check')}Équiper les objets</button>`
  }</li>`;
}

function moment(createdAt: number): Markup | false {
  const time = new Date(createdAt ?? Number.NaN);
  if (Number.isNaN(time.getTime())) return false;
  const shown = time.toLocaleString('fr-FR', { dateStyle: 'medium', timeStyle: 'short' });
  return html`<small><time datetime="${time.toISOString()}">${shown}</time></small>`;
}

const isFree = ({ pricingMode }: Offer) => pricingMode === 'free';
const isComplete = (offer: Offer) => (isFree(offer) ? offer.claimed : offer.totalXaf === 0);

function packList(inventory: boolean, error: string): Markup | false {
  const packs = commerce().offers.filter(
    (offer) => offer.kind === 'pack' && (!inventory || isComplete(offer)),
  );
  if (packs.length)
    return html`<section class="shop-wall packs" aria-label="Packs">${packs.map(packCard)}</section>`;
  if (error) return false;
  return inventory
    ? empty('home', 'Aucun pack acquis', 'Les packs dont tous les objets sont disponibles apparaîtront ici.')
    : empty(
        'home',
        'Les packs se préparent',
        'Les sélections publiées par l’équipe apparaîtront ici. Tous les objets offerts restent dans l’onglet Objets.',
      );
}

function packCard(offer: Offer): Markup {
  const { id, name, description, objectIds, lines } = offer;
  const owned = new Set(lines.filter((line) => line.owned).map(({ objectId }) => objectId));
  return html`<article class="pack"><div class="pack-shelf" tabindex="0" role="group" aria-label="Objets du pack ${name}">${objectIds.map((objectId) => shelfPlace(objectId, owned.has(objectId)))}</div>
<div class="pack-text"><h2>${name}</h2><p>${description}</p>${price(offer)}
<div class="cluster">${packAction(offer)}<button type="button" class="btn link" data-commerce-preview="${id}" aria-label="Voir dans mon salon : ${name}">Voir dans mon salon</button></div></div></article>`;
}

function shelfPlace(objectId: string, owned: boolean): Markup {
  const item = libraryModel(objectId);
  return html`<figure><span class="object-place">${item ? libraryImage(item) : icon('layers')}</span><figcaption>${item?.name ?? 'Objet indisponible'}${
    owned && html`<small>${icon('check')}Déjà disponible</small>`
  }</figcaption></figure>`;
}

function price(offer: Offer): Markup {
  const { totalXaf, ownedDiscountXaf, normalTotalXaf, promotionTotalXaf, claimed } = offer;
  const isGift = isFree(offer) && !claimed;
  const amount = isGift ? 'Offert' : totalXaf ? money(totalXaf) : 'Dans votre collection';
  return html`<p class="pack-price"><strong>${amount}</strong>${
    ownedDiscountXaf > 0 && html`<small>${money(ownedDiscountXaf)} d’objets déjà disponibles déduits</small>`
  }${
    !isFree(offer) &&
    promotionTotalXaf < normalTotalXaf &&
    html`<small>Promotion · au lieu de ${money(normalTotalXaf)}</small>`
  }</p>`;
}

function packAction(offer: Offer): Markup {
  const { id, totalXaf, claimed } = offer;
  if (isFree(offer) && !claimed)
    return html`<button type="button" class="btn" data-commerce-claim="${id}">Obtenir et équiper</button>`;
  return totalXaf
    ? html`<button type="button" class="btn" data-commerce-buy="${id}">Compléter ce pack</button>`
    : html`<button type="button" class="btn" data-commerce-equip-pack="${id}">Équiper</button>`;
}

const offerNamed = (id: string) => commerce().offers.find((offer) => offer.id === id);

async function claim(offerId: string): Promise<void> {
  if (!requireAccount('Connectez-vous pour conserver ce pack offert.')) return;
  const isSame = samePlayer();
  await api('/v1/commerce/claim', 'POST', { offerId });
  await session();
  if (!isSame()) return;
  await ensureCommerce(true);
  await equipObjects(offerNamed(offerId)?.objectIds ?? []);
}

async function check(orderId: string): Promise<void> {
  await api(`/v1/commerce/orders/${encodeURIComponent(orderId)}`, 'POST', {});
  await session();
  await ensureCommerce(true);
  toast('L’état de la commande a été actualisé.');
}

registerControls({
  commerceRetry: () => ensureCommerce(true),
  commerceBuy: buy,
  commerceCheck: check,
  commerceClaim: claim,
  commercePreview: (id) => {
    const offer = offerNamed(id);
    if (offer) examineTogether(offer.name, offer.objectIds);
  },
  commerceEquipPack: (id) => equipObjects(offerNamed(id)?.objectIds ?? []),
  commerceEquip: (id) => equipObjects(commerce().orders.find((order) => order.id === id)?.objectIds ?? []),
});
