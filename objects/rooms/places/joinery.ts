/*
 * Builds a carpenter's workshop from shapes worked out in code and packs it into one RoomModel.
 * Most of that object is plain settings; its two callbacks do the work, one giving the saw-tooth
 * top of the back wall, the other taking a Site and returning the furniture. The builders draw
 * their shape makers and materials from that same Site and return one object modelled around its
 * own origin, which put then sets down in the room. The cracks in the carpet and the lengths of
 * the planks use the same random source.
 */
import type { Object3D } from 'three';
import type { Point } from '../../kit/workshop';
import { carpet, inLine, put, ring, THREAD } from '../furniture';
import type { RoomModel, Site } from '../look';
import { disc } from '../outlook';

/** The boat that will be finished as soon as somebody loses. */
function boat({ part, mesh, tube, timber, brick, dye, THREE }: Site): Object3D {
  const length = 3.5;
  // Half the boat's width at a point along it, share going from 0 at one end to 1 at the other.
  // The sine's angle stays between 0.08π and 0.94π, so its value is positive and the fractional
  // power cannot give NaN. The ends keep a little width, about 0.22 and 0.18.
  const half = (share: number) => 0.62 * Math.sin(Math.PI * (0.08 + share * 0.86)) ** 0.75;
  // Height of the upper edge: 0.62 in the middle, 0.96 at both ends. Ribs, planks and edges all
  // read half and rim, so changing either reshapes them together.
  const rim = (share: number) => 0.62 + (share * 2 - 1) ** 2 * 0.34;
  const rib = (share: number) => {
    const [x, wide, high] = [(share - 0.5) * length, half(share), rim(share)];
    return mesh(
      tube(
        [
          [x, high, -wide],
          [x, high * 0.45, -wide * 0.86],
          [x, 0.06, 0],
          [x, high * 0.45, wide * 0.86],
          [x, high, wide],
        ],
        0.03,
        5,
      ),
      timber,
    );
  };
  // Planked up to half its height; above it one still sees the ribs.
  const planks = new THREE.PlaneGeometry(1, 1, 16, 8);
  // Bends the flat sheet in place. Its points lie between -0.5 and 0.5, so share covers 0 to 1
  // along the boat and round covers -1 to 1 across it.
  const { position } = planks.attributes;
  for (let at = 0; at < position!.count; at++) {
    const share = position!.getX(at) + 0.5;
    const round = position!.getY(at) * 2;
    // Math.abs matters: a negative number to the power 2.2 is NaN. At the sheet's border halfway
    // along, with round 1 and share 0.5, the height is 0.03 + 0.62 * 0.52, about 0.35.
    position!.setXYZ(
      at,
      (share - 0.5) * length * 1.02,
      0.03 + Math.abs(round) ** 2.2 * rim(share) * 0.52,
      Math.sin((round * Math.PI) / 2.4) * half(share) * 0.98,
    );
  }
  // The normals still describe the flat sheet until they are recomputed from the moved points;
  // without this the hull would be lit like a board.
  planks.computeVertexNormals();
  const edge = (side: number) =>
    mesh(
      tube(
        [0, 0.2, 0.4, 0.6, 0.8, 1].map(
          (share): Point => [(share - 0.5) * length * 1.03, rim(share), half(share) * side],
        ),
        0.04,
        5,
      ),
      dye(0x3c6e8f),
    );
  const hull = mesh(planks, dye(0xd9a566, 0.7));
  // The hull is an open skin seen from inside too, and three.js draws only front faces by default.
  (hull.material as { side: number }).side = THREE.DoubleSide;
  const pieces = [
    hull,
    ...[0.03, 0.16, 0.29, 0.42, 0.55, 0.68, 0.81, 0.96].map(rib),
    edge(-1),
    edge(1),
    mesh(brick(0.3, 0.04, 1.05), timber, [-0.2, 0.48, 0]),
  ];
  // Adds to the heights already set, so the seat goes from 0.48 to 1.03. The trestles are made
  // after this loop and stay on the floor.
  for (const piece of pieces) piece.position.y += 0.55;
  return part(
    'Barque en chantier',
    ...pieces,
    ...[-0.9, 0.9].flatMap((x) => [
      mesh(brick(0.1, 0.09, 1.3), timber, [x, 0.48, 0]),
      ...[-0.5, 0.5].map((z) => mesh(brick(0.08, 0.5, 0.08), timber, [x, 0, z])),
    ]),
  );
}

