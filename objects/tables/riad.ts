/*
 * Describes an eight-sided table: a star painted on hammered copper, a pierced wall with a lit
 * picture below, and a tea set on a tray. The painting measures everything by x alone, which suits
 * a top as wide as it is deep. Under the top, wall, plinths, posts and feet take their places from
 * one radius, so they move together when the width changes.
 */
import { css } from '../kit/canvas';
import { around } from '../kit/workshop';
import { metal, timber } from './feet';
import { litPicture } from './lit';
import type { TableModel } from './look';
import { circle, lozenge, polar, polygon, star, turning } from './painting';

/** A copper star on a lantern. */
export const riad: TableModel = {
  number: 9,
  name: 'Table Octogonale de Riad & Plateau Cuivre',
  description:
    'Huit panneaux ajourés, un grand plateau de cuivre martelé à la main et le thé à la menthe servi de très haut.',
  style: 'Classique',
  complexity: '60% Artisanal Riche',
  materials: ['Cèdre ajouré', 'Cuivre martelé', 'Incrustations de nacre', 'Zelliges émaillés'],
  palette: { wood: 0x8a4a2a, accent: 0x1f7d75, metal: 0xd0763e, stone: 0xc26a35, light: 0xffdf9e },
  otherPalettes: [
    { wood: 0x7a3420, accent: 0xa82f3a, metal: 0xe0a04a, stone: 0xc9703a, light: 0xffe2a0 },
    { wood: 0x6a625a, accent: 0x2b55a8, metal: 0xc8ccc8, stone: 0x7f9a98, light: 0xf2f8f4 },
  ],
  top: 'khatam',
  width: 1.84,
  depth: 1.84,
  cover: 'hammered',
  unsewn: true,
  rim: 'band',

  inlay(ink, { x, palette }) {
    // The hollow ratio, 0.707 / 0.924 = 0.765, is where the sides of two crossed squares meet, so
    // the edges run straight through the hollows from tip to tip.
    const shape = (reach: number) => star(8, reach, Math.SQRT1_2 / Math.cos(Math.PI / 8), Math.PI / 2);
    ink.fillStyle = css(palette.accent, 0.9);
    polygon(ink, shape(x * 0.95), true);
    ink.fillStyle = css(palette.stone);
    polygon(ink, shape(x * 0.8), true);
    ink.strokeStyle = css(palette.light);
    ink.lineWidth = 0.012;
    for (const share of [0.95, 0.8, 0.76]) polygon(ink, shape(x * share));
    ink.fillStyle = css(palette.light);
    turning(ink, 16, () => {
      ink.save();
      // Every second lozenge points at a tip, the others at a hollow. There the coloured band runs
      // from 0.8 * 0.765 = 0.61 to 0.95 * 0.765 = 0.73 of x, and 0.665 lands inside it.
      ink.translate(0, -x * 0.665);
      lozenge(ink, 0.02, 0.036, true);
      ink.restore();
    });
    ink.lineWidth = 0.007;
    ink.globalAlpha = 0.6;
    turning(ink, 8, () => {
      // Neighbouring figures stand an eighth of a turn apart and their side corners a sixteenth to
      // each side, so they touch at 0.4 of x; the small circle fills the gap outside that point.
      polygon(ink, [
        polar(0, x * 0.6),
        polar(Math.PI / 8, x * 0.4),
        polar(0, x * 0.2),
        polar(-Math.PI / 8, x * 0.4),
      ]);
      circle(ink, x * 0.05, polar(Math.PI / 8, x * 0.54));
    });
    circle(ink, x * 0.62);
  },

  feet(shop, look, palette, height) {
    const { mesh, pole, THREE } = shop;
    const cedar = timber(shop, palette);
    const radius = look.width * 0.33;
    const lattice = litPicture(
      shop,
      (ink, size) => {
        ink.fillStyle = css(palette.wood);
        ink.fillRect(0, 0, size, size);
        const cell = size / 4;
        const hole = (x: number, y: number, reach: number, colour: number) => {
          ink.save();
          ink.translate(x, y);
          ink.fillStyle = css(colour);
          polygon(ink, star(8, reach, 0.72), true);
          ink.restore();
        };
        // Running to 4 inclusive puts large stars on all four edges, cut off there, so opposite
        // edges match when the picture repeats. The small stars of the last row and column fall
        // outside the picture.
        for (let row = 0; row <= 4; row++)
          for (let column = 0; column <= 4; column++) {
            hole(column * cell, row * cell, cell * 0.42, palette.light);
            hole((column + 0.5) * cell, (row + 0.5) * cell, cell * 0.2, 0x49c9b8);
          }
      },
      { across: 8, light: 0.62 },
    );
    // The open wall spans 0.08 to height - 0.08, so each 0.09 plinth covers its edge by a
    // centimetre. Its eight corners fall at the angles of the posts, which hide the joints.
    const wall = new THREE.CylinderGeometry(radius, radius, height - 0.16, 8, 1, true).translate(
      0,
      height / 2,
      0,
    );
    const plinth = (reach: number, tall: number, y: number) =>
      mesh(shop.metric(pole(reach, tall, reach, 8)), cedar, [0, y, 0]);
    return {
      parts: [
        plinth(radius * 1.1, 0.09, 0),
        plinth(radius * 1.1, 0.09, height - 0.09),
        mesh(wall, lattice),
        ...around(8, (angle) => [
          mesh(pole(0.026, height - 0.16, 0.026, 8), cedar, [
            Math.sin(angle) * radius,
            0.08,
            Math.cos(angle) * radius,
          ]),
          mesh(shop.ball(0.034, 8), metal(shop, palette), [
            Math.sin(angle) * radius * 1.08,
            0.034,
            Math.cos(angle) * radius * 1.08,
          ]),
        ]).flat(),
      ],
    };
  },

  // Here metal is the palette's colour and hides the imported function of that name. What stands
  // on the tray starts at 0.008, the tray's thickness.
  pieces(shop, { metal, accent }) {
    const { mesh, turned, tube, pole, paint, ball, ring } = shop;
    const silver = paint(metal, { rough: 0.25, metal: 0.85 });
    const glass = paint(accent, { rough: 0.15 });
    const pot = turned([
      [0.035, 0],
      [0.056, 0.03],
      [0.05, 0.07],
      [0.026, 0.1],
      [0.03, 0.11],
    ]);
    return {
      parts: [
        mesh(pole(0.15, 0.008, 0.155, 40), silver),
        mesh(pot, silver, [0, 0.008, -0.03]),
        mesh(ball(0.012), silver, [0, 0.128, -0.03]),
        mesh(
          tube(
            [
              [0.045, 0.04, -0.03],
              [0.075, 0.06, -0.03],
              [0.085, 0.1, -0.03],
              [0.1, 0.112, -0.03],
            ],
            0.007,
          ),
          silver,
        ),
        mesh(ring(0.03, 0.006, Math.PI), silver, [-0.05, 0.06, -0.03], [0, 0, Math.PI / 2]),
        ...[-0.07, 0, 0.07].map((x) => mesh(pole(0.014, 0.045, 0.019), glass, [x, 0.008, 0.07])),
      ],
    };
  },
};
