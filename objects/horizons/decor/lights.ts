/*
 * Builds three floor lamps and two wall lights, all sharing the `glow` paint for their lit parts.
 * Floor lamps rise from y = 0 to roughly `size`. Wall lights are laid out around y = 0 instead and
 * come forward from z = 0, the side of the wall. The caller picks by index, so the order within
 * each list counts.
 */
import type { Decor } from './recipe';

/**
 * The first stem has fixed points up to 0.5 and ends at size - 0.2, so `size` must exceed 0.7 for
 * the profile to keep rising. In the second lamp each stem ends at the centre of its globe, which
 * hides the tip: at size 1.6 the tallest has y = 1.568 and its globe sits at 1.418. The third
 * repeats its elbow, -0.14 and size * 0.62, in both arms and the joint; change them together.
 */
export const FLOOR_LAMPS: Decor[] = [
  ({ mesh, turned, pole, ring }, { metal, timber, glow, body }, _palette, size) => [
    mesh(
      turned([
        [0.17, 0],
        [0.17, 0.025],
        [0.05, 0.06],
        [0.016, 0.14],
        [0.026, 0.45],
        [0.013, 0.5],
        [0.013, size - 0.2],
      ]),
      metal,
    ),
    mesh(pole(0.23, 0.28, 0.13, 44), glow, [0, size - 0.3, 0]),
    mesh(ring(0.23, 0.009), timber, [0, size - 0.3, 0], [Math.PI / 2, 0, 0]),
    mesh(ring(0.13, 0.009), timber, [0, size - 0.02, 0], [Math.PI / 2, 0, 0]),
    mesh(pole(0.02, 0.05), body, [0, size - 0.02, 0]),
  ],
  ({ mesh, tube, ball, pole }, { timber, glow, metal }, _palette, size) => [
    mesh(pole(0.2, 0.04, 0.18, 40), metal),
    ...(
      [
        [0.3, size * 0.98, 0.15],
        [-0.22, size * 0.76, 0.12],
        [0.12, size * 0.52, 0.095],
      ] as const
    ).flatMap(([x, y, radius], index) => [
      mesh(
        tube(
          [
            [0, 0.03, 0],
            [-x * 0.35, y * 0.5, index * 0.03],
            [x * 0.5, y - 0.03, 0],
            [x, y - radius, 0],
          ],
          0.012,
        ),
        timber,
      ),
      mesh(ball(radius, 28), glow, [x, y - radius, 0]),
    ]),
  ],
  ({ mesh, bar, pole, ball, turned }, { accent, timber, glow, metal }, _palette, size) => [
    mesh(pole(0.18, 0.05, 0.16, 40), timber),
    bar(accent, [0, 0.05, 0], [-0.14, size * 0.62, 0], 0.016),
    bar(accent, [-0.14, size * 0.62, 0], [0.42, size * 0.95, 0], 0.014),
    mesh(ball(0.032), metal, [-0.14, size * 0.62, 0]),
    mesh(
      turned([
        [0.16, 0],
        [0.13, 0.09],
        [0.05, 0.16],
        [0.03, 0.2],
      ]),
      accent,
      [0.5, size * 0.82, 0],
      [0, 0, 0.4],
    ),
    mesh(ball(0.075), glow, [0.505, size * 0.83, 0]),
  ],
];

