/*
 * Draws the panel that selects, moves and turns objects of the salon with buttons, and keeps it in
 * step with the 3D view. Buttons don't change the layout themselves: they send a placement
 * command, and the view answers with events that update `arranging`, the draft and the panel. Undo
 * and redo go the other way, changing the draft first and then sending the resulting layout to the
 * view. Commands and events have no effect unless `isArranging()` holds.
 */
import type { PlacedObject, PlacementStep } from '../../../shared/protocol/studio';
import { registerControls, registerFields } from '../../core/actions';
import { on } from '../../core/events';
import { hub } from '../../core/hub';
import { state } from '../../core/state';
import { choices, field, html, icon, type Markup } from '../../kit';
import { rememberFocus, restoreFocus } from '../../kit/focus';
import { type Part, part, redraw } from '../../kit/parts';
import { studioCommand } from '../host/studio-state';
import { arranging, isArranging, setPlacementMode, stepBack, takeLayout } from './arranging';
import { updateSaveState } from './save-bar';
import './arrange-panel.css';

/**
 * How far one press of an arrow shifts `u` or `v`. `v` grows downwards, so "up" sends -0.025.
 */
const STEP = 0.025;
const DIRECTIONS = [
  { direction: 'up', name: 'Haut', u: 0, v: -STEP },
  { direction: 'left', name: 'Gauche', u: -STEP, v: 0 },
  { direction: 'right', name: 'Droite', u: STEP, v: 0 },
  { direction: 'down', name: 'Bas', u: 0, v: STEP },
] as const;
/**
 * Up and down share an icon name; the buttons differ in their `aria-label` and
 * `data-placement-move`.
 */
const ARROWS = { up: 'up', left: 'back', right: 'arrow', down: 'up' };

/**
 * Undefined when nothing is selected or when the selected key is no longer among the reported
 * objects; the panel then shows its note in place of the arrows.
 */
const selected = () => arranging.objects.find(({ key }) => key === state.studio.roomLayoutUI?.selected);

/** What moves the objects of the salon, for whoever doesn't drag them. */
export function roomEditorPanel(): Part {
  const { objects, undo, redo } = arranging;
  const object = selected();
  // Until the view has reported its objects there is nothing to choose or put back, so the list
  // and the reset button are disabled.
  const isUnknown = !objects.length && html` disabled`;
  return part(
    'layout',
  )`<section class="placement-panel" data-placement-panel aria-label="Disposition des objets"><p>Touchez un objet, puis faites-le glisser avec le doigt. Enregistrez votre disposition.</p>${part(
    'select',
  )`<div>${field(
    html`<span class="visually-hidden">Objet à disposer</span>`,
    html`<select data-placement-select${isUnknown}>${choices(
      [
        ['', objects.length ? 'Choisir dans le salon' : 'Préparation des objets…'],
        ...objects.map(({ key, label }) => [key, label] as const),
      ],
      object?.key ?? '',
    )}</select>`,
  )}</div>`}${
    object
      ? mover(object)
      : part('note')`<p class="muted">Les éléments intégrés à un intérieur restent assemblés.</p>`
  }${part('steps')`<div class="placement-steps">${[
    step('undo', 'Annuler le geste', undo.length),
    step('redo', 'Rétablir', redo.length),
  ]}</div>`}${part(
    'reset',
  )`<button type="button" class="btn wide" data-placement-reset${isUnknown}>Replacer les objets</button>`}${part(
    'help',
  )`<details><summary>Disposition en partie${icon('chevron')}</summary><p class="muted">Les sièges s’adaptent au nombre de joueurs. Les objets intégrés à l’intérieur restent assemblés ; les réglages des modèles sont conservés.</p></details>`}</section>`;
}

/**
 * The name serves as the key of the part and as the end of the data attribute that leads to
 * `placementUndo` or `placementRedo`. With 0 steps left the button is disabled.
 */
const step = (name: string, text: string, steps: number): Part =>
  part(
    name,
  )`<button type="button" class="btn" ${html`data-placement-${name}`}${!steps && html` disabled`}>${text}</button>`;

function supportOf({ support }: PlacedObject): string {
  // Comes first because such an object can still be turned, while the other two texts speak of
  // where it may be moved.
  if (support === 'fixed') return 'Position liée au support d’origine · rotation disponible';
  return support === 'floor' ? 'Posé au sol' : 'Fixé au mur · déplacement horizontal et hauteur';
}

