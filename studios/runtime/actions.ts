/*
 * Carries out what the application asks of this page by message. hearApplication checks where a
 * message comes from and hands it to its entry in ACTIONS; the handlers work through the functions
 * on the shared page record and the flags in bridge. Changes to composed objects run between a
 * suspend and a resume of the placement. With reduced motion a still picture is requested
 * afterwards, unless the action draws for itself.
 */
import { MOUSE, TOUCH } from 'three';
import type { AppMessage, StudioAction } from '../../shared/protocol/studio';
import { clamp, isFiniteNumber, isRecord } from '../../shared/values';
import { interactive, page } from '../page';
import { cameraView } from './camera-views';
import { configure } from './configure';
import { effects, tuning } from './look';
import { renderStillSoon } from './rendering';
import { messageOf, send } from './send';
import { bridge, collection, keepPace, stopGlide } from './state';
import { legacyNavigationBounds } from './view-limits';

type Action = StudioAction['action'];
type Message<Name extends Action> = StudioAction & { action: Name };

/** After a change that the picture depends on: a game is framed anew, the salon screen keeps its view. */
export function frameAgain(): void {
  if (bridge.mode === 'game') cameraView('game');
  else if (bridge.universeMode) cameraView(bridge.lastView);
}

export function setCardMotion(flying: unknown): void {
  bridge.cardMotion = Boolean(flying);
  keepPace();
  // While cards fly no still picture is requested here; the one after their landing shows where
  // they lie.
  if (!bridge.cardMotion && bridge.reduceMotion) renderStillSoon();
}

function changeSettings({ id, values }: Message<'library-settings' | 'object-settings'>): void {
  stopGlide();
  const model = bridge.libraryDefinitions.find((one) => one.id === id);
  // An unknown id, a page without this function or an empty answer from it leaves the values as
  // they came.
  const settings = (model && page.kvLibraryNormalizeSettings?.(model, values)) || values;
  if (id.startsWith('atelier-')) page.kvLibrarySettings?.(id, settings);
  else if (id.startsWith('table-')) {
    tuning(settings);
    effects(settings);
    if (settings.cameraPreset) cameraView(String(settings.cameraPreset));
  } else page.kvNaturalModelSettings?.(id, settings);
  // Comes after the preset, so that during a game the game's own view wins over it.
  frameAgain();
}

function runCommand({
  id,
  key,
  toolKey,
  actionName,
  payload,
}: Message<'library-command' | 'object-command'>): void {
  stopGlide();
  // The id is spread in last, so an id inside the payload can't replace it. For other ids only the
  // two camera commands do anything.
  if (id.startsWith('atelier-')) page.kvLibraryCommand?.(toolKey || key, { ...payload, id });
  else if (['camera-reset', 'recenter'].includes(actionName || key)) cameraView('orbit');
  if (bridge.mode === 'game') cameraView('game');
}

function navigate({ pan, zoom }: Message<'navigate'>): void {
  if (!bridge.visitMode) return;
  stopGlide();
  const { camera, controls } = page;
  if (typeof pan === 'boolean') {
    // Mouse and single finger change together; without a boolean both keep what they do now.
    controls.mouseButtons.LEFT = pan ? MOUSE.PAN : MOUSE.ROTATE;
    controls.touches.ONE = pan ? TOUCH.PAN : TOUCH.ROTATE;
  }
  if (isFiniteNumber(zoom)) {
    const away = camera.position.clone().sub(controls.target);
    // The zoom multiplies the distance to the target, so values below 1 come nearer. With a
    // minDistance of 2, a zoom of 0.5 from 3 away gives 1.5 and is held at 2.
    away.setLength(clamp(away.length() * zoom, controls.minDistance, controls.maxDistance));
    camera.position.copy(controls.target).add(away);
  }
  controls.update();
}

function rotate(): void {
  if (bridge.reduceMotion)
    send('notice', { message: 'La rotation automatique est désactivée avec les animations réduites.' });
  else {
    page.controls.autoRotate = !page.controls.autoRotate;
    page.controls.autoRotateSpeed = 1.6;
  }
}

