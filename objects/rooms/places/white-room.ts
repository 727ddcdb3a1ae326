/*
 * Builds a sparse white room from static settings, a painted view and a handful of three.js
 * pieces. The outlook method paints the landscape from the far hills to the lawn, with the trees
 * between them. The furnish method returns the carpet and the pieces, which are modelled around
 * their own origin and placed by put; nothing is added to the walls. The carpet's pattern echoes
 * the window's grid of five by two panes.
 */
import type { Object3D } from 'three';
import { carpet, frameOf, inLine, path, put } from '../furniture';
import type { RoomModel, Site } from '../look';
import { air, area, disc, ridge } from '../outlook';

/** The only piece of furniture that a window needs, and the only animal that this one tolerates. */
function windowSeat({ part, mesh, block, brick, dye, timber, palette, ball, tube, THREE }: Site): Object3D {
  const white = dye(0xfffdf8, 0.95);
  const fur = dye(0x2a2c38, 0.9);
  // Heights are stacked: the base ends at 0.36, where the seat pad starts, and the pad ends at
  // 0.5, where the cushions stand. The sleeping body is centred at 0.62 with a half height of
  // 0.15, so it sinks about 0.03 into the pad instead of balancing on it.
  return part(
    'Banquette de fenêtre',
    mesh(brick(5.3, 0.36, 0.74), timber, [0, 0, 0.37]),
    ...inLine(4, 1.3, (x) => mesh(brick(1.2, 0.26, 0.02), white, [x, 0.05, 0.745])),
    mesh(block(5.2, 0.14, 0.7, 0.05), dye(0xe9e2d2, 0.95), [0, 0.36, 0.37]),
    ...[-2.25, -1.8, 2.25].map((x, index) =>
      mesh(
        block(0.46, 0.44, 0.14, 0.06),
        dye(index === 1 ? palette.accent : 0xfffdf8, 0.95),
        [x, 0.5, 0.2],
        [-0.22, 0, 0],
      ),
    ),
    // Asleep since the first hand.
    mesh(ball(0.24, 14).scale(1.25, 0.62, 0.95), fur, [0.9, 0.62, 0.4]),
    mesh(ball(0.12, 12), fur, [0.66, 0.67, 0.55]),
    ...[-0.06, 0.06].map((x) => mesh(new THREE.ConeGeometry(0.04, 0.08, 4), fur, [0.66 + x, 0.79, 0.55])),
    mesh(
      tube(
        [
          [1.16, 0.56, 0.45],
          [1.08, 0.54, 0.68],
          [0.82, 0.54, 0.68],
        ],
        0.035,
        6,
      ),
      fur,
    ),
  );
}

function easel({ part, mesh, bar, brick, timber, dye, THREE }: Site): Object3D {
  // The canvas leans back by 0.13, and whatever is painted on it must share that tilt. Since the
  // surface recedes with height, the disc at 1.36 has a z of 0.125 while the line at 1.02 needs
  // 0.165; both end up 0.01 to 0.015 in front of the canvas.
  return part(
    'Chevalet',
    bar(timber, [-0.45, 0, 0.25], [-0.06, 1.95, 0], 0.022),
    bar(timber, [0.45, 0, 0.25], [0.06, 1.95, 0], 0.022),
    bar(timber, [0, 0, -0.45], [0, 1.85, 0], 0.022),
    mesh(brick(1, 0.05, 0.1), timber, [0, 0.72, 0.2]),
    mesh(brick(0.9, 1.05, 0.035), dye(0xfffdf8, 0.95), [0, 0.77, 0.17], [-0.13, 0, 0]),
    mesh(new THREE.CircleGeometry(0.22, 26), dye(0x17204a, 0.95), [0.1, 1.36, 0.125], [-0.13, 0, 0]),
    mesh(brick(0.56, 0.02, 0.01), dye(0xd9a24a, 0.95), [-0.02, 1.02, 0.165], [-0.13, 0, 0]),
  );
}

