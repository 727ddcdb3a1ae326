import { spot } from '../kit/lofts';
import { around, type Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** Three legs and a disc. */
export const birchStool: SeatDesign = {
  cover: 'fabric',
  finish: { timber: { rough: 0.55 }, metal: { rough: 0.95, metal: 0 } },
  draw({ limb, pad, spindle, timber, cover, metal }, top) {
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
    const round = around(28, (angle) => [Math.cos(angle) * 0.2, Math.sin(angle) * 0.2] as [number, number]);
    return {
      legs,
      sitting: [timber(pad(round, 0.04, { soft: 0.012, dome: 0 }), [0, top - 0.04, 0])],
    };
  },
};
