import { html, type Markup } from '../../shared/markup';
import { hub } from '../core/hub';
import { state } from '../core/state';
import { header } from '../kit/index';
import { pageName } from './frame-routes';

export type Screen = () => Markup;

interface Download {
  start(): Promise<unknown>;
  screen?: Screen;
  failed?: boolean;
}

const downloads = new Map<string, Download>();

/**
 * A screen that few players open, or not at once: its code comes after the first render. Until then its page
 * is quiet, and it is drawn by itself as soon as the code is there.
 */
export function later(route: string, load: () => Promise<Screen>): Screen {
  const download: Download = {
    start: () =>
      load().then(
        (screen) => {
          download.screen = screen;
        },
        () => {
          download.failed = true;
        },
      ),
  };
  downloads.set(route, download);
  return () => download.screen?.() ?? waiting(route, download);
}

/** The page of this route is not the real one yet: the render that brings it opens the route anew. */
export const isArriving = (route: string): boolean => {
  const download = downloads.get(route);
  return Boolean(download && !download.screen);
};

function waiting(route: string, download: Download): Markup {
  if (download.failed) {
    // The next drawing of the page tries again.
    download.failed = false;
    return html`${header(pageName(route), 'Cette page n’a pas pu être chargée. Vérifiez la connexion, puis réessayez.')}<button type="button" class="btn" data-route="${route}">Réessayer</button>`;
  }
  void download.start().then(() => state.route === route && hub.render());
  return html`<p class="muted" role="status" aria-busy="true">Un instant…</p>`;
}

/** Fetches the remaining screens while nothing else happens, so that they also open without a connection. */
export async function downloadScreens(): Promise<void> {
  for (const download of downloads.values()) if (!download.screen) await download.start();
}
