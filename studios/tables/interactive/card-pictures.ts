/*
 * Paints the five card fronts and their common back on canvases and wraps them as textures.
 * `createHighResCardTextures` sends each picture through `printed`, which returns its texture at
 * once and leaves it to `drawLettered` when the painting runs. `drawFront` lays out one entry of
 * `FRONTS` from the outer frame inwards, with `drawSuit`, `rays` and `disc` for the shapes and
 * `lines` for the text. The drawing helpers rely on the colour, font and alignment last set on the
 * canvas, so the order of statements matters.
 */
import { CanvasTexture } from 'three';
import { type Ink, roundedRectangle } from '../../../objects/kit/canvas';
import type { interactive as page } from '../../page';
import { drawLettered } from '../letters';
import { drawn } from '../materials/sheet';
import { SUITS, sign } from '../materials/signs';

/**
 * `suit` is an index into `SUITS` unless it is the sun. `primary` tints the picture's ground and
 * the corner signs, `accent` the frames, the emblem and the disc behind the number.
 */
interface Front {
  rank: string;
  /** A suit of the pack, or the sun that outranks them all. */
  suit: number | 'sun';
  title: string;
  primary: string;
  accent: string;
  mana: number;
  text: string;
}

/**
 * The order is that of the table: a card takes the front with the index of its slot, so there must
 * be at least as many entries as slots.
 */
const FRONTS: Front[] = [
  {
    rank: 'A',
    suit: 0,
    title: 'AS DE PIQUE IMPÉRIAL',
    primary: '#0f172a',
    accent: '#f59e0b',
    mana: 10,
    text: 'Maître absolu de la table. Critique +100%.',
  },
  {
    rank: 'K',
    suit: 1,
    title: "ROI SOLAIRE D'OR",
    primary: '#991b1b',
    accent: '#fbbf24',
    mana: 9,
    text: 'Bénit les alliés adjacents de +4 Armure.',
  },
  {
    rank: 'Q',
    suit: 2,
    title: 'REINE CYBER-NEXUS',
    primary: '#0369a1',
    accent: '#00f0ff',
    mana: 8,
    text: 'Déploie un bouclier holographique actif.',
  },
  {
    rank: 'J',
    suit: 3,
    title: 'GARDIEN DES RUNES',
    primary: '#166534',
    accent: '#4ade80',
    mana: 7,
    text: 'Invoque deux pierres runiques ancestrales.',
  },
  {
    rank: '★',
    suit: 'sun',
    title: "ARCHonte D'OBSIDIENNE",
    primary: '#581c87',
    accent: '#f43f5e',
    mana: 12,
    text: "Inverse le sablier du destin à l'invocation.",
  },
];

/**
 * The drawing below uses absolute positions made for this size. Its ratio of 0.667 is close to the
 * card's 0.58 / 0.86 ≈ 0.674, so circles stay nearly round.
 */
const WIDTH = 512;
const HEIGHT = 768;

/**
 * Fills a star whose corners alternate between the two radii, starting straight up. With five
 * points the first corner lies at -90° on the outer radius, the next at -54° on the inner one.
 */
function rays(ink: Ink, x: number, y: number, points: number, outer: number, inner: number) {
  ink.beginPath();
  for (let corner = 0; corner < points * 2; corner++) {
    const angle = (corner / points) * Math.PI - Math.PI / 2;
    const radius = corner % 2 ? inner : outer;
    ink.lineTo(x + radius * Math.cos(angle), y + radius * Math.sin(angle));
  }
  ink.fill();
}

/**
 * Only lays the path; the caller fills or strokes it.
 */
function disc(ink: Ink, x: number, y: number, radius: number) {
  ink.beginPath();
  ink.arc(x, y, radius, 0, Math.PI * 2);
}

function drawSuit(ink: Ink, suit: Front['suit'], x: number, y: number, height: number) {
  if (suit !== 'sun') return sign(ink, SUITS[suit]!, [100, 100], [x, y], height, 'fill');
  rays(ink, x, y, 8, height / 2, height / 3.4);
  ink.save();
  // Erases to transparency instead of painting, and would do so to anything already on the sheet.
  // `restore` brings back normal painting. At height 128 the hole has a radius of about 18.
  ink.globalCompositeOperation = 'destination-out';
  disc(ink, x, y, height / 7);
  ink.fill();
  ink.restore();
}

/** The lines of a text that is wider than its place. */
function lines(ink: Ink, text: string, width: number): string[] {
  // Starts with one empty line, whose leading space `trim` removes when the first word joins it.
  // Words are never split, so one that is wider than the place still sticks out.
  const result = [''];
  for (const word of text.split(' ')) {
    const longer = `${result.at(-1)} ${word}`.trim();
    if (ink.measureText(longer).width > width) result.push(word);
    else result[result.length - 1] = longer;
  }
  return result;
}

