/*
 * Builds an underwater pavilion: its furniture, its rug and the sea outside, gathered in one
 * RoomModel. The work is split between two callbacks: outlook paints the view in flat layers from
 * back to front, and furnish returns the solid pieces made by the builders above. Most pieces are
 * modelled around their own origin and placed with put, while the starfish already carry room
 * coordinates. Randomness reaches the view as an argument and the treasure through the Site.
 */
import type { Object3D } from 'three';
import type { Ink } from '../../kit/canvas';
import type { Point } from '../../kit/workshop';
import { carpet, path, put, ring } from '../furniture';
import type { RoomModel, Site } from '../look';
import { air, area, disc, HIGH } from '../outlook';
import { row, vault } from '../walls';

function whale(ink: Ink, x: number, y: number, size: number) {
  // The points below are in the whale's own units, with the head towards negative x. Drawn at x
  // 0.05 and size 0.92, its nose lands at -1.1. The matching restore is essential, since the fish
  // and weeds are painted afterwards with the same ink and would be shifted and scaled too.
  ink.save();
  ink.translate(x, y);
  ink.scale(size, size);
  const body: [number, number][] = [
    [-1.25, 0.12],
    [-1.1, 0.38],
    [-0.6, 0.5],
    [0.1, 0.42],
    [0.75, 0.2],
    [1.15, 0.12],
    [1.5, 0.42],
    [1.42, 0.08],
    [1.62, -0.18],
    [1.1, -0.02],
    [0.5, -0.12],
    [-0.3, -0.3],
    [-0.95, -0.22],
  ];
  area(ink, 0x24486a, body);
  // Two corners of the belly repeat points of the body outline, so the lower edges coincide;
  // change them in both lists.
  area(ink, 0xcfe6e2, [
    [-1.23, 0.08],
    [-0.6, 0.02],
    [0.2, -0.1],
    [-0.3, -0.3],
    [-0.95, -0.22],
  ]);
  area(ink, 0x1d3b58, [
    [-0.5, -0.05],
    [-0.1, -0.02],
    [0.1, -0.55],
  ]);
  disc(ink, 0xfff1d2, -0.9, 0.16, 0.045);
  disc(ink, 0x10202c, -0.9, 0.16, 0.025);
  ink.restore();
}

/** One half of a shell, with its hinge at the back. */
function shell({ THREE, paint, mesh }: Site, radius: number, colour: number) {
  // The upper half of a sphere, turned into a bowl further down by negating y. The depth is 0.42
  // of the radius, so a radius of 0.95 gives about 0.4.
  const half = new THREE.SphereGeometry(radius, 44, 7, 0, Math.PI * 2, 0, Math.PI / 2);
  const { position } = half.attributes;
  for (let at = 0; at < position!.count; at++) {
    const [x, y, z] = [position!.getX(at), position!.getY(at), position!.getZ(at)];
    const reach = Math.hypot(x, z) / radius;
    // Ribs fan out from the hinge at z = -radius, because the angle is taken from that point and
    // not from the centre. Reach is 0 at the bottom of the bowl and 1 at the rim, so the ripple
    // fades inwards. At the front of the rim the angle is 0, the cosine 1, and the edge is pushed
    // out by 6%.
    const wave = 1 + Math.cos(Math.atan2(x, z + radius) * 22) * 0.06 * reach;
    position!.setXYZ(at, x * wave * 1.15, -y * 0.42, z * wave);
  }
  half.computeVertexNormals();
  // Negating y mirrors the triangles and swaps front for back, so the shell has to be drawn on
  // both sides to show its outer face.
  return mesh(half, paint(colour, { rough: 0.5, bothSides: true }));
}

function clam(site: Site): Object3D {
  const { part, mesh, ball, glow, dye, block } = site;
  const lower = shell(site, 0.95, 0xf0a58c);
  lower.position.set(0, 0.42, 0);
  const upper = shell(site, 0.95, 0xf6bfa8);
  upper.position.set(0, 1.05, -0.72);
  // Tips the bowl by about 73 degrees, so it opens forwards and slightly upwards as a backrest.
  upper.rotation.set(Math.PI / 2 - 0.3, 0, 0);
  return part(
    'Fauteuil-coquillage',
    lower,
    upper,
    mesh(block(1.35, 0.16, 0.95, 0.07), dye(0xfff1d6, 0.95), [0, 0.3, 0.08]),
    mesh(ball(0.17, 12), glow, [0.42, 0.6, -0.15]),
  );
}

