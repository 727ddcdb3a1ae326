/*
 * Builds a tea room from static settings, a painted view and a set of three.js pieces. The outlook
 * method paints from far to near, so its order of calls decides what hides what. The furnish
 * method hangs the curved roof edge on the back wall and returns the carpet and the free-standing
 * pieces, which are modelled around their own origin and placed by put. Several pieces depend on
 * matching numbers, such as the rocks that stand where the sand texture has its ripples.
 */
import type { Object3D } from 'three';
import { around, type Point } from '../../kit/workshop';
import { carpet, foliage, inLine, path, put, ring, THREAD } from '../furniture';
import type { RoomModel, Site } from '../look';
import { air, area, disc, ridge } from '../outlook';

/** The roof looks over the wall and lifts its corners, as if to greet. */
function eaves({ mesh, THREE, timber, dye, look, bar, metal }: Site): Object3D[] {
  // Half the roof's width, with 0.5 of overhang at either end: 9.4 / 2 + 0.5 = 5.2. The function
  // below maps a position along the wall and up the slope to a point on the roof. The fourth power
  // keeps the middle nearly level: halfway out the gutter rises 0.03, at the corner the full 0.55.
  // Towards the ridge that lift shrinks to a quarter and the width to nine tenths.
  const half = look.width / 2 + 0.5;
  /** `up` runs from the gutter to the ridge. */
  const at = (x: number, up: number): Point => [
    x * (1 - up * 0.1),
    look.height + 0.1 + up * 0.72 + (Math.abs(x) / half) ** 4 * 0.55 * (1 - up * 0.75),
    0.46 - up * 0.62,
  ];
  // The plane's y runs from -0.5 to 0.5, so 0.5 is added below to get the 0 to 1 that the mapping
  // expects. The 26 columns give the upturned corners enough points to bend smoothly.
  const slope = new THREE.PlaneGeometry(half * 2, 1, 26, 2);
  const { position } = slope.attributes;
  // Both old coordinates are read as arguments before setXYZ overwrites them, so the grid can be
  // bent in place.
  for (let index = 0; index < position!.count; index++)
    position!.setXYZ(index, ...at(position!.getX(index), position!.getY(index) + 0.5));
  // The normals still describe the flat plane until this runs, and the light would fall on the
  // roof as if it had no curve.
  slope.computeVertexNormals();
  // For a fixed x the mapping is linear in up, so a straight bar follows the slope exactly. Thirty
  // gaps between 31 ribs cover the full width, and starting at -0.03 lets the ribs poke out past
  // the gutter.
  const ribs = inLine(31, (half * 2) / 30, (x) => bar(dye(0x2f3a52), at(x, -0.03), at(x, 1), 0.045));
  return [
    mesh(slope, dye(0x3a4766, 0.8)),
    ...ribs,
    mesh(new THREE.BoxGeometry(half * 1.84, 0.2, 0.22), timber, [0, look.height + 0.9, -0.2]),
    ...[-1, 1].map((side) =>
      mesh(
        new THREE.ConeGeometry(0.13, 0.4, 5),
        metal,
        [side * half * 0.9, look.height + 1.14, -0.2],
        [0, 0, -side * 0.5],
      ),
    ),
  ];
}

