/*
 * Describes a round woodland room and builds what is particular to it. The model switches off the
 * ready-made back and side walls, so furnish adds a trunk and trees to those groups itself. Rug,
 * mushrooms, swing and fire are returned as a list instead. The builders place most things by
 * angle, with sine for x and cosine for z, so angle 0 points to the front and pi to the back.
 */
import { around, type Point } from '../../kit/workshop';
import { carpet, flames, foliage, path, put, THREAD } from '../furniture';
import type { RoomModel, Site } from '../look';
import { area } from '../outlook';

/**
 * Runs from the stem's end up the right side and down the left. The first point isn't repeated, so
 * the rug's outline and its seam each close the ring themselves.
 */
const LEAF: [number, number][] = [
  [0, -2],
  [0.85, -1.5],
  [1.55, -0.5],
  [1.5, 0.5],
  [0.9, 1.35],
  [0, 2.05],
  [-0.9, 1.35],
  [-1.5, 0.5],
  [-1.55, -0.5],
  [-0.85, -1.5],
];

/** The trunk that the room grew from: its roots are the skirting, its branches the walls. */
function trunk(site: Site) {
  const { mesh, tube, turned, timber, glow, dye, palette, THREE, random } = site;
  const at: Point = [0, 0, -3.75];
  const bole = turned(
    [
      [1.75, 0],
      [1.25, 0.5],
      [0.95, 1.4],
      [0.85, 2.4],
      [1, 3.3],
      [1.35, 4],
    ],
    16,
  );
  const door = new THREE.Shape().moveTo(-0.36, 0).lineTo(0.36, 0).lineTo(0.36, 0.95);
  door.absarc(0, 0.95, 0.36, 0, Math.PI, false);
  // The first point is only 0.125 from the trunk's axis, hidden in the wood. The power below one
  // lifts a branch fast and then flattens it: at share 0.4 it has climbed 0.68 of its 1.3.
  const limb = (angle: number, length: number, rise: number) => {
    const way = (share: number): Point => [
      Math.sin(angle) * length * share,
      2.5 + rise * share ** 0.7,
      at[2] + Math.cos(angle) * length * share,
    ];
    return mesh(tube([way(0.05), way(0.4), way(0.75), way(1)], 0.17, 6), timber);
  };
  // Starts 0.9 from the axis at height 0.5, where the bole's radius is 1.25, so the joint is
  // hidden. The tip ends just under the floor.
  const root = (angle: number, length: number) => {
    const way = (share: number, y: number): Point => [
      Math.sin(angle) * (0.9 + length * share),
      y,
      at[2] + Math.cos(angle) * (0.9 + length * share),
    ];
    return mesh(tube([way(0, 0.5), way(0.3, 0.16), way(0.65, 0.07), way(1, -0.05)], 0.13, 6), timber);
  };
  const canopy = Array.from({ length: 34 }, (_, index): Point => {
    // Each clump has its own slice of 4.3 / 34, about 0.126 radians, so chance can't bunch them
    // all together. Centred on pi, the arc leaves nearly 2 radians open at the front.
    const angle = Math.PI + ((index + random()) / 34 - 0.5) * 4.3;
    const reach = 2.9 + random() * 1.9;
    return [Math.sin(angle) * reach, 3.5 + random() * 1.3, Math.cos(angle) * reach];
  });
  // Door and arch share one tilt, to follow the narrowing trunk. The door's curve begins 0.95 up
  // its tilted shape, which puts the arch at 0.1 + 0.95 * cos 0.5 = 0.93 high and 1.7 - 0.95 * sin
  // 0.5 = 1.24 out. Move them together.
  return [
    mesh(bole, timber, at),
    mesh(new THREE.ShapeGeometry(door, 8), glow, [0, 0.1, at[2] + 1.7], [-0.5, 0, 0]),
    mesh(new THREE.TorusGeometry(0.42, 0.07, 5, 14, Math.PI), timber, [0, 0.93, at[2] + 1.24], [-0.5, 0, 0]),
    ...[-1.9, -1.35, -0.8, 0.75, 1.3, 1.95].map((angle, index) => root(angle, 1.3 + (index % 3) * 0.5)),
    ...[-2.1, -1.5, -0.85, 0.85, 1.5, 2.1].map((angle) => limb(angle, 2.5, 1.3)),
    ...foliage(site, [palette.accent, 0x8fbf5a, palette.accent, 0x2f7d4f], canopy, 0.72),
    // The mushrooms of many autumns.
    ...around(5, (_, index) => {
      const high = 1.1 + index * 0.34;
      const turn = 0.55 + index * 0.16;
      return mesh(
        new THREE.SphereGeometry(0.2 - index * 0.02, 9, 4, 0, 7, 0, Math.PI / 2).scale(1, 0.45, 1),
        dye(0xe8672c),
        [Math.sin(turn) * 1.02, high, at[2] + Math.cos(turn) * 1.02],
      );
    }),
  ];
}

