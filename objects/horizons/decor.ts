/*
 * Builds a single piece of decoration for a room out of simple meshes. drawDecor is the way in: it
 * mixes five paints from the palette, picks a builder by category and shape, and wraps the meshes
 * in one part together with the room the piece needs. Builders take their tools from the workshop
 * and return a flat list of meshes. Floor pieces rise from y = 0, while hanging ones spread above
 * and below their nail with z pointing away from the wall. Many measures are fixed and others
 * follow `size`, so a new size can shift how the parts meet.
 */
import type { Material, Object3D } from 'three';
import { css } from '../kit/canvas';
import type { Piece } from '../kit/furnishing';
import type { Palette } from '../kit/model';
import { cloth, dimples, matting, wood } from '../kit/surfaces';
import { around, type Point, type Workshop } from '../kit/workshop';
import type { DecorCategory, DecorLook } from './models';

/**
 * One set is made for a piece and shared by its meshes, so changing a material here changes every
 * mesh that wears it.
 */
interface Paints {
  timber: Material;
  metal: Material;
  accent: Material;
  body: Material;
  glow: Material;
}

/** Built on the floor, or around the nail it hangs from; `size` is its height. */
type Decor = (shop: Workshop, paints: Paints, palette: Palette, size: number) => Object3D[];

/**
 * A ball flattened to 12% of its width and lifted by 0.48 of its length. The origin thus sits just
 * inside the lower tip, and a rotation swings the leaf from its stem.
 */
const leafShape = ({ THREE }: Workshop, length: number, width: number) =>
  new THREE.SphereGeometry(0.5, 12, 10).scale(width, length, width * 0.12).translate(0, length * 0.48, 0);

/**
 * Scatters four small balls around each end, at most 0.045 away along an axis.
 */
const petals = ({ mesh, ball, random }: Workshop, material: Material, ends: Point[]) =>
  ends.flatMap(([x, y, z]) =>
    Array.from({ length: 4 }, () =>
      mesh(ball(0.018 + random() * 0.016, 9), material, [
        x + (random() - 0.5) * 0.09,
        y + (random() - 0.5) * 0.09,
        z + (random() - 0.5) * 0.09,
      ]),
    ),
  );

/**
 * The profile climbs the outside, crosses the rim and comes down inside to 0.84 of the height,
 * where it closes as the soil. Stems have to start below that level: with a height of 0.34 the
 * soil is at about 0.286, and the stems begin at 0.28.
 */
const pot = (
  { mesh, turned, ring }: Workshop,
  body: Material,
  band: Material,
  radius: number,
  height: number,
) => [
  mesh(
    turned([
      [radius * 0.68, 0],
      [radius * 0.94, height * 0.7],
      [radius, height],
      [radius * 0.9, height],
      [radius * 0.8, height * 0.86],
      [0.001, height * 0.84],
    ]),
    body,
  ),
  mesh(ring(radius * 0.965, 0.012), band, [0, height * 0.8, 0], [Math.PI / 2, 0, 0]),
];

/**
 * The place in the list is the `shape` of the look, and drawDecor also ties special paints to
 * shape 1. Reordering the builders would therefore change existing models and their surfaces.
 */
