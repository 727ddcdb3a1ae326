/*
 * Works out the box and the floor height that keep the camera in check, from whatever `viewer`
 * holds at that moment. `refreshBounds` picks the box, derives the floor from it, widens the box
 * for parts that can move, and hands the result to `engine.navigation`. Nothing is remembered
 * between calls, so it has to run again after the object, focus, view or values change.
 */
import { type Box3, type CylinderGeometry, type Mesh, type Object3D, Vector3 } from 'three';
import { isFiniteNumber } from '../../shared/values';
import { isMesh, navigationBounds, navigationFloorY } from '../runtime/camera-navigation';
import { isRoom, viewer } from './state';

/** The disc that cards lie on. */
const CARD_GROUND = 5.6;

const isCardGround = ({ geometry }: Mesh) =>
  geometry.type === 'CylinderGeometry' && (geometry as CylinderGeometry).parameters.radiusTop === CARD_GROUND;

const isCards = () => viewer.item?.kind === 'cards' && !viewer.item.legacy;

/** An object that names no ground of its own stands on a pedestal, which is not part of it. */
export const standsOnBase = () => !viewer.item?.legacy && !isFiniteNumber(viewer.object?.anchors?.groundY);

const isFurnished = () => ['table', 'furniture'].includes(viewer.item?.kind ?? '');

function boundsOf(root: Object3D): Box3 {
  const { focus, object } = viewer;
  if (focus) return navigationBounds(focus);
  // `union` grows the first box in place, so one box ends up around the inspectable parts. With no
  // such part the value for `null` is returned, and `refreshBounds` measures the root instead if
  // that is empty.
  if (isCards()) {
    const [first, ...others] = object!.inspectables.map((part) => navigationBounds(part));
    return others.reduce((whole, box) => whole.union(box), first ?? navigationBounds(null));
  }
  return navigationBounds(root, {
    ignoreStudioBase: standsOnBase() && isFurnished(),
    ignoreEnvironment: Boolean(root.userData.kvAuthoredCollection),
  });
}

/** What the object stands on when it is shown alone. */
function supportsOf(root: Object3D): Object3D[] {
  if (isCards())
    return root.children.filter(
      ({ type, visible, children }) =>
        type === 'Group' && visible && children.some((child) => isMesh(child) && isCardGround(child)),
    );
  // Child order matters here: a pedestal mesh counts only among the first three children of the
  // root.
  return standsOnBase() && isFurnished()
    ? root.children.slice(0, 3).filter((child) => child.visible && isMesh(child))
    : [];
}

function floorOf(root: Object3D, bounds: Box3): number {
  const { object, roomContext, roomView } = viewer;
  const ground = object!.anchors?.groundY;
  const supports = supportsOf(root);
  // A visible support beats both `groundY` and the terrain, and of several the highest top is the
  // floor.
  if (supports.length) return Math.max(...supports.map((support) => navigationBounds(support).max.y));
  const floor = isFiniteNumber(ground)
    ? ground
    : ((isRoom() ? navigationFloorY(root) : null) ?? bounds.min.y);
  // Terrain can lower the floor but not raise it: floor 0 with terrain at -0.3 gives -0.3, with
  // terrain at 0.2 it stays 0.
  const terrain = roomView === 'exterior' ? roomContext?.terrainWorldY : null;
  return Math.min(floor, terrain ?? floor);
}

/** Leaves room for what comes out when the object is opened or taken apart. */
function growForParts(bounds: Box3): void {
  const { explodedView, boxOpen, exploded } = viewer.values;
  const kind = viewer.item!.kind;
  bounds.expandByScalar(0.04);
  if (explodedView) {
    bounds.max.y += kind === 'table' ? 0.42 : 0.34;
    if (kind === 'furniture') bounds.min.z -= 0.22;
  }
  if (kind === 'cards' && (boxOpen || exploded)) {
    bounds.max.y += 3.45;
    // The vector moves both ends, so the box gains 3.45 in front and behind, while the line above
    // raises the top alone.
    bounds.expandByVector(new Vector3(0, 0, 3.45));
  }
}

/** Tells the camera's guard what is shown now. */
export function refreshBounds(): void {
  const { engine, object, item } = viewer;
  if (!engine || !object || !item) return;
  // A focus left from another object would give the box of something that is no longer
  // inspectable.
  if (viewer.focus && !object.inspectables.includes(viewer.focus)) viewer.focus = undefined;
  const { root } = object;
  let bounds = boundsOf(root);
  if (bounds.isEmpty()) bounds = navigationBounds(root);
  // Comes before `growForParts`, whose 0.04 margin would otherwise also sink a floor taken from
  // `bounds.min.y`.
  const floorY = floorOf(root, bounds);
  if (!isRoom() && !item.legacy) growForParts(bounds);
  engine.navigation.setBounds({ bounds, mode: isRoom() ? 'interior' : 'object', floorY });
  const isSparse = !isRoom() && root.userData.kvAuthoredCollection;
  engine.navigation.setSparseRoot(isSparse ? (viewer.focus ?? root) : null, viewer.values);
}
