/*
 * Puts up the inside of a room, mostly from plain boxes: walls, bookcases, parquet, rug, roof bars
 * and ribbons of light in the sky. The functions take materials from the shared site and hang
 * their meshes on its root or on wall and ceiling groups, which can be hidden according to where
 * the camera is. Bookcases and parquet also draw from the site's one random sequence, so a change
 * in the order or number of draws alters whatever is built afterwards.
 */
import {
  BoxGeometry,
  CatmullRomCurve3,
  Color,
  DoubleSide,
  InstancedMesh,
  Matrix4,
  type Texture,
  TorusGeometry,
  TubeGeometry,
  Vector3,
} from 'three';
import type { Site } from './site';

/** Half the length of the walls: the room reaches this far from the table. */
const HALF = 7;

/** Joinery along 14 metres; on its room side, +z, it is panelled or glazed. */
export function raiseWall(site: Site, x: number, z: number, turn: number, isGlazed: boolean): void {
  const { box, finishes } = site;
  const { walnut, brass, plaster, glass } = finishes;
  const wall = site.wall(x, z, turn);
  if (isGlazed) {
    box(wall, walnut, [14, 0.48, 0.25], [0, 0.24, 0]);
    box(wall, walnut, [14, 0.18, 0.3], [0, 4.7, 0]);
    // Posts stand 2.16 apart and a pane is 2.05 wide, set half a step further on, which leaves
    // 0.11 for a post of 0.09. Panes are transparent, so finish keeps each one as a mesh of its
    // own.
    for (let bay = 0; bay < 7; bay++) {
      const at = -6.5 + 2.16 * bay;
      box(wall, brass, [0.09, 4.3, 0.18], [at, 2.55, 0.04]);
      box(wall, glass, [2.05, 4.05, 0.025], [at + 1.08, 2.57, 0]);
    }
  } else {
    box(wall, plaster, [14, 4.8, 0.18], [0, 2.4, 0]);
    // The panelling reaches 0.17 towards the room and the plaster only 0.09, so it covers the
    // plaster without two faces in one plane.
    box(wall, walnut, [14, 1.28, 0.22], [0, 0.64, 0.06]);
    for (let panel = 0; panel < 9; panel++) {
      const at = -6 + 1.5 * panel;
      box(wall, walnut, [0.07, 1.1, 0.12], [at, 0.72, 0.21]);
      for (const y of [0.24, 1.16]) box(wall, brass, [1.32, 0.035, 0.06], [at + 0.75, y, 0.21]);
    }
  }
  box(wall, walnut, [14, 0.12, 0.31], [0, 0.09, 0.11]);
  box(wall, walnut, [14, 0.08, 0.28], [0, 1.31, 0.12]);
  box(wall, brass, [14, 0.02, 0.31], [0, 1.39, 0.12]);
  box(wall, walnut, [14, 0.15, 0.32], [0, 4.56, 0.08]);
  box(wall, brass, [14, 0.025, 0.35], [0, 4.45, 0.1]);
}

const LEATHERS = [0x1b362e, 0x4d3329, 0x9b7640, 0x253f47, 0x634738];

export function placeBookcase(site: Site, x: number, z: number, turn: number): void {
  const { box, finishes, random } = site;
  const { walnut, brass, cabinetLight } = finishes;
  // Registered as a wall of its own, a bookcase is hidden by its own direction from the table,
  // apart from the wall behind it.
  const shelves = site.wall(x, z, turn);
  box(shelves, walnut, [3.8, 4.3, 0.16], [0, 2.15, -0.2]);
  box(shelves, walnut, [3.8, 0.75, 0.58], [0, 0.375, 0.04]);
  for (const side of [-1.92, 1.92]) {
    box(shelves, walnut, [0.18, 4.4, 0.62], [side, 2.2, 0]);
    box(shelves, brass, [0.025, 4.18, 0.04], [side, 2.2, 0.34]);
  }
  const leathers = LEATHERS.map((colour) => site.paint(colour, { roughness: 0.62 }));
  for (let shelf = 0; shelf < 4; shelf++) {
    const y = 0.8 + 0.87 * shelf;
    box(shelves, walnut, [3.8, 0.085, 0.65], [0, y, 0.03]);
    box(shelves, cabinetLight, [3.65, 0.018, 0.035], [0, y + 0.07, -0.05]);
    for (let book = 0; book < 10; book++) {
      // Every fifth place stays free for an ornament or a breath.
      if ((shelf + book) % 5 === 0) continue;
      const at = -1.65 + 0.35 * book;
      // A skipped place draws no numbers; each book draws three, in the order height, width, tilt.
      // Its foot is at y + 0.07 whatever its height, and even the tallest, 0.6, ends below the
      // next board, 0.87 higher up.
      const height = 0.34 + 0.26 * random();
      const width = 0.1 + 0.075 * random();
      const cover = box(
        shelves,
        leathers[(book + shelf) % 5]!,
        [width, height, 0.28],
        [at, y + 0.07 + height / 2, 0.08],
      );
      cover.rotation.z = (random() - 0.5) * 0.12;
      for (const band of [0.13, height - 0.06])
        box(shelves, brass, [width * 0.87, 0.009, 0.01], [at, y + 0.07 + band, 0.226]);
    }
    placeOrnament(site, shelves, shelf % 2 === 1, y);
  }
  box(shelves, walnut, [4.05, 0.16, 0.75], [0, 4.35, 0.03]);
}

