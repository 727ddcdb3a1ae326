/*
 * Plays the shop from outside: players ask for quotes, check out and claim through the server's
 * routes, the provider's state is changed behind its back, and time is skipped so that the server
 * asks again. What counts is what players then see (orders, entitlements, number of decks) and
 * what is left for a person to settle. Most tests open a shop of their own with `openShop`, and
 * differ in who tells the server about the money: the built-in trial page by signed notices, or a
 * provider that has to be asked. One table of cases calls `pricedOffers` directly.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { EXTRA_DECK } from '../../shared/catalog';
import type { Rights } from '../../shared/protocol/session';
import type { CommerceCatalog } from '../../shared/protocol/shop';
import { CHAIR, OBJECTS, openShop, PACKS, TABLE, VASE } from '../shop-kit';
import { doubtfulOrders } from './doubts';
import { lostOrders } from './lost-orders';
import { moodyProvider } from './moody-provider';
import { ownPage, ownProvider } from './payments';
import { pricedOffers } from './prices';

const HOUR = 60 * 60 * 1000;
const productOf = (object: string) => `korvane.object.${object}`;

/** A shop whose provider tells nothing by itself: what the server doesn't ask for it never hears. */
function openSilently() {
  const { provider, pay, refund } = moodyProvider();
  return { ...openShop({ payments: provider }), pay, refund };
}

/** What the buttons of the payment page would send. */
async function paymentPage({ request }: ReturnType<typeof openShop>, address: string) {
  const page = await (await request(address)).text();
  // Gives one URL-encoded body for each form, in the order of the page, and an empty list for a
  // page without forms. A field is found only if `value` directly follows `name` and both consist
  // of word characters; others would be dropped without a word.
  return [...page.matchAll(/<form.*?<\/form>/gs)].map(([form]) =>
    new URLSearchParams(
      [...form.matchAll(/name="(\w+)" value="(\w+)"/g)].map(([, name, value]): [string, string] => [
        name!,
        value!,
      ]),
    ).toString(),
  );
}

it('sells an object: one order for one key, one payment, and the rights that follow', async () => {
  const shop = openShop();
  const { enter, timers, notify } = shop;
  const awa = await enter();
  const quote = await awa.quote(CHAIR);
  // Both calls leave the key to its default, so the second repeats the first request instead of
  // making a second order.
  const [first, repeated] = [await awa.checkout(quote.id), await awa.checkout(quote.id)];
  expect(first).toMatchObject({ http: 200, totalXaf: 6000, paymentUrl: ownPage(first.id) });
  expect(repeated.id).toBe(first.id);
  // A new key for the same quote is another request: it is refused, and the refusal names the
  // order that exists.
  expect(await awa.checkout(quote.id, 'b')).toMatchObject({ http: 409, orderId: first.id });

  const [pay, cancel] = await paymentPage(shop, first.paymentUrl!);
  // The signature covers the outcome too: the one made for "failed" doesn't hold for "paid".
  expect(await notify(cancel!.replace('failed', 'paid'))).toBe(403);
  // The letter takes two bytes in UTF-8, so the signature keeps its length in characters but not
  // in bytes. That has to end in a refusal, not in an error.
  expect(await notify(pay!.replace(/(?<=signature=)./, 'é'))).toBe(403);
  expect(awa.owns().entitlements).toEqual([]);
  expect(await notify(cancel!)).toBe(303);
  expect(await awa.orders()).toMatchObject([{ status: 'failed' }]);
  // The money arrived after all, and the provider says so twice.
  for (let time = 0; time < 2; time++) expect(await notify(pay!)).toBe(303);
  // The notice is accepted, but it can't undo the payment: the order is still paid on the next
  // line.
  expect(await notify(cancel!)).toBe(303);
  expect(await awa.orders()).toMatchObject([{ id: first.id, status: 'paid', objectIds: [CHAIR] }]);
  expect(awa.owns().entitlements).toEqual([productOf(CHAIR)]);
  expect(await awa.quote(CHAIR)).toMatchObject({ http: 409 });

  const pack = await awa.quote('soiree');
  // Chair and table cost 6000 each at present, 12000 together, and the pack 8000. The table alone
  // is missing, so 8000 × 6000 / 12000 = 4000 remains to be paid.
  expect(pack).toMatchObject({ ownedDiscountXaf: 4000, totalXaf: 4000 });
  timers.skip(10 * 60 * 1000);
  expect(await awa.checkout(pack.id, 'c')).toMatchObject({ http: 409, error: /devis/ });

  const bea = await enter();
  expect(bea.owns().entitlements).toEqual([]);
  // Somebody else's order is answered like one that doesn't exist.
  expect(await bea.request(`/v1/commerce/orders/${first.id}`, {})).toMatchObject({ http: 404 });
});

