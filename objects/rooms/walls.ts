/*
 * Builds the upright parts of a room: straight and curved walls, windows, balustrades and the ribs
 * of a dome. A skyline function turns a wall's length and height into the points of its top edge,
 * which wall uses both for the solid and for the moulding along it. Straight and curved walls
 * share glazing, but only the straight one cuts real holes. Pieces are made around the origin, and
 * the caller moves a straight wall into place.
 */
import type { Material, Object3D, Path } from 'three';
import { around, type Point, type Workshop } from '../kit/workshop';
import type { Opening, RoomLook, Skyline, WallPlan } from './look';

export interface WallPaints {
  wall: Material;
  timber: Material;
  metal: Material;
  outside: Material;
}

/** The same window several times side by side, around the middle of a wall. */
export const row = (count: number, step: number, opening: Omit<Opening, 'x'>, middle = 0): Opening[] =>
  Array.from({ length: count }, (_, index) => ({ ...opening, x: middle + (index - (count - 1) / 2) * step }));

/**
 * Like the other skylines here, it gives only the points between the two top corners, from right
 * (+x) to left, because wall adds the corners itself. Another order would make the outline cross
 * itself. A rise of 1 on a height of 3 gives [0, 4].
 */
export const gable =
  (rise: number): Skyline =>
  (_length, height) => [[0, height + rise]];

/** A barn's roof, steep and then flat. */
export const gambrel =
  (rise: number): Skyline =>
  (length, height) => [
    [length * 0.33, height + rise * 0.68],
    [0, height + rise],
    [-length * 0.33, height + rise * 0.68],
  ];

export const vault =
  (rise: number): Skyline =>
  (length, height) =>
    Array.from({ length: 13 }, (_, index): [number, number] => {
      // Runs from pi / 14 to 13 * pi / 14: 0 and pi would repeat the wall's corners. The seventh
      // point, at pi / 2, is the top.
      const angle = ((index + 1) / 14) * Math.PI;
      return [(Math.cos(angle) * length) / 2, height + Math.sin(angle) * rise];
    });

export const battlements =
  (count: number, rise: number): Skyline =>
  (length, height) => {
    // There is one gap fewer than there are teeth, all equally wide. A length of 7 with 4 teeth
    // gives steps of 1: tooth from 3.5 to 2.5, gap to 1.5, and so on.
    const step = length / (count * 2 - 1);
    return Array.from({ length: count }, (_, index): [number, number][] => {
      const right = length / 2 - index * 2 * step;
      return [
        [right - (index ? 0 : 0.001), height + rise],
        [right - step + (index === count - 1 ? 0.001 : 0), height + rise],
        ...(index < count - 1
          ? ([
              [right - step, height],
              [right - step * 2, height],
            ] as [number, number][])
          : []),
      ];
    }).flat();
  };

/** Stairs up to the middle and down again. */
export const stepped =
  (steps: number, rise: number, run: number): Skyline =>
  (length, height) => {
    // Two points a step, foot and top. With length 6, height 3, two steps, rise 0.5 and run 1: [2,
    // 3], [2, 3.5], [1, 3.5], [1, 4]. Keep steps * run below half the length, or the two sides
    // cross.
    const half = Array.from({ length: steps }, (_, index): [number, number][] => {
      const x = length / 2 - (index + 1) * run;
      return [
        [x, height + index * rise],
        [x, height + (index + 1) * rise],
      ];
    }).flat();
    // Mirroring alone would lead from the outside in; reversing keeps the walk from right to left.
    return [...half, ...half.map(([x, y]): [number, number] => [-x, y]).reverse()];
  };

/** How steep a pointed window is. */
const PITCH = 0.85;

const trace = <T extends Path>(path: T, { x, y, width, height, round }: Opening, grow = 0): T => {
  // grow widens the outline on every side. An arch keeps its centre, since top and radius grow
  // alike: 1 wide, 2 high and standing at 0.5, it is centred at 2 with or without grow. A full
  // circle takes its radius from the width alone.
  const half = width / 2 + grow;
  if (round === 'full') return path.absarc(x, y + height / 2, half, 0, Math.PI * 2, false) as T;
  const top = y + height + grow;
  path.moveTo(x - half, y - grow);
  path.lineTo(x + half, y - grow);
  if (round === 'arch') path.absarc(x, top - half, half, 0, Math.PI, false);
  else if (round === 'peak') {
    path.lineTo(x + half, top - half * PITCH);
    path.lineTo(x, top);
    path.lineTo(x - half, top - half * PITCH);
  } else {
    path.lineTo(x + half, top);
    path.lineTo(x - half, top);
  }
  path.closePath();
  return path;
};

