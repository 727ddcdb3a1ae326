/*
 * Builds a terrace room from static settings plus a furnish method, which makes three.js objects
 * out of the helpers and materials on the site it is handed. The facade and the climbing plant are
 * added straight to the back wall, so their coordinates belong to that wall. The free-standing
 * pieces are modelled around their own origin and get their place and turn from put, in the list
 * that furnish returns. The carpet differs in being painted in 2D, where later shapes cover
 * earlier ones.
 */
import type { Object3D } from 'three';
import { around, type Point } from '../../kit/workshop';
import { carpet, foliage, inLine, leaves, lightPosts, pot, put, ring } from '../furniture';
import type { RoomModel, Site } from '../look';
import { area, disc } from '../outlook';

/**
 * Exactly three entries are expected: the plant appends one green and picks by index % 4, so a
 * quarter of its 84 blossoms read as leaves. A fourth pink here would push the green out of reach.
 */
const PINKS = [0xe0447a, 0xf06a9a, 0xc92f6a];

/** It was planted for shade and has long since taken over the house. */
function bougainvillea(site: Site): Object3D[] {
  const { mesh, tube, dye, random, THREE } = site;
  // One geometry of radius 1 serves the whole plant, so the scale set on a blossom is its radius,
  // between 0.13 and 0.30.
  const flower = new THREE.IcosahedronGeometry(1, 1);
  const blossoms = Array.from({ length: 84 }, (_, index) => {
    // The exponent below 1 pushes the middle of the row along the wall: index 42 gives 0.555,
    // hence x = -1.16 instead of -1.5. The 84 must stay equal to the array length, or the row
    // stops short of its end or runs past it. The second random draw below happens just while
    // share is under 0.2, that is for the first 13 blossoms.
    const share = (index / 84) ** 0.85;
    // Thick at the corner of the house, thin and hanging at its far end.
    const hang = (random() - 0.35) * (0.95 - share * 0.55) - (share < 0.2 ? (0.2 - share) * 6 * random() : 0);
    // With random between 0 and 1, the height at the corner ranges from about 1.9 to 3.4, while
    // near the far end it narrows to about 2.9 to 3.2.
    const made = mesh(flower, dye([...PINKS, 0x3f8f58][index % 4]!, 0.95), [
      -4.6 + share * 6.2,
      3 + hang * 0.7,
      0.14 + random() * 0.3,
    ]);
    made.scale.setScalar(0.13 + random() * 0.17);
    return made;
  });
  // The stem starts on the floor at x -4.35 and ends at 2.8, inside the blossoms, which hide its
  // cut end.
  return [
    mesh(
      tube(
        [
          [-4.35, 0, 0.2],
          [-4.2, 1.1, 0.12],
          [-4.45, 2, 0.15],
          [-3.6, 2.8, 0.15],
        ],
        0.07,
        6,
      ),
      dye(0x6a4a34, 0.9),
    ),
    ...blossoms,
  ];
}

function facade(site: Site): Object3D[] {
  const { mesh, brick, dye, palette, THREE, look, pole } = site;
  const blue = dye(0x2f6fb8, 0.7);
  // The outline goes up the right side to 1.7, where the arc must begin at the same point (0.55,
  // 1.7). The half circle then carries it over the top at 2.25 to the left side, and the shape
  // closes itself down to the start.
  const arch = new THREE.Shape().moveTo(-0.55, 0).lineTo(0.55, 0).lineTo(0.55, 1.7);
  arch.absarc(0, 1.7, 0.55, 0, Math.PI, false);
  // The shutters repeat the window centres of -2.4 and 2.4, the sill of 0.95 and the height of
  // 1.35 from the room settings, so a window can't move without them. Their offset 0.78 is half a
  // window, 0.525, plus half a shutter, 0.23, plus a small gap.
  return [
    mesh(new THREE.ShapeGeometry(arch, 10), blue, [0, 0.02, 0.02]),
    ...[-0.3, 0, 0.3].map((x) => mesh(brick(0.03, 2.05, 0.03), dye(0x24588f), [x, 0.03, 0.02])),
    mesh(brick(1.5, 0.12, 0.5), dye(0xd98a5a), [0, 0, 0.25]),
    ...[-2.4, 2.4].flatMap((x) =>
      [-1, 1].map((way) => mesh(brick(0.46, 1.35, 0.05), blue, [x + way * 0.78, 0.95, 0.05])),
    ),
    // Roof tiles along the top.
    ...inLine(34, 0.285, (x) =>
      mesh(pole(0.15, 0.62, 0.13, 7), dye(palette.accent, 0.9), [x, look.height + 0.24, -0.28], [1.15, 0, 0]),
    ),
  ];
}

