/*
 * Builds five standing characters as SVG text. Each is a stack of layers that starts with the legs
 * or shoes and ends with the head, so the order decides what hides what. Bodies use the
 * coordinates of the sheet, while faces made from Looks and the things held in a hand are drawn
 * around their own origin and set in with place. The bare drawings serve twice: FIGURES gives each
 * its own transparent picture, and LINE_UP sets all of them, scaled down, on one stage.
 */
import {
  circle,
  type Drawing,
  line,
  mirrored,
  oval,
  picture,
  place,
  rect,
  shape,
  star,
  times,
  within,
} from './draw';
import { CLOTH } from './palette';
import { SUITS, type Suit, suitAt } from './suits';

/**
 * The collectible figures from head to foot, feet on the lower edge. The studio makes figurines of them and reads how
 * solid each spot is from its green: dark colours turn to tinted glass, so even a dark suit is drawn lightly here.
 */
export const FIGURE_WIDTH = 330;
/**
 * The shoes end between about 535 and 540, and LINE_UP counts on this height to put the feet on
 * their shadows.
 */
export const FIGURE_HEIGHT = 540;

/**
 * This is 165, and many paths below contain that number written out. A new width would therefore
 * move the mirrored parts but leave those paths where they are.
 */
const AXIS = FIGURE_WIDTH / 2;

const CREAM = '#FFF6E0';
const GOLD = '#FFCB4F';
const GOLD_LOW = '#E9A93A';
const EYE = '#2C3654';

/** A head around the eyes at (0, 0), 100 wide. */
interface Looks {
  skin: string;
  cheek: string;
  brow: string;
}

/**
 * Draws the left eye, cheek and brow and mirrors them about x = 0. The white glint comes after the
 * eye so that it stays on top.
 */
const gaze = ({ cheek, brow }: Looks): Drawing =>
  mirrored(
    0,
    oval(-21, 0, 7.6, 10, EYE) +
      circle(-18.4, -3.6, 2.9, '#fff') +
      circle(-33, 19, 8, cheek) +
      line('M-31 -18Q-22 -24 -13 -19', brow, 4.4),
  );

/**
 * The T command reflects the last control point, so just the right half of the lower lip is
 * spelled out: (12, 41) becomes (-12, 41) on the left. The tongue lies over the mouth and shares
 * its lowest point at y = 41.
 */
const grin =
  shape('M-14 24Q0 30 14 24Q12 41 0 41T-14 24Z', EYE) + shape('M-8 36Q0 29 8 36Q4 41 0 41T-8 36Z', '#F0807A');
const smile: Drawing = line('M-12 27Q0 37 12 27', EYE, 4.6);

/**
 * The chin is 62 below the eyes. Whoever places a head at height y and scale s finds it at y + 62
 * × s, which is the number that neck needs.
 */
const face = (looks: Looks): Drawing => rect(-50, -62, 100, 124, 50, looks.skin) + gaze(looks);

/** Between chin and shoulders, so that the head sits on the body. */
const neck = (skin: string, chin: number): Drawing => rect(AXIS - 15, chin - 16, 30, 40, 10, skin);

/**
 * The gold card is 3 larger on each side than the cream one, which leaves a border. The origin is
 * the middle of the card, so place turns it about its centre.
 */
const card = (suit: Suit, colour: string): Drawing =>
  rect(-23, -33, 46, 66, 7, GOLD_LOW) + rect(-20, -30, 40, 60, 5, CREAM) + suitAt(suit, 0, 0, 30, colour);

/**
 * The round line ends form the shoulder and the wrist. Hands are circles of radius 13 or 14, close
 * to half of the usual width, and are drawn later to cover the end.
 */
const sleeve = (d: string, colour: string, width = 27): Drawing => line(d, colour, width);

const EMERALD = '#22BE85';
const EMERALD_HIGH = '#7BE3B6';
const EMERALD_LOW = '#17A06E';

/**
 * The gown is clipped by its black outline, of which just the form counts, so its bands may run
 * past the edge. The hearts grow downwards, with sizes 20, 25 and 30 at y = 350, 402 and 454. The
 * hand follows the card and overlaps its lower edge, which makes it look held. The bodice then
 * covers the upper ends of the sleeves. The head sits at 96 with scale 0.86, so the chin is at
 * about 149, the value passed to neck.
 */
