import type {
  Availability,
  LibraryItem,
  LibrarySnapshot,
  PublicationRow,
} from '../../shared/object-registry';
import { asRecord, isRecord, isSha256, type UnknownRecord } from '../../shared/values';
import { definitions, definitionTools, publicationRows, restriction } from './publication';

const MOST_ROWS = 1000;

/**
 * What the last publication took away, stored apart from the snapshot because it is small: it may fit where
 * the snapshot no longer does. It only ever narrows.
 */
export interface Restrictions {
  version: string;
  cachedAt?: number;
  rows: Map<unknown, UnknownRecord>;
}

export const compactRestrictions = (snapshot: LibrarySnapshot) => ({
  version: snapshot.version,
  cachedAt: snapshot.cachedAt,
  rows: publicationRows(snapshot).map(({ id, availability, published, listed }) => ({
    id,
    availability,
    published,
    listed,
  })),
});

export function readRestrictions(value: unknown): Restrictions | undefined {
  const { version, cachedAt, rows } = asRecord(value);
  if (!isSha256(version) || !Array.isArray(rows) || rows.length > MOST_ROWS) return undefined;
  return {
    version,
    cachedAt: cachedAt as number | undefined,
    rows: new Map(rows.filter(isRecord).map((row) => [row.id, row])),
  };
}

/** Lays what was taken away since over a snapshot that was read from the device. */
export function restrict(snapshot: LibrarySnapshot, restrictions: Restrictions | undefined): LibrarySnapshot {
  if (!restrictions || !(restrictions.cachedAt! >= snapshot.cachedAt)) return snapshot;
  const items = snapshot.items.flatMap((item) => {
    const row = restrictions.rows.get(item.id);
    if (!row) return [item];
    if (row.published === false) return [];
    const availability = restriction(row.availability) ?? item.availability;
    return [{ ...item, availability, listed: item.listed && row.listed !== false }];
  });
  const other = restrictions.version !== snapshot.version;
  return { ...snapshot, items, ...(other && { restrictionVersion: restrictions.version }) };
}

/** Without any snapshot the older objects serve, as far as they are not known to be withdrawn. */
export function fallbackItems(
  publication: readonly PublicationRow[],
  restrictions: Restrictions | undefined,
): LibraryItem[] {
  const published = new Map(publication.map((row) => [row.id, row]));
  return [...definitions.values()].flatMap((definition) => {
    if (!definition.legacy) return [];
    const row: UnknownRecord = { ...published.get(definition.id) };
    const narrowed = restrictions?.rows.get(definition.id) ?? {};
    const withdrawn = [row, narrowed].some(
      (entry) => entry.published === false || entry.availability === 'removed',
    );
    if (withdrawn) return [];
    const availability = restriction(narrowed.availability) ?? row.availability;
    return [
      {
        ...definition,
        availability: (availability || 'free') as Availability,
        listed: row.listed !== false && row.listed !== 0 && narrowed.listed !== false,
        published: true,
        publicationStatus: 'published' as const,
        tools: definitionTools(definition),
      },
    ];
  });
}
