import { html, type Markup } from '../../shared/markup';
import { hub } from '../core/hub';
import { state } from '../core/state';
import { button, header } from '../kit/index';
import { pageName } from './frame-routes';

export type Screen = () => Markup;

interface Download {
  start(): Promise<void>;
  screen?: Screen;
  failed: boolean;
}

const downloads = new Map<string, Download>();

/**
 * A screen that few players open, or not at once: its code comes after the first render. Until then its page
 * is quiet, and it is drawn by itself as soon as the code is there.
 */
export function later(route: string, load: () => Promise<Screen>): Screen {
  let arrival: Promise<void> | undefined;
  const download: Download = {
    failed: false,
    start() {
      download.failed = false;
      arrival ??= load()
        .then(
          (screen) => void (download.screen = screen),
          () => void (download.failed = true),
        )
        .then(() => {
          arrival = undefined;
          if (state.page.route === route) hub.render();
        });
      return arrival;
    },
  };
  downloads.set(route, download);
  return () => download.screen?.() ?? waiting(route, download);
}

/** The page of this route is not the real one yet; the render that brings it opens the route anew. */
export const isArriving = (route: string): boolean => downloads.has(route) && !downloads.get(route)!.screen;

function waiting(route: string, download: Download): Markup {
  if (!download.failed) {
    void download.start();
    return html`<p class="muted" role="status">Un instant…</p>`;
  }
  // The next drawing tries again.
  download.failed = false;
  const sentence = 'Cette page n’a pas pu être chargée. Vérifiez la connexion, puis réessayez.';
  return html`${header(pageName(route), sentence)}${button('Réessayer', route, { icon: 'refresh' })}`;
}
