/*
 * Draws two full-circle backdrops as SVG text: open land by day and a courtyard by night. Helpers
 * return strings of markup, `day` and `night` put them in painting order, and `picture` joins
 * them, so a later part covers an earlier one. Each scene takes its numbers from one generator
 * that it shares with its helpers; an added, dropped or moved call of `random` therefore shifts
 * the numbers for what is made after it. Filters and gradients get their names in the `defs` and
 * are used by those names further down.
 */
import { seeded } from '../../objects/kit/canvas';

// The whole circle across, zenith to nadir down, the horizon at half height.
const [WIDTH, HEIGHT] = [2048, 1024];
const HORIZON = HEIGHT / 2;

/** Draws something that may reach over the picture's left or right edge, where the circle closes. */
const around = (shape: string) =>
  [-WIDTH, 0, WIDTH].map((shift) => `<g transform="translate(${shift})">${shape}</g>`).join('');

const circle = (x: number, y: number, radius: number, colour: string, opacity = 1) =>
  `<circle cx="${x.toFixed(1)}" cy="${y.toFixed(1)}" r="${radius.toFixed(1)}" fill="${colour}" opacity="${opacity.toFixed(2)}"/>`;

/**
 * The filter's area reaches a fifth of the shape's box beyond each side, which leaves room for the
 * blurred rim before it is cut off.
 */
const blur = (name: string, strength: number) =>
  `<filter id="${name}" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur stdDeviation="${strength}"/></filter>`;

/**
 * Runs from the top of the filled shape to its bottom. The places go from 0 to 1 and must ascend;
 * as the sky's rectangle ends at the horizon, its stop 1 lies there.
 */
const gradient = (name: string, stops: [place: number, colour: string][]) =>
  `<linearGradient id="${name}" x2="0" y2="1">${stops
    .map(([place, colour]) => `<stop offset="${place}" stop-color="${colour}"/>`)
    .join('')}</linearGradient>`;

const picture = (parts: string[]) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}">${parts.join('')}</svg>`;

interface Crown {
  x: number;
  /** Above the horizon. */
  height: number;
  width: number;
  /** From the shade to the light. */
  greens: string[];
  trunk?: string;
}

const CLUMPS = 150;

/** A tree: leaves in clumps, dark below and bright where the sun comes from. */
function tree(random: () => number, { x, height, width, greens, trunk = '#4a3a2a' }: Crown): string {
  const clumps = Array.from({ length: CLUMPS }, (_, index) => {
    const layer = index / CLUMPS;
    const angle = random() * Math.PI * 2;
    // The root spreads the clumps evenly over the disc; a plain random number would crowd them in
    // the centre.
    const reach = Math.sqrt(random()) * 0.5;
    const cx = x + Math.cos(angle) * reach * width + (layer - 0.5) * width * 0.12;
    // Later clumps drift up here and to the right in `cx`, towards the light. With a height of 40
    // the crown's centre lies 24.8 above the horizon, and the drift runs from 3.2 below that
    // centre to almost 3.2 above it.
    const cy =
      HORIZON - height * 0.62 + Math.sin(angle) * reach * height * 0.76 - (layer - 0.5) * height * 0.16;
    // Later means smaller and brighter: the radius falls from 0.1 of the width to about 0.04. As
    // `layer` stays below 1, the index stays within the greens; with four of them, clumps 0 to 37
    // get the first.
    return circle(cx, cy, width * (0.1 - layer * 0.062), greens[Math.floor(layer * greens.length)]!, 0.9);
  });
  const foot = width * 0.035;
  return `<path d="M${x - foot} ${HORIZON + 6}L${x - foot * 0.6} ${HORIZON - height * 0.6}h${foot * 1.2}L${x + foot} ${HORIZON + 6}z" fill="${trunk}"/>${clumps.join('')}`;
}

