/*
 * Names the pieces of the salon and switches the selection among them. A switch goes into the
 * shared state first and then into whatever tools and pieces are in the page; it neither saves nor
 * announces anything, so a caller who needs the 3D room to follow must emit the event itself.
 */
import { editedSalon } from '../../app/salon/edited-salon';
import { chairStyle, pose } from '../../app/table/game-chairs';
import { CATALOG } from '../../shared/catalog';
import { older } from '../state';

const LABELS: Record<string, string> = {
  table: 'La table',
  deck: 'Le paquet de cartes',
  mascot: 'Pimlo',
};

/** What the player calls a piece of the salon. */
export function pieceLabel(key: string): string {
  // Keys count from 0 and the player from 1, so seat-0 reads "Siège 1".
  const seat = /^seat-(\d+)$/.exec(key);
  if (seat) return `Siège ${Number(seat[1]) + 1}`;
  return LABELS[key] ?? CATALOG.find(({ id }) => id === key)?.name ?? 'Objet';
}

/** The tools of the page turn to another piece, without being drawn anew. */
export function selectRoomObject(key: string): void {
  older.sceneSelected = key;
  const salon = editedSalon();
  const { scale } = pose(key, salon);
  // Changes every match, and simply does nothing for tools that aren't in the page.
  const each = <E extends HTMLElement>(selector: string, change: (element: E) => void) =>
    document.querySelectorAll<E>(selector).forEach(change);

  each<HTMLSelectElement>('[data-scene-pick]', (list) => {
    list.value = key;
  });
  each('[data-scene-object]', (piece) => {
    piece.classList.toggle('scene-selected', piece.dataset.sceneObject === key);
  });
  each('[data-scene-label]', (label) => {
    label.textContent = pieceLabel(key);
  });
  each<HTMLInputElement>('[data-scene-scale]', (slider) => {
    // Setting a value by script fires no input event, so this doesn't run the sceneScale field and
    // write a placement.
    slider.value = String(scale);
  });
  each('[data-scene-scale-label]', (output) => {
    output.textContent = `${scale} %`;
  });
  each('[data-seat-style-row]', (row) => {
    row.hidden = !key.startsWith('seat-');
  });
  // Filled in for other pieces too; their row has just been hidden.
  each<HTMLSelectElement>('[data-seat-style]', (list) => {
    list.value = chairStyle(salon, key).id;
  });
}
