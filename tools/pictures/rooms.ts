/*
 * Paints the rooms as layered strings, from the far wall or sky to the table in front. Small
 * builders such as `pendant`, `arch` and `tower` return pieces in room coordinates, and each scene
 * joins them in painting order, so moving a line can hide or uncover things. Many pieces are drawn
 * for the left side and mirrored about x = 800, the middle. `view` turns a finished scene into a
 * picture.
 */
import {
  circle,
  type Drawing,
  faded,
  line,
  mirrored,
  oval,
  picture,
  place,
  rect,
  shape,
  times,
  within,
} from './draw';
import { CARD_HEIGHT, CARD_WIDTH, FACES } from './faces';
import { clubChair, palm, plant, tableEdge, tableLamp } from './furniture';
import { BRASS, BRICK, HALO, LAMP, PAPER, WALNUT, WALNUT_HIGH, WALNUT_LOW } from './palette';

/**
 * Serves as the size of the drawing in `view` and as the size and quality of the file in
 * pictures.ts, so one unit is one pixel.
 */
export const ROOM = { width: 1600, height: 1000, quality: 0.88 };

/**
 * Rooms lie behind text, so detail keeps to the sides and the middle stays plain. A phone shows the middle third.
 */
const rings = (x: number, y: number, radii: number[], colours: readonly string[]): Drawing =>
  radii.map((radius, ring) => circle(x, y, radius, colours[ring]!)).join('');

/**
 * `length` is where the cord ends and the shade begins; the shade is 62 high. The oval of light is
 * centred on its lower rim and painted first, so its lower half shows. With a length of 120 the
 * rim lies at y = 182.
 */
const pendant = (x: number, length: number, shade = LAMP, inside = HALO): Drawing =>
  line(`M${x} 0V${length}`, WALNUT_LOW, 5) +
  oval(x, length + 62, 62, 13, inside) +
  shape(
    `M${x - 66} ${length + 62}C${x - 66} ${length + 18} ${x - 34} ${length} ${x} ${length}S${x + 66} ${length + 18} ${x + 66} ${length + 62}Z`,
    shade,
  ) +
  rect(x - 10, length - 12, 20, 18, 5, BRASS);

/**
 * `view` is cut but not moved, so it has to be drawn at the same `x` and `y` as the frame.
 */
const framed = (x: number, y: number, w: number, h: number, view: Drawing, frame = WALNUT): Drawing =>
  rect(x - 22, y - 22, w + 44, h + 44, 16, frame) +
  rect(x - 22, y - 22, w + 44, 9, 4, WALNUT_HIGH) +
  within(rect(x, y, w, h, 6, '#000'), view);

/**
 * A quadratic curve rises half as high as its control point: a height of 130 at y = 560 gives
 * crests at 495.
 */
const hills = (y: number, height: number, colour: string, start = -100): Drawing =>
  shape(
    `M${start} 1000V${y}${Array.from({ length: 6 }, () => `q150 ${-height} 300 0`).join('')}V1000Z`,
    colour,
  );

/**
 * The points must run from x = 0 to x = 1600, because the path drops straight down from the last
 * one and returns along the bottom to 0.
 */
const peaks = (points: string, colour: string): Drawing => shape(`M${points}V1000H0Z`, colour);

/**
 * Cards fan out around the middle of the list. Four cards have offsets of -1.5, -0.5, 0.5 and 1.5,
 * so they stand 117 and 39 units to either side, the outer ones 10 lower than the inner ones. The
 * inner `place` puts the middle of the card's lower edge at the origin, so the card tilts about
 * that point. Names must be keys of `FACES`; the `!` checks nothing when it runs.
 */
const hand = (x: number, y: number, names: string[]): Drawing =>
  names
    .map((name, card) =>
      place(
        x + (card - (names.length - 1) / 2) * 78,
        y + Math.abs(card - (names.length - 1) / 2) * 10,
        0.62,
        place(
          -CARD_WIDTH / 2,
          -CARD_HEIGHT,
          1,
          within(rect(0, 0, CARD_WIDTH, CARD_HEIGHT, 22, '#000'), FACES[name]!),
        ),
        (card - (names.length - 1) / 2) * 11,
      ),
    )
    .join('');

/**
 * Larger than the opening of 300 by 430 that `lounge` shows it through; the frame cuts off the
 * rest.
 */
const nightView = (x: number, y: number): Drawing =>
  rect(x, y, 400, 520, 0, '#1D2F6B') +
  circle(x + 220, y + 130, 44, HALO) +
  circle(x + 84, y + 84, 4, PAPER) +
  circle(x + 128, y + 190, 3, PAPER) +
  circle(x + 50, y + 250, 3, PAPER) +
  shape(`M${x} ${y + 460}l70 -120 60 90 80 -190 90 170 50 -70 80 130V${y + 520}H${x}Z`, '#0F1A42');

/**
 * The books stand on the shelf at y = 520, so the top and height of each add up to that, as in 424
 * + 96.
 */
