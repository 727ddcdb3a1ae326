import { createHash } from 'node:crypto';
import { z } from 'zod';
import { PRODUCT_IDS } from '../../shared/catalog';
import { body, Refusal } from '../core/http';
import type { Services } from '../services';

/**
 * Asks the store that sells the Android application whether this token paid for this product. The setting
 * `KORVANE_STORE` names a module whose `isPaid` does it.
 */
export type PurchaseCheck = (productId: string, purchaseToken: string) => Promise<boolean>;

const purchase = z.object({
  productId: z.string().refine((id) => PRODUCT_IDS.includes(id), 'Ce produit n’existe pas.'),
  purchaseToken: z.string().min(1).max(4096),
});

/** What was bought inside the Android application. */
export function registerPurchases({
  api,
  store,
  sessions,
  rights,
  isPaid,
}: Pick<Services, 'api' | 'store' | 'sessions' | 'rights' | 'isPaid'>): void {
  const { requirePlayer, accountOf } = sessions;
  const sql = {
    holder: store
      .prepare('SELECT player_id FROM store_purchases WHERE token_digest = ? AND product_id = ?')
      .pluck(),
    keep: store.prepare(
      'REPLACE INTO store_purchases (token_digest, product_id, player_id) VALUES (?, ?, ?)',
    ),
  };

  api.post('/v1/purchases/verify', requirePlayer, async (c) => {
    const { productId, purchaseToken } = await body(c, purchase);
    if (!isPaid) throw new Refusal(503, 'La boutique Google Play n’est pas encore activée sur ce serveur.');
    if (!(await isPaid(productId, purchaseToken)))
      throw new Refusal(409, 'Google Play n’a pas confirmé cet achat.');
    const id = c.get('playerId');
    const digest = createHash('sha256').update(purchaseToken).digest('hex');
    const holder = sql.holder.get(digest, productId) as string | undefined;
    // A guest's profile may be lost with the phone; what was bought then follows the store's receipt.
    if (holder && holder !== id && accountOf(holder))
      throw new Refusal(409, 'Cet achat appartient déjà à un autre compte.');
    sql.keep.run(digest, productId, id);
    const { entitlements, deckCount } = rights.of(id);
    return c.json({ entitlements, deckCount });
  });
}
