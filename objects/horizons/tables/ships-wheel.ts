/*
 * Describes a round table on a barrel, with handles around its edge like a ship's wheel. The inlay
 * draws a compass rose by turning the canvas and repeating one figure, the feet function builds
 * barrel, hoops and handles, and the pieces function adds a small boxed compass.
 */
import { around, type Point } from '../../kit/workshop';
import { metal, timber } from '../../tables/feet';
import type { TableLook } from '../../tables/look';
import { circle, polar, polygon, turning } from '../../tables/painting';

/** The wheel of a ship, on one of its barrels. */
export const shipsWheel: TableLook = {
  top: 'round',
  width: 1.66,
  depth: 1.66,
  cover: 'felt',
  rim: 'rail',

  /** A compass of light and dark points, with a ring of degrees. */
  inlay(ink, { x, y }) {
    // The smaller half keeps the rose round and inside the top if x and y ever differ. No colour
    // is set in this function, so it relies on the styles the ink arrives with.
    const radius = Math.min(x, y) * 0.94;
    for (const share of [1, 0.9]) circle(ink, radius * share);
    turning(ink, 32, (index) => {
      // Eight of the 32 marks are long and start at 0.84; the others start at 0.9, on the inner
      // circle.
      const long = index % 4 === 0;
      polygon(ink, [polar(0, radius * (long ? 0.84 : 0.9)), polar(0, radius)]);
    });
    // The diagonal points come first, so the longer main points are painted over them.
    for (const [start, reach] of [
      [Math.PI / 4, 0.6],
      [0, 0.84],
    ] as const)
      turning(
        ink,
        4,
        () => {
          const tip = polar(0, radius * reach);
          for (const side of [-1, 1]) {
            ink.globalAlpha = side < 0 ? 0.3 : 0.12;
            // Shoulders at plus and minus PI / 4 meet those of the next point, a quarter turn on.
            // The two halves differ only in alpha.
            polygon(ink, [[0, 0], polar((side * Math.PI) / 4, radius * 0.16), tip], true);
          }
        },
        start,
      );
  },

  feet(shop, { width }, palette, height) {
    const { mesh, turned, pole, bar } = shop;
    const teak = timber(shop, palette);
    const iron = metal(shop, palette);
    const rim = height + 0.03;
    return {
      parts: [
        mesh(
          turned([
            [0.27, 0],
            [0.34, 0.16],
            [0.365, height / 2],
            [0.34, height - 0.16],
            [0.27, height],
          ]),
          teak,
        ),
        ...[0.03, 0.17, height - 0.2, height - 0.06].map((y) => {
          // The barrel is narrower near its ends, so the outermost hoops at 0.03 and height - 0.06
          // get the smaller radius.
          const reach = y < 0.1 || y > height - 0.1 ? 0.312 : 0.362;
          return mesh(pole(reach, 0.03, reach, 32), iron, [0, y, 0]);
        }),
        ...around(
          8,
          (angle) => {
            const at = (reach: number): Point => [
              Math.sin(angle) * (width / 2 + reach),
              rim,
              Math.cos(angle) * (width / 2 + reach),
            ];
            return [bar(teak, at(0), at(0.09), 0.016, 0.026), bar(teak, at(0.09), at(0.15), 0.026, 0.014)];
          },
          Math.PI / 8,
        ).flat(),
      ],
    };
  },

  /** A compass in its box, which is always right. */
  pieces({ mesh, brick, pole, paint, THREE }, { metal: colour, accent, wood }) {
    const box = paint(wood, { rough: 0.5 });
    const brass = paint(colour, { rough: 0.35, metal: 0.75 });
    const north = paint(accent, { rough: 0.5 });
    const south = paint(0x1f2a3a, { rough: 0.5 });
    // The cone is laid flat and shifted until its base sits on the origin, so both hands pivot
    // there and half a turn sets them opposite.
    const hand = new THREE.ConeGeometry(0.011, 0.05, 4).rotateX(-Math.PI / 2).translate(0, 0, -0.025);
    return {
      parts: [
        mesh(brick(0.17, 0.05, 0.17), box),
        mesh(brick(0.17, 0.012, 0.17), box, [0, 0.06, -0.1], [1.9, 0, 0]),
        mesh(pole(0.074, 0.012, 0.068, 24), brass, [0, 0.05, 0]),
        mesh(pole(0.062, 0.002, 0.062, 24), paint(0xfff6e3, { rough: 0.7 }), [0, 0.061, 0]),
        mesh(hand, north, [0, 0.067, 0], [0, 0.5, 0]),
        mesh(hand, south, [0, 0.067, 0], [0, 0.5 + Math.PI, 0]),
        mesh(pole(0.008, 0.014, 0.004, 8), brass, [0, 0.062, 0]),
      ],
    };
  },
};
