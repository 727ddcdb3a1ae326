import { downloaded } from '../../core/downloaded';
import type { StorePurchase } from '../../core/native';

/** What other rooms call of the shop. It is asked for rarely, so it is not part of the first download. */
const store = () => downloaded(import('./store'));
export const buyDeckDialog = async () => (await store()).buyDeckDialog();
export const purchase = async (productId: string) => (await store()).purchase(productId);
export const confirmPurchases = async (purchases: StorePurchase[]) =>
  (await store()).confirmPurchases(purchases);

/** Called at every render. Not built yet, so it is quiet. */
export const syncStoreAccess = (): void => {};
export const disposeCardPreview = (): void => {};
