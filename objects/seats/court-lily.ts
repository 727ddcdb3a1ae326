/*
 * Draws an armchair and hands its pieces over in the groups that drawSeat expects. Heights above
 * the seat are measured from top, so the back and arms follow when it changes. The back, with its
 * lily, is built around its own origin and then moved as a whole, while arms and posts are placed
 * directly in the seat's space. Small parts pass through fine, which stops them casting shadows.
 */
import { type Spot, spot } from '../kit/lofts';
import { around, type Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** Carved and gilded all around; a lily as tall as a hand stands on its back. */
export const courtLily: SeatDesign = {
  cover: 'velvet',
  footstool: true,
  finish: { timber: { rough: 0.34, metal: 0.55 } },
  draw(
    {
      part,
      limb,
      cushion,
      outline,
      curve,
      tufted,
      timber,
      metal,
      cover,
      lining,
      corners,
      upholstered,
      pillow,
    },
    top,
  ) {
    // Corners hold only 1 and -1, so one factor for x and z keeps each leg on its diagonal. The
    // last point is at 0.35 for a top of 0.45; with a top under 0.38 it would fall below the bend
    // at 0.28.
    const legs = corners.map(([x, z]) => {
      const at = (far: number, y: number): Point => [x * far, y, z * far];
      return timber(
        limb(
          [at(0.25, 0.012), at(0.2, 0.07), at(0.19, 0.16), at(0.24, 0.28), at(0.2, top - 0.1)],
          [0.024, 0.012, 0.016, 0.026, 0.03],
          { steps: 6, sides: 5 },
        ),
      );
    });
    // A cartouche: wide shoulders, a waist, and a raised middle.
    const cartouche = (grow: number) =>
      curve(
        around(22, (angle): Spot => {
          // Straight up, both waves stand at 1 and the radius is 0.335; straight down, the second
          // turns to -1 and leaves 0.275.
          const wave = 0.27 + 0.035 * Math.cos(4 * angle) + 0.03 * Math.sin(3 * angle + Math.PI);
          return [Math.cos(angle) * (wave + grow), 0.36 + Math.sin(angle) * (wave + 0.06 + grow)];
        }),
      );
    const oval = outline(0.5, 0.62, 2.2, 16).map(([x, y]): Spot => [x, y + 0.36]);
    const petal = (points: Point[], thick: number[]) =>
      metal(limb(points, thick, { steps: 3, sides: 5, flat: 0.45 }));
    const lily = part(
      '',
      petal([spot(0, -0.02, 0), spot(0, 0.12, 0.01), spot(0, 0.27, 0)], [0.02, 0.062, 0.045, 0.002]),
      ...[-1, 1].map((side) =>
        petal(
          [
            spot(side * 0.02, -0.02, 0),
            spot(side * 0.07, 0.11, 0),
            spot(side * 0.15, 0.15, 0),
            spot(side * 0.165, 0.06, 0),
          ],
          [0.016, 0.036, 0.036, 0.008],
        ),
      ),
      ...fine(metal(limb([spot(-0.075, 0.035, 0.008), spot(0.075, 0.035, 0.008)], 0.019, { sides: 5 }))),
    );
    lily.position.set(0, 0.68, 0.01);
    const back = part(
      '',
      timber(cushion(cartouche(0.035), 0.045, { soft: 0.018, dome: 0 })),
      ...fine(cover(cushion(oval, 0.033, { soft: 0.03, laidOn: true, dome: 0 }), [0, 0, 0.02])),
      ...tufted(4, 5, (x, y): Point => {
        // Grows from 0.135 at y 0 to 0.225 at y 0.5 and shrinks again. Further than 0.625 from the
        // middle the root would give NaN.
        const wide = 0.225 * Math.sqrt(1 - (Math.abs(y - 0.5) * 1.6) ** 2);
        return [x * wide, 0.12 + y * 0.48, 0.09 - x * x * 0.012];
      }),
      lily,
    );
    // The back turns around its own origin near the lower edge, so its upper end leans away from
    // the sitter and takes the lily along.
    back.position.set(0, top + 0.02, -0.24);
    back.rotation.x = -0.13;
    const arms = [-1, 1].flatMap((side) => [
      timber(
        limb(
          [
            spot(side * 0.24, top + 0.3, -0.26),
            spot(side * 0.31, top + 0.25, -0.08),
            spot(side * 0.32, top + 0.22, 0.12),
            spot(side * 0.3, top + 0.14, 0.17),
            spot(side * 0.29, top + 0.17, 0.11),
          ],
          [0.016, 0.02, 0.024, 0.02, 0.012],
          { steps: 7, sides: 5 },
        ),
      ),
      timber(
        limb(
          [
            spot(side * 0.26, top - 0.06, 0.12),
            spot(side * 0.31, top + 0.08, 0.06),
            spot(side * 0.32, top + 0.21, 0.08),
          ],
          0.014,
          { steps: 3, sides: 5 },
        ),
      ),
      ...fine(
        lining(
          limb(
            [spot(side * 0.315, top + 0.26, -0.07), spot(side * 0.323, top + 0.24, 0.07)],
            [0.014, 0.026, 0.014],
            { steps: 3 },
          ),
        ),
      ),
    ]);
    // They start below the seat's surface and overlap the back, whose lower edge lies near top +
    // 0.01, so no gap shows between the two.
    const posts = [-0.1, 0.1].map((x) =>
      timber(limb([spot(x, top - 0.08, -0.2), spot(x, top + 0.1, -0.235)], 0.016, { sides: 4 })),
    );
    return {
      legs,
      sitting: upholstered(outline(0.56, 0.52, 4, 16), top, { thick: 0.1 }),
      back: [back, ...arms, ...fine(...posts)],
      cushion: [pillow([0, top + 0.11, -0.13])],
    };
  },
};
