import { asRecord } from '../shared/values';
import { ask, openPages } from './pages';

declare const self: ServiceWorkerGlobalScope;

/** Written in by the build: what tells this bundle from others, and the files that it needs without a connection, each with the start of its digest. */
declare const BUNDLE: { id: string; files: Record<string, string> };

const CACHE = `korvane-${BUNDLE.id}`;
/** The server's own ground, where an old answer is worse than none. */
const PASSED_ON = [
  '/admin',
  '/release-test/',
  '/v1/',
  '/site',
  '/downloads/',
  '/migration-status',
  '/mobile-release',
  '/app-updates/',
];
const HEALTH = '/health';
const isPassedOn = (path: string) => path === HEALTH || PASSED_ON.some((start) => path.startsWith(start));

/** Not every browser has it, and the types of the standard don't know it yet. */
interface RoutingEvent extends ExtendableEvent {
  addRoutes?(rules: { condition: { urlPattern: { pathname: string } }; source: 'network' }[]): Promise<void>;
}

/**
 * The page asks the server something every few seconds. Where the browser can send that past the worker, the worker
 * needn't be woken for it; a former one that is never at rest would also hold up the next.
 */
async function routePast(event: RoutingEvent): Promise<void> {
  const paths = [HEALTH, ...PASSED_ON.map((start) => `${start}*`)];
  await event.addRoutes?.(
    paths.map((pathname) => ({ condition: { urlPattern: { pathname } }, source: 'network' })),
  );
}

async function isSame(response: Response, digest: string): Promise<boolean> {
  const hash = new Uint8Array(await crypto.subtle.digest('SHA-256', await response.clone().arrayBuffer()));
  return Array.from(hash, (byte) => byte.toString(16).padStart(2, '0'))
    .join('')
    .startsWith(digest);
}

/**
 * Players pay for every byte: what the page has just loaded, and all that a new version has in common with the former
 * one, is taken from where it lies.
 */
async function received(file: string, digest: string, signal: AbortSignal): Promise<Response> {
  // The page that is just opening needs the line more.
  const priority = 'low';
  const held = (await caches.match(file)) ?? (await fetch(file, { cache: 'force-cache', priority, signal }));
  if (held.ok && (await isSame(held, digest))) return held;
  const response = await fetch(file, { cache: 'reload', priority, signal });
  if (!response.ok) throw new Error(`${file}: ${response.status}`);
  return response;
}

const ATTEMPTS = '/__attempts';
const MINUTE = 60_000;
const LONGEST_PAUSE = 6 * 60 * MINUTE;

/**
 * The browser begins anew whenever a page asks for the new version, which is every minute. Where it can't be had, the
 * pauses grow; a device on which there is no room even for this note downloads nothing at all.
 */
async function noteAttempt(cache: Cache): Promise<void> {
  const { failures = 0, at = 0 } = (await (await cache.match(ATTEMPTS))?.json()) ?? {};
  const pause = failures && Math.min(LONGEST_PAUSE, MINUTE * 2 ** (failures - 1));
  // A clock may have been set back meanwhile.
  if (Math.abs(Date.now() - at) < pause) throw new Error('The last attempt has failed a short time ago');
  await cache.put(ATTEMPTS, new Response(JSON.stringify({ failures: failures + 1, at: Date.now() })));
}

/** On a bad line it may take several attempts: each goes on where the last one was cut off. */
async function store(): Promise<void> {
  const cache = await caches.open(CACHE);
  await noteAttempt(cache);
  const room = new AbortController();
  const keepFile = async ([file, digest]: [string, string]) => {
    if (await cache.match(file)) return;
    const response = await received(file, digest, room.signal);
    await cache.put(file, response).catch((error) => {
      // Without room for this one there is none for the others, and nobody should pay for them.
      if (error.name === 'QuotaExceededError') room.abort();
      throw error;
    });
  };
  // A file that is missing keeps none of the others away.
  const results = await Promise.allSettled(Object.entries(BUNDLE.files).map(keepFile));
  for (const result of results) if (result.status === 'rejected') throw result.reason;
  await cache.delete(ATTEMPTS);
}