/** A window's frame, glass and bars on the xy plane. */
export function glazing(
  { THREE, mesh, brick }: Workshop,
  { timber, outside }: Pick<WallPaints, 'timber' | 'outside'>,
  hole: Opening,
): Object3D[] {
  const { x, y, width, height, panes = [2, 2] } = hole;
  const frame = trace(new THREE.Shape(), hole, 0.07);
  frame.holes.push(trace(new THREE.Path(), hole));
  const trim = new THREE.ExtrudeGeometry(frame, { depth: 0.07, bevelEnabled: false, curveSegments: 12 });
  const pane = new THREE.ShapeGeometry(trace(new THREE.Shape(), hole), 12);
  // Bars end at the glass: a round window leaves them less room towards its sides.
  const reach = (from: number) => (hole.round === 'full' ? Math.sqrt(1 - from ** 2) : 1);
  const [columns, rows] = panes;
  // Positions run from -1 to 1 across the window, without the edges: 2 panes give [0], 3 give -1/3
  // and 1/3, and 1 gives no bar.
  const between = (count: number) =>
    Array.from({ length: count - 1 }, (_, index) => ((index + 1) / count) * 2 - 1);
  // The wall's front is at z = 0 and its back at -0.16. The frame stands out to 0.05, while glass
  // and bars sit back in the opening.
  return [
    mesh(trim, timber, [0, 0, -0.02]),
    mesh(pane, outside, [0, 0, -0.1]),
    ...between(columns).map((at) => {
      const tall = height * reach(at);
      return mesh(brick(0.035, tall, 0.03), timber, [x + (at * width) / 2, y + (height - tall) / 2, -0.06]);
    }),
    ...between(rows).map((at) =>
      mesh(brick(width * reach(at), 0.03, 0.03), timber, [x, y + ((at + 1) * height) / 2 - 0.015, -0.06]),
    ),
  ];
}

/** A straight piece of moulding from one point of a wall to another. */
export function moulding(
  { mesh, brick }: Workshop,
  paint: Material,
  [x, y]: [number, number],
  [toX, toY]: [number, number],
  thick: number,
) {
  const length = Math.hypot(toX - x, toY - y);
  const turn = Math.atan2(toY - y, toX - x);
  // Centred on the line, so either end may come first. The extra length lets neighbouring pieces
  // overlap where they meet at an angle.
  return mesh(
    brick(length + thick * 0.7, thick, 0.22).translate(0, -thick / 2, 0),
    paint,
    [(x + toX) / 2, (y + toY) / 2, -0.06],
    [0, 0, turn],
  );
}

/** A wall standing on the x axis, seen from +z. */
export function wall(
  shop: Workshop,
  { walls, height }: RoomLook,
  { windows = [], top }: WallPlan,
  paints: WallPaints,
  length: number,
): Object3D[] {
  const { THREE, mesh, brick, metric } = shop;
  const line = top?.(length, height) ?? [];
  const shape = new THREE.Shape();
  shape
    .moveTo(-length / 2, 0)
    .lineTo(length / 2, 0)
    .lineTo(length / 2, height);
  for (const [x, y] of line) shape.lineTo(x, y);
  shape.lineTo(-length / 2, height);
  shape.closePath();
  for (const hole of windows) shape.holes.push(trace(new THREE.Path(), hole));
  const solid = new THREE.ExtrudeGeometry(shape, { depth: 0.16, bevelEnabled: false, curveSegments: 12 });
  const parts: Object3D[] = [mesh(metric(solid), paints.wall, [0, 0, -0.16])];
  for (const hole of windows) parts.push(...glazing(shop, paints, hole));
  // The rail reaches up to 0.825, so one low window leaves out the whole panelling. A wall without
  // windows passes the test.
  if (walls === 'panels' && windows.every(({ y }) => y > 0.8)) {
    const count = Math.floor((length - 0.2) / 1.05);
    for (let index = 0; index <= count; index++)
      parts.push(mesh(brick(0.05, 0.72, 0.035), paints.timber, [(index - count / 2) * 1.05, 0.08, 0.015]));
    parts.push(mesh(brick(length, 0.045, 0.04), paints.timber, [0, 0.78, 0.015]));
  }
  if (walls === 'shoji') {
    const count = Math.round(length / 0.6);
    const free = (x: number, y: number) =>
      windows.every((hole) => Math.hypot(hole.x - x, hole.y + hole.height / 2 - y) > hole.width / 2 + 0.05);
    for (let column = 0; column <= count; column++)
      for (let y = 0.45; y < height; y += 0.5) {
        const x = (column / count - 0.5) * length;
        const thick = column % 3 ? 0.025 : 0.07;
        // The upright piece hangs from y down to y - 0.5, so it is tested at its middle. The
        // crossbar is tested half a column further on.
        if (free(x, y - 0.25)) parts.push(mesh(brick(thick, 0.5, 0.03), paints.timber, [x, y - 0.5, 0.01]));
        if (column < count && free(x + 0.3, y))
          parts.push(
            mesh(brick(length / count, 0.025, 0.025), paints.timber, [x + length / count / 2, y, 0.01]),
          );
      }
  }
  // In short pieces: hosts look for corners to know where they can't put anything.
  const skirting = new THREE.BoxGeometry(length, 0.13, 0.05, Math.ceil(length / 0.25), 1, 1);
  parts.push(mesh(skirting, paints.timber, [0, 0.065, 0.02]));
  const edge: [number, number][] = [[length / 2, height], ...line, [-length / 2, height]];
  for (const [index, to] of edge.slice(1).entries())
    parts.push(moulding(shop, paints.timber, edge[index]!, to, 0.1));
  return parts;
}

