/*
 * Furnishes two sideboards: a low one with four doors on splayed legs, and a tall one whose open
 * half carries bottles on three shelves. Both stand on y = 0 and take their height from `size`,
 * but their widths are fixed. The caller selects one by its index, so the array order matters.
 */
import { mix } from '../../kit/model';
import type { Decor } from './recipe';

/** Tall for wine, round for rum, broad for what the doctor ordered. */
const BOTTLES: [radius: number, height: number][][] = [
  [
    [0.03, 0],
    [0.033, 0.02],
    [0.033, 0.13],
    [0.012, 0.175],
    [0.011, 0.235],
  ],
  [
    [0.02, 0],
    [0.046, 0.045],
    [0.04, 0.09],
    [0.013, 0.125],
    [0.014, 0.185],
  ],
  [
    [0.038, 0],
    [0.04, 0.015],
    [0.04, 0.1],
    [0.014, 0.12],
    [0.016, 0.16],
  ],
];

/**
 * In the first recipe the body runs from 0.2 to size - 0.04, so the legs, ending at 0.21, and the
 * top, starting at size - 0.045, both bite into it and leave no gap. Knobs alternate sides: the
 * first two sit at -0.465 and -0.355, so each pair of doors meets at its handles.
 */
export const SIDEBOARDS: Decor[] = [
  ({ mesh, block, ball, bar, paint, slab, rounded }, { timber, metal, accent, body }, { light }, size) => [
    mesh(block(1.7, size - 0.24, 0.44, 0.018), timber, [0, 0.2, 0]),
    mesh(block(1.8, 0.045, 0.5, 0.015), timber, [0, size - 0.045, 0]),
    ...[-0.615, -0.205, 0.205, 0.615].flatMap((x, index) => [
      mesh(block(0.385, size - 0.34, 0.02, 0.008), paint(light, { rough: 0.6 }), [x, 0.25, 0.222]),
      mesh(
        slab(rounded(0.2, 0.2, 0.01), 0.014, 0.003),
        index % 2 ? accent : body,
        [x, size * 0.5 + 0.05, 0.23],
        [Math.PI / 2, Math.PI / 4, 0],
      ),
      mesh(ball(0.014), metal, [x + (index % 2 ? -0.15 : 0.15), size * 0.5 + 0.05, 0.245]),
    ]),
    ...[-1, 1].flatMap((side) =>
      [-0.14, 0.14].map((z) => bar(timber, [side * 0.78, 0, z * 1.2], [side * 0.7, 0.21, z], 0.014, 0.024)),
    ),
  ],
  ({ mesh, block, ball, pole, paint, random, THREE }, { timber, metal, accent, body }, { light }, size) => {
    // Bottles draw from these three paints by a literal 3 below, so a change in the number of
    // colours has to be made there too.
    const glass = [mix(light, 0xe0a040, 0.55), 0xa8431f, 0x2f7d4f].map((colour) =>
      paint(colour, { rough: 0.12 }),
    );
    const cork = paint(0xc79a62, { rough: 0.9 });
    // Each bottle uses two random numbers, first for its outline and then for its glass. The
    // points are radius and height, spun around the y axis, so they must run from base to lip.
    const bottle = (x: number, y: number) => {
      const outline = BOTTLES[Math.floor(random() * BOTTLES.length)]!.map(
        ([radius, height]) => new THREE.Vector2(radius, height),
      );
      // The last point is the lip, and the cork starts 0.004 below it so that it sits in the neck.
      // A tall bottle on the first shelf stands at 0.09 and its cork ends near 0.343, clear of the
      // next shelf at 0.4.
      const top = outline.at(-1)!.y;
      return [
        mesh(new THREE.LatheGeometry(outline, 9), glass[Math.floor(random() * 3)]!, [x, y, 0]),
        mesh(pole(0.009, 0.022, 0.011, 8), cork, [x, y + top - 0.004, 0]),
      ];
    };
    // Shelf heights are fixed while the carcass follows `size`. A tall bottle on the top shelf
    // reaches about 1.0, so a smaller size would let it rise above the back.
    return [
      mesh(block(0.62, size, 0.46, 0.03), accent, [-0.33, 0, 0]),
      mesh(block(0.05, size, 0.46, 0.012), timber, [0.02, 0, -0.02]),
      mesh(block(0.6, size, 0.09, 0.03), accent, [0.34, 0, -0.18]),
      ...[0.06, 0.4, 0.72].flatMap((y) => [
        mesh(block(0.58, 0.03, 0.3, 0.006), timber, [0.33, y, 0]),
        ...[0.14, 0.26, 0.38, 0.5].flatMap((x) => bottle(x, y + 0.03)),
      ]),
      ...[0, size - 0.06].flatMap((y) =>
        [-0.64, -0.02].flatMap((x) => [mesh(block(0.08, 0.07, 0.48, 0.014), metal, [x, y, 0])]),
      ),
      ...[0.28, 0.7].map((y) => mesh(block(0.64, 0.045, 0.475, 0.008), body, [-0.33, y * size, 0])),
      mesh(ball(0.028), metal, [-0.33, size * 0.5, 0.24]),
    ];
  },
];
