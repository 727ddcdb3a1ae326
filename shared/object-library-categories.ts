/*
 * Turns the older tables, model rows, card tiers and catalogue pieces into one shape of choice,
 * and reads or writes such a choice in a salon. Without a library context the choices come from
 * the built-in lists; with one they come from its items. assignModel accepts a value only if
 * categoryModels lists it, so offering and storing follow the same rules. A category is kept
 * either in a slot, as a name in decorations plus a model in decorModels, or under a single
 * property of the salon, and selectedModel reads both forms.
 */
import { CATALOG, type CatalogItem, STUDIO_TABLES } from './catalog';
import { defaultDecor } from './decor-placement';
import { LEGACY_MODEL_CATEGORIES, LEGACY_MODEL_ROWS, type ModelCategory } from './legacy-model-data';
import type { LibraryContext, LibraryItem } from './object-registry';
import { asRecord } from './values';

/**
 * The added card category has a property and no slot, so its choice is stored directly in
 * cardBack.
 */
export const MODEL_CATEGORIES: readonly ModelCategory[] = [
  ...LEGACY_MODEL_CATEGORIES,
  { id: 'cards', name: 'Dos et paquets', icon: 'copy', property: 'cardBack' },
];

/** One thing that a category offers: an object, or the choice to have none. */
export interface ModelChoice extends Partial<Omit<LibraryItem, 'id' | 'value' | 'name'>> {
  id: string;
  /**
   * What the salon stores. It need only be unique within the category, while the id is prefixed to
   * be unique across them.
   */
  value: string;
  name: string;
  kind: string;
  category: string;
  none?: boolean;
}

/**
 * The order matters: cardChoices gives the first tier no product id of its own.
 */
const CARD_CHOICES = [
  ['tier_1_free', 'Classique Ivoire'],
  ['tier_2_standard', 'Saphir Royal'],
  ['tier_3_epic', 'Velours Rubis'],
  ['tier_4_legendary', 'Cyber Holographique'],
  ['tier_5_mythic', 'Mythique Or 24K'],
] as const;

/**
 * A kind without an entry here is grouped under the fallback name in legacyObjectItems.
 */
const CATALOG_GROUPS: Partial<Record<CatalogItem['kind'], string>> = {
  back: 'Dos classiques',
  mascot: 'Pimlo',
};

const MASCOT_PICTURES: Record<string, string> = {
  'mascot-classic': 'assets/card-mascot.webp',
  'mascot-mint': 'assets/card-mascot-mint.webp',
  'mascot-royal': 'assets/card-mascot-royal.webp',
};

const categoryById = (id: string): ModelCategory | undefined =>
  MODEL_CATEGORIES.find((category) => category.id === id);

/**
 * The spread comes first so that the fields after it win over those of the table. Collection
 * signature with theme casino gives the picture signature-casino.png.
 */
const tableChoices = (): ModelChoice[] =>
  STUDIO_TABLES.map((table) => ({
    ...table,
    value: table.id,
    category: 'table',
    thumbnail: `studios/previews/${table.studio.collection}-${table.studio.theme}.png`,
  }));

/**
 * For the first tier the index is 0, and spreading 0 adds nothing, so it carries no productId and
 * productOf derives one from its id later.
 */
const cardChoices = (): ModelChoice[] =>
  CARD_CHOICES.map(([tier, name], index) => ({
    id: `cards-${tier}`,
    value: tier,
    kind: 'cards',
    category: 'cards',
    name,
    description: 'Modèle original de dos et de paquet.',
    thumbnail: `studios/cards/previews/${tier}.png`,
    ...(index && { productId: `korvane.cards.${tier}` }),
  }));

/**
 * Returns a list of one or none, ready to be spread. A category without a text for "none", such as
 * cards, cannot be emptied.
 */
function noneChoices(id: string): ModelChoice[] {
  const name = categoryById(id)?.none;
  if (!name) return [];
  // An empty interior is stored as "studio"; selectedModel falls back to the same word.
  const value = id === 'interior' ? 'studio' : 'none';
  const description = 'Retirer cet élément du salon.';
  return [{ id: `${id}-none`, value, kind: id, category: id, name, description, none: true }];
}

/**
 * Tables and cards return early and so never get a choice of none. An id without rows yields at
 * most that choice.
 */
export function legacyCategoryModels(id: string): ModelChoice[] {
  if (id === 'table') return tableChoices();
  if (id === 'cards') return cardChoices();
  const rows = LEGACY_MODEL_ROWS[id] ?? [];
  const models = rows.map(([value, name, description]) => ({
    id: `${id}-${value}`,
    value,
    kind: id,
    category: id,
    name,
    description,
    thumbnail: `studios/previews/items/${id}-${value}.png`,
  }));
  return [...models, ...noneChoices(id)];
}

