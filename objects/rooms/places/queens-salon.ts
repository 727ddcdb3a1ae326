/*
 * Furnishes a baroque salon around a throne, a mirror and a cake trolley. `furnish` first hangs
 * curtains directly on the wall objects, then returns the carpet and the three pieces, which `put`
 * moves from their own origin into the room. Curtain positions are in wall coordinates and repeat
 * the window positions set in `queensSalon`, so the two must change together. The imported `suit`
 * outline serves twice, extruded as the crest of the throne and stroked as the border of the
 * carpet.
 */
import type { Object3D } from 'three';
import { carpet, drape, path, put, ring, suit, THREAD } from '../furniture';
import type { RoomModel, Site } from '../look';
import { disc } from '../outlook';
import { row, vault } from '../walls';

/** Hearts only: the queen decides who cuts. */
function throne(site: Site): Object3D {
  const { part, mesh, block, brick, dye, metal, palette, ball, THREE, pole, slab } = site;
  const velvet = dye(palette.accent, 0.9);
  // An open half cylinder: starting at -π/2 and sweeping π covers the side facing +z, towards the
  // room. It is centred on its height, so at 2.88 it reaches from 2.71 to 3.05, exactly where the
  // flat lid begins.
  const canopy = new THREE.CylinderGeometry(0.95, 0.95, 0.34, 22, 1, true, -Math.PI / 2, Math.PI);
  const falls = [-1, 1].map((side) => {
    const cloth = drape(site, 0.95, 2.75, palette.accent, 0.45);
    cloth.position.set(side * 0.72, 2.95, 0.32);
    // The sign turns both cloths inwards: the right one gets -0.5 and the left one 0.5, so their
    // fronts face the seat.
    cloth.rotation.y = -side * 0.5;
    return cloth;
  });
  const back = drape(site, 1.7, 2.6, 0x7c1a26);
  back.position.set(0, 2.85, 0.08);
  const crest = new THREE.ExtrudeGeometry(suit(site, 'heart', 0.42), {
    ...{ depth: 0.05, bevelEnabled: false, curveSegments: 8 },
  });
  // Heights build on one another. Two steps of 0.14 bring the floor to 0.28, where the chair legs
  // start; these end at 0.62, inside the metal frame that begins at 0.6. Raising a step therefore
  // means raising the whole chair. The crown points spread to about 1.36 radians either side and
  // stand at 0.92, just within the lid's radius of 0.95.
  return part(
    'Trône de la Reine',
    mesh(brick(2.7, 0.14, 1.9), dye(0xf4ead2), [0, 0, 0.95]),
    mesh(brick(2.1, 0.14, 1.5), dye(palette.accent, 0.95), [0, 0.14, 0.75]),
    back,
    ...falls,
    mesh(canopy, metal, [0, 2.88, 0.05]),
    mesh(
      slab(new THREE.Shape().absarc(0, 0, 0.95, Math.PI, Math.PI * 2, false), 0.05, 0),
      velvet,
      [0, 3.05, 0.05],
    ),
    ...[-0.8, -0.4, 0, 0.4, 0.8].map((turn) =>
      mesh(pole(0.09, 0.3, 0.005, 6), metal, [
        Math.sin(turn * 1.7) * 0.92,
        3.08,
        0.05 + Math.cos(turn * 1.7) * 0.92,
      ]),
    ),
    mesh(block(0.86, 0.16, 0.72, 0.05), velvet, [0, 0.72, 0.72]),
    mesh(block(0.94, 0.14, 0.78, 0.03), metal, [0, 0.6, 0.72]),
    mesh(block(0.9, 1.25, 0.13, 0.05), metal, [0, 0.72, 0.4]),
    mesh(block(0.7, 0.95, 0.05, 0.02), velvet, [0, 0.86, 0.47]),
    mesh(crest, dye(0xd2341f, 0.5), [0, 2.16, 0.38]),
    ...[-1, 1].flatMap((side) => [
      mesh(ball(0.075, 9), metal, [side * 0.42, 2.03, 0.4]),
      mesh(block(0.1, 0.07, 0.66, 0.02), metal, [side * 0.46, 1.12, 0.74]),
      mesh(pole(0.035, 0.4, 0.035, 8), metal, [side * 0.46, 0.74, 1.02]),
      ...[0.4, 1.02].map((z) => mesh(pole(0.03, 0.34, 0.05, 8), metal, [side * 0.4, 0.28, z])),
    ]),
  );
}

