import { type ZodType, z } from 'zod';

/** The comments leave empty lines behind, so that the lines keep their numbers. */
export const withoutComments = (text: string) => text.replace(/^[^\S\n]*\/\/.*$/gm, '');

/** Entries that an earlier version of the server may have accepted: those of them that still count. */
export function readWhatCounts<S extends ZodType>(entry: S, text: string): z.output<S>[] {
  try {
    const written = z.array(z.unknown()).parse(JSON.parse(withoutComments(text)));
    return written.flatMap((item) => entry.safeParse(item).data ?? []);
  } catch {
    return [];
  }
}

/** The entries of a list, or an error that says in one line where the first mistake is, and what is wrong there. */
export function readList<S extends ZodType>(entry: S, text: string): z.output<S>[] {
  const json = withoutComments(text);
  const written = parse(json);
  const { data, error } = z.array(entry).safeParse(written);
  if (error) {
    const [{ path, message }, ...others] = error.issues as [z.core.$ZodIssue, ...z.core.$ZodIssue[]];
    const field = path.findLast((key) => typeof key === 'string');
    const more = others.length ? ` (and ${others.length} more)` : '';
    throw mistake(lineOf(json, path), `${field ? `"${field}": ` : ''}${message}${more}`);
  }
  const known = new Set<unknown>();
  for (const [index, { id }] of (written as { id?: unknown }[]).entries()) {
    if (id !== undefined && known.has(id))
      throw mistake(lineOf(json, [index]), `another entry has the id "${id}"`);
    known.add(id);
  }
  return data;
}

const mistake = (line: number, what: string) => new Error(`Line ${line}: ${what}`);

function parse(json: string): unknown {
  try {
    return JSON.parse(json);
  } catch (error) {
    // The place that the error names, if any, is no line, and the text that it quotes has several.
    const what = (error as Error).message.replace(/( in JSON at position|, (\.\.\.)?"|, ").*/s, '');
    throw mistake(lineOfMistake(json), what);
  }
}

/** The first line up to which the text can't go on as JSON any more. */
function lineOfMistake(json: string): number {
  const lines = json.split('\n');
  const isSound = (count: number) => {
    const beginning = lines.slice(0, count).join('\n');
    try {
      JSON.parse(beginning);
      return true;
    } catch (error) {
      const { message } = error as Error;
      return message.includes('end of JSON') || message.endsWith(`position ${beginning.length}`);
    }
  };
  let [sound, broken] = [0, lines.length];
  while (broken - sound > 1) {
    const middle = Math.floor((sound + broken) / 2);
    if (isSound(middle)) sound = middle;
    else broken = middle;
  }
  return broken;
}

const TOKEN = /"(?:\\.|[^"\\])*"|[[\]{}:,]|[^\s[\]{}:,"]+/g;

/** The line on which the value at this path begins, or the innermost value around it when there is none. */
function lineOf(json: string, path: PropertyKey[]): number {
  let begin = 0;
  /** The keys and numbers that lead to the present place; a key that is still to come is missing. */
  const place: (string | number | undefined)[] = [];
  for (const { 0: token, index } of json.matchAll(TOKEN)) {
    const last = place.length - 1;
    if (token === ']' || token === '}') place.pop();
    else if (token === ',') place[last] = typeof place[last] === 'number' ? place[last] + 1 : undefined;
    else if (token === ':') continue;
    else if (last >= 0 && place[last] === undefined) place[last] = JSON.parse(token);
    else {
      if (place.every((key, depth) => key === path[depth])) begin = index;
      if (token === '[') place.push(0);
      if (token === '{') place.push(undefined);
    }
  }
  return json.slice(0, begin).split('\n').length;
}
