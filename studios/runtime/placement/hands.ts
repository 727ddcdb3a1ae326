/*
 * Turns pointer and arrow keys on the drawing surface into moves of the salon's objects, carried
 * out through `reach`. A press casts a ray, selects the object it meets and opens a `drag` with a
 * plane through that object; later moves of the same pointer are measured on this plane from the
 * starting point. Letting go finishes the drag, while a cancel puts the object back where it was.
 * There is one drag at a time, and `drag` is undefined in between.
 */
import { type Object3D, Plane, Raycaster, Vector2, Vector3 } from 'three';
import type { DecorPosition } from '../../../shared/decor-placement';
import type { LibraryContext } from '../offers';
import { isShown } from '../visible-bounds';
import { type Ground, homeOf, inTableFrame, type Place, shareOf } from './arrangement';
import { isSeatKey, type PlacementEntry } from './entries';

/** What the fingers, the mouse and the arrow keys find and may do. */
export interface Reach {
  context: LibraryContext;
  isEditing(): boolean;
  entries(): readonly PlacementEntry[];
  ground(): Ground;
  selected(): string;
  placeOf(key: string): DecorPosition | undefined;
  select(key: string): void;
  /** False when there is no room; the object stays at its last good place. */
  move(key: string, place: Partial<Place>): boolean;
  revert(key: string, before: DecorPosition | undefined): void;
  finish(): void;
  step(u: number, v: number): void;
}

interface Drag {
  entry: PlacementEntry;
  pointerId: number;
  plane: Plane;
  start: Vector3;
  before: DecorPosition | undefined;
  /**
   * Stays true once a single move was accepted; without it neither `finish` nor `revert` runs.
   */
  changed: boolean;
}

/**
 * Normals of the planes on which objects are dragged: out of the wall for hanging things, upright
 * for the floor, so the pointer changes just the axes that `wayOf` uses.
 */
const ALONG: Record<PlacementEntry['support'], Vector3> = {
  'wall-x': new Vector3(1, 0, 0),
  'wall-z': new Vector3(0, 0, 1),
  floor: new Vector3(0, 1, 0),
  fixed: new Vector3(0, 1, 0),
};

/**
 * In shares: on a floor with half width 8 one press is 0.2. Up lowers v, which on a wall raises
 * the object by 0.05.
 */
const STEP = 0.025;
const ARROWS: Record<string, [u: number, v: number]> = {
  ArrowLeft: [-STEP, 0],
  ArrowRight: [STEP, 0],
  ArrowUp: [0, -STEP],
  ArrowDown: [0, STEP],
};

type Point = Pick<PointerEvent, 'clientX' | 'clientY'>;

/** The width of a fingertip, in pixels. */
const FINGER = 44;

