/*
 * Paints square surface pictures for floor, carpet, cloth, wood, leather, clay and leaf in memory.
 * Noise from `clouds` is mixed with simple patterns; where a surface has bumps, a field of heights
 * steers its colours through `painted`, its normals through `relief` and, for floor and carpet,
 * the coarse picture of `packed`. `floor` and `leather` also draw from Math.random, so their
 * patterns differ from run to run.
 */
import { clouds } from '../../studios/tables/materials/noise';
import { normalsOf } from '../../studios/tables/materials/normals';

type Colour = [red: number, green: number, blue: number];

/** A square picture, four bytes a point. */
export interface Pixels {
  size: number;
  data: Uint8ClampedArray;
}

/**
 * Shares below 0 or above 1 are not held back here; the clamped bytes in `painted` catch what
 * leaves 0 to 255.
 */
const mix = (from: number, to: number, share: number) => from + (to - from) * share;

/**
 * Asks for the points row by row, with `at` as the running index, which equals y * size + x.
 */
function painted(size: number, colourAt: (x: number, y: number, at: number) => Colour): Pixels {
  const data = new Uint8ClampedArray(size * size * 4);
  for (let y = 0, at = 0; y < size; y++)
    for (let x = 0; x < size; x++, at++) data.set([...colourAt(x, y, at), 255], at * 4);
  return { size, data };
}

const between = (from: Colour, to: Colour, share: number): Colour => [
  mix(from[0], to[0], share),
  mix(from[1], to[1], share),
  mix(from[2], to[2], share),
];

function relief(size: number, heights: Float32Array, strength: number): Pixels {
  const greys = new Uint8ClampedArray(size * size * 4);
  for (let at = 0; at < heights.length; at++) greys[at * 4] = heights[at]! * 255;
  return { size, data: normalsOf(greys, size, size, strength) };
}

/** Nobody sees exactly where a surface is a little less dull. */
const COARSER = 4;

/** Occlusion, roughness and metalness in one picture. */
const packed = (
  size: number,
  heights: Float32Array,
  occlusion: number,
  roughness: [low: number, high: number],
) =>
  painted(size / COARSER, (x, y) => {
    // Takes one point of every fourth row and column, so the size must be a multiple of 4. At
    // height 0, an occlusion of 0.5 leaves half the light; low places get the first roughness,
    // high ones the second.
    const height = heights[(y * size + x) * COARSER]!;
    return [255 * (1 - occlusion * (1 - height)), 255 * mix(...roughness, height), 0];
  });

/** Every other point of every other row. */
const halved = (size: number, heights: Float32Array) =>
  Float32Array.from({ length: (size / 2) ** 2 }, (_, at) => {
    const [x, y] = [at % (size / 2), Math.floor(at / (size / 2))];
    return heights[(y * size + x) * 2]!;
  });

/** The floor of the furnished room is 14 deep; its joints lie 0.58 apart and begin half a unit from the window. */
const JOINTS = { depth: 14, first: 0.5, every: 0.58 };

/** Oak boards that run from wall to wall, laid once over the whole floor. */
export function floor(size = 1024) {
  const grain = clouds(size, size, 6, 170, 3);
  const veins = clouds(size, size, 3, 40, 2);
  const stains = clouds(size, size, 5, 7, 3);
  // Room for boards 0 to 25 with 8 places each; the floor needs boards 0 to 24 and planks 0 to 4.
  const tones = Array.from({ length: 26 * 8 }, () => Math.random());
  const shifts = Array.from({ length: 26 }, () => Math.random());
  const heights = new Float32Array(size * size);
  const diffuse = painted(size, (x, y, at) => {
    const across = ((y + 0.5) / size) * JOINTS.depth - JOINTS.first;
    // The added 1 keeps the index from going negative: in the first row `across` is about -0.49,
    // which gives board 0.
    const board = Math.floor(across / JOINTS.every) + 1;
    const inBoard = across / JOINTS.every + 1 - board;
    const along = (x / size) * 5 + shifts[board % 26]!;
    // Five plank lengths fill the width, and the remainder gives the piece cut at the right edge
    // the number of the one at the left, so its tone goes on.
    const plank = Math.floor(along) % 5;
    // Distance to the nearest joint, scaled so that it reaches 1 after 1/24 of a board's width or
    // 1/130 of a plank's length.
    const gap = Math.min(Math.min(inBoard, 1 - inBoard) * 24, Math.min(along % 1, 1 - (along % 1)) * 130);
    const joint = Math.min(1, gap);
    const ring = 0.5 + 0.5 * Math.sin(veins[at]! * 60 + plank * 2);
    const tone = tones[board * 8 + plank]!;
    // Filled while painting, so `relief` and `packed` can only come after `painted`.
    heights[at] = joint * (0.78 + 0.16 * grain[at]! + 0.06 * ring);
    const light = 0.2 + 0.34 * tone + 0.34 * grain[at]! + 0.14 * ring + 0.16 * (stains[at]! - 0.5);
    return between([58, 34, 18], between([132, 88, 50], [224, 180, 126], light), 0.25 + 0.75 * joint);
  });
  return {
    diffuse,
    normal: relief(size / 2, halved(size, heights), 1.1),
    arm: packed(size, heights, 0.5, [0.95, 0.52]),
  };
}