const lounge: Drawing =
  rect(0, 0, 1600, 1000, 0, BRICK[0]) +
  rings(880, 380, [620, 490, 360], [BRICK[1], BRICK[2], '#BF5A20']) +
  framed(110, 150, 300, 430, nightView(110, 150)) +
  pendant(1340, 150) +
  rect(1180, 520, 420, 20, 6, WALNUT) +
  place(1290, 520, 0.95, plant) +
  rect(1400, 424, 26, 96, 4, '#2B8A62') +
  rect(1430, 406, 32, 114, 4, PAPER) +
  rect(1466, 436, 24, 84, 4, '#D2341F') +
  rect(1494, 416, 30, 104, 4, '#1D2F6B') +
  tableEdge(800, 820, 1080, 420) +
  place(150, 930, 1.7, palm);

/**
 * Columns 3 and 4 stay empty for the niche. The panels beside them end at 576 and begin at 1024,
 * and the widest arch fills 584 to 1016.
 */
const panelling = (wall: string, panel: string, trim: string): Drawing =>
  rect(0, 0, 1600, 1000, 0, wall) +
  times(8, (column) =>
    column === 3 || column === 4
      ? ''
      : rect(24 + column * 200, 70, 152, 500, 14, panel) +
        `<rect x="${40 + column * 200}" y="86" width="120" height="468" rx="8" fill="none" stroke="${trim}" stroke-width="3"/>`,
  ) +
  rect(0, 610, 1600, 14, 0, trim) +
  rect(0, 624, 1600, 376, 0, WALNUT_LOW);

/**
 * `y` is the crown, and the half circle begins at `y + half`. The nested arches share a centre
 * because that sum stays the same: 56 + 216 and 66 + 206 are both 272.
 */
const arch = (x: number, y: number, half: number, colour: string): Drawing =>
  shape(`M${x - half} 610V${y + half}A${half} ${half} 0 0 1 ${x + half} ${y + half}V610Z`, colour);

/** Walnut panels, a green niche, brass lamps: the same walls as on the picture of the home page. */
const walnutRoom: Drawing =
  panelling('#4A2818', '#5D341F', '#9C7A45') +
  arch(800, 56, 216, BRASS) +
  arch(800, 66, 206, '#17503E') +
  arch(800, 116, 156, '#1B6049') +
  arch(800, 166, 106, '#1F7359') +
  pendant(300, 120) +
  pendant(1300, 120);

const signature: Drawing =
  walnutRoom +
  mirrored(800, place(130, 860, 2, palm)) +
  mirrored(800, place(400, 830, 1.15, clubChair)) +
  tableEdge(800, 830, 1080, 420);

/**
 * The cards come before the table, so that its edge can cover their lower ends.
 */
const hero: Drawing =
  walnutRoom +
  mirrored(800, place(120, 800, 1.9, palm)) +
  mirrored(800, place(420, 800, 1.5, clubChair)) +
  hand(800, 715, ['clubs-J', 'hearts-Q', 'spades-K', 'joker-red']) +
  tableEdge(800, 690, 980, 460) +
  place(1240, 850, 1.15, tableLamp) +
  place(360, 850, 1.1, plant);

/**
 * `T` reflects the control point of the first curve, so the cable sags on the left and swings up
 * on the right. No bulbs hang between x = 520 and 1080, which keeps the middle plain.
 */
const bulbs = (y: number): Drawing =>
  line(`M0 ${y}Q400 ${y + 130} 800 ${y + 40}T1600 ${y}`, '#2C5A48', 5) +
  [90, 230, 370, 520, 1080, 1230, 1370, 1510]
    .map((x) => {
      // Follows that swing with half a sine wave on each side: x = 370 gives a drop of about 90,
      // and x = 1230 one of about -12.
      const drop =
        x < 800 ? 70 * Math.sin((x / 760) * Math.PI) + 20 : -42 * Math.sin(((x - 800) / 800) * Math.PI) + 30;
      return rect(x - 6, y + drop - 8, 12, 14, 3, '#2C5A48') + circle(x, y + drop + 18, 15, LAMP);
    })
    .join('');

/**
 * The 27 posts start at x = 14 and stand 60 apart, so the last one ends at 1584, just inside the
 * picture.
 */
const garden: Drawing =
  rect(0, 0, 1600, 1000, 0, '#F4D9A0') +
  rings(800, 520, [520, 400, 280], ['#F7E0AE', '#FAE8C0', '#FDF0D2']) +
  hills(560, 130, '#A9C88F') +
  hills(620, 110, '#7DAE78', -250) +
  rect(0, 690, 1600, 310, 0, '#C9744A') +
  times(5, (row) => rect(0, 690 + row * 62, 1600, 4, 0, '#B5633C')) +
  rect(0, 640, 1600, 16, 6, '#49694E') +
  times(27, (post) => rect(14 + post * 60, 648, 10, 52, 3, '#49694E')) +
  bulbs(70) +
  mirrored(800, place(120, 900, 2.3, palm) + place(330, 800, 1.5, plant)) +
  tableEdge(800, 850, 1000, 420, '#49694E');

/**
 * Walls reach down to y = 800, where the window sill of `night` covers their feet from 770 on.
 */
