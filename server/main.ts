import { existsSync, readFileSync } from 'node:fs';
import { createServer, type RequestListener } from 'node:http';
import { createServer as createSecureServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { mailerOf } from './accounts/mail';
import { createGameServer } from './app';
import { listenerOf } from './core/http';
import { logError } from './core/log';
import { OBJECT_FILES } from './files/object-files';
import { registerObjectLibrary } from './files/object-library';
import { markPage, originInNetwork } from './files/page-mark';
import { registerPages } from './files/pages';
import { businessPartners } from './outside';

const root = join(import.meta.dirname, '..');
const port = Number(process.env.PORT || 8080);
const data = process.env.KORVANE_DATA || join(root, 'data');
const pages = join(root, 'dist');
const development = process.argv.includes('--dev');

let isReady = false;
// Whatever fails without having been foreseen ends a start, but not everybody's tables.
process.on('uncaughtException', (error) => {
  logError(isReady ? 'Something has failed in the background' : 'The server cannot start', error);
  if (!isReady) process.exit(1);
});
// What the log has no room for is lost, and nothing else.
for (const output of [process.stdout, process.stderr]) output.on('error', () => {});

const game = createGameServer({
  data,
  pages,
  mail: mailerOf(process.env, data),
  ...(await businessPartners()),
});
const { KORVANE_CERTIFICATE: certificate, KORVANE_CERTIFICATE_KEY: key } = process.env;
const isSecure = Boolean(certificate && key);
const server = isSecure
  ? createSecureServer({ cert: readFileSync(certificate!), key: readFileSync(key!) })
  : createServer();
const scheme = isSecure ? 'https' : 'http';
const answer = listenerOf(game.api);
/** Port 0 takes any free one. */
const address = () => `${scheme}://localhost:${(server.address() as AddressInfo).port}`;

/** In development Vite serves the page from its sources and reloads it; the game server answers the rest. */
async function developmentListener(): Promise<RequestListener> {
  const { createServer: createVite } = await import('vite');
  const transformIndexHtml = (page: string) => markPage(page, address());
  const vite = await createVite({
    root,
    server: { middlewareMode: true, hmr: { server } },
    plugins: [{ name: 'korvane-page-mark', transformIndexHtml }],
  });
  return (request, response) =>
    /^\/(v1\/|health$)/.test(request.url ?? '')
      ? void answer(request, response)
      : vite.middlewares(request, response);
}

// The prepared objects are built files, as the pages are.
if (existsSync(OBJECT_FILES)) registerObjectLibrary(game);

if (development) server.on('request', await developmentListener());
else {
  if (existsSync(pages)) registerPages(game, pages);
  else console.warn('The pages are not built yet: npm run build makes them.');
  server.on('request', answer);
}

// The page asks something every few seconds, and a new encrypted connection costs a player more than the question.
server.keepAliveTimeout = 75_000;

server.on('error', (error: NodeJS.ErrnoException) => {
  console.error(
    error.code === 'EADDRINUSE'
      ? `Port ${port} is already in use: choose another one with PORT=8081 npm start.`
      : error.message,
  );
  process.exit(1);
});
server.listen(port, () => {
  isReady = true;
  console.log(`Korvane is ready: ${address()}/`);
  const elsewhere = originInNetwork(address());
  if (elsewhere) console.log(`Phones on the same network open ${elsewhere}/`);
});

for (const signal of ['SIGINT', 'SIGTERM'] as const)
  process.on(signal, () => {
    game.close();
    process.exit(0);
  });
