import type { Context } from 'hono';
import { z } from 'zod';
import type { Checkout, Quote } from '../../shared/protocol/shop';
import { body, type Env, Refusal } from '../core/http';
import { logError } from '../core/log';
import { buyerOf, type Counter, offerFor, takesPayments } from './counter';
import { type Choice, newId, paymentOf, publicOrder, type StoredOrder } from './orders';

const QUOTE_LIFE = 10 * 60 * 1000;

const id = z.string().regex(/^[0-9a-f]{32}$/);

interface PromisedPrice extends Choice {
  playerId: string;
  endsAt: number;
  /** What has come of it. */
  orderId?: string;
}

/** A price that holds for a while, and the order that comes of it. */
export function registerCheckout(counter: Counter): void {
  const { api, sessions, timers, orders } = counter;
  const quotes = new Map<string, PromisedPrice>();

  api.post('/v1/commerce/quote', sessions.requirePlayer, async (c) => {
    const playerId = buyerOf(c, counter);
    const { offerId } = await body(c, z.object({ offerId: z.string() }));
    const offer = offerFor(playerId, offerId, counter);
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

  api.post('/v1/commerce/checkout', sessions.requirePlayer, async (c) => {
    const playerId = buyerOf(c, counter);
    const { quoteId, idempotencyKey } = await body(c, z.object({ quoteId: id, idempotencyKey: id }));
    const known = orders.findByKey(playerId, idempotencyKey);
    if (known) {
      const isOpen = known.status === 'pending' && known.paymentUrl;
      return c.json({ ...publicOrder(known), ...(isOpen && { paymentUrl: isOpen }) } satisfies Checkout);
    }
    if (!takesPayments(c, counter)) throw new Refusal(503, 'Les paiements ne sont pas encore activés.');
    const quote = quotes.get(quoteId);
    if (quote?.playerId !== playerId || quote.endsAt <= timers.now())
      throw new Refusal(409, 'Ce devis n’est plus valable. Rouvrez l’achat pour en recevoir un nouveau.');
    if (quote.orderId)
      throw new Refusal(409, 'Cette commande existe déjà. Consultez son suivi avant de réessayer.', {
        orderId: quote.orderId,
      });
    // Another payment may have been confirmed since; nobody pays for an object twice.
    if (offerFor(playerId, quote.offerId, counter).totalXaf < quote.totalXaf)
      throw new Refusal(409, 'Le prix a baissé entre-temps. Rouvrez l’achat pour en profiter.');

    const order = orders.add(playerId, quote, idempotencyKey, 'creating');
    quote.orderId = order.id;
    return c.json(await openPayment(c, counter, order));
  });
}

async function openPayment(
  c: Context<Env>,
  { orders, provider }: Counter,
  order: StoredOrder,
): Promise<Checkout> {
  const { id: orderId, totalXaf: amountXaf } = order;
  try {
    const origin = publicOrigin(c);
    const addresses = { notices: `${origin}/v1/commerce/payments`, shop: `${origin}/#shop` };
    orders.awaitPayment(orderId, await provider.open(paymentOf(order), addresses));
  } catch (error) {
    logError('The payment provider opened no payment', error);
    orders.settle({ orderId, outcome: 'failed', amountXaf }, () => false);
    throw new Refusal(503, 'Le service de paiement ne répond pas. Réessayez dans un instant.', { orderId });
  }
  const opened = orders.find(orderId)!;
  return { ...publicOrder(opened), paymentUrl: opened.paymentUrl! };
}

/** Where players and payment providers reach this server; a proxy that speaks HTTPS in its place says so. */
function publicOrigin({ req }: Context<Env>): string {
  const { host, origin } = new URL(req.url);
  return req.header('X-Forwarded-Proto') === 'https' ? `https://${host}` : origin;
}