/**
 * An image named by the item comes first; the mascot list is asked only without one, and an id
 * missing there gives an empty path.
 */
function catalogPicture({ id, kind, image }: CatalogItem): string {
  if (!image) return MASCOT_PICTURES[id] ?? '';
  return `assets/${image}.${kind === 'back' ? 'svg' : 'webp'}`;
}

/** All objects from before the prepared models: what the categories offer, then the rest of the catalogue. */
export function legacyObjectItems(): ModelChoice[] {
  const items = MODEL_CATEGORIES.flatMap((category) =>
    legacyCategoryModels(category.id)
      .filter((model) => !model.none)
      .map((model) => ({ ...model, categoryName: category.name })),
  );
  // A catalogue piece whose id a category has already produced is left out, so the category's
  // version is the one kept.
  const listed = new Set(items.map((item) => item.id));
  const others = CATALOG.filter((item) => !listed.has(item.id)).map((item) => {
    // Backs and mascots alone can be chosen; the other leftover pieces are marked historical
    // instead.
    const selectable = item.kind === 'back' || item.kind === 'mascot';
    return {
      ...item,
      category: item.kind,
      value: item.id,
      selectable,
      historical: !selectable,
      categoryName: CATALOG_GROUPS[item.kind] ?? 'Collection d’origine',
      thumbnail: catalogPicture(item),
    };
  });
  return [...items, ...others];
}

/** What a category offers; with a library context, what the server lets the players choose. */
export function categoryModels(id: string, context?: Pick<LibraryContext, 'items'> | null): ModelChoice[] {
  // A context with no items is not the same as no context: it leaves only the choice of none.
  if (!context) return legacyCategoryModels(id);
  // Missing flags count as offered. Only an explicit false, or the availability "removed", hides
  // an item.
  const offered = context.items.filter(
    (item) =>
      item.category === id &&
      item.selectable !== false &&
      item.published !== false &&
      item.availability !== 'removed',
  );
  return [...offered.map((item) => ({ ...item })), ...noneChoices(id)];
}

/**
 * For a slot, decorations decides whether the piece is there at all; a model left in decorModels
 * does not count without it.
 */
export function selectedModel(input: object | null | undefined, id: string): string {
  const salon = asRecord(input);
  const { slot, property = '' } = categoryById(id) ?? {};
  if (slot) {
    const present = Array.isArray(salon.decorations) && salon.decorations.includes(slot);
    return present ? String(asRecord(salon.decorModels)[slot] || defaultDecor(slot)) : 'none';
  }
  return String(salon[property] || (id === 'interior' ? 'studio' : 'none'));
}

/** Puts a choice of the category into the salon; false, and nothing changed, when it is not on offer. */
export function assignModel(
  input: object,
  id: string,
  value: string,
  context?: Pick<LibraryContext, 'items'> | null,
): boolean {
  // Checked before any write, so a refusal leaves the salon untouched. A category that is unknown
  // here is refused even if the context has items for it.
  const category = categoryById(id);
  if (!category || !categoryModels(id, context).some((model) => model.value === value)) return false;
  const salon = input as {
    decorations?: string[];
    decorModels?: Record<string, string>;
    timeOfDay?: string;
    [property: string]: unknown;
  };
  const { slot, property } = category;
  if (slot) {
    // The slot is taken out before it is added again, so it never appears twice but moves to the
    // end: plant, vase becomes vase, plant when plant is assigned.
    const others = Array.isArray(salon.decorations) ? salon.decorations.filter((name) => name !== slot) : [];
    salon.decorations = value === 'none' ? others : [...others, slot];
    salon.decorModels ??= {};
    if (value === 'none') delete salon.decorModels[slot];
    else salon.decorModels[slot] = value;
    return true;
  }
  salon[property!] = value;
  // Courtyard brings night and any other view brings day, while "none" keeps the time that was set
  // before.
  if (id === 'exterior' && value !== 'none') salon.timeOfDay = value === 'courtyard' ? 'night' : 'day';
  return true;
}

const SHOWN_WHOLE = ['table', 'interior', 'exterior', 'cards'];

/** How the scene is told to show one piece by itself; null for what it shows as a whole anyway. */
export const modelDescriptor = (
  category: string,
  value: string,
): { category: string; model: string } | null =>
  SHOWN_WHOLE.includes(category) || value === 'none' ? null : { category, model: value };
