import { type BufferGeometry, InstancedMesh, type Material, Matrix4, type Mesh, type Object3D } from 'three';
import { isMesh } from './camera-navigation';
import { isShown } from './visible-bounds';

// Twenty equal chairs cost as much as one: their copies only tell where each part stands.

/** The camera doesn't see this layer: what lies there is measured and picked, and drawn by its crowd. */
const DRAWN_TOGETHER = 30;

/** The same part of every copy, drawn at once. */
export interface CrowdPart {
  part: InstancedMesh;
  /** The mesh in each copy, with the places of what it repeats itself. */
  copies: (Mesh | InstancedMesh)[];
  /** Where the copies stood when they were last followed. */
  last: Matrix4[];
}

function gather(copies: (Mesh | InstancedMesh)[]): CrowdPart {
  const [first] = copies as [Mesh | InstancedMesh];
  const repeated = 'isInstancedMesh' in first ? first.count : 1;
  const part = new InstancedMesh(
    first.geometry as BufferGeometry,
    first.material as Material,
    copies.length * repeated,
  );
  part.name = first.name;
  Object.assign(part.userData, first.userData);
  part.castShadow = first.castShadow;
  part.receiveShadow = first.receiveShadow;
  // Its own bounds are those of a single copy.
  part.frustumCulled = false;
  part.visible = false;
  for (const copy of copies) copy.layers.set(DRAWN_TOGETHER);
  return { part, copies, last: [] };
}

/** Each copy is the list of its nodes, in the same order; the crowd goes into `home`. */
export function gatherCopies(copies: Object3D[][], home: Object3D): CrowdPart[] {
  if (copies.length < 2) return [];
  const crowd = copies[0]!.flatMap((node, index) =>
    isMesh(node) ? [gather(copies.map((nodes) => nodes[index] as Mesh))] : [],
  );
  for (const { part } of crowd) home.add(part);
  return crowd;
}

export function releaseCrowd(crowd: CrowdPart[]): void {
  for (const { part } of crowd) {
    part.parent?.remove(part);
    part.dispose();
  }
}

/** Follows the copies, whose world matrices have to be up to date. */
export function arrangeCrowd(crowd: CrowdPart[]): void {
  const place = new Matrix4();
  for (const one of crowd) {
    const { part, copies, last } = one;
    const shown = copies.filter(isShown);
    if (shown.length === last.length && shown.every(({ matrixWorld }, at) => matrixWorld.equals(last[at]!)))
      continue;
    one.last = shown.map(({ matrixWorld }) => matrixWorld.clone());
    const intoHome = part.parent!.matrixWorld.clone().invert();
    part.count = 0;
    for (const copy of shown) {
      const repeated = 'isInstancedMesh' in copy ? copy : undefined;
      for (let index = 0; index < (repeated?.count ?? 1); index++) {
        if (repeated) repeated.getMatrixAt(index, place);
        else place.identity();
        part.setMatrixAt(part.count++, place.premultiply(copy.matrixWorld).premultiply(intoHome));
      }
    }
    part.visible = part.count > 0;
    part.instanceMatrix.needsUpdate = true;
  }
}
