import { type Object3D, type PerspectiveCamera, Spherical, Vector3 } from 'three';
import type { OrbitControls } from 'three/examples/jsm/controls/OrbitControls';
import type { CollectionObject } from '../../objects/contract';
import type { CameraPreset, ModelSettings, ObjectDefinition } from '../../shared/object-registry';
import { clamp } from '../../shared/values';
import { type CameraNavigation, navigationBounds } from '../runtime/camera-navigation';

export type GuardedControls = OrbitControls & { kvCameraNavigation?: CameraNavigation };

/** Shows what the camera was given, within what its guard allows. */
function settle(camera: PerspectiveCamera, controls: GuardedControls): void {
  camera.lookAt(controls.target);
  camera.updateProjectionMatrix();
  controls.update();
  controls.kvCameraNavigation?.constrain();
}

export function placeCamera(
  camera: PerspectiveCamera,
  controls: GuardedControls,
  preset: CameraPreset | undefined,
  aspect = camera.aspect,
): void {
  if (!preset) return;
  const { theta, phi, radius, target } = preset;
  // The presets are made for wide pictures; an upright one needs more distance.
  const narrow = Math.max(1, 1.1 / Math.max(0.2, aspect));
  controls.target.fromArray(target);
  camera.position
    .setFromSphericalCoords(radius * narrow, clamp(phi, 0.04, Math.PI - 0.04), theta)
    .add(controls.target);
  camera.up.set(0, 1, 0);
  settle(camera, controls);
}

const STEPS: Record<string, (eye: Spherical) => void> = {
  rotateLeft: (eye) => (eye.theta -= 0.22),
  rotateRight: (eye) => (eye.theta += 0.22),
  tiltUp: (eye) => (eye.phi -= 0.12),
  tiltDown: (eye) => (eye.phi += 0.12),
  zoomIn: (eye) => (eye.radius *= 0.8),
  zoomOut: (eye) => (eye.radius *= 1.25),
};

/** False when the action is no step of the camera. */
export function moveCamera(camera: PerspectiveCamera, controls: GuardedControls, action: string): boolean {
  if (!Object.hasOwn(STEPS, action)) return false;
  const { target, minDistance, maxDistance } = controls;
  const eye = new Spherical().setFromVector3(camera.position.clone().sub(target));
  STEPS[action]!(eye);
  eye.phi = clamp(eye.phi, 0.06, Math.PI - 0.06);
  eye.radius = clamp(eye.radius, minDistance || 0.015, maxDistance || 160);
  camera.position.setFromSpherical(eye).add(target);
  controls.update();
  controls.kvCameraNavigation?.constrain();
  return true;
}

/** The angle that the settings ask for: the object's own, else the one listed for the model. */
export function modelCameraPreset(
  { framing }: Pick<CollectionObject, 'framing'>,
  { presentation }: Pick<ObjectDefinition, 'presentation'>,
  { cameraPreset, cameraMode }: ModelSettings,
): CameraPreset {
  return (
    framing.presets[String(cameraPreset ?? cameraMode)] ??
    presentation?.cameraPresets[String(cameraPreset)] ??
    framing.default
  );
}

const NEAREST = 0.02;

/** Fills the picture with the object, seen from where the camera already stands. */
export function fitDefaultCamera(
  camera: PerspectiveCamera,
  controls: GuardedControls,
  object: Object3D,
  { ignoreStudioBase = false } = {},
): void {
  const bounds = navigationBounds(object, { ignoreStudioBase });
  if (bounds.isEmpty()) return;
  const target = bounds.getCenter(new Vector3());
  const away = camera.position.clone().sub(controls.target).normalize();
  const right = camera.up.clone().cross(away).normalize();
  const up = away.clone().cross(right).normalize();
  const tall = Math.tan((camera.fov * Math.PI) / 360);
  const wide = tall * camera.aspect;

  let radius = 0.2;
  for (const x of [bounds.min.x, bounds.max.x])
    for (const y of [bounds.min.y, bounds.max.y])
      for (const z of [bounds.min.z, bounds.max.z]) {
        const corner = new Vector3(x, y, z).sub(target);
        const sideways = Math.max(Math.abs(corner.dot(right)) / wide, Math.abs(corner.dot(up)) / tall);
        radius = Math.max(radius, corner.dot(away) + sideways);
      }
  // What the guard allowed where the eye was before would keep it there; it decides anew from the new place.
  camera.near = controls.minDistance = NEAREST;
  controls.target.copy(target);
  camera.position.copy(target).addScaledVector(away, radius * 1.13);
  settle(camera, controls);
}