/** A globe in a ring, of brass or of green stone. */
function placeOrnament(
  { add, ball, pole, finishes: { brass, plaster } }: Site,
  shelves: Site['root'],
  isBrass: boolean,
  y: number,
): void {
  const x = isBrass ? 1.45 : -1.12;
  pole(shelves, brass, [0.15, 0.2, 0.08], [x, y + 0.1, 0.1]);
  ball(shelves, isBrass ? brass : plaster, 0.18, [x, y + 0.3, 0.1]);
  add(shelves, new TorusGeometry(0.24, 0.012, 6, 28), brass, [x, y + 0.31, 0.1]).rotation.y = 0.7;
}

/** Short side of a board; it is four times as long. */
const BOARD = 0.3;
const JOINT = 0.004;
const FLOOR_EDGE = 14;

/** Herringbone: pairs of boards at right angles cover the floor without a gap. */
export function layParquet(site: Site, map: Texture | null): void {
  const { root, box, paint, random } = site;
  box(root, paint(0x35261e), [32, 0.13, 32], [0, -0.09, 0]);
  const places: Matrix4[] = [];
  // In units of BOARD, a step moves a pair by (1, -1) and a row by (4, 4): a cell of area 8, just
  // what two boards of 1 by 4 fill. At row 0, step 0, one board covers x 0 to 4 and z 0 to 1, the
  // other x 4 to 5 and z 0 to 4. The ranges overshoot the floor on purpose; centres beyond
  // FLOOR_EDGE are dropped.
  for (let row = -13; row <= 13; row++)
    for (let step = -49; step <= 49; step++)
      for (const [x, z, turn] of [
        [4 * row + step + 2, 4 * row - step + 0.5, Math.PI / 2],
        [4 * row + step + 4.5, 4 * row - step + 2, 0],
      ] as const)
        if (Math.max(Math.abs(x), Math.abs(z)) * BOARD <= FLOOR_EDGE)
          places.push(new Matrix4().makeRotationY(turn).setPosition(x * BOARD, -0.008, z * BOARD));

  const board = new BoxGeometry(BOARD - JOINT, 0.025, 4 * BOARD - JOINT);
  const wood = paint(0xa58a71, { map, roughness: 0.56, metalness: 0.02 });
  const boards = new InstancedMesh(board, wood, places.length);
  places.forEach((place, index) => {
    boards.setMatrixAt(index, place);
    boards.setColorAt(index, new Color().setScalar(0.7 + 0.3 * random()));
  });
  boards.receiveShadow = true;
  // The boards reach the root without add, so their geometry must be registered here, or finish
  // would not dispose of it.
  site.keep(board);
  root.add(boards);
}

export function layRug({ root, box, paint }: Site, map: Texture | null): void {
  box(root, paint(0xd7d1ad, { map, roughness: 1 }), [7.9, 0.025, 5.3], [0, 0.018, 0]);
  const border = paint(0xbaa06a, { roughness: 1 });
  for (const side of [-1, 1]) {
    box(root, border, [7.9, 0.008, 0.09], [0, 0.034, side * 2.62]);
    box(root, border, [0.09, 0.008, 5.3], [side * 3.91, 0.034, 0]);
  }
}

export function raiseGlassRoof({ ceiling, box, finishes: { brass } }: Site): void {
  const roof = ceiling();
  for (let beam = 0; beam < 7; beam++) {
    const x = -6.8 + 2.25 * beam;
    // A beam rolls about its own length, more the further out it lies: -0.17 radians at x = -6.8.
    box(roof, brass, [0.1, 0.12, 14], [x, 5.1, 0]).rotation.z = 0.025 * x;
  }
  for (const z of [-HALF, 0, HALF]) box(roof, brass, [14, 0.12, 0.1], [0, 5.1, z]);
}

/** Three bands of northern light. */
export function lightAurora({ root, add, paint }: Site): void {
  const glow = paint(0x65bfa3, {
    emissive: 0x338e7b,
    emissiveIntensity: 0.75,
    transparent: true,
    opacity: 0.65,
    side: DoubleSide,
    depthWrite: false,
  });
  for (let band = 0; band < 3; band++) {
    const way = Array.from(
      { length: 24 },
      (_, step) =>
        new Vector3(-18 + 1.6 * step, 9 + 2 * Math.sin(0.4 * step + band) + 0.8 * band, -18 - 3 * band),
    );
    // The points of the curve are already in the root's coordinates, hence the position of zero.
    const ribbon = add(root, new TubeGeometry(new CatmullRomCurve3(way), 40, 0.45, 5), glow, [0, 0, 0]);
    // add makes its meshes cast shadows, which light in the sky must not do.
    ribbon.castShadow = false;
  }
}
