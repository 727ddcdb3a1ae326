import { randomBytes } from 'node:crypto';
import type { Order } from '../../shared/protocol/shop';
import type { Store } from '../core/database';
import { logEvent } from '../core/log';
import type { Timers } from '../core/timers';
import { FIRST_PAUSE, nextAsking } from './asking';
import type { Decisions } from './decisions';
import { nextStanding, type PaymentState, type Standing } from './order-life';
import { ownPage, type Payment } from './payments';
import { paidForIn, type Rights, type StoredObjects } from './rights';

const DAY = 24 * 60 * 60 * 1000;

/** What a player has decided to take, at the price that was promised. */
export interface Choice {
  offerId: string;
  name: string;
  objectIds: string[];
  totalXaf: number;
  /** What it brings, for how much. */
  given?: Record<string, number>;
}

export interface StoredOrder extends Order, Standing {
  /** The objects that the player pays for. */
  paidFor: string[];
  /** Nobody, when the account has been deleted. */
  playerId: string | null;
  paymentKey: string;
  paymentUrl: string | null;
}

export const newId = () => randomBytes(16).toString('hex');

/** By this number players and the team speak of an order. */
export const referenceOf = ({ id }: Pick<Order, 'id'>) => id.slice(0, 8).toUpperCase();

export const paymentOf = ({ id, offerName, totalXaf, paymentKey }: StoredOrder): Payment => ({
  orderId: id,
  name: offerName,
  amountXaf: totalXaf,
  key: paymentKey,
});

/** It is "paid" on a page of this server, which asks for no money. */
export const isOnTrial = ({ id, paymentUrl }: StoredOrder): boolean => paymentUrl === ownPage(id);

export const publicOrder = (order: StoredOrder): Order => {
  const { id, offerId, offerName, status, totalXaf, createdAt, objectIds } = order;
  return { id, offerId, offerName, status, totalXaf, createdAt, objectIds };
};

export type Orders = ReturnType<typeof createOrders>;

