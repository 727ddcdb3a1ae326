/*
 * Serves as the shop and as the player's own collection with one view. `shop` narrows the
 * catalogue by category and, if asked, by ownership, then draws a card with picture, price and
 * button for what remains. The category is kept in `older.shopFilter`, which the `filter` control
 * sets before drawing again. Ownership and the current salon decide what a card's button says and
 * whether it can be pressed.
 */
import { registerControls } from '../../app/core/actions';
import { hub } from '../../app/core/hub';
import { owned, ownSalon } from '../../app/core/rights';
import { state } from '../../app/core/state';
import { button, header, html, icon, type Markup, pill, tabs } from '../../app/kit';
import { studioThumbnail } from '../../app/salon/host/tables';
import { backSwatch } from '../../app/salon/universe/picture';
import { prices } from '../../app/services/shop/prices';
import { CATALOG, type CatalogItem, type CatalogKind, type StudioTable } from '../../shared/catalog';
import { roomPreview } from '../stage/preview';
import { older } from '../state';
import './first.css';

/**
 * 'all' is the value that lifts the restriction by category; the other values are compared with an
 * item's `kind`.
 */
const CATEGORIES: readonly (readonly [kind: CatalogKind | 'all', label: string])[] = [
  ['all', 'Tout'],
  ['chair', 'Sièges'],
  ['background', 'Décors'],
  ['table', 'Tables'],
  ['back', 'Dos de cartes'],
  ['object', 'Objets'],
  ['mascot', 'Pimlo'],
];

/**
 * File names without folder or ending, by item id. They count only for items that bring no `image`
 * of their own.
 */
const PICTURES: Record<string, string> = {
  'mascot-royal': 'card-mascot-royal',
  'mascot-mint': 'card-mascot-mint',
  'object-lamp': 'object-lamp',
  'object-plant': 'object-plant',
};

/** What an object of the catalogue looks like. */
export function art(item: CatalogItem): Markup {
  const { id, kind, name } = item;
  // Has to come before the test for 'table', which would otherwise give a studio table the plain
  // round drawing in place of its thumbnail.
  if (item.studio)
    return html`<img class="table-picture" src="${studioThumbnail(item as StudioTable)}" alt="${name}" loading="lazy">`;
  if (kind === 'table') return html`<span class="round-table" role="img" aria-label="${name}"><i></i></span>`;
  if (kind === 'back') return backSwatch(item);
  const usual = kind === 'mascot' ? 'card-mascot' : 'robot-mascot';
  // The item's own image wins, then the entry in `PICTURES`, then the usual one for its kind.
  // Without an image, 'mascot-mint' leads to 'assets/card-mascot-mint.webp', and a chair with no
  // entry to 'assets/robot-mascot.webp'.
  const picture = item.image ?? PICTURES[id] ?? usual;
  return html`<img class="${kind === 'background' ? 'room-picture' : 'piece-picture'}" src="assets/${picture}.webp" alt="${name}" loading="lazy">`;
}

const isChosen = ({ id, kind }: CatalogItem) => {
  const salon = ownSalon();
  // A salon holds a list of objects but a single id for each other kind, so several objects can be
  // chosen at once.
  return kind === 'object' ? salon.objects.includes(id) : salon[kind] === id;
};

/** The application's first shop; with `salonOnly`, what the player may use already. */
export function shop(salonOnly = false): Markup {
  // The filter is looked for in a list of 'all' and the item's kind. With the filter 'table', a
  // card back gives ['all', 'back'] and drops out; with 'all', each item passes this test. The
  // same filter serves both views, so a category chosen in the shop still holds in the salon.
  const items = CATALOG.filter(
    (item) => ['all', item.kind].includes(older.shopFilter) && (!salonOnly || owned(item)),
  );
  return html`<div class="first-shop">${heading(salonOnly)}${roomPreview()}${
    state.studio.preview &&
    html`<div class="cluster">${button('Conserver cet aperçu', 'apply-preview', { icon: 'check' })}${button(
      'Revenir à mon salon',
      'cancel-preview',
      { icon: 'back' },
    )}</div>`
  }${tabs('Catégories du salon', 'data-filter', CATEGORIES, older.shopFilter)}
<ul class="first-objects">${items.map(card)}</ul>${salonOnly ? salonNote() : bank()}</div>`;
}

