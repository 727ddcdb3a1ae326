/*
 * Builds a round room fenced by a low glazed sill, with a ring of small lit houses outside and a
 * ribbed dome above. The furnish method adds one arc of sill and town to each of the back, left
 * and right wall groups, then returns the carpet, furniture and dome as a list. Places on the
 * circle are angles whose sine gives x and cosine gives z, so pi is the middle of the back and
 * zero the open front. Sill, town and furnish must agree on the arc width, or the arcs would gap
 * or overlap.
 */
import type { Object3D } from 'three';
import { css } from '../../kit/canvas';
import { around } from '../../kit/workshop';
import { arc, carpet, leaves, pot, put, ring } from '../../rooms/furniture';
import type { Site } from '../../rooms/look';
import { disc } from '../../rooms/outlook';
import { domeRibs, moved } from '../../rooms/walls';
import type { HorizonRoom } from '../look';

/**
 * The angle covered by one wall group, about 75.6 degrees. Three of them side by side run from pi
 * - 1.5 * THIRD to pi + 1.5 * THIRD, 226.8 degrees in total, and leave about 133 degrees open
 * towards positive z.
 */
const THIRD = Math.PI * 0.42;

/** Roofs, chimneys and lit windows all around, far below the clouds. */
function town(site: Site, from: number): Object3D[] {
  const { mesh, brick, dye, random, glow, THREE } = site;
  const made: Object3D[] = [];
  // Starting at 0.07 in steps of 0.15, the last house stands at 1.27, just below the limit of
  // about 1.28, so an arc holds nine. The two margins leave about 0.12 between houses of
  // neighbouring arcs, close to the spacing within one.
  for (let angle = from + 0.07; angle < from + THIRD - 0.04; angle += 0.15) {
    const [width, height] = [0.72 + random() * 0.2, 0.9 + random() * 1.15];
    // The house is built around its own origin with its front towards positive z. A four-sided
    // cone turned by 45 degrees has its flat sides along the walls; its half side is 0.72 * cos
    // 45, about 0.51, so scaling by the width lets the eaves just overhang. The cone is centred on
    // its middle, hence the lift of 0.25, half its height.
    const house: Object3D[] = [
      mesh(brick(width, height, 0.7), dye([0x33447c, 0x41548f, 0x2a3868][Math.floor(random() * 3)]!)),
      mesh(
        new THREE.ConeGeometry(0.72, 0.5, 4).rotateY(Math.PI / 4).scale((width / 0.72) * 0.72, 1, 0.75),
        dye(random() < 0.5 ? 0x1d2750 : 0x5a3a4c),
        [0, height + 0.25, 0],
      ),
      mesh(brick(0.11, 0.4, 0.11), dye(0x7a4a4c), [width * 0.22, height + 0.1, -0.1]),
    ];
    // Rows stop 0.2 below the eaves: a house 0.9 high gets two, at 0.3 and 0.6, and one 1.5 high
    // gets four. Each pane is lit with a chance of 55 percent, and dark panes are not built at
    // all. At z 0.355 a pane stands just proud of the front face at 0.35.
    for (let y = 0.3; y < height - 0.2; y += 0.3)
      for (const x of [-0.2, 0, 0.2])
        if (random() < 0.55) house.push(mesh(brick(0.1, 0.15, 0.02), glow, [x, y, 0.355]));
    // The distance varies from 5.55 to 5.9, well outside the sill's outer edge at 4.96. Turning by
    // angle + pi points the lit front back at the middle of the room.
    const reach = 5.55 + random() * 0.35;
    made.push(
      ...moved(site, [Math.sin(angle) * reach, -0.24, Math.cos(angle) * reach], angle + Math.PI, house),
    );
  }
  return made;
}

