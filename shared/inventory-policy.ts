import type { Availability } from './object-registry';
import { asList, asRecord, isText } from './values';

/** What an account was granted or refused by hand, over what everybody gets. */
export interface InventoryScope {
  server: string;
  userId: string;
  revision: number;
  overrides: InventoryOverride[];
}

export interface InventoryOverride {
  objectId: string;
  state: 'granted' | 'revoked';
}

/** The fields of a server answer that carry a scope. */
export interface InventoryReply {
  inventoryOverrides?: unknown;
  inventoryRevision?: unknown;
}

export const inventoryRevision = (revision: unknown): number => Number(revision) || 0;

const isOverride = (row: unknown): row is InventoryOverride => {
  const { objectId, state } = asRecord(row);
  return isText(objectId) && (state === 'granted' || state === 'revoked');
};

export function inventoryScope(reply: InventoryReply, server: string, userId: string): InventoryScope {
  const rows = asList(reply.inventoryOverrides);
  return {
    server,
    userId,
    revision: inventoryRevision(reply.inventoryRevision),
    overrides: rows.filter(isOverride).map(({ objectId, state }) => ({ objectId, state })),
  };
}

/** Answers may overtake each other: the higher revision wins. */
export function latestInventoryScope(
  reply: InventoryReply,
  held: InventoryScope | null | undefined,
  server: string,
  userId: string,
): InventoryScope {
  const received = inventoryScope(reply, server, userId);
  const newer = held?.server === server && held.userId === userId && held.revision > received.revision;
  return newer ? held : received;
}

/** Overrides never bring back what the server blocked or withdrew for everybody. */
export function effectiveInventoryItems<Row extends { id: string; availability: Availability }>(
  rows: Row[],
  scope: InventoryScope | null | undefined,
  server: string,
  userId: string | undefined,
): Row[] {
  if (scope?.server !== server || scope.userId !== userId) return rows;
  // The scope comes out of the save, and a broken one would keep the page from starting.
  const overrides = asList(scope.overrides).filter(isOverride);
  if (!overrides.length) return rows;
  const states = new Map(overrides.map((override) => [override.objectId, override.state]));
  return rows.map((row) => {
    const state = states.get(row.id);
    if (!state || row.availability === 'blocked' || row.availability === 'removed') return row;
    return { ...row, availability: state === 'granted' ? 'free' : 'blocked' };
  });
}
