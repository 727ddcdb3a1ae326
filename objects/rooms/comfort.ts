/*
 * Furnishes the sitting side of a room: drawComfort builds a rug, a couch, two plants and, unless
 * the room is round, a pair of hangings, and returns them as a list for the caller to add. Couch,
 * plant and game table are built around their own origin with the floor at y 0 and moved
 * afterwards, while the hangings set their own place at the back wall. Geometry and paints come
 * from the shop, which keeps them for disposal. The plants draw on its seeded random numbers, so
 * the order of calls decides their look.
 */
import type { Object3D } from 'three';
import type { Palette } from '../kit/model';
import { cloth, wood } from '../kit/surfaces';
import { around, type Point, type Workshop } from '../kit/workshop';
import type { RoomLook } from './models';

/**
 * Faces +z with the back rest at z -0.36, so one turn about y aims it. The body starts at 0.12 and
 * the feet are 0.13 high, so they sink in 1 cm and leave no gap. The seam at 0.575 lies just above
 * the seat cushions, which end at 0.4 + 0.17 = 0.57.
 */
function sofa(shop: Workshop, { accent, stone, wood: brown, light }: Palette): Object3D {
  const { mesh, block, paint, part, stitches } = shop;
  const cover = paint(accent, { rough: 0.9, surface: cloth });
  const feet = paint(brown, { rough: 0.5, surface: wood });
  return part(
    'Canapé',
    mesh(block(2, 0.3, 0.86, 0.05), cover, [0, 0.12, 0]),
    mesh(block(2, 0.78, 0.24, 0.09), cover, [0, 0.12, -0.36]),
    ...[-1, 1].flatMap((side) => [
      mesh(block(0.22, 0.52, 0.88, 0.08), cover, [side * 0.98, 0.12, 0]),
      mesh(block(0.86, 0.17, 0.66, 0.06), cover, [side * 0.435, 0.4, 0.08]),
      mesh(
        block(0.42, 0.36, 0.13, 0.055),
        paint(side < 0 ? stone : light, { rough: 0.9, surface: cloth }),
        [side * 0.66, 0.55, -0.12],
        [-0.28, side * -0.2, 0],
      ),
      ...[-0.34, 0.34].map((z) => mesh(block(0.07, 0.13, 0.07, 0.01), feet, [side * 0.9, 0, z])),
    ]),
    stitches(
      [
        [-0.84, 0.575, 0.36],
        [-0.2, 0.578, 0.362],
        [0.2, 0.578, 0.362],
        [0.84, 0.575, 0.36],
      ],
      paint(0xfff6e3, { rough: 0.9 }),
      [0, 1, 0],
      0.035,
    ),
  );
}

function plant(
  { mesh, paint, part, turned, tube, ring, THREE, random }: Workshop,
  { accent }: Palette,
): Object3D {
  const pot = paint(0xc2602f, { rough: 0.8 });
  const green = paint(0x2f7d4f, { rough: 0.75, bothSides: true });
  // Moved up so that the leaf reaches from -0.03 to 0.59: a mesh turns about its origin, and the
  // leaf has to tilt from its foot, not from its middle. All eleven meshes share this one
  // geometry.
  const leaf = new THREE.SphereGeometry(0.5, 10, 8).scale(0.2, 0.62, 0.05).translate(0, 0.28, 0);
  return part(
    'Plante',
    mesh(
      turned([
        [0.17, 0],
        [0.24, 0.34],
        [0.25, 0.4],
        [0.2, 0.4],
      ]),
      pot,
    ),
    mesh(ring(0.235, 0.012), paint(accent, { rough: 0.7 }), [0, 0.31, 0], [Math.PI / 2, 0, 0]),
    ...around(11, (angle, index) => {
      const tilt = 0.25 + (index % 3) * 0.28;
      const made = mesh(
        leaf,
        green,
        [Math.sin(angle) * 0.07, 0.45 + random() * 0.35, Math.cos(angle) * 0.07],
        [tilt, angle, 0],
      );
      // Tilts the leaf first and then turns it about the upright axis, so it leans outward in its
      // own direction. In the default order the tilt would come last, and the leaves would all
      // lean towards +z.
      made.rotation.order = 'YXZ';
      return made;
    }),
    mesh(
      tube(
        [
          [0, 0.35, 0],
          [0.02, 0.6, 0],
          [0, 0.9, 0.02],
        ],
        0.02,
      ),
      green,
    ),
  );
}

