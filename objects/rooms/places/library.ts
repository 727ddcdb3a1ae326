/*
 * Furnishes a two-storey library around a fireplace and exports it as one RoomModel. Its furnish
 * callback works in two ways: bookcases and the gallery are added straight to the wall objects,
 * while the carpet, hearth and loose furniture come back in the returned array. Builders returning
 * a list of meshes are shifted with moved, and those returning a single object are placed with
 * put. The heights of shelves, gallery and chimney depend on one another, so they need changing
 * together.
 */
import type { Object3D } from 'three';
import { bookcase, carpet, flames, inLine, path, put } from '../furniture';
import type { RoomModel, Site } from '../look';
import { area } from '../outlook';
import { moved } from '../walls';

/**
 * Shared by the shelved books and the loose piles, so a new colour shows up in both.
 */
const COLOURS = [0x8f2a24, 0x2f5a4a, 0x24458f, 0xc98b3c, 0x5a3420, 0xf3dcb0, 0xa8431f];

/** Books above, books beside, and just enough wall left for a fire. */
function fireplace(site: Site): Object3D[] {
  // Pieces stack by height: the jambs end at 1.1 where the lintel starts, and the wooden shelf
  // ends at 1.37 where the panel above begins. That panel is look.height - 1.4 tall, so in a room
  // 4 high it stops at 3.97, just under the ceiling.
  const { mesh, brick, dye, ember, timber, look } = site;
  const stone = dye(0xe8d5b0, 0.8);
  return [
    mesh(brick(1.2, 0.95, 0.03), dye(0x1a1210, 1), [0, 0.1, 0.03]),
    ...[-1, 1].map((side) => mesh(brick(0.34, 1.1, 0.42), stone, [side * 0.78, 0, 0.21])),
    mesh(brick(2, 0.2, 0.5), stone, [0, 1.1, 0.25]),
    mesh(brick(2.2, 0.07, 0.6), timber, [0, 1.3, 0.3]),
    mesh(brick(2.1, 0.08, 0.85), stone, [0, 0, 0.42]),
    mesh(brick(0.8, 0.14, 0.16), timber, [0, 0.1, 0.25]),
    ...flames(site, ember, 0.65, [0, 0.2, 0.25]),
    mesh(brick(1.9, look.height - 1.4, 0.05), timber, [0, 1.37, 0.03]),
  ];
}

function gallery({ mesh, brick, timber, metal }: Site, length: number, y: number): Object3D[] {
  // Posts stand on the deck, 0.08 above y, and are 0.7 tall, which brings them to the handrail at
  // y + 0.78. Rounding down keeps their number within the length: 9.05 gives 32 posts covering
  // 8.96.
  return [
    mesh(brick(length, 0.08, 0.75), timber, [0, y, 0.38]),
    mesh(brick(length, 0.05, 0.06), timber, [0, y + 0.78, 0.72]),
    ...inLine(Math.floor(length / 0.28), 0.28, (x) =>
      mesh(brick(0.025, 0.7, 0.025), metal, [x, y + 0.08, 0.72]),
    ),
  ];
}

function ladder({ part, mesh, bar, timber, brick }: Site): Object3D {
  // The rungs follow the slope of the side rails by hand. The rails go back 0.85 over a height of
  // 2.25, so a rise of 0.28 needs a step back of about 0.106. Change the rails and both rung
  // formulas need working out again.
  return part(
    'Échelle de bibliothèque',
    ...[-0.24, 0.24].map((x) => bar(timber, [x, 0, 0.95], [x, 2.25, 0.1], 0.035)),
    ...Array.from({ length: 7 }, (_, index) =>
      mesh(brick(0.48, 0.04, 0.09), timber, [0, 0.27 + index * 0.28, 0.85 - index * 0.106]),
    ),
  );
}

function readingChair(site: Site): Object3D {
  const { part, mesh, block, dye, palette, timber, brick, pole, glow, metal } = site;
  const cover = dye(palette.accent, 0.9);
  // The standing lamp and the open book belong to the same object as the chair, so they move and
  // turn with it.
  return part(
    'Bergère de lecture',
    mesh(block(0.86, 0.3, 0.84, 0.06), cover, [0, 0.16, 0]),
    mesh(block(0.64, 0.16, 0.62, 0.06), cover, [0, 0.44, 0.06]),
    mesh(block(0.84, 0.95, 0.2, 0.08), cover, [0, 0.44, -0.34]),
    ...[-1, 1].flatMap((side) => [
      mesh(block(0.17, 0.5, 0.78, 0.06), cover, [side * 0.42, 0.2, 0.02]),
      mesh(block(0.14, 0.62, 0.34, 0.06), cover, [side * 0.41, 0.72, -0.2]),
      ...[-0.32, 0.32].map((z) => mesh(brick(0.07, 0.18, 0.07), timber, [side * 0.34, 0, z])),
    ]),
    mesh(pole(0.17, 0.03, 0.15, 14), metal, [0.78, 0, -0.2]),
    mesh(pole(0.018, 1.6, 0.018, 6), metal, [0.78, 0, -0.2]),
    mesh(pole(0.25, 0.28, 0.13, 16), glow, [0.78, 1.5, -0.2]),
    mesh(block(0.32, 0.05, 0.24, 0.01), dye(0x24458f), [0.02, 0.6, 0.1], [0, 0.4, 0]),
  );
}