function clockTower({ mesh, brick, dye, glow, pole, THREE, metal }: Site): Object3D[] {
  const stone = dye(0x5c6fae, 0.9);
  const at: [number, number] = [1.3, -5.95];
  // The shaft's front face is 0.475 ahead of its centre. Rim, dial and hands follow at 0.48, 0.482
  // and 0.495, so none shares a plane with the next and flickers. The short hand turns 2 pi / 3,
  // which is 120 degrees anticlockwise from upright and so points at eight.
  return [
    mesh(brick(0.95, 3.7, 0.95), stone, [at[0], -0.24, at[1]]),
    mesh(brick(1.1, 0.12, 1.1), stone, [at[0], 3.42, at[1]]),
    mesh(new THREE.ConeGeometry(0.78, 1.35, 4).rotateY(Math.PI / 4), dye(0x1d2750), [at[0], 4.2, at[1]]),
    mesh(pole(0.02, 0.5, 0.01, 5), metal, [at[0], 4.8, at[1]]),
    mesh(new THREE.CircleGeometry(0.39, 28), glow, [at[0], 2.92, at[1] + 0.482]),
    mesh(new THREE.TorusGeometry(0.4, 0.035, 5, 28), metal, [at[0], 2.92, at[1] + 0.48]),
    // Eight o'clock: the evening begins.
    mesh(brick(0.03, 0.3, 0.01), dye(0x16205a), [at[0], 2.92, at[1] + 0.495]),
    mesh(brick(0.04, 0.22, 0.01), dye(0x16205a), [at[0], 2.92, at[1] + 0.495], [0, 0, (Math.PI * 2) / 3]),
  ];
}

/** An iron sill and the lower panes; above them there is only the dome. */
function sill(site: Site, from: number): Object3D[] {
  const { mesh, slab, bar, timber, dye, look } = site;
  return [
    mesh(slab(arc(site, 4.72, 4.92, from, from + THIRD), 0.45, 0.01), dye(site.palette.stone, 0.8)),
    mesh(slab(arc(site, 4.66, 4.96, from, from + THIRD), 0.07, 0.015), timber, [0, 0.45, 0]),
    mesh(slab(arc(site, 4.78, 4.88, from, from + THIRD), 0.07, 0.01), timber, [0, look.height - 0.05, 0]),
    ...Array.from({ length: 6 }, (_, index) => {
      // Six bars divided by 5 put one on each end of the arc, with 15.12 degrees between them. The
      // next arc repeats the bar on the shared border, so each wall group is complete by itself.
      const angle = from + (index / 5) * THIRD;
      const [x, z] = [Math.sin(angle) * 4.83, Math.cos(angle) * 4.83];
      return bar(timber, [x, 0.45, z], [x, look.height, z], 0.035);
    }),
  ];
}

function spyglass({ part, mesh, pole, metal, dye, THREE, palette }: Site): Object3D {
  // The barrel is a cylinder laid over by a quarter turn less 0.12, so its wider end points to
  // positive z and tips up by about 7 degrees. The two small tubes sit at z 0.36, half the
  // barrel's length of 0.72.
  return part(
    'Longue-vue',
    mesh(pole(0.26, 0.08, 0.22, 14), metal),
    mesh(pole(0.07, 1.15, 0.05, 9), metal, [0, 0.08, 0]),
    mesh(
      new THREE.CylinderGeometry(0.17, 0.13, 0.72, 16),
      dye(palette.accent, 0.5),
      [0, 1.38, 0],
      [Math.PI / 2 - 0.12, 0, 0],
    ),
    ...[-0.07, 0.07].map((x) =>
      mesh(pole(0.045, 0.16, 0.045, 9), dye(0x20242e), [x, 1.34, 0.36], [Math.PI / 2, 0, 0]),
    ),
    mesh(new THREE.BoxGeometry(0.14, 0.2, 0.12), metal, [0.2, 1.2, 0]),
  );
}

function bench(site: Site): Object3D {
  const { part, mesh, slab, dye, palette, timber } = site;
  // The arc is not centred on pi: it reaches 0.42 to the right of the back's middle and 0.34 to
  // the left. The widest radius used, 4.62, stays just inside the sill's rail at 4.66.
  const curve = (inner: number, outer: number) => arc(site, inner, outer, Math.PI - 0.42, Math.PI + 0.34);
  return part(
    'Banc circulaire',
    mesh(slab(curve(3.95, 4.6), 0.34, 0.01), timber),
    mesh(slab(curve(3.92, 4.62), 0.15, 0.05), dye(palette.accent, 0.95), [0, 0.34, 0]),
  );
}

