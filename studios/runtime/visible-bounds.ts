import { Box3, type Material, type Object3D } from 'three';
import { geometryBox, isMesh } from './camera-navigation';
import { materialsOf } from './sparse-view';

/** Glows and cones of light write no depth: they are no part of a thing's size. */
export const isSolid = ({ visible, transparent, depthWrite }: Material): boolean =>
  visible && (!transparent || depthWrite);

const isShown = (node: Object3D | null): boolean => !node || (node.visible && isShown(node.parent));

/** The world box of what a player sees of an object; empty when that is nothing. */
export function visibleBounds(object: Object3D): Box3 {
  const box = new Box3();
  if (!isShown(object)) return box;
  object.updateWorldMatrix(true, true);
  object.traverseVisible((node) => {
    if (isMesh(node) && materialsOf(node).some(isSolid))
      box.union(geometryBox(node).clone().applyMatrix4(node.matrixWorld));
  });
  return box;
}
