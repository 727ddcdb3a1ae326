/*
 * Builds a rainy loft among neon signs as one RoomModel. The view comes in two layers: outlook
 * paints a flat sky, skylines, signs and rain, while towers makes solid buildings that furnish
 * adds to the back wall group. The noodle bar, arcade cabinet and scooter are built around their
 * own origins and placed with put. The carpet is painted by calling carp twice, half a turn apart.
 * Most small details come from loops over positions, and the drawing order matters wherever paint
 * overlaps.
 */
import type { Object3D } from 'three';
import type { Ink } from '../../kit/canvas';
import { carpet, drape, put, ring, suit } from '../furniture';
import type { RoomModel, Site } from '../look';
import { air, disc, skyline } from '../outlook';

/** The neighbours: their towers look over the wall, with the four families on their roofs. */
function towers({ mesh, brick, dye, random, glow, paint, THREE, ...site }: Site): Object3D[] {
  // Only the odd towers carry a sign, and index >> 1 numbers them 0, 1, 2: heart, spade and
  // diamond, in red, blue and red.
  const neon = [paint(0xff3f6e, { glow: 2 }), paint(0x35c9e8, { glow: 1.6 })];
  const sites: [x: number, width: number, height: number, back: number][] = [
    [-4.2, 1.3, 4.3, -1.1],
    [-2.75, 1.1, 5.3, -1.5],
    [-1.4, 1.2, 4, -0.9],
    [0.1, 1.4, 5.9, -1.6],
    [1.6, 1.1, 4.5, -1],
    [2.9, 1.2, 5.2, -1.5],
    [4.2, 1.2, 3.9, -0.9],
  ];
  const families = ['heart', 'spade', 'diamond', 'club'] as const;
  return sites.flatMap(([x, width, height, back], index) => {
    // Windows start at 3.1, above the 2.9 room height, and stop 0.2 below the roof. A tower 3.9
    // high and 1.2 wide has 3 rows of 5 places, and each place takes one random draw, lit or not.
    // So changing a tower's size also changes the pattern on the towers after it.
    const lit: Object3D[] = [];
    for (let y = 3.1; y < height - 0.2; y += 0.24)
      for (let at = -width / 2 + 0.16; at < width / 2 - 0.08; at += 0.22)
        if (random() < 0.5) lit.push(mesh(brick(0.1, 0.13, 0.02), glow, [x + at, y, back + 0.41]));
    // The helpers named in the parameter list are not in the rest object, and only THREE is put
    // back. The cast hides that from the compiler, so suit must not need mesh, brick, dye, random,
    // glow or paint here. The index is at most 6 >> 1 = 3, the last family.
    const sign = suit({ THREE, ...site } as unknown as Site, families[index >> 1]!, 0.75);
    return [
      mesh(brick(width, height, 0.8), dye([0x1b2450, 0x232e63, 0x141b3e][index % 3]!), [x, 0, back]),
      ...lit,
      ...(index % 2
        ? [mesh(new THREE.ShapeGeometry(sign, 8), neon[(index >> 1) % 2]!, [x, height + 0.45, back + 0.2])]
        : []),
    ];
  });
}

function noodleBar(site: Site): Object3D {
  const { part, mesh, brick, pole, ball, dye, timber, palette, glow } = site;
  // Cloths 0.56 wide hang 0.6 apart, which leaves gaps of 0.04. They are placed after drape
  // returns them, at the front edge of the awning.
  const cloths = [-0.9, -0.3, 0.3, 0.9].map((x) => {
    const cloth = drape(site, 0.56, 0.42, palette.accent);
    cloth.position.set(x, 2.02, 0.62);
    return cloth;
  });
  // The awning's turn about x lowers its front edge. Bowls use x * 0.9, so the outer ones stand at
  // 0.72 while their stools stand at 0.8.
  return part(
    'Comptoir à nouilles',
    mesh(brick(2.5, 0.95, 0.5), timber, [0, 0, 0.25]),
    mesh(brick(2.7, 0.07, 0.72), dye(0xd9a066, 0.5), [0, 0.95, 0.3]),
    mesh(brick(2.9, 0.1, 1), dye(palette.accent), [0, 2.1, 0.3], [0.16, 0, 0]),
    ...[-1.3, 1.3].map((x) => mesh(brick(0.09, 2.1, 0.09), timber, [x, 0, 0.55])),
    ...cloths,
    ...[-1.15, 0, 1.15].map((x) => mesh(ball(0.14, 10).scale(1, 1.25, 1), glow, [x, 1.72, 0.7])),
    ...[-0.8, 0, 0.8].flatMap((x) => [
      mesh(pole(0.09, 0.09, 0.15, 12), dye(0xfff1d6), [x * 0.9, 1.02, 0.42]),
      mesh(pole(0.19, 0.07, 0.19, 14), dye(palette.accent), [x, 0.62, 1]),
      mesh(pole(0.04, 0.62, 0.04, 6), dye(0x5c688a, 0.4, 0.6), [x, 0, 1]),
    ]),
  );
}

