/*
 * Draws the full-screen button, keeps it in step with the browser and answers its clicks. What the
 * button shows is worked out afresh from the display helpers at each drawing and each sync; the
 * controller itself remembers only whether a request is open and whether it is done. Clicks arrive
 * through a listener on the document, so a button that is drawn again needs no binding. toggle
 * then either asks the browser or explains why it can't, and brings the buttons up to date.
 */
import { html, icon, type Markup, nothing } from '../../kit';
import { fill } from '../../kit/fill';
import {
  type Display,
  type DisplayMode,
  displayMode,
  type FullScreenHelp,
  helpFor,
  isFullScreen,
  isOffered,
  isSupported,
} from './display';

export interface FullScreenOptions {
  documentRef?: Document;
  windowRef?: Window;
  isNative?: () => boolean;
  /** Takes a French message. */
  notify?: (message: string) => void;
  /**
   * Takes the explanations in place of `notify`, which otherwise gets the matching sentence from
   * ADVICE.
   */
  showHelp?: (help: FullScreenHelp) => void;
}

const REFUSED = 'Le navigateur n’a pas autorisé le plein écran. Vous pouvez continuer la partie.';
const UNAVAILABLE =
  'Ce navigateur ne propose pas le plein écran pour cette page. Vous pouvez continuer la partie.';
/**
 * The `api` entry completes the Record: toggle explains only outside full screen, when the page is
 * installed or lacks support, and displayMode answers `api` in neither case.
 */
const ADVICE: Record<DisplayMode, string> = {
  standalone: 'Korvane est déjà ouvert en mode application.',
  ios: 'Pour ouvrir le jeu sans barre de navigateur, ajoutez Korvane à votre écran d’accueil depuis le menu Partager.',
  api: UNAVAILABLE,
  unsupported: UNAVAILABLE,
};

/** What the caller does with a message must not stop the toggle. */
function attempt(task: () => void): void {
  try {
    task();
  } catch {}
}

/** Puts the whole page in full screen and back, or explains why the browser can't. */
export function createGameFullscreenController({
  documentRef = document,
  windowRef = window,
  isNative = () => Boolean(windowRef.KorvaneNative),
  notify = () => {},
  showHelp,
}: FullScreenOptions = {}) {
  const display: Display = { document: documentRef, window: windowRef, isNative };
  // True from a request until the browser has answered it; the button is disabled meanwhile.
  let busy = false;
  let closed = false;

  const isVisible = () => !closed && isOffered(display);
  const supported = () => isVisible() && isSupported(display);

  function look() {
    const mode = displayMode(display);
    const isFull = isFullScreen(display);
    return {
      mode,
      label: label(mode, isFull),
      pressed: String(isFull || mode === 'standalone'),
      symbol: icon(isFull ? 'fullscreen-exit' : 'fullscreen'),
    };
  }

  function label(mode: DisplayMode, isFull: boolean): string {
    // Comes first because an installed page can be in full screen too, and then has to offer the
    // way out.
    if (isFull) return 'Quitter le plein écran';
    if (mode === 'standalone') return 'Mode application déjà actif';
    return supported() ? 'Passer le jeu en plein écran' : 'Options d’affichage plein écran';
  }

  function markup(): Markup {
    if (!isVisible()) return nothing;
    const { mode, label, pressed, symbol } = look();
    return html`<button type="button" class="icon-button game-fullscreen-toggle" data-game-fullscreen data-fullscreen-mode="${mode}" aria-label="${label}" title="${label}" aria-pressed="${pressed}"${busy && html` disabled`}>${symbol}</button>`;
  }

  function sync(): void {
    const { mode, label, pressed, symbol } = look();
    // Looked up each time, since a new drawing of the table may have replaced the button.
    for (const toggle of documentRef.querySelectorAll<HTMLButtonElement>('[data-game-fullscreen]')) {
      toggle.hidden = !isVisible();
      toggle.disabled = busy;
      toggle.dataset.fullscreenMode = mode;
      toggle.title = label;
      toggle.setAttribute('aria-label', label);
      toggle.setAttribute('aria-pressed', pressed);
      fill(toggle, symbol);
    }
  }

  function explain(): void {
    const help = helpFor(display);
    attempt(() => (showHelp ? showHelp(help) : notify(ADVICE[help.kind])));
  }

  /** Resolves to true when the page entered or left full screen. */
  async function toggle(): Promise<boolean> {
    // Repeats the test for callers that use toggle directly and don't pass through onClick.
    if (busy || !isVisible()) return false;
    const isFull = isFullScreen(display);
    // Leaving full screen skips these checks. An installed page gets the explanation even where
    // the browser could do it.
    if (!isFull && (displayMode(display) === 'standalone' || !supported())) {
      explain();
      sync();
      return false;
    }
    // Nothing may be awaited between here and the request, or the browser may no longer count it
    // as part of the tap.
    busy = true;
    sync();
    try {
      if (isFull) await documentRef.exitFullscreen();
      else await documentRef.documentElement.requestFullscreen({ navigationUI: 'hide' });
      return true;
    } catch {
      // A refusal ends in false and not in a rejected promise, even if `notify` throws.
      attempt(() => notify(REFUSED));
      return false;
    } finally {
      // Has to come before sync, which would otherwise leave the button disabled.
      busy = false;
      sync();
    }
  }

  /** The browser grants full screen only within the tap itself, so the tap must not pass through the dispatcher. */
  function onClick(event: Event): void {
    // The tap may hit the icon inside the button, hence closest; the optional call covers targets
    // that are no elements, such as the document.
    const control = (event.target as Element).closest?.<HTMLButtonElement>('[data-game-fullscreen]');
    if (!control || control.disabled) return;
    event.preventDefault();
    event.stopPropagation();
    void toggle();
  }

  // Adding and removing share this list, because a listener is removed only with the same function
  // and capture flag.
  const listeners = [
    ['click', onClick, true],
    ['fullscreenchange', sync, false],
    ['fullscreenerror', sync, false],
  ] as const;
  for (const [name, listener, capture] of listeners) documentRef.addEventListener(name, listener, capture);

  // A button that is already drawn stays as it is until the next sync hides it.
  function dispose(): void {
    if (closed) return;
    closed = true;
    for (const [name, listener, capture] of listeners)
      documentRef.removeEventListener(name, listener, capture);
  }

  return { supported, toggle, sync, html: markup, dispose };
}

/**
 * One controller serves every drawing, so that drawing again adds no second set of listeners to
 * the document.
 */
let controller: ReturnType<typeof createGameFullscreenController> | undefined;

/** The toggle of the table; the options count at its first drawing only. */
export function gameFullscreenButton(options?: FullScreenOptions): Markup {
  controller ??= createGameFullscreenController(options);
  return controller.html();
}
