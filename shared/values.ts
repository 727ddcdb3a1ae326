// For values that come from outside: an old save, a server, another player.

export type UnknownRecord = Record<string, unknown>;

export const isRecord = (value: unknown): value is UnknownRecord =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const asRecord = (value: unknown): UnknownRecord => (isRecord(value) ? value : {});

export const asList = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);

export const isText = (value: unknown): value is string => typeof value === 'string';

export const isFiniteNumber = (value: unknown): value is number =>
  typeof value === 'number' && Number.isFinite(value);

export const clamp = (value: number, min: number, max: number): number => Math.min(max, Math.max(min, value));

/** The number within its range, or the fallback when it is no finite number. */
export const bounded = (value: unknown, min: number, max: number, fallback: number): number =>
  isFiniteNumber(value) ? clamp(value, min, max) : fallback;

export const isSha256 = (value: unknown): value is string => isText(value) && /^[0-9a-f]{64}$/.test(value);
