import { registerControls } from '../core/actions';
import { hub } from '../core/hub';
import { change } from '../core/persist';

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
  change(({ setup }) => (setup.players = 2));
  hub.navigate('setup');
}

registerControls({
  toggleLudoMenu: () => show(Boolean(menu()?.hidden)),
  ludoDuel: openDuel,
});

// Following the link would add a page to the history that the router knows nothing of.
document.addEventListener('click', (event) => {
  if (!(event.target as Element).closest('.skip-link')) return;
  event.preventDefault();
  document.getElementById('main-content')?.focus();
});

document.addEventListener('pointerdown', ({ target }) => {
  if (!(target as Element).closest('#ludo-mobile-menu, [data-toggle-ludo-menu]')) closeLudoMenu(false);
});
