import { Refusal } from '../core/http';
import { logError } from '../core/log';
import { buyerOf, type Counter } from './counter';
import { isOnTrial, paymentOf, publicOrder } from './orders';
import { ownPage, ownPaymentPage, ownProvider, ownReceipt } from './payments';
import { stateOf } from './provider';

/** What becomes of a payment: whoever tells of it, the provider is asked, and its answer counts. */
export function registerSettling(counter: Counter): void {
  const { api, sessions, orders, lostOrders, payments, ask, limitPayments } = counter;

  api.post('/v1/commerce/orders/:id', sessions.requirePlayer, async (c) => {
    const playerId = buyerOf(c, counter);
    const order = orders.find(c.req.param('id'));
    if (order?.playerId !== playerId) throw new Refusal(404, 'Cette commande est introuvable.');
    limitPayments(c);
    if (order.status !== 'claimed') await ask(order);
    return c.json(publicOrder(orders.find(order.id)!));
  });

  if (!payments) return;
  const findPayment = (orderId: string) => {
    const order = orders.find(orderId);
    return order && paymentOf(order);
  };
  /** Anybody can send one, with anything in it. */
  const orderIn = (body: string, headers: Headers): string | undefined => {
    try {
      return payments.read({ body, headers }, findPayment);
    } catch {
      return undefined;
    }
  };

  api.post('/v1/commerce/payments', async (c) => {
    const id = orderIn(await c.req.text(), c.req.raw.headers);
    if (!id) {
      logError('A payment notice was refused: it is not signed for any order');
      throw new Refusal(403, 'Cet avis de paiement n’est pas signé.');
    }
    const order = orders.find(id);
    if (!order) {
      const state = await stateOf(payments, { orderId: id, name: '', amountXaf: 0, key: '' });
      // Nobody asks about it later: the provider has to send its notice again.
      if (state.outcome === 'pending') throw new Refusal(503, 'Ce paiement n’est pas encore confirmé.');
      lostOrders.hear(id, state);
      return c.json({ received: true });
    }
    await ask(order);
    orders.askSoon(order.id);
    // Only the built-in page sends its notices by the player's own browser.
    return payments === ownProvider ? c.redirect(ownPage(order.id), 303) : c.json({ received: true });
  });

  if (payments === ownProvider)
    api.get('/v1/commerce/payments/:id', (c) => {
      const order = orders.find(c.req.param('id'));
      if (order?.status === 'paid') return c.html(ownReceipt(paymentOf(order)).toString());
      if (order?.status !== 'pending' || !isOnTrial(order)) return c.redirect('/#shop', 303);
      return c.html(ownPaymentPage(paymentOf(order)).toString());
    });
}