it('finds a payment of which nobody has told, before anybody pays again and by itself', async () => {
  const { enter, pay, pass, restart } = openSilently();
  const [awa, bea] = [await enter(), await enter()];
  const first = await awa.buy(CHAIR);
  expect(await awa.buy(CHAIR, 'b'), 'the same page again').toMatchObject(first);
  // Both quotes have to be taken before the payment: they still count the chair as missing, and
  // the checkouts must notice that this has changed.
  const [late, later] = [await awa.quote(CHAIR), await awa.quote('soiree')];
  pay(first.id);
  expect(await awa.checkout(late.id, 'c')).toMatchObject({ http: 409, error: /déjà dans votre collection/ });
  // With the chair paid for, the pack costs less than this quote says. Going on with it would
  // charge for the chair again.
  expect(await awa.checkout(later.id, 'd')).toMatchObject({ http: 409, error: /prix a baissé/ });
  expect(awa.owns().entitlements).toEqual([productOf(CHAIR)]);

  const hers = await bea.buy(TABLE);
  await pass(3 * HOUR);
  // The order is still unpaid at the restart, so the new server has to go on asking about it from
  // what is stored.
  restart();
  pay(hers.id);
  await pass(3 * HOUR);
  expect(bea.owns().entitlements).toEqual([productOf(TABLE)]);
});

it('leaves to a person what only a person can settle, and follows the decision', async () => {
  const { enter, pay, refund, pass, store, written, log } = openSilently();
  const awa = await enter();
  const doubts = () => doubtfulOrders(store).map(({ received, totalXaf }) => [received, totalXaf]);
  const statuses = async () => (await awa.orders()).map(({ status }) => status);

  const { id } = await awa.buy(CHAIR);
  pay(id, 5000);
  await pass(HOUR);
  // An order under review gives its objects only once the whole price is there; 5000 of 6000 is
  // not enough.
  expect([await statuses(), doubts(), awa.owns().entitlements]).toEqual([['review'], [[5000, 6000]], []]);
  // A decision names the order by the first eight characters of its id, together with the amount
  // it was taken for.
  const line = { order: id.slice(0, 8), received: 5000, outcome: 'paid' as const };
  written.decisions = [line];
  await pass(0);
  // The decision is taken out again, and the hour that follows shows that the order keeps its
  // outcome without it.
  written.decisions = [];
  await pass(HOUR);
  expect([await statuses(), doubts()]).toEqual([['paid'], []]);
  expect(awa.owns().entitlements).toEqual([productOf(CHAIR)]);
  expect(log.mock.lastCall![0]).toContain(
    `${id.slice(0, 8).toUpperCase()} (Bulle Orbitale, 5000 of 6000 FCFA)`,
  );

  // Two prices, two payment pages, and both are paid. One of them goes back, no matter which.
  const first = await awa.buy(VASE, 'b');
  written.objects = OBJECTS.map((object) => ({ ...object, price: 3000 }));
  // The new price makes this an order of its own, with its own payment, although the first is
  // still open.
  const second = await awa.buy(VASE, 'c');
  for (const order of [first, second]) pay(order.id);
  await pass(HOUR);
  // One doubt and not two: the payment that came second is in doubt, and the first stays as it is.
  expect(doubts()).toHaveLength(1);
  refund(first.id);
  await pass(3 * HOUR);
  expect([doubts(), (await statuses()).sort()]).toEqual([[], ['paid', 'paid', 'refunded']]);
  expect(awa.owns().entitlements).toContain(productOf(VASE));

  // A pack and one of its objects: a part goes back, and all objects stay.
  const bea = await enter();
  // The chair is not paid yet when the pack is quoted, so the pack gives no discount for it. Once
  // both are paid, the chair has been paid for twice.
  const orders = [await bea.buy(CHAIR, 'd'), await bea.buy('soiree', 'e')];
  for (const order of orders) pay(order.id);
  await pass(HOUR);
  expect(doubtfulOrders(store)).toMatchObject([{ reason: expect.stringContaining('Bulle Orbitale (order') }]);
  // Paying again replaces the amount that the provider holds, which here plays the part of a
  // partial refund.
  pay(orders[1]!.id, 4000);
  await pass(3 * HOUR);
  expect([doubts(), bea.owns().entitlements]).toEqual([
    [],
    expect.arrayContaining([CHAIR, TABLE].map(productOf)),
  ]);
});

