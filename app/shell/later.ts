import { html, type Markup } from '../../shared/markup';
import { downloaded, OutdatedError } from '../core/downloaded';
import { hub } from '../core/hub';
import { state } from '../core/state';
import { button, header } from '../kit/index';
import { pageName } from './frame-routes';

export type Screen = () => Markup;

interface Download {
  start(): Promise<void>;
  screen?: Screen;
  failure?: Error;
}

const downloads = new Map<string, Download>();

/**
 * A screen that few players open, or not at once: its code comes after the first render. Until then its page
 * is quiet, and it is drawn by itself as soon as the code is there.
 */
export function later(route: string, load: () => Promise<Screen>): Screen {
  let arrival: Promise<void> | undefined;
  const download: Download = {
    start() {
      delete download.failure;
      arrival ??= downloaded(load())
        .then(
          (screen) => void (download.screen = screen),
          (error) => void (download.failure = error),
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
  const { failure } = download;
  if (!failure) {
    void download.start();
    return html`<p class="muted" role="status">Un instant…</p>`;
  }
  const say = (sentence: string, way: string, action: string) =>
    html`<div class="stack">${header(pageName(route), sentence)}<div>${button(way, action, { icon: 'refresh' })}</div></div>`;
  if (failure instanceof OutdatedError) return say(failure.message, 'Rouvrir la page', 'reopen');
  // The next drawing tries again.
  delete download.failure;
  const sentence = 'Cette page n’a pas pu être chargée. Vérifiez la connexion, puis réessayez.';
  return say(sentence, 'Réessayer', route);
}
