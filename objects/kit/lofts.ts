import type { BufferGeometry, Shape } from 'three';
import type { Three } from '../contract';
import { keepLaid } from './smooth';
import { around, type Point } from './workshop';

export type Spot = [x: number, y: number];

/** One place on a line that bends. */
export const spot = <T extends number[]>(...along: T): T => along;

interface LimbShape {
  sides?: number;
  /** Pieces along the limb; more where it bends much. */
  steps?: number;
  /** Thickness across the plane of the bend, as a share of the radius. */
  flat?: number;
}

interface CushionShape {
  /** How round its edge is, in metres. */
  soft?: number;
  /** How far its middle rises above the edge. */
  dome?: number;
  /** How far its corners come forward, as of a back that embraces. */
  hug?: number;
  /** Its back lies hidden on something, so its edge there needs no care. */
  laidOn?: boolean;
}

/**
 * Shapes of few triangles that `smoothed` shades softly. All stand around the middle of the ground plan. Seen from near,
 * as where an object is shown alone, curves are divided twice as finely.
 */
export function createLofts(THREE: Three, near = false) {
  const finer = near ? 2 : 1;

  const surface = (corners: number[]) =>
    new THREE.BufferGeometry().setAttribute('position', new THREE.Float32BufferAttribute(corners, 3));

  const vector = (point: Point) => new THREE.Vector3(...point);

  /** A skin over rings of equally many points, each ring anticlockwise as seen from the last one. */
  function skin(rings: Point[][], { open = false, hollow = false } = {}): BufferGeometry {
    const corners: number[] = [];
    const count = rings[0]!.length;
    const triangle = (...points: Point[]) => corners.push(...points.flat());
    for (let row = 1; row < rings.length; row++) {
      for (let at = 0; at < (open ? count - 1 : count); at++) {
        const next = (at + 1) % count;
        const [a, b] = [rings[row - 1]![at]!, rings[row - 1]![next]!];
        const [c, d] = [rings[row]![next]!, rings[row]![at]!];
        triangle(a, b, c);
        triangle(a, c, d);
      }
    }
    if (!hollow && !open) {
      const middle = (ring: Point[]): Point =>
        [0, 1, 2].map((axis) => ring.reduce((sum, point) => sum + point[axis]!, 0) / count) as Point;
      const [first, last] = [rings[0]!, rings.at(-1)!];
      const [start, end] = [middle(first), middle(last)];
      for (let at = 0; at < count; at++) {
        const next = (at + 1) % count;
        triangle(first[next]!, first[at]!, start);
        triangle(last[at]!, last[next]!, end);
      }
    }
    return surface(corners);
  }

  /** A bent rod through the points, as thick as told at each of them. */
  function limb(points: Point[], radius: number | number[], shape: LimbShape = {}): BufferGeometry {
    const { flat = 1 } = shape;
    const sides = (shape.sides ?? 6) * finer;
    const steps = (shape.steps ?? (points.length > 2 ? (points.length - 1) * 3 : 1)) * finer;
    const path =
      points.length > 2
        ? new THREE.CatmullRomCurve3(points.map(vector))
        : new THREE.LineCurve3(vector(points[0]!), vector(points[1]!));
    const length = path.getLength();
    const radii = new THREE.SplineCurve([radius].flat().map((thick, at) => new THREE.Vector2(at, thick)));
    const thickAt = (along: number) => Math.max(0, radii.getPoint(along).y);
    const places = Array.from({ length: steps + 1 }, (_, step) => step / steps);
    // From near, one sees that the ends are rounded.
    const rounding = near ? Math.min(0.4 / steps, (thickAt(0) * 0.35) / length) : 0;
    if (near) places.splice(1, steps - 1, rounding, ...places.slice(1, -1), 1 - rounding);
    const spots = places.map((along) => path.getPoint(along));
    const ways = places.map((along) => path.getTangent(along));
    // The axis that the rod turns towards least keeps its sides from twisting.
    const [face] = [0, 1, 2]
      .map((axis) => new THREE.Vector3().setComponent(axis, 1))
      .sort((one, other) => most(ways, one) - most(ways, other));
    const rings = spots.map((spot, step): Point[] => {
      const across = face!.clone().cross(ways[step]!).normalize();
      const up = ways[step]!.clone().cross(across);
      const thick = thickAt(places[step]!) * (near && step % (spots.length - 1) === 0 ? 0.7 : 1);
      return around(sides, (angle) =>
        spot
          .clone()
          .addScaledVector(across, Math.cos(angle) * thick)
          .addScaledVector(up, Math.sin(angle) * thick * flat)
          .toArray(),
      ) as Point[];
    });
    return alongside(skin(rings), rings, length);
  }

  const most = (ways: import('three').Vector3[], axis: import('three').Vector3) =>
    Math.max(...ways.map((way) => Math.abs(way.dot(axis))));

  /** The grain of a rod follows its bend. */
  function alongside(geometry: BufferGeometry, rings: Point[][], length: number) {
    const { position } = geometry.attributes;
    const sides = rings[0]!.length;
    const uv = new Float32Array(position!.count * 2);
    const body = (rings.length - 1) * sides * 6;
    // Two triangles a side: a, b, c and a, c, d.
    const corners: Spot[] = [
      ...([
        [0, 0],
        [0, 1],
        [1, 1],
      ] as Spot[]),
      ...([
        [0, 0],
        [1, 1],
        [1, 0],
      ] as Spot[]),
    ];
    for (let at = 0; at < body; at++) {
      const face = Math.floor(at / 6);
      const [row, side] = corners[at % 6]!;
      const along = (Math.floor(face / sides) + row) / (rings.length - 1);
      uv.set([along * length, ((face % sides) + side) * 0.02], at * 2);
    }
    geometry.setAttribute('uv', new THREE.BufferAttribute(uv, 2));
    return keepLaid(geometry);
  }

  /** A turned piece of straight steps: pairs of radius and height, from the bottom up. */
  const spindle = (outline: [radius: number, height: number][], sides = 8) =>
    skin(
      outline.map(([radius, height]) =>
        // Four sides are meant to be seen.
        around(
          sides > 4 ? sides * finer : sides,
          (angle): Point => [Math.sin(angle) * radius, height, Math.cos(angle) * radius],
        ),
      ),
    );

  /** A rounded rectangle as a closed line; a `power` of 2 makes it an ellipse, a high one a box. */
  const outline = (width: number, height: number, power = 5, count = 20): Spot[] =>
    around(
      count * finer,
      (angle): Spot => {
        const bend = (value: number) => Math.sign(value) * Math.abs(value) ** (2 / power);
        return [(bend(Math.cos(angle)) * width) / 2, (bend(Math.sin(angle)) * height) / 2];
      },
      Math.PI / count / finer,
    );

  /** A line drawn by hand, with its bends rounded where one is near enough to see them. */
  const curve = (line: Spot[], closed = true): Spot[] => {
    if (!near) return line;
    const path = new THREE.CatmullRomCurve3(
      line.map(([x, y]) => new THREE.Vector3(x, y)),
      closed,
      'centripetal',
    );
    const steps = (closed ? line.length : line.length - 1) * 3;
    return Array.from({ length: closed ? steps : steps + 1 }, (_, step): Spot => {
      const { x, y } = path.getPoint(step / steps);
      return [x, y];
    });
  };

  /** A stuffed cushion, upright with its good side towards +z, and its back at 0. */
  function cushion(line: Spot[], thick: number, shape: CushionShape = {}): BufferGeometry {
    const { soft = Math.min(0.03, thick / 2), dome = 0.012, hug = 0, laidOn } = shape;
    const middle = [0, 1].map((axis) => line.reduce((sum, spot) => sum + spot[axis]!, 0) / line.length);
    const half = Math.max(...line.map(([x]) => Math.abs(x)));
    const ring = (inset: number, share: number, z: number): Point[] =>
      line.map(([x, y], at) => {
        const [before, after] = [line.at(at - 1)!, line[(at + 1) % line.length]!];
        const [dx, dy] = [after[0] - before[0], after[1] - before[1]];
        const length = Math.hypot(dx, dy) || 1;
        const [px, py] = [x - (dy / length) * inset, y + (dx / length) * inset];
        const [qx, qy] = [middle[0]! + (px - middle[0]!) * share, middle[1]! + (py - middle[1]!) * share];
        return [qx, qy, z + hug * (qx / half) ** 2];
      });
    const bends = near ? 5 : 2;
    const edge = Array.from({ length: bends + 1 }, (_, bend) => {
      const angle = (bend / bends) * (Math.PI / 2);
      return ring(soft * (1 - Math.cos(angle)), 1, thick - soft * (1 - Math.sin(angle)));
    });
    const middles = near ? [0.85, 0.65, 0.4, 0.15] : [0.55];
    const stuffing = skin([
      ...(laidOn ? [ring(0, 1, 0)] : [ring(soft * 0.7, 1, 0), ring(0, 1, soft * 0.7)]),
      ...(thick > soft * 2.2 ? edge : edge.slice(1)),
      ...middles.map((share) => ring(soft, share, thick + dome * Math.min(1, (1 - share ** 2) * 1.43))),
    ]);
    return draped(stuffing, thick);
  }

  /** One piece of cloth laid over whatever faces +z, its pattern running on down the sides. */
  function draped(geometry: BufferGeometry, top = 0): BufferGeometry {
    const { position } = geometry.attributes;
    const uv = new Float32Array(position!.count * 2);
    for (let at = 0; at < position!.count; at++) {
      const [x, y] = [position!.getX(at), position!.getY(at)];
      const longer = 1 + Math.max(0, top - position!.getZ(at)) / (Math.hypot(x, y) || 1);
      uv.set([x * longer, y * longer], at * 2);
    }
    geometry.setAttribute('uv', new THREE.BufferAttribute(uv, 2));
    return keepLaid(geometry);
  }

  /** The same lying down, its good side up. */
  const pad = (line: Spot[], thick: number, shape?: CushionShape) =>
    cushion(line, thick, shape).rotateX(-Math.PI / 2);

  /** Buttons pulled through stuffing, in every second knot of a net; its folds run from button to button. */
  function quilt(
    columns: number,
    rows: number,
    place: (across: number, up: number) => Point,
    depth = 0.03,
  ): BufferGeometry {
    // Some steps from knot to knot, which rounds the cushions between the folds.
    const steps = 2 * finer;
    const at = (column: number, row: number): Point => {
      const [x, y, z] = place((column / columns / steps) * 2 - 1, row / rows / steps);
      const edge = column === 0 || row === 0 || column === columns * steps || row === rows * steps;
      const fold = (way: number) => Math.sin((way / steps) * (Math.PI / 2));
      const bulge = Math.abs(fold(column + row) * fold(column - row));
      return [x, y, z - depth * (edge ? 1 : 1 - bulge ** 0.7)];
    };
    const corners: number[] = [];
    for (let row = 0; row < rows * steps; row++)
      for (let column = 0; column < columns * steps; column++) {
        const [a, b] = [at(column, row), at(column + 1, row)];
        const [c, d] = [at(column + 1, row + 1), at(column, row + 1)];
        const [across, up] = [Math.floor(column / finer), Math.floor(row / finer)];
        const faces = (across + up) % 2 ? [a, b, d, b, c, d] : [a, b, c, a, c, d];
        corners.push(...faces.flat());
      }
    return surface(corners);
  }

  /** The buttons themselves, for the same net. */
  const buttons = (
    columns: number,
    rows: number,
    place: (across: number, up: number) => Point,
    depth = 0.03,
  ) =>
    surface(
      Array.from({ length: (columns - 1) * (rows - 1) }, (_, index) => [
        (index % (columns - 1)) + 1,
        Math.floor(index / (columns - 1)) + 1,
      ])
        .filter(([column, row]) => (column! + row!) % 2 === 0)
        .flatMap(([column, row]) => {
          const [x, y, z] = place((column! / columns) * 2 - 1, row! / rows);
          const sides = 5 * finer;
          const rim = around(
            sides,
            (angle): Point => [x + Math.cos(angle) * 0.013, y + Math.sin(angle) * 0.013, z - depth],
          );
          return rim.flatMap((corner, at) => [...corner, ...rim[(at + 1) % sides]!, x, y, z - depth + 0.012]);
        }),
    );

  /** A sawn board of any outline, standing in the plane of x and y around its middle. */
  function board(outline: Shape | Spot[], thick: number, soft = near ? thick * 0.12 : 0): BufferGeometry {
    return new THREE.ExtrudeGeometry(Array.isArray(outline) ? shape(outline) : outline, {
      ...{ depth: thick - soft * 2, bevelThickness: soft, bevelSize: soft, bevelOffset: -soft },
      ...{ bevelEnabled: soft > 0, bevelSegments: finer, curveSegments: 6 * finer },
    }).translate(0, 0, soft - thick / 2);
  }

  /** A band of even width that lies across x and follows the points: a sling, a folded pad, a bent plate. */
  function strap(points: Point[], width: number, thick: number, { steps = 0, soft = thick * 0.3 } = {}) {
    const path = new THREE.CatmullRomCurve3(points.map(vector));
    const pieces = steps * finer;
    const spots = pieces
      ? Array.from({ length: pieces + 1 }, (_, step) => path.getPoint(step / pieces))
      : points.map(vector);
    const [half, up] = [width / 2, thick / 2];
    const profile: Spot[] = [
      ...([
        [half, soft - up],
        [half, up - soft],
        [half - soft, up],
        [soft - half, up],
      ] as Spot[]),
      ...([
        [-half, up - soft],
        [-half, soft - up],
        [soft - half, -up],
        [half - soft, -up],
      ] as Spot[]),
    ];
    const rings = spots.map((spot, at) => {
      const before = spots[at - 1]?.clone().sub(spot).negate().normalize();
      const after = spots[at + 1]?.clone().sub(spot).normalize();
      const way = (before ?? after!)
        .clone()
        .add(after ?? before!)
        .normalize();
      // A bend is mitred, so that the band keeps its thickness around the corner.
      const mitre = 1 / Math.max(0.5, way.dot(after ?? before!));
      return profile.map(
        ([x, y]): Point => [spot.x + x, spot.y + way.z * y * mitre, spot.z - way.y * y * mitre],
      );
    });
    return skin(rings);
  }

  /** Hand-sewn dashes along a line, just above the cloth; `normal` is the side from which they are seen. */
  function stitches(line: Point[], normal: Point = [0, 1, 0], size = 0.018, closed = true): BufferGeometry {
    const path = new THREE.CatmullRomCurve3(line.map(vector), closed, 'catmullrom', 0.2);
    const count = Math.round(path.getLength() / (size * 2));
    const up = vector(normal).normalize();
    const corners = Array.from({ length: count }, (_, index) => {
      const spot = path.getPointAt((index + 0.5) / count).addScaledVector(up, 0.0025);
      const along = path.getTangentAt((index + 0.5) / count).multiplyScalar(size / 2);
      const side = up
        .clone()
        .cross(along)
        .setLength(size * 0.14);
      const [a, b, c, d] = [
        spot.clone().sub(along).sub(side),
        spot.clone().add(along).sub(side),
        spot.clone().add(along).add(side),
        spot.clone().sub(along).add(side),
      ];
      return [a, b, c, a, c, d].flatMap((corner) => corner.toArray());
    }).flat();
    return surface(corners);
  }

  const shape = (line: Spot[]) => new THREE.Shape(line.map(([x, y]) => new THREE.Vector2(x, y)));

  return {
    near,
    skin,
    limb,
    spindle,
    outline,
    curve,
    draped,
    cushion,
    pad,
    quilt,
    buttons,
    board,
    shape,
    strap,
    stitches,
  };
}

export type Lofts = ReturnType<typeof createLofts>;
