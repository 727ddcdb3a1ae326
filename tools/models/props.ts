/*
 * Builds a floor lamp, a potted plant and an hourglass, each as a table of finishes and a function
 * that returns the meshes. Most round bodies are turned from profiles of radius and height pairs
 * around the y axis. Lamp and plant also carry a zigzag of thread, whose points come from one
 * helper and whose tube comes from another. The parts are fitted by plain numbers, so a changed
 * profile needs its neighbours checked.
 */
import * as THREE from 'three';
import { seeded } from '../../objects/kit/canvas';
import { around, type Point } from '../../objects/kit/workshop';
import { type Model, model } from '../natural/chairs';
import type { Finish } from '../natural/gltf';
import { shaped, tone } from './forms';

/**
 * Walnut and brass are shared by the lamp and the hourglass, and paper is the thread on the lamp
 * and the plant, so a change here shows on both.
 */
const walnut: Finish = { colour: tone(0x7a4529), roughness: 0.42 };
const brass: Finish = { colour: tone(0xe4c386), roughness: 0.28, metalness: 0.85 };
const paper: Finish = { colour: tone(0xfff8e8), roughness: 0.8 };

/** A zigzag around something round, whose radius changes with the height. */
const zigzag = (radiusAt: (height: number) => number, low: number, high: number, teeth: number): Point[] =>
  Array.from({ length: teeth * 2 + 1 }, (_, step) => {
    // With 16 teeth there are 33 points, 11.25 degrees apart. The last has an even step like the
    // first and lies a full turn on, so the line closes at the low height.
    const angle = (step / (teeth * 2)) * Math.PI * 2;
    const height = step % 2 ? high : low;
    const radius = radiusAt(height);
    return [radius * Math.sin(angle), height, radius * Math.cos(angle)];
  });

/** A line of thread with sharp corners. */
const thread = (points: Point[], thick: number) => {
  // Straight pieces are joined instead of one smooth curve, which would round off the teeth.
  const path = new THREE.CurvePath<THREE.Vector3>();
  const stops = points.map((point) => new THREE.Vector3(...point));
  stops.slice(1).forEach((stop, index) => {
    path.add(new THREE.LineCurve3(stops[index]!, stop));
  });
  // Three tube sections for each straight piece. The pieces of a zigzag are equally long, so every
  // third section falls exactly on a corner and keeps it sharp: 33 points give 96 sections.
  return new THREE.TubeGeometry(path, (points.length - 1) * 3, thick, 6);
};

/** A lamp for the floor: a yellow shade over a slender brass pole. */
export const lamp = (): Model =>
  model(
    {
      walnut,
      brass,
      shade: { colour: tone(0xf7b733), roughness: 0.8, glow: [0.5, 0.24, 0.05], bothSides: true },
      thread: { ...paper, glow: [0.35, 0.3, 0.22] },
    },
    ({ mesh, turned, pole, ball, ring }, finish) => {
      const [low, high] = [1.34, 1.79];
      // Gives 0.31 at the lower edge of the shade and 0.18 at the upper one. Shade, rings, struts
      // and zigzag all take their radius from here, so they stay in touch when it changes; the
      // zigzag adds 0.003 to lie outside.
      const radiusAt = (height: number) => 0.31 - ((height - low) / (high - low)) * 0.13;
      const metal = finish('brass');
      return [
        mesh(
          turned(
            [
              [0.002, 0],
              [0.2, 0],
              [0.21, 0.02],
              [0.19, 0.045],
              [0.09, 0.06],
              [0.04, 0.09],
              [0.002, 0.095],
            ],
            48,
          ),
          finish('walnut'),
        ),
        mesh(pole(0.015, 1.45, 0.013, 16), metal, [0, 0.08, 0]),
        mesh(ball(0.048, 28), metal, [0, 0.72, 0]),
        ...[0.665, 0.775].map((y) => mesh(ring(0.022, 0.007).rotateX(Math.PI / 2), metal, [0, y, 0])),
        mesh(
          new THREE.CylinderGeometry(radiusAt(high), radiusAt(low), high - low, 48, 6, true),
          finish('shade'),
          [0, (low + high) / 2, 0],
        ),
        mesh(ball(0.055, 24), finish('thread'), [0, 1.55, 0]),
        ...[low, high].map((y) => mesh(ring(radiusAt(y), 0.007).rotateX(Math.PI / 2), metal, [0, y, 0])),
        ...around(3, (angle) =>
          mesh(
            thread(
              [
                [0, 1.52, 0],
                [radiusAt(high) * Math.sin(angle), high, radiusAt(high) * Math.cos(angle)],
              ],
              0.004,
            ),
            metal,
          ),
        ),
        mesh(
          thread(
            zigzag((height) => radiusAt(height) + 0.003, 1.5, 1.58, 16),
            0.008,
          ),
          finish('thread'),
        ),
        mesh(ball(0.018, 16), metal, [0, 1.792, 0]),
      ];
    },
  );

