/*
 * Paints surfaces on a canvas and makes the materials of a room from them or from loaded files. A
 * painter fills a square from a colour number and a source of random numbers; texture picks the
 * painter and turns its work into a three.js texture, and materialsFrom returns the function that
 * hands out materials. That function keeps its textures by kind and colour for as long as it
 * lives. Random numbers are seeded by the colour, so a colour paints the same picture again, and
 * one more call to random() in a painter changes whatever is drawn after it.
 */
import * as THREE from 'three';
import { seeded } from '../../../objects/kit/canvas';
import { bricks, cloth, plaster, type Surface, wood } from '../../../objects/kit/surfaces';
import { drawn, picture } from '../../tables/materials/sheet';
import type { Resources } from './assets';

/** Ropes of jute laid side by side, each twisted the other way than its neighbour. */
const jute: Surface = (ink, size, colour, random) => {
  // Leading zeros must stay: 0x00ff10 would otherwise become '#ff10', another colour.
  ink.fillStyle = `#${colour.toString(16).padStart(6, '0')}`;
  ink.fillRect(0, 0, size, size);
  const rope = size / 24;
  ink.lineWidth = rope / 5;
  for (let row = 0; row < 24; row++) {
    const lean = row % 2 ? rope * 0.7 : -rope * 0.7;
    // Starts one rope early and ends about one late: strokes lean by 0.7 of a rope, and the edges
    // would otherwise stay bare in places.
    for (let x = -rope; x < size + rope; x += rope / 3) {
      ink.strokeStyle = random() < 0.5 ? 'rgba(50,34,14,.2)' : 'rgba(255,238,196,.22)';
      ink.beginPath();
      ink.moveTo(x, row * rope + 1);
      ink.lineTo(x + lean, (row + 1) * rope - 1);
      ink.stroke();
    }
    ink.fillStyle = 'rgba(40,26,10,.32)';
    ink.fillRect(0, row * rope - 1, size, 2);
  }
};

/** Wallpaper: lozenges of fine gold lines, a flower of four petals in each, on its own colour. */
const paper: Surface = (ink, size, colour, random) => {
  ink.fillStyle = `#${colour.toString(16).padStart(6, '0')}`;
  ink.fillRect(0, 0, size, size);
  const cell = size / 3;
  // Centres lie on the edges as well, with odd rows half a cell across, so a lozenge cut off at
  // one edge carries on at the opposite one. Neighbouring lozenges share their sides: a gold line
  // is drawn twice and comes out denser than its alpha says.
  for (let row = 0; row <= 6; row++)
    for (let column = 0; column <= 3; column++) {
      ink.save();
      ink.translate((column + (row % 2) / 2) * cell, (row * cell) / 2);
      ink.strokeStyle = 'rgba(222,190,112,.34)';
      ink.lineWidth = size / 200;
      ink.beginPath();
      for (const [x, y] of [
        [0, -0.5],
        [0.5, 0],
        [0, 0.5],
        [-0.5, 0],
      ] as const)
        ink.lineTo(x * cell, y * cell);
      ink.closePath();
      ink.stroke();
      ink.fillStyle = 'rgba(222,190,112,.42)';
      for (let petal = 0; petal < 4; petal++) {
        ink.rotate(Math.PI / 2);
        ink.beginPath();
        // A sweep beyond a full turn draws the whole ellipse, so 7 does for 2π.
        ink.ellipse(0, -cell * 0.11, cell * 0.045, cell * 0.095, 0, 0, 7);
        ink.fill();
      }
      ink.restore();
    }
  for (let fibre = 0; fibre < 900; fibre++) {
    ink.fillStyle = random() < 0.5 ? 'rgba(0,0,0,.05)' : 'rgba(255,255,255,.04)';
    ink.fillRect(random() * size, random() * size, 1, 3 + random() * 5);
  }
};

