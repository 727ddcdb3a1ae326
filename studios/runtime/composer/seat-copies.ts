/*
 * Puts a clone of a seat model at every seat index that has one, and keeps the clones in the pose
 * of their prototype. Building first clears the previous clones and crowd, and gathers the new
 * clones into the crowd once all of them exist. Later calls carry movements over by node index, so
 * prototype and clone have to list their nodes in the same order.
 */
import type { Object3D } from 'three';
import { gatherCopies, releaseCrowd } from '../crowd';
import type { SeatPrototype, Stage } from './stage';

const nodesBelow = (root: Object3D): Object3D[] => {
  const nodes: Object3D[] = [];
  root.traverse((node) => {
    // The root stays out, so that following the model never overwrites where layout put the copy.
    if (node !== root) nodes.push(node);
  });
  return nodes;
};

export function removeSeatCopies(stage: Stage): void {
  releaseCrowd(stage.crowd);
  stage.crowd = [];
  for (const seat of stage.seats) {
    seat.parent?.remove(seat);
    // Geometry and paint belong to the model; the places of its stitches were copied.
    seat.traverse((node) => (node as { dispose?(): void }).dispose?.());
  }
  stage.seats = [];
  for (const prototype of stage.seatPrototypes.values()) prototype.clones = [];
}

/** One copy of its model for every seat that somebody may take. */
export function buildSeatClones(stage: Stage): void {
  removeSeatCopies(stage);
  for (let index = 0; index < stage.key.count; index++) {
    const id = stage.seatIds[index];
    const prototype = id && stage.seatPrototypes.get(id);
    if (!prototype) continue;
    const copy = prototype.object.root.clone(true);
    copy.name = `Siège du joueur · ${index}`;
    // Indices without a model get no copy, so a place in stage.seats may differ from the seat
    // index; layout finds the pose through seatIndex.
    copy.userData = { ...prototype.object.root.userData, seat: true, seatIndex: index, kvLibraryId: id };
    stage.group.add(copy);
    stage.seats.push(copy);
    prototype.clones.push(nodesBelow(copy));
  }
  for (const { clones } of stage.seatPrototypes.values())
    stage.crowd.push(...gatherCopies(clones, stage.group));
  syncSeatPoses(stage, true);
}

const poseOf = ({ position, quaternion, scale, visible }: Object3D): number[] => [
  position.x,
  position.y,
  position.z,
  quaternion.x,
  quaternion.y,
  quaternion.z,
  quaternion.w,
  scale.x,
  scale.y,
  scale.z,
  Number(visible),
];

function follow(copy: Object3D, node: Object3D): void {
  copy.position.copy(node.position);
  copy.quaternion.copy(node.quaternion);
  copy.scale.copy(node.scale);
  copy.visible = node.visible;
  // Without automatic updates three.js does not rebuild the matrix from position, rotation and
  // scale, so it is copied as well.
  if (!copy.matrixAutoUpdate) copy.matrix.copy(node.matrix);
}

/** Only the model itself moves; whatever moved since the last time is repeated by its copies. */
function syncPrototype(prototype: SeatPrototype, force: boolean): void {
  const nodes = nodesBelow(prototype.object.root);
  // With another number of nodes the remembered poses no longer match their indices, so every node
  // is repeated.
  if (nodes.length !== prototype.nodes.length) prototype.last = [];
  prototype.nodes = nodes;
  nodes.forEach((node, index) => {
    const pose = poseOf(node);
    const last = prototype.last[index];
    if (!force && last && pose.every((value, at) => value === last[at])) return;
    prototype.last[index] = pose;
    // A node added to the model after cloning has no counterpart in the copy and is passed over.
    for (const copy of prototype.clones) if (copy[index]) follow(copy[index], node);
  });
}

export function syncSeatPoses(stage: Stage, force = false): void {
  for (const prototype of stage.seatPrototypes.values()) syncPrototype(prototype, force);
}
