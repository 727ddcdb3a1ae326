import * as THREE from 'three';
import type { Workshop } from '../../objects/kit/workshop';
import type { Finish } from '../natural/gltf';
import { fine, placesOf } from './surface';

export const SIDES = [-1, 1] as const;

/** A colour as it is written on a page, for a finish. */
export const tone = (colour: number) =>
  new THREE.Color(colour).convertSRGBToLinear().toArray() as unknown as Finish['colour'];

/** A board standing on its lower edge and facing +z, from 0 to its depth. */
export function upright({ slab }: Workshop, outline: THREE.Shape, depth: number, soft?: number) {
  // Where two curves meet their common point counts once, or the soft edge would grow a thorn there.
  const points = outline.getPoints();
  const once = points.filter((point, at) => point.distanceTo(points.at(at - 1)!) > 0.0005);
  return slab(new THREE.Shape(once), depth, soft).rotateX(Math.PI / 2);
}

/** Moves every point of a shape; long triangles are split first, so that they can bend. */
export function shaped(
  geometry: THREE.BufferGeometry,
  move: (point: THREE.Vector3) => void,
  longest = 0.035,
): THREE.BufferGeometry {
  const result = fine(geometry, longest);
  const position = result.attributes.position as THREE.BufferAttribute;
  const point = new THREE.Vector3();
  for (let at = 0; at < position.count; at++) {
    move(point.fromBufferAttribute(position, at));
    position.setXYZ(at, ...(point.toArray() as [number, number, number]));
  }
  result.computeVertexNormals();
  return result;
}

/** Moves all parts of a group as if they were one soft thing. */
export function bend(group: THREE.Object3D, move: (point: THREE.Vector3) => void, longest?: number) {
  group.updateMatrixWorld(true);
  const toGroup = group.matrixWorld.clone().invert();
  const parts: THREE.Mesh[] = [];
  group.traverse((node) => {
    if (!(node instanceof THREE.Mesh)) return;
    for (const place of placesOf(node)) {
      const placed = node.geometry.clone().applyMatrix4(toGroup.clone().multiply(place));
      parts.push(new THREE.Mesh(shaped(placed, move, longest), node.material));
    }
  });
  group.clear();
  group.add(...parts);
  return group;
}

/** A heart around the origin, as wide as told. */
export function heart(width: number): THREE.Shape {
  const at = (x: number, y: number) => [x * width, y * width] as const;
  return new THREE.Shape()
    .moveTo(...at(0, -0.46))
    .bezierCurveTo(...at(0.2, -0.22), ...at(0.5, -0.06), ...at(0.5, 0.2))
    .bezierCurveTo(...at(0.5, 0.5), ...at(0.12, 0.52), ...at(0, 0.24))
    .bezierCurveTo(...at(-0.12, 0.52), ...at(-0.5, 0.5), ...at(-0.5, 0.2))
    .bezierCurveTo(...at(-0.5, -0.06), ...at(-0.2, -0.22), ...at(0, -0.46));
}

export const polygon = (...points: [x: number, y: number][]) =>
  new THREE.Shape(points.map(([x, y]) => new THREE.Vector2(x, y)));

/** A ball stretched along its axes. */
export const egg = ({ ball }: Workshop, width: number, height: number, depth: number, sides = 24) =>
  ball(0.5, sides).scale(width, height, depth);