/** Four fish that have never been outside, under as many stars as anybody. */
function fishPond({ part, mesh, turned, pole, ball, dye, THREE, glow }: Site): Object3D {
  // The circle leaves out 0.6 of its full turn, which is the notch of a lily leaf, and is then
  // laid flat. Each leaf below takes its own clone of the geometry.
  const leaf = new THREE.CircleGeometry(0.17, 16, 0.3, Math.PI * 2 - 0.6).rotateX(-Math.PI / 2);
  // Heights are layered closely: the water lies at 0.3 and is 0.03 thick, fish float at 0.335 and
  // leaves at 0.345, under a rim at 0.42. Raising the water alone would drown them. The two
  // flowers repeat the x and z of the first two leaves, so a leaf and its flower must be moved
  // together.
  return part(
    'Bassin aux poissons',
    mesh(
      turned(
        [
          [0.92, 0],
          [0.95, 0.3],
          [1.02, 0.36],
          [1, 0.42],
          [0.84, 0.42],
          [0.82, 0.2],
        ],
        36,
      ),
      dye(0x8a93b8, 0.8),
    ),
    mesh(pole(0.83, 0.03, 0.83, 32), dye(0x1d5f86, 0.15), [0, 0.3, 0]),
    ...(
      [
        [0.3, 0.32, 0.4, 0xe8672c],
        [-0.35, 0.1, 2.2, 0xf7f1e4],
        [0.1, -0.45, 3.6, 0xf7b733],
        [-0.2, 0.5, 5.1, 0xe8672c],
      ] as const
    ).flatMap(([x, z, turn, colour]) => {
      // The tail sits at z -0.16, so a fish swims towards positive z until its turn is applied.
      const fish = [
        mesh(ball(0.08, 9).scale(0.6, 0.3, 1.7), dye(colour, 0.4), [0, 0.335, 0]),
        mesh(ball(0.06, 6).scale(0.9, 0.15, 0.8), dye(colour, 0.4), [0, 0.335, -0.16]),
      ];
      // The cast satisfies the type, but moved receives THREE and nothing else from the site here.
      return moved({ THREE } as Site, [x, 0, z], turn, fish);
    }),
    ...(
      [
        [-0.5, -0.35, 0],
        [0.52, -0.1, 2],
        [0.35, -0.32, 4],
        [-0.56, 0.36, 3],
      ] as const
    ).map(([x, z, turn]) => mesh(leaf.clone(), dye(0x3f9a5c, 0.7), [x, 0.345, z], [0, turn, 0])),
    ...[-0.5, 0.52].flatMap((x, index) => [
      ...around(7, (angle) =>
        mesh(
          ball(0.06, 6).scale(0.5, 1.1, 0.5),
          dye(0xf6b6c4, 0.7),
          [x + Math.sin(angle) * 0.06, 0.39, (index ? -0.1 : -0.35) + Math.cos(angle) * 0.06],
          [Math.cos(angle) * 0.6, 0, -Math.sin(angle) * 0.6],
        ),
      ),
      mesh(ball(0.03, 6), glow, [x, 0.41, index ? -0.1 : -0.35]),
    ]),
  );
}

/**
 * Back and sides are set to none, so what stands there comes from furnish. The radii in the
 * helpers are plain numbers fitted to a width of 10, that is a radius of 5; the sill takes the
 * height from look, but changing the width would not move it.
 */
