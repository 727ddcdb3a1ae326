import type { BufferGeometry, Group, Material, Mesh, Object3D } from 'three';
import type { Workshop } from './workshop';

/** Marks a mesh that moves by itself, or that a host looks for by its shape. */
export const keepWhole = (mesh: Object3D) => {
  mesh.userData.whole = true;
};

const weldable = (node: Object3D): node is Mesh<BufferGeometry, Material> =>
  'isMesh' in node && !('isInstancedMesh' in node) && Object.keys(node.userData).length === 0;

/**
 * Joins the meshes of a group that share a material. A shelf of books is one thing to draw then instead of
 * two hundred, which a phone feels at once. Every group stays a group, so parts keep moving on their own.
 */
export function weld(shop: Workshop, root: Object3D) {
  const groups: Object3D[] = [];
  root.traverse((node) => {
    if (node.type === 'Group') groups.push(node);
  });
  for (const group of groups) {
    const alike = new Map<string, Mesh<BufferGeometry, Material>[]>();
    for (const mesh of group.children.filter(weldable)) {
      const key = `${mesh.material.uuid}${mesh.castShadow}`;
      alike.set(key, [...(alike.get(key) ?? []), mesh]);
    }
    for (const meshes of alike.values()) if (meshes.length > 1) join(shop, group as Group, meshes);
  }
}

function join({ THREE, mesh: make }: Workshop, group: Group, meshes: Mesh<BufferGeometry, Material>[]) {
  const pieces = meshes.map((mesh) => {
    mesh.updateMatrix();
    return {
      geometry: mesh.geometry,
      matrix: mesh.matrix,
      turn: new THREE.Matrix3().getNormalMatrix(mesh.matrix),
    };
  });
  const vertices = pieces.reduce((sum, { geometry }) => sum + geometry.attributes.position!.count, 0);
  const [position, normal, uv] = [3, 3, 2].map((size) => new Float32Array(vertices * size));
  const index: number[] = [];
  const point = new THREE.Vector3();
  let start = 0;
  for (const { geometry, matrix, turn } of pieces) {
    const from = geometry.attributes;
    const count = from.position!.count;
    for (let at = 0; at < count; at++) {
      point
        .set(from.position!.getX(at), from.position!.getY(at), from.position!.getZ(at))
        .applyMatrix4(matrix);
      point.toArray(position!, (start + at) * 3);
      point
        .set(from.normal!.getX(at), from.normal!.getY(at), from.normal!.getZ(at))
        .applyMatrix3(turn)
        .normalize();
      point.toArray(normal!, (start + at) * 3);
      uv!.set([from.uv!.getX(at), from.uv!.getY(at)], (start + at) * 2);
    }
    const corners = geometry.index?.array ?? Array.from({ length: count }, (_, at) => at);
    for (let at = 0; at < corners.length; at++) index.push(corners[at]! + start);
    start += count;
  }
  const joined = new THREE.BufferGeometry();
  joined.setAttribute('position', new THREE.BufferAttribute(position!, 3));
  joined.setAttribute('normal', new THREE.BufferAttribute(normal!, 3));
  joined.setAttribute('uv', new THREE.BufferAttribute(uv!, 2));
  joined.setIndex(index);
  const welded = make(joined, meshes[0]!.material);
  welded.castShadow = meshes[0]!.castShadow;
  const { kvObstacleFootprint } = group.userData;
  if (kvObstacleFootprint) welded.userData.kvObstacleFootprint = kvObstacleFootprint;
  group.remove(...meshes);
  group.add(welded);
}
