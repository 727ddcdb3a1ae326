/*
 * Draws a hollow ball seat as two skins, a lining and an outer shell, that meet at the rim of the
 * opening. Both come from the same function, which cuts a sphere into rings counted from the
 * middle of its back. The ball is built around its centre and then raised and tipped, while feet
 * and post stand on the floor by themselves. A small planet with a flat ring is the cushion.
 */
import { spot } from '../kit/lofts';
import { around, type Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { fine } from './joinery';

const RADIUS = 0.46;
/** How far the shell reaches around, from the middle of its back. */
const OPEN = 2.12;

/** A hollow ball lined with wool, on a star of five feet. */
export const orbitalBubble: SeatDesign = {
  cover: 'fabric',
  footstool: true,
  finish: { timber: { rough: 0.16, surface: undefined } },
  draw(
    { near, part, skin, limb, outline, pad, spindle, timber, metal, cover, lining, thread, ball: globe },
    top,
  ) {
    // `along` is the angle from the middle of the back: 0 lies at -z, and OPEN gives a rim 0.24 in
    // front of the centre. Rings have the same number of points, so neighbours can be joined point
    // to point.
    const rings = (radius: number, from: number, to: number, steps: number) =>
      Array.from({ length: steps + 1 }, (_, step) => {
        const along = from + ((to - from) * step) / steps;
        return around(
          near ? 48 : 24,
          (angle): Point => [
            Math.cos(angle) * Math.sin(along) * radius,
            Math.sin(angle) * Math.sin(along) * radius,
            -Math.cos(along) * radius,
          ],
        );
      });
    // The lining runs from rim to back and the shell from back to rim, so the two are wound
    // opposite ways. The shell ends with two rings at the lining's radius, which fold it over the
    // edge and close the gap. Starting at 0.002 and not at 0 keeps the points of the smallest ring
    // apart.
    const ball = part(
      '',
      // Light falls into the opening, so it is the lining that throws the shadow.
      cover(skin(rings(RADIUS - 0.03, OPEN, 0.002, near ? 14 : 7), { hollow: true })),
      ...fine(
        timber(
          skin(
            [...rings(RADIUS, 0.002, OPEN, near ? 18 : 9), ...rings(RADIUS - 0.03, OPEN + 0.02, OPEN, 1)],
            {
              hollow: true,
            },
          ),
        ),
      ),
    );
    ball.position.set(0, top + 0.27, 0);
    // Tips the opening slightly upwards.
    ball.rotation.x = -0.22;
    const feet = around(5, (angle) =>
      metal(
        limb([spot(0, 0.1, 0), spot(Math.sin(angle) * 0.34, 0.022, Math.cos(angle) * 0.34)], [0.034, 0.02], {
          sides: 5,
        }),
      ),
    );
    const orbit = around(12, (angle): Point => [Math.sin(angle) * 0.16, 0, Math.cos(angle) * 0.16]);
    // Globe and ring are tilted together as one part.
    const planet = part(
      '',
      lining(globe(0.105)),
      thread(limb([...orbit, orbit[0]!], 0.026, { steps: 12, sides: 4, flat: 0.25 })),
    );
    planet.position.set(0.05, top + 0.11, -0.12);
    planet.rotation.set(0.2, 0, -0.35);
    // The post has fixed heights and ends at 0.27, while the lowest point of the shell is top -
    // 0.19. They meet only while `top` is no more than 0.46.
    return {
      legs: [...feet, metal(spindle([spot(0.03, 0.06), spot(0.03, 0.16), spot(0.12, 0.27)], 10))],
      sitting: [
        cover(pad(outline(0.6, 0.56, 2, 18), 0.11, { soft: 0.05, dome: 0.01 }), [0, top - 0.11, 0.03]),
      ],
      back: [ball],
      cushion: [planet],
    };
  },
};
