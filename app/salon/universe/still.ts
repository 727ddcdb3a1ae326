import type { LibraryItem } from '../../../shared/object-registry';
import type { Salon } from '../../../shared/salon';
import { state } from '../../core/state';
import { mascotAsset } from '../../core/theme';
import { html, type Markup } from '../../kit';
import { type Part, part } from '../../kit/parts';
import { libraryModel } from '../../library/library';
import { MODEL_CATEGORIES, selectedModel } from '../../library/model-catalog';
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

/** What stands or hangs in the salon beside the table and the seats. */
const DECOR = MODEL_CATEGORIES.map(({ id }) => id).filter(
  (id) => !['table', 'furniture', 'cards', 'interior', 'exterior'].includes(id),
);

const piece = (name: string, item: LibraryItem | undefined): Markup | undefined =>
  item && html`<span class="still-${name}">${libraryImage(item)}</span>`;

/** Everything that the salon holds, on one carpet. */
export function salonPicture(salon: Salon): Part {
  const seat = modelOf(salon, 'furniture') ?? libraryModel(salon.chair) ?? undefined;
  return part('together')`<div class="still-together">${[
    piece('room', modelOf(salon, 'interior') ?? modelOf(salon, 'exterior')),
    ...DECOR.map((category) => piece(category, modelOf(salon, category))),
    piece('seat', seat),
    piece('seat', seat),
    piece('table', libraryModel(salon.table) ?? undefined),
    html`<img class="still-mascot" src="${mascotAsset(salon.mascot)}" alt="">`,
  ]}</div>`;
}
