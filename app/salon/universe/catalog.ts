/*
 * Sorts library items into four browsing collections, decides which of them may appear, and
 * filters, orders and labels them. `filterLibrary` brings most of this together: it asks
 * `publicObject` first, then compares collection, category, style, ownership and search words.
 * Filter choices and filtering both go through `collectionForItem` and `objectCategory`, so a
 * category offered for an item is one that finds it. The functions keep no state and leave the
 * items they are given unchanged.
 */
import type { LibraryItem, ModelSettings, ToolSchema } from '../../../shared/object-registry';

// How the library is shown to players: grouped, filtered and named. What exists and who may use it is decided
// elsewhere.

export interface BrowsingCollection {
  id: string;
  name: string;
  icon: string;
  kinds: readonly string[];
}

/**
 * The first row doubles as the fallback of `collectionForItem`, so the rooms have to stay at the
 * top.
 */
export const UNIVERSE_COLLECTIONS: readonly BrowsingCollection[] = [
  // Rooms, and whatever belongs to no other collection.
  { id: 'atelier-rooms', name: 'Salons', icon: 'home', kinds: [] },
  { id: 'atelier-tables', name: 'Tables', icon: 'layers', kinds: ['table'] },
  { id: 'atelier-seats', name: 'Sièges', icon: 'user', kinds: ['furniture', 'chair'] },
  { id: 'atelier-cards', name: 'Cartes & coffrets', icon: 'copy', kinds: ['cards', 'back', 'classicBacks'] },
];

const KIND_NAMES: Record<string, string> = {
  table: 'Modèles originaux',
  furniture: 'Sièges originaux',
  cards: 'Dos originaux',
  back: 'Dos classiques',
  interior: 'Intérieurs originaux',
  exterior: 'Extérieurs',
  mascot: 'Pimlo',
};

/**
 * An empty category counts as missing, hence `||`.
 */
export const kindOf = ({ category, kind }: Pick<LibraryItem, 'category' | 'kind'>): string =>
  category || kind;

export function collectionForItem(item?: LibraryItem): BrowsingCollection {
  const rows = UNIVERSE_COLLECTIONS;
  // The item's own collection wins if it is one of these rows; otherwise its kind decides. A
  // "chair" without a known collection goes to the seats, while a "mascot" is held by no row and
  // falls back to the rooms.
  const found = item && (rows.find(({ id }) => id === item.collection) ?? rows.find(holds(kindOf(item))));
  return found ?? rows[0]!;
}

const holds = (kind: string) => (row: BrowsingCollection) => row.kinds.includes(kind);

/** Rows of the former flat catalogue, which nobody can choose any more. */
const isArchived = (item: LibraryItem): boolean =>
  item.legacy &&
  (['background', 'chair', 'object'].includes(kindOf(item)) || (kindOf(item) === 'table' && !item.studio));

/**
 * Narrows the type as well, so null and undefined are answered with false. `inventory` lifts only
 * the need to be listed: removed items and drafts stay hidden from their owners too.
 */
export function publicObject(
  item: LibraryItem | null | undefined,
  { inventory = false, includeArchived = false } = {},
): item is LibraryItem {
  if (!item || (isArchived(item) && !includeArchived)) return false;
  // The flag may come as a boolean or as a number, and an item without it counts as listed.
  const isListed = item.listed !== false && item.listed !== 0;
  return (
    item.availability !== 'removed' &&
    item.lifecycle !== 'draft' &&
    item.publicationStatus !== 'draft' &&
    item.published !== false &&
    (inventory || isListed)
  );
}

/**
 * From the most specific name to the bare kind. `||` also skips empty strings.
 */
export const objectCategory = (item: LibraryItem): string =>
  item.classification?.category || item.categoryName || KIND_NAMES[kindOf(item)] || kindOf(item);

/** Keyboards write another apostrophe than the names of the objects have. */
const lowered = (text: string) => text.toLocaleLowerCase('fr').replaceAll("'", '’');

/**
 * Goes through `lowered` just as the query does; otherwise capitals or a typed apostrophe would
 * keep words from matching.
 */
export const objectSearchText = (item: LibraryItem): string =>
  lowered(
    [
      ...[item.name, item.description, item.categoryName, objectCategory(item), item.style],
      ...(item.materials ?? []),
    ]
      .filter(Boolean)
      .join(' '),
  );

