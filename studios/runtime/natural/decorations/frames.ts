/*
 * Builds framed pictures as stacks of thin boxes, ordered in depth from the hanging wire at the
 * back to the glass in front. One function does the whole frame from its outer size, the width of
 * its moulding and a style; the three models differ in those values and in their material. Each
 * picture is painted anew by artwork, also when a style comes twice.
 */
import type { Material } from 'three';
import type { Blocks } from './blocks';
import { type ArtStyle, artwork } from './pictures';

/**
 * The outer size of the frame, moulding included; x is its middle.
 */
interface Hung {
  w: number;
  h: number;
  x?: number;
  /** Height of the lower edge. */
  y?: number;
  style: ArtStyle;
  moulding: Material;
  /** Width of the moulding. */
  b?: number;
}

/** A picture under glass, in a mat; its back can be seen when the wall is gone. */
function framed(blocks: Blocks, { w, h, x = 0, y = 0, style, moulding, b = 0.058 }: Hung): void {
  const { group, box, physical, metal, curve } = blocks;
  const frame = group(x, y);
  const middle = h / 2;
  box(frame, w - 0.012, h - 0.012, 0.035, physical('#6b614d', { roughness: 0.94 }), 0, middle);
  for (const side of [-1, 1]) {
    // The uprights take the full height and the rails only the width between them, so the corners
    // do not overlap.
    box(frame, b, h, 0.075, moulding, (side * (w - b)) / 2, middle, 0.022);
    box(frame, 0.008, h - b, 0.014, moulding, (side * (w - 2.1 * b)) / 2, middle, 0.068);
  }
  for (const height of [b / 2, h - b / 2]) box(frame, w - 2 * b, b, 0.075, moulding, 0, height, 0.022);
  box(frame, w - 2 * b, h - 2 * b, 0.012, physical('#e1d7bf', { roughness: 1 }), 0, middle, 0.034);
  const picture = artwork(blocks, style);
  // Leaves 0.06 of mat at each side. The small lift makes the mat 0.085 wide above and 0.095
  // below.
  box(frame, w - 2 * b - 0.12, h - 2 * b - 0.18, 0.009, picture, 0, middle + 0.005, 0.044);
  const glass = physical('#e4e9df', {
    roughness: 0.075,
    transparent: true,
    opacity: 0.055,
    clearcoat: 1,
    metalness: 0.05,
    depthWrite: false,
  });
  // Lies behind the front of the inner lip. It writes no depth, so it cannot hide what is drawn
  // after it.
  box(frame, w - 2 * b - 0.008, h - 2 * b - 0.008, 0.003, glass, 0, middle, 0.063);
  const steel = metal('#615a49', 0.65);
  for (const side of [-1, 1]) box(frame, 0.05, 0.11, 0.009, steel, side * 0.3 * w, 0.77 * h, -0.023);
  curve(
    frame,
    [
      [-0.3 * w, 0.79 * h, -0.029],
      [0, 0.92 * h, -0.035],
      [0.3 * w, 0.79 * h, -0.029],
    ],
    0.0025,
    steel,
    20,
  );
}

function oak(blocks: Blocks) {
  framed(blocks, { w: 1.17, h: 1.65, style: 'landscape', moulding: blocks.wood('#a78a61') });
}

function brass(blocks: Blocks) {
  const moulding = blocks.metal('#b29b64', 0.36);
  framed(blocks, { w: 1.3, h: 1.38, style: 'botanical', moulding, b: 0.036 });
}

function gallery(blocks: Blocks) {
  const moulding = blocks.wood('#514333');
  // The outer two hang higher than the middle one, which alone reaches down to 0 and so decides
  // where the group meets the floor.
  framed(blocks, { w: 0.72, h: 1.08, x: -0.85, y: 0.15, style: 'botanical', moulding });
  framed(blocks, { w: 0.82, h: 1.49, style: 'landscape', moulding });
  framed(blocks, { w: 0.65, h: 0.93, x: 0.8, y: 0.25, style: 'botanical', moulding });
}

export const frame = { oak, brass, gallery };
