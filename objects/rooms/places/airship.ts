/*
 * Describes the cabin of a postal airship: its measures and colours, the view from its windows and
 * the things that stand in it. Each builder takes the site and returns meshes around an origin of
 * its own, and furnish then puts them in place, measured from the back and side walls. The balloon
 * is the exception, as it is hung on the back wall itself. Sizes inside a piece are fixed metres,
 * except where they reach up to look.height.
 */
import type { Object3D } from 'three';
import { around, type Point } from '../../kit/workshop';
import { carpet, frameOf, path, put, THREAD } from '../furniture';
import type { RoomModel, Site } from '../look';
import { air, area, disc } from '../outlook';
import { row } from '../walls';

/** The envelope that carries the cabin, striped like a sail. */
function balloon({ THREE, mesh, dye, palette, bar, metal, look }: Site): Object3D[] {
  // The envelope is 1.2 in radius and its centre lies 1.5 above the walls, so its belly hangs 0.3
  // over them. The negative z keeps the centre behind the back wall.
  const at: Point = [0, look.height + 1.5, -1.15];
  const slices = 14;
  // One stripe is a fourteenth of a sphere. It has to be turned before it is scaled: the turn lays
  // the poles along x, and only then does the 4.7 stretch the balloon from nose to tail with the
  // stripes running lengthwise.
  const slice = (index: number) =>
    new THREE.SphereGeometry(1, 3, 14, (index / slices) * Math.PI * 2, (Math.PI * 2) / slices)
      .rotateZ(Math.PI / 2)
      .scale(4.7, 1.2, 1.2);
  return [
    ...Array.from({ length: slices }, (_, index) =>
      mesh(slice(index), dye(index % 2 ? 0xf3dcb0 : palette.accent, 0.85), at),
    ),
    ...[-3.6, -1.2, 1.2, 3.6].map((x) =>
      bar(metal, [x, look.height, -0.08], [x * 0.9, look.height + 0.8, -0.6], 0.02),
    ),
  ];
}

function helm({ part, mesh, ring, pole, ball, timber, metal, dye }: Site) {
  return part(
    'Barre du pilote',
    mesh(pole(0.32, 0.1, 0.28, 8), timber),
    mesh(pole(0.14, 1, 0.1, 8), timber, [0, 0.1, 0]),
    mesh(ring(0.52, 0.045), timber, [0, 1.2, 0.14]),
    mesh(ring(0.2, 0.03), metal, [0, 1.2, 0.14]),
    mesh(ball(0.08, 8), metal, [0, 1.2, 0.16]),
    ...around(8, (angle) => {
      // A spoke starts at the hub and is 0.74 long while the rim has a radius of 0.52, so 0.22
      // sticks out as a handle.
      const spoke = mesh(pole(0.025, 0.74, 0.03, 6), timber, [0, 1.2, 0.14], [0, 0, angle]);
      return spoke;
    }),
    mesh(pole(0.06, 0.35, 0.06, 8), dye(0xd2442f), [0.55, 0.95, 0]),
    mesh(pole(0.09, 0.95, 0.07, 8), metal, [0.55, 0, 0]),
  );
}

/** Letters for every town on the way, one still missing its stamp. */
function pigeonholes({ part, mesh, brick, timber, dye, random }: Site) {
  // The boards need one more than the compartments they part: 8 uprights for 7 columns and 6
  // shelves for 5 rows.
  const [columns, rows] = [7, 5];
  return part(
    'Casiers du courrier',
    mesh(brick(2.5, 2.1, 0.05), timber, [0, 0, 0.025]),
    ...Array.from({ length: columns + 1 }, (_, index) =>
      mesh(brick(0.04, 1.75, 0.34), timber, [(index / columns - 0.5) * 2.46, 0.35, 0.17]),
    ),
    ...Array.from({ length: rows + 1 }, (_, index) =>
      mesh(brick(2.5, 0.04, 0.34), timber, [0, 0.35 + (index / rows) * 1.75, 0.17]),
    ),
    mesh(brick(2.5, 0.35, 0.4), timber, [0, 0, 0.2]),
    ...Array.from({ length: columns * rows }, (_, index) => {
      // At most 0.29 high. With the 0.04 of the shelf below it that makes 0.33, which still fits
      // under the next shelf, 0.35 further up.
      const high = 0.1 + random() * 0.19;
      // Seven columns are no multiple of four colours, so the colours shift from row to row
      // instead of forming stripes.
      const colour = [0xfff1d2, 0xf3dcb0, 0xe8b48a, 0x9fb8d8][index % 4]!;
      // Letter 9 is in column 2 of row 1: x = (2.5 / 7 - 0.5) * 2.46 = -0.35 and y = 0.39 + 0.35 =
      // 0.74.
      return mesh(brick(0.27, high, 0.2), dye(colour, 0.9), [
        (((index % columns) + 0.5) / columns - 0.5) * 2.46,
        0.39 + (Math.floor(index / columns) / rows) * 1.75,
        0.2,
      ]);
    }),
  );
}

