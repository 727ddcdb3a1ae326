import type { BufferGeometry, Vector3 } from 'three';
import type { Three } from '../contract';

/** Marks a geometry whose picture already runs along its bends, in metres. */
export const keepLaid = <T extends BufferGeometry>(geometry: T): T => {
  geometry.userData.laid = true;
  return geometry;
};

/** Points closer than a fifth of a millimetre are one; a seat is at most three metres long. */
const spotOf = ({ x, y, z }: Vector3) =>
  (Math.round(x * 5000) + 8192) * 2 ** 28 +
  (Math.round(y * 5000) + 8192) * 2 ** 14 +
  Math.round(z * 5000) +
  8192;

/**
 * Shades a coarse shape as if it were finely made: bends run on softly, and edges sharper than `crease` (in radians)
 * stay edges. The picture is laid on in metres, its grain along the longest side.
 */
export function smoothed(THREE: Three, from: BufferGeometry, crease = 0.8): BufferGeometry {
  const loose = from.index ? from.toNonIndexed() : from;
  const { position, uv } = loose.attributes;
  const corners = position!.count;
  const points = Array.from({ length: corners }, (_, at) =>
    new THREE.Vector3().fromBufferAttribute(position!, at),
  );

  // The length of a face's normal is its size, so that slivers don't tip the light.
  const faces: Vector3[] = [];
  const meeting = new Map<number, Vector3[]>();
  for (let at = 0; at < corners; at += 3) {
    const [a, b, c] = [points[at]!, points[at + 1]!, points[at + 2]!];
    const face = b.clone().sub(a).cross(c.clone().sub(a));
    faces.push(face);
    if (face.lengthSq() < 1e-14) continue;
    for (const corner of [a, b, c]) {
      const key = spotOf(corner);
      const others = meeting.get(key);
      if (others) others.push(face);
      else meeting.set(key, [face]);
    }
  }

  const size = new THREE.Box3().setFromPoints(points).getSize(new THREE.Vector3()).toArray();
  const axes = [0, 1, 2].sort((one, other) => size[other]! - size[one]!);
  const limit = Math.cos(crease);
  const known = new Map<number, number[]>();
  const made = { position: [] as number[], normal: [] as number[], uv: [] as number[] };
  const index: number[] = [];
  const normal = new THREE.Vector3();
  for (let at = 0; at < corners; at++) {
    const face = faces[Math.floor(at / 3)]!;
    if (face.lengthSq() < 1e-14) continue;
    const point = points[at]!;
    normal.set(0, 0, 0);
    for (const other of meeting.get(spotOf(point))!)
      if (other.dot(face) >= limit * other.length() * face.length()) normal.add(other);
    normal.normalize();
    const [along, across] = from.userData.laid
      ? [uv!.getX(at), uv!.getY(at)]
      : flat(point.toArray(), face.toArray(), axes);
    const here = known.get(spotOf(point)) ?? [];
    known.set(spotOf(point), here);
    let vertex = here.find(
      (other) =>
        alike(made.normal, other * 3, normal.x, normal.y, normal.z) &&
        alike(made.uv, other * 2, along, across),
    );
    if (vertex === undefined) {
      vertex = made.uv.length / 2;
      here.push(vertex);
      made.position.push(point.x, point.y, point.z);
      made.normal.push(normal.x, normal.y, normal.z);
      made.uv.push(along, across);
    }
    index.push(vertex);
  }
  const smooth = new THREE.BufferGeometry();
  smooth.setAttribute('position', new THREE.Float32BufferAttribute(made.position, 3));
  smooth.setAttribute('normal', new THREE.Float32BufferAttribute(made.normal, 3));
  smooth.setAttribute('uv', new THREE.Float32BufferAttribute(made.uv, 2));
  smooth.setIndex(index);
  return smooth;
}

const alike = (values: number[], from: number, ...wanted: number[]) =>
  wanted.every((value, axis) => Math.abs(values[from + axis]! - value) < 0.002);

/** Seen straight from the side that the face looks to; `axes` go from the longest to the shortest. */
function flat(point: number[], face: number[], axes: number[]): [along: number, across: number] {
  const size = face.map(Math.abs);
  const towards = size.indexOf(Math.max(...size));
  const [along, across] = axes.filter((axis) => axis !== towards);
  return [point[along!]!, point[across!]!];
}
