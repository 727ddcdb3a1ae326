/*
 * Builds three vases together with what they stand on, as meshes under the given root. Hollow
 * bodies are turned from profiles of radius and height that climb the outside, cross the rim and
 * come back down the inside; lathe also takes the height at which the profile's zero lies.
 * Handles, rings and branches are placed in the root's own heights instead, so raising a body
 * means raising them by the same amount.
 */
import type { Point } from '../primitives';
import type { Blocks } from './blocks';

const SIDES = [-1, 1] as const;

/** A glazed vase with two handles, on an oak stool. */
function ceramic({ T, root, wood, physical, softBox, bar, lathe, curve, ring }: Blocks) {
  const oak = wood('#92714f');
  softBox(root, 0.69, 0.065, 0.69, 0.08, oak, 0, 0.925);
  for (const x of [-0.23, 0.23]) {
    for (const z of [-0.23, 0.23]) bar(root, [1.13 * x, 0.02, 1.13 * z], [x, 0.9, z], 0.025, oak, 0.037);
    // The legs spread from 1 at the top to 1.13 at the foot; at height 0.27 that comes to about
    // 1.09, which keeps the rung on the legs.
    bar(root, [1.09 * x, 0.27, -0.25], [1.09 * x, 0.27, 0.25], 0.012, oak);
  }
  const glaze = physical('#bcb49e', {
    roughness: 0.3,
    clearcoat: 0.6,
    clearcoatRoughness: 0.24,
    side: T.DoubleSide,
  });
  const wall = [
    [0, 0],
    [0.115, 0],
    [0.13, 0.035],
    [0.225, 0.14],
    [0.27, 0.31],
    [0.245, 0.49],
    [0.17, 0.61],
    [0.105, 0.69],
    [0.108, 0.8],
    [0.125, 0.82],
    [0.125, 0.84],
    [0.09, 0.84],
    [0.085, 0.8],
    [0.084, 0.69],
    [0.147, 0.6],
    [0.22, 0.47],
    [0.24, 0.3],
    [0.195, 0.15],
    [0.09, 0.055],
    [0, 0.055],
  ] as const;
  lathe(root, wall, glaze, 0, 0.966);
  for (const s of SIDES) {
    const handle: Point[] = [
      [0.13 * s, 1.7, 0],
      [0.275 * s, 1.69, 0],
      [0.34 * s, 1.56, 0],
      [0.3 * s, 1.43, 0],
      [0.23 * s, 1.4, 0],
    ];
    curve(root, handle, 0.019, glaze, 30);
  }
  ring(root, 0.12, 0.008, glaze, 0, 1.8);
}

/** Three branches in a glass of water, on a pedestal table. */
function glass(blocks: Blocks) {
  const { T, root, stone, metal, physical, cylinder, lathe, ring, curve, sphere } = blocks;
  const brass = metal('#a79061', 0.43);
  cylinder(root, 0.32, 0.32, 0.055, stone('#c2b6a0'), 0, 0.94);
  cylinder(root, 0.052, 0.052, 0.86, brass, 0, 0.485);
  cylinder(root, 0.3, 0.32, 0.06, brass, 0, 0.035);
  // Without depth writes the glass can't hide the water and stems behind its front wall, whichever
  // is drawn first.
  const clear = physical('#c7d3c3', {
    roughness: 0.08,
    transmission: 0.76,
    transparent: true,
    opacity: 0.84,
    ior: 1.47,
    clearcoat: 0.8,
    envMapIntensity: 1.05,
    depthWrite: false,
    side: T.DoubleSide,
  });
  const wall = [
    [0, 0],
    [0.15, 0],
    [0.23, 0.04],
    [0.26, 0.13],
    [0.255, 0.45],
    [0.2, 0.57],
    [0.12, 0.64],
    [0.12, 0.85],
    [0.105, 0.85],
    [0.105, 0.645],
    [0.185, 0.565],
    [0.24, 0.44],
    [0.245, 0.135],
    [0.215, 0.055],
    [0.15, 0.024],
    [0, 0.024],
  ] as const;
  lathe(root, wall, clear, 0, 0.97);
  ring(root, 0.114, 0.008, clear, 0, 1.82);
  const water = physical('#b2c5a3', {
    roughness: 0.05,
    transparent: true,
    opacity: 0.35,
    transmission: 0.7,
    ior: 1.33,
    depthWrite: false,
  });
  // The top of the water is at 1.285, 0.315 above the underside of the glass, where the inner wall
  // has a radius of about 0.242: the same as the water's.
  cylinder(root, 0.242, 0.22, 0.27, water, 0, 1.15);
  const stem = physical('#6f6c45', { roughness: 0.85 });
  const leaf = physical('#7d8c72', { roughness: 0.85 });
  for (const i of [0, 1, 2]) {
    const a = 2.399 * i;
    const tip: Point = [0.25 * Math.cos(a), 2.17 + 0.065 * i, 0.16 * Math.sin(a)];
    curve(root, [[0, 1.08, 0], [0.05 * Math.cos(a), 1.65, 0.04 * Math.sin(a)], tip], 0.005, stem, 24);
    for (let j = 0; j < 5; j++) {
      // Leaves follow the straight line from the stem's foot to its tip, from 0.52 to 0.9 of the
      // way, and change sides by s. On the first branch the last one is at x = 0.25 × 0.9 + 0.047
      // = 0.272 and height 1.08 + 1.09 × 0.9 = 2.061.
      const t = 0.52 + 0.095 * j;
      const s = j % 2 ? -1 : 1;
      const at: Point = [tip[0] * t + 0.047 * s, 1.08 + (tip[1] - 1.08) * t, tip[2] * t];
      sphere(root, 0.055, leaf, at, [0.55, 1.2, 0.24]).rotation.set(0, a, 0.6 * s);
    }
  }
}

/** A ring of travertine that one can look through, on its plinth. */
function stone({ T, root, stone: travertine, physical, softBox, box, mesh, lathe }: Blocks) {
  const rock = travertine();
  rock.side = T.DoubleSide;
  softBox(root, 0.61, 0.88, 0.61, 0.025, rock, 0, 0.465);
  box(root, 0.5, 0.035, 0.5, physical('#675b46', { roughness: 0.92 }), 0, 0.018);
  mesh(new T.TorusGeometry(0.245, 0.108, 20, 64), rock, root, 0, 1.275).scale.set(0.93, 1.03, 0.73);
  const foot = [
    [0, 0],
    [0.12, 0],
    [0.13, 0.025],
    [0.09, 0.09],
    [0.075, 0.14],
    [0, 0.14],
  ] as const;
  lathe(root, foot, rock, 0, 0.925);
  // The neck starts at 1.565, below the ring's top at 1.275 + 0.353 × 1.03 = 1.639, so its open
  // lower end is buried in the stone.
  const neck = [
    [0.078, 0],
    [0.095, 0.07],
    [0.1, 0.19],
    [0.105, 0.21],
    [0.105, 0.23],
    [0.075, 0.23],
    [0.071, 0.19],
    [0.066, 0.08],
    [0.058, 0.04],
  ] as const;
  lathe(root, neck, rock, 0, 1.565);
}

export const vase = { ceramic, glass, stone };
