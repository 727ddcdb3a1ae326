/*
 * Describes four tables as TableLook objects: plain fields for shape and finish, with functions
 * that draw an inlay on a canvas and build the legs and the small pieces on top from meshes. The
 * inlay functions place their lines by x and y, while the feet follow the given height and keep
 * many radii fixed. Meshes are made with the workshop that is passed in and returned as one flat
 * list of parts, which is why nested results are flattened.
 */
import { css, type Ink } from '../kit/canvas';
import { mix } from '../kit/model';
import { around, type Point } from '../kit/workshop';
import { metal, timber } from '../tables/feet';
import { litPicture } from '../tables/lit';
import type { TableLook } from '../tables/models';
import { circle, type Dot, line, polygon, turning } from '../tables/painting';
import { outline } from '../tables/top';

/** The wheel of a ship, on one of its barrels. */
export const shipsWheel: TableLook = {
  top: 'round',
  width: 1.66,
  depth: 1.66,
  cover: 'felt',
  rim: 'rail',
  inlay: 'winds',

  // The barrel's profile mirrors itself about half the height, from 0.27 at the ends to 0.365 at
  // the belly, and its points rise in order only while height is above 0.32. The hoops nearest the
  // ends take the smaller radius of 0.3 because the barrel narrows there.
  feet(shop, { width }, palette, height) {
    const { mesh, turned, ring, bar } = shop;
    const teak = timber(shop, palette);
    const iron = metal(shop, palette);
    const rim = height + 0.03;
    return {
      parts: [
        mesh(
          turned([
            [0.27, 0],
            [0.34, 0.16],
            [0.365, height / 2],
            [0.34, height - 0.16],
            [0.27, height],
          ]),
          teak,
        ),
        ...[0.05, 0.2, height - 0.2, height - 0.05].map((y) =>
          mesh(ring(y < 0.1 || y > height - 0.1 ? 0.3 : 0.352, 0.014), iron, [0, y, 0], [Math.PI / 2, 0, 0]),
        ),
        ...around(
          8,
          (angle) => {
            // Reach is counted from the edge of the top, not from the axis: with a width of 1.66,
            // a reach of 0.15 lies 0.98 from the middle.
            const at = (reach: number): Point => [
              Math.sin(angle) * (width / 2 + reach),
              rim,
              Math.cos(angle) * (width / 2 + reach),
            ];
            // Both halves of a handle meet at 0.09 with the same thickness of 0.026, so the grip
            // swells and narrows again without a step.
            return [bar(teak, at(0), at(0.09), 0.016, 0.026), bar(teak, at(0.09), at(0.15), 0.026, 0.014)];
          },
          Math.PI / 8,
        ).flat(),
      ],
    };
  },
  pieces: 'cards',
};

/**
 * Works in units of its own, with the origin in the body, y pointing down and the head towards
 * positive x. The scale applies to the line width too, so 0.09 at size 0.19 comes out near 0.017.
 * Save and restore keep both from leaking into the caller's drawing.
 */
function camel(ink: Ink, size: number) {
  ink.save();
  ink.scale(size, size);
  ink.lineWidth = 0.09;
  ink.beginPath();
  // An end angle of 7 is just past a full turn of about 6.28, so each ellipse closes. Body and
  // hump share one path and one fill, so their overlap does not come out darker when the ink is
  // slightly transparent.
  ink.ellipse(0, 0, 0.36, 0.17, 0, 0, 7);
  ink.ellipse(-0.02, -0.15, 0.15, 0.18, 0, 0, 7);
  ink.fill();
  line(ink, [
    [0.3, 0],
    [0.46, -0.1],
    [0.5, -0.34],
  ]);
  line(ink, [
    [0.5, -0.34],
    [0.64, -0.31],
  ]);
  for (const x of [-0.27, -0.17, 0.17, 0.27])
    line(ink, [
      [x, 0.05],
      [x, 0.5],
    ]);
  line(ink, [
    [-0.34, -0.03],
    [-0.44, 0.16],
  ]);
  ink.restore();
}

