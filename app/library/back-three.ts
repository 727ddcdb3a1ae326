/*
 * Loads one fixed revision of three.js by running its script, which leaves its namespace in the
 * global `THREE`. Callers share one promise while it loads, and the revision is checked before
 * anyone receives it.
 */
import scriptUrl from 'three/build/three.min.js?url';

interface ThreeNamespace {
  REVISION: string;
}
type Page = typeof globalThis & { THREE?: ThreeNamespace };

const REVISION = '128';

let loading: Promise<ThreeNamespace> | undefined;

function runScript(): Promise<void> {
  return new Promise((resolve, reject) => {
    const script = document.createElement('script');
    script.async = true;
    script.src = scriptUrl;
    script.onload = () => resolve();
    script.onerror = () => {
      script.remove();
      reject(new Error('Le moteur de texture local ne peut pas se charger.'));
    };
    document.head.append(script);
  });
}

async function load(page: Page): Promise<ThreeNamespace> {
  // The script overwrites the global, so the page's own build is kept and put back, even when the
  // check below fails.
  const earlier = page.THREE;
  await runScript();
  const loaded = page.THREE;
  if (earlier) page.THREE = earlier;
  if (loaded?.REVISION !== REVISION) throw new Error('Le moteur de texture local est indisponible.');
  return loaded;
}

/** The build that the object runtimes are made for. Another one that the page already has stays in its place. */
export async function loadBackThree(): Promise<ThreeNamespace> {
  const page: Page = globalThis;
  if (page.THREE?.REVISION === REVISION) return page.THREE;
  // A failure clears the promise, so the next call tries again.
  loading ??= load(page).catch((failure) => {
    loading = undefined;
    throw failure;
  });
  return loading;
}
