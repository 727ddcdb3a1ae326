/*
 * Draws a seat from one folded line seen from the side, widened into a plate that forms base, seat
 * and back at once. The light strips along both edges read the same line, so they follow when a
 * fold moves. Sign and cushions do not: their heights, depths and tilt are set by hand to match
 * the slope of the back. The metal material is given a glow and no metalness here, and it draws
 * the strokes of the sign.
 */
import { spot } from '../kit/lofts';
import type { Point } from '../kit/workshop';
import { around } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** One folded plate, edged in light, with the sign of a bar on its back. */
export const neonAlley: SeatDesign = {
  cover: 'fabric',
  finish: {
    timber: { rough: 0.5, surface: undefined },
    metal: { colour: 0xffb347, rough: 0.6, metal: 0, glow: 0.6 },
    thread: { glow: 0.75 },
  },
  draw({ limb, strap, cushion, outline, pad, timber, metal, cover, lining, thread }, top) {
    // From the front along the floor to the back, up to the front of the seat, back across it,
    // then up the back. The order matters, since neighbours in the list become faces.
    const fold: Point[] = [
      spot(0, 0.018, 0.24),
      spot(0, 0.018, -0.25),
      spot(0, top - 0.07, 0.24),
      spot(0, top - 0.04, -0.22),
      spot(0, top + 0.62, -0.36),
    ];
    const plate = strap(fold, 0.48, 0.034);
    const edges = [-1, 1].flatMap((side) =>
      fold.slice(1).map((to, index) => {
        // Because slice drops the first point, `index` already names the point before `to`. Five
        // points give four strips on each side.
        const from = fold[index]!;
        return thread(
          limb(
            [
              [side * 0.245, from[1], from[2]],
              [side * 0.245, to[1], to[2]],
            ],
            0.008,
            { sides: 4 },
          ),
        );
      }),
    );
    // The ring is left open here; the first point is repeated below to close it.
    const ring = around(16, (angle): Point => [Math.sin(angle) * 0.1, Math.cos(angle) * 0.1, 0]);
    // Lit on both sides of the back: those who sit across read it too.
    const sign = [-0.311, -0.353].flatMap((z) => [
      thread(limb([...ring, ring[0]!], 0.009, { steps: 16, sides: 4 }), [0, top + 0.49, z], [-0.21, 0, 0]),
      ...[spot(-0.068, 0.03), spot(-0.052, -0.018)].map(([wide, y]) =>
        metal(
          limb([spot(wide!, y!, 0), spot(-wide!, y!, 0)], 0.008, { sides: 4 }),
          [0, top + 0.49, z],
          [-0.21, 0, 0],
        ),
      ),
      ...[-0.032, 0.032].map((x) =>
        metal(
          limb([spot(x, 0.03, 0), spot(x * 1.2, -0.068, 0)], 0.008, { sides: 4 }),
          [0, top + 0.49, z],
          [-0.21, 0, 0],
        ),
      ),
    ]);
    return {
      legs: [timber(plate)],
      sitting: [cover(pad(outline(0.43, 0.42, 7, 16), 0.06), [0, top - 0.055, 0.01])],
      back: [
        cover(cushion(outline(0.4, 0.31, 7, 16), 0.05), [0, top + 0.2, -0.258], [-0.21, 0, 0]),
        ...fine(...edges, ...sign),
      ],
      cushion: [
        lining(
          cushion(outline(0.3, 0.12, 4, 12), 0.06, { soft: 0.028 }),
          [0, top + 0.13, -0.2],
          [-0.21, 0, 0],
        ),
      ],
    };
  },
};