/** A caravan walks around the copper, and its tent is lit. */
export const litTent: TableLook = {
  top: 'octagon',
  width: 1.74,
  depth: 1.74,
  cover: 'hammered',
  unsewn: true,
  rim: 'band',

  inlay(ink, { x, palette }) {
    // If x reaches to a corner of the octagon, this is the distance to the middle of a flat side,
    // about 0.924 for an x of 1. Placing the caravan by it keeps the animals inside the sides as
    // well as the corners.
    const reach = x * Math.cos(Math.PI / 8);
    ink.fillStyle = ink.strokeStyle = css(mix(palette.wood, 0x000000, 0.35));
    ink.globalAlpha = 0.95;
    turning(ink, 16, (index) => {
      // Every stop is drawn from the centre, so the shift outwards has to be undone before the
      // next one. Stops 7 and 15 become the oasis, which leaves fourteen camels.
      ink.save();
      ink.translate(0, -reach * 0.83);
      if (index % 8 !== 7) camel(ink, 0.19);
      else {
        // An oasis after seven days.
        line(ink, [
          [0, 0.1],
          [0.012, -0.06],
        ]);
        // Y grows downwards, so the longer fronds hang lower: a lean of 0.07 ends at -0.022, one
        // of 0.04 at -0.034.
        for (const lean of [-0.07, -0.04, 0.045, 0.075])
          line(ink, [
            [0.012, -0.06],
            [lean, -0.05 + Math.abs(lean) * 0.4],
          ]);
      }
      ink.restore();
    });
    ink.strokeStyle = css(palette.accent);
    ink.lineWidth = 0.014;
    // These octagons frame the caravan. Their flat sides lie at about 0.90 and 0.63 of x, and the
    // caravan's line, 0.83 of reach, is about 0.77 of x.
    for (const share of [0.97, 0.68])
      polygon(
        ink,
        around(8, (angle): Dot => [Math.cos(angle) * x * share, Math.sin(angle) * x * share], Math.PI / 8),
      );
    ink.lineWidth = 0.005;
    ink.strokeStyle = css(mix(palette.wood, 0x000000, 0.2), 0.5);
    for (const share of [0.6, 0.5, 0.4]) {
      polygon(
        ink,
        around(120, (angle): Dot => {
          // Exactly five waves fit a full turn, so the ring closes without a jump. They move the
          // radius by at most 5 percent, which keeps the rings apart: the one at 0.6 stays between
          // 0.57 and 0.63, the one at 0.5 between 0.475 and 0.525. The share in the sine shifts
          // the waves of one ring against the next.
          const dune = reach * share * (1 + Math.sin(angle * 5 + share * 20) * 0.05);
          return [Math.cos(angle) * dune, Math.sin(angle) * dune];
        }),
      );
    }
  },

  feet(shop, { width }, palette, height) {
    const { mesh, THREE, bar, ball } = shop;
    const wood = timber(shop, palette);
    const brass = metal(shop, palette);
    const cloth = litPicture(
      shop,
      (ink, size) => {
        const glow = ink.createLinearGradient(0, 0, 0, size);
        glow.addColorStop(0, css(mix(palette.accent, 0x0a1224, 0.35)));
        glow.addColorStop(1, css(mix(palette.accent, 0xffd27a, 0.25)));
        ink.fillStyle = glow;
        ink.fillRect(0, 0, size, size);
        // Painted over the left half of the gradient, so pale and glowing stripes alternate; the
        // flags come last and lie across both.
        ink.fillStyle = css(palette.light, 0.9);
        ink.fillRect(0, 0, size / 2, size);
        ink.fillStyle = css(palette.wood);
        // The flags run from 0 to size without a gap, so the row carries on where two copies of
        // the picture meet. The first spans a quarter of the size and has its point at an eighth.
        for (let flag = 0; flag < 4; flag++)
          polygon(
            ink,
            [
              [(flag * size) / 4, size * 0.3],
              [((flag + 1) * size) / 4, size * 0.3],
              [((flag + 0.5) * size) / 4, size * 0.38],
            ],
            true,
          );
      },
      { across: 12, light: 0.5 },
    );
    // The profile has to keep rising, so height must stay above 0.58. LatheGeometry spreads the
    // picture evenly over the points, not over the height, so adding or removing a point moves the
    // flags along the cloth.
    const tent = new THREE.LatheGeometry(
      (
        [
          [0.56, 0],
          [0.52, 0.26],
          [0.54, 0.3],
          [0.34, 0.44],
          [0.18, 0.58],
          [0.09, height],
        ] as const
      ).map(([radius, y]) => new THREE.Vector2(radius, y)),
      24,
    );
    return {
      parts: [
        mesh(tent, cloth),
        mesh(ball(0.05), brass, [0, height - 0.06, 0]),
        ...around(
          8,
          (angle) => {
            // Here reach is counted from the axis. The poles stand about 0.68 out at the floor and
            // 0.64 at the top, clear of the cloth, whose widest radius is 0.56.
            const at = (reach: number, y: number): Point => [
              Math.sin(angle) * reach,
              y,
              Math.cos(angle) * reach,
            ];
            return [
              bar(wood, at(width * 0.39, 0), at(width * 0.37, height), 0.017),
              mesh(ball(0.028, 8), brass, at(width * 0.39, 0.028)),
            ];
          },
          Math.PI / 8,
        ).flat(),
      ],
    };
  },
  pieces: 'tea',
};

