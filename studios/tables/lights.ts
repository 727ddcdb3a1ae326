import type { Color, FogExp2 } from 'three';
import { page } from '../page';

/**
 * Moves the lights, the background and the fog by a share of what is still missing. A share of 1 puts everything in
 * place at once, the key light too: on the page with the bare tables it otherwise keeps where its sweep has taken it.
 */
export function moveLights(share: number): void {
  const { targetLightState: target, dirLight, ambientLight, pointLight, spotLight, scene } = page;
  if (!target) return;
  const near = (from: number, to: number) => from + (to - from) * share;

  dirLight.color.lerp(target.dirColor, share);
  dirLight.intensity = near(dirLight.intensity, target.dirIntensity);
  if (pointLight || share === 1) dirLight.position.lerp(target.dirPos, share);
  ambientLight.color.lerp(target.ambColor, share);
  ambientLight.intensity = near(ambientLight.intensity, target.ambIntensity);
  (scene.background as Color).lerp(target.bgColor, share);
  (scene.fog as FogExp2).color.lerp(target.bgColor, share);
  if (pointLight && target.pointColor) {
    pointLight.color.lerp(target.pointColor, share);
    pointLight.intensity = near(pointLight.intensity, target.pointIntensity!);
    pointLight.position.lerp(target.pointPos!, share);
  }
  if (spotLight && target.spotColor) {
    spotLight.color.lerp(target.spotColor, share);
    spotLight.intensity = near(spotLight.intensity, target.spotIntensity!);
    page.godRayUniforms?.uColor.value.lerp(target.godRayColor!, share);
  }
}

/** Every frame: most of a change is done within a second. */
export const blendLights = (delta: number) => moveLights(Math.min(0.45, 4.5 * delta));
