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
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { promisify } from 'node:util';
import { expect, it, onTestFinished, vi } from 'vitest';

const SCRIPT = join(import.meta.dirname, 'exchange.sh');
/** Where no other test takes the port between two versions. */
const HOST = '127.0.0.2';
const LOG = 'lib/korvane/korvane.sqlite-wal';

/**
 * Each version is a folder with the number of its database's steps; a broken one ends after it has changed the data.
 * The database says how many steps it has, and what was played: each request but one is a move. Whoever opens it merges
 * its log, which a killed server has left.
 */
const SERVER = `
  import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
  import { createServer } from 'node:http';
  const file = process.argv[2] + '/korvane.sqlite';
  const steps = readFileSync('steps', 'utf8');
  let [done, games] = existsSync(file) ? readFileSync(file, 'utf8').split(' ') : ['0', ''];
  if (done > steps) process.exit(78);
  if (existsSync(file + '-wal')) games += readFileSync(file + '-wal', 'utf8');
  // In its place and without ever being empty, as databases are written.
  const save = () => writeFileSync(file, steps + ' ' + games, { flag: existsSync(file) ? 'r+' : 'w' });
  save();
  rmSync(file + '-wal', { force: true });
  if (existsSync('broken')) process.exit(1);
  createServer(({ url }, answer) => {
    if (url !== '/health') games += url.slice(1);
    save();
    answer.end();
  }).listen(process.argv[3], '${HOST}');`;

const FAKES = {
  systemctl: `
    # It bears the name of this script until it has become the server.
    is_running() { grep -qsE 'server|systemctl' "/proc/$(cat pid)/cmdline"; } 2> /dev/null
    case $1$3 in
      start)
        mkdir -p lib/korvane
        is_running || { (cd opt/korvane 2> /dev/null && exec node server.mjs "$OLDPWD/lib/korvane" "$PORT" &> /dev/null) & echo $! > pid; } ;;
      stop) while is_running; do kill "$(cat pid)"; sleep 0.02; done ;;
      *WorkingDirectory) echo "$PWD/opt/korvane" ;;
      *EnvironmentFiles) echo "$PWD/korvane.env (ignore_errors=no)" ;;
      *ActiveState) is_running && echo active || echo failed ;;
      *) echo 0 ;;
    esac`,
  journalctl: 'echo It says why',
  // It would wait for whatever else the machine writes.
  sync: ':',
  // The data have a disk of their own, as many hosts set it up.
  mv: `
    cd "$OLDPWD"
    [[ " $* " != *" $data "* || ! -e $data/korvane.sqlite ]] || { echo "$data: Device or resource busy" >&2; exit 1; }
    [ ! -e "$2/busy" ] || exit 1
    PATH=\${PATH#*:} exec mv "$@"`,
  npm: `
    cd "$OLDPWD"
    case "$*" in
      'run build') mkdir -p dist/bundle && touch "dist/bundle/$(cat name)" ;;
      'run --silent fit '*)
        [ ! -e "$4/korvane.sqlite-wal" ] || { cat "$4/korvane.sqlite-wal" >> "$4/korvane.sqlite"; rm "$4/korvane.sqlite-wal"; }
        known=$(cat steps) done=$(cut -d ' ' -f 1 "$4/korvane.sqlite") || exit 1
        [ "$known" = "$done" ] && echo same || { [ "$known" -gt "$done" ] && echo older || echo newer; } ;;
      'run --silent backup '*) mkdir "$4" && cp -r "$KORVANE_DATA"/{korvane.sqlite,published} "$4" ;;
    esac`,
};

/**
 * Ends the script before one of its commands after the server has stopped, as a power cut does; what it removes is
 * gone by half then.
 */
