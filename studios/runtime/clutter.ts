/*
 * Takes demonstration props out of sight on the page's own tables without removing them from the
 * scene. Two groups are reached through the page, the rest by walking every table model for parts
 * of an exact geometry size.
 */
import type { BoxGeometry, CylinderGeometry, Object3D } from 'three';
import { page } from '../page';
import { isMesh } from './camera-navigation';

declare module '../page' {
  interface StudioRuntime {
    /** Hides what the tables show for demonstration only: cards, chips, coins. A game brings its own. */
    kvCleanOriginalTables(): void;
    kvRemovedTableClutter: Object3D[];
  }
}

function sizeOf(node: Object3D, type: string) {
  return isMesh(node) && node.geometry.type === type
    ? (node.geometry as BoxGeometry & CylinderGeometry).parameters
    : undefined;
}

/** Chip racks and coins are known by their exact shape. */
function isRackFloor(node: Object3D): boolean {
  const box = sizeOf(node, 'BoxGeometry');
  return box?.width === 1.35 && box.height === 0.08 && box.depth === 0.36;
}
function isCoin(node: Object3D): boolean {
  const cylinder = sizeOf(node, 'CylinderGeometry');
  return cylinder?.radiusTop === 0.068 && cylinder.height === 0.02;
}

/**
 * The flag is what the search for the playing surface in camera-views skips by. A repeated pass
 * lists no object twice.
 */
function hide(object: Object3D | undefined) {
  if (!object) return;
  object.visible = false;
  object.userData.kvHiddenClutter = true;
  if (!page.kvRemovedTableClutter!.includes(object)) page.kvRemovedTableClutter!.push(object);
}

page.kvCleanOriginalTables = () => {
  page.kvRemovedTableClutter ??= [];
  hide(page.gameplayGroup);
  hide(page.animatedProps?.casinoDynamicStack);
  for (const table of Object.values(page.tableModels))
    table.traverse((node) => {
      // A rack is found by its floor but hidden through the floor's direct parent, so everything
      // beside the floor goes with it.
      if (isCoin(node) || node.children.some(isRackFloor)) hide(node);
    });
};