const PLANTS: Decor[] = [
  (shop, { body, metal, accent, timber }, _palette, size) => {
    const { mesh, tube, random } = shop;
    const leaf = leafShape(shop, 0.34, 0.22);
    return [
      ...pot(shop, body, metal, 0.23, 0.34),
      mesh(
        tube(
          [
            [0, 0.28, 0],
            [0.05, size * 0.45, 0.02],
            [-0.03, size * 0.75, 0],
          ],
          0.022,
        ),
        timber,
      ),
      ...Array.from({ length: 24 }, (_, index) => {
        // 2.4 radians is close to the golden angle, so successive leaves don't line up above one
        // another.
        const angle = index * 2.4;
        // Leaves climb from 0.4 towards size - 0.22, which needs a size above 0.62.
        const high = 0.4 + (index / 24) * (size - 0.62);
        const made = mesh(
          leaf,
          accent,
          [Math.sin(angle) * 0.05, high, Math.cos(angle) * 0.05],
          [0.62 + random() * 0.5, angle, 0],
        );
        // With this order the leaf is tilted first and then turned around the stem. The default
        // order would tilt it along a fixed axis of the room, whatever side it is on.
        made.rotation.order = 'YXZ';
        return made;
      }),
    ];
  },
  (shop, { body, metal, accent, timber }, _palette, size) => {
    const { mesh, tube, THREE } = shop;
    const frond = new THREE.SphereGeometry(0.5, 8, 6).scale(0.085, 0.36, 0.014).translate(0, 0.16, 0);
    // Same point as the top of the trunk below; the two must move together or the fronds come
    // loose.
    const crown: Point = [0.12, size * 0.62, 0];
    const fronds = around(9, (angle, index) => {
      const reach = 0.52 + (index % 2) * 0.1;
      // Follows a frond from the crown (0) to its tip (1). The sine peaks at a share of about 0.63
      // and then falls, which makes the arch. For a size of 1.6 the frond is about 0.35 above the
      // crown there and 0.15 at the tip.
      const along = (share: number): Point => [
        crown[0] + Math.sin(angle) * reach * share,
        crown[1] + Math.sin(share * 2.5) * size * 0.26 - share * 0.1,
        Math.cos(angle) * reach * share,
      ];
      return [
        mesh(tube([along(0), along(0.35), along(0.7), along(1)], 0.008), accent),
        ...[0.25, 0.4, 0.55, 0.7, 0.85].flatMap((share) =>
          [-1, 1].map((side) => {
            // A pair of leaflets at each share, turned 0.95 radians to either side of the frond's
            // own direction.
            const made = mesh(frond, accent, along(share), [1.15, angle + side * 0.95, 0]);
            made.rotation.order = 'YXZ';
            return made;
          }),
        ),
      ];
    });
    return [
      ...pot(shop, body, metal, 0.25, 0.34),
      mesh(
        tube(
          [
            [0, 0.28, 0],
            [0.02, size * 0.3, 0],
            [0.12, size * 0.62, 0],
          ],
          0.045,
        ),
        timber,
      ),
      ...fronds.flat(),
    ];
  },
  (shop, { body, metal, accent, glow }, _palette, size) => {
    const { mesh, tube, ball, stitches, paint } = shop;
    const thread = paint(0xfff6e3, { rough: 0.9 });
    // Leaves the trunk sideways, then bends upwards. The ball that closes the arm sits at the last
    // point, side * 0.27 and y + 0.34, so those numbers occur twice.
    const arm = (side: number, y: number): Point[] => [
      [0, y, 0],
      [side * 0.2, y + 0.02, 0],
      [side * 0.27, y + 0.12, 0],
      [side * 0.27, y + 0.34, 0],
    ];
    // The trunk stops at size - 0.12 and a ball of the same radius, 0.115, rounds it off just
    // below `size`. The threads run at 0.118 from the axis, a little outside the skin, so they
    // aren't swallowed by it.
    return [
      ...pot(shop, body, metal, 0.21, 0.28),
      mesh(
        tube(
          [
            [0, 0.2, 0],
            [0, size * 0.5, 0],
            [0, size - 0.12, 0],
          ],
          0.115,
          16,
        ),
        accent,
      ),
      mesh(ball(0.115), accent, [0, size - 0.12, 0]),
      ...[
        [1, size * 0.42],
        [-1, size * 0.52],
      ].flatMap(([side, y]) => [
        mesh(tube(arm(side!, y!), 0.065, 14), accent),
        mesh(ball(0.065), accent, [side! * 0.27, y! + 0.34, 0]),
      ]),
      ...[-0.5, 0.1, 0.7].map((turn) =>
        stitches(
          [0.32, size * 0.5, size - 0.14].map(
            (y): Point => [Math.sin(turn) * 0.118, y, Math.cos(turn) * 0.118],
          ),
          thread,
          [Math.sin(turn), 0, Math.cos(turn)],
          0.03,
        ),
      ),
      mesh(ball(0.045), glow, [0.03, size + 0.01, 0.03]),
    ];
  },
];

/**
 * Poles stand on their position. The first shade starts at size - 0.3 and is 0.28 high, so its
 * rings sit at size - 0.3 and size - 0.02 with the shade's own two radii, 0.23 and 0.13. In the
 * second lamp the globes are centred one radius below their listed height, which is therefore
 * their top, and the stems end inside them. In the third the two bars meet in the ball at 0.62 of
 * the height.
 */
