/*
 * Builds the shop page and the inventory page from one function, told apart by the inventory flag.
 * It asks for the commerce data, hands over to another screen if a commerce view is open, waits
 * for the library if need be, and then draws the filtered items as showcases. Clicks on a showcase
 * carry only the object's id to the handlers registered at the end.
 */
import { registerControls } from '../../core/actions';
import { header, html, icon, type Markup } from '../../kit';
import { getLibraryContext } from '../../library/library';
import { collectionForItem, objectStatus } from '../../salon/universe/catalog';
import { universeUI } from '../../salon/universe/draft';
import { equipUniverseObject } from '../../salon/universe/equip';
import { openUniverseObject } from '../../salon/universe/open-object';
import { libraryImage } from '../../salon/universe/picture';
import { equippedObject } from '../../salon/universe/places';
import { isLibraryAwaited } from './access';
import { commerceView, ensureCommerce } from './commerce';
import { commerceStoreScreen } from './commerce-screen';
import { awning, chosen, searchTools, shownItems } from './filters';
import type { StoreItem } from './items';
import { commerceObjectAction } from './price';
import { commerceTabs, otherPage } from './tabs';
import { orderUnderWay } from './under-way';
import './store-screen.css';

export const boutiqueScreen = (): Markup => storeScreen(false);
export const inventoryScreen = (): Markup => storeScreen(true);
/** The shop goes by this name too. */
export { boutiqueScreen as modelsCollectionScreen };

function storeScreen(inventory: boolean): Markup {
  // Not awaited: the page is drawn at once from what is already known.
  void ensureCommerce();
  // An open commerce view replaces the whole page, so neither the library nor the filters matter
  // to it.
  if (commerceView()) return commerceStoreScreen(inventory);
  // Without a library of its own the page knows the older objects only, and would show them for a moment.
  const isArriving = !getLibraryContext().version && isLibraryAwaited();
  const [title, text] = inventory
    ? ['Mes objets', 'Vos modèles, prêts à rejoindre votre salon.']
    : ['La boutique', 'Le prochain détail de votre univers est ici.'];
  const head = header(title, text, otherPage(inventory));
  if (isArriving) {
    return html`<div class="store">${head}<p class="muted" role="status">Chargement de la boutique…</p></div>`;
  }
  // Filtered and sorted once, so the count and the window agree.
  const items = shownItems(inventory);
  // The lit places follow the position in the filtered list, not the object: with 17 items,
  // indexes 0, 8 and 16 are lit. A different filter or sort can therefore light other objects.
  return html`<div class="store">${head}
<div class="store-bar">${commerceTabs()}${searchTools(inventory)}</div>
<section class="shop-wall" aria-label="Objets">${awning(inventory)}
<p class="shop-count${chosen().query && ' searched'}" role="status">${items.length} objet${items.length > 1 && 's'}${
    chosen().query &&
    html`<button type="button" class="btn small" data-store-clear>${icon('close')}Effacer la recherche</button>`
  }</p>
${items.length ? html`<div class="shop-window">${items.map((item, index) => showcase(item, inventory, index % 8 === 0))}</div>` : emptyWindow(inventory)}
</section></div>`;
}

/** Every eighth object stands in the lamplight, large; the others have a niche. */
function showcase(item: StoreItem, inventory: boolean, isLit: boolean): Markup {
  const { id, name, description, owned } = item;
  const collection = collectionForItem(item).name;
  // Card backs get this prefix in the spoken label of the picture button. The kind decides only
  // where the category is missing.
  const brand = (item.category || item.kind) === 'back' && 'KV ';
  const equipped = equippedObject(item);
  // This calls the function below, not the application state. The badge is drawn once: on the
  // board when lit, otherwise above the name.
  const status = state(item, equipped);
  // While this object is opening, its examine buttons are disabled, so a second click can't start
  // the same opening again. Other objects are unaffected.
  const isOpening = universeUI().loadingId === id;
  const waits = isOpening && html` disabled`;
  return html`<article class="${isLit ? 'shop-object lit' : 'shop-object'}">
<div class="object-stage"><button type="button" data-store-examine="${id}" aria-label="Examiner ${name} en 3D · ${brand}${collection}"${waits}>${libraryImage(item)}${
    isOpening && html`<span class="object-opening">Ouverture du modèle…</span>`
  }</button><p class="object-board"><span>${collection}</span>${isLit && status}</p></div>
<div class="object-text">${!isLit && status}<h2>${name}</h2><p>${description}</p>${
    !inventory && !owned && orderUnderWay(({ objectIds }) => objectIds.includes(id))
  }<div class="object-actions">${
    inventory ? equipButton(id, equipped, owned, isLit) : commerceObjectAction(item, isLit)
  }${
    !inventory &&
    html`<button type="button" class="btn link" data-store-examine="${id}" aria-label="Examiner ${name}"${waits}>${isOpening ? 'Ouverture…' : 'Examiner'}</button>`
  }</div></div></article>`;
}

function state(item: StoreItem, equipped: boolean): Markup {
  const text = objectStatus(item, item.owned, equipped);
  // The order decides: blocked wins over equipped, equipped over owned, and the rest is premium.
  // Blocked is recognised by the exact label from objectStatus, so a change of wording there must
  // be repeated here.
  const kind = text === 'Bloqué' ? 'blocked' : equipped ? 'equipped' : item.owned ? 'owned' : 'premium';
  // Premium has an empty symbol, which leaves the badge without an icon.
  const symbol = { blocked: 'lock', equipped: 'check', owned: 'check', premium: '' }[kind];
  return html`<span class="object-state ${kind}">${symbol && icon(symbol)}${text}</span>`;
}

/**
 * Can be pressed only for an object that is owned and not yet equipped.
 */
const equipButton = (id: string, equipped: boolean, owned: boolean, isLit: boolean): Markup =>
  html`<button type="button" class="${isLit ? 'btn primary' : 'btn link'}" data-store-equip="${id}"${
    (equipped || !owned) && html` disabled`
  }>${equipped ? 'Équipé' : 'Équiper'}</button>`;

function emptyWindow(inventory: boolean): Markup {
  const { query, category, style } = chosen();
  const nothingYet = inventory
    ? 'Les objets offerts et vos acquisitions apparaissent ici.'
    : 'Les modèles publiés apparaîtront ici.';
  // The collection doesn't count as a filter here: an empty collection with nothing else chosen
  // gets the text about what will appear. The button below still helps, as it returns to the
  // collection of everything.
  const isFiltered = query || category !== 'all' || style !== 'all';
  return html`<div class="empty-state">${icon('search')}<h2>${
    inventory ? 'Votre sélection est vide' : 'Aucun modèle trouvé'
  }</h2><p>${isFiltered ? 'Essayez un autre filtre ou effacez la recherche.' : nothingYet}</p><button type="button" class="btn" data-store-reset>Voir tous les objets</button></div>`;
}

registerControls({
  // The wrapper passes on the id alone, whatever else the control hands its handler.
  storeExamine: (id) => openUniverseObject(id),
  storeEquip: equipUniverseObject,
});
