import { downloaded } from '../../core/downloaded';
import type { StorePurchase } from '../../core/native';

/** What other rooms call of the shop. It is asked for rarely, so it is not part of the first download. */
const store = () => downloaded(import('./store'));
export const buyDeckDialog = async () => (await store()).buyDeckDialog();
export const purchase = async (productId: string) => (await store()).purchase(productId);
export const loadStore = async () => (await store()).loadStore();
export const restoreCollection = async () => (await store()).restoreCollection();
export const confirmPurchases = async (purchases: StorePurchase[]) =>
  (await store()).confirmPurchases(purchases);
export const previewItem = async (id: string) => (await downloaded(import('./preview-item'))).previewItem(id);

export { syncStoreAccess } from './access';

type CardStudio = Window & { kvCardStudio?: { dispose(): void } };

/** The page is about to be replaced: a card studio in it gives back what it holds of the graphics card. */
export function disposeCardPreview(): void {
  for (const { contentWindow } of document.querySelectorAll<HTMLIFrameElement>('#app [data-cards-frame]'))
    (contentWindow as CardStudio | null)?.kvCardStudio?.dispose();
}
