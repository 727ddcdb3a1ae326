import type { DecorKind } from '../../../shared/decor-kinds';
import type { LibraryItem } from '../../../shared/object-registry';
import type { Salon } from '../../../shared/salon';
import { state } from '../../core/state';
import { mascotAsset } from '../../core/theme';
import { html, type Markup } from '../../kit';
import { type Part, part } from '../../kit/parts';
import { libraryModel } from '../../library/library';
import { selectedModel } from '../../library/model-catalog';
import { focusUniverseObject, working } from './draft';
import { libraryImage } from './picture';
import './still.css';

/** The salon as pictures of its objects, for as long as there is no 3D view, or whenever there can't be one. */
export function stillSalon(): Part {
  const isAlone = state.studio.libraryInspect?.mode === 'object';
  const item = focusUniverseObject();
  return part(
    'still',
  )`<div class="universe-still" aria-hidden="true">${isAlone && item ? alone(item) : salonPicture(working())}</div>`;
}

const alone = (item: LibraryItem): Part =>
  part('alone')`<div class="still-alone">${libraryImage(item)}</div>`;

const modelOf = (salon: Salon, category: string): LibraryItem | undefined => {
  const value = selectedModel(salon, category);
  // Curtains and chairs are both made of linen: the bare value is a name of its own for prepared models only.
  return libraryModel(`${category}-${value}`) ?? libraryModel(value) ?? undefined;
};

/** Where the picture shows what stands or hangs beside the table, and how large; the last lies in front. */
const DECOR: Record<
  DecorKind | 'curtains' | 'carpet',
  [x: number, y: number, width: number, height: number]
> = {
  curtains: [-40, -4, 18, 32],
  carpet: [0, 40, 98, 40],
  plant: [-44, 12, 13, 27],
  floorlamp: [46, 14, 11, 36],
  sconces: [33, -17, 9, 14],
  sideboard: [30, 9, 30, 22],
  vase: [35, -7, 7, 13],
  books: [24, -7, 9, 8],
  frame: [-30, -16, 14, 16],
};

const piece = (name: string, item: LibraryItem | undefined): Markup | undefined =>
  item && html`<span class="still-${name}">${libraryImage(item)}</span>`;

const decor = (salon: Salon): (Markup | undefined)[] =>
  Object.entries(DECOR).map(([kind, [x, y, width, height]]) => {
    const item = modelOf(salon, kind);
    return (
      item && html`<span style="--x:${x};--y:${y};--w:${width};--h:${height}">${libraryImage(item)}</span>`
    );
  });

/** Everything that the salon holds, on one carpet. */
export function salonPicture(salon: Salon): Part {
  const seat = modelOf(salon, 'furniture');
  return part('together')`<div class="still-together">${[
    piece('room', modelOf(salon, 'interior') ?? modelOf(salon, 'exterior')),
    ...decor(salon),
    piece('seat', seat),
    piece('seat', seat),
    piece('table', libraryModel(salon.table) ?? undefined),
    html`<img class="still-mascot" src="${mascotAsset(salon.mascot)}" alt="">`,
  ]}</div>`;
}
