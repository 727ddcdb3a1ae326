/*
 * Runs its own drawing loop while a pointer holds the canvas: a press stops the page's loop,
 * coarsens the picture and freezes the shadows, and the release undoes this and draws again. The
 * state of a drag lies in one variable, so whether it is set decides if drawing goes on.
 */
import type { Material, Object3D } from 'three';
import { page } from '../page';
import { isMesh } from './camera-navigation';
import { coarsen, drawNow, drawPlainly, refine, renderStill } from './rendering';
import { bridge, keepPace } from './state';

declare module '../page' {
  interface StudioRuntime {
    kvStudioEndInteraction(): void;
    /** How smoothly the last drag went. */
    kvLastInteraction: { frameTimes: number[]; last: number; drawCalls: number; pixelRatio: number };
  }
}

const MOST_FRAME_TIMES = 240;

interface Drag {
  pointerId: number;
  frame: number;
  /** Invisible casters of the table's shadow in a furnished room. */
  shadows: Object3D[];
}

const castsTableShadow = (part: Object3D) =>
  part.name === 'Ombre de la table' && isMesh(part) && !(part.material as Material).colorWrite;

/**
 * Collects only casters that are visible now, so that the end of the drag doesn't reveal one that
 * was already hidden.
 */
function hideTableShadows(): Object3D[] {
  const shadows: Object3D[] = [];
  page.kvNaturalRoomRoot?.traverse((part) => {
    if (part.visible && castsTableShadow(part)) shadows.push(part);
  });
  for (const shadow of shadows) shadow.visible = false;
  return shadows;
}

/** While somebody turns the model it answers at once, in a plainer picture; afterwards it is as fine as before. */
export function drawPlainlyWhileDragged(canvas: HTMLCanvasElement): void {
  const renderer = page.renderer!;
  let drag: Drag | undefined;

  function draw() {
    if (!drag) return;
    const stats = page.kvLastInteraction!;
    const now = performance.now();
    // The first frame only sets last, so frames at 1000, 1016 and 1033 ms give 16 and 17. After
    // 240 intervals nothing more is recorded.
    if (stats.frameTimes.length < MOST_FRAME_TIMES) {
      if (stats.last) stats.frameTimes.push(now - stats.last);
      stats.last = now;
    }
    page.controls.update();
    page.kvNaturalRoomView?.(page.camera);
    renderer.render(page.scene, page.camera);
    stats.drawCalls = renderer.info.render.calls;
    drag.frame = requestAnimationFrame(draw);
  }

  function start({ pointerId }: PointerEvent) {
    // A second finger belongs to the same drag.
    if (drag || bridge.mode === 'game') return;
    // Captured, the pointer still reports its release to the canvas when it is let go outside.
    canvas.setPointerCapture(pointerId);
    page.cameraTransition.active = false;
    page.kvStudioRunning?.(false);
    page.kvLastInteraction = { frameTimes: [], last: 0, drawCalls: 0, pixelRatio: coarsen() };
    renderer.shadowMap.autoUpdate = false;
    drawPlainly('dragging', true);
    // Set before the first draw, which returns at once without a drag.
    drag = { pointerId, frame: 0, shadows: hideTableShadows() };
    draw();
  }

  function end() {
    if (!drag) return;
    const { frame, shadows } = drag;
    // Cleared first, so a second call, such as a blur after the release, does nothing.
    drag = undefined;
    cancelAnimationFrame(frame);
    for (const shadow of shadows) shadow.visible = true;
    refine();
    renderer.shadowMap.autoUpdate = true;
    renderer.shadowMap.needsUpdate = true;
    drawPlainly('dragging', false);
    keepPace();
    // The finer canvas is empty until something is drawn.
    if (bridge.reduceMotion) renderStill();
    else drawNow();
  }

  page.kvStudioEndInteraction = end;
  canvas.addEventListener('pointerdown', start, { passive: true });
  for (const type of ['pointerup', 'pointercancel'] as const)
    canvas.addEventListener(type, ({ pointerId }) => {
      // Lifting a second finger doesn't end the drag of the first.
      if (pointerId === drag?.pointerId) end();
    });
  window.addEventListener('blur', end);
}
