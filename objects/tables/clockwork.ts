/*
 * Describes a round table shaped like a cog, with a clock face painted on it and gear wheels above
 * and below. The painter works from the middle outwards in shares of one radius. The wheels are
 * handed over under turning instead of parts; drawTable in draw.ts adds them to their groups and
 * sets their angle from the elapsed time at every tick.
 */
import { css } from '../kit/canvas';
import { around, type Point } from '../kit/workshop';
import { metal, timber } from './feet';
import type { TableModel } from './look';
import { circle, line, polar, polygon, turning } from './painting';

/**
 * Starts with XII because the first numeral is drawn at the top, before any turn.
 */
const HOURS = ['XII', 'I', 'II', 'III', 'IV', 'V', 'VI', 'VII', 'VIII', 'IX', 'X', 'XI'];

/** The whole top is a cog, and its leather a dial. */
export const clockwork: TableModel = {
  number: 4,
  name: 'Table Horlogère Steampunk à Pistons',
  description:
    'Quatre pistons de cuivre règlent la hauteur du plateau, un train de rouages bat la seconde sous le cuir.',
  style: 'Sci-Fi',
  complexity: '85% Rétro-Futuriste',
  materials: ['Cuivre martelé', 'Acajou verni', 'Cuir riveté', 'Rouages de laiton'],
  palette: { wood: 0x6a2f1b, accent: 0xb8622c, metal: 0xc98b3c, stone: 0x4a2418, light: 0xffd08a },
  otherPalettes: [
    { wood: 0x7a2a18, accent: 0xd8743a, metal: 0xe0a040, stone: 0x6a1f18, light: 0xffdc9a },
    { wood: 0x2b3346, accent: 0x4f8f8a, metal: 0xc4ccd6, stone: 0x24404a, light: 0xdcecf0 },
  ],
  top: 'cog',
  width: 1.76,
  depth: 1.76,
  cover: 'felt',
  unsewn: true,
  rim: 'band',

  inlay(ink, { x: reach, palette }) {
    const x = reach - 0.05;
    for (const share of [0.98, 0.94, 0.62]) circle(ink, x * share);
    // Every fifth mark is thick, which makes twelve thick ones, one for each numeral.
    turning(ink, 60, (index) => {
      ink.lineWidth = index % 5 ? 0.004 : 0.014;
      line(ink, [polar(0, x * 0.94), polar(0, x * 0.98)]);
    });
    ink.lineWidth = 0.013;
    // Numerals are built from strokes with their heads towards the rim. Each is centred by adding
    // up its letters first: VIII takes 1.5 + 3 * 0.6 = 3.3 steps, so it begins 1.65 steps left of
    // the middle.
    turning(ink, 12, (index) => {
      const [top, foot, step] = [-x * 0.88, -x * 0.7, x * 0.06];
      const signs = [...HOURS[index]!];
      const widths = signs.map((sign) => (sign === 'I' ? 0.6 : 1.5) * step);
      let at = -widths.reduce((sum, width) => sum + width, 0) / 2;
      signs.forEach((sign, place) => {
        const [left, right] = [at + step * 0.15, at + widths[place]! - step * 0.15];
        const middle = (left + right) / 2;
        at += widths[place]!;
        if (sign === 'I')
          line(ink, [
            [middle, top],
            [middle, foot],
          ]);
        if (sign === 'V')
          line(ink, [
            [left, top],
            [middle, foot],
            [right, top],
          ]);
        if (sign !== 'X') return;
        line(ink, [
          [left, top],
          [right, foot],
        ]);
        line(ink, [
          [right, top],
          [left, foot],
        ]);
      });
    });
    // Two minutes to midnight, as always when one ought to go to bed.
    ink.globalAlpha = 0.9;
    // Angles are in radians from twelve. The longer hand stands at -0.21, about 12 degrees, which
    // is two minutes at 6 degrees each.
    for (const [angle, length, width] of [
      [-0.06, 0.4, 0.05],
      [-0.21, 0.58, 0.03],
    ] as const) {
      // Without save and restore the second hand would be turned by both angles.
      ink.save();
      ink.rotate(angle);
      polygon(
        ink,
        [
          [0, -x * length],
          [x * width, -x * length * 0.7],
          [0, x * 0.12],
          [-x * width, -x * length * 0.7],
        ],
        true,
      );
      ink.restore();
    }
    ink.fillStyle = css(palette.metal);
    circle(ink, x * 0.05, [0, 0], true);
    // As many studs as the cog in edges.ts has teeth.
    turning(ink, 20, () => circle(ink, 0.013, polar(0, x * 1.045), true));
  },

  feet(shop, look, palette, height) {
    const { mesh, pole, paint, ring, slab, ellipse, THREE } = shop;
    const copper = paint(palette.accent, { rough: 0.4, metal: 0.35 });
    const brass = metal(shop, palette);
    // Built flat around its own middle, so that turning it about y keeps it in place. The three
    // bars run right across, and halving their angles to 0, 60 and 120 degrees makes six even
    // spokes of them.
    const wheel = shop.part('');
    wheel.position.set(0, 0.3, 0);
    wheel.add(
      mesh(ring(0.27, 0.028), brass, [0, 0, 0], [Math.PI / 2, 0, 0]),
      ...around(20, (angle) =>
        mesh(
          new THREE.BoxGeometry(0.045, 0.05, 0.06),
          brass,
          [Math.sin(angle) * 0.305, 0, Math.cos(angle) * 0.305],
          [0, angle, 0],
        ),
      ),
      ...around(3, (angle) =>
        mesh(new THREE.BoxGeometry(0.034, 0.026, 0.54), brass, [0, 0, 0], [0, angle / 2, 0]),
      ),
      mesh(pole(0.08, 0.08), brass, [0, -0.04, 0]),
    );
    return {
      parts: [
        mesh(slab(ellipse(look.width * 0.72, look.depth * 0.72, 40), 0.07), timber(shop, palette)),
        mesh(pole(0.035, height), brass),
        ...around(
          4,
          (angle) => {
            const at = (y: number): Point => [Math.sin(angle) * 0.47, y, Math.cos(angle) * 0.47];
            // The copper cylinder reaches from 0.06 to 0.4 and the rod starts at 0.38, inside it,
            // so no gap shows. The rod takes up the remaining height, which must therefore be more
            // than 0.38.
            return [
              mesh(pole(0.075, 0.34), copper, at(0.06)),
              mesh(pole(0.036, height - 0.38), brass, at(0.38)),
              ...[0.075, 0.37, height - 0.06].map((y) => mesh(pole(0.088, 0.026, 0.088, 18), brass, at(y))),
            ];
          },
          Math.PI / 4,
        ).flat(),
      ],
      turning: [[wheel, 0.7]],
    };
  },

  pieces({ mesh, pole, paint, part, THREE }, { metal: first, accent }) {
    // The number of teeth follows the radius, so that both wheels have teeth of like spacing: 17
    // on the large one, 10 on the small.
    const wheel = (radius: number, colour: number, at: Point) => {
      const made = part('');
      const brass = paint(colour, { rough: 0.3, metal: 0.8 });
      made.position.set(...at);
      made.add(
        mesh(pole(radius, 0.012), brass),
        mesh(pole(radius * 0.3, 0.022), paint(0x2a1a14, { rough: 0.6 })),
        ...around(Math.round(radius * 220), (angle) =>
          mesh(
            new THREE.BoxGeometry(0.011, 0.012, 0.016),
            brass,
            [Math.sin(angle) * radius, 0.006, Math.cos(angle) * radius],
            [0, angle, 0],
          ),
        ),
      );
      return made;
    };
    // The middles are about 0.13 apart, a little more than the two radii together, so the teeth
    // reach between each other. Speeds have opposite signs and nearly equal pace at the rim: 0.075
    // * 0.4 = 0.03 against 0.045 * 0.66 = 0.0297. Change a radius, and place and speed must
    // follow.
    const large = wheel(0.075, first, [0, 0, 0]);
    const small = wheel(0.045, accent, [0.128, 0, 0.02]);
    return {
      parts: [],
      turning: [
        [large, 0.4],
        [small, -0.66],
      ],
    };
  },
};
