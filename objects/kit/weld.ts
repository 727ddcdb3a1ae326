import type { BufferGeometry, Matrix4, Mesh, MeshPhysicalMaterial, Object3D } from 'three';
import type { Workshop } from './workshop';

/** Marks a mesh that moves by itself, or that a host looks for by its shape. */
export const keepWhole = (mesh: Object3D) => {
  mesh.userData.whole = true;
};

type Welded = Mesh<BufferGeometry, MeshPhysicalMaterial>;

const weldable = (node: Object3D): node is Welded =>
  'isMesh' in node && !('isInstancedMesh' in node) && Object.keys(node.userData).length === 0;

const glows = ({ emissive }: MeshPhysicalMaterial) =>
  Boolean(emissive && emissive.r + emissive.g + emissive.b);

/** Paint without a picture, a glow or varnish: all such paints can be drawn as one. */
const isPlain = (paint: MeshPhysicalMaterial) =>
  paint.type === 'MeshStandardMaterial' &&
  !(paint.map || paint.bumpMap || paint.transparent || paint.vertexColors || glows(paint));

/** What two meshes have to share to be drawn as one. Glowing paint may be dimmed later, so it stays by itself. */
function paintKey(paint: MeshPhysicalMaterial): string {
  if (isPlain(paint) || paint.userData.mixed) return `plain ${paint.side}`;
  if (paint.type === 'MeshBasicMaterial' || paint.transparent || glows(paint)) return paint.uuid;
  const { type, color, roughness, metalness, clearcoat, side, vertexColors, map, bumpMap } = paint;
  const finish = [type, color.getHex(), roughness, metalness, clearcoat, side, vertexColors];
  return [...finish, map?.uuid, bumpMap?.uuid].join();
}

/**
 * Joins the meshes of a group that can share a paint. A shelf of books is one thing to draw then instead of two hundred,
 * which a phone feels at once. Every group stays a group, so parts keep moving on their own.
 */
export function weld(shop: Workshop, root: Object3D) {
  const groups: Object3D[] = [];
  root.traverse((node) => {
    if (node.type === 'Group') groups.push(node);
  });
  for (const group of groups) {
    for (const meshes of alike(group.children.filter(weldable))) {
      if (meshes.length < 2) continue;
      for (const mesh of meshes) mesh.updateMatrix();
      const welded = join(shop, meshes, ({ matrix }) => matrix);
      const { kvObstacleFootprint } = group.userData;
      if (kvObstacleFootprint) welded.userData.kvObstacleFootprint = kvObstacleFootprint;
      group.remove(...meshes);
      group.add(welded);
    }
  }
}

/** An object in a salon: drawn whole, and part by part only while it is taken apart. */
export interface Fused {
  whole: Mesh[];
  loose: Mesh[];
}

/** Joins what there is to see of an object across its parts, in the frame of the first one. All groups stay. */
export function fuse(shop: Workshop, parts: Object3D[]): Fused {
  const loose: Welded[] = [];
  const collect = (node: Object3D) => {
    if (!node.visible || node.userData.whole) return;
    if (weldable(node)) loose.push(node);
    node.children.forEach(collect);
  };
  for (const part of parts) {
    part.updateMatrixWorld(true);
    collect(part);
  }
  const home = parts[0]!.matrixWorld.clone().invert();
  const whole = alike(loose).map((meshes) =>
    join(shop, meshes, ({ matrixWorld }) => home.clone().multiply(matrixWorld)),
  );
  parts[0]!.add(...whole);
  return { whole, loose };
}

/** Those that can be drawn as one, together. */
function alike(meshes: Welded[]): Welded[][] {
  const kinds = new Map<string, Welded[]>();
  for (const mesh of meshes) {
    const key = `${paintKey(mesh.material)} ${mesh.castShadow}`;
    kinds.set(key, [...(kinds.get(key) ?? []), mesh]);
  }
  return [...kinds.values()];
}

function join(shop: Workshop, meshes: Welded[], placed: (mesh: Welded) => Matrix4): Mesh {
  const { THREE, mesh: make, mixedPaint } = shop;
  const paints = new Set(meshes.map(({ material }) => material));
  const shaded = meshes.some(({ geometry }) => geometry.attributes.color);
  const mixed = (paints.size > 1 || shaded) && paintKey(meshes[0]!.material).startsWith('plain');
  const coloured = mixed || meshes[0]!.material.vertexColors;
  const vertices = meshes.reduce((sum, { geometry }) => sum + geometry.attributes.position!.count, 0);
  const [position, normal, colour, uv] = [3, 3, 3, 2].map((size) => new Float32Array(vertices * size));
  const index: number[] = [];
  const point = new THREE.Vector3();
  const turn = new THREE.Matrix3();
  let start = 0;
  for (const mesh of meshes) {
    const { geometry, material } = mesh;
    const from = geometry.attributes;
    const count = from.position!.count;
    const matrix = placed(mesh);
    turn.getNormalMatrix(matrix);
    for (let at = 0; at < count; at++) {
      point.fromBufferAttribute(from.position!, at).applyMatrix4(matrix);
      point.toArray(position!, (start + at) * 3);
      point.fromBufferAttribute(from.normal!, at).applyMatrix3(turn).normalize();
      point.toArray(normal!, (start + at) * 3);
      if (mixed && !material.userData.mixed) {
        if (from.color) point.fromBufferAttribute(from.color, at);
        else point.set(1, 1, 1);
        const { r, g, b } = material.color;
        colour!.set([r * point.x, g * point.y, b * point.z], (start + at) * 3);
        uv!.set(mixedPaint.finishAt(material), (start + at) * 2);
      } else {
        uv!.set([from.uv!.getX(at), from.uv!.getY(at)], (start + at) * 2);
        if (coloured) point.fromBufferAttribute(from.color!, at).toArray(colour!, (start + at) * 3);
      }
    }
    const corners = geometry.index?.array ?? Array.from({ length: count }, (_, at) => at);
    for (let at = 0; at < corners.length; at++) index.push(corners[at]! + start);
    start += count;
  }
  const joined = new THREE.BufferGeometry();
  joined.setAttribute('position', new THREE.BufferAttribute(position!, 3));
  joined.setAttribute('normal', new THREE.BufferAttribute(normal!, 3));
  joined.setAttribute('uv', new THREE.BufferAttribute(uv!, 2));
  if (coloured) joined.setAttribute('color', new THREE.BufferAttribute(colour!, 3));
  joined.setIndex(index);
  const welded = make(joined, mixed ? mixedPaint.material(meshes[0]!.material.side) : meshes[0]!.material);
  welded.castShadow = meshes[0]!.castShadow;
  return welded;
}
