import { middleOf, type Rectangle } from './boxes';
import { type FlatPiles, flatPiles, type PileNeeds } from './flat-piles';
import { gameLabelMetrics, LEAST_WITH_PORTRAIT } from './layout';
import { type Area, type Size, seatsAround, seatsAtEdges } from './seats';

/**
 * How big the piles become, as a share of their wanted width, when others give way to them: first names and captions,
 * then the seats, then all but the beginning of a name. So they don't get smaller while the table grows.
 */
const ENOUGH = 0.85;
const READABLE = 0.73;
const LEAST = 0.5;
/** The dots of whoever thinks stand out above the label, most of all above one that is a single line. */
const ABOVE_LABEL = { line: 9, portrait: 5 };
/** Shares of their width that names round the table may keep. */
const AROUND = [1, 0.82, 0.66];
/** Labels at the edges of the table: with their portraits, then names of five letters that are whole, then of three. */
const AT_EDGES = [
  { widest: 124, isTight: false, share: ENOUGH },
  { widest: 82, isTight: true, share: ENOUGH },
  { widest: 60, isTight: true, share: READABLE },
];
/** A name that is too long for its label goes on in smaller letters, and makes it higher by this. */
const SECOND_LINE = 11;
/** A label reaches out from under its portrait. */
const BESIDE_PORTRAIT = 28;

/** The table area before anything stands in its place; all sizes in pixels. */
export interface Table extends Area {
  pileNeeds: PileNeeds;
  /** Clockwise from the local player, with the sizes that they would like to have. */
  labels: readonly Size[];
  /** So many players that a label is a single line. */
  isCrowd: boolean;
  /** Width of the portrait in it. */
  portrait: number;
}

interface Seating {
  seats: Rectangle[];
  /** Without portraits. */
  isTight: boolean;
}

export interface Arrangement extends Seating {
  fontSize: number;
  /** No name may be wider, however much room there is. */
  widest: number;
  piles: FlatPiles;
}

/** How high a label is with this width. Among many players it is a single line in any case. */
export const heightAt = (width: number, label: Size, isCrowd: boolean): number =>
  label.height + (!isCrowd && width < label.width ? SECOND_LINE : 0);

/** Where everybody sits, and where both piles lie: big enough to be read wherever there is any room for that. */
export function arrange(table: Table): Arrangement {
  const { rim, roomTop: top, width, height, labels, isCrowd, pileNeeds } = table;
  const { labelWidth: widest, fontSize } = gameLabelMetrics(labels.length, width, height);
  const room = { left: 0, right: width, top, bottom: top + height };
  const above = ABOVE_LABEL[isCrowd ? 'line' : 'portrait'];
  let best: Arrangement | undefined;
  let found = 0;
  for (const { share, ...seating } of seatings(table, widest)) {
    const wanted = Math.floor(pileNeeds.width * share);
    if (found >= wanted) continue;
    const covered = seating.seats.map((seat) => ({ ...seat, top: seat.top - above }));
    const piles = flatPiles({ ...pileNeeds, width: wanted }, middleOf(rim), room, covered);
    // Cards that had to leave the table are worth less.
    const value = piles.isFree ? Math.max(1, piles.width - Math.max(0, rim.top - piles.boxes[0]!.top)) : 0;
    if (best && found && value <= found) continue;
    best = { ...seating, fontSize, widest, piles };
    found = value;
  }
  return best!;
}

/** Ways to sit, the best first, and how big the piles may then be. */
function* seatings(table: Table, labelWidth: number): Generator<Seating & { share: number }> {
  const { labels, isCrowd, portrait } = table;
  const sizesOf = (widest: number, isTight: boolean) =>
    labels.map(({ width, height }) => ({
      width: Math.min(width - (isTight ? portrait : 0), widest),
      height,
    }));

  for (const name of AROUND) {
    const widest = Math.floor(labelWidth * name);
    const isTight = isCrowd && widest < LEAST_WITH_PORTRAIT;
    const sizes = sizesOf(widest, isTight).map(({ width }, index) => ({
      width,
      height: heightAt(width, labels[index]!, isCrowd),
    }));
    const { seats, hasMoved } = seatsAround(table, sizes);
    // Among a few it is seen at once who has left his place.
    if (hasMoved && !isCrowd) continue;
    yield { seats, isTight, share: name < 1 || hasMoved ? ENOUGH : 1 };
  }

  const evenly = labels.map((_, index) => index + 1).filter((inRows) => (labels.length - inRows) % 2 === 0);
  let last: Rectangle[] = [];
  for (const { widest, share, ...form } of isCrowd ? AT_EDGES : AT_EDGES.slice(0, 1)) {
    const sizes = sizesOf(isCrowd ? widest : portrait + BESIDE_PORTRAIT, form.isTight);
    for (const inRows of [0, ...evenly]) {
      const placed = seatsAtEdges(table, sizes, inRows);
      if (placed?.isFree) yield { ...form, seats: placed.seats, share };
      last = placed?.seats ?? last;
    }
  }
  // Where there is no room for so many, their labels lie a little over each other.
  yield { seats: last, isTight: isCrowd, share: LEAST };
}
