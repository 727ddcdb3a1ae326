import type { Material, Mesh, Object3D, Path, Shape } from 'three';
import type { Palette } from '../kit/model';
import {
  boards,
  bricks,
  cloth,
  grass,
  herringbone,
  marble,
  matting,
  plaster,
  plates,
  type Surface,
  stones,
  tiles,
  wood,
} from '../kit/surfaces';
import { keepWhole } from '../kit/weld';
import { around, type Finish, type Point, type Workshop } from '../kit/workshop';
import type { RoomLook } from './models';

const FLOORS: Record<RoomLook['floor'], Finish & { surface: Surface; from: keyof Palette }> = {
  boards: { surface: boards, rough: 0.65, from: 'wood' },
  herringbone: { surface: herringbone, rough: 0.62, from: 'wood' },
  marble: { surface: marble, rough: 0.5, from: 'stone' },
  tiles: { surface: tiles, rough: 0.6, from: 'accent' },
  grass: { surface: grass, rough: 1, from: 'stone' },
  matting: { surface: matting, rough: 0.95, from: 'metal' },
  concrete: { surface: plaster, rough: 0.6, from: 'stone' },
  metal: { surface: plates, rough: 0.5, from: 'stone' },
};

const WALLS: Record<RoomLook['walls'], Finish & { surface: Surface }> = {
  plaster: { surface: plaster, rough: 0.95 },
  panels: { surface: plaster, rough: 0.8 },
  stone: { surface: stones, rough: 0.95 },
  brick: { surface: bricks, rough: 0.95 },
  glass: { surface: plaster, rough: 0.9 },
  branches: { surface: grass, rough: 1 },
  metal: { surface: plates, rough: 0.6 },
  shoji: { surface: plaster, rough: 0.95 },
};

export const drawFloor = (
  { mesh, paint, block, pole, metric }: Workshop,
  look: RoomLook,
  palette: Palette,
): Mesh => {
  const { from, ...finish } = FLOORS[look.floor];
  const material = paint(palette[from], finish);
  // Seen from across the room, a pattern has to be larger than on a piece of furniture.
  material.map?.repeat.set(0.5, 0.5);
  // A slab right under the room: hosts find the floor by its size, among the direct children.
  const slab =
    look.shape === 'circle'
      ? metric(pole(look.width / 2, 0.24, look.width / 2, 96))
      : block(look.width, 0.24, look.depth, 0.02);
  const floor = mesh(slab, material, [0, -0.24, 0]);
  floor.name = 'Plancher';
  floor.userData.name = 'Plancher';
  return floor;
};

/** More of the same floor around the room, for an eye that looks straight down. Not part of the room itself. */
export function drawBeyond(
  { THREE, mesh, part, metric }: Workshop,
  { width, depth }: RoomLook,
  material: Mesh['material'],
): Object3D {
  const sheet = new THREE.PlaneGeometry(width + 40, depth + 40).rotateX(-Math.PI / 2);
  const floor = mesh(metric(sheet), material as Material, [0, -0.012, 0]);
  floor.castShadow = false;
  const beyond = part('', floor);
  beyond.name = 'Au-delà du plancher';
  for (const node of [beyond, floor]) node.userData.kvEnvironment = true;
  beyond.visible = false;
  return beyond;
}

interface Opening {
  x: number;
  y: number;
  width: number;
  height: number;
  round: 'arch' | 'full' | 'none';
}

/** The windows of a wall of this length. */
function openings({ windows, height }: RoomLook, length: number): Opening[] {
  const row = (step: number, opening: Omit<Opening, 'x'>) => {
    const count = Math.max(1, Math.floor((length - 0.9) / step));
    return Array.from({ length: count }, (_, index) => ({ ...opening, x: (index - (count - 1) / 2) * step }));
  };
  switch (windows) {
    case 'arches':
      return row(2.1, { y: 0.75, width: 1.05, height: height * 0.56, round: 'arch' });
    case 'tall':
      return row(1.9, { y: 0.55, width: 0.85, height: height * 0.62, round: 'none' });
    case 'round':
      return row(2, { y: height * 0.42, width: 1, height: 1, round: 'full' });
    case 'wide':
      return [{ x: 0, y: 0.85, width: length * 0.66, height: height * 0.46, round: 'none' }];
    case 'slits':
      return row(1.7, { y: 1, width: 0.42, height: height * 0.5, round: 'arch' });
    default:
      return [];
  }
}

