import type { Object3D } from 'three';
import { needsWall } from '../../../shared/decor-kinds';
import { page } from '../../page';
import { type RoomBuild, variantAPI } from './build-record';
import { type DecorationKind, MODELS } from './configuration';
import { markModel } from './model-settings';
import { plainDecoration } from './plain-decorations';
import type { Point } from './primitives';
import { drawTogether } from './together';

type Spot = readonly [at: Point, yaw: number];

/** Where each decoration stands, lies or hangs. */
const SPOTS: Record<DecorationKind, readonly Spot[]> = {
  plant: [[[-5, 0, 1.8], 0]],
  floorlamp: [[[6.3, 0, 2.5], 0]],
  sideboard: [[[-6.7, 0, 0.6], Math.PI / 2]],
  vase: [[[6.6, 0, -0.3], 0]],
  books: [[[3.8, 1.11, -5.4], 0]],
  frame: [[[-7.87, 2, 1.6], Math.PI / 2]],
  sconces: [
    [[-7.7, 2.75, -1.5], Math.PI / 2],
    [[7.7, 2.75, -1.5], -Math.PI / 2],
  ],
};
/** The plain picture hangs by its middle, and the plain plant knows its own place. */
const PLAIN_SPOTS: Partial<Record<DecorationKind, Spot>> = {
  frame: [[-7.87, 2.8, 1.6], Math.PI / 2],
  plant: [[0, 0, 0], 0],
  sconces: [[0, 0, 0], 0],
};

/** Without walls it would hang in the air, and it goes with its wall when that one is out of sight. */
function hang({ hasArchitecture, walls }: RoomBuild, item: Object3D): void {
  item.userData.kvNeedsWall = true;
  item.visible = hasArchitecture;
  const wall = walls.find(({ side }) => side === Math.sign(item.position.x));
  wall?.hung.push(item);
}

function place(root: Object3D, item: Object3D, [at, yaw]: Spot): void {
  item.position.set(...at);
  item.rotation.y = yaw;
  root.add(item);
}

export function addDecoration(
  build: RoomBuild,
  root: Object3D,
  kind: DecorationKind,
  model: string = MODELS[kind][0],
): void {
  const id = `${kind}-${model}`;
  if (page.kvBuildDecoration) {
    // A room with walls has its plants already.
    if (kind === 'plant' && build.hasArchitecture) return;
    const made = page.kvBuildDecoration(kind, model, variantAPI(build, build.config.timeOfDay));
    if (made) {
      drawTogether(build.shop, made);
      const spots = SPOTS[kind];
      const items = spots.map((spot) => {
        const item = spots.length > 1 ? made.clone() : made;
        place(root, item, spot);
        return markModel(item, id);
      });
      build.equals.push(items);
      if (needsWall(kind)) for (const item of items) hang(build, item);
      return;
    }
  }
  const item = plainDecoration(build, kind);
  place(root, drawTogether(build.shop, item), PLAIN_SPOTS[kind] ?? SPOTS[kind][0]!);
  if (kind !== 'plant') markModel(item, id);
}
