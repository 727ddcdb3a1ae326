/*
 * Makes three arrangements of books: a lying stack, an upright row between bookends, and a single
 * open book. The first two are put together from boxes, slabs and cylinders, with closed doing one
 * lying book at a time. The open book is shaped by one height curve, which the paper, the cover,
 * the printed sheets and the lines at the paper's end all follow, so they stay in step when the
 * curve changes. Heights start near 0, and the small remainder is evened out by kvBuildDecoration.
 */
import type { Group, Material, Shape } from 'three';
import type { Point } from '../primitives';
import type { Blocks } from './blocks';
import { page } from './pictures';

const paperOf = ({ physical }: Blocks) => physical('#d9ceb2', { roughness: 0.96 });

interface Bound {
  w: number;
  d: number;
  h: number;
  cover: Material;
  paper: Material;
  gilt: Material;
}

/** A closed book that lies with its spine to the left. */
function closed(blocks: Blocks, parent: Group, { w, d, h, cover, paper, gilt }: Bound): void {
  // The paper reaches 0.0025 into both cover boards, so no gap shows. For h = 0.085 it runs from
  // 0.009 to 0.076, and the boards' inner faces lie at 0.0115 and 0.0735.
  const { box, softBox, cylinder, physical } = blocks;
  box(parent, w - 0.035, h - 0.018, d - 0.035, paper, 0, h / 2);
  for (const height of [0.006, h - 0.006]) softBox(parent, w, 0.011, d, 0.015, cover, 0, height);
  const rolled = (radius: number, length: number, z: number, flat: number, paint: Material) => {
    const roll = cylinder(parent, radius, radius, length, paint, -w / 2 + 0.014, h / 2, z);
    // The cylinder is made upright and is laid along z by this turn. Its x axis is not moved by
    // the turn, so scaling x flattens the spine sideways and leaves its height alone.
    roll.rotation.x = Math.PI / 2;
    roll.scale.x = flat;
  };
  rolled(0.49 * h, d - 0.012, 0, 0.65, cover);
  const line = physical('#b7aa8d', { roughness: 1 });
  // Six lines divide the height into seven even steps: for h = 0.085 the first is at about 0.023
  // and the last at about 0.062. They stand a hair proud of the paper's front face, or they would
  // vanish in it.
  for (let i = 1; i <= 6; i++)
    box(parent, w - 0.058, 0.0009, 0.002, line, 0, 0.015 + ((h - 0.03) * i) / 7, d / 2 - 0.016);
  // The bands are slightly larger than the spine, 0.51 against 0.49 of the height, so they show on
  // top of it. They pass the boards by a hundredth of the height, which fits in the 0.003 between
  // two stacked books.
  for (const z of [-0.35, -0.27, 0.27, 0.35]) rolled(0.51 * h, 0.009, z * d, 0.69, gilt);
}

/** A stack of four, none of them quite straight. */
function leather(blocks: Blocks) {
  const { physical, metal, group } = blocks;
  const paper = paperOf(blocks);
  const gilt = metal('#b59d65', 0.58);
  const books = [
    ['#574030', 0.085, -0.09],
    ['#345147', 0.074, 0.065],
    ['#8c7150', 0.095, -0.035],
    ['#5e3f37', 0.071, 0.1],
  ] as const;
  let y = 0;
  for (const [i, [colour, h, turn]] of books.entries()) {
    const book = group(i % 2 ? 0.015 : -0.018, y);
    book.rotation.y = turn;
    const cover = physical(colour, { roughness: 0.7, clearcoat: 0.13 });
    closed(blocks, book, { w: 0.8 - 0.032 * i, d: 0.57 - 0.02 * i, h, cover, paper, gilt });
    // The next book starts on top of this one, so the groups stand at 0, 0.088, 0.165 and 0.263.
    y += h + 0.003;
  }
}