/** The leaf of a giant water lily, and its flower. */
export const lilyPad: TableLook = {
  top: 'lily',
  width: 1.9,
  depth: 1.5,
  cover: 'felt',
  unsewn: true,
  rim: 'slim',
  lacquered: true,

  inlay(ink, { x, y, palette }) {
    ink.strokeStyle = css(palette.light);
    for (const angle of around(22, (value) => value, Math.PI / 22)) {
      const at = (reach: number, turn = 0): Dot => [
        Math.cos(angle + turn) * x * reach,
        Math.sin(angle + turn) * y * reach,
      ];
      // Alpha and width are set again for every vein, because the cross lines below leave them at
      // 0.25 and 0.004.
      ink.globalAlpha = 0.5;
      ink.lineWidth = 0.009;
      line(ink, [at(0.06), at(0.62)]);
      ink.lineWidth = 0.006;
      line(ink, [at(0.62), at(0.98, 0.07)]);
      line(ink, [at(0.62), at(0.98, -0.07)]);
      ink.globalAlpha = 0.25;
      ink.lineWidth = 0.004;
      // Half the step between two veins is about 0.143, so cross lines that turn 0.14 to either
      // side almost touch their neighbours and read as rings.
      for (const reach of [0.3, 0.45, 0.6, 0.75, 0.88])
        line(ink, [at(reach, -0.14), at(reach + 0.02), at(reach, 0.14)]);
    }
  },

  feet(shop, look, palette, height) {
    const { mesh, tube, paint, slab } = shop;
    const stem = paint(palette.wood, { rough: 0.6 });
    const bud = paint(palette.accent, { rough: 0.6 });
    // One outline with a second cut out of it leaves a thin wall along the leaf's edge. The hole
    // has to stay inside the outer line, so the two offsets cannot be swapped.
    const border = outline(shop, look, -0.016);
    border.holes.push(outline(shop, look, 0.018));
    return {
      parts: [
        mesh(slab(border, 0.085, 0.01), paint(mix(palette.wood, palette.accent, 0.25), { rough: 0.6 }), [
          0,
          height,
          0,
        ]),
        ...around(7, (angle, index) => {
          // Width and depth stretch the two axes separately, so the stems spread in an oval: a
          // reach of 0.33 is 0.627 one way and 0.495 the other.
          const at = (reach: number, turn: number, y: number): Point => [
            Math.sin(angle + turn) * reach * look.width,
            y,
            Math.cos(angle + turn) * reach * look.depth,
          ];
          // A stem draws in to 0.08 at a height of 0.3 and spreads again along the floor, twisting
          // on the way. The flower stalk begins at one of the stem's own points, so it grows out
          // of it. Its tip is 0.26, 0.33 or 0.40 high by index % 3, and the bud sits 0.02 above
          // that.
          return [
            mesh(
              tube(
                [
                  at(0.33, 1.3, height),
                  at(0.15, 1, 0.52),
                  at(0.08, 0.4, 0.3),
                  at(0.2, -0.2, 0.06),
                  at(0.34, -0.5, 0.015),
                ],
                0.032,
                7,
                0.01,
              ),
              stem,
            ),
            mesh(
              tube(
                [at(0.2, -0.2, 0.06), at(0.25, 0.2, 0.2), at(0.3, 0.25, 0.26 + (index % 3) * 0.07)],
                0.01,
                5,
              ),
              stem,
            ),
            mesh(shop.ball(0.034, 8).scale(0.8, 1.5, 0.8), bud, at(0.3, 0.25, 0.28 + (index % 3) * 0.07)),
          ];
        }).flat(),
      ],
    };
  },

  pieces({ mesh, THREE, paint, ball }, { accent }) {
    // Lifting the petal by 0.052 brings its lower end close to the origin, so a rotation swings it
    // about its foot. One geometry serves all 23 petals, so turn the meshes and never the petal
    // itself.
    const petal = new THREE.OctahedronGeometry(1, 1).scale(0.021, 0.06, 0.009).translate(0, 0.052, 0);
    const white = paint(0xfff4f2, { rough: 0.6 });
    const pink = paint(mix(accent, 0xffffff, 0.4), { rough: 0.6 });
    const rows = [
      [9, 1.15, pink],
      [8, 0.8, white],
      [6, 0.42, white],
    ] as const;
    return {
      parts: [
        ...rows.flatMap(([count, lean, paper], row) =>
          around(
            count,
            (angle) => {
              const made = mesh(petal, paper, [0, 0.012 + row * 0.006, 0]);
              // With the order YXZ the petal leans first and is then turned around the middle. The
              // default XYZ would apply the lean last and tip all petals the same way.
              made.rotation.set(lean, angle, 0, 'YXZ');
              return made;
            },
            row * 0.4,
          ),
        ),
        mesh(ball(0.017, 8), paint(0xf2b632, { rough: 0.7 }), [0, 0.045, 0]),
      ],
    };
  },
};