const endBefore = (command: number) => `
  [[ $0 != */exchange.sh ]] || set -T
  halve() { for path; do command rm -f "$path"/{steps,korvane.sqlite}; done; }
  trap '
    [[ $BASH_COMMAND != "systemctl stop"* ]] || commands=\${commands:-0}
    [[ ! $commands || $BASH_COMMAND != @(mv|ln|cp|rm|start|answers)* ]] || (( ++commands != ${command} )) || {
      [[ $BASH_COMMAND != "rm -rf"* ]] || eval "halve \${BASH_COMMAND#rm -rf}"
      kill -9 $$
    }
  ' DEBUG`;

async function freePort(): Promise<number> {
  const server = createServer().listen(0, HOST);
  await new Promise((resolve) => server.once('listening', resolve));
  const { port } = server.address() as AddressInfo;
  await new Promise((resolve) => server.close(resolve));
  return port;
}

/** A machine on which the version "one" is in use, in tiny folders. */
async function openMachine() {
  const root = mkdtempSync(join(tmpdir(), 'korvane échange '));
  const port = String(await freePort());
  const at = (...path: string[]) => join(root, ...path);
  const write = (path: string, text: string) => {
    mkdirSync(dirname(at(path)), { recursive: true });
    writeFileSync(at(path), text);
  };
  const read = (path: string) => readFileSync(at(path), 'utf8');
  for (const [name, script] of Object.entries(FAKES)) {
    write(`bin/${name}`, `#!/bin/bash\ndata="${at('lib/korvane')}"\ncd "${root}"\n${script}\n`);
    chmodSync(at('bin', name), 0o755);
  }
  const env = { PATH: `${at('bin')}:${process.env.PATH}`, PORT: port, BASH_ENV: at('bash') };
  const systemctl = (word: string) => execFileSync('systemctl', [word, 'korvane'], { env });
  onTestFinished(() => {
    systemctl('stop');
    rmSync(root, { recursive: true });
  });
  const configure = (more = '') =>
    write(
      'korvane.env',
      `KORVANE_ADDRESS=${HOST}\nPORT=1\nPORT=${port} \nKORVANE_DATA = "${at('lib/korvane')}"\n${more}`,
    );
  configure();

  const put = (folder: string, name: string, steps = 1) => {
    write(`opt/${folder}/name`, name);
    write(`opt/${folder}/steps`, String(steps));
    write(`opt/${folder}/server.mjs`, SERVER);
    mkdirSync(at('opt', folder, 'server/deploy'), { recursive: true });
    cpSync(SCRIPT, at('opt', folder, 'server/deploy/exchange.sh'));
  };
  const save = (folder: string, games: string, steps = 1) => {
    write(`${folder}/korvane.sqlite`, `${steps} ${games}`);
    write(`${folder}/published/offers`, games);
  };
  put('korvane', 'one');
  write('opt/korvane/dist/bundle/one', '');
  save('lib/korvane', 'a');
  /** What was played in each folder of data: their names without the time. */
  const played = () =>
    readdirSync(at('lib'), { recursive: true, encoding: 'utf8' })
      .filter((path) => path.endsWith('/korvane.sqlite'))
      .map((path) => `${dirname(path).replace(/-\d.*/, '')} ${read(join('lib', path)).split(' ')[1]}`)
      .sort();
  return {
    ...{ at, write, read, put, save, configure, systemctl, played },
    /** Runs the script that stands in this folder. */
    exchange: (folder: string, ...args: string[]) =>
      promisify(execFile)(at('opt', folder, 'server/deploy/exchange.sh'), args, { env }),
    /** Runs a line that the script has printed. */
    paste: (line: string) => promisify(execFile)('bash', ['-c', line], { env }),
    /** The server may only just begin. */
    play: (move: string) => vi.waitFor(() => fetch(`http://${HOST}:${port}/${move}`), 60_000),
    /** Whether the service answers after the machine has started anew. */
    opens: async () => {
      systemctl('stop');
      systemctl('start');
      const state = () =>
        execFileSync('systemctl', ['show', 'korvane', '--property=ActiveState'], { env, encoding: 'utf8' });
      for (;;) {
        if (await fetch(`http://${HOST}:${port}/health`).catch(() => undefined)) return true;
        if (state().trim() === 'failed') return false;
      }
    },
    versions: () => readdirSync(at('opt')).map((folder) => `${folder} ${read(`opt/${folder}/name`)}`),
  };
}

