/*
 * Draws the tools that furnish the edited salon and answers their buttons and fields. The buttons
 * change which tools or places there are and ask for a new render, whereas the fields change the
 * salon in place and tell the other views by events, without asking for a render themselves.
 * Whether pieces may be moved, and which one the tools work on, is kept in the shared `older`
 * state, so it outlasts a render.
 */
import { registerActions, registerFields } from '../../app/core/actions';
import { emit } from '../../app/core/events';
import { hub } from '../../app/core/hub';
import { owned } from '../../app/core/rights';
import { state } from '../../app/core/state';
import { toast } from '../../app/core/toast';
import { button, choices, field, html, icon, type Markup, range } from '../../app/kit';
import { editedSalon, keepSalon } from '../../app/salon/edited-salon';
import { CATALOG } from '../../shared/catalog';
import '../../app/salon/room-views';
import { chairStyle, pose } from '../../app/table/game-chairs';
import { older } from '../state';
import { pieceLabel, selectRoomObject } from './select-piece';
import '../views.css';
import './stage.css';
import './moving';

const VIEWS = [
  ['front', 'Face'],
  ['back', 'Dos'],
  ['top', 'Dessus'],
  ['reset', 'Recentrer'],
] as const;
/**
 * The values are strings because the select compares them with String(seatCount); 4 becomes "4"
 * with the text "4 sièges".
 */
const SEAT_COUNTS = ['0', '2', '4', '6'].map((count) => [count, `${count} sièges`] as const);

/**
 * An unset or empty selection counts as the table.
 */
const selected = () => older.sceneSelected || 'table';

/** The tools that furnish the salon on show. */
export function roomEditorControls(): Markup {
  const { seatCount = 4 } = editedSalon();
  const { sceneEdit } = older;
  const { preview } = state.studio;
  return html`<section class="panel stack room-editor"><div class="stack room-views" role="group" aria-label="Points de vue du salon"><p class="notice">${icon('orbit')}Glissez pour tourner · pincez pour zoomer</p><div class="cluster">${VIEWS.map(
    ([view, text]) => html`<button type="button" class="btn small" data-room-view="${view}">${text}</button>`,
  )}</div></div>
<header class="stack"><h2>Meublez votre salon</h2><p class="muted">Tournez autour du salon ou déplacez ses meubles. En partie, un siège accueille chaque joueur.</p>${
    sceneEdit
      ? button('Terminer la disposition', 'edit-room', { class: 'primary', icon: 'check' })
      : button('Déplacer les meubles', 'edit-room', { icon: 'palette' })
  }</header>
${field('Sièges du salon', html`<select data-scene-seats>${choices(SEAT_COUNTS, String(seatCount))}</select>`)}${sceneEdit && pieceTools()}${
  preview && html`<p class="notice">${icon('info')}La disposition de cet aperçu premium reste temporaire.</p>`
}</section>`;
}

function pieceTools(): Markup {
  const salon = editedSalon();
  const key = selected();
  // Keys count from 0: four seats give seat-0 to seat-3.
  const seats = Array.from({ length: salon.seatCount ?? 4 }, (_, index) => `seat-${index}`);
  const pieces = ['table', 'deck', ...seats, ...salon.objects, 'mascot'].map(
    (piece) => [piece, pieceLabel(piece)] as const,
  );
  // Only chairs the player owns are offered; the seatStyle field checks this again before it
  // installs one.
  const chairs = CATALOG.filter((item) => item.kind === 'chair' && owned(item));
  const { scale } = pose(key, salon);
  return html`${field('Meuble sélectionné', html`<select data-scene-pick>${choices(pieces, key)}</select>`)}<span data-scene-label hidden>${pieceLabel(key)}</span>
<p class="muted">Glissez le meuble dans la vue. Au clavier, les flèches déplacent le meuble sélectionné.</p>
${range('Taille de l’objet ', scale, {
  ...{ min: 65, max: 140, attrs: html`data-scene-scale`, output: html`data-scene-scale-label` },
})}<div data-seat-style-row${!key.startsWith('seat-') && html` hidden`}>${field(
    'Style de ce siège',
    html`<select data-seat-style>${choices(
      chairs.map(({ id, name }) => [id, name] as const),
      chairStyle(salon, key).id,
    )}</select>`,
  )}</div>${button('Replacer les meubles', 'reset-room-layout', { icon: 'refresh' })}`;
}

registerActions({
  'edit-room'() {
    // The selection survives the end of arranging, so starting again returns to the same piece;
    // the first time it is the table.
    older.sceneEdit = !older.sceneEdit;
    older.sceneSelected ||= 'table';
    hub.render();
  },
  'reset-room-layout'() {
    // Clears the places of the flat view and of the 3D view together. Sizes are part of the
    // placements and go with them, while seat count and seat styles stay.
    Object.assign(editedSalon(), { placements: {}, positions3d: {} });
    keepSalon();
    hub.render();
  },
});

/**
 * The change is merged only at the top level, so a nested record such as seatStyles must be passed
 * complete, with its old entries.
 */
function changeSalon(change: Partial<ReturnType<typeof editedSalon>>): void {
  Object.assign(editedSalon(), change);
  keepSalon();
  emit('korvane-scene-update');
}

registerFields({
  sceneSeats(_, { value }) {
    const seatCount = Number(value);
    // The tools can't go on with a seat that is taken away.
    const seat = /^seat-(\d+)$/.exec(selected());
    // With seat-3 selected and 2 seats wanted, 3 >= 2 turns the selection to the table, while
    // seat-1 would stay selected. This comes before the change is announced, so listeners don't
    // find a selected seat that is gone.
    if (seat && Number(seat[1]) >= seatCount) older.sceneSelected = 'table';
    changeSalon({ seatCount });
  },
  scenePick(_, { value }) {
    // Updates the tools and flat pieces in the page; the event after it lets the 3D room move its
    // outline.
    selectRoomObject(value);
    emit('korvane-room-selection');
  },
  sceneScale: {
    // Runs for each step of the slider, so it changes the salon and the page but leaves saving to
    // the change event, when the slider is let go.
    input(_, { value }) {
      const salon = editedSalon();
      const key = selected();
      // A placement holds place and size together, so the current pose is copied in even for a
      // piece that was never moved. New objects are built rather than the old ones altered.
      salon.placements = { ...salon.placements, [key]: { ...pose(key, salon), scale: Number(value) } };
      const piece = document.querySelector<HTMLElement>(`[data-scene-object="${CSS.escape(key)}"]`);
      // The slider counts in percent and the style takes a factor: 120 becomes 1.2.
      piece?.style.setProperty('--object-scale', String(Number(value) / 100));
      for (const output of document.querySelectorAll('[data-scene-scale-label]'))
        output.textContent = `${value} %`;
    },
    change: keepSalon,
  },
  seatStyle(_, list) {
    const salon = editedSalon();
    // The style row is hidden for other pieces; should the field still fire for one of them, the
    // first seat takes the style.
    const seat = selected().startsWith('seat-') ? selected() : 'seat-0';
    const chair = CATALOG.find(({ id, kind }) => kind === 'chair' && id === list.value);
    if (chair && owned(chair)) {
      changeSalon({ seatStyles: { ...salon.seatStyles, [seat]: chair.id } });
      return;
    }
    // The list already shows the refused choice, so it is put back to the chair that the seat
    // really has.
    list.value = chairStyle(salon, seat).id;
    toast('Débloquez ce siège dans la boutique pour l’installer.');
  },
});
