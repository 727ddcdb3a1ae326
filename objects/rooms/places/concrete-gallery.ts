/*
 * Describes a bare concrete gallery with one large round window, the tree outside it and a few
 * pieces of sculpture and seating. The builders make their meshes around an origin of their own;
 * furnish hangs the stairs and the brass on the walls and puts the rest on the floor. The brass is
 * measured from the window in the room's data, and the stairs and the mobile from the ceiling, so
 * window and height can't be changed without looking at them.
 */
import type { Object3D } from 'three';
import { css } from '../../kit/canvas';
import { carpet, inLine, leaves, path, put, ring } from '../furniture';
import type { RoomModel, Site } from '../look';
import { air, area, disc } from '../outlook';

/** Steps that hang from the ceiling on brass rods and lead up to them, or to nowhere in particular. */
const stairs = ({ mesh, brick, dye, metal, look }: Site): Object3D[] =>
  inLine(11, 0.42, (x, index) => [
    mesh(brick(0.38, 0.09, 1), dye(0xa9a7a2, 0.9), [x, 0.2 + index * 0.28, 0.5]),
    mesh(brick(0.016, look.height - 0.29 - index * 0.28, 0.016), metal, [x, 0.29 + index * 0.28, 0.95]),
  ]).flat();

/** Five stones that have balanced for years; nobody slams a door here. */
function cairn({ part, mesh, ball, dye, brick }: Site): Object3D {
  // Each stone is x, height of its centre, radius, flattening and colour. The lowest is 0.42 *
  // 0.55 = 0.231 from centre to top, so it reaches from 0.389 to 0.851: a little into the plinth,
  // which is 0.4 high, and into the second stone, which starts at 0.83. Without that overlap
  // curved stones would seem to float.
  return part(
    'Cairn',
    mesh(brick(0.9, 0.4, 0.9), dye(0xd9d7d2, 0.9)),
    ...(
      [
        [0, 0.62, 0.42, 0.55, 0x4a4d52],
        [0.06, 1, 0.34, 0.5, 0xe8e4da],
        [-0.05, 1.32, 0.27, 0.6, 0xd3a24a],
        [0.04, 1.6, 0.2, 0.6, 0x4a4d52],
        [0, 1.86, 0.13, 1, 0xe8e4da],
      ] as const
    ).map(([x, y, radius, flat, colour]) =>
      mesh(ball(radius, 16).scale(1.15, flat, 1), dye(colour, 0.6), [x, y, 0]),
    ),
  );
}

/** It turns when somebody sighs. */
function mobile({ part, mesh, bar, THREE, metal, paint, look }: Site): Object3D {
  // The circle has a diameter of 1, so width and height are the plate's full measures in metres.
  // It has no thickness, and without bothSides it would vanish when seen from behind.
  const plate = (colour: number, x: number, y: number, width: number, height: number, turn: number) => {
    const shape = new THREE.CircleGeometry(0.5, 20).scale(width, height, 1);
    return mesh(shape, paint(colour, { rough: 0.6, bothSides: true }), [x, y, 0], [0, turn, 0.35]);
  };
  // Heights are counted down from the ceiling, so the mobile hangs from it in a room of another
  // height too. Each plate has the x of a bar's end: whoever moves a bar has to move its plate.
  const top = look.height;
  return part(
    'Mobile',
    mesh(new THREE.BoxGeometry(0.01, 0.5, 0.01), metal, [0, top - 0.25, 0]),
    bar(metal, [-1.1, top - 0.62, 0], [0.8, top - 0.4, 0], 0.012),
    bar(metal, [0.2, top - 0.95, 0], [1.35, top - 0.75, 0], 0.01),
    bar(metal, [-1.6, top - 1.05, 0], [-0.7, top - 0.95, 0], 0.01),
    plate(0xc5331b, -1.6, top - 1.25, 0.7, 0.42, 0.2),
    plate(0x16181f, -0.7, top - 1.15, 0.42, 0.42, -0.3),
    plate(0x24458f, 0.2, top - 1.15, 0.5, 0.36, 0.3),
    plate(0xf7b733, 1.35, top - 0.98, 0.6, 0.46, -0.2),
  );
}

