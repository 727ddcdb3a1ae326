// Copies what a server keeps while it runs, into a folder from which another one can start: npm run backup FOLDER
import { cpSync, existsSync, mkdirSync, renameSync, rmSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { saveStore } from '../server/core/database';
import { dataFolder } from '../server/settings';

const data = dataFolder(process.env);
const [target] = process.argv.slice(2);
// It holds as much about the players as the data themselves.
process.umask(0o077);
try {
  if (!target) throw new Error('Name a new folder for the backup: npm run backup /var/backups/korvane-1');
  const folder = resolve(target);
  if (existsSync(folder)) throw new Error(`${folder} exists already: each backup takes a new folder.`);
  // What breaks off halfway must not look like a backup.
  const unfinished = `${folder}.unfinished`;
  rmSync(unfinished, { recursive: true, force: true });
  mkdirSync(unfinished, { recursive: true });
  saveStore(data, unfinished);
  cpSync(join(data, 'published'), join(unfinished, 'published'), { recursive: true });
  renameSync(unfinished, folder);
  console.log(`The data of ${data} are saved in ${folder}`);
} catch (error) {
  console.error((error as Error).message);
  process.exitCode = 1;
}