/** Long leaves in a pot of fired clay. */
export const plant = (): Model =>
  model(
    {
      clay: { colour: tone(0xb7532e), roughness: 0.85 },
      thread: paper,
      earth: { colour: tone(0x35190f), roughness: 1 },
      deep: { colour: tone(0x26815a), roughness: 0.5, bothSides: true },
      fresh: { colour: tone(0x51b288), roughness: 0.5, bothSides: true },
    },
    ({ mesh, turned, pole }, finish) => {
      // Each leaf draws three numbers from this one sequence: lean, length and turn. Another draw
      // in between would change all leaves after it.
      const random = seeded(4);
      // Follows the wall of the pot turned below, which widens from 0.172 at 0.02 to 0.222 at
      // 0.34: at 0.15 this gives about 0.193. If that profile changes, this has to change with it,
      // or the thread leaves the clay.
      const radiusAt = (height: number) => 0.17 + (height / 0.36) * 0.055;
      const leaves = Array.from({ length: 17 }, (_, number) => {
        // Four steep, long leaves stand in the middle, six lean further out, and the last seven
        // are the shortest and lean most.
        const ring = number < 4 ? 0 : number < 10 ? 1 : 2;
        const lean = [0.12, 0.42, 0.82][ring]! + random() * 0.14;
        const length = [1.355, 1.16, 0.88][ring]! * (0.9 + random() * 0.14);
        const blade = shaped(
          new THREE.PlaneGeometry(2, 1, 8, 16),
          (point) => {
            // The plane is 2 wide and 1 high around its middle, so side runs from -1 to 1 and
            // along from 0 at the root to 1 at the tip.
            const [side, along] = [point.x, point.y + 0.5];
            // Half the width of the leaf: about 0.036 at the root, 0.092 some two fifths of the
            // way along and 0.004 at the tip. The cap at 1 keeps the sine from turning negative,
            // as a fractional power of that would be NaN.
            const half = 0.088 * Math.sin(Math.PI * Math.min(1, 0.06 + along * 0.94) ** 0.85) ** 0.8 + 0.004;
            // The bend grows with the square of the way along, from lean at the root to 2.1 times
            // lean at the tip, so leaves that lean more also hang more.
            const droop = lean + 1.1 * lean * along ** 2;
            // The terms with Math.abs(side) shift both edges against the middle by 0.35 of the
            // half width, which folds the leaf along its midline.
            point.set(
              side * half,
              length * along * Math.cos(droop * 0.8) + Math.abs(side) * half * 0.35 * Math.sin(droop),
              length * along * Math.sin(droop * 0.8) - Math.abs(side) * half * 0.35,
            );
          },
          0.3,
        );
        // The root lies at 0.38, a little under the earth at 0.4, so the cut end is covered.
        const leaf = mesh(blade, finish(ring === 1 ? 'fresh' : 'deep'), [0, 0.38, 0]);
        // The blade is made leaning towards +z and turned only here. About 137.5 degrees from one
        // leaf to the next keep neighbours in the list from standing above each other.
        leaf.rotation.y = number * 2.399 + random() * 0.3;
        return leaf;
      });
      return [
        mesh(
          turned(
            [
              [0.002, 0.003],
              [0.155, 0.003],
              [0.172, 0.02],
              [0.222, 0.34],
              [0.226, 0.35],
              [0.25, 0.354],
              [0.254, 0.44],
              [0.245, 0.45],
              [0.225, 0.445],
              [0.22, 0.4],
            ],
            48,
          ),
          finish('clay'),
        ),
        mesh(
          thread(
            zigzag((height) => radiusAt(height) + 0.006, 0.15, 0.23, 12),
            0.009,
          ),
          finish('thread'),
        ),
        mesh(pole(0.222, 0.012, 0.222, 32), finish('earth'), [0, 0.4, 0]),
        ...leaves,
      ];
    },
  );

