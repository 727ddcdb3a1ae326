/*
 * Assembles the playing cards from a large middle drawing and a corner index. A suit card gets a
 * court or a single sewn suit, and a joker gets its figure and a star. FACES puts these on a paper
 * ground, while CARD_FIGURES reuses the same courts and jokers without ground or corner.
 */
import { court, isCourt, robe } from './courts';
import { circle, type Drawing, mirrored, picture, place, rect, shape, star, times, within } from './draw';
import { word } from './letters';
import { DARK, HALO, INK, LAMP, PAPER, RED } from './palette';
import { SUITS, type Suit, type SuitName, sewnSuitAt, suitAt } from './suits';

/**
 * The drawings use fixed coordinates made for this size; a robe, for instance, ends at y = 350.
 * Changing just these two numbers crops or extends the sheet and does not scale what is on it.
 */
export const CARD_WIDTH = 250;
export const CARD_HEIGHT = 350;

const RANKS = ['A', '2', '3', '4', '5', '6', '7', '8', '9', '10', 'J', 'Q', 'K'];

/** Keeps the index readable where a court reaches behind it. */
const OUTLINE = 13;

function index(rank: string, suit: Suit): Drawing {
  const letters = word(rank, 118);
  const squeeze = rank === '10' ? ' scale(.78 1)' : '';
  // The suit is scaled by 0.54 and its edge shrinks with it, so the width is divided by 0.54
  // first: 13 becomes about 24 and shows as 13 again, like the edge of the letters.
  const drawn = (colour: string, edge: number): Drawing =>
    `<g transform="translate(${rank === '10' ? 53 : 50} 98)${squeeze}">${shape(letters, colour, edge)}</g>` +
    place(23, 117, 0.54, shape(suit.outline, colour, edge / 0.54));
  // The paper-coloured copy goes underneath and sticks out by half its edge, 6.5, around the
  // coloured one.
  return drawn(PAPER, OUTLINE) + drawn(suit.colour, 0);
}

function middle(rank: string, suit: Suit): Drawing {
  if (isCourt(rank)) return court(rank, suit);
  return rank === 'A' ? sewnSuitAt(suit, 140, 222, 212) : sewnSuitAt(suit, 158, 236, 164);
}

interface Joker {
  colour: string;
  farHorn: string;
  farCheek: string;
  /**
   * The first bell hangs at the left, x = 68, and the second at the right, x = 220.
   */
  bells: [SuitName, SuitName];
}

const JOKERS: Record<string, Joker> = {
  'joker-red': { colour: RED, farHorn: '#9E2214', farCheek: '#F08A6E', bells: ['hearts', 'diamonds'] },
  'joker-black': { colour: INK, farHorn: '#33437F', farCheek: '#8FA6E8', bells: ['spades', 'clubs'] },
};

/**
 * The left horn in card coordinates. joker flips it with x to 288 - x, so the edge at 144 stays in
 * place and the tip at 66 lands on 222.
 */
const HORN = 'M144 142 C132 104 88 96 66 146 C84 146 92 168 94 206 Q122 186 144 190Z';

const joker = ({ colour, farHorn, farCheek, bells }: Joker): Drawing =>
  circle(144, 212, 84, HALO) +
  robe(colour, 18) +
  times(5, (tip) => {
    // The tips are centred on 88, 116, 144, 172 and 200. Each is 32 wide at a spacing of 28, so
    // neighbours overlap by 4 and leave no gap.
    const x = 88 + tip * 28;
    return shape(`M${x - 16} 283 H${x + 16} L${x} 320Z`, tip % 2 ? LAMP : PAPER, 4);
  }) +
  within(
    rect(100, 166, 88, 118, 44, '#000'),
    rect(100, 166, 44.5, 118, 0, LAMP) + rect(144, 166, 44, 118, 0, farCheek),
  ) +
  mirrored(144, circle(126, 222, 7, DARK)) +
  shape('M123 246 H165 C162 262 154 270 144 270 C134 270 126 262 123 246Z', DARK, 3) +
  shape(HORN, colour) +
  place(288, 0, 1, `<g transform="scale(-1 1)">${shape(HORN, farHorn)}</g>`) +
  mirrored(144, circle(68, 164, 24, LAMP)) +
  suitAt(SUITS[bells[0]], 68, 164, 31) +
  suitAt(SUITS[bells[1]], 220, 164, 31);

const face = (drawing: Drawing): Drawing =>
  picture(CARD_WIDTH, CARD_HEIGHT, rect(0, 0, CARD_WIDTH, CARD_HEIGHT, 0, PAPER) + drawing);

/** The 54 card faces by name. They fill their whole rectangle: the page rounds the corners. */
export const FACES: Record<string, Drawing> = {
  ...Object.fromEntries(
    Object.entries(SUITS).flatMap(([name, suit]) =>
      RANKS.map((rank) => [`${name}-${rank}`, face(middle(rank, suit) + index(rank, suit))]),
    ),
  ),
  ...Object.fromEntries(
    Object.entries(JOKERS).map(([name, looks]) => [
      name,
      face(joker(looks) + star(50, 58, 36, looks.colour, 6)),
    ]),
  ),
};

/** A court with its French letter, for pages that write these in words and corners. */
export const frenchCourt = (rank: 'J' | 'Q' | 'K', suit: Suit): Drawing =>
  face(middle(rank, suit) + index({ J: 'V', Q: 'D', K: 'R' }[rank], suit));

const figure = (drawing: Drawing): Drawing => picture(CARD_WIDTH, CARD_HEIGHT, drawing);

/** Courts and jokers without ground and corner, for cards that are lettered by the page. */
export const CARD_FIGURES: Record<string, Drawing> = {
  ...Object.fromEntries(
    Object.entries(SUITS).flatMap(([name, suit]) =>
      RANKS.filter(isCourt).map((rank) => [`${name}-${rank}`, figure(court(rank, suit))]),
    ),
  ),
  ...Object.fromEntries(Object.entries(JOKERS).map(([name, looks]) => [name, figure(joker(looks))])),
};
