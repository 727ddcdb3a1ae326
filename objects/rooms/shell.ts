import type { Material, Mesh, Object3D } from 'three';
import type { Palette } from '../kit/model';
import {
  boards,
  bricks,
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
import type { Finish, Point, Workshop } from '../kit/workshop';
import type { RoomLook, WallPlan } from './look';
import { balustrade, curvedWall, type WallPaints, wall } from './walls';

/** Squares of two marbles. */
const chequers: Surface = (ink, size, colour, random) => {
  marble(ink, size, colour, random);
  const cell = size / 4;
  ink.fillStyle = 'rgba(140,52,58,.62)';
  for (let square = 0; square < 16; square++) {
    const [column, row] = [square % 4, Math.floor(square / 4)];
    if ((column + row) % 2) ink.fillRect(column * cell, row * cell, cell, cell);
  }
};

/** What the wind, or the tide, leaves behind. */
const ripples: Surface = (ink, size, colour, random) => {
  plaster(ink, size, colour, random);
  const count = 10;
  for (let wave = 0; wave < count; wave++) {
    const [lift, from] = [3 + random() * 5, random() * 6.3];
    for (const [tint, down] of [
      ['rgba(90,50,20,.26)', 0],
      ['rgba(255,246,222,.42)', 5],
    ] as const) {
      ink.strokeStyle = tint;
      ink.lineWidth = 3.5;
      ink.beginPath();
      // Two whole waves across the picture: it repeats without a seam.
      for (let x = 0; x <= size; x += size / 48) {
        const turn = (x / size) * Math.PI * 4;
        ink.lineTo(x, ((wave + 0.5) * size) / count + Math.sin(turn + from) * lift + down);
      }
      ink.stroke();
    }
  }
};

/** Six-sided tiles of fired clay, no two of one batch. */
const clayTiles: Surface = (ink, size, colour, random) => {
  plaster(ink, size, colour, random);
  const [columns, rows] = [7, 8];
  const [wide, high] = [size / columns, size / rows];
  for (let row = 0; row < rows; row++)
    for (let column = 0; column < columns; column++) {
      const tint =
        random() < 0.5 ? `rgba(90,20,0,${random() * 0.24})` : `rgba(255,226,180,${random() * 0.24})`;
      // Tiles on the edge are drawn on both sides of the picture.
      for (const [right, down] of [
        [0, 0],
        [-size, 0],
        [0, -size],
        [-size, -size],
      ] as const) {
        const x = (column + 0.5 + (row % 2) / 2) * wide + right;
        const y = (row + 0.5) * high + down;
        ink.beginPath();
        for (const [side, up] of [
          [0, -0.667],
          [0.5, -0.333],
          [0.5, 0.333],
          [0, 0.667],
          [-0.5, 0.333],
          [-0.5, -0.333],
        ] as const)
          ink.lineTo(x + side * wide, y + up * high);
        ink.closePath();
        ink.fillStyle = tint;
        ink.fill();
        ink.strokeStyle = 'rgba(255,236,206,.5)';
        ink.lineWidth = size / 130;
        ink.stroke();
      }
    }
};

const FLOORS: Record<RoomLook['floor'], Finish & { surface: Surface; from: keyof Palette }> = {
  boards: { surface: boards, rough: 0.8, from: 'wood' },
  herringbone: { surface: herringbone, rough: 0.78, from: 'wood' },
  marble: { surface: marble, rough: 0.74, from: 'stone' },
  tiles: { surface: tiles, rough: 0.74, from: 'accent' },
  grass: { surface: grass, rough: 1, from: 'stone' },
  matting: { surface: matting, rough: 0.95, from: 'metal' },
  concrete: { surface: plaster, rough: 0.8, from: 'stone' },
  metal: { surface: plates, rough: 0.7, from: 'stone' },
  sand: { surface: ripples, rough: 1, from: 'metal' },
  terracotta: { surface: clayTiles, rough: 0.85, from: 'metal' },
  paving: { surface: stones, rough: 0.85, from: 'stone' },
  chequers: { surface: chequers, rough: 0.7, from: 'stone' },
};

const WALLS: Record<RoomLook['walls'], Finish & { surface: Surface }> = {
  plaster: { surface: plaster, rough: 0.95 },
  panels: { surface: plaster, rough: 0.8 },
  stone: { surface: stones, rough: 0.95 },
  brick: { surface: bricks, rough: 0.95 },
  branches: { surface: grass, rough: 1 },
  metal: { surface: plates, rough: 0.6 },
  shoji: { surface: plaster, rough: 0.95 },
};

export const drawFloor = (
  { mesh, paint, brick, pole, metric }: Workshop,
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
      ? pole(look.width / 2, 0.24, look.width / 2, 64)
      : brick(look.width, 0.24, look.depth);
  const floor = mesh(metric(slab), material, [0, -0.24, 0]);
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

/** Closes the front between its beam and the roof. */
function pediment({ THREE, metric }: Workshop, { width, height, back }: RoomLook) {
  const shape = new THREE.Shape().moveTo(-width / 2, height).lineTo(width / 2, height);
  for (const [x, y] of back!.top!(width, height)) shape.lineTo(x, y);
  return metric(new THREE.ExtrudeGeometry(shape, { depth: 0.14, bevelEnabled: false }));
}

/** Flat under beams, or along the line of the walls that carry it. */
function roof(
  { mesh, brick }: Workshop,
  { width, depth, height, back = {}, sides = {} }: RoomLook,
  { wall, timber }: WallPaints,
): Object3D[] {
  const [plan, span, long] = sides.roofed ? [sides, depth, width] : [back, width, depth];
  if (!plan.roofed)
    return [
      mesh(brick(width + 0.3, 0.12, depth + 0.3), wall, [0, height, 0]),
      ...[-1, 0, 1].map((index) =>
        mesh(brick(0.16, 0.18, depth - 0.4), timber, [index * width * 0.29, height - 0.18, 0]),
      ),
    ];
  const line = [[span / 2, height], ...plan.top!(span, height), [-span / 2, height]] as [number, number][];
  return line.slice(1).map(([x, y], index) => {
    const [fromX, fromY] = line[index]!;
    const board = brick(Math.hypot(fromX - x, fromY - y) + 0.05, 0.08, long + 0.2);
    board.rotateZ(Math.atan2(fromY - y, fromX - x)).translate((x + fromX) / 2, (y + fromY) / 2 + 0.03, 0);
    return mesh(sides.roofed ? board.rotateY(Math.PI / 2) : board, wall);
  });
}

/** Back, left, right, front and ceiling, in this order: hosts open and close a room by its first five groups. */
export function drawShell(shop: Workshop, look: RoomLook, palette: Palette, outside: Material) {
  const { part, paint, mesh, brick, pole, ring } = shop;
  const { width, depth, height, back = {}, sides = {} } = look;
  const paints: WallPaints = {
    wall: paint(palette.stone, { ...WALLS[look.walls], bothSides: look.shape === 'circle' }),
    timber: paint(palette.wood, { rough: 0.55, surface: wood }),
    metal: paint(palette.metal, { rough: 0.35, metal: 0.7 }),
    outside,
  };
  const ceiling = part('Plafond');
  const front = part('Façade');
  const groups = [part('Mur du fond'), part('Mur gauche'), part('Mur droit'), front, ceiling];
  if (look.shape === 'circle') {
    const radius = width / 2 - 0.12;
    const side = Math.PI * 0.42;
    const [first, left, right] = groups;
    const build = (group: Object3D, from: number, plan: WallPlan) => {
      if (!plan.none) group.add(...curvedWall(shop, look, paints, radius, from, from + side, plan));
      // Only a curved wall itself is in the way of a table, not the box around its curve.
      group.userData.kvObstacleFootprint = 'surface';
    };
    build(first!, Math.PI - side / 2, back);
    build(left!, Math.PI + side / 2, sides);
    build(right!, Math.PI - side * 1.5, sides);
    if (!back.none) {
      ceiling.add(
        mesh(ring(radius, 0.07), paints.timber, [0, height, 0], [Math.PI / 2, 0, 0]),
        mesh(pole(radius + 0.1, 0.5, radius * 0.55, 40), paints.wall, [0, height, 0]),
      );
    }
  } else {
    const place = (index: number, length: number, at: Point, turn: number, plan: WallPlan) => {
      const group = groups[index]!;
      group.position.set(...at);
      group.rotation.y = turn;
      if (plan.none) return;
      group.add(
        ...(plan.low ? balustrade(shop, plan.low, paints, length) : wall(shop, look, plan, paints, length)),
      );
    };
    const mirrored = { ...sides, windows: sides.windows?.map((hole) => ({ ...hole, x: -hole.x })) };
    place(0, width, [0, 0, -depth / 2 + 0.16], 0, back);
    place(1, depth - 0.16, [-width / 2 + 0.16, 0, 0.08], Math.PI / 2, sides);
    place(2, depth - 0.16, [width / 2 - 0.16, 0, 0.08], -Math.PI / 2, mirrored);
    // A roof needs walls.
    if (!sides.low && !sides.none) {
      // The front stays open at the bottom, so that one can walk in from the terrace.
      front.add(
        mesh(brick(width, 0.34, 0.2), paints.timber, [0, height - 0.34, depth / 2 - 0.1]),
        ...[-1, 1].map((sideways) =>
          mesh(brick(0.24, height - 0.34, 0.2), paints.timber, [
            sideways * (width / 2 - 0.12),
            0,
            depth / 2 - 0.1,
          ]),
        ),
      );
      if (back.roofed) front.add(mesh(pediment(shop, look), paints.wall, [0, 0, depth / 2 - 0.17]));
      // Joined into one, the posts would seem to bar the way in.
      front.children.forEach(keepWhole);
      ceiling.add(...roof(shop, look, paints));
    }
  }
  return { groups, paints };
}
