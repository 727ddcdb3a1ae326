import type { Object3D } from 'three';
import type { Palette } from '../kit/model';
import type { Workshop } from '../kit/workshop';

/** Small things that stand on a table, built around the origin; what turns is named with its speed. */
export interface Setting {
  parts: Object3D[];
  turning?: [Object3D, number][];
}

export type Pieces = (shop: Workshop, palette: Palette) => Setting;

/** A folded leaf that grows upwards; thin, but seen from both sides. */
export const leaf = ({ THREE }: Workshop, length: number) =>
  new THREE.OctahedronGeometry(1, 0)
    .scale(length * 0.2, length / 2, length * 0.04)
    .translate(0, length / 2, 0);