export interface LibraryFilter<Item = LibraryItem> {
  collection?: string;
  category?: string;
  style?: string;
  query?: string;
  /** The player's own objects in place of what the shop and the salon show. */
  inventory?: boolean;
  /**
   * Asked only together with `inventory`. Without it every item counts as usable.
   */
  usable?: (item: Item) => boolean;
}

export function filterLibrary<Item extends LibraryItem>(
  items: readonly Item[],
  {
    collection = 'all',
    category = 'all',
    style = 'all',
    query = '',
    inventory = false,
    usable = () => true,
  }: LibraryFilter<Item> = {},
): Item[] {
  // Splitting on spaces leaves empty strings at the ends, which are dropped. An empty query gives
  // no words, and `every` on an empty list is true, so everything matches.
  const words = lowered(query).split(/\s+/).filter(Boolean);
  const matches = (item: Item) => {
    const text = words.length ? objectSearchText(item) : '';
    return words.every((word) => text.includes(word));
  };
  // `filter` makes a new array, so sorting leaves the caller's order alone. Featured items come
  // first, then lower `sortOrder`, then the French order of names: a featured item with 9 stands
  // before an ordinary one with 0. Blocked items stay in the inventory even when they aren't
  // usable.
  return items
    .filter(
      (item) =>
        publicObject(item, { inventory }) &&
        (collection === 'all' || collectionForItem(item).id === collection) &&
        (category === 'all' || objectCategory(item) === category) &&
        (style === 'all' || item.style === style) &&
        (!inventory || usable(item) || item.availability === 'blocked') &&
        matches(item),
    )
    .sort(
      (one, other) =>
        Number(other.featured ?? false) - Number(one.featured ?? false) ||
        (one.sortOrder ?? 0) - (other.sortOrder ?? 0) ||
        one.name.localeCompare(other.name, 'fr'),
    );
}

/** What the tools of an object are set to; what the server has locked keeps its default. */
export const effectiveSettings = (
  item: Pick<LibraryItem, 'defaults'>,
  tools: ToolSchema,
  stored: ModelSettings = {},
): ModelSettings =>
  Object.fromEntries(
    Object.entries(tools).map(([key, tool]) => [
      key,
      tool.allowed === false ? tool.default : (stored[key] ?? item.defaults?.[key] ?? tool.default),
    ]),
  );

export const inspectThumbnail = ({ thumbnail }: LibraryItem): string | null => thumbnail || null;

/**
 * The order of the checks decides: blocked hides equipped, and equipped hides whether the object
 * is premium. A premium object that is usable reads "Acquis", one that isn't reads "Premium".
 */
export function objectStatus({ availability }: LibraryItem, usable: boolean, equipped = false): string {
  if (availability === 'blocked') return 'Bloqué';
  if (equipped) return 'Équipé';
  if (!usable) return 'Premium';
  return availability === 'premium' ? 'Acquis' : 'Offert';
}

export interface FilterChoice {
  value: string;
  label: string;
}

/** The categories to choose from: the names that the collection's makers gave, then whatever else there is. */
export function libraryFilterChoices(items: readonly LibraryItem[], collection: string): FilterChoice[] {
  const scope = items.filter((item) => collection === 'all' || collectionForItem(item).id === collection);
  // The first item that isn't legacy speaks for the whole scope; its tools supply the makers'
  // names.
  const tools = scope.find((item) => !item.legacy)?.sourceTools;
  const tiers = tools?.selects?.find(({ id }) => id === 'filter-tier')?.choices;
  // `??` falls back to the tiers only when there are no filters at all; an empty list of filters
  // still counts. "all" is left out because the panel adds that choice itself.
  const choices = (tools?.filters ?? tiers ?? [])
    .filter(({ value }) => value !== 'all')
    .map(({ value, label }) => ({ value, label }));
  // Categories of the items are added only under values not seen yet, so one that the makers named
  // keeps their label.
  const known = new Set(choices.map(({ value }) => value));
  for (const category of scope.map(objectCategory)) {
    if (known.has(category)) continue;
    known.add(category);
    choices.push({ value: category, label: category });
  }
  return choices;
}
