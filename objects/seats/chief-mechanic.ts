/*
 * Assembles a leather chair from a cogwheel foot, a turned column, an upholstered seat, a tipped
 * back and two arms, with a woollen gear as its cushion. What has to tip with the back is made a
 * child of it and uses its coordinates, with y = 0 at the seat. The arms are built in the seat's
 * coordinates and stay level.
 */
import { type Spot, spot } from '../kit/lofts';
import { around, type Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** A tipped-back leather chair on a cogwheel; the key that winds it up sticks out of its back. */
export const chiefMechanic: SeatDesign = {
  cover: 'leather',
  draw(
    {
      part,
      limb,
      board,
      cushion,
      outline,
      tufted,
      spindle,
      timber,
      metal,
      lining,
      thread,
      stuffed,
      upholstered,
    },
    top,
  ) {
    const cog = around(44, (_angle, index): Spot => {
      const angle = (index / 44) * Math.PI * 2;
      // Two points out and two points in, so 44 points make 11 teeth.
      const far = index % 4 < 2 ? 0.275 : 0.225;
      return [Math.cos(angle) * far, Math.sin(angle) * far];
    });
    // The outline is drawn upright and has to be laid flat on the floor.
    const wheel = metal(board(cog, 0.035).rotateX(-Math.PI / 2), [0, 0.018, 0]);
    const column = metal(
      spindle(
        [
          spot(0.12, 0.035),
          spot(0.07, 0.07),
          spot(0.045, 0.1),
          spot(0.045, 0.2),
          spot(0.075, 0.22),
          spot(0.075, 0.27),
          spot(0.14, top - 0.11),
        ],
        10,
      ),
    );
    const [width, height] = [0.46, 0.6];
    // The x * x term brings the sides forward, so the tufting hugs the sitter.
    const leather = tufted(
      4,
      6,
      (x, y): Point => [x * width * 0.46, 0.05 + y * height * 0.84, 0.085 + x * x * 0.03],
      0.028,
    );
    const rivets = around(14, (_, index) => {
      // The first seven go up the left edge and the other seven up the right, both from 0.06 to
      // 0.51.
      const side = index < 7 ? -1 : 1;
      return metal(spindle([spot(0.009, 0), spot(0, 0.008)], 5).rotateX(Math.PI / 2), [
        side * 0.235,
        0.06 + (index % 7) * 0.075,
        0.072,
      ]);
    });
    const lobe = outline(0.11, 0.13, 2, 10);
    const key = part(
      '',
      metal(limb([spot(0, 0, 0), spot(0, 0, -0.16)], 0.016)),
      ...[-1, 1].map((side) => metal(board(lobe, 0.022), [side * 0.062, 0, -0.17])),
    );
    // Measured from the foot of the back, so the key leans with it.
    key.position.set(0, 0.34, -0.01);
    const back = part(
      '',
      timber(
        cushion(
          outline(width + 0.06, height, 4, 18).map(([x, y]): Spot => [x, y + height / 2]),
          0.055,
          { hug: 0.03, dome: 0 },
        ),
      ),
      ...leather,
      ...fine(...rivets),
      lining(
        limb(
          [spot(-0.17, height + 0.03, 0.05), spot(0.17, height + 0.03, 0.05)],
          [0.03, 0.055, 0.055, 0.03],
          { steps: 3, sides: 8 },
        ),
      ),
      key,
    );
    back.position.set(0, top, -0.25);
    back.rotation.x = -0.24;
    const arms = [-1, 1].flatMap((side) => [
      metal(
        limb(
          [
            spot(side * 0.25, top - 0.07, -0.12),
            spot(side * 0.33, top + 0.02, -0.08),
            spot(side * 0.31, top + 0.17, 0),
          ],
          0.015,
          { steps: 4 },
        ),
      ),
      lining(
        limb([spot(side * 0.31, top + 0.2, -0.2), spot(side * 0.31, top + 0.19, 0.18)], [0.03, 0.036, 0.03], {
          steps: 2,
          flat: 0.8,
        }),
      ),
    ]);
    // The wheel's little brother, in wool.
    const teeth = around(32, (_, index): Spot => {
      // Shifts the points in pairs, so teeth narrow towards the tip. The first four land at 0.62,
      // 1.38, 2.38 and 3.62 steps: a tip 0.76 wide, then a hollow 1.24 wide. With 32 points that
      // makes eight teeth.
      const angle =
        ((index + 0.5 + (index % 2 ? -0.12 : 0.12) * (index % 4 < 2 ? 1 : -1)) / 32) * Math.PI * 2;
      const far = index % 4 < 2 ? 0.155 : 0.122;
      return [Math.cos(angle) * far, Math.sin(angle) * far];
    });
    const gear = part(
      '',
      thread(stuffed(teeth, 0.11)),
      metal(
        spindle([spot(0.026, 0), spot(0.02, 0.01), spot(0, 0.012)], 7).rotateX(Math.PI / 2),
        [0, 0, 0.05],
      ),
    );
    gear.position.set(0.02, top + 0.14, -0.12);
    gear.rotation.set(-0.32, 0, 0.1);
    return {
      legs: [column, ...fine(wheel)],
      sitting: upholstered(outline(0.54, 0.52, 6, 16), top, { thick: 0.1 }),
      back: [back, ...arms],
      cushion: [gear],
    };
  },
};