it('exchanges versions and data for ever, and goes back by itself', async () => {
  const { at, write, read, put, save, exchange, paste, play, versions, played } = await openMachine();
  let former = 'one';
  for (const name of ['two', 'three', 'four']) {
    put('korvane-new', name);
    await exchange('korvane-new');
    expect(versions()).toEqual([`korvane ${name}`, `korvane-before ${former}`]);
    expect(readdirSync(at('opt/korvane/dist/bundle')), 'parts of open pages').toContain(former);
    former = name;
  }
  expect(played()).toEqual(['korvane a']);

  // It changes the database and fails: the former version finds it as it was.
  put('korvane-new', 'broken', 2);
  write('opt/korvane-new/broken', '');
  await expect(exchange('korvane-new')).rejects.toThrow('everything is as it was before');
  await play('b');
  expect(versions()).toEqual(['korvane four', 'korvane-before three', 'korvane-new broken']);
  expect(played()).toEqual(['korvane ab', 'korvane/failed a']);

  rmSync(at('opt/korvane-new'), { recursive: true });
  for (const [name, steps] of [
    ['five', 2],
    ['six', 3],
  ] as const) {
    put('korvane-new', name, steps);
    await exchange('korvane-new');
    await play('c');
  }
  expect(played(), 'the copy of one update is enough').toEqual([
    'korvane abcc',
    'korvane/before-update abc',
    'korvane/failed a',
  ]);

  for (const games of ['x', 'y']) {
    save('backup', games, 3);
    await exchange('korvane', at('backup'));
    expect(read('lib/korvane/published/offers')).toBe(games);
  }
  expect(played()).toEqual([
    'korvane y',
    'korvane/before-restore abcc',
    'korvane/before-restore x',
    'korvane/before-update abc',
    'korvane/failed a',
  ]);

  // The former version can't read these data, and says which ones it can, the latest first.
  save('lib/korvane/before-restore-2026', 'old');
  utimesSync(at('lib/korvane/before-restore-2026/korvane.sqlite'), 0, 0);
  const refusal: string = await exchange('korvane-before').catch(({ stderr }) => stderr);
  const offers = refusal.trim().split('\n').slice(1);
  expect(offers).toEqual(
    ['before-update', 'before-restore-2026'].map((name) => expect.stringContaining(name)),
  );
  await paste(offers[0]!);
  expect(versions()).toEqual(['korvane five', 'korvane-before six']);
  expect(played()[0]).toBe('korvane abc');
});

it('loses nothing that was played, wherever it and the machine end', async () => {
  /** A new version that changes the data of a backup is cut off. People play on, until the version in use fails. */
  const endsBefore = async (command: number) => {
    const { at, write, put, save, exchange, play, systemctl, played } = await openMachine();
    systemctl('start');
    await play('b');
    write(LOG, 'l');
    put('korvane-new', 'two', 2);
    save('backup', 'x');
    write('bash', endBefore(command));
    const { signal } = await exchange('korvane-new', at('backup')).catch((error) => error);
    write('bash', '');

    systemctl('stop');
    systemctl('start');
    // Between two moves there is no version to start.
    if (existsSync(at('opt/korvane'))) {
      await play('c');
      write('opt/korvane/broken', '');
      systemctl('stop');
    }
    const [inUse] = played();
    rmSync(at('opt/korvane-new'), { recursive: true, force: true });
    put('korvane-new', 'three', 3);
    await exchange('korvane-new');
    expect(played()[0], `cut off before command ${command}`).toBe(inUse);
    expect(inUse).toMatch(signal ? /^korvane (abl|x)c?$/ : /^korvane xc$/);
    expect(played().join()).toContain(' abl');
    return !!signal;
  };
  const commands = Array.from({ length: 16 }, (_, index) => index + 1);
  const cutOff = await Promise.all(commands.map(endsBefore));
  expect(cutOff.filter(Boolean).length, 'places at which it was cut off').toBeGreaterThan(10);
  expect(cutOff.at(-1), 'the last command was reached').toBe(false);
});

