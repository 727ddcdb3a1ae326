import { Box3, type PerspectiveCamera, Vector3 } from 'three';
import type { OrbitControls } from 'three/examples/jsm/controls/OrbitControls';
import type { Rectangle, SeatLayout } from '../../shared/protocol/studio';
import { chairRing } from './chair-ring';

/** What a game is played on: the table and what stands around it, as world boxes. */
export interface GameScene {
  table: Box3;
  /** By seat index; a seat that isn't there has no box. */
  seats: (Box3 | undefined)[];
  /** The middle of the playing surface. */
  surface: Vector3;
  /** How large the table is beside the page's own ones. */
  size?: number;
}

/** The frame and the part of it that the application leaves to the game. */
export interface GameWindow {
  area: Rectangle;
  fullWidth: number;
  fullHeight: number;
}

const LABEL_HEIGHT = 28;
/** The more players, the narrower their labels. */
const LABEL_WIDTHS: [players: number, width: number][] = [
  [2, 100],
  [4, 94],
  [6, 84],
  [12, 68],
  [Number.POSITIVE_INFINITY, 58],
];
const labelWidthFor = (players: number) => LABEL_WIDTHS.find(([most]) => players <= most)![1];

/** The share of the area that table and seats may fill. */
const fillFor = (players: number) => (players > 2 && players < 7 ? 0.9 : 0.92);

/** From above, a little from the players' side. */
const FROM_ABOVE = new Vector3(0, 1, 0.08).normalize();

export const cornersOf = ({ min, max }: Box3): Vector3[] =>
  [min.x, max.x].flatMap((x) =>
    [min.y, max.y].flatMap((y) => [min.z, max.z].map((z) => new Vector3(x, y, z))),
  );

/**
 * Where the player of a seat belongs: at the chair's back, or on an ellipse around a table without chairs. The ellipse
 * begins at the bottom of the picture, which in an upright one is an end of the table.
 */
function seatAnchor(
  index: number,
  count: number,
  { table, seats, size = 1 }: GameScene,
  center: Vector3,
  isUpright: boolean,
): Vector3 {
  const seat = seats[index];
  if (seat && !seat.isEmpty()) {
    const anchor = seat.getCenter(new Vector3());
    anchor.y = seat.max.y - 0.18 * (seat.max.y - seat.min.y);
    return anchor;
  }
  const ring = chairRing(table.getSize(new Vector3()).divideScalar(size));
  const angle = (isUpright ? Math.PI : Math.PI / 2) + (index / count) * 2 * Math.PI;
  return new Vector3(
    center.x + Math.cos(angle) * ring.x * size,
    table.isEmpty() ? center.y : table.max.y,
    center.z + Math.sin(angle) * ring.z * size,
  );
}

/**
 * The seat at the bottom of the picture, the middle one where several lie equally low. Of two that face each other
 * across the picture it is the left one, which lies at the bottom once the window is turned upright.
 */
function nearestSeat(projected: Vector3[]): number {
  let best = 0;
  projected.forEach((point, index) => {
    const other = projected[best]!;
    const lower = other.y - point.y;
    const nearer = Math.abs(other.x) - Math.abs(point.x);
    const left = Math.abs(nearer) < 1e-6 && point.x < other.x;
    if (lower > 0.01 || (Math.abs(lower) <= 0.01 && (nearer > 1e-6 || left))) best = index;
  });
  return best;
}

/**
 * Looks down on a game so that the table, every seat and every player's label fit into the area that the application
 * leaves free. `rotation` is told which seat lies at the bottom of the picture and answers which one the first player
 * takes. Nothing comes back, and the camera stays, when there is nothing to see.
 */
