/*
 * Builds a round station whose back wall is replaced by a curved window with a planet outside.
 * `furnish` adds the bay to the back wall object and returns the carpet, bench, space suit and
 * robot. Bay and bench are curved around the same axis and centred on angle π, the -z side; the
 * bench is therefore returned as it is, while suit and robot go through `put`. The planet in the
 * bay is solid geometry; `outlook` paints just the sky, stars and two small discs.
 */
import type { Object3D } from 'three';
import { around } from '../../kit/workshop';
import { arc, carpet, path, put, ring } from '../furniture';
import type { RoomModel, Site } from '../look';
import { air, disc, stars } from '../outlook';

/**
 * The angle the bay takes up: 0.42π, about 1.32 radians or 76 degrees.
 */
const THIRD = Math.PI * 0.42;

/** The bay is as large as a wall, so there is none: a sill, four thin posts, and the planet. */
function bay({ mesh, slab, bar, timber, metal, dye, THREE, look, paint, ...site }: Site): Object3D[] {
  // Destructuring took `THREE` out of `site`, so it is put back for `arc`. The cast silences the
  // compiler: if `arc` needs another tool named in the parameter list above, it has to be added
  // here by hand.
  const curve = (inner: number, outer: number) =>
    arc({ THREE, ...site } as unknown as Site, inner, outer, Math.PI - THIRD / 2, Math.PI + THIRD / 2);
  const bands = [0xe8a05c, 0xf3c98a, 0xc96a3c, 0xf6dcae, 0xd98850, 0xf0b878, 0xb8562f];
  // Seven slices of one sphere, each π/7 high and starting where the previous one ends. They share
  // centre and tilt, which is what makes them read as a single striped planet.
  const planet = bands.map((colour, index) => {
    const from = (index / bands.length) * Math.PI;
    const zone = new THREE.SphereGeometry(2.5, 36, 4, 0, Math.PI * 2, from, Math.PI / bands.length);
    return mesh(zone, dye(colour, 0.95), [0.6, 2.5, -8.4], [0.25, 0, 0.3]);
  });
  // Ring geometry is built upright, so it is laid flat into the equator before it gets the
  // planet's tilt. Its inner radius of 3 leaves 0.5 around the sphere of 2.5. Position and tilt
  // must stay equal to those of the slices.
  const halo = new THREE.RingGeometry(3, 4.1, 56, 1).rotateX(-Math.PI / 2);
  const ice = paint(0xf3e3c4, { rough: 0.9, bothSides: true });
  return [
    mesh(slab(curve(4.66, 4.92), 0.5, 0.02), timber),
    mesh(slab(curve(4.66, 4.92), 0.16, 0.02), timber, [0, look.height - 0.16, 0]),
    ...[-0.5, -1 / 6, 1 / 6, 0.5].map((share) => {
      // Shares of ±1/2 and ±1/6 divide the opening into three equal panes of about 25 degrees,
      // with the outer posts at the ends of the sill. Radius 4.8 falls within its depth from 4.66
      // to 4.92, and starting at 0.4 sinks the feet into its height of 0.5.
      const angle = Math.PI + share * THIRD;
      const [x, z] = [Math.sin(angle) * 4.8, Math.cos(angle) * 4.8];
      return bar(metal, [x, 0.4, z], [x, look.height, z], 0.05);
    }),
    ...planet,
    mesh(halo, ice, [0.6, 2.5, -8.4], [0.25, 0, 0.3]),
  ];
}

function bench({ part, mesh, slab, dye, palette, block, ...site }: Site): Object3D {
  // Spanning 0.62 either side keeps the bench slightly narrower than the bay at 0.66, and its back
  // at 4.5 stops 0.16 before the sill. `THREE` was not taken out of `site` here, so the remainder
  // can go to `arc` directly.
  const curve = (inner: number, outer: number) =>
    arc(site as unknown as Site, inner, outer, Math.PI - 0.62, Math.PI + 0.62);
  // Cushions stand at 4.08, just in front of the backrest that begins at 4.2, and each turns with
  // the curve.
  return part(
    'Banquette du belvédère',
    mesh(slab(curve(3.55, 4.5), 0.22, 0.02), dye(0xf1ebdd), [0, 0.05, 0]),
    mesh(slab(curve(3.5, 4.5), 0.2, 0.06), dye(palette.accent, 0.95), [0, 0.27, 0]),
    mesh(slab(curve(4.2, 4.5), 0.42, 0.07), dye(palette.accent, 0.95), [0, 0.42, 0]),
    ...[-0.42, 0.1, 0.45].map((turn, index) =>
      mesh(
        block(0.42, 0.36, 0.13, 0.05),
        dye(index % 2 ? 0xfff1d6 : 0x24306a, 0.95),
        [Math.sin(Math.PI + turn) * 4.08, 0.46, Math.cos(Math.PI + turn) * 4.08],
        [-0.3, turn, 0],
      ),
    ),
  );
}

