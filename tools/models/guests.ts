/*
 * Builds three card-playing characters out of simple solids: a person and a robot who sit at the
 * table, and a smaller robot who stands. The two sitters share the limb helpers, which all aim at
 * one fixed spot for the cards, while the standing one draws limbs of his own. Both robots share a
 * head, a chest plate and a set of finishes. Heads and plates are put together around their own
 * middle and placed afterwards. Whatever comes in pairs is drawn once and mirrored by a side of -1
 * or 1.
 */
import * as THREE from 'three';
import type { Point, Workshop } from '../../objects/kit/workshop';
import { type Model, model } from '../natural/chairs';
import type { Finish } from '../natural/gltf';
import { cushion } from '../natural/shapes';
import { bend, egg, polygon, SIDES, shaped, tone, upright } from './forms';

// Those who sit at the table, facing +z. Each holds a hand of cards, which the room adds, before the chest at 1.04 m.

const HAND: Point = [0.1, 1.0, 0.565];

/** Shoulder, elbow and hand. */
const arm = (
  { mesh, tube, ball }: Workshop,
  sleeve: THREE.Material,
  side: number,
  thick: number,
  shoulder: Point,
) => {
  // The shoulder's x is given as a positive distance and mirrored by the side. Elbow and forearm
  // follow the shoulder, but the forearm's height of 0.9 and the wrist are fixed, so a moved
  // shoulder still ends at the cards. The player's 0.175, 1.005, -0.05 leads through 0.25, 0.865,
  // 0.07 and 0.22, 0.9, 0.26 to the wrist at 0.135, 0.975, 0.49.
  const [x, y, z] = shoulder;
  const way: Point[] = [
    [side * x, y, z],
    [side * (x + 0.075), y - 0.14, z + 0.12],
    [side * (x + 0.045), 0.9, z + 0.31],
    [side * (HAND[0] + 0.035), HAND[1] - 0.025, HAND[2] - 0.075],
  ];
  // A ball as thick as the sleeve rounds off its end at the last point of the way.
  return [mesh(tube(way, thick, 16), sleeve), mesh(ball(thick, 20), sleeve, way.at(-1))];
};

/** A palm with fingers around the cards and a thumb before them. */
const hand = (shop: Workshop, skin: THREE.Material, side: number, size = 1): THREE.Object3D[] => {
  // The palm's middle lies 0.01 behind the card spot and the thumb's 0.036 before it, so the cards
  // go between them. The size changes the shapes alone, not their places, and a larger hand
  // therefore still closes around the same spot.
  const [x, y, z] = HAND;
  return [
    shop.mesh(
      egg(shop, 0.085 * size, 0.105 * size, 0.075 * size),
      skin,
      [side * x, y, z - 0.01],
      [0.3, 0, 0],
    ),
    shop.mesh(
      egg(shop, 0.032 * size, 0.075 * size, 0.034 * size, 14),
      skin,
      [side * (x - 0.035), y + 0.04, z + 0.036],
      [0.2, 0, side * 0.6],
    ),
  ];
};

/** Thighs on the seat, knees over its edge, feet on the floor. */
const leg = ({ mesh, tube }: Workshop, cloth: THREE.Material, side: number, thick: number) =>
  mesh(
    tube(
      [
        [side * 0.1, 0.585, -0.14],
        [side * 0.125, 0.6, 0.14],
        [side * 0.135, 0.59, 0.36],
        [side * 0.135, 0.5, 0.475],
        [side * 0.13, 0.28, 0.5],
        [side * 0.13, 0.1, 0.505],
      ],
      thick,
      18,
    ),
    cloth,
  );

/**
 * White is written out directly, since 1 stays 1 when a colour is made linear; the other colours
 * go through the conversion.
 */
const PERSON = {
  skin: { colour: tone(0xc88b5a), roughness: 0.65 },
  hair: { colour: tone(0x3a2117), roughness: 0.6 },
  wool: { colour: tone(0xe9a93a), roughness: 0.9 },
  trousers: { colour: tone(0x26335f), roughness: 0.85 },
  shoe: { colour: tone(0xd2341f), roughness: 0.5 },
  sole: { colour: tone(0xfff8e8), roughness: 0.7 },
  dark: { colour: tone(0x1a1430), roughness: 0.2 },
  white: { colour: [1, 1, 1], roughness: 0.3 },
  cheek: { colour: tone(0xd9795a), roughness: 0.75 },
} satisfies Record<string, Finish>;

