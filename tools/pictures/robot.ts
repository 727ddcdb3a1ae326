/*
 * Draws the robot's head around its own origin, so that the full figure here and the seated one in
 * references.ts can each place it at their own size. In the full figure the card comes after the
 * arm and before the hand, which makes the hand seem to hold it.
 */
import { circle, type Drawing, line, mirrored, picture, place, rect, shape } from './draw';
import { BRASS, DARK, HALO, LAMP, PAPER } from './palette';

/**
 * The seated `bot` in references.ts has these three tones written out, so a change belongs in
 * both.
 */
const SHELL = '#2B947A';
const SHELL_LOW = '#1C6A58';
const SHELL_HIGH = '#4FB89C';

/** The robot's head around (0, 0), 100 wide: a screen for a face, a lozenge on its aerial. */
export const robotHead: Drawing =
  line('M0 -42V-58', BRASS, 5) +
  shape('M0 -76l9 10 -9 10 -9 -10Z', LAMP, 3) +
  mirrored(0, rect(-61, -16, 16, 32, 7, BRASS)) +
  rect(-50, -42, 100, 84, 26, SHELL) +
  rect(-40, -31, 80, 61, 18, DARK) +
  mirrored(0, `${circle(-18, -7, 8, HALO)}${circle(-15.5, -9.5, 2.6, '#fff')}`) +
  line('M-12 11Q0 22 12 11', HALO, 4.6);

/** He carries a card, as one who waits for the next round. */
const companion: Drawing =
  mirrored(
    120,
    rect(88, 232, 24, 24, 6, SHELL_LOW) +
      shape('M80 268C80 257 88 250 98 250C110 250 114 257 114 268Z', LAMP),
  ) +
  line('M76 176C52 180 42 196 46 214', SHELL_LOW, 15) +
  circle(46, 216, 12, BRASS) +
  line('M164 176C186 172 196 158 194 140', SHELL_LOW, 15) +
  place(
    200,
    104,
    1,
    rect(-19, -27, 38, 54, 6, PAPER) + shape('M0 -13Q4 -5 11 0Q4 5 0 13Q-4 5 -11 0Q-4 -5 0 -13Z', '#D2341F'),
    14,
  ) +
  circle(194, 138, 12, BRASS) +
  rect(72, 144, 96, 98, 26, SHELL) +
  rect(86, 158, 68, 50, 12, SHELL_HIGH) +
  line('M120 168l15 15 -15 15 -15 -15Z', PAPER, 3.4, '5 4') +
  circle(120, 183, 4, PAPER) +
  rect(86, 218, 68, 8, 4, SHELL_LOW) +
  place(120, 96, 1.06, robotHead);

/**
 * The aerial's tip lies at 96 - 76 × 1.06 = 15.4 and the shoes end at 268, within the height of
 * 280.
 */
export const ROBOT = picture(240, 280, companion);
