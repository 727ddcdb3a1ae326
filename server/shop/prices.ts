import type { Offer } from '../../shared/protocol/shop';
import { availabilityOf, isForSale, OBJECTS, type ObjectEntry, type Offers, type PackEntry } from './offers';

/** An offer with the price of each of its objects, for one player. */
export interface PricedOffer extends Offer {
  lines: { objectId: string; name: string; owned: boolean; amountXaf: number }[];
}

const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + amount, 0);

/** What the shop offers a player who may already use some of the objects. */
export function pricedOffers(offers: Offers, isOwned: (objectId: string) => boolean): PricedOffer[] {
  const entries = new Map(offers.objects().map((entry) => [entry.id, entry]));
  const isOffered = (id: string) => {
    const entry = entries.get(id);
    return !entry || isForSale(entry) || availabilityOf(entry) === 'free';
  };
  const normal = (id: string) => {
    const entry = entries.get(id);
    return entry && isForSale(entry) ? entry.price! : 0;
  };
  const current = (id: string) => Math.min(normal(id), entries.get(id)?.promotion ?? Infinity);

  const priced = (objectIds: string[], packPrice = Infinity) => {
    const single = sum(objectIds.map(current));
    const promotionTotalXaf = Math.min(single, packPrice);
    // A pack's discount is spread over its objects, so that an owned one takes off what it costs in this pack.
    const missing = sum(objectIds.filter((id) => !isOwned(id)).map(current));
    const totalXaf = single && Math.round((promotionTotalXaf * missing) / single);
    return {
      objectIds,
      lines: objectIds.map((objectId) => ({
        objectId,
        name: OBJECTS.get(objectId)!.name,
        owned: isOwned(objectId),
        amountXaf: normal(objectId),
      })),
      totalXaf,
      normalTotalXaf: sum(objectIds.map(normal)),
      promotionTotalXaf,
      ownedDiscountXaf: promotionTotalXaf - totalXaf,
    };
  };
  const objectOffer = ({ id }: ObjectEntry): PricedOffer => {
    const { name, description } = OBJECTS.get(id)!;
    return { id, kind: 'object', name, description, pricingMode: 'paid', claimed: false, ...priced([id]) };
  };
  const packOffer = ({ id, name, description, objects, price }: PackEntry): PricedOffer => ({
    ...{ id, kind: 'pack', name, description, claimed: false },
    pricingMode: price === 0 ? 'free' : 'paid',
    ...priced(objects, price),
  });
  return [
    ...[...entries.values()].filter(isForSale).map(objectOffer),
    ...offers
      .packs()
      .filter(({ objects }) => objects.every(isOffered))
      .map(packOffer),
  ];
}
