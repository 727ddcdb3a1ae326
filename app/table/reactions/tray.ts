/*
 * Opens, places and closes the single tray of reactions. The tray, the button that opened it and a
 * pending animation frame are held in the module, and closing resets all three. Placement runs
 * once on opening and then at most once a frame while the window or the visual viewport changes.
 * The listeners are added once on import and do nothing while no tray is open.
 */
import { html } from '../../../shared/markup';
import { clamp } from '../../../shared/values';
import { state } from '../../core/state';
import { element } from '../../kit/fill';
import { emojiPicker } from './picker';

const EDGE = 8;
const TALLEST = 510;
const COLUMNS = 6;
const STEPS: Record<string, number> = {
  ArrowRight: 1,
  ArrowLeft: -1,
  ArrowDown: COLUMNS,
  ArrowUp: -COLUMNS,
};

let tray: HTMLElement | undefined;
let opener: HTMLElement | undefined;
let placing = 0;

/**
 * The parameter is a piece of selector, such as ":not(:disabled)", and hides the imported state
 * inside this function.
 */
const firstToggle = (state = '') =>
  document.querySelector<HTMLElement>(`[data-reaction-toggle]${state}`) ?? undefined;

export const isTrayOpen = () => Boolean(tray);

export function toggleReactionTray(toggle: HTMLElement) {
  // The same button closes an open tray, and then nothing new is built.
  if (closeReactionTray(true)) return;
  opener = toggle;
  const region = element(
    html`<section aria-label="Réactions"><div id="reaction-tray" tabindex="-1" role="group" aria-label="Choisir une réaction">${emojiPicker('reaction')}</div></section>`,
  );
  tray = region.firstElementChild as HTMLElement;
  document.body.append(region);
  // Placing may close the tray again at once, for instance off the game route, hence the optional
  // call after it.
  place();
  tray?.focus({ preventScroll: true });
}

/** Says whether there was one to close. */
export function closeReactionTray(returnFocus = false): boolean {
  if (!tray) return false;
  cancelAnimationFrame(placing);
  placing = 0;
  // The tray sits inside a labelled section, which has to go with it.
  tray.parentElement!.remove();
  tray = undefined;
  // A redraw may have put a new button in place of the opener. Even a disabled one will do here,
  // as its aria-expanded must still be reset.
  const toggle = opener?.isConnected ? opener : firstToggle();
  toggle?.setAttribute('aria-expanded', 'false');
  if (returnFocus) toggle?.focus();
  opener = undefined;
  return true;
}

/** Above its button, inside what the keyboard leaves of the window. */
function place() {
  placing = 0;
  if (!tray) return;
  // A render may have replaced the button.
  if (!opener?.isConnected) opener = firstToggle(':not(:disabled)');
  // Without an enabled button to hang on, or away from the game, the tray has no place and closes.
  if (!opener || state.page.route !== 'game') return void closeReactionTray();
  opener.setAttribute('aria-expanded', 'true');
  const view = window.visualViewport;
  const [left, top] = [view?.offsetLeft ?? 0, view?.offsetTop ?? 0];
  const [width, height] = [view?.width ?? innerWidth, view?.height ?? innerHeight];
  tray.style.maxWidth = `${Math.max(1, width - 2 * EDGE)}px`;
  // The limits are set before the tray is measured below. A view 400 high allows 384, one 800 high
  // stops at 510.
  tray.style.maxHeight = `${Math.max(1, Math.min(TALLEST, height - 2 * EDGE))}px`;
  const button = opener.getBoundingClientRect();
  // Keeps the tray 8 pixels from both edges. In a view 360 wide, a tray of 300 wanted at 200 ends
  // up at 52.
  const inside = (wanted: number, start: number, room: number, size: number) =>
    clamp(wanted, start + EDGE, start + room - size - EDGE);
  tray.style.left = `${inside(button.left, left, width, tray.offsetWidth)}px`;
  tray.style.top = `${inside(button.top - tray.offsetHeight - EDGE, top, height, tray.offsetHeight)}px`;
}

function placeSoon() {
  if (tray && !placing) placing = requestAnimationFrame(place);
}

window.addEventListener('resize', placeSoon);
window.visualViewport?.addEventListener('resize', placeSoon);
window.visualViewport?.addEventListener('scroll', placeSoon);

document.addEventListener('pointerdown', ({ target }) => {
  if (!tray || tray.contains(target as Node)) return;
  // A press on the toggle is left to its click. Closing here would make that click open the tray
  // again.
  if (!(target as Element).closest('[data-reaction-toggle]')) closeReactionTray();
});

document.addEventListener(
  'keydown',
  (event) => {
    if (!tray) return;
    if (event.key === 'Escape') {
      // The listener runs in the capture phase, so Escape closes the tray before handlers further
      // down see the key.
      event.stopImmediatePropagation();
      return void closeReactionTray(true);
    }
    const step = STEPS[event.key];
    const choices = [...tray.querySelectorAll<HTMLElement>('[data-emoji-choice]')];
    const current = choices.indexOf(document.activeElement as HTMLElement);
    // Other keys, and arrows while no choice has focus, keep their usual effect.
    if (!step || current < 0) return;
    event.preventDefault();
    // The added multiple keeps the sum from going negative. With 20 choices, up from index 2 gives
    // (2 - 6 + 120) % 20 = 16, so it wraps through the list and not within the column.
    choices[(current + step + choices.length * COLUMNS) % choices.length]!.focus();
  },
  true,
);
