/*
 * Builds a Moroccan courtyard with a fountain, two orange trees, a divan and a tea table, under a
 * painted evening sky. `riad` holds the settings; `outlook` draws the distance and `furnish` lays
 * the carpet and places what the builders return. Circular arrangements come from `around` or an
 * index divided by a count, turned into positions with sine and cosine. Both trees and the palms
 * outside take random values, so the number and order of those draws affect the result.
 */
import type { Object3D } from 'three';
import { around, type Point } from '../../kit/workshop';
import { carpet, foliage, path, pot, put, THREAD } from '../furniture';
import type { RoomModel, Site } from '../look';
import { air, area, disc } from '../outlook';
import { battlements, row } from '../walls';

/**
 * Eight-sided cylinders stack into the basin: the wall ends at 0.5, the rim covers it up to 0.59,
 * and the water lies on that level. The upper bowl has its own water at 1.21, and the spout ends
 * at 1.6, where the six drops hang.
 */
function fountain({ part, mesh, pole, turned, dye, palette, paint, ball }: Site): Object3D {
  const water = paint(0x7fd6d0, { rough: 0.08, metal: 0.3, glow: 0.25 });
  const white = dye(0xf7ead2, 0.6);
  return part(
    'Fontaine',
    mesh(pole(1.28, 0.12, 1.28, 8), white),
    mesh(pole(1.15, 0.5, 1.15, 8), dye(palette.accent, 0.5)),
    mesh(pole(1.22, 0.09, 1.22, 8), white, [0, 0.5, 0]),
    mesh(pole(1.02, 0.015, 1.02, 8), water, [0, 0.59, 0]),
    mesh(
      turned(
        [
          [0.2, 0.5],
          [0.1, 0.75],
          [0.12, 1],
          [0.5, 1.16],
          [0.56, 1.24],
          [0.46, 1.22],
        ],
        12,
      ),
      white,
    ),
    mesh(pole(0.5, 0.01, 0.5, 12), water, [0, 1.21, 0]),
    mesh(pole(0.05, 0.4, 0.025, 8), white, [0, 1.2, 0]),
    ...around(6, (angle) =>
      mesh(ball(0.035, 6), water, [Math.sin(angle) * 0.14, 1.6, Math.cos(angle) * 0.14]),
    ),
    ...around(8, (angle) =>
      mesh(
        pole(0.14, 0.02, 0.14, 4),
        dye(0xf0b63c),
        [Math.sin(angle) * 1.07, 0.3, Math.cos(angle) * 1.07],
        [Math.PI / 2, 0, 0],
      ),
    ).map((tile, index) => {
      // Each tile must face away from the centre, which the shared quarter turn alone can't do.
      // Here the z turn is applied first and the x turn tips the result flat, so the tile's axis
      // points along its own angle. The index has to match the order in which `around` made the
      // tiles.
      tile.rotation.set(Math.PI / 2, 0, -(index / 8) * Math.PI * 2);
      return tile;
    }),
  );
}

function orangeTree(site: Site): Object3D {
  const { part, mesh, pole, ball, dye, palette, random } = site;
  // Every third clump sits close to the trunk at 1.75, with the other two further out at 2.01 and
  // 2.27. This repeats three times around the circle and fills the crown at three levels.
  const crown = around(9, (angle, index): Point => {
    const reach = index % 3 ? 0.42 : 0.12;
    return [Math.sin(angle) * reach, 1.75 + (index % 3) * 0.26, Math.cos(angle) * reach];
  });
  return part(
    'Oranger',
    pot(site, palette.accent, 0.36, 0.56),
    mesh(pole(0.06, 1.3, 0.045, 7), dye(0x7a4a2a), [0, 0.5, 0]),
    ...foliage(site, [0x2f7d4f, 0x3f8f58], crown, 0.4),
    ...Array.from({ length: 17 }, () => {
      // Turn is drawn before height for each orange; swapping the two would change every tree. The
      // 6.3 is slightly over a full circle.
      const [turn, high] = [random() * 6.3, random()];
      // The sine bulges the crown: reach is about 0.37 at the bottom, 0.78 near half height and
      // 0.40 at the top. The oranges thus follow a rounded surface instead of a cylinder.
      const reach = 0.78 * Math.sin(0.5 + high * 2.1);
      return mesh(ball(0.075, 7), dye(0xf28a1e, 0.6), [
        Math.sin(turn) * reach,
        1.45 + high * 0.95,
        Math.cos(turn) * reach,
      ]);
    }),
  );
}

