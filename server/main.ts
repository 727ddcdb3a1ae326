import { existsSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { mailerOf } from './accounts/mail';
import { createGameServer } from './app';
import { throwawayFolder } from './core/data-folder';
import { logError } from './core/log';
import { StartError } from './core/start-error';
import { OBJECT_FILES } from './files/object-files';
import { registerObjectLibrary } from './files/object-library';
import { markPage, originInNetwork } from './files/page-mark';
import { registerPages } from './files/pages';
import { greeting, originOf } from './greeting';
import { businessPartners } from './outside';
import { readSettings } from './settings';
import { createSocket } from './socket';

const root = join(import.meta.dirname, '..');
const pages = join(root, 'dist');
const development = process.argv.includes('--dev');

/** By this status systemd knows that trying again would change nothing. */
const WRONG_SETTINGS = 78;

let isReady = false;
// Whatever fails without having been foreseen ends a start, but not everybody's tables.
process.on('uncaughtException', (error) => {
  if (error instanceof StartError) {
    console.error(error.message);
    process.exit(WRONG_SETTINGS);
  }
  logError(isReady ? 'Something has failed in the background' : 'The server cannot start', error);
  if (!isReady) process.exit(1);
});
// What the log has no room for is lost, and nothing else.
for (const output of [process.stdout, process.stderr]) output.on('error', () => {});
// What players confide to the server is nobody else's on this machine.
process.umask(0o077);

// `npm start`, by which one tries the game, opens the trial payment where nobody has named another one.
if (process.argv.includes('--trial')) process.env.KORVANE_PAYMENTS ||= 'trial';
if (development) process.env.KORVANE_DATA ||= throwawayFolder(join(root, 'data/development'));
const settings = readSettings(process.env);
const server = createSocket(settings.certificate);
const { data, contact, voices } = settings;
const game = createGameServer({
  ...{ data, pages, contact, voices },
  mail: mailerOf(settings.mail),
  ...(await businessPartners(settings)),
});
const { answer } = game;
/** Port 0 takes any free one. */
const port = () => (server.address() as AddressInfo).port;

// The prepared objects are built files, as the pages are.
if (existsSync(OBJECT_FILES)) registerObjectLibrary(game);

if (development) {
  const { developmentPages } = await import('./development');
  const mark = (page: string) => markPage(page, originInNetwork(originOf(settings, port())));
  const servePage = await developmentPages(server, root, mark);
  server.on('request', (request, response) => {
    if (/^\/(v1\/|health$)/.test(request.url ?? '')) answer(request, response);
    else servePage(request, response);
  });
} else {
  if (existsSync(pages)) registerPages(game, pages);
  else console.warn('The pages are not built yet: npm run build makes them.');
  server.on('request', answer);
}

server.on('error', (error: NodeJS.ErrnoException) => {
  const reasons: Record<string, string> = {
    EADDRINUSE: `Port ${settings.port} is already in use: PORT chooses another one, like PORT=8081.`,
    EADDRNOTAVAIL: `This machine has no address ${settings.address}: KORVANE_ADDRESS names one of its own.`,
    EACCES: `This user may not listen on port ${settings.port}: PORT chooses another one, like PORT=8080.`,
  };
  console.error(reasons[error.code ?? ''] ?? error.message);
  process.exit(1);
});
/**
 * So many connections may wait to be let in. Node lets in one each time it looks who has come, and whoever finds no place
 * there stands outside for seconds.
 */
const CONNECTIONS_WAITING = 4096;
server.listen({ port: settings.port, host: settings.address, backlog: CONNECTIONS_WAITING }, () => {
  isReady = true;
  console.log(greeting(settings, port()));
});

function stop(): void {
  try {
    game.close();
  } catch (error) {
    // A full disk, for one, keeps no server from ending.
    logError('The last moment could not be saved', error);
  }
  process.exit(0);
}
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, stop);
// A signal to npm ends its shell, which doesn't pass it on.
if (process.env.npm_lifecycle_event) {
  const { ppid } = process;
  setInterval(() => process.ppid !== ppid && stop(), 500).unref();
}
