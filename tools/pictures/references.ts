/*
 * Gathers the reference drawings of mascots, furniture and seated players under the names they are
 * written by. The pieces drawn here stand around x = 0 with the ground at y = 0, so heights are
 * negative, and `standing` makes pictures of them. The others are finished pictures, taken over as
 * they are.
 */
import { circle, type Drawing, line, mirrored, oval, place, rect, shape } from './draw';
import { clubChair, FURNITURE, palm, royalChair, standing } from './furniture';
import { BRASS, DARK, FELT, LAMP, PAPER, RED, WALNUT, WALNUT_HIGH } from './palette';
import { PIMLO, PIMLO_WITH_BOW } from './pimlo';
import { ROBOT, robotHead } from './robot';

/**
 * The two wooden ovals lie 7 units apart, which gives the top its thickness, and they hide the
 * upper ends of the legs. Felt 102 wide on brass 104 wide leaves a rim of 2 at the sides.
 */
const table =
  mirrored(
    0,
    shape(
      'M34 0H82C80 -7 68 -8 66 -14C63 -30 68 -44 66 -58H50C48 -44 53 -30 50 -14C48 -8 36 -7 34 0Z',
      WALNUT,
    ),
  ) +
  rect(-58, -24, 116, 7, 3.5, WALNUT_HIGH) +
  oval(0, -72, 112, 41, WALNUT) +
  oval(0, -79, 112, 41, WALNUT_HIGH) +
  oval(0, -79, 104, 36, BRASS) +
  oval(0, -79, 102, 34.5, FELT) +
  `<ellipse cx="0" cy="-79" rx="92" ry="29" fill="none" stroke="${BRASS}" stroke-width="1.6" stroke-dasharray="6 5"/>`;

/**
 * The pole comes first, so that the foot and the shade cover its two ends.
 */
const floorLamp =
  rect(-3, -182, 6, 178, 3, BRASS) +
  circle(0, -92, 7, BRASS) +
  shape('M-30 0C-30 -9 -8 -8 -4 -14H4C8 -8 30 -9 30 0Z', WALNUT) +
  shape('M-25 -234H25L43 -176H-43Z', LAMP, 4) +
  line('M-41 -176H41', BRASS, 4) +
  line('M-34 -198l7 -9 7 9 7 -9 7 9 7 -9 7 9 7 -9 7 9 7 -9 7 9', PAPER, 3.4);

/** Legs that hang over the edge of a seat, and arms that hold cards. */
const seated = (cloth: Drawing, low: Drawing, shoe: Drawing, hand: Drawing, thick: number): Drawing =>
  mirrored(
    0,
    line('M-24 -98V-16', low, thick) +
      shape('M-44 0C-44 -14 -36 -20 -26 -20C-13 -20 -8 -12 -8 0Z', shoe) +
      line('M-42 -160C-60 -148 -58 -122 -20 -128', cloth, thick * 0.8) +
      circle(-15, -132, 11, hand),
  );

/**
 * The bun is painted before the head and hair, so just its upper part shows. The limbs follow the
 * torso and lie over it.
 */
const player =
  rect(-44, -184, 88, 92, 34, '#E9A93A') +
  seated('#D2932A', '#26335F', RED, '#C88B5A', 27) +
  rect(-15, -192, 30, 18, 9, '#D2932A') +
  circle(0, -254, 15, '#3A2117') +
  mirrored(0, circle(-35, -216, 7, '#C88B5A')) +
  oval(0, -218, 34, 36, '#C88B5A') +
  shape('M-36 -214C-40 -266 40 -266 36 -214C30 -232 14 -240 -4 -238C-22 -236 -32 -228 -36 -214Z', '#3A2117') +
  mirrored(0, oval(-13, -216, 4.4, 6.4, DARK) + circle(-22, -204, 5.5, '#D9795A')) +
  line('M-10 -200Q0 -192 10 -200', DARK, 3.4);

/**
 * Shares the pose of `player` through `seated`, with thinner limbs: legs of 22 and arms of 22 ×
 * 0.8 = 17.6.
 */
const bot =
  rect(-46, -178, 92, 86, 22, '#2B947A') +
  rect(-28, -166, 56, 40, 9, '#4FB89C') +
  seated('#1C6A58', '#1C6A58', LAMP, BRASS, 22) +
  place(0, -222, 0.86, robotHead);

/** What the models of the in-page room were made from, by their names. */
export const REFERENCES: Record<string, Drawing> = {
  'mascot-classic': PIMLO_WITH_BOW,
  'mascot-classic-correction': PIMLO_WITH_BOW,
  'mascot-mint': PIMLO['card-mascot-mint']!,
  'mascot-royal': PIMLO['card-mascot-royal']!,
  'mascot-gala': PIMLO['card-mascot-gala']!,
  'table-home': standing(table, 1.02),
  'chair-club': standing(clubChair, 1.12),
  'chair-royal': standing(royalChair, 0.98),
  'object-lamp': standing(floorLamp, 1.1),
  'object-plant': standing(palm, 1),
  'object-hourglass': FURNITURE['object-hourglass']!,
  'object-robot': ROBOT,
  'player-seated': standing(player, 0.98),
  'bot-seated': standing(bot, 0.9),
};