function globe({ part, mesh, ball, ring, pole, timber, metal, dye }: Site): Object3D {
  // The patches of land are flattened balls centred inside the sea's radius of 0.43, so part of
  // each stays buried and the rest stands out as a cap.
  return part(
    'Mappemonde',
    mesh(pole(0.36, 0.07, 0.32, 14), timber),
    mesh(pole(0.06, 0.5, 0.06, 8), timber, [0, 0.05, 0]),
    mesh(ball(0.43, 20), dye(0x5c8fa8, 0.5), [0, 1.02, 0]),
    ...(
      [
        [0.3, 1.2, 0.2, 0.2],
        [-0.12, 1.02, 0.33, 0.2],
        [0.2, 0.85, 0.28, 0.15],
        [-0.3, 1.2, 0.1, 0.17],
      ] as const
    ).map(([x, y, z, size]) =>
      mesh(ball(size, 8).scale(1, 0.85, 1), dye(0xd9b877, 0.7), [x * 0.93, y, z * 0.93]),
    ),
    mesh(ring(0.5, 0.03), timber, [0, 1.02, 0], [Math.PI / 2, 0, 0]),
    mesh(ring(0.47, 0.018), metal, [0, 1.02, 0], [0, 0.4, 0]),
  );
}

/** Left standing since Sunday: white thinks it wins. */
function chessTable({ part, mesh, brick, block, pole, ball, timber, dye }: Site): Object3D {
  const light = dye(0xf0dcb4, 0.6);
  const dark = dye(0x4a2818, 0.6);
  const cell = 0.085;
  // Turns a square's column and line, 0 to 7, into an offset from the middle of the board. Column
  // 0 gives -3.5 * 0.085, about -0.3. Squares and pieces both use it, so they stay aligned.
  const at = (column: number, line: number): [number, number] => [(column - 3.5) * cell, (line - 3.5) * cell];
  return part(
    'Table d’échecs',
    mesh(block(0.9, 0.05, 0.9, 0.015), timber, [0, 0.66, 0]),
    mesh(pole(0.09, 0.64, 0.06, 10), timber, [0, 0.03, 0]),
    mesh(pole(0.3, 0.05, 0.26, 16), timber),
    mesh(brick(cell * 8, 0.012, cell * 8), light, [0, 0.71, 0]),
    ...Array.from({ length: 32 }, (_, index) => {
      const line = Math.floor(index / 4);
      const [x, z] = at((index % 4) * 2 + (line % 2), line);
      return mesh(brick(cell, 0.004, cell), dark, [x, 0.722, z]);
    }),
    ...(
      [
        [0, 0, 0],
        [3, 0, 1],
        [6, 1, 0],
        [2, 2, 0],
        [4, 3, 0],
        [3, 4, 2],
        [5, 5, 2],
        [1, 6, 2],
        [4, 7, 3],
        [7, 7, 2],
      ] as const
    ).flatMap(([column, line, kind]) => {
      // The kind packs two choices into one number: 2 and 3 are dark, 1 and 3 are tall. So 3 is a
      // tall dark piece and 0 a short light one.
      const [x, z] = at(column, line);
      const side = kind > 1 ? dark : light;
      const tall = kind % 2 ? 0.15 : 0.09;
      return [
        mesh(pole(0.03, tall, 0.012, 7), side, [x, 0.726, z]),
        mesh(ball(0.02, 6), side, [x, 0.735 + tall, z]),
      ];
    }),
    ...[-0.8, 0.8].flatMap((z) => [
      mesh(pole(0.23, 0.1, 0.23, 18), dye(0x2f5a4a, 0.9), [0, 0.4, z]),
      mesh(pole(0.17, 0.4, 0.05, 10), timber, [0, 0, z]),
    ]),
  );
}

/** Whatever did not fit on the shelves. */
function bookPiles({ part, mesh, brick, dye, random }: Site): Object3D {
  // Books are 0.062 thick and stacked every 0.064, which leaves a sliver between them so that
  // covers do not share a plane. A turn of up to 0.35 radians either way keeps the piles untidy.
  return part(
    'Piles de livres',
    ...(
      [
        [0, 0, 8],
        [0.42, 0.12, 5],
        [0.1, 0.5, 3],
      ] as const
    ).flatMap(([x, z, count]) =>
      Array.from({ length: count }, (_, index) =>
        mesh(
          brick(0.3 + random() * 0.06, 0.062, 0.22 + random() * 0.04),
          dye(COLOURS[Math.floor(random() * COLOURS.length)]!, 0.8),
          [x, index * 0.064, z],
          [0, (random() - 0.5) * 0.7, 0],
        ),
      ),
    ),
  );
}

