/*
 * Builds a room's furniture out of the primitives and paints a `Site` hands in, along with
 * outlines and strokes for flat cloths. The rug and the game table come back as one object,
 * already placed by `put`; the sofa, bookcase, books, leaves, foliage and flames come back as
 * loose lists of meshes, which need a parent before they can be moved as one. A cloth is painted
 * in metres on a canvas, which `carpet` turns into the texture of a flat sheet. Several builders
 * draw from the shared `site.random`, so the number and order of draws in one decide which values
 * the next one gets.
 */
import type { BufferGeometry, Material, Object3D, Shape } from 'three';
import { createCanvas, css, type Ink } from '../kit/canvas';
import { around, type Point } from '../kit/workshop';
import { STRINGS } from './lamps';
import type { Site } from './look';

/** Puts a piece of furniture where it belongs, seen from above: x, z and a turn. */
export function put<T extends Object3D>(piece: T, x: number, z: number, turn = 0, y = 0, size = 1): T {
  piece.position.set(x, y, z);
  // Just the y angle is replaced, so a tilt the piece already has about x or z stays.
  piece.rotation.y = turn;
  piece.scale.setScalar(size);
  return piece;
}

/** Where a table for four will stand: hosts set it as near to the open front as it fits. */
const tableAt = ({ look }: Site) => look.depth / 2 - 2.06;

export interface Cloth {
  width: number;
  depth?: number;
  /** Seen from above, around its middle; a circle if not said. */
  outline?: Shape;
  /**
   * Canvas width in pixels, 1024 if not said; the canvas height follows from the proportions of
   * the cloth.
   */
  pixels?: number;
  /** Painted in metres around the middle, with y towards the back. */
  paint(ink: Ink): void;
}

/** A rug, or whatever else marks the floor under the table: from above, during a game, it is all one sees of a room. */
export function carpet(
  site: Site,
  name: string,
  { width, depth = width, outline, pixels = 1024, paint }: Cloth,
) {
  const { THREE, own, mesh, part, random, paint: dyed } = site;
  // A long narrow cloth gets a quarter of the height: 4 by 1.5 metres gives 1024 by 256 pixels.
  // Anything deeper gets a square canvas, and the transform below makes up for the difference in
  // scale.
  const tall = depth < width / 2 ? pixels / 4 : pixels;
  const { canvas, ink } = createCanvas(pixels, tall);
  // Lets `paint` work in metres from the middle. On a cloth of 4 by 4 metres one metre is 256
  // pixels, so the point (1, 1) lands on pixel (768, 256). The negative y scale puts the back at
  // the top of the canvas, and it also turns any lettering upside down unless `paint` flips it
  // back.
  ink.setTransform(pixels / width, 0, 0, -tall / depth, pixels / 2, tall / 2);
  paint(ink);
  weave(ink, width, depth, random);
  const map = own(new THREE.CanvasTexture(canvas));
  map.encoding = THREE.sRGBEncoding;
  map.anisotropy = 8;
  // The circle takes its radius from `width` alone, one centimetre short of the edge of the
  // picture.
  const sheet: BufferGeometry = outline
    ? new THREE.ShapeGeometry(outline, 12)
    : new THREE.CircleGeometry(width / 2 - 0.01, 56);
  const { position, uv } = sheet.attributes;
  // `ShapeGeometry` uses raw coordinates as uv, so they are brought into 0 to 1 here: with a width
  // of 4, x -2 becomes 0 and x 2 becomes 1. This has to happen before the sheet is laid down,
  // because afterwards y is about zero everywhere and the picture would shrink to a single row.
  for (let at = 0; at < position!.count; at++)
    uv!.setXY(at, position!.getX(at) / width + 0.5, position!.getY(at) / depth + 0.5);
  const cloth = mesh(sheet.rotateX(-Math.PI / 2), dyed(0xffffff, { map, rough: 1 }));
  cloth.castShadow = false;
  // Lifted 12 millimetres so that it does not flicker against a floor at y 0; `gameTable` uses the
  // same lift and the same spot.
  const rug = put(part(name, cloth), 0, tableAt(site), 0, 0.012);
  rug.userData.underTable = depth / 2;
  return rug;
}