/** Hills all around, one behind the other; the last point meets the first one. */
function hills(random: () => number, height: number, colour: string): string {
  // Whole counts let each wave end where it began, which closes the ridge at the picture's edge.
  // Dividing by the count keeps the quick waves low.
  const waves = [2, 3, 5, 9].map((count) => ({ count, from: random() * 7, share: random() / count }));
  const points = Array.from({ length: 129 }, (_, at) => {
    const way = (at / 128) * Math.PI * 2;
    const rise = waves.reduce(
      (sum, { count, from, share }) => sum + share * Math.sin(way * count + from),
      0.9,
    );
    return `${((at / 128) * WIDTH).toFixed(1)} ${(HORIZON - height * rise).toFixed(1)}`;
  });
  // The sums can dip a little under the horizon, so the shape goes down 40 further; the lawn
  // painted later covers that strip.
  return `<path d="M0 ${HORIZON + 40}L${points.join('L')}L${WIDTH} ${HORIZON + 40}z" fill="${colour}"/>`;
}

/** Open land on a clear morning. What is near to a house stands there as a model of its own. */
export function day(): string {
  const random = seeded(5);
  const trees: string[] = [];
  for (let x = 0; x < WIDTH; x += 26) {
    if (random() < 0.35) continue;
    const height = 20 + random() * 26;
    const greens = ['#4f7358', '#6a8c64', '#89a674', '#a3b983'];
    trees.push(tree(random, { x: x + random() * 20, height, width: height * 1.1, greens }));
  }
  const clouds = Array.from({ length: 46 }, () => {
    const [x, y] = [random() * WIDTH, HORIZON - 110 - random() * 200];
    return `<ellipse cx="${x}" cy="${y}" rx="${50 + random() * 110}" ry="${7 + random() * 14}" fill="#dfe8ec" opacity=".3"/>`;
  });
  return picture([
    '<defs>',
    gradient('sky', [
      [0, '#4d86c6'],
      [0.6, '#86b3d8'],
      [1, '#c2d6da'],
    ]),
    // Where the land around a house ends, in the light of the day.
    gradient('lawn', [
      [0, '#5f7a58'],
      [0.2, '#4d6249'],
      [1, '#3d4c3b'],
    ]),
    blur('soft', 14),
    blur('lens', 0.7),
    '</defs>',
    `<rect width="${WIDTH}" height="${HORIZON}" fill="url(#sky)"/>`,
    `<g filter="url(#soft)">${around(clouds.join(''))}</g>`,
    hills(random, 62, '#a9c3cc'),
    hills(random, 40, '#8fb0a6'),
    hills(random, 22, '#759a7c'),
    `<rect y="${HORIZON}" width="${WIDTH}" height="${HORIZON}" fill="url(#lawn)"/>`,
    `<g filter="url(#lens)">${around(trees.join(''))}</g>`,
  ]);
}

/** A house of the courtyard: rows of windows, some of them lit. */
function house(random: () => number, x: number, width: number, height: number): string {
  const wall = ['#1d2a5c', '#22305f', '#1a2552', '#28336a'][Math.floor(random() * 4)]!;
  const top = HORIZON - height;
  // The roof juts out 4 on both sides: at a width of 100 it starts at x - 4 and its lower edge
  // measures 16 + 68 + 24 = 108.
  const roof = `<path d="M${x - 4} ${top}l${width * 0.16} ${-height * 0.14}h${width * 0.68}l${width * 0.16 + 8} ${height * 0.14}z" fill="#111a42"/>`;
  const columns = Math.floor(width / 23);
  const rows = Math.floor(height / 36);
  const windows: string[] = [];
  for (let row = 0; row < rows; row++)
    for (let column = 0; column < columns; column++) {
      const lit = random() < 0.42;
      const colour = lit ? ['#ffc46e', '#ffd48c', '#ffb052'][Math.floor(random() * 3)]! : '#0d153a';
      const [left, up] = [x + ((column + 0.5) * width) / columns - 5.5, top + 10 + row * 34];
      windows.push(
        `<rect x="${left - 1.5}" y="${up - 1.5}" width="14" height="22" fill="#33407a"/><rect x="${left}" y="${up}" width="11" height="19" fill="${colour}"/><path d="M${left + 5} ${up}h1v19h-1zM${left} ${up + 8}h11v1h-11z" fill="#26326b"/>`,
      );
    }
  return `<rect x="${x}" y="${top}" width="${width}" height="${height + 8}" fill="${wall}"/>${roof}${windows.join('')}`;
}

