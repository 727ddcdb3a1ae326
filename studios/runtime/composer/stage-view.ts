/*
 * Frames the camera on a salon or on an object shown alone, moves it step by step, and keeps the
 * navigation limits in line with what stands there. A view is first computed as a position and a
 * target, may be replaced by the room's own preset, and is then shifted into the free part of the
 * page before it reaches camera and controls. The limits are remembered with the stage and the
 * poses they were made for, and are made anew when either changes. During a game the camera is
 * left alone and the limits are lifted.
 */
import { Box3, type Object3D, Spherical, Vector3 } from 'three';
import type { CameraPreset } from '../../../shared/object-registry';
import { clamp, isFiniteNumber } from '../../../shared/values';
import { page } from '../../page';
import { createCameraNavigation, navigationBounds, navigationFloorY } from '../camera-navigation';
import type { FreeRectangle, LibraryContext, NaturalView } from '../offers';
import { createSparseViewNavigation } from '../sparse-view';
import { visibleBounds } from '../visible-bounds';
import { libraryViewport } from './free-rectangle';
import { looseOlderPieces } from './older-pieces';
import { FLOOR_Y, type Stage, settingsOf } from './stage';

/** One step of the camera: turned, tilted, or nearer and farther. */
const STEPS: Record<string, { turn?: number; tilt?: number; zoom?: number }> = {
  rotateLeft: { turn: -0.18 },
  rotateRight: { turn: 0.18 },
  tiltUp: { tilt: -0.12 },
  tiltDown: { tilt: 0.12 },
  zoomIn: { zoom: 0.86 },
  zoomOut: { zoom: 1.16 },
};
export const isCameraStep = (action: string): boolean => Object.hasOwn(STEPS, action);

const isRoomView = (view: unknown): view is 'interior' | 'exterior' =>
  view === 'interior' || view === 'exterior';

/** The share of the frame's height within which everything has to fit. */
const freeShare = ({ width, height, fullHeight }: FreeRectangle): number =>
  Math.min(width, height) / fullHeight;

/**
 * Pieces with a wall entry are left out, so they affect neither the framing nor the check for
 * movement.
 */
const whatStandsIn = (stage: Stage): Object3D[] => {
  const { table, seats, decorEntries } = stage;
  const loose = decorEntries.filter(({ wall }) => !wall).map(({ root }) => root);
  const pieces = [...loose, ...looseOlderPieces(stage)];
  return [table, ...seats, ...pieces].filter((root): root is Object3D => Boolean(root));
};

function composedBounds(stage: Stage): Box3 {
  const bounds = new Box3();
  for (const root of whatStandsIn(stage)) bounds.union(visibleBounds(root));
  return stage.roomFocus ? bounds.union(stage.roomFocus) : bounds;
}

/**
 * The angles are radians: phi is measured down from the vertical axis and theta around it, both as
 * seen from the target.
 */
function orbitPoint({ target, radius, phi, theta }: CameraPreset): Vector3 {
  return new Vector3(...target).add(new Vector3().setFromSphericalCoords(radius, phi, theta));
}

export interface Look {
  position: Vector3;
  target: Vector3;
}

/** How an object that is shown alone wants to be seen. */
function presetOf(
  { inspectionObject, inspectionEntry }: Stage,
  settings: Stage['key']['settings'],
  view: string,
) {
  const { framing } = inspectionObject!;
  const { cameraPreset, cameraMode } = settings[inspectionEntry!.id] ?? {};
  const named = (name: unknown): CameraPreset | undefined =>
    Object.hasOwn(framing.presets, String(name)) ? framing.presets[String(name)] : undefined;
  // The requested view comes first, then the saved preset, then the default. cameraMode counts
  // only when no cameraPreset is saved; a saved preset with an unknown name leads straight to the
  // default.
  return named(view) ?? named(cameraPreset ?? cameraMode) ?? framing.default;
}

