/*
 * Paints materials into a square of canvas, for use as pictures on 3D shapes. The plain ones lay a
 * flat colour and scatter translucent strokes or spots over it; the patterned ones paint another
 * material first and draw boards, tiles or planks on top. They leave the ink's styles changed and
 * may draw past the square, so the caller saves, clips and restores around them. One more or one
 * fewer call to `random` shifts all that is painted after it.
 */
import { css, type Ink } from './canvas';

/** Paints one square metre (or one whole cover) of a material; the picture repeats without a seam. */
export type Surface = (ink: Ink, size: number, colour: number, random: () => number) => void;

const fill = (ink: Ink, size: number, colour: number) => {
  ink.fillStyle = css(colour);
  ink.fillRect(0, 0, size, size);
};

/**
 * Dark and light specks are equally likely, so the overall brightness stays about the same. Specks
 * measure one to three pixels whatever the size, so a larger picture gets a finer grain.
 */
const speckle = (ink: Ink, size: number, count: number, strength: number, random: () => number) => {
  for (let index = 0; index < count; index++) {
    ink.fillStyle = random() < 0.5 ? `rgba(0,0,0,${strength})` : `rgba(255,255,255,${strength})`;
    ink.fillRect(random() * size, random() * size, 1 + random() * 2, 1 + random() * 2);
  }
};

export const wood: Surface = (ink, size, colour, random) => {
  fill(ink, size, colour);
  for (let index = 0; index < 90; index++) {
    const y = random() * size;
    const sway = 2 + random() * 9;
    ink.strokeStyle = random() < 0.7 ? `rgba(20,8,0,${0.05 + random() * 0.13})` : 'rgba(255,230,190,.09)';
    ink.lineWidth = 0.6 + random() * 3.4;
    ink.beginPath();
    ink.moveTo(0, y);
    // The line ends at the height where it began, so it meets itself when the picture repeats
    // sideways.
    ink.bezierCurveTo(size / 3, y - sway, (size * 2) / 3, y + sway, size, y);
    ink.stroke();
  }
  speckle(ink, size, 500, 0.05, random);
};

export const cloth: Surface = (ink, size, colour, random) => {
  fill(ink, size, colour);
  ink.lineWidth = 1;
  for (let at = 0; at < size; at += 4) {
    ink.strokeStyle = `rgba(255,255,255,${0.03 + random() * 0.04})`;
    // Starting two pixels outside keeps the short ends of each outline out of the picture, which
    // leaves only long threads.
    ink.strokeRect(-2, at, size + 4, 2);
    ink.strokeStyle = `rgba(0,0,0,${0.04 + random() * 0.05})`;
    ink.strokeRect(at, -2, 2, size + 4);
  }
  speckle(ink, size, 1800, 0.05, random);
};

export const marble: Surface = (ink, size, colour, random) => {
  fill(ink, size, colour);
  ink.lineCap = 'round';
  for (let index = 0; index < 22; index++) {
    let [x, y] = [random() * size, random() * size];
    const white = index % 3 === 0;
    const width = 0.6 + random() * 2.6;
    for (let step = 0; step < 7; step++) {
      // The uneven offsets make veins drift: each of the two moves in a step averages 0.03 of the
      // size to the right and 0.012 down, so seven steps run about 0.42 across and 0.17 down.
      const [bendX, bendY] = [x + (random() - 0.2) * size * 0.1, y + (random() - 0.4) * size * 0.12];
      ink.strokeStyle = white
        ? `rgba(255,255,255,${0.05 + random() * 0.16})`
        : `rgba(40,36,44,${0.04 + random() * 0.14})`;
      ink.lineWidth = width * (1 - step / 8);
      ink.beginPath();
      ink.moveTo(x, y);
      x = bendX + (random() - 0.2) * size * 0.1;
      y = bendY + (random() - 0.4) * size * 0.12;
      ink.quadraticCurveTo(bendX, bendY, x, y);
      ink.stroke();
    }
  }
  speckle(ink, size, 500, 0.04, random);
};

export const plaster: Surface = (ink, size, colour, random) => {
  fill(ink, size, colour);
  for (let index = 0; index < 60; index++) {
    ink.fillStyle = random() < 0.5 ? 'rgba(0,0,0,.022)' : 'rgba(255,255,255,.03)';
    ink.beginPath();
    // An end angle of 7 is past the full turn of about 6.28, so the ellipse closes.
    ink.ellipse(random() * size, random() * size, 20 + random() * 60, 8 + random() * 26, random() * 3, 0, 7);
    ink.fill();
  }
  speckle(ink, size, 900, 0.03, random);
};

/** Dimples of a hammer, or the pores of leather, for the relief only. */
export const dimples: Surface = (ink, size, _colour, random) => {
  ink.fillStyle = '#888';
  ink.fillRect(0, 0, size, size);
  for (let index = 0; index < 420; index++) {
    const x = random() * size;
    const y = random() * size;
    const radius = size * (0.015 + random() * 0.02);
    const light = ink.createRadialGradient(x, y, 0, x, y, radius);
    light.addColorStop(0, 'rgba(20,20,20,.75)');
    light.addColorStop(1, 'rgba(150,150,150,0)');
    ink.fillStyle = light;
    // Beyond the radius the last, fully transparent colour carries on, so the corners of this
    // square leave no mark.
    ink.fillRect(x - radius, y - radius, radius * 2, radius * 2);
  }
};