/** Somebody in a woollen jumper who looks forward to the next card. */
export const player = (): Model =>
  model(PERSON, (shop, finish) => {
    const { mesh, part, tube, ring } = shop;
    const wool = finish('wool');
    const jumper = shaped(
      cushion(0.43, 0.56, 0.29, 0.62),
      (point) => {
        // Shoulders above, a comfortable belly below.
        const up = point.y / 0.56 + 0.5;
        // Half-way up the width is multiplied by about 1.03, at the lower edge by 0.94 and at the
        // top by 0.84; the fourth power keeps the narrowing close to the neck.
        point.x *= 0.94 + 0.1 * Math.sin(Math.PI * up) - 0.1 * up ** 4;
        // Points behind the middle stay where they are, so the back remains flat against the
        // chair. In front, a point at z 0.145 half-way up moves out by about 0.04, and at the
        // upper and lower edges by nothing.
        point.z += 0.035 * Math.sin(Math.PI * (1 - up)) * Math.max(0, point.z * 8);
      },
      0.05,
    );
    // All places in here are measured from the middle of the head, so the face moves and tilts as
    // one. The glints in the eyes are shifted by the same 0.007 on both sides instead of being
    // mirrored, as if one lamp lit them.
    const head = part(
      '',
      mesh(egg(shop, 0.275, 0.3, 0.275, 32), finish('skin')),
      ...SIDES.flatMap((side) => [
        mesh(egg(shop, 0.05, 0.07, 0.04, 14), finish('skin'), [side * 0.138, -0.01, 0]),
        mesh(egg(shop, 0.04, 0.058, 0.024, 16), finish('dark'), [side * 0.052, 0.012, 0.128]),
        mesh(egg(shop, 0.012, 0.014, 0.008, 8), finish('white'), [side * 0.052 + 0.007, 0.024, 0.139]),
        mesh(egg(shop, 0.05, 0.036, 0.02, 16), finish('cheek'), [side * 0.088, -0.042, 0.104]),
        mesh(
          tube(
            [
              [side * 0.03, 0.068, 0.133],
              [side * 0.055, 0.072, 0.128],
              [side * 0.08, 0.06, 0.118],
            ],
            0.006,
            8,
          ),
          finish('hair'),
        ),
      ]),
      mesh(egg(shop, 0.034, 0.034, 0.034, 16), finish('skin'), [0, -0.02, 0.14]),
      mesh(
        tube(
          [
            [-0.036, -0.067, 0.12],
            [-0.02, -0.082, 0.121],
            [0, -0.087, 0.121],
            [0.02, -0.082, 0.121],
            [0.036, -0.067, 0.12],
          ],
          0.0055,
          8,
        ),
        finish('dark'),
      ),
      mesh(hair(), finish('hair'), [0, 0.02, -0.012]),
      mesh(egg(shop, 0.12, 0.11, 0.12, 20), finish('hair'), [0, 0.165, -0.06]),
    );
    // The head is placed once it is complete; the small turn about x then tips the face down
    // towards the cards.
    head.position.set(0, 1.232, -0.03);
    head.rotation.x = 0.1;
    // The parts overlap rather than meet edge to edge, which hides the joints. The soles, 0.034
    // high around 0.017, rest on the floor at 0, and the shoes begin at 0.012, inside them.
    return [
      head,
      mesh(jumper, wool, [0, 0.81, -0.06]),
      mesh(ring(0.075, 0.03).rotateX(Math.PI / 2), wool, [0, 1.075, -0.045]),
      mesh(cushion(0.4, 0.17, 0.32, 0.6), finish('trousers'), [0, 0.575, -0.08]),
      ...SIDES.flatMap((side) => [
        ...arm(shop, wool, side, 0.056, [0.175, 1.005, -0.05]),
        ...hand(shop, finish('skin'), side),
        leg(shop, finish('trousers'), side, 0.072),
        mesh(cushion(0.115, 0.1, 0.25, 0.55), finish('shoe'), [side * 0.13, 0.062, 0.54]),
        mesh(cushion(0.125, 0.034, 0.265, 0.4), finish('sole'), [side * 0.13, 0.017, 0.54]),
      ]),
    ];
  });

