import { type BufferGeometry, InstancedMesh, type Material, Matrix4, type Mesh, type Object3D } from 'three';
import { isMesh } from '../camera-navigation';
import type { SeatPrototype, Stage } from './stage';

/** The camera doesn't see this layer: what lies there is measured and picked, and drawn by its crowd. */
const DRAWN_TOGETHER = 30;

/** The same part of every copy of a seat, drawn at once. */
export interface CrowdPart {
  part: InstancedMesh;
  /** The mesh in each copy, with the places of what it repeats itself. */
  copies: (Mesh | InstancedMesh)[];
  /** Where the copies stood when they were last followed. */
  last: Matrix4[];
}

const isShown = (node: Object3D | null): boolean => !node || (node.visible && isShown(node.parent));

function gather(copies: (Mesh | InstancedMesh)[]): CrowdPart {
  const [first] = copies as [Mesh | InstancedMesh];
  const repeated = 'isInstancedMesh' in first ? first.count : 1;
  const part = new InstancedMesh(
    first.geometry as BufferGeometry,
    first.material as Material,
    copies.length * repeated,
  );
  part.name = first.name;
  part.castShadow = first.castShadow;
  part.receiveShadow = first.receiveShadow;
  // Its own bounds are those of a single seat.
  part.frustumCulled = false;
  part.visible = false;
  for (const copy of copies) copy.layers.set(DRAWN_TOGETHER);
  return { part, copies, last: [] };
}

/** Twenty equal chairs cost as much as one: their copies only tell where each part stands. */
export function gatherSeats(stage: Stage, { clones }: SeatPrototype): void {
  if (clones.length < 2) return;
  for (const [index, node] of clones[0]!.entries()) {
    if (!isMesh(node)) continue;
    const crowd = gather(clones.map((nodes) => nodes[index] as Mesh));
    stage.crowd.push(crowd);
    stage.group.add(crowd.part);
  }
}

export function releaseCrowd(stage: Stage): void {
  for (const { part } of stage.crowd) {
    part.parent?.remove(part);
    part.dispose();
  }
  stage.crowd = [];
}

/** Follows the copies, whose world matrices have to be up to date. */
export function arrangeCrowd({ crowd }: Stage): void {
  const place = new Matrix4();
  for (const one of crowd) {
    const { part, copies, last } = one;
    const shown = copies.filter(isShown);
    if (shown.length === last.length && shown.every(({ matrixWorld }, at) => matrixWorld.equals(last[at]!)))
      continue;
    one.last = shown.map(({ matrixWorld }) => matrixWorld.clone());
    part.count = 0;
    for (const copy of shown) {
      const repeated = 'isInstancedMesh' in copy ? copy : undefined;
      for (let index = 0; index < (repeated?.count ?? 1); index++) {
        if (repeated) repeated.getMatrixAt(index, place);
        else place.identity();
        part.setMatrixAt(part.count++, place.premultiply(copy.matrixWorld));
      }
    }
    part.visible = part.count > 0;
    part.instanceMatrix.needsUpdate = true;
  }
}