function alcove({ part, mesh, brick, timber, dye, pole, tube, ball, palette, THREE }: Site): Object3D {
  // Depth decides what shows on the scroll: the paper's front is at about 0.068, the ink strokes
  // reach 0.076 and the red disc lies at 0.078. The strokes get their sideways shift from y % 0.3,
  // which gives roughly 0, 0.04 and 0.02. The branch starts at 0.38, inside a vase whose rim is at
  // 0.40.
  return part(
    'Tokonoma',
    mesh(brick(1.9, 0.16, 0.7), timber, [0, 0, 0.35]),
    mesh(brick(1.9, 2.2, 0.03), dye(0xcdb98c, 0.95), [0, 0.16, 0.03]),
    ...[-0.95, 0.95].map((x) => mesh(brick(0.11, 2.5, 0.7), timber, [x, 0, 0.35])),
    mesh(brick(2, 0.12, 0.7), timber, [0, 2.36, 0.35]),
    mesh(brick(0.62, 1.5, 0.015), dye(0xfffaf0, 0.95), [-0.25, 0.72, 0.06]),
    mesh(new THREE.CircleGeometry(0.2, 20), dye(palette.accent, 0.9), [-0.25, 1.72, 0.078]),
    ...[0.9, 1.1, 1.3].map((y) =>
      mesh(brick(0.06, 0.13, 0.012), dye(0x2a2430), [-0.25 + (y % 0.3) * 0.2, y, 0.07]),
    ),
    mesh(pole(0.1, 0.24, 0.07, 12), dye(0x3a4766, 0.4), [0.5, 0.16, 0.35]),
    mesh(
      tube(
        [
          [0.5, 0.38, 0.35],
          [0.42, 0.75, 0.36],
          [0.66, 1, 0.4],
          [0.5, 1.35, 0.38],
        ],
        0.014,
        5,
      ),
      timber,
    ),
    ...(
      [
        [0.45, 0.8],
        [0.6, 0.95],
        [0.66, 1.08],
        [0.55, 1.2],
        [0.5, 1.36],
        [0.74, 1.02],
      ] as const
    ).map(([x, y]) => mesh(ball(0.055, 7), dye(0xf6a58f, 0.95), [x, y, 0.4])),
  );
}

/** A kettle over sunken embers. */
function irori({ part, mesh, brick, timber, ember, dye, ball, pole, ring: hoop, metal }: Site): Object3D {
  // The angle that places a beam also turns it, so its long side follows the edge. The opening is
  // 0.98 wide and the ash slab 1, which tucks it under the beams. The kettle's handle tops out at
  // 0.77, and the rod begins at 0.75 to catch it.
  return part(
    'Foyer et bouilloire',
    ...[0, 1, 2, 3].map((side) =>
      mesh(
        brick(1.3, 0.14, 0.16),
        timber,
        [Math.sin((side * Math.PI) / 2) * 0.57, 0, Math.cos((side * Math.PI) / 2) * 0.57],
        [0, (side * Math.PI) / 2, 0],
      ),
    ),
    mesh(brick(1, 0.05, 1), dye(0xb9b0a2, 1)),
    mesh(pole(0.2, 0.07, 0.14, 9), ember, [0, 0.04, 0]),
    mesh(ball(0.2, 14).scale(1, 0.8, 1), dye(0x24262c, 0.6, 0.3), [0, 0.42, 0]),
    mesh(hoop(0.17, 0.013), metal, [0, 0.6, 0]),
    mesh(brick(0.022, 1.9, 0.022), dye(0x24262c), [0, 0.75, 0]),
    ...[-1, 1].map((side) => mesh(brick(0.5, 0.09, 0.5), dye(0xb23a2a, 0.95), [side * 1.05, 0, 0.1])),
  );
}

function bonsai(site: Site): Object3D {
  const { part, mesh, brick, timber, tube, dye } = site;
  // Centres of the leaf pads, spread around the trunk's bends; the highest, at 1.42, covers the
  // trunk's tip at 1.35.
  const pads: Point[] = [
    [-0.38, 1.12, 0],
    [0.02, 1.42, 0],
    [0.36, 1.2, 0.05],
    [0.2, 0.95, 0.12],
  ];
  return part(
    'Bonsaï',
    mesh(brick(0.95, 0.5, 0.55), timber),
    mesh(brick(0.62, 0.16, 0.38), dye(0x2f5478, 0.4), [0, 0.5, 0]),
    mesh(
      tube(
        [
          [0.12, 0.62, 0],
          [-0.12, 0.85, 0],
          [0.1, 1.1, 0],
          [0, 1.35, 0],
        ],
        0.045,
        6,
      ),
      dye(0x5a3a28),
    ),
    ...foliage(site, [0x3f7d4a, 0x5c9a55], pads, 0.24).map((pad) => {
      // Clearing the rotation comes with the flattening: scale works along a pad's own axes, so a
      // tilted pad would be squashed at a slant instead of lying level.
      pad.rotation.set(0, 0, 0);
      pad.scale.y *= 0.5;
      return pad;
    }),
  );
}

