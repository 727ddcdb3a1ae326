/*
 * Scales table and seats to matching heights, stands them on the floor and fits a room or a plain
 * floor around them. The work goes from the table outwards: table scale, seat measures, seat
 * rings, room or floor, and decor last, with later steps reading what earlier ones left on the
 * stage. One ring follows the saved number of seats and decides the space to keep; another follows
 * the present number and poses the copies.
 */
import { Box3, Mesh, MeshStandardMaterial, PlaneGeometry, sRGBEncoding, Vector3 } from 'three';
import type { CollectionObject } from '../../../objects/contract';
import { isFiniteNumber } from '../../../shared/values';
import { picture } from '../../tables/materials/sheet';
import { parquet } from '../evening-floor';
import { localBounds, solidBounds } from '../visible-bounds';
import { layoutDecor } from './decor-layout';
import { olderChairs } from './older-pieces';
import { corners, flatFloor, placeInsideRoom } from './room-fit';
import { seatRing } from './seat-ring';
import { FLOOR_Y, type Stage, TABLE_HEIGHT } from './stage';
import { childGroups } from './surface-point';

/** Every seat lies at this share of the table's height. */
const SEAT_SHARE = 0.58;

/**
 * A model's own anchor wins, even when it is 0; otherwise the lowest point of its box counts as
 * its ground.
 */
const groundOf = ({ anchors }: CollectionObject, box: Box3): number =>
  isFiniteNumber(anchors.groundY) ? anchors.groundY : box.min.y;

function standTable(table: CollectionObject): void {
  const { root, anchors } = table;
  const box = localBounds(root);
  const ground = groundOf(table, box);
  const height = anchors.playSurfaceY || Math.max(0.45, 0.62 * box.max.y);
  // A surface 0.9 above the ground gives 0.72 / 0.9 = 0.8. The lower limit of 0.2 keeps the scale
  // from exceeding 3.6.
  const scale = TABLE_HEIGHT / Math.max(0.2, height - ground);
  root.scale.setScalar(scale);
  // The ground may lie off the model's origin: with ground at -0.1 and scale 0.8 the root goes
  // 0.08 above FLOOR_Y, which brings the ground exactly to the floor.
  root.position.set(0, FLOOR_Y - ground * scale, 0);
  root.updateWorldMatrix(true, true);
}

function surfaceHeight({ tableObject }: Stage, table: Box3): number {
  if (!tableObject) return Math.max(0.7, table.max.y - FLOOR_Y);
  const { root, anchors } = tableObject;
  return (anchors.playSurfaceY || 0.5) * root.scale.y + root.position.y - FLOOR_Y;
}

function measureSeats(stage: Stage, tableHeight: number): void {
  for (const prototype of stage.seatPrototypes.values()) {
    const { object } = prototype;
    prototype.box = localBounds(object.root);
    prototype.ground = groundOf(object, prototype.box);
    const { seatSurfaceY } = object.anchors;
    const surface = isFiniteNumber(seatSurfaceY)
      ? seatSurfaceY - prototype.ground
      : localBounds(childGroups(object)[1] ?? object.root).max.y;
    // With the table surface at 0.72 a seat belongs at 0.4176, so a model whose seat lies 0.45
    // above its ground is scaled by 0.928.
    prototype.scale = (tableHeight * SEAT_SHARE) / Math.max(0.22, surface);
  }
}

export function releaseFloor(stage: Stage): void {
  if (!stage.floor) return;
  stage.floor.parent?.remove(stage.floor);
  stage.floor.geometry.dispose();
  const paint = stage.floor.material as MeshStandardMaterial;
  // Disposing of a material does not free its texture, so the map is released separately.
  paint.map?.dispose();
  paint.dispose();
  stage.floor = undefined;
}

/** The length of a piece of parquet, in metres. */
const BOARDS = 1.6;

/** A plain floor for a salon that has no room. */
function layPresentationFloor(stage: Stage, middle: number, game: Box3): void {
  // Needs the gameRadius that layout has just set. A radius of 3 by 2.5 gives a floor of 12 by
  // 5.8, since 2 * 3 + 2 stays below the least width.
  const width = Math.max(2 * stage.gameRadius.x + 2, 12);
  const depth = 2 * stage.gameRadius.z + 0.8;
  const map = picture(parquet(), [width / BOARDS, depth / BOARDS]);
  map.encoding = sRGBEncoding;
  const paint = new MeshStandardMaterial({ map, color: 0x7a7488, roughness: 0.94, metalness: 0.03 });
  const floor = new Mesh(new PlaneGeometry(width, depth), paint);
  floor.name = 'Plancher de présentation du salon';
  floor.rotation.x = -Math.PI / 2;
  floor.position.set(middle, FLOOR_Y - 0.012, 0);
  floor.receiveShadow = true;
  stage.group.add(floor);
  stage.floor = floor;
  const bounds = new Box3(
    new Vector3(middle - width / 2, FLOOR_Y, -depth / 2),
    new Vector3(middle + width / 2, FLOOR_Y, depth / 2),
  );
  stage.floorInfo = { ...flatFloor(bounds), gameBounds: corners(game) };
}

/**
 * Sizes and places everything. Table and room follow the saved salon alone; a game only decides which seats are there and
 * how close they stand.
 */
export function layout(stage: Stage): void {
  if (stage.tableObject) standTable(stage.tableObject);
  const tableBox = stage.table ? solidBounds(stage.table) : new Box3();
  if (tableBox.isEmpty()) throw new Error('La table du salon ne peut pas être cadrée.');
  measureSeats(stage, surfaceHeight(stage, tableBox));

  // The prototypes themselves serve as seat shapes, so measureSeats must have filled in their
  // scale, box and ground before this.
  const shapes = (count: number) =>
    Array.from({ length: count }, (_, index) => stage.seatPrototypes.get(stage.seatIds[index] ?? ''));
  const { count, anchorCount } = stage.key;
  // Players who come to a salon without seats bring theirs, and still need a floor under them.
  const canonical = seatRing(shapes(anchorCount || Math.min(4, count)), tableBox);
  const actual = seatRing(shapes(count), tableBox, { game: stage.mode === 'game' });
  for (const seat of stage.seats) {
    const { position, yaw, scale } = actual.poses[seat.userData.seatIndex as number]!;
    seat.position.copy(position);
    seat.rotation.set(0, yaw, 0);
    seat.scale.setScalar(scale);
    seat.updateWorldMatrix(true, true);
  }
  stage.gameRadius = canonical.radius;
  // A salon for two leaves both ends of its table free, where other players may sit in a game.
  const [seat] = stage.seatPrototypes.values();
  // Four of the first seat model; without any model the ring adds nothing beyond the table's own
  // box.
  const around = seatRing([seat, seat, seat, seat], tableBox, { game: true });
  // The union widens the box in place, so the room is placed around the wider box and gameSpace
  // keeps it too.
  canonical.bounds.union(around.bounds).union(olderChairs(stage, tableBox));

  releaseFloor(stage);
  if (stage.roomObject) placeInsideRoom(stage, stage.roomObject, canonical.bounds);
  else layPresentationFloor(stage, tableBox.getCenter(new Vector3()).x, actual.bounds);
  stage.gameSpace = canonical.bounds;
  layoutDecor(stage);
}
