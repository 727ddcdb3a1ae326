import { randomBytes } from 'node:crypto';
import type { Order, OrderStatus } from '../../shared/protocol/shop';
import type { Store } from '../core/database';
import type { Timers } from '../core/timers';
import type { Payment, PaymentNotice } from './payments';

/** What a player has decided to take, at the price that was promised. */
export interface Choice {
  offerId: string;
  name: string;
  objectIds: string[];
  totalXaf: number;
}

export interface StoredOrder extends Order {
  playerId: string;
  paymentKey: string;
  paymentUrl: string | null;
}

export interface Orders {
  of(playerId: string): Order[];
  find(id: string): StoredOrder | undefined;
  findByKey(playerId: string, idempotencyKey: string): StoredOrder | undefined;
  claimedOffers(playerId: string): Set<string>;
  add(playerId: string, choice: Choice, idempotencyKey: string, status: 'creating' | 'claimed'): StoredOrder;
  awaitPayment(id: string, paymentUrl: string): void;
  /** Takes what the provider says, once: a repeated or late notice changes nothing. */
  settle(notice: PaymentNotice, isOwned: (objectId: string) => boolean): void;
}

/** Which orders a notice may still change. Money that arrives late counts; money given back never returns. */
const CHANGED_BY: Record<PaymentNotice['outcome'], OrderStatus[]> = {
  pending: [],
  paid: ['creating', 'pending', 'failed'],
  failed: ['creating', 'pending'],
  refunded: ['paid', 'review'],
};

export const newId = () => randomBytes(16).toString('hex');

export const paymentOf = ({ id, offerName, totalXaf, paymentKey }: StoredOrder): Payment => ({
  orderId: id,
  name: offerName,
  amountXaf: totalXaf,
  key: paymentKey,
});

export const publicOrder = ({
  id,
  offerName,
  status,
  totalXaf,
  createdAt,
  objectIds,
}: StoredOrder): Order => ({
  ...{ id, offerName, status, totalXaf, createdAt, objectIds },
});

export function createOrders(store: Store, { now }: Pick<Timers, 'now'>): Orders {
  const select = `
    SELECT id, player_id AS playerId, offer_name AS offerName, status, total AS totalXaf, objects,
      created_at AS createdAt, payment_key AS paymentKey, payment_url AS paymentUrl
    FROM orders`;
  const sql = {
    of: store.prepare(`${select} WHERE player_id = ? ORDER BY created_at DESC, rowid DESC`),
    find: store.prepare(`${select} WHERE id = ?`),
    findByKey: store.prepare(`${select} WHERE player_id = ? AND idempotency_key = ?`),
    claimed: store.prepare("SELECT offer_id FROM orders WHERE player_id = ? AND status = 'claimed'").pluck(),
    add: store.prepare(`
      INSERT INTO orders (id, player_id, idempotency_key, offer_id, offer_name, objects, total, status,
        payment_key, created_at, changed_at)
      VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`),
    // Whoever leaves the payment page and orders the same again has given up the first attempt.
    replace: store.prepare(`
      UPDATE orders SET status = 'failed', changed_at = ?
      WHERE player_id = ? AND offer_id = ? AND status = 'pending'`),
    await: store.prepare(
      "UPDATE orders SET status = 'pending', payment_url = ? WHERE id = ? AND status = 'creating'",
    ),
    change: store.prepare('UPDATE orders SET status = ?, changed_at = ? WHERE id = ?'),
  };
  // No answer of a provider survives the server that waited for it.
  store.prepare("UPDATE orders SET status = 'failed' WHERE status = 'creating'").run();

  const read = (row: unknown): StoredOrder | undefined => {
    if (!row) return undefined;
    const { objects, ...order } = row as StoredOrder & { objects: string };
    return { ...order, objectIds: JSON.parse(objects) };
  };
  const find = (id: string) => read(sql.find.get(id));

  return {
    of: (playerId) => sql.of.all(playerId).map((row) => publicOrder(read(row)!)),
    find,
    findByKey: (playerId, key) => read(sql.findByKey.get(playerId, key)),
    claimedOffers: (playerId) => new Set(sql.claimed.all(playerId) as string[]),
    add: store.transaction(
      (playerId: string, choice: Choice, idempotencyKey: string, status: OrderStatus) => {
        const { offerId, name, objectIds, totalXaf } = choice;
        const id = newId();
        sql.replace.run(now(), playerId, offerId);
        sql.add.run(
          ...[id, playerId, idempotencyKey, offerId, name, JSON.stringify(objectIds), totalXaf, status],
          ...[newId(), now(), now()],
        );
        return find(id)!;
      },
    ),
    awaitPayment: (id, paymentUrl) => void sql.await.run(paymentUrl, id),
    settle: store.transaction(({ orderId, outcome, amountXaf }: PaymentNotice, isOwned) => {
      const order = find(orderId);
      if (!order || !CHANGED_BY[outcome].includes(order.status)) return;
      // Money for nothing, or not the agreed sum: somebody has to look at it.
      const isStrange = amountXaf !== order.totalXaf || order.objectIds.every(isOwned);
      sql.change.run(outcome === 'paid' && isStrange ? 'review' : outcome, now(), orderId);
    }),
  };
}
