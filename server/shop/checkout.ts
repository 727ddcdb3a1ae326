import type { Context } from 'hono';
import { z } from 'zod';
import type { Checkout, Quote } from '../../shared/protocol/shop';
import { body, type Env, Refusal } from '../core/http';
import { logError } from '../core/log';
import { inTime } from './asking';
import { buyerOf, type Counter, offerToPay } from './counter';
import { type Choice, newId, paymentOf, publicOrder, type StoredOrder } from './orders';
import type { PaymentProvider } from './payments';

const QUOTE_LIFE = 10 * 60 * 1000;
/** The page gives up after fifteen seconds, some of which have passed with questions. */
const PATIENCE = 9000;

const id = z.string().regex(/^[0-9a-f]{32}$/);
const wish = z.object({ offerId: z.string() });
const purchase = z.object({ quoteId: id, idempotencyKey: id });

interface PromisedPrice extends Choice {
  playerId: string;
  endsAt: number;
  /** What has come of it, and under which key. */
  order?: { id: string; key: string };
}

/** A price that holds for a while, and the order that comes of it. */
export function registerCheckout(counter: Counter): void {
  const { api, sessions, timers, orders, payments, limitPayments } = counter;
  const quotes = new Map<string, PromisedPrice>();

  api.post('/v1/commerce/quote', sessions.requirePlayer, async (c) => {
    const playerId = buyerOf(c, counter);
    const { offerId } = await body(c, wish);
    limitPayments(c);
    const offer = await offerToPay(playerId, offerId, counter);
    for (const [other, { endsAt }] of quotes) if (endsAt <= timers.now()) quotes.delete(other);
    const { name, objectIds, totalXaf, normalTotalXaf, promotionTotalXaf, ownedDiscountXaf } = offer;
    const quote: Quote = {
      id: newId(),
      offer: { name },
      lines: offer.lines.map(({ name, owned, amountXaf }) => ({ name, owned, amountXaf })),
      ...{ normalTotalXaf, promotionTotalXaf, ownedDiscountXaf, totalXaf },
    };
    const endsAt = timers.now() + QUOTE_LIFE;
    // What is free for everybody comes with it, and stays when it is sold one day.
    const given = Object.fromEntries(
      offer.lines.flatMap(({ objectId, owned, amountXaf }) =>
        owned && amountXaf ? [] : [[objectId, amountXaf]],
      ),
    );
    quotes.set(quote.id, { playerId, offerId, name, objectIds, totalXaf, given, endsAt });
    return c.json(quote);
  });

  const promisedPrice = (quoteId: string, playerId: string): PromisedPrice => {
    const quote = quotes.get(quoteId);
    if (quote?.playerId !== playerId || quote.endsAt <= timers.now())
      throw new Refusal(409, 'Ce devis n’est plus valable. Rouvrez l’achat pour en recevoir un nouveau.');
    return quote;
  };

  api.post('/v1/commerce/checkout', sessions.requirePlayer, async (c) => {
    const playerId = buyerOf(c, counter);
    const { quoteId, idempotencyKey } = await body(c, purchase);
    limitPayments(c);
    const known = orders.findByKey(playerId, idempotencyKey);
    if (known) return c.json(checkoutOf(known));
    if (!payments) throw new Refusal(503, 'Les paiements ne sont pas encore activés.');
    const { offerId } = promisedPrice(quoteId, playerId);
    const { totalXaf } = await offerToPay(playerId, offerId, counter);

    // From here on nothing is waited for until the order stands: no other request comes in between.
    const quote = promisedPrice(quoteId, playerId);
    const made = quote.order && orders.find(quote.order.id);
    if (made && quote.order?.key === idempotencyKey) return c.json(checkoutOf(made));
    if (made) throw alreadyOrdered(made);
    if (totalXaf < quote.totalXaf)
      throw new Refusal(409, 'Le prix a baissé entre-temps. Rouvrez l’achat pour en profiter.');
    const waiting = orders.waiting(playerId, quote);
    if (waiting && !waiting.paymentUrl) throw alreadyOrdered(waiting);
    // Whoever left the payment page gets the same one again, and can't pay on two.
    const order = waiting ?? orders.add(playerId, quote, idempotencyKey, 'creating');
    quote.order = { id: order.id, key: idempotencyKey };
    if (!waiting) await openPayment(c, counter, payments, order);
    return c.json(checkoutOf(orders.find(order.id)!));
  });
}

const alreadyOrdered = ({ id: orderId }: StoredOrder) =>
  new Refusal(409, 'Cette commande existe déjà. Consultez son suivi avant de réessayer.', { orderId });

const checkoutOf = (order: StoredOrder): Checkout => ({
  ...publicOrder(order),
  ...(order.status === 'pending' && order.paymentUrl && { paymentUrl: order.paymentUrl }),
});

async function openPayment(
  c: Context<Env>,
  { orders }: Counter,
  provider: PaymentProvider,
  order: StoredOrder,
): Promise<void> {
  const { id: orderId } = order;
  try {
    const origin = publicOrigin(c);
    const addresses = { notices: `${origin}/v1/commerce/payments`, shop: `${origin}/#shop` };
    orders.open(orderId, await inTime(provider.open(paymentOf(order), addresses), PATIENCE));
  } catch (error) {
    logError('The payment provider opened no payment', error);
    // Should it have opened one after all, and money come of it, that will be heard.
    orders.hear(orderId, { outcome: 'failed' });
    throw new Refusal(503, 'Le service de paiement ne répond pas. Réessayez dans un instant.', { orderId });
  }
}

/** Where players and payment providers reach this server; a proxy that speaks HTTPS in its place says so. */
function publicOrigin({ req }: Context<Env>): string {
  const { host, origin } = new URL(req.url);
  return req.header('X-Forwarded-Proto') === 'https' ? `https://${host}` : origin;
}
