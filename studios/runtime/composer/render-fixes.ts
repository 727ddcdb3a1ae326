import { DoubleSide, type Material, type Object3D, type SphereGeometry } from 'three';
import { isMesh } from '../camera-navigation';

/** The hollow shell of this seat is looked into, yet was painted on its outside only. */
const HOLLOW_SEAT = 'atelier-seats-06';
const SHELL_RADIUS = 0.46;

/** Returns how many meshes were changed. */
export function fixModelRendering(root: Object3D | undefined, modelId: string): number {
  let changed = 0;
  if (modelId !== HOLLOW_SEAT) return changed;
  root?.traverse((node) => {
    if (!isMesh(node) || node.geometry.type !== 'SphereGeometry') return;
    if ((node.geometry as SphereGeometry).parameters.radius !== SHELL_RADIUS) return;
    const material = node.material as Material | undefined;
    if (!material || material.side === DoubleSide) return;
    const bothSides = material.clone();
    bothSides.side = DoubleSide;
    bothSides.needsUpdate = true;
    material.addEventListener('dispose', () => bothSides.dispose());
    node.material = bothSides;
    changed++;
  });
  return changed;
}
