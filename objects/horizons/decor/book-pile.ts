/*
 * Stacks seven books on a low timber plinth and stands a small cup on top. Heights follow from
 * `size`, while widths and twists come from `random`, so two piles of the same size can differ.
 */
import type { Point } from '../../kit/workshop';
import type { Decor } from './recipe';

export const books: Decor = (
  { mesh, block, paint, turned, ring, random },
  { timber },
  { accent, metal, stone, light },
  size,
) => {
  const pages = paint(0xfff1d6, { rough: 0.95 });
  const count = 7;
  // The 0.16 holds back 0.05 for the plinth and 0.11 for the cup. At size 0.5 a book takes about
  // 0.049 and the pile ends at 0.39, where the cup starts. Below about 0.181 the covers, 0.003
  // thinner, would have no thickness left.
  const thick = (size - 0.16) / count;
  return [
    mesh(block(0.46, 0.05, 0.34, 0.012), timber),
    ...Array.from({ length: count }, (_, index) => {
      const colour = [accent, stone, light, metal][index % 4]!;
      const turn: Point = [0, (random() - 0.5) * 0.7, 0];
      const wide = 0.34 - random() * 0.06;
      const y = 0.05 + index * thick;
      // Pages are slightly deeper than the cover and shifted along x, so they show on three edges
      // and stay hidden at the spine.
      return [
        mesh(block(wide, thick - 0.003, 0.24, 0.006), paint(colour, { rough: 0.8 }), [0, y, 0], turn),
        mesh(block(wide - 0.014, thick * 0.68, 0.246, 0.003), pages, [0.01, y + thick * 0.15, 0], turn),
      ];
    }).flat(),
    mesh(
      turned([
        [0.025, 0],
        [0.045, 0.03],
        [0.048, 0.08],
      ]),
      paint(0xfff8e8, { rough: 0.3, bothSides: true }),
      [0.03, size - 0.11, 0],
    ),
    mesh(ring(0.024, 0.006), paint(0xfff8e8, { rough: 0.3 }), [0.092, size - 0.07, 0]),
  ];
};
