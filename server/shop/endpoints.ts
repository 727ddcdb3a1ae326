import type { Context } from 'hono';
import { z } from 'zod';
import type { Checkout, CommerceCatalog, Offer, Quote } from '../../shared/protocol/shop';
import { body, type Env, Refusal } from '../core/http';
import { logError } from '../core/log';
import type { Services } from '../services';
import { isOnThisMachine } from './local';
import { type Choice, createOrders, newId, paymentOf, publicOrder } from './orders';
import { ownPage, ownPaymentPage, ownProvider, ownReceipt } from './payments';
import { pricedOffers } from './prices';

const QUOTE_LIFE = 10 * 60 * 1000;

const id = z.string().regex(/^[0-9a-f]{32}$/);

/** Where players and payment providers reach this server; a proxy that speaks HTTPS in its place says so. */
function publicOrigin({ req }: Context<Env>): string {
  const { host, origin } = new URL(req.url);
  return req.header('X-Forwarded-Proto') === 'https' ? `https://${host}` : origin;
}

type ShopServices = Pick<
  Services,
  'api' | 'store' | 'sessions' | 'timers' | 'offers' | 'rights' | 'payments'
>;

/** Offers, quotes, orders and their payment. */
export function registerShop(services: ShopServices): void {
  const { api, store, sessions, timers, offers, rights, payments } = services;
  const { requirePlayer, accountOf } = sessions;
  const orders = createOrders(store, timers);
  const quotes = new Map<string, Choice & { playerId: string; endsAt: number; orderId?: string }>();
  const provider = payments ?? ownProvider;
  // Elsewhere anybody could press "Payer" and own everything.
  const takesPayments = (c: Context<Env>) => !!payments || isOnThisMachine(c);

  const offersFor = (playerId: string) => {
    const claimed = orders.claimedOffers(playerId);
    return pricedOffers(offers, rights.isOwned(playerId)).map((offer) => ({
      ...offer,
      claimed: claimed.has(offer.id),
    }));
  };
  const offerFor = (playerId: string, offerId: string) => {
    const offer = offersFor(playerId).find((other) => other.id === offerId);
    if (!offer) throw new Refusal(404, 'Cette offre n’est plus disponible.');
    return offer;
  };
  const findPayment = (orderId: string) => {
    const order = orders.find(orderId);
    return order && paymentOf(order);
  };
  const requireAccount = (c: Context<Env>): string => {
    const playerId = c.get('playerId');
    if (!accountOf(playerId)) throw new Refusal(403, 'Connectez-vous pour conserver vos achats.');
    return playerId;
  };

  api.get('/v1/commerce/catalog', requirePlayer, (c) => {
    const catalog: CommerceCatalog = {
      offers: offersFor(c.get('playerId')).map(
        ({ lines, ...offer }): Offer => ({
          ...offer,
          lines: lines.map(({ objectId, owned }) => ({ objectId, owned })),
        }),
      ),
      paymentsConfigured: takesPayments(c),
    };
    return c.json(catalog);
  });

  api.get('/v1/commerce/orders', requirePlayer, (c) => c.json({ orders: orders.of(requireAccount(c)) }));

  api.post('/v1/commerce/quote', requirePlayer, async (c) => {
    const playerId = requireAccount(c);
    const { offerId } = await body(c, z.object({ offerId: z.string() }));
    const offer = offerFor(playerId, offerId);
    if (!offer.totalXaf) throw new Refusal(409, 'Ces objets sont déjà dans votre collection.');
    for (const [other, { endsAt }] of quotes) if (endsAt <= timers.now()) quotes.delete(other);
    const { name, objectIds, totalXaf, normalTotalXaf, promotionTotalXaf, ownedDiscountXaf } = offer;
    const quote: Quote = {
      id: newId(),
      offer: { name },
      lines: offer.lines.map(({ name, owned, amountXaf }) => ({ name, owned, amountXaf })),
      ...{ normalTotalXaf, promotionTotalXaf, ownedDiscountXaf, totalXaf },
    };
    const endsAt = timers.now() + QUOTE_LIFE;
    quotes.set(quote.id, { playerId, offerId, name, objectIds, totalXaf, endsAt });
    return c.json(quote);
  });

  api.post('/v1/commerce/checkout', requirePlayer, async (c) => {
    const playerId = requireAccount(c);
    const { quoteId, idempotencyKey } = await body(c, z.object({ quoteId: id, idempotencyKey: id }));
    const known = orders.findByKey(playerId, idempotencyKey);
    if (known) {
      const isOpen = known.status === 'pending' && known.paymentUrl;
      return c.json({ ...publicOrder(known), ...(isOpen && { paymentUrl: isOpen }) } satisfies Checkout);
    }
    if (!takesPayments(c)) throw new Refusal(503, 'Les paiements ne sont pas encore activés.');
    const quote = quotes.get(quoteId);
    if (quote?.playerId !== playerId || quote.endsAt <= timers.now())
      throw new Refusal(409, 'Ce devis n’est plus valable. Rouvrez l’achat pour en recevoir un nouveau.');
    if (quote.orderId)
      throw new Refusal(409, 'Cette commande existe déjà. Consultez son suivi avant de réessayer.', {
        orderId: quote.orderId,
      });
    // Another payment may have been confirmed since; nobody pays for an object twice.
    if (offerFor(playerId, quote.offerId).totalXaf < quote.totalXaf)
      throw new Refusal(409, 'Le prix a baissé entre-temps. Rouvrez l’achat pour en profiter.');

    const order = orders.add(playerId, quote, idempotencyKey, 'creating');
    quote.orderId = order.id;
    try {
      const origin = publicOrigin(c);
      const addresses = { notices: `${origin}/v1/commerce/payments`, shop: `${origin}/#shop` };
      orders.awaitPayment(order.id, await provider.open(paymentOf(order), addresses));
    } catch (error) {
      logError('The payment provider opened no payment', error);
      orders.settle({ orderId: order.id, outcome: 'failed', amountXaf: order.totalXaf }, () => false);
      throw new Refusal(503, 'Le service de paiement ne répond pas. Réessayez dans un instant.', {
        orderId: order.id,
      });
    }
    const { paymentUrl, ...opened } = orders.find(order.id)!;
    return c.json({ ...publicOrder({ ...opened, paymentUrl }), paymentUrl: paymentUrl! } satisfies Checkout);
  });

  api.post('/v1/commerce/orders/:id', requirePlayer, async (c) => {
    const playerId = requireAccount(c);
    const order = orders.find(c.req.param('id'));
    if (order?.playerId !== playerId) throw new Refusal(404, 'Cette commande est introuvable.');
    if (order.status === 'pending') {
      const payment = paymentOf(order);
      const outcome = await provider.check(payment);
      orders.settle({ ...payment, outcome }, rights.isOwned(playerId));
    }
    return c.json(publicOrder(orders.find(order.id)!));
  });

  api.post('/v1/commerce/claim', requirePlayer, async (c) => {
    const playerId = requireAccount(c);
    const { offerId } = await body(c, z.object({ offerId: z.string() }));
    const offer = offerFor(playerId, offerId);
    if (offer.pricingMode !== 'free') throw new Refusal(409, 'Ce pack n’est pas offert.');
    if (!offer.claimed) orders.add(playerId, { offerId, ...offer }, `claim ${offerId}`, 'claimed');
    return c.json({ claimed: true });
  });

  api.post('/v1/commerce/payments', async (c) => {
    const notice = provider.read({ body: await c.req.text(), headers: c.req.raw.headers }, findPayment);
    if (!notice) throw new Refusal(403, 'Cet avis de paiement n’est pas signé.');
    const order = orders.find(notice.orderId);
    if (order) orders.settle(notice, rights.isOwned(order.playerId));
    // Only the built-in page sends its notices by the player's own browser.
    return provider === ownProvider ? c.redirect(ownPage(notice.orderId), 303) : c.json({ received: true });
  });

  if (provider === ownProvider)
    api.get('/v1/commerce/payments/:id', (c) => {
      const order = orders.find(c.req.param('id'));
      if (order?.status === 'paid') return c.html(ownReceipt(paymentOf(order)).toString());
      if (order?.status !== 'pending') return c.redirect('/#shop', 303);
      return c.html(ownPaymentPage(paymentOf(order)).toString());
    });
}
