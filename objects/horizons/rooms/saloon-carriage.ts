/*
 * Builds a railway carriage cut open along its length, standing on its wheels and a piece of
 * track. The room's look gives the walls, windows and vaulted ends, and its outlook paints a dusk
 * landscape from far to near, so that each layer covers the last. The furnish method hangs the
 * remaining strip of roof on the back wall and returns the carpet, four compartments and the
 * chassis. The vault's rise is shared by the end walls and the roof, which keeps their curves
 * alike.
 */
import type { Object3D } from 'three';
import type { Point } from '../../kit/workshop';
import { carpet, inLine, path, put, THREAD } from '../../rooms/furniture';
import type { Site } from '../../rooms/look';
import { air, area, disc, ridge, stars } from '../../rooms/outlook';
import { vault } from '../../rooms/walls';
import type { HorizonRoom } from '../look';

/**
 * Height of the vault above the straight walls. The roof adds its own small growth to this value,
 * so change the rise here and not in the shell.
 */
const RISE = 0.75;

/** Two benches face each other under a window, with a table for the cup between them. */
function compartment({ part, mesh, block, brick, dye, palette, timber, metal, pole, glow }: Site): Object3D {
  const velvet = dye(palette.accent, 0.9);
  // Mapping over -1 and 1 mirrors one bench about the table. The cushions begin 0.46 from the
  // middle and the table ends at 0.28, which leaves 0.18 for knees on either side. The lamp is
  // stacked on the table top at 0.77, the sum of 0.72 and 0.05.
  return part(
    'Banquettes en vis-à-vis',
    ...[-1, 1].flatMap((side) => [
      mesh(brick(0.56, 0.34, 1.1), timber, [side * 0.78, 0, 0.58]),
      mesh(block(0.6, 0.16, 1.12, 0.05), velvet, [side * 0.76, 0.34, 0.58]),
      mesh(block(0.16, 0.92, 1.12, 0.05), velvet, [side * 1.02, 0.4, 0.58]),
      mesh(brick(0.2, 0.07, 1.16), timber, [side * 1.02, 1.31, 0.58]),
      mesh(block(0.12, 0.18, 0.8, 0.04), dye(0xfff6e3, 0.95), [side * 0.92, 1.06, 0.58]),
    ]),
    mesh(brick(0.56, 0.05, 0.75), timber, [0, 0.72, 0.38]),
    mesh(pole(0.03, 0.72, 0.03, 6), metal, [0, 0, 0.5]),
    mesh(pole(0.06, 0.03, 0.05, 10), metal, [0, 0.77, 0.2]),
    mesh(pole(0.012, 0.24, 0.012, 5), metal, [0, 0.79, 0.2]),
    mesh(pole(0.12, 0.15, 0.07, 12), glow, [0, 0.98, 0.2]),
  );
}

