import type { Store } from '../core/database';
import { OBJECTS } from './offers';
import type { Doubt } from './order-life';
import { referenceOf } from './orders';
import { givenBy, paidForIn, type StoredObjects } from './rights';

interface Row extends StoredObjects {
  id: string;
  playerId: string | null;
  /** What it was for, as the shop called it. */
  offerName: string;
  totalXaf: number;
  received: number;
  doubt: Doubt;
  createdAt: number;
}

export interface DoubtfulOrder extends Omit<Row, 'id' | keyof StoredObjects> {
  reference: string;
  objectNames: string[];
  reason: string;
}

/** The orders on which somebody has to decide, the oldest first. */
export function doubtfulOrders(store: Store): DoubtfulOrder[] {
  const rows = store.prepare(`
    SELECT id, player_id AS playerId, offer_name AS offerName, objects, given, total AS totalXaf, received, doubt,
      created_at AS createdAt
    FROM orders WHERE doubt IS NOT NULL ORDER BY created_at`);
  const settled = store.prepare(`
    SELECT id, objects, given FROM orders WHERE player_id = ? AND doubt IS NULL AND status IN ('paid', 'claimed')`);

  const nameOf = (id: string) => OBJECTS.get(id)?.name ?? id;
  /** What the player has by other orders, with their numbers. */
  const hadAlready = (row: Row) => {
    const paidFor = new Set(paidForIn(row));
    return (settled.all(row.playerId) as (StoredObjects & { id: string })[]).flatMap((other) => {
      const common = [...givenBy(other).keys()].filter((id) => paidFor.has(id));
      return common.length ? `${common.map(nameOf).join(', ')} (order ${referenceOf(other)})` : [];
    });
  };
  const reasonOf = (row: Row): string => {
    if (!row.playerId) return 'The player has deleted the account.';
    switch (row.doubt) {
      case 'amount':
        return 'This is not the price.';
      case 'twice':
        return `The player had already: ${hadAlready(row).join(', ') || 'the same from the application store'}.`;
      case 'silence':
        return 'The payment provider has not said whether anything has come.';
      case 'reversal':
        return 'The payment provider had confirmed this payment, and says now that it has failed.';
    }
  };

  return (rows.all() as Row[]).map((row) => {
    const { id, objects, given, ...order } = row;
    const objectNames = (JSON.parse(objects) as string[]).map(nameOf);
    return { ...order, reference: referenceOf({ id }), objectNames, reason: reasonOf(row) };
  });
}