/** Green sand between two boards of walnut. */
export const hourglass = (): Model =>
  model(
    {
      walnut,
      brass,
      sand: { colour: tone(0x389e83), roughness: 0.95 },
      glass: { colour: tone(0xddf1e6), roughness: 0.06, opacity: 0.24 },
    },
    ({ mesh, turned, pole }, finish) => {
      // The board is 0.058 thick. Its twin is turned upside down at 0.65 and so reaches down to
      // 0.592.
      const board = turned(
        [
          [0.002, 0],
          [0.18, 0],
          [0.192, 0.012],
          [0.192, 0.034],
          [0.176, 0.05],
          [0.13, 0.056],
          [0.002, 0.058],
        ],
        56,
      );
      // Exactly 0.534 long, which fills the gap between the boards: 0.058 + 0.534 = 0.592. A
      // thicker board or a different height of the whole needs another post.
      const post = turned(
        [
          [0.012, 0],
          [0.02, 0.02],
          [0.011, 0.05],
          [0.01, 0.2],
          [0.019, 0.267],
          [0.01, 0.334],
          [0.011, 0.484],
          [0.02, 0.514],
          [0.012, 0.534],
        ],
        14,
      );
      // Mirrored about the waist at 0.325, half the total height of 0.65: heights of a pair add up
      // to 0.65, such as 0.19 and 0.46.
      const bulb: [number, number][] = [
        [0.1, 0.062],
        [0.118, 0.12],
        [0.108, 0.19],
        [0.05, 0.275],
        [0.011, 0.325],
        [0.05, 0.375],
        [0.108, 0.46],
        [0.118, 0.53],
        [0.1, 0.588],
      ];
      // The sand is three separate bodies inside the glass: a heap below, a falling thread of
      // radius 0.0035 that fits through the waist of 0.011, and a hollowed rest above. A slimmer
      // bulb would let them poke out.
      return [
        mesh(board, finish('walnut')),
        mesh(board, finish('walnut'), [0, 0.65, 0], [Math.PI, 0, 0]),
        ...around(3, (angle) =>
          mesh(post, finish('brass'), [0.155 * Math.sin(angle + 0.5), 0.058, 0.155 * Math.cos(angle + 0.5)]),
        ),
        mesh(
          turned(
            [
              [0.002, 0.062],
              [0.096, 0.064],
              [0.108, 0.11],
              [0.06, 0.15],
              [0.012, 0.185],
              [0.002, 0.186],
            ],
            40,
          ),
          finish('sand'),
        ),
        mesh(pole(0.0035, 0.14, 0.0035, 8), finish('sand'), [0, 0.18, 0]),
        mesh(
          turned(
            [
              [0.002, 0.322],
              [0.008, 0.332],
              [0.046, 0.382],
              [0.094, 0.446],
              [0.06, 0.44],
              [0.002, 0.424],
            ],
            40,
          ),
          finish('sand'),
        ),
        mesh(turned(bulb, 48), finish('glass')),
      ];
    },
  );
