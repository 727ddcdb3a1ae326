/*
 * Draws the land seen beyond a room's window or lying around an open terrace, and gives it back as
 * a list of meshes. One scenery, made for night or for the other hours, goes to a single drawing
 * function, chosen by the interior and for the studio by the exterior as well. That function
 * returns nothing: it places its pieces through the helpers of the scenery, and finish then hands
 * over the result. Positions are fixed numbers, so gaps and heights within a scene depend on one
 * another.
 */
import type { Mesh } from 'three';
import type { NaturalRoomConfig } from './configuration';
import { createScenery, type Scenery } from './scenery';

// In the frame of the room: its window looks towards -z, and the terrace behind it ends at -9.15.

const ORCHARD = [0x4f7a3f, 0x6f9a4a, 0x95b85c];
const PLANE = [0x55803f, 0x78a04c, 0xa3bf63];
const DEEP = [0x2f5f44, 0x417a50, 0x6a9d5f];
const BLOSSOM = [0xf3d9c0, 0xe58f7a, 0xd85f6c, 0xf2bf55, 0xb6a0d8];
/** Just above the land that lies around a house. */
const GRASS = -0.05;

/** The floor of a room or of a terrace lies on stone. */
const base = ({ block }: Scenery, colour: number, depth: number, z = 0) =>
  block(16.1, 0.46, depth, colour, [0, -0.475, z], { uneven: 0.03 });

/** Flowers along the inner side of a low hedge. */
function bed({ block, hedge, flowers }: Scenery, x: number, z: number, width: number): void {
  // Larger z is nearer to the room: the hedge stands 0.6 behind the middle of the soil, and the
  // flowers spread from 0.3 behind it to 0.4 before it, so the hedge does not hide them.
  block(width, 0.08, 1.1, 0x74503a, [x, GRASS, z]);
  hedge(width, 0.55, 0.4, 0x5c8743, [x, GRASS, z - 0.6]);
  flowers(Math.round(width * 6), [x - width / 2, z - 0.3], [x + width / 2, z + 0.4], BLOSSOM, GRASS);
}

function bench({ block }: Scenery, x: number, z: number): void {
  // The legs start at GRASS and are 0.5 high, which is why the seat is placed at GRASS + 0.5;
  // change both together.
  block(1.9, 0.1, 0.5, 0xf3e6cc, [x, GRASS + 0.5, z]);
  block(1.9, 0.45, 0.08, 0xf3e6cc, [x, GRASS + 0.7, z - 0.26]);
  for (const side of [-0.75, 0.75]) block(0.1, 0.5, 0.4, 0x7d6a52, [x + side, GRASS, z]);
}

/** An orchard in the morning, with a path that leads through it. */
function orchard(outside: Scenery): void {
  const { ground, block, hedge, tree, flowers, sky, random } = outside;
  base(outside, 0x8a7a63, 14, -0.5);
  ground(21, 12.4, 0x8fae5c, [0, GRASS, -13.2]);
  sky(12.4, 7.4, [0, GRASS, -19.5]);
  for (let step = 0; step < 9; step++) {
    // The path swings from 1.6 at step 0 to about 2.7 at step 3 and back to about 0.77 at step 8.
    // Near the room it runs through the gap that the two beds leave between -0.4 and 4.
    const x = 1.6 + Math.sin(step * 0.5) * 1.1;
    block(1.7, 0.05, 0.74, 0xd9c7a0, [x, GRASS, -9.8 - step * 0.98], { turned: random() * 0.2 });
  }
  bed(outside, -4.4, -10.3, 8);
  bed(outside, 6.8, -10.3, 5.6);
  bench(outside, -1.7, -13);
  for (const [x, z, height] of [
    [-7.4, -13.2, 5.4],
    [-4, -16, 5.9],
    [5.6, -13.4, 5],
    [8.2, -16.4, 6.1],
    [-0.4, -17.6, 5],
  ] as const) {
    // The fruit follows the height: a tree of 5 gets six apples within 1.25 to either side, 1 to
    // 1.5 nearer to the room and at 2.75.
    tree(x, z, height, ORCHARD, 0x6f5138, GRASS);
    // Apples, and those that have fallen.
    flowers(
      6,
      [x - height * 0.25, z + height * 0.2],
      [x + height * 0.25, z + height * 0.3],
      [0xd8452f],
      height * 0.55,
    );
    flowers(3, [x - 1, z], [x + 1, z + 1.4], [0xd8452f], GRASS - 0.1);
  }
  hedge(20, 1.3, 0.7, 0x527d3f, [0, GRASS, -18.9]);
}

