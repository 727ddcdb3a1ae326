/*
 * Draws a seat whose back is a brass crescent around a padded disc sprinkled with small stars. The
 * moon is built around its own centre and only then raised, leaned and tilted, so disc and stars
 * keep their places in the crescent. Arms, posts and legs are placed straight from `top` and do
 * not follow the moon when it is moved. A larger star, smoothed and stuffed, serves as the
 * cushion.
 */
import { type Spot, spot } from '../kit/lofts';
import { around, type Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/**
 * Equal to the outer radius of the crescent, so the lowest point of the moon is level with `top`
 * before it is leaned.
 */
const HIGH = 0.4;

/** The back is the moon itself: a night-blue disc held by a brass crescent. */
export const moonWatch: SeatDesign = {
  cover: 'velvet',
  finish: { metal: { metal: 0.45, rough: 0.38 } },
  draw(
    {
      near,
      part,
      limb,
      cushion,
      board,
      outline,
      spindle,
      timber,
      metal,
      cover,
      thread,
      upholstered,
      tapered,
      curve,
      stuffed,
    },
    top,
  ) {
    // Both ends are included, so there is one point more than there are steps. The direction
    // follows from the angles: `to` below `from` runs clockwise.
    const arc = (
      x: number,
      radius: number,
      from: number,
      to: number,
      pieces: number,
      steps = near ? pieces * 2 : pieces,
    ) =>
      Array.from({ length: steps + 1 }, (_, step): Spot => {
        const angle = from + ((to - from) * step) / steps;
        return [x + Math.cos(angle) * radius, Math.sin(angle) * radius];
      });
    // The outer arc goes the long way around the left side and the inner one comes back clockwise,
    // which closes the outline at the horns. On the left the brass is widest, from x = -0.4 to
    // -0.13.
    const crescent = [...arc(0, 0.4, 0.62, Math.PI * 2 - 0.62, 22), ...arc(0.14, 0.27, 5.33, 0.95, 16)];
    // Each entry gives x, y and size. A fresh star is made for each, because scale changes a
    // geometry in place and a shared one would shrink again and again.
    const stars = (
      [
        spot(0.02, 0.14, 1),
        spot(0.16, 0.05, 0.7),
        spot(0.07, -0.1, 0.8),
        spot(0.19, -0.12, 0.5),
        spot(-0.04, 0.02, 0.5),
      ] as const
    ).map(([x, y, size]) => thread(star().scale(size, size, size), [x, y, 0.056]));
    function star() {
      return board(
        around(8, (angle, index): Spot => {
          // Long and short points take turns, so eight points give a star with four rays.
          const far = index % 2 ? 0.01 : 0.034;
          return [Math.cos(angle) * far, Math.sin(angle) * far];
        }),
        0.004,
      );
    }
    const moon = part(
      '',
      metal(board(crescent, 0.05, 0.008)),
      cover(cushion(outline(0.53, 0.53, 2, 20), 0.06, { dome: 0.006 }), [0.125, 0, -0.012]),
      ...fine(...stars),
    );
    moon.position.set(0, top + HIGH, -0.25);
    // The turn around z is applied first, then the lean. Both go around the centre of the moon, so
    // its lower edge comes forward by about 0.05 as the top goes back.
    moon.rotation.set(-0.12, 0, 0.3);
    // One star has come down and is soft.
    const fallen = curve(
      around(10, (angle, index): Spot => {
        // Ten points in turn give five rays, the first pointing straight up.
        const far = index % 2 ? 0.085 : 0.155;
        return [-Math.sin(angle) * far, Math.cos(angle) * far];
      }),
    );
    const arms = [-1, 1].flatMap((side) => {
      // From the back forward, then down to below the seat. The four thicknesses in the limb
      // belong to these four points, one each.
      const points: Point[] = [
        spot(side * 0.26, top + 0.24, -0.24),
        spot(side * 0.31, top + 0.22, -0.05),
        spot(side * 0.3, top + 0.17, 0.13),
        spot(side * 0.215, top - 0.1, 0.15),
      ];
      return [timber(limb(points, [0.016, 0.022, 0.022, 0.016], { steps: 7 }))];
    });
    const posts = [-1, 1].map((side) =>
      timber(limb([spot(side * 0.15, top - 0.06, -0.22), spot(side * 0.13, top + 0.2, -0.285)], 0.016)),
    );
    return {
      legs: tapered(top - 0.1, 0.17, { spread: 1.3 }),
      sitting: upholstered(outline(0.54, 0.52, 2, 22), top),
      back: [
        moon,
        ...arms,
        ...posts,
        ...fine(
          metal(spindle([spot(0.02, 0), spot(0.012, 0.02), spot(0, 0.03)], 6), [0.3, top + 0.24, -0.05]),
        ),
      ],
      cushion: [thread(stuffed(fallen, 0.11), [0.01, top + 0.13, -0.13], [-0.3, 0, 0.2])],
    };
  },
};
