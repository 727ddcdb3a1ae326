import { Refusal } from '../core/http';
import { buyerOf, type Counter } from './counter';
import { paymentOf, publicOrder } from './orders';
import { ownPage, ownPaymentPage, ownProvider, ownReceipt } from './payments';

/** What becomes of a payment: the provider tells it by itself, or is asked when the player looks. */
export function registerSettling(counter: Counter): void {
  const { api, sessions, orders, provider, rights } = counter;

  const findPayment = (orderId: string) => {
    const order = orders.find(orderId);
    return order && paymentOf(order);
  };

  api.post('/v1/commerce/orders/:id', sessions.requirePlayer, async (c) => {
    const playerId = buyerOf(c, counter);
    const order = orders.find(c.req.param('id'));
    if (order?.playerId !== playerId) throw new Refusal(404, 'Cette commande est introuvable.');
    if (order.status === 'pending') {
      const payment = paymentOf(order);
      const outcome = await provider.check(payment);
      orders.settle({ ...payment, outcome }, rights.isOwned(playerId));
    }
    return c.json(publicOrder(orders.find(order.id)!));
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
