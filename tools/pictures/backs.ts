/*
 * Draws the backs of the playing cards as SVG pictures, each a coloured edge, an inner field, a
 * pattern and the same lettered lozenge in the middle. Woven backs repeat two small signs in a
 * grid that leaves room for the lozenge; printed ones let a pattern run across the whole field and
 * lay the lozenge on top. The pictures are made once, when the module loads, and exported by id.
 */
import { CARD_TIERS } from '../../shared/catalog-tiers';
import { circle, type Drawing, line, picture, place, shape, times, within } from './draw';
import { CARD_HEIGHT, CARD_WIDTH } from './faces';
import { word } from './letters';
import { frame, SIGNS, type SignName } from './signs';

interface Back {
  edge: string;
  field: string;
  thread: string;
  signs: [SignName, SignName];
}

/**
 * Every id in CARD_TIERS needs an entry: without one, signs would index into undefined and the
 * module would fail to load.
 */
const TIER_SIGNS: Record<string, [SignName, SignName]> = {
  tier_1_free: ['lozenge', 'cross'],
  tier_2_standard: ['star', 'lozenge'],
  tier_3_epic: ['sun', 'lozenge'],
  tier_4_legendary: ['circuit', 'circuit'],
  tier_5_mythic: ['facet', 'sun'],
};

const classic = (field: string): Back => ({
  edge: '#E9D6AA',
  field,
  thread: '#E9D6AA',
  signs: ['lozenge', 'cross'],
});

const COLUMNS = 5;
const ROWS = 7;
/**
 * A sign is 42 wide at this scale, against steps of 44 across and 46 down, so neighbours keep a
 * small gap.
 */
const CELL = 50 * 0.84;

const signs = ({ thread, signs: pair }: Pick<Back, 'thread' | 'signs'>): Drawing =>
  times(COLUMNS * ROWS, (cell) => {
    // Columns run from -2 to 2 and rows from -3 to 3, counted from the middle of the card.
    const column = (cell % COLUMNS) - 2;
    const row = Math.floor(cell / COLUMNS) - 3;
    // Leaves out the middle cell and its four neighbours, where the emblem goes.
    if (Math.abs(column) + Math.abs(row) <= 1) return '';
    // Alternates the pair like a chessboard. Cell 0 gives -4 and takes the first sign, cell 1
    // gives -3 and takes the second; without the absolute value, the remainder of -3 would be -1
    // and find no sign.
    const sign = SIGNS[pair[Math.abs(column + row + 1) % 2]!];
    const x = CARD_WIDTH / 2 + column * 44 - CELL / 2;
    const y = CARD_HEIGHT / 2 + row * 46 - CELL / 2;
    // The stroke is divided by the scale so that it comes out 3.6 wide after shrinking.
    return place(x, y, 0.84, sign(thread, 3.6 / 0.84));
  });

const lozenge = (halfWidth: number, halfHeight: number): string =>
  `M125 ${175 - halfHeight}L${125 + halfWidth} 175 125 ${175 + halfHeight} ${125 - halfWidth} 175Z`;

/**
 * Seam and letters take the field colour, so they look cut out of the lozenge.
 */
const emblem = (thread: string, field: string): Drawing =>
  shape(lozenge(62, 67), thread, 10) +
  line(lozenge(49, 53), field, 2.8, '6.5 4.8') +
  place(125, 191, 1, shape(word('KV', 46), field));

const woven = (back: Back): Drawing =>
  picture(
    CARD_WIDTH,
    CARD_HEIGHT,
    frame(CARD_WIDTH, CARD_HEIGHT, 0, 0, back.edge) +
      frame(CARD_WIDTH, CARD_HEIGHT, 9, 15, back.field) +
      signs(back) +
      emblem(back.thread, back.field),
  );

export const TIER_BACKS: Record<string, Drawing> = Object.fromEntries(
  CARD_TIERS.map(({ id, edgeColor, backBg, backPattern }) => [
    id,
    woven({ edge: edgeColor, field: backBg, thread: backPattern, signs: TIER_SIGNS[id]! }),
  ]),
);

export const CLASSIC_BACKS: Record<string, Drawing> = {
  'back-red': woven(classic('#7B3141')),
  'back-blue': woven(classic('#24407A')),
};