const heading = (salonOnly: boolean) =>
  salonOnly
    ? header(
        'Mon univers',
        'Votre table, vos cartes, votre complice. Combinez les objets offerts et vos accessoires débloqués.',
        button('Découvrir la boutique', 'shop', { icon: 'shop' }),
      )
    : header(
        'La boutique du salon',
        'Découvrez les collections et essayez votre prochain style. Certains objets sont offerts, d’autres sont payants.',
        button('Mes objets', 'salon', { icon: 'layers' }),
      );

function card(item: CatalogItem): Markup {
  const { id, name, description, color, accent, productId } = item;
  return html`<li style="--object: ${color}; --accent: ${accent}"><div class="object-art">${productId && pill('Premium', 'warn', 'crown')}${art(item)}</div><div><h2>${name}</h2><p class="muted">${description}</p></div><footer><small>${price(item)}</small>${choose(item, id)}</footer></li>`;
}

function price(item: CatalogItem): string {
  const { productId } = item;
  // Ownership is settled before any price: an owned item with a product reads 'Débloqué', one
  // without reads 'Offert'.
  if (owned(item)) return productId ? 'Débloqué' : 'Offert';
  // Until a price is known for the product, the general label stands in. A missing `productId`
  // ends there, too, if the map has no such key.
  return prices.get(productId!) ?? 'Achat Google Play';
}

function choose(item: CatalogItem, id: string): Markup {
  const chosen = isChosen(item);
  const isObject = item.kind === 'object';
  // Being chosen is tested before being owned. A chosen lamp offers 'Retirer' and a chosen table
  // says 'Sélectionné'; what is owned but not chosen offers 'Utiliser', and the rest 'Découvrir'.
  const [label, symbol] = chosen
    ? isObject
      ? ['Retirer', 'minus']
      : ['Sélectionné', 'check']
    : owned(item)
      ? ['Utiliser', 'plus']
      : ['Découvrir', 'eye'];
  // A chosen piece that is no object is disabled, since its kind needs one choice and is changed
  // by picking another. All cards share the action 'item' and are told apart by `data-item`.
  return button(label!, 'item', {
    ...{ class: 'small', icon: symbol, disabled: chosen && !isObject, attrs: html`data-item="${id}"` },
  });
}

const bank = () =>
  html`<section class="panel stack"><h2>Agrandir la banque de cartes</h2><p class="muted">${state.ownedDecks} paquet(s) disponible(s). Un paquet supplémentaire ajoute 54 cartes pour toutes vos prochaines parties.</p><div>${button(
    'Ajouter un paquet',
    'buy-deck',
    { icon: 'plus' },
  )}</div></section><p class="notice">${icon('shield')}Les prix proviennent de Google Play. La prévisualisation ne déclenche aucun paiement. Seul un achat confirmé débloque un objet payant.</p><div class="cluster">${button(
    'Restaurer mes achats',
    'restore-purchases',
    { icon: 'refresh' },
  )}${button('Actualiser les prix', 'load-store', { icon: 'download' })}</div>`;

const salonNote = () =>
  html`<p class="notice">${icon('check')}Les personnalisations sélectionnées sont sauvegardées sur cet appareil et accompagnent vos prochaines parties.</p>`;

registerControls({
  // The value is stored unchecked; one that is neither 'all' nor a kind of the catalogue would
  // leave the list empty.
  filter(kind) {
    older.shopFilter = kind;
    hub.render();
  },
});
