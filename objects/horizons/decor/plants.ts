/*
 * Builds potted plants from small meshes, as a list of interchangeable builders that each return a
 * flat array of parts. Each builder starts with the same pot and grows its stem from just below
 * the pot's recessed top, so the joint stays hidden. `size` stretches what rises above the pot,
 * while the pot keeps fixed measures.
 */
import type { Material } from 'three';
import { around, type Point, type Workshop } from '../../kit/workshop';
import type { Decor } from './recipe';

/**
 * The sphere is one unit across, so the scale factors are the leaf's full measures. Lifting it by
 * 0.48 of its length puts the pivot near the stem end, and a rotation then swings the tip instead
 * of spinning the leaf about its middle.
 */
const leafShape = ({ THREE }: Workshop, length: number, width: number) =>
  new THREE.SphereGeometry(0.5, 7, 6).scale(width, length, width * 0.12).translate(0, length * 0.48, 0);

/**
 * The outline climbs the outer wall, turns in over the rim and drops to 0.84 of the height. With a
 * height of 0.34 that surface lies at about 0.286, which is why stems starting at 0.28 look
 * planted.
 */
const pot = (
  { mesh, turned, ring }: Workshop,
  body: Material,
  band: Material,
  radius: number,
  height: number,
) => [
  mesh(
    turned(
      [
        [radius * 0.68, 0],
        [radius * 0.94, height * 0.7],
        [radius, height],
        [radius * 0.9, height],
        [radius * 0.8, height * 0.86],
        [0.001, height * 0.84],
      ],
      17,
    ),
    body,
  ),
  mesh(ring(radius * 0.965, 0.012), band, [0, height * 0.8, 0], [Math.PI / 2, 0, 0]),
];

export const PLANTS: Decor[] = [
  (shop, { body, metal, accent, timber }, _palette, size) => {
    const { mesh, tube, random } = shop;
    const leaf = leafShape(shop, 0.34, 0.22);
    return [
      ...pot(shop, body, metal, 0.23, 0.34),
      mesh(
        tube(
          [
            [0, 0.28, 0],
            [0.05, size * 0.45, 0.02],
            [-0.03, size * 0.75, 0],
          ],
          0.022,
        ),
        timber,
      ),
      ...Array.from({ length: 24 }, (_, index) => {
        const angle = index * 2.4;
        const high = 0.4 + (index / 24) * (size - 0.62);
        const made = mesh(
          leaf,
          accent,
          [Math.sin(angle) * 0.05, high, Math.cos(angle) * 0.05],
          [0.62 + random() * 0.5, angle, 0],
        );
        // With this order the tilt about x applies before the turn about y, so each leaf leans out
        // along its own angle. In the default order they would all lean towards the same side.
        made.rotation.order = 'YXZ';
        return made;
      }),
    ];
  },
  (shop, { body, metal, accent, timber }, _palette, size) => {
    const { mesh, tube, THREE } = shop;
    const leaflet = new THREE.ConeGeometry(0.034, 1, 3).scale(1, 1, 0.35).translate(0, 0.48, 0);
    const up = new THREE.Vector3(0, 1, 0);
    const crown: Point = [0.12, size * 0.62, 0];
    const fronds = around(9, (angle, index) => {
      const reach = 0.62 + (index % 2) * 0.1;
      const high = index % 2 ? 0.2 : 0.3;
      // Share 0 is the crown, which must equal the trunk's last point, and share 1 is the tip. The
      // sine peaks near share 0.6, after which the frond droops.
      const along = (share: number): Point => [
        crown[0] + Math.sin(angle) * reach * share,
        crown[1] + Math.sin(share * 2.6) * size * high - share * 0.16,
        Math.cos(angle) * reach * share,
      ];
      return [
        mesh(tube([along(0), along(0.5), along(1)], 0.009, 3), accent),
        ...Array.from({ length: 9 }, (_, step) => {
          const share = 0.16 + step * 0.103;
          const ahead = new THREE.Vector3(...along(share + 0.05)).sub(new THREE.Vector3(...along(share)));
          const aside = new THREE.Vector3(Math.cos(angle), 0, -Math.sin(angle));
          return [-1, 1].map((side) => {
            const made = mesh(leaflet, accent, along(share));
            const way = ahead.clone().normalize().multiplyScalar(0.7).addScaledVector(aside, side);
            // Lowering y by 0.45 makes the leaflet hang and changes the vector's length, so it is
            // normalised last: `setFromUnitVectors` expects unit vectors.
            made.quaternion.setFromUnitVectors(up, way.setY(way.y - 0.45).normalize());
            made.scale.set(1, 0.17 + 0.2 * Math.sin(share * 2.7), 1);
            return made;
          });
        }).flat(),
      ];
    });
    return [
      ...pot(shop, body, metal, 0.25, 0.34),
      mesh(
        tube(
          [
            [0, 0.28, 0],
            [0.02, size * 0.3, 0],
            [0.12, size * 0.62, 0],
          ],
          0.045,
        ),
        timber,
      ),
      ...fronds.flat(),
    ];
  },
  (shop, { body, metal, accent, glow }, _palette, size) => {
    const { mesh, tube, ball, brick, paint } = shop;
    const thread = paint(0xfff6e3, { rough: 0.9 });
    const arm = (side: number, y: number): Point[] => [
      [0, y, 0],
      [side * 0.2, y + 0.02, 0],
      [side * 0.27, y + 0.12, 0],
      [side * 0.27, y + 0.34, 0],
    ];
    // For a size of 1.25 each thread column gets floor(0.83 / 0.057) = 14 stitches, the last at
    // 0.33 + 13 × 0.057 = 1.071, below the rounded top.
    return [
      ...pot(shop, body, metal, 0.21, 0.28),
      mesh(
        tube(
          [
            [0, 0.2, 0],
            [0, size * 0.5, 0],
            [0, size - 0.12, 0],
          ],
          0.115,
          12,
        ),
        accent,
      ),
      mesh(ball(0.115, 12), accent, [0, size - 0.12, 0]),
      ...[
        [1, size * 0.42],
        [-1, size * 0.52],
      ].flatMap(([side, y]) => [
        mesh(tube(arm(side!, y!), 0.065, 8), accent),
        mesh(ball(0.065, 8), accent, [side! * 0.27, y! + 0.34, 0]),
      ]),
      ...[-0.5, 0.1, 0.7].flatMap((turn) =>
        Array.from({ length: Math.floor((size - 0.42) / 0.057) }, (_, index) =>
          mesh(
            brick(0.008, 0.03, 0.008),
            thread,
            [Math.sin(turn) * 0.115, 0.33 + index * 0.057, Math.cos(turn) * 0.115],
            [0, turn, 0],
          ),
        ),
      ),
      mesh(ball(0.045, 10), glow, [0.03, size + 0.01, 0.03]),
    ];
  },
];