/** Lime, laid on with a broad brush. */
const limewash: Surface = (ink, size, colour, random) => {
  ink.fillStyle = `#${colour.toString(16).padStart(6, '0')}`;
  ink.fillRect(0, 0, size, size);
  for (let stroke = 0; stroke < 260; stroke++) {
    const [x, y, length] = [random() * size, random() * size, size * (0.1 + random() * 0.16)];
    ink.strokeStyle = random() < 0.6 ? 'rgba(255,252,240,.06)' : 'rgba(120,104,80,.018)';
    ink.lineWidth = 10 + random() * 22;
    // A stroke that leaves the picture comes back on its other side.
    for (const [right, down] of [
      [0, 0],
      [size, 0],
      [-size, 0],
      [0, size],
      [0, -size],
    ] as const) {
      ink.beginPath();
      ink.moveTo(x + right, y + down);
      ink.lineTo(x + right + length * (random() - 0.5), y + down + length);
      ink.stroke();
    }
  }
};

/** One whole knotted carpet: a border between two bands, and a field of medallions around a large one. */
const heritage: Surface = (ink, size, colour, random) => {
  const [wool, ivory, red, blue] = [
    `#${colour.toString(16).padStart(6, '0')}`,
    '#d9c9a3',
    '#7c3b2c',
    '#2f4356',
  ];
  const unit = size / 100;
  // The carpet is four units wide to three deep, its picture square.
  const [wide, deep] = [0.87 * unit, 1.15 * unit];
  // Paints a full rectangle, so frames must go from the outside in: the next one leaves only a
  // band of the last, like the red between insets 2.6 and 11.
  const frame = (inset: number, fill: string) => {
    ink.fillStyle = fill;
    ink.fillRect(inset * wide, inset * deep, size - 2 * inset * wide, size - 2 * inset * deep);
  };
  const star = (x: number, y: number, radius: number, fill: string, points = 8, depth = 0.62) => {
    ink.fillStyle = fill;
    ink.beginPath();
    // Corners alternate between radius and radius × depth, two to a point. The factors wide and
    // deep undo the stretching of the square picture, 0.87 / 1.15 being close to 3 / 4.
    for (let at = 0; at < points * 2; at++) {
      const reach = at % 2 ? radius * depth : radius;
      const angle = (at / points) * Math.PI;
      ink.lineTo(x + Math.cos(angle) * reach * wide, y + Math.sin(angle) * reach * deep);
    }
    ink.fill();
  };
  frame(0, blue);
  frame(1.6, ivory);
  frame(2.6, red);
  frame(11, ivory);
  frame(12, blue);
  frame(13.4, wool);

  const flower = (x: number, y: number) => {
    star(x, y, 3, ivory, 6);
    star(x, y, 1.9, blue, 6);
    star(x, y, 0.9, ivory, 4);
  };
  for (let at = 0; at < 13; at++) {
    const along = 6.8 + (86.4 * at) / 12;
    // The flowers run along the middle of the red band, (2.6 + 11) / 2 = 6.8 in. In units of the
    // picture that is 6.8 × 1.15 = 7.82 from the top or bottom and 6.8 × 0.87 = 5.9 from the
    // sides.
    for (const edge of [6.8, 100 - 6.8 * 1.15])
      flower(along * unit, (edge === 6.8 ? 6.8 * 1.15 : edge) * unit);
    if (at && at < 12) for (const edge of [5.9, 94.1]) flower(edge * unit, along * unit);
  }
  for (let row = 0; row < 7; row++)
    for (let column = 0; column < 9; column++) {
      const [x, y] = [(18 + column * 8) * unit, (21 + row * 9.67) * unit];
      // Leaves room for the medallion painted afterwards: row 3 of column 4 falls on the centre
      // and is skipped, while row 0 of that column is 0.29 away and stays.
      if (Math.hypot(x / size - 0.5, (y / size - 0.5) * 1.1) < 0.24) continue;
      star(x, y, 2.5, (row + column) % 2 ? red : blue, 4, 0.45);
      star(x, y, 1, ivory, 4);
    }
  for (const [radius, fill] of [
    [24, ivory],
    [22.6, red],
    [17, ivory],
    [16, blue],
    [10, wool],
    [6, ivory],
    [4.6, red],
  ] as const)
    star(size / 2, size / 2, radius, fill, 16, 0.86);

  // Knots: wool is never dyed quite evenly, and the light catches each row.
  for (let y = 0; y < size; y += 3) {
    ink.fillStyle = `rgba(${random() < 0.5 ? '20,10,4' : '255,240,214'},${0.03 + random() * 0.07})`;
    ink.fillRect(0, y, size, 2);
  }
  for (let knot = 0; knot < 16_000; knot++) {
    ink.fillStyle = random() < 0.5 ? 'rgba(20,10,4,.13)' : 'rgba(255,240,214,.11)';
    ink.fillRect(random() * size, random() * size, 2, 3);
  }
};

