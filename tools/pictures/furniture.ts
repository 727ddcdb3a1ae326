/*
 * Draws plants, a lamp, an hourglass, two armchairs and a table edge as SVG text. The
 * free-standing pieces grow upwards from the origin into negative y, so placing one means naming
 * the spot on the floor where it stands. The chairs share feet and seat and differ in their backs
 * and velvet.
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
} from './draw';
import { BRASS, FELT, LAMP, PAPER, WALNUT, WALNUT_HIGH } from './palette';

/** Everything here stands on the line y = 0, centred on x = 0. */

const pot =
  rect(-43, -69, 86, 17.5, 2, '#D0663F') +
  shape('M-36 -52H36L29.5 -7Q28.5 0 21 0H-21Q-28.5 0 -29.5 -7Z', '#B7532E') +
  line('M-25 -31l8.5 -8.5 8.5 8.5 8.5 -8.5 8.5 8.5 8.5 -8.5 8.5 8.5', PAPER, 4.4);

/**
 * The pot comes last so that its rim, from y = -69 downwards, hides the lower ends of the leaves.
 */
export const plant =
  shape('M-55.5 -124C-57 -95 -45 -77 -31 -67H0C-5 -99 -23 -120 -55.5 -124Z', '#2F9062') +
  shape('M55.5 -124C57 -95 45 -77 31 -67H0C5 -99 23 -120 55.5 -124Z', '#26815A') +
  shape('M0 -155C-21 -127 -18 -95 -7 -69H7C18 -95 21 -127 0 -155Z', '#51B288') +
  pot;

/**
 * The leaf grows from (0, -66), behind the rim of the pot, and turns about that point. Its curve
 * and midrib scale with the length: at 118 the midrib ends at -94.4, short of the tip.
 */
const leaf = (turn: number, length: number, colour: string): Drawing =>
  place(
    0,
    -66,
    1,
    shape(
      `M0 0C-26 ${-length * 0.4} -22 ${-length * 0.8} 0 ${-length}C22 ${-length * 0.8} 26 ${-length * 0.4} 0 0Z`,
      colour,
    ) + line(`M0 -14V${-length * 0.8}`, '#1D6B4A', 2.4),
    turn,
  );

/** A taller plant for the floor of a room. */
export const palm =
  leaf(-62, 118, '#26815A') +
  leaf(62, 118, '#26815A') +
  leaf(-36, 158, '#2F9062') +
  leaf(36, 158, '#2F9062') +
  leaf(-13, 186, '#51B288') +
  leaf(13, 178, '#3FA277') +
  pot;

export const tableLamp =
  rect(-5, -92, 10, 72, 4, BRASS) +
  circle(0, -48, 12, BRASS) +
  rect(-34, -20, 68, 20, 9, WALNUT) +
  rect(-34, -20, 68, 7, 3.5, WALNUT_HIGH) +
  shape('M-27 -172H27L50 -92H-50Z', LAMP, 6) +
  line('M-46 -96H46', '#A8690C', 6) +
  line('M-32 -118l8 -9 8 9 8 -9 8 9 8 -9 8 9 8 -9 8 9', PAPER, 4);

const GLASS =
  'M-31 -164H31C31 -124 10 -110 5 -92C10 -74 31 -60 31 -20H-31C-31 -60 -10 -74 -5 -92C-10 -110 -31 -124 -31 -164Z';

const hourglass =
  mirrored(0, rect(-46, -168, 8, 152, 4, BRASS)) +
  shape(GLASS, '#DDF1E6', 5, '#A9D9C6') +
  shape('M-22 -132H22C16 -116 8 -108 3 -94H-3C-8 -108 -16 -116 -22 -132Z', '#389E83') +
  line('M0 -96V-40', '#389E83', 3.4) +
  shape('M-29 -20C-27 -38 -10 -44 0 -52C10 -44 27 -38 29 -20Z', '#389E83') +
  shape('M-17 -30C-10 -36 -4 -39 0 -43C4 -39 10 -36 17 -30Z', '#6FD0AE') +
  line('M-21 -152V-140', '#fff', 5) +
  times(2, (end) => {
    // The first pass draws the top plate from -184 to -164 and the second the base from -20 to 0.
    // The glass spans exactly the room between them.
    const y = end ? -20 : -184;
    return rect(-56, y, 112, 20, 7, WALNUT) + rect(-56, y, 112, 7, 3.5, WALNUT_HIGH);
  });

interface Velvet {
  face: string;
  low: string;
  /**
   * Used for the seat cushion, so that it stands out from the arms and the back.
   */
  high: string;
  trim: string;
}

