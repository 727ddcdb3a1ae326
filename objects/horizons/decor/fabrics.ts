/*
 * Makes the two soft furnishings, each by its own route. The carpet gets its pattern from a drawn
 * picture laid over a thin slab, with fringes at both short ends. The curtains get their folds
 * from geometry, by moving the vertices of a flat plane, and hang from a rod with y = 0 somewhat
 * above their middle.
 */
import { css } from '../../kit/canvas';
import type { Decor } from './recipe';

export const carpet: Decor = (shop, { accent }, { stone, metal, wood: border, light }, size) => {
  const { THREE, mesh, paint, picture, slab, rounded } = shop;
  const depth = size * 0.68;
  const map = picture(1024, (ink, side) => {
    // Drawing happens in 720 by 490 units on a square picture. That ratio is about 0.68, the same
    // as depth to size, so the signs regain their proportions once stretched over the carpet.
    ink.scale(side / 720, side / 490);
    const woven = (colour: number, inset: number) => {
      ink.fillStyle = css(colour);
      ink.fillRect(inset, inset, 720 - inset * 2, 490 - inset * 2);
    };
    // Order matters, since each smaller rectangle covers the middle of the one before: a border 26
    // wide remains, then a line of 6, then the field.
    woven(border, 0);
    woven(metal, 26);
    woven(stone, 32);
    ink.lineWidth = 4.4;
    ink.lineCap = ink.lineJoin = 'round';
    const signs = [
      'M25 5 45 25 25 45 5 25ZM25 22v6',
      'M8 16 25 30 42 16M8 30 25 44 42 30',
      'M12 12 38 38M38 12 12 38',
    ].map((path) => new Path2D(path));
    for (let column = 0; column < 11; column++) {
      for (let row = 0; row < 7; row++) {
        // Without this save and the matching restore, the translations would add up and push the
        // signs off the carpet.
        ink.save();
        ink.translate(50 + column * 57, 50 + row * 57);
        // The sum of column and row makes diagonals. Column 2, row 1 gives 0, hence the first sign
        // in opaque amber; the other two remainders use the light colour at 0.6.
        ink.strokeStyle = css((column + row) % 3 ? light : 0xf7b733, (column + row) % 3 ? 0.6 : 1);
        ink.stroke(signs[(column + row) % 3]!);
        ink.restore();
      }
    }
  });
  // Dividing by 39 places the first and last of 40 strands at the two ends. At size 2 a strand is
  // centred on x = 1.05 and begins at 0.995, just under the edge.
  const fringe = paint(light, { rough: 1 });
  const pile = new THREE.PlaneGeometry(size, depth).rotateX(-Math.PI / 2);
  return [
    mesh(slab(rounded(size, depth, 0.02), 0.014, 0.004), accent),
    mesh(pile, paint(0xffffff, { map, rough: 1 }), [0, 0.0155, 0]),
    ...[-1, 1].flatMap((side) =>
      Array.from({ length: 40 }, (_, index) =>
        mesh(new THREE.BoxGeometry(0.11, 0.006, 0.012), fringe, [
          side * (size / 2 + 0.05),
          0.006,
          (index / 39 - 0.5) * depth * 0.98,
        ]),
      ),
    ),
  ];
};

export const curtains: Decor = (
  { THREE, mesh, bar, ball },
  { body, accent, timber, metal },
  _palette,
  size,
) => {
  const [top, bottom] = [size * 0.44, -size * 0.56];
  const drape = (side: number) => {
    // The sine below makes about seven folds across the width, so 56 columns give each one eight
    // segments; far fewer would make them angular.
    const cloth = new THREE.PlaneGeometry(1, 1, 56, 7);
    const { position } = cloth.attributes;
    for (let index = 0; index < position!.count; index++) {
      const across = position!.getX(index) + 0.5;
      const down = 0.5 - position!.getY(index);
      // Held back by its cord at two thirds of the height.
      const gathered = 1 - 0.52 * Math.exp(-(((down - 0.62) / 0.2) ** 2)) - 0.12 * down;
      // The outer edge stays at 1.18 whatever the height. The inner edge is at 0.12 at the top,
      // but at 0.62 of the way down `gathered` falls to about 0.41 and pulls it back to 0.75, so
      // the metal ring at 0.95 surrounds the cloth. Multiplying by `side` mirrors one drape and
      // turns its faces round, which is why `body` must be painted on both sides.
      position!.setXYZ(
        index,
        side * (1.18 - across * 1.06 * gathered),
        top + (bottom - top) * down,
        0.09 + Math.sin(across * 44) * 0.042 * (0.6 + down * 0.5),
      );
    }
    // The plane's own normals still describe a flat sheet, and the folds would not catch the light
    // without new ones.
    cloth.computeVertexNormals();
    return cloth;
  };
  return [
    ...[-1, 1].flatMap((side) => [
      mesh(drape(side), body),
      mesh(
        new THREE.TorusGeometry(0.17, 0.022, 6, 24),
        metal,
        [side * 0.95, top + (bottom - top) * 0.62, 0.09],
        [Math.PI / 2, 0, 0],
      ),
      mesh(ball(0.055), metal, [side * 1.36, top + 0.05, 0.09]),
    ]),
    bar(timber, [-1.34, top + 0.05, 0.09], [1.34, top + 0.05, 0.09], 0.026),
    ...Array.from({ length: 13 }, (_, index) =>
      mesh(ball(0.105, 8).scale(1, 1.5, 0.5), accent, [(index / 12 - 0.5) * 2.3, top - 0.06, 0.13]),
    ),
  ];
};