const FLOOR_LAMPS: Decor[] = [
  ({ mesh, turned, pole, ring }, { metal, timber, glow, body }, _palette, size) => [
    mesh(
      turned([
        [0.17, 0],
        [0.17, 0.025],
        [0.05, 0.06],
        [0.016, 0.14],
        [0.026, 0.45],
        [0.013, 0.5],
        [0.013, size - 0.2],
      ]),
      metal,
    ),
    mesh(pole(0.23, 0.28, 0.13, 44), glow, [0, size - 0.3, 0]),
    mesh(ring(0.23, 0.009), timber, [0, size - 0.3, 0], [Math.PI / 2, 0, 0]),
    mesh(ring(0.13, 0.009), timber, [0, size - 0.02, 0], [Math.PI / 2, 0, 0]),
    mesh(pole(0.02, 0.05), body, [0, size - 0.02, 0]),
  ],
  ({ mesh, tube, ball, pole }, { timber, glow, metal }, _palette, size) => [
    mesh(pole(0.2, 0.04, 0.18, 40), metal),
    ...(
      [
        [0.3, size * 0.98, 0.15],
        [-0.22, size * 0.76, 0.12],
        [0.12, size * 0.52, 0.095],
      ] as const
    ).flatMap(([x, y, radius], index) => [
      mesh(
        tube(
          [
            [0, 0.03, 0],
            [-x * 0.35, y * 0.5, index * 0.03],
            [x * 0.5, y - 0.03, 0],
            [x, y - radius, 0],
          ],
          0.012,
        ),
        timber,
      ),
      mesh(ball(radius, 28), glow, [x, y - radius, 0]),
    ]),
  ],
  ({ mesh, bar, pole, ball, turned }, { accent, timber, glow, metal }, _palette, size) => [
    mesh(pole(0.18, 0.05, 0.16, 40), timber),
    bar(accent, [0, 0.05, 0], [-0.14, size * 0.62, 0], 0.016),
    bar(accent, [-0.14, size * 0.62, 0], [0.42, size * 0.95, 0], 0.014),
    mesh(ball(0.032), metal, [-0.14, size * 0.62, 0]),
    mesh(
      turned([
        [0.16, 0],
        [0.13, 0.09],
        [0.05, 0.16],
        [0.03, 0.2],
      ]),
      accent,
      [0.5, size * 0.82, 0],
      [0, 0, 0.4],
    ),
    mesh(ball(0.075), glow, [0.505, size * 0.83, 0]),
  ],
];

/**
 * The fan of the first uses one angle three times, for the sine, the cosine and the turn, in steps
 * of 0.36 radians; they must agree for the blades to spread from one point. In the second the
 * glowing body starts at -0.34 of the size and is 0.42 high, so it ends at 0.08, exactly where the
 * cap begins. Its poles have six sides.
 */
const SCONCES: Decor[] = [
  ({ mesh, ball, pole }, { body, metal, glow }, _palette, size) => [
    ...[-2, -1, 0, 1, 2].map((index) =>
      mesh(
        ball(0.5, 18).scale(0.1, size * 0.95, 0.12),
        body,
        [Math.sin(index * 0.36) * 0.1, Math.cos(index * 0.36) * 0.06, 0.05],
        [0.12, 0, -index * 0.36],
      ),
    ),
    mesh(pole(0.035, 0.05), metal, [0, -size * 0.48, 0.05]),
    mesh(ball(0.055), glow, [0, -size * 0.02, 0.14]),
  ],
  ({ mesh, pole, tube, ring, block }, { metal, body, glow }, _palette, size) => [
    mesh(block(0.1, 0.26, 0.02, 0.008), metal, [0, 0, 0.01]),
    mesh(
      tube(
        [
          [0, 0.2, 0.02],
          [0, 0.26, 0.12],
          [0, 0.2, 0.19],
        ],
        0.009,
      ),
      metal,
    ),
    mesh(pole(0.075, size * 0.42, 0.09, 6), glow, [0, -size * 0.34, 0.19]),
    mesh(pole(0.11, 0.08, 0.02, 6), metal, [0, size * 0.08, 0.19]),
    mesh(pole(0.09, 0.025, 0.08, 6), body, [0, -size * 0.38, 0.19]),
    mesh(ring(0.02, 0.005), metal, [0, size * 0.27, 0.19]),
  ],
];

