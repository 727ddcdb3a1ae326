/*
 * Merges the surfaces of one figure into a single surface with a single finish. Each surface gets
 * a cell of a 16 by 16 picture by its index, and its texture coordinates all point at the middle
 * of that cell. The colour and gloss pictures share this layout, so one set of coordinates reads
 * both.
 */
import UPNG from 'upng-js';
import type { Finish } from '../natural/gltf';
import type { Pictures } from './glb';
import type { Surface } from './surface';

/** Each colour fills a square of so many points, so that its neighbours never bleed into it. */
const CELL = 4;
const COLUMNS = 4;

/**
 * Turns a linear share from 0 to 1 into an sRGB byte: 0.5 becomes 188.
 */
const screen = (share: number) =>
  Math.round(255 * (share <= 0.0031308 ? share * 12.92 : 1.055 * share ** (1 / 2.4) - 0.055));

/** Joins all surfaces of a figure; its colours move into a small picture. A figure is one thing to draw then. */
export function inOnePiece(surfaces: Surface[], finishes: Record<string, Finish>) {
  const side = CELL * COLUMNS;
  // Surfaces are counted here, not different finishes: two surfaces with the same finish take two
  // of the sixteen cells.
  if (surfaces.length > COLUMNS ** 2) throw new Error('More colours than the picture holds');
  const colours = new Uint8Array(side * side * 4).fill(255);
  const gloss = new Uint8Array(side * side * 4).fill(255);
  let points = 0;
  const joined: Surface[] = surfaces.map((surface, cell) => {
    const { colour, roughness, metalness = 0 } = finishes[surface.finish]!;
    const [column, row] = [cell % COLUMNS, Math.floor(cell / COLUMNS)];
    for (let at = 0; at < CELL ** 2; at++) {
      // Cell 5 lies in column 1 of row 1, so its first texel is 4 * 16 + 4 = 68.
      const texel = (row * CELL + Math.floor(at / CELL)) * side + column * CELL + (at % CELL);
      colours.set(colour.map(screen), texel * 4);
      // Roughness goes into green and metalness into blue, as glTF expects, and both stay linear.
      // Three values are written, so alpha keeps its 255.
      gloss.set([0, roughness * 255, metalness * 255], texel * 4);
    }
    const middle = [(column + 0.5) / COLUMNS, (row + 0.5) / COLUMNS];
    // Corners count points within their own surface: after a surface of 100 points, corner 3 of
    // the next one becomes 103.
    const first = points;
    points += surface.shades.length;
    return {
      ...surface,
      uvs: surface.uvs.map((_, part) => middle[part % 2]!),
      corners: surface.corners.map((corner) => corner + first),
    };
  });
  const all = (name: 'points' | 'normals' | 'uvs' | 'shades') =>
    Float32Array.from(joined.flatMap((surface) => Array.from(surface[name])));
  const whole: Surface = {
    finish: 'figure',
    points: all('points'),
    normals: all('normals'),
    uvs: all('uvs'),
    shades: all('shades'),
    corners: Uint32Array.from(joined.flatMap(({ corners }) => Array.from(corners))),
  };
  const png = (pixels: Uint8Array) => Buffer.from(UPNG.encode([pixels.buffer as ArrayBuffer], side, side, 0));
  const pictures: Pictures = { 'colours.png': png(colours), 'gloss.png': png(gloss) };
  const figure: Finish = {
    colour: [1, 1, 1],
    roughness: 1,
    metalness: 1,
    picture: 'colours.png',
    gloss: 'gloss.png',
  };
  return { surfaces: [whole], finishes: { figure }, pictures };
}
