import type { Ink } from '../../../objects/kit/canvas';

/** Cut or embroidered signs, as paths in boxes of the size named beside them. No phone swaps them for emojis. */
export const SUITS = [
  'M50 6 87 46A22.5 22.5 0 0 1 57 73Q58 86 68 94H32Q42 86 43 73A22.5 22.5 0 0 1 13 46Z',
  'M50 92 11 50A24.5 24.5 0 0 1 50 20A24.5 24.5 0 0 1 89 50Z',
  'M50 5Q62 32 86 50Q62 68 50 95Q38 68 14 50Q38 32 50 5Z',
  'M50 7A20 20 0 0 1 66 39A20 20 0 1 1 57 68Q58 84 68 94H32Q42 84 43 68A20 20 0 1 1 34 39A20 20 0 0 1 50 7Z',
];

/** 10 × 16. */
export const RUNES = [
  'M2 16V0M2 7 9 1M2 11 9 5',
  'M1 16V1L9 6V16',
  'M2 16V0M2 4 8 8 2 12',
  'M2 16V0M2 1 9 6M2 6 9 11',
  'M2 16V0L8 4 2 8 9 16',
  'M8 2 2 8 8 14',
  'M1 1 9 15M9 1 1 15',
  'M2 16V0L8 4 2 8',
  'M1 16V0M9 16V0M1 5 9 11',
  'M5 16V0M1 5 9 11',
  'M5 16V0',
  'M5 2 1 6 5 10M5 6 9 10 5 14',
  'M1 12 5 16V0L9 4',
  'M1 16V0L5 4 9 0M1 16 5 12 9 16',
  'M5 16V0M1 0 5 6 9 0',
  'M8 0 2 5 8 10 2 16',
];

/** From Aries to Pisces, 24 × 24. */
export const ZODIAC = [
  'M12 21V9C12 4 4 3 4 7.5Q4 10 6.5 10M12 9C12 4 20 3 20 7.5Q20 10 17.5 10',
  'M12 10.5A5.2 5.2 0 1 0 12.1 10.5ZM5 3Q7 10.5 12 10.5Q17 10.5 19 3',
  'M5 4Q12 8 19 4M5 20Q12 16 19 20M9 6V18M15 6V18',
  'M4 9.5Q10 3 20 7M7 8A2.6 2.6 0 1 0 7.1 8ZM20 14.5Q14 21 4 17M17 11A2.6 2.6 0 1 0 17.1 11Z',
  'M7.5 12A2.7 2.7 0 1 0 7.6 12ZM9.8 13.2Q5.5 4 11.5 4Q17.5 4 15 11Q12.5 19 16 20Q18.5 20.5 19 18',
  'M4 5Q6 5 6 8V18M6 8Q10 3 10 8V18M10 8Q14 3 14 8V17Q14 20 17 21M14 10Q19 6 18.5 11Q18 16 12 20',
  'M4 20H20M4 16H9.5Q6 13.5 6 10.5A6 6 0 0 1 18 10.5Q18 13.5 14.5 16H20',
  'M4 5Q6 5 6 8V18M6 8Q10 3 10 8V18M10 8Q14 3 14 8V17Q14 20 20 19M18 17 20.5 19 18 21',
  'M5 20 19 5M12 5H19V12M7 12 13 18',
  'M4 5Q7 5 7 9V16M7 9Q12 2 12 9V16Q12 21 8 21M12 15A3 3 0 1 1 15 18Q13 18 12 15',
  'M4 10 8 7 11 10 15 7 18 10 20 8M4 16 8 13 11 16 15 13 18 16 20 14',
  'M6 4Q12 12 6 20M18 4Q12 12 18 20M5 12H19',
];

/** Draws a sign around a point. The box is that of the path; `height` is what it measures on the canvas. */
export function sign(
  ink: Ink,
  path: string,
  [width, tall]: [width: number, height: number],
  at: [x: number, y: number],
  height: number,
  draw: 'fill' | 'stroke',
): void {
  const scale = height / tall;
  const outline = new Path2D();
  outline.addPath(new Path2D(path), {
    a: scale,
    d: scale,
    e: at[0] - (width / 2) * scale,
    f: at[1] - height / 2,
  });
  ink[draw](outline);
}
