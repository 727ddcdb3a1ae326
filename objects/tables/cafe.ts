/*
 * Describes a round café table through its painted marble top, a cast-iron foot and a breakfast
 * left on it. The top's pattern scales with x, the reach of the field, while the stains and the
 * breakfast have fixed sizes. In the foot, the shaft and braces stretch to the given height, but
 * the scrolls keep their shape, so a taller table gets a longer column on the same feet.
 */
import { css } from '../kit/canvas';
import { around, type Point } from '../kit/workshop';
import type { TableModel } from './look';
import { circle, polar, polygon, turning } from './painting';

/** A corner of the café came along: the cup, the croissant, and the ring that a glass left behind. */
export const cafe: TableModel = {
  number: 11,
  name: 'Guéridon de Café en Marbre & Fonte',
  description:
    "Le marbre clair d'un café où l'on joue depuis cent ans, posé sur un pied de fonte qui ne boite jamais.",
  style: 'Classique',
  complexity: '50% Café Parisien',
  materials: ['Marbre clair', 'Fonte peinte', 'Cerclage de laiton', 'Bois de hêtre'],
  palette: { wood: 0x2f3a38, accent: 0x8b2f2a, metal: 0xcaa45a, stone: 0xd8d4cb, light: 0xfff4d8 },
  otherPalettes: [
    { wood: 0x4a2018, accent: 0xc8862c, metal: 0xe0b04a, stone: 0xd8a890, light: 0xfff0dc },
    { wood: 0x26343a, accent: 0x2f7f8f, metal: 0xc8ccc8, stone: 0x7fa394, light: 0xf4fbf6 },
  ],
  top: 'round',
  width: 1.44,
  depth: 1.44,
  cover: 'marble',
  unsewn: true,
  rim: 'band',
  lacquered: true,

  inlay(ink, { x, palette }) {
    ink.fillStyle = css(palette.wood);
    ink.strokeStyle = css(palette.wood);
    ink.globalAlpha = 0.9;
    // Two rows of small tiles, as on the floor of the house.
    for (const row of [0, 1]) {
      // The rows share the edge at 0.9 x: the outer one goes from there to 0.975, the inner one
      // back to 0.825.
      const [near, far] = [x * (0.9 - row * 0.075), x * (0.975 - row * 0.075)];
      // Half a tile is 2.5 degrees, so a tile covers 5 of the 10 degrees between one and the next.
      // Turning the second row by one whole tile puts its tiles under the gaps of the first, like
      // a chessboard.
      const half = Math.PI / 72;
      turning(
        ink,
        36,
        () =>
          polygon(ink, [polar(-half, near), polar(half, near), polar(half, far), polar(-half, far)], true),
        row * half * 2,
      );
    }
    ink.lineWidth = 0.008;
    for (const share of [0.985, 0.815, 0.79]) circle(ink, x * share);
    // The alpha of 0.9 set above still applies and weakens this stain further, to about 0.36.
    ink.strokeStyle = 'rgba(110,70,40,.4)';
    ink.lineWidth = 0.006;
    circle(ink, 0.045, [x * 0.5, -x * 0.36]);
    // Same size as the ring before and less than a diameter away, so the two cross like marks of
    // one glass set down twice.
    circle(ink, 0.045, [x * 0.56, -x * 0.31]);
  },

  feet(shop, _look, palette, height) {
    const { mesh, tube, turned, pole, ball, paint } = shop;
    const iron = paint(palette.wood, { rough: 0.45, metal: 0.25 });
    const brass = paint(palette.metal, { rough: 0.36, metal: 0.8 });
    // Pairs of radius and height. The last one follows the table's height and meets the underside
    // of the iron plate, which is 0.02 thick.
    const shaft: [number, number][] = [
      [0.05, 0.2],
      [0.085, 0.26],
      [0.04, 0.34],
      [0.05, 0.5],
      [0.038, 0.6],
      [0.1, height - 0.02],
    ];
    return {
      parts: [
        mesh(turned(shaft), iron),
        mesh(pole(0.3, 0.02), iron, [0, height - 0.02, 0]),
        mesh(pole(0.062, 0.026, 0.062, 16), brass, [0, 0.41, 0]),
        // Each foot is a great scroll that rolls up at both ends.
        ...around(3, (angle) => {
          const at = (reach: number, y: number): Point => [
            Math.sin(angle) * reach,
            y,
            Math.cos(angle) * reach,
          ];
          // The order of the points is the path of the iron: it curls in at the top, swings back
          // to the shaft at 0.06, then runs out along the floor and curls up at the tip. The brass
          // ball at 0.49, 0.1 fills that last curl.
          const scroll: Point[] = [
            at(0.12, 0.36),
            at(0.17, 0.4),
            at(0.2, 0.34),
            at(0.13, 0.27),
            at(0.06, 0.2),
            at(0.2, 0.2),
            at(0.34, 0.15),
            at(0.42, 0.05),
            at(0.5, 0.035),
            at(0.54, 0.09),
            at(0.48, 0.11),
          ];
          // Starts within the shaft and ends at height - 0.01, halfway into the plate, so neither
          // end shows.
          const brace: Point[] = [at(0.05, 0.56), at(0.16, 0.56), at(0.25, 0.63), at(0.3, height - 0.01)];
          return [
            mesh(tube(scroll, 0.022, 6, 0.022, 34), iron),
            mesh(tube(brace, 0.014, 5, 0.014, 10), iron),
            mesh(ball(0.022, 8), brass, at(0.49, 0.1)),
          ];
        }).flat(),
      ],
    };
  },

  pieces({ mesh, turned, paint, pole, tube, ball, ring }, { accent }) {
    const china = paint(0xfff8e8, { rough: 0.3 });
    const crust = paint(0xc98338, { rough: 0.6 });
    const coffee = paint(0x3a2016, { rough: 0.3 });
    const red = paint(accent, { rough: 0.5 });
    // Seven points on an arc of 2.6 radians form the croissant's spine. The middle one, index 3,
    // is at x 0.14, z 0, and both ends curve back to about z 0.037.
    const bend = around(7, (_, index): Point => {
      const angle = (index / 6) * 2.6 - 1.3;
      return [0.14 + Math.sin(angle) * 0.05, 0.028, 0.05 - Math.cos(angle) * 0.05];
    });
    return {
      parts: [
        mesh(pole(0.03, 0.006, 0.062, 20), china),
        mesh(
          turned([
            [0.016, 0.006],
            [0.03, 0.03],
            [0.034, 0.052],
          ]),
          china,
        ),
        mesh(pole(0.031, 0.002), coffee, [0, 0.045, 0]),
        mesh(ring(0.014, 0.004), china, [0.044, 0.032, 0]),
        mesh(pole(0.045, 0.005, 0.066, 20), red),
        mesh(pole(0.05, 0.006, 0.085, 22), china, [0.14, 0, 0.01]),
        mesh(pole(0.064, 0.005, 0.089, 22), red, [0.14, 0, 0.01]),
        mesh(tube(bend, 0.02, 6, 0.012, 12), crust),
        ...bend.map((at, index) => mesh(ball(0.027 - Math.abs(index - 3) * 0.005, 8), crust, at)),
      ],
    };
  },
};