it('keeps for whoever has paid what was free for an hour, and asks a person when the provider is silent', async () => {
  const { enter, pay, pass, written, store } = openSilently();
  const awa = await enter();
  const { id } = await awa.buy(CHAIR);
  // An object without an entry in the shop is free for everybody. The payment arrives in that
  // hour, and must still count as a purchase when the price returns.
  written.objects = [];
  pay(id);
  await pass(HOUR);
  written.objects = OBJECTS;
  expect(awa.owns().entitlements).toEqual([productOf(CHAIR)]);

  const gone = openShop({
    payments: {
      ...moodyProvider().provider,
      // Each question fails, which the server takes for silence and not for a payment that failed.
      check: () => Promise.reject(),
    },
  });
  const bea = await gone.enter();
  await bea.buy(CHAIR);
  // The order has to be more than a day old before the silence becomes a matter for a person.
  await gone.pass(25 * HOUR);
  expect(doubtfulOrders(gone.store)).toMatchObject([{ playerId: bea.id, doubt: 'silence', received: 0 }]);

  expect(doubtfulOrders(store)).toEqual([]);
  const table = await awa.buy(TABLE, 'b');
  // The player goes while the order is open, so the money comes for an account that no longer
  // exists.
  store.prepare('DELETE FROM players').run();
  pay(table.id);
  await pass(HOUR);
  expect(doubtfulOrders(store)).toMatchObject([
    { received: 6000, reason: expect.stringContaining('deleted') },
  ]);
});

it('takes back what was refunded, and says so under a higher revision', async () => {
  const { enter, pay, refund, pass } = openSilently();
  const awa = await enter();
  const { id } = await awa.buy(CHAIR);
  const revisions = [];
  for (const change of [pay, refund]) {
    change(id);
    await pass(HOUR);
    revisions.push(awa.owns().inventoryRevision);
  }
  expect(awa.owns().entitlements).toEqual([]);
  // The revision is the latest change among all orders of the player, refunded ones included.
  // Without those it would fall back to 0 here, and the loss would look older than the purchase.
  expect(revisions[1]).toBeGreaterThan(revisions[0]!);
});

it('ends what was given on trial when real money is asked for', async () => {
  const shop = openShop();
  const awa = await shop.enter();
  const [press] = await paymentPage(shop, (await awa.buy(CHAIR)).paymentUrl!);
  await shop.notify(press!);
  // The trial provider stays the same over this restart, so even 200 days later the object is
  // still there.
  shop.restart();
  await shop.pass(200 * 24 * HOUR);
  expect(awa.owns().entitlements).toEqual([productOf(CHAIR)]);
  // With another provider in place, an order from the trial is answered as refunded without asking
  // that provider.
  shop.restart(moodyProvider().provider);
  await shop.pass(HOUR);
  expect(awa.owns().entitlements).toEqual([]);
});

it('takes no press on the trial page for an order that waits for real money', async () => {
  const { provider } = moodyProvider();
  const shop = openShop({ payments: provider });
  const awa = await shop.enter();
  const { id } = await awa.buy(CHAIR);
  shop.restart(ownProvider);
  // The order is not on trial, so the address redirects to the shop and there is no form to send.
  // The loop has something to press only if that rule is broken.
  const presses = await paymentPage(shop, `/v1/commerce/payments/${id}`);
  for (const press of presses) await shop.notify(press);
  shop.restart(provider);
  await shop.pass(HOUR);
  expect(awa.owns().entitlements).toEqual([]);
});