const sofia: Drawing =
  mirrored(AXIS, oval(137, 528, 25, 12, GOLD)) +
  within(
    shape('M129 296Q165 306 201 296C214 362 252 440 264 508Q165 540 66 508C78 440 116 362 129 296Z', '#000'),
    rect(60, 290, 210, 250, 0, EMERALD) +
      shape('M144 290H186L214 540H116Z', EMERALD_HIGH) +
      mirrored(AXIS, line('M128 300Q112 420 88 520', EMERALD_LOW, 7)) +
      line('M60 496Q165 532 270 496', GOLD, 15) +
      line('M60 472Q165 508 270 472', CREAM, 3.4, '7 6') +
      times(3, (index) => suitAt(SUITS.hearts, 165, 350 + index * 52, 20 + 5 * index, CREAM)),
  ) +
  sleeve('M128 186C92 204 82 246 124 284', EMERALD) +
  sleeve('M202 186C232 204 246 226 250 246', EMERALD) +
  place(258, 206, 1, card(SUITS.hearts, '#F0706A'), 12) +
  circle(252, 250, 14, '#F6CBA6') +
  circle(126, 286, 13, '#F6CBA6') +
  shape('M118 178Q165 152 212 178L203 306Q165 318 127 306Z', EMERALD) +
  shape('M142 166H188L178 308H152Z', EMERALD_HIGH) +
  times(3, (index) => circle(165, 214 + index * 28, 5, GOLD)) +
  line('M128 306Q165 318 202 306', GOLD, 11) +
  line('M124 172A46 40 0 0 0 206 172', GOLD, 10, '', 'butt') +
  neck('#EDBE98', 149) +
  line('M136 168A32 26 0 0 0 194 168', CREAM, 9, '', 'butt') +
  place(
    AXIS,
    96,
    0.86,
    oval(-34, -46, 36, 40, EMERALD, -28) +
      oval(34, -46, 36, 40, EMERALD, 28) +
      mirrored(0, shape('M-40 -50C-66 -36 -64 26 -46 44C-40 30 -44 -10 -30 -34Z', '#E8955A')) +
      face({ skin: '#FAD3B0', cheek: '#F7A996', brow: '#C77A45' }) +
      smile +
      shape(
        'M-53 -12C-56 -58 -30 -72 0 -72S56 -58 53 -12C40 -22 30 -44 0 -46C-30 -44 -40 -22 -53 -12Z',
        '#E8955A',
      ) +
      shape('M-46 -40Q0 -66 46 -40L50 -74 26 -58 0 -84 -26 -58 -50 -74Z', GOLD, 4) +
      circle(0, -62, 6, EMERALD_LOW) +
      mirrored(0, circle(-52, 22, 8, GOLD)),
  );

const SKY = '#8CC8FF';
const ROYAL = '#5A9BF6';
const ROYAL_LOW = '#3F7FE0';

/**
 * The sleeve on the left ends at (88, 240) without a hand, because the shield around (78, 238) is
 * drawn over it. The scarf comes in layers: a full shape behind the face, then a band over the
 * forehead and another around the chin. No neck is drawn, since the scarf reaches 80 below the
 * eyes and the chin just 62. The skirt's outline rises to y = 380 in the middle and so leaves the
 * legs visible.
 */
