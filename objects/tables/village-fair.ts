/*
 * Describes one table as a single object: fixed facts first, then methods that paint the top,
 * build what stands below it and set out the small things on it. The check size is shared by the
 * painted top and the hanging cloth, so the pattern keeps one scale over the edge. The methods
 * share no state, and most colours come in through the palette.
 */
import { css } from '../kit/canvas';
import { keepLaid } from '../kit/smooth';
import { around, type Point } from '../kit/workshop';
import { trestles } from './feet';
import { leaf } from './leaf';
import type { TableModel } from './look';
import { outline } from './top';

/**
 * Width of one stripe. The cloth's picture holds a lightened and a plain stripe each way, so it
 * spans twice this, 0.18.
 */
const CHECK = 0.09;

/** A checked cloth that hangs over the edge, and lemonade for everybody. */
export const villageFair: TableModel = {
  number: 19,
  name: 'Table de Kermesse Ivoire',
  description: "On la déplie en deux gestes, on essuie la toile cirée, et tout le village s'y serre.",
  style: 'Simple',
  complexity: '10% Fête de Village',
  materials: ['Bois peint ivoire', 'Charnières zinguées', 'Toile cirée rouge', 'Corde de coton'],
  palette: { wood: 0xf1e4c6, accent: 0xd2341f, metal: 0xa7adb3, stone: 0xc93a28, light: 0xfff6e3 },
  otherPalettes: [
    { wood: 0xf4e4c0, accent: 0xc8502a, metal: 0xb0a090, stone: 0xe08a24, light: 0xfff8e0 },
    { wood: 0xeef0ee, accent: 0x2f62b8, metal: 0xa7adb3, stone: 0x2f62a8, light: 0xffffff },
  ],
  top: 'rectangle',
  width: 1.98,
  depth: 1.17,
  cover: 'felt',
  unsewn: true,
  rim: 'slim',
  lacquered: true,

  // Where two stripes of 0.32 opacity cross, the cover adds up to 1 - 0.68 * 0.68, about 0.54,
  // which gives the checks their third tone. A reach of 0.5 is 5.6 checks, so at runs from -6 to
  // 4, and the step of 2 leaves gaps as wide as the stripes.
  inlay(ink, { x, y, palette }) {
    ink.fillStyle = css(palette.light);
    ink.globalAlpha = 0.32;
    for (const [reach, along] of [
      [x, true],
      [y, false],
    ] as const)
      for (let at = -Math.ceil(reach / CHECK); at < reach / CHECK; at += 2)
        ink.fillRect(
          ...((along ? [at * CHECK, -2, CHECK, 4] : [-2, at * CHECK, 4, CHECK]) as [
            number,
            number,
            number,
            number,
          ]),
        );
  },

  feet(shop, look, palette, height) {
    const { mesh, THREE, picture, paint } = shop;
    // The cloth falls in scallops, with the same checks as on the table.
    const checks = picture(128, (ink, size) => {
      ink.fillStyle = css(palette.stone);
      ink.fillRect(0, 0, size, size);
      ink.fillStyle = css(palette.light, 0.32);
      ink.fillRect(0, 0, size / 2, size);
      ink.fillRect(0, 0, size, size / 2);
    });
    // Closing the path brings the last of the 231 spaced points back onto the first, so the strip
    // has no gap.
    const hem = outline(shop, look, -0.006);
    hem.closePath();
    const edge = hem.getSpacedPoints(230);
    const length = edge.reduce(
      (sum, point, index) => sum + point.distanceTo(edge[Math.max(0, index - 1)]!),
      0,
    );
    // Has to be whole: both sines are then back at zero when share reaches 1, and the seam meets.
    // The drop swings between 0.13 and 0.185.
    const scallops = 34;
    const [places, pictures, corners]: number[][] = [[], [], []];
    edge.forEach(({ x, y }, index) => {
      const share = index / (edge.length - 1);
      const drop = 0.13 + Math.abs(Math.sin(share * scallops * Math.PI)) * 0.055;
      const flare = 1 + Math.sin(share * scallops * 2 * Math.PI) * 0.004;
      // Two corners for each point, the upper at index * 2 and the lower just after it. The
      // outline's y becomes depth.
      places!.push(x, height + 0.047, y, x * flare * 1.008, height + 0.047 - drop, y * flare * 1.014);
      const along = (share * length) / (CHECK * 2);
      pictures!.push(along, 0, along, drop / (CHECK * 2));
      // Point 0 has nothing behind it to join. Point 1 makes the triangles 0, 2, 1 and 1, 2, 3.
      if (index)
        corners!.push(...[index * 2 - 2, index * 2, index * 2 - 1, index * 2 - 1, index * 2, index * 2 + 1]);
    });
    const cloth = new THREE.BufferGeometry();
    cloth.setAttribute('position', new THREE.Float32BufferAttribute(places!, 3));
    cloth.setAttribute('uv', new THREE.Float32BufferAttribute(pictures!, 2));
    cloth.setIndex(corners!);
    // The normals are worked out from the positions and the index, so both must be set before.
    cloth.computeVertexNormals();
    return {
      parts: [
        ...trestles(shop, look, palette, height).parts,
        mesh(keepLaid(cloth), paint(0xffffff, { map: checks, rough: 0.9, bothSides: true })),
      ],
    };
  },

  pieces(shop, { accent, light }) {
    const { mesh, turned, pole, paint, ball, ring, bar } = shop;
    const glass = paint(0xf4d85a, { rough: 0.2 });
    const white = paint(light, { rough: 0.5 });
    const red = paint(accent, { rough: 0.6 });
    const blue = paint(0x2f62b8, { rough: 0.6 });
    // The stick, its foot and the hub take their places from this point, so the pinwheel moves as
    // one.
    const wheel: Point = [0.14, 0.27, 0.02];
    return {
      parts: [
        mesh(
          turned([
            [0.045, 0],
            [0.055, 0.05],
            [0.04, 0.12],
            [0.045, 0.15],
          ]),
          glass,
        ),
        mesh(ring(0.045, 0.005), white, [0, 0.15, 0], [Math.PI / 2, 0, 0]),
        mesh(ring(0.035, 0.006), white, [-0.055, 0.09, 0]),
        ...[0, 1].map((index) => mesh(pole(0.02, 0.065, 0.025), glass, [-0.03 + index * 0.08, 0, 0.09])),
        bar(white, [wheel[0], 0, 0.01], [wheel[0], wheel[1], 0.01], 0.005),
        mesh(pole(0.022, 0.05), red, [wheel[0], 0, 0.01]),
        ...around(8, (angle, index) =>
          mesh(leaf(shop, 0.078), index % 2 ? red : blue, wheel, [0.3, 0, angle]),
        ),
        mesh(ball(0.01, 8), white, [wheel[0], wheel[1], 0.026]),
      ],
    };
  },
};
