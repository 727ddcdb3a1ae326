/*
 * Describes one room, a caravanserai courtyard, and builds what stands in it. The exported record
 * holds the texts, the palette and the plain settings, plus two functions: `outlook` paints the
 * flat view outside, and `furnish` assembles the solid pieces. `furnish` hands the same `site` to
 * each helper, which takes from it the tools, materials and colours it needs. The camel, the tent
 * and the spices come back as objects to be placed, while the dome is attached directly to the
 * back wall.
 */
import type { Object3D } from 'three';
import type { Point } from '../../kit/workshop';
import { carpet, frameOf, inLine, path, put, THREAD } from '../../rooms/furniture';
import type { Site } from '../../rooms/look';
import { air, area, disc, stars } from '../../rooms/outlook';
import { row } from '../../rooms/walls';
import type { HorizonRoom } from '../look';

/** It has seen every town on the road and prefers this one. */
function camel({ part, mesh, ball, tube, dye, palette, block, brick, THREE }: Site): Object3D {
  const coat = dye(0xc98f5a, 0.95);
  const dark = dye(0x8a5a34, 0.95);
  // A folded leg is a ball stretched along x: a length of 2.6 makes it 2 × 0.15 × 2.6 = 0.78 long.
  // Its half height is 0.1275, so a centre at 0.14 keeps it just above the ground.
  const leg = (x: number, z: number, length: number) =>
    mesh(ball(0.15, 10).scale(length, 0.85, 1), coat, [x, 0.14, z]);
  return part(
    'Chameau au repos',
    mesh(ball(0.5, 18).scale(1.75, 0.95, 0.98), coat, [0, 0.55, 0]),
    ...[-0.36, 0.36].flatMap((x) => [
      mesh(ball(0.27, 12).scale(0.95, 1.25, 0.85), coat, [x, 1.05, 0]),
      mesh(ball(0.12, 8), dark, [x, 1.34, 0]),
    ]),
    mesh(
      tube(
        [
          [0.68, 0.62, 0],
          [1.1, 0.55, 0],
          [1.26, 1, 0],
          [1.24, 1.5, 0],
        ],
        0.145,
        9,
      ),
      coat,
    ),
    mesh(ball(0.19, 12).scale(1.1, 0.95, 0.85), coat, [1.27, 1.58, 0]),
    mesh(ball(0.13, 10).scale(1.5, 0.85, 0.9), coat, [1.5, 1.52, 0]),
    mesh(ball(0.055, 7), dark, [1.68, 1.53, 0]),
    ...[-1, 1].flatMap((side) => [
      mesh(new THREE.ConeGeometry(0.045, 0.13, 5), coat, [1.16, 1.78, side * 0.1]),
      mesh(ball(0.033, 7), dye(0x1c1410), [1.38, 1.63, side * 0.14]),
      leg(0.55, side * 0.42, 2.6),
      leg(-0.6, side * 0.42, 2.7),
      // Everything that was bought on the way.
      mesh(block(0.5, 0.48, 0.24, 0.06), dye(side > 0 ? 0x24736f : 0xa8431f, 0.95), [0, 0.42, side * 0.55]),
      mesh(brick(0.5, 0.06, 0.25), dye(0xf3dcb0, 0.95), [0, 0.62, side * 0.56]),
    ]),
    mesh(block(0.44, 0.14, 1.04, 0.04), dye(palette.accent, 0.95), [0, 0.95, 0]),
    mesh(block(0.3, 0.1, 0.7, 0.04), dye(0xf0b63c, 0.95), [0, 1.07, 0]),
    mesh(new THREE.TorusGeometry(0.17, 0.03, 5, 14), dye(0xc5331b), [1.25, 1.25, 0], [Math.PI / 2, 0, 0]),
    mesh(
      tube(
        [
          [-0.85, 0.72, 0],
          [-0.98, 0.5, 0],
          [-0.95, 0.3, 0.05],
        ],
        0.03,
        5,
      ),
      dark,
    ),
  );
}

