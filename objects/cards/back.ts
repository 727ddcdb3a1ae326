import { createCanvas, type Ink, roundedRectangle } from '../kit/canvas';
import { EMBLEMS } from './emblems';
import { CARD, GROUNDS } from './grounds';
import type { CardLook } from './models';

/** The weight that each family is drawn in. */
export const LETTER_WEIGHTS = { Cinzel: '800', Inter: '700', 'Space Grotesk': '700' };

export const lettering = (look: CardLook, size: number) =>
  `${LETTER_WEIGHTS[look.letters]} ${size}px "${look.letters}", serif`;

const luminance = (colour: string) => {
  const value = Number.parseInt(colour.slice(1), 16);
  return (value >> 16) * 0.3 + ((value >> 8) & 255) * 0.59 + (value & 255) * 0.11;
};

/** Of a model's two colours, the one that is read better on this ground. */
export const readable = ({ primary, accent }: CardLook, ground: string) => {
  const distance = (colour: string) => Math.abs(luminance(colour) - luminance(ground));
  return distance(primary) >= distance(accent) ? primary : accent;
};

function roundedField(ink: Ink, inset: number, radius: number) {
  ink.beginPath();
  roundedRectangle(ink, [inset, inset, CARD.width - 2 * inset, CARD.height - 2 * inset], radius);
}

/** The frame's own drawing in each of the four corners, as seen in the top left one. */
function corners(ink: Ink, draw: () => void) {
  for (const [x, y] of [
    [1, 1],
    [-1, 1],
    [-1, -1],
    [1, -1],
  ] as const) {
    ink.save();
    ink.translate(x > 0 ? 0 : CARD.width, y > 0 ? 0 : CARD.height);
    ink.scale(x, y);
    draw();
    ink.restore();
  }
}

const FRAMES: Record<CardLook['frame'], (ink: Ink, look: CardLook) => void> = {
  plain: () => {},
  double(ink) {
    roundedField(ink, 17, 9);
    ink.lineWidth = 2.4;
    ink.stroke();
  },
  stitch(ink, { paper }) {
    ink.strokeStyle = paper;
    ink.lineWidth = 2.5;
    ink.setLineDash([7, 5.6]);
    roundedField(ink, 17, 9);
    ink.stroke();
    ink.setLineDash([]);
  },
  corners(ink, { primary, accent }) {
    corners(ink, () => {
      ink.fillStyle = accent;
      ink.beginPath();
      ink.moveTo(9, 9);
      ink.lineTo(62, 9);
      ink.lineTo(9, 62);
      ink.fill();
      ink.fillStyle = primary;
      ink.beginPath();
      ink.arc(24, 24, 6.5, 0, 7);
      ink.fill();
    });
  },
  deco(ink, { primary, accent }) {
    roundedField(ink, 16, 9);
    ink.lineWidth = 2;
    ink.stroke();
    corners(ink, () => {
      for (const [radius, colour] of [
        [64, accent],
        [57, primary],
        [44, accent],
        [37, primary],
        [23, accent],
      ] as const) {
        ink.fillStyle = colour;
        ink.beginPath();
        ink.moveTo(9, 9);
        ink.arc(9, 9, radius, 0, Math.PI / 2);
        ink.fill();
      }
    });
  },
};

const polygon = (ink: Ink, sides: number, width: number, height: number, start = 0) => {
  for (let index = 0; index < sides; index++) {
    const angle = ((index + start) / sides) * Math.PI * 2;
    ink.lineTo(Math.sin(angle) * width, -Math.cos(angle) * height);
  }
};

/** The field around the emblem, drawn about the origin and `grow` larger; and the size of the emblem in it. */
const MEDALS: Record<CardLook['medal'], { emblem: number; outline(ink: Ink, grow: number): void }> = {
  none: { emblem: 152, outline() {} },
  lozenge: { emblem: 74, outline: (ink, grow) => polygon(ink, 4, 72 + grow * 1.4, 80 + grow * 1.4) },
  round: { emblem: 96, outline: (ink, grow) => ink.arc(0, 0, 72 + grow, 0, 7) },
  oval: { emblem: 98, outline: (ink, grow) => ink.ellipse(0, 0, 68 + grow, 90 + grow, 0, 0, 7) },
  octagon: { emblem: 98, outline: (ink, grow) => polygon(ink, 8, 78 + grow, 86 + grow, 0.5) },
  page: {
    emblem: 96,
    outline: (ink, grow) => ink.rect(-66 - grow, -82 - grow, 132 + grow * 2, 164 + grow * 2),
  },
  arch: {
    emblem: 96,
    outline(ink, grow) {
      ink.moveTo(-64 - grow, 86 + grow);
      ink.lineTo(-64 - grow, -20);
      ink.quadraticCurveTo(-60 - grow, -76 - grow, 0, -104 - grow * 1.5);
      ink.quadraticCurveTo(60 + grow, -76 - grow, 64 + grow, -20);
      ink.lineTo(64 + grow, 86 + grow);
    },
  },
  /** The edge of a chip from the casino. */
  chip: {
    emblem: 88,
    outline(ink, grow) {
      for (let index = 0; index < 96; index++) {
        const far = 72 + grow + (index % 12 < 6 ? 8 : 0);
        const angle = (index / 96) * Math.PI * 2;
        ink.lineTo(Math.cos(angle) * far, Math.sin(angle) * far);
      }
    },
  },
};

