import { asRecord, isRecord, isText, type UnknownRecord } from '../../shared/values';

const same = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

/** What hasn't got an id is never changed, only added and taken away. */
function nameOf(entry: unknown): string {
  const { id } = asRecord(entry);
  return isText(id) ? id : JSON.stringify(entry);
}

const byName = (list: unknown) =>
  Object.fromEntries((Array.isArray(list) ? list : []).map((entry) => [nameOf(entry), entry]));

/**
 * Puts together what two have made of something that they once shared: everything that either has added, changed or
 * taken away since, one named thing at a time. Where both have changed the same thing, `mine` stands, and `clash` is
 * called.
 */
export function merge<Value>(base: unknown, mine: Value, theirs: Value, clash = () => {}): Value {
  if (same(theirs, base) || same(theirs, mine)) return mine;
  if (same(mine, base)) return theirs;
  if (isRecord(mine) && isRecord(theirs)) return mergeRecords(asRecord(base), mine, theirs, clash) as Value;
  if (Array.isArray(mine) && Array.isArray(theirs)) return mergeLists(base, mine, theirs, clash) as Value;
  clash();
  return mine;
}

function mergeRecords(
  base: UnknownRecord,
  mine: UnknownRecord,
  theirs: UnknownRecord,
  clash?: () => void,
): UnknownRecord {
  const keys = Object.keys({ ...theirs, ...mine });
  const merged = keys.map((key) => [key, merge(base[key], mine[key], theirs[key], clash)]);
  return Object.fromEntries(merged.filter(([, value]) => value !== undefined));
}

/** What was added here stays beside the same neighbour as before. */
function mergeLists(base: unknown, mine: unknown[], theirs: unknown[], clash?: () => void): unknown[] {
  const entries = mergeRecords(byName(base), byName(mine), byName(theirs), clash);
  const order = theirs.map(nameOf);
  mine.map(nameOf).forEach((name, place, names) => {
    if (!order.includes(name)) order.splice(order.indexOf(names[place - 1]!) + 1, 0, name);
  });
  return [...new Set(order)].filter((name) => name in entries).map((name) => entries[name]);
}

/** `mine` as it stands, and beside it what has been added to `theirs` since both were `base`. */
export function withAdditions(
  base: readonly unknown[],
  mine: readonly unknown[],
  theirs: readonly unknown[],
) {
  const known = new Set([...base, ...mine].map(nameOf));
  return [...mine, ...theirs.filter((entry) => !known.has(nameOf(entry)))];
}

/** The list without this entry, whatever has been put before it meanwhile. */
export function without(list: readonly unknown[], entry: unknown): unknown[] {
  const place = list.findIndex((other) => same(other, entry));
  return list.filter((_, other) => other !== place);
}