function parasol(site: Site): Object3D {
  const { part, mesh, pole, THREE, dye, palette, timber, brick, block } = site;
  // A tenth of an open cone. Ten copies, turned step by step, close the canopy, and the even count
  // keeps two equal colours from meeting at the seam.
  const wedge = new THREE.ConeGeometry(1.35, 0.5, 2, 1, true, 0, Math.PI / 5);
  return part(
    'Parasol et transat',
    mesh(pole(0.24, 0.1, 0.22, 12), dye(0xd9cdb8)),
    mesh(pole(0.03, 2.3, 0.025, 6), timber, [0, 0.05, 0]),
    ...around(10, (angle, index) =>
      mesh(wedge, dye(index % 2 ? 0xfff6e3 : palette.accent, 0.9), [0, 2.2, 0], [0, angle, 0]),
    ),
    mesh(brick(0.62, 0.05, 1.15), timber, [0, 0.28, 0.85]),
    mesh(block(0.56, 0.08, 1.1, 0.03), dye(0x2f6fb8, 0.95), [0, 0.32, 0.85]),
    mesh(block(0.56, 0.08, 0.75, 0.03), dye(0x2f6fb8, 0.95), [0, 0.34, 0.25], [0.95, 0, 0]),
    ...[0.45, 1.3].flatMap((z) => [-0.26, 0.26].map((x) => mesh(brick(0.05, 0.28, 0.05), timber, [x, 0, z]))),
  );
}

function lemonPots(site: Site): Object3D {
  const { part, mesh, ball, dye, random, pole } = site;
  return part(
    'Citronniers',
    ...inLine(3, 0.95, (x, index) => {
      // The colour is looked up by pot number, so a fourth pot would need a fourth colour. The pot
      // is built at the origin and has to be moved to x afterwards, unlike the trunk and crown,
      // which take x directly.
      const clay = pot(site, [0xc2602f, 0xd98a5a, 0xb5502a][index]!, 0.26, 0.42);
      clay.position.x = x;
      const crown: Point[] = [
        [x, 1.12, 0],
        [x + 0.2, 1.3, 0.1],
        [x - 0.2, 1.32, -0.05],
        [x, 1.5, 0],
      ];
      // Lemons get a z of 0.22 to 0.32, in front of the crown's centres, so they show on one side.
      // The quarter turn in furnish points that side into the room.
      return [
        clay,
        mesh(pole(0.035, 0.7, 0.03, 6), dye(0x7a5a3a), [x, 0.38, 0]),
        ...foliage(site, [0x4f9a4a, 0x3f8a4f], crown, 0.26),
        ...Array.from({ length: 7 }, () =>
          mesh(ball(0.055, 6).scale(1, 1.3, 1), dye(0xffd83a, 0.6), [
            x + (random() - 0.5) * 0.6,
            1.02 + random() * 0.5,
            0.22 + random() * 0.1,
          ]),
        ),
      ];
    }).flat(),
  );
}

/** The baker's, who only came to watch one round. */
function bicycle({ part, mesh, ring: hoop, bar, block, brick, ball, dye, random }: Site): Object3D {
  const frame = dye(0x2f8f9c, 0.4);
  const tyre = dye(0x2a2624, 0.9);
  const chrome = dye(0xd9dee0, 0.35, 0.3);
  const wicker = dye(0xc98b4a, 0.95);
  // Wheel centres sit at 0.355 because the hoop reaches 0.33 + 0.022 = 0.352, just clear of the
  // floor. A spoke is shifted down by half its length to turn about its middle, and so crosses the
  // whole wheel; that is why angles are halved and six bars look like twelve spokes. Frame bars
  // meet by repeating the same coordinates, such as (-0.02, 0.32), which must be changed together.
  return part(
    'Bicyclette',
    ...[-0.55, 0.55].flatMap((x) => [
      mesh(hoop(0.33, 0.022), tyre, [x, 0.355, 0]),
      ...around(6, (angle) =>
        mesh(brick(0.006, 0.64, 0.006).translate(0, -0.32, 0), chrome, [x, 0.355, 0], [0, 0, angle / 2]),
      ),
    ]),
    bar(frame, [-0.55, 0.355, 0], [-0.02, 0.32, 0], 0.016),
    bar(frame, [-0.02, 0.32, 0], [-0.16, 0.82, 0], 0.02),
    bar(frame, [-0.55, 0.355, 0], [-0.14, 0.74, 0], 0.014),
    bar(frame, [-0.02, 0.32, 0], [0.38, 0.78, 0], 0.02),
    bar(frame, [-0.14, 0.6, 0], [0.37, 0.84, 0], 0.018),
    bar(frame, [0.55, 0.355, 0], [0.36, 0.95, 0], 0.018),
    bar(chrome, [0.35, 0.98, -0.24], [0.35, 0.98, 0.24], 0.014),
    mesh(block(0.26, 0.06, 0.15, 0.025), dye(0x7a4529, 0.8), [-0.18, 0.82, 0]),
    mesh(block(0.3, 0.22, 0.34, 0.02), wicker, [0.6, 0.72, 0]),
    ...Array.from({ length: 12 }, (_, index) =>
      mesh(ball(0.055, 7), dye([0xf7b733, 0xf3dcb0, 0xe8672c][index % 3]!, 0.8), [
        0.5 + random() * 0.2,
        0.95 + random() * 0.06,
        (random() - 0.5) * 0.26,
      ]),
    ),
    ...[-0.06, 0.04].map((z) =>
      mesh(ball(0.05, 8).scale(1, 4, 1), dye(0xd99a52, 0.9), [0.68, 1.02, z], [0.1, 0, -0.35]),
    ),
  );
}

