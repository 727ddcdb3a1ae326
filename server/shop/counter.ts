import type { Context } from 'hono';
import { type Env, Refusal } from '../core/http';
import type { Services } from '../services';
import { isOnThisMachine } from './local';
import type { Orders } from './orders';
import type { PaymentProvider } from './payments';
import { type PricedOffer, pricedOffers } from './prices';

export type ShopServices = Pick<
  Services,
  'api' | 'store' | 'sessions' | 'timers' | 'offers' | 'rights' | 'payments'
>;

/** What the endpoints of the shop are handed. */
export interface Counter extends ShopServices {
  orders: Orders;
  /** Whoever takes the money: the server's own page, where nobody else does. */
  provider: PaymentProvider;
}

/** Elsewhere anybody could press "Payer" on the server's own page, and own everything. */
export const takesPayments = (c: Context<Env>, { payments }: Counter): boolean =>
  !!payments || isOnThisMachine(c);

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

/** The player who asks, and whose account keeps what is bought. */
export function buyerOf(c: Context<Env>, { sessions }: Counter): string {
  const playerId = c.get('playerId');
  if (!sessions.accountOf(playerId)) throw new Refusal(403, 'Connectez-vous pour conserver vos achats.');
  return playerId;
}