function arcade({ part, mesh, brick, THREE, dye, paint, ball }: Site) {
  // The outline of the cabinet from the side.
  const cheek = new THREE.Shape()
    .moveTo(0, 0)
    .lineTo(0.72, 0)
    .lineTo(0.72, 0.85)
    .lineTo(0.9, 0.98)
    .lineTo(0.52, 1.12)
    .lineTo(0.4, 1.65)
    .lineTo(0.66, 1.72)
    .lineTo(0.66, 1.98)
    .lineTo(0, 1.98);
  // The quarter turn makes the outline's x point to the front and its thickness run towards -x. So
  // the panel placed at -0.33 fills -0.38 to -0.33 and the one at 0.38 fills 0.33 to 0.38: both
  // sit flush against the 0.66 wide body.
  const panel = new THREE.ExtrudeGeometry(cheek, { depth: 0.05, bevelEnabled: false }).rotateY(-Math.PI / 2);
  return part(
    "Borne d'arcade",
    ...[-0.33, 0.38].map((x) => mesh(panel, dye(0xf7b733), [x, 0, 0])),
    mesh(brick(0.66, 0.9, 0.66), dye(0x24306a), [0, 0, 0.33]),
    mesh(brick(0.66, 0.06, 0.42), dye(0x1a1f3f), [0, 0.95, 0.66], [0.25, 0, 0]),
    mesh(brick(0.66, 1.95, 0.1), dye(0x24306a), [0, 0, 0.05]),
    mesh(brick(0.58, 0.46, 0.02), paint(0x4fe0d0, { glow: 1.1 }), [0, 1.14, 0.5], [-0.22, 0, 0]),
    mesh(brick(0.66, 0.24, 0.05), paint(0xff7ab0, { glow: 0.9 }), [0, 1.73, 0.63]),
    mesh(ball(0.045, 8), dye(0xe8452c), [-0.16, 1.13, 0.68]),
    ...[0.05, 0.17].map((x) => mesh(ball(0.028, 6), dye(0xfff1d6), [x, 1.03, 0.7])),
  );
}

/** A carp swimming along a circle. */
function carp(ink: Ink, start: number, body: number, spots: number) {
  // Share runs along the fish, 0 at the head and 1 where the body ends, over an arc of 2.3
  // radians. Reach is the distance from the carpet's centre, and 0.95 is the fish's spine.
  const at = (share: number, reach = 0.95): [number, number] => {
    const angle = start + share * 2.3;
    return [Math.sin(angle) * reach, Math.cos(angle) * reach];
  };
  // The fins come first, so that the body painted next covers their roots.
  for (const reach of [0.72, 1.2])
    for (let step = 0; step < 8; step++)
      disc(ink, spots, ...at(0.27 + step * 0.012, reach), 0.1 - step * 0.009);
  for (let step = 0; step <= 60; step++) {
    const share = step / 60;
    // The radius is about 0.18 at the head, peaks at 0.30 some 40% along and ends at 0.03. The
    // Math.min keeps rounding from pushing the sum past 1, where the sine turns negative and its
    // 0.8th power would be NaN.
    const thick = 0.27 * Math.sin(Math.PI * Math.min(1, 0.16 + share * 0.84)) ** 0.8 + 0.03;
    disc(ink, body, ...at(share), thick);
  }
  for (const [share, reach, size] of [
    [0.2, 0.9, 0.17],
    [0.42, 1.03, 0.16],
    [0.63, 0.9, 0.11],
  ] as const)
    disc(ink, spots, ...at(share, reach), size);
  // Two rows of discs leave one point and spread apart past the end of the body, up to 0.216
  // either side of the spine, growing as they go: a forked tail.
  for (let step = 0; step < 10; step++)
    for (const side of [-1, 1])
      disc(ink, spots, ...at(0.97 + step * 0.016, 0.95 + side * step * 0.024), 0.05 + step * 0.004);
  // The eyes come last, or the body would hide them.
  for (const reach of [0.83, 1.07]) disc(ink, 0x10142a, ...at(0.05, reach), 0.028);
}

