import { expect, it, onTestFinished, vi } from 'vitest';
import { EXTRA_DECK } from '../../shared/catalog';
import type { Rights, Session } from '../../shared/protocol/session';
import type { Checkout, CommerceCatalog, Order, Quote } from '../../shared/protocol/shop';
import { registerSessions } from '../accounts/sessions';
import { openStore } from '../core/database';
import { createApi } from '../core/http';
import { manualTimers } from '../test-kit';
import { registerShop } from './endpoints';
import type { ObjectEntry, PackEntry } from './offers';
import { ownPage, ownProvider, type PaymentProvider } from './payments';
import { pricedOffers } from './prices';
import { registerPurchases } from './purchases';
import { createRights } from './rights';

const [CHAIR, TABLE, VASE] = ['atelier-seats-06', 'atelier-tables-10', 'atelier-horizons-23'] as const;
const OBJECTS: ObjectEntry[] = [
  { id: CHAIR, price: 6000 },
  { id: TABLE, price: 9000, promotion: 6000 },
  { id: VASE, price: 2000 },
];
const PACKS: PackEntry[] = [
  { id: 'soiree', name: 'Soirée', description: '', objects: [CHAIR, TABLE, 'atelier-seats-13'], price: 8000 },
  { id: 'cadeau', name: 'Cadeau', description: '', objects: [VASE], price: 0 },
];
const offers = { objects: () => OBJECTS, packs: () => PACKS };

/** A shop and its customers. */
function openShop(provider: PaymentProvider = ownProvider) {
  const api = createApi();
  const store = openStore(':memory:');
  onTestFinished(() => void store.close());
  const timers = manualTimers();
  const rights = createRights(store, offers, true);
  const sessions = registerSessions({ api, store, timers });
  registerShop({ api, store, timers, sessions, offers, rights, payments: provider });
  registerPurchases({ api, store, sessions, rights, isPaid: async (_, token) => token !== 'forged' });

  const register = (playerId: string) => {
    const account = { playerId, username: playerId, email: playerId, password: '' };
    sessions.accounts.add(account, playerId);
  };
  async function enter({ asGuest = false } = {}) {
    let token = '';
    const request = async <T>(path: string, body?: object) => {
      const headers = { Authorization: `Bearer ${token}` };
      const method = body ? 'POST' : 'GET';
      const reply = await api.request(path, { method, headers, body: body && JSON.stringify(body) });
      return { http: reply.status, ...((await reply.json()) as T & { error?: string; orderId?: string }) };
    };
    const session = await request<Session>('/v1/session', {});
    token = session.token;
    if (!asGuest) register(session.id);
    const owns = () => rights.of(session.id);
    const orders = async () => (await request<{ orders: Order[] }>('/v1/commerce/orders')).orders;
    const quote = (offerId: string) => request<Quote>('/v1/commerce/quote', { offerId });
    const checkout = (quoteId: string, letter = 'a') =>
      request<Checkout>('/v1/commerce/checkout', { quoteId, idempotencyKey: letter.repeat(32) });
    return { id: session.id, request, owns, orders, quote, checkout };
  }
  /** What the buttons of the payment page would send. */
  async function paymentPage(address: string) {
    const page = await (await api.request(address)).text();
    return [...page.matchAll(/<form.*?<\/form>/gs)].map(([form]) =>
      new URLSearchParams(
        [...form.matchAll(/name="(\w+)" value="(\w+)"/g)].map(([, name, value]): [string, string] => [
          name!,
          value!,
        ]),
      ).toString(),
    );
  }
  const notify = async (body: string) =>
    (await api.request('/v1/commerce/payments', { method: 'POST', body })).status;
  return { enter, register, timers, paymentPage, notify };
}

it('sells an object: one order for one key, one payment, and the rights that follow', async () => {
  const { enter, timers, paymentPage, notify } = openShop();
  const awa = await enter();
  const quote = await awa.quote(CHAIR);
  const [first, repeated] = [await awa.checkout(quote.id), await awa.checkout(quote.id)];
  expect(first).toMatchObject({ http: 200, totalXaf: 6000, paymentUrl: ownPage(first.id) });
  expect(repeated.id).toBe(first.id);
  expect(await awa.checkout(quote.id, 'b')).toMatchObject({ http: 409, orderId: first.id });

  const [pay, cancel] = await paymentPage(first.paymentUrl!);
  expect(await notify(cancel!.replace('failed', 'paid'))).toBe(403);
  expect(await notify(pay!.replace(/(?<=signature=)./, 'é'))).toBe(403);
  expect(awa.owns().entitlements).toEqual([]);
  expect(await notify(cancel!)).toBe(303);
  expect(await awa.orders()).toMatchObject([{ status: 'failed' }]);
  // The money arrived after all, and the provider says so twice.
  for (let time = 0; time < 2; time++) expect(await notify(pay!)).toBe(303);
  expect(await notify(cancel!)).toBe(303);
  expect(await awa.orders()).toMatchObject([{ id: first.id, status: 'paid', objectIds: [CHAIR] }]);
  expect(awa.owns().entitlements).toEqual([`korvane.object.${CHAIR}`]);
  expect(await awa.quote(CHAIR)).toMatchObject({ http: 409 });

  const pack = await awa.quote('soiree');
  expect(pack).toMatchObject({ ownedDiscountXaf: 4000, totalXaf: 4000 });
  timers.skip(10 * 60 * 1000);
  expect(await awa.checkout(pack.id, 'c')).toMatchObject({ http: 409, error: /devis/ });

  const bea = await enter();
  expect(bea.owns().entitlements).toEqual([]);
  expect(await bea.request(`/v1/commerce/orders/${first.id}`, {})).toMatchObject({ http: 404 });
});

