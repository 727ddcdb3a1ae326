/*
 * Makes the soft and bent forms of furniture as three.js geometries. `cushion` and `tufted` move
 * the points of a stock sphere or plane, while `bent` lays out its own points and triangles;
 * normals are computed only after the points are in place, and `metric` gets the geometry last.
 * `buttons` repeats the seam pattern of `tufted`, so both need the same size and counts to fit
 * each other.
 */
import * as THREE from 'three';
import { metric } from '../../objects/kit/metric';

/**
 * A negative number to a broken power is NaN, so the sign is set aside: power(-0.5, 0.35) is about
 * -0.78.
 */
const power = (value: number, exponent: number) => Math.sign(value) * Math.abs(value) ** exponent;

/** A stuffed cushion around the origin: a box whose edges are as soft as told, from 0 (sharp) to 1 (an egg). */
export function cushion(width: number, height: number, depth: number, soft = 0.35): THREE.BufferGeometry {
  const [around, up] = [22, 10];
  // Points lie row by row from the top, 23 in each of 11 rows, since the first and last of a row
  // share a place; the loop below counts `at` in that order.
  const geometry = new THREE.SphereGeometry(1, around, up);
  const { position, normal } = geometry.attributes as Record<string, THREE.BufferAttribute>;
  for (let row = 0, at = 0; row <= up; row++) {
    const rise = Math.PI * (0.5 - row / up);
    for (let column = 0; column <= around; column++, at++) {
      const turn = (column / around) * Math.PI * 2;
      // A small exponent pushes the curve out towards the box: at 45 degrees the cosine 0.71
      // becomes 0.89 with 0.35.
      const ring = power(Math.cos(rise), soft);
      position!.setXYZ(
        at,
        (width / 2) * ring * power(Math.cos(turn), soft),
        (height / 2) * power(Math.sin(rise), soft * 1.4),
        (depth / 2) * ring * power(Math.sin(turn), soft),
      );
    }
  }
  // The sphere's points run the other way round than these.
  const corners = geometry.index!;
  // Swapping two corners turns a triangle's front side. It has to happen before the normals are
  // computed, as they follow this order.
  for (let at = 0; at < corners.count; at += 3) {
    const [second, third] = [corners.getX(at + 1), corners.getX(at + 2)];
    corners.setX(at + 1, third);
    corners.setX(at + 2, second);
  }
  geometry.computeVertexNormals();
  // Where the surface closes, both edges face the same way.
  const sum = new THREE.Vector3();
  const other = new THREE.Vector3();
  for (let row = 0; row <= up; row++) {
    const first = row * (around + 1);
    // Each of the two points saw only the triangles on its own side of the seam; their sum evens
    // out the light there.
    sum.fromBufferAttribute(normal!, first).add(other.fromBufferAttribute(normal!, first + around));
    if (row === 0 || row === up) sum.set(0, row ? -1 : 1, 0);
    sum.normalize();
    normal!.setXYZ(first, sum.x, sum.y, sum.z);
    normal!.setXYZ(first + around, sum.x, sum.y, sum.z);
  }
  return metric(geometry, 0.4);
}

/** Padded leather held down by buttons: an upright field facing +z, its edges on the plane z = 0. */
export function tufted(width: number, height: number, thickness: number, columns: number, rows: number) {
  const geometry = new THREE.PlaneGeometry(width, height, columns * 6, rows * 6);
  const { position } = geometry.attributes as Record<string, THREE.BufferAttribute>;
  for (let at = 0; at < position!.count; at++) {
    const [u, v] = [position!.getX(at) / width, position!.getY(at) / height];
    // Is 0 on the border, which holds the field to z = 0 there, yet still 0.98 halfway out.
    const edge = (1 - (2 * u) ** 6) * (1 - (2 * v) ** 6);
    const [across, up] = [u * columns, v * rows];
    // Drops to 0 along both diagonal seams, where 0.45 of the thickness remains.
    const pillow = Math.abs(
      Math.cos(Math.PI * (across + up) * 0.5) * Math.cos(Math.PI * (across - up) * 0.5),
    );
    position!.setZ(at, thickness * edge * (0.45 + 0.55 * pillow ** 0.5));
  }
  geometry.computeVertexNormals();
  return metric(geometry, 0.4);
}

