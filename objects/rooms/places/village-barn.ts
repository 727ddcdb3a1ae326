/*
 * Builds a barn dressed for a fair from static settings, a painted view and a set of three.js
 * pieces. The outlook method paints the evening scene in layers, the ground last. The furnish
 * method adds the doors and the bunting to the back wall, in that wall's coordinates, and returns
 * the carpet with the free-standing pieces that put moves into place. Many parts rest on or line
 * up with others through plain numbers, so a change in one size usually has to be carried to its
 * neighbours.
 */
import type { Object3D } from 'three';
import { css } from '../../kit/canvas';
import { around, type Point } from '../../kit/workshop';
import { carpet, inLine, path, put, ring, THREAD } from '../furniture';
import type { RoomModel, Site } from '../look';
import { air, area, disc, ridge } from '../outlook';
import { gambrel } from '../walls';

/** The big doors stand open towards the fair. */
function doors({ mesh, brick, dye, palette }: Site): Object3D[] {
  const white = dye(0xfff1d6, 0.85);
  return [-1, 1].flatMap((side) => {
    // The inner edge of a door is at 2.52 - 0.81 = 1.71, just outside the opening, which is 3.2
    // wide and ends at 1.6.
    const x = side * 2.52;
    // The braces' length and their angle come from the same 1.5 by 2.5 triangle, about 2.92 long
    // and 31 degrees off upright; change both pairs together or the braces miss the corners.
    const diagonal = Math.hypot(1.5, 2.5);
    // The braces cross at 1.36, the door's middle: 0.05 + 2.62 / 2. They are shifted by half their
    // length to turn about that point. Being 0.04 deep where the frame boards are 0.05, their
    // faces stay slightly behind the boards and don't flicker where the two overlap.
    return [
      mesh(brick(1.62, 2.62, 0.06), dye(palette.stone, 0.9), [x, 0.05, 0.07]),
      ...[0.05, 2.55].map((y) => mesh(brick(1.62, 0.13, 0.05), white, [x, y, 0.11])),
      ...[-0.75, 0.75].map((at) => mesh(brick(0.13, 2.62, 0.05), white, [x + at, 0.05, 0.11])),
      ...[-1, 1].map((way) =>
        mesh(
          brick(0.12, diagonal, 0.04).translate(0, -diagonal / 2, 0),
          white,
          [x, 1.36, 0.11],
          [0, 0, way * Math.atan2(1.5, 2.5)],
        ),
      ),
    ];
  });
}

function bunting({ mesh, THREE, paint, tube, dye, look }: Site): Object3D[] {
  // The top edge lies at y 0, so a flag placed on the line hangs down from it.
  const flag = new THREE.Shape().moveTo(-0.15, 0).lineTo(0.15, 0).lineTo(0, -0.34);
  const flags = [0xf7b733, 0xfff1d6, 0x24458f, 0x3f9f6c].map((colour) =>
    paint(colour, { rough: 0.9, bothSides: true }),
  );
  // Both the cord and the flags take their points from here, which keeps them together. Share runs
  // from 0 to 1 along the wall, and the sine lets the line sag by 0.45: from 3.25 at the ends to
  // 2.8 in the middle. Adding 0.5 to the flag's index centres the row, so flag 11 of 0 to 22 hangs
  // at exactly 0.5.
  const at = (share: number): Point => [
    (share - 0.5) * look.width * 0.96,
    look.height + 0.35 - Math.sin(share * Math.PI) * 0.45,
    0.3,
  ];
  return [
    mesh(tube([at(0), at(0.25), at(0.5), at(0.75), at(1)], 0.012, 3), dye(0xfff1d6)),
    ...Array.from({ length: 23 }, (_, index) =>
      mesh(new THREE.ShapeGeometry(flag), flags[index % 4]!, at((index + 0.5) / 23)),
    ),
  ];
}

