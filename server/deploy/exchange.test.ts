import { execFile, execFileSync } from 'node:child_process';
import {
  chmodSync,
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { promisify } from 'node:util';
import { expect, it, onTestFinished } from 'vitest';

const SCRIPT = join(import.meta.dirname, 'exchange.sh');
/** Where no other test takes the port between two versions. */
const HOST = '127.0.0.2';

/** Each version is a folder with the number of its database's steps; a broken one ends after it has changed the data. */
const SERVER = `
  import { copyFileSync, existsSync } from 'node:fs';
  import { createServer } from 'node:http';
  copyFileSync('steps', process.argv[2] + '/steps');
  if (existsSync('broken')) process.exit(1);
  createServer((_, answer) => answer.end()).listen(process.argv[3], '${HOST}');`;

const FAKES = {
  systemctl: `
    # It bears the name of this script until it has become the server.
    is_running() { grep -qsE 'server|systemctl' "/proc/$(cat pid)/cmdline"; } 2> /dev/null
    case $1$3 in
      start) is_running || { (cd opt/korvane && exec node server.mjs "$OLDPWD/lib/korvane" "$PORT" &> /dev/null) & echo $! > pid; } ;;
      stop) while is_running; do kill "$(cat pid)"; sleep 0.02; done ;;
      *WorkingDirectory) echo "$PWD/opt/korvane" ;;
      *EnvironmentFiles) echo "$PWD/korvane.env (ignore_errors=no)" ;;
      *ActiveState) is_running && echo active || echo failed ;;
      *) echo 0 ;;
    esac`,
  journalctl: 'echo It says why',
  npm: `
    cd "$OLDPWD"
    case "$*" in
      'run build') mkdir -p dist/bundle && touch "dist/bundle/$(cat name)" ;;
      'run --silent fit '*)
        known=$(cat steps) done=$(cat "$4/steps") || exit 1
        [ "$known" = "$done" ] && echo same || { [ "$known" -gt "$done" ] && echo older || echo newer; } ;;
    esac`,
};

async function freePort(): Promise<number> {
  const server = createServer().listen(0, HOST);
  await new Promise((resolve) => server.once('listening', resolve));
  const { port } = server.address() as AddressInfo;
  await new Promise((resolve) => server.close(resolve));
  return port;
}

/** A machine on which the version "one" is in use, in tiny folders. */
async function openMachine() {
  const root = mkdtempSync(join(tmpdir(), 'korvane-exchange-'));
  const port = String(await freePort());
  const at = (...path: string[]) => join(root, ...path);
  const write = (path: string, text: string) => {
    mkdirSync(dirname(at(path)), { recursive: true });
    writeFileSync(at(path), text);
  };
  const read = (path: string) => readFileSync(at(path), 'utf8');
  for (const [name, script] of Object.entries(FAKES)) {
    write(`bin/${name}`, `#!/bin/bash\ncd "${root}"\n${script}\n`);
    chmodSync(at('bin', name), 0o755);
  }
  const env = { PATH: `${at('bin')}:${process.env.PATH}`, PORT: port };
  onTestFinished(() => {
    execFileSync('systemctl', ['stop', 'korvane'], { env });
    rmSync(root, { recursive: true });
  });
  const configure = (more = '') =>
    write(
      'korvane.env',
      `KORVANE_ADDRESS=${HOST}\nPORT=${port}\nKORVANE_DATA="${at('lib/korvane')}"\n${more}`,
    );
  configure();

  const put = (folder: string, name: string, steps = 1) => {
    write(`opt/${folder}/name`, name);
    write(`opt/${folder}/steps`, String(steps));
    write(`opt/${folder}/server.mjs`, SERVER);
    mkdirSync(at('opt', folder, 'server/deploy'), { recursive: true });
    cpSync(SCRIPT, at('opt', folder, 'server/deploy/exchange.sh'));
  };
  put('korvane', 'one');
  write('opt/korvane/dist/bundle/one', '');
  write('lib/korvane/games', 'a');
  write('lib/korvane/steps', '1');
  return {
    ...{ at, write, read, put, configure },
    /** Runs the script that stands in this folder. */
    exchange: (folder: string, ...args: string[]) =>
      promisify(execFile)(at('opt', folder, 'server/deploy/exchange.sh'), args, { env }),
    /** The versions and the data, each folder with what stands in it. */
    stands: () => {
      const versions = readdirSync(at('opt')).map((folder) => `${folder} ${read(`opt/${folder}/name`)}`);
      const data = readdirSync(at('lib')).map((folder) => `${folder} ${read(`lib/${folder}/games`)}`);
      return [versions.join(', '), data.join(', ')];
    },
  };
}

it('exchanges versions and data for ever, and goes back by itself', async () => {
  const { at, write, read, put, exchange, stands } = await openMachine();
  let former = 'one';
  for (const name of ['two', 'three', 'four']) {
    put('korvane-new', name);
    await exchange('korvane-new');
    expect(stands()).toEqual([`korvane ${name}, korvane-before ${former}`, 'korvane a']);
    expect(readdirSync(at('opt/korvane/dist/bundle')), 'parts of open pages').toContain(former);
    former = name;
  }

  // It changes the database and fails: the former version finds it as it was.
  put('korvane-new', 'broken', 2);
  write('opt/korvane-new/broken', '');
  await expect(exchange('korvane-new')).rejects.toThrow('everything is as it was before');
  expect(stands()[0]).toBe('korvane four, korvane-before three, korvane-failed broken');
  expect(read('lib/korvane/steps')).toBe('1');
  put('korvane-new', 'five', 2);
  await exchange('korvane-new');
  expect(stands()).toEqual(['korvane five, korvane-before four', 'korvane a, korvane-before a']);

  former = 'a';
  for (const games of ['b', 'c']) {
    write('backup/games', games);
    write('backup/steps', '1');
    await exchange('korvane', at('backup'));
    expect(stands()[1]).toBe(`korvane ${games}, korvane-before ${former}`);
    former = games;
  }

  await expect(exchange('korvane-before')).rejects.toThrow('A newer version has changed the data');
  await exchange('korvane-before', at('backup'));
  expect(stands()[0]).toBe('korvane four, korvane-before five');
});

it('brings a broken-off exchange to an end, and starts none that would lose something', async () => {
  const { at, write, put, configure, exchange, stands } = await openMachine();
  put('korvane-new', 'two');

  await expect(exchange('korvane')).rejects.toThrow('This version is in use');
  write('opt/korvane/payments.js', '');
  configure('KORVANE_PAYMENTS=./payments.js\n');
  await expect(exchange('korvane-new')).rejects.toThrow('payments.js out of the program');
  expect(existsSync(at('pid')), 'a service that was touched').toBe(false);
  configure();

  renameSync(at('opt/korvane'), at('opt/korvane-leaving'));
  await exchange('korvane-new');
  expect(stands()).toEqual(['korvane two, korvane-before one', 'korvane a']);
});
