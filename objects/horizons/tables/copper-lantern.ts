/*
 * Describes an octagonal copper table whose top carries a drawn caravan and whose foot is a
 * glowing, pierced drum. The inlay function draws on the top's canvas in table units, using the
 * camel helper for the animals. The feet function paints a second picture, wraps it around an
 * eight-sided lathe shape and sets copper ribs along the edges, taking drum and ribs from one
 * shared profile. The pieces function adds a small oil lamp and a bowl of dates.
 */
import { css, type Ink } from '../../kit/canvas';
import { mix } from '../../kit/model';
import { around, type Point } from '../../kit/workshop';
import { metal } from '../../tables/feet';
import { litPicture } from '../../tables/lit';
import type { TableLook } from '../../tables/look';
import { type Dot, line, polygon, turning } from '../../tables/painting';

/**
 * Size scales the whole figure, line width included, around an origin in the body. The saved state
 * is restored at the end, so the caller's colours, position and scale are as before.
 */
function camel(ink: Ink, size: number) {
  ink.save();
  ink.scale(size, size);
  ink.lineWidth = 0.09;
  ink.beginPath();
  // Angles from 0 to 7 cover more than a full turn, so both ellipses are complete. Filling them in
  // a single call blends the hump into the body.
  ink.ellipse(0, 0, 0.36, 0.17, 0, 0, 7);
  ink.ellipse(-0.02, -0.15, 0.15, 0.18, 0, 0, 7);
  ink.fill();
  line(ink, [
    [0.3, 0],
    [0.46, -0.1],
    [0.5, -0.34],
  ]);
  line(ink, [
    [0.5, -0.34],
    [0.64, -0.31],
  ]);
  for (const x of [-0.27, -0.17, 0.17, 0.27])
    line(ink, [
      [x, 0.05],
      [x, 0.5],
    ]);
  line(ink, [
    [-0.34, -0.03],
    [-0.44, 0.16],
  ]);
  ink.restore();
}