it('starts nothing that would lose something, and goes on from what earlier forms of it have left', async () => {
  const { at, write, put, save, configure, exchange, versions, played } = await openMachine();
  put('korvane-new', 'two');

  await expect(exchange('korvane')).rejects.toThrow('This version is in use');
  write('opt/korvane/payments.js', '');
  configure('KORVANE_PAYMENTS=./payments.js\n');
  await expect(exchange('korvane-new')).rejects.toThrow('payments.js out of the program');
  expect(existsSync(at('pid')), 'a service that was touched').toBe(false);
  configure();

  // Neither can a version that has a disk of its own take the place.
  write('opt/korvane-new/busy', '');
  await expect(exchange('korvane-new')).rejects.toThrow('everything is as it was before');
  expect(versions()).toEqual(['korvane one', 'korvane-new two']);
  rmSync(at('opt/korvane-new/busy'));

  // The version in use fails, and with a backup as well: what its last moves left in the log comes back too.
  write('opt/korvane/broken', '');
  write(LOG, 'l');
  save('backup', 'x');
  await expect(exchange('korvane', at('backup'))).rejects.toThrow('everything is as it was before');
  expect(played()[0]).toBe('korvane al');
  rmSync(at('lib/korvane'), { recursive: true });
  save('lib/korvane', 'a');

  renameSync(at('opt/korvane'), at('opt/korvane-leaving'));
  renameSync(at('lib/korvane'), at('lib/korvane-leaving'));
  mkdirSync(at('lib/korvane'));
  await exchange('korvane-new');
  expect(versions()).toEqual(['korvane two', 'korvane-before one']);
  expect(played()).toEqual(['korvane a']);

  // A week ago one was cut off while it waited for the answer, and the version in use has begun to fail.
  put('korvane-leaving', 'one');
  save('lib/korvane-leaving', 'old');
  write('opt/korvane/broken', '');
  put('korvane-new', 'three', 2);
  await exchange('korvane-new');
  expect(versions()).toEqual(['korvane three', 'korvane-before two']);
  expect(played()).toEqual(['korvane a', 'korvane-leaving old', 'korvane/before-update a']);
});

/** What is done to a machine on which "two" has come after "one" and changed the data, and more than its commands. */
const CUT_OFF: [string, commands: number, folder: string, data?: string][] = [
  ['a version that fails', 31, 'korvane-new'],
  ['the way back to the former version and its data', 17, 'korvane-before', 'before-update'],
];
it.each(CUT_OFF)('opens again after %s was cut off anywhere', async (_, commands, folder, data) => {
  const endsBefore = async (command: number) => {
    const { at, write, put, exchange, paste, play, opens, versions, played } = await openMachine();
    put('korvane-new', 'two', 2);
    await exchange('korvane-new');
    await play('b');
    put('korvane-new', 'three', 3);
    write('opt/korvane-new/broken', '');
    const order = readdirSync(at('lib/korvane')).filter((name) => data && name.startsWith(data));
    const run = () =>
      exchange(folder, ...order.map((name) => at('lib/korvane', name))).catch((error) => error);
    write('bash', endBefore(command));
    const { signal } = await run();
    write('bash', '');

    const place = `cut off before command ${command}`;
    expect(versions().join(), place).toMatch(/one.*two|two.*one/);
    if (!(await opens())) {
      const { stderr } = await (existsSync(at('opt', folder))
        ? run()
        : exchange('korvane-before').catch((error) => error));
      const [way] = /.*before-update.*/.exec(stderr) ?? [];
      if (way) await paste(way);
      expect(await opens(), place).toBe(true);
    }
    expect(played().join(), place).toContain(' ab');
    return signal;
  };
  const ends = await Promise.all(Array.from({ length: commands }, (_, index) => endsBefore(index + 1)));
  expect(ends.at(-1), 'the last command was reached').toBeFalsy();
});
