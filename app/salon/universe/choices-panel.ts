/*
 * Draws the list of models that can be put into the salon, with its collections, search and
 * filters. The choices live in `universeUI()`: a control changes them through `show`, which asks
 * for a refresh, and the next drawing filters the library anew. Clicking a model goes to
 * `openUniverseObject` instead, and its loading, focus and equipped state come back through the
 * draft when the panel is drawn again.
 */
import type { LibraryItem } from '../../../shared/object-registry';
import { registerControls, registerFields } from '../../core/actions';
import { emit } from '../../core/events';
import type { UniverseUI } from '../../core/state';
import { choices, field, html, icon } from '../../kit';
import { keptOpen } from '../../kit/disclosure';
import { type Part, part } from '../../kit/parts';
import { libraryItems } from '../../library/library';
import { filterLibrary, libraryFilterChoices, objectStatus, UNIVERSE_COLLECTIONS } from './catalog';
import { focusUniverseObject, universeUI, working } from './draft';
import { usable } from './equip';
import { openUniverseObject } from './open-object';
import { scrollToTop } from './panel-scroll';
import { libraryImage } from './picture';
import { equippedObject } from './places';
import './choices-panel.css';

/** Everything that the player can put into the salon. */
export function choicesPanel(): Part[] {
  const items = libraryItems();
  const { collection, category, style, query } = universeUI();
  // Without `inventory`, so unlisted objects don't appear and premium ones do, whether or not the
  // player may use them.
  const shown = filterLibrary(items, { collection, category, style, query });
  return [
    collections(collection),
    part(
      'search',
    )`<div class="universe-search">${icon('search')}<input type="search" data-universe-search value="${query}" placeholder="Chercher un modèle" aria-label="Chercher un modèle"></div>`,
    filters(items),
    part(
      'count',
    )`<p class="universe-count" role="status">${shown.length} modèle${shown.length > 1 && 's'}</p>`,
    shown.length
      ? part('models')`<div class="universe-models">${shown.map(model)}</div>`
      : part(
          'nothing',
        )`<p class="muted">Aucun modèle ne correspond. Essayez une autre catégorie ou effacez la recherche.</p>`,
  ];
}

/**
 * Each button is a part under its collection's id. None of them stands for "all".
 */
const collections = (chosen: string): Part =>
  part(
    'collections',
  )`<div class="universe-collections" role="group" aria-label="Collections">${UNIVERSE_COLLECTIONS.map(
    ({ id, name, icon: symbol }) =>
      part(
        id,
      )`<button type="button" data-universe-collection="${id}" aria-pressed="${String(id === chosen)}"><span>${icon(symbol)}</span><b>${name}</b></button>`,
  )}</div>`;

function filters(items: LibraryItem[]): Part {
  const { collection, category, style } = universeUI();
  // Pairs of value and label, as `choices` takes them; the two can differ where the makers named a
  // category.
  const categories = libraryFilterChoices(items, collection).map(
    ({ value, label }) => [value, label] as const,
  );
  // Taken from the whole collection, regardless of the chosen category and search, so picking one
  // filter doesn't shorten the list of styles. `|| []` makes `flatMap` drop items without a style,
  // and the set keeps each name once.
  const styles = new Set(filterLibrary(items, { collection }).flatMap((item) => item.style || []));
  return part(
    'filters',
  )`<details class="universe-filters" data-navigation-disclosure="universe-filters"${keptOpen('universe-filters') && html` open`}><summary>Catégories et styles${icon('chevron')}</summary><div>${field(
    'Catégorie',
    html`<select id="universe-category" data-universe-category>${choices(
      [['all', 'Toutes les catégories'], ...categories],
      category,
    )}</select>`,
  )}${
    collection === 'atelier-cards' &&
    field(
      'Style des cartes',
      html`<select id="universe-style" data-universe-style>${choices(
        [['all', 'Tous les styles'], ...[...styles].map((name) => [name, name] as const)],
        style,
      )}</select>`,
    )
  }</div></details>`;
}

/** These tables come twice under one name. */
const EDITIONS = { signature: 'Plateau nu', interactive: 'Plateau garni' };

function model(item: LibraryItem): Part {
  const { id, name, studio } = item;
  // Focused and equipped are separate: the first sets the tick and `aria-pressed`, the second only
  // shows in the status line.
  const isFocused = id === focusUniverseObject()?.id;
  const isLoading = id === universeUI().loadingId;
  // Loading takes the place of any other status. The button is then marked `aria-disabled` but not
  // `disabled`, so it can keep the focus and still be clicked; `universeModel` ignores those
  // clicks.
  const status = isLoading
    ? 'Chargement 3D…'
    : objectStatus(item, usable(item), equippedObject(item, working()));
  return part(
    id,
  )`<button type="button" data-universe-model="${id}"${isFocused && html` class="selected"`} aria-pressed="${String(isFocused)}"${
    isLoading && html` aria-disabled="true" aria-busy="true"`
  }><span class="universe-picture" aria-hidden="true">${libraryImage(item)}${
    isFocused && html`<i class="universe-tick">${icon('check')}</i>`
  }</span><b>${name}</b>${studio && html`<small>${EDITIONS[studio.collection]}</small>`}<small data-status="${status}">${status}</small></button>`;
}

/**
 * Every filter change comes through here. Only the given fields are replaced, so changing the
 * category keeps the search and the style.
 */
function show(change: Partial<UniverseUI>): void {
  Object.assign(universeUI(), change);
  scrollToTop();
  emit('korvane-refresh');
}

registerControls({
  // The filters start over, because a category or style of the former collection may not exist in
  // the new one and would leave the list empty.
  universeCollection: (collection) => show({ collection, category: 'all', style: 'all', query: '' }),
  // A second click on the model that is still loading must not open it again; another model can be
  // opened meanwhile.
  universeModel: (id) => id !== universeUI().loadingId && openUniverseObject(id),
});
registerFields({
  universeSearch: { input: (_, { value }) => show({ query: value }) },
  // The values are those offered by `filters`, with "all" standing for no restriction in
  // `filterLibrary`.
  universeCategory: (_, { value }) => show({ category: value }),
  universeStyle: (_, { value }) => show({ style: value }),
});
