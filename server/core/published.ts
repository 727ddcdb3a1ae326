import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { type ZodType, z } from 'zod';
import { logError, logEvent } from './log';
import { lacksZone, OWN_ZONE } from './moments';
import type { Timers } from './timers';
import { readList, readWhatCounts, withoutComments } from './written-list';

const LOOK_EVERY = 2000;
/** The folder that keeps what was accepted last, and beside it what is wrong with the file since. */
const ACCEPTED = '.accepted';
const COMPLAINT = '.refused.txt';

interface PublishedList<S extends ZodType> {
  /** Explains the file to whoever writes it: it becomes the comment at its top. */
  about: string;
  entry: S;
  /** What an empty data folder starts with. */
  first?: z.input<S>[];
  /** The entries name other files, which may come later: until they are there, the list is read again and again. */
  namesFiles?: boolean;
  /**
   * Called with what holds, at the start and before each change; several times with the same, should a disk be full.
   * What it returns is said to whoever has written the file. What it throws keeps the file from being accepted.
   */
  follow?(entries: z.output<S>[]): string | undefined;
}

/**
 * What the people who run this server publish: one list a file, in the folder `published` of the data folder.
 * A file is JSON in which lines that start with // are comments. It is read again when it changes; a file with
 * a mistake is refused as a whole, and what it said before still holds, also after a restart. The log has a line for each
 * changed file: how many entries hold now, or what is wrong. A file that was deleted comes back.
 */
export interface Published {
  /** The returned function tells what the file says now. */
  list<S extends ZodType>(name: string, list: PublishedList<S>): () => z.output<S>[];
  close(): void;
}

/** Works something out once, for as long as it is asked of the same. */
function latest<From, Made>(make: (from: From) => Made): (from: From) => Made {
  let held: { from: From; made: Made } | undefined;
  return (from) => {
    if (held?.from !== from) held = { from, made: make(from) };
    return held.made;
  };
}

/** Works out what follows from a list, once for each change of it. */
export function derived<From, Made>(list: () => From, make: (from: From) => Made): () => Made {
  const made = latest(make);
  return () => made(list());
}

/** People name an entry with a word; players' pages know it by 32 hexadecimal characters. */
export const publicId = (word: string) => createHash('sha256').update(word).digest('hex').slice(0, 32);

/** A text for players; JSON has no line breaks of its own, so a longer one is a list of lines. */
export const writtenText = z
  .union([z.string(), z.array(z.string())])
  .transform((text) => (typeof text === 'string' ? text : text.join('\n')).trim());

const commented = (text: string) => text.trim().replace(/^/gm, '// ').replace(/ +$/gm, '');

/** All players' pages are sent what stands here. */
const MOST_BYTES = 2 * 1024 * 1024;

/** Within one tick of its clock a file may change without a trace: for so long it is looked into again. */
const FRESH = 1000;

/** Says of a file whether it has changed; nothing when there is none. */
function versionOf(file: string): string | undefined {
  const found = statSync(file, { throwIfNoEntry: false });
  if (!found) return undefined;
  const { ino, size, ctimeMs } = found;
  return [ino, size, ctimeMs, Date.now() - ctimeMs < FRESH && performance.now()].join(' ');
}

/** The text of a file, or what keeps it from being one; nothing when there is no file. */
function readText(file: string): string | Error | undefined {
  const size = statSync(file, { throwIfNoEntry: false })?.size;
  if (size === undefined) return undefined;
  if (size > MOST_BYTES) return new Error('It has more than 2 MB');
  // A mark at the beginning says how the text is encoded, and is no part of it.
  const text = new TextDecoder().decode(readFileSync(file));
  const line = text.slice(0, text.indexOf('\uFFFD')).split('\n').length;
  return text.includes('\uFFFD')
    ? new Error(`Line ${line} is not in UTF-8: save the file in that encoding`)
    : text;
}

/** A file is written by some programs as another one that takes its place: only one that stays away is missing. */
const LOOKS_WITHOUT_FILE = 2;