export function listenToHands(surface: HTMLElement, reach: Reach) {
  const { context } = reach;
  const raycaster = new Raycaster();
  // A raycaster tests only layer 0 unless told otherwise.
  raycaster.layers.enableAll();
  let drag: Drag | undefined;

  function aim({ clientX, clientY }: Point): Raycaster {
    const { left, top, width, height } = surface.getBoundingClientRect();
    const at = new Vector2(((clientX - left) / width) * 2 - 1, 1 - ((clientY - top) / height) * 2);
    raycaster.setFromCamera(at, context.camera);
    return raycaster;
  }

  function entryAt(point: Point): PlacementEntry | undefined {
    const entries = reach.entries();
    // Hits come nearest first and include invisible objects, hence the search for the first shown
    // one.
    const hits = aim(point).intersectObjects(
      entries.map(({ root }) => root),
      true,
    );
    let node: Object3D | null = hits.find(({ object }) => isShown(object))?.object ?? null;
    for (; node; node = node.parent) {
      const entry = entries.find(({ root }) => root === node);
      if (entry) return entry;
    }
    return undefined;
  }

  /** A chair may be smaller than the finger that means it: the nearest piece beside it counts, before floor or carpet. */
  function entryUnder(event: PointerEvent): PlacementEntry | undefined {
    const under = entryAt(event);
    if (event.pointerType !== 'touch' || (under && under.key !== 'carpet')) return under;
    const { clientX, clientY } = event;
    // Two rings at 11 and 22 pixels, eight directions each; the inner ring is tried first.
    for (const distance of [FINGER / 4, FINGER / 2])
      for (let turn = 0; turn < 8; turn++) {
        const angle = (turn / 4) * Math.PI;
        const beside = {
          clientX: clientX + Math.cos(angle) * distance,
          clientY: clientY + Math.sin(angle) * distance,
        };
        const near = entryAt(beside);
        if (near && near.key !== 'carpet') return near;
      }
    return under;
  }

  /** The camera and the page have no part in what happens to an object. */
  function consume(event: Event): void {
    event.preventDefault();
    event.stopImmediatePropagation();
  }

  function down(event: PointerEvent): void {
    if (!reach.isEditing()) return;
    // Comes before the search, so a press beside the objects also finds the controls switched off.
    context.controls.enabled = false;
    if (drag || event.button !== 0) return;
    const entry = entryUnder(event);
    if (!entry) return;
    consume(event);
    reach.select(entry.key);
    if (entry.support === 'fixed') return;
    const through = entry.root.getWorldPosition(new Vector3());
    const plane = new Plane().setFromNormalAndCoplanarPoint(ALONG[entry.support], through);
    // No hit when the ray runs parallel to the plane or away from it: then the object is selected
    // but not dragged.
    const start = aim(event).ray.intersectPlane(plane, new Vector3());
    if (!start) return;
    const { pointerId } = event;
    const before = reach.placeOf(entry.key);
    drag = { entry, pointerId, plane, start, before: before && { ...before }, changed: false };
    surface.setPointerCapture(pointerId);
  }

  function move(event: PointerEvent): void {
    if (event.pointerId !== drag?.pointerId) return;
    consume(event);
    const { entry, plane, start, before } = drag;
    const { key, support } = entry;
    const at = aim(event).ray.intersectPlane(plane, new Vector3());
    if (!at) return;
    // Measured from the start, not from the last event, so refused moves add no error and the
    // object can catch up with the pointer.
    const way = at.sub(start);
    const moved = isSeatKey(key) ? inTableFrame(way, reach.placeOf('table')) : way;
    const { u, v } = shareOf(moved, support, reach.ground());
    const from = before ?? homeOf(entry, reach.ground());
    if (reach.move(key, { u: from.u + u, v: from.v + v })) drag.changed = true;
  }

  /** Ends the drag and returns it. */
  function release(): Drag | undefined {
    // `drag` is cleared before the capture is released, because that raises `lostpointercapture`
    // and `cancel` would otherwise revert a finished move.
    const ended = drag;
    drag = undefined;
    if (ended && surface.hasPointerCapture(ended.pointerId)) surface.releasePointerCapture(ended.pointerId);
    return ended;
  }

  function up(event: PointerEvent): void {
    if (event.pointerId !== drag?.pointerId) return;
    if (release()!.changed) reach.finish();
  }

  function cancel(): void {
    const ended = release();
    if (ended?.changed) reach.revert(ended.entry.key, ended.before);
  }

  function press(event: KeyboardEvent): void {
    const by = ARROWS[event.key];
    if (!by || !reach.isEditing() || !reach.selected()) return;
    event.preventDefault();
    reach.step(...by);
  }

  const listening = new AbortController();
  const options = { capture: true, signal: listening.signal };
  surface.addEventListener('pointerdown', down, options);
  surface.addEventListener('pointermove', move, options);
  surface.addEventListener('pointerup', up, options);
  surface.addEventListener('pointercancel', cancel, options);
  surface.addEventListener('lostpointercapture', cancel, options);
  surface.addEventListener('keydown', press, options);
  window.addEventListener('blur', cancel, options);

  // `dispose` only removes the listeners; a drag still open has to be cancelled before.
  return { cancel, dispose: () => listening.abort() };
}
