/*
 * Draws six pieces of furniture from cylinders, spheres, rings, boards and turned profiles,
 * standing on y = 0. Each part joins a geometry with a paint and, where needed, a position, a
 * rotation and a scale, and the parts of a piece go into one group. Both chairs spread the same
 * list of armchair parts and add their own back. No piece is drawn until its entry in the record
 * at the end is called. A height changed here has to be changed in the test too.
 */
import { CylinderGeometry, type Group, SphereGeometry, TorusGeometry } from 'three';
import { board, PAINTS, piece, rounded, shape, tube, turned } from './draw';

const { walnut, brass, velvet, felt, shade, clay, leaf, sand, glass } = PAINTS;
const SIDES = [-1, 1] as const;

/** Half the length and half the depth of the table. */
const TABLE = [2.4, 1.3] as const;

function table(): Group {
  // The profile is turned with a radius of 1 and then stretched to 2.4 by 1.3; y keeps its 1, so
  // the heights below are the real ones.
  const oval = [TABLE[0], 1, TABLE[1]] as const;
  const rim = turned(
    [
      [0.93, 0.97],
      [0.935, 1.025],
      [0.95, 1.04],
      [0.985, 1.035],
      [1, 1],
      [0.99, 0.95],
      [0.95, 0.93],
      [0.9, 0.86],
      [0, 0.86],
    ],
    72,
  );
  const foot = turned([
    [0, 0.04],
    [0.34, 0.04],
    [0.33, 0.09],
    [0.16, 0.15],
    [0.1, 0.3],
    [0.13, 0.5],
    [0.1, 0.7],
    [0.22, 0.88],
  ]);
  // The felt reaches 0.932, just past the rim's inner edge at 0.93, and the brass ring covers the
  // seam. The ring is scaled before it is tipped flat, so the table's depth is its second scale,
  // not its third.
  return piece(
    shape(rim, walnut, [0, 0, 0], [0, 0, 0], oval),
    shape(new CylinderGeometry(0.932, 0.932, 0.02, 72), felt, [0, 1.02, 0], [0, 0, 0], oval),
    shape(
      new TorusGeometry(0.934, 0.006, 6, 72),
      brass,
      [0, 1.032, 0],
      [Math.PI / 2, 0, 0],
      [oval[0], oval[2], 2],
    ),
    ...SIDES.flatMap((side) => [
      shape(foot, walnut, [side * 1.15, 0, 0]),
      shape(new CylinderGeometry(0.35, 0.36, 0.04, 32), brass, [side * 1.15, 0.02, 0]),
    ]),
  );
}

/** Seat, armrests and feet, up to where a back begins. */
const armchair = () => [
  shape(board(rounded(0.66, 0.2, 0.07), 0.66, 0.05), velvet, [0, 0.34, -0.24]),
  shape(board(rounded(0.84, 0.2, 0.04), 0.74, 0.03), velvet, [0, 0.16, -0.36]),
  shape(board(rounded(0.8, 0.05, 0.02), 0.7, 0.01), walnut, [0, 0.12, -0.34]),
  ...SIDES.flatMap((side) => [
    shape(board(rounded(0.18, 0.56, 0.06, 0.09), 0.76, 0.04), velvet, [side * 0.39, 0.2, -0.34]),
    shape(new SphereGeometry(0.022, 12, 8), brass, [side * 0.39, 0.68, 0.415]),
    ...[-0.28, 0.28].map((z) =>
      shape(new CylinderGeometry(0.03, 0.018, 0.13, 12), brass, [side * 0.33, 0.065, z]),
    ),
  ]),
];

const club = () =>
  piece(
    ...armchair(),
    shape(board(rounded(0.8, 1.1, 0.08, 0.26), 0.18, 0.06), velvet, [0, 0.26, -0.44]),
    ...[-0.18, 0, 0.18].map((x) => shape(new SphereGeometry(0.016, 10, 6), brass, [x, 1.02, -0.262])),
  );