export function openPublished(data: string, timers: Timers): Published {
  const isStored = data !== ':memory:';
  const folder = join(data, 'published');
  const looks: (() => void)[] = [];

  const lookAgain = () => {
    for (const look of looks) look();
    callOff = timers.after(LOOK_EVERY, lookAgain);
  };
  let callOff = isStored ? timers.after(LOOK_EVERY, lookAgain) : () => {};

  return {
    list: <S extends ZodType>(name: string, options: PublishedList<S>) => {
      const { about, entry, first = [], namesFiles, follow = () => undefined } = options;
      if (!isStored) {
        const entries = z.array(entry).parse(first);
        follow(entries);
        return () => entries;
      }
      const file = join(folder, `${name}.jsonc`);
      const copy = join(folder, ACCEPTED, `${name}.jsonc`);
      const complaint = join(folder, ACCEPTED, `${name}${COMPLAINT}`);
      const former = readIfThere(copy);
      /** What holds, as it was written. */
      let held = former ?? `${commented(about)}\n${JSON.stringify(first, null, 2)}\n`;
      const isUnread = former === undefined && existsSync(file);
      let entries = isUnread ? [] : readWhatCounts(entry, held);
      const textOf = latest((version?: string) => (version === undefined ? undefined : readText(file)));
      const read = (text: string) => {
        try {
          return readList(entry, text);
        } catch (error) {
          return error as Error;
        }
      };
      const readOnce = latest(read);
      let seen: string | undefined;
      let refused = '';
      let missed = 0;

      const accept = (text: string) => {
        const accepting = namesFiles ? read(text) : readOnce(text);
        if (accepting instanceof Error) throw accepting;
        const remark = follow(accepting);
        writeInto(copy, text);
        rmSync(complaint, { force: true });
        if (text !== held || refused)
          logEvent(`${file} holds now: ${inWords(accepting.length, text, remark)}`);
        entries = accepting;
        held = text;
        refused = '';
      };
      const refuse = ({ message }: Error, version: string) => {
        // What it lacks may come later, so a refused list is tried again; that is no reason to repeat oneself.
        const what = `${version} ${message}`;
        if (what === refused) return;
        refused = what;
        const sentence = `${file} is refused, and what it said before still holds. ${message}`;
        logError(sentence);
        try {
          writeInto(complaint, sentence);
        } catch {
          // A full disk, for one, may be why the file is refused.
        }
      };
      const look = () => {
        let text: string | Error | undefined;
        try {
          text = textOf(versionOf(file));
          missed = text === undefined ? missed + 1 : 0;
          if (missed === LOOKS_WITHOUT_FILE) {
            // Who is banned and what is sold never hangs on a file that has got lost.
            writeInto(file, held);
            logError(`${file} was missing, and says again what it said before. An empty list is written [].`);
          }
          if (text === undefined || (text === seen && !refused)) return;
          if (text instanceof Error) throw text;
          seen = text;
          accept(text);
        } catch (error) {
          refuse(error as Error, typeof text === 'string' ? text : changedAt(file));
        }
      };

      try {
        follow(entries);
      } catch (error) {
        // It holds already, and keeps no server from starting.
        logError(`Something is wrong with what ${file} said before`, error);
      }
      if (!existsSync(file)) writeInto(file, held);
      look();
      looks.push(look);
      return () => entries;
    },
    close: () => callOff(),
  };
}

/** What the server says of a file that it has accepted. */
function inWords(count: number, text: string, remark: string | undefined): string {
  const entries = count === 1 ? '1 entry' : `${count} entries`;
  const zone = lacksZone(withoutComments(text))
    ? `. Times without a zone are read in that of the server, ${OWN_ZONE}`
    : '';
  return `${entries}${remark ? `. ${remark}` : ''}${zone}.`;
}

/** Why published files are refused at present, for a look from outside at a server that may be running. */
export function refusedFiles(data: string): string[] {
  const accepted = join(data, 'published', ACCEPTED);
  if (!existsSync(accepted)) return [];
  const complaints = readdirSync(accepted).filter((name) => name.endsWith(COMPLAINT));
  return complaints.map((name) => readFileSync(join(accepted, name), 'utf8'));
}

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

function changedAt(file: string): string {
  try {
    return String(statSync(file).mtimeMs);
  } catch {
    return '';
  }
}
