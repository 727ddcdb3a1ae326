/*
 * Answers which objects the current server offers the current account. Snapshots come in through
 * `installSnapshot`, which files them by server and copies the current server's one into the
 * host's state; the lookups read them back through `currentSnapshot` and lay the account's access
 * overrides over the rows. Where no snapshot exists, the items come from the last publication and
 * the stored restrictions. Until a host is connected the origin is empty and no snapshot is found.
 */
import { effectiveInventoryItems } from '../../shared/inventory-policy';
import { OBJECT_COLLECTIONS } from '../../shared/object-library';
import type {
  LibraryContext,
  LibraryItem,
  LibrarySnapshot,
  ObjectDefinition,
  ToolSchema,
} from '../../shared/object-registry';
import { currentOrigin, currentSession, libraryHost } from './library-host';
import { storedRestrictions, storedSnapshot } from './library-storage';
import { definitions, definitionTools, publicationRows } from './publication';
import { fallbackItems } from './restrictions';

/** By server; an entry without a snapshot says that the device holds none that can be read. */
const installed = new Map<string, LibrarySnapshot | undefined>();
const confirmed = new Set<string>();

/**
 * The token is part of the key, so a new token for the same account has to be confirmed again.
 */
const ownerKey = () => {
  const session = currentSession();
  return [currentOrigin(), session?.id, session?.token].join('|');
};

export const confirmOwner = () => confirmed.add(ownerKey());

const withOverrides = <Row extends Pick<LibraryItem, 'id' | 'availability'>>(rows: Row[]) =>
  effectiveInventoryItems(
    rows,
    libraryHost()?.state.inventoryAccess,
    currentOrigin(),
    currentSession()?.id ?? '',
  );

export function currentSnapshot(): LibrarySnapshot | undefined {
  const origin = currentOrigin();
  if (!origin) return undefined;
  const held = libraryHost()!.state.library.objectLibrary;
  if (held?.server === origin) return held;
  // `has` rather than `get`: a stored `undefined` also counts, so a device without a copy is asked
  // once per server.
  if (!installed.has(origin)) installed.set(origin, storedSnapshot(origin));
  return installed.get(origin);
}

export function installSnapshot(origin: string, snapshot: LibrarySnapshot): void {
  installed.set(origin, snapshot);
  const host = libraryHost();
  // A snapshot of another server stays in the map, ready for a later switch, and leaves the state
  // untouched.
  if (!host || origin !== currentOrigin()) return;
  host.state.library.objectLibrary = { ...snapshot, server: origin };
  const catalogPublication = {
    server: origin,
    userId: currentSession()?.id ?? '',
    items: withOverrides(publicationRows(snapshot)),
  };
  host.change((shared) => Object.assign(shared, { catalogPublication }));
}

/** Shows the state what the device holds for the current server. */
export function installStored(): void {
  // Installing it again fills the host's state, which may lack what the map or the device holds.
  const snapshot = currentSnapshot();
  if (snapshot) installSnapshot(currentOrigin(), snapshot);
}

function itemsWithoutSnapshot(): LibraryItem[] {
  const origin = currentOrigin();
  const publication = libraryHost()?.state.catalogPublication;
  return fallbackItems(
    publication?.server === origin ? publication.items : [],
    origin ? storedRestrictions(origin) : undefined,
  );
}

const draft = (definition: ObjectDefinition): LibraryItem => ({
  ...definition,
  published: false,
  publicationStatus: 'draft',
  availability: 'free',
  tools: definitionTools(definition),
});

/** What the current server publishes for the current account. */
export function libraryItems({ includeDraft = false } = {}): LibraryItem[] {
  // The copy keeps the drafts pushed below out of the snapshot's own list.
  const items = [...(currentSnapshot()?.items ?? itemsWithoutSnapshot())];
  if (includeDraft) {
    const listed = new Set(items.map((item) => item.id));
    for (const definition of definitions.values())
      if (!listed.has(definition.id)) items.push(draft(definition));
  }
  return withOverrides(items);
}

/**
 * Drafts are not searched, so an id known to the application but not listed for the server gives
 * null.
 */
export const libraryModel = (id: unknown): LibraryItem | null =>
  libraryItems().find((item) => item.id === id || item.value === id) ?? null;

/** What this version of the application knows, published or not. */
export const libraryKnownModel = (id: unknown): ObjectDefinition | null =>
  definitions.get(id as string) ?? null;

/** The same as an item that everybody may use, for choices made before the server could confirm them. */
export function libraryAssumedItem(id: unknown): LibraryItem | null {
  const known = libraryKnownModel(id);
  return known && { ...draft(known), published: true, publicationStatus: 'published' };
}

export function libraryTools(id: string, role: 'player' | 'admin' = 'player'): ToolSchema {
  const item = libraryModel(id);
  // An item without tools of its own gets those derived from its definition; an unlisted one has
  // tools for admins alone, and players get an empty schema.
  if (item) return item.tools ?? definitionTools(item);
  const known = role === 'admin' && libraryKnownModel(id);
  return known ? definitionTools(known) : {};
}

export function getLibraryContext(): LibraryContext {
  return {
    items: libraryItems(),
    version: currentSnapshot()?.version,
    server: currentOrigin(),
    confirmed: confirmed.has(ownerKey()),
  };
}

export const libraryCollections = () => OBJECT_COLLECTIONS;
