/*
 * Builds a round observatory as one RoomModel, with furniture, a painted star chart and an open
 * dome. Angles are measured the same way almost throughout: x is the sine and z the cosine, so
 * Math.PI points to the back of the room. The dome is made in three sections and added to the
 * back, left and right wall groups, while furnish returns the rest. The floor orbits are returned
 * without put, because their coordinates are already those of the room.
 */
import { css } from '../../kit/canvas';
import { around, type Point } from '../../kit/workshop';
import { bookcase, carpet, path, put, ring } from '../furniture';
import type { RoomModel, Site } from '../look';
import { disc } from '../outlook';
import { moved } from '../walls';

/**
 * Radius of the dome at its foot, where it meets the top of the walls. The bookcases use their own
 * 4.72, so they do not follow a change here.
 */
const RADIUS = 4.88;

/** The lower half of the dome: its slit is always open. */
function dome({ THREE, mesh, paint, palette, metal, look }: Site, from: number, to: number) {
  // Cuts a patch out of a sphere: low and high count down from the top, start and end go round,
  // and grow shifts the radius. The y scale flattens it. With low at 0.86 the shell stops 1.97
  // above the walls and leaves a hole 3.7 in radius.
  const band = (low: number, high: number, grow: number, start: number, end: number) =>
    new THREE.SphereGeometry(RADIUS + grow, 14, 5, start, end - start, low, high - low).scale(1, 0.62, 1);
  // A sphere counts its angles from the other side.
  const [start, end] = [from + Math.PI / 2, to + Math.PI / 2];
  // A sphere's faces point outwards, so without bothSides the shell would vanish for anyone
  // looking from inside the room.
  const sky = paint(palette.accent, { rough: 0.7, bothSides: true });
  return [
    mesh(band(0.86, Math.PI / 2, 0, start, end), sky, [0, look.height, 0]),
    ...[0, 1 / 3, 2 / 3, 1].map((share) => {
      // Ribs stand at both edges and at the thirds. They are 0.024 radians wide, lie 0.05 inside
      // the shell and start at 0.84, so they reach slightly past its upper rim.
      const angle = start + (end - start) * share;
      return mesh(band(0.84, Math.PI / 2, -0.05, angle - 0.012, angle + 0.012), metal, [0, look.height, 0]);
    }),
  ];
}

function telescope({ mesh, pole, ring: hoop, part, metal, timber, glow, dye, THREE }: Site) {
  const barrel = new THREE.Group();
  // Laid out upright along y, before any tilt. The tubes join end to end: -1.3 to -0.8, -0.8 to
  // 0.3 and 0.3 to 2.3, so a new length for one means moving its neighbours.
  const pieces = [
    mesh(pole(0.3, 2, 0.34, 20), metal, [0, 0.3, 0]),
    mesh(pole(0.24, 1.1, 0.3, 20), metal, [0, -0.8, 0]),
    mesh(pole(0.1, 0.5, 0.14, 12), dye(0x2a1a14), [0, -1.3, 0]),
    mesh(pole(0.31, 0.03, 0.31, 20), glow, [0, 2.29, 0]),
    ...[0.32, 1.3, 2.26].map((y) => mesh(hoop(0.34, 0.035), timber, [0, y, 0], [Math.PI / 2, 0, 0])),
  ];
  barrel.position.set(0, 1.75, 0);
  barrel.rotation.set(-0.75, 0, 0);
  // Setting position and rotation does not refresh the matrix by itself. Without this call it
  // would still be the identity and the pieces would stay upright at the floor.
  barrel.updateMatrix();
  // The group only lends its matrix and is never added to anything. The tilt of -0.75 sends the
  // top up and back: the eyepiece at y = -1.3 lands at about y 0.80, z 0.89, towards the viewer.
  for (const piece of pieces) piece.applyMatrix4(barrel.matrix);
  // A box is centred on its own middle, so a 0.82 bar crosses the whole wheel and gives two
  // spokes. That is why the angles are halved: bars over half a turn fill the circle.
  return part(
    'Télescope',
    ...pieces,
    mesh(pole(0.6, 0.16, 0.5, 8), timber),
    mesh(pole(0.2, 1.5, 0.13, 10), timber, [0, 0.16, 0]),
    mesh(hoop(0.42, 0.05), metal, [0.3, 1.7, 0], [0, Math.PI / 2, 0]),
    ...around(4, (angle) =>
      mesh(new THREE.BoxGeometry(0.03, 0.82, 0.05), metal, [0.3, 1.7, 0], [angle / 2, 0, 0]),
    ),
  );
}

