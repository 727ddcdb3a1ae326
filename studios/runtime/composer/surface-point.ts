/*
 * Finds the middle of a table's playing surface in world space, from the heights in its anchors
 * and the world matrix of its root.
 */
import { Vector3 } from 'three';
import type { CollectionObject } from '../../../objects/contract';
import { isFiniteNumber } from '../../../shared/values';
import type { Stage } from './stage';

export const childGroups = ({ root }: CollectionObject) =>
  root.children.filter(({ type }) => type === 'Group');

/** The middle of a composed table's playing surface. */
export function surfacePoint({ tableObject }: Stage): Vector3 | undefined {
  if (!tableObject) return undefined;
  const { root, anchors } = tableObject;
  // With playSurfaceY 0.8, no finite groundY and the third child group at 0.1, the local height is
  // 0.9.
  const lifted = isFiniteNumber(anchors.groundY) ? 0 : (childGroups(tableObject)[2]?.position.y ?? 0);
  root.updateWorldMatrix(true, false);
  return new Vector3(0, (anchors.playSurfaceY || 0) + lifted, 0).applyMatrix4(root.matrixWorld);
}
