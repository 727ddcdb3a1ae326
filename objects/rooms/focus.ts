/*
 * Builds the large piece that gives a room its centre of attention, with one builder for each kind
 * in the FOCUS table. A caller picks the builder by the look's `focus`, passes the shop, the
 * room's shared paints, the palette and the room's height, and gets a loose list of objects still
 * to be placed at a wall. Shared paints are used as they come, so a later change to `glow` shows
 * in the pieces that carry it; other colours are mixed through the shop. Several builders draw on
 * the shop's seeded random numbers, so adding, dropping or reordering a draw changes what is drawn
 * after it.
 */
import type { Material, Object3D } from 'three';
import type { Palette } from '../kit/model';
import { cloth, wood } from '../kit/surfaces';
import { around, type Point, type Workshop } from '../kit/workshop';
import type { RoomLook } from './models';

export interface FocusPaints {
  timber: Material;
  metal: Material;
  wall: Material;
  accent: Material;
  /** Shines while the lamps are on. */
  glow: Material;
}

/** Built against a wall: its back is at z 0, the room is towards +z. */
type Focus = (shop: Workshop, paints: FocusPaints, palette: Palette, height: number) => Object3D[];

/**
 * Spreads seven stretched balls evenly over the width. A flame of `tall` 0.1 is 0.12 high to
 * either side of its middle at y + 0.07, so it reaches from y - 0.05 to y + 0.19 and its foot
 * hides among the logs. The stretch is baked into the geometry, so no two flames can share one.
 */
const flames = ({ mesh, ball, random }: Workshop, glow: Material, width: number, y: number, z: number) =>
  Array.from({ length: 7 }, (_, index) => {
    const tall = 0.1 + random() * 0.13;
    return mesh(ball(0.06, 10).scale(0.8, tall / 0.05, 0.8), glow, [
      (index / 6 - 0.5) * width,
      y + tall * 0.7,
      z + (random() - 0.5) * 0.08,
    ]);
  });

function shelf(
  { mesh, block, brick, paint, random }: Workshop,
  timber: Material,
  colours: number[],
  width: number,
  height: number,
) {
  const parts: Object3D[] = [mesh(block(width, height, 0.04, 0.006), timber, [0, 0, 0.02])];
  // Rounds down, so compartments are never lower than 0.42: a height of 2.5 gives 5 rows, 0.48
  // apart, and 6 boards. The height must be above 0.52, or there would be no row to divide by
  // below.
  const rows = Math.floor((height - 0.1) / 0.42);
  // One paint per colour, shared by the books of this shelf, however many there are.
  const covers = colours.map((colour) => paint(colour, { rough: 0.75 }));
  for (const side of [-1, 1])
    parts.push(mesh(block(0.06, height, 0.34, 0.01), timber, [side * (width / 2 - 0.03), 0, 0.17]));
  for (let row = 0; row <= rows; row++) {
    const y = 0.05 + (row * (height - 0.1)) / rows;
    parts.push(mesh(block(width, 0.045, 0.34, 0.008), timber, [0, y, 0.17]));
    // Fills a row from left to right with no fixed step: x moves on by the thickness just drawn,
    // which is at least 0.035, so the loop ends. The test on `row` keeps books off the topmost
    // board.
    for (let x = -width / 2 + 0.1; row < rows && x < width / 2 - 0.12; ) {
      const thick = 0.035 + random() * 0.045;
      // About one place in eight stays empty. It still takes up its thickness, which leaves a gap
      // as wide as a book.
      if (random() < 0.88) {
        const tall = 0.2 + random() * 0.12;
        parts.push(
          mesh(brick(thick - 0.004, tall, 0.2), covers[Math.floor(random() * covers.length)]!, [
            x + thick / 2,
            y + 0.045,
            0.19,
          ]),
        );
      }
      x += thick;
    }
  }
  return parts;
}

/**
 * Keyed by the look's own type, so a new kind of focus doesn't compile until it has a builder
 * here.
 */
