import { type Drawing, line, place, shape } from './draw';
import { INK, LAMP, PAPER, RED } from './palette';

export interface Suit {
  /** The outline in a box of 100 units, and the seam sewn inside it. */
  outline: string;
  seam: string;
  colour: string;
  /** What the court family of this suit looks like. */
  skin: string;
  shade: string;
  second: string;
}

export const SUITS = {
  hearts: {
    outline: 'M50 92 L11 50 A24.5 24.5 0 0 1 50 20 A24.5 24.5 0 0 1 89 50Z',
    seam: 'M50 80.5 L16.8 44.5 A16.6 16.6 0 0 1 46 27 L50 31.5 L54 27 A16.6 16.6 0 0 1 83.2 44.5Z',
    colour: RED,
    skin: '#8B4A2B',
    shade: '#6F3820',
    second: LAMP,
  },
  diamonds: {
    outline: 'M50 5 Q62 32 86 50 Q62 68 50 95 Q38 68 14 50 Q38 32 50 5Z',
    seam: 'M50 21 Q60 39 75.5 50 Q60 61 50 79 Q40 61 24.5 50 Q40 39 50 21Z',
    colour: RED,
    skin: '#C88B5A',
    shade: '#A86E42',
    second: '#5B8DEF',
  },
  spades: {
    outline: 'M50 6 L87 46 A22.5 22.5 0 0 1 57 73 Q58 86 68 94 L32 94 Q42 86 43 73 A22.5 22.5 0 0 1 13 46Z',
    seam: 'M50 17.5 L81 51 A14.6 14.6 0 0 1 58 66 L50 60 L42 66 A14.6 14.6 0 0 1 19 51Z',
    colour: INK,
    skin: '#E3B188',
    shade: '#C59069',
    second: LAMP,
  },
  clubs: {
    outline:
      'M50 6 A21 21 0 0 1 67.5 38.5 A21.5 21.5 0 1 1 57 71 Q58 86 68 94 L32 94 Q42 86 43 71 A21.5 21.5 0 1 1 32.5 38.5 A21 21 0 0 1 50 6Z',
    seam: 'M50 14 A13 13 0 0 1 60 35.5 L57 41 L64 43 A13.4 13.4 0 1 1 59.5 62 L50 57 L40.5 62 A13.4 13.4 0 1 1 36 43 L43 41 L40 35.5 A13 13 0 0 1 50 14Z',
    colour: INK,
    skin: '#5A3322',
    shade: '#432417',
    second: '#4FB286',
  },
} satisfies Record<string, Suit>;

export type SuitName = keyof typeof SUITS;

/** The suit centred on a point, its box as wide as asked. */
export const suitAt = (suit: Suit, x: number, y: number, width: number, colour = suit.colour): Drawing =>
  place(x - width / 2, y - width / 2, width / 100, shape(suit.outline, colour));

export const sewnSuitAt = (suit: Suit, x: number, y: number, width: number, turn = 0): Drawing =>
  place(
    x,
    y,
    width / 100,
    place(-50, -50, 1, shape(suit.outline, suit.colour) + line(suit.seam, PAPER, 2.5, '5.2 4.6')),
    turn,
  );
