/*
 * Builds a chair whose back is a cage: bars rise from the seat, curl inwards and meet at a crown,
 * with two hoops around them and a ring and a bird on top. Heights are measured from `top`, the
 * height of the seat. The parts are returned sorted into legs, sitting, back and cushion.
 */
import { spot } from '../kit/lofts';
import { around, type Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** A birdcage with its front left open; the bird is at home. */
export const aviaryChair: SeatDesign = {
  cover: 'velvet',
  finish: { timber: { rough: 0.5, metal: 0.4, surface: undefined } },
  draw({ limb, outline, spindle, timber, metal, cover, lining, upholstered, tapered, pillow, part }, top) {
    const crown = top + 0.94;
    // Angle 0 points to the front, +z, and pi to the rear.
    const place = (angle: number, far: number, y: number): Point => [
      Math.sin(angle) * far,
      y,
      Math.cos(angle) * far,
    ];
    const bars = around(13, (_, index) => {
      // Spreads 13 bars over 4.1 radians centred on the rear, which leaves about 2.2 radians open
      // in front. The first and last frame the opening and are thicker.
      const angle = Math.PI + (index / 12 - 0.5) * 4.1;
      const strong = index === 0 || index === 12;
      return timber(
        limb(
          [
            place(angle, 0.28, top - 0.09),
            place(angle, 0.31, top + 0.4),
            place(angle, 0.25, top + 0.72),
            place(angle, 0.02, crown),
          ],
          strong ? 0.013 : 0.007,
          { steps: 5, sides: 4 },
        ),
      );
    });
    const hoop = (far: number, y: number) => {
      // Must keep the same 4.1 radians as the bars, so that the hoop ends meet the two outer ones.
      const points = around(11, (_, index) => place(Math.PI + (index / 10 - 0.5) * 4.1, far, y));
      return metal(limb(points, 0.008, { steps: 14, sides: 4 }));
    };
    // Eight points do not close by themselves; the first is added again when the ring is built.
    const ring = around(8, (angle): Point => [Math.sin(angle) * 0.035, Math.cos(angle) * 0.035, 0]);
    const bird = part(
      '',
      lining(
        limb(
          [spot(0, 0, -0.09), spot(0, 0.005, -0.03), spot(0, 0.02, 0.02), spot(0, 0.05, 0.045)],
          [0.006, 0.026, 0.03, 0.02, 0.016],
          { steps: 5 },
        ),
      ),
      metal(spindle([spot(0.007, 0), spot(0, 0.022)], 4).rotateX(Math.PI / 2), [0, 0.055, 0.056]),
    );
    // The ring's centre line peaks at `crown + 0.07`, so the bird's body rests on it instead of
    // hovering.
    bird.position.set(0.02, crown + 0.085, 0);
    bird.rotation.y = 0.9;
    fine(bird);
    return {
      legs: tapered(top - 0.1, 0.17, { spread: 1.3 }),
      sitting: upholstered(outline(0.54, 0.54, 2, 22), top, { sewn: false }),
      back: [
        ...bars,
        ...fine(
          hoop(0.312, top + 0.24),
          hoop(0.295, top + 0.56),
          metal(limb([...ring, ring[0]!], 0.007, { steps: 8, sides: 4 }), [0, crown + 0.035, 0]),
        ),
        bird,
        ...fine(cover(spindle([spot(0.03, 0), spot(0.034, 0.02), spot(0, 0.03)], 8), [0, crown - 0.01, 0])),
      ],
      cushion: [pillow([0, top + 0.12, -0.17])],
    };
  },
};