it('keeps the trace of an order for which the provider opened no payment', async () => {
  const { provider } = moodyProvider();
  const awa = await openShop({
    payments: { ...provider, open: () => Promise.reject(new Error('no')) },
  }).enter();
  const refusal = await awa.buy(CHAIR);
  // The refusal still carries the id of the order, so that the player can find it again in the
  // list as failed.
  expect(refusal).toMatchObject({ http: 503, orderId: expect.stringMatching(/^[0-9a-f]{32}$/) });
  expect(await awa.orders()).toMatchObject([{ id: refusal.orderId, status: 'failed' }]);
});

it('gives a free pack once, to accounts only, and later what was added to it', async () => {
  const { enter, register, written } = openShop();
  const awa = await enter({ asGuest: true });
  const claim = () => awa.request('/v1/commerce/claim', { offerId: 'cadeau' });
  expect(await claim()).toMatchObject({ http: 403 });
  expect(await awa.quote(CHAIR)).toMatchObject({ http: 403 });
  register(awa.id);
  // The second claim succeeds as well but adds nothing: one order is listed below.
  for (let time = 0; time < 2; time++) expect(await claim()).toMatchObject({ http: 200 });
  expect(await awa.orders()).toMatchObject([{ status: 'claimed', totalXaf: 0 }]);
  const given = () => awa.owns().inventoryOverrides.map(({ objectId }) => objectId);
  expect(given()).toEqual([VASE]);
  const { offers } = await awa.request<CommerceCatalog>('/v1/commerce/catalog');
  expect(offers.find(({ id }) => id === 'cadeau')).toMatchObject({ claimed: true, lines: [{ owned: true }] });
  // This pack has a price, so it can't be had by claiming.
  expect(await awa.request('/v1/commerce/claim', { offerId: 'soiree' })).toMatchObject({ http: 409 });

  written.packs = PACKS.map((pack) => (pack.id === 'cadeau' ? { ...pack, objects: [TABLE] } : pack));
  // Reading the rights is enough to bring the change in, no time has to pass. The claimed order
  // holds the vase, the pack now lists the table, and the order gets both: what was taken out of
  // the pack is kept.
  expect(given()).toEqual([VASE, TABLE]);
  written.packs = [];
  expect(given()).toEqual([VASE, TABLE]);
});

it('counts a receipt of the application store once, for the account that brought it first, until it is refunded', async () => {
  const refunded = ['forged'];
  // The list is read at each call, so a receipt added to it later counts as refunded from then on.
  const { enter, pass } = openShop({ isPaid: async (_, receipt) => !refunded.includes(receipt) });
  const [awa, bea] = [await enter({ asGuest: true }), await enter()];
  const verify = (player: typeof awa, purchaseToken: string, productId = EXTRA_DECK) =>
    player.request<Rights>('/v1/purchases/verify', { productId, purchaseToken });
  expect(awa.owns().deckCount).toBe(1);
  expect(await verify(awa, 'forged')).toMatchObject({ http: 409 });
  // An unknown product is refused while the request is read, before the store is asked.
  expect(await verify(awa, 'one', 'korvane.unknown')).toMatchObject({ http: 400 });
  // A receipt is stored once for each product, so the repetition updates the same row: 1 + 1 = 2
  // decks both times.
  for (let time = 0; time < 2; time++) expect(await verify(awa, 'one')).toMatchObject({ deckCount: 2 });
  expect(await verify(awa, 'two')).toMatchObject({ deckCount: 3 });
  // A guest's receipts move on to the account of whoever still holds them, and stay there.
  expect(await verify(bea, 'one')).toMatchObject({ deckCount: 2 });
  // Receipt "one" has moved to the other player; "two" is left, which makes 1 + 1 = 2.
  expect(awa.owns().deckCount).toBe(2);
  // Its holder has an account now, so the receipt can't be moved any more.
  expect(await verify(awa, 'one')).toMatchObject({ http: 409 });

  refunded.push('one');
  await pass(HOUR);
  // The store is asked again about stored receipts, and the refunded one is removed from whoever
  // holds it by then.
  expect([awa.owns().deckCount, bea.owns().deckCount]).toEqual([2, 1]);
});

it('asks the store about few receipts of one player: what it answers in a day may be counted', async () => {
  const isPaid = vi.fn(async () => false);
  const awa = await openShop({ isPaid }).enter({ asGuest: true });
  const forge = (receipt: number) =>
    awa.request('/v1/purchases/verify', { productId: EXTRA_DECK, purchaseToken: `${receipt}` });
  for (let receipt = 0; receipt < 200; receipt++) await forge(receipt);
  expect(await forge(200)).toMatchObject({ http: 429 });
  // The limit has to stop a request before it reaches the store; a limit applied after the answer
  // would let all 201 through.
  expect(isPaid.mock.calls.length).toBeLessThan(200);
});