/** Young trees stand where other rooms have walls. */
function grove(site: Site, side: number) {
  const { mesh, tube, dye, palette, random } = site;
  const spots = [1.75, 2.15, 2.55].map(
    (angle): Point => [Math.sin(angle) * 4.65 * side, 0, Math.cos(angle) * 4.65],
  );
  return [
    ...spots.map(([x, , z], index) => {
      const lean = (random() - 0.5) * 0.5;
      return mesh(
        tube(
          [
            [x, -0.05, z],
            [x + lean, 1.5, z],
            [x * 0.98, 3.4 - index * 0.2, z * 0.98],
          ],
          0.085,
          6,
        ),
        dye(0xe8dcc0, 0.9),
      );
    }),
    ...foliage(
      site,
      [0x8fbf5a, palette.accent],
      spots.flatMap(([x, , z]): Point[] => [
        [x, 3.2, z],
        [x * 0.95, 2.6, z * 1.05],
        [x * 1.02, 0.25, z * 0.94],
      ]),
      0.5,
    ),
  ];
}

/**
 * The stem ends at 0.4, above the cap's rim at 0.36, so its top is hidden. The dots, 0.3 out and
 * 0.56 up, lie on the profile between [0.4, 0.46] and [0.26, 0.6].
 */
function mushroom({ mesh, turned, dye, ball, part }: Site) {
  const cap = turned(
    [
      [0.42, 0.36],
      [0.4, 0.46],
      [0.26, 0.6],
      [0.001, 0.66],
    ],
    14,
  );
  return part(
    'Champignon',
    mesh(
      turned(
        [
          [0.17, 0],
          [0.12, 0.2],
          [0.14, 0.4],
        ],
        9,
      ),
      dye(0xfff1d6, 0.9),
    ),
    mesh(cap, dye(0xd2442f, 0.6)),
    ...around(6, (angle) =>
      mesh(ball(0.05, 6), dye(0xfff1d6, 0.9), [Math.sin(angle) * 0.3, 0.56, Math.cos(angle) * 0.3]),
    ),
  );
}

/**
 * The ropes run from 0.5 to 3.6, which is the room's height, so change both together.
 */
function swing({ mesh, brick, dye, timber, part }: Site) {
  return part(
    'Balançoire',
    mesh(brick(1.1, 0.06, 0.36), timber, [0, 0.5, 0]),
    mesh(brick(1.02, 0.07, 0.32), dye(0xf7b733, 0.9), [0, 0.56, 0]),
    ...[-0.52, 0.52].map((x) => mesh(brick(0.025, 3.1, 0.025), dye(0xd9b27a, 0.9), [x, 0.5, 0])),
  );
}