/** The figure around the origin; with a `seam`, it is set off from what lies behind it. */
export function drawEmblem(ink: Ink, look: CardLook, size: number, colour: string, seam?: string) {
  ink.save();
  ink.fillStyle = colour;
  ink.lineJoin = 'round';
  if (seam) ink.strokeStyle = seam;
  if (look.emblem === 'monogram') {
    ink.font = lettering(look, size * 0.62);
    ink.textAlign = 'center';
    ink.textBaseline = 'middle';
    ink.lineWidth = 20;
    if (seam) ink.strokeText('KV', 0, size * 0.03);
    ink.fillText('KV', 0, size * 0.03);
  } else {
    ink.scale(size / 100, size / 100);
    ink.translate(-50, -50);
    const figure = new Path2D(EMBLEMS[look.emblem]);
    ink.lineWidth = 12;
    if (seam) ink.stroke(figure);
    ink.fill(figure, 'evenodd');
  }
  ink.restore();
}

type Inks = Pick<CardLook, 'primary' | 'accent' | 'paper'>;

function paintBack(ink: Ink, model: CardLook, inks: Inks = model) {
  const look = { ...model, ...inks };
  const { primary, accent, paper, ground, medal, frame } = look;
  ink.save();
  ink.lineCap = ink.lineJoin = 'round';
  ink.fillStyle = accent;
  ink.fillRect(0, 0, CARD.width, CARD.height);
  ink.fillStyle = primary;
  roundedField(ink, 9, 15);
  ink.fill();

  ink.save();
  ink.clip();
  ink.strokeStyle = ink.fillStyle = accent;
  ink.lineWidth = 3;
  GROUNDS[ground](ink, look);
  ink.restore();
  ink.strokeStyle = accent;
  FRAMES[frame](ink, look);

  ink.translate(CARD.width / 2, CARD.height / 2);
  const { emblem, outline } = MEDALS[medal];
  if (medal === 'none') {
    // A seam of the ground's colour keeps the figure clear of what is woven behind it.
    drawEmblem(ink, look, emblem, accent, primary);
    ink.restore();
    return;
  }
  const field = (grow: number, colour: string) => {
    ink.beginPath();
    outline(ink, grow);
    ink.closePath();
    ink.fillStyle = colour;
    ink.fill();
  };
  field(9, primary);
  field(4, accent);
  field(0, paper);
  const figure = readable(model, model.paper) === model.primary ? primary : accent;
  ink.strokeStyle = figure;
  ink.lineWidth = 2.2;
  ink.setLineDash([5.2, 4.6]);
  ink.beginPath();
  outline(ink, -7);
  ink.closePath();
  ink.stroke();
  ink.setLineDash([]);
  drawEmblem(ink, look, emblem, figure);
  ink.restore();
}

/** What comes in a plain box is plainly printed; on all others the accent is pressed on as foil. */
const PRINTED: CardLook['box'][] = ['board', 'cloth'];

export const isFoiled = (look: CardLook) => !PRINTED.includes(look.box);

/** Where the foil lies, as a graphics card reads it: roughness in the green, metal in the blue. */
export const drawFoil = (ink: Ink, look: CardLook) =>
  paintBack(ink, look, { primary: '#008c00', accent: '#0052d0', paper: '#008c00' });

/** How much light the foil throws back, across the card from corner to corner. */
const GLEAM: [at: number, light: string][] = [
  [0, '#5c5c5c'],
  [0.14, '#000000'],
  [0.3, '#0c0c0c'],
  [0.4, '#8a8a8a'],
  [0.45, '#3a3a3a'],
  [0.5, '#747474'],
  [0.6, '#000000'],
  [0.82, '#101010'],
  [0.93, '#7c7c7c'],
  [1, '#202020'],
];

/** Paints a back into the 250 × 350 units that the ink is scaled to. */
export function drawBack(ink: Ink, look: CardLook, foil = true) {
  paintBack(ink, look);
  if (!foil || !isFoiled(look)) return;
  const { width, height } = CARD;
  const { canvas, ink: light } = createCanvas(width * 2, height * 2);
  light.scale(2, 2);
  paintBack(light, look, { primary: '#000000', accent: '#ffffff', paper: '#000000' });
  const gleam = light.createLinearGradient(0, 0, width, height);
  for (const [at, colour] of GLEAM) gleam.addColorStop(at, colour);
  light.globalCompositeOperation = 'multiply';
  light.fillStyle = gleam;
  light.fillRect(0, 0, width, height);
  ink.save();
  ink.globalCompositeOperation = 'screen';
  // Dark foil on a pale card would lose its drawing in the light.
  ink.globalAlpha = luminance(look.accent) > luminance(look.primary) ? 1 : 0.4;
  ink.drawImage(canvas, 0, 0, width, height);
  ink.restore();
}