function workbench({ part, mesh, brick, timber, dye, metal, THREE, pole }: Site): Object3D {
  // Flat outlines without thickness. The meshes made from them sit at z 0.065, ahead of the board
  // at 0.03, which would otherwise hide them.
  const saw = new THREE.Shape().moveTo(0, 0).lineTo(0.75, 0.07).lineTo(0.75, 0.14).lineTo(0, 0.24);
  const square = new THREE.Shape()
    .moveTo(0, 0)
    .lineTo(0.42, 0)
    .lineTo(0.42, 0.06)
    .lineTo(0.06, 0.06)
    .lineTo(0.06, 0.5)
    .lineTo(0, 0.5);
  const steel = dye(0xc9d2d8, 0.35, 0.5);
  const handle = dye(0xc5482c);
  return part(
    'Établi et outils',
    mesh(brick(2.6, 0.12, 0.72), timber, [0, 0.8, 0.4]),
    mesh(brick(2.4, 0.06, 0.55), timber, [0, 0.22, 0.4]),
    ...[-1.1, 1.1].flatMap((x) => [0.14, 0.66].map((z) => mesh(brick(0.12, 0.8, 0.12), timber, [x, 0, z]))),
    mesh(brick(0.36, 0.26, 0.12), timber, [0.85, 0.68, 0.85]),
    mesh(pole(0.025, 0.44, 0.025, 6), metal, [0.85, 0.8, 0.72], [Math.PI / 2, 0, 0]),
    mesh(brick(0.34, 0.1, 0.11), handle, [-0.5, 0.92, 0.45], [0, 0.4, 0]),
    mesh(brick(2.6, 1.15, 0.05), dye(0x3c6e8f, 0.9), [0, 1.2, 0.03]),
    ...[0.62, 0.28].map((y, index) =>
      mesh(new THREE.ShapeGeometry(saw), steel, [-1.15, 1.3 + y, 0.065], [0, 0, index * -0.06]),
    ),
    ...[0.62, 0.28].map((y) => mesh(brick(0.14, 0.24, 0.04), handle, [-1.16, 1.3 + y, 0.07])),
    mesh(new THREE.ShapeGeometry(square), steel, [0.72, 1.42, 0.065]),
    ...inLine(6, 0.15, (x, index) => [
      mesh(brick(0.035, 0.26 + (index % 3) * 0.05, 0.02), steel, [x + 0.2, 1.42, 0.07]),
      mesh(brick(0.055, 0.18, 0.05), index % 2 ? handle : timber, [x + 0.2, 1.7, 0.07]),
    ]).flat(),
    ...inLine(5, 0.19, (x) => mesh(pole(0.06, 0.13, 0.06, 8), dye(0xfff1d6), [x - 0.3, 0.28, 0.4])),
  );
}

function lumber({ part, mesh, brick, timber, dye, random }: Site): Object3D {
  // Neighbouring boards alternate between z 0.34 and 0.41, and all lean back by 0.12 radians: one
  // that is 2 high has its top about 0.24 behind its foot.
  return part(
    'Réserve de planches',
    ...inLine(7, 0.19, (x, index) =>
      mesh(
        brick(0.17, 2 + random() * 0.9, 0.05),
        index % 3 ? timber : dye([0xe0bd85, 0x8a5a34, 0xc98b5a][index % 2]!, 0.8),
        [x, 0, 0.34 + (index % 2) * 0.07],
        [-0.12, 0, 0],
      ),
    ),
    ...inLine(3, 0.02, (z, index) => mesh(brick(1.3, 0.09, 0.24), timber, [0.1, index * 0.1, 0.75 + z * 3])),
  );
}

/** Ordered by a grandchild, tried by everybody. */
function rockingHorse({ part, mesh, ball, bar, brick, tube, dye, timber, block }: Site): Object3D {
  const pale = dye(0xe0b27a, 0.7);
  const red = dye(0xc5331b, 0.7);
  // The joints are matched by hand. Legs start inside the belly and end at x ±0.5, z ±0.24, where
  // runners and cross-bars meet. The mane climbs from 0.26, 0.93 to about 0.53, 1.33 behind the
  // neck, so moving the neck means moving mane, head, ears and eyes.
  return part(
    'Cheval à bascule',
    ...[-0.24, 0.24].map((z) =>
      mesh(
        tube(
          [
            [-0.85, 0.24, z],
            [-0.45, 0.07, z],
            [0, 0.035, z],
            [0.45, 0.07, z],
            [0.85, 0.24, z],
          ],
          0.035,
          6,
        ),
        red,
      ),
    ),
    ...[-0.5, 0.5].map((x) => mesh(brick(0.08, 0.04, 0.56), timber, [x, 0.09, 0])),
    ...[-1, 1].flatMap((way) =>
      [-1, 1].map((side) =>
        bar(pale, [way * 0.28, 0.62, side * 0.12], [way * 0.5, 0.1, side * 0.24], 0.055, 0.04),
      ),
    ),
    mesh(ball(0.26, 16).scale(1.75, 0.95, 0.95), pale, [0, 0.72, 0]),
    bar(pale, [0.34, 0.78, 0], [0.58, 1.2, 0], 0.15, 0.1),
    mesh(ball(0.13, 12).scale(1.7, 0.95, 0.85), pale, [0.7, 1.22, 0], [0, 0, -0.35]),
    ...[-0.05, 0.05].map((z) => mesh(ball(0.035, 6).scale(0.7, 1.9, 0.7), pale, [0.58, 1.36, z])),
    ...[-0.095, 0.095].map((z) => mesh(ball(0.022, 6), dye(0x16181f, 0.3), [0.7, 1.27, z])),
    ...Array.from({ length: 7 }, (_, index) =>
      mesh(ball(0.07, 7).scale(0.8, 1.2, 0.6), red, [0.26 + index * 0.045, 0.93 + index * 0.066, 0]),
    ),
    mesh(block(0.36, 0.07, 0.44, 0.03), dye(0x3c6e8f, 0.9), [-0.08, 0.94, 0]),
    mesh(
      tube(
        [
          [-0.42, 0.82, 0],
          [-0.6, 0.8, 0],
          [-0.68, 0.5, 0],
        ],
        0.05,
        6,
        0.02,
      ),
      red,
    ),
    bar(timber, [0.56, 1.1, -0.2], [0.56, 1.1, 0.2], 0.018),
  );
}

