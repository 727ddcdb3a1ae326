/*
 * Builds the backs of seats, one builder for each kind of back a seat's look can name. A builder
 * takes the workshop's tools, the paints and the seat's size, and returns objects in the seat's
 * own coordinates. Most are drawn upright from y = 0 and handed to `leaning`, which lifts them to
 * seat height and tips them; the round and ball backs do not lean and add the seat height
 * themselves.
 */
import type { Material, Object3D, Shape } from 'three';
import { keepWhole } from '../kit/weld';
import { around, type Point, type Workshop } from '../kit/workshop';
import type { SeatLook } from './models';

/**
 * The builders only assign these materials and make none of their own.
 */
export interface SeatPaints {
  timber: Material;
  metal: Material;
  cover: Material;
  /** The second fabric: piping, the outside of a shell. */
  lining: Material;
  thread: Material;
}

export interface SeatSize {
  width: number;
  depth: number;
  /** Height of the seat itself. */
  seat: number;
}

/** Built on the seat's own spot; the front is towards +z. */
type Back = (shop: Workshop, paints: SeatPaints, size: SeatSize) => Object3D[];

/** A padded band that runs around the back of a seat, `sweep` radians to either side. */
function wrap({ THREE, slab }: Workshop, radius: number, thickness: number, height: number, sweep: number) {
  const shape = new THREE.Shape();
  const middle = Math.PI / 2;
  // The outer arc runs one way and the inner one back, starting at the angle where the first
  // ended, so together they close into a band. `thickness` has to stay below `radius`.
  shape.absarc(0, 0, radius, middle - sweep, middle + sweep, false);
  shape.absarc(0, 0, radius - thickness, middle + sweep, middle - sweep, true);
  return slab(shape as Shape, height, thickness * 0.42);
}

/**
 * The foot stands at y = 0, centred on x and z, and is 8 percent narrower than the shoulders. Only
 * 'pointed' reaches the full height: the curve of 'round' peaks at about 0.975 of it and that of
 * 'flat' at about 0.92, since a curve stays below its control points.
 */
const panel = (
  { THREE }: Workshop,
  width: number,
  height: number,
  top: 'round' | 'pointed' | 'flat',
  thickness: number,
) => {
  const shape = new THREE.Shape();
  const half = width / 2;
  shape.moveTo(-half * 0.92, 0);
  shape.lineTo(half * 0.92, 0);
  shape.lineTo(half, height * 0.72);
  if (top === 'pointed') {
    shape.quadraticCurveTo(half, height * 0.9, 0, height);
    shape.quadraticCurveTo(-half, height * 0.9, -half, height * 0.72);
  } else {
    shape.bezierCurveTo(
      half,
      height * (top === 'round' ? 1.06 : 0.99),
      -half,
      height * (top === 'round' ? 1.06 : 0.99),
      -half,
      height * 0.72,
    );
  }
  // The bevels add `soft` on both faces, so the depth is shortened to match, and the negative
  // offset keeps the outline from growing. With a thickness of 0.1, `soft` is 0.04 and the depth
  // 0.02; the body runs from -0.04 to 0.06, and the shift of -0.01 centres it at plus and minus
  // 0.05.
  const soft = thickness * 0.4;
  return new THREE.ExtrudeGeometry(shape, {
    ...{
      depth: thickness - soft * 2,
      bevelThickness: soft,
      bevelSize: soft,
      bevelOffset: -soft,
      bevelSegments: 4,
      curveSegments: 20,
    },
  }).translate(0, 0, -thickness / 2 + soft);
};

/** Leans a back away from the player, around the rear edge of the seat. */
function leaning(shop: Workshop, { depth, seat }: SeatSize, lean: number, ...children: Object3D[]): Object3D {
  const back = shop.part('', ...children);
  // The turning point lies at seat height, 0.03 in front of the rear edge, so children use y = 0
  // for the seat surface.
  back.position.set(0, seat, -depth / 2 + 0.03);
  // A negative turn about x carries the upper end towards -z.
  back.rotation.x = -lean;
  return back;
}

/**
 * The record type demands an entry for each kind of back, so a new one in `SeatLook` does not
 * compile until it has a builder here.
 */
