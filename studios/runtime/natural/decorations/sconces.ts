/*
 * Builds three wall lamps from the helpers handed over in Blocks, hanging the meshes under the
 * given root. x runs along the wall, y upwards and z away from it, so the back plates are built
 * lying flat and turned a quarter about x to stand upright. The functions return nothing: what
 * they make is found under root, and each ends by adding one light.
 */
import type { Point } from '../primitives';
import type { Blocks } from './blocks';

function brass({ root, metal, cylinder, curve, group, shade, linen, bulb, bar, sphere, light }: Blocks) {
  const gold = metal();
  cylinder(root, 0.14, 0.14, 0.046, gold, 0, 0.31, 0.025).rotation.x = Math.PI / 2;
  const arm: Point[] = [
    [0, 0.31, 0.045],
    [0, 0.24, 0.17],
    [0, 0.24, 0.29],
    [0, 0.36, 0.34],
    [0, 0.45, 0.34],
  ];
  curve(root, arm, 0.016, gold, 28);
  // Positions inside the head count from (0, 0.37, 0.34): its bar starts at 0.39 in the root's
  // heights, so the arm, ending at 0.45, runs up into it. The light hangs on the root and does not
  // follow the head.
  const head = group(0, 0.37, 0.34);
  shade(head, 0.125, 0.225, 0.4, 0, linen(), gold);
  bulb(head, 0, 0.19, 0);
  bar(head, [0, 0.02, 0], [0, 0.43, 0], 0.012, gold);
  sphere(head, 0.024, gold, [0, 0.44, 0]);
  light(root, 0, 0.42, 0.35, 1.4, 8);
}

function ceramic({ T, root, physical, softBox, mesh, lit, light }: Blocks) {
  const clay = physical('#c6bca2', { roughness: 0.74, clearcoat: 0.05, side: T.DoubleSide });
  softBox(root, 0.48, 0.055, 0.41, 0.08, clay, 0, 0.255, 0.026).rotation.x = Math.PI / 2;
  const wall = [
    [0.055, 0],
    [0.12, 0.035],
    [0.21, 0.13],
    [0.285, 0.26],
    [0.31, 0.34],
    [0.29, 0.34],
    [0.263, 0.265],
    [0.188, 0.145],
    [0.1, 0.06],
    [0.04, 0.035],
    [0.055, 0],
  ].map(([radius, height]) => new T.Vector2(radius, height));
  // The half towards the room.
  const half = [-Math.PI / 2, Math.PI] as const;
  mesh(new T.LatheGeometry(wall, 48, ...half), clay, root, 0, 0.09, 0.065).name = 'Coupe de céramique creuse';
  const diffuser = physical('#e2d1ae', {
    roughness: 0.76,
    side: T.DoubleSide,
    ...lit('#ffc68a', 0.4, 0.01),
  });
  // The bowl sits 0.09 up, so its rim ends at 0.43, level with the disc. A radius of 0.285 just
  // fits within the inner wall, 0.29 wide at the rim.
  const disc = new T.CylinderGeometry(0.285, 0.285, 0.008, 48, 1, false, ...half);
  mesh(disc, diffuser, root, 0, 0.427, 0.065);
  light(root, 0, 0.48, 0.22, 1.55, 8);
}

function modern({ root, metal, opal, softBox, bar, cylinder, sphere, light }: Blocks) {
  const gold = metal();
  softBox(root, 0.13, 0.045, 0.64, 0.035, metal('#454138', 0.5), 0, 0.375, 0.026).rotation.x = Math.PI / 2;
  for (const height of [0.08, 0.67]) {
    bar(root, [0, height, 0.055], [0, height, 0.205], 0.012, gold);
    cylinder(root, 0.075, 0.075, 0.04, gold, 0, height, 0.205);
  }
  const glass = opal();
  cylinder(root, 0.066, 0.066, 0.56, glass, 0, 0.375, 0.205);
  // Flattened spheres round off the ends of the tube, which lie at 0.375 ± 0.28, that is 0.095 and
  // 0.655.
  for (const height of [0.095, 0.655]) sphere(root, 0.066, glass, [0, height, 0.205], [1, 0.35, 1]);
  light(root, 0, 0.38, 0.27, 1.5, 8);
}

export const sconces = { brass, ceramic, modern };