function straw(site: Site): Object3D {
  const { part, mesh, block, dye, brick } = site;
  // The bands have to be moved along the bale's own length, so their offset is turned with it: for
  // a turn of 0.5, the band at 0.28 shifts 0.246 in x and -0.134 in z. They are slightly larger
  // than the bale in height and depth, which keeps them visible on its surface.
  const bale = (x: number, y: number, z: number, turn: number) => [
    mesh(block(1.05, 0.48, 0.55, 0.04), dye(0xe8bf5a, 1), [x, y, z], [0, turn, 0]),
    ...[-0.28, 0.28].map((at) =>
      mesh(
        brick(0.03, 0.5, 0.57),
        dye(0xb3702a, 0.9),
        [x + Math.cos(turn) * at, y - 0.008, z - Math.sin(turn) * at],
        [0, turn, 0],
      ),
    ),
  ];
  // The third bale lies at 0.48, exactly one bale high, across the joint of the first two.
  return part(
    'Bottes de paille',
    ...bale(0, 0, 0, 0),
    ...bale(1.15, 0, 0.06, 0.08),
    ...bale(0.55, 0.48, 0.02, -0.06),
    ...bale(-0.25, 0, 0.85, 0.5),
  );
}

/** Three tins on a shelf, a ball for a card. */
function booth({ part, mesh, brick, dye, palette, pole, timber, ball, paint, THREE, glow }: Site): Object3D {
  // Strips are as wide as their spacing, 0.26, so ten of them make a closed roof. The tilt brings
  // a strip's front edge to about z 0.95 and y 2.16, where the scallop is attached.
  const awning = inLine(10, 0.26, (x, index) => {
    const colour = index % 2 ? 0xfff1d6 : 0xd2442f;
    // Starting at half a turn and running for another half gives the lower half of a circle, its
    // diameter equal to the strip's width.
    const scallop = new THREE.CircleGeometry(0.13, 8, Math.PI, Math.PI);
    return [
      mesh(brick(0.26, 0.03, 1.05), dye(colour, 0.9), [x, 2.32, 0.45], [0.32, 0, 0]),
      mesh(scallop, paint(colour, { rough: 0.9, bothSides: true }), [x, 2.17, 0.95]),
    ];
  });
  // Rows of four, three and two tins. The height step of 0.2 is a tin's height, and the first row
  // stands at 1.22, the top of the shelf: 1.17 + 0.05.
  const tins = [0, 1, 2].flatMap((line) =>
    inLine(4 - line, 0.2, (x) =>
      mesh(pole(0.08, 0.2, 0.08, 10), dye(line % 2 ? 0x24458f : palette.accent, 0.4), [
        x,
        1.22 + line * 0.2,
        0.12,
      ]),
    ),
  );
  return part(
    'Chamboule-tout',
    mesh(brick(2.5, 0.95, 0.1), dye(0x24458f, 0.9), [0, 0, 0.75]),
    ...inLine(5, 0.5, (x) => mesh(brick(0.24, 0.95, 0.02), dye(0xfff1d6, 0.9), [x, 0, 0.81])),
    mesh(brick(2.6, 0.07, 0.4), timber, [0, 0.95, 0.72]),
    mesh(brick(1.3, 0.05, 0.3), timber, [0, 1.17, 0.12]),
    mesh(brick(2.5, 2.2, 0.04), dye(0xb3301f, 0.9), [0, 0, -0.02]),
    ...[-1.24, 1.24].flatMap((x) => [0, 0.78].map((z) => mesh(brick(0.08, 2.3, 0.08), timber, [x, 0, z]))),
    ...awning.flat(),
    ...tins,
    ...[-0.8, -0.6, -0.7].map((x, index) =>
      mesh(ball(0.075, 8), dye(0xf7b733), [x, 1.09, 0.66 + index * 0.08]),
    ),
    ...[-0.9, 0, 0.9].map((x) => mesh(ball(0.07, 8), glow, [x, 2.12, 0.55])),
  );
}

