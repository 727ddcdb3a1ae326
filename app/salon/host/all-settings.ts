/*
 * Switches the frame between its place in the page and a view of its own panels over the whole
 * window. Opening and closing set the same flag, which position() reads to choose the layout, and
 * tell the frame's page of the change. Escape closes the view too.
 */
import { emit } from '../../core/events';
import { toast } from '../../core/toast';
import { html } from '../../kit';
import { element } from '../../kit/fill';
import { position } from './position';
import { message, studio } from './studio-state';

let header: HTMLElement | undefined;

/** Shows the frame's own panels, with every setting that its page has, over the whole window. */
export function openAdvancedStudio(): void {
  if (!studio.isLoaded) {
    toast('Le modèle est encore en cours de chargement.');
    return;
  }
  // Has to be set before position() runs, or the frame would keep its ordinary place.
  studio.isAdvanced = true;
  document.body.classList.add('studio-advanced');
  header = element(
    html`<header class="studio-advanced-header"><h2>Réglages complets du modèle 3D</h2><button type="button" class="btn" data-studio-close>Revenir à mon salon</button></header>`,
  );
  document.body.append(header);
  message('advanced', { value: true });
  position();
}

export function closeAdvancedStudio(): boolean {
  // False lets the key handler below leave Escape to others when nothing was open.
  if (!studio.isAdvanced) return false;
  studio.isAdvanced = false;
  document.body.classList.remove('studio-advanced');
  header?.remove();
  message('advanced', { value: false });
  position();
  emit('korvane-refresh');
  return true;
}

// Listens in the capture phase, so an open view takes Escape before handlers further down the page
// can act on it too.
document.addEventListener(
  'keydown',
  (event) => {
    if (event.key !== 'Escape' || !closeAdvancedStudio()) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  },
  true,
);
