/*
 * Builds two armchairs that share their finishes, plinth, legs, seat and armrests and differ in
 * colours and back. A back is modelled upright with its foot at height zero, its padding is shaped
 * point by point, and then the whole back is curved and moved behind the seat. Last of all the
 * finished chair is stretched sideways, so widths in the code are those before stretching.
 */
import * as THREE from 'three';
import type { Point, Workshop } from '../../objects/kit/workshop';
import { type Model, model } from '../natural/chairs';
import type { Finish } from '../natural/gltf';
import { cushion } from '../natural/shapes';
import { bend, SIDES, shaped, tone, upright } from './forms';

// Armchairs around their own middle, facing +z. People sit at 0.5 m, and a table of 1.04 m begins before their knees.

const finishes = (velvet: number, low: number, trim: number) =>
  ({
    velvet: {
      colour: tone(velvet),
      roughness: 0.85,
      sheen: tone(velvet).map((part) => part * 0.7 + 0.01) as Finish['colour'],
    },
    shadow: { colour: tone(low), roughness: 0.9 },
    walnut: { colour: tone(0x9a5c38), roughness: 0.45, picture: 'wood.jpg' },
    brass: { colour: tone(trim), roughness: 0.28, metalness: 0.85 },
  }) satisfies Record<string, Finish>;

type Paints = Record<keyof ReturnType<typeof finishes>, THREE.Material>;

/**
 * The three colours are those of the velvet, the darker shadow and the trim, in this order.
 */
const chair = (
  colours: [number, number, number],
  build: (shop: Workshop, paints: Paints) => THREE.Object3D[],
): Model => {
  // The list of names comes from the same table that model receives, so each entry of paints has
  // its finish.
  const worn = finishes(...colours);
  const made = model(worn, (shop, finish) =>
    build(shop, Object.fromEntries(Object.keys(worn).map((name) => [name, finish(name)])) as Paints),
  );
  // Drawn for one, with room for a cat.
  made.object.scale.x = 1.1;
  // The stretch covers the whole object: the plinth, 0.82 wide above, measures 0.902 in the end.
  return made;
};

/** Plinth, legs, seat and armrests. */
function base(shop: Workshop, { velvet, shadow, walnut, brass }: Paints): THREE.Object3D[] {
  const { mesh, bar, block, ball, rounded, tube, stitches } = shop;
  // A new shape for each side, reshaped lengthwise: z runs over the depth of 0.74, so ahead goes
  // from 0 at the back to 1 at the front.
  const arm = () =>
    shaped(
      upright(shop, rounded(0.19, 0.52, 0.09), 0.74, 0.045),
      (point) => {
        // The front swells a little and the top falls towards the back.
        const ahead = point.z / 0.74;
        // Widens from 0.92 at the back to 1.04 at the front.
        point.x *= 0.92 + 0.12 * ahead;
        // Points lower than -0.1 keep their height, so the foot of the armrest stays level. At the
        // very back a point at 0.26 sinks by 0.05 * 0.36 = 0.018.
        point.y -= 0.05 * (1 - ahead) ** 2 * Math.max(0, point.y + 0.1);
      },
      0.05,
    );
  // A smaller outline than the armrest, drawn as a thin brass line near its front end: the armrest
  // reaches from -0.33 to 0.41 and the line lies at 0.405.
  const welt: Point[] = rounded(0.19 * 0.8, 0.52 * 0.9, 0.07)
    .getSpacedPoints(40)
    .map(({ x, y }) => [x * 1.08, y, 0]);
  // The legs start at 0.13, within the plinth, and spread outwards to the floor at height 0.
  return [
    mesh(cushion(0.6, 0.2, 0.68, 0.3), velvet, [0, 0.435, 0.09]),
    mesh(block(0.66, 0.19, 0.72, 0.03), shadow, [0, 0.17, 0.02]),
    mesh(block(0.82, 0.045, 0.8, 0.012), walnut, [0, 0.125, 0]),
    stitches(
      [
        [-0.24, 0.4, 0.424],
        [-0.1, 0.395, 0.432],
        [0.1, 0.395, 0.432],
        [0.24, 0.4, 0.424],
      ],
      brass,
      [0, 0, 1],
      0.022,
    ),
    ...SIDES.flatMap((side) => [
      mesh(arm(), velvet, [side * 0.37, 0.42, -0.33]),
      mesh(tube(welt, 0.006, 6), brass, [side * 0.37, 0.42, 0.405]),
      mesh(ball(0.02, 16).scale(1, 1, 0.6), brass, [side * 0.37, 0.585, 0.414]),
      bar(brass, [side * 0.34, 0.13, 0.34], [side * 0.36, 0, 0.37], 0.026, 0.013),
      bar(brass, [side * 0.34, 0.13, -0.33], [side * 0.36, 0, -0.39], 0.026, 0.013),
    ]),
  ];
}