/** Three logs around a fire, and the sparks that stayed for the game. */
function campfire(site: Site) {
  const { part, mesh, pole, ball, dye, glow, timber, random, paint } = site;
  const bark = dye(0x5a3a24, 0.95);
  const fire = paint(0xff7a2c, { glow: 1.6 });
  const cut = dye(0xd9ab72, 0.9);
  // The five sticks lean inwards and meet over the middle: 0.5 long and tilted by 0.55, each
  // covers 0.5 * sin 0.55 = 0.26, its own distance from the centre.
  return part(
    'Feu de veillée',
    ...around(9, (angle) =>
      mesh(ball(0.11, 7).scale(1, 0.7, 1), dye(0x8d8a86, 0.95), [
        Math.sin(angle) * 0.42,
        0.05,
        Math.cos(angle) * 0.42,
      ]),
    ),
    ...around(5, (angle) =>
      mesh(
        pole(0.05, 0.5, 0.04, 6),
        timber,
        [Math.sin(angle) * 0.26, 0.02, Math.cos(angle) * 0.26],
        [-Math.cos(angle) * 0.55, 0, Math.sin(angle) * 0.55],
      ),
    ),
    ...flames(site, fire, 0.34, [0, 0.12, 0]),
    ...[2.2, 4.1, 5.6].flatMap((angle) => {
      const at = (y: number): Point => [Math.sin(angle) * 1.02, y, Math.cos(angle) * 1.02];
      // Both poles are centred on their length, then laid across the line to the fire. The pale
      // one is thinner but 0.02 longer, so it shows as cut wood at both ends.
      return [
        mesh(pole(0.17, 0.9, 0.17, 12).translate(0, -0.45, 0), bark, at(0.17), [
          Math.PI / 2,
          0,
          -angle - Math.PI / 2,
        ]),
        mesh(pole(0.15, 0.92, 0.15, 12).translate(0, -0.46, 0), cut, at(0.17), [
          Math.PI / 2,
          0,
          -angle - Math.PI / 2,
        ]),
      ];
    }),
    ...Array.from({ length: 9 }, () =>
      mesh(ball(0.022, 5), glow, [(random() - 0.5) * 1.6, 0.7 + random() * 1.1, (random() - 0.5) * 1.6]),
    ),
  );
}

export const worldTree: RoomModel = {
  number: 1,
  name: "Clairière de l'Arbre-Monde",
  description:
    'Un salon poussé plutôt que bâti : les murs sont des branches, le plafond se souvient des saisons.',
  style: 'Fantasy',
  complexity: '100% Fantasy',
  materials: ['Branches vivantes', 'Mousse rase', 'Lanternes de miel'],
  palette: { wood: 0x6a4426, accent: 0x3f8f58, metal: 0xd4af37, stone: 0x35573c, light: 0xffd98a },
  floor: 'grass',
  shape: 'circle',
  width: 10,
  depth: 10,
  height: 3.6,
  walls: 'branches',
  back: { none: true },
  sides: { none: true },
  lamps: 'lanterns',
  sky: 'dusk',
  furnish(site) {
    const { walls, palette, THREE } = site;
    walls.back.add(...trunk(site));
    walls.left.add(...grove(site, -1));
    walls.right.add(...grove(site, 1));
    const outline = new THREE.Shape();
    // splineThru starts from the current point, so the first leaf point is left out of the list
    // and added at its end.
    outline.moveTo(0, -2).splineThru([...LEAF.slice(1), LEAF[0]!].map(([x, y]) => new THREE.Vector2(x, y)));
    const leaf = carpet(site, 'Tapis-feuille', {
      ...{ width: 3.4, depth: 4.3, outline },
      paint(ink) {
        area(ink, palette.accent, [
          [-2, -3],
          [2, -3],
          [2, 3],
          [-2, 3],
        ]);
        path(
          ink,
          0x8fbf5a,
          [
            [0, -2.1],
            [0, 2.1],
          ],
          0.07,
        );
        for (let y = -1.5; y < 1.5; y += 0.5)
          for (const side of [-1, 1])
            path(
              ink,
              0x8fbf5a,
              [
                [0, y],
                [side * 1.6, y + 0.75],
              ],
              0.035,
            );
        path(
          ink,
          THREAD,
          LEAF.map(([x, y]): [number, number] => [x * 0.9, y * 0.9]).concat([[0, -1.8]]),
          0.022,
          0.09,
        );
      },
    });
    return [
      leaf,
      put(mushroom(site), 3.2, -1.5, 0, 0, 1.25),
      put(mushroom(site), 3.85, -0.95, 0, 0, 0.8),
      put(swing(site), -3.1, -1.55, 0.95),
      put(campfire(site), 3.4, 0.75, 0.15),
    ];
  },
};
