/*
 * Builds a mascot by joining SVG strings, where a later string is painted over an earlier one.
 * Arms, clothing and crown are separate pieces in one space of 200 by 236 units, so a variant
 * swaps pieces without placing them anew. `pimlo` stacks the pieces and `figure` turns the stack
 * into a picture.
 */
import { circle, type Drawing, line, mirrored, oval, picture, place, shape, within } from './draw';
import { DARK, LAMP, LAMP_EDGE, PAPER, RED } from './palette';
import { SUITS, sewnSuitAt, suitAt } from './suits';

const LIMB = '#E8452C';
/**
 * Used as the fill, as the edge that clothing is cut by, and as the outline, so the three cannot
 * drift apart.
 */
const BODY =
  'M62 22 Q104 14 146 26 Q158 29 157 41 Q148 112 155 182 Q156 195 143 197 Q100 204 58 196 Q46 194 46 181 Q36 112 48 35 Q50 24 62 22Z';

const limb = (d: string): Drawing => line(d, LIMB, 11);
const hand = (x: number, y: number): Drawing => circle(x, y, 10.5, LIMB);

/**
 * Each hand sits a few units beyond the end of its limb, so move both together.
 */
const ARMS = {
  /** One hand greets on the right, the other rests. */
  waving:
    limb('M48 134 C32 136 22 146 20 160') +
    hand(20, 163) +
    limb('M150 125 C168 121 180 108 180 88') +
    hand(180, 84),
  /** The same greeting with the other hand. */
  turned:
    limb('M48 134 C32 130 24 118 23.5 102') +
    hand(23.5, 99) +
    limb('M150 128 C164 130 171 146 169 162') +
    hand(169, 166),
};

const LEGS =
  limb('M82 194 V216M118 194 V216') +
  mirrored(
    100,
    shape('M66 228 C66 219 73 214 83 214 C89 214 92.5 217.5 92.5 222 C92.5 226 91 228 88 228Z', LAMP),
  );

const FACE =
  oval(82, 92, 9, 13, DARK) +
  oval(122, 94, 9, 13, DARK) +
  circle(85.4, 87, 3.7, '#fff') +
  circle(125.4, 89.2, 3.7, '#fff') +
  line('M72.8 71.5 Q80 64 88.3 70.2M115.5 71.2 Q124 66.5 131.7 74.5', DARK, 4) +
  circle(63.9, 113, 8.5, '#F6A58F') +
  circle(137.9, 116, 8.5, '#F6A58F') +
  shape('M82 114 Q101 121.5 120 116 C119 132 113 141 102 141 C91 141 83 131 82 114Z', DARK) +
  shape('M89 132.5 Q101 122.5 113 133.5 Q109 140 102 140 Q94 140 89 132.5Z', RED);

const HEART = sewnSuitAt(SUITS.hearts, 126, 170, 42, -8);

/**
 * The knot is centred where the two wings meet: 94.5 + 13 / 2 = 101 and 153.5 + 17 / 2 = 162.
 */
const bowTie = (cloth: string, edge: string): Drawing =>
  shape('M101 162 L73 148 V177Z', cloth, 3.4, edge) +
  shape('M101 162 L130 148 V177Z', cloth, 3.4, edge) +
  `<rect x="94.5" y="153.5" width="13" height="17" rx="4" fill="${cloth}" stroke="${edge}" stroke-width="3.4"/>`;

const CROWN =
  shape('M71 22 L65 -8 L86 7 L104 -15 L122 9 L143 -5 L139 26 Q105 17 71 22Z', LAMP, 3, LAMP_EDGE) +
  circle(104, 8, 4.8, RED);

/**
 * Drawn wider than the body, from 30 to 170; the cut in `pimlo` trims it.
 */
const JACKET =
  shape('M30 150 H78 L102 188 L122 150 H170 V210 H30Z', '#203847') +
  shape('M79 149 L102 186 L92 199 L68 158Z', '#1F7D55') +
  shape('M123 149 L102 186 L112 199 L134 158Z', '#1F7D55') +
  shape('M101 157 L86 149 V166Z M101 157 L116 149 V166Z', '#E2BD75', 2);

/**
 * `on` is cut to the body, while `over` comes after the outline and may stick out.
 */
const pimlo = (arms: Drawing, on: Drawing, over = ''): Drawing =>
  arms +
  LEGS +
  shape(BODY, PAPER) +
  within(`<path d="${BODY}"/>`, suitAt(SUITS.hearts, 66, 46, 20) + FACE + on) +
  line(BODY, LAMP, 8) +
  over;

/**
 * `FIGURE` in pictures.ts is three times this size, 600 by 708; keep the ratio.
 */
const PIMLO_WIDTH = 200;
const PIMLO_HEIGHT = 236;

const figure = (drawing: Drawing): Drawing => picture(PIMLO_WIDTH, PIMLO_HEIGHT, drawing);

/**
 * The crown's tip at y = -15 lands at -15 × 0.92 + 18.9 = 5.1, inside the picture.
 */
export const PIMLO: Record<string, Drawing> = {
  'card-mascot': figure(pimlo(ARMS.waving, HEART)),
  'card-mascot-mint': figure(pimlo(ARMS.turned, bowTie('#8DE3B4', '#4FB286'))),
  // The crown needs room above, so he stands a little smaller on the same ground.
  'card-mascot-royal': figure(place(8, 18.9, 0.92, pimlo(ARMS.waving, HEART, CROWN))),
  'card-mascot-gala': figure(pimlo(ARMS.turned, JACKET)),
};

/** As he stands in the 3D rooms. */
export const PIMLO_WITH_BOW = figure(
  pimlo(
    ARMS.waving,
    place(0, -4, 1, bowTie('#2FAE62', '#1F7D55')) + sewnSuitAt(SUITS.hearts, 137, 183, 24, -8),
  ),
);
