/*
 * Bends a leather drum around a round seat, lays a wooden rail on its rim and adds a seam and a
 * row of tacks. Drum, rail and seam are all computed from the same list of angles, so they follow
 * one curve. A padded chip is put together flat and then leaned back as a single part.
 */
import type { Spot } from '../kit/lofts';
import { around, type Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** The armchair of the club: a leather drum under one bent rail of walnut. */
export const clubBarrel: SeatDesign = {
  cover: 'leather',
  draw(
    {
      part,
      skin,
      stitches,
      limb,
      board,
      cushion,
      outline,
      timber,
      metal,
      cover,
      lining,
      thread,
      upholstered,
      tapered,
    },
    top,
  ) {
    // Covers 1.75 radians to either side of the rear and leaves the front open.
    const turns = Array.from({ length: 17 }, (_, index) => Math.PI + (index / 16 - 0.5) * 3.5);
    const place = (angle: number, far: number, y: number): Point => [
      Math.sin(angle) * far,
      y,
      Math.cos(angle) * far * 0.97,
    ];
    const [inner, outer, foot, rim] = [0.232, 0.305, top - 0.07, top + 0.29];
    // Each profile climbs the inside, crosses the rim and comes down the outside. The order and
    // number of points have to agree from one angle to the next for the skin to join them.
    const drum = skin(
      turns.map((angle): Point[] => [
        place(angle, inner, foot),
        place(angle, inner - 0.008, top + 0.12),
        place(angle, inner, rim),
        place(angle, outer, rim),
        place(angle, outer, foot + 0.03),
        place(angle, outer - 0.02, foot),
      ]),
    );
    // Runs at 0.268, midway between the inner and outer wall.
    const rail = turns.map((angle) => place(angle * 1.0, 0.268, rim + 0.012));
    // Leaves out the first and last angle, so the stitching ends short of the drum's edges.
    const seam = turns.slice(1, -1).map((angle) => place(angle, inner - 0.006, rim - 0.05));
    const tacks = around(15, (_, index) => {
      const angle = Math.PI + (index / 14 - 0.5) * 3.3;
      return metal(
        limb(
          [place(angle, outer - 0.004, foot + 0.05), place(angle, outer + 0.006, foot + 0.05)],
          [0.011, 0.004],
          { sides: 5 },
        ),
      );
    });
    // A chip from the bank, large enough to lean on.
    const chip = part(
      '',
      lining(cushion(outline(0.29, 0.29, 2, 18), 0.07, { soft: 0.012, dome: 0.006 })),
      thread(cushion(outline(0.15, 0.15, 2, 12), 0.02, { soft: 0.006, dome: 0.004 }), [0, 0, 0.062]),
      ...around(6, (angle) => {
        const at = (far: number, turn: number): Spot => [
          Math.cos(angle + turn) * far,
          Math.sin(angle + turn) * far,
        ];
        // Reaches to 0.15, just past the chip's radius of 0.145, and is cut thicker than the chip,
        // so the mark shows on the edge too.
        const mark = [at(0.105, -0.17), at(0.147, -0.17), at(0.15, 0), at(0.147, 0.17), at(0.105, 0.17)];
        return thread(board(mark, 0.076), [0, 0, 0.036]);
      }),
    );
    chip.position.set(0.01, top + 0.14, -0.17);
    chip.rotation.set(-0.25, 0, 0.2);
    return {
      legs: tapered(top - 0.1, 0.165, { spread: 1.35 }),
      sitting: upholstered(outline(0.5, 0.5, 2, 22), top),
      back: [
        cover(drum),
        timber(limb(rail, [0.03, 0.036, 0.036, 0.036, 0.03], { steps: 16, flat: 0.75 })),
        ...fine(thread(stitches(seam, [0, 0, 1], 0.018, false)), ...tacks),
      ],
      cushion: [chip],
    };
  },
};
