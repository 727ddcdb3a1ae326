import {
  Box3,
  Color,
  type Fog,
  type FogExp2,
  type Object3D,
  PCFShadowMap,
  PointLight,
  SpotLight,
  Vector3,
} from 'three';
import type { TableInRoom } from '../../../objects/contract';
import { lightAsAtHome } from '../../tables/assemble';
import { arrangeCrowd } from '../crowd';
import type { LibraryContext, NaturalView } from '../offers';
import { localBounds } from '../visible-bounds';
import { eveningRings, hangBackdrop } from './backdrop';
import { applyGameCutaway, restoreGameCutaway } from './game-cutaway';
import { restOnGraphicsCard } from './page-memory';
import { syncSeatPoses } from './seat-copies';
import type { Stage } from './stage';
import { FLOOR_Y, settingsOf } from './stage';
import { surfacePoint } from './surface-point';

/** Longer pauses are slept through. */
const LONGEST_STEP = 0.1;

/** Time as the composed objects know it. */
export function createClock(now = () => performance.now()) {
  let last = 0;
  let elapsed = 0;
  return {
    /** Seconds shown so far, which stand still without motion, and seconds since the last picture. */
    tick(moving: boolean) {
      const time = now();
      const step = last ? Math.min(LONGEST_STEP, Math.max(0, (time - last) / 1000)) : 0;
      last = time;
      if (moving) elapsed += step;
      return { elapsed, step };
    },
    pause() {
      last = 0;
    },
  };
}

/** Half the length of a prepared table, in metres. */
const USUAL_REACH = 1.1;

/** The page's own tables are built larger than those that are made for a room. */
function sizeInRoom({ table, tableObject }: Stage, room: Object3D): number {
  if (!table || tableObject) return 1;
  if (authored.table !== table) Object.assign(authored, { table, box: localBounds(table) });
  const { box } = authored;
  const { x } = table.getWorldScale(new Vector3());
  const reach = ((box.max.x - box.min.x) / 2) * (x / room.getWorldScale(new Vector3()).x);
  return Math.max(1, reach / USUAL_REACH);
}
const authored: { table?: Object3D; box: Box3 } = { box: new Box3() };

/**
 * A room that has grown around its table has its lamps farther away: twice as far, they need four times the strength. The
 * one over the table grows less, or it would bleach the cloth.
 */
function strengthenLamps(room: Object3D): () => void {
  const { x: grown } = room.scale;
  const lamps: { lamp: PointLight; intensity: number }[] = [];
  room.traverse((node) => {
    if (node instanceof PointLight || node instanceof SpotLight)
      lamps.push({ lamp: node as PointLight, intensity: node.intensity });
  });
  for (const { lamp } of lamps) lamp.intensity *= lamp instanceof SpotLight ? grown ** 0.5 : grown ** 2;
  return () => {
    for (const { lamp, intensity } of lamps) lamp.intensity = intensity;
  };
}

/** What a room has to know of the table, to hang a lamp over it. */
function tableInRoom(stage: Stage, room: Object3D, { camera }: LibraryContext): TableInRoom {
  const surface = surfacePoint(stage) ?? new Vector3(0, FLOOR_Y + 0.72, 0);
  const along = new Vector3(1, 0, 0).transformDirection((stage.table ?? room).matrixWorld);
  const origin = room.worldToLocal(new Vector3());
  const inRoom = (way: Vector3) => room.worldToLocal(way).sub(origin);
  return {
    at: room.worldToLocal(surface),
    along: inRoom(along),
    up: inRoom(new Vector3(0, 1, 0)),
    top: inRoom(camera.up.clone().setY(0)),
    size: sizeInRoom(stage, room),
    carpet: (stage.library.salon.carpet || 'none') !== 'none',
  };
}

