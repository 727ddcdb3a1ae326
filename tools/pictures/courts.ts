/*
 * Draws the king, queen and jack as SVG text, centred on x = 144. Each rank supplies the same four
 * parts, and court stacks them with a halo, robe, neck and head that all ranks share, so that
 * later parts cover earlier ones. The suit gives the colours.
 */
import { circle, type Drawing, line, mirrored, oval, rect, shape, times } from './draw';
import { DARK, HALO, LAMP, PAPER } from './palette';
import type { Suit } from './suits';

/** Every figure sits on this line, right of the card's index. */
export const AXIS = 144;

/**
 * The lower edge stays at y = 350 and just the shoulder line moves: a lower of 18 drops it from
 * 262 to 280.
 */
export const robe = (colour: string, lower = 0): Drawing =>
  shape(`M36 350 Q38 ${262 + lower} 144 ${262 + lower} Q250 ${262 + lower} 252 350Z`, colour);

export const eyes = mirrored(AXIS, circle(128, 192, 5.4, DARK));
export const smile = (colour: string): Drawing => line('M133 223 Q144 232 155 223', colour, 4.6);
export const nose = (suit: Pick<Suit, 'shade'>): Drawing => line('M144 196 V210', suit.shade, 6);

const king = {
  collar: (suit: Suit): Drawing =>
    shape('M86 276 L144 340 L202 276 Q174 258 144 260 Q114 258 86 276Z', suit.second) +
    mirrored(AXIS, circle(108, 283, 4, suit.colour) + circle(126, 299, 4, suit.colour)) +
    circle(AXIS, 315, 4, suit.colour),
  behind: (): Drawing => '',
  // The beard is dark, so the smile comes after it and takes the skin colour to stay visible.
  face: (suit: Suit): Drawing =>
    eyes +
    nose(suit) +
    shape('M104 200 V210 A40 42 0 0 0 184 210 V200 Q168 214 144 212 Q120 214 104 200Z', DARK) +
    smile(suit.skin),
  headdress: (suit: Suit): Drawing =>
    shape('M98 164 L90 104 L117 126 L144 92 L171 126 L198 104 L190 164Z', LAMP) +
    rect(97, 148, 94, 20, 5, suit.colour) +
    times(4, (index) => shape(`M${114 + index * 20} 152 l6 6 -6 6 -6 -6Z`, PAPER)),
};

const queen = {
  // The inner ring is LAMP, so a suit whose second colour is LAMP too gets an outer ring in PAPER;
  // otherwise the two would look like one.
  collar: (suit: Suit): Drawing =>
    line('M102 268 A42 38 0 0 0 186 268', LAMP, 9, '', 'butt') +
    line('M84 270 A60 56 0 0 0 204 270', suit.second === LAMP ? PAPER : suit.second, 9, '', 'butt'),
  behind: (suit: Suit): Drawing =>
    oval(118, 124, 34, 40, suit.colour, -28) + oval(170, 124, 34, 40, suit.colour, 28),
  face: (suit: Suit): Drawing => eyes + nose(suit) + smile(DARK),
  headdress: (): Drawing =>
    shape('M100 178 Q98 128 144 126 Q190 128 188 178 Q144 142 100 178Z', LAMP) +
    mirrored(AXIS, circle(100, 216, 10, LAMP)),
};

const jack = {
  collar: (suit: Suit): Drawing =>
    shape('M110 262 L144 312 L178 262 L196 274 L144 346 L92 274Z', suit.second),
  behind: (): Drawing => '',
  face: queen.face,
  headdress: (suit: Suit): Drawing =>
    shape('M102 176 V140 Q102 112 144 112 Q186 112 186 140 V176 Q180 160 144 160 Q108 160 102 176Z', DARK) +
    shape('M94 150 Q98 106 144 104 Q190 106 194 150Z', suit.colour) +
    rect(90, 142, 108, 15, 7.5, LAMP),
};

/**
 * The keys define Court and what isCourt accepts. court calls all four parts, so a part with
 * nothing to draw returns an empty string.
 */
const COURTS = { K: king, Q: queen, J: jack };

export type Court = keyof typeof COURTS;
export const isCourt = (rank: string): rank is Court => rank in COURTS;

/**
 * The order matters: the neck starts at y = 222 and the head ends at 244, so the head has to come
 * later to hide the top of the neck, and the collar covers its lower end.
 */
export function court(rank: Court, suit: Suit): Drawing {
  const { collar, behind, face, headdress } = COURTS[rank];
  return (
    circle(AXIS, 196, 84, HALO) +
    behind(suit) +
    robe(suit.colour) +
    rect(125, 222, 38, 52, 17, suit.shade) +
    collar(suit) +
    rect(104, 142, 80, 102, 40, suit.skin) +
    face(suit) +
    headdress(suit)
  );
}
