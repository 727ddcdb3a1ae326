import { type Ink, roundedRectangle } from '../../../objects/kit/canvas';
import { drawLettered } from '../letters';
import { paintedLater } from './later';
import { clouds } from './noise';
import { drawn, grain, greys } from './sheet';
import { SUITS, sign } from './signs';

/** A line of the legend: its text, font, strength and height on the cloth. */
export type Line = [text: string, font: string, alpha: number, y: number];

/** The cloth is 1.65 times as wide as deep, the picture twice: letters and signs are widened to look right. */
const STRETCH = 2 / 1.65;

const gold = (alpha: number) => `rgba(250,204,21,${alpha})`;

/** Pressed wool: no thread runs through it, only short hairs lie every way. */
function wool(strength: number): HTMLCanvasElement {
  const fine = clouds(512, 512, 200, 200, 2);
  const tile = greys(
    fine.map((value) => 0.5 + (value - 0.5) * strength),
    512,
  );
  const ink = tile.getContext('2d')!;
  for (let index = 0; index < 7000; index++) {
    const [x, y, way] = [Math.random() * 512, Math.random() * 512, Math.random() * 7];
    const length = 3 + Math.random() * 5;
    ink.strokeStyle = `rgba(${index % 2 ? '0,0,0' : '255,255,255'},${0.22 * strength})`;
    ink.beginPath();
    ink.moveTo(x, y);
    ink.lineTo(x + Math.cos(way) * length, y + Math.sin(way) * length);
    ink.stroke();
  }
  return tile;
}

function frame(ink: Ink, x: number, y: number, width: number, height: number, radius: number) {
  ink.beginPath();
  roundedRectangle(ink, [x, y, width, height], radius);
  ink.stroke();
}

function print(ink: Ink, lines: Line[]) {
  ink.strokeStyle = 'rgba(248,194,54,.72)';
  ink.lineWidth = 6;
  frame(ink, 190, 95, 1668, 834, 380);
  ink.strokeStyle = 'rgba(248,194,54,.34)';
  ink.lineWidth = 3;
  frame(ink, 213, 118, 1622, 788, 360);

  ink.textAlign = 'center';
  for (const [text, font, alpha, y] of lines) {
    ink.save();
    ink.translate(1024, y);
    ink.scale(STRETCH, 1);
    ink.font = font;
    ink.fillStyle = `rgba(253,224,71,${alpha})`;
    ink.fillText(text, 0, 0);
    ink.restore();
  }

  for (const [index, x] of [560, 870, 1178, 1488].entries()) {
    ink.strokeStyle = gold(0.65);
    ink.lineWidth = 4;
    frame(ink, x - 78, 520, 156, 220, 12);
    ink.strokeStyle = gold(0.28);
    ink.lineWidth = 2;
    frame(ink, x - 68, 530, 136, 200, 7);
    ink.save();
    ink.translate(x, 630);
    ink.scale(STRETCH, 1);
    ink.fillStyle = gold(0.3);
    sign(ink, SUITS[index]!, [100, 100], [0, 0], 62, 'fill');
    ink.restore();
  }
  ink.strokeStyle = gold(0.65);
  ink.lineWidth = 4;
  frame(ink, 946, 230, 156, 205, 12);
}

/** Green cloth with the casino's print; the wool lies over the print, which is dyed into it. */
export function paintFelt(middle: string, halfway: string, edge: string, lines: Line[]) {
  const map = paintedLater(() => {
    const hairs = wool(1);
    const canvas = drawn(2048, 1024, () => {});
    drawLettered(() => {
      const ink = canvas.getContext('2d')!;
      const shade = ink.createRadialGradient(1024, 512, 80, 1024, 512, 1090);
      shade.addColorStop(0, middle);
      shade.addColorStop(0.55, halfway);
      shade.addColorStop(1, edge);
      ink.fillStyle = shade;
      ink.fillRect(0, 0, 2048, 1024);
      print(ink, lines);
      grain(ink, hairs, 0.3);
      map.needsUpdate = true;
    });
    return canvas;
  });
  return { map, heights: () => wool(0.3) };
}