/**
 * Blocks stand on their position: the first cabinet runs from 0.2 to size - 0.04, and its top
 * begins 0.005 lower so that no slit shows. Its doors are 0.385 wide on a pitch of 0.41. Knobs sit
 * right on even doors and left on odd ones, so two neighbours open as a pair. The second piece is
 * solid on the left and has open shelves on the right at fixed heights. A bottle there can reach
 * almost 1.0, which `size` should exceed.
 */
const SIDEBOARDS: Decor[] = [
  ({ mesh, block, ball, bar, paint, slab, rounded }, { timber, metal, accent, body }, { light }, size) => [
    mesh(block(1.7, size - 0.24, 0.44, 0.018), timber, [0, 0.2, 0]),
    mesh(block(1.8, 0.045, 0.5, 0.015), timber, [0, size - 0.045, 0]),
    ...[-0.615, -0.205, 0.205, 0.615].flatMap((x, index) => [
      mesh(block(0.385, size - 0.34, 0.02, 0.008), paint(light, { rough: 0.6 }), [x, 0.25, 0.222]),
      mesh(
        slab(rounded(0.2, 0.2, 0.01), 0.014, 0.003),
        index % 2 ? accent : body,
        [x, size * 0.5 + 0.05, 0.23],
        [Math.PI / 2, Math.PI / 4, 0],
      ),
      mesh(ball(0.014), metal, [x + (index % 2 ? -0.15 : 0.15), size * 0.5 + 0.05, 0.245]),
    ]),
    ...[-1, 1].flatMap((side) =>
      [-0.14, 0.14].map((z) => bar(timber, [side * 0.78, 0, z * 1.2], [side * 0.7, 0.21, z], 0.014, 0.024)),
    ),
  ],
  ({ mesh, block, ball, pole, paint, random }, { timber, metal, accent, body }, { light }, size) => {
    // Three paints for all twelve bottles; a random number picks one for each.
    const bottles = [light, 0xa8431f, 0x2f7d4f].map((colour) => paint(colour, { rough: 0.12, coat: 1 }));
    return [
      mesh(block(0.62, size, 0.46, 0.03), accent, [-0.33, 0, 0]),
      mesh(block(0.05, size, 0.46, 0.012), timber, [0.02, 0, -0.02]),
      mesh(block(0.6, size, 0.09, 0.03), accent, [0.34, 0, -0.18]),
      ...[0.06, 0.4, 0.72].flatMap((y) => [
        mesh(block(0.58, 0.03, 0.3, 0.006), timber, [0.33, y, 0]),
        ...[0.14, 0.26, 0.38, 0.5].map((x) =>
          mesh(pole(0.034, 0.15 + random() * 0.1, 0.022), bottles[Math.floor(random() * 3)]!, [
            x,
            y + 0.03,
            0,
          ]),
        ),
      ]),
      ...[0, size - 0.06].flatMap((y) =>
        [-0.64, -0.02].flatMap((x) => [mesh(block(0.08, 0.07, 0.48, 0.014), metal, [x, y, 0])]),
      ),
      ...[0.28, 0.7].map((y) => mesh(block(0.64, 0.045, 0.475, 0.008), body, [-0.33, y * size, 0])),
      mesh(ball(0.028), metal, [-0.33, size * 0.5, 0.24]),
    ];
  },
];

/**
 * In the second vase the ring radii, 0.172 and 0.187, are matched by hand to the bulge of the
 * profile at 0.36 and 0.62 of the height. Whoever changes the profile has to fit them again.
 */
