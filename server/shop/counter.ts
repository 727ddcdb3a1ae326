import type { Context } from 'hono';
import { type Env, Refusal } from '../core/http';
import type { Services } from '../services';
import type { LostOrders } from './lost-orders';
import type { Orders, StoredOrder } from './orders';
import { type PricedOffer, pricedOffers } from './prices';

export type ShopServices = Pick<
  Services,
  'api' | 'store' | 'sessions' | 'timers' | 'offers' | 'rights' | 'payments' | 'published'
>;

/** What the endpoints of the shop are handed. */
export interface Counter extends ShopServices {
  orders: Orders;
  lostOrders: LostOrders;
  /** Asks the provider how the order's payment stands, and has the order follow. */
  ask(order: StoredOrder): Promise<void>;
  /** Refuses a player who has the provider asked too often. */
  limitPayments(c: Context<Env>): void;
}

export function offersFor(playerId: string, { offers, orders, rights }: Counter): PricedOffer[] {
  const claimed = orders.claimedOffers(playerId);
  return pricedOffers(offers, rights.isOwned(playerId)).map((offer) => ({
    ...offer,
    claimed: claimed.has(offer.id),
  }));
}

export function offerFor(playerId: string, offerId: string, counter: Counter): PricedOffer {
  const offer = offersFor(playerId, counter).find((other) => other.id === offerId);
  if (!offer) throw new Refusal(404, 'Cette offre n’est plus disponible.');
  return offer;
}

/** The offer at its price, after the provider was asked about what the player may have paid for it already. */
export async function offerToPay(playerId: string, offerId: string, counter: Counter): Promise<PricedOffer> {
  const { objectIds } = offerFor(playerId, offerId, counter);
  await Promise.all(counter.orders.unpaid(playerId, objectIds).slice(0, MOST_ASKED).map(counter.ask));
  const offer = offerFor(playerId, offerId, counter);
  if (!offer.totalXaf) throw new Refusal(409, 'Ces objets sont déjà dans votre collection.');
  return offer;
}
const MOST_ASKED = 5;

/** The player who asks, and whose account keeps what is bought. */
export function buyerOf(c: Context<Env>, { sessions }: Counter): string {
  const playerId = c.get('playerId');
  if (!sessions.accountOf(playerId)) throw new Refusal(403, 'Connectez-vous pour conserver vos achats.');
  return playerId;
}
