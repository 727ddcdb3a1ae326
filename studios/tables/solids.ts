import * as THREE from 'three';
import { RoundedBoxGeometry } from 'three/examples/jsm/geometries/RoundedBoxGeometry.js';

/** The six sides of a box in the order of its triangles: which way a picture runs along and up each of them. */
const SIDES: [along: 'x' | 'z', sign: 1 | -1, up: 'y' | 'z', sign: 1 | -1][] = [
  ['z', -1, 'y', 1],
  ['z', 1, 'y', 1],
  ['x', 1, 'z', -1],
  ['x', 1, 'z', 1],
  ['x', 1, 'y', 1],
  ['x', -1, 'y', 1],
];

/** A box whose edges are broken a little, so that they catch the light. Sharp (0) where its shape must stay exact. */
export function box(x: number, y: number, z: number, soft = 0.012): THREE.BufferGeometry {
  if (!soft) return new THREE.BoxGeometry(x, y, z);
  const geometry = new RoundedBoxGeometry(x, y, z, 1, soft);
  const size = { x, y, z };
  const { position, uv } = geometry.attributes;
  const at = { x: 0, y: 0, z: 0 };
  for (let index = 0; index < position!.count; index++) {
    at.x = position!.getX(index);
    at.y = position!.getY(index);
    at.z = position!.getZ(index);
    const [along, right, up, top] = SIDES[Math.floor((index / position!.count) * 6)]!;
    uv!.setXY(index, 0.5 + (right * at[along]) / size[along], 0.5 + (top * at[up]) / size[up]);
  }
  return geometry;
}

/**
 * An upright frustum with broken edges, or without (0) the library's own cylinder. With 8 sides or fewer it is a prism
 * whose first corner points along +z. A picture on its top lies as on a box, its upper edge away from the camera:
 * what is printed on a round table then lies where its cards lie.
 */
export function cylinder(top: number, bottom: number, height: number, sides: number, soft = 0.008) {
  if (!soft) return new THREE.CylinderGeometry(top, bottom, height, sides);
  const half = height / 2;
  const edge = Math.min(soft, half / 2, top / 2, bottom / 2);
  const slope = (bottom - top) / height;
  const level = Math.hypot(1, slope);
  // From the middle of the lid over its edge, down the side and to the middle of the bottom: radius, height, and how
  // far the surface faces outwards and upwards. The side's own corners are there twice, for its own picture.
  const outline: [radius: number, y: number, out: number, up: number, side: boolean][] = [
    [0, half, 0, 1, false],
    [top - edge, half, 0, 1, false],
    [top, half - edge, 1 / level, slope / level, false],
    [top, half - edge, 1 / level, slope / level, true],
    [bottom, edge - half, 1 / level, slope / level, true],
    [bottom, edge - half, 1 / level, slope / level, false],
    [bottom - edge, -half, 0, -1, false],
    [0, -half, 0, -1, false],
  ];
  const position: number[] = [];
  const normal: number[] = [];
  const uv: number[] = [];
  const index: number[] = [];
  const widest = Math.max(top, bottom);
  for (let side = 0; side < sides; side++) {
    for (const corner of [side, side + 1]) {
      const angle = (corner / sides) * Math.PI * 2;
      const facing = sides > 8 ? angle : ((side + 0.5) / sides) * Math.PI * 2;
      for (const [radius, y, out, up, wall] of outline) {
        const x = Math.sin(angle) * radius;
        const z = Math.cos(angle) * radius;
        position.push(x, y, z);
        normal.push(Math.sin(facing) * out, up, Math.cos(facing) * out);
        if (wall) uv.push(corner / sides, 0.5 + y / height);
        else uv.push(0.5 + x / widest / 2, 0.5 - z / widest / 2);
      }
    }
    const start = side * outline.length * 2;
    for (let row = 0; row < outline.length - 1; row++) {
      const [a, b] = [start + row, start + row + outline.length];
      // Nothing lies between a corner and its double, and the lids end in a point.
      if (row === 2 || row === 4) continue;
      if (row !== outline.length - 2) index.push(a + 1, b + 1, b);
      if (row !== 0) index.push(a, a + 1, b);
    }
  }
  const geometry = new THREE.BufferGeometry();
  geometry.setAttribute('position', new THREE.Float32BufferAttribute(position, 3));
  geometry.setAttribute('normal', new THREE.Float32BufferAttribute(normal, 3));
  geometry.setAttribute('uv', new THREE.Float32BufferAttribute(uv, 2));
  geometry.setIndex(index);
  return geometry;
}

export const cone = (radius: number, height: number, sides: number) =>
  new THREE.ConeGeometry(radius, height, sides);

export const sphere = (radius: number, around = 16, up = 16) => new THREE.SphereGeometry(radius, around, up);

/** A ring of round section, lying flat; a thin one looks round with few sides. */
export const hoop = (radius: number, tube: number, around: number, along: number) => {
  const sides = Math.min(around, Math.round(4 + 29 * Math.sqrt(tube)));
  return new THREE.TorusGeometry(radius, tube, sides, Math.min(along, 64)).rotateX(Math.PI / 2);
};

/** A flat band of metal lying on something; its rounded back catches a light that a flat one would miss. */
export const washer = (inner: number, outer: number, sides: number) =>
  new THREE.LatheGeometry(
    [0, 0.25, 0.75, 1].map(
      (share, at) => new THREE.Vector2(outer + (inner - outer) * share, at % 3 ? 0.008 : 0),
    ),
    sides,
  );

type Stretch = [from: number, to: number];

/** Lays only a part of the material's picture over a solid, or, beyond 1, the picture several times. */
export function showing<T extends THREE.BufferGeometry>(solid: T, along: Stretch, up: Stretch = [0, 1]): T {
  const { uv } = solid.attributes;
  for (let index = 0; index < uv!.count; index++)
    uv!.setXY(
      index,
      along[0] + (along[1] - along[0]) * uv!.getX(index),
      up[0] + (up[1] - up[0]) * uv!.getY(index),
    );
  return solid;
}

/** Turns the picture by a quarter: the grain of a leg runs upwards. */
export function upright<T extends THREE.BufferGeometry>(solid: T): T {
  const { uv } = solid.attributes;
  for (let index = 0; index < uv!.count; index++) uv!.setXY(index, uv!.getY(index), uv!.getX(index));
  return solid;
}
