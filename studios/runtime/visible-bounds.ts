import { Box3, type Material, Matrix4, type Object3D } from 'three';
import { geometryBox, isMesh } from './camera-navigation';
import { materialsOf } from './sparse-view';

/** Glows and cones of light write no depth: they are no part of a thing's size. */
export const isSolid = ({ visible, transparent, depthWrite }: Material): boolean =>
  visible && (!transparent || depthWrite);

export const isShown = (node: Object3D | null): boolean => !node || (node.visible && isShown(node.parent));

function measure(object: Object3D, into: Matrix4): Box3 {
  const box = new Box3();
  const matrix = new Matrix4();
  const grow = (node: Object3D) => {
    if (isMesh(node) && materialsOf(node).some(isSolid))
      box.union(geometryBox(node).clone().applyMatrix4(matrix.multiplyMatrices(into, node.matrixWorld)));
    for (const child of node.children) if (child.visible) grow(child);
  };
  grow(object);
  return box;
}

/** The world box of what there is to see of an object, even while the object itself is put out of sight. */
export function solidBounds(object: Object3D): Box3 {
  object.updateWorldMatrix(true, true);
  return measure(object, new Matrix4());
}

/** The same box in the object's own frame: as its maker built it, wherever it stands and however large. */
export function localBounds(object: Object3D): Box3 {
  object.updateWorldMatrix(true, true);
  return measure(object, object.matrixWorld.clone().invert());
}

/** The world box of what a player sees of an object; empty when that is nothing. */
export const visibleBounds = (object: Object3D): Box3 => (isShown(object) ? solidBounds(object) : new Box3());