/** A courtyard on a clear evening, with lamps strung between its houses. */
export function night(): string {
  const random = seeded(8);
  const middle = WIDTH * 0.56;
  const stars = Array.from({ length: 420 }, () =>
    circle(
      random() * WIDTH,
      random() * (HORIZON - 130),
      0.5 + random() ** 4 * 1.3,
      '#dfe6ff',
      0.3 + random() * 0.7,
    ),
  );
  const houses: string[] = [];
  // The step is the width of the house just built, so walls touch. The last house is cut at the
  // picture's edge, and since more than 40 is left whenever the loop goes on, it has room for at
  // least one column of windows.
  for (let x = 0; x < WIDTH - 40; ) {
    const width = Math.min(86 + random() * 70, WIDTH - x);
    houses.push(house(random, x, width, 92 + random() * 74));
    x += width;
  }
  const lamps: string[] = [];
  for (let string = 0; string < 9; string++) {
    const [left, height] = [middle - 560 + string * 120, 54 + (string % 3) * 16];
    // Half a sine wave: no sag at both ends and 20 at the middle, added because y grows downwards.
    const sag = (share: number) => HORIZON - height + Math.sin(Math.PI * share) * 20;
    const at = (share: number) => left + share * 170;
    const wire = Array.from({ length: 21 }, (_, point) => `${at(point / 20)} ${sag(point / 20)}`);
    lamps.push(`<path d="M${wire.join('L')}" fill="none" stroke="#0a1030" stroke-width="1"/>`);
    for (let lamp = 0.06; lamp < 1; lamp += 0.11)
      lamps.push(
        circle(at(lamp), sag(lamp) + 3, 7, '#ff9a3c', 0.22),
        circle(at(lamp), sag(lamp) + 3, 2.3, '#fff2cf'),
      );
  }
  const cypresses = Array.from({ length: 26 }, (_, index) => {
    const x = index * 80 + random() * 40;
    const height = 60 + random() * 70;
    return `<path d="M${x} ${HORIZON - height}q${height * 0.16} ${height * 0.6} ${height * 0.1} ${height + 8}h${-height * 0.2}q${-height * 0.06} ${-height * 0.4} ${height * 0.1} ${-height - 8}z" fill="#101c33"/>`;
  });
  // One number sets place and size together: a pool further down looks nearer and is drawn larger,
  // from 50 by 6 close to the horizon up to 120 by 20.
  const pools = Array.from({ length: 16 }, () => {
    const [x, depth] = [random() * WIDTH, random()];
    return `<ellipse cx="${x}" cy="${HORIZON + 18 + depth * 90}" rx="${50 + depth * 70}" ry="${6 + depth * 14}" fill="#ffb45e" opacity=".3"/>`;
  });
  return picture([
    '<defs>',
    gradient('sky', [
      [0, '#0a1238'],
      [0.6, '#16225c'],
      [0.88, '#33428a'],
      [1, '#6a5f98'],
    ]),
    gradient('ground', [
      [0, '#2a3262'],
      [0.3, '#1b2450'],
      [1, '#10173a'],
    ]),
    blur('glow', 12),
    blur('lens', 0.6),
    '</defs>',
    `<rect width="${WIDTH}" height="${HORIZON}" fill="url(#sky)"/>`,
    ...stars,
    circle(middle + 150, HORIZON - 250, 44, '#8fa2e0', 0.16),
    circle(middle + 150, HORIZON - 250, 15, '#f6f0dc'),
    `<rect y="${HORIZON}" width="${WIDTH}" height="${HORIZON}" fill="url(#ground)"/>`,
    `<g filter="url(#glow)">${around(pools.join(''))}</g>`,
    `<g filter="url(#lens)">${houses.join('')}${around(cypresses.join(''))}${around(lamps.join(''))}</g>`,
  ]);
}
