/*
 * Describes an oval table with a padded rail, a suit in each corner of its cloth, a turned column
 * on four claws, and cards and chips to stand on it. The suits are small drawing functions of one
 * unit in height that fill with whatever colour is set, so the inlay alone decides their place,
 * size and colour. The stand is built from width, depth and height, so it follows the table's
 * measures.
 */
import { css, type Ink } from '../kit/canvas';
import { around, type Point } from '../kit/workshop';
import { metal, timber } from './feet';
import type { TableModel } from './look';
import { circle, lozenge, polygon } from './painting';

/**
 * The foot that spade and club share, a triangle widening downwards. It sets no colour of its own,
 * so it matches the shape above it.
 */
const stalk = (ink: Ink) =>
  polygon(
    ink,
    [
      [0, -0.1],
      [0.16, 0.5],
      [-0.16, 0.5],
    ],
    true,
  );

/** The four suits, one unit high around the origin. */
const SUITS: ((ink: Ink) => void)[] = [
  function heart(ink) {
    ink.beginPath();
    // Canvas y grows downwards, so 0.5 is the point at the bottom. The left half climbs to the
    // notch at -0.28 and the right half mirrors it back.
    ink.moveTo(0, 0.5);
    ink.bezierCurveTo(-0.85, -0.05, -0.42, -0.72, 0, -0.28);
    ink.bezierCurveTo(0.42, -0.72, 0.85, -0.05, 0, 0.5);
    ink.fill();
  },
  function spade(ink) {
    ink.beginPath();
    // The heart turned over, with its point at -0.5; the stalk is drawn last and covers the notch
    // at 0.2.
    ink.moveTo(0, -0.5);
    ink.bezierCurveTo(-0.85, 0.05, -0.42, 0.6, 0, 0.2);
    ink.bezierCurveTo(0.42, 0.6, 0.85, 0.05, 0, -0.5);
    ink.fill();
    stalk(ink);
  },
  function diamond(ink) {
    lozenge(ink, 0.36, 0.5, true);
  },
  function club(ink) {
    for (const [x, y] of [
      [0, -0.27],
      [-0.25, 0.1],
      [0.25, 0.1],
    ] as const)
      circle(ink, 0.235, [x, y], true);
    stalk(ink);
  },
];

/** The table that every club has, with a suit in each of its corners. */

