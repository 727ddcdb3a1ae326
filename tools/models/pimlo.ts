/*
 * Builds the two figures of Pimlo, one plain with a heart patch and one in a jacket. Both hand a
 * build function to the same helper, which turns the finishes into materials first. The card, its
 * face and whatever is sewn on are assembled flat and then bent together, while the bow tie and
 * the limbs stay outside that bend and are placed to meet the finished shape. Heights count from
 * the floor, and +z is the front.
 */
import * as THREE from 'three';
import type { Point, Workshop } from '../../objects/kit/workshop';
import { type Model, model } from '../natural/chairs';
import type { Finish } from '../natural/gltf';
import { cushion } from '../natural/shapes';
import { bend, egg, heart, polygon, SIDES, tone, upright } from './forms';

// Pimlo is a playing card on two legs, 1.35 m high. His body reaches from the legs to the very top.

const FINISHES = {
  rim: { colour: tone(0xf7b733), roughness: 0.38 },
  paper: { colour: tone(0xfff8e8), roughness: 0.6 },
  red: { colour: tone(0xd2341f), roughness: 0.5 },
  limb: { colour: tone(0xe8452c), roughness: 0.5 },
  dark: { colour: tone(0x1a1430), roughness: 0.16 },
  shine: { colour: [1, 1, 1], roughness: 0.3 },
  cheek: { colour: tone(0xf6a58f), roughness: 0.75 },
  /** Bright enough to be dyed. */
  bow: { colour: tone(0x41cf7c), roughness: 0.55 },
  gold: { colour: tone(0xe2bd75), roughness: 0.3, metalness: 0.6 },
  midnight: { colour: tone(0x203847), roughness: 0.75 },
  lapel: { colour: tone(0x1f7d55), roughness: 0.6 },
} satisfies Record<string, Finish>;

type Paints = Record<keyof typeof FINISHES, THREE.Material>;

const FOOT = 0.27;
/**
 * 1.08, so the card spans heights from 0.27 to 1.35.
 */
const TALL = 1.35 - FOOT;
const WIDE = 0.7;
const THICK = 0.12;
/** Where things sewn onto the card begin. */
const FRONT = THICK / 2 + 0.012;

/** The card is stuffed like a cushion, a little narrower at the top, and leans back. */
function stuff(point: THREE.Vector3): void {
  // Runs from 0 at the lower edge of the card to 1 at the top, while across runs from -1 to 1.
  // Both rely on heights that still count from the floor.
  const up = (point.y - FOOT) / TALL;
  const across = (2 * point.x) / WIDE;
  // One in the middle and zero along the edges. Each factor is held at zero by itself, since two
  // negative ones would multiply to a false bulge beyond a corner.
  const full = Math.max(0, 1 - across ** 4) * Math.max(0, 1 - (2 * up - 1) ** 4);
  // In the middle the front moves by 0.03 + 0.03 = 0.06 and the back by -0.03 + 0.03 = 0; at the
  // top and bottom edges both move by -0.05 + 0.03 = -0.02.
  point.z += Math.sign(point.z) * 0.03 * full - 0.05 * (2 * up - 1) ** 2 + 0.03;
  // The width is multiplied by 1.05 at the bottom, 0.96 half way up and 0.99 at the top.
  point.x *= 1.02 - 0.06 * up + 0.03 * Math.cos(Math.PI * 2 * up);
}

/**
 * Sewn things must come in the card's own flat coordinates, at about FRONT in depth, because they
 * are bent along with it. Added afterwards, they would sink into the bulge or float before it.
 */
function card(shop: Workshop, paints: Paints, ...sewn: THREE.Object3D[]): THREE.Object3D {
  const { mesh, part, rounded } = shop;
  const middle = FOOT + TALL / 2;
  // Smaller than the card by 0.085 both ways, which leaves about 0.04 of the rim showing all
  // round.
  const panel = () => upright(shop, rounded(WIDE - 0.085, TALL - 0.085, 0.05), 0.02, 0.008);
  const sign = (width: number, at: Point, turn = 0) =>
    mesh(upright(shop, heart(width), 0.014, 0.005), paints.red, at, [0, 0, turn]);
  return bend(
    part(
      '',
      mesh(upright(shop, rounded(WIDE, TALL, 0.09), THICK, 0.045), paints.rim, [0, middle, -THICK / 2]),
      mesh(panel(), paints.paper, [0, middle, THICK / 2 - 0.008]),
      mesh(panel(), paints.red, [0, middle, 0.008 - THICK / 2], [0, Math.PI, 0]),
      mesh(upright(shop, heart(0.3), 0.014, 0.005), paints.rim, [0, middle, -FRONT], [0, Math.PI, 0]),
      sign(0.1, [-0.215, 1.215, FRONT]),
      ...face(shop, paints),
      ...sewn,
    ),
    stuff,
    0.03,
  );
}

