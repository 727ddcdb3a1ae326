/*
 * Describes an oblong table with a railway drawn around its top, two turned columns below and a
 * small train as its pieces. The inlay maps a share of the loop to a point on the track, and
 * sleepers, rails and the inner border all go through that one mapping. The train is built along
 * the x axis, so it needs a place on a straight part of the track.
 */
import { css } from '../../kit/canvas';
import { mix } from '../../kit/model';
import { metal, timber } from '../../tables/feet';
import type { TableLook } from '../../tables/look';
import { circle, type Dot, line, polygon } from '../../tables/painting';

/**
 * The sleepers divide the loop evenly whatever its length, so a longer track spaces them wider.
 * With a bend of 0.5 and a straight of 0.4 the loop is about 4.74 and the spacing 0.064.
 */
const SLEEPERS = 74;

/** A railway runs around the cards; the evening express waits at its stop. */
export const toyRailway: TableLook = {
  top: 'stadium',
  width: 2.05,
  depth: 1.2,
  cover: 'felt',
  unsewn: true,
  rim: 'band',
  piecesAt: [0.05, -0.443],

  inlay(ink, { x, y, palette }) {
    const [bend, straight] = [y * 0.82, x - y];
    // A positive off lies outside the centre line, a negative one inside. A share of 0 is the
    // start of the straight at negative y, running towards positive x.
    const along = (share: number, off: number) => {
      const [half, radius] = [Math.PI * bend, bend + off];
      // Adding 1 between the two remainders brings negative shares into range as well, so -0.25
      // counts as 0.75.
      const at = (((share % 1) + 1) % 1) * (half * 2 + straight * 4);
      const side = at < half + straight * 2 ? 1 : -1;
      const rest = side > 0 ? at : at - half - straight * 2;
      if (rest < straight * 2) return [side * (rest - straight), -side * radius] as Dot;
      // The angle comes from the distance along the centre line, so both ends of a sleeper get the
      // same angle and it stands square to the rails.
      const turn = (rest - straight * 2) / bend;
      return [side * (straight + Math.sin(turn) * radius), -side * Math.cos(turn) * radius] as Dot;
    };
    ink.strokeStyle = css(mix(palette.wood, 0x1a0c06, 0.5));
    ink.globalAlpha = 1;
    ink.lineWidth = 0.018;
    for (let index = 0; index < SLEEPERS; index++)
      line(ink, [along(index / SLEEPERS, -0.045), along(index / SLEEPERS, 0.045)]);
    ink.strokeStyle = css(palette.light);
    ink.lineWidth = 0.008;
    for (const off of [-0.026, 0.026])
      polygon(
        ink,
        Array.from({ length: 240 }, (_, index) => along(index / 240, off)),
      );
    ink.strokeStyle = css(palette.metal);
    ink.lineWidth = 0.007;
    // Negative offsets put this double line inside the track, towards the middle of the table.
    for (const off of [-0.11, -0.125])
      polygon(
        ink,
        Array.from({ length: 240 }, (_, index) => along(index / 240, off)),
      );
    for (const side of [-1, 1]) circle(ink, 0.04, [side * straight, 0]);
  },

  feet(shop, { width }, palette, height) {
    const { mesh, turned, pole, slab, rounded, bar } = shop;
    const brass = metal(shop, palette);
    const wood = timber(shop, palette);
    return {
      parts: [
        ...[-1, 1].flatMap((side) => {
          const x = side * width * 0.24;
          return [
            mesh(slab(rounded(0.42, 0.56, 0.05), 0.03), brass, [x, 0, 0]),
            ...[-1, 1].flatMap((left) =>
              [-1, 1].map((front) =>
                mesh(pole(0.026, 0.03, 0.026, 6), brass, [x + left * 0.16, 0.03, front * 0.23]),
              ),
            ),
            mesh(
              turned([
                [0.15, 0.03],
                [0.07, 0.09],
                [0.055, 0.3],
                [0.06, 0.5],
                [0.16, height],
              ]),
              wood,
              [x, 0, 0],
            ),
          ];
        }),
        bar(brass, [-width * 0.24, 0.17, 0], [width * 0.24, 0.17, 0], 0.018),
      ],
    };
  },

  pieces({ mesh, pole, brick, paint, ball, ring }, { accent, metal: colour, wood }) {
    const red = paint(accent, { rough: 0.4 });
    const black = paint(0x20222c, { rough: 0.5 });
    const brass = paint(colour, { rough: 0.35, metal: 0.7 });
    const cream = paint(0xfff1d6, { rough: 0.5 });
    const sleeper = paint(wood, { rough: 0.4 });
    // X is the first axle and the rest follow 0.036 apart, so four from 0.07 end at 0.178, under
    // the front of the engine.
    const wheels = (x: number, count: number) =>
      [-1, 1].flatMap((side) =>
        Array.from({ length: count }, (_, index) =>
          mesh(
            pole(0.015, 0.008),
            black,
            [x + index * 0.036, 0.016, side * 0.026],
            [(side * Math.PI) / 2, 0, 0],
          ),
        ),
      );
    // The roof at 0.072 rests on the body, which starts at 0.022 and is 0.05 high. The cream band
    // is 0.002 deeper than the body, so it shows on the long sides.
    const carriage = (x: number) => [
      mesh(brick(0.13, 0.05, 0.05), sleeper, [x, 0.022, 0]),
      mesh(brick(0.122, 0.018, 0.052), cream, [x, 0.046, 0]),
      mesh(brick(0.136, 0.008, 0.056), black, [x, 0.072, 0]),
      ...wheels(x - 0.045, 2),
      ...wheels(x + 0.015, 2),
    ];
    // A quarter turn about z lays the boiler along positive x, from the cab to the front.
    return {
      parts: [
        mesh(pole(0.024, 0.09), red, [0.1, 0.046, 0], [0, 0, -Math.PI / 2]),
        mesh(ring(0.024, 0.003), brass, [0.13, 0.046, 0], [0, Math.PI / 2, 0]),
        mesh(brick(0.05, 0.06, 0.052), red, [0.078, 0.022, 0]),
        mesh(brick(0.062, 0.007, 0.062), black, [0.078, 0.082, 0]),
        mesh(pole(0.007, 0.036, 0.012), black, [0.17, 0.064, 0]),
        mesh(ball(0.01, 8), brass, [0.135, 0.074, 0]),
        mesh(brick(0.14, 0.012, 0.046), black, [0.125, 0.014, 0]),
        ...wheels(0.07, 4),
        ...carriage(-0.03),
        ...carriage(-0.18),
      ],
    };
  },
};
