import type { Workshop } from '../kit/workshop';

/** A folded leaf that grows upwards; thin, but seen from both sides. */
export const leaf = ({ THREE }: Workshop, length: number) =>
  new THREE.OctahedronGeometry(1, 0)
    .scale(length * 0.2, length / 2, length * 0.04)
    .translate(0, length / 2, 0);
