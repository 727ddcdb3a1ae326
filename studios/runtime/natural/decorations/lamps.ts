/*
 * Builds three standing lamps around an upright axis, from the foot to the shade. The brass and
 * the tripod lamp share the cloth shade, while the arc carries a metal hood in a group of its own,
 * so the hood's parts are measured from its rim. Each lamp has a bulb that is there at all hours
 * and ends with a call to light, which adds nothing by day.
 */
import type { Point } from '../primitives';
import type { Blocks } from './blocks';

function brass({ root, metal, lathe, bar, cylinder, shade, linen, bulb, sphere, curve, light }: Blocks) {
  const gold = metal();
  // Starts and ends on the axis, which makes the foot a closed body.
  const foot = [
    [0, 0],
    [0.34, 0],
    [0.39, 0.025],
    [0.39, 0.065],
    [0.35, 0.095],
    [0.13, 0.12],
    [0.095, 0.17],
    [0.06, 0.18],
    [0, 0.18],
  ] as const;
  lathe(root, foot, gold);
  bar(root, [0, 0.12, 0], [0, 2.5, 0], 0.026, gold);
  cylinder(root, 0.062, 0.075, 0.12, gold, 0, 0.21);
  for (const height of [0.35, 1.94, 2.18]) cylinder(root, 0.041, 0.041, 0.035, gold, 0, height);
  // The rims lie at 2.18 and 2.8, so the bulb at 2.45 hangs inside and the knob at 2.91 stands
  // clear above.
  shade(root, 0.31, 0.48, 0.62, 2.18, linen(), gold);
  bulb(root, 0, 2.45, 0);
  cylinder(root, 0.024, 0.024, 0.13, gold, 0, 2.83);
  sphere(root, 0.038, gold, [0, 2.91, 0]);
  const pull: Point[] = [
    [0.14, 2.37, 0],
    [0.15, 2.13, 0],
    [0.15, 1.99, 0],
  ];
  curve(root, pull, 0.0035, metal('#4c453a', 0.46), 12).name = 'Chaînette';
  sphere(root, 0.012, gold, [0.15, 1.98, 0]);
  light(root, 0, 2.21, 0, 2.1, 12);
}

function tripod({ root, metal, wood, physical, bar, cylinder, shade, linen, bulb, light }: Blocks) {
  const gold = metal();
  const oak = wood('#9e7952');
  const rubber = physical('#36332b', { roughness: 0.85 });
  // Three legs a third of a turn apart, turned together by 0.25 so that none points straight along
  // x.
  for (const a of [0, 1, 2].map((leg) => (2 * Math.PI * leg) / 3 + 0.25)) {
    const at = (radius: number, height: number): Point => [
      radius * Math.cos(a),
      height,
      radius * Math.sin(a),
    ];
    bar(root, at(0.53, 0.035), at(0.12, 2.12), 0.032, oak, 0.046);
    bar(root, at(0.53, 0.02), at(0.53, 0.07), 0.035, rubber);
    // At a height of 0.68 the sloping leg is about 0.4 from the axis, so a strut of 0.39 meets it.
    // The three join in the middle.
    bar(root, at(0.39, 0.68), [0, 0.68, 0], 0.015, oak);
  }
  cylinder(root, 0.17, 0.17, 0.09, gold, 0, 2.1);
  bar(root, [0, 2.12, 0], [0, 2.58, 0], 0.025, gold);
  shade(root, 0.48, 0.53, 0.66, 2.15, linen('#d0c1a6'), gold);
  bulb(root, 0, 2.49, 0);
  light(root, 0, 2.2, 0, 2.05, 12);
}

function arc(blocks: Blocks) {
  const { T, root, stone, metal, softBox, cylinder, curve, group, lathe, ring, bulb, physical, lit, light } =
    blocks;
  const steel = metal('#73736b', 0.25);
  softBox(root, 0.66, 0.14, 0.57, 0.15, stone('#c4bcaa'), -0.59, 0.095);
  cylinder(root, 0.075, 0.075, 0.035, steel, -0.59, 0.18);
  const path = [
    [-0.59, 0.16],
    [-0.59, 1.75],
    [-0.56, 2.55],
    [-0.32, 2.98],
    [0.19, 3.05],
    [0.67, 2.85],
    [0.89, 2.56],
  ].map(([x, y]): Point => [x!, y!, 0]);
  // Ends at a height of 2.56, inside the hood, whose top is at 2.25 + 0.35 = 2.6. The tube's
  // radius of 0.025 passes through the neck's opening of 0.04.
  curve(root, path, 0.025, steel, 64);

  const hood = group(0.89, 2.25);
  // Climbs the outside and returns along the inside to its first point, so the steel has thickness
  // and can be seen from below.
  const dome = [
    [0.36, 0],
    [0.36, 0.035],
    [0.34, 0.12],
    [0.29, 0.22],
    [0.2, 0.3],
    [0.08, 0.345],
    [0.045, 0.35],
    [0.04, 0.33],
    [0.18, 0.285],
    [0.27, 0.205],
    [0.32, 0.1],
    [0.34, 0.025],
    [0.36, 0],
  ] as const;
  lathe(hood, dome, steel);
  const inside = [
    [0.34, 0.022],
    [0.32, 0.09],
    [0.27, 0.19],
    [0.18, 0.275],
    [0.04, 0.32],
  ] as const;
  // A bare surface without thickness, hence both sides. It glows at night and not at all by day.
  const lining = physical('#e7ddca', { roughness: 0.55, side: T.DoubleSide, ...lit('#ffcf95', 0.25, 0) });
  lathe(hood, inside, lining);
  ring(hood, 0.35, 0.009, steel, 0, 0.012);
  bulb(hood, 0, 0.16, 0);
  light(root, 0.89, 2.22, 0, 2.3, 13);
}

export const floorlamp = { brass, tripod, arc };