const VASES: Decor[] = [
  (shop, { body, timber, accent, metal }, _palette, size) => {
    const { mesh, turned, tube, ring } = shop;
    // Tips of the twigs: x and z are fixed measures, y is a share of the size.
    const ends = (
      [
        [-0.26, 1, 0.04],
        [0.2, 0.94, -0.06],
        [0.04, 0.78, 0.12],
        [-0.1, 0.7, -0.1],
        [0.32, 0.74, 0.08],
      ] as const
    ).map(([x, y, z]): Point => [x, y * size, z]);
    // Twigs start at 0.36, inside the neck that ends at 0.43, so their lower ends stay hidden. A
    // second round of petals sits further down, at 0.6 of the spread and 0.84 of the height.
    return [
      mesh(
        turned([
          [0.075, 0],
          [0.15, 0.12],
          [0.13, 0.26],
          [0.045, 0.38],
          [0.062, 0.43],
        ]),
        body,
      ),
      mesh(ring(0.148, 0.007), metal, [0, 0.14, 0], [Math.PI / 2, 0, 0]),
      ...ends.map(([x, y, z]) =>
        mesh(
          tube(
            [
              [0, 0.36, 0],
              [x * 0.2, y * 0.62, z * 0.3],
              [x, y, z],
            ],
            0.007,
          ),
          timber,
        ),
      ),
      ...petals(shop, accent, ends),
      ...petals(
        shop,
        accent,
        ends.map(([x, y, z]): Point => [x * 0.6, y * 0.84, z * 0.6]),
      ),
    ];
  },
  ({ mesh, turned, tube, ring, pole }, { body, accent, metal }, _palette, size) => [
    mesh(
      turned([
        [0.05, 0.02],
        [0.12, size * 0.2],
        [0.2, size * 0.5],
        [0.15, size * 0.72],
        [0.062, size * 0.85],
        [0.085, size],
      ]),
      body,
    ),
    mesh(pole(0.12, 0.03, 0.1, 30), metal),
    ...[0.36, 0.62].map((share) =>
      mesh(ring(share < 0.5 ? 0.172 : 0.187, 0.009), accent, [0, size * share, 0], [Math.PI / 2, 0, 0]),
    ),
    ...[-1, 1].map((side) =>
      mesh(
        tube(
          [
            [side * 0.075, size * 0.93, 0],
            [side * 0.2, size * 0.92, 0],
            [side * 0.22, size * 0.78, 0],
            [side * 0.15, size * 0.68, 0],
          ],
          0.016,
        ),
        body,
      ),
    ),
  ],
  ({ mesh, turned, paint, slab, rounded }, { timber }, { accent, metal, stone }, size) => [
    mesh(slab(rounded(0.62, 0.28, 0.12), 0.03), timber),
    ...[accent, metal, stone].map((colour, index) => {
      // The index picks height and width, and the middle one has the full size. Half widths of
      // 0.085, 0.07 and 0.1 fit the spacing of 0.19 without touching.
      const tall = size * [0.72, 1, 0.6][index]!;
      const wide = [0.085, 0.07, 0.1][index]!;
      const glass = paint(colour, { rough: 0.08, coat: 1 });
      return mesh(
        turned([
          [wide * 0.7, 0],
          [wide, tall * 0.25],
          [wide * 0.8, tall * 0.5],
          [0.02, tall * 0.72],
          [0.03, tall - 0.03],
        ]),
        glass,
        [(index - 1) * 0.19, 0.03, 0],
      );
    }),
  ],
];

const books: Decor = (
  { mesh, block, paint, turned, ring, random },
  { timber },
  { accent, metal, stone, light },
  size,
) => {
  const pages = paint(0xfff1d6, { rough: 0.95 });
  const count = 7;
  // Keeps 0.05 for the board and 0.11 for the cup. A size of 0.58 leaves 0.42, or 0.06 a book, and
  // the pile ends at 0.47, which is size - 0.11, where the cup stands.
  const thick = (size - 0.16) / count;
  return [
    mesh(block(0.46, 0.05, 0.34, 0.012), timber),
    ...Array.from({ length: count }, (_, index) => {
      const colour = [accent, stone, light, metal][index % 4]!;
      // Up to 0.35 radians either way. Cover and pages get the same turn, or the pages would stick
      // out of their book.
      const turn: Point = [0, (random() - 0.5) * 0.7, 0];
      const wide = 0.34 - random() * 0.06;
      const y = 0.05 + index * thick;
      // The pages are slightly deeper than the cover and moved 0.01 along x. On a book that lies
      // straight they show by 0.003 on three sides, while the fourth stays closed as the spine.
      return [
        mesh(
          block(wide, thick - 0.003, 0.24, 0.006),
          paint(colour, { rough: 0.8, surface: cloth }),
          [0, y, 0],
          turn,
        ),
        mesh(block(wide - 0.014, thick * 0.68, 0.246, 0.003), pages, [0.01, y + thick * 0.15, 0], turn),
      ];
    }).flat(),
    mesh(
      turned([
        [0.025, 0],
        [0.045, 0.03],
        [0.048, 0.08],
      ]),
      paint(0xfff8e8, { rough: 0.3, coat: 0.6, bothSides: true }),
      [0.03, size - 0.11, 0],
    ),
    mesh(ring(0.024, 0.006), paint(0xfff8e8, { rough: 0.3, coat: 0.6 }), [0.092, size - 0.07, 0]),
  ];
};

