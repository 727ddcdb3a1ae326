/*
 * Draws a stool from three splayed legs with metal feet, a round wooden seat and a loose piece of
 * felt. Each leg is built together with its foot and the tenon end above it, from one shared
 * angle, so the three stay in line.
 */
import { type Spot, spot } from '../kit/lofts';
import { around, type Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** Three legs and a disc. */
export const birchStool: SeatDesign = {
  cover: 'fabric',
  finish: { timber: { rough: 0.55 }, metal: { rough: 0.95, metal: 0 } },
  draw({ limb, pad, spindle, timber, cover, metal, outline }, top) {
    const legs = around(3, (angle) => {
      const at = (far: number, y: number): Point => [Math.sin(angle) * far, y, Math.cos(angle) * far];
      return [
        timber(limb([at(0.252, 0.012), at(0.15, top - 0.02)], [0.014, 0.025], { sides: 8 })),
        ...fine(
          metal(limb([at(0.256, 0), at(0.25, 0.016)], 0.017, { sides: 8 })),
          // The tenon shows in the seat.
          cover(spindle([spot(0.019, 0), spot(0.017, 0.002), spot(0.0001, 0.0021)], 10), at(0.146, top)),
        ),
      ];
    }).flat();
    const round = outline(0.4, 0.4, 2, 28);
    // A piece of felt for those who like it softer.
    const diamond = around(16, (angle): Spot => {
      // The power is taken of the absolute value, because a negative number to the power 2.3 is
      // NaN. Halfway between two points both factors are about 0.45, under the 0.5 of a straight
      // edge, so the sides curve inwards.
      const bent = (value: number) => Math.sign(value) * Math.abs(value) ** 2.3;
      return [bent(Math.cos(angle)) * 0.085, bent(Math.sin(angle)) * 0.115];
    });
    return {
      legs,
      sitting: [timber(pad(round, 0.04, { soft: 0.012, dome: 0 }), [0, top - 0.04, 0])],
      cushion: [cover(pad(diamond, 0.008, { soft: 0.003, dome: 0, laidOn: true }), [0, top, 0])],
    };
  },
};
