import { CATALOG, type CatalogItem, type CatalogKind } from './catalog';
import { cosmeticUsable, publishedRule, type RightsList } from './cosmetic-access';
import type { LibraryContext, LibraryItem } from './object-registry';

/** What one player may put into a salon, by the rights and, when it is known, by the server's library. */
export interface SalonAccess {
  libraryKnown: boolean;
  /** The published model, when the library is known and the player may use it. */
  model(id: string): LibraryItem | undefined;
  /** A library id of any kind. */
  usable(id: string, productId?: string): boolean;
  /** A prepared model that the library lists under the category. */
  prepared(category: string, id: unknown): id is string;
  /** An item of the catalogue; tables and table objects may be prepared models too. */
  allowed(kind: CatalogKind, id: unknown): id is string;
  /** What is left when every table of the catalogue is withdrawn. */
  anyTable(): string | undefined;
}

const CATALOG_BY_ID: ReadonlyMap<unknown, CatalogItem> = new Map(CATALOG.map((item) => [item.id, item]));

function modelUsable(item: LibraryItem, rights: RightsList): boolean {
  if (item.availability === 'blocked' || item.availability === 'removed') return false;
  const rule = publishedRule(item.id, rights) ?? item;
  if (rule.availability !== 'premium') return rule.availability === 'free';
  return rights.includes(rule.productId || item.productId || `korvane.object.${item.id}`);
}

export function salonAccess(rights: RightsList, context?: Pick<LibraryContext, 'items'> | null): SalonAccess {
  const models = context && new Map<unknown, LibraryItem>();
  for (const item of context?.items ?? []) {
    if (item.published !== false && !models!.has(item.id)) models!.set(item.id, item);
  }
  const model = (id: unknown) => {
    const item = models?.get(id);
    return item && modelUsable(item, rights) ? item : undefined;
  };
  const usable = (id: string, productId = '') =>
    models ? !!model(id) : cosmeticUsable(id, rights, productId);
  const prepared = (category: string, id: unknown): id is string => {
    const item = model(id);
    return item?.category === category && item.renderer === 'procedural-collections-v1';
  };
  return {
    libraryKnown: !!models,
    model,
    usable,
    prepared,
    allowed: (kind, id): id is string => {
      const item = CATALOG_BY_ID.get(id);
      if (item?.kind === kind && usable(item.id, item.productId)) return true;
      return (kind === 'table' || kind === 'object') && prepared(kind, id);
    },
    anyTable: () => context?.items.find((item) => item.category === 'table' && model(item.id))?.id,
  };
}
