/*
 * Builds the promenade deck of a ship: a cabin wall with portholes, an upper deck with funnels and
 * mast above it, and railings in place of side walls. The room's look describes wall and windows,
 * and furnish adds the ship's parts to the wall groups before returning the loose pieces. Helpers
 * take the site's building tools and return either one named part, which furnish then places, or a
 * plain list of meshes to be spread into a wall. Sizes come partly from look and partly from fixed
 * numbers that have to fit each other.
 */
import type { Object3D } from 'three';
import { css } from '../../kit/canvas';
import { around } from '../../kit/workshop';
import { carpet, inLine, lightPosts, put, ring } from '../../rooms/furniture';
import type { Site } from '../../rooms/look';
import { air, disc, ridge } from '../../rooms/outlook';
import { row } from '../../rooms/walls';
import type { HorizonRoom } from '../look';

function funnel({ mesh, pole, dye, palette, look }: Site, x: number): Object3D[] {
  const slant = -0.13;
  // Heights count from look.height, the underside of the upper deck. The sections overlap a
  // little: the body starts at -0.3 and is 1.55 high, ending at 1.25, while the pale band starts
  // at 1.2. Band and dark top are 0.005 and 0.01 wider than the body, so they cover it instead of
  // sharing its surface.
  const at = (y: number, width: number, height: number, colour: number) =>
    mesh(
      pole(width, height, width, 22),
      dye(colour, 0.6),
      [x - slant * -y * 0.13, look.height + y, -1.15],
      [0, 0, slant],
    );
  return [
    at(-0.3, 0.72, 1.55, palette.accent),
    at(1.2, 0.725, 0.3, 0xfff6e3),
    at(1.48, 0.73, 0.62, 0x20242e),
    at(-0.35, 0.86, 0.25, 0xfff6e3),
  ];
}

/** White bars, three wires and the sea. */
function railing({ mesh, brick, dye, timber, ...site }: Site, length: number): Object3D[] {
  const white = dye(0xfff8ea, 0.5);
  // Nine posts have eight gaps, and taking 0.1 off the length keeps the outer posts within the
  // rail. With a length of 6.64 the spacing is 6.54 / 8, about 0.82. Posts are 0.98 high to meet
  // the handrail at 0.98. The site is put together again for lifebuoy because the parameter list
  // took it apart.
  return [
    mesh(brick(length, 0.07, 0.12), timber, [0, 0.98, -0.06]),
    mesh(brick(length, 0.1, 0.14), white, [0, 0, -0.06]),
    ...[0.32, 0.54, 0.76].map((y) => mesh(brick(length, 0.022, 0.022), white, [0, y, -0.06])),
    ...inLine(9, (length - 0.1) / 8, (x) => mesh(brick(0.05, 0.98, 0.05), white, [x, 0, -0.06])),
    ...lifebuoy({ mesh, brick, dye, timber, ...site }, length * 0.22, 0.55, 0.02, 0.27),
  ];
}

function lifebuoy(
  { mesh, THREE, dye, palette }: Site,
  x: number,
  y: number,
  z: number,
  radius: number,
): Object3D[] {
  // Eight pieces of an eighth of a turn close the ring, so the count and the angle of pi / 4
  // belong together. The count must also stay even, or the last piece would have the same colour
  // as the first beside it. The tube is 0.26 of the radius: a buoy of 0.3 reaches out to about
  // 0.38.
  return around(8, (angle, index) =>
    mesh(
      new THREE.TorusGeometry(radius, radius * 0.26, 7, 5, Math.PI / 4),
      dye(index % 2 ? 0xfff8ea : palette.accent, 0.6),
      [x, y, z],
      [0, 0, angle],
    ),
  );
}

/** It listens to the wind for the engine room. */
function cowl({ part, mesh, tube, dye, palette, THREE, paint }: Site): Object3D {
  // The horn is a cylinder without end caps, which is why its paint needs both sides: one looks
  // straight into it. Its narrow end has the pipe's 0.24. Horn and red disc lean back by the same
  // 0.2, about 11 degrees, and must change together; the disc's radius of 0.4 just fits the horn,
  // which is about 0.42 wide at that depth.
  return part(
    'Manche à air',
    mesh(
      tube(
        [
          [0, 0, 0],
          [0, 0.9, 0],
          [0, 1.35, 0.05],
          [0, 1.58, 0.34],
        ],
        0.24,
        14,
      ),
      dye(0xfff8ea, 0.5),
    ),
    mesh(
      new THREE.CylinderGeometry(0.5, 0.24, 0.36, 20, 1, true),
      paint(0xfff8ea, { rough: 0.5, bothSides: true }),
      [0, 1.62, 0.45],
      [Math.PI / 2 - 0.2, 0, 0],
    ),
    mesh(new THREE.CircleGeometry(0.4, 18), dye(palette.accent, 0.8), [0, 1.64, 0.52], [-0.2, 0, 0]),
    mesh(new THREE.CylinderGeometry(0.34, 0.34, 0.1, 14), dye(0xdfb15c, 0.4, 0.6), [0, 0.05, 0]),
  );
}