/**
 * Makes a painter that lays rows of cells over another surface, with every second row moved by
 * `shift` cell widths. With a shift, the number of rows has to be even, or the bottom row would
 * not interlock with the top one when the picture repeats.
 */
const laid =
  (rows: number, columns: number, shift: number, joint: string, under: Surface): Surface =>
  (ink, size, colour, random) => {
    under(ink, size, colour, random);
    const height = size / rows;
    const width = size / columns;
    for (let row = 0; row < rows; row++) {
      // Column -1 fills the gap at the left of a shifted row: with a shift of 0.5, odd rows start
      // at -0.5 cells instead of leaving the first half cell bare.
      for (let column = -1; column <= columns; column++) {
        const x = (column + (row % 2) * shift) * width;
        ink.fillStyle =
          random() < 0.5 ? `rgba(0,0,0,${random() * 0.16})` : `rgba(255,240,210,${random() * 0.12})`;
        ink.fillRect(x, row * height, width, height);
        ink.strokeStyle = joint;
        ink.lineWidth = size / 170;
        ink.strokeRect(x, row * height, width, height);
      }
    }
  };

export const boards = laid(6, 1, 0.5, 'rgba(20,8,0,.42)', wood);
export const bricks = laid(10, 4, 0.5, 'rgba(255,240,220,.32)', plaster);
export const stones = laid(4, 2, 0.5, 'rgba(20,18,24,.4)', plaster);
export const matting = laid(2, 1, 0, 'rgba(60,70,40,.6)', cloth);
export const plates = laid(2, 2, 0, 'rgba(10,14,28,.45)', plaster);

export const herringbone: Surface = (ink, size, colour, random) => {
  wood(ink, size, colour, random);
  const cell = size / 4;
  for (let column = 0; column < 4; column++) {
    // The planks slant by a whole cell, so the rows start two early: in row -2 the low end still
    // covers the edge from 0 to half a cell.
    for (let row = -2; row < 10; row++) {
      const side = column % 2 ? 1 : -1;
      const y = (row * cell) / 2;
      ink.beginPath();
      ink.moveTo(column * cell, y + (side > 0 ? 0 : cell));
      ink.lineTo((column + 1) * cell, y + (side > 0 ? cell : 0));
      ink.lineTo((column + 1) * cell, y + (side > 0 ? cell : 0) + cell / 2);
      ink.lineTo(column * cell, y + (side > 0 ? 0 : cell) + cell / 2);
      ink.closePath();
      // The same tint every four rows of half a cell keeps the seam invisible.
      ink.fillStyle = (row + 8 + column) % 2 ? 'rgba(0,0,0,.13)' : 'rgba(255,235,200,.08)';
      ink.fill();
      ink.strokeStyle = 'rgba(20,8,0,.4)';
      ink.lineWidth = size / 300;
      ink.stroke();
    }
  }
};

/** Painted tiles: a lozenge and four quarter circles in a lighter glaze. */
export const tiles: Surface = (ink, size, colour, random) => {
  plaster(ink, size, colour, random);
  const cell = size / 4;
  for (let index = 0; index < 16; index++) {
    const x = (index % 4) * cell;
    const y = Math.floor(index / 4) * cell;
    // The clip cuts the circles at the corners down to quarters. It has to be lifted before the
    // outline is drawn, since half of that line's width lies outside the tile.
    ink.save();
    ink.beginPath();
    ink.rect(x, y, cell, cell);
    ink.clip();
    ink.fillStyle = 'rgba(255,246,227,.62)';
    for (const [cx, cy] of [
      [0, 0],
      [1, 0],
      [0, 1],
      [1, 1],
    ] as const) {
      ink.beginPath();
      ink.arc(x + cx * cell, y + cy * cell, cell * 0.27, 0, 7);
      ink.fill();
    }
    ink.beginPath();
    ink.moveTo(x + cell / 2, y + cell * 0.24);
    ink.lineTo(x + cell * 0.76, y + cell / 2);
    ink.lineTo(x + cell / 2, y + cell * 0.76);
    ink.lineTo(x + cell * 0.24, y + cell / 2);
    ink.closePath();
    ink.fill();
    ink.restore();
    ink.strokeStyle = 'rgba(30,24,30,.45)';
    ink.lineWidth = size / 200;
    ink.strokeRect(x, y, cell, cell);
  }
};

export const grass: Surface = (ink, size, colour, random) => {
  fill(ink, size, colour);
  for (let index = 0; index < 2600; index++) {
    const x = random() * size;
    const y = random() * size;
    ink.strokeStyle = random() < 0.5 ? 'rgba(10,30,10,.3)' : 'rgba(200,240,150,.25)';
    ink.lineWidth = 1.4;
    ink.beginPath();
    ink.moveTo(x, y);
    // Blades grow upwards, as y falls towards the top: 4 to 14 pixels tall, leaning at most 4.5 to
    // either side.
    ink.lineTo(x + (random() - 0.5) * 9, y - 4 - random() * 10);
    ink.stroke();
  }
};