/** Somebody hung the suit up to dry. */
function suit({ part, mesh, ball, block, pole, dye, metal, palette }: Site): Object3D {
  const white = dye(0xf4efe4, 0.8);
  const orange = dye(palette.accent, 0.8);
  // The visor is a smaller ball than the helmet, so it would vanish inside; pushed forward by 0.14
  // it reaches 0.315 and shows 0.025 beyond the shell. The arms lean inwards by 0.28 radians,
  // mirrored by `side`, so their upper ends meet the shoulders while the gloves hang away from the
  // body.
  return part(
    'Scaphandre',
    mesh(pole(0.5, 0.08, 0.46, 20), dye(0x5c688a)),
    mesh(block(0.62, 0.72, 0.4, 0.12), white, [0, 0.78, 0]),
    mesh(block(0.52, 0.62, 0.24, 0.07), dye(0xc9cfd8), [0, 0.9, -0.28]),
    mesh(ball(0.29, 18), white, [0, 1.72, 0]),
    mesh(ball(0.25, 16).scale(1, 0.8, 0.7), metal, [0, 1.72, 0.14]),
    mesh(block(0.26, 0.16, 0.05, 0.02), orange, [0, 1.08, 0.2]),
    ...[-1, 1].flatMap((side) => [
      mesh(pole(0.13, 0.62, 0.14, 12), white, [side * 0.17, 0.2, 0]),
      mesh(block(0.24, 0.16, 0.36, 0.05), orange, [side * 0.17, 0.08, 0.05]),
      mesh(pole(0.1, 0.62, 0.13, 12), white, [side * 0.52, 0.82, 0.02], [0, 0, side * 0.28]),
      mesh(ball(0.11, 10), orange, [side * 0.53, 0.78, 0.02]),
      mesh(pole(0.135, 0.07, 0.135, 12), orange, [side * 0.17, 0.5, 0]),
    ]),
  );
}

/** It brings coffee with a lid, and the score without being asked. */
function waiter({ part, mesh, ball, pole, block, dye, glow, metal, bar, turned }: Site): Object3D {
  const shell = dye(0xf7f3ea, 0.4);
  const dark = dye(0x16205a, 0.3);
  const accent = dye(0xe8672c, 0.5);
  // The eyes sit at depth 0.29, right on the surface of the dark face, so about half of each
  // shows. The arms end at 0.46, under a tray that starts at 0.35. Its top is at 0.83, where the
  // cups stand, and the lids follow at 0.83 + 0.13 = 0.96.
  return part(
    'Robot serveur',
    mesh(pole(0.36, 0.14, 0.32, 20), dye(0x4e5a70, 0.6)),
    mesh(
      turned(
        [
          [0.27, 0.13],
          [0.36, 0.35],
          [0.33, 0.75],
          [0.14, 0.95],
        ],
        18,
      ),
      shell,
    ),
    mesh(pole(0.352, 0.07, 0.352, 20), accent, [0, 0.46, 0]),
    mesh(pole(0.07, 0.12, 0.07, 10), metal, [0, 0.92, 0]),
    mesh(ball(0.27, 18).scale(1.15, 0.82, 1), shell, [0, 1.2, 0]),
    mesh(ball(0.22, 16).scale(1.1, 0.66, 0.62), dark, [0, 1.2, 0.16]),
    ...[-0.09, 0.09].map((x) => mesh(ball(0.036, 8), glow, [x, 1.22, 0.29])),
    bar(metal, [0, 1.4, 0], [0.05, 1.62, 0], 0.012),
    mesh(ball(0.04, 8), accent, [0.05, 1.64, 0]),
    ...[-0.34, 0.34].map((x) => bar(metal, [x, 0.72, 0], [x * 0.85, 0.78, 0.46], 0.032)),
    mesh(block(0.78, 0.03, 0.42, 0.012), accent, [0, 0.8, 0.56]),
    ...(
      [
        [-0.24, 0.52],
        [0.02, 0.62],
        [0.26, 0.5],
      ] as const
    ).flatMap(([x, z]) => [
      mesh(pole(0.05, 0.13, 0.065, 10), shell, [x, 0.83, z]),
      mesh(pole(0.068, 0.02, 0.06, 10), dark, [x, 0.96, z]),
    ]),
  );
}