function deckChair({ part, mesh, bar, timber, brick, dye }: Site, colour: number): Object3D {
  // Each row holds height, depth, length and tilt of one panel, from foot to head. A positive tilt
  // lifts the end towards negative z, so the last panel at 0.93 is the backrest and the sitter
  // looks towards positive z. The middle panel stays cream; the other two take the given colour.
  const canvas = [
    [0.42, 0.56, 0.5, -0.2],
    [0.38, 0.12, 0.52, 0.28],
    [0.78, -0.42, 0.72, 0.93],
  ] as const;
  return part(
    'Transat',
    ...[-0.28, 0.28].flatMap((x) => [
      bar(timber, [x, 0.02, -0.55], [x, 0.5, 0.82], 0.025),
      bar(timber, [x, 0.02, 0.62], [x, 1.12, -0.72], 0.025),
    ]),
    ...canvas.map(([y, z, length, tilt], index) =>
      mesh(brick(0.52, 0.025, length), dye(index === 1 ? 0xfff6e3 : colour, 0.95), [0, y, z], [tilt, 0, 0]),
    ),
  );
}

/** The court for sliding discs, with the cues where the last passengers dropped them. */
function shuffleboard({ part, mesh, picture, paint, THREE, pole, bar, dye, timber }: Site): Object3D {
  const court = picture(512, (ink, size) => {
    // After this scale the drawing is measured in fractions of the picture, from 0 to 1, including
    // line widths and the tiny font size. The sheet is 1.5 by 2.6, so shapes and figures come out
    // stretched along its length.
    ink.scale(size, size);
    ink.fillStyle = '#2f7f86';
    ink.fillRect(0, 0, 1, 1);
    ink.strokeStyle = '#fff8ea';
    ink.lineWidth = 0.014;
    ink.strokeRect(0.05, 0.03, 0.9, 0.94);
    // Triangle, crossbar and divider are separate strokes of one path. At height 0.5 the slopes
    // are at about 0.255 and 0.745, so the bar from 0.25 to 0.75 just reaches them; moving the bar
    // means working out its ends again.
    ink.beginPath();
    ink.moveTo(0.12, 0.72);
    ink.lineTo(0.5, 0.1);
    ink.lineTo(0.88, 0.72);
    ink.closePath();
    ink.moveTo(0.25, 0.5);
    ink.lineTo(0.75, 0.5);
    ink.moveTo(0.5, 0.5);
    ink.lineTo(0.5, 0.72);
    ink.stroke();
    ink.fillStyle = '#d2442f';
    ink.fillRect(0.12, 0.76, 0.76, 0.15);
    ink.fillStyle = '#fff8ea';
    ink.font = '700 .13px sans-serif';
    ink.textAlign = 'center';
    for (const [text, x, y] of [
      ['10', 0.5, 0.4],
      ['8', 0.36, 0.66],
      ['7', 0.64, 0.66],
      ['−10', 0.5, 0.885],
    ] as const)
      ink.fillText(text, x, y);
  });
  // The sheet lies 0.008 above the deck and the discs at 0.01, enough to keep the surfaces apart.
  // Its half width is 0.75, so the cues at 0.82 and beyond lie beside the court.
  const sheet = new THREE.PlaneGeometry(1.5, 2.6).rotateX(-Math.PI / 2);
  return part(
    'Jeu de palets',
    mesh(sheet, paint(0xffffff, { map: court, rough: 0.9 }), [0, 0.008, 0]),
    ...(
      [
        [-0.2, -0.4, 0xf7b733],
        [0.25, 0.35, 0x16181f],
        [0.05, -0.75, 0xf7b733],
        [-0.35, 0.9, 0x16181f],
      ] as const
    ).map(([x, z, colour]) => mesh(pole(0.085, 0.03, 0.085, 18), dye(colour, 0.5), [x, 0.01, z])),
    bar(timber, [0.82, 0.025, 0.2], [0.88, 0.025, 1.3], 0.016),
    bar(timber, [0.95, 0.025, 0.1], [0.92, 0.025, 1.2], 0.016),
  );
}

