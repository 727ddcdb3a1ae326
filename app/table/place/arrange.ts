import { middleOf, type Rectangle } from './boxes';
import { type FlatPiles, flatPiles, type PileNeeds } from './flat-piles';
import { gameLabelLayout, gameLabelMetrics, NAME_SHARES, WITHOUT_PORTRAIT } from './layout';

/**
 * Piles of this share of their wanted width are big enough to leave the names as they are, and the seats all round the
 * table. What gives way makes the piles no bigger than that: so they don't get smaller while the table grows.
 */
const ENOUGH = 0.85;
/** The dots of whoever thinks stand out above the label, most of all above one that is a single line. */
const ABOVE_LABEL = { line: 9, portrait: 5 };
/** At the sides a label stands beside the rim where there is room; above and below it lies on it. */
const BESIDE_RIM = 14;
const ON_RIM = 10;
/** A label that stands this far aside from its seat has left it. */
const FAR = 40;
const EDGE = 5;
const GAP = 3;

interface Size {
  width: number;
  height: number;
}

/** The table area before anything stands in its place; all sizes in pixels. */
export interface Table extends Size {
  rim: Rectangle;
  pileNeeds: PileNeeds;
  /** A line may be left free above the labels. */
  roomTop: number;
  /** Clockwise from the local player, with the sizes that they would like to have. */
  labels: readonly Size[];
  /** So many players that a label is a single line. */
  isCrowd: boolean;
  /** Width of the portrait in it. */
  portrait: number;
}

export interface Arrangement {
  fontSize: number;
  isTight: boolean;
  /** No name may be wider, however much room there is. */
  widest: number;
  seats: Rectangle[];
  piles: FlatPiles;
}

/** Where everybody sits, and where both piles lie: big enough to be read wherever there is any room for that. */
export function arrange(table: Table): Arrangement {
  const { width } = table.pileNeeds;
  const around = roomiest(table, seatsAround, width);
  if (sizeOfPiles(around) >= Math.floor(width * ENOUGH)) return around;
  const atEnds = roomiest(table, seatsAtEnds, width * ENOUGH);
  return sizeOfPiles(atEnds) > sizeOfPiles(around) ? atEnds : around;
}

const sizeOfPiles = ({ piles }: Arrangement) => (piles.isFree ? piles.width : 0);

/** The biggest piles up to this width, and the names as wide as they can be beside them. */
function roomiest(table: Table, seating: Seating, width: number): Arrangement {
  const enough = Math.min(width, table.pileNeeds.width * ENOUGH);
  let best = seat(table, seating, 1, width);
  for (const share of NAME_SHARES.slice(1)) {
    if (sizeOfPiles(best) >= Math.floor(enough)) break;
    const next = seat(table, seating, share, enough);
    if (!sizeOfPiles(best) || sizeOfPiles(next) > sizeOfPiles(best)) best = next;
  }
  return best;
}

/** Names of at most this share of their width, and piles of at most this width. */
function seat(table: Table, seating: Seating, share: number, pileWidth: number): Arrangement {
  const { rim, roomTop: top, width, height, labels, portrait, isCrowd, pileNeeds } = table;
  const { labelWidth, fontSize } = gameLabelMetrics(labels.length, width, height);
  const isTight = share < WITHOUT_PORTRAIT && isCrowd;
  const sizes = labels.map((label) => ({
    width: Math.min(label.width - (isTight ? portrait : 0), Math.floor(labelWidth * share)),
    height: label.height,
  }));
  const { seats, hasMoved } = seating(table, sizes);
  const room = { left: 0, right: width, top, bottom: top + height };
  const above = ABOVE_LABEL[isCrowd ? 'line' : 'portrait'];
  const covered = seats.map((seat) => ({ ...seat, top: seat.top - above }));
  const widest = hasMoved ? Math.min(pileWidth, pileNeeds.width * ENOUGH) : pileWidth;
  const piles = flatPiles({ ...pileNeeds, width: Math.floor(widest) }, middleOf(rim), room, covered);
  return { fontSize, isTight, widest: labelWidth, seats, piles };
}

/** `hasMoved` says that somebody doesn't sit where the players of a big table do. */
type Seating = (table: Table, sizes: readonly Size[]) => { seats: Rectangle[]; hasMoved: boolean };

const boxAt = (left: number, top: number, { width, height }: Size): Rectangle => ({
  left,
  right: left + width,
  top,
  bottom: top + height,
});

/** Clockwise round the table, the local player at the bottom. */
const seatsAround: Seating = ({ rim, roomTop: top, width, height }, sizes) => {
  const middle = middleOf(rim);
  const positions = sizes.map((size, seatIndex) => {
    const angle = (seatIndex / sizes.length) * 2 * Math.PI;
    const reachX = Math.min((rim.right - rim.left + size.width) / 2 + BESIDE_RIM, (width - size.width) / 2);
    const reachY = Math.min((rim.bottom - rim.top) / 2 + ON_RIM, (height - size.height) / 2);
    return {
      playerId: String(seatIndex),
      seatIndex,
      x: (middle.x - reachX * Math.sin(angle)) / width,
      y: (middle.y - top + reachY * Math.cos(angle) + size.height / 2) / height,
    };
  });
  const measured = sizes.map((size, index) => ({ ...size, playerId: String(index) }));
  const center = { x: middle.x, y: middle.y - top };
  const labels = gameLabelLayout(positions, width, height, measured, { center });
  const seats: Rectangle[] = [];
  for (const label of labels) seats[label.seatIndex] = boxAt(label.x, label.y + top, label);
  const hasMoved = labels.some(({ x, width, anchorX }) => Math.abs(x + width / 2 - anchorX) > FAR);
  return { seats, hasMoved };
};

/** A low table has its room at both ends: clockwise too, from the local player at the lower left. */
const seatsAtEnds: Seating = (table, sizes) => {
  const atLeft = Math.ceil(sizes.length / 2);
  const tallest = Math.max(...sizes.map(({ height }) => height));
  if (atLeft * (tallest + GAP) > table.height) return seatsAround(table, sizes);
  const seats = sizes.map((size, index) => {
    const isLeft = index < atLeft;
    const row = isLeft ? atLeft - 1 - index : index - atLeft;
    const place = table.height / (isLeft ? atLeft : sizes.length - atLeft);
    const middle = table.roomTop + (row + 0.5) * place;
    return boxAt(isLeft ? EDGE : table.width - EDGE - size.width, middle - size.height / 2, size);
  });
  return { seats, hasMoved: true };
};