/** Wool is never quite even. */
function weave(ink: Ink, width: number, depth: number, random: () => number) {
  // Drawn after the pattern and under the same transform, so sizes are in metres. The count is
  // fixed, which makes a small rug look denser than a large one, and each tuft takes three random
  // numbers.
  for (let tuft = 0; tuft < 5000; tuft++) {
    ink.fillStyle = tuft % 2 ? 'rgba(0,0,0,.07)' : 'rgba(255,255,255,.05)';
    const [x, y] = [(random() - 0.5) * width, (random() - 0.5) * depth];
    ink.fillRect(x, y, 0.01 + random() * 0.03, 0.012);
  }
}

/**
 * The line is centred on `radius`, so it reaches half of `thick` beyond it. `thick` and `dash` are
 * in the units of the current transform, metres on a carpet; a dash of 0 or none gives a solid
 * line.
 */
export function ring(ink: Ink, colour: number, radius: number, thick: number, dash?: number) {
  ink.strokeStyle = css(colour);
  ink.lineWidth = thick;
  ink.setLineDash(dash ? [dash, dash * 0.8] : []);
  ink.beginPath();
  ink.arc(0, 0, radius, 0, Math.PI * 2);
  ink.stroke();
  // Canvas state outlasts the call, so without this the next plain stroke in the same picture
  // would be dashed too.
  ink.setLineDash([]);
}

export function path(ink: Ink, colour: number, points: [number, number][], thick: number, dash?: number) {
  ink.strokeStyle = css(colour);
  ink.lineWidth = thick;
  ink.setLineDash(dash ? [dash, dash * 0.8] : []);
  ink.beginPath();
  // After `beginPath` the first `lineTo` merely sets the starting point. The line stays open
  // unless the last point repeats the first, as those from `frameOf` do.
  for (const [x, y] of points) ink.lineTo(x, y);
  ink.stroke();
  ink.setLineDash([]);
}

/**
 * The corners of a rectangle around the middle, with the first one repeated so that `path` draws
 * all four sides. For 2 by 1 they run from (-1, -0.5) over (1, -0.5), (1, 0.5) and (-1, 0.5) back
 * to the start.
 */
export const frameOf = (width: number, depth: number): [number, number][] => {
  const [x, y] = [width / 2, depth / 2];
  return [
    [-x, -y],
    [x, -y],
    [x, y],
    [-x, y],
    [-x, -y],
  ];
};

export const THREAD = 0xfff6e3;

/** Cards on the table and four stools: a room shown alone is a room where one plays. */
export function gameTable(site: Site): Object3D {
  const { mesh, pole, turned, timber, palette, dye, part, brick } = site;
  const felt = dye(0x19604c, 0.95);
  const seat = dye(palette.accent, 0.9);
  const paper = dye(0xfff8e8);
  // The heights build on one another: the top starts at 0.7 and is 0.07 thick, the felt lies at
  // 0.772 and is 0.008 thick, and the cards lie at 0.78. Changing one means moving what rests on
  // it.
  const piece = part(
    'Table de jeu',
    mesh(pole(0.84, 0.07, 0.84, 40), timber, [0, 0.7, 0]),
    mesh(pole(0.76, 0.008, 0.76, 40), felt, [0, 0.772, 0]),
    mesh(
      turned(
        [
          [0.42, 0],
          [0.38, 0.04],
          [0.09, 0.16],
          [0.08, 0.5],
          [0.3, 0.7],
        ],
        14,
      ),
      timber,
    ),
    mesh(brick(0.15, 0.05, 0.21), paper, [-0.12, 0.78, 0]),
    mesh(brick(0.15, 0.012, 0.21), paper, [0.13, 0.78, 0.02], [0, 0.2, 0]),
    ...around(
      4,
      (angle) => {
        // A stool's middle is 1.22 from the table's; with a seat radius of 0.25 its near edge is
        // at 0.97, clear of the table's edge at 0.84.
        const at = (y: number): Point => [Math.sin(angle) * 1.22, y, Math.cos(angle) * 1.22];
        return [
          mesh(pole(0.25, 0.11, 0.25, 20), seat, at(0.4)),
          mesh(pole(0.2, 0.4, 0.05, 10), timber, at(0)),
        ];
      },
      Math.PI / 4,
    ).flat(),
  );
  return put(piece, 0, tableAt(site), 0, 0.012);
}

