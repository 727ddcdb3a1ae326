import { createHash } from 'node:crypto';

/** A few words for drawing, so that the pictures read as shapes rather than as markup. */

export type Drawing = string;

export const rect = (x: number, y: number, w: number, h: number, radius: number, fill: string): Drawing =>
  `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${radius}" fill="${fill}"/>`;

export const circle = (x: number, y: number, radius: number, fill: string): Drawing =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}"/>`;

export const oval = (x: number, y: number, rx: number, ry: number, fill: string, turn = 0): Drawing =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}"${turn ? ` transform="rotate(${turn} ${x} ${y})"` : ''}/>`;

/** A filled shape; with an edge width its corners are softened by a line of the same or another colour. */
export const shape = (d: string, fill: string, edge = 0, edgeColour = fill): Drawing =>
  `<path d="${d}" fill="${fill}"${edge ? ` stroke="${edgeColour}" stroke-width="${edge}" stroke-linejoin="round"` : ''}/>`;

export const line = (d: string, colour: string, width: number, dashes = '', ends = 'round'): Drawing =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="${ends}" stroke-linejoin="round"${dashes ? ` stroke-dasharray="${dashes}"` : ''}/>`;

export const place = (x: number, y: number, scale: number, drawing: Drawing, turn = 0): Drawing =>
  `<g transform="translate(${x} ${y})${turn ? ` rotate(${turn})` : ''}${scale === 1 ? '' : ` scale(${scale})`}">${drawing}</g>`;

/** The drawing and its mirror image about a vertical line. */
export const mirrored = (axis: number, drawing: Drawing): Drawing =>
  `${drawing}<g transform="translate(${2 * axis} 0) scale(-1 1)">${drawing}</g>`;

export const faded = (opacity: number, drawing: Drawing): Drawing => `<g opacity="${opacity}">${drawing}</g>`;

/** Shows of the drawing only what lies inside the outline. Equal outlines share a name, so names never clash. */
export function within(outline: Drawing, drawing: Drawing): Drawing {
  const id = `in-${createHash('sha1').update(outline).digest('hex').slice(0, 8)}`;
  return `<clipPath id="${id}">${outline}</clipPath><g clip-path="url(#${id})">${drawing}</g>`;
}

export const picture = (width: number, height: number, drawing: Drawing): Drawing =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${drawing}</svg>`;

export const times = (count: number, draw: (index: number) => Drawing): Drawing =>
  Array.from({ length: count }, (_, index) => draw(index)).join('');

/** Cells side by side, row after row, each cut at its own edge. */
export const grid = (columns: number, cell: number, drawings: Drawing[]): Drawing =>
  picture(
    columns * cell,
    Math.ceil(drawings.length / columns) * cell,
    drawings
      .map((drawing, index) =>
        place(
          (index % columns) * cell,
          Math.floor(index / columns) * cell,
          1,
          within(rect(0, 0, cell, cell, 0, '#000'), drawing),
        ),
      )
      .join(''),
  );

export const star = (x: number, y: number, radius: number, colour: string, edge = 0): Drawing => {
  const corners = Array.from({ length: 10 }, (_, corner) => {
    const reach = corner % 2 ? radius * 0.53 : radius;
    const angle = (corner * Math.PI) / 5;
    return `${(x + reach * Math.sin(angle)).toFixed(1)} ${(y - reach * Math.cos(angle)).toFixed(1)}`;
  });
  return shape(`M${corners.join(' ')}Z`, colour, edge);
};