/**
 * The legs end at 0.31, the metal plate fills the 0.05 up to 0.36, and the seat lies on that.
 */
function bench({ part, mesh, block, dye, metal, brick }: Site): Object3D {
  return part(
    'Banc',
    mesh(block(2.1, 0.14, 0.62, 0.05), dye(0xd98a3c, 0.9), [0, 0.36, 0]),
    mesh(brick(2.1, 0.05, 0.6), metal, [0, 0.31, 0]),
    ...[-0.85, 0.85].map((x) => mesh(brick(0.05, 0.31, 0.56), metal, [x, 0, 0])),
  );
}

/** An island of colour: one sits on it in a circle, looking out, under a tree of one's own. */
function island(site: Site): Object3D {
  const { part, mesh, turned, dye, pole } = site;
  // The outline runs from the foot outwards, over the seat at 0.45 and up the backrest to the rim
  // at 0.94. The dark base is narrower than the foot (0.76 against 0.86), which leaves a shadow
  // gap below the seat. The soil ends at 0.91, under the rim, and the leaves start in it at 0.88.
  return part(
    'Borne ronde',
    mesh(
      turned(
        [
          [0.86, 0.08],
          [0.92, 0.16],
          [0.92, 0.38],
          [0.84, 0.45],
          [0.42, 0.45],
          [0.36, 0.6],
          [0.33, 0.92],
          [0.25, 0.94],
        ],
        32,
      ),
      dye(0xd2553a, 0.9),
    ),
    mesh(pole(0.76, 0.09, 0.76, 24), dye(0x16181f, 0.8)),
    mesh(pole(0.27, 0.05, 0.27, 18), dye(0x3a2a20, 1), [0, 0.86, 0]),
    ...leaves(site, 15, 0.8, 0x3f8f58, [0, 0.88, 0]),
  );
}