export interface Couch {
  length?: number;
  colour: number;
  /**
   * One colour for each cushion. They go in alternately from the right and the left end, moving
   * 0.4 inwards after each pair: on a sofa of 2 metres at 0.58, -0.58, 0.18 and -0.18. A fifth
   * would already cross the middle.
   */
  cushions?: number[];
  /**
   * Height of the back rest alone, which starts 0.12 above the floor.
   */
  high?: number;
}

/** A seat for two or more, facing +z. */
export function sofa(site: Site, { length = 2, colour, cushions = [], high = 0.78 }: Couch): Object3D[] {
  const { mesh, block, dye, timber, brick } = site;
  const cover = dye(colour, 0.9);
  // About one seat for each 0.85 metres: 2 metres give two, 3 metres give four.
  const seats = Math.round(length / 0.85);
  // What is left for the seats once the arms are taken off. A length of 2 leaves 1.66, so two
  // seats of 0.815 have their middles at -0.415 and 0.415.
  const inside = length - 0.34;
  return [
    mesh(block(length, 0.3, 0.86, 0.04), cover, [0, 0.12, 0]),
    mesh(block(length, high, 0.24, 0.07), cover, [0, 0.12, -0.36]),
    ...[-1, 1].flatMap((side) => [
      mesh(block(0.2, 0.5, 0.88, 0.06), cover, [side * (length / 2 - 0.08), 0.12, 0]),
      ...[-0.34, 0.34].map((z) => mesh(brick(0.07, 0.13, 0.07), timber, [side * (length / 2 - 0.1), 0, z])),
    ]),
    ...Array.from({ length: seats }, (_, index) =>
      mesh(block(inside / seats - 0.015, 0.17, 0.66, 0.05), cover, [
        ((index + 0.5) / seats - 0.5) * inside,
        0.4,
        0.08,
      ]),
    ),
    ...cushions.map((dyed, index) =>
      mesh(
        block(0.42, 0.36, 0.13, 0.05),
        dye(dyed, 0.9),
        [(index % 2 ? -1 : 1) * (length / 2 - 0.42 - Math.floor(index / 2) * 0.4), 0.55, -0.12],
        [-0.28, (index % 2 ? 0.2 : -0.2) * 1, 0],
      ),
    ),
  ];
}

/** A pot of earth, and what grows in it. */
export const pot = ({ mesh, turned, dye }: Site, colour: number, radius = 0.24, height = 0.4) =>
  mesh(
    turned(
      [
        [radius * 0.7, 0],
        [radius * 0.95, height * 0.8],
        [radius * 1.05, height * 0.86],
        [radius * 1.05, height],
        [radius * 0.8, height * 0.96],
        [0.001, height * 0.94],
      ],
      14,
    ),
    dye(colour, 0.8),
  );

/** Long leaves out of one point. */
export function leaves(site: Site, count: number, length: number, colour: number, from: Point): Object3D[] {
  const { mesh, dye, random, THREE } = site;
  // One geometry serves all the leaves. Moving it up by 0.48 of its length after scaling puts the
  // foot near the origin, so a leaf tilts about its foot and not about its middle.
  const leaf = new THREE.SphereGeometry(0.5, 5, 5)
    .scale(length * 0.3, length, length * 0.07)
    .translate(0, length * 0.48, 0);
  // The tilt goes through 0.22, 0.52 and 0.82 radians in turn, which gives upright and spreading
  // leaves in the same plant.
  return around(count, (angle, index) => {
    const made = mesh(
      leaf,
      dye(colour, 0.75),
      [from[0] + Math.sin(angle) * 0.05, from[1] + random() * length * 0.3, from[2] + Math.cos(angle) * 0.05],
      [0.22 + (index % 3) * 0.3, angle, 0],
    );
    // With y first, the leaf is tilted and then turned, so each leans outwards in its own
    // direction. In the default order the tilt would come last and bend them all the same way.
    made.rotation.order = 'YXZ';
    return made;
  });
}