const PAINTED = { cloth, wood, plaster, jute, heritage, paper, limewash, bricks };
type Painted = keyof typeof PAINTED;
export type MaterialKind = Painted | 'carpet' | 'floor';

/** A painted surface that repeats; colour and relief in one. */
export function texture(kind: Painted, colour: string): THREE.Texture {
  const size = kind === 'heritage' ? 768 : 512;
  // The colour must be '#' and six hex digits: '#fff' would be read as 0xfff and painted as
  // #000fff. The number serves as the seed too.
  const dye = Number.parseInt(colour.slice(1), 16);
  const painted = picture(
    drawn(size, size, (ink) => PAINTED[kind](ink, size, dye, seeded(dye))),
    [1, 1],
  );
  // Without this, three.js would take the canvas pixels for linear light and show them too pale.
  painted.encoding = THREE.sRGBEncoding;
  return painted;
}

export type PaintRoom = (colour: string, kind?: MaterialKind) => THREE.MeshPhysicalMaterial;

/**
 * What everything in a furnished room is made of. Every call makes a new material, which goes with the room; cloth and
 * wood of one colour share their picture.
 */
export const materialsFrom = ({ materials }: Resources): PaintRoom => {
  const painted = new Map<string, THREE.Texture>();
  const pictureOf = (kind: Painted, colour: string) => {
    const key = kind + colour;
    if (!painted.has(key)) painted.set(key, texture(kind, colour));
    return painted.get(key)!;
  };
  return (colour, kind = 'cloth') => {
    const relief = (strength: number) => new THREE.Vector2(strength, strength);
    if (kind === 'carpet' || kind === 'floor') {
      // Where the maps are not there, null leaves the plain colour; where there is a picture, the
      // colour is multiplied onto it.
      const maps = materials[kind];
      return new THREE.MeshPhysicalMaterial({
        // Bare boards get the whole sun.
        color: new THREE.Color(colour).multiplyScalar(kind === 'floor' ? 0.86 : 1),
        map: maps?.diffuse ?? null,
        normalMap: maps?.normal ?? null,
        roughnessMap: maps?.arm ?? null,
        normalScale: relief(0.4),
        roughness: 1,
        clearcoat: 0,
        envMapIntensity: 0.55,
        side: THREE.DoubleSide,
      });
    }
    const map = pictureOf(kind, colour);
    if (kind === 'cloth')
      return new THREE.MeshPhysicalMaterial({
        map,
        normalMap: materials.fabric?.normal ?? null,
        normalScale: relief(0.28),
        roughness: 0.97,
        envMapIntensity: 0.5,
        side: THREE.DoubleSide,
      });
    const isWood = kind === 'wood';
    // No colour is given, as the picture already holds it and a second one would tint it again.
    return new THREE.MeshPhysicalMaterial({
      map,
      bumpMap: map,
      bumpScale: isWood ? 0.0015 : 0.0035,
      roughness: isWood ? 0.68 : 0.98,
      clearcoat: isWood ? 0.06 : 0,
      clearcoatRoughness: 0.65,
      envMapIntensity: 0.08,
      side: THREE.DoubleSide,
    });
  };
};
