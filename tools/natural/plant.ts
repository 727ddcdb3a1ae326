/*
 * Builds one potted plant as a model: a turned pot, a disc of earth, six stems and nine leaves on
 * each. The callback collects the meshes in `parts`; the curve `at` ties a stem to its leaves, as
 * both take their places from it. `blade` shapes the leaves, and the random numbers come from one
 * generator, so the order of the calls decides which part gets which number.
 */
import * as THREE from 'three';
import { seeded } from '../../objects/kit/canvas';
import type { Point } from '../../objects/kit/workshop';
import { type Model, model } from './chairs';

/** The room hides this pot where the plant stands in another one. */
const POT = 'potted_plant_01_pot';

/** A rubber plant: thick leaves around several stems, in a pot of fired clay. */
export const plant = (): Model =>
  model(
    {
      clay: { colour: [0.6, 0.26, 0.14], roughness: 0.9, picture: 'clay.jpg' },
      earth: { colour: [0.05, 0.034, 0.022], roughness: 1 },
      stem: { colour: [0.16, 0.12, 0.05], roughness: 0.85 },
      leaf: { colour: [0.8, 0.9, 0.75], roughness: 0.42, picture: 'leaf.jpg', bothSides: true },
    },
    ({ mesh, pole, tube }, finish) => {
      const random = seeded(11);
      // The profile runs from the bottom up the outside, over the rim and down inside to 0.32,
      // where the earth at 0.33 hides its end.
      const pot = mesh(
        new THREE.LatheGeometry(
          [
            [0.002, 0.004],
            [0.115, 0.004],
            [0.125, 0.02],
            [0.16, 0.27],
            [0.163, 0.3],
            [0.178, 0.306],
            [0.182, 0.37],
            [0.174, 0.38],
            [0.162, 0.374],
            [0.158, 0.32],
          ].map(([radius, height]) => new THREE.Vector2(radius, height)),
          20,
        ),
        finish('clay'),
      );
      pot.name = POT;
      // What carries a mark of its own is not joined with the rest.
      pot.userData.pot = true;

      const parts: THREE.Object3D[] = [
        pot,
        mesh(pole(0.157, 0.012, 0.157, 28), finish('earth'), [0, 0.33, 0]),
      ];
      for (let stem = 0; stem < 6; stem++) {
        const way = (stem / 6) * Math.PI * 2 + random() * 0.6;
        const height = 0.5 + random() * 0.22 - (stem % 2) * 0.12;
        const reach = 0.1 + random() * 0.1;
        const at = (share: number): Point => [
          Math.cos(way) * (0.03 + reach * share ** 1.6),
          0.33 + height * share,
          Math.sin(way) * (0.03 + reach * share ** 1.6),
        ];
        parts.push(mesh(tube([at(0), at(0.33), at(0.66), at(1)], 0.007, 5, 0.004, 7), finish('stem')));
        const leaves = 9;
        for (let number = 0; number < leaves; number++) {
          const share = 0.24 + (0.76 * number) / (leaves - 1);
          // 2.4 radians, about 137 degrees, keep successive leaves from standing above each other.
          const turn = way + number * 2.4 + random() * 0.4;
          const length = 0.24 - 0.07 * share + random() * 0.04;
          const rise = 0.35 + 0.75 * share ** 3 + random() * 0.15;
          const leaf = mesh(blade(length, length * 0.5, 0.25 + random() * 0.4), finish('leaf'), at(share));
          // With the order YXZ the leaf is first tilted up by `rise` and then swung towards
          // `turn`; swinging first would tilt it about the wrong axis.
          leaf.rotation.set(-rise, Math.PI / 2 - turn, 0, 'YXZ');
          parts.push(leaf);
        }
      }
      return parts;
    },
  );

/** A leaf growing from the origin along +z, folded along its middle and hanging at its tip. */
function blade(length: number, width: number, hang: number): THREE.BufferGeometry {
  const geometry = new THREE.PlaneGeometry(2, 1, 2, 4);
  const { position } = geometry.attributes as Record<string, THREE.BufferAttribute>;
  for (let at = 0; at < position!.count; at++) {
    const [side, along] = [position!.getX(at), position!.getY(at) + 0.5];
    // Widest at about 0.4 of the length. The last 0.001 keeps the tip, where the sine is nearly 0,
    // from closing to a single point.
    const half = (width / 2) * Math.sin(Math.PI * (0.03 + along * 0.97) ** 0.8) ** 0.75 + 0.001;
    // The edges are lifted by 0.3 of the half width, and the droop grows with the square of the
    // way, so the leaf leaves its stem straight.
    position!.setXYZ(
      at,
      side * half,
      Math.abs(side) * half * 0.3 - hang * length * along ** 2,
      length * along,
    );
  }
  geometry.computeVertexNormals();
  return geometry;
}