function tent({ part, mesh, THREE, paint, palette, bar, timber, block, dye, pole, metal }: Site): Object3D {
  const cloth = inLine(9, 0.34, (x, index) => {
    const strip = new THREE.PlaneGeometry(0.34, 1, 1, 8);
    const { position } = strip.attributes;
    for (let at = 0; at < position!.count; at++) {
      // Must be read before `setY` overwrites the height, since both new coordinates depend on it.
      // The plane runs from -0.5 to 0.5, which gives 0 at the wall and 1 at the front edge.
      // Halfway, the cloth hangs at 2.35 - 0.25 - 0.22 = 1.88, against 2.1 for a straight slope.
      const share = position!.getY(at) + 0.5;
      position!.setY(at, 2.35 - share * 0.5 - Math.sin(share * Math.PI) * 0.22);
      position!.setZ(at, 0.05 + share * 1.9);
    }
    // Moving vertices leaves the flat plane's normals in place, and the sag would be lit as if the
    // strip still stood upright.
    strip.computeVertexNormals();
    // Nine strips with the accent on even indices put that colour on both outer edges. The cloth
    // is also seen from below, hence the two-sided paint.
    const colour = index % 2 ? 0xf7ead2 : palette.accent;
    return mesh(strip, paint(colour, { rough: 0.95, bothSides: true }), [x, 0, 0]);
  });
  return part(
    'Tente des voyageurs',
    ...cloth,
    ...[-1.5, 1.5].map((x) => bar(timber, [x, 0, 2], [x, 1.95, 1.92], 0.035)),
    mesh(block(2.7, 0.16, 1.1, 0.06), dye(0xa8431f, 0.95), [0, 0, 0.75]),
    ...[-1, -0.5, 0, 0.5, 1].map((x, index) =>
      mesh(
        block(0.48, 0.46, 0.18, 0.07),
        dye([0x24736f, 0xf0b63c, 0xc5331b][index % 3]!, 0.95),
        [x, 0.16, 0.28],
        [-0.25, 0, 0],
      ),
    ),
    mesh(pole(0.36, 0.05, 0.36, 18), metal, [0.2, 0.3, 1.05]),
    mesh(pole(0.05, 0.16, 0.05, 8), timber, [0.2, 0.15, 1.05]),
    mesh(pole(0.1, 0.2, 0.05, 10), dye(0xd98a4a, 0.35, 0.7), [0.12, 0.35, 1.05]),
    ...[0.36, 0.44].map((x, index) =>
      mesh(pole(0.03, 0.07, 0.035, 7), dye(0x2a8f8a, 0.3), [x, 0.35, 1 + index * 0.12]),
    ),
  );
}

/** The dome of the baths, glazed in the one colour that sand lacks. */
function dome({ mesh, turned, pole, palette, dye, metal, look, brick, wall }: Site): Object3D[] {
  // The first radius matches the drum of 1.2 beneath it, so the two meet without a step. The
  // widest point, 1.42, still fits in front of the centre at z -1.5, leaving 0.08 before the
  // wall's own origin.
  const bulb = turned(
    [
      [1.2, 0],
      [1.42, 0.45],
      [1.25, 1.05],
      [0.62, 1.55],
      [0.06, 1.95],
    ],
    22,
  );
  const glaze = dye(palette.accent, 0.3);
  return [
    mesh(pole(1.2, look.height + 0.4, 1.2, 20), wall, [0, 0, -1.5]),
    mesh(bulb, glaze, [0, look.height + 0.4, -1.5]),
    mesh(pole(0.03, 0.45, 0.01, 6), metal, [0, look.height + 2.3, -1.5]),
    ...[-3.9, 3.9].flatMap((x) => [
      mesh(brick(0.85, look.height + 1.4, 0.85), wall, [x, 0, -0.65]),
      mesh(pole(0.4, 0.55, 0.02, 14), glaze, [x, look.height + 1.4, -0.65]),
    ]),
  ];
}