/** The orders of all players. Each changes in one place only, and the log tells how. */
export function createOrders(
  store: Store,
  { now }: Pick<Timers, 'now'>,
  rights: Pick<Rights, 'hasOtherwise'>,
  decisions: Decisions,
) {
  const select = `
    SELECT id, player_id AS playerId, offer_id AS offerId, offer_name AS offerName, status, received, doubt,
      total AS totalXaf, objects, given, created_at AS createdAt, payment_key AS paymentKey, payment_url AS paymentUrl
    FROM orders`;
  const sql = {
    of: store.prepare(`${select} WHERE player_id = ? ORDER BY created_at DESC, rowid DESC`),
    find: store.prepare(`${select} WHERE id = ?`),
    findByReference: store.prepare(`${select} WHERE substr(id, 1, 8) = ?`),
    findByKey: store.prepare(`${select} WHERE player_id = ? AND idempotency_key = ?`),
    due: store.prepare(`${select} WHERE ask_at <= ? ORDER BY ask_at LIMIT ?`),
    unopened: store.prepare(`${select} WHERE ask_at IS NOT NULL AND status = 'creating'`),
    add: store.prepare(`
      INSERT INTO orders (id, player_id, idempotency_key, offer_id, offer_name, objects, given, total, status,
        payment_key, created_at, changed_at, ask_at)
      VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`),
    setPage: store.prepare('UPDATE orders SET payment_url = ? WHERE id = ?'),
    change: store.prepare(
      'UPDATE orders SET status = ?, received = ?, doubt = ?, changed_at = ? WHERE id = ?',
    ),
    askAt: store.prepare('UPDATE orders SET ask_at = ? WHERE id = ?'),
    askAboutTrial: store.prepare(
      `UPDATE orders SET ask_at = ? WHERE payment_url = '${ownPage('')}' || id AND received > 0`,
    ),
  };

  const read = (row: unknown): StoredOrder => {
    const { objects, given, ...order } = row as StoredOrder & StoredObjects;
    return { ...order, objectIds: JSON.parse(objects), paidFor: paidForIn({ objects, given }) };
  };
  const readIfAny = (row: unknown) => (row ? read(row) : undefined);
  const find = (id: string) => readIfAny(sql.find.get(id));
  const allOf = (playerId: string) => sql.of.all(playerId).map(read);

  /** What a person has decided goes before what the server makes of it, but not before money that has gone back. */
  const decided = (id: string, standing: Standing): Standing => {
    const isOver = standing.status === 'claimed' || (standing.status === 'refunded' && !standing.received);
    const outcome = isOver ? undefined : decisions.about({ id, received: standing.received });
    return outcome ? { ...standing, status: outcome, doubt: null } : standing;
  };

  function change(order: StoredOrder, next: Standing): void {
    const { status, received, doubt } = decided(order.id, next);
    if (status === order.status && received === order.received && doubt === order.doubt) return;
    sql.change.run(status, received, doubt, now(), order.id);
    const amounts = `${received} of ${order.totalXaf} FCFA`;
    logEvent(
      `Order ${referenceOf(order)} (${order.offerName}, ${amounts}): ${order.status} → ${status}${doubt ? `, somebody has to look at it: npm run requests (${doubt})` : ''}`,
    );
    if (status !== 'refunded' || !order.playerId) return;
    // What was paid twice is paid once now.
    for (const other of allOf(order.playerId))
      if (other.doubt === 'twice') take(other, { outcome: 'paid', amountXaf: other.received });
  }

  function take(order: StoredOrder, news: PaymentState | { outcome: 'silence' }): void {
    const { id, playerId, paidFor, totalXaf, createdAt } = order;
    const has = playerId ? rights.hasOtherwise(playerId, id) : () => true;
    const circumstances = { totalXaf, isOld: createdAt + DAY <= now(), hasSome: paidFor.some(has) };
    change(order, nextStanding(order, news, circumstances));
  }

  return {
    of: (playerId: string): Order[] => allOf(playerId).map(publicOrder),
    find,
    findByKey: (playerId: string, key: string) => readIfAny(sql.findByKey.get(playerId, key)),
    claimedOffers: (playerId: string) =>
      new Set(allOf(playerId).flatMap(({ status, offerId }) => (status === 'claimed' ? offerId : []))),
    /** Those of the last day for one of these objects that may be paid and don't say so yet, the latest first. */
    unpaid: (playerId: string, objectIds: string[]) =>
      allOf(playerId).filter(
        ({ status, createdAt, objectIds: ordered }) =>
          ['pending', 'failed'].includes(status) &&
          createdAt + DAY > now() &&
          ordered.some((id) => objectIds.includes(id)),
      ),
    /** The order that the player has made for the same thing at the same price, and not paid yet. */
    waiting: (playerId: string, { offerId, totalXaf, objectIds }: Choice) =>
      allOf(playerId).find(
        (order) =>
          ['creating', 'pending'].includes(order.status) &&
          order.offerId === offerId &&
          order.totalXaf === totalXaf &&
          order.objectIds.join() === objectIds.join(),
      ),
    add(
      playerId: string,
      choice: Choice,
      idempotencyKey: string,
      status: 'creating' | 'claimed',
    ): StoredOrder {
      const { offerId, name, objectIds, totalXaf, given } = choice;
      const id = newId();
      sql.add.run(
        ...[id, playerId, idempotencyKey, offerId, name, JSON.stringify(objectIds)],
        ...[given ? JSON.stringify(given) : null, totalXaf, status],
        ...[newId(), now(), now(), status === 'claimed' ? null : now() + FIRST_PAUSE],
      );
      return find(id)!;
    },
    /** The player can pay on this page from now on. */
    open(id: string, paymentUrl: string): void {
      const order = find(id);
      sql.setPage.run(paymentUrl, id);
      if (order?.status === 'creating') change(order, { ...order, status: 'pending' });
    },
    /** Takes what the provider says when it is asked; a repeated answer changes nothing. */
    hear: store.transaction((id: string, news: PaymentState | { outcome: 'silence' }): void => {
      const order = find(id);
      if (!order) return;
      take(order, news);
      sql.askAt.run(nextAsking(order.createdAt, now()), id);
    }),
    /** Some providers send their notice before they know of it themselves. */
    askSoon: (id: string) => void sql.askAt.run(now() + FIRST_PAUSE, id),
    /** However long ago something was taken on trial: nobody would ask about it any more. */
    askAboutTrial: () => void sql.askAboutTrial.run(now()),
    /** Those about which the provider is to be asked now. */
    due: (most: number): StoredOrder[] => sql.due.all(now(), most).map(read),
    /** No answer of a provider survives the server that waited for it: nobody has seen the pages of these. */
    giveUpUnopened(): void {
      for (const order of sql.unopened.all().map(read)) change(order, { ...order, status: 'failed' });
    },
    /** Brings the orders in line with what a person has decided. */
    followDecisions(): void {
      for (const { order: reference } of decisions.all()) {
        const order = readIfAny(sql.findByReference.get(reference));
        if (order) change(order, order);
      }
    },
  };
}
