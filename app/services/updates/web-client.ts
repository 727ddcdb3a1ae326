import type { VersionFile } from '../../../shared/protocol/releases';
import { asRecord } from '../../../shared/values';
import { INTERFACE_VERSION } from '../../../shared/version';
import { isLineSpared, isWorkerPossible } from '../../core/ahead';
import { emit, on } from '../../core/events';
import { toast } from '../../core/toast';
import { isMessageShown, isPlaying } from './safe-moment';

const FIRST_CHECK = 1800;
const CHECK_EVERY = 60_000;
const TRY_EVERY = 3000;

const client = {
  worker: undefined as ServiceWorkerRegistration | undefined,
  isChecking: false,
  isReloading: false,
  /** Another version serves this page than the one that it runs. */
  isOutdated: false,
  /** The player waits for the new version, and is told when it can't come yet. */
  isAwaited: false,
  version: INTERFACE_VERSION,
};

const isSafe = () => window.kvCanApplyUpdate?.() === true && (client.isAwaited || !isMessageShown());
const report = (state: 'checking' | 'current' | 'ready' | 'offline') =>
  emit('korvane-web-update-state', { state, version: client.version });

function reload(): void {
  if (client.isReloading) return;
  client.isReloading = true;
  location.reload();
}

/** Lets the new version take over, as soon as nobody is disturbed by it. */
function proceed(): void {
  if (!isSafe()) return;
  const { waiting, installing } = client.worker ?? {};
  // Where no worker brings the version that the player has asked for, the server does.
  const isMissed = client.isAwaited && client.version !== INTERFACE_VERSION && !waiting && !installing;
  if (client.isOutdated || isMissed) reload();
  else waiting?.postMessage('SKIP_WAITING');
}

/** The player asks for the new version. It comes at once, or as soon as the moment is right. */
export function installWebUpdate(): void {
  client.isAwaited = true;
  proceed();
}

async function publishedVersion(): Promise<string> {
  const response = await fetch('version.json', { cache: 'no-store' });
  const { version } = (await response.json()) as VersionFile;
  if (!response.ok || !/^\d+\.\d+\.\d+$/.test(version)) throw new Error('This is no version');
  return version;
}

async function check(): Promise<void> {
  if (client.isChecking || document.hidden) return;
  client.isChecking = true;
  report('checking');
  try {
    client.version = await publishedVersion();
    await client.worker?.update().catch(() => {});
    report(client.version === INTERFACE_VERSION ? 'current' : 'ready');
    proceed();
  } catch {
    report('offline');
  } finally {
    client.isChecking = false;
  }
}

function followWorker(found: ServiceWorkerRegistration): void {
  client.worker = found;
  found.addEventListener('updatefound', () => {
    const { installing } = found;
    installing?.addEventListener('statechange', () => {
      if (installing.state !== 'installed' || !navigator.serviceWorker.controller) return;
      report('ready');
      proceed();
    });
  });
  found.update().catch(() => {});
}

function hearWorker({ data, ports }: MessageEvent): void {
  const { type } = asRecord(data);
  if (type === 'kv-update-query') ports[0]?.postMessage({ playing: isPlaying() });
  if (type === 'kv-update-postponed' && client.isAwaited) {
    client.isAwaited = false;
    toast('La mise à jour attend la fin de votre partie dans un autre onglet.');
  }
}

const VISITED_KEY = 'korvane.visited';

/** Whether somebody has been here before, as far as the browser remembers. */
function comesBack(): boolean {
  try {
    const before = localStorage.getItem(VISITED_KEY);
    localStorage.setItem(VISITED_KEY, 'true');
    return before !== null;
  } catch {
    return false;
  }
}

/** Whether the worker has brought the version that this page runs. Once it is at work, it has cleared away all others. */
async function isOwn(worker: ServiceWorker): Promise<boolean> {
  if (worker.state !== 'activated')
    await new Promise((changed) => worker.addEventListener('statechange', changed, { once: true }));
  const { src } = document.querySelector<HTMLScriptElement>('script[type=module][src]')!;
  return (await caches.match(src)) !== undefined;
}

function registerWorker(): void {
  const { serviceWorker } = navigator;
  // The worker brings the whole game onto the device: who pays for every byte may first have a look.
  if (!isWorkerPossible() || (!comesBack() && isLineSpared())) return;
  serviceWorker.addEventListener('controllerchange', async () => {
    client.isOutdated = !(await isOwn(serviceWorker.controller!));
    if (client.isOutdated) proceed();
  });
  serviceWorker.addEventListener('message', hearWorker);
  serviceWorker.register('sw.js', { updateViaCache: 'none' }).then(followWorker, () => {});
}

export function startWebUpdates(): void {
  registerWorker();
  on('korvane-check-update', check);
  on('korvane-outdated', () => {
    client.isOutdated = true;
  });
  setTimeout(check, FIRST_CHECK);
  setInterval(proceed, TRY_EVERY);
  setInterval(check, CHECK_EVERY);
  document.addEventListener('visibilitychange', () => {
    proceed();
    void check();
  });
}
