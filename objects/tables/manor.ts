/*
 * Describes a rectangular table as a carved oak case around a lit box, with a rose window on its
 * cloth and three candles on top. Cloth and glass draw on the same list of colours, which is what
 * ties them together. The stand is made in order: first the glowing picture, then a function that
 * cuts arches into a panel, then the parts that use both. Nothing here turns, so the assemblies
 * hold still parts alone.
 */
import { css } from '../kit/canvas';
import { mix } from '../kit/model';
import { around, type Point } from '../kit/workshop';
import { timber } from './feet';
import { litPicture } from './lit';
import type { TableModel } from './look';
import { circle, lozenge, polar, turning } from './painting';

/**
 * The rose window walks through these in order and the stand picks them at random. Both go by the
 * length of the list, but the rose has 15 panes to a ring, so a list whose length does not divide
 * 15 would break its even rhythm.
 */
const GLASS = [0xc8412f, 0x2f62b8, 0xe9a93a, 0x2f8a5a, 0x7a3f9a];

/** A small cathedral with a light in it; its rose window is woven into the cloth. */
export const manor: TableModel = {
  number: 8,
  name: 'Table de Manoir Gothique en Chêne Sculpté',
  description:
    "Des arcs brisés taillés dans un chêne presque noir, des bougies qui ont beaucoup coulé, et l'orage derrière les vitraux.",
  style: 'Classique',
  complexity: '65% Historique Dramatique',
  materials: ['Chêne noirci', 'Fer forgé', "Cire d'abeille", 'Drap de laine prune'],
  palette: { wood: 0x3d2618, accent: 0x8a2430, metal: 0x6b6a6f, stone: 0x4b2136, light: 0xffc678 },
  otherPalettes: [
    { wood: 0x4a2416, accent: 0xd0602a, metal: 0x8a6a4a, stone: 0x6a2018, light: 0xffc678 },
    { wood: 0x34363c, accent: 0x2f6fa8, metal: 0x8a929a, stone: 0x243850, light: 0xd8e4ee },
  ],
  top: 'rectangle',
  width: 2,
  depth: 1.2,
  cover: 'felt',
  rim: 'band',

  inlay(ink, { x, y, palette }) {
    const rose = y * 0.97;
    // Draws one ring of oval panes, with sizes given as shares of the rose's radius. Fifteen panes
    // over five colours give each colour three times, and no two neighbours match, even where the
    // ring closes.
    const pane = (reach: number, long: number, wide: number, count: number, start: number) =>
      turning(
        ink,
        count,
        (index) => {
          ink.fillStyle = css(mix(GLASS[index % GLASS.length]!, palette.stone, 0.45));
          ink.beginPath();
          // An end angle of 7 is more than a full turn, which the canvas draws as a whole ellipse.
          ink.ellipse(0, -reach * rose, wide * rose, long * rose, 0, 0, 7);
          // The fill lets some cloth through, but the lead line around it is drawn at full
          // strength.
          ink.globalAlpha = 0.75;
          ink.fill();
          ink.globalAlpha = 1;
          ink.stroke();
        },
        start,
      );
    ink.strokeStyle = css(mix(palette.light, palette.stone, 0.5));
    ink.lineWidth = 0.009;
    pane(0.8, 0.13, 0.13, 15, 0);
    // The inner panes span 0.28 to 0.66 of the radius and the outer ones 0.67 to 0.93, so the
    // rings do not meet. Starting half a step later sets each inner pane between two outer ones.
    pane(0.47, 0.19, 0.08, 15, Math.PI / 15);
    circle(ink, rose * 0.98);
    circle(ink, rose * 0.25);
    for (const side of [-1, 1])
      for (const [reach, size] of [
        [0.68, 0.16],
        [0.86, 0.09],
      ] as const) {
        ink.save();
        ink.translate(side * x * reach, 0);
        ink.fillStyle = css(mix(palette.accent, palette.stone, 0.2));
        lozenge(ink, size * 0.5, size * 1.5, true);
        lozenge(ink, size * 0.5, size * 1.5);
        circle(ink, 0.012, polar(0, size * 1.75));
        ink.restore();
      }
  },

  feet(shop, look, palette, height) {
    const { mesh, block, THREE, metric, random, pole } = shop;
    const oak = timber(shop, palette);
    // Half the length and depth of the case: 0.76 and 0.432 for this table.
    const [x, z] = [look.width * 0.38, look.depth * 0.36];
    const window = litPicture(shop, (ink, size) => {
      ink.fillStyle = '#0b0a12';
      ink.fillRect(0, 0, size, size);
      const cell = size / 8;
      // Rows are half a cell apart and every other one is shifted by half a cell, so the lozenges
      // interlock. Starting at -1 and running past the far edge fills the borders, where half
      // lozenges would otherwise be missing.
      for (let row = -1; row < 17; row++)
        for (let column = -1; column < 9; column++) {
          ink.save();
          ink.translate((column + (row % 2 ? 0.5 : 0)) * cell, (row * cell) / 2);
          // The light stands on the floor of the table, behind the middle of the glass.
          const glow = 0.55 + 0.45 * Math.sin((Math.max(0, Math.min(16, row)) / 16) * Math.PI);
          // The row is clamped to 0 and 16 for the glow, which is 0.55 at both ends and 1 at row
          // 8.
          ink.fillStyle = css(mix(GLASS[Math.floor(random() * GLASS.length)]!, 0xffe2a0, 0.25), glow);
          // At 0.46 of a cell instead of 0.5, the lozenges leave dark lines of background between
          // them, like lead.
          lozenge(ink, cell * 0.46, cell * 0.46, true);
          ink.restore();
        }
    });
    const panel = (length: number) => {
      const shape = new THREE.Shape();
      const [left, right, top] = [-length / 2, length / 2, height - 0.02];
      shape.moveTo(left, 0).lineTo(right, 0).lineTo(right, top).lineTo(left, top);
      // Bays are about 0.3 wide, with at least two to a panel: a length of 1.52 gives five of
      // 0.304, and 0.864 gives three of 0.288.
      const arches = Math.max(2, Math.round(length / 0.3));
      const bay = length / arches;
      for (let index = 0; index < arches; index++) {
        const middle = left + bay * (index + 0.5);
        // Taking 0.03 off each side leaves a post 0.06 wide between two arches.
        const half = bay / 2 - 0.03;
        const hole = new THREE.Path();
        hole
          .moveTo(middle - half, 0.08)
          .lineTo(middle + half, 0.08)
          .lineTo(middle + half, height * 0.5);
        // Two curves that meet at the middle make the pointed top; a single curve would make it
        // round.
        hole.quadraticCurveTo(middle + half, height * 0.74, middle, height * 0.86);
        hole.quadraticCurveTo(middle - half, height * 0.74, middle - half, height * 0.5);
        shape.holes.push(hole);
      }
      return metric(
        new THREE.ExtrudeGeometry(shape, { depth: 0.035, bevelEnabled: false, curveSegments: 5 }),
      );
    };
    return {
      parts: [
        mesh(block(x * 2.16, 0.06, z * 2.2), oak),
        ...around(4, (angle) => {
          // The panels facing front and back run along the length, the other two along the depth.
          // The test against 0.5 avoids relying on a cosine that is exactly zero.
          const along = Math.abs(Math.cos(angle)) > 0.5;
          return mesh(
            panel(2 * (along ? x : z)),
            oak,
            [Math.sin(angle) * x, 0, Math.cos(angle) * z],
            [0, angle, 0],
          );
        }),
        ...[-1, 1].flatMap((side) =>
          [-1, 1].map((front) =>
            mesh(pole(0.05, height, 0.035, 6), oak, [side * x * 1.01, 0, front * z * 1.02]),
          ),
        ),
        mesh(new THREE.BoxGeometry(x * 1.94, height - 0.04, z * 1.92).translate(0, height / 2, 0), window),
      ],
    };
  },

  pieces(shop, { metal }) {
    const { mesh, turned, pole, ball, paint } = shop;
    const brass = paint(metal, { rough: 0.3, metal: 0.85 });
    const wax = paint(0xfff1d6, { rough: 0.6 });
    const flame = paint(0xffb347, { glow: 2.4 });
    return {
      parts: [0, 1, 2].flatMap((index) => {
        const at = (y: number): Point => [(index - 1) * 0.09, y, index === 1 ? -0.03 : 0.03];
        const rise = index === 1 ? 0.12 : 0.07;
        // The profile runs upwards as pairs of radius and height; the middle candle's stem is 0.05
        // taller than the others.
        const holder = turned([
          [0.036, 0],
          [0.03, 0.012],
          [0.008, 0.03],
          [0.008, rise],
          [0.022, rise + 0.012],
        ]);
        // Each piece starts where the last one ends: the wax stands on the holder at rise + 0.012,
        // ends 0.11 higher, and the flame's centre is 0.02 above that.
        return [
          mesh(holder, brass, at(0)),
          mesh(pole(0.011, 0.11), wax, at(rise + 0.012)),
          mesh(ball(0.009).scale(1, 2, 1), flame, at(rise + 0.142)),
        ];
      }),
    };
  },
};