function armillary({ mesh, ring: hoop, pole, ball, part, metal, timber, glow }: Site) {
  // The rings share the centre 1.36 and differ in radius and tilt. The upright one of 0.52 reaches
  // down to 0.82, where the stand ends at 0.83, so it seems to rest there.
  return part(
    'Sphère armillaire',
    mesh(pole(0.34, 0.08, 0.3, 12), timber),
    mesh(pole(0.05, 0.75, 0.05, 8), timber, [0, 0.08, 0]),
    ...(
      [
        [0.52, 0, 0],
        [0.5, Math.PI / 2, 0.4],
        [0.47, 1, 1.2],
        [0.55, Math.PI / 2, 0],
      ] as const
    ).map(([radius, x, y]) => mesh(hoop(radius, 0.018), metal, [0, 1.36, 0], [x, y, 0])),
    mesh(ball(0.13, 12), glow, [0, 1.36, 0]),
  );
}

/** The planets have their courses in the floor: gold wire, and a stone for each. */
function orbits({ part, mesh, dye, THREE }: Site) {
  const gold = dye(0xe8bd62, 0.45);
  // Flat shapes face +z, and the quarter turn lays them face up. Wires lie at 0.004 and stones at
  // 0.007, because surfaces at the same height would flicker. A stone's reach repeats its wire's
  // radius by hand, so change both; the outer course carries two stones.
  return part(
    'Orbites incrustées',
    ...[1.15, 2.05, 3.05, 4.15].map((reach) =>
      mesh(
        new THREE.RingGeometry(reach - 0.022, reach + 0.022, 72).rotateX(-Math.PI / 2),
        gold,
        [0, 0.004, 0],
      ),
    ),
    mesh(new THREE.CircleGeometry(0.62, 32).rotateX(-Math.PI / 2), gold, [0, 0.004, 0]),
    ...(
      [
        [1.15, 2.4, 0.12, 0xe8e4da],
        [2.05, 4.4, 0.2, 0xe07a4a],
        [3.05, 1.1, 0.27, 0x6fb3d8],
        [4.15, 3.6, 0.34, 0xd9a86c],
        [4.15, 5.6, 0.16, 0xc5584a],
      ] as const
    ).map(([reach, angle, size, colour]) =>
      mesh(new THREE.CircleGeometry(size, 28).rotateX(-Math.PI / 2), dye(colour, 0.5), [
        Math.sin(angle) * reach,
        0.007,
        Math.cos(angle) * reach,
      ]),
    ),
  );
}

/** Tomorrow's sky, half drawn. */
function chartDesk({ part, mesh, block, brick, pole, timber, metal, dye, glow, ball }: Site) {
  const paper = dye(0xf6e6c4, 0.9);
  // The top slopes 0.3 radians with its front edge low. The paper scraps follow it through 0.965 -
  // z * 0.3: at z = 0.16 they lie at 0.917, at z = -0.14 at 1.007. Changing the slope means
  // changing that factor too.
  return part(
    'Pupitre du cartographe',
    ...[-0.62, 0.62].flatMap((x) => [
      mesh(brick(0.08, 0.84, 0.5), timber, [x, 0, 0]),
      mesh(brick(0.12, 0.07, 0.72), timber, [x, 0, 0]),
    ]),
    mesh(block(1.5, 0.06, 0.85, 0.015), timber, [0, 0.88, 0], [0.3, 0, 0]),
    mesh(brick(1.1, 0.012, 0.62), dye(0x24357c, 0.9), [0, 0.95, 0.01], [0.3, 0, 0]),
    ...(
      [
        [-0.35, 0.12],
        [-0.1, -0.1],
        [0.12, 0.06],
        [0.34, -0.14],
        [0.4, 0.16],
      ] as const
    ).map(([x, z]) => mesh(brick(0.05, 0.012, 0.05), paper, [x, 0.965 - z * 0.3, z], [0.3, 0.8, 0])),
    mesh(pole(0.05, 0.03, 0.05, 10), metal, [0.62, 1.04, -0.34]),
    mesh(pole(0.022, 0.2, 0.018, 7), paper, [0.62, 1.06, -0.34]),
    mesh(ball(0.028, 6).scale(1, 1.7, 1), glow, [0.62, 1.3, -0.34]),
    mesh(pole(0.2, 0.07, 0.2, 16), dye(0x8f2a24, 0.9), [0.05, 0.5, 0.85]),
    mesh(pole(0.16, 0.5, 0.04, 10), timber, [0.05, 0, 0.85]),
    ...[0, 1, 2].map((roll) =>
      mesh(
        pole(0.035, 0.8, 0.035, 8),
        paper,
        [-0.95 + roll * 0.09, 0, -0.1 + (roll % 2) * 0.09],
        [0.1, 0, 0.08],
      ),
    ),
  );
}