/**
 * Width and depth are equal for the circular shape, giving the radius of 5 that the fixed radii in
 * `bay` and `bench` are made for. The back has no wall because the bay fills it.
 */
export const spaceStation: RoomModel = {
  number: 6,
  name: 'Station Belvédère',
  description:
    "Des hublots tout autour, la planète en dessous, et le café qui flotte si l'on oublie la tasse.",
  style: 'Sci-Fi',
  complexity: '75% Sci-Fi',
  materials: ['Panneaux ivoire', 'Titane brossé', 'Moquette orange'],
  palette: { wood: 0xe4dac5, accent: 0xe8672c, metal: 0xa7b2c4, stone: 0xd9d3c6, light: 0xfff1cf },
  floor: 'metal',
  shape: 'circle',
  width: 10,
  depth: 10,
  height: 2.8,
  walls: 'metal',
  back: { none: true },
  sides: {
    windows: [-1.9, 0, 1.9].map((x) => ({
      x,
      y: 0.85,
      width: 1.1,
      height: 1.1,
      round: 'full',
      panes: [1, 1],
    })),
  },
  lamps: 'tubes',
  sky: 'night',
  outlook(ink, random) {
    air(ink, 0x0a1030, 0x24306a, 0);
    stars(ink, 220, random, 0);
    disc(ink, 0x7f95e0, -3.1, 1.5, 0.32);
    disc(ink, 0xf7b733, 1.9, 1.25, 0.2);
  },
  furnish(site) {
    const { walls, palette } = site;
    // This changes the wall object itself, so a repeated call on the same `site` would add a
    // second bay.
    walls.back.add(...bay(site));
    return [
      carpet(site, 'Hublot de plancher', {
        width: 3.8,
        paint(ink) {
          disc(ink, palette.accent, 0, 0, 1.9);
          disc(ink, 0xf4efe4, 0, 0, 1.62);
          // The rivets lie at 1.55, inside the pale rim between 1.47 and 1.62.
          for (const angle of around(16, (turn) => turn))
            disc(ink, 0x7f8aa0, Math.sin(angle) * 1.55, Math.cos(angle) * 1.55, 0.028);
          disc(ink, 0x0a1030, 0, 0, 1.47);
          ink.save();
          ink.beginPath();
          // The end angle of 7 exceeds 2π, which draws one full circle. Clipping to it is
          // necessary because the planet below reaches about 2.4 from the centre, well past the
          // glass.
          ink.arc(0, 0, 1.47, 0, 7);
          ink.clip();
          stars(ink, 240, site.random, -3);
          // A larger disc goes under the planet, leaving a rim of 0.1 visible as its haze.
          disc(ink, 0x4f8fd8, 0.55, -0.85, 1.42, 0.35);
          disc(ink, 0x2f6fb8, 0.55, -0.85, 1.32);
          // Each patch stays within the planet's radius of 1.32, so no land hangs over its edge.
          for (const [x, y, size] of [
            [0.2, -0.25, 0.3],
            [0.42, -0.4, 0.26],
            [1, -0.6, 0.34],
            [-0.2, -0.9, 0.28],
            [0.75, -1.2, 0.3],
          ] as const)
            disc(ink, 0x5fae6c, x, y, size);
          for (const [x, y] of [
            [-0.3, -0.45],
            [0.8, -0.1],
            [0.3, -0.9],
          ] as const)
            path(
              ink,
              0xfff8ee,
              [
                [x, y],
                [x + 0.5, y - 0.06],
              ],
              0.07,
            );
          disc(ink, 0xd9d3c6, -0.85, 0.75, 0.17);
          // Ends the clipping before the metal ring is drawn, since the outer half of that ring
          // lies beyond 1.47 and would be cut off.
          ink.restore();
          ring(ink, palette.metal, 1.47, 0.05);
        },
      }),
      bench(site),
      put(suit(site), 3.35, -1.7, -0.6),
      put(waiter(site), 3.35, 0.75, -0.55),
    ];
  },
};
