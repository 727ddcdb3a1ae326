import { createHash } from 'node:crypto';
import { z } from 'zod';
import { PRODUCT_IDS } from '../../shared/catalog';
import { body, Refusal } from '../core/http';
import { PLAYER } from '../core/limits';
import { logError, logEvent } from '../core/log';
import { playerLimit } from '../core/rate-limit';
import type { Services } from '../services';
import { FIRST_PAUSE, inTime, keepAsking, nextAsking } from './asking';

/**
 * Asks the store that sells the Android application whether this token paid for this product, and still does: false once
 * the money has gone back. Whoever can't tell throws. The setting `KORVANE_STORE` names a module whose `isPaid` does it.
 */
export type PurchaseCheck = (productId: string, purchaseToken: string) => Promise<boolean>;

const purchase = z.object({
  productId: z.string().refine((id) => PRODUCT_IDS.includes(id), 'Ce produit n’existe pas.'),
  purchaseToken: z.string().min(1).max(4096),
});

interface Purchase {
  digest: string;
  productId: string;
  receipt: string;
  boughtAt: number;
}

const BATCH = 20;
const PATIENCE = 10_000;

/** What was bought inside the Android application. */
export function registerPurchases({
  api,
  store,
  sessions,
  timers,
  rights,
  isPaid,
}: Pick<Services, 'api' | 'store' | 'sessions' | 'timers' | 'rights' | 'isPaid'>): { close(): void } {
  const { requirePlayer, accountOf } = sessions;
  const { now } = timers;
  const limitReceipts = playerLimit(timers, PLAYER.receipts);
  const sql = {
    holder: store
      .prepare('SELECT player_id FROM store_purchases WHERE token_digest = ? AND product_id = ?')
      .pluck(),
    keep: store.prepare(`
      INSERT INTO store_purchases (token_digest, product_id, player_id, receipt, bought_at, ask_at)
      VALUES (@digest, @productId, @playerId, @receipt, @now, @askAt)
      ON CONFLICT DO UPDATE SET player_id = @playerId, receipt = @receipt, ask_at = coalesce(ask_at, @askAt),
        bought_at = iif(bought_at = 0, @now, bought_at)`),
    remove: store.prepare('DELETE FROM store_purchases WHERE token_digest = ? AND product_id = ?'),
    due: store.prepare(`
      SELECT token_digest AS digest, product_id AS productId, receipt, bought_at AS boughtAt
      FROM store_purchases WHERE ask_at <= ? ORDER BY ask_at LIMIT ${BATCH}`),
    askAt: store.prepare('UPDATE store_purchases SET ask_at = ? WHERE token_digest = ? AND product_id = ?'),
  };

  /** What the money has gone back for goes too. */
  const takeBack = (digest: string, productId: string) => {
    if (sql.remove.run(digest, productId).changes)
      logEvent(`The store has taken back a purchase of ${productId}, and so has the player's account`);
  };

  api.post('/v1/purchases/verify', requirePlayer, async (c) => {
    const { productId, purchaseToken: receipt } = await body(c, purchase);
    if (!isPaid) throw new Refusal(503, 'La boutique Google Play n’est pas encore activée sur ce serveur.');
    limitReceipts(c);
    const digest = createHash('sha256').update(receipt).digest('hex');
    const answer = inTime(isPaid(productId, receipt), PATIENCE).catch((error) => {
      logError(`The store has not said whether ${productId} is paid`, error);
      throw new Refusal(503, 'Google Play ne répond pas. Réessayez dans un instant.');
    });
    if (!(await answer)) {
      takeBack(digest, productId);
      throw new Refusal(409, 'Google Play n’a pas confirmé cet achat.');
    }
    const id = c.get('playerId');
    const holder = sql.holder.get(digest, productId) as string | undefined;
    // A guest's profile may be lost with the phone; what was bought then follows the store's receipt.
    if (holder && holder !== id && accountOf(holder))
      throw new Refusal(409, 'Cet achat appartient déjà à un autre compte.');
    sql.keep.run({ digest, productId, playerId: id, receipt, now: now(), askAt: now() + FIRST_PAUSE });
    const { entitlements, deckCount } = rights.of(id);
    return c.json({ entitlements, deckCount });
  });

  const askAgain = async ({ digest, productId, receipt, boughtAt }: Purchase) => {
    // Written before the answer: a store that is silent is asked later.
    sql.askAt.run(nextAsking(boughtAt, now()), digest, productId);
    try {
      if (!(await inTime(isPaid!(productId, receipt), PATIENCE))) takeBack(digest, productId);
    } catch (error) {
      logError(`The store has not said whether a purchase of ${productId} still holds`, error);
    }
  };
  // A refund is told to nobody: the application no longer names what it was for.
  return keepAsking(timers, async () => {
    if (isPaid) await Promise.all((sql.due.all(now()) as Purchase[]).map(askAgain));
  });
}
