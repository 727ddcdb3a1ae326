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

/** A box whose edges are broken a little, so that they catch the light. Sharp (0) where a shape must stay exact. */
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

/** Upright; with few sides a prism whose first corner points along +z. */
export const cylinder = (top: number, bottom: number, height: number, sides: number) =>
  new THREE.CylinderGeometry(top, bottom, height, sides);

export const cone = (radius: number, height: number, sides: number) =>
  new THREE.ConeGeometry(radius, height, sides);

export const sphere = (radius: number, around = 16, up = 16) => new THREE.SphereGeometry(radius, around, up);

/** A ring of round section, lying flat. */
export const hoop = (radius: number, tube: number, around: number, along: number) =>
  new THREE.TorusGeometry(radius, tube, around, along).rotateX(Math.PI / 2);

/** A disc with a hole, lying flat and facing up. */
export const washer = (inner: number, outer: number, sides: number) =>
  new THREE.RingGeometry(inner, outer, sides).rotateX(-Math.PI / 2);