export const library: RoomModel = {
  number: 11,
  name: 'Bibliothèque au Coin du Feu',
  description: "Des rayonnages jusqu'au plafond et ce silence épais que seul un « Tinka ! » peut briser.",
  style: 'Classique',
  complexity: '50% Grand Confort',
  materials: ['Reliures de cuir', 'Noyer ciré', 'Laine rouille'],
  palette: { wood: 0x70401f, accent: 0xa8431f, metal: 0xd8a75a, stone: 0x7d3f24, light: 0xffcb80 },
  floor: 'herringbone',
  width: 9.4,
  depth: 7.2,
  height: 4,
  walls: 'plaster',
  lamps: 'lanterns',
  sky: 'night',
  fire: true,
  furnish(site) {
    const { back, part, walls, look } = site;
    // Low and high make new cases on each call. That matters because a three.js object has one
    // parent: adding the same case to a second wall would take it off the first.
    const low = (width: number) => bookcase(site, { width, height: 2.05, rows: 4, colours: COLOURS });
    const high = (width: number) =>
      bookcase(site, { width, height: look.height - 2.2, rows: 3, colours: COLOURS });
    const long = look.depth - 0.3;
    // Lower cases reach 2.05, the gallery deck starts at 2.07 and is 0.08 thick, and the upper
    // cases stand at its top, 2.15. The cases at ±2.8 are 3.4 wide and leave 2.2 free in the
    // middle, the width of the mantelshelf.
    walls.back.add(
      ...[-2.8, 2.8].flatMap((x) => moved(site, [x, 0, 0], 0, low(3.4))),
      ...moved(site, [0, 2.15, 0], 0, high(look.width - 0.4)),
      ...gallery(site, look.width - 0.35, 2.07),
    );
    for (const wall of [walls.left, walls.right])
      wall.add(...low(long), ...moved(site, [0, 2.15, 0], 0, high(long)));
    const lines = (x: number, y: number, length: number): [number, number][] => [
      [x, y],
      [x + length, y],
    ];
    return [
      carpet(site, 'Tapis-livre', {
        ...{ width: 4.3, depth: 3.1, outline: site.rounded(4.3, 3.1, 0.08) },
        paint(ink) {
          // One half of the open book. The inset applies to the three outer edges but not to the
          // fold at x 0, so both halves meet there: with 0.14 the left page runs from -2.01 to 0.
          // The numbers 2.15 and 1.55 are half the carpet's width and depth and must follow them.
          const page = (half: number, inset: number, colour: number) =>
            area(ink, colour, [
              [half < 0 ? -2.15 + inset : 0, -1.55 + inset],
              [half < 0 ? 0 : 2.15 - inset, -1.55 + inset],
              [half < 0 ? 0 : 2.15 - inset, 1.55 - inset],
              [half < 0 ? -2.15 + inset : 0, 1.55 - inset],
            ]);
          for (const half of [-1, 1]) {
            page(half, 0, 0x8f2a24);
            page(half, 0.1, 0xd9b877);
            page(half, 0.14, 0xf6e6c4);
          }
          for (let row = 0; row < 12; row++)
            for (const x of [-1.85, 0.2]) {
              const y = 1.15 - row * 0.2;
              // Rows 4 and 9 are cut to 1.05, like the ends of paragraphs. Full lines run from
              // -1.85 to -0.2 and from 0.2 to 1.85, mirrored about the fold.
              path(ink, 0xa88a62, lines(x, y, row % 5 === 4 ? 1.05 : 1.65), 0.035);
            }
          // Painted over the start of the first two lines on the left, as a large initial would
          // be.
          area(ink, 0xc5331b, [
            [-1.9, 0.95],
            [-1.45, 0.95],
            [-1.45, 1.38],
            [-1.9, 1.38],
          ]);
          path(
            ink,
            0xb89a6c,
            [
              [0, -1.45],
              [0, 1.45],
            ],
            0.06,
          );
          // The ribbon goes on last so that it lies over the fold and the text, and it runs down
          // to the carpet's edge at -1.55.
          path(
            ink,
            0xc5331b,
            [
              [0.05, 1.5],
              [0.12, 0.2],
              [0.3, -1.55],
            ],
            0.09,
          );
        },
      }),
      part('Cheminée', ...moved(site, [0, 0, back + 0.01], 0, fireplace(site))),
      put(ladder(site), 2.7, back + 0.35),
      put(readingChair(site), -2.15, back + 1.6, 0.65),
      put(globe(site), 3.3, back + 1.7, 0.5),
      put(chessTable(site), 3.4, 0.85, 0.35),
      put(bookPiles(site), -3.75, 0.9, 0.5),
    ];
  },
};
