/*
 * Builds a night-time stone hall and offers it as one RoomModel: settings for the shell, a
 * callback that paints the view outside, and one that makes the furniture. The builder functions
 * take the shared Site, use its mesh and material helpers and return objects made around their own
 * origin, which furnish then places with put. Banners and the chimney hood go another way: they
 * are added straight to the wall groups in site.walls, in wall coordinates, and are not in the
 * returned list. So furnish changes the site as well as returning objects.
 */
import type { Object3D } from 'three';
import { around, type Point } from '../../kit/workshop';
import { carpet, flames, path, put, suit, THREAD } from '../furniture';
import type { RoomModel, Site } from '../look';
import { air, area, ridge } from '../outlook';
import { battlements, row } from '../walls';

/** High enough to stand in: the whole ox, or the whole rain-soaked company. */
function hearth(site: Site): Object3D {
  const { part, mesh, brick, THREE, wall, walls, timber, dye, ember, metal, bar, look } = site;
  // Four radial segments turn the cylinder into a cut-off pyramid, and the eighth turn squares its
  // faces to the wall. The radii run to the corners, so the top is about 1.06 wide (0.75 times the
  // root of 2) and meets the 1.05 chimney. The z scale then halves the depth.
  const hood = new THREE.CylinderGeometry(0.75, 1.95, 1.5, 4, 1).rotateY(Math.PI / 4).scale(1, 1, 0.5);
  // These go on the wall, not into the returned part, so a second call would add a second hood,
  // and moving the part sideways would leave this one behind. The hood is centred at 2.8 and 1.5
  // tall, so its lower edge is at 2.05, the top of the timber beam (1.75 + 0.3).
  walls.back.add(
    mesh(hood, wall, [0, 2.8, 0.5]),
    mesh(brick(1.05, look.height - 1.9, 0.6), wall, [0, 3.1, 0.32]),
    mesh(
      new THREE.ExtrudeGeometry(suit(site, 'spade', 0.62), {
        depth: 0.07,
        bevelEnabled: false,
        curveSegments: 6,
      }),
      metal,
      [0, 2.85, 1],
      [-0.42, 0, 0],
    ),
  );
  // For the three logs, y is really a slant in depth: -0.3 runs z from 0.41 to 0.59, 0 lies
  // straight and 0.3 crosses back, so the pile criss-crosses.
  return part(
    'Grande cheminée',
    ...[-1, 1].map((side) => mesh(brick(0.5, 1.75, 0.95), wall, [side * 1.45, 0, 0.47])),
    mesh(brick(3.5, 0.3, 1.1), timber, [0, 1.75, 0.55]),
    mesh(brick(2.4, 1.75, 0.04), dye(0x1a1210, 1), [0, 0, 0.02]),
    mesh(brick(3.6, 0.1, 1.5), dye(0x4c4640, 0.9), [0, 0, 0.75]),
    ...[-0.3, 0, 0.3].map((y, index) =>
      bar(
        timber,
        [-0.62, 0.2 + index * 0.12, 0.5 + y * 0.3],
        [0.62, 0.22 + index * 0.1, 0.5 - y * 0.3],
        0.085,
      ),
    ),
    ...flames(site, ember, 1.05, [0, 0.3, 0.5]),
    ...flames(site, ember, 0.7, [0, 0.42, 0.42]),
    ...[-0.75, 0.75].map((x) => mesh(brick(0.06, 0.55, 0.5), metal, [x, 0.1, 0.55])),
  );
}

