/*
 * Draws the edited salon as a flat picture in which chairs, table, deck, objects and mascot are
 * buttons placed by their pose. Each button carries its key in `data-scene-object`, by which the
 * imported moving code and the tools find it again. The same section holds the host for the 3D
 * view, unless nothing is to draw it.
 */
import { state } from '../../app/core/state';
import { mascotAsset, roomAsset } from '../../app/core/theme';
import { html, type Markup } from '../../app/kit';
import { drawnBy } from '../../app/salon/device';
import { editedSalon } from '../../app/salon/edited-salon';
import { chairStyle, pose } from '../../app/table/game-chairs';
import { CATALOG } from '../../shared/catalog';
import { older } from '../state';
import { pieceLabel } from './select-piece';
import '../../app/kit/deck-back.css';
import './round-table.css';
import './stage.css';
import './moving';

/**
 * The same counts that the editor offers; for another one, such as 3, the picture shows 4 chairs.
 */
const SEAT_COUNTS = [0, 2, 4, 6];
/**
 * Pictures for objects to which the catalogue gives none.
 */
const OBJECT_PICTURES: Record<string, string> = {
  'object-plant': 'object-plant',
  'object-lamp': 'object-lamp',
};

export const nameOf = (id: string): string | undefined => CATALOG.find((item) => item.id === id)?.name;

/** The player's salon as a flat picture whose pieces can be moved, until its 3D view lies over it. */
export function roomPreview(): Markup {
  const salon = editedSalon();
  const { background, objects, mascot } = salon;
  const count = SEAT_COUNTS.includes(salon.seatCount) ? salon.seatCount : 4;
  // The order decides the look below: from seat-2 on chairs are drawn as far ones, and those with
  // an odd index are mirrored, so seat-3 is both.
  const seats = Array.from({ length: count }, (_, index) => `seat-${index}`);
  // When drawnBy() gives "none" the `data-room3d` host is left out; syncRoom3D then finds no place
  // in this section and the flat picture stays.
  return html`<section class="salon-preview room-stage${older.sceneEdit && ' editing'}" aria-label="Aperçu personnalisable de votre salon">${
    drawnBy() !== 'none' &&
    html`<div class="room3d-host" role="group" data-room3d="salon" aria-label="Visite du salon en 3D"><p class="room3d-loading" role="status">Ouverture du salon 3D…</p></div>`
  }<img class="scene-room" src="${roomAsset(salon)}" alt="Décor de votre salon" width="1600" height="1000">
${seats.map((seat, index) => {
  const { image, name } = chairStyle(salon, seat);
  const isFar = index > 1;
  return piece(seat, `scene-chair${isFar ? ' far' : ''}${index % 2 ? ' mirror' : ''}`, picture(image!, name));
})}${piece('table', 'scene-table round-table', html`<i></i>`)}${piece('deck', 'scene-deck', html`<span class="deck-back"><b>KV</b></span>`)}${objects.map(
  (id) => piece(id, `scene-prop ${id}`, picture(objectPicture(id), nameOf(id) ?? 'Objet du salon')),
)}${piece('mascot', 'scene-pimlo', html`<img src="${mascotAsset(mascot)}" alt="Votre Pimlo" draggable="false">`)}
<p class="scene-caption"><b>${state.studio.preview ? 'Aperçu de collection' : 'Votre salon personnel'}</b><small>${
    older.sceneEdit ? 'Choisissez un meuble, puis déplacez-le.' : (nameOf(background) ?? 'Korvane')
  }</small></p></section>`;
}

/**
 * The catalogue comes first, then the small table above; an id known to neither gets the robot
 * picture, so the image always has a source.
 */
const objectPicture = (id: string) =>
  CATALOG.find((item) => item.id === id)?.image ?? OBJECT_PICTURES[id] ?? 'robot-mascot';

/**
 * Without draggable="false" the browser would start its own image drag and break off the moving of
 * the piece.
 */
const picture = (image: string, name: string) =>
  html`<img src="assets/${image}.webp" alt="${name}" draggable="false">`;

function piece(key: string, className: string, content: Markup): Markup {
  const { sceneEdit, sceneSelected } = older;
  // Place and size are in percent, but the style takes the size as a factor: 120 becomes 1.2.
  // While a piece is moved, these same style properties are overwritten without a new render.
  const { x, y, scale } = pose(key, editedSalon());
  // Marked only while arranging, with the same fallback to the table as in the tools.
  const selected = sceneEdit && (sceneSelected || 'table') === key;
  return html`<button type="button" class="scene-piece ${className}${selected && ' scene-selected'}" data-scene-object="${key}" tabindex="${sceneEdit ? 0 : -1}" aria-label="${pieceLabel(key)}${
    sceneEdit && ' : déplacer avec les flèches ou en glissant'
  }" style="left: ${x}%; top: ${y}%; --object-scale: ${scale / 100}">${content}</button>`;
}
