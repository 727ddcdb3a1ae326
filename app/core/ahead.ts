import { isLoopbackHost } from './origins';

/** Not every browser tells, and the type definitions know nothing of it. */
interface Line {
  saveData?: boolean;
  effectiveType?: string;
}

/** The player pays for every byte, or waits for it: nothing is fetched before it is needed. */
export function isLineSpared(): boolean {
  const { saveData, effectiveType = '4g' } = (navigator as { connection?: Line }).connection ?? {};
  return saveData === true || effectiveType !== '4g';
}

/** Whether a service worker can keep the game on this device. */
export const isWorkerPossible = (): boolean =>
  Boolean(navigator.serviceWorker) && location.protocol === 'https:' && !isLoopbackHost(location.hostname);

/** A picture that never comes must not hold up all the rest. */
const PATIENCE = 5000;

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

async function shown(): Promise<void> {
  if (document.readyState !== 'complete')
    await new Promise((loaded) => addEventListener('load', loaded, { once: true }));
  await document.fonts.ready;
}

async function stands(): Promise<void> {
  await Promise.race([shown(), pause(PATIENCE)]);
  if ('requestIdleCallback' in globalThis)
    await new Promise((resolve) => requestIdleCallback(resolve, { timeout: PATIENCE }));
  else await pause(200);
}

let standing: Promise<void> | undefined;

/** Resolves when the first screen stands with its pictures and fonts, and the page has nothing else to do. */
export const firstScreen = (): Promise<void> => {
  standing ??= stands();
  return standing;
};
