/*
 * Builds a two-seat railway bench: a buttoned back, two seat pads, closed end panels, and a
 * luggage rack with a suitcase on it. The back and the suitcase are assembled as parts around
 * their own origins and then placed; the rest is set directly in the bench's space. Widths mostly
 * derive from one half-width constant, but the rack and pillows have fixed positions and must be
 * adjusted by hand.
 */
import { spot } from '../kit/lofts';
import type { Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/**
 * Half the bench's width; the middle of the bench is x 0.
 */
const HALF = 0.54;

/** Room for two, buttoned velvet, and a luggage rack above the heads. */
export const wagonBench: SeatDesign = {
  cover: 'velvet',
  draw({ part, limb, board, tufted, pad, outline, spindle, timber, metal, cover, lining, pillow }, top) {
    // The origin is at seat level, so the lower edge at 0.1 - top comes out near 0.1 above the
    // floor. A button position of x 1, y 1 lands at 0.495, 0.52, inside the plank's edges of 0.54
    // and 0.56.
    const rear = part(
      '',
      timber(
        board([spot(-HALF, 0.1 - top), spot(HALF, 0.1 - top), spot(HALF, 0.56), spot(-HALF, 0.56)], 0.04),
      ),
      ...tufted(12, 6, (x, y): Point => [x * (HALF - 0.045), 0.02 + y * 0.5, 0.095]),
      timber(limb([spot(-HALF, 0.57, 0.01), spot(HALF, 0.57, 0.01)], 0.032)),
    );
    rear.position.set(0, top, -0.25);
    // Tilting around seat level moves the upper edge backward and the lower edge slightly forward.
    // The rack's brackets start where the tilted rail ends up.
    rear.rotation.x = -0.1;
    // The rails rise toward the front like their brackets: top + 0.853 at z -0.32 and top + 0.875
    // at z -0.1.
    const rack = [
      ...[-0.48, 0.48].map((x) =>
        metal(
          limb([spot(x, top + 0.57, -0.31), spot(x, top + 0.84, -0.33), spot(x, top + 0.88, -0.1)], 0.01, {
            steps: 5,
            sides: 5,
          }),
        ),
      ),
      ...[-0.32, -0.21, -0.1].map((z) =>
        metal(
          limb(
            [spot(-0.52, top + 0.865 + (z + 0.2) * 0.1, z), spot(0.52, top + 0.865 + (z + 0.2) * 0.1, z)],
            0.008,
            { sides: 4 },
          ),
        ),
      ),
    ];
    // Each pad is 0.49 wide with its centre at 0.245, so the two meet exactly in the middle and
    // end 0.05 short of the half width.
    const seats = [-1, 1].map((side) =>
      cover(pad(outline(HALF - 0.05, 0.5, 6, 16), 0.12, { soft: 0.04, dome: 0.016 }), [
        side * (HALF / 2 - 0.025),
        top - 0.12,
        0.03,
      ]),
    );
    // The panel is drawn from the side, with depth as its first coordinate. The quarter turn makes
    // that coordinate z, so 0.27 becomes the front edge and -0.32 the rear.
    const ends = [-1, 1].flatMap((side) => [
      timber(
        board(
          [
            spot(-0.28, 0.05),
            spot(0.25, 0.05),
            spot(0.27, top + 0.17),
            spot(0.1, top + 0.21),
            spot(-0.1, top + 0.24),
            spot(-0.26, top + 0.5),
            spot(-0.32, top + 0.5),
          ],
          0.035,
        ),
        [side * (HALF + 0.005), 0, 0],
        [0, -Math.PI / 2, 0],
      ),
      lining(
        limb([spot(side * HALF, top + 0.2, -0.12), spot(side * HALF, top + 0.19, 0.26)], 0.036, {
          steps: 1,
          flat: 0.8,
        }),
      ),
    ]);
    // The feet are 0.06 tall and the boards start at 0.05, so they overlap by 0.01.
    const feet = [-1, 1].flatMap((x) =>
      [-1, 1].map((z) =>
        metal(spindle([spot(0.016, 0), spot(0.03, 0.02), spot(0.018, 0.06)], 7), [
          x * (HALF - 0.03),
          0,
          z * 0.21,
        ]),
      ),
    );
    const case_ = part(
      '',
      lining(pad(outline(0.34, 0.2, 12, 12), 0.13, { soft: 0.01, dome: 0 })),
      metal(
        limb([spot(-0.04, 0.07, 0.11), spot(0, 0.1, 0.125), spot(0.04, 0.07, 0.11)], 0.006, {
          steps: 3,
          sides: 4,
        }),
      ),
    );
    // At this depth the rails' upper side is near top + 0.87, so the suitcase stands on them.
    case_.position.set(0.24, top + 0.87, -0.22);
    return {
      legs: [
        timber(
          board([spot(-HALF, 0.05), spot(HALF, 0.05), spot(HALF, top - 0.07), spot(-HALF, top - 0.07)], 0.03),
          [0, 0, 0.22],
        ),
        ...feet,
      ],
      sitting: seats,
      back: [rear, ...ends, ...fine(...rack), case_],
      cushion: [pillow([-0.3, top + 0.13, -0.1]), pillow([0.3, top + 0.13, -0.1])],
    };
  },
};
