/*
 * Describes an eight-sided wooden table with a keyboard along its edge, a two-tone star in its
 * middle, two lyres for legs and a metronome on top. The inlay works from the octagon's own
 * geometry: keys are laid out once for a side and repeated eight times, and the star is sized to
 * stay inside them. The stand builds one lyre from its place along x, calls that twice and joins
 * the pair with a rail.
 */
import { css } from '../kit/canvas';
import { mix } from '../kit/model';
import type { Point } from '../kit/workshop';
import { timber } from './feet';
import type { TableModel } from './look';
import { type Dot, polar, polygon, turning } from './painting';

/** Piano keys run around the cards, and two lyres carry them. */
export const musicRoom: TableModel = {
  number: 12,
  name: 'Table Marquetée du Salon de Musique',
  description:
    "Trois essences de bois dessinent une étoile que l'on ne voit qu'une fois les cartes ramassées.",
  style: 'Classique',
  complexity: '45% Marqueterie',
  materials: ['Citronnier', 'Palissandre', 'Érable teinté', 'Bronze doré'],
  palette: { wood: 0x6b3420, accent: 0xd98a3d, metal: 0xd8b25c, stone: 0xb06a34, light: 0xffe6b3 },
  otherPalettes: [
    { wood: 0x5a1f18, accent: 0xe0a060, metal: 0xe8bc58, stone: 0xa8442a, light: 0xffdcae },
    { wood: 0x2c3238, accent: 0x6f98a8, metal: 0xc8d0d4, stone: 0x6a7a80, light: 0xeef4f4 },
  ],
  top: 'octagon',
  width: 1.72,
  depth: 1.72,
  cover: 'wood',
  unsewn: true,
  rim: 'band',

  inlay(ink, { x, palette }) {
    const dark = mix(palette.wood, 0x000000, 0.45);
    // x reaches to a corner of the octagon; the apothem reaches to the middle of a side, about
    // 0.92 of x, and half a side is about 0.38 of x.
    const apothem = x * Math.cos(Math.PI / 8);
    const half = x * Math.sin(Math.PI / 8);
    const [near, far] = [apothem * 0.82, apothem * 0.985];
    ink.globalAlpha = 1;
    turning(ink, 8, () => {
      // Places a point by its share along the side, from -1 to 1, and its distance from the
      // centre. The side shrinks with that distance, so at the inner edge share 1 is 0.82 of half
      // a side, and neighbouring keyboards meet along the corner lines.
      const at = (share: number, reach: number): Dot => [(share * half * reach) / apothem, -reach];
      ink.fillStyle = css(mix(palette.light, 0xffffff, 0.5));
      polygon(ink, [at(-1, near), at(1, near), at(1, far), at(-1, far)], true);
      ink.strokeStyle = ink.fillStyle = css(dark);
      ink.lineWidth = 0.004;
      // An octave on every side: the black keys lie in twos and threes.
      for (let key = 0; key <= 7; key++) {
        const share = (key / 7) * 2 - 1;
        polygon(ink, [at(share, near), at(share, far)]);
        if (![1, 2, 4, 5, 6].includes(key)) continue;
        // A black key runs from the outer edge over 64% of the white key's length, leaving the
        // inner part white.
        polygon(
          ink,
          [
            at(share - 0.08, near + (far - near) * 0.36),
            at(share + 0.08, near + (far - near) * 0.36),
            at(share + 0.08, far),
            at(share - 0.08, far),
          ],
          true,
        );
      }
    });
    // The star ends at 0.76 of the apothem, short of the keys, which begin at 0.82.
    const radius = apothem * 0.76;
    // The shorter star is drawn first, turned by half a step, so that its points show between
    // those of the longer one.
    for (const [count, reach, start] of [
      [8, 0.72, Math.PI / 8],
      [8, 1, 0],
    ] as const)
      turning(
        ink,
        count,
        () => {
          // Each point is made of two triangles that share the centre line, one lightened and one
          // darkened, which makes it look folded.
          for (const side of [-1, 1]) {
            // Near enough to the ground's own colour that the cards stay the brightest thing there.
            ink.fillStyle = css(mix(palette.stone, side < 0 ? palette.light : dark, side < 0 ? 0.4 : 0.6));
            polygon(
              ink,
              [[0, 0], polar((side * Math.PI) / 8, radius * reach * 0.42), polar(0, radius * reach)],
              true,
            );
          }
        },
        start,
      );
  },

  feet(shop, { width }, palette, height) {
    const { mesh, tube, bar, block, ball, paint } = shop;
    const rosewood = timber(shop, palette);
    const brass = paint(palette.metal, { rough: 0.32, metal: 0.8 });
    const lyre = (x: number) => {
      // The pairs are depth and height, and side mirrors the depth for the other arm. The curve
      // keeps rising as long as the table is higher than 0.65.
      const arm = (side: number): Point[] =>
        (
          [
            [0.03, 0.1],
            [0.17, 0.15],
            [0.25, 0.29],
            [0.17, 0.44],
            [0.15, 0.55],
            [0.27, 0.62],
            [0.26, height - 0.03],
          ] as const
        ).map(([z, y]) => [x, y, z * side]);
      return [
        ...[-1, 1].flatMap((side) => [
          mesh(tube(arm(side), 0.036, 8, 0.028), rosewood),
          mesh(ball(0.045, 10), brass, [x, 0.6, side * 0.27]),
        ]),
        ...[-0.075, -0.025, 0.025, 0.075].map((z) => bar(brass, [x, 0.14, z], [x, 0.56, z], 0.006)),
        bar(brass, [x, 0.56, -0.17], [x, 0.56, 0.17], 0.014),
        mesh(block(0.1, 0.05, 0.8, 0.012), rosewood, [x, 0.015, 0]),
        mesh(block(0.09, 0.07, 0.3, 0.014), rosewood, [x, 0.06, 0]),
        ...[-1, 1].map((side) => mesh(ball(0.036, 8), brass, [x, 0.036, side * 0.37])),
        mesh(block(0.08, 0.05, 0.9, 0.01), rosewood, [x, height - 0.05, 0]),
      ];
    };
    // The lyres stand at a quarter of the width on either side, 0.43 here, and the rail ends at
    // the same two places.
    const reach = width * 0.25;
    return {
      parts: [...lyre(-reach), ...lyre(reach), bar(rosewood, [-reach, 0.11, 0], [reach, 0.11, 0], 0.025)],
    };
  },

  /** A metronome that has stopped for the deal, on its scores. */
  pieces({ mesh, THREE, paint, bar, block, ball }, { wood, metal: colour, accent }) {
    const box = paint(wood, { rough: 0.35 });
    const brass = paint(colour, { rough: 0.3, metal: 0.8 });
    const paper = paint(0xfff1d6, { rough: 0.9 });
    // Four segments make the tapering cylinder a square pyramid with its tip cut off. Raising it
    // by half its height puts the base at zero, so it can be set at 0.016, on top of two scores of
    // 0.008 each.
    const body = new THREE.CylinderGeometry(0.022, 0.068, 0.19, 4).translate(0, 0.095, 0);
    // The weight sits three quarters of the way up the rod: at that share the rod passes about
    // 0.054, 0.19, 0.029. If either end of the rod moves, the weight must move too.
    return {
      parts: [
        mesh(block(0.2, 0.008, 0.27, 0.002), paper, [0.05, 0, 0.01], [0, 0.3, 0]),
        mesh(block(0.2, 0.008, 0.27, 0.002), paint(accent, { rough: 0.8 }), [0.06, 0.008, 0], [0, 0.1, 0]),
        mesh(body, box, [0, 0.016, 0], [0, Math.PI / 4 + 0.2, 0]),
        bar(brass, [0.008, 0.04, 0.056], [0.07, 0.24, 0.02], 0.003),
        mesh(ball(0.011, 8), brass, [0.053, 0.19, 0.03]),
      ],
    };
  },
};