/** The woven back in one colour with the letters left open: a mask for backs of any two colours. */
export const BACK_WEAVE = picture(
  CARD_WIDTH,
  CARD_HEIGHT,
  `<mask id="open">${frame(CARD_WIDTH, CARD_HEIGHT, 0, 0, '#fff')}${emblem('#fff', '#000')}</mask>` +
    shape(
      'M0 0H250V350H0ZM24 9A15 15 0 0 0 9 24V326A15 15 0 0 0 24 341H226A15 15 0 0 0 241 326V24A15 15 0 0 0 226 9Z',
      '#fff',
    ) +
    signs({ thread: '#fff', signs: ['lozenge', 'cross'] }) +
    `<g mask="url(#open)">${shape(lozenge(62, 67), '#fff', 10)}</g>`,
);

/**
 * The patterns reach beyond the inner frame, so within gets that frame as their bound and the edge
 * stays free.
 */
const printed = (field: string, ink: string, drawing: Drawing): Drawing =>
  picture(
    CARD_WIDTH,
    CARD_HEIGHT,
    frame(CARD_WIDTH, CARD_HEIGHT, 0, 0, ink) +
      within(
        frame(CARD_WIDTH, CARD_HEIGHT, 9, 15, '#000'),
        frame(CARD_WIDTH, CARD_HEIGHT, 9, 15, field) + drawing,
      ) +
      emblem(ink, field),
  );

/** Lozenges that meet from card edge to card edge, every other one with a smaller one inside. */
const trellis = (ink: string): Drawing =>
  times(7 * 9, (cell) => {
    const x = 125 + ((cell % 7) - 3) * 44;
    const y = 175 + (Math.floor(cell / 7) - 4) * 46;
    const ring = (half: number): string =>
      `M${x} ${y - half * 1.05}l${half} ${half * 1.05} ${-half} ${half * 1.05} ${-half} ${-half * 1.05}Z`;
    // Seven cells to a row is an odd number, so odd and even also swap from one row to the next;
    // an even number would make stripes.
    return cell % 2
      ? line(ring(22) + ring(14), ink, 2.4) + shape(ring(5), ink, 2)
      : line(ring(22), ink, 2.4) + circle(x, y, 2.6, ink);
  });

/** Fine ovals turned about a point, as an engraver's machine draws them. */
const rosette = (x: number, y: number, long: number, short: number): Drawing =>
  times(
    15,
    (turn) => `<ellipse rx="${long}" ry="${short}" transform="translate(${x} ${y}) rotate(${turn * 12})"/>`,
  );

/**
 * The ellipses carry no paint of their own and rely on this group. Fifteen turns of 12 degrees
 * make 180, enough for a shape that repeats after half a turn.
 */
const engraving = (ink: string): Drawing =>
  `<g fill="none" stroke="${ink}" stroke-width="1.4">${
    rosette(125, 175, 110, 72) +
    [9, 241].map((x) => rosette(x, 9, 84, 34) + rosette(x, 341, 84, 34)).join('') +
    rosette(125, 22, 34, 12) +
    rosette(125, 328, 34, 12)
  }</g>`;

/** Overlapping fans in staggered rows; each row covers the feet of the row above it. */
const fans = (field: string, ink: string): Drawing =>
  times(14, (row) =>
    times(7, (column) => {
      // Fans are 58 wide and stand 58 apart, so they touch; odd rows move by half of that.
      const x = 125 + (column - 3) * 58 + (row % 2 ? 29 : 0);
      const y = -8 + row * 29;
      return (
        circle(x, y, 29, field) +
        line(
          [28, 20, 12]
            .map((radius) => `M${x - radius} ${y}a${radius} ${radius} 0 0 1 ${2 * radius} 0`)
            .join(''),
          ink,
          2,
        ) +
        shape(`M${x - 5} ${y}a5 5 0 0 1 10 0Z`, ink)
      );
    }),
  );

/**
 * The ink goes to both the pattern and printed; keep the two alike, or the pattern no longer
 * matches edge and emblem.
 */
export const PRINTED_BACKS: Record<string, Drawing> = {
  'back-azur': printed('#174E66', '#ABE5E2', trellis('#ABE5E2')),
  'back-ivory': printed('#E8DFC4', '#224638', engraving('#224638')),
  'back-artdeco': printed('#102A29', '#E1BD74', fans('#102A29', '#E1BD74')),
};