const amina: Drawing =
  mirrored(
    AXIS,
    rect(122, 400, 36, 116, 14, CREAM) + shape('M108 532C108 514 120 506 138 506H160V532Z', GOLD, 6),
  ) +
  within(
    shape(
      'M126 290H204C214 350 232 410 238 470Q204 486 182 470L165 380 148 470Q126 486 92 470C98 410 116 350 126 290Z',
      '#000',
    ),
    rect(80, 280, 170, 220, 0, ROYAL) +
      mirrored(AXIS, line('M163 330L146 474', GOLD, 10) + line('M118 320Q110 400 100 480', ROYAL_LOW, 7)) +
      line('M80 458Q165 494 250 458', SKY, 9),
  ) +
  sleeve('M202 184C238 206 240 248 206 280', ROYAL) +
  sleeve('M128 184C98 202 90 222 88 240', ROYAL) +
  circle(205, 283, 13, '#D79B6C') +
  shape('M118 176Q165 152 212 176L204 300Q165 312 126 300Z', ROYAL) +
  shape('M136 166L165 236L194 166Z', CREAM) +
  line('M134 168L165 240L196 168', GOLD, 9) +
  line('M165 244V300', GOLD, 5) +
  mirrored(AXIS, line('M118 178Q128 170 138 172', GOLD, 12)) +
  line('M127 298Q165 311 203 298', SKY, 13) +
  rect(154, 292, 22, 20, 6, GOLD) +
  place(
    78,
    238,
    1,
    shape('M0 -50Q22 -38 42 -40Q44 22 0 52Q-44 22 -42 -40Q-22 -38 0 -50Z', GOLD, 5) +
      shape('M0 -38Q18 -28 32 -30Q32 16 0 39Q-32 16 -32 -30Q-18 -28 0 -38Z', SKY) +
      suitAt(SUITS.clubs, 0, 0, 40, CREAM),
  ) +
  place(
    AXIS,
    92,
    0.88,
    shape('M0 -78C-50 -78 -64 -38 -62 4C-62 44 -46 74 0 76S62 44 62 4C64 -38 50 -78 0 -78Z', SKY) +
      face({ skin: '#DDA374', cheek: '#EE9273', brow: '#8A6248' }) +
      smile +
      shape('M-56 4C-58 -50 -40 -72 0 -72S58 -50 56 4C50 -20 34 -38 0 -38S-50 -20 -56 4Z', SKY) +
      shape('M-54 10C-50 44 -30 62 0 64S50 44 54 10C60 50 40 80 0 80S-60 50 -54 10Z', SKY) +
      line('M-50 -26Q0 -62 50 -26', GOLD, 8) +
      shape('M0 -62l9 13 -9 13 -9 -13Z', CREAM, 3) +
      line('M-48 50Q0 84 48 50', ROYAL, 4, '7 6'),
  );

const MINT = '#5FDCC8';
const MINT_LOW = '#38BFAE';

/** A playing card for a face, as everybody knows him. */
const pimloHead: Drawing =
  line('M165 46V26', GOLD_LOW, 8) +
  shape('M165 4l14 15 -14 15 -14 -15Z', GOLD, 5) +
  mirrored(AXIS, rect(52, 118, 26, 58, 12, MINT)) +
  shape(
    'M92 44Q165 34 238 44Q260 48 260 70Q254 140 260 212Q260 236 238 240Q165 250 92 240Q70 236 70 212Q76 140 70 70Q70 48 92 44Z',
    GOLD,
  ) +
  shape(
    'M96 55Q165 46 234 55Q249 58 249 74Q244 140 249 208Q249 226 234 229Q165 238 96 229Q81 226 81 208Q86 140 81 74Q81 58 96 55Z',
    CREAM,
  ) +
  suitAt(SUITS.hearts, 104, 80, 24, '#FF8A78') +
  suitAt(SUITS.hearts, 226, 206, 24, '#FF8A78') +
  mirrored(
    AXIS,
    oval(138, 140, 14, 20, EYE) +
      circle(143, 132, 5.6, '#fff') +
      circle(133, 148, 2.8, '#fff') +
      circle(108, 176, 12, '#FFB9A6') +
      line('M122 108Q136 98 150 106', EYE, 6),
  ) +
  shape('M137 174Q165 186 193 174C192 200 182 214 165 214S138 200 137 174Z', EYE) +
  shape('M148 203Q165 188 182 203Q176 213 165 213T148 203Z', '#FF8A78');

/**
 * pimloHead is drawn in sheet coordinates, so scaling it by 0.93 would pull its axis from 165 to
 * 153.45. The shift of 165 × 0.07 = 11.55 brings it back to 165. Both arms come before the body,
 * which hides their inner ends.
 */
