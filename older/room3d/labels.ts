import { clamp } from '../../shared/values';

/** The middle of the lower edge, and the size. */
export interface Label {
  x: number;
  y: number;
  width: number;
  height: number;
}

const TRIES = 4;
const STEP = 14;

/** Moves names up until none covers another. One that finds no room stands aside for nobody after it. */
export function spreadLabels(labels: readonly Label[], areaWidth: number): Label[] {
  const placed: Label[] = [];
  return labels.map((wanted) => {
    const { width, height } = wanted;
    const label = {
      ...wanted,
      x: clamp(wanted.x, width / 2 + 3, areaWidth - width / 2 - 3),
      y: Math.max(height + 2, wanted.y),
    };
    for (let tries = 0; tries < TRIES; tries++) {
      if (placed.every((other) => isClear(label, other))) {
        placed.push(label);
        break;
      }
      label.y = Math.max(height + 2, label.y - STEP);
    }
    return label;
  });
}

const isClear = (a: Label, b: Label) =>
  Math.abs(a.x - b.x) >= (a.width + b.width) / 2 + 3 ||
  a.y + 2 <= b.y - b.height ||
  b.y + 2 <= a.y - a.height;
