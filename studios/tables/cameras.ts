import { type FogExp2, Vector3 } from 'three';
import { page } from '../page';
import { standsAlone } from '../runtime/state';
import type { Triple } from './assemble';

/** `fits` is how many times as wide as high a window has to be to hold all that is to be seen from there. */
export type Presets = Record<string, [eye: Triple, target: Triple, fits?: number]>;

page.cameraTransition = {
  active: false,
  startPos: new Vector3(),
  endPos: new Vector3(),
  startTarget: new Vector3(),
  endTarget: new Vector3(),
  progress: 0,
  duration: 0.85,
};

let haze: number | undefined;

/** In a narrower window the camera stands farther away, in clearer air. The application has views of its own. */
function stepBack(fits = 0): void {
  const { camera, controls, cameraTransition, scene } = page;
  const { endPos, endTarget } = cameraTransition;
  const times = standsAlone() ? Math.max(1, fits / camera.aspect) : 1;
  endPos.sub(endTarget).multiplyScalar(times).add(endTarget);
  controls.maxDistance = Math.max(controls.maxDistance, endPos.distanceTo(endTarget));
  const fog = scene.fog as FogExp2;
  haze ??= fog.density;
  fog.density = haze / times;
}

/** The camera's named places; each but the showroom has a button that shows where the camera is. */
export function offerCameraPresets(presets: Presets): void {
  page.setCameraPreset = (name) => {
    if (!Object.hasOwn(presets, name) || !page.camera || !page.controls) return;
    const [eye, target, fits] = presets[name]!;
    const { cameraTransition: move } = page;
    move.startPos.copy(page.camera.position);
    move.startTarget.copy(page.controls.target);
    move.endPos.set(...eye);
    move.endTarget.set(...target);
    stepBack(fits);
    move.progress = 0;
    move.active = true;
    for (const preset of Object.keys(presets))
      document.getElementById(`cam-${preset}`)?.classList.toggle('active', preset === name);
  };
}

/** Quick at first, then gently into its place. */
export const settle = (progress: number) => 1 - (1 - progress) ** 3;

export function moveCamera(delta: number): void {
  const { cameraTransition: move } = page;
  if (!move.active) return;
  move.progress = Math.min(1, move.progress + delta / move.duration);
  move.active = move.progress < 1;
  const share = settle(move.progress);
  page.camera.position.lerpVectors(move.startPos, move.endPos, share);
  page.controls.target.lerpVectors(move.startTarget, move.endTarget, share);
}

/** The page opens with the camera in its first place. */
export function startAt(preset: string): void {
  page.setCameraPreset(preset);
  moveCamera(page.cameraTransition.duration);
}