const royal = () =>
  piece(
    ...armchair(),
    shape(board(rounded(0.86, 1.12, 0.1, 0.42), 0.16, 0.05), velvet, [0, 0.24, -0.44]),
    shape(
      tube(
        Array.from({ length: 17 }, (_, step) => {
          // Sixteen steps make half a circle: step 0 lies at x = 0.43, step 8 on top at 0.94 +
          // 0.42 = 1.36, step 16 at x = -0.43.
          const angle = Math.PI * (step / 16);
          return [0.43 * Math.cos(angle), 0.94 + 0.42 * Math.sin(angle), -0.36];
        }),
        0.02,
      ),
      brass,
    ),
    shape(new SphereGeometry(0.05, 4, 2), brass, [0, 1.39, -0.36]),
  );

const lamp = () =>
  piece(
    shape(
      turned([
        [0, 0],
        [0.2, 0],
        [0.2, 0.04],
        [0.05, 0.07],
        [0, 0.07],
      ]),
      walnut,
    ),
    shape(new CylinderGeometry(0.016, 0.016, 1.35, 12), brass, [0, 0.74, 0]),
    shape(new SphereGeometry(0.05, 16, 12), brass, [0, 0.8, 0]),
    shape(new CylinderGeometry(0.16, 0.29, 0.42, 32, 1, true), shade, [0, 1.6, 0]),
    shape(new CylinderGeometry(0.155, 0.155, 0.004, 32), shade, [0, 1.79, 0]),
    shape(new TorusGeometry(0.29, 0.008, 6, 40), brass, [0, 1.39, 0], [Math.PI / 2, 0, 0]),
  );

const plant = () =>
  piece(
    shape(
      turned([
        [0, 0],
        [0.17, 0],
        [0.22, 0.34],
        [0.25, 0.34],
        [0.25, 0.44],
        [0.21, 0.44],
        [0.2, 0.4],
        [0, 0.4],
      ]),
      clay,
    ),
    ...Array.from({ length: 11 }, (_, number) => {
      // Four leans take turns, and the further a leaf leans, the shorter it is: from 0.12 with
      // 0.66 to 0.72 with 0.45.
      const lean = 0.12 + (number % 4) * 0.2;
      const length = 0.66 - (number % 4) * 0.07;
      const turn = number * 2.4;
      // Half a leaf is `length` long, so its centre lies that far along the lean. Leaf 0 gets up =
      // 0.655 and ends near 0.4 + 2 * 0.655 = 1.71.
      const [out, up] = [Math.sin(lean) * length, Math.cos(lean) * length];
      return shape(
        new SphereGeometry(1, 10, 12),
        leaf,
        [Math.sin(turn) * out, 0.4 + up, Math.cos(turn) * out],
        [lean, turn, 0],
        [0.09, length, 0.02],
      );
    }),
  );

const hourglass = () =>
  piece(
    ...[0, 0.59].map((y) => shape(new CylinderGeometry(0.19, 0.19, 0.06, 32), walnut, [0, y + 0.03, 0])),
    ...[0, 1, 2].map((post) => {
      const angle = (post / 3) * Math.PI * 2;
      // Reaches from 0.055 to 0.595, so each end sinks 0.005 into a plate and no gap shows.
      return shape(new CylinderGeometry(0.013, 0.013, 0.54, 10), brass, [
        0.15 * Math.sin(angle),
        0.325,
        0.15 * Math.cos(angle),
      ]);
    }),
    shape(
      turned([
        [0.115, 0.06],
        [0.11, 0.18],
        [0.05, 0.27],
        [0.014, 0.325],
        [0.05, 0.38],
        [0.11, 0.47],
        [0.115, 0.59],
      ]),
      glass,
    ),
    shape(new CylinderGeometry(0, 0.1, 0.09, 24), sand, [0, 0.107, 0]),
    shape(new CylinderGeometry(0.07, 0.012, 0.08, 24), sand, [0, 0.375, 0]),
  );

/** Simple furniture for whatever the library of models lacks, by the name of its document. */
export const FURNITURE: Record<string, () => Group> = {
  'table-lounge': table,
  'chair-club': club,
  'chair-royal': royal,
  lamp,
  plant,
  hourglass,
};