function drawFront(ink: Ink, { rank, suit, title, primary, accent, mana, text }: Front) {
  const frame = (colour: string, line: number, x: number, y: number, width: number, height: number) => {
    ink.strokeStyle = colour;
    ink.lineWidth = line;
    ink.beginPath();
    roundedRectangle(ink, [x, y, width, height], 12);
    ink.stroke();
  };
  const write = (words: string, font: string, colour: string, x: number, y: number) => {
    ink.font = font;
    ink.fillStyle = colour;
    ink.fillText(words, x, y);
  };
  // Makes every y given to `write` the middle of the text line, not its foot.
  ink.textBaseline = 'middle';
  ink.fillStyle = '#fcfaf5';
  ink.fillRect(0, 0, WIDTH, HEIGHT);
  frame(accent, 14, 16, 16, 480, 736);
  frame(primary, 4, 30, 30, 452, 708);

  const night = ink.createRadialGradient(256, 295, 20, 256, 295, 220);
  night.addColorStop(0, primary);
  night.addColorStop(1, '#090d16');
  ink.fillStyle = night;
  ink.fillRect(54, 125, 404, 355);
  frame(accent, 5, 54, 125, 404, 355);
  ink.strokeStyle = 'rgba(255,255,255,0.18)';
  ink.lineWidth = 3;
  for (const radius of [125, 95]) {
    disc(ink, 256, 302, radius);
    ink.stroke();
  }
  // The sun's middle is open, so it is cut out on a sheet of its own.
  const emblem = drawn(WIDTH, HEIGHT, (own) => {
    // The large emblem takes the accent; the small sign beside the rank then takes the primary
    // colour.
    own.fillStyle = accent;
    drawSuit(own, suit, 256, 302, 128);
    own.fillStyle = primary;
    drawSuit(own, suit, 122, 78, 40);
  });
  ink.drawImage(emblem, 0, 0);

  ink.textAlign = 'left';
  // The star is drawn as a shape and so does not depend on a font that has the character.
  if (rank === '★') {
    ink.fillStyle = primary;
    rays(ink, 68, 80, 5, 26, 11);
  } else write(rank, 'bold 58px Cinzel, serif', primary, 44, 78);
  ink.textAlign = 'center';
  ink.fillStyle = accent;
  disc(ink, 432, 72, 34);
  ink.fill();
  write(String(mana), 'bold 34px monospace', '#090d16', 432, 74);

  ink.fillStyle = '#0f172a';
  ink.fillRect(48, 500, 416, 58);
  frame(accent, 3, 48, 500, 416, 58);
  write(title, 'bold 26px Rajdhani, sans-serif', '#ffffff', 256, 531);

  ink.fillStyle = '#f1ece1';
  ink.fillRect(54, 574, 404, 118);
  frame('#cbd5e1', 2, 54, 574, 404, 118);
  // `lines` measures with the current font, so it must be set before the text is broken; `write`
  // then gets the same font back.
  ink.font = '500 22px Inter, sans-serif';
  const said = lines(ink, text, 370);
  // Spreads the lines evenly around y = 634, near the middle of the box: one line sits at 634, two
  // at 619 and 649.
  for (const [index, line] of said.entries())
    write(line, ink.font, '#1e293b', 256, 634 + 30 * (index - (said.length - 1) / 2));
}

function drawBack(ink: Ink) {
  const night = ink.createRadialGradient(256, 384, 30, 256, 384, 420);
  night.addColorStop(0, '#1e293b');
  night.addColorStop(1, '#090d16');
  ink.fillStyle = night;
  ink.fillRect(0, 0, WIDTH, HEIGHT);
  ink.strokeStyle = '#fbbf24';
  ink.lineWidth = 12;
  ink.strokeRect(22, 22, 468, 724);
  ink.strokeStyle = '#38bdf8';
  ink.lineWidth = 4;
  ink.strokeRect(40, 40, 432, 688);

  ink.strokeStyle = 'rgba(251,191,36,0.45)';
  ink.lineWidth = 2.5;
  for (let petal = 1; petal <= 12; petal++) {
    // Saving and restoring around each petal keeps shift and rotation from adding up. Every petal
    // is turned from the upright state by its own multiple of 30°, twelve making the full circle.
    ink.save();
    ink.translate(256, 384);
    ink.rotate((petal * Math.PI) / 6);
    ink.beginPath();
    ink.ellipse(0, 85, 42, 95, 0, 0, Math.PI * 2);
    ink.stroke();
    ink.restore();
  }
  // Order matters: the smaller dark disc covers the gold one and leaves a ring 14 wide.
  for (const [radius, colour] of [
    [56, '#fbbf24'],
    [42, '#0f172a'],
  ] as const) {
    ink.fillStyle = colour;
    disc(ink, 256, 384, radius);
    ink.fill();
  }
  ink.fillStyle = '#38bdf8';
  // A five-pointed star reaches 27 up but only about 22 down, so its middle is set 2 lower to look
  // centred.
  rays(ink, 256, 386, 5, 27, 11);
}

function printed(draw: (ink: Ink) => void): CanvasTexture {
  // The blank canvas gives the texture its final size, so materials can use it before anything is
  // painted.
  const canvas = drawn(WIDTH, HEIGHT, () => {});
  const texture = new CanvasTexture(canvas);
  texture.anisotropy = 8;
  drawLettered(() => {
    draw(canvas.getContext('2d')!);
    // three.js does not notice that a canvas has changed; this flag has the new picture uploaded.
    texture.needsUpdate = true;
  });
  return texture;
}

export const createHighResCardTextures = (): typeof page.cardTextures => ({
  back: printed(drawBack),
  fronts: FRONTS.map((front) => printed((ink) => drawFront(ink, front))),
});
