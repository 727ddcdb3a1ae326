import { Mesh, type Object3D } from 'three';

/** Gives back what was made for a model. Textures that others may show too stay. */
export function release(model: Object3D): void {
  model.traverse((part) => {
    if (!(part instanceof Mesh)) return;
    part.geometry.dispose();
    for (const material of new Set([part.material].flat())) material.dispose();
  });
}