const pimlo: Drawing =
  mirrored(
    AXIS,
    rect(124, 438, 26, 74, 10, MINT_LOW) +
      shape('M98 534C98 510 112 500 132 500C150 500 156 510 156 534Z', GOLD, 5),
  ) +
  line('M118 292C80 300 66 326 76 352', MINT_LOW, 22) +
  circle(78, 356, 17, GOLD) +
  line('M212 292C244 300 264 290 270 268', MINT_LOW, 22) +
  circle(271, 264, 17, GOLD) +
  rect(143, 228, 44, 44, 8, MINT_LOW) +
  rect(104, 254, 122, 200, 46, CREAM) +
  rect(104, 376, 122, 14, 0, MINT) +
  rect(126, 286, 78, 74, 18, MINT) +
  suitAt(SUITS.hearts, 165, 324, 50, '#FF8A78') +
  mirrored(AXIS, circle(132, 418, 6, MINT)) +
  place(AXIS * 0.07, 17, 0.93, pimloHead);

const RUBY = '#F27F8C';
const RUBY_LOW = '#D9667C';

/**
 * The two cards are turned by -10 and 16 degrees and the hand is drawn after them, so it covers
 * their lower edges like a grip. The hat has its own origin on the brim, so the turn of 7 degrees
 * tilts crown, band and brim together; the brim comes last to cover the seam. Chin and neck meet
 * near 114 + 62 × 0.9, about 170.
 */
const lucas: Drawing =
  mirrored(
    AXIS,
    rect(124, 330, 37, 160, 12, '#A9B5E0') + shape('M104 534C104 512 116 500 138 496H160V534Z', '#C58E62', 6),
  ) +
  mirrored(AXIS, rect(122, 464, 40, 15, 6, GOLD)) +
  mirrored(AXIS, shape('M126 316H156L140 400Q120 420 100 410Q112 360 126 316Z', RUBY_LOW)) +
  sleeve('M126 212C90 226 80 268 116 302', RUBY) +
  sleeve('M204 212C236 226 250 246 254 262', RUBY) +
  place(250, 226, 1, card(SUITS.spades, '#6C7AB0'), -10) +
  place(270, 232, 1, card(SUITS.diamonds, '#F0706A'), 16) +
  circle(256, 268, 14, '#F6C7A0') +
  circle(119, 304, 13, '#F6C7A0') +
  shape('M116 204Q165 180 214 204L206 326Q165 338 124 326Z', RUBY) +
  shape('M138 192H192L186 330Q165 336 144 330Z', CREAM) +
  mirrored(AXIS, shape('M136 192L156 250L140 262L122 214Z', RUBY_LOW)) +
  times(3, (index) => circle(165, 250 + index * 26, 4.6, GOLD)) +
  neck('#EDBB92', 168) +
  shape('M165 206L140 192V222Z M165 206L190 192V222Z', GOLD, 4) +
  circle(165, 207, 7, GOLD_LOW) +
  place(
    AXIS,
    114,
    0.9,
    face({ skin: '#FAD0AA', cheek: '#F7A58E', brow: '#B98048' }) +
      grin +
      shape('M-53 2C-58 -40 -40 -66 0 -66S58 -40 53 2L46 -22Q20 -26 -4 -42Q-24 -22 -46 -20Z', '#EDB366') +
      place(
        6,
        -44,
        1,
        shape('M-36 0L-40 -52Q0 -64 40 -52L36 0Z', RUBY, 4) +
          shape('M-38 -18Q0 -26 38 -18L36 0Q0 -8 -36 0Z', GOLD) +
          oval(0, 0, 62, 10, RUBY_LOW),
        7,
      ),
  );

const CORAL = '#FF8B72';
const SLATE = '#8F9EDA';

/**
 * The two colours change sides at x = 165 and again between the parts: the left half has a coral
 * leg and coat but a slate shoe and sleeve. On the cards the heart is cream on cream and therefore
 * invisible, so the star is the sign one sees. They fan out at -18, 0 and 18 degrees, with the
 * middle one 7 higher. The collar tips are 28 wide at a spacing of 26, so they overlap. The
 * diamonds on the coat are 36 high and 36 apart and so touch at their points.
 */