const EMERALD: Velvet = { face: '#1B6E57', low: '#0F4A3A', high: '#2B8A6E', trim: '#D8B66E' };
const MIDNIGHT: Velvet = { face: '#2A4A66', low: '#203847', high: '#3A6388', trim: '#EAC375' };

const feet = (trim: string): Drawing =>
  mirrored(0, shape('M-68 -26H-48L-54 0H-62Z', trim)) +
  rect(-82, -36, 164, 12, 6, WALNUT) +
  rect(-82, -36, 164, 4.5, 2, WALNUT_HIGH);

/**
 * Comes last in both chairs, because the cushions and arms have to cover the lower part of the
 * back. The arms in turn overlap the sides of the cushions.
 */
const seat = ({ face, low, high, trim }: Velvet): Drawing =>
  rect(-62, -76, 124, 42, 10, low) +
  rect(-60, -104, 120, 42, 17, high) +
  line('M-46 -71H46', trim, 2.6, '7 6') +
  mirrored(
    0,
    rect(-100, -134, 46, 102, 22, face) + rect(-92, -126, 30, 86, 15, low) + circle(-77, -110, 5, trim),
  );

/**
 * Three buttons sit at -27, 0 and 27, and the two below at -13.5 and 13.5, midway between them.
 */
const club = (velvet: Velvet): Drawing =>
  feet(velvet.trim) +
  rect(-78, -222, 156, 180, 50, velvet.low) +
  rect(-68, -212, 136, 160, 42, velvet.face) +
  line('M-54 -120V-166A32 32 0 0 1 -22 -198H22A32 32 0 0 1 54 -166V-120', velvet.trim, 2.6, '7 6') +
  times(3, (button) => circle(-27 + button * 27, -158, 4.5, velvet.low)) +
  times(2, (button) => circle(-13.5 + button * 27, -134, 4.5, velvet.low)) +
  seat(velvet);

const WING =
  'M0 -246C54 -246 96 -210 92 -158C90 -128 82 -90 76 -52H-76C-82 -90 -90 -128 -92 -158C-96 -210 -54 -246 0 -246Z';

/**
 * The same outline is used twice, and the smaller copy leaves a dark border. The shift of -12
 * makes up for scaling towards the floor: the top moves from -246 to about -228 and the bottom
 * from -52 to about -58.
 */
const royal = (velvet: Velvet): Drawing =>
  feet(velvet.trim) +
  shape(WING, velvet.low, 8, velvet.trim) +
  place(0, -12, 0.88, shape(WING, velvet.face)) +
  line(
    'M0 -96V-216M-22 -96Q-30 -160 -40 -206M22 -96Q30 -160 40 -206M-44 -96Q-58 -140 -70 -172M44 -96Q58 -140 70 -172',
    velvet.low,
    4,
  ) +
  shape('M0 -268l13 15 -13 15 -13 -15Z', velvet.trim, 3) +
  seat(velvet);

export const clubChair = club(EMERALD);
export const royalChair = royal(MIDNIGHT);

/** The rounded side of a table seen from the front: walnut rim, brass line, felt and its seam. */
export function tableEdge(x: number, top: number, rx: number, ry: number, felt = FELT): Drawing {
  // Describes just the upper half of the ellipse, from its left end over the top to its right end.
  // For the home table, 1360 wide and 224 high, an inset of 42 starts the seam at x = 42 and lets
  // it peak at y = 42.
  const inside = (inset: number): string =>
    `M${x - rx + inset} ${top + ry}A${rx - inset} ${ry - inset} 0 0 1 ${x + rx - inset} ${top + ry}`;
  // Each smaller oval covers the middle of the one before, which leaves 18 of walnut and 4 of
  // brass along the axes.
  return (
    oval(x, top + ry, rx, ry, '#8F5A38') +
    oval(x, top + ry, rx - 18, ry - 18, BRASS) +
    oval(x, top + ry, rx - 22, ry - 22, felt) +
    faded(0.6, line(inside(42), BRASS, 3, '12 10'))
  );
}

/**
 * Twice the 240 by 280 of standing, so the proportions agree.
 */
export const OBJECT = { width: 480, height: 560 };

/** An object on its own ground, as large as its picture allows. */
export const standing = (drawing: Drawing, scale: number): Drawing =>
  picture(240, 280, place(120, 274, scale, drawing));

/**
 * The scales fit each height to the 274 above the floor line: the plant, 155 high, becomes 263.5
 * at 1.7, while the royal chair with its crest is about 268 high and stays at 1.
 */
export const FURNITURE: Record<string, Drawing> = {
  'object-plant': standing(plant, 1.7),
  'object-lamp': standing(tableLamp, 1.32),
  'object-hourglass': standing(hourglass, 1.42),
  'chair-club': standing(clubChair, 1.15),
  'chair-royal': standing(royalChair, 1),
};