/** What is left of the roof when one opens a carriage like a toy box. */
function roof(site: Site): Object3D[] {
  const { mesh, THREE, look, palette, dye, paint, brick, timber, metal } = site;
  const half = look.depth / 2;
  // Bends a flat sheet into part of an ellipse by moving its eight rows of points. The argument
  // grow sets the shell outside the vault, and to is the angle in radians where it stops.
  const shell = (grow: number, to: number) => {
    const sheet = new THREE.PlaneGeometry(look.width + 0.12, 1, 1, 7);
    const { position } = sheet.attributes;
    for (let at = 0; at < position!.count; at++) {
      // Shifting y by 0.5 turns the sheet's range of -0.5 to 0.5 into 0 to 1. It has to be read
      // before setY overwrites it. With grow 0.04 and to 0.95, the first row lies at the wall's
      // height and z -0.2; the last is about 0.64 higher at z 0.9, and the rest of the room stays
      // open to the sky.
      const angle = (position!.getY(at) + 0.5) * to;
      position!.setY(at, look.height + Math.sin(angle) * (RISE + grow));
      position!.setZ(at, half - 0.16 - Math.cos(angle) * (half + grow));
    }
    // The points have moved, so the flat sheet's normals no longer fit, and light would fall on
    // the curve as if it were a plane.
    sheet.computeVertexNormals();
    return sheet;
  };
  // Width, height and colour repeat after 3, 2 and 5 cases, so no two of the nine are alike: the
  // full pattern returns only after 30. Case 4, for example, is 0.63 wide, 0.24 high and takes the
  // last colour. The widest is 0.76, less than the spacing of 1.14. They rest at 2.2, the top of
  // the rack.
  const cases = inLine(9, 1.14, (x, index) =>
    mesh(
      brick(0.5 + (index % 3) * 0.13, 0.24 + (index % 2) * 0.08, 0.32),
      dye([0x8c4a26, 0xc98b5a, 0x24458f, 0x6a1f27, 0x3f6f5a][index % 5]!, 0.8),
      [x, 2.2, 0.24],
    ),
  );
  // Six posts with the windows' own spacing of 1.98 fall halfway between the five windows, so the
  // two spacings must stay equal.
  return [
    mesh(shell(0.04, 0.95), paint(0x1d3370, { rough: 0.7, bothSides: true })),
    mesh(brick(look.width - 0.4, 0.03, 0.42), metal, [0, 2.17, 0.22]),
    mesh(brick(look.width - 0.4, 0.05, 0.03), metal, [0, 2.27, 0.42]),
    ...cases,
    ...inLine(6, 1.98, (x) => mesh(brick(0.09, look.height, 0.05), timber, [x, 0, 0.03])),
    // The livery, seen from the platform.
    mesh(brick(look.width, 0.9, 0.04), dye(palette.accent, 0.5), [0, 0, -0.2]),
  ];
}

/** Wheels, buffers and a piece of the line to stand on. */
function chassis({ part, mesh, pole, brick, dye, look, metal, timber, palette }: Site): Object3D {
  const iron = dye(0x2a2f3c, 0.6, 0.3);
  const red = dye(0xb3301f, 0.6);
  // The level where wheels meet rails. Wheel centres are one radius of 0.4 above it, rails 0.09
  // thick start 0.09 below it, and sleepers 0.12 thick start at 0.21 below, so changing this
  // number moves the running gear and track together.
  const low = -1.06;
  // Each wheel is three discs laid on their side. The smaller the disc, the thicker it is, so
  // tyre, red centre and hub step outwards and all three can be seen.
  const wheel = (x: number, z: number) => [
    mesh(pole(0.4, 0.1, 0.4, 20), iron, [x, low + 0.4, z], [Math.PI / 2, 0, 0]),
    mesh(pole(0.3, 0.12, 0.3, 16), red, [x, low + 0.4, z], [Math.PI / 2, 0, 0]),
    mesh(pole(0.08, 0.16, 0.08, 8), metal, [x, low + 0.4, z], [Math.PI / 2, 0, 0]),
  ];
  // Outside the floor's edge, so that they are seen on any ground.
  const side = look.depth / 2 + 0.05;
  // Parts hang below the floor at 0. For the buffers, way is the end of the carriage: the turn by
  // -way * pi / 2 lays the rod along x pointing outwards, and the plate sits 0.4 further out, at
  // the tip of the rod.
  return part(
    'Châssis et rails',
    mesh(brick(look.width, 0.2, 0.06), dye(palette.accent, 0.5), [0, -0.24, look.depth / 2 + 0.01]),
    mesh(brick(look.width, 0.035, 0.07), metal, [0, -0.1, look.depth / 2 + 0.02]),
    mesh(brick(look.width - 1.4, 0.24, look.depth - 1), iron, [0, -0.48, 0]),
    ...[-4.2, -3.1, 3.1, 4.2].flatMap((x) => [...wheel(x, side), ...wheel(x, -side)]),
    ...[-3.65, 3.65].map((x) => mesh(brick(2, 0.16, 0.08), iron, [x, low + 0.45, side + 0.1])),
    ...[-1, 1].flatMap((way) =>
      [-1.1, 1.1].flatMap((z) => [
        mesh(
          pole(0.08, 0.4, 0.08, 8),
          iron,
          [way * (look.width / 2), -0.36, z],
          [0, 0, (-way * Math.PI) / 2],
        ),
        mesh(
          pole(0.22, 0.06, 0.22, 14),
          metal,
          [way * (look.width / 2 + 0.4), -0.36, z],
          [0, 0, (-way * Math.PI) / 2],
        ),
      ]),
    ),
    ...[-side, side].map((z) => mesh(brick(look.width + 1.6, 0.09, 0.1), metal, [0, low - 0.09, z])),
    ...inLine(17, 0.76, (x) => mesh(brick(0.3, 0.12, look.depth + 0.5), timber, [x, low - 0.21, 0])),
  );
}

