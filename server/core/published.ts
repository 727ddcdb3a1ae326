import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { type ZodType, z } from 'zod';
import { logError } from './log';
import type { Timers } from './timers';

const LOOK_EVERY = 2000;

interface PublishedList<S extends ZodType> {
  /** Explains the file to whoever writes it: it becomes the comment at its top. */
  about: string;
  entry: S;
  /** What an empty data folder starts with. */
  first?: z.input<S>[];
}

/**
 * What the people who run this server publish: one list a file, in the folder `published` of the data folder.
 * A file is JSON in which lines that start with // are comments. It is read again when it changes; a file with
 * a mistake is refused as a whole, the log says why, and what it said before still holds, also after a restart. The
 * same goes for a file that was deleted: it comes back.
 */
export interface Published {
  /** The returned function tells what the file says now. */
  list<S extends ZodType>(name: string, list: PublishedList<S>): () => z.output<S>[];
  close(): void;
}

const MOMENT = /^(\d{4})-(\d\d?)-(\d\d?)(?:[ T](\d\d?:\d\d(?::\d\d(?:\.\d+)?)?)(Z|[+-]\d\d:\d\d)?)?$/;

/** Nothing for a day that no calendar has: the language would take the 31st of February for the 3rd of March. */
function momentOf(text: string): number | undefined {
  const [, year, month = '', day = '', time = '00:00', zone = ''] = MOMENT.exec(text) ?? [];
  const date = `${year}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`;
  const moment = Date.parse(`${date}T${time.replace(/^\d:/, '0$&')}${zone}`);
  const isReal = new Date(`${date}T00:00Z`).getUTCDate() === Number(day);
  return isReal && !Number.isNaN(moment) ? moment : undefined;
}

/** A moment as people write it, in the time of the server's machine. */
export const writtenMoment = z.string().transform((text, context) => {
  const moment = momentOf(text.trim());
  if (moment !== undefined) return moment;
  context.addIssue(`"${text}" is no moment like "2027-01-31 18:00"`);
  return z.NEVER;
});

/** People name an entry with a word; players' pages know it by 32 hexadecimal characters. */
export const publicId = (word: string) => createHash('sha256').update(word).digest('hex').slice(0, 32);

/** A text for players; JSON has no line breaks of its own, so a longer one is a list of lines. */
export const writtenText = z
  .union([z.string(), z.array(z.string())])
  .transform((text) => (typeof text === 'string' ? text : text.join('\n')).trim());

function readJson(text: string): unknown {
  // The comments leave empty lines behind, so that the lines keep their numbers.
  const json = text.replace(/^[^\S\n]*\/\/.*$/gm, '');
  try {
    return JSON.parse(json);
  } catch (error) {
    const { message } = error as SyntaxError;
    const place = /position (\d+)/.exec(message);
    if (!place) throw error;
    throw new Error(`Line ${json.slice(0, Number(place[1])).split('\n').length}: ${message}`);
  }
}

function readEntries<S extends ZodType>(entry: S, text: string): z.output<S>[] {
  const result = z.array(entry).safeParse(readJson(text));
  if (!result.success) throw new Error(z.prettifyError(result.error));
  const ids = result.data.flatMap((item) => (item as { id?: string }).id ?? []);
  const repeated = ids.find((id, index) => ids.indexOf(id) !== index);
  if (repeated !== undefined) throw new Error(`two entries have the id "${repeated}"`);
  return result.data;
}

const commented = (text: string) => text.trim().replace(/^/gm, '// ').replace(/ +$/gm, '');

/** All players' pages are sent what stands here. */
const MOST_BYTES = 2 * 1024 * 1024;

/** The text of a file, or what keeps it from being one; nothing when there is no file. */
function readText(file: string): string | Error | undefined {
  const size = statSync(file, { throwIfNoEntry: false })?.size;
  if (size === undefined) return undefined;
  if (size > MOST_BYTES) return new Error('It has more than 2 MB');
  try {
    // A mark at the beginning says how the text is encoded, and is no part of it.
    const text = new TextDecoder().decode(readFileSync(file));
    const line = text.slice(0, text.indexOf('\uFFFD')).split('\n').length;
    return text.includes('\uFFFD')
      ? new Error(`Line ${line} is not in UTF-8: save the file in that encoding`)
      : text;
  } catch (error) {
    return error as Error;
  }
}

/** A file is written by some programs as another one that takes its place: only one that stays away is missing. */
const LOOKS_WITHOUT_FILE = 2;

export function openPublished(data: string, timers: Timers): Published {
  const isStored = data !== ':memory:';
  const folder = join(data, 'published');
  const accepted = join(folder, '.accepted');
  const looks: (() => void)[] = [];

  const lookAgain = () => {
    for (const look of looks) look();
    callOff = timers.after(LOOK_EVERY, lookAgain);
  };
  let callOff = isStored ? timers.after(LOOK_EVERY, lookAgain) : () => {};

  return {
    list: <S extends ZodType>(name: string, { about, entry, first = [] }: PublishedList<S>) => {
      if (!isStored) {
        const entries = z.array(entry).parse(first);
        return () => entries;
      }
      const file = join(folder, `${name}.jsonc`);
      const copy = join(accepted, `${name}.jsonc`);
      const former = readIfThere(copy);
      /** What holds, as it was written. */
      let held = former ?? `${commented(about)}\n${JSON.stringify(first, null, 2)}\n`;
      const isUnread = former === undefined && existsSync(file);
      let entries = isUnread ? [] : lastAccepted(held, entry);
      let seen: string | undefined;
      let complaint = '';
      let missed = 0;

      const accept = (text: string) => {
        const accepting = readEntries(entry, text);
        writeInto(copy, text);
        entries = accepting;
        held = text;
        complaint = '';
      };
      const refuse = ({ message }: Error) => {
        // What it lacks may come later, so a refused file is read again; that is no reason to repeat oneself.
        if (message !== complaint)
          logError(`${file} is refused; what it said before still holds.\n${message}`);
        complaint = message;
      };
      const look = () => {
        const text = readText(file);
        missed = text === undefined ? missed + 1 : 0;
        try {
          if (missed === LOOKS_WITHOUT_FILE) {
            // Who is banned and what is sold never hangs on a file that has got lost.
            writeInto(file, held);
            logError(`${file} was missing, and says again what it said before. An empty list is written [].`);
          }
          if (text === undefined || (text === seen && !complaint)) return;
          if (text instanceof Error) throw text;
          seen = text;
          accept(text);
        } catch (error) {
          refuse(error as Error);
        }
      };

      if (!existsSync(file)) writeInto(file, held);
      look();
      looks.push(look);
      return () => entries;
    },
    close: () => callOff(),
  };
}

/** What a server that may be running holds now, for a look from outside. */
export const readPublished = (data: string): Published => ({
  list: (name, { entry }) => {
    const entries = lastAccepted(readIfThere(join(data, 'published', '.accepted', `${name}.jsonc`)), entry);
    return () => entries;
  },
  close: () => {},
});

function writeInto(file: string, text: string): void {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, text);
}

function readIfThere(file: string): string | undefined {
  try {
    return readFileSync(file, 'utf8');
  } catch {
    return undefined;
  }
}

/**
 * An earlier version of the server may have accepted what this one refuses. The other entries hold all the same: nobody's
 * ban and no object's price ends with an update.
 */
function lastAccepted<S extends ZodType>(text: string | undefined, entry: S): z.output<S>[] {
  try {
    const written = z.array(z.unknown()).parse(readJson(text ?? '[]'));
    return written.flatMap((item) => entry.safeParse(item).data ?? []);
  } catch {
    return [];
  }
}
