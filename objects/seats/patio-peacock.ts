/*
 * Builds a tall rattan chair from thin curved limbs: a fan-shaped back, a woven basket under the
 * seat and two arms that join them. The back is drawn around its own foot, then moved and tilted
 * as one part, while the basket and arms are placed directly in the chair's space. Their heights
 * count from the floor or from top, the seat level, so the chair follows a change of seat height.
 */
import { spot } from '../kit/lofts';
import { around, type Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** Rattan spread like a peacock's tail, on a waisted basket. */
export const patioPeacock: SeatDesign = {
  cover: 'fabric',
  draw({ part, limb, outline, spindle, timber, cover, lining, upholstered, pillow }, top) {
    // The angle runs from -0.9 to pi + 0.9, which leaves the hoop open at the bottom: at share 1
    // its ends lie near x 0.255 and -0.255, y 0.002. The count must be above 1, because the step
    // divides by count - 1.
    const oval = (share: number, count: number): Point[] =>
      around(count, (_, index) => {
        const angle = -0.9 + (index / (count - 1)) * (Math.PI + 1.8);
        return [
          Math.cos(angle) * 0.41 * share,
          0.37 + Math.sin(angle) * 0.47 * share,
          0.05 * Math.cos(angle) ** 2 * share,
        ];
      });
    const rays = around(15, (_, index) => {
      const angle = -0.62 + (index / 14) * (Math.PI + 1.24);
      // Same formula as the full hoop, so a ray ends on the rim. The middle ray, index 7, has the
      // angle pi / 2 and its tip at 0, 0.84, 0.
      const tip: Point = [Math.cos(angle) * 0.41, 0.37 + Math.sin(angle) * 0.47, 0.05 * Math.cos(angle) ** 2];
      return lining(
        limb([[Math.cos(angle) * 0.05, 0.13 + Math.sin(angle) * 0.04, -0.01], tip], 0.006, { sides: 4 }),
      );
    });
    // The eyes of the tail, woven where the rays cross the second hoop.
    const eyes = around(8, (_, index) => {
      const angle = -0.44 + (index / 7) * (Math.PI + 0.88);
      // The radii 0.32 and 0.367 are the rim's 0.41 and 0.47 times 0.78, the share of the second
      // hoop; change them together.
      return cover(spindle([spot(0.03, 0), spot(0, 0.012)], 5).rotateX(Math.PI / 2), [
        Math.cos(angle) * 0.32,
        0.37 + Math.sin(angle) * 0.367,
        0.03,
      ]);
    });
    const tail = part(
      '',
      timber(limb(oval(1, 13), 0.022, { steps: 22, sides: 5 })),
      ...fine(
        ...eyes,
        lining(limb(oval(0.78, 9), 0.009, { steps: 15, sides: 4 })),
        lining(limb(oval(0.5, 9), 0.009, { steps: 12, sides: 4 })),
        ...rays,
      ),
    );
    tail.position.set(0, top - 0.05, -0.25);
    tail.rotation.x = -0.12;
    // Two sets of eleven canes lean opposite ways. Both pass the waist at an unturned angle, so
    // they cross there in pairs, just inside the 0.17 hoop at the same height.
    const canes = [-1, 1].flatMap((side) =>
      around(11, (angle) => {
        const at = (turn: number, far: number, y: number): Point => [
          Math.sin(angle + turn) * far,
          y,
          Math.cos(angle + turn) * far,
        ];
        return lining(
          limb(
            [at(side * 0.5, 0.245, 0.01), at(0, 0.165, top * 0.42), at(-side * 0.5, 0.25, top - 0.1)],
            0.008,
            { steps: 2, sides: 4 },
          ),
        );
      }),
    );
    // The y given is the hoop's middle: 0.013 spans 0.001 to 0.025, just clear of the floor.
    const hoop = (far: number, y: number) =>
      timber(
        spindle(
          [
            spot(far - 0.014, y - 0.012),
            spot(far + 0.006, y - 0.012),
            spot(far + 0.006, y + 0.012),
            spot(far - 0.014, y + 0.012),
          ],
          16,
        ),
      );
    // The front end lies about 0.254 from the axis at top - 0.1, where the canes end at 0.25.
    const arms = [-1, 1].map((side) =>
      timber(
        limb(
          [
            spot(side * 0.36, top + 0.22, -0.26),
            spot(side * 0.35, top + 0.19, -0.02),
            spot(side * 0.3, top + 0.1, 0.15),
            spot(side * 0.205, top - 0.1, 0.15),
          ],
          0.017,
          { steps: 6, sides: 5 },
        ),
      ),
    );
    return {
      legs: [hoop(0.25, 0.013), ...fine(hoop(0.17, top * 0.42), ...canes)],
      sitting: upholstered(outline(0.52, 0.5, 2, 22), top, { sewn: false }),
      back: [tail, ...arms],
      cushion: [pillow([0, top + 0.12, -0.16])],
    };
  },
};