/**
 * The five cushions are 0.5 apart and 0.46 wide, so narrow gaps remain. Three colours repeat by
 * index, and the negative tilt leans them towards the back.
 */
function divan({ part, mesh, block, dye, palette }: Site): Object3D {
  return part(
    'Divan',
    mesh(block(2.6, 0.3, 0.85, 0.03), dye(0xf7ead2, 0.95)),
    mesh(block(2.6, 0.16, 0.85, 0.06), dye(palette.accent, 0.95), [0, 0.3, 0]),
    ...[-1, -0.5, 0, 0.5, 1].map((x, index) =>
      mesh(
        block(0.46, 0.42, 0.15, 0.06),
        dye([0xf0b63c, 0xc5482c, 0x2a3f8c][index % 3]!, 0.95),
        [x, 0.44, -0.27],
        [-0.25, 0, 0],
      ),
    ),
  );
}

/** Mint tea, poured from as high as the hand dares. */
function teaCorner({ part, mesh, ball, pole, turned, tube, dye }: Site): Object3D {
  const thread = dye(THREAD, 0.9);
  const brass = dye(0xe8b04a, 0.45, 0.2);
  // Flattening a ball of 0.36 to 0.6 of its height gives a half height of 0.216, so a centre at
  // 0.22 rests it on the floor. The button at 0.425 is sunk slightly into the top.
  const pouf = (x: number, z: number, colour: number) => [
    mesh(ball(0.36, 18).scale(1, 0.6, 1), dye(colour, 0.85), [x, 0.22, z]),
    mesh(pole(0.1, 0.02, 0.1, 12), thread, [x, 0.425, z]),
  ];
  // The spout is given in table coordinates, not relative to the pot. It starts at 0.54, which is
  // the pot's base at 0.44 plus the height of its widest point, and lies inside the body there.
  // Moving the pot means moving these three points too.
  return part(
    'Plateau à thé',
    mesh(pole(0.58, 0.03, 0.62, 28), brass, [0, 0.4, 0]),
    mesh(pole(0.46, 0.006, 0.46, 28), dye(0xf7d98c, 0.5), [0, 0.43, 0]),
    ...around(3, (angle) =>
      mesh(pole(0.025, 0.42, 0.025, 6), dye(0x5a2f1a), [Math.sin(angle) * 0.32, 0, Math.cos(angle) * 0.32]),
    ),
    mesh(
      turned(
        [
          [0.08, 0],
          [0.15, 0.1],
          [0.13, 0.22],
          [0.05, 0.29],
          [0.001, 0.38],
        ],
        14,
      ),
      brass,
      [0, 0.44, -0.1],
    ),
    mesh(
      tube(
        [
          [0.12, 0.54, -0.1],
          [0.22, 0.56, -0.1],
          [0.27, 0.72, -0.1],
        ],
        0.022,
        6,
      ),
      brass,
    ),
    ...(
      [
        [-0.3, 0.1, 0x2f8f6a],
        [-0.12, 0.3, 0xc5331b],
        [0.14, 0.28, 0x24458f],
        [0.34, 0.12, 0xf0b63c],
      ] as const
    ).map(([x, z, colour]) => mesh(pole(0.035, 0.1, 0.045, 8), dye(colour, 0.3), [x, 0.44, z])),
    ...pouf(-0.95, -0.35, 0xc5482c),
    ...pouf(0.62, 0.9, 0x2a3f8c),
    ...pouf(-0.5, 1, 0xf0b63c),
  );
}

