/*
 * Draws the packs on offer, or those the player has completed, and handles claiming, trying on and
 * equipping them. Cards are built from the commerce snapshot and carry offer ids, which the
 * handlers resolve again through offerNamed when clicked. Claiming a free pack goes through the
 * server first, then refreshes session and offers before anything is equipped.
 */
import type { Offer } from '../../../shared/protocol/shop';
import { registerControls } from '../../core/actions';
import { api } from '../../core/api';
import { sameOwner } from '../../core/owner';
import { session } from '../../core/session';
import { html, icon, type Markup } from '../../kit';
import { libraryModel } from '../../library/library';
import { libraryImage } from '../../salon/universe/picture';
import { commerceSnapshot, ensureCommerce, money, requireAccount } from './commerce';
import { empty } from './no-content';
import { orderUnderWay } from './under-way';
import { equipObjects, tryObjects } from './use-objects';
import './packs.css';

const isFree = ({ pricingMode }: Offer) => pricingMode === 'free';
/**
 * A free pack counts as complete once claimed, whatever its total says; any other pack does when
 * nothing is left to pay.
 */
const isComplete = (offer: Offer) => (isFree(offer) ? offer.claimed : offer.totalXaf === 0);

/**
 * False means that there are no packs to list and an error is known. The caller then gets no
 * message claiming that the packs don't exist.
 */
export function packList(inventory: boolean, error: string): Markup | false {
  const packs = commerceSnapshot().offers.filter(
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
  // Ownership is recorded on the offer's lines, whereas the shelf follows objectIds, so the owned
  // ids are gathered first for lookup.
  const owned = new Set(lines.filter((line) => line.owned).map(({ objectId }) => objectId));
  return html`<article class="pack"><div class="pack-shelf" tabindex="0" role="group" aria-label="Objets du pack ${name}">${objectIds.map((objectId) => shelfPlace(objectId, owned.has(objectId)))}</div>
<div class="pack-text"><h2>${name}</h2><p>${description}</p>${price(offer)}${orderUnderWay(({ offerId }) => offerId === id)}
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
  // The gift is tested before the total, since a free pack with a total of 0 would otherwise read
  // as already in the collection. The promotion line needs a real reduction: 2500 instead of 3000
  // shows it, 3000 instead of 3000 doesn't.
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
  // This must precede the test of the total: an unclaimed free pack with a total of 0 would
  // otherwise be offered for equipping without having been claimed.
  if (isFree(offer) && !claimed)
    return html`<button type="button" class="btn" data-commerce-claim="${id}">Obtenir et équiper</button>`;
  return totalXaf
    ? html`<button type="button" class="btn" data-commerce-buy="${id}">Compléter ce pack</button>`
    : html`<button type="button" class="btn" data-commerce-equip-pack="${id}">Équiper</button>`;
}

/**
 * Gives undefined for an offer that has left the snapshot; callers turn that into an empty list of
 * objects.
 */
const offerNamed = (id: string) => commerceSnapshot().offers.find((offer) => offer.id === id);

async function claim(offerId: string): Promise<void> {
  if (!requireAccount('Connectez-vous pour conserver ce pack offert.')) return;
  // Taken before the first await, to remember who asked for the pack.
  const isSame = sameOwner();
  await api('/v1/commerce/claim', 'POST', { offerId });
  await session();
  // The player may have changed during the two requests. Going on would equip the pack for
  // somebody else.
  if (!isSame()) return;
  // The offer is looked up after this refresh, so its objects come from the renewed snapshot.
  await ensureCommerce(true);
  await equipObjects(offerNamed(offerId)?.objectIds ?? []);
}

registerControls({
  commerceClaim: claim,
  commercePreview: (id) => tryObjects(offerNamed(id)?.objectIds ?? []),
  commerceEquipPack: (id) => equipObjects(offerNamed(id)?.objectIds ?? []),
});
