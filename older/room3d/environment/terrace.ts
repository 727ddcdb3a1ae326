/*
 * Lays a jointed stone floor and sets columns, a beamed roof, two railings and six plants around
 * its middle. Columns and roof are registered as walls and ceiling, so they can be hidden
 * according to where the camera is, while railings and plants are not. The plants are copies of
 * the supplied one or, without it, bushes built here from simple shapes.
 */
import type { Object3D } from 'three';
import type { Site } from './site';

/** Travertine under a pergola. */
export function buildTerrace(site: Site, plant: Object3D | null): void {
  const { root, box, group, wall, ceiling, paint, finishes } = site;
  const { travertine, walnut, brass } = finishes;
  box(root, travertine, [32, 0.13, 32], [0, -0.09, 0]);
  const joint = paint(0xb9aa87);
  for (let line = -10; line <= 10; line++) {
    box(root, joint, [0.013, 0.005, 24], [1.2 * line, -0.018, 0]);
    box(root, joint, [24, 0.005, 0.013], [0, -0.018, 1.2 * line]);
  }
  for (const x of [-6, 6])
    for (const z of [-6, 6]) {
      // Each column is a wall by itself and is hidden alone; its direction is the diagonal from
      // the centre, where it stands 8.49 away.
      const column = wall(x, z, 0);
      box(column, travertine, [0.85, 0.2, 0.85], [0, 0.1, 0]);
      box(column, travertine, [0.62, 4.2, 0.62], [0, 2.2, 0]);
      box(column, travertine, [0.9, 0.25, 0.9], [0, 4.35, 0]);
    }
  const pergola = ceiling();
  for (const x of [-6, 6]) box(pergola, walnut, [0.3, 0.32, 12.5], [x, 4.55, 0]);
  for (let beam = 0; beam < 10; beam++) box(pergola, walnut, [12.5, 0.22, 0.16], [0, 4.65, -6 + 1.2 * beam]);
  for (const z of [-6.4, 6.4]) {
    const balustrade = group(0, z, 0);
    box(balustrade, brass, [12, 0.05, 0.06], [0, 1.05, 0]);
    for (let bar = 0; bar < 38; bar++) box(balustrade, brass, [0.025, 1, 0.025], [-6 + 0.32 * bar, 0.52, 0]);
  }
  for (const x of [-5.6, 5.6]) for (const z of [-4.3, 0, 4.3]) placePlant(site, plant, x, z, 1.1);
}

/** A copy of the given plant, else a bush in flower. */
function placePlant(site: Site, plant: Object3D | null, x: number, z: number, scale: number): void {
  const { root, ball, group, paint, pole, random, finishes } = site;
  if (plant) {
    // The copy shares geometry and materials with the given plant and bypasses add, so finish does
    // not take these for its own to dispose of. No random numbers are drawn on this path, so what
    // is built next differs from a build with bushes.
    const copy = plant.clone();
    copy.position.set(x, 0, z);
    copy.scale.multiplyScalar(scale);
    root.add(copy);
    return;
  }
  const bush = group(x, z, 0);
  bush.scale.setScalar(scale);
  pole(bush, finishes.travertine, [0.29, 0.22, 0.52], [0, 0.26, 0]);
  pole(bush, finishes.brass, [0.3, 0.3, 0.035], [0, 0.51, 0]);
  const stem = paint(0x535b29, { roughness: 0.9 });
  const leaf = paint(0x315634, { roughness: 0.9 });
  const flower = paint(0xf0ead2);
  for (let branch = 0; branch < 12; branch++) {
    // 2.4 radians are about 137.5 degrees, so no two of the 12 branches point the same way.
    const angle = 2.4 * branch;
    const height = 0.8 + 0.65 * random();
    const reach = 0.22 + 0.2 * random();
    const [outX, outZ] = [reach * Math.cos(angle), reach * Math.sin(angle)];
    pole(bush, stem, [0.014, 0.021, height], [0.4 * outX, 0.5 + height / 2, 0.4 * outZ]).rotation.set(
      0.5 * outZ,
      0,
      0.5 * outX,
    );
    for (const pair of [0, 1]) {
      const out = 1 + 0.35 * pair;
      const blade = ball(bush, leaf, 0.2, [outX * out, height + 0.35 - 0.28 * pair, outZ * out]);
      blade.scale.set(0.55, 0.3, 1.9);
      blade.rotation.set(0.6, angle, 0.25);
    }
    for (let petal = 0; petal < 4; petal++)
      ball(bush, flower, 0.065, [
        outX + 0.07 * Math.sin(petal),
        height + 0.52,
        outZ + 0.07 * Math.cos(petal),
      ]);
  }
}
