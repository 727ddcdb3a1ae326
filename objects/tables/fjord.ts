/*
 * Describes a round table painted as a sea chart, with a small ship on it. One function gives the
 * outline at any depth, and the painter uses it for the water, from the coast inwards, and with
 * negative depths for the contours on land. The legs come from feet.ts, and the ship is put
 * together from its own small shapes.
 */
import { css } from '../kit/canvas';
import { mix } from '../kit/model';
import { around, type Point } from '../kit/workshop';
import { legs } from './feet';
import type { TableModel } from './look';
import { type Dot, polygon } from './painting';

/** How far the water reaches at an angle: deep inlets between capes. */
const shore = (angle: number, depth: number) => {
  // Whole multiples of the angle make the line close after a full turn. The three shares add up to
  // 1, so the sum stays between -1 and 1.
  const inlets = Math.sin(angle * 5 + 0.6) * 0.5 + Math.sin(angle * 9 + 2) * 0.3 + Math.sin(angle * 14) * 0.2;
  // Each step of depth draws the line in by 0.11 and changes the swing by only 0.02, so
  // neighbouring lines stay at least 0.09 apart and never cross. The coast lies between 0.67 and
  // 0.97 of the radius, depth 5 between 0.22 and 0.32.
  return 0.82 - depth * 0.11 + inlets * (0.15 - depth * 0.02);
};

/** The map of a fjord: ash wood for the land, and a ship that has just come home. */
export const fjord: TableModel = {
  number: 15,
  name: 'Table Ronde des Fjords',
  description: 'Frêne blond, pieds fuselés, bords adoucis : elle se fait oublier dès la première donne.',
  style: 'Simple',
  complexity: '30% Nordique',
  materials: ['Frêne blond', 'Feutre bleu givré', 'Savon noir', 'Laiton mat'],
  palette: { wood: 0xd9b27c, accent: 0x5c86a8, metal: 0xc7a563, stone: 0x4f7691, light: 0xffffff },
  otherPalettes: [
    { wood: 0xc88a50, accent: 0xc8552d, metal: 0xd8a24a, stone: 0xb0523a, light: 0xfff0d8 },
    { wood: 0xc4c0b4, accent: 0x4f8f86, metal: 0xb8c0c4, stone: 0x3f8076, light: 0xf4fffb },
  ],
  top: 'round',
  width: 1.6,
  depth: 1.6,
  cover: 'felt',
  unsewn: true,
  rim: 'slim',

  inlay(ink, { x, palette }) {
    ink.globalAlpha = 1;
    ink.fillStyle = css(mix(palette.wood, 0x6b4a2a, 0.25));
    polygon(
      ink,
      around(60, (angle): Dot => [Math.cos(angle) * x * 1.1, Math.sin(angle) * x * 1.1]),
      true,
    );
    ink.lineWidth = 0.005;
    // From the coast inwards, as each filled shape covers the middle of the one before. The other
    // way round, only the palest water would be left.
    for (let depth = 0; depth < 6; depth++) {
      const water = mix(mix(palette.stone, 0xffffff, 0.36), mix(palette.stone, 0x0a1c30, 0.5), depth / 5);
      const coast = around(220, (angle): Dot => {
        const reach = x * shore(angle, depth);
        return [Math.cos(angle) * reach, Math.sin(angle) * reach];
      });
      ink.fillStyle = css(water);
      polygon(ink, coast, true);
      // The coast itself gets a strong line, the depths within it faint ones.
      ink.strokeStyle = css(palette.light, depth ? 0.25 : 0.8);
      polygon(ink, coast);
    }
    // Heights on the land, as on a map for walkers.
    ink.strokeStyle = css(mix(palette.wood, 0x4a2c12, 0.7), 0.5);
    ink.lineWidth = 0.003;
    for (const height of [-0.5, -1, -1.5])
      polygon(
        ink,
        around(220, (angle): Dot => {
          // A negative depth moves the line outwards onto the land: where the inlets cancel out,
          // -0.5 gives 0.875 + 0.01 of the radius.
          const reach = x * (shore(angle, height) + 0.01);
          return [Math.cos(angle) * reach, Math.sin(angle) * reach];
        }),
      );
  },

  feet: legs,

  pieces(shop, { wood, accent, light }) {
    const { mesh, THREE, paint, bar, ball } = shop;
    const hull = paint(mix(wood, 0x5a3416, 0.5), { rough: 0.6 });
    const red = paint(0xc8412f, { rough: 0.8, bothSides: true });
    const white = paint(light, { rough: 0.8, bothSides: true });
    // The lower half of a sphere, flattened to a hull and lifted by its own depth so that the keel
    // rests at 0.
    const boat = new THREE.SphereGeometry(1, 14, 6, 0, Math.PI * 2, Math.PI / 2, Math.PI / 2)
      .scale(0.14, 0.045, 0.04)
      .translate(0, 0.045, 0);
    const stem = (side: number): Point[] => [
      [side * 0.11, 0.035, 0],
      [side * 0.145, 0.06, 0],
      [side * 0.15, 0.11, 0],
      [side * 0.13, 0.125, 0],
    ];
    // One of five strips that make up the sail. It bellies most at mid height and in the middle
    // strip, by nearly 0.03, while the outer strips keep about two thirds of that. The turn about
    // y points the belly along the ship.
    const stripe = (index: number) => {
      const sail = new THREE.PlaneGeometry(0.022, 0.1, 1, 5);
      const { position } = sail.attributes;
      for (let at = 0; at < position!.count; at++)
        position!.setZ(at, 0.03 * (1 - (position!.getY(at) / 0.06) ** 2) * (1 - ((index - 2) / 3.4) ** 2));
      sail.computeVertexNormals();
      return mesh(sail, index % 2 ? white : red, [0, 0.125, (index - 2) * 0.022], [0, Math.PI / 2, 0]);
    };
    return {
      parts: [
        mesh(boat, hull),
        ...[-1, 1].map((side) => mesh(shop.tube(stem(side), 0.008, 6, 0.004), hull)),
        bar(hull, [0, 0.01, 0], [0, 0.2, 0], 0.005),
        bar(hull, [0, 0.176, -0.06], [0, 0.176, 0.06], 0.004),
        ...[0, 1, 2, 3, 4].map(stripe),
        ...[-0.07, -0.035, 0, 0.035, 0.07].map((x, index) =>
          mesh(ball(0.014, 8).scale(1, 1, 0.3), paint(index % 2 ? accent : 0xf7b733, { rough: 0.5 }), [
            x,
            0.04,
            0.039,
          ]),
        ),
      ],
    };
  },
};