export const concreteGallery: RoomModel = {
  number: 18,
  name: 'Galerie de Béton Doux',
  description: 'Des murs lisses, une ligne de laiton, une grande ouverture : rien ne distrait de la main.',
  style: 'Simple',
  complexity: '15% Minéral',
  materials: ['Béton ciré', 'Laiton brossé', 'Verre clair'],
  palette: { wood: 0x9a9c9d, accent: 0xd3a24a, metal: 0xd3a24a, stone: 0xcbbfae, light: 0xfff0d2 },
  floor: 'concrete',
  width: 9.8,
  depth: 7.4,
  height: 3.5,
  walls: 'plaster',
  back: { windows: [{ x: 0.9, y: 0.32, width: 2.85, height: 2.85, round: 'full', panes: [1, 1] }] },
  lamps: 'tubes',
  sky: 'day',
  // Sky, sun and sand come first, then the trunk and its branch, and the leaves last so that they
  // hide where the wood ends.
  outlook(ink, random) {
    air(ink, 0x5f9fd8, 0xf3e6cf, 0.8);
    disc(ink, 0xfff8e8, 1.75, 2.45, 0.28);
    area(ink, 0xd9b877, [
      [-6, 0],
      [-6, 1],
      [0, 0.75],
      [2.6, 1.05],
      [6, 0.8],
      [6, 0],
    ]);
    path(
      ink,
      0x5a4a3a,
      [
        [0.55, 0.6],
        [0.7, 1.15],
        [0.45, 1.55],
      ],
      0.13,
    );
    path(
      ink,
      0x5a4a3a,
      [
        [0.68, 1.1],
        [1.05, 1.55],
      ],
      0.08,
    );
    for (let leaf = 0; leaf < 210; leaf++) {
      const angle = random() * 6.3;
      // The power pushes leaves outwards, as an even draw would crowd them in the middle: 0.25
      // becomes 0.44. Half of them still lie within 0.66 of the way to the edge, so the crown is
      // thicker inside.
      const reach = random() ** 0.6;
      disc(
        ink,
        [0x5f7d5a, 0x7f9a72, 0x4a6a4c][leaf % 3]!,
        0.72 + Math.cos(angle) * reach * 0.85,
        1.85 + Math.sin(angle) * reach * 0.46,
        0.06,
      );
    }
  },
  furnish(site) {
    const { back, side, walls, metal, mesh, look, THREE, brick } = site;
    // Eleven steps rise by 0.28 from 0.2 to 3. A rod begins on top of its step, 0.09 higher, and
    // is as long as what is left to the ceiling; for the last one that is 3.5 - 0.29 - 2.8 = 0.41.
    // A room lower than 3.09 would give it a negative length.
    walls.left.add(...stairs(site));
    // The ring shares the window's centre: x 0.9 and y 0.32 + 2.85 / 2 = 1.745. Its inner edge is
    // at 1.465, just outside the window's 1.425. The brass line stops where the ring does, at 0.9
    // - 1.5 = -0.6 and 0.9 + 1.5 = 2.4, so these numbers move together with the window.
    walls.back.add(
      mesh(new THREE.TorusGeometry(1.5, 0.035, 5, 48), metal, [0.9, 1.745, 0.06]),
      // One line of brass around the room, and the window is its only interruption.
      ...(
        [
          [-look.width / 2, -0.6],
          [2.4, look.width / 2],
        ] as const
      ).map(([from, to]) => mesh(brick(to - from, 0.035, 0.02), metal, [(from + to) / 2, 1.73, 0.008])),
    );
    return [
      carpet(site, 'Tapis aux formes libres', {
        width: 3.8,
        paint(ink) {
          disc(ink, 0xe9e2d2, 0, 0, 1.9);
          ring(ink, 0x16181f, 1.78, 0.03);
          // A circle whose radius swells and shrinks with two waves; phase shifts them, so the
          // four blobs differ in form and not just in size.
          const blob = (colour: number, x: number, y: number, size: number, phase: number) => {
            ink.fillStyle = css(colour);
            ink.beginPath();
            for (let step = 0; step < 40; step++) {
              const angle = (step / 40) * Math.PI * 2;
              // The waves repeat two and three times in a full turn, so the end meets the start
              // without a kink. The radius stays within 0.56 and 1.44 times the size: a blob of
              // 0.34 never reaches beyond 0.49.
              const reach =
                size * (1 + 0.28 * Math.sin(angle * 2 + phase) + 0.16 * Math.sin(angle * 3 + phase * 2));
              ink.lineTo(x + Math.sin(angle) * reach, y + Math.cos(angle) * reach);
            }
            ink.fill();
          };
          blob(0xc5331b, -1.05, 0.85, 0.34, 1);
          blob(0x24458f, 1.15, 0.75, 0.3, 2.4);
          blob(0xd3a24a, -1.15, -0.8, 0.3, 4);
          blob(0x16181f, 1.0, -0.95, 0.36, 5.2);
          path(
            ink,
            0x16181f,
            [
              [-1.6, 0.1],
              [-0.9, -0.1],
              [-0.2, 0.25],
              [0.7, -0.15],
              [1.6, 0.1],
            ],
            0.03,
          );
          for (const [x, y] of [
            [-0.25, 1.35],
            [0.2, -1.4],
            [1.55, -0.1],
          ] as const)
            disc(ink, 0x16181f, x, y, 0.07);
        },
      }),
      put(cairn(site), side - 0.95, back + 1, 0.3, 0, 1.1),
      put(mobile(site), -1.6, back + 1.5, 0.25),
      put(bench(site), 0.9, back + 0.75),
      put(island(site), side - 1.3, 0.95),
    ];
  },
};