/** A street of narrow houses, with a café in the morning sun. */
function street(outside: Scenery): void {
  const { ground, block, tree, house, lantern, shade, sky } = outside;
  base(outside, 0x5b4a40, 14, -0.5);
  ground(21, 12.6, 0xcbbfa8, [0, GRASS, -13.3]);
  sky(12.4, 10.5, [0, GRASS, -19.5]);
  block(20.9, 0.03, 3.6, 0x7c8390, [0, GRASS, -11.6], { uneven: 0.02 });
  for (let mark = 0; mark < 8; mark++) block(1.1, 0.04, 0.14, 0xe9e2d0, [-8.8 + mark * 2.5, GRASS, -11.6]);
  const houses = [
    { w: 3.7, h: 7.2, wall: 0xe9c9a0, shutters: 0x2f6f73, shop: 0xb3362a },
    { w: 4.1, h: 8.6, wall: 0xf0e2c6, shutters: 0x4b6591 },
    { w: 3.5, h: 6.8, wall: 0xd99a7c, shutters: 0x3d6650, shop: 0x2d5c8c },
    { w: 4.3, h: 8, wall: 0xf3dcae, shutters: 0x8c4a38 },
    { w: 3.9, h: 7.4, wall: 0xc9d2c4, shutters: 0x35527a, shop: 0xd08a2c },
  ];
  // The row is centred: the widths add up to 19.5, so it starts at -9.75. Here x is the left edge
  // of the next house, while the house is placed by its middle: the first lands at -7.9, and the
  // next edge is -6.05.
  let x = -houses.reduce((sum, { w }) => sum + w, 0) / 2;
  for (const one of houses) {
    house({ ...one, x: x + one.w / 2, z: -16.9 });
    x += one.w;
  }
  for (const at of [-5.2, 4.6]) tree(at, -14.1, 4.6, PLANE, 0x8d8068, GRASS);
  for (const at of [-8.6, -0.3, 8.4]) lantern(at, -13.8, GRASS);
  // Two tables before the café.
  for (const at of [-9.2, -7.6]) {
    shade(at, -14.6, 0.4, 0xa89c86, GRASS);
    block(0.7, 0.06, 0.7, 0xf7efdd, [at, GRASS + 0.8, -14.6]);
    block(0.08, 0.8, 0.08, 0x26333f, [at, GRASS, -14.6]);
  }
}

/** A pond among tall trees. */
function park(outside: Scenery): void {
  const { ground, hedge, tree, cypress, flowers, disc, leaves, sky } = outside;
  base(outside, 0x7c7d68, 14, -0.5);
  ground(21, 12.4, 0x6f9c5a, [0, GRASS, -13.2]);
  sky(12.4, 7.4, [0, GRASS, -19.5]);
  // The discs share one middle and lie 0.02, 0.04 and 0.05 above the grass. A smaller one must lie
  // higher, or the larger would cover it; the leaves on the water come above them at 0.07.
  const pond = (radius: number, colour: number, y: number) =>
    disc(radius, colour, [0.6, GRASS + y, -12.8], [1.7, 1, 1]);
  pond(2.25, 0xd6cba8, 0.02);
  pond(2.05, 0x4f93a8, 0.04);
  pond(1.3, 0x68abbb, 0.05);
  for (const [x, z] of [
    [-1.2, -12.2],
    [-0.6, -13.4],
    [2.4, -12.3],
    [1.8, -13.5],
    [3, -13],
  ] as const) {
    disc(0.3, 0x5f9a55, [x, GRASS + 0.07, z]);
    // Both corners are the same point, so the one flower sits right on its leaf.
    flowers(1, [x, z], [x, z], [0xf6b9c4], GRASS);
  }
  for (const [x, z, height] of [
    [-8.2, -12, 6.2],
    [-5.2, -16.4, 7],
    [7.6, -12.6, 6.4],
    [4.4, -17, 7.2],
  ] as const)
    tree(x, z, height, DEEP, 0x5d4a3a, GRASS);
  for (const [x, height] of [
    [-1.6, 6.2],
    [0, 7.4],
    [1.5, 5.8],
  ] as const)
    cypress(x, -17.6, height, 0x2f6148, GRASS);
  for (let at = 0; at < 8; at++)
    leaves(
      0.42,
      [0x4f8a52, 0x77a860][at % 2]!,
      [-7.4 + at * 2.1, GRASS + 0.25, -9.9 - (at % 3) * 0.2],
      [1.2, 0.8, 1],
    );
  flowers(40, [-8, -10.4], [8, -9.7], [0xf4efe2, 0xf4efe2, 0xe7a3b4], GRASS);
  hedge(20, 1.3, 0.7, 0x3f6f48, [0, GRASS, -18.9]);
}