/** Bends a back around whoever leans on it, and puts it behind the seat. */
function embrace(back: THREE.Object3D): THREE.Object3D {
  // The sides come forward with the square of x, by about 0.08 at 0.39, and above 0.15 the back
  // leans away, by 0.087 at a height of 1.02.
  bend(
    back,
    (point) => {
      point.z += 0.52 * point.x ** 2 - 0.1 * Math.max(0, point.y - 0.15);
    },
    0.05,
  );
  // Moved only after bending, so that the curve is worked out from the back's own foot and middle.
  back.position.set(0, 0.34, -0.4);
  return back;
}

/** A high round back, held down by buttons. */
export const club = (): Model =>
  chair([0x1b6e57, 0x0f4a3a, 0xd8b66e], (shop, paints) => {
    const { mesh, part, ball, stitches } = shop;
    const [wide, tall] = [0.78, 1.02];
    const outline = arch(wide, tall, 0.27);
    // One list serves both the brass buttons and the dents under them, so they can't drift apart.
    const knobs: Point[] = [
      ...[-0.17, 0, 0.17].map((x): Point => [x, 0.74, 0]),
      ...[-0.085, 0.085].map((x): Point => [x, 0.6, 0]),
      ...[-0.085, 0.085].map((x): Point => [x, 0.88, 0]),
    ];
    const padding = shaped(
      upright(shop, arch(wide - 0.13, tall - 0.09, 0.22), 0.1, 0.045),
      (point) => {
        // Leaves the rear of the padding where it is, against the shell; only the front is shaped.
        if (point.z < 0.03) return;
        // The nearest button decides, since the largest value wins. It is 1 at the button and
        // falls to about a third at 0.037 from it. The 0.03 makes up for the padding being mounted
        // that much higher than the buttons' heights.
        const dent = Math.max(
          ...knobs.map(([x, y]) => Math.exp(-((point.x - x) ** 2 + (point.y - y + 0.03) ** 2) / 0.0014)),
        );
        const full = Math.max(0, 1 - (point.x / 0.33) ** 4);
        point.z += 0.035 * full - 0.05 * dent;
      },
      0.022,
    );
    // Dropping the points near the foot leaves one open run over the top, because the outline
    // starts and ends down there. Height and depth repeat the shift and the bulge of the padding,
    // so the stitches lie on it.
    const seam: Point[] = arch(wide - 0.21, tall - 0.15, 0.18)
      .getSpacedPoints(60)
      .filter(({ y }) => y > 0.22)
      .map(({ x, y }) => [x, y + 0.03, 0.17 + 0.035 * (1 - (x / 0.33) ** 4)]);
    // At the middle button the padding's front lies at 0.07 + 0.1 + 0.035 - 0.05 = 0.155, which is
    // why the buttons sit at 0.152.
    const back = part(
      '',
      mesh(upright(shop, outline, 0.15, 0.055), paints.velvet),
      mesh(padding, paints.velvet, [0, 0.03, 0.07]),
      ...knobs.map(([x, y]) => mesh(ball(0.013, 12), paints.brass, [x, y, 0.152])),
      stitches(seam, paints.brass, [0, 0, 1], 0.022),
    );
    return [...base(shop, paints), embrace(back)];
  });