/** A painted sheet in its frame, hung by the middle. */
function framed(
  shop: Workshop,
  frame: Material,
  height: number,
  draw: (ink: CanvasRenderingContext2D) => void,
) {
  const { THREE, mesh, paint, picture, rounded } = shop;
  const width = height * 0.74;
  const border = rounded(width, height, 0.012);
  // The hole leaves a moulding 0.075 wide. The sheet is 0.14 smaller than the frame instead of
  // 0.15, so its edges tuck in behind the wood.
  border.holes.push(rounded(width - 0.15, height - 0.15, 0.006));
  // The negative offset cancels the bevel's size, which keeps the outline at the given width and
  // height. The bevel also adds 0.014 behind the shape; placed at z = 0.014, the back of the frame
  // touches the wall.
  const moulding = new THREE.ExtrudeGeometry(border, {
    depth: 0.03,
    bevelSize: 0.012,
    bevelThickness: 0.014,
    bevelOffset: -0.012,
  });
  const map = picture(1024, (ink, size) => {
    // Artwork is drawn in 300 by 420 and squeezed into a square picture; the sheet, of nearly the
    // same proportions, stretches it back.
    ink.scale(size / 300, size / 420);
    draw(ink);
  });
  return [
    mesh(moulding, frame, [0, 0, 0.014]),
    mesh(
      new THREE.PlaneGeometry(width - 0.14, height - 0.14),
      paint(0xffffff, { map, rough: 0.9, print: true }),
      [0, 0, 0.02],
    ),
  ];
}

const FRAMES: Decor[] = [
  (shop, { timber }, { accent, metal, stone }, size) =>
    framed(shop, timber, size, (ink) => {
      // Shapes cover what was painted before them, so their order is the order of depth: the neck
      // comes before the head that overlaps it.
      const shape = (colour: string, path: string) => {
        ink.fillStyle = colour;
        ink.fill(new Path2D(path));
      };
      ink.fillStyle = '#1f2f73';
      ink.fillRect(0, 0, 300, 420);
      // The arc ends 0.1 beside its start, because an arc between two identical points draws
      // nothing. The other circles use the same trick.
      shape(css(stone), 'M150 60A130 130 0 1 0 150.1 60Z');
      shape(css(accent), 'M10 420Q14 300 150 296Q286 300 290 420Z');
      shape(css(accent), 'M96 150Q30 60 120 66Q150 76 150 110Q150 76 180 66Q270 60 204 150Z');
      shape('#6f3820', 'M124 250H176V320Q150 340 124 320Z');
      shape('#8b4a2b', 'M98 150H202V220Q196 286 150 288Q104 286 98 220Z');
      shape(css(metal), 'M88 196Q86 122 150 118Q214 122 212 196Q150 148 88 196Z');
      shape('#1a1430', 'M128 208A7 7 0 1 0 128.1 208ZM172 208A7 7 0 1 0 172.1 208Z');
      shape('#c5331b', 'M134 252Q150 266 166 252Q150 258 134 252Z');
      shape(css(metal), 'M92 234A12 12 0 1 0 92.1 234ZM208 234A12 12 0 1 0 208.1 234Z');
      ink.strokeStyle = css(metal);
      ink.lineWidth = 12;
      ink.stroke(new Path2D('M92 304A58 50 0 0 0 208 304'));
    }),
  (shop, { timber }, { accent, metal, stone, light }, size) =>
    framed(shop, timber, size, (ink) => {
      const shape = (colour: string, path: string) => {
        ink.fillStyle = colour;
        ink.fill(new Path2D(path));
      };
      shape(css(light), 'M0 0H300V420H0Z');
      shape(css(accent), 'M150 70A90 90 0 1 0 150.1 70Z');
      shape(css(metal), 'M150 100A60 60 0 1 0 150.1 100Z');
      shape('#2f4a8f', 'M0 240 70 170 130 230 200 150 300 250V320H0Z');
      shape(css(stone), 'M40 330 110 226H190L260 330Z');
      shape('#fff8e8', 'M118 240H144V270H108ZM156 240H182L192 270H156Z');
      shape(css(accent), 'M86 290H214L224 306H76Z');
      shape('#17204a', 'M0 330H300V420H0Z');
      // The shapes before left the fill dark, like the band the words stand on, so the colour is
      // set again.
      ink.fillStyle = css(light);
      ink.textAlign = 'center';
      ink.font = '700 34px sans-serif';
      ink.fillText('LIGNE BLEUE', 150, 385);
    }),
];

