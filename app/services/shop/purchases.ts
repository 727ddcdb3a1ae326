/*
 * Connects purchases to the rest of the application: payments reported by the Android store, the
 * check on returning from the background, and the buttons for buying, previewing and restoring.
 * Both purchase functions renew the session before having receipts confirmed. They differ in how
 * they fail: takePurchases shows the error, restorePurchases stays silent.
 */
import { EXTRA_DECK } from '../../../shared/catalog';
import { registerActions } from '../../core/actions';
import { emit } from '../../core/events';
import { nativeCall, type StorePurchase } from '../../core/native';
import { currentSession } from '../../core/server';
import { session } from '../../core/session';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { confirmPurchases, loadStore, previewItem, purchase, restoreCollection } from './door';

/** The store told the Android application of payments, perhaps of some made on another day. */
export async function takePurchases({ purchases }: { purchases: StorePurchase[] }): Promise<void> {
  // Without a server, or with no stored sign-in at all, there is no account to confirm the
  // payments for.
  if (!state.server || !Object.keys(state.auths).length) return;
  try {
    await session();
    // A count of 0, as when each payment is still pending, brings no message of success.
    if (await confirmPurchases(purchases)) toast('Votre collection a été actualisée.');
  } catch (error) {
    toast((error as Error).message, 'error');
  }
}

/** Back from the background, where a payment may have been completed. */
export async function restorePurchases(): Promise<void> {
  if (!currentSession()) return;
  try {
    await session();
    const { purchases } = await nativeCall('restore');
    await confirmPurchases(purchases);
  } catch {
    // The next return tries again.
  }
}

registerActions({
  'purchase-deck': { run: () => purchase(EXTRA_DECK), waiting: 'Confirmation du paquet…' },
  'purchase-item': {
    // The product comes from the button's data-product attribute, which previewItem writes.
    run: ({ dataset }) => purchase(dataset.product!),
    waiting: 'Confirmation de l’achat…',
  },
  item: ({ dataset }) => previewItem(dataset.item!),
  'cancel-preview': () => {
    // Dropping the preview is enough to leave the try-on, since previewItem never wrote it to the
    // player's salon.
    state.studio.preview = undefined;
    emit('korvane-refresh');
  },
  'apply-preview': () => toast('Cet aperçu contient un objet premium. Débloquez-le pour l’enregistrer.'),
  'load-store': { run: () => loadStore(), waiting: 'Chargement des options d’achat…' },
  'restore-purchases': { run: restoreCollection, waiting: 'Restauration de vos achats…' },
});
