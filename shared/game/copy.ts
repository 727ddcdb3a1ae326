/** A deep copy of plain records and lists; robots try hundreds of moves on copies of one game. */
export function copy<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return value.map(copy) as T;
  const record: Record<string, unknown> = {};
  for (const key of Object.keys(value)) record[key] = copy((value as Record<string, unknown>)[key]);
  return record as T;
}