function sacks({ part, mesh, turned, dye, brick, ring }: Site) {
  // An outline of radius and height, turned once and shared by the three sacks. It is narrowest at
  // 0.68, which is where the red cord goes; moving the neck means moving the cord's 0.67 as well.
  const sack = turned(
    [
      [0.24, 0],
      [0.34, 0.2],
      [0.3, 0.5],
      [0.1, 0.68],
      [0.17, 0.8],
    ],
    11,
  );
  // The index also serves as the turn about y, so that the same shape shows a different side each
  // time.
  return part(
    'Sacs postaux',
    ...(
      [
        [0, 0, 0],
        [0.62, 0.1, 0.06],
        [0.28, 0.56, -0.05],
      ] as const
    ).flatMap(([x, z, lean], index) => [
      mesh(sack, dye(index === 1 ? 0xc98b5a : 0xe0c79a, 0.95), [x, 0, z], [0, index, lean]),
      mesh(ring(0.11, 0.02), dye(0x8f2a24), [x, 0.67, z], [Math.PI / 2, 0, 0]),
    ]),
    mesh(brick(0.3, 0.02, 0.2), dye(0xfff8e8), [0.1, 0.01, 1.05], [0, 0.5, 0]),
  );
}

/**
 * The flue starts at 1.65, just inside the dome, whose top is at 1.45 + 0.25 = 1.7, and takes up
 * the rest of the height: 1.05 in this room. The room must be higher than 1.65 for it to have any
 * length.
 */
function boiler({ part, mesh, pole, ring, ball, palette, dye, metal, ember, tube, look }: Site) {
  const copper = dye(palette.accent, 0.36, 0.7);
  return part(
    'Chaudière',
    mesh(pole(0.5, 1.3, 0.5, 20), copper, [0, 0.15, 0]),
    mesh(ball(0.5, 16).scale(1, 0.5, 1), copper, [0, 1.45, 0]),
    mesh(pole(0.56, 0.15, 0.54, 20), metal),
    ...[0.5, 1.2].map((y) => mesh(ring(0.51, 0.025), metal, [0, y, 0], [Math.PI / 2, 0, 0])),
    mesh(pole(0.09, look.height - 1.65, 0.09, 10), metal, [0, 1.65, 0]),
    mesh(ring(0.19, 0.04), metal, [0, 0.75, 0.5]),
    mesh(pole(0.17, 0.05, 0.17, 14), ember, [0, 0.75, 0.47], [Math.PI / 2, 0, 0]),
    mesh(
      tube(
        [
          [-0.45, 1.1, 0],
          [-0.9, 1.15, -0.2],
          [-0.95, 2.2, -0.35],
        ],
        0.05,
        7,
      ),
      copper,
    ),
  );
}

/** The next stop is a small island that orders a lot. */
function parcels({ part, mesh, brick, ball, pole, dye, timber }: Site): Object3D {
  const string = dye(0xc5331b, 0.9);
  // The string is two thin slabs through the parcel, 0.012 larger than it, so they stand out by
  // 0.006 at the sides and 0.01 on top. With equal sizes the surfaces would coincide and flicker.
  const parcel = (
    x: number,
    y: number,
    z: number,
    width: number,
    high: number,
    deep: number,
    colour: number,
  ) => [
    mesh(brick(width, high, deep), dye(colour, 0.9), [x, y, z]),
    mesh(brick(width + 0.012, high + 0.012, 0.03), string, [x, y - 0.002, z]),
    mesh(brick(0.03, high + 0.012, deep + 0.012), string, [x, y - 0.002, z]),
  ];
  // Heights are stacked by hand. The pallet ends at 0.05 + 0.07 = 0.12, where the lower parcels
  // start; the one at 0.48 lies on 0.12 + 0.36, and the one at 0.62 on 0.12 + 0.5. A change to a
  // lower parcel has to be carried on to whatever rests on it.
  return part(
    'Colis en partance',
    mesh(brick(1.5, 0.07, 1.05), timber, [0, 0.05, 0]),
    ...[-0.6, 0, 0.6].map((x) => mesh(brick(0.1, 0.05, 1.05), timber, [x, 0, 0])),
    ...parcel(-0.38, 0.12, 0, 0.66, 0.5, 0.8, 0xc99a62),
    ...parcel(0.38, 0.12, -0.1, 0.7, 0.36, 0.7, 0xe3c08a),
    ...parcel(0.3, 0.48, -0.14, 0.5, 0.3, 0.5, 0x5f86b0),
    ...parcel(-0.42, 0.62, -0.06, 0.44, 0.24, 0.5, 0xe9dcc0),
    ...parcel(0.5, 0.12, 0.42, 0.3, 0.2, 0.26, 0xd97a4a),
    // One passenger travels without a ticket.
    mesh(ball(0.13, 12).scale(0.85, 1, 1.2), dye(0xd9dde6, 0.9), [0.3, 0.88, -0.12]),
    mesh(ball(0.075, 10), dye(0x7f93b8, 0.8), [0.3, 1.03, 0]),
    mesh(pole(0.022, 0.07, 0.002, 5), dye(0xf7b733), [0.3, 1.02, 0.06], [Math.PI / 2, 0, 0]),
  );
}

