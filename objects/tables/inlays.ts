/*
 * Draws patterns on the ink around the origin, with x and y as the reach to each side, so one
 * drawing fits tops of different sizes. The satisfies clause checks each entry as an Inlay and
 * still keeps the entry names known to the type.
 */
import { circle, type Inlay, lozenge, polar, polygon, star, turning } from './painting';

/** What is embroidered or let into more than one table. */
export const INLAYS = {
  none() {},
  lozenge(ink, { x, y }) {
    lozenge(ink, x, y);
    ink.setLineDash([0.001, 0.03]);
    ink.lineWidth = 0.012;
    lozenge(ink, x * 0.78, y * 0.78);
  },
  star(ink, { x, y }) {
    const radius = Math.min(x, y) * 0.92;
    for (const share of [1, 0.62]) polygon(ink, star(8, radius * share, 0.62));
    circle(ink, radius * 0.2);
  },
  waves(ink, { x, y }) {
    for (let row = -3; row <= 3; row++) {
      // Dividing by 3.6 keeps the root above zero: row 3 still reaches about 0.55 of x, so the
      // rows together fill an ellipse.
      const reach = x * Math.sqrt(1 - (row / 3.6) ** 2);
      ink.beginPath();
      for (let at = -reach; at <= reach; at += 0.02)
        ink.lineTo(at, (row / 3.6) * y + Math.sin(at * 22) * 0.018);
      ink.stroke();
    }
  },
  /** A compass of light and dark points, with a ring of degrees. */
  winds(ink, { x, y }) {
    const radius = Math.min(x, y) * 0.94;
    for (const share of [1, 0.9]) circle(ink, radius * share);
    turning(ink, 32, (index) => {
      const long = index % 4 === 0;
      polygon(ink, [polar(0, radius * (long ? 0.84 : 0.9)), polar(0, radius)]);
    });
    // The short diagonal points come first, so that the long ones are painted over them near the
    // middle.
    for (const [start, reach] of [
      [Math.PI / 4, 0.6],
      [0, 0.84],
    ] as const)
      turning(
        ink,
        4,
        () => {
          const tip = polar(0, radius * reach);
          for (const side of [-1, 1]) {
            ink.globalAlpha = side < 0 ? 0.8 : 0.35;
            polygon(ink, [[0, 0], polar((side * Math.PI) / 4, radius * 0.16), tip], true);
          }
        },
        start,
      );
  },
} satisfies Record<string, Inlay>;
