import { z } from 'zod';
import type { CommerceCatalog, Offer } from '../../shared/protocol/shop';
import { body, Refusal } from '../core/http';
import { registerCheckout } from './checkout';
import { buyerOf, type Counter, offerFor, offersFor, type ShopServices, takesPayments } from './counter';
import { createOrders } from './orders';
import { ownProvider } from './payments';
import { registerSettling } from './settling';

/** Offers, quotes, orders and their payment. */
export function registerShop(services: ShopServices): void {
  const { store, timers, payments } = services;
  const counter = { ...services, orders: createOrders(store, timers), provider: payments ?? ownProvider };
  registerCatalog(counter);
  registerCheckout(counter);
  registerSettling(counter);
}

function registerCatalog(counter: Counter): void {
  const { api, sessions, orders } = counter;
  const { requirePlayer } = sessions;

  api.get('/v1/commerce/catalog', requirePlayer, (c) => {
    const catalog: CommerceCatalog = {
      offers: offersFor(c.get('playerId'), counter).map(
        ({ lines, ...offer }): Offer => ({
          ...offer,
          lines: lines.map(({ objectId, owned }) => ({ objectId, owned })),
        }),
      ),
      paymentsConfigured: takesPayments(c, counter),
    };
    return c.json(catalog);
  });

  api.get('/v1/commerce/orders', requirePlayer, (c) => c.json({ orders: orders.of(buyerOf(c, counter)) }));

  api.post('/v1/commerce/claim', requirePlayer, async (c) => {
    const playerId = buyerOf(c, counter);
    const { offerId } = await body(c, z.object({ offerId: z.string() }));
    const offer = offerFor(playerId, offerId, counter);
    if (offer.pricingMode !== 'free') throw new Refusal(409, 'Ce pack n’est pas offert.');
    if (!offer.claimed) orders.add(playerId, { offerId, ...offer }, `claim ${offerId}`, 'claimed');
    return c.json({ claimed: true });
  });
}