/** Cut pile, thick and a little uneven where people walked. */
export function carpet(size = 512) {
  const tufts = clouds(size, size, 110, 110, 2);
  const trodden = clouds(size, size, 4, 4, 3);
  const heights = tufts.map((value, at) =>
    Math.min(1, Math.max(0, 0.15 + value * 0.8 + (trodden[at]! - 0.5) * 0.2)),
  );
  const diffuse = painted(size, (_x, _y, at) =>
    between([150, 142, 132], [246, 240, 228], heights[at]! * 0.75 + trodden[at]! * 0.25),
  );
  return { diffuse, normal: relief(size, heights, 2.6), arm: packed(size, heights, 0.5, [1, 0.92]) };
}

/** Plain weave: each thread goes over one and under the next. */
export function fabric(size = 768, threads = 128) {
  const slubs = clouds(size, size, 16, 128, 2);
  const heights = new Float32Array(size * size);
  for (let y = 0, at = 0; y < size; y++)
    for (let x = 0; x < size; x++, at++) {
      const [column, row] = [(x / size) * threads, (y / size) * threads];
      const over = (Math.floor(column) + Math.floor(row)) % 2 === 0;
      // Squares alternate like a chessboard; where the other thread lies on top, the two
      // directions swap.
      const [across, along] = over ? [column % 1, row % 1] : [row % 1, column % 1];
      heights[at] =
        Math.sin(Math.PI * across) ** 0.6 * (0.45 + 0.4 * Math.sin(Math.PI * along)) + slubs[at]! * 0.15;
    }
  const diffuse = painted(size, (_x, _y, at) => between([168, 160, 146], [240, 234, 222], heights[at]!));
  return { diffuse, normal: relief(size, heights, 1) };
}

/** Grain upwards, as it runs in legs and armrests. The model's own colour dyes it. */
export function wood(size = 512): Pixels {
  const grain = clouds(size, size, 110, 4, 3);
  const veins = clouds(size, size, 12, 2, 2);
  return painted(size, (_x, _y, at) => {
    const ring = 0.5 + 0.5 * Math.sin(veins[at]! * 44);
    return between([138, 118, 100], [255, 250, 240], 0.34 + 0.5 * grain[at]! + 0.14 * ring);
  });
}

/** Small cushions of skin between fine creases. */
export function leather(size = 512) {
  const cells = 26;
  const points = Array.from({ length: cells * cells }, () => [Math.random(), Math.random()] as const);
  const worn = clouds(size, size, 4, 4, 3);
  const heights = new Float32Array(size * size);
  for (let y = 0, at = 0; y < size; y++)
    for (let x = 0; x < size; x++, at++) {
      const [column, row] = [(x / size) * cells, (y / size) * cells];
      let [nearest, second] = [9, 9];
      // The nearest point can lie in a neighbouring cell, so the cell itself and the eight around
      // it are searched.
      for (let down = -1; down <= 1; down++)
        for (let right = -1; right <= 1; right++) {
          const [cellX, cellY] = [Math.floor(column) + right, Math.floor(row) + down];
          // The grid wraps: cell -1 reads cell 25, so opposite edges fit. The distance still uses
          // the unwrapped cell, or points across the edge would seem far away.
          const [px, py] = points[((cellY + cells) % cells) * cells + ((cellX + cells) % cells)]!;
          const distance = Math.hypot(cellX + px - column, cellY + py - row);
          if (distance < nearest) [nearest, second] = [distance, nearest];
          else if (distance < second) second = distance;
        }
      // Both distances are equal on the line between two points, which gives a crease of height 0;
      // where they differ by more than about 0.42 the skin is flat.
      heights[at] = Math.min(1, (second - nearest) * 2.4) ** 0.5;
    }
  return {
    colours: painted(size, (_x, _y, at) =>
      between([150, 140, 130], [255, 250, 244], 0.45 * heights[at]! + 0.6 * worn[at]!),
    ),
    relief: relief(size, heights, 0.55),
  };
}

/** Fired clay with the pale bloom that watering leaves. */
export function clay(size = 256): Pixels {
  const bloom = clouds(size, size, 5, 4, 4);
  const pores = clouds(size, size, 90, 90, 2);
  return painted(size, (_x, _y, at) =>
    between([176, 160, 150], [255, 246, 236], bloom[at]! * 0.75 + pores[at]! * 0.3),
  );
}

/** One leaf from its stalk (below) to its tip, with a light middle and slanting veins. */
export function leaf(size = 256): Pixels {
  const spots = clouds(size, size, 10, 10, 3);
  return painted(size, (x, y, at) => {
    const side = Math.abs(x / size - 0.5) * 2;
    const up = 1 - y / size;
    // Thirteen veins to the leaf's length, slanting upwards to the edge. Low at the edge the inner
    // value turns negative, as does its remainder, and no vein is drawn.
    const vein = Math.max(0, 1 - Math.abs((((up - side * 0.16) * 13) % 1) - 0.5) * 12) * (1 - side) * 0.4;
    const middle = Math.max(0, 1 - side * 22);
    const green = between([30, 62, 28], [74, 116, 50], spots[at]! * 0.8 + (1 - side) * 0.2);
    return between(green, [158, 178, 104], Math.min(0.9, middle * 0.85 + vein));
  });
}