export const airship: RoomModel = {
  number: 4,
  name: "Cabine de l'Aéronef Postal",
  description: 'La chaudière ronronne, le cuivre est astiqué, et le courrier attendra la fin de la manche.',
  style: 'Sci-Fi',
  complexity: '85% Rétro-Futuriste',
  materials: ['Acajou riveté', 'Cuivre patiné', 'Hublots de laiton'],
  palette: { wood: 0x6a3420, accent: 0xb8622c, metal: 0xc98b3c, stone: 0x84482a, light: 0xffc070 },
  floor: 'boards',
  width: 9.6,
  depth: 6.6,
  height: 2.7,
  walls: 'panels',
  back: { windows: row(3, 1.55, { y: 0.85, width: 1.45, height: 1.5, panes: [2, 1] }) },
  sides: { windows: row(3, 1.8, { y: 1, width: 1, height: 1, round: 'full', panes: [2, 2] }) },
  lamps: 'lanterns',
  sky: 'dusk',
  fire: true,
  // Three banks of cloud, each 0.35 lower and paler than the one before it, so the nearer bank
  // covers the farther. The last strip closes the gaps at the bottom.
  outlook(ink, random) {
    air(ink, 0x4a5aa8, 0xffc27a, 0.6);
    disc(ink, 0xfff1d2, 1.4, 1.5, 0.42);
    for (let layer = 0; layer < 3; layer++)
      for (let index = 0; index < 15; index++) {
        const x = -6 + index * 0.9 + random() * 0.5;
        disc(ink, [0xf0a07a, 0xf6c39a, 0xfff1dc][layer]!, x, 1.2 - layer * 0.35, 0.35 + random() * 0.35);
      }
    area(ink, 0xfff1dc, [
      [-6, 0],
      [6, 0],
      [6, 0.5],
      [-6, 0.5],
    ]);
  },
  furnish(site) {
    const { back, side, palette, walls, rounded } = site;
    // It belongs to the wall rather than to the furniture, so its position is in the wall's own
    // measures.
    walls.back.add(...balloon(site));
    return [
      carpet(site, 'Tapis de la Poste aérienne', {
        ...{ width: 4, depth: 2.9, outline: rounded(4, 2.9, 0.04) },
        // Painted in metres from the middle of the rug, each layer over the last.
        paint(ink) {
          const sides = (w: number, d: number): [number, number][] => frameOf(w, d);
          area(ink, 0xf3dcb0, sides(4, 2.9));
          // The striped edge of an airmail letter.
          for (let index = 0; index < 60; index++) {
            // Red, cream, blue, cream: a cycle of four slanted stripes. The slant moves them by
            // 1.4 across the rug, so they start far out at -3.6; on the other edge that is -2.2,
            // still beyond the rug's own -2.
            const x = -3.6 + index * 0.125;
            area(ink, index % 4 === 0 ? 0xc5331b : index % 4 === 2 ? 0x24458f : 0xf3dcb0, [
              [x, -1.45],
              [x + 0.125, -1.45],
              [x + 1.4, 1.45],
              [x + 1.275, 1.45],
            ]);
          }
          // Covers the stripes except for a border of (4 - 3.62) / 2 = 0.19, which is the same on
          // the short and the long sides.
          area(ink, palette.accent, sides(3.62, 2.52));
          path(ink, THREAD, sides(3.4, 2.3), 0.022, 0.09);
          // The flap of an envelope. The seal is painted after it because it sits on the flap's
          // tip at (0, -0.1).
          path(
            ink,
            0x8f4a20,
            [
              [-1.7, 1.15],
              [0, -0.1],
              [1.7, 1.15],
            ],
            0.03,
          );
          disc(ink, 0x8f2a24, 0, -0.1, 0.3);
        },
      }),
      put(helm(site), 0, back + 0.75, Math.PI),
      put(pigeonholes(site), -3.35, back + 0.02),
      put(sacks(site), -side + 0.5, back + 1.1),
      put(boiler(site), side - 0.95, back + 0.75),
      put(parcels(site), side - 1.05, 0.75, -0.25),
    ];
  },
};