/** Posts and a handrail, where there is nothing but the view. */
export function balustrade(
  { mesh, brick, pole }: Workshop,
  low: number,
  { wall }: WallPaints,
  length: number,
): Object3D[] {
  const count = Math.round(length / 0.34);
  // The height where the two poles of a post meet, both 0.085 thick there. For low = 1 they run
  // from 0.1 to 0.36 and on to 0.92, the underside of the handrail. low has to be above 0.28, or
  // the lower pole has no height.
  const swell = low * 0.36;
  return [
    mesh(brick(length, 0.12, 0.24), wall, [0, 0, -0.08]),
    mesh(brick(length, 0.1, 0.26), wall, [0, low - 0.08, -0.08]),
    ...Array.from({ length: count }, (_, index) => {
      const x = ((index + 0.5) / count - 0.5) * length;
      return [
        mesh(pole(0.045, swell - 0.1, 0.085, 6), wall, [x, 0.1, -0.08]),
        mesh(pole(0.085, low - 0.08 - swell, 0.04, 6), wall, [x, swell, -0.08]),
      ];
    }).flat(),
  ];
}

/** Turns and moves pieces together, each for itself, so that they can be joined with their new neighbours. */
export function moved<T extends Object3D>({ THREE }: Workshop, at: Point, turn: number, pieces: T[]): T[] {
  // Turns first, then shifts. The pieces themselves are changed, so a second call would move them
  // again.
  const way = new THREE.Matrix4().makeRotationY(turn).setPosition(...at);
  for (const piece of pieces) piece.applyMatrix4(way);
  return pieces;
}

/** The third part of a round room's wall, between two angles. */
export function curvedWall(
  shop: Workshop,
  look: RoomLook,
  paints: WallPaints,
  radius: number,
  from: number,
  to: number,
  plan: WallPlan,
): Object3D[] {
  const { mesh, tube, THREE, bar } = shop;
  const spot = (angle: number, y: number, inward = 1): Point => [
    Math.sin(angle) * radius * inward,
    y,
    Math.cos(angle) * radius * inward,
  ];
  const rail = (y: number, thick: number) =>
    mesh(
      tube(
        Array.from({ length: 5 }, (_, index) => spot(from + ((to - from) * index) / 4, y)),
        thick,
        5,
      ),
      paints.timber,
    );
  const solid = new THREE.CylinderGeometry(radius, radius, look.height, 24, 1, true, from, to - from);
  const { uv } = solid.attributes;
  // Stretches the picture coordinates from 0..1 to the wall's real arc length and height, so that
  // a pattern keeps its size on any radius.
  for (let at = 0; at < uv!.count; at++)
    uv!.setXY(at, uv!.getX(at) * (to - from) * radius, uv!.getY(at) * look.height);
  // A flat window has to come inwards until its sides clear the curve, by width ** 2 / (8 *
  // radius). As a share of a radius of 4.88, that is the 0.0052 below.
  const bays = (plan.windows ?? []).flatMap((hole) => {
    // Seen from inside, angles grow to the left, so x is subtracted. glazing then gets x = 0, or
    // the shift would count twice.
    const angle = (from + to) / 2 - hole.x / radius;
    // The glass stands before the wall, which has no holes.
    const at = spot(angle, 0, 0.972 - hole.width ** 2 * 0.0052);
    return moved(shop, at, angle + Math.PI, glazing(shop, paints, { ...hole, x: 0 }));
  });
  return [
    mesh(solid, paints.wall, [0, look.height / 2, 0]),
    ...[from, to].map((angle) => bar(paints.timber, spot(angle, 0), spot(angle, look.height), 0.06)),
    rail(look.height - 0.04, 0.06),
    rail(0.06, 0.07),
    ...bays,
  ];
}

/** The iron ribs of a glass dome. Hosts look them up by name to cut them open above a running game. */
export function domeRibs(
  { part, mesh, tube, THREE }: Workshop,
  { width, height }: RoomLook,
  paint: Material,
) {
  const radius = width / 2 - 0.12;
  // share climbs from the wall's top at 0 to the crown at 1, where the ribs stop 0.2 from the
  // axis.
  const at = (angle: number, share: number): Point => {
    const reach = Math.cos((share * Math.PI) / 2) * radius * 0.96 + 0.2;
    return [
      Math.sin(angle) * reach,
      height + Math.sin((share * Math.PI) / 2) * radius * 0.3,
      Math.cos(angle) * reach,
    ];
  };
  const ribs = around(12, (angle) =>
    mesh(tube([at(angle, 0), at(angle, 0.35), at(angle, 0.7), at(angle, 1)], 0.035, 5), paint),
  );
  const hoops = [0.35, 0.68].map((share) => {
    // At angle 0 the sine is 0, so z is the full reach and the hoop lies on the ribs.
    const [, y, reach] = at(0, share);
    return mesh(new THREE.TorusGeometry(reach, 0.022, 4, 40), paint, [0, y, 0], [Math.PI / 2, 0, 0]);
  });
  return part('Arceaux de la verrière', ...ribs, ...hoops);
}