/** The queue starts at the big wheel. */
function popcornCart({
  part,
  mesh,
  brick,
  block,
  ring: hoop,
  pole,
  ball,
  bar,
  dye,
  metal,
  glow,
  random,
}: Site): Object3D {
  const red = dye(0xc93a26, 0.6);
  const cream = dye(0xf6e3bc, 0.8);
  const corn = dye(0xfff1c8, 0.9);
  // The wheels follow the same scheme as any crossed spoke: four bars through the hub at half
  // angles give eight spokes. The axle shares the hub's x and height of 0.335, and the leg on the
  // other side reaches 0.45, just into the body, which starts at 0.42. The roof's eight stripes
  // and their round ends use the same (stripe - 3.5) * 0.16, which centres them and keeps their
  // colours matched.
  return part(
    'Chariot à pop-corn',
    ...[-0.47, 0.47].flatMap((z) => [
      mesh(hoop(0.3, 0.032), red, [-0.3, 0.335, z]),
      ...around(4, (angle) =>
        mesh(brick(0.03, 0.58, 0.02).translate(0, -0.29, 0), cream, [-0.3, 0.335, z], [0, 0, angle / 2]),
      ),
    ]),
    bar(metal, [-0.3, 0.335, -0.5], [-0.3, 0.335, 0.5], 0.025),
    mesh(brick(0.06, 0.45, 0.06), red, [0.42, 0, 0]),
    mesh(block(1.05, 0.44, 0.76, 0.02), red, [0, 0.42, 0]),
    ...[-0.33, 0, 0.33].map((x) => mesh(brick(0.14, 0.36, 0.78), cream, [x, 0.46, 0])),
    ...[-0.47, 0.47].flatMap((x) => [-0.33, 0.33].map((z) => bar(metal, [x, 0.86, z], [x, 1.62, z], 0.02))),
    mesh(brick(1.08, 0.05, 0.8), metal, [0, 0.86, 0]),
    // A heap, and the few that got away.
    mesh(ball(0.42, 12).scale(1.05, 0.62, 0.72), corn, [0, 0.93, 0]),
    ...Array.from({ length: 60 }, () => {
      // Turn goes around the heap and lift goes down from its top; stopping at 1.5, short of a
      // quarter turn, keeps the grains on the upper half. The radii 0.44, 0.27 and 0.31 nearly
      // equal those of the squashed ball, so the grains sit on its skin.
      const [turn, lift] = [random() * 6.3, random() * 1.5];
      return mesh(ball(0.05, 5), corn, [
        Math.sin(turn) * Math.sin(lift) * 0.44,
        0.93 + Math.cos(lift) * 0.27,
        Math.cos(turn) * Math.sin(lift) * 0.31,
      ]);
    }),
    mesh(ball(0.07, 8), glow, [0, 1.52, 0]),
    ...Array.from({ length: 8 }, (_, stripe) =>
      mesh(brick(0.16, 0.05, 1), stripe % 2 ? cream : red, [(stripe - 3.5) * 0.16, 1.62, 0]),
    ),
    ...Array.from({ length: 8 }, (_, stripe) =>
      mesh(
        pole(0.08, 0.03, 0.08, 10),
        stripe % 2 ? cream : red,
        [(stripe - 3.5) * 0.16, 1.61, 0.49],
        [Math.PI / 2, 0, 0],
      ),
    ),
    mesh(brick(0.9, 0.26, 0.05), dye(0x24458f, 0.7), [0, 1.72, 0]),
    ...[-0.27, 0, 0.27].map((x) => mesh(ball(0.05, 7), glow, [x, 1.85, 0.03])),
  );
}

/**
 * The round window begins at 3.35, above the wall height of 2.9, so it needs the raised top that
 * the gambrel gives the back wall.
 */
