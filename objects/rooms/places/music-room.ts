/*
 * Builds a daylit music salon as one RoomModel, with shell settings and a furnish callback but no
 * painted view of its own. Four builders turn the shared Site into an organ, a grand piano, a harp
 * and a gramophone, each made around its own origin and then placed by put. Repeated parts such as
 * pipes, keys and strings are computed from an index, so their spacing and heights hang on a few
 * constants. The carpet is painted in layers on a canvas, where the order of drawing decides what
 * stays visible.
 */
import type { Object3D } from 'three';
import { css } from '../../kit/canvas';
import { carpet, path, put, ring } from '../furniture';
import type { RoomModel, Site } from '../look';
import { disc } from '../outlook';
import { row } from '../walls';

/** Its pipes have outgrown the wall. */
function organ({ part, mesh, pole, brick, timber, metal, dye, palette, THREE }: Site): Object3D {
  const pipes = Array.from({ length: 25 }, (_, index) => {
    // Distance from the centre pipe, 0 to 12, which makes the two halves mirror each other.
    const from = Math.abs(index - 12);
    // The remainder makes two climbs: 2.0 at the centre up to 3.4 five pipes out, then a drop to
    // 1.6 at the sixth and up to 3.0 at the eleventh. The twelfth wraps round to 1.6.
    const tall = 1.25 + (from % 6) * 0.28 + (from > 5 ? 0.35 : 0.75);
    const radius = 0.07 + (from % 6) * 0.007;
    // A pipe, its foot and its lip. The foot widens upwards to the pipe's radius and ends at 1.36,
    // just inside the pipe that begins at 1.35. The lip's depth includes the radius, so it stays
    // on the front of thick and thin pipes alike.
    return [
      mesh(pole(radius, tall, radius, 10), metal, [(index - 12) * 0.18, 1.35, 0.35]),
      mesh(pole(0.02, 0.28, radius, 8), metal, [(index - 12) * 0.18, 1.08, 0.35]),
      mesh(brick(radius * 1.1, 0.06, 0.03), dye(0x3a2616), [
        (index - 12) * 0.18,
        1.42,
        0.35 + radius - 0.012,
      ]),
    ];
  }).flat();
  // The four-sided cones need an eighth turn to sit square on their posts. The upper keyboard is
  // 0.1 higher and 0.15 further back than the lower, so both can be seen.
  return part(
    'Grand orgue',
    mesh(brick(4.9, 1.1, 0.7), timber, [0, 0, 0.35]),
    mesh(brick(5.1, 0.1, 0.82), timber, [0, 1.05, 0.4]),
    ...pipes,
    ...[-2.42, -1.17, 1.17, 2.42].map((x) => mesh(brick(0.12, 2.75, 0.3), timber, [x, 1.1, 0.35])),
    ...[-2.42, -1.17, 1.17, 2.42].map((x) =>
      mesh(new THREE.ConeGeometry(0.12, 0.4, 4), metal, [x, 4.02, 0.35], [0, Math.PI / 4, 0]),
    ),
    mesh(brick(1.5, 0.1, 0.4), timber, [0, 0.66, 0.85]),
    mesh(brick(1.36, 0.03, 0.14), dye(0xfff6e3, 0.4), [0, 0.76, 0.95]),
    mesh(brick(1.36, 0.03, 0.14), dye(0xfff6e3, 0.4), [0, 0.86, 0.8]),
    mesh(brick(0.9, 0.09, 0.34), dye(palette.accent, 0.9), [0, 0.46, 1.4]),
    mesh(brick(0.82, 0.46, 0.06), timber, [0, 0, 1.4]),
  );
}