const tower = (x: number, top: number, width: number, colour: string, lit: number): Drawing =>
  rect(x, top, width, 800 - top, 4, colour) +
  times(Math.floor((width - 16) / 22) * Math.floor((780 - top) / 34), (pane) => {
    // Turns the running number into a column and a row. A tower 150 wide has floor(134 / 22) = 6
    // columns, so pane 7 is the second pane of the second row.
    const columns = Math.floor((width - 16) / 22);
    // Spreads the lit windows without a visible order, the same ones at every drawing.
    if ((pane * 37 + x) % 11 >= lit) return '';
    // As 37 and 11 share no factor, any eleven panes in a row hold exactly `lit` bright ones. For
    // the tower at x = 40 with `lit` 2, panes 1 and 4 are the first, with remainders 0 and 1.
    return rect(x + 12 + (pane % columns) * 22, top + 18 + Math.floor(pane / columns) * 34, 10, 16, 2, LAMP);
  });

/**
 * The dark posts follow the towers, so the city seems to lie behind a window. The remainder
 * scatters the stars in height: the first three sit at y = 80, 163 and 246.
 */
const night: Drawing =
  rect(0, 0, 1600, 1000, 0, '#16305A') +
  rings(800, 330, [560, 420, 290], ['#1A3866', '#1F4073', '#254A82']) +
  circle(1180, 170, 54, HALO) +
  [120, 330, 520, 700, 980, 1330, 1490]
    .map((x, star) => circle(x, 80 + ((star * 83) % 190), 3.5, PAPER))
    .join('') +
  [
    [40, 330, 150, 2],
    [230, 250, 120, 3],
    [390, 420, 140, 2],
    [580, 500, 120, 1],
    [740, 540, 130, 1],
    [910, 490, 120, 1],
    [1070, 400, 130, 2],
    [1240, 280, 130, 3],
    [1410, 360, 160, 2],
  ]
    .map(([x, top, width, lit]) => tower(x!, top!, width!, '#0E2146', lit!))
    .join('') +
  [0, 500, 1084, 1584].map((x) => rect(x, 0, 16, 780, 0, '#0A1730')).join('') +
  rect(0, 770, 1600, 230, 0, WALNUT_LOW) +
  rect(0, 770, 1600, 12, 0, WALNUT) +
  mirrored(800, pendant(250, 150)) +
  mirrored(800, place(130, 940, 1.8, palm)) +
  tableEdge(800, 850, 1000, 420, '#1D4A78');

const veil = (d: string, colour: string, opacity: number): Drawing => faded(opacity, shape(d, colour));

/**
 * The snow caps start at the very tips of the far peaks, such as 190 470, so a tip and its cap
 * have to move together. The four struts meet at (800, -120), above the picture.
 */
const aurora: Drawing =
  rect(0, 0, 1600, 1000, 0, '#102C3A') +
  veil(
    'M0 330C300 120 520 400 820 230S1300 60 1600 190V360C1300 240 1120 410 820 430S300 330 0 520Z',
    '#2E8F7A',
    0.55,
  ) +
  veil(
    'M0 400C300 220 540 440 820 300S1320 150 1600 260V330C1300 240 1120 350 820 380S300 300 0 470Z',
    '#9BD4C6',
    0.5,
  ) +
  veil(
    'M0 210C340 60 560 240 860 130S1360 10 1600 60V130C1360 80 1140 200 860 210S340 140 0 290Z',
    '#4FB286',
    0.4,
  ) +
  [80, 210, 390, 640, 730, 1010, 1190, 1400, 1530]
    .map((x, star) => circle(x, 50 + ((star * 71) % 160), 3.4, PAPER))
    .join('') +
  peaks('0 640L190 470 330 590 520 430 700 620 860 540 1040 640 1230 450 1390 600 1600 480', '#1B4452') +
  shape(
    'M190 470l52 45 -34 -8 -26 18 -38 -14Z M520 430l58 62 -36 -10 -24 22 -44 -24Z M1230 450l52 50 -34 -8 -24 20 -42 -16Z',
    '#CFE7E4',
  ) +
  peaks('0 720L260 620 540 700 800 660 1100 710 1340 620 1600 700', '#14343F') +
  [180, 490, 1110, 1420].map((x) => line(`M800 -120L${x} 800`, '#0B1D27', 13)).join('') +
  line('M0 250Q800 120 1600 250', '#0B1D27', 12) +
  line('M0 540Q800 440 1600 540', '#0B1D27', 12) +
  rect(0, 790, 1600, 210, 0, WALNUT_LOW) +
  rect(0, 780, 1600, 14, 0, BRASS) +
  mirrored(800, place(130, 940, 1.9, palm)) +
  tableEdge(800, 850, 1000, 420, '#1D5A5E');

const view = (drawing: Drawing): Drawing => picture(ROOM.width, ROOM.height, drawing);

/**
 * The keys become file names under `assets`, so renaming one moves the served file.
 */
export const ROOMS: Record<string, Drawing> = {
  'room-lounge': view(lounge),
  'room-signature': view(signature),
  'room-garden': view(garden),
  'room-night': view(night),
  'room-aurora': view(aurora),
  'salon-hero': view(hero),
};