function knight({
  part,
  mesh,
  ball,
  pole,
  turned,
  brick,
  metal,
  dye,
  palette,
  timber,
  THREE,
}: Site): Object3D {
  const iron = metal;
  // The figure faces +z: a cone points up by default, and the quarter turn about x tips the visor
  // forwards. Both sides' limbs come from one list, where side flips x and the arm's tilt, so an
  // edit stays symmetrical. The lance head is centred at 2.75 and starts at 2.57, just inside the
  // shaft that ends at 2.6.
  return part(
    'Armure',
    mesh(brick(0.8, 0.14, 0.7), timber),
    mesh(
      turned(
        [
          [0.16, 0.98],
          [0.29, 1.2],
          [0.32, 1.5],
          [0.1, 1.66],
        ],
        12,
      ),
      iron,
    ),
    mesh(pole(0.32, 0.3, 0.18, 12), iron, [0, 0.8, 0]),
    mesh(ball(0.17, 12).scale(1, 1.25, 1), iron, [0, 1.82, 0]),
    mesh(new THREE.ConeGeometry(0.12, 0.26, 6), iron, [0, 1.8, 0.15], [Math.PI / 2, 0, 0]),
    mesh(ball(0.1, 8).scale(0.5, 2, 1.2), dye(palette.accent, 0.9), [0, 2.16, -0.08], [-0.4, 0, 0]),
    ...[-1, 1].flatMap((side) => [
      mesh(pole(0.08, 0.72, 0.12, 9), iron, [side * 0.14, 0.14, 0]),
      mesh(brick(0.15, 0.1, 0.32), iron, [side * 0.14, 0.14, 0.07]),
      mesh(ball(0.15, 9), iron, [side * 0.36, 1.5, 0]),
      mesh(pole(0.06, 0.55, 0.08, 8), iron, [side * 0.42, 0.95, 0.06], [-0.12, 0, side * 0.08]),
    ]),
    mesh(pole(0.025, 2.5, 0.025, 6), timber, [0.5, 0.1, 0.2]),
    mesh(new THREE.ConeGeometry(0.09, 0.36, 4), iron, [0.5, 2.75, 0.2]),
  );
}

/**
 * Gives loose pieces centred on x = 0, which the caller must shift and add to a wall. The family
 * type is read from suit's second parameter, so it follows that signature.
 */
function banner(site: Site, colour: number, family: Parameters<typeof suit>[1]): Object3D[] {
  const { THREE, mesh, dye, timber, brick } = site;
  // The origin is the middle of the top edge and the cloth grows downwards: hung at 3.3, its point
  // ends at 3.3 - 2.25 = 1.05.
  const cloth = new THREE.Shape()
    .moveTo(-0.42, 0)
    .lineTo(0.42, 0)
    .lineTo(0.42, -1.9)
    .lineTo(0, -2.25)
    .lineTo(-0.42, -1.9);
  // The emblem lies 0.01 in front of the cloth. On the same plane the two flat shapes would
  // flicker through each other.
  return [
    mesh(new THREE.ShapeGeometry(cloth), dye(colour, 0.95), [0, 3.3, 0.05]),
    mesh(new THREE.ShapeGeometry(suit(site, family, 0.58), 8), dye(0xf0d9a0, 0.9), [0, 2.35, 0.06]),
    mesh(brick(1.02, 0.05, 0.05), timber, [0, 3.29, 0.05]),
  ];
}

/**
 * Half of the outline, from the middle of one end to the middle of the other. The first and last
 * points must stay on x = 0 and the order must hold, since furnish mirrors the points between them
 * to close the figure.
 */
const HIDE: Point[] = [
  [0, 1.75, 0],
  [0.34, 1.55, 0],
  [0.42, 1.15, 0],
  [1.35, 1.25, 0],
  [1.5, 0.95, 0],
  [0.98, 0.55, 0],
  [1.05, -0.5, 0],
  [1.65, -1.2, 0],
  [1.4, -1.5, 0],
  [0.7, -1.2, 0],
  [0.14, -1.35, 0],
  [0, -1.75, 0],
];