/** Raked each morning, disturbed by nobody since. */
function dryGarden({
  part,
  mesh,
  brick,
  ball,
  pole,
  timber,
  dye,
  glow,
  picture,
  paint,
  THREE,
}: Site): Object3D {
  // The square picture is stretched over a bed of 1.5 by 2.3, which ties the ripple centres to the
  // rocks below: (0.32 - 0.5) * 1.5 = -0.27 and (0.7 - 0.5) * 2.3 = 0.46 match the rock at (-0.26,
  // 0.46). Widening the ellipses by 1.35 makes up for most of the stretch.
  const sand = picture(256, (ink, size) => {
    ink.fillStyle = '#e9dfc8';
    ink.fillRect(0, 0, size, size);
    ink.strokeStyle = 'rgba(150,130,96,.75)';
    ink.lineWidth = 2.2;
    for (let line = 5; line < size; line += 9) {
      ink.beginPath();
      ink.moveTo(line, 0);
      ink.lineTo(line, size);
      ink.stroke();
    }
    // Waves around the islands.
    for (const [x, y, from] of [
      [0.32, 0.7, 0.1],
      [0.66, 0.3, 0.13],
    ] as const)
      for (let wave = 4; wave >= 0; wave--) {
        // The largest ellipse comes first and is the one that gets filled, wiping the straight
        // furrows beneath it. Counting upwards would let that fill erase the smaller rings. The
        // end angle of 7 exceeds a full turn, so the line closes.
        ink.beginPath();
        ink.ellipse(
          x * size,
          y * size,
          (from + wave * 0.034) * size * 1.35,
          (from + wave * 0.034) * size,
          0,
          0,
          7,
        );
        ink.fillStyle = '#e9dfc8';
        if (wave === 4) ink.fill();
        ink.stroke();
      }
  });
  const bed = new THREE.PlaneGeometry(1.5, 2.3).rotateX(-Math.PI / 2);
  // The centre is raised by half the vertical radius, which leaves a quarter of the rock's height
  // below ground. Its turn comes from x, so rocks of one shape look different without a random
  // draw.
  const rock = (x: number, z: number, size: number, tall: number, colour: number) =>
    mesh(
      new THREE.IcosahedronGeometry(size, 1).scale(1.2, tall, 0.9),
      dye(colour, 0.95),
      [x, size * tall * 0.5, z],
      [0, x * 5, 0],
    );
  // The lantern's parts are stacked by hand: the plate at 0.42 ends at 0.47 where the light
  // begins, and that ends at 0.62 under the cap. Changing one height means moving whatever stands
  // above it.
  return part(
    'Jardin sec',
    mesh(bed, paint(0xffffff, { map: sand, rough: 1 }), [0, 0.03, 0]),
    ...[-0.78, 0.78].map((x) => mesh(brick(0.08, 0.06, 2.46), timber, [x, 0, 0])),
    ...[-1.19, 1.19].map((z) => mesh(brick(1.64, 0.06, 0.08), timber, [0, 0, z])),
    rock(-0.26, 0.46, 0.2, 1, 0x6a6f72),
    rock(-0.06, 0.55, 0.12, 0.8, 0x7f8486),
    rock(0.24, -0.46, 0.26, 1.15, 0x5f6468),
    rock(0.45, -0.34, 0.13, 0.7, 0x86ab5c),
    // A stone lantern.
    mesh(pole(0.13, 0.07, 0.11, 6), dye(0x9a9a92, 0.95), [-0.42, 0.03, -0.78]),
    mesh(pole(0.055, 0.34, 0.055, 8), dye(0x9a9a92, 0.95), [-0.42, 0.08, -0.78]),
    mesh(pole(0.15, 0.05, 0.15, 6), dye(0x9a9a92, 0.95), [-0.42, 0.42, -0.78]),
    mesh(pole(0.09, 0.15, 0.09, 6), glow, [-0.42, 0.47, -0.78]),
    mesh(pole(0.25, 0.13, 0.04, 6), dye(0x8a8a84, 0.95), [-0.42, 0.62, -0.78]),
    mesh(ball(0.035, 6), dye(0x8a8a84, 0.95), [-0.42, 0.77, -0.78]),
  );
}

