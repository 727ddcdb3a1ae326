/*
 * Describes a table shaped like a water lily leaf. The inlay draws forking veins on the top, the
 * feet function adds a raised border and seven twisting stems with buds, and the pieces function
 * builds an open flower. Veins and stems are both placed by angle and reach, stretched separately
 * along the two axes to follow the oval leaf.
 */
import { css } from '../../kit/canvas';
import { mix } from '../../kit/model';
import { around, type Point } from '../../kit/workshop';
import type { TableLook } from '../../tables/look';
import { type Dot, line } from '../../tables/painting';
import { outline } from '../../tables/top';

/** The leaf of a giant water lily, and its flower. */
export const lilyPad: TableLook = {
  top: 'lily',
  width: 1.9,
  depth: 1.5,
  cover: 'felt',
  unsewn: true,
  rim: 'slim',
  lacquered: true,

  inlay(ink, { x, y, palette }) {
    ink.strokeStyle = css(palette.light);
    // Passing the angle straight through makes a plain list of 22 angles; PI / 22 is half of the
    // step between them.
    for (const angle of around(22, (value) => value, Math.PI / 22)) {
      const at = (reach: number, turn = 0): Dot => [
        Math.cos(angle + turn) * x * reach,
        Math.sin(angle + turn) * y * reach,
      ];
      ink.globalAlpha = 0.5;
      ink.lineWidth = 0.009;
      line(ink, [at(0.06), at(0.62)]);
      ink.lineWidth = 0.006;
      // The fork turns 0.07 to either side, while neighbouring veins are about 0.286 apart, so the
      // tips of two veins stay clear of each other.
      line(ink, [at(0.62), at(0.98, 0.07)]);
      line(ink, [at(0.62), at(0.98, -0.07)]);
      ink.globalAlpha = 0.25;
      ink.lineWidth = 0.004;
      for (const reach of [0.3, 0.45, 0.6, 0.75, 0.88])
        line(ink, [at(reach, -0.14), at(reach + 0.02), at(reach, 0.14)]);
    }
  },

  feet(shop, look, palette, height) {
    const { mesh, tube, paint, slab } = shop;
    const stem = paint(palette.wood, { rough: 0.6 });
    const bud = paint(palette.accent, { rough: 0.6 });
    // A negative offset gives the larger outline. The wall between it and the hole forms the
    // upturned edge of the leaf.
    const border = outline(shop, look, -0.016);
    border.holes.push(outline(shop, look, 0.018));
    return {
      parts: [
        mesh(slab(border, 0.085, 0), paint(mix(palette.stone, palette.wood, 0.3), { rough: 0.6 }), [
          0,
          height,
          0,
        ]),
        ...around(7, (angle, index) => {
          const at = (reach: number, turn: number, y: number): Point => [
            Math.sin(angle + turn) * reach * look.width,
            y,
            Math.cos(angle + turn) * reach * look.depth,
          ];
          // The stalk's first point repeats the stem's fourth; move both together or the stalk
          // comes loose. Buds follow the three stalk heights, 0.02 above each tip.
          return [
            mesh(
              tube(
                [
                  at(0.33, 1.3, height),
                  at(0.15, 1, 0.52),
                  at(0.08, 0.4, 0.3),
                  at(0.2, -0.2, 0.06),
                  at(0.34, -0.5, 0.015),
                ],
                0.032,
                6,
                0.01,
                15,
              ),
              stem,
            ),
            mesh(
              tube(
                [at(0.2, -0.2, 0.06), at(0.25, 0.2, 0.2), at(0.3, 0.25, 0.26 + (index % 3) * 0.07)],
                0.01,
                5,
              ),
              stem,
            ),
            mesh(shop.ball(0.034, 8).scale(0.8, 1.5, 0.8), bud, at(0.3, 0.25, 0.28 + (index % 3) * 0.07)),
          ];
        }).flat(),
      ],
    };
  },

  pieces({ mesh, THREE, paint, ball }, { accent }) {
    // Scaling comes before the shift, so the 0.052 is not scaled and leaves the foot of the petal
    // just below the origin, where it pivots.
    const petal = new THREE.OctahedronGeometry(1, 1).scale(0.021, 0.06, 0.009).translate(0, 0.052, 0);
    const white = paint(0xfff4f2, { rough: 0.6 });
    const pink = paint(mix(accent, 0xffffff, 0.4), { rough: 0.6 });
    const rows = [
      [9, 1.15, pink],
      [8, 0.8, white],
      [6, 0.42, white],
    ] as const;
    return {
      parts: [
        ...rows.flatMap(([count, lean, paper], row) =>
          around(
            count,
            (angle) => {
              const made = mesh(petal, paper, [0, 0.012 + row * 0.006, 0]);
              // Lean first, then turn: the order YXZ makes the petals open outwards all round,
              // where XYZ would tilt them to one side.
              made.rotation.set(lean, angle, 0, 'YXZ');
              return made;
            },
            row * 0.4,
          ),
        ),
        mesh(ball(0.017, 8), paint(0xf2b632, { rough: 0.7 }), [0, 0.045, 0]),
      ],
    };
  },
};
