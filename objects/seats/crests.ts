/*
 * Maps each crest name to a function that builds its meshes from the workshop's shapes and the
 * seat's paints. Every entry returns a list, empty for the two names that add nothing, and the
 * Record type refuses to compile when a name has no entry.
 */
import type { Object3D } from 'three';
import { around, type Workshop } from '../kit/workshop';
import type { SeatPaints } from './backs';
import type { SeatLook } from './models';

/** The small ornament on top of a back, built around the origin. */
export const CRESTS: Record<SeatLook['crest'], (shop: Workshop, paints: SeatPaints) => Object3D[]> = {
  none: () => [],
  stitch: () => [],
  // Whole leans leave no remainder and take the cover, while the two halves take metal. The middle
  // leaf sits highest, at 0.045, and the outer ones at 0.025.
  leaf: ({ mesh, ball }, { cover, metal }) => [
    ...[-1, -0.5, 0, 0.5, 1].map((lean) =>
      mesh(
        ball(0.05, 14).scale(0.42, 1.25, 0.2),
        lean % 1 ? metal : cover,
        [lean * 0.07, 0.045 - Math.abs(lean) * 0.02, 0],
        [0, 0, -lean],
      ),
    ),
  ],
  moon: ({ THREE, mesh, ball }, { metal }) => {
    // Both arcs pass through the left side, the outer one clockwise and the inner one back again,
    // which leaves a sickle 0.053 thick there. The quarter turn below brings that side to the
    // bottom, so the ball lies in the hollow.
    const shape = new THREE.Shape();
    shape.absarc(0, 0, 0.08, -2.2, 2.2, true);
    shape.absarc(0.035, 0, 0.062, 2.35, -2.35, false);
    const crescent = new THREE.ExtrudeGeometry(shape, {
      depth: 0.012,
      bevelSize: 0.003,
      bevelThickness: 0.003,
      curveSegments: 24,
    });
    return [
      mesh(crescent, metal, [0, 0.07, -0.006], [0, 0, Math.PI / 2]),
      mesh(ball(0.014), metal, [0, 0.085, 0]),
    ];
  },
  shell: ({ mesh, ball }, { metal }) => [mesh(ball(0.03), metal, [0, 0.02, 0])],
  // The angle is counted from straight up, and turning each tooth by -angle keeps its long side
  // pointing outwards.
  gear: ({ THREE, mesh, ring }, { metal }) => [
    mesh(ring(0.055, 0.013), metal, [0, 0.05, 0]),
    ...around(10, (angle) =>
      mesh(
        new THREE.BoxGeometry(0.018, 0.026, 0.02),
        metal,
        [Math.sin(angle) * 0.073, 0.05 + Math.cos(angle) * 0.073, 0],
        [0, 0, -angle],
      ),
    ),
  ],
  light: ({ mesh, block }, { thread }) => [mesh(block(0.2, 0.016, 0.03, 0.005), thread, [0, 0, 0])],
  crown: ({ mesh, ball, bar }, { metal }) =>
    [-2, -1, 0, 1, 2].flatMap((index) => {
      // Gives 0.085 in the middle, then 0.072 and 0.059 towards the sides.
      const height = 0.085 - Math.abs(index) * 0.013;
      return [
        bar(metal, [index * 0.026, 0, 0], [index * 0.036, height, 0], 0.012, 0.004),
        mesh(ball(0.011, 12), metal, [index * 0.037, height + 0.006, 0]),
      ];
    }),
  arch: ({ mesh, turned }, { timber }) => [
    mesh(
      turned([
        [0.018, 0],
        [0.03, 0.03],
        [0.01, 0.06],
        [0.018, 0.085],
        [0, 0.13],
      ]),
      timber,
    ),
  ],
};