function coral({ part, mesh, tube, dye }: Site, colour: number): Object3D {
  const arm = (from: Point, to: Point, thick: number) => {
    // The bend lies two thirds of the way sideways but one third of the way up, so an arm spreads
    // first and climbs afterwards. From 0, 0.35, 0 to -0.5, 1.2, 0.1 it falls near -0.33, 0.63,
    // 0.05.
    const bend: Point = [(from[0] + to[0] * 2) / 3, (from[1] * 2 + to[1]) / 3, (from[2] + to[2]) / 2];
    return mesh(tube([from, bend, to], thick, 6), dye(colour, 0.7));
  };
  // Thinner arms begin close to the bends of thicker ones: the one starting at -0.3, 0.65 leaves
  // the second arm there. Moving a thick arm means moving its offshoots.
  return part(
    'Corail',
    arm([0, 0, 0], [0.05, 1.5, 0], 0.085),
    arm([0, 0.35, 0], [-0.5, 1.2, 0.1], 0.065),
    arm([0, 0.45, 0], [0.52, 1.3, -0.05], 0.065),
    arm([-0.3, 0.65, 0.05], [-0.72, 0.95, 0.12], 0.045),
    arm([0.3, 0.75, 0], [0.3, 1.75, 0.05], 0.045),
    arm([0.03, 0.9, 0], [-0.2, 1.75, 0.05], 0.045),
  );
}

/** Somebody's lost game of long ago. */
function treasure({ part, mesh, block, brick, pole, ball, timber, dye, random, THREE }: Site): Object3D {
  const gold = dye(0xf7b733, 0.35, 0.3);
  const iron = dye(0x3f5a5c, 0.6);
  // Half a cylinder, laid along x with its dome up. Three.js caps the two ends but not the
  // lengthwise cut, so the thin box in the mesh list closes it and must share the lid's tilt of
  // -1.83.
  const lid = new THREE.CylinderGeometry(0.33, 0.33, 1.1, 14, 1, false, 0, Math.PI).rotateZ(Math.PI / 2);
  return part(
    'Coffre au trésor',
    mesh(block(1.1, 0.46, 0.66, 0.02), timber),
    mesh(lid, timber, [0, 0.78, -0.4], [-1.83, 0, 0]),
    mesh(new THREE.BoxGeometry(1.08, 0.02, 0.64), dye(0x8a3f34, 0.9), [0, 0.78, -0.39], [-1.83, 0, 0]),
    ...[-0.42, 0.42].map((x) => mesh(brick(0.07, 0.48, 0.69), iron, [x, 0, 0])),
    mesh(brick(0.16, 0.18, 0.05), gold, [0, 0.28, 0.33]),
    mesh(ball(0.5, 14).scale(0.95, 0.36, 0.55), gold, [0, 0.42, 0]),
    ...Array.from({ length: 26 }, () => {
      // Coins settle lower the further out they land, from 0.6 to 0.46. The heap beneath peaks at
      // 0.42 + 0.5 * 0.36 = 0.6, so the two belong together.
      const [turn, far] = [random() * 6.3, random()];
      return mesh(
        pole(0.05, 0.014, 0.05, 8),
        gold,
        [Math.sin(turn) * far * 0.42, 0.6 - far * 0.14, Math.cos(turn) * far * 0.22],
        [random() - 0.5, 0, random() - 0.5],
      );
    }),
    ...(
      [
        [0.7, 0.3],
        [0.85, 0.62],
        [0.45, 0.66],
        [-0.3, 0.6],
      ] as const
    ).map(([x, z]) => mesh(pole(0.055, 0.014, 0.055, 8), gold, [x, 0, z])),
    mesh(ball(0.075, 10), dye(0xc5331b, 0.3), [0.22, 0.62, 0.12]),
    mesh(ball(0.06, 10), dye(0x2fa08a, 0.3), [-0.2, 0.62, 0.14]),
  );
}

/** Starfish that walked in. */
function starfish({ part, mesh, dye, THREE }: Site): Object3D {
  const shape = new THREE.Shape().setFromPoints(
    Array.from({ length: 10 }, (_, index) => {
      // Even points lie at distance 1 and odd ones at 0.36, which makes five arms.
      const angle = (index / 10) * Math.PI * 2;
      return new THREE.Vector2(Math.sin(angle), Math.cos(angle)).multiplyScalar(index % 2 ? 0.36 : 1);
    }),
  );
  // The outline is drawn upright, so it is laid flat before being scaled in x and z. A height of
  // 0.008 keeps it from flickering against the floor, and x * 3 gives differing turns without a
  // random draw.
  return part(
    'Étoiles de mer',
    ...(
      [
        [-3.5, 0.9, 0.3, 0xe8672c],
        [-2.95, 1.75, 0.2, 0xf0a58c],
        [-3.75, 2.4, 0.24, 0xc5485a],
        [3.1, 2.5, 0.26, 0xf0a58c],
        [2.6, -0.9, 0.22, 0xe8672c],
      ] as const
    ).map(([x, z, size, colour]) =>
      mesh(
        new THREE.ShapeGeometry(shape).rotateX(-Math.PI / 2).scale(size, 1, size),
        dye(colour, 0.9),
        [x, 0.008, z],
        [0, x * 3, 0],
      ),
    ),
  );
}

