import type { Store } from '../core/database';
import { OBJECTS } from './offers';
import type { Doubt } from './order-life';
import { referenceOf } from './orders';

interface Row {
  id: string;
  playerId: string | null;
  /** What it was for, as the shop called it. */
  offerName: string;
  objects: string;
  totalXaf: number;
  received: number;
  doubt: Doubt;
  createdAt: number;
}

export interface DoubtfulOrder extends Omit<Row, 'id' | 'objects'> {
  reference: string;
  objectNames: string[];
  reason: string;
}

/** The orders on which somebody has to decide, the oldest first. */
export function doubtfulOrders(store: Store): DoubtfulOrder[] {
  const rows = store.prepare(`
    SELECT id, player_id AS playerId, offer_name AS offerName, objects, total AS totalXaf, received, doubt,
      created_at AS createdAt
    FROM orders WHERE doubt IS NOT NULL ORDER BY created_at`);
  const settled = store.prepare(`
    SELECT id, objects FROM orders WHERE player_id = ? AND doubt IS NULL AND status IN ('paid', 'claimed')`);

  const namesOf = (objects: string) =>
    (JSON.parse(objects) as string[]).map((id) => OBJECTS.get(id)?.name ?? id);
  /** What the player has by other orders, with their numbers. */
  const hadAlready = ({ playerId, objects }: Row) =>
    (settled.all(playerId) as Pick<Row, 'id' | 'objects'>[]).flatMap((other) => {
      const names = namesOf(other.objects).filter((name) => namesOf(objects).includes(name));
      return names.length ? `${names.join(', ')} (order ${referenceOf(other)})` : [];
    });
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
    const { id, objects, ...order } = row;
    return { ...order, reference: referenceOf({ id }), objectNames: namesOf(objects), reason: reasonOf(row) };
  });
}