function grandPiano({ part, mesh, THREE, dye, metal, brick, pole, bar, slab, paint }: Site): Object3D {
  // The piano from above: keyboard edge on y = 0, straight side at x = -0.78, curve on the right.
  // Case, gold sheet and lid are cut from this one outline, so they keep matching when it changes.
  const body = new THREE.Shape()
    .moveTo(-0.78, 0)
    .lineTo(0.78, 0)
    .lineTo(0.78, 0.62)
    .bezierCurveTo(0.78, 1.1, 0.28, 1.05, 0.2, 1.5)
    .bezierCurveTo(0.12, 2.05, -0.78, 2.1, -0.78, 1.5);
  const lacquer = paint(0x14161f, { rough: 0.18, coat: 0.6 });
  const lid = mesh(slab(body, 0.035, 0.008), lacquer, [0, 0, 0]);
  // Hinged along the straight side, to the player's left.
  lid.geometry.translate(0.78, 0, 0);
  // Undoes the shift of the geometry. That shift put the straight edge on the mesh's own origin,
  // which is the axis it turns about; without the pair, the lid would turn about its middle line
  // and sink into the case.
  lid.position.set(-0.78, 0.99, 0);
  // A positive turn about z lifts the +x side, here by about 41 degrees.
  lid.rotation.z = 0.72;
  // For the black keys, index counts the gaps between white ones. Gaps 2 and 6 of each seven stay
  // empty, which gives the groups of two and three: 18 keys out of 25 gaps.
  return part(
    'Piano à queue',
    mesh(slab(body, 0.32, 0.015), lacquer, [0, 0.66, 0]),
    mesh(slab(body, 0.01, 0), dye(0xd9a24e, 0.4, 0.5), [0, 0.972, 0]),
    lid,
    bar(metal, [0.62, 0.98, -0.55], [0.36, 1.72, -0.62], 0.014),
    mesh(brick(1.56, 0.1, 0.3), lacquer, [0, 0.66, 0.13]),
    mesh(brick(1.36, 0.035, 0.17), dye(0xfff6e3, 0.4), [0, 0.76, 0.17]),
    ...Array.from({ length: 25 }, (_, index) => index)
      .filter((index) => [0, 1, 3, 4, 5].includes(index % 7))
      .map((index) => mesh(brick(0.025, 0.03, 0.1), lacquer, [(index - 12) * 0.053, 0.79, 0.13])),
    ...(
      [
        [-0.62, -0.2],
        [0.62, -0.2],
        [-0.35, -1.5],
      ] as const
    ).map(([x, z]) => mesh(pole(0.045, 0.68, 0.075, 8), lacquer, [x, 0, z])),
    mesh(brick(0.62, 0.08, 0.34), dye(0x2b4a9b, 0.9), [0, 0.44, 0.78]),
    ...[-0.24, 0.24].map((x) => mesh(brick(0.05, 0.44, 0.28), lacquer, [x, 0, 0.78])),
  );
}

function harp({ part, mesh, tube, metal, brick, dye }: Site): Object3D {
  // The two tubes almost meet at z = 0.32 and at z = -0.36, which closes the frame; move an end of
  // one and the other must follow.
  return part(
    'Harpe',
    mesh(
      tube(
        [
          [0, 0.15, 0.32],
          [0, 0.9, 0.62],
          [0, 1.8, 0.5],
          [0, 1.72, 0.2],
          [0, 1.5, 0],
          [0, 1.62, -0.25],
          [0, 1.48, -0.36],
        ],
        0.045,
        7,
      ),
      metal,
    ),
    mesh(
      tube(
        [
          [0, 0.12, 0.32],
          [0, 0.8, -0.05],
          [0, 1.5, -0.36],
        ],
        0.085,
        7,
      ),
      metal,
    ),
    mesh(brick(0.42, 0.12, 0.5), metal, [0, 0, 0.3]),
    ...Array.from({ length: 9 }, (_, index) => {
      const share = index / 8;
      // The foot climbs with the slanting soundbox while the top of the string stays at 1.67, so
      // the first string is 1.32 long and the last 0.37.
      const foot = 0.35 + share * 0.95;
      return mesh(brick(0.007, 1.55 - foot + 0.12, 0.007), dye(0xfff6e3), [0, foot, 0.18 - share * 0.45]);
    }),
  );
}

/** It knows one waltz and a half. */
function gramophone({ part, mesh, block, pole, turned, tube, timber, metal, dye, brick }: Site): Object3D {
  // The profile climbs the outside to the rim at 0.46, then comes back down inside, which gives
  // the bell an inner face. The turn about x tips the mouth forwards.
  const horn = mesh(
    turned(
      [
        [0.03, 0],
        [0.05, 0.22],
        [0.12, 0.42],
        [0.3, 0.6],
        [0.44, 0.64],
        [0.46, 0.62],
        [0.3, 0.575],
        [0.1, 0.38],
      ],
      20,
    ),
    metal,
    [-0.16, 1.25, -0.1],
    [0.85, 0, 0.25],
  );
  const record = dye(0x14161f, 0.4);
  // The label starts at the record's height but is 0.005 thicker, so it shows on top. The tube's
  // last point lies at the horn's neck, so horn and tube must be moved together.
  return part(
    'Gramophone',
    mesh(block(0.86, 0.72, 0.56, 0.02), timber, [0, 0.06, 0]),
    ...[-0.21, 0.21].map((x) => mesh(brick(0.38, 0.56, 0.02), dye(0x7c452e, 0.7), [x, 0.13, 0.28])),
    ...[-0.04, 0.04].map((x) => mesh(brick(0.02, 0.12, 0.03), metal, [x, 0.38, 0.295])),
    mesh(block(0.5, 0.16, 0.46, 0.02), timber, [0, 0.78, 0]),
    mesh(pole(0.2, 0.015, 0.2, 24), record, [0.03, 0.95, 0.02]),
    mesh(pole(0.065, 0.02, 0.065, 14), dye(0xc5331b), [0.03, 0.95, 0.02]),
    mesh(
      tube(
        [
          [0.03, 0.98, 0.12],
          [-0.16, 1.02, 0.05],
          [-0.2, 1.12, -0.12],
          [-0.16, 1.27, -0.1],
        ],
        0.022,
        6,
      ),
      metal,
    ),
    horn,
    ...[0, 1, 2, 3].map((index) =>
      mesh(
        brick(0.36, 0.36, 0.02),
        dye([0xe6d0a0, 0x2b4a9b, 0xc5584a, 0xf3ead6][index]!, 0.9),
        [0.62 + index * 0.035, 0, 0.05],
        [0, Math.PI / 2, 0.12],
      ),
    ),
  );
}