/** Where the buttons of such a field sit. */
export function buttons(width: number, height: number, columns: number, rows: number) {
  const places: [x: number, y: number][] = [];
  for (let column = 1 - columns; column < columns; column++)
    for (let row = 1 - rows; row < rows; row++) {
      // Places in half tufts, none on the border. With three columns and one row, only columns 2
      // and -2 pass, a third of the width from the middle.
      const [across, up] = [column / 2, row / 2];
      // Both seams cross there: the sum and the difference are odd.
      if (Math.abs((across + up) % 2) === 1 && Math.abs((across - up) % 2) === 1)
        places.push([(across / columns) * width, (up / rows) * height]);
    }
  return places;
}

/** A bent sheet between two surfaces: `at` gives the middle of the sheet for u and v from 0 to 1. */
export function bent(
  at: (u: number, v: number) => [x: number, y: number, z: number],
  thickness: number,
  [across, up] = [14, 10],
) {
  const count = (across + 1) * (up + 1);
  const points: number[] = [];
  const corners: number[] = [];
  const place = (u: number, v: number) => new THREE.Vector3(...at(u, v));
  const step = 0.004;
  const layers = [thickness / 2, -thickness / 2].map((offset) => {
    for (let row = 0; row <= up; row++)
      for (let column = 0; column <= across; column++) {
        const [u, v] = [column / across, row / up];
        const along = place(Math.min(1, u + step), v).sub(place(Math.max(0, u - step), v));
        const over = place(u, Math.min(1, v + step)).sub(place(u, Math.max(0, v - step)));
        // The cross product of both directions stands upright on the sheet, so `at` must move with
        // u and with v.
        points.push(...place(u, v).addScaledVector(along.cross(over).normalize(), offset).toArray());
      }
    return points.length / 3 - count;
  });
  const quad = (a: number, b: number, c: number, d: number) => corners.push(a, b, c, a, c, d);
  const point = (layer: number, column: number, row: number) => layers[layer]! + row * (across + 1) + column;
  for (let row = 0; row < up; row++)
    for (let column = 0; column < across; column++) {
      const square = (layer: number) =>
        [
          point(layer, column, row),
          point(layer, column + 1, row),
          point(layer, column + 1, row + 1),
          point(layer, column, row + 1),
        ] as const;
      quad(...square(0));
      // The second layer is wound the other way round, so that both faces look outwards.
      const [a, b, c, d] = square(1);
      quad(d, c, b, a);
    }
  // Walks once round the border of the grid to join both layers there. The points are those of the
  // surfaces, so the normals blend over the edge.
  const rim = [
    ...Array.from({ length: across }, (_, at) => [at, 0, at + 1, 0]),
    ...Array.from({ length: up }, (_, at) => [across, at, across, at + 1]),
    ...Array.from({ length: across }, (_, at) => [across - at, up, across - at - 1, up]),
    ...Array.from({ length: up }, (_, at) => [0, up - at, 0, up - at - 1]),
  ] as [number, number, number, number][];
  for (const [fromColumn, fromRow, toColumn, toRow] of rim)
    quad(
      point(1, fromColumn, fromRow),
      point(1, toColumn, toRow),
      point(0, toColumn, toRow),
      point(0, fromColumn, fromRow),
    );
  const geometry = new THREE.BufferGeometry();
  geometry.setAttribute('position', new THREE.Float32BufferAttribute(points, 3));
  geometry.setAttribute('uv', new THREE.Float32BufferAttribute(new Float32Array((points.length / 3) * 2), 2));
  geometry.setIndex(corners);
  geometry.computeVertexNormals();
  return metric(geometry, 0.5);
}
