/*
 * Describes one table as a single object: fixed facts, then methods that draw rings and signs on
 * the top, grow the roots and gem below it, and plant mushrooms on it. Nearly everything is laid
 * out around the centre by angle and reach, with reaches on the top and in the roots taken from
 * the table's half width. Chance varies the drawing and the mushrooms, while the roots are fixed.
 */
import { css } from '../kit/canvas';
import { around, type Point } from '../kit/workshop';
import { timber } from './feet';
import { leaf } from './leaf';
import type { TableModel } from './look';
import { circle, type Dot, line, polar, polygon, turning } from './painting';

/** Roots that climb over the edge and hold a slice of crystal, in which a tree counted its years. */
export const worldTree: TableModel = {
  number: 1,
  name: "Table Sylvestre d'Arbre-Monde & Cristal",
  description:
    "6 racines vivantes torsadées entrelacées autour d'une géode d'émeraude en lévitation, champignons bioluminescents et plateau en cristal runique",
  style: 'Fantasy',
  complexity: '100% Fantasy',
  materials: [
    "Racines d'Arbre-Monde sculptées",
    "Géode d'émeraude en lévitation",
    'Or elfique ciselé',
    'Cristal de roche biseauté',
  ],
  palette: { wood: 0x5c381e, accent: 0x10b981, metal: 0xd4af37, stone: 0x1e3a2f, light: 0x34d399 },
  otherPalettes: [
    { wood: 0x3d2438, accent: 0xc084fc, metal: 0xe2e8f0, stone: 0x2e1065, light: 0xd8b4fe },
    { wood: 0x6b3e1a, accent: 0xf59e0b, metal: 0xfbbf24, stone: 0x451a03, light: 0xfde047 },
  ],
  top: 'grown',
  width: 1.66,
  depth: 1.66,
  cover: 'glass',
  rim: 'slim',

  // Sets a fill but no stroke colour, so the rings and signs take the one already on ink.
  inlay(ink, { x, palette, random }) {
    const glow = ink.createRadialGradient(0, 0, 0, 0, 0, x);
    glow.addColorStop(0, css(palette.accent, 0.2));
    glow.addColorStop(1, css(palette.accent, 0));
    ink.fillStyle = glow;
    circle(ink, x * 1.1, [0, 0], true);
    for (let year = 1; year < 15; year++) {
      // The power below 1 crowds the rings outwards: year 1 lies at 0.09 x, year 2 at 0.16 x, and
      // years 13 and 14 at 0.71 x and 0.76 x. The wave has six whole periods, so it closes, and it
      // scales all rings alike at a given angle, so they do not cross.
      const reach = (year / 15) ** 0.8 * x * 0.8;
      ink.lineWidth = 0.003 + random() * 0.007;
      ink.globalAlpha = 0.12 + random() * 0.2;
      polygon(
        ink,
        around(60, (angle): Dot => polar(angle, reach * (1 + Math.sin(angle * 6 + 0.4) * 0.03))),
      );
    }
    ink.globalAlpha = 1;
    ink.lineWidth = 0.011;
    for (const share of [0.86, 1.04]) circle(ink, x * share);
    turning(ink, 24, () => {
      const height = x * 0.1;
      // The signs are centred on 0.95 x, halfway between the circles at 0.86 x and 1.04 x, and
      // reach from 0.9 x to 1 x.
      const [top, foot] = [-x * 0.95 - height / 2, -x * 0.95 + height / 2];
      line(ink, [
        [0, top],
        [0, foot],
      ]);
      for (const side of [-1, 1]) {
        // Each side is left out about one time in three, so some signs have one arm and some are a
        // bare stem.
        if (random() < 0.35) continue;
        const from = top + random() * height * 0.6;
        line(ink, [
          [0, from],
          [side * height * 0.36, from + height * (random() - 0.2) * 0.7],
        ]);
      }
    });
  },

  feet(shop, { width }, palette, height) {
    const { mesh, tube, paint, THREE } = shop;
    const bark = timber(shop, palette);
    const green = paint(palette.accent, { rough: 0.55 });
    const radius = width / 2;
    const roots = around(
      6,
      (angle, index) => {
        // Turns a share of the radius and an angle into a place, with angle 0 pointing along z.
        // Reach 1 is the half width, so 1.07 lies just outside it and 0.93 back inside.
        const at = (reach: number, turn: number, y: number): Point => [
          Math.sin(angle + turn) * reach * radius,
          y,
          Math.cos(angle + turn) * reach * radius,
        ];
        // The order is the path of the root: up near the middle, out below the top, around the
        // edge and in again above it.
        const climbing: Point[] = [
          at(0.2, -0.1, 0.12),
          at(0.3, 0.3, 0.3),
          at(0.34, 0.9, 0.48),
          at(0.66, 1.2, height - 0.09),
          at(1.02, 1.3, height - 0.05),
          at(1.07, 1.34, height + 0.07),
          at(0.93, 1.4, height + 0.1),
        ];
        // A negative turn bends the branch one way and a positive one the other, so the two on
        // each root spread apart as they sink to 0.012.
        const inEarth = (turn: number, reach: number): Point[] => [
          at(0.25, 0.1, 0.24),
          at(0.42, turn * 0.5, 0.1),
          at(reach * 0.75, turn * 0.9, 0.035),
          at(reach, turn * 1.1, 0.012),
        ];
        // Close to the climbing root's sixth point, so the leaves sprout from the bark at the
        // edge.
        const twig = at(1.08, 1.33, height + 0.06);
        return [
          mesh(tube(climbing, 0.066, 6, 0.02, 20), bark),
          mesh(tube(inEarth(-0.5, 0.92), 0.058, 6, 0.01, 12), bark),
          mesh(tube(inEarth(0.3, 0.74), 0.04, 5, 0.008, 11), bark),
          ...[-0.9, -0.2, 0.5, 1.2].map((lean, twin) =>
            mesh(leaf(shop, 0.1 + ((index + twin) % 3) * 0.025), green, twig, [
              lean,
              angle + twin,
              lean * 0.7,
            ]),
          ),
        ];
      },
      0.2,
    ).flat();
    // Stretched to a half height of about 0.18 around 0.36, the gem stays clear of the floor.
    const gem = mesh(
      new THREE.OctahedronGeometry(0.13, 0).scale(0.8, 1.35, 0.8),
      paint(palette.accent, { rough: 0.1, glow: 0.6 }),
      [0, 0.36, 0],
    );
    // The gem is handed over in turning with its number, and not among the parts.
    return { parts: roots, turning: [[gem, 0.5]] };
  },

  pieces({ mesh, turned, pole, paint, random }, { light, wood: stem }) {
    const cap = paint(light, { rough: 0.5, glow: 0.55 });
    const stalk = paint(stem, { rough: 0.8 });
    return {
      parts: around(5, (angle, index) => {
        const size = 0.8 + random() * 0.9;
        // Even mushrooms stand at 0.06 and odd ones at 0.12, so neighbours mostly alternate
        // between near and far.
        const reach = 0.06 * (1 + (index % 2));
        const at: Point = [Math.sin(angle) * reach, 0, Math.cos(angle) * reach];
        const hat = turned([
          [0.034 * size, 0.044 * size],
          [0.03 * size, 0.062 * size],
          [0.014 * size, 0.074 * size],
          [0, 0.077 * size],
        ]);
        // The stalk ends at 0.05 of size and the hat begins at 0.044, so they overlap without a
        // gap at any size.
        return [mesh(pole(0.008 * size, 0.05 * size), stalk, at), mesh(hat, cap, at)];
      }).flat(),
    };
  },
};