function birch({ part, mesh, pole, tube, dye, turned, random, THREE }: Site): Object3D {
  // One flattened sphere is shared by the 95 leaves.
  const leaf = new THREE.SphereGeometry(0.075, 5, 3).scale(1, 0.35, 1);
  // At half height a trunk has made 0.4 of its lean, so it bends more towards the top: the third
  // one passes x 0.248 on its way from 0.08 to 0.5. It starts at 0.35, below the soil.
  const trunk = (x: number, lean: number, high: number) =>
    mesh(
      tube(
        [
          [x, 0.35, 0],
          [x + lean * 0.4, high * 0.5, 0],
          [x + lean, high, 0],
        ],
        0.032,
        6,
      ),
      dye(0xf6f1e6, 0.9),
    );
  // The last point of the pot's profile has almost no radius, which closes the top at 0.42, a
  // little under the rim, and hides the trunks' lower ends.
  return part(
    'Jeune bouleau',
    mesh(
      turned(
        [
          [0.26, 0],
          [0.32, 0.3],
          [0.3, 0.44],
          [0.001, 0.42],
        ],
        16,
      ),
      dye(0x17204a, 0.6),
    ),
    trunk(0, 0.12, 2.3),
    trunk(-0.06, -0.3, 1.9),
    trunk(0.08, 0.42, 1.75),
    ...[0.7, 1, 1.35].map((y) => mesh(pole(0.034, 0.03, 0.034, 6), dye(0x2a2c38), [y * 0.05, y, 0])),
    ...Array.from({ length: 95 }, () => {
      // The same high sets a leaf's height and the crown's width there: the sine is 0.56 at the
      // bottom, peaks a little below the middle and falls to 0.33 at the top. The square root on
      // reach spreads leaves evenly over the width instead of crowding them at the centre.
      const [turn, reach, high] = [random() * 6.3, random() ** 0.5 * 0.68, random()];
      return mesh(leaf, dye(random() < 0.6 ? 0xa9c468 : 0xd9cf6a, 0.9), [
        0.06 + Math.sin(turn) * reach * Math.sin(0.6 + high * 2.2),
        1.35 + high * 1.15,
        Math.cos(turn) * reach * Math.sin(0.6 + high * 2.2),
      ]);
    }),
  );
}

/** The one luxury of the house hangs. */
function hangingChair({ part, mesh, tube, ball, pole, dye, paint, timber, THREE, brick }: Site): Object3D {
  // The sphere stops at 0.64 of the way from pole to pole, which leaves the mouth of the seat. The
  // turn of -1.85 swings that mouth from below to the front, tipped slightly upwards. Scaling has
  // to come first, as it stretches the shell along its own axis. The inside is visible, hence the
  // two-sided material.
  const shell = new THREE.SphereGeometry(0.62, 20, 14, 0, Math.PI * 2, 0, Math.PI * 0.64)
    .scale(1, 1.15, 0.9)
    .rotateX(-1.85);
  const iron = dye(0x17204a, 0.5);
  // The stand's curve ends at 1.94, exactly where the rod from 1.54 with its length of 0.4
  // arrives. The tray's top is at 0.45, which the book and the cup use as their floor.
  return part(
    'Fauteuil suspendu',
    mesh(pole(0.55, 0.04, 0.55, 28), iron, [0, 0, -0.1]),
    mesh(
      tube(
        [
          [0, 0.03, -0.62],
          [0, 0.9, -0.86],
          [0, 1.75, -0.66],
          [0, 2.02, -0.2],
          [0, 1.94, 0.02],
        ],
        0.032,
        8,
      ),
      iron,
    ),
    mesh(brick(0.012, 0.4, 0.012), iron, [0, 1.54, 0.02]),
    mesh(shell, paint(0xe3c08a, { rough: 0.9, bothSides: true }), [0, 1.02, 0]),
    mesh(ball(0.46, 16).scale(1, 0.34, 0.85), dye(0xf7f1e4, 0.95), [0, 0.68, 0.06]),
    mesh(ball(0.2, 12).scale(1.15, 1, 0.5), dye(0xf7b733, 0.9), [0.1, 0.92, -0.16], [-0.4, 0.3, 0.2]),
    // Tea, and the book for when it's the others' turn.
    mesh(pole(0.2, 0.03, 0.2, 18), timber, [-0.85, 0.42, 0.25]),
    mesh(pole(0.14, 0.42, 0.03, 10), timber, [-0.85, 0, 0.25]),
    mesh(brick(0.17, 0.04, 0.12), dye(0xc5331b, 0.9), [-0.9, 0.45, 0.25], [0, 0.4, 0]),
    mesh(pole(0.035, 0.08, 0.042, 10), dye(0x17204a, 0.5), [-0.74, 0.45, 0.3]),
  );
}

