/*
 * Builds a farmhouse chair with a sawn plank back, splayed legs and a shaped seat. The back starts
 * as a flat shape with a heart cut through it, gets its thickness and bolts, and is then moved and
 * tilted as one part. Seat and cushion are laid out in plan and set against top.
 */
import { type Spot, spot } from '../kit/lofts';
import { around, type Point } from '../kit/workshop';
import type { SeatDesign } from './draw';
import { banded } from './fabrics';
import { fine } from './joinery';

/** A plank sawn into a smiling outline, with a heart to carry it by. */
export const villageHeart: SeatDesign = {
  cover: 'fabric',
  finish: {
    cover: { rough: 0.5, surface: undefined },
    timber: { rough: 0.5 },
    lining: { surface: banded('rgba(201,58,34,.6)', 26) },
  },
  draw(
    {
      THREE,
      part,
      limb,
      board,
      outline,
      curve,
      pad,
      spindle,
      timber,
      metal,
      cover,
      lining,
      corners,
      cushion,
    },
    top,
  ) {
    // Right half only, from the foot upward; the left is mirrored and reversed below so the
    // outline stays one unbroken line.
    const half: Spot[] = [
      spot(0.085, 0),
      spot(0.08, 0.07),
      spot(0.12, 0.14),
      spot(0.21, 0.2),
      spot(0.245, 0.3),
      spot(0.21, 0.37),
      spot(0.2, 0.43),
      spot(0.235, 0.5),
      spot(0.2, 0.58),
      spot(0.1, 0.585),
    ];
    const plank = new THREE.Shape(
      curve([...half, [0, 0.64] as Spot, ...half.map(([x, y]): Spot => [-x, y]).reverse()], false).map(
        ([x, y]) => new THREE.Vector2(x, y),
      ),
    );
    // Twenty steps stop short of a full turn, so the first point is not repeated. The curve runs
    // clockwise, against the outline: index 0 is the notch at 0, 0.409, index 5 the right side at
    // 0.077, 0.404 and index 10 the point at 0, 0.303.
    const heart = new THREE.Path(
      around(20, (_, index) => {
        const angle = -(index / 20) * Math.PI * 2;
        const y =
          13 * Math.cos(angle) - 5 * Math.cos(2 * angle) - 2 * Math.cos(3 * angle) - Math.cos(4 * angle);
        return new THREE.Vector2(-16 * Math.sin(angle) ** 3 * 0.0048, 0.385 + y * 0.0048);
      }),
    );
    // The hole has to be in the shape before board gives it thickness.
    plank.holes.push(heart);
    // A z of 0.013 is half the plank's thickness of 0.026, which puts the bolts on its front face.
    const bolts = [-0.045, 0.045].map((x) =>
      metal(spindle([spot(0.013, 0), spot(0.009, 0.006)], 6).rotateX(Math.PI / 2), [x, 0.07, 0.013]),
    );
    const back = part('', timber(board(plank, 0.026, 0.004)), ...fine(...bolts));
    back.position.set(0, top - 0.03, -0.2);
    back.rotation.x = -0.2;
    const legs = corners.map(([x, z]) => {
      const at = (far: number, y: number): Point => [x * far, y, z * far];
      return timber(
        limb([at(0.26, 0), at(0.215, 0.2), at(0.17, top - 0.03)], [0.013, 0.023, 0.016], { steps: 4 }),
      );
    });
    // Tapers the outline along y: at 0.23 the width is scaled by about 0.92, at -0.23 by about
    // 1.08.
    const seat: Spot[] = outline(0.5, 0.46, 6, 20).map(([x, y]) => [x * (1 - y * 0.35), y]);
    return {
      legs,
      sitting: [cover(pad(seat, 0.036, { soft: 0.01, dome: -0.006 }), [0, top - 0.036, 0])],
      back: [back],
      cushion: [
        lining(cushion(outline(0.36, 0.34, 2.6, 14), 0.04, { soft: 0.018 }).rotateX(-Math.PI / 2), [
          0,
          top - 0.004,
          0.01,
        ]),
      ],
    };
  },
};
