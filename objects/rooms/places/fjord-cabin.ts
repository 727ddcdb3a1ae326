/*
 * Describes a small timber cabin under a steep gable, with a stove, a bed in the wall and
 * mountains over the water outside. Its outlook paints from the sky forward to the shore, and
 * furnish lays snow along the roof before it places the pieces. The height in the data is only
 * that of the side walls; RISE adds the gable, and the roof and its snow both depend on it. Pieces
 * are built from fixed measures around their own origin.
 */
import type { Object3D } from 'three';
import { around } from '../../kit/workshop';
import { carpet, inLine, path, put, ring, THREAD } from '../furniture';
import type { RoomModel, Site } from '../look';
import { air, area, disc, ridge, stars } from '../outlook';
import { gable, moulding } from '../walls';

/**
 * The parts reach into one another so that no gap shows: the legs end at 0.28 while the body
 * starts at 0.24, and the lid starts at 1.02 while the body ends at 1.04. The upper logs are
 * shifted by 0.08, about half of the spacing of 0.17, and lie in the hollows of the lower row,
 * which is why there are three of them over four.
 */
function stove({ part, mesh, pole, dye, metal, ember, brick, timber }: Site): Object3D {
  const iron = dye(0x2b3038, 0.6, 0.3);
  return part(
    'Poêle de fonte',
    mesh(brick(1.3, 0.06, 1.1), dye(0x8f959c)),
    mesh(pole(0.36, 0.8, 0.36, 18), iron, [0, 0.24, 0]),
    mesh(pole(0.42, 0.06, 0.42, 18), iron, [0, 1.02, 0]),
    mesh(pole(0.085, 2.6, 0.085, 10), iron, [0, 1.05, 0]),
    mesh(brick(0.34, 0.3, 0.03), ember, [0, 0.46, 0.36]),
    mesh(brick(0.42, 0.04, 0.05), metal, [0, 0.6, 0.36]),
    ...[-0.22, 0.22].map((x) => mesh(brick(0.06, 0.24, 0.06), iron, [x, 0.04, 0.18])),
    mesh(pole(0.17, 0.2, 0.13, 12), dye(0xc5331b, 0.35), [0.08, 1.08, 0.02]),
    ...inLine(4, 0.17, (x, index) => [
      mesh(pole(0.08, 0.5, 0.08, 8), timber, [1 + x, 0.09, -0.25], [Math.PI / 2, 0, 0]),
      ...(index < 3
        ? [mesh(pole(0.08, 0.5, 0.08, 8), timber, [1.08 + x, 0.24, -0.25], [Math.PI / 2, 0, 0])]
        : []),
    ]).flat(),
  );
}

/** A bed in the wall: whoever is out early has the warmest place. */
function bunk(site: Site): Object3D {
  // The ladder leans: its rails go from z 1.35 at the floor to 1.08 at a height of 1.95, which is
  // 0.138 for each metre. The rungs use the same slope, so the one at 1.4 sits at 1.3 - 0.193 =
  // 1.107. Change the rails and the rungs' factor has to follow.
  const { part, mesh, brick, block, timber, dye, palette, bar } = site;
  return part(
    'Lit clos',
    mesh(brick(2.3, 0.45, 1.05), timber, [0, 0, 0.53]),
    mesh(block(2.15, 0.18, 0.95, 0.06), dye(0xfff6e3, 0.95), [0, 0.44, 0.53]),
    mesh(block(1.45, 0.1, 1, 0.04), dye(palette.accent, 0.95), [0.35, 0.58, 0.54]),
    mesh(block(0.42, 0.16, 0.7, 0.07), dye(0xc5331b, 0.95), [-0.82, 0.6, 0.53]),
    mesh(brick(2.3, 0.1, 1.05), timber, [0, 1.72, 0.53]),
    mesh(block(2.1, 0.16, 0.9, 0.06), dye(0x9fc0d8, 0.95), [0, 1.82, 0.53]),
    ...[-1.13, 1.13].map((x) => mesh(brick(0.08, 2.15, 1.05), timber, [x, 0, 0.53])),
    ...[0.75, 1.08].map((x) => bar(timber, [x, 0, 1.35], [x, 1.95, 1.08], 0.025)),
    ...[0.35, 0.7, 1.05, 1.4].map((y) => mesh(brick(0.34, 0.03, 0.05), timber, [0.92, y, 1.3 - y * 0.138])),
  );
}

/**
 * The bent tip is a brick of its own, placed where the leaning ski ends. Over 1.9 metres the lean
 * of 0.07 brings the top back by 0.13, from z 0.2 to about 0.07, and the tilt of 0.02 moves it
 * sideways by 0.04; hence x - 0.04 and 0.08 for the tip.
 */