function advance(
  stage: Stage,
  context: LibraryContext,
  { elapsed, step }: { elapsed: number; step: number },
) {
  const { camera } = context;
  const { objects, roomObject, roomContext, roomView, inspectionEntry } = stage;
  for (const object of objects) {
    // A room opens its walls towards the eye, which it knows in its own frame.
    const view =
      object === roomObject
        ? {
            position: object.root.worldToLocal(camera.getWorldPosition(new Vector3())),
            table: tableInRoom(stage, object.root, context),
          }
        : { camera };
    object.update(elapsed, step, view);
  }
  for (const { root, wall } of stage.decorEntries) if (wall) root.visible = wall.visible;
  const asked = settingsOf(stage, inspectionEntry?.id).cameraPreset as NaturalView | undefined;
  const view = stage.mode === 'game' ? 'auto' : roomView !== 'auto' ? roomView : (asked ?? 'auto');
  roomContext?.update(camera, { view });
  // The land belongs to the view from outside; otherwise the room is an island in the dark.
  if (roomContext && view !== 'interior' && view !== 'exterior') roomContext.root.visible = false;
  syncSeatPoses(stage);
  stage.group.updateMatrixWorld();
  arrangeCrowd(stage.crowd);
  stage.keepShadows(stage.group);
}

/** What lies around a game. */
const NIGHT = new Color(0x0a1224);

/** Remembers how the page had a node before it is put out of sight. */
function show(stage: Stage, node: Object3D, visible: boolean): void {
  if (!stage.visibility.has(node)) stage.visibility.set(node, node.visible);
  node.visible = visible && stage.visibility.get(node)!;
}

function hidePageScene(stage: Stage, { scene, rootTableGroup }: LibraryContext): void {
  const { inspectionObject: alone, tableObject, naturalRoot, seats, group } = stage;
  for (const node of scene.children) {
    if (node === group || node.userData.kvPlacementOutline) continue;
    const kept = node === rootTableGroup ? !tableObject : node === naturalRoot;
    show(stage, node, kept && !alone);
    if ((kept && !alone) || stage.resting.has(node)) continue;
    stage.resting.add(node);
    restOnGraphicsCard(node);
  }
  const taken = new Set(seats.map(({ userData }) => userData.seatIndex));
  for (const node of naturalRoot?.children ?? [])
    if (node.userData.seat && taken.has(node.userData.seatIndex)) show(stage, node, false);
}

/** Prepares one picture of the composition; what it returns puts the page's own settings back. */
export function prepareFrame(
  stage: Stage,
  context: LibraryContext,
  time: { elapsed: number; step: number },
): () => void {
  const { scene, renderer } = context;
  restoreGameCutaway(stage, renderer);
  advance(stage, context, time);
  hidePageScene(stage, context);

  const { instances, rendererOwner, inspectionObject, roomObject, tableObject } = stage;
  const owner =
    (rendererOwner && instances.get(rendererOwner)) || inspectionObject || roomObject || tableObject;
  const wanted = owner?.renderSettings;
  const { background, fog, environment } = scene;
  const { toneMappingExposure, physicallyCorrectLights, shadowMap } = renderer;
  const { type } = shadowMap;
  // The page's own table among prepared decor has nobody to say what lies behind it.
  scene.background = wanted?.background ?? (stage.mode === 'game' ? NIGHT : eveningRings(context.camera));
  if (wanted?.background && 'image' in wanted.background) hangBackdrop(wanted.background, context.camera);
  scene.fog = null;
  scene.environment = wanted?.environment ?? environment;
  renderer.toneMappingExposure = wanted?.exposure || 1.12;
  renderer.physicallyCorrectLights = true;
  // The only kind that lets each lamp say how soft its shadows are.
  shadowMap.type = PCFShadowMap;
  applyGameCutaway(stage, renderer, surfacePoint(stage));
  // The plain floor gives way to the one of the furnished room.
  const isHoused = roomObject || stage.floor?.visible === false;
  const relight =
    isHoused && stage.table && !tableObject ? lightAsAtHome(stage.table, roomObject ? 0.5 : 1) : undefined;
  const weaken = roomObject && strengthenLamps(roomObject.root);

  return () => {
    relight?.();
    weaken?.();
    restoreGameCutaway(stage, renderer);
    Object.assign(scene, { background, fog: fog as Fog | FogExp2 | null, environment });
    Object.assign(renderer, { toneMappingExposure, physicallyCorrectLights });
    shadowMap.type = type;
  };
}
