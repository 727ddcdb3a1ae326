/*
 * Builds three pieces of furniture about three units wide, upwards from height 0 and centred on
 * the root. Walnut and oak take their materials from timber, have carcass build the cupboard's
 * shell and add their own base, doors and brass; console uses timber alone and brings its own top.
 * Sizes are written out as numbers, so parts that meet depend on one another: moving a shell means
 * moving its doors and legs too.
 */
import type { Material } from 'three';
import type { Blocks } from './blocks';

const SIDES = [-1, 1] as const;
const TOP = 1.37;

function timber({ wood, metal }: Blocks, body: string, edge: string) {
  return { body: wood(body), edge: wood(edge), brass: metal('#b39760', 0.42) };
}

/** The cupboard itself, from the given height up to its top. */
function carcass({ root, box, softBox }: Blocks, bottom: number, body: Material, edge: Material): void {
  // What is left between the bottom and the top slab, which is 0.09 thick: from 0.31 that makes
  // 0.97, so the sides span 0.31 to 1.28 and meet the slab.
  const inner = TOP - 0.09 - bottom;
  softBox(root, 2.95, 0.09, 0.76, 0.045, body, 0, TOP - 0.045);
  box(root, 2.77, 0.065, 0.72, body, 0, bottom + 0.0325);
  for (const side of SIDES) box(root, 0.09, inner, 0.74, body, side * 1.43, bottom + inner / 2);
  box(root, 2.77, inner, 0.035, edge, 0, bottom + inner / 2, -0.35);
}

/** On four splayed legs, with three fluted doors. */
function walnut(blocks: Blocks) {
  const { root, box, bar, cylinder } = blocks;
  const { body, edge, brass } = timber(blocks, '#62452e', '#443225');
  carcass(blocks, 0.31, body, edge);
  for (const x of [-1.27, 1.27])
    for (const z of [-0.25, 0.25]) {
      bar(root, [1.035 * x, 0.02, 1.07 * z], [x, 0.38, z], 0.025, body, 0.047);
      cylinder(root, 0.031, 0.028, 0.035, brass, 1.035 * x, undefined, 1.07 * z);
    }
  for (const x of [-0.955, 0, 0.955]) {
    box(root, 0.925, 0.94, 0.03, edge, x, 0.82, 0.389);
    for (let flute = 0; flute < 17; flute++) {
      // Seventeen flutes, 0.0536 apart, run from x - 0.429 to x + 0.4286, so the row sits centred
      // on its door.
      const at = x - 0.429 + flute * 0.0536;
      bar(root, [at, 0.375, 0.426], [at, 1.265, 0.426], 0.024, body);
    }
    // The rails hide the ends of the flutes, which stop at 0.375 and 1.265, within the rails' own
    // height.
    for (const height of [0.367, 1.273]) box(root, 0.925, 0.034, 0.055, body, x, height, 0.42);
    bar(root, [x + 0.32, 0.75, 0.48], [x + 0.32, 0.94, 0.48], 0.011, brass);
    for (const height of [0.775, 0.915])
      bar(root, [x + 0.32, height, 0.43], [x + 0.32, height, 0.48], 0.007, brass);
  }
}

/** On a plinth, with an open niche between two panelled doors. */
function oak(blocks: Blocks) {
  const { root, box, softBox, cylinder } = blocks;
  const { body, edge, brass } = timber(blocks, '#b59a70', '#9c815c');
  softBox(root, 2.61, 0.12, 0.6, 0.03, edge, 0, 0.08);
  box(root, 2.76, 0.06, 0.66, body, 0, 0.17);
  carcass(blocks, 0.18, body, edge);
  for (const side of SIDES) {
    box(root, 0.045, 1.05, 0.69, body, side * 0.53, 0.755);
    const x = side * 0.985;
    box(root, 0.87, 1.045, 0.03, body, x, 0.755, 0.385);
    box(root, 0.71, 0.88, 0.012, edge, x, 0.755, 0.403);
    softBox(root, 0.66, 0.02, 0.83, 0.02, body, x, 0.755, 0.41).rotation.x = Math.PI / 2;
    // Taking the side's sign off again puts the knobs at ±0.695, on the edge next to the niche for
    // both doors.
    cylinder(root, 0.023, 0.023, 0.035, brass, x - side * 0.29, 0.86, 0.43).rotation.x = Math.PI / 2;
  }
  box(root, 1.015, 0.045, 0.67, body, 0, 0.72);
  for (const height of [0.225, 0.755]) box(root, 1, 0.02, 0.61, edge, 0, height);
}

/** A slender table with two drawers and a shelf below. */
function console(blocks: Blocks) {
  // Within this module the function's name hides the global console, so a console.log here would
  // fail.
  const { root, box, softBox, bar } = blocks;
  const { body, edge, brass } = timber(blocks, '#71513b', '#443225');
  softBox(root, 3.05, 0.11, 0.74, 0.065, body, 0, 1.39);
  for (const x of [-1.29, 1.29])
    for (const z of [-0.25, 0.25]) bar(root, [1.03 * x, 0.025, 1.09 * z], [x, 1.35, z], 0.026, body, 0.052);
  softBox(root, 2.57, 0.055, 0.56, 0.025, body, 0, 0.29);
  box(root, 2.58, 0.23, 0.57, edge, 0, 1.215);
  for (const side of SIDES) {
    const x = side * 0.65;
    box(root, 1.26, 0.2, 0.055, body, x, 1.22, 0.31);
    bar(root, [x - 0.11, 1.24, 0.35], [x + 0.11, 1.24, 0.35], 0.01, brass);
    bar(root, [side * 1.27, 0.43, -0.23], [side * 1.27, 1.15, 0.23], 0.016, body);
  }
}

export const sideboard = { walnut, oak, console };