/** A full head of hair, parted at the side; the face stays free. */
function hair(): THREE.BufferGeometry {
  // The ball is a little larger than the head, and no triangles are taken out for the face: those
  // points are drawn in until they lie under the skin. Make the head smaller and they would show.
  return shaped(
    new THREE.SphereGeometry(0.5, 40, 28).scale(0.312, 0.335, 0.31),
    (point) => {
      // The sine makes the hairline slant: at x 0.1 it comes down to about 0.026, at x -0.1 it
      // rises to about 0.124. That is the parting.
      const isFace = point.z > 0.02 && point.y < 0.075 - 0.05 * Math.sin(point.x * 14);
      const isNeck = point.y < -0.06;
      // Thirteen waves around the head make the strands, less than 2 mm deep. The number has to be
      // whole, or a step would show at the back, where the angle jumps from one end of its range
      // to the other.
      if (isFace || isNeck) point.multiplyScalar(0.78);
      else point.multiplyScalar(1 + 0.012 * Math.sin(Math.atan2(point.x, point.z) * 13));
    },
    0.2,
  );
}

/**
 * Brass alone has metalness, so it keeps its full colour when the finishes are adjusted for the
 * rooms' lamps, while the others are dimmed.
 */
const SHELL = {
  shell: { colour: tone(0x2b947a), roughness: 0.35 },
  low: { colour: tone(0x1c6a58), roughness: 0.45 },
  high: { colour: tone(0x4fb89c), roughness: 0.4 },
  brass: { colour: tone(0xe4c386), roughness: 0.3, metalness: 0.75 },
  lamp: { colour: tone(0xf7b733), roughness: 0.4 },
  screen: { colour: tone(0x1a1430), roughness: 0.12 },
  light: { colour: tone(0xfbe2a6), roughness: 0.5 },
  paper: { colour: tone(0xfff8e8), roughness: 0.6 },
  red: { colour: tone(0xd2341f), roughness: 0.5 },
} satisfies Record<string, Finish>;

/** A screen for a face, and a lozenge on its aerial; 0.36 wide, around the middle of the screen. */
function robotHead(
  { mesh, part, pole, tube }: Workshop,
  finish: (name: keyof typeof SHELL) => THREE.Material,
) {
  const lozenge = new THREE.OctahedronGeometry(0.042).scale(0.85, 1, 0.6);
  // Depths are stacked so that nothing flickers or vanishes: the screen's front lies at 0.155, and
  // the eyes, centred at 0.153, reach to about 0.163.
  return part(
    '',
    mesh(cushion(0.36, 0.3, 0.29, 0.3), finish('shell')),
    mesh(cushion(0.29, 0.22, 0.05, 0.3), finish('screen'), [0, 0, 0.13]),
    ...SIDES.flatMap((side) => [
      mesh(cushion(0.05, 0.115, 0.12, 0.4), finish('brass'), [side * 0.19, 0, 0]),
      mesh(new THREE.SphereGeometry(0.03, 20, 14).scale(1, 1, 0.35), finish('light'), [
        side * 0.066,
        0.024,
        0.153,
      ]),
    ]),
    mesh(
      tube(
        [
          [-0.046, -0.036, 0.154],
          [0, -0.06, 0.156],
          [0.046, -0.036, 0.154],
        ],
        0.0075,
        8,
      ),
      finish('light'),
    ),
    mesh(pole(0.009, 0.07, 0.009, 10), finish('brass'), [0, 0.145, 0]),
    mesh(lozenge, finish('lamp'), [0, 0.245, 0]),
  );
}

/** The front of a robot's body with its sewn sign. */
const chest = (shop: Workshop, finish: (name: keyof typeof SHELL) => THREE.Material) => {
  const { mesh, part, stitches } = shop;
  // The first corner is repeated at the end to close the lozenge: five points give four seams,
  // each from a corner to the next. At 0.022 they lie right at the front of the plate, which is
  // 0.045 deep around its middle.
  const sign: Point[] = [
    [0, 0.05, 0.022],
    [0.05, 0, 0.022],
    [0, -0.05, 0.022],
    [-0.05, 0, 0.022],
    [0, 0.05, 0.022],
  ];
  return part(
    '',
    mesh(cushion(0.23, 0.165, 0.045, 0.28), finish('high')),
    ...sign
      .slice(1)
      .map((corner, side) => stitches([sign[side]!, corner], finish('paper'), [0, 0, 1], 0.013)),
    mesh(new THREE.SphereGeometry(0.011, 12, 8), finish('paper'), [0, 0, 0.021]),
  );
};

const robot = (
  draw: (shop: Workshop, finish: (name: keyof typeof SHELL) => THREE.Material) => THREE.Object3D[],
): Model => model(SHELL, (shop, finish) => draw(shop, finish));