/**
 * `movable` disables the arrows only; the turning buttons stay usable. `data-u` and `data-v` are
 * read back as numbers by `placementMove`.
 */
const mover = (object: PlacedObject): Part =>
  part(
    'mover',
  )`<div class="placement-mover"><p role="status" data-placement-status>${supportOf(object)}</p><div class="placement-arrows" role="group" aria-label="Déplacer ${object.label}">${DIRECTIONS.map(
    ({ direction, name, u, v }): Markup =>
      html`<button type="button" class="icon-button raised" aria-label="${name}" data-placement-move="${direction}" data-u="${u}" data-v="${v}"${
        !object.movable && html` disabled`
      }>${icon(ARROWS[direction])}</button>`,
  )}</div><div class="placement-turns"><button type="button" class="btn" data-placement-rotate="-15">↶ 15°</button><button type="button" class="btn" data-placement-rotate="15">↷ 15°</button></div></div>`;

/** News of the 3D view come with every gesture, and concern nothing else on the page. */
function sync(): void {
  const place = document.querySelector('.universe-panel-scroll');
  const panel = place?.querySelector('[data-placement-panel]');
  if (!place || !panel) return;
  // Remembered before the redraw, which may replace the focused button, and restored only if the
  // focus has really left the panel's container.
  const focus = rememberFocus(place);
  redraw(panel, roomEditorPanel());
  if (focus && !place.contains(document.activeElement)) restoreFocus(place, focus);
}

/** Right above the arrows: whoever presses them looks there. */
function say(text: string): void {
  const status = document.querySelector('[data-placement-status]');
  // The paragraph is a live status region: writing the same text with every gesture would give
  // screen readers a needless change.
  if (status && status.textContent !== text) status.textContent = text;
}

on('korvane-placement-state', ({ objects, selected: key }) => {
  if (!isArranging()) return;
  arranging.objects = objects ?? [];
  // `isArranging()` has just found `roomLayoutUI` set and editing, which is what the `!` relies
  // on.
  state.studio.roomLayoutUI!.selected = key ?? '';
  sync();
});
on('korvane-placement-change', ({ layout }) => {
  if (!isArranging()) return;
  // The draft and the history take the layout first, so that the save bar and the undo buttons are
  // refreshed from the new state.
  takeLayout(layout);
  const object = selected();
  // Puts the description of the support back where a notice may still stand.
  if (object) say(supportOf(object));
  updateSaveState();
  sync();
});
on('korvane-placement-notice', ({ message }) => {
  if (isArranging()) say(message);
});

const send = (placement: PlacementStep): void => {
  if (isArranging()) studioCommand('placement', placement);
};

function goBack(from: 'undo' | 'redo'): void {
  // False outside the mode, undefined when that side of the history is empty; either way nothing
  // is sent. Should the view report the same layout back, `takeLayout` finds it equal to the last
  // one and keeps the redo steps.
  const layout = isArranging() && stepBack(from);
  if (!layout) return;
  send({ operation: 'layout', layout });
  updateSaveState();
  sync();
}

registerControls({
  placementMode(mode) {
    const editing = mode === 'edit';
    // Setting the mode starts a new history, so asking for the mode that is already on must not
    // get that far.
    if (editing !== isArranging()) setPlacementMode(editing);
  },
  placementMove: (_, { dataset }) => send({ operation: 'move', u: Number(dataset.u), v: Number(dataset.v) }),
  // The buttons give degrees and the command takes radians: 15 becomes 15 × π / 180, about 0.262.
  placementRotate: (degrees) => send({ operation: 'rotate', delta: (Number(degrees) * Math.PI) / 180 }),
  placementUndo: () => goBack('undo'),
  placementRedo: () => goBack('redo'),
  // Only asks; the reset is sent by the button inside the dialog, through
  // `placementResetConfirmed`.
  placementReset: () =>
    hub.modal(
      'Replacer les objets',
      html`<p>Replacer les objets sans modifier leurs matières ni leurs effets ?</p><button type="button" class="btn primary wide" data-placement-reset-confirmed>Replacer les objets</button><button type="button" class="btn wide" data-action="close-modal">Annuler</button>`,
      'placement',
    ),
  placementResetConfirmed() {
    hub.closeModal();
    send({ operation: 'reset' });
  },
});
registerFields({
  // The selection on the page isn't set here: it follows when the view reports its state.
  placementSelect: (_, { value }) => send({ operation: 'select', key: value }),
});