async function takeOver(): Promise<void> {
  for (const name of await caches.keys())
    if (name.startsWith('korvane-') && name !== CACHE) await caches.delete(name);
  await self.clients.claim();
}

/** So long a slow phone may take to wake a worker, and a woken one to come to rest, in milliseconds. */
const WAKING = 10_000;
const SETTLING = 300;

/**
 * A page that asks for the new version is ready for it, but somebody may be playing in another tab: there the former
 * version is still needed, with all that it may have to load. A page that sleeps answers nothing and is no hindrance.
 */
async function replaceFormer(asker: Client | null): Promise<void> {
  const answers = await Promise.all((await openPages()).map((page) => ask(page, 'kv-update-query')));
  if (answers.some(({ playing }) => playing === true)) {
    asker?.postMessage({ type: 'kv-update-postponed' });
    return;
  }
  replacement ??= takePlace().finally(() => {
    replacement = undefined;
  });
  await replacement;
}

/** Pages ask every few seconds. Whatever reaches the former worker once it was told to make room would keep it there. */
let replacement: Promise<void> | undefined;

async function takePlace(): Promise<void> {
  // Chromium tells the former worker only once to make room. One that is just being woken, as by the page at the end of
  // a game, may miss that, and would then stay for minutes.
  const { active } = self.registration;
  if (active) {
    await ask(active, 'kv-worker-query', WAKING);
    await new Promise((settled) => setTimeout(settled, SETTLING));
  }
  await self.skipWaiting();
}

const keep = (request: RequestInfo, response: Response): Promise<void> =>
  caches
    .open(CACHE)
    .then((cache) => cache.put(request, response))
    // Without room the file comes from the server the next time, too.
    .catch(() => {});

const stored = async (request: RequestInfo) =>
  (await caches.open(CACHE)).match(request, { ignoreSearch: true });

/** What a proxy says while the server behind it is away. */
const AWAY = [502, 503, 504];

/** From the server, or as it was stored when nobody is there. */
async function newest(request: Request, path: string): Promise<Response> {
  const response = await fetch(request).catch(() => undefined);
  if (response && !AWAY.includes(response.status)) return response;
  return (await stored(path)) ?? response ?? Response.error();
}

/** A frame shows its own page or nothing: the application inside itself would write over the player's save. */
async function frame({ request }: FetchEvent, path: string): Promise<Response> {
  const response = await newest(request, path);
  if (response.ok) await keep(path, response.clone());
  return response;
}

async function file(event: FetchEvent): Promise<Response> {
  const { request } = event;
  const known = await stored(request);
  if (known) return known;
  const response = await fetch(request);
  if (response.ok) event.waitUntil(keep(request, response.clone()));
  return response;
}

function answer(event: FetchEvent): void {
  const { method, cache, url, mode, destination } = event.request;
  const { origin, pathname } = new URL(url);
  if (method !== 'GET' || cache === 'no-store' || origin !== location.origin || isPassedOn(pathname)) {
    return;
  }
  if (mode !== 'navigate') event.respondWith(file(event));
  else
    event.respondWith(
      destination === 'document' ? newest(event.request, 'index.html') : frame(event, pathname),
    );
}

/** The application opens without a connection, and a new version takes the place of the former one as a whole. */
export function handleFiles(): void {
  self.addEventListener('install', (event) => {
    event.waitUntil(store());
    event.waitUntil(routePast(event));
  });
  self.addEventListener('activate', (event) => event.waitUntil(takeOver()));
  self.addEventListener('fetch', answer);
  self.addEventListener('message', (event) => {
    if (event.data === 'SKIP_WAITING') event.waitUntil(replaceFormer(event.source as Client | null));
    if (asRecord(event.data).type === 'kv-worker-query') event.ports[0]?.postMessage({});
  });
}