const trace = <T extends Path>(path: T, { x, y, width, height, round }: Opening, grow = 0): T => {
  const half = width / 2 + grow;
  if (round === 'full') return path.absarc(x, y + height / 2, half, 0, Math.PI * 2, false) as T;
  const top = y + height + grow;
  path.moveTo(x - half, y - grow);
  path.lineTo(x + half, y - grow);
  if (round === 'arch') path.absarc(x, top - half, half, 0, Math.PI, false);
  else {
    path.lineTo(x + half, top);
    path.lineTo(x - half, top);
  }
  path.closePath();
  return path;
};

interface WallPaints {
  wall: Material;
  timber: Material;
  metal: Material;
  accent: Material;
  sky: Material;
}

/** A wall standing on the x axis, seen from +z. */
function wall(shop: Workshop, look: RoomLook, paints: WallPaints, length: number, bare = false): Object3D[] {
  const { THREE, mesh, block, metric, bar } = shop;
  const { height } = look;
  const holes = bare ? [] : openings(look, length);
  const shape = new THREE.Shape();
  shape
    .moveTo(-length / 2, 0)
    .lineTo(length / 2, 0)
    .lineTo(length / 2, height)
    .lineTo(-length / 2, height);
  shape.closePath();
  for (const hole of holes) shape.holes.push(trace(new THREE.Path(), hole));
  const solid = metric(
    new THREE.ExtrudeGeometry(shape, { depth: 0.16, bevelEnabled: false, curveSegments: 20 }),
  );
  const parts: Object3D[] = [mesh(solid, paints.wall, [0, 0, -0.16])];

  for (const hole of holes) {
    const frame = trace(new THREE.Shape() as Shape, hole, 0.07);
    frame.holes.push(trace(new THREE.Path(), hole));
    const trim = new THREE.ExtrudeGeometry(frame, {
      depth: 0.05,
      bevelSize: 0.01,
      bevelThickness: 0.01,
      curveSegments: 20,
    });
    const pane = new THREE.ShapeGeometry(trace(new THREE.Shape() as Shape, hole), 20);
    const { x, y, width, height: tall } = hole;
    parts.push(
      mesh(trim, paints.timber, [0, 0, -0.01]),
      mesh(pane, paints.sky, [0, 0, -0.1]),
      bar(paints.timber, [x, y, -0.05], [x, y + tall, -0.05], 0.015),
      bar(
        paints.timber,
        [x - width / 2, y + tall * 0.5, -0.05],
        [x + width / 2, y + tall * 0.5, -0.05],
        0.015,
      ),
    );
  }
  if (look.walls === 'panels' || look.walls === 'shoji') {
    const step = look.walls === 'shoji' ? 0.62 : 1.05;
    const count = Math.floor((length - 0.2) / step);
    const low = look.walls === 'panels' ? 0.72 : height - 0.2;
    for (let index = 0; index <= count; index++) {
      parts.push(
        mesh(block(0.05, low, 0.035, 0.008), paints.timber, [(index - count / 2) * step, 0.08, 0.015]),
      );
    }
    const rails = look.walls === 'shoji' ? [0.5, 1, 1.5, 2, 2.45] : [0.78];
    for (const y of rails) parts.push(mesh(block(length, 0.045, 0.04, 0.008), paints.timber, [0, y, 0.015]));
  }
  parts.push(
    mesh(block(length, 0.13, 0.05, 0.012), paints.timber, [0, 0, 0.02]),
    mesh(block(length, 0.1, 0.09, 0.02), paints.timber, [0, height - 0.12, 0.03]),
  );
  if (look.walls === 'metal') {
    parts.push(mesh(block(length, 0.05, 0.03, 0.01), paints.accent, [0, 0.62, 0.015]));
  }
  return parts;
}

