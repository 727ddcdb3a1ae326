import type { Ink } from '../../../objects/kit/canvas';
import { drawn } from './sheet';

/** The glass is 1.4 times as wide as deep, the picture twice: letters are widened to look right. */
const STRETCH = 2 / 1.4;

const CYAN = '#00f0ff';
const MAGENTA = '#ff007f';

/** A trace runs straight, turns by an eighth, runs on and ends in a pad. */
function trace(ink: Ink) {
  let [x, y] = [200 + Math.random() * 1648, 120 + Math.random() * 780];
  const side = Math.random() < 0.5 ? -1 : 1;
  const turn = Math.random() < 0.5 ? -1 : 1;
  ink.beginPath();
  ink.arc(x, y, 4, 0, 7);
  ink.moveTo(x, y);
  for (const [way, bend] of [
    [60 + Math.random() * 60, 0],
    [40, turn],
    [30 + Math.random() * 90, 0],
  ] as const) {
    x += side * way;
    y += bend * way;
    ink.lineTo(x, y);
  }
  ink.stroke();
  ink.beginPath();
  ink.arc(x, y, 5, 0, 7);
  ink.fill();
}

/** Four corner marks around a place for a card: the light draws the eye to them, not to the whole outline. */
function bay(ink: Ink, x: number, y: number, width: number, height: number) {
  ink.lineWidth = 3;
  ink.strokeRect(x, y, width, height);
  ink.lineWidth = 8;
  ink.beginPath();
  for (const [cornerX, inX] of [
    [x, 30],
    [x + width, -30],
  ] as const) {
    for (const [cornerY, inY] of [
      [y, 40],
      [y + height, -40],
    ] as const) {
      ink.moveTo(cornerX + inX, cornerY);
      ink.lineTo(cornerX, cornerY);
      ink.lineTo(cornerX, cornerY + inY);
    }
  }
  ink.stroke();
}

/** The circuit that shines through the glass of the holotable. */
export function paintPlayfield(): HTMLCanvasElement {
  return drawn(2048, 1024, (ink) => {
    ink.fillStyle = '#030812';
    ink.fillRect(0, 0, 2048, 1024);
    ink.lineWidth = 1.5;
    ink.strokeStyle = 'rgba(0,240,255,.16)';
    ink.beginPath();
    for (let x = 0; x < 2048; x += 48) {
      ink.moveTo(x, 0);
      ink.lineTo(x, 1024);
    }
    for (let y = 0; y < 1024; y += 48) {
      ink.moveTo(0, y);
      ink.lineTo(2048, y);
    }
    ink.stroke();

    ink.strokeStyle = 'rgba(0,240,255,.42)';
    ink.fillStyle = CYAN;
    ink.lineWidth = 3;
    for (let index = 0; index < 36; index++) trace(ink);

    ink.strokeStyle = ink.shadowColor = MAGENTA;
    ink.shadowBlur = 22;
    ink.lineWidth = 6;
    ink.beginPath();
    ink.moveTo(240, 475);
    ink.lineTo(1808, 475);
    ink.stroke();

    ink.shadowColor = CYAN;
    ink.shadowBlur = 24;
    ink.textAlign = 'center';
    ink.font = 'bold 17px monospace';
    for (const [index, x] of [560, 870, 1178, 1488].entries()) {
      ink.shadowBlur = 0;
      ink.fillStyle = 'rgba(3,26,40,.9)';
      ink.fillRect(x - 82, 540, 164, 236);
      ink.shadowBlur = 24;
      ink.strokeStyle = ink.fillStyle = CYAN;
      bay(ink, x - 82, 540, 164, 236);
      ink.save();
      ink.translate(x, 665);
      ink.scale(STRETCH, 1);
      ink.fillText(`BAY // 0${index + 1}`, 0, 0);
      ink.restore();
    }
    ink.strokeStyle = ink.shadowColor = MAGENTA;
    bay(ink, 942, 195, 164, 236);
  });
}
