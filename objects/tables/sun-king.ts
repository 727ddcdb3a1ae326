/*
 * Describes a gilded console: data plus callbacks for the sun on its marble, the carved frame with
 * a crown beneath, and the writing things on top. The sun is painted from back to front, so the
 * disc hides the blunt feet of the rays and the wreath lies over the disc. In the frame, small
 * local functions turn shares into points; legs and garlands follow the table's size this way,
 * while the crown has fixed measures.
 */
import { css } from '../kit/canvas';
import { around, type Point } from '../kit/workshop';
import { timber } from './feet';
import type { TableModel } from './look';
import { circle, polar, polygon } from './painting';

/** Under the cards lies a sun, and under the table a crown on its cushion. */
export const sunKing: TableModel = {
  number: 7,
  name: "Grande Console Royale à l'Or Fin",
  description:
    'Pieds galbés dorés à la feuille, ceinture sculptée et marbre rose : une table de jeu pour une cour entière.',
  style: 'Classique',
  complexity: '70% Baroque Royal',
  materials: ['Hêtre doré à la feuille', 'Marbre rose veiné', 'Bronze ciselé', 'Velours cramoisi'],
  palette: { wood: 0xb98a35, accent: 0xa02c2c, metal: 0xf0c765, stone: 0xb8655c, light: 0xfff0cf },
  otherPalettes: [
    { wood: 0xb07a30, accent: 0x7a1f4a, metal: 0xf4c560, stone: 0x8f2f2a, light: 0xfff0cf },
    { wood: 0xb8b4a8, accent: 0x1f5f8a, metal: 0xdfe0dc, stone: 0x2f6f62, light: 0xf4fbf4 },
  ],
  top: 'bowed',
  width: 2,
  depth: 1.24,
  cover: 'marble',
  unsewn: true,
  rim: 'carved',

  inlay(ink, { x, y, palette }) {
    ink.fillStyle = css(palette.metal);
    ink.globalAlpha = 0.85;
    // Rays of two lengths reach as far as the marble does, whatever its shape.
    for (const angle of around(32, (value) => value)) {
      const [across, down] = [Math.sin(angle), -Math.cos(angle)];
      // Distance from the middle to the ellipse with half axes x and y, in this direction. With x
      // 0.93 and y 0.55 it is 0.55 straight up and 0.93 to the side.
      const edge = 1 / Math.hypot(across / x, down / y);
      const long = Math.round(angle / (Math.PI / 16)) % 2 === 0;
      const [foot, tip] = [y * 0.42, edge * (long ? 0.98 : 0.78)];
      const side = long ? 0.07 : 0.05;
      polygon(ink, [polar(angle - side, foot), polar(angle, tip), polar(angle + side, foot)], true);
    }
    ink.fillStyle = css(palette.stone);
    ink.globalAlpha = 1;
    circle(ink, y * 0.5, [0, 0], true);
    ink.strokeStyle = ink.fillStyle = css(palette.metal);
    ink.lineWidth = 0.012;
    for (const share of [0.5, 0.3]) circle(ink, y * share);
    // A wreath of laurel, tied below.
    for (const side of [-1, 1])
      for (let leaf = 0; leaf < 15; leaf++)
        for (const lean of [-0.5, 0.5]) {
          ink.save();
          // Each branch starts 0.16 radians from the bottom and climbs 0.19 a leaf. The last
          // stands at 3.14 - 0.16 - 14 * 0.19 = 0.32 from the top, which leaves the wreath open
          // there.
          ink.rotate(side * (Math.PI - 0.16 - leaf * 0.19));
          ink.translate(0, -y * 0.4);
          // The quarter turn lays the leaf along its branch, towards the open top on either side,
          // and the lean spreads each pair by half a radian to left and right.
          ink.rotate(side * -Math.PI * 0.5 + lean);
          ink.beginPath();
          ink.ellipse(0, -0.026, 0.009, 0.026, 0, 0, 7);
          ink.fill();
          ink.restore();
        }
    circle(ink, 0.016, [0, y * 0.4], true);
  },

  feet(shop, { width, depth }, palette, height) {
    const { mesh, tube, ball, slab, rounded, paint, pole, block } = shop;
    const gilt = timber(shop, palette);
    const gold = paint(palette.metal, { rough: 0.34, metal: 0.7 });
    const velvet = paint(palette.accent, { rough: 0.85 });
    const [x, z] = [width * 0.37, depth * 0.34];
    const corners: [number, number][] = [
      [x, z],
      [x, -z],
      [-x, -z],
      [-x, z],
    ];
    // The crown's band, cap, arches and top ball are all placed from this height, so they move as
    // one.
    const crown = 0.235;
    return {
      parts: [
        mesh(slab(rounded(width * 0.78, depth * 0.72, 0.1), 0.08), gilt, [0, height - 0.12, 0]),
        ...corners.flatMap(([fx, fz]) => {
          // Scaling the corner moves a point along the line from the table's middle, so one set of
          // shares bends all four legs outwards: 1.16 near the floor, 0.92 at a height of 0.3,
          // 1.08 at 0.5.
          const at = (share: number, y: number): Point => [fx * share, y, fz * share];
          return [
            mesh(
              tube(
                [
                  at(1.16, 0.05),
                  at(1, 0.13),
                  at(0.92, 0.3),
                  at(1.08, 0.5),
                  at(1.04, 0.6),
                  at(0.9, height - 0.05),
                ],
                0.034,
                7,
                0.062,
                16,
              ),
              gilt,
            ),
            mesh(ball(0.05, 8), gold, at(1.17, 0.045)),
            mesh(tube([at(1, 0.12), at(0.55, 0.1), at(0.16, 0.15)], 0.024, 6, 0.024, 7), gilt),
          ];
        }),
        // Garlands between the legs.
        ...[-1, 1].flatMap((side) =>
          [-1, 0, 1].map((bay) => {
            const from = bay * x * 0.62;
            const at = (share: number, drop: number): Point => [
              from + share * x * 0.3,
              height - 0.11 - drop,
              side * z * 1.08,
            ];
            return mesh(tube([at(-1, 0), at(0, 0.12), at(1, 0)], 0.017, 5, 0.017, 9), gold);
          }),
        ),
        mesh(block(0.34, 0.05, 0.28, 0.02), gilt, [0, 0.12, 0]),
        mesh(block(0.3, 0.075, 0.25, 0.034), velvet, [0, 0.165, 0]),
        mesh(pole(0.094, 0.028, 0.1, 16), gold, [0, crown, 0]),
        mesh(ball(0.07, 12), velvet, [0, crown + 0.03, 0]),
        ...around(8, (angle) => {
          // An arch runs from the band out to 0.112 and back to the middle at crown + 0.12, where
          // all eight meet. The ball of 0.02 centred at crown + 0.14 rests on that point.
          const at = (reach: number, y: number): Point => [
            Math.sin(angle) * reach,
            crown + y,
            Math.cos(angle) * reach,
          ];
          return [
            mesh(tube([at(0.085, 0.015), at(0.112, 0.08), at(0, 0.12)], 0.008, 4, 0.008, 7), gold),
            mesh(ball(0.012, 5), gold, at(0.118, 0.078)),
          ];
        }).flat(),
        mesh(ball(0.02, 8), gold, [0, crown + 0.14, 0]),
      ],
    };
  },

  /** An order in the king's own hand: nobody leaves before the last round. */
  pieces(shop, { accent, metal: colour }) {
    const { mesh, turned, brick, pole, paint, THREE } = shop;
    const gold = paint(colour, { rough: 0.34, metal: 0.7 });
    const paper = paint(0xfff4dc, { rough: 0.9 });
    const plume = paint(0xfffaf0, { rough: 0.9, bothSides: true });
    const vane = new THREE.PlaneGeometry(0.05, 0.26, 2, 9).translate(0, 0.13, 0);
    const { position } = vane.attributes;
    for (let at = 0; at < position!.count; at++) {
      const [x, y] = [position!.getX(at), position!.getY(at)];
      const share = y / 0.26;
      // Below a fifth of the length there is only a thin quill. The separate case also keeps the
      // base of the power from going negative, which would give NaN.
      const wide = share < 0.2 ? 0.08 : Math.sin(((share - 0.2) / 0.8) ** 0.7 * Math.PI) + 0.04;
      // Each vertex is scaled in width, swept aside by the square of its height and folded forward
      // at the edges. Five ninths up, x 0.025 becomes 0.025 * 1.02 + 0.028 = 0.053.
      position!.setXYZ(at, x * wide + share ** 2 * 0.09, y, Math.abs(x) * 0.3);
    }
    // The plane's normals still all face forward; without new ones the fold and the bend would not
    // show in the shading.
    vane.computeVertexNormals();
    return {
      parts: [
        mesh(
          turned(
            [
              [0.05, 0],
              [0.052, 0.012],
              [0.03, 0.03],
              [0.034, 0.052],
              [0.018, 0.06],
            ],
            9,
          ),
          gold,
        ),
        mesh(vane, plume, [0, 0.045, 0], [0, 0.5, 0.12]),
        mesh(brick(0.19, 0.002, 0.13), paper, [0.16, 0, 0.06], [0, 0.35, 0]),
        mesh(brick(0.19, 0.002, 0.13), paper, [0.17, 0.002, 0.05], [0, 0.12, 0]),
        mesh(pole(0.02, 0.005, 0.017, 14), paint(accent, { rough: 0.35 }), [0.19, 0.004, 0.065]),
      ],
    };
  },
};
