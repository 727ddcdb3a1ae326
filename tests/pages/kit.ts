/*
 * Draws one fixed screen from the application's own controls and frame, so that they can be tried
 * in a browser without starting the whole application. The listeners and the hub are set up first,
 * then the shared state is filled, and only then is the screen drawn. A test works through what is
 * put on window: it can redraw, start a piece of pending work, change the state and read which
 * events were heard.
 */
import '../../app/kit/styles.css';
import { installHub } from '../../app/core/hub';
import { state } from '../../app/core/state';
import {
  button,
  choices,
  field,
  header,
  html,
  iconButton,
  listRow,
  type Markup,
  pill,
  range,
  rowContent,
  switchRow,
} from '../../app/kit';
import { fill } from '../../app/kit/fill';
import { rememberFocus, restoreFocus } from '../../app/kit/focus';
import '../../app/kit/sliders';
import '../../app/kit/themed-select';
import { pending } from '../../app/shell/busy';
import { listenToControls } from '../../app/shell/controls';
import { ludoShell } from '../../app/shell/frame';
import '../../app/shell/frame-menu';
import { setNotificationCount } from '../../app/shell/notification-count';

listenToControls();
// Answers true and goes nowhere, so this screen stays whatever route a control asks for.
installHub({ navigate: () => true });

const LEVELS = [
  ['easy', 'Détente'],
  ['normal', 'Équilibré'],
  ['hard', 'Stratège'],
] as const;

const level = (name: string, label: string, attrs?: Markup) =>
  field(label, html`<select name="${name}" ${attrs}>${choices(LEVELS, 'normal')}</select>`, 'Au choix');

const screen = html`${header('Nouvelle partie', 'Jouez face aux robots.')}
<section class="panel stitched stack">${level('level', 'Difficulté des robots')}
${switchRow('sound', 'Effets', 'Les sons des cartes.', true)}
${range('Volume', 25, { max: 100, attrs: html`name="volume"` })}
<div class="cluster">${pill('Confortable', 'good')}${pill('Banque réduite', 'warn')}${pill('Insuffisant', 'bad')}${pill('5 / 20')}</div>
${button('Lancer la partie', 'start', { class: 'primary big wide', icon: 'play' })}
${button('Plus tard', 'later', { class: 'wide' })}${button('Ignorer', 'ignore', { class: 'link' })}</section>
<div class="rows">${listRow('Mes amis', html`data-route="friends"`, { text: 'Retrouvez vos joueurs' })}
<details class="disclosure"><summary class="list-row">${rowContent('Règles', { end: 'chevron' })}</summary><p>Corps</p></details></div>
<section class="modal" role="dialog" aria-label="Réglages"><header><h2>Réglages</h2>${iconButton('Fermer', 'close', html`data-action="close-modal"`)}</header>
${level('dialog-level', 'Ambiance')}</section>
<div style="width: 100px">${level('narrow', 'Rythme')}</div>`;

// The state is changed in place, because the modules that import it hold this same object.
Object.assign(state, {
  server: 'https://a.example',
  auths: { 'https://a.example': { id: 'me', token: 't' } },
  profile: { name: 'Awa Diop', avatar: 'gold' },
  setup: { players: 4 },
});
Object.assign(state.page, { route: 'setup' });
const app = document.getElementById('app')!;
const draw = () => fill(app, ludoShell(screen));
draw();

/** As a render does on the same route. */
function redraw() {
  // The focus is noted before drawing, since fill may replace the element that had it.
  const focus = rememberFocus(app);
  draw();
  restoreFocus(app, focus);
}
/**
 * The caller sets how long the work lasts: wait(500) stays pending for about half a second.
 */
const wait = (milliseconds: number) =>
  pending('Retour au salon…', () => new Promise((done) => setTimeout(done, milliseconds)));

Object.assign(window, { setNotificationCount, state, redraw, wait, heard: [] as string[] });
// Both events bubble up to the document, so one listener for each hears all named controls.
// Choosing hard in the first list is noted as 'change level=hard'.
for (const name of ['input', 'change'])
  document.addEventListener(name, ({ target }) => {
    const { name: control, value } = target as HTMLInputElement;
    (window as unknown as { heard: string[] }).heard.push(`${name} ${control}=${value}`);
  });