/** Saffron, sumac, indigo, mint: the caravan smells before it's heard. */
function spices({ part, mesh, turned, pole, dye, brick, bar, metal, timber }: Site): Object3D {
  // All measures grow with `size`, so a sack keeps its proportions. The spice is a cone whose base
  // sits at 0.44 of the size, under the rim at 0.5, which hides its lower edge and leaves the tip
  // heaped above the cloth.
  const sack = (x: number, z: number, size: number, colour: number) => [
    mesh(
      turned(
        [
          [0.2 * size, 0],
          [0.3 * size, 0.14 * size],
          [0.27 * size, 0.4 * size],
          [0.31 * size, 0.47 * size],
          [0.25 * size, 0.5 * size],
        ],
        16,
      ),
      dye(0xd9bd8c, 0.95),
      [x, 0, z],
    ),
    mesh(pole(0.25 * size, 0.3 * size, 0.01, 18), dye(colour, 1), [x, 0.44 * size, z]),
  ];
  // The larger sacks stand behind the smaller ones. On the scales, each pan hangs 0.3 below its
  // end of the tilted beam (0.44 under 0.74, 0.5 under 0.8), so a change of tilt has to move the
  // pans as well.
  return part(
    'Sacs d’épices',
    ...sack(-0.6, -0.35, 1.15, 0xf2a71c),
    ...sack(0.05, -0.45, 1.2, 0xb92f1c),
    ...sack(0.68, -0.3, 1.1, 0x7a4a24),
    ...sack(-0.35, 0.28, 0.95, 0x3f8f4a),
    ...sack(0.25, 0.25, 1, 0x2f55b0),
    ...sack(0.8, 0.35, 0.85, 0xe8d46a),
    // The scales are honest when the master looks.
    mesh(brick(0.5, 0.3, 0.4), timber, [-0.95, 0, 0.35]),
    mesh(pole(0.08, 0.03, 0.08, 12), metal, [-0.95, 0.3, 0.35]),
    bar(metal, [-0.95, 0.32, 0.35], [-0.95, 0.78, 0.35], 0.014),
    bar(metal, [-1.17, 0.74, 0.35], [-0.73, 0.8, 0.35], 0.012),
    ...(
      [
        [-1.17, 0.44],
        [-0.73, 0.5],
      ] as const
    ).flatMap(([x, y]) => [
      mesh(pole(0.03, 0.025, 0.1, 14), metal, [x, y, 0.35]),
      ...[-0.08, 0.08].map((way) => bar(metal, [x + way, y + 0.02, 0.35], [x, y + 0.3, 0.35], 0.004)),
    ]),
  );
}

/**
 * Two values reach further than they seem to: `palette.accent` colours the dome, the tent stripes,
 * the camel's blanket and part of the kilim, and `look.height` sets how high the dome and its
 * towers rise.
 */