/** Clusters of foliage around some points. */
export function foliage(site: Site, colours: number[], points: Point[], size: number): Object3D[] {
  const { mesh, THREE, dye, random } = site;
  const clump = new THREE.IcosahedronGeometry(1, 2);
  return points.map((at, index) => {
    // Between 0.75 and 1.25 times `size`.
    const radius = size * (0.75 + random() * 0.5);
    const made = mesh(clump, dye(colours[index % colours.length]!, 0.95), at, [
      random() * 3,
      random() * 3,
      0,
    ]);
    // Size goes on the mesh because the clumps share one geometry of radius 1.
    made.scale.set(radius, radius * 0.85, radius);
    return made;
  });
}

export const flames = ({ mesh, random, pole }: Site, ember: Material, width: number, [x, y, z]: Point) =>
  Array.from({ length: 7 }, (_, index) => {
    // Tallest in the middle: the fourth flame reaches 0.37 to 0.52, the outermost two about 0.21
    // to 0.25.
    const tall = 0.16 + (1 - Math.abs(index - 3) / 4) * 0.3 * (0.7 + random() * 0.5);
    return mesh(pole(0.07, tall, 0.005, 6), ember, [
      x + (index / 6 - 0.5) * width,
      y,
      z + (random() - 0.5) * 0.12,
    ]);
  });

/** Book after book along a board, standing on y 0 with their backs towards +z. */
export function books(site: Site, colours: number[], length: number, tall: number): Object3D[] {
  const { mesh, brick, dye, random } = site;
  const made: Object3D[] = [];
  // A book is 0.045 to 0.105 thick and just has to begin before the limit, so the last may end up
  // to 0.055 past `length / 2`. `bookcase` passes its width less 0.14, which keeps that overhang
  // within its side boards.
  for (let x = -length / 2 + 0.03; x < length / 2 - 0.05; ) {
    const thick = 0.045 + random() * 0.06;
    // About one place in ten stays empty; `x` moves on all the same, which leaves a gap in the
    // row.
    if (random() < 0.9) {
      const height = tall * (0.68 + random() * 0.32);
      const cover = dye(colours[Math.floor(random() * colours.length)]!, 0.75);
      made.push(mesh(brick(thick - 0.006, height, 0.2), cover, [x + thick / 2, 0, 0]));
    }
    x += thick;
  }
  return made;
}

export interface Bookcase {
  width: number;
  height: number;
  rows: number;
  colours: number[];
}

/** Stands on the floor with its back at z 0. */
export function bookcase(site: Site, { width, height, rows, colours }: Bookcase): Object3D[] {
  const { mesh, brick, timber, THREE } = site;
  // A height of 2 with four rows gives 0.475. The books, at most 0.86 of that, then reach 0.41
  // into a clear space of 0.425; they fit as long as a step is at least about 0.36.
  const step = (height - 0.1) / rows;
  return [
    mesh(brick(width, height, 0.04), timber, [0, 0, 0.02]),
    ...[-1, 1].map((side) => mesh(brick(0.06, height, 0.32), timber, [side * (width / 2 - 0.03), 0, 0.16])),
    ...Array.from({ length: rows + 1 }, (_, row) =>
      mesh(brick(width, 0.05, 0.32), timber, [0, row * step + 0.02, 0.16]),
    ),
    ...Array.from({ length: rows }, (_, row) => {
      const shelf = books(site, colours, width - 0.14, step * 0.86);
      // 0.07 is the upper face of a board: it starts at 0.02 and is 0.05 thick.
      const up = new THREE.Matrix4().makeTranslation(0, row * step + 0.07, 0.19);
      // Premultiplies and writes the result back to the book's position, so no group is needed for
      // each shelf.
      for (const book of shelf) book.applyMatrix4(up);
      return shelf;
    }).flat(),
  ];
}

/** Part of a ring seen from above, between two angles counted from the front. */
export function arc({ THREE }: Site, inner: number, outer: number, from: number, to: number): Shape {
  const shape = new THREE.Shape();
  // Nine pieces to a radian, rounded up: a quarter turn has 15. `to` must be greater than `from`,
  // or there are no steps to divide by.
  const steps = Math.ceil((to - from) * 9);
  const line = (radius: number) =>
    Array.from({ length: steps + 1 }, (_, index) => {
      const angle = from + ((to - from) * index) / steps;
      // A slab lies down with its y towards the back.
      return new THREE.Vector2(Math.sin(angle) * radius, -Math.cos(angle) * radius);
    });
  // Out along the inner edge and back along the outer one, so that the outline does not cross
  // itself.
  return shape.setFromPoints([...line(inner), ...line(outer).reverse()]);
}

