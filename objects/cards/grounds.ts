/*
 * Sets the units of a card and holds the patterns that can cover its back. An entry of GROUNDS
 * gets the canvas and the look's colours, and paints across the full 250 by 350, often past the
 * edge so that no border shows. The entries count on the accent being set as fill and stroke
 * beforehand. Several leave alpha, colours or line width changed, so the caller has to save and
 * restore around them. The small helpers at the top carry the repeated work: lists of indices,
 * lines, circles, turns around the middle and the net of signs.
 */
import type { Ink } from '../kit/canvas';
import { SIGNS, type SignName } from './signs';

/** Cards are drawn in these units, whatever the size of their picture. */
export const CARD = { width: 250, height: 350 };

/** What the ground of a card is drawn with. */
export interface Threads {
  /** The field of the back, and of the box. */
  primary: string;
  /** The lines, the frame and the box's fittings. */
  accent: string;
  /** The field around the emblem. */
  paper: string;
  /**
   * The two signs take turns in the net like the colours of a chessboard.
   */
  signs: [SignName, SignName];
}

const [WIDTH, HEIGHT] = [CARD.width, CARD.height];
const [MIDDLE, CENTRE] = [WIDTH / 2, HEIGHT / 2];

const upTo = (count: number) => Array.from({ length: count }, (_, index) => index);

/**
 * Takes x and y in turn, so the count must be even. The first lineTo on an empty path acts as a
 * moveTo.
 */
const line = (ink: Ink, ...points: number[]) => {
  ink.beginPath();
  for (let at = 0; at < points.length; at += 2) ink.lineTo(points[at]!, points[at + 1]!);
  ink.stroke();
};

/**
 * Leaves the path for the caller to fill or stroke. An angle of 7 is more than a full turn (about
 * 6.28), which the canvas draws as a closed circle.
 */
const round = (ink: Ink, x: number, y: number, radius: number) => {
  ink.beginPath();
  ink.arc(x, y, radius, 0, 7);
};

/** Repeats a drawing around the middle of the card. */
function turned(ink: Ink, times: number, draw: (index: number) => void) {
  // Inside `draw`, (0, 0) is the middle of the card. Saving and restoring at every turn keeps the
  // rotations, and whatever colours or alpha `draw` sets, from piling up.
  for (const index of upTo(times)) {
    ink.save();
    ink.translate(MIDDLE, CENTRE);
    ink.rotate((index / times) * Math.PI * 2);
    draw(index);
    ink.restore();
  }
}

/** Small signs in a net; the middle is left free for the emblem. */
function woven(ink: Ink, { signs }: Threads, boxed = false) {
  const paths = signs.map((name) => new Path2D(SIGNS[name]));
  for (let column = -2; column <= 2; column++)
    for (let row = -3; row <= 3; row++) {
      // Leaves out the middle three by three, so 26 of the 35 places are filled.
      if (Math.abs(column) < 2 && Math.abs(row) < 2) continue;
      ink.save();
      ink.translate(MIDDLE + column * 43, CENTRE + row * 46);
      // Drawn before the scaling, hence in card units: 39 by 42 in a net of 43 by 46 leaves 4
      // between drawers.
      if (boxed) ink.strokeRect(-19.5, -21, 39, 42);
      ink.scale(0.8, 0.8);
      // Signs are drawn in a box of 50, so this centres them on their place in the net.
      ink.translate(-25, -25);
      ink.lineWidth = 3.4;
      // The absolute value matters: in JavaScript -5 % 2 is -1, which is no index.
      ink.stroke(paths[Math.abs(column + row) % 2]!);
      ink.restore();
    }
}

/**
 * What covers the field of a back. All are drawn with the accent as ink, at full strength for lines and faintly for what
 * is filled.
 */