export const teaHouse: RoomModel = {
  number: 17,
  name: 'Maison de Thé aux Cloisons Claires',
  description: 'Du papier, du cèdre, une branche dans une niche. Même les pénalités y sont polies.',
  style: 'Simple',
  complexity: '20% Maison de Thé',
  materials: ['Papier washi', 'Cèdre rouge', 'Nattes de paille'],
  palette: { wood: 0x7c452e, accent: 0xb23a2a, metal: 0xb5a672, stone: 0xf3e8d2, light: 0xffe7bd },
  floor: 'matting',
  width: 9.4,
  depth: 7.2,
  height: 2.6,
  walls: 'shoji',
  back: { windows: [{ x: 0, y: 0.25, width: 2.2, height: 2.2, round: 'full', panes: [1, 1] }] },
  lamps: 'lanterns',
  sky: 'day',
  fire: true,
  outlook(ink, random) {
    air(ink, 0x9fc8d8, 0xf6ead2, 0.9);
    ridge(ink, 0xa9bfb4, 1.2, 1.9, 1.4, random);
    area(ink, 0x7fa36c, [
      [-6, 0],
      [-6, 1],
      [-1, 0.85],
      [1, 0.7],
      [6, 0.95],
      [6, 0],
    ]);
    path(
      ink,
      0xc5331b,
      [
        [-1.1, 0.62],
        [-0.5, 0.92],
        [0.1, 0.95],
        [0.7, 0.62],
      ],
      0.075,
    );
    // The railing repeats the bridge deck's curve 0.23 higher and with a thinner line.
    path(
      ink,
      0xc5331b,
      [
        [-1.1, 0.85],
        [-0.5, 1.15],
        [0.1, 1.18],
        [0.7, 0.85],
      ],
      0.035,
    );
    path(
      ink,
      0x4a3428,
      [
        [0.75, 0],
        [0.62, 0.9],
        [0.85, 1.5],
        [0.4, 2.1],
      ],
      0.09,
    );
    // Leaves fill an ellipse around (0.45, 1.85), near the top of the trunk. Raising the draw to
    // 0.6 moves them outwards, 0.5 becoming 0.66, yet leaves the crown slightly denser at its
    // heart.
    for (let leaf = 0; leaf < 170; leaf++) {
      const angle = random() * 6.3;
      const reach = random() ** 0.6;
      disc(
        ink,
        [0xe8502c, 0xf08a3c, 0xc5331b][leaf % 3]!,
        0.45 + Math.cos(angle) * reach * 0.95,
        1.85 + Math.sin(angle) * reach * 0.5,
        0.06,
      );
    }
  },
  furnish(site) {
    const { back, side, walls, palette } = site;
    walls.back.add(...eaves(site));
    return [
      carpet(site, 'Ombrelle de papier', {
        width: 3.7,
        paint(ink) {
          // Smaller discs over larger ones leave a red rim, a pale band from 1.0 to 1.4 and a red
          // middle.
          disc(ink, palette.accent, 0, 0, 1.85);
          disc(ink, 0xf6ead2, 0, 0, 1.4);
          disc(ink, palette.accent, 0, 0, 1.0);
          for (const angle of around(36, (turn) => turn))
            path(
              ink,
              0x5a1f18,
              [
                [0, 0],
                [Math.sin(angle) * 1.85, Math.cos(angle) * 1.85],
              ],
              0.012,
            );
          // The flowers sit at 1.2, the middle of the pale band. A petal reaches 0.055 + 0.045 =
          // 0.1 from its flower's centre, so they stay inside the band.
          for (const angle of around(9, (turn) => turn)) {
            const [x, y] = [Math.sin(angle) * 1.2, Math.cos(angle) * 1.2];
            for (const petal of around(5, (turn) => turn))
              disc(ink, 0xf08a7a, x + Math.sin(petal) * 0.055, y + Math.cos(petal) * 0.055, 0.045);
            disc(ink, 0xfff1d2, x, y, 0.025);
          }
          ring(ink, THREAD, 1.7, 0.022, 0.09);
          // Drawn last to cover the point where the 36 ribs run together.
          disc(ink, 0x3a2a24, 0, 0, 0.12);
        },
      }),
      put(alcove(site), 2.9, back + 0.03),
      put(irori(site), -2.7, back + 1.25),
      put(bonsai(site), -side + 0.45, 0.2, Math.PI / 2),
      put(dryGarden(site), side - 0.92, 0.9),
    ];
  },
};
