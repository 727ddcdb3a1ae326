import { type Camera, Color, type CylinderGeometry, type Object3D, type Scene, type Vector3 } from 'three';
import type { EffectComposer } from 'three/examples/jsm/postprocessing/EffectComposer';
import { page } from '../page';
import { moveLights } from '../tables/lights';
import { clearAround, layEvening, layUnderObjects } from './bare-salon';
import { isMesh } from './camera-navigation';
import { eveningRings } from './composer/backdrop';
import { frameFence } from './frame-fence';
import { ensureNaturalContext, ROOM_LAYER } from './natural-context';
import { asPicture } from './shaders';
import { bridge } from './state';
import { constrainLegacyNavigation, isNavigationActive } from './view-limits';

declare module '../page' {
  interface StudioRuntime {
    /** Pictures whose completion was watched, and how often somebody asked too early. */
    kvStudioGPUstats: { frames: number; waits: number };
    kvStudioFrameReady(): boolean;
    kvStudioGraphicsQuality(quality?: string): void;
  }
}

/** What is seen of the lamp's light in the haze while the sun shines into the room. */
const BY_DAY = 0.3;

/** What lies around a room in which a game is played. */
const NIGHT = new Color(0x0d1740);

const isStudioFloor = (part: Object3D): boolean => {
  if (!isMesh(part) || part.geometry.type !== 'CylinderGeometry' || part.position.y >= -1.7) return false;
  return (part.geometry as CylinderGeometry).parameters.radiusTop >= 5;
};

/** Furniture alone makes no house. */
export const isHoused = ({ userData: { config } }: Object3D): boolean =>
  config?.interior !== 'studio' || config?.exterior !== 'none';

/** Neither in the room nor before its door: the house with its garden is a model on the table, as all rooms are. */
const isSeenFromAbove = () => (page.kvNaturalRoomContext?.root.userData.kvHostView ?? 'auto') === 'auto';

const isShownAlone = () => bridge.universeMode || bridge.visitMode;

/**
 * Puts everything that has to happen for a picture of the page's scene into the renderer itself, so that it holds for
 * whoever draws, the glow included. A furnished room is drawn first and the table over it, with one depth between them:
 * the room's lamps never light the table.
 */
export function wrapRenderer(): void {
  const renderer = page.renderer!;
  const draw = renderer.render.bind(renderer);
  const studioFloor = page.scene.children.find(
    (child) => child.type === 'Group' && child.children.some(isStudioFloor),
  );

  function drawRoomAndTable(scene: Scene, camera: Camera, room: Object3D) {
    const { inspect } = room.userData;
    const hidden = [
      (inspect || isHoused(room)) && studioFloor,
      inspect && page.rootTableGroup,
      inspect && page.gameplayGroup,
    ].filter((part): part is Object3D => Boolean(part) && (part as Object3D).visible);
    const { background, fog } = scene;
    const { autoClear } = renderer;
    const layers = camera.layers.mask;
    const haze = page.godRayUniforms?.uOpacity;
    const strength = haze?.value ?? 0;
    if (haze && isHoused(room) && room.userData.config?.timeOfDay === 'day') haze.value = strength * BY_DAY;
    try {
      const isModel = inspect ? isShownAlone() : isHoused(room) && isSeenFromAbove();
      if (isModel) scene.background = bridge.mode === 'game' ? NIGHT : eveningRings(page.camera);
      camera.layers.set(ROOM_LAYER);
      draw(scene, camera);
      renderer.autoClear = false;
      scene.background = null;
      // The haze of the dark studio would swallow the table as soon as one steps back to see the whole room.
      if (inspect || isHoused(room)) scene.fog = null;
      for (const part of hidden) part.visible = false;
      camera.layers.set(0);
      draw(scene, camera);
    } finally {
      camera.layers.mask = layers;
      if (haze) haze.value = strength;
      Object.assign(scene, { background, fog });
      renderer.autoClear = autoClear;
      for (const part of hidden) part.visible = true;
    }
  }

  renderer.render = (scene: Scene, camera: Camera) => {
    if (scene !== page.scene) return draw(scene, camera);
    if (camera === page.camera) {
      ensureNaturalContext();
      if (isNavigationActive() && bridge.mode !== 'game' && !page.kvLibraryActive)
        constrainLegacyNavigation();
    }
    page.kvNaturalRoomFollow?.();
    if (page.kvLibraryActive) {
      const restore = page.kvLibraryBeforeRender?.();
      const clear = layUnderObjects(scene);
      try {
        draw(scene, camera);
      } finally {
        clear?.();
        restore?.();
      }
      return;
    }
    const room = page.kvNaturalRoomRoot?.children.length ? page.kvNaturalRoomRoot : undefined;
    const drawAll = () => (room ? drawRoomAndTable(scene, camera, room) : draw(scene, camera));
    const isBare = !room || (!room.userData.inspect && !isHoused(room));
    if (!isBare || camera !== page.camera || !(isShownAlone() || bridge.mode === 'game')) return drawAll();
    const restore = isShownAlone()
      ? clearAround(scene, page.camera, studioFloor)
      : layEvening(scene, studioFloor);
    try {
      drawAll();
    } finally {
      restore();
    }
  };
}

