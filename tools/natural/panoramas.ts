import { seeded } from '../../objects/kit/canvas';

// The whole circle across, zenith to nadir down, the horizon at half height.
const [WIDTH, HEIGHT] = [2048, 1024];
const HORIZON = HEIGHT / 2;

/** Draws something that may reach over the picture's left or right edge, where the circle closes. */
const around = (shape: string) =>
  [-WIDTH, 0, WIDTH].map((shift) => `<g transform="translate(${shift})">${shape}</g>`).join('');

const circle = (x: number, y: number, radius: number, colour: string, opacity = 1) =>
  `<circle cx="${x.toFixed(1)}" cy="${y.toFixed(1)}" r="${radius.toFixed(1)}" fill="${colour}" opacity="${opacity.toFixed(2)}"/>`;

const blur = (name: string, strength: number) =>
  `<filter id="${name}" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur stdDeviation="${strength}"/></filter>`;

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
    const reach = Math.sqrt(random()) * 0.5;
    const cx = x + Math.cos(angle) * reach * width + (layer - 0.5) * width * 0.12;
    const cy =
      HORIZON - height * 0.62 + Math.sin(angle) * reach * height * 0.76 - (layer - 0.5) * height * 0.16;
    return circle(cx, cy, width * (0.1 - layer * 0.062), greens[Math.floor(layer * greens.length)]!, 0.9);
  });
  const foot = width * 0.035;
  return `<path d="M${x - foot} ${HORIZON + 6}L${x - foot * 0.6} ${HORIZON - height * 0.6}h${foot * 1.2}L${x + foot} ${HORIZON + 6}z" fill="${trunk}"/>${clumps.join('')}`;
}

const GREENS = [
  ['#2c4a2a', '#41683a', '#66904a', '#a3bf68'],
  ['#35502c', '#55753a', '#82994a', '#c0c377'],
  ['#27443a', '#3c6350', '#5f8a66', '#97b98a'],
];

/** A garden on a bright morning. Its path leads up to where the window of the furnished room looks. */
export function day(): string {
  const random = seeded(5);
  const path = WIDTH * 0.4;
  const away = (x: number) => Math.abs(((x - path + WIDTH * 1.5) % WIDTH) - WIDTH / 2);
  const far: string[] = [];
  const near: string[] = [];
  for (let x = 0; x < WIDTH; x += 34)
    far.push(
      tree(random, {
        x: x + random() * 20,
        height: 46 + random() * 34,
        width: 60 + random() * 30,
        greens: ['#5f7f5e', '#7a9a72', '#95b084', '#b9cb9a'],
      }),
    );
  for (let x = 20; x < WIDTH; x += 92) {
    const place = x + random() * 40;
    if (away(place) < 74) continue;
    const height = 105 + random() * 90;
    near.push(tree(random, { x: place, height, width: height * 0.85, greens: GREENS[near.length % 3]! }));
  }
  const flowers = Array.from({ length: 900 }, () => {
    const depth = random() ** 2;
    const side = random() < 0.5 ? -1 : 1;
    const x = path + side * (16 + depth * 130 + random() * (14 + depth * 70));
    const colour = ['#f3e6c8', '#e7a08a', '#d9667a', '#f0c35e', '#9d86c9', '#6f9348'][
      Math.floor(random() * 6)
    ]!;
    return circle(x, HORIZON + 9 + depth * 150 - random() * 5, 1 + depth * 3.4, colour, 0.95);
  });
  const hedges = [-1, 1].map(
    (side) =>
      `<path d="M${path + side * 15} ${HORIZON + 3}L${path + side * 60} ${HORIZON + 40}L${path + side * 330} ${HORIZON + 230}h${side * 60}L${path + side * 92} ${HORIZON + 40}L${path + side * 26} ${HORIZON + 2}z" fill="#466a34"/>`,
  );
  const clouds = Array.from({ length: 40 }, () => {
    const [x, y] = [random() * WIDTH, HORIZON - 120 - random() * 190];
    return `<ellipse cx="${x}" cy="${y}" rx="${50 + random() * 110}" ry="${7 + random() * 14}" fill="#fff" opacity=".3"/>`;
  });
  return picture([
    '<defs>',
    gradient('sky', [
      [0, '#4d86c6'],
      [0.6, '#9cc3e4'],
      [1, '#f2efdd'],
    ]),
    gradient('lawn', [
      [0, '#a9bf6c'],
      [0.12, '#86a650'],
      [0.5, '#5d7f3c'],
      [1, '#4b5f38'],
    ]),
    blur('soft', 14),
    blur('haze', 1.6),
    blur('lens', 0.7),
    '</defs>',
    `<rect width="${WIDTH}" height="${HORIZON}" fill="url(#sky)"/>`,
    `<g filter="url(#soft)">${around(clouds.join(''))}</g>`,
    `<rect y="${HORIZON}" width="${WIDTH}" height="${HORIZON}" fill="url(#lawn)"/>`,
    `<g filter="url(#haze)">${around(far.join(''))}</g>`,
    `<g filter="url(#lens)">`,
    around(near.join('')),
    `<path d="M${path - 9} ${HORIZON + 2}h18L${path + 260} ${HORIZON + 260}h-520z" fill="#dccba4"/>`,
    ...hedges,
    ...flowers,
    '</g>',
  ]);
}

/** A house of the courtyard: rows of windows, some of them lit. */
function house(random: () => number, x: number, width: number, height: number): string {
  const wall = ['#1d2a5c', '#22305f', '#1a2552', '#28336a'][Math.floor(random() * 4)]!;
  const top = HORIZON - height;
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
  for (let x = 0; x < WIDTH - 40; ) {
    const width = Math.min(86 + random() * 70, WIDTH - x);
    houses.push(house(random, x, width, 92 + random() * 74));
    x += width;
  }
  const lamps: string[] = [];
  for (let string = 0; string < 9; string++) {
    const [left, height] = [middle - 560 + string * 120, 54 + (string % 3) * 16];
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
