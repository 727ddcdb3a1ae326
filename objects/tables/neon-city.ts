/*
 * Describes a six-sided glass table with a street map on its surface, a model city as its stand
 * and a lucky cat on top. The map is one sixth drawn six times, with fresh random tints for each,
 * so the layout repeats but the colours do not. The stand paints one picture of lit windows and
 * wraps it around all the towers, then runs a band of neon under the edge of the top.
 */
import { css } from '../kit/canvas';
import { mix } from '../kit/model';
import { around, type Point } from '../kit/workshop';
import { litPicture } from './lit';
import type { TableModel } from './look';
import { type Dot, line, polar, polygon, turning } from './painting';

/** A city at night holds up the map of its streets. */
export const neonCity: TableModel = {
  number: 5,
  name: 'Table Holographique Cyberpunk Néo-Tokyo',
  description:
    "Un socle d'encre mate, un plateau de verre fumé et des pistes de lumière qui suivent la partie comme des rues la nuit.",
  style: 'Sci-Fi',
  complexity: '80% Sci-Fi',
  materials: ['Verre fumé', 'Aluminium encre', 'Pistes lumineuses', 'Caoutchouc nervuré'],
  palette: { wood: 0x1a2340, accent: 0xe8452c, metal: 0x54617f, stone: 0x0b1330, light: 0x4fd6e8 },
  otherPalettes: [
    { wood: 0x3a1430, accent: 0xff7a3a, metal: 0x8a5a6a, stone: 0x240b22, light: 0xffc04a },
    { wood: 0x1c2f38, accent: 0x5cf0b0, metal: 0x6a8088, stone: 0x0a1c24, light: 0x9fd8ff },
  ],
  top: 'hexagon',
  width: 1.8,
  depth: 1.8,
  cover: 'glass',
  unsewn: true,
  rim: 'slim',
  lacquered: true,

  inlay(ink, { x, palette, random }) {
    const far = x * 0.94;
    turning(ink, 6, (side) => {
      // One sixth of the city: blocks between streets that run to the middle and around it.
      for (let ring = 1; ring < 8; ring++) {
        // Ring n holds n blocks, so blocks stay about equally wide further out; a sixth has 1 + 2
        // + ... + 7 = 28 of them.
        for (let block = 0; block < ring; block++) {
          const [near, next] = [ring / 8, (ring + 0.8) / 8];
          // Shares of the ring become angles from -30 to 30 degrees. Stopping at 0.86 and starting
          // at 0.1 leaves the streets that run to the middle, and the 0.8 in the line above leaves
          // those that run around it.
          const [left, right] = [(block + 0.1) / ring, (block + 0.86) / ring].map(
            (share) => (share - 0.5) * (Math.PI / 3),
          ) as [number, number];
          // Dividing by the cosine turns arcs into straight lines: reach 1 gives the full distance
          // at 30 degrees, a corner, and 0.87 of it at 0 degrees, the middle of a side.
          const at = (angle: number, reach: number): Dot =>
            polar(angle, (reach * far * Math.cos(Math.PI / 6)) / Math.cos(angle));
          // The inner three rings stay at an even, faint 0.1, and those outside vary from 0.16 to
          // 0.46.
          ink.globalAlpha = ring < 4 ? 0.1 : 0.16 + random() * 0.3;
          ink.fillStyle = css(random() < 0.12 ? palette.accent : mix(palette.stone, palette.light, 0.35));
          polygon(ink, [at(left, near), at(right, near), at(right, next), at(left, next)], true);
        }
      }
      ink.globalAlpha = 0.95;
      ink.strokeStyle = css(side % 2 ? palette.light : palette.accent);
      // The glow takes the line's own colour, read back from the stroke style, so that one has to
      // be set first.
      ink.shadowColor = ink.strokeStyle;
      ink.shadowBlur = 14;
      ink.lineWidth = 0.012;
      // The track starts at a corner, runs inwards to 0.62, crosses to the other side of the sixth
      // and ends at 0.42, clear of the middle.
      const start = polar(Math.PI / 6, far);
      line(ink, [
        start,
        polar(Math.PI / 6, far * 0.62),
        polar(-Math.PI / 9, far * 0.56),
        polar(-Math.PI / 9, far * 0.42),
      ]);
      // Without this the blocks of the next sixth would glow as well.
      ink.shadowBlur = 0;
    });
  },

  feet(shop, { width }, palette, height) {
    const { mesh, paint, slab, metric, random, THREE, brick } = shop;
    const ground = around(
      6,
      (angle) => new THREE.Vector2(Math.cos(angle), Math.sin(angle)).multiplyScalar(0.74),
      Math.PI / 6,
    );
    const windows = litPicture(shop, (ink, size) => {
      ink.fillStyle = css(mix(palette.wood, 0x000000, 0.5));
      ink.fillRect(0, 0, size, size);
      const cell = size / 8;
      for (let index = 0; index < 64; index++) {
        // About a third of the 64 windows stay dark; the lit ones are warm yellow half the time,
        // because that colour is listed twice.
        if (random() < 0.36) continue;
        ink.fillStyle = css(
          [palette.light, 0xffd27a, 0xffd27a, palette.accent][Math.floor(random() * 4)]!,
          0.35 + random() * 0.65,
        );
        ink.fillRect(
          (index % 8) * cell + cell * 0.2,
          Math.floor(index / 8) * cell + cell * 0.25,
          cell * 0.6,
          cell * 0.5,
        );
      }
    });
    const roof = paint(palette.wood, { rough: 0.5 });
    const neon = paint(palette.accent, { glow: 0.8 });
    // Each tower is x, z, side and height. The one in the middle is as high as the stand and
    // reaches the top. Around it come six of 0.5 to 0.64, then twelve whose heights jump about
    // between 0.2 and 0.53, since stepping by 5 modulo 7 scatters neighbours: 0.2, 0.475, 0.365.
    const towers = [
      [0, 0, 0.25, height],
      ...around(6, (angle, index) => [
        Math.sin(angle) * 0.29,
        Math.cos(angle) * 0.29,
        0.17,
        0.5 + (index % 3) * 0.07,
      ]),
      ...around(
        12,
        (angle, index) => [
          ...[Math.sin(angle) * 0.54, Math.cos(angle) * 0.54],
          ...[0.13 + (index % 2) * 0.03, 0.2 + ((index * 5) % 7) * 0.055],
        ],
        0.2,
      ),
    ] as [number, number, number, number][];
    // The corners of the neon band, just inside and just below the edge of the top; each bar runs
    // to the next corner and the remainder by 6 closes the ring.
    const edge = around(
      6,
      (angle): Point => [Math.cos(angle) * width * 0.485, height - 0.012, Math.sin(angle) * width * 0.485],
      Math.PI / 6,
    );
    // Tower and roof turn by the same angle, taken from x, so the roofs stay square on their walls
    // while the city looks less regular.
    return {
      parts: [
        mesh(slab(new THREE.Shape(ground), 0.04), roof),
        ...towers.flatMap(([x, z, size, tall]) => [
          mesh(metric(brick(size, tall - 0.04, size), 0.26), windows, [x, 0.04, z], [0, x * 3, 0]),
          mesh(brick(size * 1.08, 0.012, size * 1.08), roof, [x, tall - 0.012, z], [0, x * 3, 0]),
        ]),
        ...edge.map((from, index) => shop.bar(neon, from, edge[(index + 1) % 6]!, 0.011)),
      ],
    };
  },

  /** The cat that wishes everybody luck, and means it. */
  pieces({ mesh, ball, paint, pole, THREE, ring }, { accent, metal }) {
    const white = paint(0xfff6ea, { rough: 0.4 });
    const red = paint(accent, { rough: 0.5 });
    const gold = paint(0xf7b733, { rough: 0.3, metal: 0.6 });
    const ink = paint(0x161a2c, { rough: 0.4 });
    // Four segments make the cone a small pyramid; both ears use it, leaning opposite ways.
    const ear = new THREE.ConeGeometry(0.018, 0.03, 4);
    // The body ends at about 0.12 and the head begins at about 0.1, so the red collar at 0.108
    // hides where they run into each other. One arm alone is raised, on the side of negative x.
    return {
      parts: [
        mesh(pole(0.07, 0.014), paint(metal, { rough: 0.4 })),
        mesh(ball(0.055, 14).scale(1, 1.1, 0.9), white, [0, 0.062, 0]),
        mesh(ball(0.048, 14).scale(1.1, 0.9, 0.95), white, [0, 0.142, 0.004]),
        mesh(ring(0.035, 0.007), red, [0, 0.108, 0.002], [Math.PI / 2, 0, 0]),
        mesh(ball(0.011, 8), gold, [0, 0.1, 0.042]),
        mesh(ball(0.022, 8).scale(1, 1.5, 0.4), gold, [0.012, 0.058, 0.048]),
        mesh(ball(0.016, 8).scale(1, 2.4, 1), white, [-0.056, 0.15, 0.012]),
        ...[-1, 1].flatMap((side) => [
          mesh(ear, white, [side * 0.03, 0.19, 0], [0, 0.8, -side * 0.25]),
          mesh(ball(0.005, 6), ink, [side * 0.019, 0.148, 0.047]),
        ]),
      ],
    };
  },
};