export const joinery: RoomModel = {
  number: 14,
  name: 'Atelier du Menuisier',
  description:
    'Copeaux balayés, établi rangé, poêle allumé : on joue sur la plus belle planche de la réserve.',
  style: 'Simple',
  complexity: '35% Atelier',
  materials: ['Brique chaulée', 'Chêne massif', 'Acier noir'],
  palette: { wood: 0xb07a45, accent: 0x3c6e8f, metal: 0x3a3f46, stone: 0xb5654a, light: 0xffd9a0 },
  floor: 'boards',
  width: 9.6,
  depth: 7.2,
  height: 2.8,
  walls: 'brick',
  back: {
    // Sheds towards the north: even light, no glare on the plane.
    top: (length, height) =>
      [0, 1, 2].flatMap((tooth): [number, number][] => {
        // Teeth are listed from right to left. With a length of 9.6 the first peaks at x 1.62 and
        // drops to wall height at 1.6, where the next begins to rise. The last one gives its peak
        // alone, without the low point at the left end.
        const right = length / 2 - (tooth * length) / 3;
        const left = right - length / 3;
        return [[left + 0.02, height + 1.05], ...(tooth < 2 ? ([[left, height]] as [number, number][]) : [])];
      }),
    windows: [{ x: 2.6, y: 0.95, width: 2.6, height: 1.6, panes: [4, 3] }],
  },
  sides: { windows: [{ x: 0, y: 0.95, width: 4.2, height: 1.5, panes: [6, 3] }] },
  lamps: 'globes',
  sky: 'day',
  furnish(site) {
    const { back, side, random } = site;
    return [
      carpet(site, 'Tranche de chêne', {
        width: 3.8,
        paint(ink) {
          // Later paint covers earlier, so the bark fills the full radius of 1.9 first and the
          // wood leaves a rim of it showing.
          disc(ink, 0x5a3a22, 0, 0, 1.9);
          disc(ink, 0xd9ab72, 0, 0, 1.76);
          for (let year = 1; year < 30; year++) {
            ink.strokeStyle = year % 5 ? 'rgba(120,70,30,.42)' : 'rgba(90,46,18,.7)';
            ink.lineWidth = year % 5 ? 0.014 : 0.026;
            ink.beginPath();
            // Step 48 repeats the angle of step 0 and closes the ring; the waves meet there
            // because they run 3 and 5 whole times round. The first lineTo after beginPath acts as
            // a moveTo.
            for (let step = 0; step <= 48; step++) {
              const angle = (step / 48) * Math.PI * 2;
              const reach =
                year *
                0.057 *
                (1 + 0.035 * Math.sin(angle * 3 + 1) + 0.025 * Math.sin(angle * 5 + year * 0.1));
              ink.lineTo(0.12 + Math.sin(angle) * reach, 0.08 + Math.cos(angle) * reach);
            }
            ink.stroke();
          }
          for (let crack = 0; crack < 7; crack++) {
            const angle = random() * 6.3;
            ink.strokeStyle = 'rgba(70,36,14,.6)';
            ink.lineWidth = 0.02;
            ink.beginPath();
            ink.moveTo(Math.sin(angle) * 1.76, Math.cos(angle) * 1.76);
            // Separate draws scale x and y, so a crack seldom points straight at the centre, yet
            // its inner end stays between 1 and 1.4 from it.
            ink.lineTo(Math.sin(angle) * (1 + random() * 0.4), Math.cos(angle) * (1 + random() * 0.4));
            ink.stroke();
          }
          // 1.83 is the middle of the bark, between 1.76 and 1.9.
          ring(ink, THREAD, 1.83, 0.022, 0.09);
        },
      }),
      put(boat(site), 1.4, back + 1.35, 0.14),
      put(workbench(site), -2.7, back + 0.02),
      put(lumber(site), -side + 0.02, 0.4, Math.PI / 2),
      put(rockingHorse(site), side - 1.2, 1, 0.45),
    ];
  },
};