/** Half a game of another kind, waiting for the evening to cool. */
function boules({ part, mesh, ball, dye }: Site): Object3D {
  // The height of a ball equals its radius, which puts it on the ground without sinking.
  const steel = dye(0xb9bfc6, 0.3, 0.5);
  return part(
    'Jeu de boules',
    mesh(ball(0.03, 8), dye(0xf7b733), [0, 0.03, 0]),
    ...(
      [
        [0.16, 0.08],
        [-0.2, 0.14],
        [0.1, -0.26],
        [0.34, 0.3],
        [-0.36, -0.2],
      ] as const
    ).map(([x, z]) => mesh(ball(0.055, 12), steel, [x, 0.055, z])),
  );
}

export const summerTerrace: RoomModel = {
  number: 16,
  name: 'Terrasse sous les Guirlandes',
  description: "Un mur à la chaux, des pots de terre cuite et l'été qui refuse d'aller se coucher.",
  style: 'Simple',
  complexity: '25% Méditerranée',
  materials: ['Enduit à la chaux', 'Terre cuite', 'Toile écrue'],
  palette: { wood: 0x9a5b36, accent: 0xc2502e, metal: 0xd99a6a, stone: 0xf0dfc0, light: 0xffd27a },
  floor: 'terracotta',
  width: 9.6,
  depth: 7.2,
  height: 2.9,
  walls: 'plaster',
  back: {
    windows: [-2.4, 2.4].map((x) => ({ x, y: 0.95, width: 1.05, height: 1.35, panes: [2, 2] })),
  },
  sides: { low: 0.85 },
  lamps: 'strings',
  sky: 'dusk',
  outdoors: true,
  // The result of lightPosts isn't used here: it is called for what it does to the site, while the
  // returned list holds the loose pieces.
  furnish(site) {
    const { back, side, walls, part } = site;
    walls.back.add(...facade(site), ...bougainvillea(site));
    lightPosts(site, site.timber);
    return [
      carpet(site, 'Tapis-pastèque', {
        width: 3.8,
        paint(ink) {
          // Discs go from largest to smallest, so what remains of each is a ring: the dark rind,
          // for instance, runs from 1.76 to 1.9. Colours and radii are paired by position and need
          // equal counts.
          for (const [index, colour] of [0x2f7d3f, 0x5fae5a, 0xf3f0d0, 0xf0566a, 0xe83f58].entries())
            disc(ink, colour, 0, 0, [1.9, 1.76, 1.66, 1.56, 1.2][index]!);
          for (let stripe = 0; stripe < 28; stripe++) {
            const angle = (stripe / 28) * Math.PI * 2;
            disc(ink, 0x1f5a2f, Math.sin(angle) * 1.85, Math.cos(angle) * 1.85, 0.06);
          }
          // Two circles of seeds, given as count and distance from the centre.
          for (const [count, reach] of [
            [16, 1.28],
            [10, 0.8],
          ] as const)
            for (let seed = 0; seed < count; seed++) {
              ink.save();
              // After this turn the seed can be drawn straight along the y axis, and the save and
              // restore around it keep turns from adding up. Adding reach to the angle starts the
              // two circles at different places, so their seeds don't line up in rows.
              ink.rotate((seed / count) * Math.PI * 2 + reach);
              area(ink, 0x2a1418, [
                [0, reach - 0.1],
                [0.05, reach + 0.02],
                [0, reach + 0.07],
                [-0.05, reach + 0.02],
              ]);
              ink.restore();
            }
          // At 1.46 this ring falls between the outer seeds, which end at 1.35, and the edge of
          // the red at 1.56.
          ring(ink, 0xfff6e3, 1.46, 0.022, 0.09);
        },
      }),
      put(parasol(site), side - 1.3, back + 1.35, -0.7),
      put(lemonPots(site), -side + 0.45, -0.35, Math.PI / 2),
      put(
        part('Agave', pot(site, 0xc2602f, 0.34, 0.4), ...leaves(site, 15, 0.8, 0x7fae9a, [0, 0.4, 0])),
        1.35,
        back + 0.55,
      ),
      put(bicycle(site), side - 0.45, 0.6, Math.PI / 2 - 0.12, 0, 1.15),
      put(boules(site), side - 1.1, 2.3),
    ];
  },
};
