import type { Ink } from '../kit/canvas';
import { EMBLEMS } from './emblems';
import type { CardLook } from './models';
import { SIGNS } from './signs';

/** Cards are drawn in these units, whatever the size of their picture. */
export const CARD = { width: 250, height: 350 };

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
  const { width, height } = CARD;
  ink.beginPath();
  ink.moveTo(inset + radius, inset);
  ink.arcTo(width - inset, inset, width - inset, height - inset, radius);
  ink.arcTo(width - inset, height - inset, inset, height - inset, radius);
  ink.arcTo(inset, height - inset, inset, inset, radius);
  ink.arcTo(inset, inset, width - inset, inset, radius);
  ink.closePath();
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

/** The outline of the medallion, around the origin. */
function medallion(ink: Ink, frame: CardLook['frame'], grow: number) {
  ink.beginPath();
  if (frame === 'double' || frame === 'corners') return ink.arc(0, 0, 59 + grow, 0, 7);
  if (frame === 'deco') {
    for (let index = 0; index < 8; index++) {
      const angle = ((index + 0.5) / 8) * Math.PI * 2;
      ink.lineTo(Math.cos(angle) * (62 + grow), Math.sin(angle) * (70 + grow));
    }
  } else {
    for (const [x, y] of [
      [0, -1],
      [1, 0],
      [0, 1],
      [-1, 0],
    ] as const) {
      ink.lineTo(x * (58 + grow * 1.4), y * (64 + grow * 1.4));
    }
  }
  ink.closePath();
}

export function drawEmblem(ink: Ink, look: CardLook, size: number, colour: string) {
  ink.fillStyle = colour;
  if (look.emblem === 'monogram') {
    ink.font = lettering(look, size * 0.62);
    ink.textAlign = 'center';
    ink.textBaseline = 'middle';
    ink.fillText('KV', 0, size * 0.03);
    return;
  }
  ink.save();
  ink.scale(size / 100, size / 100);
  ink.translate(-50, -50);
  ink.fill(new Path2D(EMBLEMS[look.emblem]), 'evenodd');
  ink.restore();
}

/** Paints a back into the 250 × 350 units that the ink is scaled to. */
export function drawBack(ink: Ink, look: CardLook) {
  const { primary, accent, paper, signs, frame } = look;
  ink.save();
  ink.lineCap = ink.lineJoin = 'round';
  ink.fillStyle = accent;
  ink.fillRect(0, 0, CARD.width, CARD.height);
  ink.fillStyle = primary;
  roundedField(ink, 9, 15);
  ink.fill();

  const cornered = frame === 'deco' || frame === 'corners';
  const woven = signs.map((name) => new Path2D(SIGNS[name]));
  ink.strokeStyle = accent;
  for (let column = -2; column <= 2; column++) {
    for (let row = -3; row <= 3; row++) {
      const [across, down] = [Math.abs(column), Math.abs(row)];
      // The medallion stands free in the middle, and so does a corner that has a drawing of its own.
      if ((across < 2 && down < 2) || (cornered && across === 2 && down === 3)) continue;
      ink.save();
      ink.translate(CARD.width / 2 + column * 43, CARD.height / 2 + row * 46);
      ink.scale(0.8, 0.8);
      ink.translate(-25, -25);
      ink.lineWidth = 3.4;
      ink.globalAlpha = 0.85;
      ink.stroke(woven[Math.abs(column + row) % 2]!);
      ink.restore();
    }
  }
  ink.strokeStyle = accent;
  FRAMES[frame](ink, look);

  ink.translate(CARD.width / 2, CARD.height / 2);
  ink.fillStyle = primary;
  medallion(ink, frame, 9);
  ink.fill();
  ink.fillStyle = accent;
  medallion(ink, frame, 4);
  ink.fill();
  ink.fillStyle = paper;
  medallion(ink, frame, 0);
  ink.fill();
  const figure = readable(look, paper);
  ink.strokeStyle = figure;
  ink.lineWidth = 2.2;
  ink.setLineDash([5.2, 4.6]);
  medallion(ink, frame, -7);
  ink.stroke();
  drawEmblem(ink, look, cornered || frame === 'double' ? 76 : 54, figure);
  ink.restore();
}