/** A terrace with a garden around it; the front stays open for whoever looks in. */
function garden(outside: Scenery): void {
  const { ground, hedge, tree, cypress, block, sky, random } = outside;
  base(outside, 0x9a8a70, 13);
  ground(28, 21, 0x8fae5c, [0, GRASS - 0.02, -1.6], 0.5, 4);
  sky(15.4, 8.6, [0, GRASS, -12.3]);
  bed(outside, -4.6, -7.6, 7);
  bed(outside, 4.6, -7.6, 7);
  // The beds reach from 1.1 to 8.1 on either side, which leaves 2.2 for these slabs of 1.8.
  for (let step = 0; step < 4; step++)
    block(1.8, 0.05, 0.74, 0xd9c7a0, [0, GRASS, -7.2 - step], { turned: random() * 0.2 });
  for (const side of [-1, 1]) hedge(0.8, 1, 9, 0x5c8743, [side * 9.2, GRASS, -1.4]);
  for (const [x, z, height] of [
    [-11, -6.4, 6],
    [-6.6, -10.2, 6.6],
    [6.4, -10.2, 6.2],
    [11.2, -6, 6.4],
    [-11.6, 1.6, 5],
    [11.6, 2, 4.8],
  ] as const)
    tree(x, z, height, ORCHARD, 0x6f5138, GRASS);
  for (const x of [-2.4, 2.4]) cypress(x, -10.6, 5.6, 0x3f6f48, GRASS);
  bench(outside, -10.9, -1.4);
}

/** A paved yard between houses. */
function courtyard(outside: Scenery): void {
  const { ground, house, lantern, tree, bulb, block, sky } = outside;
  base(outside, 0x6d6a70, 13);
  ground(28, 21, 0xb7aa98, [0, GRASS - 0.02, -1.6], 0.5, 3);
  sky(15.4, 11, [0, GRASS, -12.3]);
  // Half of 25.2, the sum of the widths below, so the row ends at 12.6. It is not worked out here
  // as in the street: a changed width needs a new start to stay centred.
  let x = -12.6;
  for (const one of [
    { w: 4.4, h: 7.2, wall: 0xe0b88c, shutters: 0x2f6f73 },
    { w: 3.8, h: 8.6, wall: 0xeadcc0, shutters: 0x4b6591, shop: 0xb3362a },
    { w: 4.6, h: 7.8, wall: 0xcf9174, shutters: 0x3d6650 },
    { w: 4, h: 9, wall: 0xecd3a4, shutters: 0x8c4a38, shop: 0x2d5c8c },
    { w: 4.2, h: 7, wall: 0xbfc9c4, shutters: 0x35527a },
    { w: 4.2, h: 8.2, wall: 0xe5c49c, shutters: 0x55436e },
  ]) {
    house({ ...one, x: x + one.w / 2, z: -10.2 });
    x += one.w;
  }
  for (const side of [-1, 1]) {
    lantern(side * 9.2, -4.6, GRASS);
    lantern(side * 9.2, 4.4, GRASS);
    tree(side * 11.6, -3.4, 4.8, PLANE, 0x8d8068, GRASS);
    block(1.5, 0.5, 1.5, 0xa8654a, [side * 11.6, GRASS, 2.6]);
    outside.leaves(0.9, 0x55803f, [side * 11.6, 1, 2.6]);
  }
  // Lamps on a wire across the terrace.
  for (let lamp = 0; lamp <= 16; lamp++) {
    // The wire hangs as half a sine wave: 3.9 high at both ends, where the share is 0 or 1, and
    // 3.0 in the middle. Its ends share their x and z with the two lanterns at -4.6.
    const share = lamp / 16;
    bulb(0.13, 0xffe0a0, [-9.2 + share * 18.4, 3.9 - Math.sin(Math.PI * share) * 0.9, -4.6]);
  }
}

/** What is seen from a room, or around a terrace: each has a place of its own. */
export function outside({ interior, exterior, timeOfDay }: NaturalRoomConfig): Mesh[] {
  const scenery = createScenery(timeOfDay === 'night');
  // Only the studio looks at the exterior, and any value but courtyard gives the garden.
  const draw = {
    ...{ atelier: orchard, walnut: street, garden: park },
    studio: exterior === 'courtyard' ? courtyard : garden,
  }[interior];
  draw(scenery);
  return scenery.finish();
}
