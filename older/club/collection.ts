/*
 * Draws the catalogue of studio tables as picture cards, narrowed by a filter. The chosen filter
 * lives in the shared older state, so it survives a redraw: the control at the end stores the
 * value and emits the refresh, and the screen reads it again.
 */
import { registerControls } from '../../app/core/actions';
import { emit } from '../../app/core/events';
import { ownSalon } from '../../app/core/rights';
import { filters, header, html, icon, type Markup, pill } from '../../app/kit';
import { studioTable, studioThumbnail } from '../../app/salon/host/tables';
import { STUDIO_TABLES, type StudioTable } from '../../shared/catalog';
import type { StudioCollection } from '../../shared/protocol/studio';
import { older } from '../state';
import './tables';
import '../tiles.css';
import './club.css';

/**
 * The first word of each pair is compared with a table's collection, so it must be spelled the
 * same; 'all' is the exception.
 */
const FILTERS = [
  ['all', 'Toutes les tables'],
  ['signature', 'Signature · Lumière & atmosphère'],
  ['interactive', 'Interactive · Objets & cartes'],
] as const;

/** The ten tables, one picture each. */
export function collectionScreen(): Markup {
  const { collectionFilter = 'all' } = older;
  // Taken from the player's own salon and not from a preview, so the tick marks the table that is
  // really in use.
  const own = studioTable(ownSalon().table).id;
  // With 'all' the first entry matches for each table; with 'signature' only the second can match,
  // and only for tables of that collection.
  const tables = STUDIO_TABLES.filter(({ studio }) => ['all', studio.collection].includes(collectionFilter));
  return html`<div class="club">${header(
    'Trouvez votre table.',
    'Les dix modèles 3D des studios fournis, avec leurs matériaux et leurs effets d’origine.',
    pill('10 tables · 2 collections'),
  )}${filters('Filtrer la collection', 'data-collection-filter', FILTERS, collectionFilter)}
<ul class="collection">${tables.map((table) => card(table, table.id === own))}</ul>
<p class="muted">Chaque table conserve l’ensemble de ses objets et effets. Aucun achat n’est déclenché par une prévisualisation.</p></div>`;
}

function card(table: StudioTable, isOwn: boolean): Markup {
  const { id, name, description, accent } = table;
  const { collection } = table.studio;
  // Shared by the picture and the text button, so both open the same table.
  const open = html`data-open-table="${id}"`;
  return html`<li style="--studio-accent: ${accent}"><button type="button" class="picture-tile" ${open} aria-label="Explorer ${name}, collection ${collection}"><img src="${studioThumbnail(table)}" alt="" width="700" height="525" loading="lazy"><small>${icon('orbit')}Explorer en 3D</small></button><div><small>${
    collection === 'signature' ? 'Signature' : 'Interactive'
  }</small><h2>${name}</h2><p class="muted">${description}</p><button type="button" class="btn link" ${open}>${
    isOwn ? 'Votre table actuelle' : 'Essayer dans mon salon'
  }${icon(isOwn ? 'check' : 'arrow')}</button></div></li>`;
}

registerControls({
  collectionFilter(value) {
    // The cast checks nothing. A value outside the known ones would match no table and leave the
    // list empty.
    older.collectionFilter = value as StudioCollection | 'all';
    emit('korvane-refresh');
  },
});