export const FOCUS: Record<RoomLook['focus'], Focus> = {
  fireplace(shop, { timber, wall, metal, glow }, palette, height) {
    const { mesh, block, paint, bar } = shop;
    const stone = paint(palette.light, { rough: 0.8 });
    const soot = paint(0x1a1210, { rough: 1 });
    // The pillars end at 1.15, exactly where the mantel begins. A pole grows upwards from its
    // position, so the quarter turn about x makes the round plate face the room inside its ring.
    return [
      mesh(block(2.1, height - 0.1, 0.3, 0.02), wall),
      mesh(block(1.1, 0.95, 0.02, 0.005), soot, [0, 0.12, 0.3]),
      ...[-1, 1].map((side) => mesh(block(0.3, 1.15, 0.28, 0.03), stone, [side * 0.72, 0, 0.38])),
      mesh(block(2, 0.16, 0.46, 0.03), timber, [0, 1.15, 0.38]),
      mesh(block(1.9, 0.08, 0.62, 0.015), stone, [0, 0, 0.52]),
      ...[-0.2, 0, 0.2].map((x) => bar(timber, [x - 0.2, 0.16, 0.42], [x + 0.2, 0.18, 0.5], 0.045)),
      ...flames(shop, glow, 0.55, 0.16, 0.44),
      mesh(shop.ring(0.34, 0.035), metal, [0, 1.95, 0.33]),
      mesh(
        shop.pole(0.33, 0.02, 0.33, 40),
        paint(palette.accent, { rough: 0.4, coat: 0.5 }),
        [0, 1.95, 0.31],
        [Math.PI / 2, 0, 0],
      ),
    ];
  },

  books(shop, { timber }, { accent, stone, metal, wood: brown }, height) {
    const colours = [accent, stone, metal, brown, 0xfff1d2, 0x8f2a24];
    // A shelf is built around x 0, and grouping its parts lets the side cases move as a whole. The
    // middle one ends at 1.25 and the side ones begin at 1.95 - 0.65 = 1.3, which leaves 5 cm
    // between them.
    const wide = shop.part('', ...shelf(shop, timber, colours, 2.5, height - 0.3));
    const sides = [-1, 1].map((side) => {
      const made = shop.part('', ...shelf(shop, timber, colours, 1.3, height - 0.75));
      made.position.x = side * 1.95;
      return made;
    });
    return [wide, ...sides];
  },

  tree({ mesh, tube, ball, paint, random, pole, ring }, { timber, metal, glow }, { accent }, height) {
    const leaves = [accent, accent, 0x8fbf5a].map((colour) => paint(colour, { rough: 0.95 }));
    // Five times the angle puts each tuft 5/26 of a turn after the last. As 5 and 26 share no
    // factor, all 26 directions still occur once, and the leaf colours, which repeat every three
    // tufts, get scattered. The factor 0.7 flattens the crown towards the wall: no tuft's middle
    // comes nearer than 0.95 - 1.1 * 0.7 = 0.18.
    const crown = around(26, (angle, index) => {
      const reach = 0.25 + random() * 0.85;
      const at: Point = [
        Math.sin(angle * 5) * reach,
        height * 0.66 + random() * 0.95,
        0.95 + Math.cos(angle * 5) * reach * 0.7,
      ];
      return mesh(ball(0.22 + random() * 0.2, 10), leaves[index % 3]!, at);
    });
    const lanterns = around(5, (angle) =>
      mesh(ball(0.07), glow, [Math.sin(angle) * 0.95, height * 0.58, 0.95 + Math.cos(angle) * 0.6]),
    );
    // Heights are shares of the room's height, so the tree grows with it. Trunk and boughs end
    // between 0.72 and 0.75 of it, above the 0.66 where the crown starts, so leaves surround their
    // ends.
    return [
      mesh(
        tube(
          [
            [0, 0, 0.95],
            [0.1, height * 0.25, 0.9],
            [-0.06, height * 0.48, 0.95],
            [0.05, height * 0.75, 0.95],
          ],
          0.15,
        ),
        timber,
      ),
      mesh(
        tube(
          [
            [0, height * 0.4, 0.95],
            [0.45, height * 0.58, 1.05],
            [0.85, height * 0.74, 1],
          ],
          0.07,
        ),
        timber,
      ),
      mesh(
        tube(
          [
            [0, height * 0.42, 0.95],
            [-0.4, height * 0.58, 0.85],
            [-0.8, height * 0.72, 1],
          ],
          0.07,
        ),
        timber,
      ),
      mesh(pole(0.62, 0.26, 0.7, 40), metal, [0, 0, 0.95]),
      mesh(ring(0.7, 0.035), timber, [0, 0.26, 0.95], [Math.PI / 2, 0, 0]),
      ...crown,
      ...lanterns,
    ];
  },

  aquarium({ mesh, block, paint, ball, tube, random }, { timber, metal }, { accent, wood: coral, light }) {
    // This paint lets nothing show through, and the block's front lies at 0.26 + 0.21 = 0.47. Fish
    // and weeds are therefore set at 0.49 and 0.5, on the face of the water; further in they would
    // vanish.
    const water = paint(accent, { rough: 0.1, coat: 1, glow: 0.3 });
    const fish = [0xf7b733, 0xe8672c, light].map((colour) => paint(colour, { rough: 0.4, glow: 0.25 }));
    return [
      mesh(block(3.4, 0.6, 0.6, 0.03), timber, [0, 0, 0.3]),
      mesh(block(3.3, 1.35, 0.42, 0.03), water, [0, 0.6, 0.26]),
      mesh(block(3.4, 0.14, 0.6, 0.03), timber, [0, 1.95, 0.3]),
      ...[-1, 1].map((side) => mesh(block(0.09, 1.35, 0.56, 0.02), metal, [side * 1.66, 0.6, 0.3])),
      ...[-1.2, -0.5, 0.35, 1.15].map((x) =>
        mesh(
          tube(
            [
              [x, 0.6, 0.5],
              [x + 0.08, 0.85, 0.5],
              [x - 0.05, 1.05 + random() * 0.3, 0.5],
            ],
            0.035,
          ),
          paint(coral, { rough: 0.6 }),
        ),
      ),
      ...Array.from({ length: 11 }, (_, index) =>
        mesh(
          ball(0.055, 12).scale(1.5, 0.8, 0.35),
          fish[index % 3]!,
          [(index / 10 - 0.5) * 2.8, 0.95 + random() * 0.8, 0.49],
          [0, 0, random() - 0.5],
        ),
      ),
    ];
  },

  boiler({ mesh, pole, ring, ball, paint, tube }, { metal, timber, glow }, { accent }, height) {
    const copper = paint(accent, { rough: 0.36, metal: 0.75 });
    // Parts overlap to hide their joints: the flattened ball has its middle at the drum's upper
    // edge, 1.65, and the flue starts at 1.85, below the dome's top at 1.96. The flue's length is
    // what remains up to the ceiling, so the room must be higher than 1.85.
    return [
      mesh(pole(0.62, 1.45, 0.62, 40), copper, [0, 0.2, 0.75]),
      mesh(ball(0.62, 30).scale(1, 0.5, 1), copper, [0, 1.65, 0.75]),
      mesh(pole(0.72, 0.2, 0.68, 40), timber, [0, 0, 0.75]),
      ...[0.45, 1, 1.5].map((y) => mesh(ring(0.63, 0.03), metal, [0, y, 0.75], [Math.PI / 2, 0, 0])),
      mesh(pole(0.12, height - 1.85, 0.12), metal, [0, 1.85, 0.75]),
      mesh(ring(0.2, 0.035), metal, [0, 0.75, 1.37]),
      mesh(pole(0.18, 0.04, 0.18), glow, [0, 0.75, 1.34], [Math.PI / 2, 0, 0]),
      ...[-1, 1].flatMap((side) => [
        mesh(
          tube(
            [
              [side * 0.55, 1.2, 0.7],
              [side * 1.2, 1.25, 0.4],
              [side * 1.35, 1.9, 0.22],
              [side * 1.35, height, 0.2],
            ],
            0.055,
          ),
          copper,
        ),
        mesh(
          tube(
            [
              [side * 0.5, 0.5, 0.7],
              [side * 1.4, 0.5, 0.3],
              [side * 2.6, 0.5, 0.2],
            ],
            0.05,
          ),
          metal,
        ),
        mesh(ring(0.13, 0.02), metal, [side * 1.35, 1.6, 0.3]),
      ]),
    ];
  },

  screen({ mesh, slab, rounded, paint, block }, { timber, metal, glow }, { accent, light, stone }) {
    // Each sign is the x and y of its middle, its width and height, and its colour.
    const signs: [number, number, number, number, number][] = [
      [-1.55, 1.5, 0.6, 1.1, accent],
      [-0.75, 1.15, 0.85, 0.6, light],
      [0.35, 1.25, 1.1, 0.85, accent],
      [1.5, 1.4, 0.55, 1.2, 0x4fb6c8],
    ];
    // A slab is made lying down; the quarter turn stands it up with its thickness towards the
    // room. The frame fills z 0.02 to 0.1 and the lit plate 0.09 to 0.12, so the plate stands out
    // 2 cm and leaves a rim 4 cm wide.
    return [
      mesh(block(4.2, 0.5, 0.5, 0.04), timber, [0, 0, 0.3]),
      ...signs.flatMap(([x, y, width, height, colour]) => [
        mesh(
          slab(rounded(width + 0.08, height + 0.08, 0.08), 0.08),
          paint(stone, { rough: 0.6 }),
          [x, y + 0.2, 0.02],
          [Math.PI / 2, 0, 0],
        ),
        mesh(
          slab(rounded(width, height, 0.06), 0.03),
          paint(colour, { glow: 0.5, rough: 0.6 }),
          [x, y + 0.2, 0.09],
          [Math.PI / 2, 0, 0],
        ),
      ]),
      mesh(block(4.2, 0.03, 0.03, 0.01), glow, [0, 0.5, 0.54]),
      mesh(block(0.5, 0.26, 0.3, 0.03), metal, [-1.3, 0.5, 0.3]),
    ];
  },

  stove(shop, { metal, timber, glow, wall }, { metal: iron }, height) {
    const { mesh, pole, paint, block, ring, bar } = shop;
    const cast = paint(iron, { rough: 0.6, metal: 0.3 });
    return [
      mesh(block(1.7, 0.06, 1.2, 0.02), wall, [0, 0, 0.7]),
      mesh(pole(0.36, 0.82, 0.36, 36), cast, [0, 0.2, 0.72]),
      mesh(pole(0.42, 0.06, 0.42, 36), cast, [0, 1.02, 0.72]),
      mesh(pole(0.085, height - 1.05), cast, [0, 1.05, 0.72]),
      mesh(block(0.36, 0.3, 0.04, 0.02), glow, [0, 0.45, 1.07]),
      mesh(ring(0.24, 0.025), metal, [0, 0.6, 1.08]),
      ...[-1, 1].map((side) => bar(cast, [side * 0.22, 0, 0.86], [side * 0.2, 0.22, 0.8], 0.03)),
      ...Array.from({ length: 14 }, (_, index) => {
        // Stacks the logs in rows of 5, 5 and 4. The middle row is shifted by 0.07, nearly half
        // the spacing of 0.155, so its logs lie over the gaps below.
        const row = Math.floor(index / 5);
        return mesh(
          pole(0.075, 0.5),
          timber,
          [1.15 + (index % 5) * 0.155 + (row % 2) * 0.07, 0.08 + row * 0.14, 0.12],
          [Math.PI / 2, 0, 0],
        );
      }),
    ];
  },

  bar(shop, { timber, metal, glow }, { accent, light, stone }, height) {
    const { mesh, block, paint, pole, random, slab, rounded } = shop;
    const glasses = [accent, light, stone, 0xa8431f].map((colour) => paint(colour, { rough: 0.15, coat: 1 }));
    return [
      mesh(block(3.6, height * 0.7, 0.06, 0.01), timber, [0, 0, 0.03]),
      ...[1.2, 1.62, 2.04].flatMap((y) => [
        mesh(block(3.3, 0.04, 0.26, 0.008), timber, [0, y, 0.16]),
        ...Array.from({ length: 16 }, (_, index) => {
          const tall = 0.16 + random() * 0.13;
          // The 4 has to match the number of paints in `glasses`. Sixteen bottles, 0.2 apart, run
          // from -1.5 to 1.5 on a board that is 3.3 wide.
          return mesh(pole(0.038, tall, 0.026), glasses[Math.floor(random() * 4)]!, [
            (index - 7.5) * 0.2,
            y + 0.04,
            0.16,
          ]);
        }),
      ]),
      mesh(block(3.3, 0.025, 0.03, 0.008), glow, [0, 1.17, 0.28]),
      mesh(block(3.4, 1, 0.5, 0.03), timber, [0, 0, 1.05]),
      mesh(
        slab(rounded(3.6, 0.68, 0.08), 0.06, 0.02),
        paint(stone, { rough: 0.25, coat: 0.6 }),
        [0, 1, 1.05],
      ),
      mesh(block(3.4, 0.04, 0.04, 0.015), metal, [0, 0.18, 1.36]),
      ...[-1.2, -0.4, 0.4, 1.2].map((x) =>
        mesh(block(0.62, 0.62, 0.03, 0.02), paint(accent, { rough: 0.8, surface: cloth }), [x, 0.24, 1.3]),
      ),
    ];
  },

  organ({ mesh, pole, block, paint }, { timber, metal }, { accent }) {
    return [
      mesh(block(3.2, 1, 0.55, 0.03), timber, [0, 0, 0.3]),
      mesh(block(1.5, 0.08, 0.34, 0.02), paint(0xfff1d6, { rough: 0.4 }), [0, 0.74, 0.7]),
      mesh(block(1.6, 0.09, 0.42, 0.02), timber, [0, 0.65, 0.7]),
      ...Array.from({ length: 21 }, (_, index) => {
        // The absolute value folds the wave into arches: pipes are shortest near index 5 and 18
        // and tallest near index 12. Even the shortest, about 0.86, rises above the beam that ends
        // at 1.62. The tallest reach about 2.9, whatever the room's height.
        const tall = 0.85 + Math.abs(Math.cos((index / 20) * Math.PI * 1.5 + 0.4)) * 1.05;
        return mesh(pole(0.062, tall, 0.062, 18), metal, [(index - 10) * 0.145, 1, 0.3]);
      }),
      mesh(block(3.2, 0.12, 0.5, 0.03), timber, [0, 1.5, 0.3]),
      mesh(block(0.9, 0.08, 0.36, 0.03), paint(accent, { rough: 0.8, surface: cloth }), [0, 0.46, 1.3]),
      mesh(block(0.8, 0.44, 0.28, 0.02), timber, [0, 0, 1.3]),
    ];
  },

  niche(shop, { timber, metal, glow }, { accent, light, stone }, height) {
    const { THREE, mesh, block, paint, turned, tube, ball } = shop;
    const arch = new THREE.Shape();
    arch.moveTo(-0.75, 0).lineTo(0.75, 0).lineTo(0.75, 1.2);
    // Begins where the last line ended, at (0.75, 1.2), and runs over the top to (-0.75, 1.2);
    // closing the shape adds the left side.
    arch.absarc(0, 1.2, 0.75, 0, Math.PI, false);
    // Extruded directly, since a slab would come out lying down. The bevel reaches 0.02 behind the
    // outline, so placing the arch at z 0.02 puts its back exactly at the wall.
    const shape = new THREE.ExtrudeGeometry(arch, {
      depth: 0.03,
      bevelSize: 0.03,
      bevelThickness: 0.02,
      curveSegments: 24,
    });
    const inner = new THREE.ShapeGeometry(arch, 24).scale(0.9, 0.94, 1);
    // A low room gets its arch lower down: at height 2.5 it starts at 0.5, and from 3.1 upwards it
    // stays at 0.62.
    const low = Math.min(0.62, height * 0.2);
    // The cloth lies at z 0.08, just before the arch's front at 0.07, and is smaller, so the
    // timber shows around it. Blossoms follow the twigs by `share`: at 1 they sit on the tip, at x
    // `lean` and y 1.45.
    return [
      mesh(shape, timber, [0, low, 0.02]),
      mesh(inner, paint(accent, { rough: 0.9, surface: cloth }), [0, low + 0.04, 0.08]),
      mesh(block(2.7, 0.5, 0.46, 0.03), timber, [0, 0, 0.3]),
      ...[-0.88, 0, 0.88].flatMap((x) => [
        mesh(block(0.82, 0.36, 0.02, 0.008), paint(stone, { rough: 0.7, surface: wood }), [x, 0.07, 0.53]),
        mesh(ball(0.022), metal, [x, 0.25, 0.56]),
      ]),
      mesh(
        turned([
          [0.1, 0],
          [0.17, 0.13],
          [0.13, 0.3],
          [0.055, 0.4],
          [0.075, 0.46],
        ]),
        paint(light, { rough: 0.3, coat: 0.6 }),
        [0, 0.5, 0.3],
      ),
      ...[-0.4, 0.05, 0.42].flatMap((lean) => [
        mesh(
          tube(
            [
              [0, 0.9, 0.3],
              [lean * 0.4, 1.2, 0.32],
              [lean, 1.45, 0.34],
            ],
            0.012,
          ),
          timber,
        ),
        ...[0.4, 0.7, 1].map((share) =>
          mesh(ball(0.05, 10), paint(0xf08a6e, { rough: 0.9 }), [lean * share, 0.95 + share * 0.5, 0.34]),
        ),
      ]),
      mesh(ball(0.1), glow, [-1.05, 0.68, 0.3]),
      mesh(shop.pole(0.05, 0.1), metal, [-1.05, 0.5, 0.3]),
    ];
  },
};
