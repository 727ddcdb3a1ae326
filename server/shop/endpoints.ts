import { z } from 'zod';
import type { CommerceCatalog, Offer } from '../../shared/protocol/shop';
import { body, Refusal } from '../core/http';
import { PLAYER } from '../core/limits';
import { playerLimit } from '../core/rate-limit';
import { keepAsking } from './asking';
import { registerCheckout } from './checkout';
import { buyerOf, type Counter, offerFor, offersFor, type ShopServices } from './counter';
import { publishedDecisions } from './decisions';
import { keepLostOrders } from './lost-orders';
import { createOrders } from './orders';
import { ownProvider } from './payments';
import { askingOf } from './provider';
import { registerSettling } from './settling';

/** So many questions are on their way together. */
const BATCH = 20;

/** Offers, quotes, orders and their payment. */
export function registerShop(services: ShopServices): { close(): void } {
  const { store, timers, rights, payments, published } = services;
  const decisions = publishedDecisions(published);
  const orders = createOrders(store, timers, rights, decisions);
  const lostOrders = keepLostOrders(store, timers, decisions);
  const ask = askingOf(payments, orders);
  const counter = {
    ...services,
    orders,
    lostOrders,
    ask,
    limitPayments: playerLimit(timers, PLAYER.payments),
  };
  registerCatalog(counter);
  registerCheckout(counter);
  registerSettling(counter);

  orders.giveUpUnopened();
  if (payments && payments !== ownProvider) orders.askAboutTrial();
  // A notice may be late or never come: no order relies on it.
  return keepAsking(timers, async () => {
    orders.followDecisions();
    lostOrders.followDecisions();
    await Promise.all(orders.due(BATCH).map(ask));
  });
}

const claim = z.object({ offerId: z.string() });

function registerCatalog(counter: Counter): void {
  const { api, sessions, orders, payments } = counter;
  const { requirePlayer } = sessions;

  api.get('/v1/commerce/catalog', requirePlayer, (c) => {
    const catalog: CommerceCatalog = {
      offers: offersFor(c.get('playerId'), counter).map(
        ({ lines, ...offer }): Offer => ({
          ...offer,
          lines: lines.map(({ objectId, owned }) => ({ objectId, owned })),
        }),
      ),
      paymentsConfigured: !!payments,
    };
    return c.json(catalog);
  });

  api.get('/v1/commerce/orders', requirePlayer, (c) => c.json({ orders: orders.of(buyerOf(c, counter)) }));

  api.post('/v1/commerce/claim', requirePlayer, async (c) => {
    const playerId = buyerOf(c, counter);
    const { offerId } = await body(c, claim);
    const offer = offerFor(playerId, offerId, counter);
    if (offer.pricingMode !== 'free') throw new Refusal(409, 'Ce pack n’est pas offert.');
    if (!offer.claimed) orders.add(playerId, { offerId, ...offer }, `claim ${offerId}`, 'claimed');
    return c.json({ claimed: true });
  });
}