/** Two glasses, and the captain's compliments. */
function cocktails({ part, mesh, pole, ball, metal, dye, turned }: Site): Object3D {
  // Things are stacked by hand on a top at 0.72 that is 0.035 thick, so bases start at 0.755. Stem
  // and bowl then overlap by a hundredth, and the olive sits just over the bowl. The bucket's
  // outline ends almost at its axis, which closes it under the rim, and the bottle starts at 0.82,
  // inside it.
  return part(
    'Guéridon du capitaine',
    mesh(pole(0.36, 0.035, 0.36, 24), dye(0xfff8ea, 0.4), [0, 0.72, 0]),
    mesh(pole(0.035, 0.72, 0.035, 8), metal),
    mesh(pole(0.24, 0.04, 0.2, 18), metal),
    ...(
      [
        [-0.14, 0.08, 0xf08a3c],
        [0.1, 0.16, 0xd2445a],
      ] as const
    ).flatMap(([x, z, colour]) => [
      mesh(pole(0.045, 0.015, 0.045, 12), metal, [x, 0.755, z]),
      mesh(pole(0.008, 0.1, 0.008, 6), metal, [x, 0.76, z]),
      mesh(pole(0.012, 0.09, 0.075, 14), dye(colour, 0.25), [x, 0.85, z]),
      mesh(ball(0.02, 7), dye(0x2f8f4a), [x + 0.05, 0.95, z]),
    ]),
    mesh(
      turned(
        [
          [0.09, 0],
          [0.12, 0.16],
          [0.13, 0.2],
          [0.001, 0.19],
        ],
        16,
      ),
      metal,
      [0.08, 0.755, -0.14],
    ),
    mesh(pole(0.035, 0.3, 0.02, 10), dye(0x1f5a3a, 0.3), [0.1, 0.82, -0.14], [0, 0, -0.25]),
  );
}

/**
 * The door is centred and 1.1 wide, with a group of three portholes on either side. The gap
 * between door and nearest porthole is where furnish hangs the two lifebuoys, at 1.15 from the
 * middle, so these positions depend on one another.
 */
