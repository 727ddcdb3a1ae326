import type { BufferAttribute, Mesh, Object3D, Vector3 } from 'three';
import type { Three } from '../contract';

/** Edge of the cells in which a body is looked up, in metres: 64 of them are longer than any seat, or any table. */
const CELL = { seat: 0.028, table: 0.036 };
const CELLS = 64;
const REACH = 6;

const meshesOf = (parts: Object3D[]) => {
  const meshes: Mesh[] = [];
  for (const part of parts) {
    part.updateMatrixWorld(true);
    part.traverse((node) => 'isMesh' in node && meshes.push(node as Mesh));
  }
  return meshes;
};

/**
 * Darkens the points where little light gets in: under a seat, between cushion and back, at the feet. Painted once into
 * the colours of the points, it costs nothing when drawn. `solid` are the parts that always stand there.
 */
export function shadeCreases(
  THREE: Three,
  solid: Object3D[],
  others: Object3D[] = [],
  kind: keyof typeof CELL = 'seat',
): void {
  const edge = CELL[kind];
  const slot = (way: number) => Math.floor(way / edge) & (CELLS - 1);
  const cell = ({ x, y, z }: Vector3) => (slot(x) * CELLS + slot(y)) * CELLS + slot(z);
  const filled = new Uint8Array(CELLS ** 3);
  const [a, b, c, spot] = [0, 1, 2, 3].map(() => new THREE.Vector3()) as [Vector3, Vector3, Vector3, Vector3];
  const bodies = meshesOf(solid);
  for (const { geometry, matrixWorld, castShadow } of bodies) {
    if (!castShadow) continue;
    const { position } = geometry.attributes;
    const corners = geometry.index!;
    for (let at = 0; at < corners.count; at += 3) {
      for (const [corner, point] of [a, b, c].entries())
        point.fromBufferAttribute(position!, corners.getX(at + corner)).applyMatrix4(matrixWorld);
      const steps = Math.ceil(Math.max(a.distanceTo(b), b.distanceTo(c), c.distanceTo(a)) / edge);
      for (let u = 0; u <= steps; u++)
        for (let v = 0; v <= steps - u; v++) {
          const [right, left] = [u / steps, v / steps];
          spot
            .copy(a)
            .multiplyScalar(1 - right - left)
            .addScaledVector(b, right)
            .addScaledVector(c, left);
          filled[cell(spot)] = 1;
        }
    }
  }

  const ways = [-1, 0, 1].flatMap((x) =>
    [-1, 0, 1].flatMap((y) => [-1, 0, 1].map((z) => new THREE.Vector3(x, y, z).normalize())),
  );
  const normal = new THREE.Vector3();
  for (const { geometry, matrixWorld } of [...bodies, ...meshesOf(others)]) {
    const { position, color } = geometry.attributes;
    if (!color) continue;
    const turn = new THREE.Matrix3().getNormalMatrix(matrixWorld);
    for (let at = 0; at < position!.count; at++) {
      normal.fromBufferAttribute(geometry.attributes.normal!, at).applyMatrix3(turn).normalize();
      a.fromBufferAttribute(position!, at)
        .applyMatrix4(matrixWorld)
        .addScaledVector(normal, edge * 1.5);
      let [light, sky] = [0, 0];
      for (const way of ways) {
        const share = way.dot(normal);
        if (share < 0.2) continue;
        sky += share;
        let free = 1;
        for (let step = 1; step <= REACH; step++) {
          spot.copy(a).addScaledVector(way, step * edge);
          if (spot.y > 0 && !filled[cell(spot)]) continue;
          free = (step - 1) / REACH;
          break;
        }
        light += share * free;
      }
      const shade = 0.4 + 0.6 * (light / sky);
      (color as BufferAttribute).setXYZ(at, shade, shade, shade);
    }
  }
}
