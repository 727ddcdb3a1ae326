import { type Box3, Matrix4, Quaternion, Vector3 } from 'three';
import { FLOOR_Y, type SeatShape } from './stage';

export interface SeatPose {
  position: Vector3;
  yaw: number;
  scale: number;
}

export interface SeatRing {
  /** By seat index; nothing where a seat has no model. */
  poses: (SeatPose | undefined)[];
  /** Table and seats together. */
  bounds: Box3;
  /** Half of what the whole takes up on the floor. */
  radius: { x: number; z: number };
}

/** What stays free between two neighbours. */
const BETWEEN = 0.03;
/** A seat is never smaller than this share of its size. */
const SMALLEST = 0.3;

const UP = new Vector3(0, 1, 0);

const matrixOf = ({ position, yaw, scale }: SeatPose): Matrix4 =>
  new Matrix4().compose(position, new Quaternion().setFromAxisAngle(UP, yaw), new Vector3().setScalar(scale));

/** Whether a corner of one seat lies within the other, or nearly so. */
function standsIn(one: SeatShape, at: SeatPose, other: SeatShape, where: SeatPose): boolean {
  const toOther = matrixOf(where).invert().multiply(matrixOf(at));
  const { min, max } = other.box.clone().expandByScalar(BETWEEN / where.scale);
  return [one.box.min.x, one.box.max.x].some((x) =>
    [one.box.min.z, one.box.max.z].some((z) => {
      const corner = new Vector3(x, one.ground, z).applyMatrix4(toOther);
      return corner.x > min.x && corner.x < max.x && corner.z > min.z && corner.z < max.z;
    }),
  );
}

/**
 * Seats on an ellipse around the table, the first in front, the next ones to its left. Two players sit at the two ends
 * instead. Where seats would touch, a game makes them smaller, so that the table stays in its place; elsewhere the ring
 * grows.
 */
export function seatRing(
  shapes: readonly (SeatShape | undefined)[],
  table: Box3,
  { game = false } = {},
): SeatRing {
  const count = shapes.length;
  const middle = table.getCenter(new Vector3());
  const size = table.getSize(new Vector3());
  let [forward, side, back] = [0.3, 0.25, 0.25];
  for (const shape of shapes) {
    if (!shape) continue;
    const { scale, box } = shape;
    forward = Math.max(forward, scale * box.max.z);
    back = Math.max(back, -scale * box.min.z);
    side = Math.max(side, scale * Math.max(Math.abs(box.min.x), Math.abs(box.max.x)));
  }
  let rx = Math.max(0.6, size.x / 2) + forward + 0.18;
  let rz = Math.max(0.5, size.z / 2) + forward + 0.18;
  const perimeter = 2 * Math.PI * Math.sqrt((rx ** 2 + rz ** 2) / 2);
  const crowding = Math.max(1, (count * side * 2.05) / perimeter);
  if (!game) {
    rx *= crowding;
    rz *= crowding;
  }

  const start = game && count === 2 ? 0 : Math.PI / 2;
  const pose = ({ scale: own, ground }: SeatShape, index: number, shrink: number): SeatPose => {
    const angle = start + (index / count) * 2 * Math.PI;
    const scale = own * shrink;
    const x = middle.x + rx * Math.cos(angle);
    const z = middle.z + rz * Math.sin(angle);
    return {
      position: new Vector3(x, FLOOR_Y - ground * scale, z),
      yaw: Math.atan2(middle.x - x, middle.z - z),
      scale,
    };
  };
  const posesAt = (shrink: number) => shapes.map((shape, index) => shape && pose(shape, index, shrink));
  const areCrowded = (poses: SeatRing['poses']) =>
    shapes.some((shape, index) => {
      const next = (index + 1) % count;
      const [other, at, where] = [shapes[next], poses[index], poses[next]];
      if (!shape || !other || !at || !where || next === index) return false;
      return standsIn(shape, at, other, where) || standsIn(other, where, shape, at);
    });
  let shrink = game ? 1 / crowding : 1;
  let poses = posesAt(shrink);
  // Seats come nearer to each other towards the table, and at the ends of a long one.
  while (game && shrink > SMALLEST && areCrowded(poses)) poses = posesAt((shrink *= 0.96));

  const bounds = table.clone();
  for (const [index, at] of poses.entries())
    if (at) bounds.union(shapes[index]!.box.clone().applyMatrix4(matrixOf(at)));
  const radius = poses.some(Boolean)
    ? { x: rx + back + side, z: rz + back + side }
    : { x: Math.max(3, size.x / 2 + 1), z: Math.max(2.5, size.z / 2 + 1) };
  return { poses, bounds, radius };
}