const carpet: Decor = (shop, { accent }, { stone, metal, wood: border, light }, size) => {
  const { THREE, mesh, paint, picture, slab, rounded } = shop;
  const depth = size * 0.68;
  const map = picture(2048, (ink, side) => {
    // 720 by 490 has the proportions of the carpet, whose depth is 0.68 of its length. The signs
    // thus come out undistorted although the picture is square.
    ink.scale(side / 720, side / 490);
    const woven = (colour: number, inset: number) => {
      ink.fillStyle = css(colour);
      ink.fillRect(inset, inset, 720 - inset * 2, 490 - inset * 2);
    };
    woven(border, 0);
    woven(metal, 26);
    woven(stone, 32);
    ink.lineWidth = 4.4;
    ink.lineCap = ink.lineJoin = 'round';
    const signs = [
      'M25 5 45 25 25 45 5 25ZM25 22v6',
      'M8 16 25 30 42 16M8 30 25 44 42 30',
      'M12 12 38 38M38 12 12 38',
    ].map((path) => new Path2D(path));
    for (let column = 0; column < 11; column++) {
      for (let row = 0; row < 7; row++) {
        ink.save();
        ink.translate(50 + column * 57, 50 + row * 57);
        // The same remainder picks sign and colour: the first sign is always in the strong fixed
        // yellow, the other two in the light colour at 0.6.
        ink.strokeStyle = css((column + row) % 3 ? light : 0xf7b733, (column + row) % 3 ? 0.6 : 1);
        ink.stroke(signs[(column + row) % 3]!);
        ink.restore();
      }
    }
  });
  const fringe = paint(light, { rough: 1 });
  // A plane stands upright when made, so it is laid flat here. It is then placed at 0.0155, a hair
  // above the slab's 0.014, to keep the two surfaces from flickering through each other.
  const pile = new THREE.PlaneGeometry(size, depth).rotateX(-Math.PI / 2);
  // Dividing by 39 spreads the 40 threads of a side from edge to edge. A thread is 0.11 long and
  // centred 0.05 outside the carpet, so 0.005 of it stays underneath.
  return [
    mesh(slab(rounded(size, depth, 0.02), 0.014, 0.004), accent),
    mesh(pile, paint(0xffffff, { map, rough: 1 }), [0, 0.0155, 0]),
    ...[-1, 1].flatMap((side) =>
      Array.from({ length: 40 }, (_, index) =>
        mesh(new THREE.BoxGeometry(0.11, 0.006, 0.012), fringe, [
          side * (size / 2 + 0.05),
          0.006,
          (index / 39 - 0.5) * depth * 0.98,
        ]),
      ),
    ),
  ];
};

