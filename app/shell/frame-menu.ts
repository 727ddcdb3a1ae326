import { emit } from '../core/events';
import { state } from '../core/state';

const menu = () => document.getElementById('ludo-mobile-menu');
const menuButton = () => document.querySelector<HTMLElement>('[data-toggle-ludo-menu]');

function show(shown: boolean): void {
  menu()!.hidden = !shown;
  menuButton()?.setAttribute('aria-expanded', String(shown));
}

/** Closes the narrow screens' menu, the focus going back to its button; true when it was open. */
export function closeLudoMenu(restore = true): boolean {
  if (menu()?.hidden !== false) return false;
  show(false);
  if (restore) menuButton()?.focus({ preventScroll: true });
  return true;
}

function openDuel(): void {
  state.setup.players = 2;
  emit('korvane-extra-route', 'setup');
}

document.addEventListener('click', (event) => {
  const target = event.target as Element;
  if (target.closest('[data-toggle-ludo-menu]')) show(Boolean(menu()?.hidden));
  if (target.closest('[data-ludo-duel]')) openDuel();
  if (target.closest('.skip-link')) {
    // Following the link would add a page to the history that the router knows nothing of.
    event.preventDefault();
    document.getElementById('main-content')?.focus();
  }
});

document.addEventListener('pointerdown', ({ target }) => {
  if (!(target as Element).closest('#ludo-mobile-menu, [data-toggle-ludo-menu]')) closeLudoMenu(false);
});
