import { createHash } from 'node:crypto';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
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
 * a mistake is refused as a whole, the log says why, and what it said before still holds, also after a restart.
 */
export interface Published {
  /** The returned function tells what the file says now. */
  list<S extends ZodType>(name: string, list: PublishedList<S>): () => z.output<S>[];
  close(): void;
}

/** A moment as people write it, in the time of the server's machine. */
export const writtenMoment = z
  .string()
  .refine((text) => !Number.isNaN(Date.parse(text)), 'This is no moment like "2027-01-31 18:00"')
  .transform((text) => Date.parse(text));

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

export function openPublished(data: string, timers: Timers): Published {
  const isStored = data !== ':memory:';
  const folder = join(data, 'published');
  const accepted = join(folder, '.accepted');
  if (isStored) mkdirSync(accepted, { recursive: true });
  const looks: (() => void)[] = [];

  const lookAgain = () => {
    for (const look of looks) look();
    callOff = timers.after(LOOK_EVERY, lookAgain);
  };
  let callOff = isStored ? timers.after(LOOK_EVERY, lookAgain) : () => {};

  return {
    list: <S extends ZodType>(name: string, { about, entry, first = [] }: PublishedList<S>) => {
      let entries = z.array(entry).parse(first);
      if (!isStored) return () => entries;
      const file = join(folder, `${name}.jsonc`);
      const copy = join(accepted, `${name}.jsonc`);
      let seen: string | undefined = '';

      const look = () => {
        const text = readIfThere(file);
        if (text === seen) return;
        seen = text;
        try {
          if (text === undefined) throw new Error('The file cannot be read');
          entries = readEntries(entry, text);
          writeFileSync(copy, text);
        } catch (error) {
          logError(`${file} is refused; what it said before still holds.\n${(error as Error).message}`);
        }
      };

      try {
        writeFileSync(file, `${commented(about)}\n${JSON.stringify(first, null, 2)}\n`, { flag: 'wx' });
      } catch (error) {
        if ((error as NodeJS.ErrnoException).code !== 'EEXIST') throw error;
        entries = lastAccepted(copy, entry);
      }
      look();
      looks.push(look);
      return () => entries;
    },
    close: () => callOff(),
  };
}

function readIfThere(file: string): string | undefined {
  try {
    return readFileSync(file, 'utf8');
  } catch {
    return undefined;
  }
}

function lastAccepted<S extends ZodType>(copy: string, entry: S): z.output<S>[] {
  try {
    return readEntries(entry, readFileSync(copy, 'utf8'));
  } catch {
    // There is none yet, or it dates from a version of the server that read other fields.
    return [];
  }
}
