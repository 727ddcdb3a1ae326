/*
 * Models and paints a casino club at night. The `privateClub` record holds plain settings, while
 * two callbacks do the work: `outlook` paints the view in layers from far to near, and `furnish`
 * builds the pieces with the `site` toolkit and hands them to `put` with a place on the floor. The
 * builders work around their own origin, so `furnish` alone decides where a piece stands. `WHEEL`
 * ties the modelled roulette to the carpet that depicts it.
 */
import type { Object3D } from 'three';
import { css } from '../../kit/canvas';
import { around } from '../../kit/workshop';
import { arc, carpet, inLine, leaves, pot, put, ring, sofa } from '../furniture';
import type { RoomModel, Site } from '../look';
import { air, disc, ridge, stars } from '../outlook';
import { row, stepped } from '../walls';

/** Behind the bottles the sun rises every evening. */
function sunburst({ part, mesh, THREE, metal, glow, brick, dye, pole, random, palette }: Site): Object3D {
  // Dividing by 14 rather than 15 lays both end rays flat: index 0 gives angle 0 and index 14
  // gives π, with steps of about 0.22 radians between.
  const rays = Array.from({ length: 15 }, (_, index) => {
    const angle = (index / 14) * Math.PI;
    // The end rays have even indexes, so they are long and metal; index 7 points straight up and
    // is a short glowing one.
    const reach = index % 2 ? 2.1 : 2.5;
    // The four corners lie around the shape's own origin and widen outwards: a long ray is about
    // 0.05 across at radius 0.75 and 0.25 at its tip. The half disc added below has radius 0.72
    // and the same centre, which leaves a gap of 0.03.
    const ray = new THREE.Shape()
      .moveTo(Math.cos(angle - 0.035) * 0.75, Math.sin(angle - 0.035) * 0.75)
      .lineTo(Math.cos(angle - 0.05) * reach, Math.sin(angle - 0.05) * reach)
      .lineTo(Math.cos(angle + 0.05) * reach, Math.sin(angle + 0.05) * reach)
      .lineTo(Math.cos(angle + 0.035) * 0.75, Math.sin(angle + 0.035) * 0.75);
    return mesh(new THREE.ShapeGeometry(ray), index % 2 ? glow : metal, [0, 1.2, 0.03]);
  });
  // The rows hold 13, 10 and 7 bottles. Three fewer at a spacing of 0.2 shorten a row by 0.6, the
  // same amount by which the boards below narrow. The inner `flat` is needed because each position
  // yields a body and a neck.
  const bottles = [0, 1, 2].flatMap((shelf) =>
    inLine(13 - shelf * 3, 0.2, (x) => {
      // Boards start at 1.18 and are 0.035 thick, so 1.22 stands the bottles just above them. The
      // 0.4 step must match the one used for the boards.
      const y = 1.22 + shelf * 0.4;
      // A body under 0.28 plus a neck of 0.08 stays below 0.36, so even the tallest bottle ends
      // just short of the next board at 1.58.
      const tall = 0.18 + random() * 0.1;
      // With `random()` below 1 the index runs from 0 to 4, which is what the `!` relies on. If
      // the colour list changes length, the 5 must change too.
      const glass = dye([0x2f8f5c, 0xa8431f, 0xf0d9a0, 0x24458f, 0x8f2a24][Math.floor(random() * 5)]!, 0.2);
      return [
        mesh(pole(0.04, tall, 0.04, 7), glass, [x, y, 0.2]),
        mesh(pole(0.016, 0.08, 0.014, 5), glass, [x, y + tall, 0.2]),
      ];
    }).flat(),
  );
  return part(
    'Bar au soleil levant',
    ...rays,
    mesh(new THREE.CircleGeometry(0.72, 24, 0, Math.PI), metal, [0, 1.2, 0.04]),
    ...[0, 1, 2].map((rowIndex) =>
      mesh(brick(2.7 - rowIndex * 0.6, 0.035, 0.26), metal, [0, 1.18 + rowIndex * 0.4, 0.17]),
    ),
    mesh(brick(2.9, 1.18, 0.34), dye(palette.stone, 0.4), [0, 0, 0.17]),
    ...bottles,
  );
}

