/*
 * Describes a room given over to indigo cloth: fabric drying under the roof, dye vats, a loom, a
 * sewing bench and a patchwork rug. The builders return pieces around an origin of their own, and
 * furnish sews seams on the side walls before it puts the pieces in place. Two lists of colours
 * tie the cloth together, one for the hung pieces and one shared by the rug and the bench. There
 * is no outlook here, so the windows show the default hills for a night sky.
 */
import type { Object3D } from 'three';
import { carpet, drape, frameOf, inLine, path, put, ring, sofa, THREAD } from '../furniture';
import type { RoomModel, Site } from '../look';
import { area } from '../outlook';

/**
 * The rug picks from these by a remainder of seven, so it needs all seven; the bench takes the
 * first five.
 */
const BLUES = [0x16246a, 0x24459c, 0x4f74c8, 0x93aee6, 0x1d3384, 0x6f90d8, 0x101c50];

/**
 * One colour for each hung cloth, in step with the seven lengths in dryingCloths.
 */
const HUNG = [0x4f74c8, 0xfff6e3, 0x24459c, 0x93aee6, 0xf7b733, 0x3a5cb4, 0xc3d3f2];

/** Cloth fresh from the vat, drying under the roof. */
function dryingCloths(site: Site): Object3D {
  const { part, mesh, bar, timber, brick, dye } = site;
  const white = dye(0x16246a, 0.95);
  return part(
    'Toiles qui sèchent',
    ...[0, 1].map((line) =>
      bar(timber, [-4.5, 2.95 - line * 0.1, line * 0.75], [4.5, 2.95 - line * 0.1, line * 0.75], 0.035),
    ),
    ...inLine(7, 1.22, (x, index) => {
      // The cloths take turns between two poles, the second 0.75 further forward and 0.1 lower, so
      // they overlap without touching.
      const line = index % 2;
      const length = [2.1, 1.5, 2.35, 1.7, 2.2, 1.45, 2.05][index]!;
      const cloth = drape(site, 1, length, HUNG[index]!);
      // Cloth 2 hangs on the first pole: it starts at 2.98, is 2.35 long and ends at 0.63. Its
      // bands are counted from that lower edge and sit at 0.79 and 0.91, so they stay at the hem
      // whatever the length.
      const top = 2.98 - line * 0.1;
      cloth.position.set(x + 0.1, top, line * 0.75 + 0.05);
      return [
        cloth,
        // Resist-dyed bands, sewn before the bath.
        ...[0.16, 0.28].map((up) =>
          mesh(brick(0.99, 0.035, 0.012), white, [x + 0.1, top - length + up, line * 0.75 + 0.093]),
        ),
      ];
    }).flat(),
  );
}

/**
 * The site's ring is called hoop here because ring already names the painter that the rug uses. A
 * vat widens from 0.88 to 1 times its radius, and the hoops widen by the same 0.12, starting from
 * 0.9; so they stand out by 0.02 of the radius at any height. The dye is a thin disc that rises
 * 0.007 above the vat's top, or it would be hidden inside.
 */
function vats({ part, mesh, pole, ring: hoop, timber, dye, metal }: Site): Object3D {
  return part(
    'Cuves à teinture',
    ...(
      [
        [0, 0, 0.5, 0.78],
        [1.02, 0.16, 0.42, 0.62],
        [0.35, 0.95, 0.34, 0.48],
      ] as const
    ).flatMap(([x, z, radius, height], index) => [
      mesh(pole(radius * 0.88, height, radius, 18), timber, [x, 0, z]),
      mesh(pole(radius * 0.92, 0.012, radius * 0.92, 18), dye([0x14226a, 0x24459c, 0x4f74c8][index]!, 0.15), [
        x,
        height - 0.005,
        z,
      ]),
      ...[0.2, 0.82].map((share) =>
        mesh(hoop(radius * (0.9 + share * 0.12), 0.018), metal, [x, height * share, z], [Math.PI / 2, 0, 0]),
      ),
    ]),
    mesh(pole(0.025, 1.5, 0.03, 6), timber, [0.15, 0.3, 0], [0, 0, -0.22]),
  );
}

