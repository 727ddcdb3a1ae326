import { REVISION } from 'three';
import { page } from '../page';
import { frameAgain, hearApplication, setCardMotion } from './actions';
import { cameraView } from './camera-views';
import './clutter';
import { builtTables } from './configure';
import { drawPlainlyWhileDragged } from './dragging';
import { watchGraphics } from './graphics-loss';
import { readEffects, readTuning } from './look';
import { clearNaturalContext } from './natural-context';
import {
  chooseQuality,
  drawNow,
  isDragged,
  renderStillSoon,
  watchGraphicsCard,
  wrapRenderer,
} from './rendering';
import { send } from './send';
import { linkInPeace } from './shaders';
import { bridge, showsOwnControls, standsAlone, stopGlide } from './state';
import { disposeNavigation } from './view-limits';

declare module '../page' {
  interface StudioRuntime {
    kvStudioCardMotion(flying: boolean): void;
    kvStudioDispose(): void;
  }
}

/** The page's own demonstration deals its cards at 300, 550 and 800 ms. */
const AFTER_EACH_DEAL = [350, 600, 850];

let forgetGraphics = () => {};

/** Gives everything back; the application does so before it puts another frame in the place of this one. */
function dispose(): void {
  if (!bridge.ready) return;
  clearNaturalContext();
  disposeNavigation();
  page.kvPlacementDispose?.();
  page.kvNaturalRoomCancel?.();
  page.kvLibraryDispose?.();
  page.kvStudioEndInteraction?.();
  page.kvStudioRunning?.(false);
  page.controls.dispose();
  const renderer = page.renderer!;
  // The context is given up on purpose: that is nothing to report.
  forgetGraphics();
  bridge.ready = false;
  renderer.dispose();
  renderer.forceContextLoss();
}

function turnWindow(): void {
  if (showsOwnControls()) return;
  if (bridge.mode === 'game') frameAgain();
  else cameraView(bridge.lastView);
  // A canvas of another size is empty until something is drawn.
  if (bridge.reduceMotion) renderStillSoon(2);
  else drawNow();
}

function start(): void {
  const { renderer, controls } = page;
  if (!renderer) {
    send('error', { message: 'Le moteur WebGL n’a pas pu démarrer.' });
    return;
  }
  const canvas = renderer.domElement;
  wrapRenderer();
  bridge.originalMinDistance = controls.minDistance;
  bridge.ready = true;
  forgetGraphics = watchGraphics(renderer, (message) => send('error', { message }));
  watchGraphicsCard();
  linkInPeace(renderer);
  page.kvStudioDispose = dispose;
  if (!standsAlone()) page.kvCleanOriginalTables!();
  page.kvStudioGraphicsQuality = chooseQuality;
  chooseQuality();

  controls.dampingFactor = 0.16;
  controls.addEventListener('start', stopGlide);
  drawPlainlyWhileDragged(canvas);
  const modelHasAll = () => bridge.visitMode || bridge.universeMode || showsOwnControls();
  page.kvBindPageScroll!(canvas, send, page.kvStudioEndInteraction, modelHasAll);
  controls.addEventListener('change', () => {
    page.kvNaturalRoomView?.(page.camera);
    if (bridge.reduceMotion && !isDragged()) renderStillSoon();
  });
  // After the page's own handling, so that the camera has its new shape.
  window.addEventListener('resize', turnWindow);
  for (const delay of AFTER_EACH_DEAL)
    setTimeout(() => {
      if (bridge.reduceMotion) renderStillSoon();
    }, delay);

  canvas.setAttribute('aria-label', 'Table 3D originale, glissez pour tourner et pincez pour zoomer');
  canvas.tabIndex = 0;
  send('ready', { themes: builtTables(), revision: REVISION });
}

/** Tells what somebody changed with the page's own controls, once all who listen to them have done their part. */
function announceSettings(): void {
  setTimeout(() => {
    if (!bridge.ready) return;
    if (showsOwnControls())
      send('settingschanged', { theme: page.currentTheme, values: readTuning(), effects: readEffects() });
    if (bridge.reduceMotion) renderStillSoon();
  });
}

/** Connects the page to the application that shows it. To be called last, before the page starts. */
export function connectApplication(): void {
  document.body.classList.add(standsAlone() ? 'show-studio-ui' : 'in-application');
  page.kvStudioCardMotion = setCardMotion;
  window.addEventListener('message', hearApplication);
  window.addEventListener('error', ({ message }) => send('error', { message }));
  window.addEventListener('load', start);
  document.addEventListener('input', ({ target }) => {
    if ((target as Element).id.startsWith('slider-')) announceSettings();
  });
  document.addEventListener('click', ({ target }) => {
    if ((target as Element).closest('button')) announceSettings();
  });
  document.addEventListener('keydown', ({ key }) => {
    if (key === 'Escape' && showsOwnControls()) send('closeadvanced', {});
  });
}
