import { displaySalon } from '../../app/core/game-salon';
import { html, type Markup } from '../../app/kit';
import { drawnBy } from '../../app/salon/device';
import { studioTable, studioThumbnail } from '../../app/salon/host/tables';
import type { StudioTable } from '../../shared/catalog';
import '../views.css';
import './stage.css';

interface Stage {
  mode?: string;
  table?: StudioTable;
  name?: string;
  poster?: string;
}

/** A table as a picture, and over it in three dimensions as soon as it is there, on devices that can draw it. */
export function studioStage({
  mode = 'salon',
  table = studioTable(displaySalon().table),
  name = table.name,
  poster = studioThumbnail(table),
}: Stage = {}): Markup {
  return html`<div class="club-stage" style="--studio-accent: ${table.accent}"><img src="${poster}" alt="" width="700" height="525">${
    drawnBy() !== 'none' &&
    html`<div data-room3d="${mode}" role="group" aria-label="${name}, modèle en trois dimensions"><p class="studio-loading" role="status"><span class="spinner" aria-hidden="true"></span>Chargement du modèle 3D…</p></div>`
  }</div>`;
}
