/*
 * Holds the paints and the supports that several tables share. Both supports scale their footprint
 * with the table and end at the height they are given; the clockwork table takes only the paints.
 */
import type { Palette } from '../kit/model';
import { wood } from '../kit/surfaces';
import { around, type Point, type Workshop } from '../kit/workshop';
import type { Feet } from './look';

export const timber = ({ paint }: Workshop, { wood: colour }: Palette) =>
  paint(colour, { rough: 0.5, surface: wood });
export const metal = ({ paint }: Workshop, { metal: colour }: Palette) =>
  paint(colour, { rough: 0.36, metal: 0.8 });

/** Four turned legs in metal shoes, under a round top. */
export const legs: Feet = (shop, { width, depth }, palette, height) => {
  const shoe = metal(shop, palette);
  const body = timber(shop, palette);
  return {
    parts: around(
      4,
      (angle) => {
        const [x, z] = [Math.sin(angle) * width * 0.34, Math.cos(angle) * depth * 0.34];
        // The shoe follows the slant of the leg and is slightly thicker, so that the wood does not
        // show through it.
        return [
          shop.bar(body, [x * 1.07, 0.02, z * 1.07], [x, height, z], 0.019, 0.036),
          shop.bar(shoe, [x * 1.072, 0, z * 1.072], [x * 1.064, 0.07, z * 1.064], 0.0205, 0.022),
        ];
      },
      Math.PI / 4,
    ).flat(),
  };
};

/** Two trestles of squared timber. */
export const trestles: Feet = (shop, { width, depth }, palette, height) => {
  const { bar, mesh, block, pole, THREE } = shop;
  const body = timber(shop, palette);
  const iron = metal(shop, palette);
  const z = depth * 0.36;
  const up = new THREE.Vector3(0, 1, 0);
  // A squared beam between two points, standing on the first.
  const beam = (from: Point, to: Point, half: number) => {
    const way = new THREE.Vector3(...to).sub(new THREE.Vector3(...from));
    // A pole with four sides is measured to its corners, hence the root of two: a half of 0.022
    // gives a beam 0.044 wide. The length must be read here, because normalize below changes way
    // itself.
    const square = pole(half * Math.SQRT2, way.length(), half * Math.SQRT2, 4).rotateY(Math.PI / 4);
    const made = mesh(square, body, from);
    made.quaternion.setFromUnitVectors(up, way.normalize());
    return made;
  };
  return {
    parts: [-1, 1].flatMap((side) => {
      const x = side * width * 0.31;
      return [
        ...[-1, 1].flatMap((front) => [
          ...[-1, 1].map((lean) =>
            beam(
              [x + lean * 0.12, 0, z * front * 1.1],
              [x + lean * 0.012, height - 0.03, z * front * 0.76],
              0.022,
            ),
          ),
          bar(iron, [x - 0.075, 0.28, z * front], [x + 0.075, 0.28, z * front], 0.008),
        ]),
        mesh(block(0.08, 0.07, depth * 0.84, 0.008), body, [x, height - 0.07, 0]),
        beam([x, 0.304, -z * 1.03], [x, 0.304, z * 1.03], 0.016),
      ];
    }),
  };
};
