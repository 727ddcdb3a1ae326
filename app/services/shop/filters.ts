/*
 * Reads the shop's filter and sort choices from state.shop, turns them into the list of items to
 * display, and draws the controls that change them. Readers go through chosen, which fills in
 * defaults, and each change made here goes through show, which writes the state and then emits the
 * refresh event. The handlers registered at the end carry the camel-case form of the data
 * attributes in the markup, so the two must be renamed together.
 */
import { registerControls, registerFields } from '../../core/actions';
import { emit } from '../../core/events';
import { type ShopState, state } from '../../core/state';
import { choices, field, html, icon, type Markup } from '../../kit';
import { keptOpen } from '../../kit/disclosure';
import { filterLibrary, libraryFilterChoices, UNIVERSE_COLLECTIONS } from '../../salon/universe/catalog';
import { allStoreItems, isOwned, type StoreItem } from './items';

export type Sort = NonNullable<ShopState['storeSort']>;

/**
 * An unset choice reads the same as its default, so callers never see undefined. An empty query
 * stays an empty string, because ?? replaces only null and undefined.
 */
export const chosen = () => ({
  collection: state.shop.storeCollection ?? 'all',
  category: state.shop.storeCategory ?? 'all',
  style: state.shop.storeStyle ?? 'all',
  query: state.shop.storeQuery ?? '',
  sort: state.shop.storeSort ?? 'recommended',
});

/**
 * Sorting is stable, so a comparator that returns 0 throughout keeps the order filterLibrary
 * delivered. For models 3 and 8, id-asc gives 3 - 8 = -5 and puts 3 first, while id-desc gives 5
 * and puts 8 first. An item without a model number counts as 0.
 */
const ORDERS: Record<Sort, (one: StoreItem, other: StoreItem) => number> = {
  recommended: () => 0,
  'id-asc': (one, other) => (one.sourceModel ?? 0) - (other.sourceModel ?? 0),
  'id-desc': (one, other) => (other.sourceModel ?? 0) - (one.sourceModel ?? 0),
  'fantasy-asc': (one, other) => fantasy(one) - fantasy(other),
  'fantasy-desc': (one, other) => fantasy(other) - fantasy(one),
};
/**
 * The comparators above read this constant when a sort runs, after the module has loaded, so its
 * place below them does no harm.
 */
const fantasy = ({ classification }: StoreItem) => classification?.fantasy ?? 0;

export function shownItems(inventory: boolean): StoreItem[] {
  // The sort is split off because the rest is handed to filterLibrary as its criteria.
  const { sort, ...filter } = chosen();
  return filterLibrary(allStoreItems(), { ...filter, inventory, usable: isOwned }).sort(ORDERS[sort]);
}

const placeName = (inventory: boolean): string => (inventory ? 'mes objets' : 'la boutique');

export function searchTools(inventory: boolean): Markup {
  const { collection, query } = chosen();
  // Category, style and query are left out here, so choosing one category doesn't remove the
  // others from the select.
  const scope = filterLibrary(allStoreItems(), { collection, inventory, usable: isOwned });
  return html`<div class="store-tools">
<input type="search" data-store-search value="${query}" placeholder="Nom, matière, univers…" aria-label="Rechercher dans ${placeName(inventory)}">
<details data-navigation-disclosure="store-filters"${keptOpen('store-filters') && html` open`}>
<summary>Filtrer et trier${icon('chevron')}</summary>
<div class="store-filters">${selects(scope)}</div>
</details></div>`;
}

function selects(scope: StoreItem[]): Markup {
  const { collection, category, style, sort } = chosen();
  // The style select and the two fantasy orders exist for this collection alone. showCollection
  // resets both choices, so a hidden one can't go on filtering or sorting elsewhere.
  const isCards = collection === 'atelier-cards';
  // An item without a style adds nothing, and the Set drops repeats: styles a, b and a again give
  // two options.
  const styles = [...new Set(scope.flatMap((item) => item.style || []))];
  const categories = libraryFilterChoices(scope, collection);
  return html`${field(
    isCards ? 'Catégorie / gamme' : 'Catégorie',
    html`<select data-store-category>${choices(
      [['all', 'Toutes'], ...categories.map(({ value, label }) => [value, label] as const)],
      category,
    )}</select>`,
  )}${
    isCards &&
    field(
      'Style',
      html`<select data-store-style>${choices(
        [['all', 'Tous les styles'], ...styles.map((name) => [name, name] as const)],
        style,
      )}</select>`,
    )
  }${field(
    'Trier',
    html`<select data-store-sort>${choices(
      [
        ['recommended', 'Recommandés'],
        ['id-asc', 'Ordre de collection'],
        ['id-desc', 'Ordre inverse'],
        ...(isCards
          ? ([
              ['fantasy-asc', 'Simple → Fantaisie'],
              ['fantasy-desc', 'Fantaisie → Simple'],
            ] as const)
          : []),
      ],
      sort,
    )}</select>`,
  )}`;
}

/** The shop's awning: one flap for each collection. */
export function awning(inventory: boolean): Markup {
  const { collection: current } = chosen();
  // Built once and shared by the flaps. Their counts ignore category, style and query, so a flap
  // may say 12 while the window shows 3.
  const items = allStoreItems();
  const rows = [{ id: 'all', name: 'Tout', icon: 'shop' }, ...UNIVERSE_COLLECTIONS];
  return html`<div class="awning" role="group" aria-label="Collections de ${placeName(inventory)}">${rows.map(
    ({ id, name, icon: symbol }) => {
      const { length } = filterLibrary(items, { collection: id, inventory, usable: isOwned });
      return html`<button type="button" data-store-collection="${id}" aria-pressed="${String(id === current)}"><span>${icon(symbol)}<small>${length}</small></span><b>${name}</b></button>`;
    },
  )}</div>`;
}

/**
 * Merges into the existing object: keys missing from the change keep their value. The event comes
 * last so that a redraw finds the new choices.
 */
function show(change: ShopState): void {
  Object.assign(state.shop, change);
  emit('korvane-refresh');
}

/**
 * A category or style of the old collection might match nothing in the new one, so the other
 * choices go back to their defaults.
 */
const showCollection = (storeCollection: string): void =>
  show({
    storeCollection,
    storeCategory: 'all',
    storeStyle: 'all',
    storeQuery: '',
    storeSort: 'recommended',
  });

registerControls({
  storeCollection: showCollection,
  storeReset: () => showCollection('all'),
  // Unlike storeReset, this leaves collection, category, style and sort as they are.
  storeClear: () => show({ storeQuery: '' }),
});
registerFields({
  storeSearch: { input: (_, { value }) => show({ storeQuery: value }) },
  storeCategory: (_, { value }) => show({ storeCategory: value }),
  storeStyle: (_, { value }) => show({ storeStyle: value }),
  // The cast relies on the option values in selects being keys of ORDERS; a new option needs a
  // comparator there.
  storeSort: (_, { value }) => show({ storeSort: value as Sort }),
});