/** A caravan walks around the copper, which rests on a pierced lantern. */
export const copperLantern: TableLook = {
  top: 'octagon',
  width: 1.74,
  depth: 1.74,
  cover: 'hammered',
  unsewn: true,
  rim: 'band',

  inlay(ink, { x, palette }) {
    // For an octagon with its corners at x, the flat sides are only this far out. Measured from x
    // itself, the animals would come closer to the edge in the middle of a side.
    const reach = x * Math.cos(Math.PI / 8);
    ink.fillStyle = ink.strokeStyle = css(mix(palette.wood, 0x000000, 0.35));
    ink.globalAlpha = 0.95;
    turning(ink, 16, (index) => {
      ink.save();
      ink.translate(0, -reach * 0.83);
      // Of the 16 stops, 7 and 15 are not camels, so the two oases lie opposite each other.
      if (index % 8 !== 7) camel(ink, 0.19);
      else {
        // An oasis after seven days.
        line(ink, [
          [0, 0.1],
          [0.012, -0.06],
        ]);
        for (const lean of [-0.07, -0.04, 0.045, 0.075])
          line(ink, [
            [0.012, -0.06],
            [lean, -0.05 + Math.abs(lean) * 0.4],
          ]);
      }
      ink.restore();
    });
    ink.strokeStyle = css(palette.accent);
    ink.lineWidth = 0.014;
    for (const share of [0.97, 0.68])
      polygon(
        ink,
        around(8, (angle): Dot => [Math.cos(angle) * x * share, Math.sin(angle) * x * share], Math.PI / 8),
      );
    ink.lineWidth = 0.005;
    ink.strokeStyle = css(mix(palette.wood, 0x000000, 0.2), 0.5);
    for (const share of [0.6, 0.5, 0.4]) {
      polygon(
        ink,
        around(120, (angle): Dot => {
          // The factor of 5 must stay a whole number, or the first and last of the 120 points
          // would not line up where the ring closes.
          const dune = reach * share * (1 + Math.sin(angle * 5 + share * 20) * 0.05);
          return [Math.cos(angle) * dune, Math.sin(angle) * dune];
        }),
      );
    }
  },

  feet(shop, _look, palette, height) {
    const { mesh, THREE, tube, ring, ball, pole } = shop;
    const copper = metal(shop, palette);
    const dark = css(mix(palette.metal, 0x3a1408, 0.5));
    // Cut out with a small saw, star by star; the lamp inside shines through.
    const pierced = litPicture(
      shop,
      (ink, size) => {
        const light = ink.createLinearGradient(0, 0, 0, size);
        light.addColorStop(0, css(mix(palette.light, palette.metal, 0.35)));
        light.addColorStop(0.55, css(palette.light));
        light.addColorStop(1, css(mix(palette.light, palette.metal, 0.5)));
        ink.fillStyle = dark;
        ink.fillRect(0, 0, size, size);
        // Corners alternate between full reach and depth, so points * 2 corners make a star.
        // Across and down are shares of the picture: with down 0.085 and depth 0.55, the tips
        // reach 0.085 of the size and the notches about 0.047.
        const hole = (x: number, y: number, across: number, down: number, points: number, depth: number) => {
          ink.save();
          ink.translate(x * size, y * size);
          polygon(
            ink,
            around(points * 2, (angle, index): Dot => {
              const reach = (index % 2 ? depth : 1) * size;
              return [Math.sin(angle) * across * reach, Math.cos(angle) * down * reach];
            }),
            true,
          );
          ink.restore();
        };
        const rows = 5;
        for (let row = 0; row <= rows; row++) {
          for (const x of [0, 0.5, 1]) {
            ink.fillStyle = light;
            hole(x, (row + 0.5) / rows, 0.2, 0.085, 6, 0.55);
          }
          for (const x of [0.25, 0.75]) {
            ink.fillStyle = css(mix(palette.accent, palette.light, 0.3));
            hole(x, row / rows, 0.07, 0.03, 4, 0.7);
          }
        }
      },
      { across: 8, light: 0.62 },
    );
    // Drum and ribs both read this list, so a change of shape moves them together. The points rise
    // only while height is above 0.59, and the copper ring has to follow by hand if the waist at
    // 0.36 moves.
    const profile: [radius: number, y: number][] = [
      [0.47, 0.06],
      [0.41, 0.2],
      [0.36, 0.36],
      [0.41, 0.54],
      [0.5, height - 0.05],
    ];
    const drum = new THREE.LatheGeometry(
      profile.map(([radius, y]) => new THREE.Vector2(radius, y)),
      8,
    );
    return {
      parts: [
        mesh(drum, pierced),
        mesh(pole(0.53, 0.06, 0.49, 8), copper),
        mesh(pole(0.51, 0.05, 0.56, 8), copper, [0, height - 0.05, 0]),
        mesh(ring(0.36, 0.02), copper, [0, 0.36, 0], [Math.PI / 2, 0, 0]),
        ...around(8, (angle) => {
          // Sine for x and cosine for z match the way LatheGeometry places its points, so with
          // eight segments the ribs land on the drum's corners.
          const at = ([radius, y]: [number, number]): Point => [
            Math.sin(angle) * radius,
            y,
            Math.cos(angle) * radius,
          ];
          return [
            mesh(tube(profile.map(at), 0.014, 5), copper),
            mesh(ball(0.034, 8), copper, at([0.5, 0.03])),
          ];
        }).flat(),
      ],
    };
  },

  /** The lamp of the tales, and dates for the way. */
  pieces({ mesh, turned, tube, ring, ball, paint, pole }, { metal: colour, accent }) {
    const brass = paint(mix(colour, 0xffc860, 0.5), { rough: 0.3, metal: 0.75 });
    // The bowl is an open shell, so its inside shows and the paint has to cover both sides.
    const bowl = paint(accent, { rough: 0.4, bothSides: true });
    const date = paint(0x6b2f16, { rough: 0.35 });
    // The spout starts at 0.04, inside the body's radius of 0.062, so no gap shows at the joint.
    // The dates lie in a ring of 0.026 around the bowl's centre, at heights that alternate between
    // 0.026 and 0.036.
    return {
      parts: [
        mesh(
          turned([
            [0.045, 0],
            [0.014, 0.02],
            [0.062, 0.052],
            [0.05, 0.082],
            [0.018, 0.096],
          ]),
          brass,
        ),
        mesh(
          tube(
            [
              [0.04, 0.056, 0],
              [0.1, 0.06, 0],
              [0.145, 0.092, 0],
            ],
            0.022,
            8,
            0.009,
            9,
          ),
          brass,
        ),
        mesh(ring(0.034, 0.006), brass, [-0.075, 0.062, 0]),
        mesh(pole(0.02, 0.018, 0.004, 10), brass, [0, 0.094, 0]),
        mesh(ball(0.009, 7), brass, [0, 0.116, 0]),
        mesh(
          turned([
            [0.024, 0],
            [0.04, 0.012],
            [0.058, 0.03],
          ]),
          bowl,
          [0.05, 0, 0.13],
        ),
        ...around(6, (angle, index) =>
          mesh(
            ball(0.014, 7).scale(1.5, 1, 1),
            date,
            [0.05 + Math.sin(angle) * 0.026, 0.026 + (index % 2) * 0.01, 0.13 + Math.cos(angle) * 0.026],
            [0, index * 2, 0],
          ),
        ),
      ],
    };
  },
};