export const BACKS: Record<SeatLook['back'], Back> = {
  none: () => [],

  round(shop, { cover, timber, thread }, { width, seat }) {
    const radius = width / 2 + 0.03;
    // Only the index is used: 25 points over 3 radians centred on the rear. The radius lies 0.003
    // inside the inner face of the band, which keeps the thread visible.
    const line = around(25, (angle) => angle)
      .map((_, index) => Math.PI + (index / 24 - 0.5) * 3)
      .map(
        (angle): Point => [
          Math.sin(angle) * (radius - 0.078),
          seat + 0.27,
          Math.cos(angle) * (radius - 0.078),
        ],
      );
    return [
      shop.mesh(wrap(shop, radius, 0.075, 0.36, 1.75), cover, [0, seat - 0.04, 0]),
      shop.mesh(wrap(shop, radius + 0.012, 0.1, 0.03, 1.78), timber, [0, seat + 0.315, 0]),
      shop.stitches(line, thread, [0, 0, 1], 0.018),
    ];
  },

  wings(shop, { cover, lining }, size) {
    const { width } = size;
    // One geometry serves both wings; each mesh turns it about 72 degrees to its own side.
    const wing = panel(shop, 0.22, 0.56, 'round', 0.06);
    return [
      leaning(
        shop,
        size,
        0.14,
        shop.mesh(panel(shop, width, 0.72, 'round', 0.11), cover),
        ...[-1, 1].map((side) =>
          shop.mesh(wing, lining, [side * (width / 2 + 0.005), 0.14, 0.09], [0, side * 1.25, 0]),
        ),
      ),
    ];
  },

  high(shop, { cover, timber, thread }, size) {
    const { width } = size;
    // The padding's front face lies at 0.012 + 0.03 = 0.042. These points at 0.035, moved on by
    // 0.008, end up 0.001 in front of it.
    const line: Point[] = [
      [-0.14, 0.16, 0.035],
      [-0.15, 0.46, 0.035],
      [0, 0.66, 0.035],
      [0.15, 0.46, 0.035],
      [0.14, 0.16, 0.035],
    ];
    return [
      leaning(
        shop,
        size,
        0.08,
        shop.mesh(panel(shop, width * 0.96, 0.88, 'pointed', 0.05), timber),
        shop.mesh(panel(shop, width * 0.74, 0.68, 'pointed', 0.06), cover, [0, 0.08, 0.012]),
        shop.stitches(line, thread, [0, 0, 1], 0.018).translateZ(0.008),
      ),
    ];
  },

  slats(shop, { timber }, size) {
    const { bar, mesh, tube } = shop;
    const half = size.width / 2 - 0.04;
    // The scaling makes a flat slat of a round tube and also shrinks its backward bend from 0.035
    // to 0.021.
    const slat = tube(
      [
        [-half, 0, 0],
        [0, 0, -0.035],
        [half, 0, 0],
      ],
      0.022,
    ).scale(1, 1.7, 0.6);
    return [
      leaning(
        shop,
        size,
        0.12,
        ...[-1, 1].map((side) => bar(timber, [side * half, -0.03, 0], [side * half, 0.46, 0], 0.018, 0.015)),
        ...[0.14, 0.27, 0.41].map((y) => mesh(slat, timber, [0, y, 0])),
      ),
    ];
  },

  cane(shop, { timber, lining }, size) {
    const { bar, mesh, tube } = shop;
    const half = size.width / 2 - 0.03;
    const frame: Point[] = [
      [-half, -0.03, 0],
      [-half, 0.3, 0],
      [-half * 0.7, 0.47, -0.01],
      [0, 0.52, -0.015],
      [half * 0.7, 0.47, -0.01],
      [half, 0.3, 0],
      [half, -0.03, 0],
    ];
    // The area between the lower rail and half an ellipse just under the frame. Testing x first
    // keeps the square root from a negative number.
    const inside = (x: number, y: number) =>
      Math.abs(x) < half && y > 0.09 && y < 0.3 + 0.215 * Math.sqrt(1 - (x / half) ** 2);
    // Each reed is the part of a slanting line that lies within the frame.
    const reeds = [-1, 1].flatMap((side) =>
      Array.from({ length: 21 }, (_, index) => (index - 10) * 0.055).flatMap((start) => {
        const line = Array.from({ length: 60 }, (_, step): [number, number] => [
          start + side * (step * 0.01 - 0.2),
          step * 0.01,
        ]);
        // The area bulges outwards everywhere, so the points inside follow each other without a
        // gap and the first and last are the reed's ends. With `half` at 0.25, the rising line
        // from start 0 runs from (-0.1, 0.1) to (0.21, 0.41).
        const within = line.filter(([x, y]) => inside(x, y));
        const [from, to] = [within[0], within.at(-1)];
        // Lines that miss the area have no ends, and those that rise 0.02 or less are dropped as
        // stubs.
        return from && to && to[1] - from[1] > 0.02
          ? [bar(lining, [...from, 0], [...to, -0.01], 0.0032)]
          : [];
      }),
    );
    return [
      leaning(
        shop,
        size,
        0.12,
        mesh(tube(frame, 0.019), timber),
        bar(timber, [-half, 0.09, 0], [half, 0.09, 0], 0.012),
        ...reeds,
      ),
    ];
  },

  hoop(shop, { timber, cover }, size) {
    const { bar, mesh, tube, pole } = shop;
    const half = size.width / 2 - 0.03;
    // Half an ellipse; the `Math.max` guards against rounding at the ends. The spindles use the
    // same function to stop at the hoop: one at 0.48 of `half` rises to about 0.46.
    const rise = (x: number) => 0.5 * Math.sqrt(Math.max(0, 1 - (x / half) ** 2)) + 0.02;
    const hoop = around(17, (_, index) => -half + (index / 16) * half * 2).map(
      (x): Point => [x, rise(x), -0.02 * rise(x)],
    );
    return [
      leaning(
        shop,
        size,
        0.14,
        mesh(tube(hoop, 0.017), timber),
        ...[-0.72, -0.48, 0.48, 0.72].map((share) =>
          bar(timber, [share * half, -0.02, 0], [share * half, rise(share * half), -0.01], 0.007),
        ),
        mesh(pole(0.13, 0.045, 0.13, 40), cover, [0, 0.29, -0.028], [Math.PI / 2, 0, 0]),
        mesh(shop.ring(0.133, 0.011), timber, [0, 0.29, 0]),
        bar(timber, [0, -0.02, 0], [0, 0.17, -0.005], 0.012),
      ),
    ];
  },

  shell(shop, { cover, lining, metal }, size) {
    const { mesh, ball } = shop;
    const rib = ball(0.5, 22).scale(0.2, 0.6, 0.1);
    return [
      leaning(
        shop,
        size,
        0.2,
        ...[-4, -3, -2, -1, 0, 1, 2, 3, 4].map((index) => {
          // Nine ribs fan out from -1 to 1 radian around the pivot. Each is turned by its own
          // angle to point outwards and set further forward the further it is from the middle,
          // which cups the shell.
          const angle = index * 0.25;
          return mesh(
            rib,
            index % 2 ? lining : cover,
            [Math.sin(angle) * 0.27, Math.cos(angle) * 0.27, Math.abs(index) * 0.022],
            [0, 0, -angle],
          );
        }),
        mesh(ball(0.05), metal, [0, 0.01, 0.05]),
      ),
    ];
  },

  ball(shop, { timber, cover }, { seat }) {
    const { THREE, mesh } = shop;
    // The sphere stops at 2.15 radians instead of pi, which leaves the opening.
    const shell = (radius: number) => new THREE.SphereGeometry(radius, 48, 32, 0, Math.PI * 2, 0, 2.15);
    // The missing cap of the sphere is the opening, and looks up a little.
    const turn: Point = [-Math.PI / 2 - 0.22, 0, 0];
    const at: Point = [0, seat + 0.26, 0];
    // The radius of the sphere at its cut edge, about 0.385. That edge lies 0.46 * cos(2.15), or
    // 0.252, from the centre, the distance used to place the rim. A change to 0.46, 2.15 or the
    // tilt of 0.22 has to be carried through all of them.
    const open = 0.46 * Math.sin(2.15);
    const rim = mesh(
      shop.ring(open, 0.012),
      timber,
      [0, at[1] + 0.252 * Math.sin(0.22), 0.252 * Math.cos(0.22)],
      [-0.22, 0, 0],
    );
    const outside = mesh(shell(0.46), timber, at, turn);
    keepWhole(outside);
    return [outside, mesh(shell(0.445), cover, at, turn), rim];
  },

  tufted(shop, { cover, timber, metal }, size) {
    const { mesh, ball } = shop;
    const button = ball(0.011, 10);
    // Rows of three, two and three, so the buttons sit in a staggered pattern. Their centres lie
    // 0.003 behind the padding's front face at 0.055, which leaves them partly sunk.
    const rows = [0.2, 0.31, 0.42].flatMap((y, row) =>
      (row % 2 ? [-0.07, 0.07] : [-0.14, 0, 0.14]).map((x): Point => [x, y, 0.052]),
    );
    return [
      leaning(
        shop,
        size,
        0.13,
        mesh(panel(shop, size.width + 0.02, 0.62, 'round', 0.05), timber, [0, 0, -0.015]),
        mesh(panel(shop, size.width * 0.86, 0.53, 'round', 0.1), cover, [0, 0.04, 0.005]),
        ...rows.map((at) => mesh(button, metal, at)),
      ),
    ];
  },
};
