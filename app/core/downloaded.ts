import { emit } from './events';

/** The server has another version by now, and what this page would still need of its own went with the former one. */
export class OutdatedError extends Error {
  constructor() {
    super('Korvane a été mis à jour. Rouvrez la page pour continuer.');
  }
}

async function isReplaced(): Promise<boolean> {
  const script = document.querySelector('script[type="module"][src]')?.getAttribute('src');
  const served = await fetch(location.pathname, { cache: 'no-store' });
  return served.ok && Boolean(script) && !(await served.text()).includes(script!);
}

let looking: Promise<boolean> | undefined;

/** Finds out whether a part that did not come can't come any more. Those that fail together ask once. */
export function isOutdated(): Promise<boolean> {
  looking ??= isReplaced()
    .catch(() => false)
    .then((replaced) => {
      if (replaced) emit('korvane-outdated');
      else looking = undefined;
      return replaced;
    });
  return looking;
}

/** Code that comes late may not come at all, and what the browser says of that is not for players. */
export async function downloaded<Part>(part: Promise<Part>): Promise<Part> {
  try {
    return await part;
  } catch {
    if (await isOutdated()) throw new OutdatedError();
    throw new Error('Cet écran n’a pas pu s’ouvrir. Vérifiez la connexion, puis réessayez.');
  }
}
