/*
 * Draws the salon screen and handles choosing, keeping and dropping a table. Two salons run
 * through it: the displayed one, which may hold a preview, and the player's own. When their tables
 * differ the screen is a draft, and the save and cancel buttons come alive. Saving merges the
 * displayed furnishings into a copy of the own salon, cancelling clears the preview, and both end
 * with a refresh that draws the screen again.
 */
import { registerControls } from '../../app/core/actions';
import { emit } from '../../app/core/events';
import { displaySalon } from '../../app/core/game-salon';
import { owned, ownSalon } from '../../app/core/rights';
import { state } from '../../app/core/state';
import { toast } from '../../app/core/toast';
import { header, html, icon, iconButton, type Markup, pill, tabs } from '../../app/kit';
import { chooseSalon } from '../../app/salon/edited-salon';
import { studioTable, studioThumbnail } from '../../app/salon/host/tables';
import { salonCanSave } from '../../app/salon/universe/equip';
import { backSwatch } from '../../app/salon/universe/picture';
import { CATALOG, type CatalogItem, STUDIO_TABLES, type StudioTable } from '../../shared/catalog';
import type { StudioCollection } from '../../shared/protocol/studio';
import { naturalRoomControls } from '../furnishing/interior';
import { textureControls } from '../furnishing/tuning';
import { older } from '../state';
import { ambiences } from './ambiences';
import { textLink } from './home';
import { studioStage } from './stage';
import './tables';
import '../tiles.css';
import './club.css';

const collectionName = (collection: string) =>
  collection === 'signature' ? 'Signature · Effets de lumière' : 'Interactive · Accessoires animés';

/** The table of the salon, looked at from all sides, and everything around it. */
export function salonScreen(): Markup {
  // Both tables pass through studioTable before their ids are compared, so the draft test rests on
  // the tables found and not on the raw stored values.
  const table = studioTable(displaySalon().table);
  const isDraft = table.id !== studioTable(ownSalon().table).id;
  return html`<div class="club">${header(
    'Faites place à votre univers.',
    'Choisissez une table. Ses matières, ses accessoires et ses effets vous accompagnent en partie.',
    textLink('shop', 'Voir les dix tables'),
  )}<div class="screen-grid">${workbench(table, isDraft)}<aside class="stack">${picker(table)}${ambiences()}</aside></div>${backs()}${naturalRoomControls()}</div>`;
}

/**
 * The name travels in data-studio-action, the same attribute that the camera and rotation buttons
 * use.
 */
const action = (name: string, symbol: string, text: string) =>
  html`<button type="button" class="btn small" data-studio-action="${name}">${icon(symbol)}${text}</button>`;

/**
 * The first word goes into data-view, the second is the label. The markup starts with 'orbit'
 * pressed.
 */
const VIEWS = [
  ['orbit', 'Orbite'],
  ['top', 'Dessus'],
  ['detail', 'Détail'],
] as const;

/**
 * The collection decides the middle part: interactive tables get buttons for their props and
 * cards, others a notice about light. The draft flag decides the foot: without a draft there is no
 * cancel button and the save button is disabled.
 */
function workbench(table: StudioTable, isDraft: boolean): Markup {
  const { name, description } = table;
  const { collection } = table.studio;
  return html`<section class="stack workbench">${studioStage({ table })}
<div class="workbench-views view-help"><small>Vue 3D interactive</small><div class="cluster filters" role="group" aria-label="Point de vue de la table">${VIEWS.map(
    ([view, text]) =>
      html`<button type="button" class="btn small" data-studio-action="camera" data-view="${view}" aria-pressed="${String(view === 'orbit')}">${text}</button>`,
  )}${iconButton('Activer ou arrêter la rotation automatique', 'refresh', html`data-studio-action="rotate"`, 'raised')}</div></div>
<div class="workbench-table"><div><small>${collectionName(collection)}</small><h2>${name}</h2><p class="muted">${description}</p></div>${pill('Modèle original', 'good', 'check')}</div>${
    collection === 'interactive'
      ? html`<div class="stack" role="group" aria-label="Essayez les interactions du modèle"><b>Essayez les interactions du modèle</b><div class="cluster">${action('prop', 'play', 'Animer l’accessoire')}${action('deal', 'layers', 'Distribuer')}${action('flip', 'refresh', 'Retourner')}${action('reset', 'back', 'Rassembler')}</div></div>`
      : html`<p class="notice">${icon('sun')}Éclairage animé, particules et effets lumineux du fichier original.</p>`
  }
<div class="panel workbench-save"><p role="status">${
    isDraft ? 'Vous prévisualisez une autre table.' : 'Cette table est enregistrée dans votre salon.'
  }</p><div class="cluster">${isDraft && html`<button type="button" class="btn" data-studio-cancel>Annuler</button>`}<button type="button" class="btn primary" data-studio-save${
    !isDraft && html` disabled`
  }>${icon('check')}${isDraft ? 'Utiliser cette table' : 'Table enregistrée'}</button></div></div>
${textureControls(table)}</section>`;
}