function sewingBench({ part, mesh, brick, block, timber, dye, pole, palette }: Site): Object3D {
  // The folded cloths are 0.1 thick and start on the seat at 0.34 + 0.09 = 0.43. Every other one
  // is pushed 0.03 aside, so the pile doesn't look like a single block.
  return part(
    'Banc de couture',
    mesh(brick(2.3, 0.09, 0.6), timber, [0, 0.34, 0]),
    ...[-0.95, 0.95].map((x) => mesh(brick(0.1, 0.34, 0.5), timber, [x, 0, 0])),
    ...BLUES.slice(0, 5).map((blue, index) =>
      mesh(block(0.62, 0.1, 0.44, 0.03), dye(blue, 0.95), [
        -0.72 + (index % 2) * 0.03,
        0.43 + index * 0.1,
        0,
      ]),
    ),
    mesh(block(0.5, 0.14, 0.5, 0.05), dye(palette.accent, 0.95), [0.15, 0.43, 0]),
    ...[0.62, 0.78, 0.94].map((x, index) =>
      mesh(pole(0.06, 0.16, 0.06, 10), dye([0xfff6e3, 0xf7b733, 0xc5331b][index]!, 0.9), [x, 0.43, 0.05]),
    ),
  );
}

/** The next rug is a hand's breadth from done. */
function loom({ part, mesh, brick, bar, block, dye }: Site): Object3D {
  const pale = dye(0xc98f56, 0.75);
  const white = dye(0xf3ead6, 0.95);
  // The woven part is six bands, each 0.075 deep and set 0.075 apart, so they join without gaps
  // from z 0.4475 at the front to about 0. The two upright frames stand behind that, at -0.1 and
  // -0.2, where the threads are still bare.
  return part(
    'Métier à tisser',
    ...[-0.78, 0.78].flatMap((x) => [
      mesh(brick(0.09, 1.72, 0.09), pale, [x, 0, -0.42]),
      mesh(brick(0.09, 0.86, 0.09), pale, [x, 0, 0.42]),
      mesh(brick(0.09, 0.1, 0.95), pale, [x, 0.62, 0]),
      bar(pale, [x, 1.66, -0.42], [x, 0.84, 0.42], 0.03),
    ]),
    ...(
      [
        [1.62, -0.42],
        [0.66, -0.42],
        [0.78, 0.44],
      ] as const
    ).map(([y, z]) => bar(pale, [-0.85, y, z], [0.85, y, z], 0.055)),
    ...Array.from({ length: 27 }, (_, index) => {
      // Thread 13 is the middle one. The outer two are at -0.65 and 0.65, within the bands' half
      // width of 0.67.
      const x = (index - 13) * 0.05;
      return mesh(brick(0.01, 0.008, 0.86), white, [x, 0.88, 0], [0.05, 0, 0]);
    }),
    ...[0, 1, 2, 3, 4, 5].map((stripe) =>
      mesh(
        brick(1.34, 0.014, 0.075),
        dye([0x24459c, 0xf3ead6, 0x16246a, 0xf7b733, 0x4f74c8, 0xf3ead6][stripe]!, 0.95),
        [0, 0.885, 0.41 - stripe * 0.075],
      ),
    ),
    ...[-0.1, -0.2].map((z) => mesh(brick(1.42, 0.4, 0.025), pale, [0, 0.74, z])),
    mesh(block(1.1, 0.07, 0.3, 0.02), pale, [0, 0.42, 0.86]),
    ...[-0.42, 0.42].map((x) => mesh(brick(0.06, 0.42, 0.26), pale, [x, 0, 0.86])),
  );
}

/** Sewn by hand, and sat soft by friends. */
function quiltedSofa(site: Site): Object3D {
  const { part, stitches, dye } = site;
  const thread = dye(THREAD, 0.95);
  // A level seam, centred and facing the front; half is half its length. The heights and depths
  // passed in are fixed numbers that match this sofa, so another length or back height means
  // setting the seams anew.
  const seam = (y: number, z: number, half: number) =>
    stitches(
      [
        [-half, y, z],
        [half, y, z],
      ],
      thread,
      [0, 0, 1],
      0.05,
    );
  return part(
    'Canapé cousu',
    ...sofa(site, { length: 2.4, colour: 0x3f63c0, high: 0.8, cushions: [0xf7b733, 0xfff6e3, 0xc5331b] }),
    seam(0.34, 0.435, 1.05),
    seam(0.84, -0.235, 1),
  );
}