export const monteCarlo: TableModel = {
  number: 10,
  name: 'Table de Cercle Monte-Carlo',
  description:
    'Le grand ovale des soirées habillées : feutre vert tendu, bourrelet de cuir et filet de laiton.',
  style: 'Classique',
  complexity: '55% Cercle de Jeu',
  materials: ['Feutre de laine', 'Cuir pleine fleur', 'Noyer massif', 'Filet de laiton'],
  palette: { wood: 0x7a4529, accent: 0xc5331b, metal: 0xe4c386, stone: 0x19604c, light: 0xfff0c2 },
  otherPalettes: [
    { wood: 0x6a2f1c, accent: 0xf0b24a, metal: 0xe8c080, stone: 0x7a1f2c, light: 0xffe9c4 },
    { wood: 0x54504c, accent: 0x6fb8d8, metal: 0xd0d6da, stone: 0x28506e, light: 0xeef6fa },
  ],
  top: 'stadium',
  width: 2.15,
  depth: 1.3,
  cover: 'felt',
  rim: 'rail',
  piecesAt: [-0.28, -0.43],

  inlay(ink, { x, y, palette }) {
    lozenge(ink, x * 0.96, y * 0.96);
    // Saved and restored so that the dashes and the wider line stay with the inner lozenge.
    ink.save();
    ink.setLineDash([0.001, 0.026]);
    ink.lineWidth = 0.012;
    lozenge(ink, x * 0.86, y * 0.86);
    ink.restore();
    ink.globalAlpha = 0.95;
    for (const [corner, suit] of SUITS.entries()) {
      ink.save();
      // Corners 0 and 1 lie on the upper side and 2 and 3 on the lower, with even ones on the
      // left. Hearts and diamonds therefore fall on the left in the accent colour, spades and
      // clubs on the right in the light one.
      ink.translate((corner % 2 ? 1 : -1) * x * 0.64, (corner < 2 ? -1 : 1) * y * 0.68);
      // Scaling after the move leaves the position alone and makes a suit 0.15 high.
      ink.scale(0.15, 0.15);
      ink.fillStyle = css(corner % 2 ? palette.light : palette.accent);
      suit(ink);
      ink.restore();
    }
  },

  feet(shop, { width, depth }, palette, height) {
    const { mesh, turned, tube, ball } = shop;
    const brass = metal(shop, palette);
    const body = timber(shop, palette);
    // Pairs of radius and height, from the bottom up. The last two follow the table's height,
    // which must stay above 0.56 for the profile to keep rising past 0.5.
    const shaft = turned([
      ...([
        [0.16, 0.08],
        [0.17, 0.13],
        [0.07, 0.2],
        [0.065, 0.34],
        [0.1, 0.42],
      ] as [number, number][]),
      ...([
        [0.06, 0.5],
        [0.07, height - 0.06],
        [0.2, height - 0.01],
      ] as [number, number][]),
    ]);
    // Starting at an eighth of a turn sends the claws to the corners. Width and depth stretch them
    // separately: a reach of 0.3 lands about 0.46 along the length but 0.28 along the depth.
    const claws = around(
      4,
      (angle) => {
        const at = (reach: number, y: number): Point => [
          Math.sin(angle) * reach * width,
          y,
          Math.cos(angle) * reach * depth,
        ];
        return [
          mesh(
            tube([at(0.04, 0.2), at(0.12, 0.19), at(0.22, 0.08), at(0.3, 0.045)], 0.034, 7, 0.034, 12),
            body,
          ),
          mesh(ball(0.043, 10), brass, at(0.31, 0.043)),
        ];
      },
      Math.PI / 4,
    );
    // With a radius of 0.112 the collar stands out from the column, which is 0.1 at its widest
    // here.
    const collar = mesh(shop.pole(0.112, 0.024, 0.112, 20), brass, [0, 0.408, 0]);
    return { parts: [mesh(shaft, body), collar, ...claws.flat()] };
  },

  pieces(shop, { accent, light, stone }) {
    const { mesh, brick, paint, pole } = shop;
    const paper = paint(0xfff8e8, { rough: 0.7 });
    const back = paint(accent, { rough: 0.7 });
    const card = brick(0.064, 0.0016, 0.089);
    // The five fanned cards each lie 0.0015 higher than the one before, so that they overlap
    // without sharing a surface. The chips stand in two rows of two, in stacks of 3, 5, 3 and 5,
    // with steps of 0.0068 that show a thin gap between chips 0.006 thick.
    return {
      parts: [
        mesh(brick(0.064, 0.022, 0.089), paper, [0, 0, 0], [0, 0.2, 0]),
        mesh(card, back, [0, 0.0222, 0], [0, 0.2, 0]),
        ...[-0.5, -0.25, 0, 0.25, 0.5].map((turn, index) =>
          mesh(
            card,
            paper,
            [0.16 + Math.sin(-turn) * 0.06, index * 0.0015, 0.02 - Math.cos(turn) * 0.06],
            [0, turn, 0],
          ),
        ),
        ...[accent, light, stone, accent].flatMap((colour, stack) =>
          Array.from({ length: 3 + ((stack * 2) % 4) }, (_, index) =>
            mesh(pole(0.02, 0.006, 0.02, 10), paint(colour, { rough: 0.5 }), [
              -0.1 - (stack % 2) * 0.046,
              index * 0.0068,
              0.05 - Math.floor(stack / 2) * 0.05,
            ]),
          ),
        ),
      ],
    };
  },
};