/** A cloth that hangs in folds from y 0 downwards, drawn together towards `waist` of its width. */
export function drape(site: Site, width: number, height: number, colour: number, waist = 1): Object3D {
  const { THREE, mesh, dye } = site;
  // One fold to 0.16 metres, two at the least: 1.6 metres hang in ten. Four segments to a fold are
  // just enough to catch each crest and trough of the sine below.
  const folds = Math.max(2, Math.round(width / 0.16));
  const cloth = new THREE.PlaneGeometry(1, 1, folds * 4, waist < 1 ? 6 : 1);
  const { position } = cloth.attributes;
  for (let at = 0; at < position!.count; at++) {
    const across = position!.getX(at);
    const down = 0.5 - position!.getY(at);
    // Narrowest at 62 per cent of the way down. With a `waist` of 0.5 the cloth has nearly its
    // full width at the top, half of it there and about 0.96 at the hem; with 1 the term vanishes,
    // so a single row of segments will do.
    const gathered = 1 - (1 - waist) * Math.exp(-(((down - 0.62) / 0.24) ** 2));
    position!.setXYZ(
      at,
      across * width * gathered,
      -down * height,
      Math.sin(across * folds * Math.PI * 2) * 0.035,
    );
  }
  // The plane's own normals all point one way and would light the folds as if they were flat.
  cloth.computeVertexNormals();
  const made = mesh(cloth, dye(colour, 0.9));
  made.castShadow = false;
  return made;
}

/** The four families of the cards, about one metre high around their middle. */
export function suit({ THREE }: Site, family: 'heart' | 'spade' | 'diamond' | 'club', size = 1): Shape {
  const shape = new THREE.Shape();
  const to = (x: number, y: number): [number, number] => [x * size, y * size];
  // With `up` at 1 the point is at the bottom; -1 mirrors the curve top to bottom.
  const heart = (up: number) =>
    shape
      .moveTo(...to(0, -0.5 * up))
      .bezierCurveTo(...to(-0.75, 0.05 * up), ...to(-0.5, 0.6 * up), ...to(0, 0.25 * up))
      .bezierCurveTo(...to(0.5, 0.6 * up), ...to(0.75, 0.05 * up), ...to(0, -0.5 * up));
  if (family === 'heart') heart(1);
  else if (family === 'spade') {
    // The spade is the heart upside down, without a stem.
    heart(-1);
  } else if (family === 'diamond') {
    shape
      .moveTo(...to(0, -0.55))
      .lineTo(...to(0.38, 0))
      .lineTo(...to(0, 0.55))
      .lineTo(...to(-0.38, 0));
  } else {
    // Three leaves of nine steps each, so the tips at 0, 120 and 240 degrees fall exactly on a
    // step. The reach goes from 0.3 between leaves to 0.49 at a tip.
    const steps = 27;
    for (let index = 0; index <= steps; index++) {
      const angle = (index / steps) * Math.PI * 2;
      const reach = 0.3 + 0.19 * Math.abs(Math.cos(angle * 1.5));
      shape.lineTo(...to(Math.sin(angle) * reach, Math.cos(angle) * reach));
    }
  }
  return shape;
}

/** The same thing side by side, around the middle. */
export const inLine = <T>(count: number, step: number, make: (x: number, index: number) => T): T[] =>
  Array.from({ length: count }, (_, index) => make((index - (count - 1) / 2) * step, index));

/** Where there are no walls, the strings of lights hang between posts. */
export function lightPosts({ walls, mesh, brick, look }: Site, paint: Material) {
  // The side walls' own x axes run in opposite directions, so the sign brings both posts of a
  // string to the same depth. In a room 6 deep, the row at 0.34 gives 1.96 on the right and -1.96
  // on the left. The posts are added to the walls directly, and nothing is returned.
  for (const [wall, way] of [
    [walls.left, -1],
    [walls.right, 1],
  ] as const)
    wall.add(
      ...STRINGS.map((row) =>
        mesh(brick(0.06, look.height - 0.14, 0.06), paint, [way * (row * look.depth - 0.08), 0, 0.12]),
      ),
    );
}