export const nightGlasshouse: HorizonRoom = {
  kind: 'interior',
  number: 10,
  name: 'Verrière du Panorama de Nuit',
  description: 'Des arceaux de fer, la ville allumée tout autour et le ciel pour plafond.',
  style: 'Classique',
  complexity: '60% Belvédère',
  materials: ['Fer forgé', 'Verre clair', 'Dalles bleu nuit'],
  palette: { wood: 0x8a6a4c, accent: 0xf7b733, metal: 0xb8935a, stone: 0x33477c, light: 0xffd58a },
  look: {
    floor: 'marble',
    shape: 'circle',
    width: 10,
    depth: 10,
    height: 2.6,
    walls: 'plaster',
    back: { none: true },
    sides: { none: true },
    lamps: 'strings',
    sky: 'night',
    furnish(site) {
      const { walls, timber, part, palette, random } = site;
      walls.back.add(
        ...sill(site, Math.PI - THIRD / 2),
        ...town(site, Math.PI - THIRD / 2),
        ...clockTower(site),
      );
      walls.left.add(...sill(site, Math.PI + THIRD / 2), ...town(site, Math.PI + THIRD / 2));
      walls.right.add(...sill(site, Math.PI - THIRD * 1.5), ...town(site, Math.PI - THIRD * 1.5));
      const palm = (size: number) =>
        part(
          'Palmier en pot',
          pot(site, palette.metal, 0.3, 0.48),
          ...leaves(site, 14, 1.05 * size, 0x2f7d5f, [0, 0.48, 0]),
        );
      return [
        carpet(site, 'Plan de la ville', {
          width: 3.8,
          paint(ink) {
            disc(ink, palette.accent, 0, 0, 1.9);
            disc(ink, 0x111a44, 0, 0, 1.82);
            // The clip keeps roads and river, which are drawn out to 1.9 and 2, off the golden rim
            // between 1.82 and 1.9. An end angle of 7 is more than a full turn and gives a whole
            // circle. The matching restore comes after the hub is painted.
            ink.save();
            ink.beginPath();
            ink.arc(0, 0, 1.82, 0, 7);
            ink.clip();
            const lane = (colour: string, thick: number, draw: () => void) => {
              ink.strokeStyle = colour;
              ink.lineWidth = thick;
              ink.beginPath();
              draw();
              ink.stroke();
            };
            // Each block turns the canvas about the centre and paints a small rectangle at its
            // reach, from 0.35 to 1.85. Save and restore undo the turn, otherwise the angles would
            // add up. River, rings and avenues come later so that they cover the blocks.
            for (let block = 0; block < 260; block++) {
              const [turn, reach] = [random() * 6.3, 0.35 + random() * 1.5];
              ink.fillStyle = css([0x1d2b66, 0x24357c, 0x18245a][block % 3]!);
              ink.save();
              ink.rotate(turn);
              ink.fillRect(0, reach, 0.12 + random() * 0.12, 0.1);
              ink.restore();
            }
            lane('#3f6fc8', 0.2, () => {
              ink.moveTo(-2, -1);
              ink.bezierCurveTo(-0.8, -0.2, 0.2, -1.7, 2, -0.75);
            });
            for (const reach of [0.42, 0.85, 1.35]) ring(ink, 0xc98f3c, reach, 0.028);
            for (const angle of around(12, (turn) => turn)) {
              lane('#e8a83c', 0.045, () => {
                ink.moveTo(0, 0);
                ink.lineTo(Math.sin(angle) * 1.9, Math.cos(angle) * 1.9);
              });
              // Lamps run from 0.4 to 1.8 in steps of 0.1, fifteen to an avenue, which keeps them
              // clear of the hub and within the clip.
              for (let lamp = 4; lamp < 19; lamp++)
                disc(ink, 0xfff1c4, Math.sin(angle) * lamp * 0.1, Math.cos(angle) * lamp * 0.1, 0.014);
            }
            disc(ink, palette.accent, 0, 0, 0.17);
            disc(ink, 0x111a44, 0, 0, 0.09);
            ink.restore();
          },
        }),
        bench(site),
        put(spyglass(site), 2.6, -2.7, 2.4, 0, 1.1),
        put(palm(1.1), -3.2, -1.95, 0, 0, 1.15),
        put(palm(0.8), 3.65, -1.3),
        domeRibs(site, site.look, timber),
        put(fishPond(site), 3.3, 1.05),
      ];
    },
  },
};