/**
 * Eyes, brows and cheeks are mirrored by side, but the two glints keep their shifts of +0.018 and
 * -0.016 in both eyes, so the light seems to fall from one direction. Depths near FRONT decide
 * what covers what.
 */
function face(shop: Workshop, paints: Paints): THREE.Object3D[] {
  const { mesh, tube } = shop;
  const mouth = new THREE.Shape()
    .moveTo(-0.115, 0.05)
    .quadraticCurveTo(0, 0.015, 0.115, 0.05)
    .bezierCurveTo(0.11, -0.045, 0.06, -0.085, 0, -0.085)
    .bezierCurveTo(-0.06, -0.085, -0.11, -0.045, -0.115, 0.05);
  // Stays within the mouth, reaching down to -0.077 where the mouth ends at -0.085, and is placed
  // 0.007 further forward so that it isn't swallowed.
  const tongue = new THREE.Shape()
    .moveTo(-0.06, -0.05)
    .quadraticCurveTo(0, 0.005, 0.06, -0.05)
    .quadraticCurveTo(0.035, -0.076, 0, -0.077)
    .quadraticCurveTo(-0.035, -0.076, -0.06, -0.05);
  return [
    ...SIDES.flatMap((side) => [
      mesh(egg(shop, 0.094, 0.138, 0.05), paints.dark, [side * 0.125, 1.0, FRONT]),
      mesh(egg(shop, 0.036, 0.036, 0.02, 12), paints.shine, [side * 0.125 + 0.018, 1.03, FRONT + 0.02]),
      mesh(egg(shop, 0.018, 0.018, 0.012, 10), paints.shine, [side * 0.125 - 0.016, 0.975, FRONT + 0.021]),
      mesh(egg(shop, 0.096, 0.08, 0.018), paints.cheek, [side * 0.222, 0.9, FRONT - 0.002]),
      mesh(
        tube(
          [-1, 0, 1].map(
            (step): Point => [
              side * 0.13 + step * 0.045,
              1.118 - 0.014 * step ** 2 + side * step * -0.006,
              FRONT + 0.004,
            ],
          ),
          0.0105,
        ),
        paints.dark,
      ),
    ]),
    mesh(upright(shop, mouth, 0.012, 0.004), paints.dark, [0, 0.85, FRONT - 0.004]),
    mesh(upright(shop, tongue, 0.01, 0.004), paints.limb, [0, 0.85, FRONT + 0.003]),
  ];
}

const HAND = 0.056;

/**
 * The sign of waves picks the side of x on which the arm is raised; the other arm hangs down.
 */
function limbs(shop: Workshop, { limb, rim }: Paints, waves: -1 | 1): THREE.Object3D[] {
  const { mesh, tube, ball } = shop;
  const arm = (...way: Point[]) => {
    // The hand sits at the last point of the way. It is pushed on upwards if the arm ends higher
    // than it began, otherwise downwards, and the thumb is shifted towards the body by the sign of
    // x.
    const [x, y, z] = way.at(-1)!;
    const up = y > way[0]![1] ? 1 : -1;
    return [
      mesh(tube(way, 0.033, 14), limb),
      mesh(egg(shop, HAND * 2, HAND * 2.15, HAND * 1.7), limb, [x, y + up * 0.03, z]),
      mesh(ball(0.022, 14), limb, [x - Math.sign(x) * 0.052, y + up * 0.022, z + 0.018]),
    ];
  };
  // Arms begin at 0.31, inside the card's half width of 0.35, and legs end at 0.31, above its
  // lower edge at 0.27, so the open ends of the tubes are hidden in the body.
  return [
    ...arm(
      [waves * 0.31, 0.66, 0],
      [waves * 0.43, 0.69, 0.01],
      [waves * 0.51, 0.79, 0.03],
      [waves * 0.525, 0.93, 0.05],
    ),
    ...arm(
      [-waves * 0.31, 0.66, 0],
      [-waves * 0.42, 0.62, 0.01],
      [-waves * 0.5, 0.53, 0.03],
      [-waves * 0.525, 0.42, 0.05],
    ),
    ...SIDES.flatMap((side) => [
      mesh(
        tube(
          [
            [side * 0.125, 0.06, 0.005],
            [side * 0.125, 0.18, 0],
            [side * 0.12, 0.31, 0],
          ],
          0.036,
          14,
        ),
        limb,
      ),
      mesh(cushion(0.15, 0.13, 0.23, 0.6), rim, [side * 0.13, 0.05, 0.045]),
      mesh(cushion(0.158, 0.03, 0.24, 0.42), limb, [side * 0.13, 0.015, 0.045]),
    ]),
  ];
}

