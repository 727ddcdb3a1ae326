import type { Availability } from './object-registry';

export const COSMETIC_AVAILABILITY: readonly Availability[] = ['free', 'premium', 'blocked', 'removed'];

const PREFIX = '@catalog:';

/**
 * What a player may use, as one flat list of texts: the products bought, and one token for each item that
 * the server publishes a rule for.
 */
export type RightsList = readonly string[];

export interface CosmeticRule {
  availability: string;
  productId: string;
}

export const catalogTokens = (
  rows: readonly { id: string; availability: string; productId?: string }[],
): string[] => rows.map((row) => `${PREFIX}${row.id}:${row.availability}:${row.productId || ''}`);

/** What the server says about the item, if it says anything. */
export function publishedRule(id: string, rights: RightsList): CosmeticRule | undefined {
  const token = rights.find((right) => right.startsWith(`${PREFIX}${id}:`));
  if (!token) return undefined;
  const [, , availability = '', productId = ''] = token.split(':');
  return { availability, productId };
}

/** An item that no token names is free. */
export const cosmeticRule = (id: string, rights: RightsList = []): CosmeticRule =>
  publishedRule(id, rights) ?? { availability: 'free', productId: '' };

export function cosmeticUsable(id: string, rights: RightsList = [], productId = ''): boolean {
  const rule = cosmeticRule(id, rights);
  return (
    rule.availability === 'free' ||
    (rule.availability === 'premium' && rights.includes(rule.productId || productId))
  );
}
