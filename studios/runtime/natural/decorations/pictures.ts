/*
 * Paints the pictures that the frames and the open book show, on the 2D canvas that canvasMap
 * supplies. The two artworks place their shapes by shares of width and height; artwork then strews
 * grain over them and wraps the result in a dull material. The book page is handed out as a bare
 * painter, and its text sits at fixed pixels. Chance comes from hash, so a picture looks the same
 * each time it is painted.
 */
import type { Blocks } from './blocks';
import { hash } from './blocks';

/**
 * Taken from canvasMap, so the painters follow when its signature changes.
 */
type Paint = Parameters<Blocks['canvasMap']>[0];
export type ArtStyle = 'botanical' | 'landscape';

/** A branch with ten leaves on old paper. */
const botanical: Paint = (ink, w, h) => {
  ink.fillStyle = '#d4c9ad';
  ink.fillRect(0, 0, w, h);
  ink.strokeStyle = '#5f6c4e';
  ink.lineWidth = 4;
  ink.beginPath();
  ink.moveTo(0.49 * w, 0.86 * h);
  ink.bezierCurveTo(0.48 * w, 0.6 * h, 0.62 * w, 0.35 * h, 0.49 * w, 0.12 * h);
  ink.stroke();
  for (let i = 0; i < 10; i++) {
    const s = i % 2 ? -1 : 1;
    // Each leaf moves and turns the canvas for itself; without save and restore the shifts would
    // add up from leaf to leaf.
    ink.save();
    ink.translate(w * (0.51 + 0.025 * Math.sin(0.55 * i)), h * (0.2 + 0.057 * i));
    ink.rotate(0.63 * s);
    ink.fillStyle = ['#68745b', '#7e8865', '#555f4b'][i % 3]!;
    ink.beginPath();
    // The leaf's middle lies 0.074 of the width from the stem and its half length is 0.085, so its
    // inner end overlaps the branch. The sign sends leaves right and left in turn.
    ink.ellipse(0.074 * w * s, 0, 0.085 * w, 0.025 * h, 0, 0, 2 * Math.PI);
    ink.fill();
    ink.restore();
  }
};

/** A path between hills under a pale sun. */
const landscape: Paint = (ink, w, h) => {
  ink.fillStyle = '#c1baa0';
  ink.fillRect(0, 0, w, h);
  const sky = ink.createLinearGradient(0, 0, 0, 0.7 * h);
  sky.addColorStop(0, '#b7bcb0');
  sky.addColorStop(1, '#ded0aa');
  ink.fillStyle = sky;
  ink.fillRect(0, 0, w, h);
  ink.fillStyle = '#e4d5ad';
  ink.beginPath();
  ink.arc(0.73 * w, 0.25 * h, 0.065 * w, 0, 2 * Math.PI);
  ink.fill();
  // Painted from far to near: the ridges sit around 0.45, 0.565, 0.68 and 0.795 of the height, and
  // each hill is filled to the bottom, covering part of the one before.
  for (const [i, colour] of ['#9b9f88', '#7e8b74', '#626f57', '#4e5f47'].entries()) {
    ink.fillStyle = colour;
    ink.beginPath();
    ink.moveTo(0, h);
    // Runs past the right edge because the width need not be a multiple of ten: at 512 the last
    // points are 510 and 520, so no strip stays open.
    for (let x = 0; x <= w + 10; x += 10)
      ink.lineTo(
        x,
        h * (0.45 + 0.115 * i) +
          0.055 * h * Math.sin((5 * x) / w + 0.9 * i) +
          0.014 * h * Math.sin((12 * x) / w + i),
      );
    ink.lineTo(w, h);
    ink.fill();
  }
  ink.fillStyle = '#a7aa93';
  ink.beginPath();
  // Down the left bank, across the lower edge and back up the right bank: 0.05 of the width at the
  // far end and 0.25 in front.
  ink.moveTo(0.48 * w, 0.61 * h);
  ink.bezierCurveTo(0.75 * w, 0.73 * h, 0.19 * w, 0.8 * h, 0.45 * w, h);
  ink.lineTo(0.7 * w, h);
  ink.bezierCurveTo(0.4 * w, 0.81 * h, 0.86 * w, 0.77 * h, 0.53 * w, 0.61 * h);
  ink.fill();
};

const PAINTERS = { botanical, landscape };

/** A picture with the grain of its paper. */
export const artwork = ({ physical, canvasMap }: Blocks, style: ArtStyle) =>
  physical('#ffffff', {
    roughness: 0.92,
    envMapIntensity: 0.2,
    map: canvasMap(
      (ink, w, h) => {
        // The painters fill the whole canvas, so the grain has to come after them.
        PAINTERS[style](ink, w, h);
        for (let i = 0; i < 15_000; i++) {
          ink.fillStyle = hash(i, 1) > 0.5 ? 'rgba(255,244,212,0.035)' : 'rgba(46,44,31,0.025)';
          ink.fillRect(w * hash(i, 3), h * hash(i, 7), 1 + 3 * hash(i, 9), 1);
        }
      },
      512,
      640,
    ),
  });

const LINES = [
  'La lumière du matin descend',
  'sur les feuilles encore humides.',
  'Au printemps, chaque allée change',
  'de couleur et de parfum.',
  'L’été repose sous les tilleuls,',
  'l’automne dore les poiriers,',
  'et l’hiver dessine les branches.',
];

/** A page of a book about a garden. */
export const page: Paint = (ink, w, h) => {
  ink.fillStyle = '#e2d8bd';
  ink.fillRect(0, 0, w, h);
  ink.fillStyle = 'rgba(92,76,49,0.04)';
  for (let i = 0; i < 3500; i++) ink.fillRect(w * hash(i, 2), h * hash(i, 6), 1, 1);
  ink.fillStyle = '#635b47';
  ink.textAlign = 'center';
  ink.font = '22px Georgia';
  ink.fillText('L E   J A R D I N', w / 2, 62);
  ink.font = 'italic 13px Georgia';
  ink.fillText('Études de la nature', w / 2, 88);
  ink.textAlign = 'left';
  ink.font = '12px Georgia';
  // The seven lines are repeated three times, from 132 down to 432. That suits the 384 by 512 page
  // asked for by the open book; a smaller canvas would cut the text off.
  for (let line = 0; line < 21; line++) ink.fillText(LINES[line % LINES.length]!, 42, 132 + 15 * line);
};