export const oceanLiner: HorizonRoom = {
  kind: 'interior',
  number: 9,
  name: 'Pont-Promenade du Paquebot',
  description: "Les lampes du bord se balancent un peu, l'horizon jamais.",
  style: 'Classique',
  complexity: '50% Voyage',
  materials: ['Pont de teck', 'Tôle ivoire', 'Laiton marin'],
  palette: { wood: 0xa0683c, accent: 0xd2442f, metal: 0xdfb15c, stone: 0xf1e6cf, light: 0xffe0a0 },
  look: {
    floor: 'boards',
    width: 10.4,
    depth: 6.8,
    height: 2.5,
    walls: 'metal',
    back: {
      windows: [
        ...row(3, 1.15, { y: 1.05, width: 0.72, height: 0.72, round: 'full', panes: [1, 1] }, -3.2),
        ...row(3, 1.15, { y: 1.05, width: 0.72, height: 0.72, round: 'full', panes: [1, 1] }, 3.2),
        { x: 0, y: 0.12, width: 1.1, height: 2.05, round: 'arch', panes: [2, 3] },
      ],
    },
    sides: { none: true },
    lamps: 'strings',
    sky: 'day',
    outdoors: true,
    outlook(ink, random) {
      air(ink, 0xffd89a, 0xfff1cf, 0.4);
      ridge(ink, 0xc98b5a, 0.5, 0.9, 2, random);
    },
    furnish(site) {
      const { back, walls, look, palette, part, mesh, pole, metal, dye, brick, bar } = site;
      const mast = dye(0xfff8ea, 0.5);
      // These belong to the back wall, and negative z lies behind its face: the upper deck is 1.9
      // deep and centred at -0.95, so its front edge is flush at 0. The flag is 0.75 wide and
      // centred at 3.98, which puts its edge on the mast at 3.6. Its white stripe is 0.005 thicker
      // than the cloth and so shows on both faces.
      walls.back.add(
        ...[-2.3, 0.3].flatMap((x) => funnel(site, x)),
        // The upper deck.
        mesh(brick(look.width, 0.12, 1.9), mast, [0, look.height, -0.95]),
        ...[0.3, 0.55].map((y) =>
          mesh(brick(look.width, 0.03, 0.03), mast, [0, look.height + 0.12 + y, -0.05]),
        ),
        ...inLine(12, 0.93, (x) => mesh(brick(0.04, 0.56, 0.04), mast, [x, look.height + 0.12, -0.05])),
        mesh(pole(0.05, 3.1, 0.03, 7), mast, [3.6, look.height, -1]),
        bar(mast, [3.6, look.height + 2.9, -1], [0.3, look.height + 2, -1.15], 0.012),
        mesh(brick(0.75, 0.42, 0.02), dye(palette.accent, 0.9), [3.98, look.height + 2.45, -1]),
        mesh(brick(0.25, 0.42, 0.025), dye(0xfff8ea, 0.9), [3.98, look.height + 2.45, -1]),
        ...[-1.15, 1.15].flatMap((x) => lifebuoy(site, x, 1.45, 0.07, 0.3)),
      );
      // Each side gets a railing from its own call. A three.js object has one parent at a time, so
      // adding the same meshes twice would leave them on the right wall alone.
      for (const wall of [walls.left, walls.right]) wall.add(...railing(site, look.depth - 0.16));
      lightPosts(site, mast);
      // The carpet is painted around its centre in the units of the room, hence a radius of 1.9
      // for a width of 3.8. Further down, the captain's table at -3.45 stands midway between the
      // chairs at -3.9 and -3; the chair's index picks both its colour and its turn.
      return [
        carpet(site, 'Bouée-tapis', {
          width: 3.8,
          paint(ink) {
            disc(ink, 0xfff8ea, 0, 0, 1.9);
            // Four red bands of 0.57, about 33 degrees, one per quarter turn. The outer arc runs
            // forwards and the inner one backwards, so the fill closes as a piece of a ring; with
            // both in the same direction the outline would cross itself. Inside this loop the
            // counter hides the site's part function.
            for (let part = 0; part < 4; part++) {
              ink.fillStyle = css(palette.accent);
              ink.beginPath();
              ink.arc(0, 0, 1.9, part * (Math.PI / 2) + 0.5, part * (Math.PI / 2) + 1.07);
              ink.arc(0, 0, 1.02, part * (Math.PI / 2) + 1.07, part * (Math.PI / 2) + 0.5, true);
              ink.fill();
            }
            ring(ink, 0xd9b877, 1.84, 0.05, 0.06);
            disc(ink, 0x1d4a78, 0, 0, 1.02);
            ring(ink, 0xd9b877, 1.02, 0.05, 0.06);
            for (let wave = -3; wave <= 3; wave++) {
              ink.strokeStyle = css(0x5f9fc8);
              ink.lineWidth = 0.035;
              ink.beginPath();
              // Seven wavy lines lie 0.24 apart. Points are kept where the undisturbed line is
              // within 0.92 of the centre, which leaves room for the ripple of 0.045 inside the
              // blue disc of 1.02. The outermost lines thus run from about -0.57 to 0.57. On an
              // empty path the first lineTo merely sets the starting point, so no moveTo is
              // needed.
              for (let x = -0.85; x <= 0.86; x += 0.05)
                if (Math.hypot(x, wave * 0.24) < 0.92) ink.lineTo(x, wave * 0.24 + Math.sin(x * 12) * 0.045);
              ink.stroke();
            }
          },
        }),
        ...[-3.9, -3, 3.9].map((x, index) =>
          put(
            deckChair(site, [0x24458f, palette.accent, 0x2f8f7a][index]!),
            x,
            back + 1.15,
            index === 2 ? -0.25 : 0.15,
          ),
        ),
        put(cowl(site), 2.6, back + 0.75, 0.3),
        put(
          part(
            'Cloche de bord',
            mesh(pole(0.17, 0.26, 0.08, 12), metal, [0, 1.2, 0]),
            mesh(pole(0.045, 1.6, 0.045, 7), mast),
            mesh(brick(0.3, 0.05, 0.05), mast, [0.08, 1.5, 0]),
          ),
          -1.75,
          back + 0.55,
        ),
        put(shuffleboard(site), 3.95, 0.95),
        put(cocktails(site), -3.45, back + 1.15, 0.3),
      ];
    },
  },
};