/** Three upright books between bronze bookends; the last one leans. */
function linen(blocks: Blocks) {
  const { root, group, box, softBox, physical, metal, cloth } = blocks;
  const paper = paperOf(blocks);
  const gilt = metal('#b59d65', 0.58);
  const label = physical('#d8ccad', { roughness: 0.75 });
  const books = [
    ['#9b9c80', 0.76, 0.115],
    ['#c8bca2', 0.85, 0.13],
    ['#6d7d73', 0.71, 0.105],
  ] as const;
  for (const [i, [colour, h, t]] of books.entries()) {
    const book = group(-0.18 + 0.157 * i, 0.006);
    const cover = cloth(colour);
    box(book, t - 0.016, h - 0.03, 0.48, paper, 0, h / 2, -0.008);
    for (const side of [-1, 1]) box(book, 0.009, h, 0.54, cover, (side * t) / 2, h / 2);
    // The spine faces the front and is as wide as the book with both boards: each board is 0.009
    // thick and centred on the edge of t, which makes t + 0.009.
    softBox(book, t + 0.009, h, 0.027, 0.012, cover, 0, h / 2, 0.268);
    for (const share of [0.18, 0.76]) box(book, 0.69 * t, 0.008, 0.004, gilt, 0, share * h, 0.283);
    box(book, 0.62 * t, 0.12 * h, 0.003, label, 0, 0.59 * h, 0.283);
    if (i === 2) {
      // The book turns about the middle of its foot, so its top goes to the right and its lower
      // right corner sinks by about 0.007. The lift of 0.014 more than makes up for that.
      book.rotation.z = -0.12;
      book.position.x += 0.045;
      book.position.y += 0.014;
    }
  }
  const bronze = metal('#817254', 0.48);
  for (const side of [-1, 1]) {
    box(root, 0.15, 0.018, 0.63, bronze, side * 0.35, 0.009);
    box(root, 0.022, 0.43, 0.59, bronze, side * 0.414, 0.215);
  }
}

const REACH = 0.435;
const STEPS = 24;
/** How high the paper lies, from the spine (0) to the outer edge (1). */
const height = (t: number) => 0.052 + 0.075 * Math.sin((Math.PI * t) / 2) + 0.013 * Math.sin(Math.PI * t);
/**
 * Twenty-five shares from 0 to 1, used for the layers and for the printed sheet alike, so that the
 * sheet bends at the same places as the paper beneath it.
 */
const steps = Array.from({ length: STEPS + 1 }, (_, step) => step / STEPS);

function open(blocks: Blocks) {
  const { T, root, mesh, curve, bar, box, physical, cloth, canvasMap } = blocks;
  const cover = cloth('#796c50');
  const paper = paperOf(blocks);
  // Mirroring the left page turns its triangles over, so without both sides it could not be seen
  // from above.
  const printed = physical('#ffffff', {
    map: canvasMap(page, 384, 512),
    roughness: 0.94,
    side: T.DoubleSide,
  });
  const edge = physical('#bfb293', { roughness: 1 });

  /** What lies between two depths below the paper, as seen from the book's lower end. */
  function layer(side: number, reach: number, below: number, above: number): Shape {
    // Runs outward along the lower line and back along the upper one, which makes a closed
    // outline. The steps are copied before they are reversed, because reverse would turn the
    // shared list round for good.
    const points = [
      ...steps.map((t) => new T.Vector2(side * reach * t, height(t) - below)),
      ...[...steps].reverse().map((t) => new T.Vector2(side * reach * t, height(t) - above)),
    ];
    return new T.Shape(points);
  }
  const extruded = (shape: Shape, depth: number, paint: Material) =>
    mesh(
      new T.ExtrudeGeometry(shape, { depth, bevelEnabled: false, curveSegments: STEPS }),
      paint,
      root,
      0,
      0,
      -depth / 2,
    );

  for (const side of [-1, 1]) {
    extruded(layer(side, REACH, 0.05, 0), 0.63, paper);
    // Starts 0.003 below the paper and reaches past it at the outer edge and at both ends. Near
    // the spine its underside lies at 0.052 - 0.064 = -0.012, the lowest point of the book.
    extruded(layer(side, REACH * 1.035, 0.064, 0.053), 0.656, cover);

    const sheet = new T.PlaneGeometry(1, 1, STEPS, 1);
    const { position, uv } = sheet.attributes;
    // The plane has two rows of 25 points, far row first, so the remainder gives the column and
    // the first 25 belong to the far edge.
    for (let at = 0; at < position!.count; at++) {
      const t = steps[at % (STEPS + 1)]!;
      const far = at <= STEPS;
      // The extra 0.001 keeps the print from flickering against the paper's surface.
      position!.setXYZ(at, side * REACH * t, height(t) + 0.001, far ? -0.315 : 0.315);
      // On the left page u runs from the outer edge to the spine; without that its text would be
      // mirrored.
      uv!.setXY(at, side < 0 ? 1 - t : t, far ? 1 : 0);
    }
    // The plane's own normals still point along z, so they must be worked out again after the
    // points have moved.
    sheet.computeVertexNormals();
    mesh(sheet, printed);

    for (let k = 1; k <= 4; k++) {
      const line = Array.from({ length: 12 }, (_, i): Point => {
        const t = i / 11;
        return [side * REACH * t, height(t) - 0.009 * k, -0.316];
      });
      curve(root, line, 0.0008, edge, 16);
    }
  }
  bar(root, [0, 0.025, -0.33], [0, 0.025, 0.33], 0.016, cover);
  const ribbon = physical('#8d6746', { roughness: 0.85, side: T.DoubleSide });
  box(root, 0.017, 0.003, 0.4, ribbon, 0.015, 0.057, 0.18);
}

export const books = { leather, linen, open };
