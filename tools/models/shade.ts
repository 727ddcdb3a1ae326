import * as THREE from 'three';
import type { Surface } from './surface';

/** How many small cubes a model is cut into to see what stands in the light. */
const CELLS = 3e6;
const RAYS = 48;
/** Things further away than this (in metres) take no light. */
const REACH = 0.4;

/** Directions around +z, denser in the middle, as light falls on a matt surface. */
const FAN = Array.from({ length: RAYS }, (_, ray) => {
  const turn = ray * 2.399963;
  const out = Math.sqrt((ray + 0.5) / RAYS) * 0.97;
  return new THREE.Vector3(Math.cos(turn) * out, Math.sin(turn) * out, Math.sqrt(1 - out * out));
});

/** Darkens what lies in folds, under cushions and near the floor, as soft light from everywhere would leave it. */
export function shade(surfaces: Surface[]): void {
  const box = new THREE.Box3();
  const point = new THREE.Vector3();
  for (const { points } of surfaces)
    for (let at = 0; at < points.length; at += 3) box.expandByPoint(point.fromArray(points, at));
  const size = box.getSize(new THREE.Vector3());
  const cell = Math.cbrt((size.x * size.y * size.z) / CELLS);
  const [wide, high, deep] = size.toArray().map((side) => Math.ceil(side / cell) + 1) as [
    number,
    number,
    number,
  ];
  const filled = new Uint8Array(wide * high * deep);
  const floor = box.min.y;
  const cellAt = (x: number, y: number, z: number) => {
    const [column, row, layer] = [
      Math.floor((x - box.min.x) / cell),
      Math.floor((y - box.min.y) / cell),
      Math.floor((z - box.min.z) / cell),
    ];
    const isInside = column >= 0 && row >= 0 && layer >= 0 && column < wide && row < high && layer < deep;
    return isInside ? (layer * high + row) * wide + column : -1;
  };

  const [a, b, c] = [new THREE.Vector3(), new THREE.Vector3(), new THREE.Vector3()];
  for (const { points, corners } of surfaces)
    for (let at = 0; at < corners.length; at += 3) {
      for (const [corner, vector] of [a, b, c].entries()) vector.fromArray(points, corners[at + corner]! * 3);
      const steps = Math.ceil(Math.max(a.distanceTo(b), b.distanceTo(c), c.distanceTo(a)) / (cell * 0.6));
      for (let i = 0; i <= steps; i++)
        for (let j = 0; j <= steps - i; j++) {
          const [u, v] = [i / steps || 0, j / steps || 0];
          const w = 1 - u - v;
          filled[
            cellAt(a.x * u + b.x * v + c.x * w, a.y * u + b.y * v + c.y * w, a.z * u + b.z * v + c.z * w)
          ] = 1;
        }
    }

  const turn = new THREE.Quaternion();
  const normal = new THREE.Vector3();
  const way = new THREE.Vector3();
  const ahead = new THREE.Vector3(0, 0, 1);
  for (const { points, normals, shades } of surfaces)
    for (let at = 0; at < shades.length; at++) {
      turn.setFromUnitVectors(ahead, normal.fromArray(normals, at * 3));
      let dark = 0;
      for (const ray of FAN) {
        way.copy(ray).applyQuaternion(turn);
        point.fromArray(points, at * 3).addScaledVector(normal, cell * 1.2);
        for (let far = cell * 1.4; far < REACH; far += cell) {
          const y = point.y + way.y * far;
          const isFloor = y < floor;
          const index = isFloor ? 0 : cellAt(point.x + way.x * far, y, point.z + way.z * far);
          if (index < 0) break;
          if (!isFloor && !filled[index]) continue;
          // The floor throws some of its light back.
          dark += (1 - far / REACH) * (isFloor ? 0.7 : 1);
          break;
        }
      }
      shades[at] = 1 - dark / RAYS;
    }
  for (const surface of surfaces) even(surface);
}

/** Lets neighbours agree, so that the cubes leave no steps behind. */
function even(surface: Surface): void {
  const { corners } = surface;
  for (let round = 0; round < 3; round++) {
    const sums = Float32Array.from(surface.shades);
    const counts = new Uint16Array(sums.length).fill(1);
    for (let at = 0; at < corners.length; at++) {
      const other = corners[at % 3 === 2 ? at - 2 : at + 1]!;
      sums[corners[at]!]! += surface.shades[other]!;
      counts[corners[at]!]!++;
    }
    surface.shades = sums.map((sum, at) => sum / counts[at]!);
  }
}
