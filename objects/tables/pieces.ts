import type { Object3D } from 'three';
import type { Palette } from '../kit/model';
import type { Workshop } from '../kit/workshop';

/** What stands under a table or on it. */
export interface Assembly {
  parts: Object3D[];
  /** All other parts: they turn while the table is looked at, in radians a second. */
  turning?: [Object3D, number][];
}

/** Small things that stand on a table, built around the origin. */
export type Pieces = (shop: Workshop, palette: Palette) => Assembly;

/** A folded leaf that grows upwards; thin, but seen from both sides. */
export const leaf = ({ THREE }: Workshop, length: number) =>
  new THREE.OctahedronGeometry(1, 0)
    .scale(length * 0.2, length / 2, length * 0.04)
    .translate(0, length / 2, 0);