export const villageBarn: RoomModel = {
  number: 19,
  name: 'Grange de la Kermesse',
  description: 'Lampions, planches rouges et bottes de paille : le village entier attend son tour de jeu.',
  style: 'Simple',
  complexity: '10% Fête de Village',
  materials: ['Bardage rouge', 'Lampions de papier', 'Paille fraîche'],
  palette: { wood: 0x9a5a36, accent: 0xf7b733, metal: 0xa7adb3, stone: 0xb2402a, light: 0xffd47a },
  floor: 'boards',
  width: 9.8,
  depth: 7.4,
  height: 2.9,
  walls: 'plaster',
  back: {
    top: gambrel(2),
    roofed: true,
    windows: [
      { x: 0, y: 0.03, width: 3.2, height: 2.6, panes: [1, 1] },
      { x: 0, y: 3.35, width: 0.95, height: 0.95, round: 'full', panes: [2, 2] },
    ],
  },
  sides: { windows: [-1.6, 1.4].map((x) => ({ x, y: 1, width: 0.9, height: 1, panes: [2, 2] })) },
  lamps: 'strings',
  sky: 'dusk',
  outlook(ink, random) {
    air(ink, 0x3a3f94, 0xff9a5c, 0.5);
    ridge(ink, 0x7a3a4c, 0.6, 1, 1.3, random);
    // The big wheel.
    ink.save();
    // Moves the origin to the hub, so the rims, spokes and legs can be drawn around (0, 0). The
    // restore after the legs must come before the tents, whose coordinates are measured from the
    // ground.
    ink.translate(0.25, 1.5);
    ring(ink, 0xfff1d2, 0.98, 0.045);
    ring(ink, 0xf7b733, 0.82, 0.02);
    // A cabin hangs 0.07 below its spoke's end whatever the angle, as a real one would, rather
    // than 0.07 further out.
    for (const [index, angle] of around(12, (turn) => turn).entries()) {
      const [x, y] = [Math.sin(angle) * 0.98, Math.cos(angle) * 0.98];
      path(
        ink,
        0xfff1d2,
        [
          [0, 0],
          [x, y],
        ],
        0.018,
      );
      disc(ink, [0xd2442f, 0xf7b733, 0x3f9fb8][index % 3]!, x, y - 0.07, 0.1);
    }
    path(
      ink,
      0xfff1d2,
      [
        [-0.5, -1.2],
        [0, 0],
        [0.5, -1.2],
      ],
      0.05,
    );
    ink.restore();
    // The roof goes first, then its pale stripe up to the same peak, then the wall beneath; the
    // wall is narrower than the roof, 0.38 against 0.45, which leaves eaves.
    for (const [x, colour] of [
      [-1.25, 0xd2442f],
      [1.35, 0x24458f],
      [3.6, 0xd2442f],
    ] as const) {
      area(ink, colour, [
        [x - 0.45, 0.55],
        [x, 1.05],
        [x + 0.45, 0.55],
      ]);
      area(ink, 0xfff1d2, [
        [x - 0.12, 0.55],
        [x, 1.05],
        [x + 0.12, 0.55],
      ]);
      area(ink, 0xfff1d2, [
        [x - 0.38, 0],
        [x - 0.38, 0.55],
        [x + 0.38, 0.55],
        [x + 0.38, 0],
      ]);
    }
    // Painted after the tents to cover their feet up to 0.25.
    area(ink, 0x4a5a34, [
      [-6, 0],
      [-6, 0.25],
      [6, 0.25],
      [6, 0],
    ]);
  },
  furnish(site) {
    const { back, side, walls, palette } = site;
    walls.back.add(...doors(site), ...bunting(site));
    return [
      carpet(site, 'Toile de chapiteau', {
        width: 3.8,
        paint(ink) {
          // Sixteen slices of 22.5 degrees. The move to the centre before the arc is what makes a
          // slice instead of a sliver along the rim, and an even number keeps the colours
          // alternating across the last seam.
          for (let wedge = 0; wedge < 16; wedge++) {
            ink.fillStyle = css(wedge % 2 ? 0xf6e3bc : 0xc93a26);
            ink.beginPath();
            ink.moveTo(0, 0);
            ink.arc(0, 0, 1.9, (wedge / 16) * Math.PI * 2, ((wedge + 1) / 16) * Math.PI * 2);
            ink.fill();
          }
          // A band 0.2 wide centred on 1.8 covers the outer ends of the slices, from 1.7 to 1.9.
          ring(ink, 0x24458f, 1.8, 0.2);
          ring(ink, THREAD, 1.8, 0.022, 0.09);
          // Sixteen dots for sixteen slices, so they fall on the seams between colours.
          for (const angle of around(16, (turn) => turn))
            disc(ink, palette.accent, Math.sin(angle) * 1.68, Math.cos(angle) * 1.68, 0.06);
          // Hides the tip where the slices meet, and the ring after it covers the disc's edge.
          disc(ink, palette.accent, 0, 0, 0.42);
          ring(ink, 0x24458f, 0.42, 0.05);
        },
      }),
      put(booth(site), -side + 0.1, -0.65, Math.PI / 2),
      put(straw(site), side - 1.8, back + 0.75, -0.12),
      put(popcornCart(site), side - 1.1, 0.95, 0.15),
    ];
  },
};