/**
 * The middle window starts at 0.55 and is 2.9 high, reaching 3.45, above the wall height of 2.9;
 * it relies on the vaulted top.
 */
export const lagoon: RoomModel = {
  number: 3,
  name: 'Pavillon sous le Lagon',
  description: 'Des vitres rondes, des poissons curieux, et la lumière qui danse sur le revers des cartes.',
  style: 'Fantasy',
  complexity: '90% Fantasy',
  materials: ['Verre marin', 'Corail poli', 'Sable tassé'],
  palette: { wood: 0xc66a4c, accent: 0x1f8f93, metal: 0xe3c793, stone: 0x1d6a78, light: 0xd9fff0 },
  floor: 'sand',
  width: 9.6,
  depth: 7.6,
  height: 2.9,
  walls: 'plaster',
  back: {
    top: vault(1.3),
    roofed: true,
    windows: [
      { x: 0, y: 0.55, width: 2.9, height: 2.9, round: 'full', panes: [1, 1] },
      { x: -3.1, y: 0.95, width: 1.3, height: 1.3, round: 'full', panes: [1, 1] },
      { x: 3.1, y: 0.95, width: 1.3, height: 1.3, round: 'full', panes: [1, 1] },
    ],
  },
  sides: { windows: row(3, 2.1, { y: 0.95, width: 1.2, height: 1.2, round: 'full', panes: [1, 1] }) },
  lamps: 'globes',
  sky: 'dusk',
  outlook(ink, random) {
    air(ink, 0x4fd0c4, 0x0f4a6e, 0.4);
    for (let ray = 0; ray < 9; ray++) {
      // Rays start 0.5 wide at the top and end 1.1 wide at the bottom, drifting left on the way
      // down.
      const x = -5.5 + ray * 1.35;
      area(
        ink,
        0xe6fff4,
        [
          [x, HIGH],
          [x + 0.5, HIGH],
          [x - 0.4, 0],
          [x - 1.5, 0],
        ],
        0.1,
      );
    }
    whale(ink, 0.05, 2.15, 0.92);
    for (let index = 0; index < 42; index++) {
      const [x, y] = [(random() - 0.5) * 12, 0.7 + random() * 2.4];
      // Keeps fish off the whale. Both numbers are drawn before the skip, so a dropped fish uses
      // up as many as a painted one, and fewer than 42 may appear.
      if (Math.abs(x) < 1.5 && y > 1.6) continue;
      const colour = [0xf7b733, 0xe8672c, 0xfff1d2][index % 3]!;
      area(ink, colour, [
        [x - 0.13, y],
        [x, y + 0.06],
        [x + 0.08, y],
        [x + 0.16, y + 0.06],
        [x + 0.16, y - 0.06],
        [x + 0.08, y],
        [x, y - 0.06],
      ]);
    }
    // Painted last, so the weeds stand in front of the fish, which can swim as low as 0.7.
    for (let x = -6; x < 6; x += 0.28)
      path(
        ink,
        random() < 0.5 ? 0x1b6b5a : 0x2f8f6a,
        [
          [x, 0],
          [x + 0.1, 0.5],
          [x - 0.05, 0.9 + random() * 0.7],
        ],
        0.07,
      );
  },
  furnish(site) {
    const { back, side, palette } = site;
    return [
      carpet(site, 'Tapis des remous', {
        width: 3.7,
        paint(ink) {
          // Each disc is 0.2 smaller than the one before, while the centres wander by 0.06 at
          // most, so every colour keeps an unbroken band.
          for (const [index, colour] of [0xf3dcb0, 0x8fd6c6, 0x3fb0ac, palette.accent, 0x146a7c].entries())
            disc(
              ink,
              colour,
              Math.sin(index * 2) * index * 0.015,
              Math.cos(index * 2) * index * 0.015,
              1.85 - index * 0.2,
            );
          ring(ink, 0xfff6e3, 0.82, 0.03, 0.1);
          for (let arm = 0; arm < 5; arm++) {
            const angle = (arm / 5) * Math.PI * 2;
            path(
              ink,
              0xf0825a,
              [
                [0, 0],
                [Math.sin(angle) * 0.55, Math.cos(angle) * 0.55],
              ],
              0.16,
            );
          }
        },
      }),
      put(clam(site), -side + 1.35, back + 1.5, 0.75, 0, 1.15),
      put(coral(site, 0xe8672c), side - 0.9, back + 0.8, 0.3, 0, 1.25),
      put(coral(site, 0xf0a58c), side - 1.9, back + 0.55, 1.9, 0, 0.8),
      put(treasure(site), side - 1.05, 0.9, -0.35),
      starfish(site),
    ];
  },
};