function moveProp(): void {
  // Only the page with the furnished tables has this function, and the call below doesn't check
  // for it.
  if (collection() !== 'interactive') return;
  if (bridge.reduceMotion)
    send('notice', { message: 'L’animation de l’accessoire est désactivée avec les animations réduites.' });
  else interactive.triggerSpecialTableProp();
}

/** The table's own cards are put away until somebody plays with them. */
const withCards = (act: () => void) => () => {
  // During a game the demonstration cards stay as they are, whatever is asked of them.
  if (!page.gameplayGroup || bridge.mode === 'game') return;
  page.gameplayGroup.visible = true;
  act();
};

function flipCards(): void {
  if (bridge.reduceMotion) for (const card of page.dealtCards ?? []) page.flipSingleCard?.(card);
  else page.flipAllDealtCards?.();
}

/**
 * The mapped type demands a handler for each action and gives it the message of that action alone.
 */
const ACTIONS: { [Name in Action]: (message: Message<Name>) => unknown } = {
  configure,
  viewport({ viewport }) {
    page.kvGameViewport = viewport;
    page.kvLibraryViewport = viewport;
    frameAgain();
    // In these cases two still pictures are requested here, even without reduced motion, as when
    // cards fly in a game.
    const rests = bridge.reduceMotion || !bridge.appActive || (bridge.mode === 'game' && bridge.cardMotion);
    if (rests) renderStillSoon(2);
  },
  active({ value }) {
    bridge.appActive = Boolean(value);
    keepPace();
  },
  'card-motion': ({ value }) => setCardMotion(value),
  'library-settings': changeSettings,
  'object-settings': changeSettings,
  'library-command': runCommand,
  'object-command': runCommand,
  placement: (step) => page.kvPlacementCommand?.(step),
  camera({ view }) {
    cameraView(view);
    legacyNavigationBounds();
  },
  'room-view'({ view }) {
    if (!['interior', 'exterior', 'auto'].includes(view)) return;
    // The choice is kept during a game too, but the camera moves only outside of one. 'auto' is
    // remembered as such and shown as 'room'.
    bridge.naturalView = view;
    if (bridge.mode === 'game') return;
    cameraView(view === 'auto' ? 'room' : view);
    legacyNavigationBounds();
  },
  navigate,
  tuning: ({ values }) => tuning(values),
  // Only a real true shows the controls; a value such as 1 hides them.
  advanced: ({ value }) => document.body.classList.toggle('show-studio-ui', value === true),
  rotate,
  prop: moveProp,
  deal: withCards(() => page.dealNextCard?.()),
  flip: withCards(flipCards),
  reset: withCards(() => page.resetCardsOnTable?.()),
};

/** These draw for themselves, or change nothing to be seen. */
const DRAW_THEMSELVES = new Set<Action>(['configure', 'viewport', 'active', 'card-motion']);
/** These change composed objects, which must stand where their maker put them meanwhile. */
const CHANGE_OBJECTS = new Set<Action>([
  'library-settings',
  'object-settings',
  'library-command',
  'object-command',
]);

const isFromApplication = ({ source, origin, data }: MessageEvent): boolean =>
  source === window.parent && origin === location.origin && isRecord(data) && data.source === 'korvane-app';

/**
 * Messages that arrive before the page is ready are dropped, not kept for later.
 */
export function hearApplication(event: MessageEvent): void {
  if (!bridge.ready || !isFromApplication(event)) return;
  const message = event.data as AppMessage;
  const { action } = message;
  // What the suspend returns is handed back to the resume below, which stands in finally so that a
  // handler that throws can't leave the placement suspended.
  const arrangement = CHANGE_OBJECTS.has(action) ? page.kvPlacementSuspend?.() : undefined;
  try {
    // Looks at own keys only, so a name that objects inherit, such as 'toString', finds no
    // handler. An unknown action is passed over without an error.
    if (Object.hasOwn(ACTIONS, action)) (ACTIONS[action] as (message: AppMessage) => unknown)(message);
    if (bridge.reduceMotion && !DRAW_THEMSELVES.has(action)) renderStillSoon();
  } catch (error) {
    send('error', { message: messageOf(error), action: action as Exclude<Action, 'configure'> });
  } finally {
    page.kvPlacementResume?.(arrangement);
  }
}
