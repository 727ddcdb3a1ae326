/*
 * Sets up a page that shows the 3D room outside the application's own shell. The saved state is
 * merged with the fields of the address and copied into the shared state, an offline game is
 * dealt, and a toolbar is filled in. From then on whatever calls for a new picture goes through
 * render, which first replaces the mark-up of the screen and then hands over to the room module.
 * The toolbar changes the salon object in place, so the state has to be complete before the
 * toolbar reads its first values from it.
 */
import '../../app/kit/styles.css';
import { gameView } from '../../app/core/game-view';
import { initialState } from '../../app/core/initial-state';
import { restoreSave } from '../../app/core/restore-save';
import { SAVE_KEY } from '../../app/core/save';
import { state } from '../../app/core/state';
import { theme } from '../../app/core/theme';
import { setRoute } from '../../app/core/whereabouts';
import { choices, html } from '../../app/kit';
import { fill } from '../../app/kit/fill';
import * as room from '../../older/room3d/room-3d';
import '../../app/salon/room-views';
import { editedSalon } from '../../app/salon/edited-salon';
import { listenToControls } from '../../app/shell/controls';
import { tableScreen } from '../../app/table/screen';
import { older } from '../../older/state';
import { BOT_PERSONAS } from '../../shared/bots/personas';
import { createGame, LOCAL_PLAYER } from '../../shared/game';
import { normalizeSalon } from '../../shared/salon';

// Shows the room as the address asks (?mode=game&players=20, ?mode=visit, ?graphics=economy, or any field of the salon as
// JSON or text) and keeps what the player arranges, as the game does.

const saved = initialState(restoreSave(localStorage.getItem(SAVE_KEY)));

const query = Object.fromEntries(new URLSearchParams(location.search));
const { mode = 'salon', players = '6', graphics = 'auto', ...fields } = query;
/**
 * Only what begins with a bracket, a brace or a digit is read as JSON: lighting=40 becomes the
 * number 40, while background=background-night stays text. A value such as 3d would throw here.
 */
const read = (value: string): unknown => (/^[[{\d]/.test(value) ? JSON.parse(value) : value);
const wanted = Object.fromEntries(Object.entries(fields).map(([key, value]) => [key, read(value)]));
/**
 * The address comes last, so it wins over the saved salon, and its values don't pass through
 * normalizeSalon.
 */
const shown = { ...normalizeSalon(saved.salon), ...wanted };
const settings = { ...saved.settings, graphics: graphics as typeof saved.settings.graphics };
// On a visit the last argument is false, which Object.assign skips, so the player's own salon
// stays as it was saved.
Object.assign(state, saved, { settings }, mode !== 'visit' && { salon: shown });
if (mode === 'visit') state.online.visitingSalon = { salon: shown, owner: { id: 'awa', name: 'Awa' } };
/** As the player has left it. */
const salon = () => (mode === 'visit' ? shown : editedSalon());

setRoute(mode);
state.offlineId = 'essai';
state.offline = createGame({
  players: Array.from({ length: Number(players) }, (_, index) => {
    if (!index) return { id: LOCAL_PLAYER, name: 'Camille' };
    // Seat 0 is the local player, so the personas start at seat 1. Every third seat is no bot:
    // with six players that is seat 3 alone.
    const { id, name } = BOT_PERSONAS[index - 1]!;
    return { id, name, avatar: id, bot: index % 3 !== 0 };
  }),
  deckCount: 4,
  seed: 5,
});

const BACKGROUNDS = [
  ['background-lounge', 'Salon'],
  ['background-garden', 'Jardin'],
  ['background-night', 'Nuit'],
  ['background-aurora', 'Aurore'],
] as const;
const VIEWS = { front: 'Face', back: 'Dos', top: 'Dessus', reset: 'Recentrer' };

const tools = document.querySelector<HTMLFormElement>('#tools')!;
const screen = document.querySelector('#screen')!;
fill(
  tools,
  html`<select name="background" aria-label="Décor">${choices(BACKGROUNDS, salon().background)}</select>
${Object.entries(VIEWS).map(([view, name]) => html`<button type="button" data-room-view="${view}">${name}</button>`)}
<button type="button" name="edit" aria-pressed="false">Déplacer les meubles</button>
<label>Lumière <input type="range" data-salon="lighting" min="25" max="90" value="${salon().lighting}"></label>
<small data-quality-status></small>`,
);

/** As after every render of the application: a new host, the same room. */
async function render(): Promise<void> {
  fill(
    screen,
    mode === 'game'
      ? tableScreen(gameView())
      : html`<div class="room-stage"><div class="room3d-host" role="group" data-room3d="${mode}" aria-label="Visite du salon en 3D"><p role="status">Ouverture du salon 3D…</p></div></div>`,
  );
  theme();
  await room.syncRoom3D(mode === 'game' ? gameView() : undefined);
}

listenToControls();
tools.addEventListener('input', ({ target }) => {
  const { name, value, dataset } = target as HTMLInputElement;
  if (dataset.salon) salon().lighting = Number(value);
  if (name !== 'background') return;
  salon().background = value;
  void render();
});
tools.addEventListener('click', ({ target }) => {
  const { name } = target as HTMLButtonElement;
  if (name !== 'edit') return;
  // The flag is turned before the render, so that the room is synced with the new value.
  older.sceneEdit = !older.sceneEdit;
  (target as HTMLButtonElement).ariaPressed = String(older.sceneEdit);
  void render();
});

Object.assign(window, { room, state, render });
await render();