function counter(site: Site): Object3D {
  const { part, mesh, slab, timber, metal, dye, pole, palette, brick } = site;
  // One shared span of 2.3 radians keeps the body, the top and the foot rail flush at their ends.
  const curve = (inner: number, outer: number) => arc(site, inner, outer, -1.15, 1.15);
  return part(
    'Comptoir',
    mesh(slab(curve(1.5, 1.85), 1, 0.01), timber),
    mesh(slab(curve(1.4, 2.02), 0.07, 0.02), dye(0x14362c, 0.25), [0, 1, 0]),
    mesh(slab(curve(1.85, 1.9), 0.05, 0.01), metal, [0, 0.2, 0]),
    ...Array.from({ length: 13 }, (_, index) => {
      // The 13 uprights run from -1.1 to 1.1, staying 0.05 radians inside the ends of the counter.
      // Turning each by its own angle keeps it square to the curve.
      const angle = (index / 12 - 0.5) * 2.2;
      return mesh(
        brick(0.05, 0.72, 0.04),
        metal,
        [Math.sin(angle) * 1.86, 0.2, Math.cos(angle) * 1.86],
        [0, angle, 0],
      );
    }),
    ...[-0.85, -0.3, 0.3, 0.85].flatMap((angle) => {
      // Stools stand at radius 2.5 with seats about 0.2 in radius, leaving roughly 0.28 to the
      // edge of the top at 2.02.
      const [x, z] = [Math.sin(angle) * 2.5, Math.cos(angle) * 2.5];
      return [
        mesh(pole(0.2, 0.1, 0.21, 16), dye(palette.accent, 0.6), [x, 0.72, z]),
        mesh(pole(0.215, 0.03, 0.215, 16), metal, [x, 0.7, z]),
        mesh(pole(0.03, 0.7, 0.03, 6), metal, [x, 0, z]),
        mesh(pole(0.2, 0.03, 0.06, 12), metal, [x, 0, z]),
      ];
    }),
  );
}

/**
 * Pocket 0 is green and 1 to 36 alternate red and black, both here and on the carpet. The green
 * one separates black 36 from red 1.
 */
const WHEEL = 37;

/** The wheel of the house; on the floor lies its portrait. */
function rouletteWheel(site: Site): Object3D {
  // The toolkit's `ring` is renamed because the imported `ring`, which paints on a canvas, already
  // has that name.
  const { part, mesh, turned, ball, pole, slab, timber, metal, dye, bar, ring: hoop } = site;
  const step = (Math.PI * 2) / WHEEL;
  const red = dye(0xb3301f, 0.5);
  const black = dye(0x16181f, 0.5);
  // The two turned profiles overlap between heights 0.7 and 0.72, so foot and bowl join without a
  // slit. The white ball sits about 0.51 from the axis, in the middle of the pocket band from 0.4
  // to 0.62.
  return part(
    'Roulette',
    mesh(
      turned(
        [
          [0.5, 0],
          [0.46, 0.05],
          [0.14, 0.14],
          [0.12, 0.5],
          [0.4, 0.72],
        ],
        20,
      ),
      timber,
    ),
    mesh(
      turned(
        [
          [0.4, 0.7],
          [0.78, 0.78],
          [0.84, 0.92],
          [0.78, 0.95],
          [0.66, 0.86],
          [0.001, 0.84],
        ],
        32,
      ),
      timber,
    ),
    ...Array.from({ length: WHEEL }, (_, pocket) =>
      mesh(
        slab(arc(site, 0.4, 0.62, pocket * step, (pocket + 1) * step), 0.02, 0),
        pocket ? (pocket % 2 ? red : black) : dye(0x2f8f5c, 0.5),
        [0, 0.86, 0],
      ),
    ),
    mesh(pole(0.39, 0.06, 0.1, 24), dye(0xc98b4a, 0.5), [0, 0.86, 0]),
    mesh(hoop(0.82, 0.03), metal, [0, 0.94, 0], [Math.PI / 2, 0, 0]),
    mesh(hoop(0.64, 0.014), metal, [0, 0.885, 0], [Math.PI / 2, 0, 0]),
    ...around(4, (angle) =>
      bar(metal, [0, 1, 0], [Math.sin(angle) * 0.24, 1, Math.cos(angle) * 0.24], 0.016),
    ),
    ...around(4, (angle) => mesh(ball(0.03, 8), metal, [Math.sin(angle) * 0.25, 1, Math.cos(angle) * 0.25])),
    mesh(pole(0.05, 0.2, 0.02, 10), metal, [0, 0.9, 0]),
    mesh(ball(0.032, 8), dye(0xfff8ee, 0.3), [0.45, 0.91, 0.25]),
  );
}

