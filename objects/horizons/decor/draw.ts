/*
 * Turns a category, a shape and a size into one finished piece. It mixes a common set of paints
 * from the palette, adjusts them to the category, and hands them with the workshop to the chosen
 * recipe. The meshes that come back are gathered into a single part, and the result carries either
 * a `reach` or a `stand`.
 */
import { needsWall } from '../../../shared/decor-kinds';
import type { Piece } from '../../kit/furnishing';
import type { Palette } from '../../kit/model';
import { cloth, dimples, matting, wood } from '../../kit/surfaces';
import type { Workshop } from '../../kit/workshop';
import type { DecorCategory, DecorLook } from '../look';
import { books } from './book-pile';
import { SIDEBOARDS } from './cabinets';
import { carpet, curtains } from './fabrics';
import { FRAMES } from './frames';
import { FLOOR_LAMPS, SCONCES } from './lights';
import { PLANTS } from './plants';
import type { Decor, Paints } from './recipe';
import { VASES } from './vases';

/**
 * `shape` indexes these lists directly, so it must stay within the list of its category; books,
 * carpet and curtains accept only 0. Reordering plants or vases would also move the special `body`
 * finish that `drawDecor` gives to shape 1.
 */
const DECOR: Record<DecorCategory, Decor[]> = {
  plant: PLANTS,
  floorlamp: FLOOR_LAMPS,
  sconces: SCONCES,
  sideboard: SIDEBOARDS,
  vase: VASES,
  books: [books],
  frame: FRAMES,
  carpet: [carpet],
  curtains: [curtains],
};

export function drawDecor(
  shop: Workshop,
  category: DecorCategory,
  { shape, size }: DecorLook,
  palette: Palette,
): Piece {
  const { paint, part } = shop;
  const plant = category === 'plant' || category === 'vase';
  const soft = category === 'curtains' || category === 'carpet';
  // Later spreads override earlier values, and spreading `false` adds nothing. Curtains thus start
  // with a `body` of rough 0.42 and coat 0.4 and end with 0.9, 0 and a cloth surface.
  const paints: Paints = {
    timber: paint(palette.wood, { rough: 0.5, coat: 0.25, surface: wood }),
    metal: paint(palette.metal, category === 'plant' ? { rough: 0.8 } : { rough: 0.32, metal: 0.75 }),
    accent: paint(palette.accent, {
      rough: plant ? 0.75 : 0.55,
      ...(soft && { surface: cloth, rough: 0.95 }),
    }),
    body: paint(palette.stone, {
      rough: 0.42,
      coat: 0.4,
      ...(category === 'plant' && shape === 1 && { surface: matting, coat: 0 }),
      ...(category === 'vase' && shape === 1 && { relief: dimples, coat: 0 }),
      ...(soft && { rough: 0.9, coat: 0, surface: cloth }),
      bothSides: true,
    }),
    glow: paint(palette.light, { glow: 1.2, rough: 0.7 }),
  };
  const made = part('Pièce', ...DECOR[category][shape]!(shop, paints, palette, size));
  const hanging = needsWall(category) || category === 'curtains';
  // Small pieces keep a minimum: a hanging piece of size 0.8 gets a reach of 0.7, one of size 2
  // gets 1.4. Sideboards use a fixed stand because their width ignores `size`.
  return {
    parts: [made],
    ...(hanging || category === 'carpet'
      ? { reach: Math.max(0.7, size * 0.7) }
      : { stand: category === 'sideboard' ? 1.08 : Math.max(0.42, size * 0.42) }),
  };
}
