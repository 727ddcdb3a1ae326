// Copies what a server keeps while it runs, into a folder from which another one can start:
//
//     npm run backup /var/backups/korvane-2027-01-31
//     npm run backup /var/backups/korvane-2027-01-31 14    and keeps the newest 14 of those whose names differ in digits
import {
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  renameSync,
  rmSync,
  statfsSync,
  statSync,
} from 'node:fs';
import { basename, dirname, join, resolve } from 'node:path';
import { checkStore, saveStore, sizeOfStore, storeFile } from '../server/core/database';
import { dataFolder } from '../server/settings';

const MEGABYTE = 1e6;
/** What the server itself needs until somebody looks, if it writes on the same disk: without room nobody can play. */
const ROOM_LEFT = 500 * MEGABYTE;

function requireRoom(data: string, parent: string): void {
  const { bavail, bsize } = statfsSync(parent);
  const [free, needed] = [bavail * bsize, sizeOfStore(data) + ROOM_LEFT];
  if (free >= needed) return;
  const [has, needs] = [free, needed].map((bytes) => `${Math.round(bytes / MEGABYTE)} MB`);
  throw new Error(
    `There is no room for a copy: ${parent} has ${has} left, and ${needs} are needed. Remove old ones.`,
  );
}

/** The folders beside this one whose names differ in digits alone, the latest first. */
function seriesOf(folder: string, ending = ''): string[] {
  const form = basename(folder).replace(/[^\w]/g, '\\$&').replace(/\d/g, '\\d');
  const madeAt = (path: string) => statSync(storeFile(path), { throwIfNoEntry: false })?.mtimeMs ?? 0;
  return readdirSync(dirname(folder))
    .filter((name) => new RegExp(`^${form}${ending}$`).test(name))
    .map((name) => join(dirname(folder), name))
    .sort((one, other) => madeAt(other) - madeAt(one));
}

/** Whether nobody writes this copy any more: its name ends with the process that does. */
function isAbandoned(unfinished: string): boolean {
  try {
    process.kill(Number(unfinished.split('.').pop()), 0);
    return false;
  } catch (error) {
    return (error as NodeJS.ErrnoException).code !== 'EPERM';
  }
}

const remove = (paths: string[]) => {
  for (const path of paths) rmSync(path, { recursive: true, force: true });
};

function backUp(data: string, folder: string, kept: number): void {
  if (existsSync(folder)) throw new Error(`${folder} exists already: each backup takes a new folder.`);
  mkdirSync(dirname(folder), { recursive: true });
  // What breaks off halfway must not look like a backup, nor keep the room that it took.
  const unfinished = `${folder}.unfinished.${process.pid}`;
  remove([unfinished, ...seriesOf(folder, '\\.unfinished(\\.\\d+)?').filter(isAbandoned)]);
  requireRoom(data, dirname(folder));
  let players: number;
  try {
    mkdirSync(unfinished);
    saveStore(data, unfinished);
    cpSync(join(data, 'published'), join(unfinished, 'published'), { recursive: true });
    players = checkStore(unfinished);
    renameSync(unfinished, folder);
  } finally {
    remove([unfinished]);
  }
  console.log(`The data of ${data} are saved in ${folder}. Players: ${players}`);
  // One that began later may be there already; this one is saved all the same.
  remove(
    seriesOf(folder)
      .filter((other) => other !== folder)
      .slice(kept - 1),
  );
}

const [target, kept = 'Infinity'] = process.argv.slice(2);
// It holds as much about the players as the data themselves.
process.umask(0o077);
try {
  if (!target) throw new Error('Name a new folder for the backup: npm run backup /var/backups/korvane-1');
  if (!(Number(kept) >= 1)) throw new Error(`"${kept}" is no number of backups to keep.`);
  backUp(dataFolder(process.env), resolve(target), Number(kept));
} catch (error) {
  console.error((error as Error).message);
  process.exitCode = 1;
}