/** It came up in the goods lift, and nobody asks. */
function scooter({ part, mesh, ball, block, bar, pole, ring: hoop, dye, glow, brick }: Site): Object3D {
  const body = dye(0xe8452c, 0.35);
  const dark = dye(0x14161f, 0.8);
  const chrome = dye(0xd9dee8, 0.3, 0.4);
  const cream = dye(0xfff1dc, 0.6);
  // The scooter faces +x. A wheel's ring and tyre radii add up to 0.265, the height of its centre,
  // so it just touches the floor. The hub grows from z = -0.04 to 0.04 once tipped, centred in the
  // wheel. The red band is 0.01 larger than the cream box both ways, so it shows all round.
  return part(
    'Scooter rouge',
    ...[-0.62, 0.62].flatMap((x) => [
      mesh(hoop(0.2, 0.065), dark, [x, 0.265, 0]),
      mesh(pole(0.13, 0.08, 0.13, 14), chrome, [x, 0.265, -0.04], [Math.PI / 2, 0, 0]),
    ]),
    mesh(ball(0.5, 18).scale(0.86, 0.56, 0.44), body, [-0.46, 0.5, 0]),
    mesh(block(0.66, 0.08, 0.34, 0.03), body, [0.12, 0.22, 0]),
    mesh(block(0.07, 0.7, 0.42, 0.03), body, [0.5, 0.24, 0], [0, 0, 0.2]),
    mesh(ball(0.25, 14).scale(1, 0.62, 0.55), body, [0.66, 0.42, 0]),
    mesh(block(0.72, 0.13, 0.3, 0.05), dye(0x5a2f1a, 0.8), [-0.42, 0.72, 0]),
    bar(chrome, [0.46, 0.85, 0], [0.38, 1.1, 0], 0.03),
    bar(dark, [0.36, 1.1, -0.34], [0.36, 1.1, 0.34], 0.022),
    mesh(ball(0.1, 12), body, [0.44, 1.06, 0]),
    mesh(ball(0.07, 10), glow, [0.51, 1.07, 0]),
    mesh(brick(0.42, 0.03, 0.3), chrome, [-0.9, 0.72, 0]),
    ...[-0.1, 0.1].map((z) => bar(chrome, [-0.7, 0.55, z], [-0.98, 0.73, z], 0.014)),
    mesh(brick(0.3, 0.3, 0.38), cream, [-0.95, 0.75, 0]),
    mesh(brick(0.31, 0.06, 0.39), body, [-0.95, 0.87, 0]),
    ...[-0.3, 0.3].map((z) => mesh(ball(0.055, 8).scale(0.4, 1, 1), chrome, [0.38, 1.27, z])),
    ...[-0.3, 0.3].map((z) => bar(chrome, [0.36, 1.1, z], [0.38, 1.25, z], 0.01)),
  );
}

export const neonLoft: RoomModel = {
  number: 5,
  name: 'Loft des Enseignes, Néo-Tokyo',
  description: "Au onzième étage, la pluie repeint les enseignes sur les vitres pendant que l'on distribue.",
  style: 'Sci-Fi',
  complexity: '80% Sci-Fi',
  materials: ['Béton encre', 'Verre fumé', 'Enseignes peintes'],
  palette: { wood: 0x2b2f45, accent: 0xe8452c, metal: 0x5c688a, stone: 0x2a3560, light: 0xffc89a },
  floor: 'concrete',
  width: 9.8,
  depth: 7.2,
  height: 2.9,
  walls: 'metal',
  back: { windows: [{ x: -1.2, y: 0.6, width: 6.2, height: 1.95, panes: [6, 1] }] },
  sides: { windows: [{ x: -0.6, y: 0.6, width: 4.2, height: 1.95, panes: [4, 1] }] },
  lamps: 'tubes',
  sky: 'night',
  // Painted from far to near: sky, pale skyline, dark skyline, signs, and the rain over
  // everything.
  outlook(ink, random) {
    air(ink, 0x16205a, 0xa8357a, 0);
    skyline(ink, 0x2a2f6e, 1.4, 2.5, random);
    skyline(ink, 0x10163c, 0.8, 1.7, random);
    for (let index = 0; index < 16; index++) {
      ink.fillStyle = ['#ff3f6e', '#35c9e8', '#f7b733'][index % 3]!;
      ink.fillRect(-5.8 + index * 0.74, 0.8 + random() * 0.9, 0.12, 0.35 + random() * 0.3);
    }
    ink.strokeStyle = 'rgba(200,220,255,.3)';
    ink.lineWidth = 0.012;
    for (let drop = 0; drop < 240; drop++) {
      const [x, y] = [(random() - 0.5) * 12, random() * 3.4];
      ink.beginPath();
      ink.moveTo(x, y);
      ink.lineTo(x - 0.04, y - 0.2);
      ink.stroke();
    }
  },
  furnish(site) {
    const { back, side, walls } = site;
    // The towers belong to the wall group and so stay out of the returned list. Their negative
    // depths put them behind the wall.
    walls.back.add(...towers(site));
    return [
      carpet(site, 'Tapis aux deux carpes', {
        width: 3.7,
        paint(ink) {
          disc(ink, 0xe8452c, 0, 0, 1.85);
          disc(ink, 0x1a2450, 0, 0, 1.72);
          for (const radius of [0.35, 0.62, 1.35, 1.6]) ring(ink, 0x35509c, radius, 0.016);
          carp(ink, -0.9, 0xfff1dc, 0xe8452c);
          // Half a turn from the first carp. Tail included, a fish covers about 2.56 radians, so
          // some 0.58 remain between one tail and the next head.
          carp(ink, Math.PI - 0.9, 0xf7b733, 0xfff1dc);
        },
      }),
      put(noodleBar(site), side - 1.75, back + 0.05),
      put(arcade(site), -side + 0.1, back + 1.2, Math.PI / 2),
      put(scooter(site), side - 1.15, 0.95, 0.5),
    ];
  },
};