/**
 * So many pleats to 1.5 radians of the fan; more of them make each one narrower.
 */
const PLEATS = 9;

/** A shell of pleated velvet in a golden frame, with a lozenge on top. */
export const royal = (): Model =>
  chair([0x2a4a66, 0x203847, 0xeac375], (shop, paints) => {
    const { mesh, part, tube } = shop;
    const [wide, tall] = [0.86, 1.02];
    const outline = shell(wide, tall);
    const padding = shaped(
      upright(shop, shell(wide - 0.09, tall - 0.05), 0.09, 0.035),
      (point) => {
        if (point.z < 0.03) return;
        // The pleats open like a fan from the seat.
        const turn = (Math.atan2(point.x, point.y + 0.3) * PLEATS) / 1.5;
        // Turns the angle to the nearest seam into a length, so that the grooves stay equally wide
        // from bottom to top: at a turn of 2.4 and a height of 0.7 it is 0.4 * 1.5 * 1 / 9 =
        // 0.067.
        const toSeam = (Math.abs(turn - Math.round(turn)) * 1.5 * (point.y + 0.3)) / PLEATS;
        // No groove up to a height of 0.08, then deeper up to the full 0.03 at 0.33.
        const deep = 0.03 * Math.min(1, Math.max(0, point.y - 0.08) / 0.25);
        point.z += 0.018 - deep * Math.exp(-((toSeam / 0.022) ** 2));
      },
      0.019,
    );
    // Without the lowest points the golden tube stays open at the bottom and ends behind the seat.
    const frame: Point[] = outline
      .getSpacedPoints(70)
      .filter(({ y }) => y > 0.12)
      .map(({ x, y }) => [x, y, 0.11]);
    const gem = new THREE.OctahedronGeometry(0.055).scale(0.85, 1, 0.5);
    const back = part(
      '',
      mesh(upright(shop, outline, 0.12, 0.045), paints.shadow),
      mesh(padding, paints.velvet, [0, 0.02, 0.07]),
      mesh(tube(frame, 0.02, 10), paints.brass),
      mesh(gem, paints.brass, [0, tall + 0.03, 0.11]),
    );
    return [...base(shop, paints), embrace(back)];
  });

/** Straight sides under a wide round top; begins and ends at the lower left corner. */
const arch = (width: number, height: number, round: number) => {
  // As a const, this exists only once the module has run to here; the chairs above reach it
  // because they are built when called. The radius must not exceed half the width: 0.78 with 0.27
  // leaves a flat top of 0.24.
  const half = width / 2;
  return new THREE.Shape()
    .moveTo(half, 0)
    .lineTo(half, height - round)
    .absarc(half - round, height - round, round, 0, Math.PI / 2, false)
    .lineTo(round - half, height)
    .absarc(round - half, height - round, round, Math.PI / 2, Math.PI, false)
    .lineTo(-half, 0);
};

/** Narrow at the seat, wide at the shoulders, round above. */
const shell = (width: number, height: number) => {
  // For a width of 0.86 the foot is 0.344 to each side and the shoulder 0.43. The curves meet
  // upright at the shoulders and level at the top, so no kink shows there.
  const half = width / 2;
  return new THREE.Shape()
    .moveTo(half * 0.8, 0)
    .bezierCurveTo(half * 0.9, height * 0.25, half, height * 0.4, half, height * 0.58)
    .bezierCurveTo(half, height * 0.86, half * 0.6, height, 0, height)
    .bezierCurveTo(-half * 0.6, height, -half, height * 0.86, -half, height * 0.58)
    .bezierCurveTo(-half, height * 0.4, -half * 0.9, height * 0.25, -half * 0.8, 0);
};
