/*
 * Paints the front of a card on a 2D canvas, in the units of CARD, in one of two ways. drawFace
 * lays down the whole face from paper to index and puts the canvas state back when done. dressFace
 * paints nothing but a border and an emblem, so the face has to be on the canvas before it runs.
 * Both take the rank and family names that DECK pairs up, and both let the look decide lettering,
 * emblem and line colours.
 */
import type { Ink } from '../kit/canvas';
import { drawEmblem, lettering, readable } from './back';
import type { EmblemName } from './emblems';
import { EMBLEMS } from './emblems';
import { CARD } from './grounds';
import type { CardLook } from './models';

/**
 * Outlines in a box of 100 by 100 around (50, 50), which is the frame place() sets up.
 */
const SUITS: Record<string, string> = {
  hearts: EMBLEMS.heart,
  spades: EMBLEMS.spade,
  diamonds: 'M50 5Q62 32 86 50Q62 68 50 95Q38 68 14 50Q38 32 50 5Z',
  clubs:
    'M50 6A21 21 0 0 1 67.5 38.5A21.5 21.5 0 1 1 57 71Q58 86 68 94L32 94Q42 86 43 71A21.5 21.5 0 1 1 32.5 38.5A21 21 0 0 1 50 6Z',
  jokers: 'M50 8 61 38 93 39 67 58 77 89 50 70 23 89 33 58 7 39 39 38Z',
};

interface Rank {
  index: string;
  /** The large figure; the suit itself when there is none. */
  figure?: EmblemName;
}

/**
 * Ranks missing here, such as '2' to '10', print their own name as index and have no figure. The
 * ace has none either, so it gets the large suit.
 */
const RANKS: Record<string, Rank> = {
  ace: { index: 'A' },
  jack: { index: 'J', figure: 'hat' },
  queen: { index: 'Q', figure: 'lily' },
  king: { index: 'K', figure: 'crown' },
  black_joker: { index: '★', figure: 'mask' },
  red_joker: { index: '★', figure: 'mask' },
  TINKA: { index: 'T', figure: 'sun' },
  AS: { index: 'A', figure: 'spade' },
  PLUS4: { index: '+4', figure: 'flame' },
  SEPT: { index: '7', figure: 'diamond' },
  INVERSION: { index: '⇄', figure: 'hourglass' },
  PASSE: { index: '»', figure: 'helmet' },
  ROI: { index: 'K', figure: 'dragon' },
};

const RED = new Set(['hearts', 'diamonds']);

/** A face engraved in the model's own colours and letters, in the units of a card. */
export function drawFace(ink: Ink, look: CardLook, rank: string, family: string) {
  const { index, figure } = RANKS[rank] ?? { index: rank };
  // The joker ranks decide their own colour, whatever family comes with them.
  const red = rank === 'red_joker' || (RED.has(family) && rank !== 'black_joker');
  const colour = red ? '#d2341f' : '#17204a';
  // An unknown family falls back to the spade, and to the dark colour as well.
  const suit = new Path2D(SUITS[rank.endsWith('joker') ? 'jokers' : family] ?? SUITS.spades);
  ink.save();
  ink.fillStyle = '#fff8e8';
  ink.fillRect(0, 0, CARD.width, CARD.height);
  ink.strokeStyle = readable(look, '#fff8e8');
  ink.lineWidth = 5;
  ink.strokeRect(11, 11, CARD.width - 22, CARD.height - 22);
  ink.lineWidth = 1.6;
  ink.strokeRect(17.5, 17.5, CARD.width - 35, CARD.height - 35);

  // Brings the point (50, 50) of a drawing to (x, y), with 100 of its units scaled to `size`. Line
  // widths scale too.
  const place = (x: number, y: number, size: number, draw: () => void) => {
    ink.save();
    ink.translate(x, y);
    ink.scale(size / 100, size / 100);
    ink.translate(-50, -50);
    draw();
    ink.restore();
  };
  ink.fillStyle = colour;
  if (figure) {
    ink.save();
    ink.translate(CARD.width / 2 + 8, CARD.height / 2 + 26);
    ink.fillStyle = '#fbe2a6';
    ink.beginPath();
    ink.arc(0, 0, 84, 0, 7);
    ink.fill();
    drawEmblem(ink, { ...look, emblem: figure }, 124, colour);
    ink.restore();
  } else {
    place(CARD.width / 2 + 10, CARD.height / 2 + 34, 150, () => {
      ink.fill(suit);
      // Shrinks around the middle of the suit, so that the dashed seam runs inside its edge.
      ink.translate(50, 50);
      ink.scale(0.74, 0.74);
      ink.translate(-50, -50);
      ink.strokeStyle = '#fff8e8';
      ink.lineWidth = 3;
      ink.setLineDash([6, 5.4]);
      ink.stroke(suit);
    });
  }
  ink.fillStyle = colour;
  ink.font = lettering(look, index.length > 1 ? 62 : 76);
  ink.textAlign = 'center';
  ink.textBaseline = 'alphabetic';
  ink.fillText(index, 56, 88);
  place(56, 116, 38, () => ink.fill(suit));
  ink.restore();
}

/**
 * What a deck adds to the application's own faces: its border, its emblem as a maker's mark, and on the aces, as on
 * every good pack, the emblem in the middle of the suit.
 */
export function dressFace(ink: Ink, look: CardLook, rank: string, family: string) {
  const { width, height } = CARD;
  // Strokes straddle their path: inset 4 at width 8 covers 0 to 8, and inset 9.5 at width 3 goes
  // on from 8 to 11 without a gap.
  const border = (inset: number, wide: number, colour: string) => {
    ink.strokeStyle = colour;
    ink.lineWidth = wide;
    ink.strokeRect(inset, inset, width - inset * 2, height - inset * 2);
  };
  border(4, 8, look.primary);
  border(9.5, 3, look.accent);
  ink.save();
  if (rank === 'ace') {
    ink.translate(140, family === 'spades' || family === 'clubs' ? 212 : 222);
    drawEmblem(ink, look, 82, readable(look, RED.has(family) ? '#d2341f' : '#17204a'));
  } else {
    ink.translate(width - 40, 42);
    drawEmblem(ink, look, 38, readable(look, '#fff8e8'));
  }
  ink.restore();
}

/** A pack's 54 cards in its own order. */
export const DECK: [rank: string, family: string][] = [
  ...['spades', 'hearts', 'clubs', 'diamonds'].flatMap((family) =>
    ['ace', '2', '3', '4', '5', '6', '7', '8', '9', '10', 'jack', 'queen', 'king'].map(
      (rank): [string, string] => [rank, family],
    ),
  ),
  ['black_joker', 'jokers'],
  ['red_joker', 'jokers'],
];
