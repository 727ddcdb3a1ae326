const offsets = new WeakMap<object, number>();

/**
 * How far the local clock is ahead of the server's. It is taken once, when a record arrives: taken again later,
 * every countdown of that record would start anew.
 */
export function clockOffset(record: { serverTime?: number }): number {
  const known = offsets.get(record);
  if (known !== undefined) return known;
  const offset = record.serverTime ? Date.now() - record.serverTime : 0;
  offsets.set(record, offset);
  return offset;
}
