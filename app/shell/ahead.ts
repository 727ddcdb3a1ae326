import { firstScreen, isLineSpared, isWorkerPossible } from '../core/ahead';
import { native } from '../core/native';
import { downloadTablePictures } from '../play/pictures';

/** A worker that can't be installed must not keep the music away for ever. */
const PATIENCE = 30_000;

/**
 * Brings the code of the other screens into the browser's cache without running it, so that they also open without a
 * connection. They are small: on a slow line one after the other would take many times longer than all at once.
 */
async function downloadScreens(): Promise<void> {
  const files: string[] = await (await fetch('ahead.json')).json();
  await Promise.all(files.map(async (file) => (await fetch(file, { priority: 'low' })).arrayBuffer()));
}

/**
 * What the player is likely to need comes once the first screen stands: first what a game shows, then the other
 * screens. Where there is a service worker, it is the one that fetches and keeps them.
 */
export async function fetchAhead(): Promise<void> {
  await firstScreen();
  if (native || isLineSpared()) return;
  if (isWorkerPossible()) {
    const patience = new Promise((resolve) => setTimeout(resolve, PATIENCE));
    await Promise.race([navigator.serviceWorker.ready, patience]);
    return;
  }
  await downloadTablePictures();
  await downloadScreens();
}
