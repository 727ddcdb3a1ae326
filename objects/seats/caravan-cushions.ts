/*
 * Piles up three turned cushions and puts two bolsters behind them, one above the other. Tassels,
 * stitched bands and straps are placed with the same sizes and turns as the cushions they belong
 * to, so a change to a layer has to be repeated there.
 */
import { spot } from '../kit/lofts';
import { cloth } from '../kit/surfaces';
import type { Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** Three woven cushions in a pile, a bolster to lean on, and a tassel at every corner. */
export const caravanCushions: SeatDesign = {
  cover: 'fabric',
  height: 0.4,
  finish: { timber: { rough: 0.95, surface: cloth }, metal: { rough: 0.95, metal: 0 } },
  draw(
    { pad, cushion, limb, outline, spindle, stitches, cover, lining, timber, metal, thread, corners },
    top,
  ) {
    // `y` is the underside. With `top` at 0.4 the layers span 0 to 0.14, 0.13 to 0.27 and 0.26 to
    // 0.4, overlapping by 0.01 so that no gap shows.
    const layer = (cut: typeof cover, size: number, y: number, thick: number, turn: number) =>
      cut(
        pad(outline(size, size, 5.5, 20), thick, { soft: thick * 0.46, dome: 0.012 }),
        [0, y, 0],
        [0, turn, 0],
      );
    const tassels = [spot(0.33, 0.06, 0.08), spot(0.31, 0.19, -0.1), spot(0.295, top - 0.07, 0.04)].flatMap(
      ([far, y, turn]) =>
        corners.map(([x, z]) => {
          // Turns the corner about the y axis just as the layer is turned; the angles 0.08, -0.1
          // and 0.04 must match those given to `layer` below. The factor 0.88 draws the tassel in
          // to the rounded corner.
          const [sin, cos] = [Math.sin(turn!), Math.cos(turn!)];
          const at: Point = [(x * cos + z * sin) * far! * 0.88, y! - 0.05, (z * cos - x * sin) * far! * 0.88];
          return metal(spindle([spot(0, 0), spot(0.024, 0.016), spot(0.024, 0.034), spot(0, 0.05)], 5), at);
        }),
    );
    const bands = [-0.13, 0, 0.13].map((x) =>
      thread(
        stitches(
          [spot(x, top + 0.008, 0.19), spot(x, top + 0.014, 0), spot(x, top + 0.008, -0.19)],
          [0, 1, 0],
          0.03,
          false,
        ),
      ),
    );
    // The straps are 2 percent wider than the roll, so they show above the cloth. Turning one on
    // its side makes it run towards -x, and the 0.025 centres it again. The upper bolster starts
    // 0.015 below the top of the lower one, so it appears to rest on it.
    const bolster = (y: number, z: number, thick: number) => [
      lining(
        limb(
          [spot(-0.3, y, z), spot(-0.27, y, z), spot(0.27, y, z), spot(0.3, y, z)],
          [thick * 0.3, thick, thick, thick, thick, thick * 0.3],
          { steps: 5, sides: 10 },
        ),
      ),
      ...fine(
        ...[-1, 1].map((side) =>
          metal(
            limb([spot(side * 0.29, y, z), spot(side * 0.36, y - 0.03, z)], [0.012, 0.022], { sides: 5 }),
          ),
        ),
      ),
      ...fine(
        ...[-0.16, 0.16].map((x) =>
          cover(spindle([spot(thick * 1.02, 0), spot(thick * 1.02, 0.05)], 10).rotateZ(Math.PI / 2), [
            x + 0.025,
            y,
            z,
          ]),
        ),
      ),
    ];
    return {
      legs: [layer(timber, 0.64, 0, 0.14, 0.08)],
      sitting: [
        layer(lining, 0.6, 0.13, 0.14, -0.1),
        layer(cover, 0.57, top - 0.14, 0.14, 0.04),
        ...fine(...tassels, ...bands),
      ],
      back: [...bolster(top + 0.1, -0.22, 0.1), ...bolster(top + 0.27, -0.25, 0.085)],
      cushion: [
        cover(
          cushion(outline(0.26, 0.22, 3.4, 12), 0.08, { soft: 0.036, dome: 0.02 }),
          [0.1, top + 0.115, -0.09],
          [-0.5, 0.1, 0.2],
        ),
      ],
    };
  },
};