const karim: Drawing =
  shape('M120 310H165V420L158 500H122Q112 400 120 310Z', CORAL) +
  shape('M210 310H165V420L172 500H208Q218 400 210 310Z', SLATE) +
  shape('M160 534H96Q74 534 72 512Q84 520 104 508L124 494H160Z', SLATE, 5) +
  shape('M170 534H234Q256 534 258 512Q246 520 226 508L206 494H170Z', CORAL, 5) +
  mirrored(AXIS, circle(72, 508, 8, GOLD)) +
  sleeve('M128 188C92 206 82 248 120 282', SLATE) +
  sleeve('M202 188C234 204 250 226 256 244', CORAL) +
  times(3, (index) =>
    place(
      246 + index * 17,
      216 - (index === 1 ? 7 : 0),
      0.9,
      card(SUITS.hearts, CREAM) + star(0, 0, 15, [CORAL, GOLD_LOW, SLATE][index]!),
      -18 + index * 18,
    ),
  ) +
  circle(258, 250, 14, '#D8A074') +
  circle(122, 284, 13, '#D8A074') +
  within(
    shape('M118 178Q165 154 212 178L208 330Q165 346 122 330Z', '#000'),
    rect(110, 150, 55, 200, 0, CORAL) +
      rect(165, 150, 55, 200, 0, SLATE) +
      times(4, (index) => shape(`M165 ${196 + index * 36}l13 18 -13 18 -13 -18Z`, index % 2 ? CREAM : GOLD)),
  ) +
  line('M121 312Q165 328 209 312', GOLD, 11) +
  neck('#C9935F', 150) +
  times(5, (tip) =>
    shape(
      `M${113 + tip * 26 - 14} 166H${113 + tip * 26 + 14}L${113 + tip * 26} 196Z`,
      tip % 2 ? GOLD : CREAM,
      5,
    ),
  ) +
  place(
    AXIS,
    98,
    0.86,
    face({ skin: '#DFAB7E', cheek: '#EE8B6C', brow: '#7C5A44' }) +
      grin +
      shape('M0 -66C-20 -96 -76 -84 -92 -22C-74 -28 -60 -18 -54 -2Q-30 -34 0 -36Z', CORAL, 4) +
      shape('M0 -66C20 -96 76 -84 92 -22C74 -28 60 -18 54 -2Q30 -34 0 -36Z', SLATE, 4) +
      line('M-52 -6Q0 -56 52 -6', GOLD, 8) +
      mirrored(0, circle(-92, -12, 13, GOLD) + circle(-92, -8, 3.4, GOLD_LOW)),
  );

/**
 * Adds the svg element and no ground. It is applied last, because LINE_UP needs the bare drawings
 * to place them inside its own picture.
 */
const figure = (drawing: Drawing): Drawing => picture(FIGURE_WIDTH, FIGURE_HEIGHT, drawing);

export const FIGURES: Record<string, Drawing> = {
  sofia: figure(sofia),
  amina: figure(amina),
  pimlo: figure(pimlo),
  lucas: figure(lucas),
  karim: figure(karim),
};

/** All of them side by side in the light of the stage. */
export const LINE_UP = picture(
  1000,
  480,
  rect(0, 0, 1000, 480, 0, CLOTH) +
    oval(500, 210, 470, 230, '#223372') +
    oval(500, 220, 330, 180, '#30438A') +
    [sofia, amina, pimlo, lucas, karim]
      .map((drawing, index) => {
        // Gives 112, 306, 500, 694 and 888, so the third figure stands in the middle of the 1000
        // wide stage.
        const x = 112 + index * 194;
        // Gives 420, 434, 448, 434 and 420: the middle figure stands lowest and seems nearest.
        const y = 448 - 14 * Math.abs(index - 2);
        // Subtracting half the scaled width, 125.4, centres the figure on x, and subtracting the
        // scaled height puts the lower edge of its sheet at y + 2, just inside the shadow drawn
        // before it. A sheet is 250.8 wide at a spacing of 194, so neighbouring sheets overlap and
        // the later figure lies on top.
        return (
          oval(x, y, 78, 13, '#0A1230') + place(x - AXIS * 0.76, y - FIGURE_HEIGHT * 0.76 + 2, 0.76, drawing)
        );
      })
      .join(''),
);
