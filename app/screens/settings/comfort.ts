/*
 * Supplies the comfort half of the sound dialog, the public history, and the work that follows
 * each render. `syncComfort` updates contrast, status, history and caption, then passes the game
 * on to be spoken and looks after invitations, absences and countdowns. Between renders just the
 * countdown goes on, by its own timer. `away` and `tick` carry over from one call to the next, so
 * absences aren't repeated and timers don't pile up.
 */
import type { GameView } from '../../../shared/game';
import { registerActions } from '../../core/actions';
import { sayAloud } from '../../core/aloud';
import { gameView } from '../../core/game-view';
import { hub } from '../../core/hub';
import { currentIdentity } from '../../core/server';
import { state } from '../../core/state';
import { spaced } from '../../core/typography';
import { choices, field, html, type Markup } from '../../kit';
import { fill } from '../../kit/fill';
import './comfort.css';
import './comfort-light';
import { invitationNotice } from '../../online/room/invitation';
import { isOn, SOUND_MOODS } from './fields';
import { speakGame } from './spoken-game';

const LAST_EVENTS = 20;
const TICK = 250;

const GRAPHICS = [
  ['auto', 'Automatique'],
  ['economy', 'Économie'],
  ['quality', 'Qualité'],
] as const;

/** The second half of the dialog about sound and comfort at the table. */
export function comfortSettings(): Markup {
  const { graphics, soundMood, highContrast } = state.settings;
  return html`<hr><h3>Image et confort</h3>${field(
    'Qualité du décor',
    html`<select data-comfort="graphics">${choices(GRAPHICS, graphics)}</select>`,
    'Les cartes restent nettes. Le décor s’adapte à la table et au téléphone ; une température élevée donne priorité au refroidissement.',
  )}<small data-quality-status role="status">${qualityStatus()}</small>${field(
    'Ambiance sonore',
    html`<select data-comfort="soundMood">${choices(SOUND_MOODS, soundMood)}</select>`,
    'Adapte le rythme et l’intensité des sons, sans modifier vos volumes.',
  )}${checkbox('highContrast', 'Renforcer le contraste des cartes et des commandes', highContrast)}${checkbox(
    'actionCaptions',
    'Afficher les actions importantes en texte',
    isOn('actionCaptions'),
  )}`;
}

const checkbox = (setting: string, text: string, checked: boolean) =>
  html`<label class="comfort-check"><input type="checkbox" data-comfort="${setting}"${checked && html` checked`}><span>${text}</span></label>`;

const qualityStatus = () =>
  state.studio.graphicsStatus || 'Le décor sera ajusté à la prochaine vue du salon.';

/** What everybody at the table has seen; nothing of anybody's hand. */
export const publicHistory = (game?: GameView): Markup =>
  html`<p class="muted">Seulement les actions publiques ; aucune main adverse n’est dévoilée.</p><ol class="public-history" tabindex="0">${historyItems(game)}</ol>`;

function historyItems(game?: GameView): Markup {
  // `slice` makes a copy, so `reverse` doesn't turn round the game's own list. Without a game the
  // list is empty and the placeholder shows.
  const events = game?.events.slice(-LAST_EVENTS).reverse() ?? [];
  return events.length
    ? html`${events.map(({ text }) => html`<li>${text}</li>`)}`
    : html`<li>Aucune action pour le moment.</li>`;
}

// Filled once on opening; `followGame` keeps the open list current after that.
registerActions({
  'game-history': () => hub.modal('Les dernières actions', publicHistory(gameView()), 'game-history'),
});

/** Brings what lies over the screens in line with the game and the settings, after each render. */
export function syncComfort(game?: GameView): void {
  // Written as `true` or `false`, so a style has to test the value and not just the presence of
  // the attribute.
  document.body.dataset.highContrast = String(state.settings.highContrast);
  for (const status of document.querySelectorAll('[data-quality-status]'))
    status.textContent = qualityStatus();
  if (game) followGame(game);
  // Away from the game screen nothing is passed, even if a game is running.
  speakGame(state.page.route === 'game' ? game : undefined, isOn('actionCaptions'));
  invitationNotice();
  tellAway();
  countDown();
}

let away: (string | undefined)[] = [];

/** Said once for everybody who loses the connection, while the number on the table runs on. */
function tellAway(): void {
  const notices = [...document.querySelectorAll<HTMLElement>('[data-away]')];
  // The player's own identity is added to those already announced, so nobody hears of their own
  // absence.
  for (const { dataset, textContent } of notices)
    if (![...away, currentIdentity()].includes(dataset.away)) sayAloud(textContent!);
  // Replaced, not extended: someone who comes back and drops out again is announced again.
  away = notices.map(({ dataset }) => dataset.away);
}

function followGame(game: GameView): void {
  const history = document.querySelector('.public-history');
  if (history) {
    // Refilling the list can move the scroll position, which would disturb somebody reading older
    // actions.
    const { scrollTop } = history;
    fill(history, historyItems(game));
    history.scrollTop = scrollTop;
  }
  const caption = document.querySelector('[data-action-caption]');
  if (caption) caption.textContent = isOn('actionCaptions') ? spaced(game.events.at(-1)?.text ?? '') : '';
}

let tick: ReturnType<typeof setTimeout> | undefined;

/** Brings each `countdown` of the page up to date. */
function countDown(): void {
  // Renders and the timer both lead here; clearing first leaves one timer at a time.
  clearTimeout(tick);
  const countdowns = document.querySelectorAll<HTMLElement>('[data-deadline]');
  // With no countdown on the page the timer stops, until a later render brings one.
  if (!countdowns.length) return;
  // Set before the check for a hidden page, so the numbers catch up within a tick once it is
  // visible.
  tick = setTimeout(countDown, TICK);
  if (document.hidden) return;
  for (const countdown of countdowns) {
    const left = Number(countdown.dataset.deadline) - Date.now();
    // Rounded up, so 1,400 ms shows 2 and the last 100 ms still show 1; a past deadline shows 0.
    const seconds = String(Math.max(0, Math.ceil(left / 1000)));
    // The timer runs four times a second, but the text is touched only when the second changes.
    if (countdown.textContent !== seconds) countdown.textContent = seconds;
  }
}