/** Lets the page know when the graphics card has finished a picture, so that pictures never pile up there. */
export function watchGraphicsCard(): void {
  page.kvStudioGPUstats = { frames: 0, waits: 0 };
  const stats = page.kvStudioGPUstats;
  const gl = page.renderer!.getContext() as WebGL2RenderingContext;
  if (!gl.fenceSync) return;
  const fence = frameFence(gl);

  page.kvStudioFrameReady = () => {
    const isReady = fence.isReady();
    if (!isReady) stats.waits++;
    return isReady;
  };
  page.kvStudioAfterFrame = () => {
    fence.set();
    stats.frames++;
  };
}

const isNarrow = () => innerWidth < 700;
const DENSITIES: Record<string, () => number> = {
  economy: () => 0.8,
  quality: () => 2,
  auto: () => (isNarrow() ? 1.25 : 1.5),
};

/** Pixels of the picture for one of the page, while nobody drags. */
let normalRatio = 1;
let dragging = false;

/** A canvas that is told its size loses its picture, even when the size is the same. */
function setPixelRatio(ratio: number): void {
  if (page.renderer!.getPixelRatio() !== ratio) page.renderer!.setPixelRatio(ratio);
}

export function chooseQuality(quality = 'auto'): void {
  const most = Object.hasOwn(DENSITIES, quality) ? DENSITIES[quality]! : DENSITIES.auto!;
  normalRatio = Math.min(window.devicePixelRatio || 1, most());
  if (dragging) return;
  setPixelRatio(normalRatio);
  page.composer?.setPixelRatio(normalRatio);
}

export const isDragged = (): boolean => dragging;

/** While dragged, the model is drawn more coarsely; returns how coarsely. */
export function coarsen(): number {
  dragging = true;
  setPixelRatio(Math.min(normalRatio, isNarrow() ? 0.7 : 1));
  return page.renderer!.getPixelRatio();
}
export function refine(): void {
  dragging = false;
  setPixelRatio(normalRatio);
}

/** Who does without the glow at the moment; it waits until none of them is left. */
const plain = new Set<'dragging' | 'composition'>();
let waitingGlow: EffectComposer | undefined;

export function drawPlainly(reason: 'dragging' | 'composition', isPlain: boolean): void {
  if (isPlain) plain.add(reason);
  else plain.delete(reason);
  if (plain.size && page.composer) {
    waitingGlow = page.composer;
    page.composer = null;
  } else if (!plain.size && waitingGlow) {
    // The window may have changed meanwhile.
    waitingGlow.setPixelRatio(normalRatio);
    waitingGlow.setSize(innerWidth, innerHeight);
    page.composer = waitingGlow;
    waitingGlow = undefined;
  }
}

let drawing = false;

/** Draws one picture now, outside of the page's pace. */
export function drawNow(): void {
  if (!bridge.ready || drawing) return;
  drawing = true;
  try {
    page.controls.update();
    asPicture(page.animate);
    page.kvStudioAfterFrame?.();
  } finally {
    drawing = false;
  }
}

/** A card that is slower than this shows what it has. */
const PATIENCE = 5000;

/** Settles once the graphics card has finished the last picture: before that, the window may still be black. */
export async function finished(): Promise<void> {
  const end = performance.now() + PATIENCE;
  while (page.kvStudioFrameReady?.() === false && performance.now() < end)
    await new Promise((done) => setTimeout(done, 16));
}

/** Draws one picture in which everything that moves has arrived. */
export function renderStill(): void {
  if (!bridge.ready || drawing) return;
  wait = 0;
  const { cameraTransition: glide, camera, controls } = page;
  if (glide.active) {
    camera.position.copy(glide.endPos);
    controls.target.copy(glide.endTarget);
    glide.active = false;
  }
  // There is no later picture in which the light would have reached its strength.
  moveLights(1);
  for (const table of Object.values(page.tableModels)) if (table.visible) table.scale.setScalar(1);
  page.restTableProps?.();
  for (const card of page.dealtCards ?? []) {
    if (!card.animating) continue;
    card.mesh.position.copy(card.endPos as Vector3);
    card.mesh.rotation.z = card.endRotZ;
    card.animating = false;
  }
  drawNow();
}

/** Frames that still have to pass before the picture that was asked for; 0 when nobody waits for one. */
let wait = 0;

function passFrame(): void {
  if (wait > 1) {
    wait--;
    requestAnimationFrame(passFrame);
  } else if (wait) renderStill();
}

/**
 * One picture of everything that changes before the display's next frame, however much that is. A window that is being
 * turned has its new size a frame later.
 */
export function renderStillSoon(frames = 1): void {
  if (!bridge.ready || drawing) return;
  if (!wait) requestAnimationFrame(passFrame);
  wait = Math.max(wait, frames);
}

/** For changes after which somebody draws anyway. */
export function withoutPictures(change: () => void): void {
  drawing = true;
  try {
    change();
  } finally {
    drawing = false;
  }
}
