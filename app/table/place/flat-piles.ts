import { overlaps, type Point, type Rectangle } from './boxes';

/** The longest texts under the piles, in pixels: so no card moves the piles. */
export interface Captions {
  height: number;
  bank: number;
  top: number;
  /** They reach outwards from the middle, so that the piles can lie closer together. */
  isOutward?: boolean;
}

export interface PileNeeds {
  width: number;
  gap: number;
  /** By name, the best first. They give way before the cards do. */
  captions: Record<string, Captions>;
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
  captions: string;
  /** What both cards and their captions cover, with some air around them. */
  boxes: Rectangle[];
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
/** Better captions are worth moving the piles as far as this. */
const WORSE_CAPTION = 20;
const FURTHEST = { x: 32, y: 96 };

const steps = (furthest: number) =>
  Array.from({ length: (2 * furthest) / STEP + 1 }, (_, index) => index * STEP - furthest);

/** Ways to move the piles off the middle of the table, the shortest first. */
const SHIFTS = steps(FURTHEST.y)
  .flatMap((y) => steps(FURTHEST.x).map((x) => ({ x, y })))
  .sort((a, b) => Math.hypot(a.x, a.y) - Math.hypot(b.x, b.y));

/** The biggest piles side by side that cover no seat and no rim, as near to the middle as they can be. */
export function flatPiles(
  { width: wanted, gap, captions }: PileNeeds,
  middle: Point,
  room: Rectangle,
  seats: readonly Rectangle[],
  felt?: Felt,
): FlatPiles {
  const at = (shift: Point, width: number, name: string) => ({
    ...pilesAt({ x: middle.x + shift.x, y: middle.y + shift.y }, width, gap, captions[name]!),
    captions: name,
  });
  const isFree = (shift: Point, width: number, name: string) => {
    const piles = at(shift, width, name);
    if (felt && !liesOn(felt, piles)) return false;
    return piles.boxes.every((box) => isIn(room, box) && !seats.some((seat) => overlaps(box, seat)));
  };
  const least = Math.ceil(wanted * LEAST);
  const names = Object.keys(captions);
  // What holds big piles holds smaller ones too, so each place is asked only whether it can do better.
  let width = least - 1;
  for (const name of names)
    for (const shift of SHIFTS) while (width < wanted && isFree(shift, width + 1, name)) width++;
  if (width < least) return { ...at({ x: 0, y: 0 }, least, names[0]!), isFree: false };
  const places = names.flatMap((name, index) => {
    const shift = SHIFTS.find((shift) => isFree(shift, width, name));
    return shift ? [{ name, shift, cost: Math.hypot(shift.x, shift.y) + index * WORSE_CAPTION }] : [];
  });
  const { name, shift } = places.sort((a, b) => a.cost - b.cost)[0]!;
  return { ...at(shift, width, name), isFree: true };
}

function pilesAt({ x, y }: Point, width: number, gap: number, captions: Captions) {
  const { height, isOutward } = captions;
  const apart = Math.max(width + gap, isOutward ? 0 : (captions.bank + captions.top) / 2 + BETWEEN_CAPTIONS);
  const whole = TALL * width + height;
  const card = y - whole / 2 + (TALL * width) / 2;
  const bottom = y + whole / 2;
  const [bank, top] = [
    { x: x - apart / 2, y: card },
    { x: x + apart / 2, y: card },
  ];
  const text = ({ x }: Point, length: number, outwards: number) =>
    around(
      { x: isOutward ? x + (outwards * (length - width)) / 2 : x, y: bottom - height / 2 },
      length,
      height,
      AROUND_CAPTION,
    );
  const boxes = [
    around(bank, width, TALL * width, AROUND_CARD),
    around(top, width, TALL * width, AROUND_CARD),
    text(bank, captions.bank, -1),
    text(top, captions.top, 1),
  ];
  return { width, bank, top, bottom, boxes };
}

/** Where the sign of a suit hangs out of the top card; `.asked-suit` in the style sheet has the same measures. */
export function askedSuitBox({ width, top }: Pick<FlatPiles, 'width' | 'top'>): Rectangle {
  const size = Math.min(80, 0.87 * width);
  const left = top.x + width / 2 - 0.47 * size;
  const bottom = top.y - (TALL * width) / 2 + 0.29 * size;
  return { left, right: left + size, top: bottom - 0.94 * size, bottom };
}

const around = ({ x, y }: Point, width: number, height: number, margin: number): Rectangle => ({
  left: x - width / 2 - margin,
  right: x + width / 2 + margin,
  top: y - height / 2 - margin,
  bottom: y + height / 2 + margin,
});

/** Whether the outer corners of both cards are on the felt; the rest of them is then too. */
function liesOn(
  { x, y, halfWidth, halfHeight }: Felt,
  { width, bank, top }: Pick<FlatPiles, 'width' | 'bank' | 'top'>,
): boolean {
  const isOn = (cornerX: number, cornerY: number) =>
    Math.hypot((cornerX - x) / halfWidth, (cornerY - y) / halfHeight) <= 1;
  return [-0.5, 0.5].every(
    (end) =>
      isOn(bank.x - width / 2, bank.y + end * TALL * width) &&
      isOn(top.x + width / 2, top.y + end * TALL * width),
  );
}

const isIn = (room: Rectangle, { left, right, top, bottom }: Rectangle) =>
  left >= room.left && right <= room.right && top >= room.top && bottom <= room.bottom;