/** He has seen every deal since the last king, and slept through most. */
function hound({ part, mesh, ball, tube, block, dye }: Site): Object3D {
  const coat = dye(0xb98a5c, 0.95);
  const dark = dye(0x6a4628, 0.95);
  return part(
    'Lévrier endormi',
    mesh(block(1.5, 0.14, 1, 0.06), dye(0x7c2436, 0.95)),
    mesh(ball(0.36, 16).scale(1.35, 0.62, 0.85), coat, [-0.08, 0.32, 0]),
    mesh(ball(0.25, 14).scale(1.1, 0.72, 0.95), coat, [-0.4, 0.3, 0.08]),
    mesh(ball(0.15, 12).scale(1.1, 0.85, 0.95), coat, [0.46, 0.27, 0.22]),
    mesh(ball(0.09, 10).scale(1.7, 0.75, 0.85), coat, [0.6, 0.22, 0.3], [0, -0.5, 0]),
    mesh(ball(0.035, 7), dye(0x1a1210, 0.5), [0.72, 0.24, 0.37]),
    ...[-1, 1].map((way) =>
      mesh(ball(0.09, 8).scale(0.5, 1.1, 0.35), dark, [0.42, 0.27, 0.22 + way * 0.13], [way * 0.5, 0, 0.4]),
    ),
    ...[0.3, 0.42].map((z) => mesh(ball(0.06, 8).scale(3.2, 0.8, 0.9), coat, [0.2, 0.19, z], [0, -0.2, 0])),
    mesh(
      tube(
        [
          [-0.62, 0.24, 0],
          [-0.72, 0.2, 0.26],
          [-0.5, 0.19, 0.42],
          [-0.22, 0.2, 0.44],
        ],
        0.035,
        6,
        0.018,
      ),
      coat,
    ),
  );
}

/** The cellar came up for the evening. */
function casks({ part, mesh, turned, pole, ring: hoop, brick, timber, dye, metal }: Site): Object3D {
  const cask = (x: number, y: number, z: number, turn: Point) => {
    // The profile is radius and height, bottom to top. The 0.001 radii nearly reach the axis and
    // so close the two heads; without them the cask would be an open pipe.
    const body = mesh(
      turned(
        [
          [0.001, -0.42],
          [0.27, -0.42],
          [0.36, 0],
          [0.27, 0.42],
          [0.001, 0.42],
        ],
        18,
      ),
      timber,
      [x, y, z],
      turn,
    );
    // A lying cask has its axis along z, so its hoops are spread along z and need no turn.
    // Upright, they are spread along y and tipped flat. Only turn[0] picks the case.
    return [
      body,
      ...[-0.25, 0.25].map((at) =>
        mesh(hoop(0.335, 0.016), metal, turn[0] ? [x, y, z + at] : [x, y + at, z], [
          turn[0] ? 0 : Math.PI / 2,
          0,
          0,
        ]),
      ),
    ];
  };
  const lying: Point = [Math.PI / 2, 0, 0];
  // The third cask rests in the gap between the lower two: 0.4 across and 0.57 up from either, a
  // distance of 0.70, just under two bulge radii of 0.36, so they touch.
  return part(
    'Tonneaux de la cave',
    mesh(brick(1.7, 0.09, 0.14), dye(0x3a2818, 0.9), [0, 0, 0.2]),
    mesh(brick(1.7, 0.09, 0.14), dye(0x3a2818, 0.9), [0, 0, -0.2]),
    ...cask(-0.4, 0.43, 0, lying),
    ...cask(0.4, 0.43, 0, lying),
    ...cask(0, 1, 0, lying),
    mesh(pole(0.03, 0.12, 0.03, 8), metal, [-0.4, 0.3, 0.42], lying),
    mesh(pole(0.03, 0.12, 0.03, 8), metal, [0.4, 0.3, 0.42], lying),
    ...[-0.2, 0.25].map((z) => mesh(pole(0.07, 0.15, 0.075, 10), dye(0xb9bcc4, 0.4, 0.4), [1.05, 0.42, z])),
    mesh(pole(0.26, 0.42, 0.24, 14), timber, [1.05, 0, 0.02]),
  );
}