export const observatory: RoomModel = {
  number: 2,
  name: "Observatoire de l'Archimage",
  description: 'La coupole suit les étoiles, les livres suivent la partie, et personne ne suit le règlement.',
  style: 'Fantasy',
  complexity: '95% Fantasy',
  materials: ['Pierre bleue', 'Laiton gravé', 'Reliures anciennes'],
  palette: { wood: 0x5a3a2a, accent: 0x3552b0, metal: 0xe0b04e, stone: 0x25336f, light: 0xffdf9c },
  floor: 'marble',
  shape: 'circle',
  width: 10,
  depth: 10,
  height: 2.9,
  walls: 'stone',
  sides: {
    windows: [-1.6, 0, 1.6].map((x) => ({
      x,
      y: 0.7,
      width: 0.8,
      height: 1.7,
      round: 'arch',
      panes: [2, 3],
    })),
  },
  lamps: 'globes',
  sky: 'night',
  furnish(site) {
    const { walls, palette, part } = site;
    // Width of one dome section, 75.6 degrees. The three cover about 227 degrees centred on the
    // back, and the front stays open. Neighbours share their edge angles, so no gap shows between
    // them.
    const third = Math.PI * 0.42;
    walls.back.add(...dome(site, Math.PI - third / 2, Math.PI + third / 2));
    walls.left.add(...dome(site, Math.PI + third / 2, Math.PI + third * 1.5));
    walls.right.add(...dome(site, Math.PI - third * 1.5, Math.PI - third / 2));
    const colours = [palette.accent, 0x8f2a24, palette.metal, 0xfff1d2, 0x2f7d6f, palette.wood];
    const cases = [-0.5, -0.17, 0.17, 0.5].map((turn) => {
      // A point on the circle that is turn away from the back. Turning the case by the same amount
      // makes it face the centre: turn 0.5 gives x -2.26, z -4.14. Neighbours stand about 1.6
      // apart, enough for a width of 1.45.
      const at: Point = [Math.sin(Math.PI + turn) * 4.72, 0, Math.cos(Math.PI + turn) * 4.72];
      return moved(site, at, turn, bookcase(site, { width: 1.45, height: 2.5, rows: 6, colours }));
    });
    return [
      carpet(site, 'Carte du ciel', {
        width: 3.7,
        paint(ink) {
          disc(ink, 0x16205a, 0, 0, 1.85);
          for (const [radius, thick] of [
            [1.78, 0.05],
            [1.42, 0.02],
            [1.0, 0.02],
          ] as const)
            ring(ink, palette.metal, radius, thick);
          for (let sign = 0; sign < 12; sign++) {
            const angle = (sign / 12) * Math.PI * 2;
            const [x, y] = [Math.sin(angle), Math.cos(angle)];
            path(
              ink,
              palette.metal,
              [
                [x * 1.42, y * 1.42],
                [x * 1.76, y * 1.76],
              ],
              0.02,
            );
            // Half a sector further on, so the figure falls between two dividing lines.
            const middle = angle + Math.PI / 12;
            const [cx, cy] = [Math.sin(middle) * 1.6, Math.cos(middle) * 1.6];
            // Sines of the indices scatter the stars without a random draw, so a sign looks the
            // same on every paint. Offsets stay within 0.1 each way, which keeps the stars between
            // the rings at 1.42 and 1.78.
            const stars = Array.from({ length: 4 }, (_, index): [number, number] => [
              cx + Math.sin(sign * 2.1 + index * 1.9) * 0.1,
              cy + Math.cos(sign * 1.3 + index * 2.3) * 0.1,
            ]);
            path(ink, 0x7f95e0, stars, 0.008);
            for (const [sx, sy] of stars) disc(ink, 0xfff1d2, sx, sy, 0.02);
          }
          // Sixteen separate triangles: cream ones reach 0.98, metal ones 0.7, just inside the
          // ring at 1.0. A base spans 0.26 radians of the 0.39 step, so slim gaps remain. fill
          // closes the outline by itself.
          for (let index = 0; index < 16; index++) {
            const angle = (index / 16) * Math.PI * 2;
            ink.fillStyle = css(index % 2 ? palette.metal : 0xfff1d2);
            ink.beginPath();
            ink.moveTo(
              Math.sin(angle) * (index % 2 ? 0.7 : 0.98),
              Math.cos(angle) * (index % 2 ? 0.7 : 0.98),
            );
            ink.lineTo(Math.sin(angle + 0.13) * 0.35, Math.cos(angle + 0.13) * 0.35);
            ink.lineTo(Math.sin(angle - 0.13) * 0.35, Math.cos(angle - 0.13) * 0.35);
            ink.fill();
          }
        },
      }),
      part('Reliures anciennes', ...cases.flat()),
      put(telescope(site), 2.6, -2.3, -0.35, 0, 1.1),
      put(armillary(site), -3.1, -1.7, 0.4, 0, 1.15),
      orbits(site),
      put(chartDesk(site), 3.5, 0.75, -0.75),
    ];
  },
};
