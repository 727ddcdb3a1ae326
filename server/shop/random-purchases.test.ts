/*
 * Lets eighty players buy at random from a shop whose offers change and whose server is restarted
 * now and then, while a provider driven by the same chance holds the payments. Rounds of eight
 * purchases mix paying, cancelling and refunding; then the provider is calmed and days pass until
 * the orders settle. In the end the server's orders and rights must agree with the provider's
 * payments and with the quotes kept in `promised`.
 */
import { expect, it } from 'vitest';
import { random } from '../../shared/game/random';
import { objectDefinitions } from '../../shared/object-library';
import type { Quote } from '../../shared/protocol/shop';
import { CHAIR, OBJECTS, openShop, PACKS, TABLE, VASE } from '../shop-kit';
import { doubtfulOrders } from './doubts';
import { moodyProvider } from './moody-provider';

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;
const OFFERS = [CHAIR, TABLE, VASE, 'soiree', 'duo'];
const NAMES = new Map(objectDefinitions().map(({ name, id }) => [`korvane.object.${id}`, name]));
const ASSORTMENTS = [
  {
    objects: OBJECTS,
    packs: [...PACKS, { id: 'duo', name: 'Duo', description: '', objects: [TABLE, VASE] }],
  },
  // The chair is free for a while, the vase costs more, and a pack is not sold any more.
  { objects: [OBJECTS[1]!, { id: VASE, price: 2500 }], packs: PACKS },
];

it.each([1, 2])('settles hundreds of purchases, whatever becomes of the notices (%i)', async (seed) => {
  // Players and provider draw from this one state, so an additional draw anywhere changes all that
  // follows it.
  const seeded = { seed };
  const chance = () => random(seeded);
  const oneOf = <T>(things: readonly T[]): T => things[Math.floor(chance() * things.length)]!;
  // The callback may name `shop`, declared on the next line, because it runs when a notice is sent
  // and not here.
  const moody = moodyProvider(chance, (body) => shop.notify(body));
  const shop = openShop({ payments: moody.provider });
  const players = await Promise.all(Array.from({ length: 80 }, () => shop.enter()));
  const held = (id: string) => {
    const state = moody.payments.get(id)?.state;
    return state?.outcome === 'paid' ? state.amountXaf : 0;
  };

  let keys = 0;
  /** What each order was to bring, as the player read it before paying. */
  const promised = new Map<string | undefined, Quote['lines']>();
  const shopping = async (player: (typeof players)[number]) => {
    const device = oneOf([player, player.other]);
    const quote = await device.quote(oneOf(OFFERS));
    const order = await device.checkout(quote.id, (++keys).toString(16).padStart(32, '0'));
    const id = order.id ?? order.orderId;
    // What the player had is taken off the price.
    const lines = quote.lines?.filter(({ owned, amountXaf }) => !owned || !amountXaf) ?? [];
    // A refused checkout may name an order that exists already; the first quote seen for it stays.
    if (!promised.has(id)) promised.set(id, lines);
    // Some stand on the payment page for a while, and go on shopping meanwhile.
    if (chance() < 0.4) await shop.pass(Math.floor(chance() * 20) * MINUTE);
    // After a refusal the player turns to one of the earlier orders, if there is one.
    const meant = order.http === 200 ? id : oneOf(await player.orders())?.id;
    const payment = moody.payments.get(meant ?? '');
    if (!payment || payment.state.outcome === 'refunded') return;
    const isPaid = held(meant!) > 0;
    if (isPaid && chance() < 0.2) moody.refund(meant!);
    // `isPaid` dates from before the refund above, so what was just refunded is not paid again in
    // this turn.
    if (!isPaid && chance() < 0.1) moody.cancel(meant!);
    else if (!isPaid) moody.pay(meant!, chance() < 0.05 ? 1000 : undefined);
  };
  for (let round = 0; round < 80; round++) {
    Object.assign(shop.written, oneOf(ASSORTMENTS));
    // The same player may be picked more than once, and then their purchases overlap.
    await Promise.all(Array.from({ length: 8 }, () => shopping(oneOf(players))));
    await moody.deliver();
    if (chance() < 0.1) shop.restart();
  }

  moody.calmDown();
  for (let day = 0; day < 20; day++) await shop.pass(DAY);
  const paid = [...moody.payments.keys()].filter((id) => held(id) > 0);
  expect(paid.length).toBeGreaterThan(100);
  // Whoever runs the server gives back what came for nothing. The provider tells nobody.
  const doubts = doubtfulOrders(shop.store).map(({ reference }) => reference.toLowerCase());
  // Without a single doubt the refunds below would test nothing.
  expect(doubts.length).toBeGreaterThan(0);
  for (const reference of doubts) moody.refund(paid.find((id) => id.startsWith(reference))!);
  for (let day = 0; day < 40; day++) await shop.pass(DAY);

  expect(doubtfulOrders(shop.store)).toEqual([]);
  for (const player of players) {
    const orders = await player.orders();
    const open = orders.filter(({ status }) => !['paid', 'failed', 'refunded'].includes(status));
    expect(open).toEqual([]);
    const settled = orders.filter(({ status }) => status === 'paid');
    // Both lists keep the sequence of `orders`. An order counts as paid exactly when the provider
    // still holds money for it, and that money is its whole total.
    expect(settled.map(({ id, totalXaf }) => [id, totalXaf])).toEqual(
      orders.flatMap(({ id }) => (held(id) ? [[id, held(id)]] : [])),
    );
    const lines = settled.flatMap(({ id }) => promised.get(id)!);
    // What cost 0 is left out: it may come twice without anybody paying twice.
    const paidFor = lines.flatMap(({ name, amountXaf }) => (amountXaf ? name : []));
    expect(paidFor.length, 'nobody has paid twice').toBe(new Set(paidFor).size);
    const owned = player.owns().entitlements.map((product) => NAMES.get(product));
    expect(owned.sort()).toEqual([...new Set(lines.map(({ name }) => name))].sort());
  }
});
