import type { GameView } from '../../shared/game';
import { gameSalon, gameSalonReady } from '../core/game-salon';
import { roundKey } from '../core/game-view';
import { state } from '../core/state';
import { button, html } from '../kit';
import { element } from '../kit/fill';
import { touch } from '../kit/parts';
import { libraryIfLoaded, loadLibrary } from '../library/lazy';
import { isObjectBack } from '../library/object-back-id';
import { waitForStudioFrame } from '../salon/door';
import { placeTable } from '../table/place/settle';

/** Without a connection a picture or a font may never come, and the table must not wait for ever. */
const PATIENCE = 3000;

/** The table whose pictures were last found complete. */
let preparedTable = '';

const tableKey = (game: GameView | undefined) => (game ? roundKey(game) : '');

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
  setPreparing(Boolean(shown) && (tableKey(game) !== preparedTable || isBackMissing()));
}

export function unveilTable(game: GameView | undefined): void {
  if (!state.table.tablePreparing) return;
  preparedTable = tableKey(game);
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
  const chosen = () => gameSalon()?.cardBack || gameSalon()?.back;
  const first = chosen();
  if (!isObjectBack(first)) return;
  const library = await loadLibrary();
  if (!library.libraryModel(first)) await library.libraryReady();
  const salon = gameSalon();
  if (!salon || !gameSalonReady()) return;
  const picture = await library.ensureObjectBack(salon);
  if (isObjectBack(chosen()) && !picture) throw new Error('Ce dos de carte est indisponible.');
}

/** Whoever asks for them has the page laid out, which the next frame does anyway. */
async function fonts(): Promise<void> {
  await new Promise(requestAnimationFrame);
  await document.fonts.ready;
}

/** Resolves when the table can be shown whole; fails only when its card back can't be had. */
export async function tablePictures(): Promise<void> {
  const cards = [...document.querySelectorAll<HTMLImageElement>('.hand-card img, #top-card img')];
  const missing = cards.filter((card) => !card.complete || card.naturalWidth === 0);
  const patience = new Promise((resolve) => setTimeout(resolve, PATIENCE));
  const pictures = missing.map((card) => card.decode().catch(() => {}));
  await Promise.all([
    prepareGameBack(),
    state.page.route === 'game' && waitForStudioFrame(),
    Promise.race([Promise.all([state.table.tablePreparing && fonts(), ...pictures]), patience]),
  ]);
}

export function showMissingBack(): void {
  setPreparing(true);
  const notice = element(
    html`<div class="table-preparation" data-part="veil" role="status"><b>Le dos de cartes ne peut pas se charger.</b><p>Vérifiez la connexion, puis réessayez.</p>${button(
      'Réessayer',
      'retry-table-preparation',
      { class: 'primary', icon: 'refresh' },
    )}${button('Retour', 'exit-game', { icon: 'back' })}</div>`,
  );
  const app = document.getElementById('app')!;
  const veil = app.querySelector('.table-preparation');
  touch(veil);
  if (veil) veil.replaceWith(notice);
  else app.append(notice);
}