function picker(shown: StudioTable): Markup {
  // A tab the player has picked wins over the collection of the table on show, so one can browse
  // the other collection without changing the table. Until a tab is set, the shown table's own
  // collection opens.
  const collection = older.studioCollection ?? shown.studio.collection;
  return html`<section class="panel stack"><header><h2>La table de votre salon</h2><p class="muted">Deux collections, cinq univers chacune.</p></header>${tabs(
    'Collection de tables',
    'data-studio-collection',
    [
      ['signature', 'Signature'],
      ['interactive', 'Interactive'],
    ],
    collection,
  )}<div class="rows table-list">${STUDIO_TABLES.filter(({ studio }) => studio.collection === collection).map(
    (table) => {
      const isShown = table.id === shown.id;
      return html`<button type="button" class="list-row" data-studio-table="${table.id}" aria-pressed="${String(isShown)}"><img src="${studioThumbnail(table)}" alt="" width="700" height="525" loading="lazy"><span><b>${table.name}</b><small>${table.description}</small></span>${icon(isShown ? 'check' : 'chevron', 'row-end')}</button>`;
    },
  )}</div><p class="muted view-help">Glissez horizontalement pour tourner autour de la table. Rapprochez deux doigts pour zoomer.</p></section>`;
}

const backs = () =>
  html`<section class="panel stack"><header><h2>Votre dos de cartes</h2><p class="muted">Le modèle 3D de la table reste intact. Le dos s’applique aux cartes de votre partie.</p></header><div class="back-tiles">${CATALOG.filter(
    ({ kind }) => kind === 'back',
  ).map(back)}</div></section>`;

/**
 * The pressed state follows the player's own salon, and not a preview. Ownership changes only the
 * label below the name; the button itself is the same in both cases.
 */
const back = (item: CatalogItem) =>
  html`<button type="button" class="picture-tile" data-action="item" data-item="${item.id}" aria-pressed="${String(ownSalon().back === item.id)}">${backSwatch(item)}<b>${item.name}</b><small>${
    owned(item) ? 'Disponible' : 'Google Play'
  }</small></button>`;

/**
 * Works on a copy until the check has passed. If salonCanSave refuses, the throw comes before
 * chooseSalon, so the own salon and the preview stay as they were.
 */
function saveTable(): void {
  const shown = displaySalon();
  const salon = structuredClone(ownSalon());
  salon.table = studioTable(shown.table).id;
  // Only these fields come over from the displayed salon. The card back, for one, is not among
  // them and keeps its own value. A new furnishing that should be saved with the table has to be
  // added here.
  const around = [
    ...(['interior', 'furniture', 'carpet', 'curtains', 'seatCount'] as const),
    ...(['tableTuning', 'timeOfDay', 'decorations', 'tableEffects', 'modelSettings'] as const),
  ];
  // Tests for undefined and not for a falsy value, so a 0 or false in the preview is still taken
  // over. Each value is copied, so the saved salon shares no objects with the preview.
  for (const name of around)
    if (shown[name] !== undefined) Object.assign(salon, { [name]: structuredClone(shown[name]) });
  salon.feltColor = '';
  if (!salonCanSave(salon)) throw new Error('Un objet de cet aperçu ne peut pas être équipé.');
  chooseSalon(salon);
  // Cleared after the salon is chosen and before the refresh, so the redraw no longer starts from
  // the preview.
  state.studio.preview = undefined;
  toast('Votre table est enregistrée. Elle sera utilisée pour vos prochaines parties.');
  emit('korvane-refresh');
}

// The names are the data attributes of the buttons in camel case: data-studio-save leads to
// studioSave. Rename them in both places.
registerControls({
  studioCollection(collection) {
    older.studioCollection = collection as StudioCollection;
    emit('korvane-refresh');
  },
  studioSave: saveTable,
  // Also moves the tabs back to the collection of the player's own table, which may differ from
  // the one being browsed.
  studioCancel() {
    state.studio.preview = undefined;
    older.studioCollection = studioTable(ownSalon().table).studio.collection;
    emit('korvane-refresh');
  },
});