export const manorHall: RoomModel = {
  number: 8,
  name: 'Grande Salle du Manoir',
  description: "Pierre froide, feu énorme : on rapproche la table de la cheminée et l'orage peut bien venir.",
  style: 'Classique',
  complexity: '65% Historique Dramatique',
  materials: ['Pierre de taille', 'Chêne noirci', 'Tapisserie de laine'],
  palette: { wood: 0x46301f, accent: 0x7c2436, metal: 0x9a98a2, stone: 0x857b70, light: 0xffb665 },
  floor: 'paving',
  width: 9.6,
  depth: 7.6,
  height: 3.5,
  walls: 'stone',
  back: { top: battlements(8, 0.5) },
  sides: {
    top: battlements(6, 0.5),
    windows: row(2, 3, { y: 1.1, width: 0.5, height: 1.8, round: 'arch', panes: [2, 4] }, -0.5),
  },
  lamps: 'chandelier',
  sky: 'night',
  fire: true,
  outlook(ink, random) {
    air(ink, 0x141a38, 0x4a5a8c, 0.5);
    area(ink, 0xfff3c4, [
      [-1.3, 3.6],
      [-1, 3.6],
      [-1.15, 2.6],
      [-0.85, 2.65],
      [-1.3, 1.2],
      [-1.2, 2.35],
      [-1.45, 2.3],
    ]);
    ridge(ink, 0x10142a, 0.9, 1.7, 1.1, random);
  },
  furnish(site) {
    const { back, side, palette, walls, THREE } = site;
    // Adds to x instead of setting it, so any offset inside a banner survives.
    const hung = (x: number, colour: number, family: Parameters<typeof suit>[1]) => {
      const pieces = banner(site, colour, family);
      for (const piece of pieces) piece.position.x += x;
      return pieces;
    };
    walls.back.add(...hung(-3.9, palette.accent, 'heart'), ...hung(3.9, 0x2a3f7c, 'diamond'));
    walls.left.add(...hung(0.5, 0x2a3f7c, 'club'));
    walls.right.add(...hung(-0.5, palette.accent, 'spade'));
    const outline = new THREE.Shape();
    // HIDE one way round, then its inner points backwards with x negated. The slice drops the two
    // points on the axis, which would otherwise appear twice: 12 + 10 = 22 points.
    const whole = [
      ...HIDE,
      ...HIDE.slice(1, -1)
        .reverse()
        .map(([x, y]): Point => [-x, y, 0]),
    ];
    // The closed curve rounds the corners. It works in 3D while a Shape is flat, so z, which is 0
    // throughout, is dropped after sampling.
    outline.setFromPoints(
      new THREE.CatmullRomCurve3(
        whole.map((at) => new THREE.Vector3(...at)),
        true,
      )
        .getPoints(90)
        .map(({ x, y }) => new THREE.Vector2(x, y)),
    );
    return [
      carpet(site, "Peau d'ours", {
        ...{ width: 3.8, depth: 3.8, outline },
        paint(ink) {
          ink.fillStyle = '#6b4426';
          ink.fillRect(-2, -2, 4, 4);
          // Hairs lean outwards with their distance from the middle: at x = 1.5 the tip lands 0.09
          // further out, at x = 0 it does not shift.
          for (let hair = 0; hair < 2600; hair++) {
            const [x, y] = [(site.random() - 0.5) * 3.8, (site.random() - 0.5) * 3.8];
            ink.strokeStyle = hair % 2 ? 'rgba(40,22,10,.35)' : 'rgba(210,160,110,.28)';
            ink.lineWidth = 0.014;
            ink.beginPath();
            ink.moveTo(x, y);
            ink.lineTo(x + x * 0.06, y - 0.1);
            ink.stroke();
          }
          // Uses the same corner points, pulled in to 0.9 and 0.92, so a change to HIDE moves the
          // edge and the stitching together.
          path(
            ink,
            THREAD,
            whole.map(([x, y]): [number, number] => [x * 0.9, y * 0.92]),
            0.02,
            0.08,
          );
        },
      }),
      put(hearth(site), 0, back + 0.02),
      ...around(2, (_, index) => put(knight(site), index ? -2.6 : 2.6, back + 0.6, index ? 0.2 : -0.2)),
      put(hound(site), 1.75, back + 1.75, -0.4),
      put(casks(site), side - 1.25, 1, -0.3),
    ];
  },
};
