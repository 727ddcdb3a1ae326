import type { Ink } from '../kit/canvas';
import type { Palette } from '../kit/model';

/** What is painted on a table's cover, around its middle, in metres; `x` and `y` reach to the stitched line. */
export type Inlay = (ink: Ink, at: { x: number; y: number; palette: Palette; random: () => number }) => void;

export type Dot = [x: number, y: number];

export const line = (ink: Ink, points: readonly Dot[]) => {
  ink.beginPath();
  for (const [x, y] of points) ink.lineTo(x, y);
  ink.stroke();
};

export function polygon(ink: Ink, points: readonly Dot[], filled = false) {
  ink.beginPath();
  for (const [x, y] of points) ink.lineTo(x, y);
  ink.closePath();
  if (filled) ink.fill();
  else ink.stroke();
}

export function circle(ink: Ink, radius: number, [x, y]: Dot = [0, 0], filled = false) {
  ink.beginPath();
  ink.arc(x, y, radius, 0, Math.PI * 2);
  if (filled) ink.fill();
  else ink.stroke();
}

/** A point on a circle, the first one away from the player, then clockwise. */
export const polar = (angle: number, reach: number): Dot => [
  Math.sin(angle) * reach,
  -Math.cos(angle) * reach,
];

export const lozenge = (ink: Ink, x: number, y: number, filled = false) =>
  polygon(
    ink,
    [
      [0, -y],
      [x, 0],
      [0, y],
      [-x, 0],
    ],
    filled,
  );

/** The points of a star, tips and hollows in turn. */
export const star = (tips: number, reach: number, hollow: number, start = 0): Dot[] =>
  Array.from({ length: tips * 2 }, (_, index) =>
    polar(start + (index / tips) * Math.PI, reach * (index % 2 ? hollow : 1)),
  );

/** Draws the same thing several times around the middle, each time turned outwards. */
export function turning(ink: Ink, count: number, draw: (index: number) => void, start = 0) {
  for (let index = 0; index < count; index++) {
    ink.save();
    ink.rotate(start + (index / count) * Math.PI * 2);
    draw(index);
    ink.restore();
  }
}
