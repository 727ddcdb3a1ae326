import * as THREE from 'three';
import { isMesh } from '../camera-navigation';

export type Point = [x: number, y: number, z: number];

const AXES = ['x', 'y', 'z'] as const;
/** Painted wood and plaster cover this much with one picture. */
const PICTURE = 2;

/** Lays a painted surface in its true size, the grain along the longest side. */
function layGrain(geometry: THREE.BufferGeometry): void {
  const { position, normal, uv } = geometry.attributes as Record<string, THREE.BufferAttribute>;
  geometry.computeBoundingBox();
  const size = geometry.boundingBox!.getSize(new THREE.Vector3());
  const byLength = [...AXES].sort((one, other) => size[other] - size[one]);
  const point = new THREE.Vector3();
  const facing = new THREE.Vector3();
  for (let at = 0; at < position!.count; at++) {
    point.fromBufferAttribute(position!, at);
    facing.fromBufferAttribute(normal!, at);
    const through = AXES.reduce((one, other) =>
      Math.abs(facing[other]) > Math.abs(facing[one]) ? other : one,
    );
    const [along, across] = byLength.filter((axis) => axis !== through);
    uv!.setXY(at, point[along!] / PICTURE, point[across!] / PICTURE);
  }
}

/** Adds a solid thing that throws and takes shadows. */
function solid(
  parent: THREE.Object3D,
  geometry: THREE.BufferGeometry,
  material: THREE.Material,
  at: Point,
): THREE.Mesh {
  // Only painted surfaces have a relief of heights; photographed ones are laid as they come.
  if ((material as THREE.MeshStandardMaterial).bumpMap) layGrain(geometry);
  const mesh = new THREE.Mesh(geometry, material);
  mesh.position.set(...at);
  mesh.castShadow = mesh.receiveShadow = true;
  parent.add(mesh);
  return mesh;
}

export const box = (
  parent: THREE.Object3D,
  w: number,
  h: number,
  d: number,
  material: THREE.Material,
  x = 0,
  y = 0,
  z = 0,
) => solid(parent, new THREE.BoxGeometry(w, h, d), material, [x, y, z]);

/** As many sides as something of this radius needs to look round from across the room. */
export const sidesOf = (radius: number) => Math.min(30, Math.round(3 + 38 * Math.sqrt(radius)));
/** A thin bent line needs fewer: its outline is never seen for itself. */
export const tubeSides = (radius: number) => Math.min(10, Math.round(3 + 30 * Math.sqrt(radius)));

const UP = new THREE.Vector3(0, 1, 0);

/** A round bar from one point to another. */
export function bar(
  parent: THREE.Object3D,
  a: Point,
  b: Point,
  r: number,
  material: THREE.Material,
  endRadius = r,
): THREE.Mesh {
  const from = new THREE.Vector3(...a);
  const way = new THREE.Vector3(...b).sub(from);
  const middle = from.addScaledVector(way, 0.5);
  const mesh = solid(
    parent,
    new THREE.CylinderGeometry(endRadius, r, way.length(), sidesOf(Math.max(r, endRadius))),
    material,
    middle.toArray() as Point,
  );
  mesh.quaternion.setFromUnitVectors(UP, way.normalize());
  return mesh;
}

/** A lying board with round corners, extruded upwards from height 0. */
export function roundedSlab(
  w: number,
  d: number,
  r: number,
  { depth, bevel, segments, corner }: { depth: number; bevel: number; segments: number; corner: number },
): THREE.ExtrudeGeometry {
  const [x, y] = [w / 2, d / 2];
  const outline = new THREE.Shape();
  outline.moveTo(r - x, -y);
  outline.lineTo(x - r, -y);
  outline.quadraticCurveTo(x, -y, x, r - y);
  outline.lineTo(x, y - r);
  outline.quadraticCurveTo(x, y, x - r, y);
  outline.lineTo(r - x, y);
  outline.quadraticCurveTo(-x, y, -x, y - r);
  outline.lineTo(-x, r - y);
  outline.quadraticCurveTo(-x, -y, r - x, -y);
  const geometry = new THREE.ExtrudeGeometry(outline, {
    depth,
    steps: 1,
    curveSegments: corner,
    bevelThickness: bevel,
    bevelSize: bevel,
    bevelSegments: segments,
  });
  geometry.rotateX(-Math.PI / 2);
  return geometry;
}

/** A padded slab centred on its place; the soft edge adds 0.05 to every size. */
export function rounded(
  parent: THREE.Object3D,
  w: number,
  h: number,
  d: number,
  r: number,
  material: THREE.Material,
  x: number,
  y: number,
  z: number,
): THREE.Mesh {
  const geometry = roundedSlab(w, d, r, { depth: h, bevel: 0.025, segments: 2, corner: 4 });
  return solid(parent, geometry.translate(0, -h / 2, 0), material, [x, y, z]);
}

const curveThrough = (points: readonly Point[]) =>
  new THREE.CatmullRomCurve3(points.map((point) => new THREE.Vector3(...point)));

/** A thread along a line. */
export function seam(
  parent: THREE.Object3D,
  points: readonly Point[],
  material: THREE.Material,
  r = 0.006,
): THREE.Mesh {
  const mesh = new THREE.Mesh(new THREE.TubeGeometry(curveThrough(points), 28, r, tubeSides(r)), material);
  parent.add(mesh);
  return mesh;
}

const ATTRIBUTES = ['position', 'normal', 'uv'] as const;

/** The same thing with one mesh a material; the geometries of the group are given back. */
export function merged(group: THREE.Object3D): THREE.Group {
  group.updateWorldMatrix(true, true);
  const home = group.matrixWorld.clone().invert();
  const pieces = new Map<THREE.Material, THREE.BufferGeometry[]>();
  const sources = new Set<THREE.BufferGeometry>();
  group.traverse((part) => {
    if (!isMesh(part)) return;
    const copy = part.geometry.index ? part.geometry.toNonIndexed() : part.geometry.clone();
    copy.applyMatrix4(new THREE.Matrix4().multiplyMatrices(home, part.matrixWorld));
    const material = part.material as THREE.Material;
    pieces.set(material, [...(pieces.get(material) ?? []), copy]);
    sources.add(part.geometry);
  });

  const result = new THREE.Group();
  for (const [material, copies] of pieces) {
    const geometry = new THREE.BufferGeometry();
    for (const name of ATTRIBUTES) {
      const parts = copies.map((copy) => copy.attributes[name]);
      if (!parts.every(Boolean)) continue;
      const whole = new Float32Array(parts.reduce((length, part) => length + part!.array.length, 0));
      let at = 0;
      for (const part of parts) {
        whole.set(part!.array, at);
        at += part!.array.length;
      }
      geometry.setAttribute(name, new THREE.BufferAttribute(whole, parts[0]!.itemSize));
    }
    const mesh = new THREE.Mesh(geometry, material);
    mesh.castShadow = mesh.receiveShadow = true;
    result.add(mesh);
    for (const copy of copies) copy.dispose();
  }
  for (const source of sources) source.dispose();
  return result;
}
