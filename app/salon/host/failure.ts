import { html, icon } from '../../kit';
import { fill } from '../../kit/fill';
import { showFlatTable } from './studio-overlay';
import { studio } from './studio-state';
import './failure.css';

export const NOT_LOADED = 'Le modèle n’a pas pu être chargé.';

/** Says in the place of the 3D view what has become of it; a game goes on at the flat table. */
export function showFailure(sentence: string, { isAnnounced = true } = {}): void {
  const { host, holder } = studio;
  holder?.toggleAttribute('data-resting', true);
  showFlatTable();
  studio.failure = sentence;
  if (!host) return;
  delete host.dataset.ready;
  host.dataset.error = 'true';
  fill(
    host,
    html`<div class="studio-error"${isAnnounced && html` role="status"`}><p>${sentence}</p><button type="button" class="btn" data-studio-action="reload">${icon('refresh')}Réessayer</button></div>`,
  );
}
