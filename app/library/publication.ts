import {
  effectiveTools,
  normalizeModelSettings,
  OBJECT_COLLECTIONS,
  objectDefinitions,
} from '../../shared/object-library';
import type {
  Availability,
  LibraryItem,
  LibraryResource,
  LibrarySnapshot,
  ObjectDefinition,
  PublicationRow,
  ToolOverrides,
  ToolSchema,
} from '../../shared/object-registry';
import { OBJECT_RESOURCE_FILES } from '../../shared/object-registry-data';
import { asRecord, clamp, isFiniteNumber, isSha256, isText, type UnknownRecord } from '../../shared/values';

const MOST_ITEMS = 1000;
const RESOURCES = '/v1/object-library/resources/';

export const definitions = new Map(objectDefinitions().map((definition) => [definition.id, definition]));
export const resourceFiles = new Map(OBJECT_RESOURCE_FILES.map((file) => [file.path, file]));

/** The availability that a publication or restriction asks for; what is none of them restricts nothing. */
export const restriction = (value: unknown): Availability | undefined =>
  value === 'premium' || value === 'blocked' || value === 'removed' ? value : undefined;

const isPicture = (path: string) => !!resourceFiles.get(path)?.mime.startsWith('image/');

const ownTools = new Map<string, ToolSchema>();

/** A definition's tools where no publication narrows them. */
export function definitionTools(definition: ObjectDefinition): ToolSchema {
  const tools = ownTools.get(definition.id) ?? effectiveTools(definition);
  ownTools.set(definition.id, tools);
  return tools;
}

/** Keeps of a published tool what may be changed there; tools that this version does not know are left out. */
function toolOverrides(definition: ObjectDefinition, published: unknown): ToolOverrides {
  const overrides: ToolOverrides = {};
  for (const [key, entry] of Object.entries(asRecord(published))) {
    const setting = Object.hasOwn(definition.configSchema, key);
    if (!setting && !definition.presentationCommands.some((command) => command.key === key)) continue;
    const fields = asRecord(entry);
    const override: UnknownRecord = { allowed: fields.allowed !== false };
    for (const field of setting ? ['default', 'min', 'max', 'choices'] : []) {
      if (fields[field] !== undefined) override[field] = fields[field];
    }
    overrides[key] = override;
  }
  return overrides;
}

/** A picture that the page may load: from this server's resources or from the application's own files. */
function thumbnailAddress(value: unknown, origin: string): string {
  if (!isText(value) || value.length > 512) return '';
  const path = value.startsWith(origin) ? value.slice(origin.length) : value;
  if (path.startsWith(RESOURCES) && isSha256(path.slice(RESOURCES.length))) return origin + path;
  if (value.startsWith('previews/')) return isPicture(value) ? value : '';
  return /^(studios|assets)\/[\w./-]+$/.test(value) && !value.includes('..') ? value : '';
}

function libraryItem(definition: ObjectDefinition, entry: UnknownRecord, origin: string): LibraryItem {
  const overrides = toolOverrides(definition, entry.tools);
  const narrowed = Object.keys(overrides).length > 0;
  const tools = narrowed ? effectiveTools(definition, overrides) : definitionTools(definition);
  return {
    ...definition,
    name: isText(entry.name) ? entry.name.slice(0, 180) : definition.name,
    description: isText(entry.description) ? entry.description.slice(0, 4000) : definition.description,
    thumbnail: definition.thumbnail || thumbnailAddress(entry.thumbnail, origin),
    selectable: (entry.selectable ?? definition.selectable) as boolean | undefined,
    historical: (entry.historical ?? definition.historical) as boolean | undefined,
    objectVersion: isSha256(entry.objectVersion) ? entry.objectVersion : undefined,
    published: true,
    publicationStatus: 'published',
    listed: entry.listed !== false && entry.listed !== 0,
    featured: !!entry.featured,
    sortOrder: clamp(Number(entry.sortOrder) || 0, -1000, 1000),
    availability: restriction(entry.availability) ?? 'free',
    tools,
    defaults: normalizeModelSettings(definition, {}, tools),
  };
}

/** Only files whose digest the application already knows may be downloaded. */
function libraryResource(value: unknown): LibraryResource[] {
  const { path, sha256, bytes, url } = asRecord(value);
  const file = resourceFiles.get(path as string);
  const known = file && file.sha256 === sha256 && file.bytes === bytes && url === RESOURCES + sha256;
  return known ? [{ ...file, url }] : [];
}

const milliseconds = (value: unknown) => (isFiniteNumber(value) ? value : 0);

/** Reads what a server or the device says about the library; throws when it cannot be relied on. */
export function readSnapshot(value: unknown, origin: string): LibrarySnapshot {
  const reply = asRecord(value);
  const { version, items, resources } = reply;
  if (
    reply.schemaVersion !== 1 ||
    !isSha256(version) ||
    !Array.isArray(items) ||
    items.length > MOST_ITEMS ||
    !Array.isArray(resources)
  ) {
    throw new Error('La bibliothèque reçue est invalide.');
  }
  const published = new Map<string, LibraryItem>();
  for (const entry of items.map(asRecord)) {
    const definition = definitions.get(entry.id as string);
    if (!definition) continue;
    if (published.has(definition.id)) throw new Error('La bibliothèque contient un objet dupliqué.');
    published.set(definition.id, libraryItem(definition, entry, origin));
  }
  return {
    schemaVersion: 1,
    version,
    registryVersion: reply.registryVersion,
    generatedAt: milliseconds(reply.generatedAt),
    cachedAt: milliseconds(reply.cachedAt),
    collections: OBJECT_COLLECTIONS,
    items: [...published.values()],
    resources: resources.flatMap(libraryResource),
  };
}

/** Most objects have all of their tools, and those of the card models are long. */
const narrowedTools = ({ id, tools }: LibraryItem) =>
  tools === definitionTools(definitions.get(id)!) ? undefined : tools;

/** The form in which a snapshot is stored: what the definitions do not know themselves. */
export const compactSnapshot = (snapshot: LibrarySnapshot) => ({
  schemaVersion: snapshot.schemaVersion,
  version: snapshot.version,
  registryVersion: snapshot.registryVersion,
  generatedAt: snapshot.generatedAt,
  cachedAt: snapshot.cachedAt,
  resources: snapshot.resources,
  items: snapshot.items.map((item) => ({
    id: item.id,
    name: item.name,
    description: item.description,
    thumbnail: item.thumbnail,
    selectable: item.selectable,
    historical: item.historical,
    objectVersion: item.objectVersion,
    listed: item.listed,
    featured: item.featured,
    sortOrder: item.sortOrder,
    availability: item.availability,
    tools: narrowedTools(item),
  })),
});

/** One row for each object that this version knows; what the server does not mention is withdrawn. */
export function publicationRows(snapshot: LibrarySnapshot): PublicationRow[] {
  const published = new Map(snapshot.items.map((item) => [item.id, item]));
  return [...definitions.values()].map(({ id, productId }) => {
    const item = published.get(id);
    if (!item) return { id, listed: false, published: false, availability: 'removed', productId };
    const { availability, featured, sortOrder } = item;
    return {
      id,
      listed: item.listed !== false,
      published: true,
      availability,
      featured,
      sortOrder,
      productId,
    };
  });
}