export const SCONCES: Decor[] = [
  ({ THREE, mesh, ball, pole }, { body, metal, glow }, _palette, size) => {
    const ribs = 9;
    // Eight columns per rib let the cosine below show as smooth ridges; with one column per rib it
    // would be sampled at the same phase each time and the ribs would vanish.
    const shell = new THREE.PlaneGeometry(1, 1, ribs * 8, 6);
    const { position } = shell.attributes;
    for (let at = 0; at < position!.count; at++) {
      // Across the plane x runs from -0.5 to 0.5, so the fan opens about 1.075 radians to either
      // side of upright. These reads must precede `setXYZ`, which overwrites the same vertex.
      const turn = position!.getX(at) * 2.15;
      const out = position!.getY(at) + 0.5;
      const rib = Math.cos(position!.getX(at) * ribs * Math.PI * 2);
      // The shell starts at 0.06 of `size` instead of a point and ends in a scalloped rim.
      // Straight up, where `rib` is 1, the rim reaches 0.97 of `size`; in the grooves the factor
      // is 1.03 before the shortening towards the sides, which takes off about 13% at the
      // outermost edge.
      const reach = size * (0.06 + out * (0.94 - 0.03 * rib * out)) * (1 - 0.12 * Math.abs(turn));
      // Depth follows a sine that peaks about 0.63 of the way out and then falls, so the shell
      // bellies forward and its rim curls back towards the wall.
      position!.setXYZ(
        at,
        Math.sin(turn) * reach,
        Math.cos(turn) * reach - size * 0.5,
        0.03 + Math.sin(out * 2.5) * size * 0.26 - rib * out * 0.014,
      );
    }
    shell.computeVertexNormals();
    return [
      mesh(shell, body),
      mesh(pole(0.06, 0.05, 0.045), metal, [0, -size * 0.53, 0.04]),
      // The pearl lies behind the rim and lights the wall.
      mesh(ball(0.065), glow, [0, size * 0.36, 0.05]),
    ];
  },
  ({ THREE, mesh, pole, tube, ring, block, brick, paint }, { glow }, { accent, metal: iron }, size) => {
    // Painted against the rain: bare iron would be black at night.
    const metal = paint(iron, { rough: 0.5, metal: 0.2 });
    // Half of an open six-sided lantern: three segments over half a turn. Starting at 0 it covers
    // positive x, starting at `Math.PI` negative x, so the two halves close without overlapping
    // and can take different paints. The geometry is centred on its origin, and the shift places
    // it from -0.34 to 0.08 of `size`.
    const side = (from: number) =>
      new THREE.CylinderGeometry(0.1, 0.078, size * 0.42, 3, 1, true, from, Math.PI).translate(
        0,
        -size * 0.13,
        0,
      );
    // Bars start here and are 0.44 of `size` long, so they end at 0.07, where the roof begins. At
    // size 0.5 that is from -0.185 to 0.035.
    const foot = -size * 0.37;
    return [
      mesh(block(0.1, 0.42, 0.02, 0.008), metal, [0, -0.12, 0.01]),
      mesh(
        tube(
          [
            [0, -0.02, 0.02],
            [0, 0.16, 0.08],
            [0, 0.27, 0.15],
            [0, 0.2, 0.21],
          ],
          0.011,
        ),
        metal,
      ),
      // Red for those who stay, amber for those who leave.
      mesh(side(0), glow, [0, 0, 0.21]),
      mesh(side(Math.PI), paint(accent, { glow: 0.9, rough: 0.5 }), [0, 0, 0.21]),
      ...[0, 1, 2, 3, 4, 5].map((corner) => {
        // Sine for x and cosine for z match the way the cylinder lays out its corners, which puts
        // a bar on every edge between panes. Swapping them would still give six bars, but set in
        // the middle of the panes.
        const angle = (corner / 6) * Math.PI * 2;
        // The radius of 0.09 lies midway between the panes' 0.1 at the top and 0.078 at the
        // bottom, and the small rotation leans each bar outwards to follow that slope.
        return mesh(
          brick(0.012, size * 0.44, 0.012),
          metal,
          [Math.sin(angle) * 0.09, foot, 0.21 + Math.cos(angle) * 0.09],
          [Math.cos(angle) * 0.05, 0, -Math.sin(angle) * 0.05],
        );
      }),
      mesh(pole(0.125, 0.09, 0.03, 6), metal, [0, size * 0.07, 0.21]),
      mesh(pole(0.03, 0.04, 0.03, 6), metal, [0, size * 0.07 + 0.085, 0.21]),
      mesh(pole(0.1, 0.03, 0.088, 6), metal, [0, foot - 0.01, 0.21]),
      mesh(ring(0.022, 0.006), metal, [0, size * 0.07 + 0.145, 0.21]),
    ];
  },
];