export const riad: RoomModel = {
  number: 9,
  name: 'Patio du Riad aux Orangers',
  description:
    'Les zelliges gardent la fraîcheur, les lanternes percées sèment des étoiles sur les murs roses.',
  style: 'Classique',
  complexity: '60% Artisanal Riche',
  materials: ['Zelliges émaillés', 'Tadelakt rose', 'Cèdre ajouré'],
  palette: { wood: 0x8a4a2a, accent: 0x1f7d75, metal: 0xd9a24e, stone: 0xc9785a, light: 0xffd590 },
  floor: 'tiles',
  width: 9.6,
  depth: 7.6,
  height: 3.1,
  walls: 'plaster',
  back: {
    top: battlements(11, 0.42),
    windows: row(3, 2.5, { y: 0.03, width: 1.6, height: 2.65, round: 'arch', panes: [1, 1] }),
  },
  sides: {
    top: battlements(9, 0.42),
    windows: row(3, 2.2, { y: 0.9, width: 0.7, height: 1.6, round: 'arch', panes: [3, 5] }),
  },
  lamps: 'lanterns',
  sky: 'dusk',
  // The ground is painted last so that it hides the feet of the palms, which start at 0.
  outlook(ink, random) {
    air(ink, 0x5a4a9c, 0xffb45c, 0.4);
    disc(ink, 0xfff1d2, 0.1, 1.15, 0.5);
    for (const x of [-3, -2.1, 2.2, 2.9, -0.75]) {
      const high = 1.5 + random() * 0.5;
      path(
        ink,
        0x4a2a3c,
        [
          [x, 0],
          [x + 0.12, high],
        ],
        0.09,
      );
      // Nine leaves divided by 8 fan from one side to the other, ends included. Each rises to a
      // middle point, then drops 0.21 to its tip.
      for (let leaf = 0; leaf < 9; leaf++) {
        const turn = (leaf / 8) * Math.PI;
        path(
          ink,
          0x2c4a3c,
          [
            [x + 0.12, high],
            [x + 0.12 + Math.cos(turn) * 0.34, high + Math.sin(turn) * 0.2 + 0.05],
            [x + 0.12 + Math.cos(turn) * 0.55, high + Math.sin(turn) * 0.2 - 0.16],
          ],
          0.07,
        );
      }
    }
    area(ink, 0x8a4436, [
      [-6, 0],
      [-6, 0.7],
      [-2, 0.55],
      [2, 0.65],
      [6, 0.5],
      [6, 0],
    ]);
  },
  furnish(site) {
    const { back, side, palette, THREE } = site;
    // Sixteen points alternate between tip and notch, making an eight-pointed star. The ratio
    // 0.765 is that of two equal squares laid over each other at 45 degrees.
    const star = (reach: number) =>
      around(16, (angle, index): [number, number] => {
        const far = reach * (index % 2 ? 0.765 : 1);
        return [Math.sin(angle) * far, Math.cos(angle) * far];
      });
    // Repeats the first point because `path` strokes a line, which would otherwise lack its last
    // side.
    const closed = (reach: number) => [...star(reach), star(reach)[0]!];
    return [
      carpet(site, 'Étoile de zelliges', {
        ...{
          width: 4.2,
          outline: new THREE.Shape().setFromPoints(star(2.1).map(([x, y]) => new THREE.Vector2(x, y))),
        },
        paint(ink) {
          // Colours and reaches are paired by position and shrink inwards, so each star leaves a
          // band of the one before. A seventh colour without a matching reach would pass the
          // compiler because of the `!` and produce NaN points.
          for (const [index, colour] of [
            palette.metal,
            0xf7ead2,
            0xc5482c,
            0xf7ead2,
            0x2a3f8c,
            palette.metal,
          ].entries())
            area(ink, colour, star([2.1, 1.98, 1.84, 1.3, 1.22, 0.62][index]!));
          path(ink, THREAD, closed(1.6), 0.022, 0.09);
          for (let ray = 0; ray < 8; ray++) {
            // These angles are those of the star's tips, where the band between 1.22 and 0.62 is
            // widest.
            const angle = (ray / 8) * Math.PI * 2;
            disc(ink, 0xf0b63c, Math.sin(angle) * 0.92, Math.cos(angle) * 0.92, 0.11);
          }
          area(ink, 0xf7ead2, star(0.5));
        },
      }),
      put(fountain(site), 0, back + 1.75),
      put(orangeTree(site), side - 0.85, back + 0.95, 0, 0, 1.1),
      put(orangeTree(site), -side + 0.85, back + 0.85, 1, 0, 1),
      put(divan(site), -side + 0.5, -0.55, Math.PI / 2),
      put(teaCorner(site), side - 1.05, 0.85, 0.2),
    ];
  },
};