it('asks a person to look at money that pays for nothing', async () => {
  const { enter, paymentPage, notify } = openShop();
  const awa = await enter();
  const payments: string[] = [];
  for (const letter of ['a', 'b']) {
    const { paymentUrl } = await awa.checkout((await awa.quote(CHAIR)).id, letter);
    payments.push((await paymentPage(paymentUrl!))[0]!);
  }
  for (const payment of payments) await notify(payment);
  expect((await awa.orders()).map(({ status }) => status)).toEqual(['review', 'paid']);
});

it('takes back what was refunded, and says so under a higher revision', async () => {
  const outside: PaymentProvider = { ...ownProvider, read: ({ body }) => JSON.parse(body) };
  const { enter, timers, notify } = openShop(outside);
  const awa = await enter();
  const { id: orderId, totalXaf: amountXaf } = await awa.checkout((await awa.quote(CHAIR)).id);
  const revisions = [];
  for (const outcome of ['paid', 'refunded']) {
    timers.skip(1000);
    await notify(JSON.stringify({ orderId, outcome, amountXaf }));
    revisions.push(awa.owns().inventoryRevision);
  }
  expect(awa.owns().entitlements).toEqual([]);
  expect(revisions[1]).toBeGreaterThan(revisions[0]!);
});

it('keeps the trace of an order for which the provider opened no payment', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => log.mockRestore());
  const silent = { ...ownProvider, open: () => Promise.reject(new Error('no answer')) };
  const awa = await openShop(silent).enter();
  const quote = await awa.quote(CHAIR);
  const refusal = await awa.checkout(quote.id);
  expect(refusal).toMatchObject({ http: 503, orderId: expect.stringMatching(/^[0-9a-f]{32}$/) });
  expect(await awa.orders()).toMatchObject([{ id: refusal.orderId, status: 'failed' }]);
});

it('gives a free pack once, and to accounts only', async () => {
  const { enter, register } = openShop();
  const awa = await enter({ asGuest: true });
  const claim = () => awa.request('/v1/commerce/claim', { offerId: 'cadeau' });
  expect(await claim()).toMatchObject({ http: 403 });
  expect(await awa.quote(CHAIR)).toMatchObject({ http: 403 });
  register(awa.id);
  for (let time = 0; time < 2; time++) expect(await claim()).toMatchObject({ http: 200 });
  expect(await awa.orders()).toMatchObject([{ status: 'claimed', totalXaf: 0 }]);
  expect(awa.owns().inventoryOverrides).toEqual([{ objectId: VASE, state: 'granted' }]);
  const { offers } = await awa.request<CommerceCatalog>('/v1/commerce/catalog');
  expect(offers.find(({ id }) => id === 'cadeau')).toMatchObject({ claimed: true, lines: [{ owned: true }] });
  expect(await awa.request('/v1/commerce/claim', { offerId: 'soiree' })).toMatchObject({ http: 409 });
});

it('counts a receipt of the application store once, for the account that brought it first', async () => {
  const { enter } = openShop();
  const [awa, bea] = [await enter({ asGuest: true }), await enter()];
  const verify = (player: typeof awa, purchaseToken: string, productId = EXTRA_DECK) =>
    player.request<Rights>('/v1/purchases/verify', { productId, purchaseToken });
  expect(awa.owns().deckCount).toBe(1);
  expect(await verify(awa, 'forged')).toMatchObject({ http: 409 });
  expect(await verify(awa, 'one', 'korvane.unknown')).toMatchObject({ http: 400 });
  for (let time = 0; time < 2; time++) expect(await verify(awa, 'one')).toMatchObject({ deckCount: 2 });
  expect(await verify(awa, 'two')).toMatchObject({ deckCount: 3 });
  // A guest's receipts move on to the account of whoever still holds them, and stay there.
  expect(await verify(bea, 'one')).toMatchObject({ deckCount: 2 });
  expect(awa.owns().deckCount).toBe(2);
  expect(await verify(awa, 'one')).toMatchObject({ http: 409 });
});

it.each<[string, string, string[], object]>([
  ['an object', CHAIR, [], { normalTotalXaf: 6000, promotionTotalXaf: 6000, totalXaf: 6000 }],
  ['a promotion', TABLE, [], { normalTotalXaf: 9000, promotionTotalXaf: 6000, totalXaf: 6000 }],
  ['a pack', 'soiree', [], { normalTotalXaf: 15000, promotionTotalXaf: 8000, totalXaf: 8000 }],
  ['a pack, half of it owned', 'soiree', [CHAIR], { ownedDiscountXaf: 4000, totalXaf: 4000 }],
  ['a pack, all of it owned', 'soiree', [CHAIR, TABLE], { ownedDiscountXaf: 8000, totalXaf: 0 }],
  ['a free pack', 'cadeau', [], { pricingMode: 'free', totalXaf: 0, ownedDiscountXaf: 0 }],
])('computes the price of %s', (_, id, owned, expected) => {
  const isOwned = (object: string) => owned.includes(object) || object === 'atelier-seats-13';
  expect(pricedOffers(offers, isOwned).find((offer) => offer.id === id)).toMatchObject(expected);
});
