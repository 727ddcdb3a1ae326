import { type Spot, spot } from '../kit/lofts';
import type { Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

/** A stall from a chapel: a pointed arch between two pinnacles, and walls instead of arms. */
export const manorCathedra: SeatDesign = {
  cover: 'fabric',
  finish: { timber: { rough: 0.6 }, metal: { rough: 0.5 } },
  draw({ THREE, limb, board, cushion, spindle, outline, timber, metal, cover, lining, pad, pillow }, top) {
    const arch = (half: number, foot: number, spring: number, peak: number, steps = 6): Spot[] => {
      const rise = Array.from({ length: steps + 1 }, (_, step): Spot => {
        const share = step / steps;
        return [
          half * (1 - share) ** 0.62,
          spring + (peak - spring) * Math.sin((share * Math.PI) / 2) ** 1.1,
        ];
      });
      return [
        [half, foot],
        ...rise,
        ...rise
          .slice(0, -1)
          .reverse()
          .map(([x, y]): Spot => [-x, y]),
        [-half, foot],
      ];
    };
    const wall = new THREE.Shape(arch(0.25, 0, 0.62, 1.02).map(([x, y]) => new THREE.Vector2(x, y)));
    const clover = (x: number, y: number) => {
      const hole = new THREE.Path();
      for (let at = 0; at < 12; at++) {
        const angle = -(at / 12) * Math.PI * 2 + Math.PI / 2;
        const far = at % 4 === 0 ? 0.052 : at % 4 === 2 ? 0.026 : 0.044;
        hole[at ? 'lineTo' : 'moveTo'](x + Math.cos(angle) * far, y + Math.sin(angle) * far);
      }
      wall.holes.push(hole);
    };
    clover(0, 0.8);
    const pinnacle = (x: number): ReturnType<typeof timber>[] => [
      timber(limb([spot(x, 0, -0.25), spot(x, top + 0.78, -0.25)], 0.034, { sides: 4 })),
      timber(
        spindle([spot(0.046, 0), spot(0.046, 0.02), spot(0.026, 0.05), spot(0, 0.2)], 4),
        [x, top + 0.78, -0.25],
        [0, Math.PI / 4, 0],
      ),
    ];
    const side: Spot[] = [
      spot(-0.25, 0),
      spot(0.25, 0),
      spot(0.25, top + 0.1),
      spot(0.2, top + 0.2),
      spot(0.05, top + 0.2),
      spot(-0.08, top + 0.28),
      spot(-0.25, top + 0.5),
    ];
    const nails = Array.from({ length: 10 }, (_, index) =>
      metal(spindle([spot(0.011, 0), spot(0, 0.009)], 4).rotateX(Math.PI / 2), [
        -0.225 + index * 0.05,
        top - 0.13,
        0.25,
      ]),
    );
    return {
      legs: [
        timber(
          board([spot(-0.25, 0), spot(0.25, 0), spot(0.25, top - 0.09), spot(-0.25, top - 0.09)], 0.03),
          [0, 0, 0.235],
        ),
        ...fine(...nails),
      ],
      sitting: [cover(pad(outline(0.49, 0.47, 8, 16), 0.09), [0, top - 0.09, 0])],
      back: [
        timber(board(wall, 0.035), [0, top - 0.05, -0.255]),
        ...[-0.27, 0.27].flatMap(pinnacle),
        ...[-0.268, 0.268].map((x) => timber(board(side, 0.03), [x, 0, 0], [0, -Math.PI / 2, 0])),
        ...fine(
          lining(cushion(arch(0.19, 0.03, 0.45, 0.68, 4), 0.035, { soft: 0.014 }), [0, top - 0.02, -0.24]),
          timber(limb([spot(0, 0, 0), spot(0, 0.12, 0)] as Point[], [0.022, 0.004], { sides: 4 }), [
            0,
            top + 0.96,
            -0.255,
          ]),
        ),
      ],
      cushion: [pillow([0, top + 0.11, -0.12])],
    };
  },
};
