/** Cards, and events that have happened, never change; a game holds hundreds of them. */
const isSettled = (value: unknown) =>
  typeof value === 'object' && value !== null && ('rank' in value || 'kind' in value);

/** A copy of all that a move may change in a game; robots try hundreds of moves on copies of one game. */
export function copy<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return (isSettled(value[0]) ? value.slice() : value.map(copy)) as T;
  const record: Record<string, unknown> = {};
  for (const key of Object.keys(value)) record[key] = copy((value as Record<string, unknown>)[key]);
  return record as T;
}