/** A robot at the table. */
export const seatedRobot = (): Model =>
  robot((shop, finish) => {
    const { mesh, ball, ring } = shop;
    const head = robotHead(shop, finish);
    head.position.set(0, 1.115, -0.04);
    head.rotation.x = 0.08;
    const plate = chest(shop, finish);
    // The body's front is at z 0.09, so the plate sits partly sunk in it and stands out by about
    // 0.018.
    plate.position.set(0, 0.79, 0.085);
    return [
      head,
      plate,
      mesh(cushion(0.4, 0.4, 0.3, 0.34), finish('shell'), [0, 0.755, -0.06]),
      mesh(ring(0.07, 0.026).rotateX(Math.PI / 2), finish('low'), [0, 0.958, -0.05]),
      mesh(cushion(0.34, 0.13, 0.29, 0.4), finish('low'), [0, 0.565, -0.07]),
      ...SIDES.flatMap((side) => [
        mesh(ball(0.068, 24), finish('brass'), [side * 0.208, 0.885, -0.05]),
        ...arm(shop, finish('low'), side, 0.043, [0.2, 0.885, -0.05]),
        ...hand(shop, finish('brass'), side, 1.05),
        leg(shop, finish('low'), side, 0.055),
        mesh(ball(0.066, 20), finish('shell'), [side * 0.135, 0.565, 0.43]),
        mesh(cushion(0.15, 0.13, 0.235, 0.55), finish('lamp'), [side * 0.13, 0.06, 0.535]),
      ]),
    ];
  });

/** The companion: he stands by the table and shows a card. */
export const companion = (): Model =>
  robot((shop, finish) => {
    const { mesh, part, ball, tube, rounded, ring } = shop;
    const head = robotHead(shop, finish);
    head.position.set(0, 0.8, 0);
    const plate = chest(shop, finish);
    plate.position.set(0, 0.47, 0.135);
    const diamond = polygon([0, 0.042], [0.03, 0], [0, -0.042], [-0.03, 0]);
    // Paper and diamond are bent as one group, so the sign keeps to the curved paper. The diamond
    // starts at 0.007, inside the 0.01 of the paper, and rises 0.003 above it.
    const card = bend(
      part(
        '',
        mesh(upright(shop, rounded(0.135, 0.19, 0.018), 0.01, 0.004), finish('paper')),
        mesh(upright(shop, diamond, 0.006, 0.002), finish('red'), [0, 0, 0.007]),
      ),
      (point) => {
        // The sides curve backwards with the square of their distance from the middle: about 0.011
        // at the edge, x 0.0675, and nothing at the centre.
        point.z -= 2.4 * point.x ** 2;
      },
    );
    // The card's lower end dips into the raised hand around 0.3, 0.72, 0.055, so move the two
    // together. The turn leans its top outwards, away from the head.
    card.position.set(0.325, 0.83, 0.07);
    card.rotation.z = -0.2;
    // The helpers of the sitters are tied to the seat and the table, so arms and legs get their
    // own ways here: one arm hangs down to 0.35, the other rises to 0.69 beneath the card.
    const limb = (...way: Point[]) => mesh(tube(way, 0.037, 16), finish('low'));
    return [
      head,
      plate,
      card,
      mesh(cushion(0.34, 0.34, 0.27, 0.34), finish('shell'), [0, 0.44, 0]),
      mesh(cushion(0.24, 0.026, 0.02, 0.3), finish('low'), [0, 0.335, 0.132]),
      mesh(ring(0.06, 0.022).rotateX(Math.PI / 2), finish('low'), [0, 0.63, 0]),
      limb([-0.15, 0.54, 0], [-0.24, 0.5, 0.01], [-0.29, 0.41, 0.03], [-0.3, 0.35, 0.05]),
      mesh(egg(shop, 0.1, 0.105, 0.09), finish('brass'), [-0.3, 0.325, 0.055]),
      limb([0.15, 0.54, 0], [0.24, 0.55, 0.01], [0.29, 0.62, 0.03], [0.3, 0.69, 0.045]),
      mesh(egg(shop, 0.1, 0.105, 0.09), finish('brass'), [0.3, 0.72, 0.055]),
      ...SIDES.flatMap((side) => [
        mesh(ball(0.052, 20), finish('brass'), [side * 0.172, 0.54, 0]),
        limb([side * 0.085, 0.3, 0], [side * 0.09, 0.2, 0], [side * 0.095, 0.07, 0]),
        mesh(cushion(0.14, 0.12, 0.21, 0.55), finish('lamp'), [side * 0.1, 0.056, 0.035]),
      ]),
    ];
  });