/** Cards on the table and four stools: a room shown alone is a room where one plays. */
function gameTable(
  { mesh, pole, turned, paint, part, stitches, block }: Workshop,
  palette: Palette,
): Object3D {
  const timber = paint(palette.wood, { rough: 0.5, coat: 0.3, surface: wood });
  const felt = paint(0x19604c, { rough: 0.95, surface: cloth });
  const seat = paint(palette.accent, { rough: 0.9, surface: cloth });
  const paper = paint(0xfff8e8, { rough: 0.7 });
  // Makes 25 points but divides by 24, so the last falls on the first and closes the ring. The
  // angle that `around` offers stops one step short and would leave a gap in the seam.
  const seam = around(25, (_, index): Point => {
    const angle = (index / 24) * Math.PI * 2;
    return [Math.sin(angle) * 0.66, 0.782, Math.cos(angle) * 0.66];
  });
  return part(
    'Table de jeu',
    mesh(pole(0.84, 0.07, 0.84, 56), timber, [0, 0.7, 0]),
    mesh(pole(0.76, 0.008, 0.76, 56), felt, [0, 0.772, 0]),
    mesh(
      turned([
        [0.42, 0],
        [0.38, 0.04],
        [0.09, 0.16],
        [0.08, 0.5],
        [0.3, 0.7],
      ]),
      timber,
    ),
    stitches(seam, paper, [0, 1, 0], 0.06),
    mesh(block(0.15, 0.05, 0.21, 0.01), paper, [-0.12, 0.78, 0]),
    mesh(block(0.15, 0.012, 0.21, 0.004), paper, [0.13, 0.78, 0.02], [0, 0.2, 0]),
    ...around(
      4,
      (angle) => {
        const at = (y: number): Point => [Math.sin(angle) * 1.22, y, Math.cos(angle) * 1.22];
        return [
          mesh(pole(0.25, 0.11, 0.25, 32), seat, at(0.4)),
          mesh(
            turned([
              [0.22, 0],
              [0.2, 0.03],
              [0.05, 0.09],
              [0.05, 0.3],
              [0.21, 0.4],
            ]),
            timber,
            at(0),
          ),
        ];
      },
      Math.PI / 4,
    ).flat(),
  );
}

/** Two hangings beside the middle of the back wall, with the woven lozenge of the house. */
function hangings(
  { mesh, block, paint, stitches, bar, part }: Workshop,
  look: RoomLook,
  palette: Palette,
): Object3D {
  const fabric = paint(palette.accent, { rough: 0.95, surface: cloth });
  const thread = paint(0xfff6e3, { rough: 0.95 });
  const rod = paint(palette.metal, { rough: 0.35, metal: 0.7 });
  const made = part('Tentures');
  for (const side of [-1, 1]) {
    const x = side * look.width * 0.385;
    const y = 1.75;
    const lozenge: Point[] = [
      [x, y - 0.36, 0.05],
      [x + 0.26, y, 0.05],
      [x, y + 0.36, 0.05],
      [x - 0.26, y, 0.05],
      [x, y - 0.36, 0.05],
    ];
    // Pairs each corner with the one before it. Every edge gets stitches of its own, because one
    // curve through all the corners would round them off.
    made.add(
      mesh(block(0.86, 1.15, 0.03, 0.01), fabric, [x, y - 0.575, 0.02]),
      bar(rod, [x - 0.52, y + 0.59, 0.04], [x + 0.52, y + 0.59, 0.04], 0.022),
      ...lozenge.slice(1).map((to, index) => stitches([lozenge[index]!, to], thread, [0, 0, 1], 0.075)),
    );
  }
  made.position.z = -look.depth / 2 + 0.17;
  return made;
}

/** The rug marks the place of the player's own table; everything else keeps to the walls. */
export function drawComfort(shop: Workshop, look: RoomLook, palette: Palette, alone: boolean): Object3D[] {
  const { mesh, pole, paint, stitches, part } = shop;
  const { width, depth, shape } = look;
  const round = shape === 'circle';
  // Stays below the 0.25 of the depth at which the rug's middle lies, so the rug ends inside the
  // room: at depth 6 it reaches 1.41 from z 1.5, to 2.91 of 3.
  const reach = Math.min(1.8, depth * 0.235);
  const thread = paint(0xfff6e3, { rough: 0.95 });
  const circle = (radius: number) =>
    around(33, (_, index): Point => {
      const angle = (index / 32) * Math.PI * 2;
      return [Math.sin(angle) * radius, 0.02, Math.cos(angle) * radius];
    });
  // Smaller discs are thicker, so each shows above the one beneath it: the first colour stays
  // visible from 0.8 to 1 of the reach, where the stitches run at 0.9.
  const rings = [palette.accent, palette.light, palette.wood].map((colour, index) =>
    mesh(
      pole(reach * [1, 0.8, 0.76][index]!, 0.008 + index * 0.004, reach * [1, 0.8, 0.76][index]!, 72),
      paint(colour, { rough: 1, surface: cloth }),
    ),
  );
  const rug = part('Tapis', ...rings, stitches(circle(reach * 0.9), thread, [0, 1, 0], 0.09));
  // Hosts set a table for four as near to the open front as it fits.
  rug.position.set(0, 0, depth * 0.25);
  if (alone) rug.add(gameTable(shop, palette));

  const couch = sofa(shop, palette);
  couch.position.set(-width * (round ? 0.24 : 0.4), 0, -depth * (round ? 0.24 : 0.17));
  couch.rotation.y = round ? 0.75 : Math.PI / 2;
  const plants = [1, -1].map((side) => {
    const made = plant(shop, palette);
    // In a room with corners the left plant stands deeper, behind the couch's end. At depth 6 the
    // couch reaches back to about -2.11 and this plant stands at -2.52.
    made.position.set(
      side * width * (round ? 0.27 : 0.44),
      0,
      -depth * (round ? 0.3 : side > 0 ? 0.3 : 0.42),
    );
    made.scale.setScalar(side > 0 ? 1.35 : 1.05);
    return made;
  });
  return [rug, couch, ...plants, ...(round ? [] : [hangings(shop, look, palette)])];
}
