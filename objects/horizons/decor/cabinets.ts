import type { Decor } from './recipe';

export const SIDEBOARDS: Decor[] = [
  ({ mesh, block, ball, bar, paint, slab, rounded }, { timber, metal, accent, body }, { light }, size) => [
    mesh(block(1.7, size - 0.24, 0.44, 0.018), timber, [0, 0.2, 0]),
    mesh(block(1.8, 0.045, 0.5, 0.015), timber, [0, size - 0.045, 0]),
    ...[-0.615, -0.205, 0.205, 0.615].flatMap((x, index) => [
      mesh(block(0.385, size - 0.34, 0.02, 0.008), paint(light, { rough: 0.6 }), [x, 0.25, 0.222]),
      mesh(
        slab(rounded(0.2, 0.2, 0.01), 0.014, 0.003),
        index % 2 ? accent : body,
        [x, size * 0.5 + 0.05, 0.23],
        [Math.PI / 2, Math.PI / 4, 0],
      ),
      mesh(ball(0.014), metal, [x + (index % 2 ? -0.15 : 0.15), size * 0.5 + 0.05, 0.245]),
    ]),
    ...[-1, 1].flatMap((side) =>
      [-0.14, 0.14].map((z) => bar(timber, [side * 0.78, 0, z * 1.2], [side * 0.7, 0.21, z], 0.014, 0.024)),
    ),
  ],
  ({ mesh, block, ball, pole, paint, random }, { timber, metal, accent, body }, { light }, size) => {
    const bottles = [light, 0xa8431f, 0x2f7d4f].map((colour) => paint(colour, { rough: 0.12 }));
    return [
      mesh(block(0.62, size, 0.46, 0.03), accent, [-0.33, 0, 0]),
      mesh(block(0.05, size, 0.46, 0.012), timber, [0.02, 0, -0.02]),
      mesh(block(0.6, size, 0.09, 0.03), accent, [0.34, 0, -0.18]),
      ...[0.06, 0.4, 0.72].flatMap((y) => [
        mesh(block(0.58, 0.03, 0.3, 0.006), timber, [0.33, y, 0]),
        ...[0.14, 0.26, 0.38, 0.5].map((x) =>
          mesh(pole(0.034, 0.15 + random() * 0.1, 0.022), bottles[Math.floor(random() * 3)]!, [
            x,
            y + 0.03,
            0,
          ]),
        ),
      ]),
      ...[0, size - 0.06].flatMap((y) =>
        [-0.64, -0.02].flatMap((x) => [mesh(block(0.08, 0.07, 0.48, 0.014), metal, [x, y, 0])]),
      ),
      ...[0.28, 0.7].map((y) => mesh(block(0.64, 0.045, 0.475, 0.008), body, [-0.33, y * size, 0])),
      mesh(ball(0.028), metal, [-0.33, size * 0.5, 0.24]),
    ];
  },
];
