import { EXTRA_DECK } from '../../shared/catalog';
import { catalogTokens, type RightsList } from '../../shared/cosmetic-access';
import type { InventoryOverride } from '../../shared/inventory-policy';
import { MOST_DECKS } from '../../shared/limits';
import type { PublicationRow } from '../../shared/object-registry';
import type { OrderStatus } from '../../shared/protocol/shop';
import type { Store } from '../core/database';
import { OBJECTS, type Offers } from './offers';

/** What a player may use; `GET /v1/me` and the synchronisation tell it under these names. */
export interface PlayerRights {
  /** The products bought. */
  entitlements: string[];
  deckCount: number;
  /** Objects given to this player alone. */
  inventoryOverrides: InventoryOverride[];
  inventoryRevision: number;
  /** The objects that have to be bought; all others are everybody's. */
  catalogPublication: PublicationRow[];
}

export interface Rights {
  of(playerId: string): PlayerRights;
  isOwned(playerId: string): (objectId: string) => boolean;
  /** What the player may not use, as the shared rules of salons read it. */
  listOf(playerId: string): RightsList;
}

interface Acquisition {
  status: OrderStatus;
  objects: string;
  changedAt: number;
}

const productOf = (objectId: string) => OBJECTS.get(objectId)?.productId ?? '';

/** Rights are never stored: they follow from what was paid, claimed and bought in the application's store. */
export function createRights(store: Store, offers: Offers, sellsDecks: boolean): Rights {
  const sql = {
    // All of them: what was given back is a change too, and the revision must never go down.
    acquired: store.prepare(
      'SELECT status, objects, changed_at AS changedAt FROM orders WHERE player_id = ?',
    ),
    products: store.prepare('SELECT product_id FROM store_purchases WHERE player_id = ?').pluck(),
  };

  const of = (playerId: string): PlayerRights => {
    const acquired = sql.acquired.all(playerId) as Acquisition[];
    const objectsOf = (status: OrderStatus) => [
      ...new Set(
        acquired.flatMap((order) => (order.status === status ? (JSON.parse(order.objects) as string[]) : [])),
      ),
    ];
    const products = sql.products.all(playerId) as string[];
    const decks = products.filter((product) => product === EXTRA_DECK).length;
    return {
      entitlements: [
        ...new Set([
          ...objectsOf('paid').map(productOf),
          ...products.filter((product) => product !== EXTRA_DECK),
        ]),
      ],
      // Only the Android application sells packs. Where nobody can buy one, everybody has them all.
      deckCount: sellsDecks ? Math.min(MOST_DECKS, 1 + decks) : MOST_DECKS,
      inventoryOverrides: objectsOf('claimed').map((objectId) => ({ objectId, state: 'granted' })),
      inventoryRevision: Math.max(0, ...acquired.map(({ changedAt }) => changedAt)),
      catalogPublication: offers
        .objects()
        .filter(({ price }) => price)
        .map(({ id }) => ({ id, availability: 'premium', productId: productOf(id) })),
    };
  };

  const missing = (playerId: string): PublicationRow[] => {
    const { entitlements, inventoryOverrides, catalogPublication } = of(playerId);
    const granted = new Set(inventoryOverrides.map(({ objectId }) => objectId));
    return catalogPublication.filter(
      ({ id, productId }) => !granted.has(id) && !entitlements.includes(productId!),
    );
  };

  return {
    of,
    isOwned: (playerId) => {
      const ids = new Set(missing(playerId).map(({ id }) => id));
      return (objectId) => !ids.has(objectId);
    },
    listOf: (playerId) => catalogTokens(missing(playerId)),
  };
}
