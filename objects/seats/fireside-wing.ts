/*
 * Draws a deep armchair whose back, ears and stitching form one leaning part, with arms, frame and
 * seat placed around it in the seat's own space. The plaid and its fringe are laid over the arm on
 * the +x side and returned with the pillow as accessories. Their measures follow the arm's, so
 * moving or thickening the arm means moving them too.
 */
import { type Spot, spot } from '../kit/lofts';
import type { Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { banded } from './fabrics';
import { fine } from './joinery';

/** Deep, with rolled arms and two ears against the draught. */
export const firesideWing: SeatDesign = {
  cover: 'fabric',
  footstool: true,
  finish: { lining: { colour: 0xf6e6c8, surface: banded('rgba(60,92,74,.62)', 11, { share: 0.42 }) } },
  draw(
    {
      part,
      limb,
      strap,
      cushion,
      outline,
      curve,
      pad,
      stitches,
      timber,
      cover,
      lining,
      thread,
      turned,
      pillow,
    },
    top,
  ) {
    // The outline widens with height, and its upper half is arched: at x 0 and y 0.39 the arch
    // adds about 0.047 and the edge reaches 0.807. At x 0.25 it adds nothing, and max keeps the
    // lower half unarched.
    const back: Spot[] = outline(0.5, 0.78, 4, 20).map(([x, y]) => [
      x * (1 + y * 0.12),
      y + 0.37 + (1 - (x / 0.25) ** 2) * Math.max(0, y) * 0.12,
    ]);
    const ear: Spot[] = [
      spot(0, 0),
      spot(0.1, 0.02),
      spot(0.17, 0.1),
      spot(0.2, 0.24),
      spot(0.21, 0.38),
      spot(0.17, 0.47),
      spot(0.09, 0.52),
      spot(0, 0.53),
    ];
    // Mirroring x turns the order of the points around, so the list is reversed to restore it. The
    // turn of about 1.35 then points each ear forwards and slightly outwards.
    const ears = [-1, 1].map((side) => {
      // Both have their good side towards the head.
      const line = curve(side < 0 ? ear.map(([x, y]): Spot => [-x, y]).reverse() : ear);
      return cover(
        cushion(line, 0.06, { soft: 0.025 }),
        [side * 0.29, 0.22, 0.02],
        [0, -side * (Math.PI / 2 - 0.22), 0],
      );
    });
    // The seam is the back's outline drawn in around its middle height of 0.37, and lies just in
    // front of the cushion at z 0.126.
    const leaning = part(
      '',
      cover(cushion(back, 0.12, { soft: 0.045, hug: 0.02 })),
      ...ears,
      ...fine(
        thread(
          stitches(
            back.map(([x, y]): Point => [x * 0.8, (y - 0.37) * 0.85 + 0.37, 0.126]),
            [0, 0, 1],
            0.02,
          ),
        ),
      ),
    );
    leaning.position.set(0, top - 0.04, -0.28);
    leaning.rotation.x = -0.14;
    // Each arm is an upright pad with a roll along its upper edge; a small wooden disc covers the
    // roll's front end at z 0.27.
    const arms = [-1, 1].flatMap((side) => [
      cover(pad(outline(0.1, 0.5, 6, 10), 0.26, { soft: 0.02 }), [side * 0.285, top - 0.12, 0.01]),
      cover(
        limb([spot(side * 0.295, top + 0.15, -0.26), spot(side * 0.295, top + 0.15, 0.27)], 0.062, {
          sides: 8,
        }),
      ),
      ...fine(
        timber(
          limb([spot(side * 0.295, top + 0.15, 0.265), spot(side * 0.295, top + 0.15, 0.28)], [0.04, 0.03], {
            sides: 8,
          }),
        ),
      ),
    ]);
    // A plaid lies over one arm, from the seat to the floor's side.
    const fall = (
      [
        [0.215, 0.03],
        [0.221, 0.13],
        [0.245, 0.198],
        [0.295, 0.222],
        [0.348, 0.197],
        [0.366, 0.13],
        [0.366, -0.02],
        [0.372, -0.17],
      ] as Spot[]
    ).map(([x, up]): Point => [0, top + up, x]);
    // The quarter turn carries z over to x, so the first number of each pair in fall becomes the
    // distance from the seat's middle. The highest pair, 0.295 and 0.222, lies 0.01 clear of the
    // roll, which is centred at 0.15 with a thickness of 0.062.
    const plaid = lining(strap(fall, 0.3, 0.012, { steps: 8 }).rotateY(Math.PI / 2), [0, 0, 0.05]);
    // Seven threads from z -0.085 to 0.185 stay within the plaid's width of -0.1 to 0.2 and begin
    // just inside its lower end.
    const fringe = Array.from({ length: 7 }, (_, index) => {
      const z = -0.085 + index * 0.045;
      return thread(
        limb([spot(0.371, top - 0.165, z), spot(0.376, top - 0.215, z + 0.004)], 0.006, { sides: 4 }),
      );
    });
    // Wooden frame and cushion overlap by 0.01, and the legs end inside the frame, at top - 0.17.
    return {
      legs: turned(
        [spot(0.013, 0), spot(0.02, 0.03), spot(0.012, 0.06), spot(0.026, 0.16), spot(0.03, top - 0.17)],
        0.23,
      ),
      sitting: [
        ...fine(
          timber(pad(outline(0.6, 0.54, 8, 16), 0.06, { soft: 0.008, dome: 0 }), [0, top - 0.18, 0]),
          cover(pad(outline(0.5, 0.57, 6, 16), 0.13, { soft: 0.045, dome: 0.02 }), [0, top - 0.13, 0.01]),
        ),
      ],
      back: [leaning, ...arms],
      cushion: [plaid, ...fringe, pillow([-0.03, top + 0.12, -0.08], 0.32, 0.24)],
    };
  },
};