export const musicRoom: RoomModel = {
  number: 12,
  name: 'Salon de Musique',
  description: "L'orgue ne joue plus depuis longtemps, mais il applaudit encore chaque Zobra.",
  style: 'Classique',
  complexity: '45% Marqueterie',
  materials: ['Citronnier ciré', 'Tuyaux de laiton', 'Soie bleue'],
  palette: { wood: 0xa9683a, accent: 0x2b4a9b, metal: 0xe0bb63, stone: 0x5f7fb4, light: 0xffe6ae },
  floor: 'herringbone',
  width: 9.6,
  depth: 7.4,
  height: 3.1,
  walls: 'panels',
  sides: { windows: row(2, 2.7, { y: 0.95, width: 1.5, height: 1.9, round: 'arch', panes: [3, 3] }) },
  lamps: 'chandelier',
  sky: 'day',
  furnish(site) {
    const { back, side, palette } = site;
    return [
      carpet(site, 'Tapis-clavier', {
        width: 3.8,
        paint(ink) {
          disc(ink, 0x14161f, 0, 0, 1.9);
          disc(ink, 0xfff6e3, 0, 0, 1.84);
          // A multiple of seven, so the black-key pattern closes where the circle meets itself:
          // key 48 ends a group and key 0 starts one. Another count would break the pattern there.
          const keys = 49;
          for (let key = 0; key < keys; key++) {
            const angle = (key / keys) * Math.PI * 2;
            // Turns an angle into a point at the given reach, with angle 0 along +y.
            const at = (reach: number, turn = angle): [number, number] => [
              Math.sin(turn) * reach,
              Math.cos(turn) * reach,
            ];
            path(ink, 0x5a5a66, [at(1.2), at(1.84)], 0.014);
            if (![0, 1, 3, 4, 5].includes(key % 7)) continue;
            // A black key straddles the border with the following white key, hence the next angle
            // and not the current one.
            const next = angle + (Math.PI * 2) / keys;
            path(ink, 0x14161f, [at(1.2, next), at(1.58, next)], 0.115);
          }
          // Painted after the keys to cover their inner ends, which start at 1.2. The smaller disc
          // then leaves a metal rim 0.06 wide.
          disc(ink, palette.metal, 0, 0, 1.26);
          disc(ink, palette.accent, 0, 0, 1.2);
          ring(ink, 0xfff6e3, 1.1, 0.022, 0.09);
          // A treble clef, as a child draws one.
          ink.strokeStyle = css(palette.metal);
          ink.lineWidth = 0.085;
          ink.lineCap = 'round';
          ink.beginPath();
          // One unbroken stroke: each curve starts where the last one ended, so moving an end
          // point bends two curves.
          ink.moveTo(0.02, -0.15);
          ink.bezierCurveTo(0.3, 0.1, 0.42, -0.42, 0.02, -0.42);
          ink.bezierCurveTo(-0.5, -0.42, -0.45, 0.1, 0, 0.32);
          ink.bezierCurveTo(0.32, 0.5, 0.28, 0.85, 0.1, 0.85);
          ink.bezierCurveTo(-0.12, 0.8, -0.04, 0.4, 0.12, -0.6);
          ink.bezierCurveTo(0.14, -0.85, -0.12, -0.85, -0.16, -0.7);
          ink.stroke();
        },
      }),
      put(organ(site), 0, back + 0.02),
      put(grandPiano(site), -side + 1.25, -1.35, -Math.PI / 2 + 0.3),
      put(harp(site), side - 0.9, back + 1.6, -0.9, 0, 1.15),
      put(gramophone(site), side - 0.95, 0.9, -0.45, 0, 1.1),
    ];
  },
};