export const whiteRoom: RoomModel = {
  number: 20,
  name: 'Pièce Blanche, Lumière du Nord',
  description: "Quatre murs, une fenêtre, la lumière juste. Le reste, ce sont les joueurs qui l'apportent.",
  style: 'Simple',
  complexity: '5% Essentiel',
  materials: ['Enduit blanc', 'Bouleau clair', 'Lin lavé'],
  palette: { wood: 0xdfc08d, accent: 0x17204a, metal: 0xb9b3a6, stone: 0xf4efe4, light: 0xfff6e3 },
  floor: 'boards',
  width: 9,
  depth: 7,
  height: 3.3,
  walls: 'plaster',
  back: { windows: [{ x: 0, y: 0.62, width: 5.1, height: 2.35, panes: [5, 2] }] },
  lamps: 'globes',
  sky: 'day',
  outlook(ink, random) {
    air(ink, 0x8fb8dc, 0xfbfaf4, 0.9);
    ridge(ink, 0xb9ccd6, 1.3, 2, 1.7, random);
    ridge(ink, 0x8fae9c, 0.9, 1.4, 1.3, random);
    // The same x values place the trunks and their bark marks; the leaf clumps further down,
    // around -1.7 and 1.75, are set by hand to match these two groups.
    for (const x of [-2, -1.35, 1.2, 1.75, 2.2]) {
      path(
        ink,
        0xf6f1e6,
        [
          [x, 0],
          [x + 0.05, 3.6],
        ],
        0.09,
      );
      for (let mark = 0; mark < 6; mark++)
        path(
          ink,
          0x3a3c48,
          [
            [x - 0.03, 0.8 + mark * 0.42],
            [x + 0.04, 0.8 + mark * 0.42],
          ],
          0.035,
        );
    }
    // One draw chooses the left or right clump, and another spreads the leaf up to 0.85 to either
    // side.
    for (let leaf = 0; leaf < 170; leaf++)
      disc(
        ink,
        leaf % 2 ? 0xb9cf72 : 0xdcd47c,
        (random() < 0.5 ? -1.7 : 1.75) + (random() - 0.5) * 1.7,
        2.2 + random() * 1.1,
        0.05,
      );
    // Comes last so that the grass covers the feet of the trunks.
    area(ink, 0x9fc07c, [
      [-6, 0],
      [-6, 0.95],
      [0, 0.8],
      [6, 1],
      [6, 0],
    ]);
  },
  furnish(site) {
    const { back, side } = site;
    return [
      carpet(site, 'Lin lavé', {
        ...{ width: 3.9, depth: 3.5, outline: site.rounded(3.9, 3.5, 0.03) },
        // The size 3.9 by 3.5 is given three times, for the carpet, its outline and this ground
        // colour, and the three have to agree.
        paint(ink) {
          area(ink, 0xe4dccb, frameOf(3.9, 3.5));
          // Light falls through one window: that is all the pattern there is.
          ink.save();
          // A shear that moves points sideways by -0.32 of their y: a pane centred at 0.55 shifts
          // 0.18 to the left, its counterpart at -0.55 as far to the right, so the light falls at
          // a slant.
          ink.transform(1, 0, -0.32, 1, 0, 0);
          // The remainder gives the column from -2 to 2 and the half of the count gives the row.
          // Panes of 0.5 by 0.98 on steps of 0.58 and 1.1 leave the dark bars between them.
          for (let pane = 0; pane < 10; pane++) {
            const x = ((pane % 5) - 2) * 0.58;
            const y = pane < 5 ? 0.55 : -0.55;
            ink.save();
            ink.translate(x, y);
            area(ink, 0xfffaee, frameOf(0.5, 0.98));
            ink.restore();
          }
          // Ends the slant before the border is drawn, which must run parallel to the carpet's
          // edge.
          ink.restore();
          path(ink, 0x17204a, frameOf(3.7, 3.3), 0.022, 0.09);
        },
      }),
      put(windowSeat(site), 0, back + 0.02),
      put(easel(site), -side + 0.95, -0.9, 0.9),
      put(birch(site), side - 0.65, back + 1.15, 0.5),
      put(hangingChair(site), side - 1.05, 0.95, -0.3),
    ];
  },
};
