import { EXTRA_DECK } from '../../shared/catalog';
import { catalogTokens, type RightsList } from '../../shared/cosmetic-access';
import type { InventoryOverride } from '../../shared/inventory-policy';
import { MOST_DECKS } from '../../shared/limits';
import type { PublicationRow } from '../../shared/object-registry';
import type { Store } from '../core/database';
import type { Timers } from '../core/timers';
import { availabilityOf, OBJECTS, type Offers, type PackEntry } from './offers';
import type { Standing } from './order-life';

/** What a player may use; `GET /v1/me` and the synchronisation tell it under these names. */
export interface PlayerRights {
  /** The products bought. */
  entitlements: string[];
  deckCount: number;
  /** Objects given to this player alone. */
  inventoryOverrides: InventoryOverride[];
  inventoryRevision: number;
  /** The objects that have to be bought or can't be used; all others are everybody's. */
  catalogPublication: PublicationRow[];
}

export interface Rights {
  of(playerId: string): PlayerRights;
  isOwned(playerId: string): (objectId: string) => boolean;
  /** Whether the player has acquired an object otherwise than by this order; what is free for everybody doesn't count. */
  hasOtherwise(playerId: string, orderId: string): (objectId: string) => boolean;
  /** What the player may not use, as the shared rules of salons read it. */
  listOf(playerId: string): RightsList;
}

/** What an order is about, as it is stored. */
export interface StoredObjects {
  objects: string;
  given: string | null;
}

/** The objects that the order brings the player, each with what it cost. Gifts and old orders bring all of theirs. */
export const givenBy = ({ objects, given }: StoredObjects): Map<string, number> =>
  new Map(
    given ? Object.entries(JSON.parse(given)) : (JSON.parse(objects) as string[]).map((id) => [id, Infinity]),
  );

export const paidForIn = (order: StoredObjects): string[] =>
  [...givenBy(order)].flatMap(([id, price]) => (price ? id : []));

interface Acquisition extends Pick<Standing, 'status' | 'doubt'>, StoredObjects {
  id: string;
  changedAt: number;
  /** The whole price has come. */
  isComplete: number;
}

/** Whose money is there has the objects, also while somebody looks at what is wrong with it. */
const isPaidFor = ({ status, isComplete }: Acquisition) =>
  status === 'paid' || (status === 'review' && isComplete === 1);

const productOf = (objectId: string) => OBJECTS.get(objectId)?.productId ?? '';

const objectsOf = (acquired: Acquisition[]): string[] => [
  ...new Set(acquired.flatMap((order) => [...givenBy(order).keys()])),
];

/** Rights are never stored: they follow from what was paid, claimed and bought in the application's store. */
export function createRights(
  store: Store,
  offers: Offers,
  { now }: Pick<Timers, 'now'>,
  sellsDecks: boolean,
): Rights {
  const sql = {
    // All of them: what was given back is a change too, and the revision must never go down.
    acquired: store.prepare(`
      SELECT id, status, doubt, objects, given, changed_at AS changedAt, received >= total AS isComplete
      FROM orders WHERE player_id = ?`),
    claimed: store
      .prepare("SELECT DISTINCT objects FROM orders WHERE offer_id = ? AND status = 'claimed'")
      .pluck(),
    giveMore: store.prepare(`
      UPDATE orders SET objects = ?, changed_at = ? WHERE offer_id = ? AND status = 'claimed' AND objects = ?`),
    products: store.prepare('SELECT product_id FROM store_purchases WHERE player_id = ?').pluck(),
  };

  let givenPacks: PackEntry[] = [];
  /**
   * Whoever has claimed a free pack has what was added to it since; what was taken out of it stays theirs. Thousands
   * hold the same, and get the new object together.
   */
  const addTo = store.transaction((packs: PackEntry[]) => {
    for (const { id: packId, objects } of packs) {
      for (const held of sql.claimed.all(packId) as string[]) {
        const all = JSON.stringify([...new Set([...JSON.parse(held), ...objects])]);
        if (all !== held) sql.giveMore.run(all, now(), packId, held);
      }
    }
  });
  const giveAdded = () => {
    const packs = offers.packs();
    if (givenPacks === packs) return;
    addTo(packs.filter(({ price }) => price === 0));
    givenPacks = packs;
  };
  const acquiredBy = (playerId: string) => {
    giveAdded();
    return sql.acquired.all(playerId) as Acquisition[];
  };

  const of = (playerId: string): PlayerRights => {
    const acquired = acquiredBy(playerId);
    const products = sql.products.all(playerId) as string[];
    const decks = products.filter((product) => product === EXTRA_DECK).length;
    const claimed = objectsOf(acquired.filter(({ status }) => status === 'claimed'));
    return {
      entitlements: [
        ...new Set([
          ...objectsOf(acquired.filter(isPaidFor)).map(productOf),
          ...products.filter((product) => product !== EXTRA_DECK),
        ]),
      ],
      // Only the Android application sells packs. Where nobody can buy one, everybody has them all.
      deckCount: sellsDecks ? Math.min(MOST_DECKS, 1 + decks) : MOST_DECKS,
      inventoryOverrides: claimed.map((objectId) => ({ objectId, state: 'granted' })),
      inventoryRevision: Math.max(0, ...acquired.map(({ changedAt }) => changedAt)),
      catalogPublication: offers
        .objects()
        .map((entry) => ({
          id: entry.id,
          availability: availabilityOf(entry),
          productId: productOf(entry.id),
        }))
        .filter(({ availability }) => availability !== 'free'),
    };
  };

  const missing = (playerId: string): PublicationRow[] => {
    const { entitlements, inventoryOverrides, catalogPublication } = of(playerId);
    const granted = new Set(inventoryOverrides.map(({ objectId }) => objectId));
    return catalogPublication.filter(
      ({ id, availability, productId }) =>
        availability !== 'premium' || !(granted.has(id) || entitlements.includes(productId!)),
    );
  };

  return {
    of,
    isOwned: (playerId) => {
      const ids = new Set(missing(playerId).map(({ id }) => id));
      return (objectId) => !ids.has(objectId);
    },
    hasOtherwise: (playerId, orderId) => {
      // Of two payments for one object the second is the one in doubt, and doesn't cast doubt on the first.
      const others = acquiredBy(playerId).filter(
        (order) =>
          order.id !== orderId && order.doubt !== 'twice' && (order.status === 'claimed' || isPaidFor(order)),
      );
      const objects = new Set(objectsOf(others));
      const products = new Set(sql.products.all(playerId));
      return (objectId) => objects.has(objectId) || products.has(productOf(objectId));
    },
    listOf: (playerId) => catalogTokens(missing(playerId)),
  };
}