function mirror({ part, mesh, THREE, metal, paint, ball, brick, dye, pole }: Site): Object3D {
  const oval = new THREE.CircleGeometry(1, 32).scale(0.56, 0.95, 1);
  // Scaling turns a round torus into an oval frame and flattens it in depth. Its inner edge lies
  // at 0.89 × 0.6 = 0.53 sideways and 0.89 upwards, smaller than the glass at 0.56 and 0.95, so
  // the rim of the glass stays hidden.
  const frame = new THREE.TorusGeometry(1, 0.11, 6, 36).scale(0.6, 1, 0.6);
  // The three balls on top follow the curve of the frame: the middle one is at 3.05, the outer
  // ones at 3.05 - 0.3 × 0.35 = 2.945.
  return part(
    'Console et miroir',
    mesh(oval, paint(0xbfd0e6, { rough: 0.08, metal: 0.9 }), [0, 2.05, 0.05]),
    mesh(frame, metal, [0, 2.05, 0.06]),
    ...[-0.3, 0, 0.3].map((x) => mesh(ball(0.12, 9), metal, [x, 3.05 - Math.abs(x) * 0.35, 0.07])),
    mesh(brick(1.7, 0.09, 0.44), dye(0xf4ead2, 0.4), [0, 0.86, 0.24]),
    mesh(brick(1.55, 0.13, 0.36), metal, [0, 0.73, 0.22]),
    ...[-0.65, 0.65].map((x) => mesh(pole(0.035, 0.74, 0.08, 8), metal, [x, 0, 0.34])),
    mesh(pole(0.07, 0.3, 0.11, 10), dye(0x24458f, 0.3), [0.5, 0.95, 0.24]),
    mesh(ball(0.19, 9), dye(0xe8a0a0), [0.5, 1.35, 0.24]),
  );
}

/** Four floors of strawberry, on wheels, within reach of the table. */
function cakeTrolley({ part, mesh, pole, ball, brick, bar, metal, dye, ring: hoop }: Site): Object3D {
  const cream = dye(0xfff4e2, 0.7);
  const rose = dye(0xf0a0a4, 0.7);
  const cherry = dye(0xc5201b, 0.35);
  // Each radius is one floor of the cake, from the bottom up. The loop derives heights and
  // decoration from it, but the cherry on top has a fixed height of 1.69 that fits exactly four
  // floors ending at 1.62.
  const tiers = [0.46, 0.35, 0.24, 0.13];
  return part(
    'Desserte au gâteau',
    ...[-0.62, 0.62].flatMap((x) =>
      [-0.36, 0.36].flatMap((z) => [
        bar(metal, [x, 0.08, z], [x, 0.82, z], 0.022),
        mesh(hoop(0.06, 0.02), metal, [x, 0.08, z]),
      ]),
    ),
    ...[0.26, 0.78].map((y) => mesh(brick(1.36, 0.035, 0.82), cream, [0, y, 0])),
    bar(metal, [0.7, 0.95, -0.36], [0.7, 0.95, 0.36], 0.02),
    ...tiers.flatMap((radius, floor) => {
      // The upper shelf ends at 0.815, so the first floor starts just above it; the others follow
      // at 1.02, 1.22 and 1.42.
      const y = 0.82 + floor * 0.2;
      // The number of balls follows the radius so that their spacing stays similar: 12, 9 and 6.
      // The smallest floor would get 3, and the minimum raises that to 5.
      const step = Math.max(5, Math.round(radius * 26));
      return [
        mesh(pole(radius, 0.2, radius, 24), floor % 2 ? cream : rose, [-0.12, y, 0]),
        mesh(pole(radius + 0.015, 0.035, radius + 0.015, 24), cream, [-0.12, y + 0.17, 0]),
        ...Array.from({ length: step }, (_, index) => {
          // Placing the balls 0.035 inside the edge keeps them on their tier. On the lowest floor
          // that is 0.425, which also clears the next tier with its trim at 0.365.
          const angle = (index / step) * Math.PI * 2;
          return mesh(ball(0.034, 6), floor % 2 ? rose : cherry, [
            -0.12 + Math.sin(angle) * (radius - 0.035),
            y + 0.22,
            Math.cos(angle) * (radius - 0.035),
          ]);
        }),
      ];
    }),
    mesh(ball(0.07, 10), cherry, [-0.12, 1.69, 0]),
    mesh(ball(0.15, 14).scale(1, 0.85, 1), cream, [0.2, 0.42, 0]),
    mesh(pole(0.025, 0.15, 0.015, 6), cream, [0.33, 0.42, 0], [0, 0, -0.9]),
    ...[-0.35, -0.1].map((x) => mesh(pole(0.045, 0.08, 0.07, 10), rose, [x, 0.3, 0.12])),
  );
}

