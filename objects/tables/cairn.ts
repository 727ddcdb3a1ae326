/*
 * Describes a stone table: plain data, a painter for its top and two builders for what stands
 * under and on it. drawTable in draw.ts calls the builders and gives feet a height of 0.71, while
 * the cards lie at 0.76. Specks are painted before the cracks that run over them, and both stacks
 * of stones grow from the bottom up.
 */
import { css } from '../kit/canvas';
import { mix } from '../kit/model';
import type { TableModel } from './look';
import { type Dot, line } from './painting';

/** A slab that balances on three boulders. */
export const cairn: TableModel = {
  number: 18,
  name: 'Table Granit & Laiton',
  description: 'Une dalle grise, une ligne de laiton, et le bruit net des cartes sur la pierre.',
  style: 'Simple',
  complexity: '15% Minéral',
  materials: ['Granit flammé', 'Laiton brossé', 'Acier plié', 'Feutre de protection'],
  palette: { wood: 0x5f6368, accent: 0xd3a24a, metal: 0xd3a24a, stone: 0x7d8288, light: 0xffffff },
  otherPalettes: [
    { wood: 0x9a6a54, accent: 0xe8b04a, metal: 0xe8b04a, stone: 0xa06a56, light: 0xfff0e0 },
    { wood: 0x3a3e46, accent: 0xd8dce0, metal: 0xd8dce0, stone: 0x3f444c, light: 0xffffff },
  ],
  top: 'stadium',
  width: 1.9,
  depth: 1.15,
  cover: 'marble',
  unsewn: true,
  rim: 'slim',
  lacquered: true,

  inlay(ink, { x, y, palette, random }) {
    ink.globalAlpha = 0.5;
    for (let grain = 0; grain < 5200; grain++) {
      const shade = random();
      ink.fillStyle = css(
        shade < 0.45 ? 0x2c2f36 : shade < 0.85 ? 0xc9ccd0 : 0xd9b9a0,
        0.25 + random() * 0.5,
      );
      const size = 0.003 + random() * 0.006;
      ink.fillRect((random() * 2 - 1) * x, (random() * 2 - 1) * y, size * 1.4, size);
    }

    // It broke once, and was mended with brass.
    const cracks: [points: Dot[], width: number][] = [];
    // Walks in short steps until the length is used up, and may overshoot by less than one step.
    // Branches are walked on the way and keep 0.55 of the width, which ends the recursion: 0.018
    // and 0.0099 may branch, 0.0054 may not.
    const crack = (from: Dot, angle: number, length: number, width: number) => {
      const points = [from];
      let [at, way] = [from, angle];
      for (let gone = 0; gone < length; ) {
        const step = 0.05 + random() * 0.09;
        // Measured from the first heading and not from the last step, so a crack wavers but does
        // not curl up.
        way = angle + (random() - 0.5) * 1.1;
        at = [at[0] + Math.cos(way) * step, at[1] + Math.sin(way) * step];
        points.push(at);
        gone += step;
        if (width > 0.007 && random() < 0.42)
          crack(at, way + (random() < 0.5 ? -1 : 1) * (0.6 + random() * 0.5), length * 0.36, width * 0.55);
      }
      cracks.push([points, width]);
    };
    crack([x * 0.16, -y * 1.15], 1.12, y * 2.9, 0.018);
    // Each colour goes over all the cracks before the next begins. Otherwise the dark border of
    // one crack would cut across the metal of another.
    for (const [more, colour] of [
      [0.007, mix(palette.metal, 0x2a1a08, 0.6)],
      [0, palette.metal],
      [-0.005, mix(palette.metal, 0xffffff, 0.45)],
    ] as const) {
      ink.globalAlpha = more < 0 ? 0.6 : 1;
      ink.strokeStyle = css(colour);
      for (const [points, width] of cracks) {
        // The finest cracks need this floor: 0.0054 - 0.005 would leave a highlight of only
        // 0.0004.
        ink.lineWidth = Math.max(0.0015, width + more);
        line(ink, points);
      }
    }
  },

  feet(shop, _look, palette, height) {
    const { mesh, THREE, paint, pole } = shop;
    const boulder = (radius: number, tall: number, colour: number, y: number, seed: number) => {
      const rock = new THREE.SphereGeometry(1, 28, 16);
      const { position } = rock.attributes;
      for (let index = 0; index < position!.count; index++) {
        const [px, py, pz] = [position!.getX(index), position!.getY(index), position!.getZ(index)];
        // More of its rings lie where a flat stone bends most.
        const up = (Math.PI / 2) * Math.sign(py) * Math.abs((Math.asin(py) * 2) / Math.PI) ** 1.6;
        // Brings each ring to the girth that belongs to its new latitude. The floor avoids a
        // division by zero at the poles.
        const out = Math.cos(up) / Math.max(0.001, Math.hypot(px, pz));
        // Depends on position alone, so the doubled vertices along the sphere's seam move together
        // and no gap opens.
        const worn = 1 + 0.05 * Math.sin(px * 3 + seed) + 0.05 * Math.sin(pz * 4 + seed * 2) * Math.abs(px);
        position!.setXYZ(
          index,
          px * out * radius * worn * 1.12,
          (Math.sin(up) * tall) / 2,
          pz * out * radius * worn,
        );
      }
      rock.computeVertexNormals();
      return mesh(
        rock,
        paint(colour, { rough: 0.85 }),
        [Math.sin(seed) * 0.03, y + tall / 2, 0],
        [0, seed, 0],
      );
    };
    const { wood } = palette;
    // The boulders overlap by 0.025 so that no light shows between them: the first ends at 0.3 and
    // the second starts at 0.275. The third takes up whatever height is left and ends 0.02 above
    // it.
    return {
      parts: [
        boulder(0.42, 0.3, mix(wood, 0x1a1d24, 0.45), 0, 0.4),
        boulder(0.31, 0.24, mix(wood, 0xe2cba8, 0.7), 0.275, 2.2),
        boulder(0.25, height - 0.47, mix(wood, 0x9a4a30, 0.7), 0.49, 4),
        mesh(pole(0.3, 0.014, 0.3, 28), paint(palette.metal, { rough: 0.36, metal: 0.8 }), [
          0,
          height - 0.012,
          0,
        ]),
      ],
    };
  },

  /** Somebody has been trying it, too. */
  pieces({ mesh, ball, paint, pole }, { metal: colour, wood }) {
    const stones = [
      [0.06, 0.022, mix(wood, 0x000000, 0.2)],
      [0.043, 0.019, mix(wood, 0xd8c8b4, 0.6)],
      [0.033, 0.015, 0xa9604a],
      [0.02, 0.012, mix(wood, 0xffffff, 0.6)],
    ] as const;
    let top = 0.01;
    return {
      parts: [
        mesh(pole(0.1, 0.01, 0.105, 28), paint(colour, { rough: 0.34, metal: 0.8 })),
        ...stones.map(([radius, half, tone], index) => {
          // Relies on map going from the bottom stone up, as each one moves top for the next. The
          // first is centred at 0.032 and leaves top at 0.0527, just under its real crown at
          // 0.054, so the second settles into it.
          const at = top + half;
          top += half * 1.94;
          return mesh(
            ball(radius, 12).scale(1.15, half / radius, 1),
            paint(tone, { rough: 0.7 }),
            [Math.sin(index * 2) * 0.006, at, 0],
            [0, index, 0],
          );
        }),
      ],
    };
  },
};