export const privateClub: RoomModel = {
  number: 10,
  name: 'Cercle Privé Monte-Carlo',
  description: 'Noyer sombre, feutre vert et un bar qui connaît déjà votre commande.',
  style: 'Classique',
  complexity: '55% Cercle de Jeu',
  materials: ['Noyer verni', 'Tenture vert bouteille', 'Laiton poli'],
  palette: { wood: 0x6d3d25, accent: 0x1b6e57, metal: 0xe4c386, stone: 0x1d5646, light: 0xffd998 },
  floor: 'herringbone',
  width: 9.8,
  depth: 7.6,
  height: 3,
  walls: 'panels',
  back: { top: stepped(4, 0.24, 1) },
  sides: { windows: row(3, 2, { y: 0.9, width: 1.1, height: 1.7, panes: [3, 1] }) },
  lamps: 'globes',
  sky: 'night',
  // Later layers cover earlier ones: the water hides stars below 1.25, and the small lights come
  // after the ridge so that they show on it.
  outlook(ink, random) {
    air(ink, 0x0d1638, 0x3a4fa8, 0.8);
    stars(ink, 90, random);
    disc(ink, 0xfff1d2, 0.2, 2.1, 0.26);
    ink.fillStyle = css(0x1c2f78);
    ink.fillRect(-6, 0, 12, 1.25);
    for (let glint = 0; glint < 40; glint++) {
      ink.fillStyle = 'rgba(255,241,210,.55)';
      // Subtracting half the width of 0.2 centres each glint, so the streaks scatter up to 0.55
      // either side of x 0.2, right below the pale disc. They stay under the water's upper edge at
      // 1.25.
      ink.fillRect(0.2 + (random() - 0.5) * 1.1 - 0.1, 0.3 + random() * 0.9, 0.2, 0.02);
    }
    ridge(ink, 0x0d1638, 0.85, 1.2, 1.4, random);
    for (let light = 0; light < 70; light++)
      disc(ink, 0xffd27a, (random() - 0.5) * 12, 0.82 + random() * 0.24, 0.018);
  },
  furnish(site) {
    const { back, side, palette } = site;
    return [
      carpet(site, 'Tapis-roulette', {
        width: 3.8,
        paint(ink) {
          disc(ink, 0x5a2f1a, 0, 0, 1.9);
          for (let pocket = 0; pocket < WHEEL; pocket++) {
            // Neighbouring pockets share an edge angle, and the last one ends at a full turn, so
            // the band closes without a gap.
            const [from, to] = [pocket, pocket + 1].map((index) => (index / WHEEL) * Math.PI * 2) as [
              number,
              number,
            ];
            ink.fillStyle = css(pocket ? (pocket % 2 ? 0xb3301f : 0x16181f) : 0x2f8f5c);
            ink.beginPath();
            ink.arc(0, 0, 1.76, from, to);
            // The inner arc runs backwards to bring the outline home. Without `true` it would take
            // the long way round and fill far more than one pocket.
            ink.arc(0, 0, 1.3, to, from, true);
            ink.fill();
          }
          // These rings go over the pocket edges at 1.76 and 1.3, so they must be painted after
          // the loop.
          ring(ink, palette.metal, 1.77, 0.04);
          ring(ink, palette.metal, 1.3, 0.03);
          disc(ink, palette.accent, 0, 0, 1.27);
          ring(ink, 0xfff6e3, 1.16, 0.022, 0.09);
          // This spot is about 1.54 from the centre, so the ball lies within the pocket band.
          disc(ink, 0xfff8ee, 0.6, 1.42, 0.075);
          for (const angle of around(4, (turn) => turn)) {
            ink.strokeStyle = css(palette.metal);
            ink.lineWidth = 0.06;
            ink.beginPath();
            ink.moveTo(0, 0);
            ink.lineTo(Math.sin(angle) * 0.62, Math.cos(angle) * 0.62);
            ink.stroke();
            disc(ink, palette.metal, Math.sin(angle) * 0.62, Math.cos(angle) * 0.62, 0.09);
          }
          // The hub comes last to cover the point where the four spokes meet.
          disc(ink, palette.metal, 0, 0, 0.2);
        },
      }),
      put(sunburst(site), 0, back + 0.01),
      put(counter(site), 0, back + 0.15),
      put(
        site.part(
          'Chesterfield',
          ...sofa(site, { length: 2.1, colour: 0x8a4426, high: 0.62, cushions: [palette.accent] }),
        ),
        -side + 0.52,
        -1.1,
        Math.PI / 2,
      ),
      put(
        site.part(
          'Palmier',
          pot(site, palette.metal, 0.28, 0.46),
          ...leaves(site, 13, 0.95, 0x2f7d4f, [0, 0.45, 0]),
        ),
        side - 0.6,
        back + 0.6,
        0,
        0,
        1.25,
      ),
      put(rouletteWheel(site), side - 1.15, 0.95),
    ];
  },
};