export const indigoHouse: RoomModel = {
  number: 13,
  name: 'Maison Indigo',
  description: 'Murs teints à la cuve, coutures blanches et une seule lampe dorée : la soirée de jeu idéale.',
  style: 'Classique',
  complexity: '40% Textile Cousu',
  materials: ['Toile indigo', 'Fil de lin blanc', 'Noyer huilé'],
  palette: { wood: 0x8a5330, accent: 0xf7b733, metal: 0xe0b35a, stone: 0x2a3f8c, light: 0xffd47a },
  floor: 'boards',
  width: 9.6,
  depth: 7.4,
  height: 3.1,
  walls: 'plaster',
  sides: { windows: [{ x: -0.5, y: 0.7, width: 2.6, height: 1.7, panes: [4, 2] }] },
  lamps: 'moon',
  sky: 'night',
  furnish(site) {
    const { back, side, stitches, dye, walls, look } = site;
    // The walls are a quilt.
    const thread = dye(THREAD, 0.95);
    // The seams float 0.02 in front of the wall, or the plaster would swallow them. At 0.42 and
    // 2.72 they pass below and above the window, which reaches from 0.7 to 2.4, and they stop 0.3
    // short of the corners.
    for (const wall of [walls.left, walls.right])
      wall.add(
        ...[0.42, 2.72].map((y) =>
          stitches(
            [
              [-look.depth / 2 + 0.3, y, 0.02],
              [look.depth / 2 - 0.3, y, 0.02],
            ],
            thread,
            [0, 0, 1],
            0.085,
          ),
        ),
      );
    return [
      carpet(site, 'Tapis boro', {
        ...{ width: 3.8, depth: 3.8, outline: site.rounded(3.8, 3.8, 0.08) },
        paint(ink) {
          // The dark ground remains visible as the gaps between the patches and as the border.
          area(ink, 0x101c50, frameOf(3.8, 3.8));
          // Patches of seven blues, each sewn in its own way.
          const cell = 0.72;
          // Five rows of five, counted from the middle. Patch 7 is in column 2 of row 1, so x = 0
          // and y = -0.72. Together they measure 5 * 0.72 = 3.6, which leaves 0.1 of the rug on
          // each side.
          for (let patch = 0; patch < 25; patch++) {
            const x = ((patch % 5) - 2) * cell;
            const y = (Math.floor(patch / 5) - 2) * cell;
            ink.save();
            // The patterns below are drawn around zero, and ring takes no centre at all, so the
            // origin has to move to the patch.
            ink.translate(x, y);
            // Patch 12 is the one in the middle. Steps of three through seven blues keep
            // neighbours apart: the next patch in a row is 3 further on, and the one in the next
            // row 15, which leaves 1.
            area(ink, patch === 12 ? 0xf7b733 : BLUES[(patch * 3) % 7]!, frameOf(cell - 0.04, cell - 0.04));
            // Blue 3 is the palest, and white thread would hardly show on it, so it gets a dark
            // one.
            const light = (patch * 3) % 7 === 3 ? 0x24459c : THREAD;
            // Three ways of sewing: straight rows, rings, or slanted lines that cross. The next
            // patch is one further and the next row five, neither a multiple of three, so
            // neighbours differ in this as well.
            if (patch % 3 === 0)
              for (let line = -2; line <= 2; line++)
                path(
                  ink,
                  light,
                  [
                    [-0.28, line * 0.13],
                    [0.28, line * 0.13],
                  ],
                  0.016,
                  0.06,
                );
            else if (patch % 3 === 1)
              for (const radius of [0.1, 0.2, 0.29]) ring(ink, light, radius, 0.016, 0.05);
            else
              for (const way of [-1, 1])
                for (let line = -1; line <= 1; line++)
                  path(
                    ink,
                    light,
                    [
                      [-0.2 + line * 0.1, -0.24 * way],
                      [0.2 + line * 0.1, 0.24 * way],
                    ],
                    0.016,
                    0.06,
                  );
            // Takes the origin back to the middle of the rug; otherwise every patch would be
            // shifted by all those before it.
            ink.restore();
          }
        },
      }),
      put(dryingCloths(site), 0, back + 0.22),
      put(vats(site), side - 1.85, back + 1.75),
      put(sewingBench(site), -side + 0.45, 0.35, Math.PI / 2),
      put(loom(site), side - 1.15, 0.9, 0.35),
      put(quiltedSofa(site), -2.75, back + 1.7, 0.5),
    ];
  },
};