/** Iron ribs and glass, or branches, in place of a masonry wall: the rounded part of a round room. */
function arcade(
  shop: Workshop,
  look: RoomLook,
  paints: WallPaints,
  radius: number,
  from: number,
  to: number,
): Object3D[] {
  const { mesh, bar, tube, THREE, random, ball } = shop;
  const living = look.walls === 'branches';
  const bays = 3;
  const spot = (angle: number, y: number): Point => [Math.sin(angle) * radius, y, Math.cos(angle) * radius];
  const parts: Object3D[] = [];
  const low = look.walls === 'glass' ? 0.55 : look.height;
  const solid = new THREE.CylinderGeometry(radius, radius, low, 24, 1, true, from, to - from);
  if (!living) parts.push(mesh(solid, paints.wall, [0, low / 2, 0]));
  for (let index = 0; index <= bays; index++) {
    const angle = from + ((to - from) * index) / bays;
    const post = living ? 0.1 : 0.045;
    if (living) {
      const lean = (random() - 0.5) * 0.1;
      parts.push(
        mesh(
          tube(
            [spot(angle, 0), spot(angle + lean, look.height * 0.5), spot(angle - lean, look.height)],
            post,
          ),
          paints.timber,
        ),
      );
    } else parts.push(bar(paints.timber, spot(angle, 0), spot(angle, look.height), post));
  }
  const rail = (y: number, thickness: number) => {
    const line = Array.from({ length: 9 }, (_, index) => spot(from + ((to - from) * index) / 8, y));
    return mesh(tube(line, thickness), paints.timber);
  };
  parts.push(rail(look.height - 0.05, 0.05), rail(0.06, 0.06));
  if (look.walls === 'glass') parts.push(rail(0.57, 0.035), rail(look.height * 0.62, 0.02));
  if (living) {
    parts.push(rail(look.height * 0.4, 0.035));
    for (let index = 0; index < 34; index++) {
      const at = spot(from + (to - from) * random(), look.height * (0.12 + random() * 0.88));
      parts.push(mesh(ball(0.13 + random() * 0.2, 9), random() < 0.6 ? paints.wall : paints.accent, at));
    }
  } else if (look.walls !== 'glass') {
    for (let index = 0; index < bays; index++) {
      const angle = from + ((to - from) * (index + 0.5)) / bays;
      const size = look.windows === 'wide' ? 0.72 : 0.5;
      const pane =
        look.windows === 'wide'
          ? shop.rounded(1.7, 1.3, 0.3)
          : (new THREE.Shape().absarc(0, 0, size, 0, Math.PI * 2, false) as Shape);
      const [x, , z] = spot(angle, 0);
      const inward = 0.965;
      parts.push(
        mesh(
          new THREE.ShapeGeometry(pane, 24),
          paints.sky,
          [x * inward, look.height * 0.55, z * inward],
          [0, angle + Math.PI, 0],
        ),
      );
      if (look.windows !== 'wide') {
        parts.push(
          mesh(
            shop.ring(size, 0.045),
            paints.metal,
            [x * inward, look.height * 0.55, z * inward],
            [0, angle, 0],
          ),
        );
      }
    }
  }
  return parts;
}

/** The ribs of a glass dome. Hosts look them up by name to cut them open above a running game. */
function arches(
  { part, mesh, tube, ring }: Workshop,
  { width, height }: RoomLook,
  { timber, metal }: WallPaints,
) {
  const radius = width / 2 - 0.12;
  const ribs = around(12, (angle) => {
    const at = (share: number): Point => {
      const reach = Math.cos((share * Math.PI) / 2) * radius * 0.96 + 0.2;
      return [
        Math.sin(angle) * reach,
        height + Math.sin((share * Math.PI) / 2) * radius * 0.3,
        Math.cos(angle) * reach,
      ];
    };
    return mesh(tube([at(0), at(0.3), at(0.6), at(1)], 0.035), timber);
  });
  const hoops = [0.35, 0.68].map((share) =>
    mesh(
      ring(Math.cos((share * Math.PI) / 2) * radius * 0.96 + 0.2, 0.022),
      metal,
      [0, height + Math.sin((share * Math.PI) / 2) * radius * 0.3, 0],
      [Math.PI / 2, 0, 0],
    ),
  );
  return [part('Arceaux de la verrière', ...ribs, ...hoops)];
}

