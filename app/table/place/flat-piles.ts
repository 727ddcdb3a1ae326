import { overlaps, type Point, type Rectangle } from './boxes';

/** What both piles need, in pixels. The captions are the longest there are, so that no card moves the piles. */
export interface PileNeeds {
  width: number;
  gap: number;
  /** Height of what stands under a pile. */
  caption: number;
  bankCaption: number;
  topCaption: number;
  /** The captions reach outwards from the middle, so that the piles can lie closer together. */
  isOutward?: boolean;
}

/** The playing surface as one sees it from above: half its width and half its height around its middle. */
export interface Felt extends Point {
  halfWidth: number;
  halfHeight: number;
}

export interface FlatPiles {
  width: number;
  /** The middles of the two cards. */
  bank: Point;
  top: Point;
  /** Lower end of the captions. */
  bottom: number;
  isFree: boolean;
}

const TALL = 1.4;
/** Of the wanted width. */
const LEAST = 0.5;
/** The ring of the bank, and the tilt of the top card. */
const AROUND_CARD = 9;
const AROUND_CAPTION = 3;
const BETWEEN_CAPTIONS = 6;
const STEP = 8;
const FURTHEST = { x: 32, y: 96 };

const steps = (furthest: number) =>
  Array.from({ length: (2 * furthest) / STEP + 1 }, (_, index) => index * STEP - furthest);

/** Ways to move the piles off the middle of the table, the shortest first. */
const SHIFTS = steps(FURTHEST.y)
  .flatMap((y) => steps(FURTHEST.x).map((x) => ({ x, y })))
  .sort((a, b) => Math.hypot(a.x, a.y) - Math.hypot(b.x, b.y));

/** The biggest piles side by side that cover no seat and no rim, as near to the middle as they can be. */
export function flatPiles(
  needs: PileNeeds,
  middle: Point,
  room: Rectangle,
  seats: readonly Rectangle[],
  felt?: Felt,
): FlatPiles {
  const at = (shift: Point, width: number) =>
    pilesAt({ x: middle.x + shift.x, y: middle.y + shift.y }, { ...needs, width });
  const isFree = (shift: Point, width: number) => {
    const piles = at(shift, width);
    if (felt && !liesOn(felt, piles)) return false;
    return boxesOf(piles, needs).every(
      (box) => isIn(room, box) && !seats.some((seat) => overlaps(box, seat)),
    );
  };
  const least = Math.ceil(needs.width * LEAST);
  // What holds big piles holds smaller ones too, so each place is asked only whether it can do better.
  let width = least - 1;
  for (const shift of SHIFTS) while (width + 1 <= needs.width && isFree(shift, width + 1)) width++;
  if (width < least) return at({ x: 0, y: 0 }, least);
  return { ...at(SHIFTS.find((shift) => isFree(shift, width))!, width), isFree: true };
}

function pilesAt({ x, y }: Point, needs: PileNeeds): FlatPiles {
  const { width, gap, caption, bankCaption, topCaption, isOutward } = needs;
  const apart = Math.max(width + gap, isOutward ? 0 : (bankCaption + topCaption) / 2 + BETWEEN_CAPTIONS);
  const height = TALL * width + caption;
  const card = y - height / 2 + (TALL * width) / 2;
  return {
    width,
    bank: { x: x - apart / 2, y: card },
    top: { x: x + apart / 2, y: card },
    bottom: y + height / 2,
    isFree: false,
  };
}

const around = ({ x, y }: Point, width: number, height: number, margin: number): Rectangle => ({
  left: x - width / 2 - margin,
  right: x + width / 2 + margin,
  top: y - height / 2 - margin,
  bottom: y + height / 2 + margin,
});

/** Whether the outer corners of both cards are on the felt; the rest of them is then too. */
function liesOn({ x, y, halfWidth, halfHeight }: Felt, { width, bank, top }: FlatPiles): boolean {
  const isOn = (cornerX: number, cornerY: number) =>
    Math.hypot((cornerX - x) / halfWidth, (cornerY - y) / halfHeight) <= 1;
  return [-0.5, 0.5].every(
    (end) =>
      isOn(bank.x - width / 2, bank.y + end * TALL * width) &&
      isOn(top.x + width / 2, top.y + end * TALL * width),
  );
}

/** What the piles and their captions cover, with some air around them. */
export function boxesOf(
  { width, bank, top, bottom }: FlatPiles,
  { caption, bankCaption, topCaption, isOutward }: PileNeeds,
) {
  const card = (middle: Point) => around(middle, width, TALL * width, AROUND_CARD);
  const text = ({ x }: Point, length: number) =>
    around({ x, y: bottom - caption / 2 }, length, caption, AROUND_CAPTION);
  const outwards = (length: number) => (isOutward ? (length - width) / 2 : 0);
  return [
    card(bank),
    card(top),
    text({ ...bank, x: bank.x - outwards(bankCaption) }, bankCaption),
    text({ ...top, x: top.x + outwards(topCaption) }, topCaption),
  ];
}

const isIn = (room: Rectangle, { left, right, top, bottom }: Rectangle) =>
  left >= room.left && right <= room.right && top >= room.top && bottom <= room.bottom;