/** The page's view of a composition: where the camera stands, and how far it may go. */
export function createStageView(context: LibraryContext, currentStage: () => Stage | undefined) {
  const { camera, controls } = context;
  // Only a universe stage has a free rectangle. Without one the framing uses the whole canvas and
  // sets no view offset.
  const freeRectangle = (stage = currentStage()) => (stage?.universe ? libraryViewport() : undefined);
  const navigation = createSparseViewNavigation(camera, controls, createCameraNavigation(camera, controls), {
    viewport: freeRectangle,
  });
  /** What the camera's limits were last made for. */
  let limited: { stage: Stage; poses: string } | undefined;

  function deactivateNavigation(): void {
    // The limits are lifted once; repeated calls during a game find nothing remembered and leave
    // the navigation as it is.
    if (limited) navigation.setBounds(null);
    limited = undefined;
  }

  // A height known from the room comes first, that of the terrain for an exterior view. Without
  // one a salon uses FLOOR_Y, and a lone object its interior floor, if it has one, or its lowest
  // point.
  function eyeFloor(stage: Stage, bounds: Box3): number {
    const { roomContext, roomView, inspectionObject, inspectionEntry } = stage;
    const height = roomView === 'exterior' ? roomContext?.terrainWorldY : roomContext?.floorWorldY;
    if (isFiniteNumber(height)) return height;
    if (!inspectionObject) return FLOOR_Y;
    const floor = inspectionEntry!.kind === 'interior' ? navigationFloorY(inspectionObject.root) : null;
    return floor ?? bounds.min.y;
  }

  function setLimits(stage: Stage): void {
    const { inspectionObject: alone, inspectionEntry: entry, roomObject } = stage;
    // For an object shown alone its own kind decides; a salon counts as an interior as soon as it
    // has a room.
    const interior = alone ? entry!.kind === 'interior' : Boolean(roomObject);
    const authored = Boolean(alone?.root.userData.kvAuthoredCollection);
    const onPedestal = entry?.kind === 'table' || entry?.kind === 'furniture';
    const bounds = alone
      ? navigationBounds(alone.root, {
          ignoreStudioBase: onPedestal && !isFiniteNumber(alone.anchors.groundY),
          ignoreEnvironment: authored,
        })
      : composedBounds(stage);
    navigation.setBounds({
      bounds,
      mode: interior ? 'interior' : 'object',
      floorY: eyeFloor(stage, bounds),
    });
    navigation.setSparseRoot(authored && !interior ? alone!.root : null);
  }

  function updateNavigation(forced = false): void {
    const stage = currentStage();
    if (!stage || stage.mode === 'game') {
      deactivateNavigation();
      return;
    }
    const roots = stage.inspectionObject ? [stage.inspectionObject.root] : whatStandsIn(stage);
    // Only the world matrices of the roots are compared, so movement inside an object does not
    // renew the limits. The matrices have to be up to date when this runs.
    const poses = roots.map(({ matrixWorld }) => matrixWorld.elements.join()).join('|');
    if (forced || limited?.stage !== stage || limited.poses !== poses) {
      limited = { stage, poses };
      setLimits(stage);
    }
    navigation.constrain();
  }

  function navigate(action: string): void {
    const { turn = 0, tilt = 0, zoom = 1 } = STEPS[action] ?? {};
    const around = new Spherical().setFromVector3(camera.position.clone().sub(controls.target));
    around.theta += turn;
    // Keeps the camera 0.06 radians away from straight above and straight below, where the view
    // direction would be parallel to the up vector.
    around.phi = clamp(around.phi + tilt, 0.06, Math.PI - 0.06);
    around.radius *= zoom;
    // A transition still under way could overwrite the new position, so it ends first.
    context.stopCameraTransition();
    camera.position.setFromSpherical(around).add(controls.target);
    controls.update();
    updateNavigation();
  }

  /** Far enough away that table, seats, decor and room fit into what is free. */
  function lookAtSalon(stage: Stage, view: string, free: FreeRectangle | undefined): Look {
    const bounds = composedBounds(stage);
    const target = bounds.getCenter(new Vector3());
    const share = free ? freeShare(free) : Math.min(1, camera.aspect);
    // The field of view is a full angle in degrees, so dividing by 360 gives half of it in
    // radians. The share narrows its tangent, not the angle: 40 degrees and a share of 0.5 leave a
    // half angle of about 10.3 degrees.
    const half = Math.atan(Math.tan((camera.fov * Math.PI) / 360) * share);
    // Fits the sphere around the box, so the direction of view does not matter. A diagonal of 4 at
    // that half angle gives 2 / 0.179 * 1.08, about 12.1.
    const distance = (bounds.getSize(new Vector3()).length() / 2 / Math.sin(half)) * 1.08;
    // The slight z in the view from above keeps the direction from being parallel to the up
    // vector, which would leave the camera's rotation undefined.
    const direction = view === 'top' ? new Vector3(0, 1, 0.05) : new Vector3(0.75, 0.64, 1.2);
    const position = target.clone().addScaledVector(direction.normalize(), Math.max(3, distance));
    return { position, target };
  }

  function wantedRoomView(stage: Stage, view: string): NaturalView {
    const { inspectionEntry: alone, roomEntry: room, roomView } = stage;
    // An explicit view wins. For the current one the saved preset of the lone object decides, or
    // else the room view already chosen, and while that is still auto, the room's saved preset.
    // Anything but interior or exterior becomes auto.
    const asked =
      view !== 'current'
        ? view
        : alone
          ? settingsOf(stage, alone.id).cameraPreset
          : roomView !== 'auto'
            ? roomView
            : settingsOf(stage, room?.id).cameraPreset;
    return isRoomView(asked) ? asked : 'auto';
  }

  /** True when the composition has framed the camera; in a game the table and its players are framed elsewhere. */
  function cameraView(name = 'current'): boolean {
    const stage = currentStage();
    if (!stage || stage.mode === 'game') return false;
    const { inspectionObject: alone, inspectionEntry, roomContext } = stage;
    // An object without a preset from above falls back to its current view.
    const view = name === 'top' && alone && !alone.framing.presets.top ? 'current' : name;
    const free = freeRectangle(stage);
    context.stopCameraTransition();
    // An offset from an earlier framing would otherwise remain when this stage has no free
    // rectangle.
    camera.clearViewOffset();
    camera.up.set(0, 1, 0);
    Object.assign(controls, { enablePan: true, minDistance: 0.12, maxDistance: 200 });

    let look: Look;
    if (alone) {
      const preset = presetOf(stage, stage.key.settings, view);
      camera.fov = alone.renderSettings.fov || alone.framing.fov || 40;
      look = { position: orbitPoint(preset), target: new Vector3(...preset.target) };
    } else look = lookAtSalon(stage, view, free);

    // Stored before the limits are renewed, because eyeFloor chooses between terrain and floor by
    // it.
    stage.roomView = wantedRoomView(stage, view);
    const aspect = free && !alone ? freeShare(free) : camera.aspect;
    const inRoom = roomContext?.viewPreset(stage.roomView, { fov: camera.fov, aspect });
    if (inRoom) look = { position: inRoom.position, target: inRoom.target };

    if (free) {
      const { x, y, width, height, fullWidth, fullHeight } = free;
      if (alone) {
        // The preset of a lone object assumes the whole canvas, so the camera backs away: 800 by
        // 600 free out of 1600 by 900 gives max(2, 1.5), twice the distance. The salon's view has
        // already allowed for the free share.
        const away = Math.max(fullWidth / width, fullHeight / height);
        look.position.sub(look.target).multiplyScalar(away).add(look.target);
      }
      // Moves the target to the middle of the free rectangle. With the left 800 of 1600 pixels
      // free, right is 800 - 0 - 400 = 400, which shifts the picture 400 pixels to the left.
      const [right, down] = [fullWidth / 2 - x - width / 2, fullHeight / 2 - y - height / 2];
      camera.setViewOffset(fullWidth, fullHeight, right, down, fullWidth, fullHeight);
    }

    const editing = Boolean(page.kvPlacementEditing);
    const { autoOrbit, autoRotate } = settingsOf(stage, inspectionEntry?.id ?? stage.rendererOwner);
    // While pieces are being placed the controls are off and the camera does not turn by itself;
    // reduced motion also stops the turning.
    controls.enabled = !editing;
    controls.autoRotate = !editing && !stage.reduceMotion && (autoOrbit === true || autoRotate === true);
    camera.position.copy(look.position);
    controls.target.copy(look.target);
    camera.lookAt(look.target);
    camera.updateProjectionMatrix();
    controls.update();
    // Forced, because a new room view can change the floor height although no root has moved.
    updateNavigation(true);
    return true;
  }

  return { cameraView, navigate, updateNavigation, deactivateNavigation, dispose: navigation.dispose };
}
