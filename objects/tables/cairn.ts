import { css } from '../kit/canvas';
import { mix } from '../kit/model';
import type { TableModel } from './models';
import { line } from './painting';

/** A slab that balances on three boulders. */
export const cairn: TableModel = {
  name: 'Table Granit & Laiton',
  description: 'Une dalle grise, une ligne de laiton, et le bruit net des cartes sur la pierre.',
  style: 'Simple',
  complexity: '15% Minéral',
  materials: ['Granit flammé', 'Laiton brossé', 'Acier plié', 'Feutre de protection'],
  palette: { wood: 0x5f6368, accent: 0xd3a24a, metal: 0xd3a24a, stone: 0x7d8288, light: 0xffffff },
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
    ink.globalAlpha = 1;
    ink.strokeStyle = css(mix(palette.metal, 0xffffff, 0.15));
    ink.lineWidth = 0.024;
    line(ink, [
      [x * 0.2, -y * 1.2],
      [x * 0.62, y * 1.2],
    ]);
  },

  feet(shop, _look, palette, height) {
    const { mesh, THREE, paint, pole } = shop;
    const boulder = (radius: number, tall: number, colour: number, y: number, seed: number) => {
      const rock = new THREE.SphereGeometry(1, 22, 14);
      const { position } = rock.attributes;
      for (let index = 0; index < position!.count; index++) {
        const [px, py, pz] = [position!.getX(index), position!.getY(index), position!.getZ(index)];
        const worn = 1 + 0.05 * Math.sin(px * 3 + seed) + 0.05 * Math.sin(pz * 4 + seed * 2) * Math.abs(px);
        position!.setXYZ(
          index,
          px * radius * worn * 1.12,
          (Math.sign(py) * Math.abs(py) ** 0.8 * tall) / 2,
          pz * radius * worn,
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
    return {
      parts: [
        boulder(0.42, 0.3, mix(wood, 0xffffff, 0.22), 0, 0.4),
        boulder(0.31, 0.23, mix(wood, 0xd8c8b4, 0.55), 0.285, 2.2),
        boulder(0.24, height - 0.49, mix(wood, 0x8a4a38, 0.4), 0.5, 4),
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