export const caravanserai: HorizonRoom = {
  kind: 'interior',
  number: 11,
  name: 'Cour du Caravansérail',
  description: 'Les voyageurs posent leurs ballots, le maître des lieux pose le jeu.',
  style: 'Classique',
  complexity: '55% Voyage',
  materials: ['Briques cuites', 'Arcades blanchies', 'Lanternes percées'],
  palette: { wood: 0x8a4a2a, accent: 0x2a8f8a, metal: 0xd9a56c, stone: 0xd29a67, light: 0xffcf85 },
  look: {
    floor: 'sand',
    width: 9.8,
    depth: 7.4,
    height: 2.7,
    walls: 'brick',
    back: { windows: row(5, 1.85, { y: 0.03, width: 1.25, height: 2.2, round: 'arch', panes: [1, 1] }) },
    sides: { windows: row(3, 2.1, { y: 0.03, width: 1.25, height: 2.1, round: 'arch', panes: [1, 1] }) },
    lamps: 'lanterns',
    sky: 'dusk',
    outlook(ink, random) {
      // Painted from far to near, as later shapes cover earlier ones: sky, stars and disc first,
      // then the high ridge, the lower one and last the caravan.
      air(ink, 0x2a3a7c, 0xff9a4c, 0.5);
      stars(ink, 60, random, 2);
      disc(ink, 0xfff1d2, -1.85, 1.5, 0.22);
      area(ink, 0xd98a4a, [
        [-6, 0],
        [-6, 0.9],
        [-3.5, 1.3],
        [-1.2, 0.8],
        [1.4, 1.25],
        [3.2, 0.85],
        [6, 1.2],
        [6, 0],
      ]);
      area(ink, 0xa85a34, [
        [-6, 0],
        [-6, 0.5],
        [-2.6, 0.85],
        [0.4, 0.45],
        [2.8, 0.8],
        [6, 0.5],
        [6, 0],
      ]);
      // A late caravan on the ridge.
      for (let animal = 0; animal < 4; animal++) {
        // Each animal stands 0.26 further right and 0.045 lower than the one before, roughly
        // following the far ridge, which falls from 1.25 to 0.85 between x 1.4 and 3.2. Change
        // that slope and the animals float or sink.
        const x = 1.5 + animal * 0.26;
        disc(ink, 0x4a2418, x, 1.33 - animal * 0.045, 0.06);
        path(
          ink,
          0x4a2418,
          [
            [x - 0.04, 1.2 - animal * 0.045],
            [x - 0.04, 1.3 - animal * 0.045],
          ],
          0.018,
        );
        path(
          ink,
          0x4a2418,
          [
            [x + 0.05, 1.34 - animal * 0.045],
            [x + 0.1, 1.43 - animal * 0.045],
          ],
          0.022,
        );
      }
    },
    furnish(site) {
      const { back, side, walls, palette, rounded } = site;
      // The dome hangs on the wall group, so its coordinates are relative to that wall and it
      // isn't part of the returned list.
      walls.back.add(...dome(site));
      // Half as wide as `size` says twice over, and 1.3 times as tall as wide; the first corner is
      // repeated to close the outline.
      const lozenge = (x: number, y: number, size: number): [number, number][] => [
        [x - size, y],
        [x, y + size * 1.3],
        [x + size, y],
        [x, y - size * 1.3],
        [x - size, y],
      ];
      const spots: Point[] = [-1.3, 0, 1.3].map((x) => [x, 0, 0]);
      return [
        carpet(site, 'Kilim', {
          ...{ width: 4.3, depth: 3.1, outline: rounded(4.3, 3.1, 0.02) },
          paint(ink) {
            area(ink, 0xa8321f, frameOf(4.3, 3.1));
            area(ink, 0x1d2f5c, frameOf(3.9, 2.7));
            for (let tooth = 0; tooth < 22; tooth++)
              for (const way of [-1, 1]) {
                // The pitch of 0.18 is twice the half width of 0.09, so the teeth touch. The last
                // one lands at -1.89 + 21 × 0.18 = 1.89, which keeps the row symmetrical.
                const x = -1.89 + tooth * 0.18;
                area(ink, 0xf0b63c, [
                  [x - 0.09, way * 1.35],
                  [x, way * 1.2],
                  [x + 0.09, way * 1.35],
                ]);
              }
            // Largest first, so that each smaller lozenge stays visible on top: 0.62, 0.48, 0.34,
            // 0.2. With centres 1.3 apart, neighbours of 0.62 each leave a gap of 0.06.
            for (const [x] of spots)
              for (const [index, colour] of [0xf3dcb0, palette.accent, 0xc5331b, 0xf0b63c].entries())
                area(ink, colour, lozenge(x, 0, 0.62 - index * 0.14));
            for (const x of [-1.95, -0.65, 0.65, 1.95])
              for (const y of [-0.75, 0.75]) area(ink, 0xc5331b, lozenge(x * 0.94, y, 0.24));
            // Runs along the middle of the border, between the outer 4.3 by 3.1 and the field of
            // 3.9 by 2.7, and is drawn last to lie over the colours.
            path(ink, THREAD, frameOf(4.1, 2.9), 0.022, 0.09);
          },
        }),
        put(camel(site), -2.75, back + 1.45, -0.35, 0, 1.2),
        put(tent(site), side - 1.75, back + 0.1),
        put(spices(site), side - 1.25, 0.9, 0.2),
      ];
    },
  },
};
