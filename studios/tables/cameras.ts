import { Vector3 } from 'three';
import { page } from '../page';
import type { Triple } from './assemble';

export type Presets = Record<string, [eye: Triple, target: Triple]>;

page.cameraTransition = {
  active: false,
  startPos: new Vector3(),
  endPos: new Vector3(),
  startTarget: new Vector3(),
  endTarget: new Vector3(),
  progress: 0,
  duration: 0.85,
};

/** The camera's named places; each but the showroom has a button that shows where the camera is. */
export function offerCameraPresets(presets: Presets): void {
  page.setCameraPreset = (name) => {
    if (!Object.hasOwn(presets, name) || !page.camera || !page.controls) return;
    const [eye, target] = presets[name]!;
    const { cameraTransition: move } = page;
    move.startPos.copy(page.camera.position);
    move.startTarget.copy(page.controls.target);
    move.endPos.set(...eye);
    move.endTarget.set(...target);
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
