import type { Availability } from './object-registry';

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

const isOverride = (row: Partial<InventoryOverride> | null): row is InventoryOverride =>
  typeof row?.objectId === 'string' && (row.state === 'granted' || row.state === 'revoked');

export function inventoryScope(reply: InventoryReply, server: string, userId: string): InventoryScope {
  const rows = Array.isArray(reply.inventoryOverrides) ? reply.inventoryOverrides : [];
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
  if (!scope?.overrides?.length || scope.server !== server || scope.userId !== userId) return rows;
  const states = new Map(scope.overrides.map((override) => [override.objectId, override.state]));
  return rows.map((row) => {
    const state = states.get(row.id);
    if (!state || row.availability === 'blocked' || row.availability === 'removed') return row;
    return { ...row, availability: state === 'granted' ? 'free' : 'blocked' };
  });
}
