/*
 * Paints a velvet runner: a radial shade, two layers of grain, then the embroidery. The order
 * matters, because grain covers the whole canvas and would roughen the thread as well. The
 * embroidery is drawn around the origin and takes its colour and glow from the ink, so the caller
 * must move the origin and set both first.
 */
import type { Ink } from '../../../objects/kit/canvas';
import { clouds } from './noise';
import { drawn, grain, greys } from './sheet';
import { sign, ZODIAC } from './signs';

/** The runner is half as wide again as it is deep; the embroidery is drawn on a field of that shape. */
const STRETCH = 3.55 / 2.42;

const turn = (angle: number, radius: number) => [Math.cos(angle) * radius, Math.sin(angle) * radius] as const;

/**
 * Only adds to the current path; the caller strokes it. The loop runs to points inclusive to come
 * back to the first corner. A skip that shares a factor with points would miss corners: 4 and 2
 * give a mere line.
 */
function star(ink: Ink, points: number, skip: number, radius: number, start: number) {
  for (let index = 0; index <= points; index++) {
    const [x, y] = turn(start + (index * skip * Math.PI * 2) / points, radius);
    if (index) ink.lineTo(x, y);
    else ink.moveTo(x, y);
  }
}

function embroider(ink: Ink) {
  const half = 512 * STRETCH;
  const line = (width: number, draw: () => void) => {
    ink.lineWidth = width;
    ink.beginPath();
    draw();
    ink.stroke();
  };
  const circle = (radius: number) => () => ink.arc(0, 0, radius, 0, Math.PI * 2);
  ink.lineJoin = ink.lineCap = 'round';
  line(6, () => ink.rect(42 - half, -470, 2 * half - 84, 940));
  line(2, () => ink.rect(58 - half, -454, 2 * half - 116, 908));
  // A moon and its rays in each corner, where the circles leave the cloth empty.
  for (const side of [-1, 1]) {
    for (const end of [-1, 1]) {
      const [x, y] = [side * (half - 130), end * 382];
      line(2.5, () => {
        // The outer arc goes the long way round, and the inner one returns against it from a
        // centre 17 further right, which leaves a crescent open to the right.
        ink.arc(x, y, 34, 0.6, Math.PI * 2 - 0.6);
        ink.arc(x + 17, y, 25, Math.PI * 2 - 0.85, 0.85, true);
        ink.closePath();
      });
      line(2, () => {
        for (let ray = 0; ray < 12; ray++) {
          const [away, out] = [turn(ray * (Math.PI / 6), 44), turn(ray * (Math.PI / 6), ray % 2 ? 50 : 56)];
          ink.moveTo(x + away[0], y + away[1]);
          ink.lineTo(x + out[0], y + out[1]);
        }
      });
    }
  }
  line(3.5, circle(360));
  line(2, circle(310));
  line(3, circle(160));
  line(1.5, circle(150));
  // Two squares an eighth of a turn apart make an eight-pointed star, its corners just inside the
  // circle of 310.
  line(2.5, () => star(ink, 4, 1, 304, Math.PI / 4));
  line(2.5, () => star(ink, 4, 1, 304, 0));
  line(1.5, () => {
    for (let mark = 0; mark < 72; mark++) {
      const angle = (mark * Math.PI) / 36;
      ink.moveTo(...turn(angle, 360));
      ink.lineTo(...turn(angle, mark % 6 ? 354 : 346));
    }
  });
  ink.lineWidth = 3;
  for (const [index, path] of ZODIAC.entries()) {
    // The half step puts each sign midway between two long marks, the first at 15 degrees. At 32
    // high it spans radii 317 to 349, between the circles of 310 and 360.
    const [x, y] = turn((index + 0.5) * (Math.PI / 6), 333);
    ink.save();
    ink.translate(x, y);
    // Each sign stands upright for whoever sits on its side.
    ink.rotate((index + 0.5) * (Math.PI / 6) - Math.PI / 2);
    sign(ink, path, [24, 24], [0, 0], 32, 'stroke');
    ink.restore();
  }
}

/** Crimson velvet with a sky chart in gold thread. */
export function paintVelvet(middle: string, halfway: string, edge: string, glow: number): HTMLCanvasElement {
  return drawn(1536, 1024, (ink) => {
    // The corners lie 923 from the middle, beyond the radius of 840, and so take the plain edge
    // colour.
    const shade = ink.createRadialGradient(768, 512, 40, 768, 512, 840);
    shade.addColorStop(0, middle);
    shade.addColorStop(0.65, halfway);
    shade.addColorStop(1, edge);
    ink.fillStyle = shade;
    ink.fillRect(0, 0, 1536, 1024);
    grain(ink, greys(clouds(512, 512, 3, 5, 3), 512), 0.45);
    grain(ink, greys(clouds(512, 512, 60, 180, 2), 512), 0.5);

    ink.save();
    ink.translate(768, 512);
    // Fits the field of about 1502 units to the 1536 points of the canvas, a factor of about 1.02
    // across only.
    ink.scale(1536 / (1024 * STRETCH), 1);
    ink.shadowColor = '#f59e0b';
    ink.shadowBlur = glow;
    ink.strokeStyle = '#fbbf24';
    embroider(ink);
    ink.restore();
  });
}