const curtains: Decor = (
  { THREE, mesh, bar, ball, ring },
  { body, accent, timber, metal },
  _palette,
  size,
) => {
  // The nail is at 0, with 0.44 of the height above it and 0.56 below. Only the height follows
  // `size`; the width is fixed.
  const [top, bottom] = [size * 0.44, -size * 0.56];
  // Bends a flat sheet into one half of the pair, and `side` mirrors it. Mirroring reverses the
  // triangles of one half, so the paint has to show both sides.
  const drape = (side: number) => {
    const cloth = new THREE.PlaneGeometry(1, 1, 72, 24);
    const { position } = cloth.attributes;
    for (let index = 0; index < position!.count; index++) {
      // Both run from 0 to 1: `across` from the outer edge to the inner one, `down` from the rod
      // to the hem.
      const across = position!.getX(index) + 0.5;
      const down = 0.5 - position!.getY(index);
      // Held back by its cord at two thirds of the height.
      const gathered = 1 - 0.52 * Math.exp(-(((down - 0.62) / 0.2) ** 2)) - 0.12 * down;
      // The outer edge stays at 1.18 while the inner one follows `gathered`. At the top that is
      // nearly 1, which puts the edge at 0.12; at 0.62 of the way down it is about 0.41, which
      // draws the edge back to 0.75. The sine makes seven folds that deepen from 0.025 to 0.046,
      // less than the 0.09 to the wall.
      position!.setXYZ(
        index,
        side * (1.18 - across * 1.06 * gathered),
        top + (bottom - top) * down,
        0.09 + Math.sin(across * 44) * 0.042 * (0.6 + down * 0.5),
      );
    }
    // The normals still belong to the flat sheet; without this the folds would catch no light.
    cloth.computeVertexNormals();
    return cloth;
  };
  // The metal ring sits at the same 0.62 where the cloth is narrowest, so the two numbers must
  // change together. The balls along the top are 0.21 wide and about 0.19 apart, and so form a
  // closed edge.
  return [
    ...[-1, 1].flatMap((side) => [
      mesh(drape(side), body),
      mesh(ring(0.17, 0.022), metal, [side * 0.95, top + (bottom - top) * 0.62, 0.09], [Math.PI / 2, 0, 0]),
      mesh(ball(0.055), metal, [side * 1.36, top + 0.05, 0.09]),
    ]),
    bar(timber, [-1.34, top + 0.05, 0.09], [1.34, top + 0.05, 0.09], 0.026),
    ...Array.from({ length: 13 }, (_, index) =>
      mesh(ball(0.105, 16).scale(1, 1.5, 0.5), accent, [(index / 12 - 0.5) * 2.3, top - 0.06, 0.13]),
    ),
  ];
};

/**
 * Books, carpet and curtains have a single builder, so 0 is their one valid shape.
 */
const DECOR: Record<DecorCategory, Decor[]> = {
  plant: PLANTS,
  floorlamp: FLOOR_LAMPS,
  sconces: SCONCES,
  sideboard: SIDEBOARDS,
  vase: VASES,
  books: [books],
  frame: FRAMES,
  carpet: [carpet],
  curtains: [curtains],
};

/**
 * Decides what drawDecor reports: a reach for these, a stand for most others.
 */
const HANGING = new Set<DecorCategory>(['sconces', 'frame', 'curtains']);

export function drawDecor(
  shop: Workshop,
  category: DecorCategory,
  { shape, size }: DecorLook,
  palette: Palette,
): Piece {
  const { paint, part } = shop;
  const plant = category === 'plant' || category === 'vase';
  const soft = category === 'curtains' || category === 'carpet';
  // Later spreads win, which is how cloth replaces the roughness and coat set before it; a
  // condition that fails spreads nothing. Accent and body show both sides because thin shells such
  // as pots, lamp shades and curtains can be seen from within.
  const paints: Paints = {
    timber: paint(palette.wood, { rough: 0.5, coat: 0.25, surface: wood }),
    metal: paint(palette.metal, category === 'plant' ? { rough: 0.8 } : { rough: 0.32, metal: 0.75 }),
    accent: paint(palette.accent, {
      rough: plant ? 0.75 : 0.55,
      ...(soft && { surface: cloth, rough: 0.95 }),
      bothSides: true,
    }),
    body: paint(palette.stone, {
      rough: 0.42,
      coat: 0.4,
      ...(category === 'plant' && shape === 1 && { surface: matting, coat: 0 }),
      ...(category === 'vase' && shape === 1 && { relief: dimples, coat: 0 }),
      ...(soft && { rough: 0.9, coat: 0, surface: cloth }),
      bothSides: true,
    }),
    glow: paint(palette.light, { glow: 1.2, rough: 0.7 }),
  };
  // The exclamation mark checks nothing: a shape without a builder throws here.
  const made = part('Pièce', ...DECOR[category][shape]!(shop, paints, palette, size));
  const hanging = HANGING.has(category);
  // The carpet lies on the floor but still reports a reach, like the hanging pieces. A lower limit
  // protects small ones: a size of 0.8 gives 0.56 and becomes 0.7, while a carpet of 2.4 gets
  // 1.68. The sideboard has a fixed stand because its width doesn't depend on its size.
  return {
    parts: [made],
    ...(hanging || category === 'carpet'
      ? { reach: Math.max(0.7, size * 0.7) }
      : { stand: category === 'sideboard' ? 1.08 : Math.max(0.42, size * 0.42) }),
  };
}