function skis({ part, mesh, brick, dye, palette, pole, timber }: Site): Object3D {
  return part(
    'Skis',
    ...[-0.14, 0.06].flatMap((x, index) => [
      mesh(brick(0.1, 1.9, 0.03), dye(index ? 0xc5331b : palette.accent), [x, 0, 0.2], [-0.07, 0, 0.02]),
      mesh(
        brick(0.1, 0.2, 0.03),
        dye(index ? 0xc5331b : palette.accent),
        [x - 0.04, 1.88, 0.08],
        [0.5, 0, 0.02],
      ),
    ]),
    ...[0.28, 0.42].map((x) => mesh(pole(0.012, 1.35, 0.012, 5), timber, [x, 0, 0.2], [-0.1, 0, 0])),
  );
}

/**
 * How far the ridge lies above the side walls: 1.9 + 2.5 = 4.4. The gable and the snow on it both
 * use it, and would come apart if only one of them changed.
 */
const RISE = 2.5;

/** The best seat by the stove is taken by whoever lost the last round. */
function rockingChair({ part, mesh, brick, bar, tube, timber, block, ball, dye }: Site): Object3D {
  const fleece = dye(0xf7f1e4, 1);
  // The slats of the back follow the rear posts, which lean by 0.2 over 1.22. That is nearly the
  // 0.17 in the slats' z: the lowest is at -0.383 and the highest at -0.489.
  return part(
    'Fauteuil à bascule',
    ...[-0.3, 0.3].flatMap((x) => [
      mesh(
        tube(
          [
            [x, 0.16, 0.55],
            [x, 0.03, 0.15],
            [x, 0.04, -0.25],
            [x, 0.2, -0.7],
          ],
          0.026,
          6,
        ),
        timber,
      ),
      bar(timber, [x, 0.06, 0.3], [x, 0.62, 0.32], 0.024),
      bar(timber, [x, 0.06, -0.3], [x, 1.28, -0.5], 0.026),
      mesh(brick(0.07, 0.035, 0.72), timber, [x, 0.62, 0]),
    ]),
    mesh(brick(0.62, 0.045, 0.62), timber, [0, 0.38, 0], [-0.08, 0, 0]),
    ...[0.62, 0.84, 1.06, 1.24].map((y) =>
      mesh(brick(0.6, 0.075, 0.025), timber, [0, y, -0.38 - (y - 0.6) * 0.17]),
    ),
    mesh(block(0.54, 0.07, 0.58, 0.03), fleece, [0, 0.42, 0.02], [-0.08, 0, 0]),
    mesh(block(0.5, 0.72, 0.07, 0.03), fleece, [0, 0.48, -0.33], [-0.16, 0, 0]),
    // A stocking that grows by a row each round.
    mesh(ball(0.12, 12), dye(0xc5331b, 0.95), [0.62, 0.12, 0.2]),
    mesh(ball(0.09, 10), dye(0x5c86a8, 0.95), [0.78, 0.09, 0.02]),
  );
}

/** Enough for a long game. */
function firewood({ part, mesh, pole, bar, brick, timber, dye, metal }: Site): Object3D {
  const bark = dye(0x7a5434, 0.95);
  const cut = dye(0xf0cf98, 0.9);
  // From the ground up. Rows of six and five alternate, so a log lies in the hollow between two
  // others.
  const rows = [6, 5, 6, 5];
  return part(
    'Bûches',
    ...rows.flatMap((count, line) =>
      Array.from({ length: count }, (_, index) => {
        // Centred on zero: six logs run from -0.525 to 0.525 and five from -0.42 to 0.42. Rows are
        // 0.185 apart, less than the spacing of 0.21, because the logs sink into the hollows.
        const [x, y] = [(index - (count - 1) / 2) * 0.21, 0.11 + line * 0.185];
        return [
          mesh(pole(0.102, 0.6, 0.102, 9).translate(0, -0.3, 0), bark, [x, y, 0], [Math.PI / 2, 0, 0]),
          mesh(pole(0.086, 0.606, 0.086, 9).translate(0, -0.303, 0), cut, [x, y, 0], [Math.PI / 2, 0, 0]),
        ];
      }).flat(),
    ),
    ...[-0.7, 0.7].map((x) => mesh(brick(0.05, 0.95, 0.5), timber, [x, 0, 0])),
    mesh(pole(0.2, 0.4, 0.19, 14), bark, [0.1, 0, 0.85]),
    mesh(pole(0.175, 0.405, 0.175, 14), cut, [0.1, 0, 0.85]),
    bar(timber, [0.14, 0.44, 0.85], [0.55, 0.72, 0.85], 0.02),
    mesh(brick(0.05, 0.2, 0.12), metal, [0.12, 0.36, 0.85], [0, 0, -0.5]),
  );
}