/** Two wings and a knot, around the origin. */
function bowTie(shop: Workshop, cloth: THREE.Material, knot: THREE.Material, size: number) {
  const { mesh, part } = shop;
  const tie = part(
    '',
    ...SIDES.map((side) => {
      // The wing is 0.17 wide and later moved by half of that, 0.085, which brings its inner edge
      // to the knot.
      const wing = cushion(0.17, 0.16, 0.07, 0.5);
      const { position } = wing.attributes as Record<string, THREE.BufferAttribute>;
      for (let at = 0; at < position!.count; at++) {
        // Pinched where the knot holds it, with a fold running outwards.
        const out = (position!.getX(at) * side) / 0.17 + 0.5;
        // Uses the height before it is pinched. The wave grows with out, from nothing at the knot
        // to 22 percent at the outer edge, where the height is whole again after 0.32 at the knot.
        const fold = 1 + 0.22 * Math.cos((position!.getY(at) / 0.16) * 9) * out;
        position!.setXYZ(
          at,
          position!.getX(at),
          position!.getY(at) * (0.32 + 0.68 * out),
          position!.getZ(at) * (0.6 + 0.4 * out) * fold,
        );
      }
      return mesh(wing, cloth, [side * 0.085, 0, 0], [0, 0, side * 0.05]);
    }),
    mesh(cushion(0.056, 0.076, 0.08, 0.55), knot, [0, 0, 0.006]),
  );
  tie.scale.setScalar(size);
  return tie;
}

/**
 * Asks for a material for every name in FINISHES, whether or not the figure wears it, so a build
 * function can rely on each entry of paints being there.
 */
const draw = (build: (shop: Workshop, paints: Paints) => THREE.Object3D[]): Model =>
  model(FINISHES, (shop, finish) =>
    build(shop, Object.fromEntries(Object.keys(FINISHES).map((name) => [name, finish(name)])) as Paints),
  );

export const classic = (): Model =>
  draw((shop, paints) => {
    const { mesh, part, stitches } = shop;
    // A smaller heart than the patch, lying at 0.017, just before the patch's depth of 0.016, so
    // that the thread stays visible.
    const seam: Point[] = heart(0.125)
      .getSpacedPoints(24)
      .map(({ x, y }) => [x, y - 0.002, 0.017]);
    const patch = part(
      '',
      mesh(upright(shop, heart(0.17), 0.016, 0.006), paints.red),
      stitches(seam, paints.paper, [0, 0, 1], 0.024),
    );
    patch.position.set(0.155, 0.43, FRONT - 0.002);
    patch.rotation.z = -0.14;
    const tie = bowTie(shop, paints.bow, paints.bow, 1);
    // The tie isn't bent, so its depth allows for the stuffing: at this height a card point at z
    // 0.06 ends up at about 0.116.
    tie.position.set(0, 0.66, 0.125);
    return [card(shop, paints, patch), tie, ...limbs(shop, paints, 1)];
  });

/** In a dinner jacket, greeting with the other hand. */
export const gala = (): Model =>
  draw((shop, paints) => {
    const { mesh, ball } = shop;
    // The outline dips from 0.7 to 0.4 in the middle, which leaves a V open for the paper to show
    // through.
    const cloth = upright(
      shop,
      polygon(
        [-0.26, 0.315],
        [0.26, 0.315],
        [0.303, 0.36],
        [0.303, 0.7],
        [0.15, 0.7],
        [0, 0.4],
        [-0.15, 0.7],
        [-0.303, 0.7],
        [-0.303, 0.36],
      ),
      0.022,
      0.009,
    );
    // Drawn for the side of positive x; the other side uses the same outline.
    const lapel = polygon([0.005, 0.385], [0.155, 0.71], [0.235, 0.66], [0.205, 0.6], [0.235, 0.575]);
    const tie = bowTie(shop, paints.gold, paints.gold, 0.85);
    tie.position.set(0, 0.685, 0.135);
    return [
      card(
        shop,
        paints,
        mesh(cloth, paints.midnight, [0, 0, FRONT - 0.004]),
        ...SIDES.map((side) => {
          // The half turn about y reverses z as well, so the turned lapel starts 0.016 further
          // forward, which is its own depth, and fills the same layer as its partner.
          const flat = upright(shop, lapel, 0.016, 0.006);
          // Turned round rather than mirrored, so that its outside stays outside.
          return side > 0
            ? mesh(flat, paints.lapel, [0, 0, FRONT + 0.014])
            : mesh(flat, paints.lapel, [0, 0, FRONT + 0.03], [0, Math.PI, 0]);
        }),
        ...[0.35, 0.31].map((y) => mesh(ball(0.011, 12), paints.gold, [0, y, FRONT + 0.02])),
      ),
      tie,
      ...limbs(shop, paints, -1),
    ];
  });
