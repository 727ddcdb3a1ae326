import { EXTRA_DECK, PRODUCT_IDS } from '../../../shared/catalog';
import { MOST_DECKS } from '../../../shared/limits';
import { api } from '../../core/api';
import { emit } from '../../core/events';
import { hub } from '../../core/hub';
import { native, nativeCall, type StorePurchase } from '../../core/native';
import { sameOwner } from '../../core/owner';
import { change } from '../../core/persist';
import { paymentsConfigured, session } from '../../core/session';
import { state } from '../../core/state';
import { toast } from '../../core/toast';
import { button, html } from '../../kit';
import { prices } from './prices';
import './store.css';

/** Brings the store's price texts; a silent call keeps failures and empty answers to itself. */
export async function loadStore(silent = false): Promise<void> {
  if (!native || !paymentsConfigured) {
    prices.clear();
    if (!silent) toast('Les achats de paquets supplémentaires ne sont pas activés.');
    return;
  }
  try {
    await session();
    const { products } = await nativeCall('products', { skus: PRODUCT_IDS });
    prices.clear();
    for (const { id, price } of products) prices.set(id, price);
    if (!silent && !prices.size) toast('Aucun produit n’est encore publié pour cette version Google Play.');
    emit('korvane-refresh');
  } catch (error) {
    if (!silent) throw error;
  }
}

/**
 * Has the server check what the store sold, one product after the other; says how many it accepted. A refused
 * one doesn't hold back those behind it, and the first refusal is told at the end.
 */
export async function confirmPurchases(purchases: StorePurchase[]): Promise<number> {
  const isSame = sameOwner();
  let confirmed = 0;
  const refusals: unknown[] = [];
  for (const { state: progress, products, purchaseToken } of purchases) {
    if (progress !== 'purchased') {
      toast('Le paiement est en attente. Aucun objet n’est encore débloqué.');
      continue;
    }
    for (const productId of products) {
      try {
        const rights = await api('/v1/purchases/verify', 'POST', { productId, purchaseToken });
        // What is left is asked for again by whoever plays now; it must not be given to them unseen.
        if (!isSame()) return confirmed;
        change((shared) => {
          shared.entitlements = rights.entitlements ?? [];
          shared.ownedDecks = rights.deckCount || 1;
        });
        confirmed++;
      } catch (error) {
        refusals.push(error);
      }
    }
  }
  if (confirmed) emit('korvane-refresh');
  if (refusals.length) throw refusals[0];
  return confirmed;
}

export async function purchase(productId: string): Promise<void> {
  if (!native) throw new Error('L’achat se fait dans l’application Android distribuée par Google Play.');
  const { id: accountId } = await session();
  if (!paymentsConfigured) {
    throw new Error('La boutique Google Play n’est pas encore activée sur ce serveur.');
  }
  if (!prices.has(productId)) await loadStore(true);
  if (!prices.has(productId)) throw new Error('Ce produit n’est pas encore disponible sur Google Play.');
  const { purchases } = await nativeCall('purchase', { productId, accountId });
  // What the dialog said of the player's packs may no longer hold, also when one of several receipts is refused.
  const confirmed = await confirmPurchases(purchases).finally(hub.closeModal);
  if (!confirmed) return;
  toast(
    productId === EXTRA_DECK
      ? 'Votre paquet de 54 cartes est disponible !'
      : 'Votre objet est débloqué. Retrouvez-le dans Mon salon.',
  );
}

/** Brings back what was bought on this or another device with the same store account. */
export async function restoreCollection(): Promise<void> {
  await session();
  const { purchases } = await nativeCall('restore');
  const confirmed = await confirmPurchases(purchases);
  await session();
  emit('korvane-refresh');
  if (confirmed) toast('Vos achats ont été restaurés.');
  // A payment that still waits has been told of, and nothing is up to date before it arrives.
  else if (purchases.every(({ state: progress }) => progress === 'purchased')) {
    toast('Votre collection est à jour.');
  }
}

function buyLabel(): string {
  if (!paymentsConfigured) return 'Paquets supplémentaires indisponibles';
  const price = prices.get(EXTRA_DECK);
  return price ? `Acheter · ${price}` : 'Vérifier la disponibilité';
}

export function buyDeckDialog(): void {
  hub.modal(
    'Une banque plus généreuse',
    html`<div class="deck-offer" aria-hidden="true"><span class="deck-back"><b>KV</b></span><span>+</span><strong>54</strong></div>
<p>Ce paquet ajoute 54 cartes à votre collection. Vous pourrez l’utiliser dans vos prochaines parties pour garder une banque plus fournie.</p>
<p>Vous disposez actuellement de <b>${state.ownedDecks} paquet(s)</b>.</p>
${
  !paymentsConfigured &&
  html`<p class="notice">Les paquets supplémentaires attendent leur activation. Vous pouvez ajuster le nombre de joueurs et les cartes distribuées pour utiliser votre banque actuelle.</p>`
}${button(html`<span class="deck-price">${buyLabel()}</span>`, 'purchase-deck', {
  class: 'wide primary',
  icon: 'shop',
  disabled: !paymentsConfigured || state.ownedDecks >= MOST_DECKS,
})}${
  paymentsConfigured &&
  html`<p class="muted">Le prestataire affiche le montant et demande votre confirmation avant tout achat.</p>`
}`,
    'deck',
  );
  void tellPrice();
}

/** Whoever thinks of buying knows the price before the store asks for it. */
async function tellPrice(): Promise<void> {
  if (!native || !paymentsConfigured || prices.has(EXTRA_DECK)) return;
  await loadStore(true);
  const label = document.querySelector('.deck-price');
  if (label) label.textContent = buyLabel();
}