export function frameGame(
  scene: GameScene,
  camera: PerspectiveCamera,
  controls: OrbitControls,
  playerIds: readonly string[],
  { area, fullWidth, fullHeight }: GameWindow,
  rotation: (nearest: number) => number = (nearest) => nearest,
): SeatLayout | undefined {
  const boxes = [scene.table, ...scene.seats].filter((box): box is Box3 => Boolean(box && !box.isEmpty()));
  const all = boxes.reduce((union, box) => union.union(box), new Box3());
  if (all.isEmpty()) return undefined;

  const count = playerIds.length;
  const labelWidth = labelWidthFor(count);
  const framing = fillFor(count);
  const center = all.getCenter(new Vector3());
  const share = { x: area.width / fullWidth, y: area.height / fullHeight };

  let distance = 1;
  const look = () => {
    camera.position.copy(center).addScaledVector(FROM_ABOVE, distance);
    camera.lookAt(center);
    camera.updateMatrixWorld();
  };
  // In an upright area the table stands upright too.
  const isUpright = area.width < area.height;
  if (isUpright) camera.up.set(1, 0, 0);
  else camera.up.set(0, 0, -1);
  camera.clearViewOffset();
  camera.aspect = fullWidth / fullHeight;
  camera.updateProjectionMatrix();
  look();

  const right = new Vector3().setFromMatrixColumn(camera.matrixWorld, 0);
  const up = new Vector3().setFromMatrixColumn(camera.matrixWorld, 1);
  const tall = Math.tan((camera.fov * Math.PI) / 360);
  const wide = tall * camera.aspect;
  for (const corner of cornersOf(all)) {
    const from = corner.sub(center);
    const nearer = from.dot(FROM_ABOVE);
    distance = Math.max(
      distance,
      nearer + Math.abs(from.dot(right)) / (wide * framing * share.x),
      nearer + Math.abs(from.dot(up)) / (tall * framing * share.y),
    );
  }
  look();

  const anchors = playerIds.map((_, index) => seatAnchor(index, count, scene, center, isUpright));
  const project = (point: Vector3) => point.clone().project(camera);
  // The labels lie beyond the seats; stepping back changes their places a little less than it should.
  const room = {
    x: Math.max(0.3, 0.97 - labelWidth / area.width) * share.x,
    y: Math.max(0.3, 0.95 - LABEL_HEIGHT / area.height) * share.y,
  };
  for (let pass = 0; pass < 3; pass++) {
    const excess = Math.max(
      1,
      ...anchors.map(project).flatMap(({ x, y }) => [Math.abs(x) / room.x, Math.abs(y) / room.y]),
    );
    if (excess <= 1.001) break;
    distance *= excess * 1.015;
    look();
  }

  controls.target.copy(center);
  controls.enabled = false;
  controls.autoRotate = false;
  controls.minDistance = 0.1;
  controls.maxDistance = Math.max(80, 2 * distance);
  controls.minPolarAngle = 0;
  controls.maxPolarAngle = Math.PI;

  const offset = count ? rotation(nearestSeat(anchors.map(project))) : 0;
  camera.setViewOffset(
    fullWidth,
    fullHeight,
    fullWidth / 2 - area.x - area.width / 2,
    fullHeight / 2 - area.y - area.height / 2,
    fullWidth,
    fullHeight,
  );

  /** From the world to shares of the area. */
  const inArea = (point: Vector3) => {
    const { x, y, z } = project(point);
    return {
      x: (((x + 1) * fullWidth) / 2 - area.x) / area.width,
      y: (((1 - y) * fullHeight) / 2 - area.y) / area.height,
      z,
    };
  };
  const place = (point: Vector3) => {
    const { x, y } = inArea(point);
    return { x, y };
  };

  return {
    playerIds: [...playerIds],
    positions: playerIds.map((playerId, index) => {
      const seatIndex = (offset + index) % count;
      return { playerId, seatIndex, ...place(anchors[seatIndex]!) };
    }),
    labelWidth,
    labelHeight: LABEL_HEIGHT,
    framing,
    table: place(scene.surface),
    viewport: { ...area },
    bounds: boxes.map((box) =>
      cornersOf(box).map((corner) => {
        const { x, y, z } = inArea(corner);
        return { x: 2 * x - 1, y: 1 - 2 * y, z };
      }),
    ),
  };
}