/** Back, left, right, front and ceiling, in this order: hosts open and close a room by its first five groups. */
export function drawShell(shop: Workshop, look: RoomLook, palette: Palette, sky: Material) {
  const { part, paint, mesh, block, pole } = shop;
  const { width, depth, height } = look;
  const paints: WallPaints = {
    wall: paint(palette.stone, { ...WALLS[look.walls], bothSides: look.shape === 'circle' }),
    timber: paint(palette.wood, { rough: 0.55, coat: 0.2, surface: wood }),
    metal: paint(palette.metal, { rough: 0.35, metal: 0.7 }),
    accent: paint(palette.accent, { rough: 0.8, surface: cloth }),
    sky,
  };
  const ceiling = part('Plafond');
  const front = part('Façade');
  let walls: Object3D[];
  if (look.shape === 'circle') {
    const radius = width / 2 - 0.12;
    const side = Math.PI * 0.42;
    const back = Math.PI - side / 2;
    walls = [
      part('Mur du fond', ...arcade(shop, look, paints, radius, back, back + side)),
      part('Mur gauche', ...arcade(shop, look, paints, radius, back + side, back + side * 2)),
      part('Mur droit', ...arcade(shop, look, paints, radius, back - side, back)),
    ];
    // Only a curved wall itself is in the way of a table, not the box around its curve.
    for (const curved of walls) curved.userData.kvObstacleFootprint = 'surface';
    ceiling.add(
      mesh(shop.ring(radius, 0.07), paints.timber, [0, height, 0], [Math.PI / 2, 0, 0]),
      ...(look.walls === 'glass' || look.walls === 'branches'
        ? []
        : [mesh(pole(radius + 0.1, 0.5, radius * 0.55, 64), paints.wall, [0, height, 0])]),
    );
  } else {
    const placed = (name: string, length: number, at: Point, turn: number, bare = false) => {
      const made = part(name, ...wall(shop, look, paints, length, bare));
      made.position.set(...at);
      made.rotation.y = turn;
      return made;
    };
    walls = [
      placed('Mur du fond', width, [0, 0, -depth / 2 + 0.16], 0, true),
      placed('Mur gauche', depth - 0.16, [-width / 2 + 0.16, 0, 0.08], Math.PI / 2),
      placed('Mur droit', depth - 0.16, [width / 2 - 0.16, 0, 0.08], -Math.PI / 2),
    ];
    // The front stays open at the bottom, so that one can walk in from the terrace.
    front.add(
      mesh(block(width, 0.34, 0.2, 0.02), paints.timber, [0, height - 0.34, depth / 2 - 0.1]),
      ...[-1, 1].map((sideways) =>
        mesh(block(0.24, height - 0.34, 0.2, 0.02), paints.timber, [
          sideways * (width / 2 - 0.12),
          0,
          depth / 2 - 0.1,
        ]),
      ),
    );
    // Joined into one, the posts would seem to bar the way in.
    front.children.forEach(keepWhole);
    ceiling.add(
      mesh(block(width + 0.3, 0.12, depth + 0.3, 0.02), paints.wall, [0, height, 0]),
      ...[-1, 0, 1].map((index) =>
        mesh(block(0.16, 0.18, depth - 0.4, 0.02), paints.timber, [index * width * 0.29, height - 0.18, 0]),
      ),
    );
  }
  return {
    groups: [...walls, front, ceiling],
    paints,
    arches: look.walls === 'glass' ? arches(shop, look, paints) : [],
  };
}