export const GROUNDS = {
  plain: () => {},
  woven: (ink, look) => woven(ink, look),
  /** Each sign in a drawer of its own. */
  drawers: (ink, look) => woven(ink, look, true),
  stripes(ink) {
    ink.globalAlpha = 0.9;
    for (const row of upTo(12)) ink.fillRect(0, 14 + row * 28, WIDTH, 11);
  },
  pins(ink) {
    ink.globalAlpha = 0.45;
    ink.lineWidth = 1.6;
    for (const at of upTo(50)) line(ink, at * 12 - 350, HEIGHT, at * 12, 0);
  },
  rays(ink) {
    ink.globalAlpha = 0.32;
    // The wedges are about 11 degrees wide and 22.5 apart, so light and gap look equal. Their
    // length of 225 passes the corners, which lie about 215 from the middle.
    turned(ink, 16, () => {
      ink.beginPath();
      ink.moveTo(0, 0);
      ink.lineTo(-22, -225);
      ink.lineTo(22, -225);
      ink.fill();
    });
  },
  checks(ink) {
    ink.globalAlpha = 0.3;
    for (const column of upTo(7))
      for (const row of upTo(9)) {
        // Diamonds 44 across on a pitch of 44 touch at their tips, and the gaps form diamonds of
        // the same size.
        const [x, y] = [MIDDLE + (column - 3) * 44, CENTRE + (row - 4) * 44];
        ink.beginPath();
        ink.moveTo(x, y - 22);
        ink.lineTo(x + 22, y);
        ink.lineTo(x, y + 22);
        ink.lineTo(x - 22, y);
        ink.fill();
      }
  },
  scales(ink, { primary }) {
    for (const row of upTo(18))
      for (const column of upTo(8)) {
        // Odd rows move half a scale to the left. Rows must run from top to bottom, as each one
        // covers the lower half of the one above it.
        const [x, y] = [column * 42 - (row % 2) * 21 - 20, row * 21];
        for (const [radius, filled] of [
          [21, false],
          [14, false],
          [7, true],
        ] as const) {
          round(ink, x, y, radius);
          ink.fillStyle = primary;
          ink.fill();
          ink.lineWidth = 2;
          ink.stroke();
          // Reads the accent back from the stroke, since the fill was just changed to the primary
          // colour.
          if (filled) ink.fillStyle = ink.strokeStyle;
          if (filled) ink.fill();
        }
      }
  },
  /** Sand raked around a stone. */
  ripples(ink) {
    ink.lineWidth = 3;
    for (const index of upTo(18)) {
      ink.beginPath();
      ink.ellipse(MIDDLE, CENTRE, 62 + index * 12, 76 + index * 12, 0, 0, 7);
      ink.stroke();
    }
  },
  waves(ink) {
    ink.lineWidth = 3;
    for (const row of upTo(18)) {
      const y = row * 21;
      ink.beginPath();
      ink.moveTo(-20, y);
      for (const step of upTo(7))
        ink.quadraticCurveTo(step * 42 - 9, y + (step % 2 ? 15 : -15), step * 42 + 12, y);
      ink.stroke();
    }
  },
  /** A sliced sun over a road that runs to the horizon. */
  horizon(ink, { paper, primary }) {
    ink.fillStyle = paper;
    round(ink, MIDDLE, 148, 84);
    ink.fill();
    ink.fillStyle = primary;
    // Bars in the colour of the field cut the sun into slices. They thicken from 2.5 to 13.3 on
    // the way down.
    for (const row of upTo(7)) ink.fillRect(0, 120 + row * 15, WIDTH, 2.5 + row * 1.8);
    ink.fillRect(0, 205, WIDTH, HEIGHT);
    ink.lineWidth = 2.4;
    for (const column of upTo(15))
      line(ink, MIDDLE + (column - 7) * 14, 205, MIDDLE + (column - 7) * 62, HEIGHT);
    // The power spaces the lines like a floor in perspective: they fall at about 205, 210 and 222,
    // and the last at 353, just past the bottom edge.
    for (const row of upTo(8)) line(ink, 0, 205 + row ** 1.7 * 5.4, WIDTH, 205 + row ** 1.7 * 5.4);
  },
  /** Squares that seem to turn. */
  whirl(ink) {
    for (const index of upTo(13)) {
      const size = 300 - index * 23;
      ink.save();
      ink.translate(MIDDLE, CENTRE);
      ink.rotate(index * 0.11);
      // Scaled after the rotation, so the squares become rectangles that turn; the other way round
      // they would be skewed.
      ink.scale(1, 1.25);
      ink.lineWidth = 9.5;
      ink.strokeRect(-size / 2, -size / 2, size, size);
      ink.restore();
    }
  },
  bricks(ink) {
    ink.lineWidth = 2.6;
    for (const row of upTo(13)) {
      line(ink, 0, row * 28 + 8, WIDTH, row * 28 + 8);
      for (const column of upTo(5)) {
        const x = column * 62 + (row % 2) * 31;
        line(ink, x, row * 28 + 8, x, row * 28 + 36);
      }
    }
  },
  tweed(ink) {
    ink.globalAlpha = 0.5;
    ink.lineWidth = 3;
    for (const column of upTo(12))
      for (const row of upTo(50)) {
        // Neighbouring columns slant in opposite directions, which makes the herringbone.
        const [from, to] = column % 2 ? [0, 12] : [12, 0];
        line(ink, column * 22 - 6, row * 8 + from - 12, column * 22 + 16, row * 8 + to - 12);
      }
  },
  curtain(ink, { accent }) {
    for (const fold of upTo(9)) {
      const x = fold * 28;
      const light = ink.createLinearGradient(x, 0, x + 28, 0);
      light.addColorStop(0, '#0000');
      // The two digits appended for alpha need an accent written as # and six digits; addColorStop
      // throws on a colour it can't parse.
      light.addColorStop(0.35, `${accent}55`);
      light.addColorStop(0.6, '#0000');
      light.addColorStop(1, '#0008');
      ink.fillStyle = light;
      ink.fillRect(x, 0, 28, HEIGHT);
    }
  },
  carbon(ink) {
    ink.globalAlpha = 0.24;
    for (const row of upTo(36))
      for (const column of upTo(13)) ink.fillRect(column * 20 + ((row * 5) % 20) - 10, row * 10, 10, 9);
  },
  bamboo(ink) {
    for (const stalk of upTo(6)) {
      const x = 12 + stalk * 40;
      ink.globalAlpha = 0.22;
      ink.fillRect(x, 0, 26, HEIGHT);
      ink.globalAlpha = 0.9;
      ink.lineWidth = 3;
      for (const knot of upTo(5))
        line(ink, x - 2, knot * 84 + ((stalk * 37) % 80), x + 28, knot * 84 + ((stalk * 37) % 80));
    }
  },
  lattice(ink, look) {
    ink.lineWidth = 2.4;
    for (const at of upTo(14)) {
      line(ink, at * 50 - 350, 0, at * 50, 350);
      line(ink, at * 50 - 350, 350, at * 50, 0);
    }
    ink.lineWidth = 5;
    for (const column of upTo(6))
      for (const row of upTo(8)) {
        round(ink, column * 50, row * 50, 5);
        ink.fillStyle = (column + row) % 2 ? look.paper : look.accent;
        ink.fill();
      }
  },
  /** The faces of a cut stone. */
  facets(ink) {
    const rim = [
      [0, 0],
      [92, 0],
      [170, 0],
      [250, 0],
      [250, 130],
      [250, 240],
      [250, 350],
      [150, 350],
      [70, 350],
      [0, 350],
      [0, 210],
      [0, 100],
    ];
    const table = [
      [70, 96],
      [125, 70],
      [188, 110],
      [196, 190],
      [160, 262],
      [96, 280],
      [56, 214],
    ];
    const face = (index: number, ...points: (number[] | undefined)[]) => {
      // Steps of seven modulo ten keep neighbouring faces apart in strength: indices 0, 1 and 2
      // give 0.1, 0.485 and 0.32.
      ink.globalAlpha = 0.1 + ((index * 7) % 10) * 0.055;
      ink.beginPath();
      for (const point of points) ink.lineTo(point![0]!, point![1]!);
      ink.fill();
    };
    rim.forEach((corner, index) => {
      // Pairs a rim corner with the table corner at the same share of the way round, so both lists
      // must run in the same direction. Corner 5 of 12 gives floor(2.9), which is 2, and corner 6
      // gives 3; the second triangle then fills the wedge between those two.
      const near = table[Math.floor((index / rim.length) * table.length)];
      face(index, corner, rim[(index + 1) % rim.length], near);
      face(
        index + 4,
        rim[(index + 1) % rim.length],
        near,
        table[Math.floor(((index + 1) / rim.length) * table.length) % table.length],
      );
    });
    table.forEach((corner, index) => {
      face(index * 3 + 2, corner, table[(index + 1) % table.length], [MIDDLE, CENTRE]);
    });
  },
  orbits(ink) {
    ink.lineWidth = 2.6;
    turned(ink, 6, (index) => {
      ink.beginPath();
      ink.ellipse(0, 0, 58, 168, 0, 0, 7);
      ink.stroke();
      // A half turn maps the ellipse onto itself and the parity swaps the end, so the six turns
      // show three orbits with one dot each.
      round(ink, 0, index % 2 ? -168 : 168, 6.5);
      ink.fill();
    });
  },
  /** The face of a clock. */
  dial(ink) {
    ink.lineWidth = 2.4;
    for (const radius of [78, 106, 112]) {
      round(ink, MIDDLE, CENTRE, radius);
      ink.stroke();
    }
    turned(ink, 60, (index) => {
      ink.lineWidth = index % 5 ? 2 : 6;
      line(ink, 0, -84, 0, -101);
    });
    turned(ink, 24, () => {
      ink.lineWidth = 2.4;
      line(ink, 0, -118, 0, -260);
    });
  },
  /** Scores kept in chalk. */
  tally(ink) {
    ink.globalAlpha = 0.8;
    ink.lineWidth = 3.4;
    for (const row of upTo(6))
      for (const column of upTo(3)) {
        // Keeps the middle column clear between the top and bottom rows, where the emblem goes.
        if (column === 1 && row > 0 && row < 5) continue;
        const [x, y] = [26 + column * 74, 26 + row * 52];
        for (const stroke of upTo(4))
          line(ink, x + stroke * 12, y + ((stroke * 5) % 4), x + stroke * 12 - 2, y + 32);
        line(ink, x - 8, y + 26, x + 46, y + 6);
      }
  },
  blocks(ink, { paper }) {
    ink.fillRect(MIDDLE, 0, MIDDLE, CENTRE);
    ink.fillStyle = paper;
    ink.fillRect(0, CENTRE, MIDDLE, CENTRE);
  },
  /** A circle, a square and a triangle, each in its own colour. */
  shapes(ink, { paper, accent }) {
    round(ink, 92, 104, 74);
    ink.fill();
    ink.fillStyle = paper;
    ink.fillRect(118, 128, 104, 104);
    ink.fillStyle = '#c8452d';
    ink.beginPath();
    ink.moveTo(28, 318);
    ink.lineTo(112, 166);
    ink.lineTo(196, 318);
    ink.fill();
    ink.strokeStyle = accent;
    ink.lineWidth = 6;
    line(ink, 0, 268, WIDTH, 38);
  },
  /** Large leaves that lean in from the edge. */
  foliage(ink, { accent, primary }) {
    // The outer ring comes first, so that the inner leaves lie over it.
    for (const [ring, far, size] of [
      [0, 214, 1.25],
      [1, 168, 1],
    ] as const)
      turned(ink, 11 + ring * 2, (index) => {
        ink.translate(0, -far);
        ink.rotate(0.25 + (index % 3) * 0.12);
        ink.scale(size, size);
        ink.beginPath();
        ink.moveTo(0, 66);
        ink.quadraticCurveTo(-44, 8, 0, -60);
        ink.quadraticCurveTo(44, 8, 0, 66);
        ink.globalAlpha = 1;
        // An opaque coat goes under the translucent accent, or the leaves behind would show
        // through.
        ink.fillStyle = primary;
        ink.fill();
        ink.globalAlpha = ring ? 0.75 : 0.35;
        ink.fillStyle = accent;
        ink.fill();
        ink.globalAlpha = 1;
        ink.strokeStyle = primary;
        ink.lineWidth = 3;
        line(ink, 0, 58, 0, -40);
      });
  },
} satisfies Record<string, (ink: Ink, look: Threads) => void>;

export type GroundName = keyof typeof GROUNDS;
