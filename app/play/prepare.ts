import type { GameView } from '../../shared/game';
import { gameSalon, gameSalonReady } from '../core/game-salon';
import { roundKey } from '../core/game-view';
import { state } from '../core/state';
import { toast } from '../core/toast';
import { touch } from '../kit/parts';
import { libraryIfLoaded, loadLibrary } from '../library/lazy';
import { isObjectBack } from '../library/object-back-id';
import { waitForStudioFrame } from '../salon/door';
import { placeTable } from '../table/place/settle';

/** A picture or a font may never come, and the table must not wait for ever. */
const PATIENCE = 3000;

/** The card back that nobody waits for any more: the woven one stands in for it until it comes. */
let missedBack = '';

/** The table whose pictures were last found complete. */
let preparedTable = '';

const tableKey = (game: GameView | undefined) => (game ? roundKey(game) : '');

const chosenBack = () => gameSalon()?.cardBack || gameSalon()?.back || '';

function isBackMissing(): boolean {
  const salon = gameSalon();
  return Boolean(salon && isObjectBack(salon.cardBack) && !libraryIfLoaded()?.peekObjectBack(salon));
}

function setPreparing(preparing: boolean): void {
  state.table.tablePreparing = preparing;
  document.body.dataset.tablePreparing = String(preparing);
}

/** A new table is veiled until everything on it can be seen at once. */
export function veilTable(game: GameView | undefined): void {
  const shown = state.page.route === 'game' && gameSalonReady() && game;
  setPreparing(
    Boolean(shown) && (tableKey(game) !== preparedTable || (isBackMissing() && chosenBack() !== missedBack)),
  );
}

export function unveilTable(game: GameView | undefined): void {
  if (!state.table.tablePreparing) return;
  preparedTable = tableKey(game);
  if (isBackMissing()) missedBack = chosenBack();
  setPreparing(false);
  const veil = document.querySelector('#app .table-preparation');
  touch(veil);
  veil?.remove();
  // Fonts and pictures have arrived, and names may have another width with them.
  placeTable();
}

/** The salon's printed card back, from the library if it shows one of its models. */
export async function prepareGameBack(): Promise<void> {
  if (state.page.route !== 'game' || !gameSalonReady()) return;
  const first = chosenBack();
  if (!isObjectBack(first) || first === missedBack) return;
  const library = await loadLibrary();
  if (!library.libraryModel(first)) await library.libraryReady();
  const salon = gameSalon();
  if (!salon || !gameSalonReady()) return;
  const picture = await library.ensureObjectBack(salon);
  if (isObjectBack(chosenBack()) && !picture) throw new Error('Ce dos de carte est indisponible.');
}

/** Whoever asks for them has the page laid out, which the next frame does anyway. */
async function fonts(): Promise<void> {
  await new Promise(requestAnimationFrame);
  await document.fonts.ready;
}

let told = '';

/** Several drawings of the table may have waited for the same back. */
function tellMissingBack(): void {
  const back = chosenBack();
  if (state.page.route !== 'game' || told === back) return;
  told = back;
  toast('Le dos classique remplace le vôtre, qui n’a pas pu se charger.');
}

/** Resolves when the table can be shown whole, or has been waited for long enough. */
export async function tablePictures(): Promise<void> {
  const cards = [...document.querySelectorAll<HTMLImageElement>('.hand-card img, #top-card img')];
  const missing = cards.filter((card) => !card.complete || card.naturalWidth === 0);
  const patience = new Promise((resolve) => setTimeout(resolve, PATIENCE));
  const pictures = missing.map((card) => card.decode().catch(() => {}));
  const isNew = state.table.tablePreparing;
  const whole = [isNew && fonts(), prepareGameBack().catch(tellMissingBack), ...pictures];
  await Promise.all([
    state.page.route === 'game' && waitForStudioFrame(),
    Promise.race([Promise.all(whole), patience]),
  ]);
}
