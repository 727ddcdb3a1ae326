import type { Store } from '../core/database';
import { logEvent } from '../core/log';
import type { Timers } from '../core/timers';
import type { Decisions } from './decisions';
import type { PaymentState } from './order-life';
import { referenceOf } from './orders';

/** As long as the ids that this server gives. */
const ID = /^[0-9a-f]{32}$/;
const MOST = 10_000;

export interface LostOrder {
  id: string;
  received: number;
  toldAt: number;
}

/** Paid orders that the database doesn't know, because it is a backup from before them. A person gives the money back. */
export const lostOrders = (store: Store): LostOrder[] =>
  store
    .prepare('SELECT id, received, told_at AS toldAt FROM lost_orders ORDER BY told_at')
    .all() as LostOrder[];

export type LostOrders = ReturnType<typeof keepLostOrders>;

export function keepLostOrders(store: Store, { now }: Pick<Timers, 'now'>, decisions: Decisions) {
  const sql = {
    count: store.prepare('SELECT count(*) FROM lost_orders').pluck(),
    keep: store.prepare('INSERT OR REPLACE INTO lost_orders (id, received, told_at) VALUES (?, ?, ?)'),
    forget: store.prepare('DELETE FROM lost_orders WHERE id = ?'),
  };
  return {
    /** Takes what the provider says about such an order. */
    hear(id: string, state: PaymentState): void {
      if (state.outcome !== 'paid') sql.forget.run(id);
      else if (ID.test(id) && (sql.count.get() as number) < MOST) {
        sql.keep.run(id, state.amountXaf, now());
        logEvent(
          `Order ${referenceOf({ id })}, which this server does not know, was paid: npm run requests (${state.amountXaf} FCFA)`,
        );
      }
    },
    /** Forgets those about which a person has decided. */
    followDecisions(): void {
      for (const order of lostOrders(store)) if (decisions.about(order)) sql.forget.run(order.id);
    },
  };
}