export const queensSalon: RoomModel = {
  number: 7,
  name: 'Petit Salon de la Reine',
  description: 'Moulures dorées, rideaux cramoisis et un lustre assez haut pour voir toutes les mains.',
  style: 'Classique',
  complexity: '70% Baroque Royal',
  materials: ['Boiseries dorées', 'Damas cramoisi', 'Marbre veiné'],
  palette: { wood: 0xb98a3a, accent: 0x9c2430, metal: 0xf0c765, stone: 0xe6d6b8, light: 0xffe2a6 },
  floor: 'chequers',
  width: 9.4,
  depth: 7.2,
  height: 3.2,
  walls: 'panels',
  back: {
    top: vault(0.9),
    roofed: true,
    windows: [-2.9, 2.9].map((x) => ({ x, y: 0.5, width: 1.2, height: 2.3, round: 'arch', panes: [2, 3] })),
  },
  sides: { windows: row(2, 2.6, { y: 0.5, width: 1.2, height: 2.3, round: 'arch', panes: [2, 3] }, 0.9) },
  lamps: 'chandelier',
  sky: 'day',
  // The curtains are added to the walls rather than returned, so a second call on the same `site`
  // would hang a second set.
  furnish(site) {
    const { back, side, palette, walls } = site;
    // Takes the centre of a window and makes its pair. At 0.74 each cloth is anchored 0.14 beyond
    // the edge of a window 1.2 wide.
    const curtains = (middle: number) =>
      [-1, 1].map((way) => {
        const cloth = drape(site, 0.5, 2.75, palette.accent, 0.5);
        cloth.position.set(middle + way * 0.74, 2.95, 0.12);
        return cloth;
      });
    walls.back.add(...[-2.9, 2.9].flatMap(curtains));
    // The side windows are spaced 2.6 apart and shifted by 0.9, giving centres at -0.4 and 2.2.
    // The right wall needs the opposite sign, hence `way`, so that the windows face each other
    // across the room.
    for (const [wall, way] of [
      [walls.left, 1],
      [walls.right, -1],
    ] as const)
      wall.add(...[-0.4 * way, 2.2 * way].flatMap(curtains));
    return [
      carpet(site, 'Tapis de la Dame de cœur', {
        width: 3.8,
        // Large discs go first and smaller ones on top, leaving bands: a metal rim of 0.1, then
        // accent red down to 1.3, where the hearts go.
        paint(ink) {
          disc(ink, palette.metal, 0, 0, 1.9);
          disc(ink, palette.accent, 0, 0, 1.8);
          ring(ink, THREAD, 1.68, 0.022, 0.09);
          disc(ink, 0x7c1a26, 0, 0, 1.3);
          ring(ink, palette.metal, 1.3, 0.04);
          for (let index = 0; index < 12; index++) {
            const angle = (index / 12) * Math.PI * 2;
            ink.save();
            // Rotating before translating carries each heart around the circle. In the other order
            // all twelve would spin on the same spot.
            ink.rotate(angle);
            ink.translate(0, 1.49);
            // The outline becomes plain points because `path` takes number pairs. The `restore`
            // below undoes this turn, otherwise the angles would add up from heart to heart.
            const outline = suit(site, 'heart', 0.24).getPoints(8);
            path(
              ink,
              palette.metal,
              outline.map(({ x, y }): [number, number] => [x, y]),
              0.03,
            );
            ink.restore();
          }
          // Eight narrow petals reach from 0.2 to 1.15, inside the ring at 1.3. Each spans 0.64
          // radians where it is widest, less than the 0.79 between petals, so they never touch.
          // The first point is repeated to close the stroked line.
          for (let index = 0; index < 8; index++) {
            const angle = (index / 8) * Math.PI * 2;
            path(
              ink,
              palette.metal,
              [
                [Math.sin(angle) * 0.2, Math.cos(angle) * 0.2],
                [Math.sin(angle + 0.32) * 0.8, Math.cos(angle + 0.32) * 0.8],
                [Math.sin(angle) * 1.15, Math.cos(angle) * 1.15],
                [Math.sin(angle - 0.32) * 0.8, Math.cos(angle - 0.32) * 0.8],
                [Math.sin(angle) * 0.2, Math.cos(angle) * 0.2],
              ],
              0.025,
            );
          }
        },
      }),
      put(throne(site), 0, back + 0.02),
      put(mirror(site), -side + 0.02, 1.35, Math.PI / 2),
      put(cakeTrolley(site), side - 1, 0.75, 0.3),
    ];
  },
};