const SLEEPERS = 74;

/** A railway runs around the cards; the evening express waits at its stop. */
export const toyRailway: TableLook = {
  top: 'stadium',
  width: 2.05,
  depth: 1.2,
  cover: 'felt',
  unsewn: true,
  rim: 'band',
  piecesAt: [0.05, -0.443],

  inlay(ink, { x, y, palette }) {
    // The track bends around two points at plus and minus straight, which needs an x larger than
    // y. Changing 0.82 moves the rails but not the train, because piecesAt is fixed: its 0.443
    // matches the bend when y is 0.54.
    const [bend, straight] = [y * 0.82, x - y];
    const along = (share: number, off: number) => {
      const [half, radius] = [Math.PI * bend, bend + off];
      // The double remainder wraps any share into 0 to 1, negative ones too. The loop is two equal
      // halves, each a straight of twice straight followed by a half circle; a share of 0.5 gives
      // side -1 and rest 0, the start of the second straight.
      const at = (((share % 1) + 1) % 1) * (half * 2 + straight * 4);
      const side = at < half + straight * 2 ? 1 : -1;
      const rest = side > 0 ? at : at - half - straight * 2;
      if (rest < straight * 2) return [side * (rest - straight), -side * radius] as Dot;
      // Dividing by bend and not by radius gives the same angle for every off, so points with
      // equal share lie straight across the track from each other.
      const turn = (rest - straight * 2) / bend;
      return [side * (straight + Math.sin(turn) * radius), -side * Math.cos(turn) * radius] as Dot;
    };
    ink.strokeStyle = css(mix(palette.wood, 0x1a0c06, 0.5));
    ink.globalAlpha = 1;
    ink.lineWidth = 0.018;
    // Sleepers go down before the rails, which are then painted over them. They reach 0.045 to
    // either side, past the rails at 0.026.
    for (let index = 0; index < SLEEPERS; index++)
      line(ink, [along(index / SLEEPERS, -0.045), along(index / SLEEPERS, 0.045)]);
    ink.strokeStyle = css(palette.light);
    ink.lineWidth = 0.008;
    for (const off of [-0.026, 0.026])
      polygon(
        ink,
        Array.from({ length: 240 }, (_, index) => along(index / 240, off)),
      );
    ink.strokeStyle = css(palette.metal);
    ink.lineWidth = 0.007;
    for (const off of [-0.11, -0.125])
      polygon(
        ink,
        Array.from({ length: 240 }, (_, index) => along(index / 240, off)),
      );
    for (const side of [-1, 1]) circle(ink, 0.04, [side * straight, 0]);
  },

  feet(shop, { width }, palette, height) {
    const { mesh, turned, pole, slab, rounded, bar } = shop;
    const brass = metal(shop, palette);
    const wood = timber(shop, palette);
    return {
      parts: [
        ...[-1, 1].flatMap((side) => {
          const x = side * width * 0.24;
          return [
            mesh(slab(rounded(0.42, 0.56, 0.05), 0.03), brass, [x, 0, 0]),
            ...[-1, 1].flatMap((left) =>
              [-1, 1].map((front) =>
                mesh(pole(0.026, 0.03, 0.026, 6), brass, [x + left * 0.16, 0.03, front * 0.23]),
              ),
            ),
            mesh(
              turned([
                [0.15, 0.03],
                [0.07, 0.09],
                [0.055, 0.3],
                [0.06, 0.5],
                [0.16, height],
              ]),
              wood,
              [x, 0, 0],
            ),
          ];
        }),
        bar(brass, [-width * 0.24, 0.17, 0], [width * 0.24, 0.17, 0], 0.018),
      ],
    };
  },

  // Taking metal under the name colour keeps it from hiding the imported metal function.
  pieces({ mesh, pole, brick, paint, ball, ring }, { accent, metal: colour, wood }) {
    const red = paint(accent, { rough: 0.4 });
    const black = paint(0x20222c, { rough: 0.5 });
    const brass = paint(colour, { rough: 0.35, metal: 0.7 });
    const cream = paint(0xfff1d6, { rough: 0.5 });
    const sleeper = paint(wood, { rough: 0.4 });
    // The sign of the quarter turn follows the side, so the wheels on both sides point outwards.
    // Their centres sit at 0.016 with a radius of 0.015, just off the ground.
    const wheels = (x: number, count: number) =>
      [-1, 1].flatMap((side) =>
        Array.from({ length: count }, (_, index) =>
          mesh(
            pole(0.015, 0.008),
            black,
            [x + index * 0.036, 0.016, side * 0.026],
            [(side * Math.PI) / 2, 0, 0],
          ),
        ),
      );
    // A carriage is 0.13 long, so centres at -0.03 and -0.18 leave a gap of 0.02 between the two
    // bodies.
    const carriage = (x: number) => [
      mesh(brick(0.13, 0.05, 0.05), sleeper, [x, 0.022, 0]),
      mesh(brick(0.122, 0.018, 0.052), cream, [x, 0.046, 0]),
      mesh(brick(0.136, 0.008, 0.056), black, [x, 0.072, 0]),
      ...wheels(x - 0.045, 2),
      ...wheels(x + 0.015, 2),
    ];
    return {
      parts: [
        mesh(pole(0.024, 0.09), red, [0.1, 0.046, 0], [0, 0, -Math.PI / 2]),
        mesh(ring(0.024, 0.003), brass, [0.13, 0.046, 0], [0, Math.PI / 2, 0]),
        mesh(brick(0.05, 0.06, 0.052), red, [0.078, 0.022, 0]),
        mesh(brick(0.062, 0.007, 0.062), black, [0.078, 0.082, 0]),
        mesh(pole(0.007, 0.036, 0.012), black, [0.17, 0.064, 0]),
        mesh(ball(0.01, 8), brass, [0.135, 0.074, 0]),
        mesh(brick(0.14, 0.012, 0.046), black, [0.125, 0.014, 0]),
        ...wheels(0.07, 4),
        ...carriage(-0.03),
        ...carriage(-0.18),
      ],
    };
  },
};