it('makes nobody wait for ever for a store that is silent', async () => {
  // Only the timeouts are replaced. Promises and the rest go on by themselves, or the request
  // would not get as far as the store.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  let begin = () => {};
  const begun = new Promise<void>((resolve) => {
    begin = resolve;
  });
  const isPaid = () => {
    begin();
    return new Promise<never>(() => {});
  };
  const awa = await openShop({ isPaid }).enter();
  const answer = awa.request('/v1/purchases/verify', { productId: EXTRA_DECK, purchaseToken: 'one' });
  // The clock may move only when the store has been asked: before that no timeout is set, and the
  // ten seconds would pass without effect.
  await begun;
  // Exactly as long as the server waits for the store.
  vi.advanceTimersByTime(10_000);
  expect(await answer).toMatchObject({ http: 503 });
});

// The table costs 9000, or 6000 in its promotion. Its normal total stays 9000 while the lower
// price is charged. With everything owned nothing is missing, so 0 is left and the discount is the
// whole 8000. A free pack has the price 0, which is below any sum of its objects, and so there is
// nothing to take a discount from.
it.each<[string, string, string[], object]>([
  ['an object', CHAIR, [], { normalTotalXaf: 6000, promotionTotalXaf: 6000, totalXaf: 6000 }],
  ['a promotion', TABLE, [], { normalTotalXaf: 9000, promotionTotalXaf: 6000, totalXaf: 6000 }],
  ['a pack', 'soiree', [], { normalTotalXaf: 15000, promotionTotalXaf: 8000, totalXaf: 8000 }],
  ['a pack, half of it owned', 'soiree', [CHAIR], { ownedDiscountXaf: 4000, totalXaf: 4000 }],
  ['a pack, all of it owned', 'soiree', [CHAIR, TABLE], { ownedDiscountXaf: 8000, totalXaf: 0 }],
  ['a free pack', 'cadeau', [], { pricingMode: 'free', totalXaf: 0, ownedDiscountXaf: 0 }],
])('computes the price of %s', (_, id, owned, expected) => {
  const isOwned = (object: string) => owned.includes(object) || object === 'atelier-seats-13';
  const offers = { objects: () => OBJECTS, packs: () => PACKS };
  expect(pricedOffers(offers, isOwned).find((offer) => offer.id === id)).toMatchObject(expected);
});

it('keeps a payment for an order that was lost with its data, until the money has gone back', async () => {
  const { provider, payments, pay, refund } = moodyProvider();
  // The notice itself says which order it is signed for; without that field `read` gives
  // undefined, and the notice is refused.
  const signed = { ...provider, read: ({ body }: { body: string }) => JSON.parse(body).signedFor };
  const { store, notify, pass, written } = openShop({ payments: signed });
  const [id, other, unpaid] = ['a', 'b', 'c'].map((sign) => sign.repeat(32)) as [string, string, string];
  const tell = (signedFor?: string) => notify(JSON.stringify({ signedFor }));
  const lost = () => lostOrders(store).map(({ id, received }) => [id, received]);
  // The provider knows these payments while the shop has no order for them.
  for (const orderId of [id, other, unpaid])
    payments.set(orderId, {
      payment: { orderId, name: '', amountXaf: 0, key: '' },
      state: { outcome: 'pending' },
    });

  pay(id, 6000);
  pay(other, 2000);
  // The repeated notice must not add a second entry or count the 6000 twice.
  for (const orderId of [id, id, other]) expect(await tell(orderId)).toBe(200);
  // A pending payment is answered with 503 so that the provider tells of it again: without an
  // order nobody would ask later.
  expect([await tell(unpaid), await tell()]).toEqual([503, 403]);
  expect(lost()).toEqual([
    [id, 6000],
    [other, 2000],
  ]);

  refund(id);
  await tell(id);
  // Either way ends the matter: the first payment goes by a notice of its refund, this one by a
  // person's decision.
  written.decisions = [{ order: other.slice(0, 8), received: 2000, outcome: 'refunded' }];
  await pass(0);
  expect(lost()).toEqual([]);
});