export const fjordCabin: RoomModel = {
  number: 15,
  name: 'Cabane des Fjords',
  description: 'Planches claires, neige au carreau, poêle qui craque : encore une manche avant la nuit.',
  style: 'Simple',
  complexity: '30% Nordique',
  materials: ['Pin clair', 'Laine bleu givré', 'Fonte émaillée'],
  palette: { wood: 0xd0a56c, accent: 0x5c86a8, metal: 0x4e5a66, stone: 0xdfcaa4, light: 0xffe0a8 },
  floor: 'boards',
  width: 9,
  depth: 7,
  height: 1.9,
  walls: 'panels',
  back: {
    top: gable(RISE),
    roofed: true,
    windows: [{ x: 0, y: 0.85, width: 3.3, height: 2.85, round: 'peak', panes: [4, 1] }],
  },
  sides: { windows: [{ x: -1.2, y: 0.85, width: 1.6, height: 0.8, panes: [3, 1] }] },
  lamps: 'lanterns',
  sky: 'day',
  fire: true,
  outlook(ink, random) {
    air(ink, 0x35609c, 0xf6c8b0, 1);
    stars(ink, 50, random, 3);
    ridge(ink, 0x8fa8c8, 1.7, 2.9, 1.5, random);
    // The mountains on both sides of the fjord. The dip between them is at 1.05, just below the
    // water line of 1.08, so that the water reaches the sky there.
    area(ink, 0x56779c, [
      [-6, 0],
      [-6, 2.4],
      [-2.6, 3],
      [-0.55, 1.05],
      [0.3, 1.05],
      [1.5, 2.75],
      [2.1, 2.3],
      [3.2, 3],
      [6, 1.6],
      [6, 0],
    ]);
    // The snow caps repeat their peaks, here (1.5, 2.75) and in the next one (-2.6, 3). A peak
    // that moves has to take its cap along.
    area(ink, 0xfbfdff, [
      [1.05, 2.1],
      [1.5, 2.75],
      [1.85, 2.48],
      [1.6, 2.3],
      [1.45, 2.42],
      [1.25, 2.2],
    ]);
    area(ink, 0xfbfdff, [
      [-2.6, 3],
      [-1.7, 2.15],
      [-1.95, 2.3],
      [-2.2, 2.1],
      [-3, 2.65],
    ]);
    // Covers the foot of the mountains, so it has to come after them; the light on the water and
    // the red hut come after it in turn.
    area(ink, 0x2f5478, [
      [-6, 1.08],
      [6, 1.08],
      [6, 0],
      [-6, 0],
    ]);
    area(
      ink,
      0xf3dcc8,
      [
        [-0.5, 1.06],
        [0.25, 1.06],
        [0.8, 0.5],
        [-1.2, 0.5],
      ],
      0.4,
    );
    area(ink, 0xc5331b, [
      [-1.25, 1.08],
      [-0.95, 1.08],
      [-0.95, 1.25],
      [-1.1, 1.36],
      [-1.25, 1.25],
    ]);
  },
  furnish(site) {
    const { back, side, walls, dye, look, palette } = site;
    // Snow lies on the roof.
    const snow = dye(0xf6faff, 0.95);
    // The snow overhangs the walls by 0.1 on either side. Both halves run up to x = 0 at the same
    // height and so meet at the ridge.
    const edge = look.width / 2 + 0.1;
    for (const way of [-1, 1])
      walls.back.add(
        moulding(site, snow, [way * edge, look.height + 0.15], [0, look.height + RISE + 0.24], 0.2),
      );
    // Along a side wall x runs through the depth of the room, hence look.depth and not look.width.
    for (const wall of [walls.left, walls.right])
      wall.add(
        moulding(
          site,
          snow,
          [-look.depth / 2, look.height + 0.14],
          [look.depth / 2, look.height + 0.14],
          0.18,
        ),
      );
    return [
      carpet(site, 'Tapis tricoté', {
        width: 3.7,
        paint(ink) {
          // Each disc leaves a ring of the one below: 0.13 of red at the edge, then 0.06 of white.
          disc(ink, 0xc5331b, 0, 0, 1.85);
          disc(ink, THREAD, 0, 0, 1.72);
          disc(ink, palette.accent, 0, 0, 1.66);
          // Only the index is needed: 24 arrows, 15 degrees apart.
          for (const [index] of around(24, () => 0).entries()) {
            const angle = (index / 24) * Math.PI * 2;
            // The arrow is always drawn at the same spot and the rug is turned under it. Without
            // restore the turns would add up.
            ink.save();
            ink.rotate(angle);
            path(
              ink,
              THREAD,
              [
                [-0.13, 1.35],
                [0, 1.54],
                [0.13, 1.35],
              ],
              0.045,
            );
            ink.restore();
          }
          ring(ink, THREAD, 1.25, 0.03);
          // The star that every grandmother of the coast can knit.
          for (let ray = 0; ray < 8; ray++) {
            ink.save();
            ink.rotate((ray / 8) * Math.PI * 2);
            area(ink, THREAD, [
              [0, 0.06],
              [0.21, 0.72],
              [0, 1.12],
            ]);
            area(ink, 0xdfe9f2, [
              [0, 0.06],
              [-0.21, 0.72],
              [0, 1.12],
            ]);
            ink.restore();
          }
        },
      }),
      put(stove(site), -2.65, back + 0.8),
      put(bunk(site), side - 1.2, back + 0.04),
      put(skis(site), -side + 0.04, -0.6, Math.PI / 2),
      put(rockingChair(site), -side + 1.05, 0.7, 0.9),
      put(firewood(site), side - 0.95, 0.85, 0.1),
    ];
  },
};