/**
 * Roof and chassis follow width and depth from look, but the spacing of windows, posts, luggage
 * and benches is fixed and has to be fitted again if the carriage grows.
 */
export const saloonCarriage: HorizonRoom = {
  kind: 'interior',
  number: 12,
  name: 'Wagon-Salon de la Ligne Bleue',
  description: 'Les paysages défilent, les gares aussi, et personne ne descend avant la revanche.',
  style: 'Classique',
  complexity: '50% Voyage',
  materials: ['Acajou verni', 'Velours bleu', 'Laiton poli'],
  palette: { wood: 0x6b2f1f, accent: 0x24458f, metal: 0xe2b562, stone: 0x8a4a30, light: 0xffdc98 },
  look: {
    floor: 'herringbone',
    width: 11.4,
    depth: 5.2,
    height: 2.55,
    walls: 'plaster',
    back: { windows: inLine(5, 1.98, (x) => ({ x, y: 0.85, width: 1.45, height: 1.05, panes: [1, 1] })) },
    sides: {
      top: vault(RISE),
      roofed: true,
      windows: [
        { x: 0, y: 0.03, width: 0.95, height: 2.15, panes: [1, 2] },
        ...[-1.45, 1.45].map((x) => ({
          x,
          y: 0.95,
          width: 0.85,
          height: 1,
          panes: [1, 1] as [number, number],
        })),
      ],
    },
    lamps: 'lanterns',
    sky: 'dusk',
    outlook(ink, random) {
      air(ink, 0x3a4a94, 0xffa45c, 0.9);
      stars(ink, 60, random, 2.6);
      disc(ink, 0xfff1d2, 1.9, 1.35, 0.3);
      ridge(ink, 0x7a4a7c, 1.2, 1.85, 1.3, random);
      ridge(ink, 0x4a3468, 1, 1.5, 0.9, random);
      // A viaduct that the line has just crossed.
      area(ink, 0xc98b5a, [
        [-4.6, 0.9],
        [-4.6, 1.38],
        [-1.2, 1.38],
        [-1.2, 0.9],
      ]);
      // The arches are not holes: they are painted over the viaduct in the colour of the nearer
      // ridge, a disc for the curve and a rectangle below it. Seven at a step of 0.48 reach from
      // -4.52 to -1.3, inside the viaduct's -4.6 to -1.2, with piers 0.14 wide.
      for (let arch = 0; arch < 7; arch++) {
        const x = -4.35 + arch * 0.48;
        disc(ink, 0x4a3468, x, 1.12, 0.17);
        area(ink, 0x4a3468, [
          [x - 0.17, 0.9],
          [x - 0.17, 1.12],
          [x + 0.17, 1.12],
          [x + 0.17, 0.9],
        ]);
      }
      // The dark foreground comes after the viaduct, whose feet at 0.9 vanish behind its edge.
      area(ink, 0x33284a, [
        [-6, 0],
        [-6, 0.98],
        [-2, 0.92],
        [1, 1],
        [6, 0.92],
        [6, 0],
      ]);
      // Six telegraph poles, from -5.6 to 4.3. The wire of each pole ends at x + 1.98, the loop's
      // step, so it meets the crossbar of the next; a new step needs the same change in the wire.
      for (let x = -5.6; x < 6; x += 1.98) {
        path(
          ink,
          0x1d1830,
          [
            [x, 0.9],
            [x, 1.8],
          ],
          0.045,
        );
        path(
          ink,
          0x1d1830,
          [
            [x - 0.16, 1.7],
            [x + 0.16, 1.7],
          ],
          0.035,
        );
        path(
          ink,
          0x1d1830,
          [
            [x, 1.7],
            [x + 0.99, 1.6],
            [x + 1.98, 1.7],
          ],
          0.012,
        );
      }
      for (let light = 0; light < 26; light++)
        disc(ink, 0xffd27a, (random() - 0.5) * 11, 0.93 + random() * 0.1, 0.022);
    },
    furnish(site) {
      const { back, walls, palette, rounded } = site;
      walls.back.add(...roof(site));
      // The slanting stretches climb 0.6 over a width of 0.6, which gives the 45 degrees of a
      // network map.
      const stops: Point[] = [
        [-4.4, -0.55, 0],
        [-3.1, -0.55, 0],
        [-2.5, 0.05, 0],
        [-1.2, 0.05, 0],
        [1.2, 0.05, 0],
        [2.5, 0.05, 0],
        [3.1, 0.65, 0],
        [4.4, 0.65, 0],
      ];
      // Painting is flat, so the third coordinate, zero throughout, is dropped. The same list
      // draws the line and its stations, which keeps a station on each bend.
      const line = stops.map(([x, y]): [number, number] => [x, y]);
      return [
        carpet(site, 'Tapis de la Ligne Bleue', {
          ...{ width: 10, depth: 2.45, pixels: 2048, outline: rounded(10, 2.45, 0.05) },
          // The ground reaches 1.3 to either side although the carpet ends at 1.225, so no bare
          // strip shows at the rounded outline. The frames repeat their first point to close
          // themselves.
          paint(ink) {
            area(ink, 0x1a2f6e, [
              [-5, -1.3],
              [5, -1.3],
              [5, 1.3],
              [-5, 1.3],
            ]);
            path(
              ink,
              palette.metal,
              [
                [-4.9, -1.13],
                [4.9, -1.13],
                [4.9, 1.13],
                [-4.9, 1.13],
                [-4.9, -1.13],
              ],
              0.06,
            );
            path(
              ink,
              THREAD,
              [
                [-4.8, -1.03],
                [4.8, -1.03],
                [4.8, 1.03],
                [-4.8, 1.03],
                [-4.8, -1.03],
              ],
              0.02,
              0.09,
            );
            // The network: one line is ours, the others only cross it.
            path(
              ink,
              0xb3301f,
              [
                [-3.6, 0.95],
                [-2.5, 0.05],
                [-1.6, -0.85],
                [2.8, -0.85],
                [4.4, -0.3],
              ],
              0.07,
            );
            path(
              ink,
              0x2f8f7a,
              [
                [-4.4, 0.45],
                [-1.2, 0.45],
                [0, 0.8],
                [1.8, 0.8],
                [3.1, -0.5],
              ],
              0.07,
            );
            // Our line is painted last and lies over the other two. The red one bends at -2.5,
            // 0.05, exactly on the third stop, so that station reads as an interchange.
            path(ink, 0x7fa4ea, line, 0.13);
            for (const [x, y] of line) {
              // A dark disc of 0.15 under a light one of 0.115 leaves a ring 0.035 wide. Both are
              // wider than the line of 0.13, so the stations cover its joints.
              disc(ink, 0x16205a, x, y, 0.15);
              disc(ink, THREAD, x, y, 0.115);
            }
          },
        }),
        ...[-4.25, -2.1, 2.1, 4.25].map((x) => put(compartment(site), x * 0.99, back + 0.01)),
        chassis(site),
      ];
    },
  },
};
