/*
 * Builds what stands still around a table: either a room of three walls with a terrace behind its
 * window, or an open terrace between railings. Parts are gathered in named groups, and
 * drawTogether joins each group once it is complete, so the order of steps matters. In a room the
 * walls and the glass roof are also recorded in the build, with a side of -1, 1, 0 for the window
 * wall or 'above'. Wood, plaster and floor materials are made once per room and handed down to the
 * helpers.
 */
import * as THREE from 'three';
import { seeded } from '../../../objects/kit/canvas';
import { ROOM_LAYER } from '../natural-context';
import type { RoomBuild } from './build-record';
import type { Interior } from './configuration';
import { curtains } from './curtains';
import type { MaterialKind } from './materials';
import { outside } from './outside';
import { plant } from './plants';
import { bar, box } from './primitives';
import { sky } from './sky';
import { drawTogether } from './together';

/** Colours of wood, walls and floor, and what the walls are made of. */
const PALETTES: Record<Interior, { wood: string; plaster: string; floor: string; walls: MaterialKind }> = {
  atelier: { wood: '#93754b', plaster: '#aaa592', floor: '#d2c3a5', walls: 'limewash' },
  walnut: { wood: '#59402e', plaster: '#344b40', floor: '#8a7560', walls: 'paper' },
  garden: { wood: '#827e59', plaster: '#a0a38e', floor: '#d2c3a5', walls: 'bricks' },
};

/** Evenly spaced places. */
const row = (count: number, from: number, step: number) =>
  Array.from({ length: count }, (_, index) => from + step * index);

/**
 * A new material for each call, since drawTogether converts the colour in place.
 */
const metal = (color: string) => new THREE.MeshStandardMaterial({ color, roughness: 0.65, metalness: 0.7 });

/**
 * Faces +z at the origin of its parent; the caller moves and turns what it gets back.
 */
function plane(parent: THREE.Object3D, w: number, h: number, material: THREE.Material): THREE.Mesh {
  const pane = new THREE.Mesh(new THREE.PlaneGeometry(w, h), material);
  parent.add(pane);
  return pane;
}

/** The wall with the window band, as far as it stands by itself. */
function windowWall(wall: THREE.Group, wood: THREE.Material, plaster: THREE.Material): void {
  box(wall, 16, 1.1, 0.18, plaster, 0, 0.55, -5.65);
  box(wall, 16, 1.05, 0.18, plaster, 0, 5.1, -5.65);
  for (const x of [-7.45, 7.45]) box(wall, 1.1, 5.65, 0.18, plaster, x, 2.825, -5.65);
  // Leaves the depth buffer alone, so that glass does not hide what is drawn after it. Being
  // transparent, it also keeps its physical material when the wall is joined.
  const glass = new THREE.MeshPhysicalMaterial({
    color: '#d1d8dc',
    transparent: true,
    opacity: 0.075,
    roughness: 0.08,
    metalness: 0.15,
    envMapIntensity: 0.55,
    depthWrite: false,
    side: THREE.DoubleSide,
  });
  plane(wall, 13.8, 3.8, glass).position.set(0, 2.8, -5.76);
  // Five posts at -6.9, -3.45, 0, 3.45 and 6.9, which makes four windows.
  for (const x of row(5, -6.9, 3.45)) box(wall, 0.08, 3.9, 0.18, wood, x, 2.85, -5.5);
  for (const y of [1, 2.9, 4.8]) box(wall, 14, 0.09, 0.2, wood, 0, y, -5.48);
  for (const x of row(24, -7.8, 0.65)) box(wall, 0.03, 0.83, 0.04, wood, x, 0.5, -5.53);
  box(wall, 16, 0.08, 0.12, wood, 0, 1.04, -5.51);
  box(wall, 16, 0.14, 0.1, wood, 0, 0.12, -5.51);
}

/**
 * Must run before the back wall is joined, or these strips would each be drawn separately.
 */
function panelling(wall: THREE.Group, wood: THREE.Material): void {
  for (const x of row(5, -6.2, 3.1)) {
    box(wall, 0.1, 1, 0.09, wood, x, 0.52, -5.43);
    box(wall, 2.8, 0.06, 0.08, wood, x, 0.92, -5.42);
  }
}

/** What makes a side wall one of its house. */
const TRIM: Record<Interior, (wall: THREE.Group, side: number, wood: THREE.Material) => void> = {
  /** Boards to the height of a chair, and a rail with pegs for coats and chairs. */
  atelier(wall, side, wood) {
    // The side is -1 or 1 and mirrors the trim. Subtracting a multiple of it leads into the room
    // on either wall.
    const x = 7.9 * side;
    for (const z of row(24, -5.45, 0.475)) box(wall, 0.05, 1.75, 0.44, wood, x, 1.1, z);
    box(wall, 0.16, 0.07, 11.4, wood, x, 2, 0);
    box(wall, 0.08, 0.16, 11.4, wood, x, 3.6, 0);
    // Each peg ends 0.26 further into the room and 0.06 higher than it starts, so what hangs on it
    // does not slide off.
    for (const z of row(11, -5, 1)) bar(wall, [x, 3.6, z], [x - side * 0.26, 3.66, z], 0.032, wood, 0.045);
  },
  /** Panels in frames, and a cornice. */
  walnut(wall, side, wood) {
    const x = 7.9 * side;
    box(wall, 0.05, 1.7, 11.4, wood, x, 1.05, 0);
    for (const y of [1.92, 0.34]) box(wall, 0.14, 0.1, 11.4, wood, x, y, 0);
    for (const z of row(7, -5.6, 1.866)) box(wall, 0.12, 1.6, 0.14, wood, x, 1.1, z);
    // Starts half a step, 0.933, after the posts: six panels sit in the gaps between seven posts.
    for (const z of row(6, -4.667, 1.866)) box(wall, 0.1, 1.05, 1.3, wood, x, 1.12, z);
    box(wall, 0.3, 0.12, 11.4, wood, x, 5.58, 0);
    box(wall, 0.2, 0.14, 11.4, wood, x, 5.46, 0);
  },
  /** Lattice, up which something green has found its way. */
  garden(wall, side, wood) {
    const x = 7.86 * side;
    // Slats from -5.2 to -2.6, with their middle at -3.9, where the cross bars and the climbing
    // plant are centred too.
    for (const z of row(6, -5.2, 0.52)) box(wall, 0.04, 4.6, 0.05, wood, x, 2.6, z);
    for (const y of row(8, 0.7, 0.58)) box(wall, 0.04, 0.05, 2.75, wood, x, y, -3.9);
    climb(wall, 7.76 * side);
  },
};

/** A climbing plant, densest where it grows out of the ground. */
function climb(wall: THREE.Group, x: number): void {
  // Gives each wall its own fixed growth: -7.76 rounds to -8 and seeds with 32, 7.76 seeds with
  // 48.
  const random = seeded(Math.round(x) + 40);
  const greens = ['#4f7a44', '#6b9650', '#3f6a3f'].map(
    (color) => new THREE.MeshStandardMaterial({ color, roughness: 0.8, side: THREE.DoubleSide }),
  );
  const leaf = new THREE.CircleGeometry(0.17, 4);
  for (let index = 0; index < 130; index++) {
    // The power pulls the values down: a draw of 0.5 becomes about 0.38 and puts the leaf at 2.04
    // instead of 2.6.
    const up = random() ** 1.4;
    const blade = new THREE.Mesh(leaf, greens[index % greens.length]!);
    // Leaves stand off the lattice by up to 0.12 into the room. Their spread along the wall
    // shrinks from 2.9 at the foot to about 1.6 at the top.
    blade.position.set(
      x - Math.sign(x) * random() * 0.12,
      0.3 + up * 4.6,
      -3.9 + (random() - 0.5) * 2.9 * (1 - up * 0.45),
    );
    // A leaf faces +z when made. The quarter turn points it into the room, to +x on the left wall
    // and to -x on the right, and chance tilts it from there.
    blade.rotation.set(
      (random() - 0.5) * 1.2,
      -Math.sign(x) * (Math.PI / 2) + (random() - 0.5) * 1.3,
      random() * 6,
    );
    blade.scale.set(0.7 + random() * 0.6, 1 + random() * 0.5, 1);
    blade.castShadow = blade.receiveShadow = true;
    wall.add(blade);
  }
}

function terrace(group: THREE.Group, floor: THREE.Material): void {
  box(group, 15, 0.12, 3.5, floor, 0, -0.03, -7.4);
  const rail = metal('#333e38');
  bar(group, [-7.4, 1.05, -8.9], [7.4, 1.05, -8.9], 0.025, rail);
  for (const x of row(24, -7.4, 0.62)) bar(group, [x, 0.04, -8.9], [x, 1.05, -8.9], 0.012, rail);
}

function glassRoof(group: THREE.Group, wood: THREE.Material): void {
  for (const x of row(13, -7.8, 1.3)) bar(group, [x, 5.5, -5.5], [x, 5.5, 3.2], 0.035, wood);
  for (const z of [-5.5, -1.2, 3.2]) bar(group, [-7.8, 5.5, z], [7.8, 5.5, z], 0.04, wood);
  const glass = new THREE.MeshPhysicalMaterial({
    color: '#dee8dc',
    transparent: true,
    opacity: 0.07,
    roughness: 0.15,
    depthWrite: false,
    side: THREE.DoubleSide,
  });
  const pane = plane(group, 15.6, 8.7, glass);
  // The pane is 8.7 deep, from the bar at -5.5 to the one at 3.2, so its middle lies at -1.15. The
  // turn lays it flat.
  pane.position.set(0, 5.5, -1.15);
  pane.rotation.x = -Math.PI / 2;
}

const namedGroup = (name: string, parent: THREE.Object3D) => {
  const group = new THREE.Group();
  group.name = name;
  parent.add(group);
  return group;
};

/** A room with three walls and a terrace behind its window. Its size never depends on what stands in it. */
export function architecture(build: RoomBuild, group: THREE.Group, style: Interior): void {
  const { config, material, walls, shop, equals } = build;
  const palette = PALETTES[style];
  const wood = material(palette.wood, 'wood');
  const plaster = material(palette.plaster, palette.walls);
  const floor = material(palette.floor, 'floor');
  // Holds for the terrace as well, which is laid with the same material.
  floor.roughness = 0.86;

  // The largest flat thing among the direct parts: others know the floor by that.
  box(group, 16, 0.01, 14, floor, 0, 0, -0.5);
  // A group of its own, so that joining the boards and the terrace leaves the floor a direct part.
  const rest = namedGroup('Lames et terrasse', group);
  for (const z of row(24, -7, 0.58)) box(rest, 16, 0.006, 0.013, wood, 0, 0.002, z);
  terrace(rest, floor);
  drawTogether(shop, rest);
  // Stays unjoined until the panelling is on it, further down.
  const back = namedGroup('Mur avec fenêtres', group);
  windowWall(back, wood, plaster);
  group.add(sky(build), ...outside(config));

  for (const side of [-1, 1] as const) {
    const wall = namedGroup(side < 0 ? 'Mur gauche' : 'Mur droit', group);
    box(wall, 0.16, 5.65, 11.4, plaster, 8 * side, 2.825, 0);
    box(wall, 0.19, 0.2, 11.4, wood, 7.89 * side, 0.15, 0);
    TRIM[style](wall, side, wood);
    // The group comes back as the same object, with its loose parts already joined. The list of
    // what hangs there starts empty.
    walls.push({ group: drawTogether(shop, wall), side, hung: [] });
  }
  if (style === 'walnut') panelling(back, wood);
  drawTogether(shop, back);
  if (style === 'garden') {
    const roof = namedGroup('Verrière', group);
    glassRoof(roof, wood);
    walls.push({ group: drawTogether(shop, roof), side: 'above', hung: [] });
  }
  // Comes after the back wall was joined, so that step does not take in the curtains.
  if (config.curtains !== 'none') curtains(build, back, config.curtains, wood);

  if (config.decorations.includes('plant')) {
    // The first one is the one that players may move: it stands inside.
    const places: [x: number, z: number, scale: number][] = [
      [-6, -4.3, 1.35],
      [6.1, -4.2, 1.1],
      [-5.7, -7.2, 0.85],
      [5.7, -7.2, 0.85],
    ];
    // Added at the end, so that the first plant stays the first.
    if (style === 'garden') places.push([-6.6, 2.5, 1.7], [6.3, 2, 1.4]);
    // One entry for all the plants together, in the order of the places.
    equals.push(places.map((place) => plant(build, group, ...place)));
  }
  // Recorded last, behind the side walls and the roof if there is one.
  walls.push({ group: back, side: 0, hung: [] });
}

/** A terrace between two railings under the open sky. */
export function exterior(build: RoomBuild, group: THREE.Group): void {
  // Records no walls, unlike the room: there are only railings here, at the front and the back.
  group.add(sky(build), ...outside(build.config));
  box(group, 16, 0.01, 13, build.material('#b1a18a', 'floor'));
  const rails = namedGroup('Rambardes', group);
  const rail = metal('#3f4b43');
  for (const z of [-6.5, 6.5]) {
    bar(rails, [-8, 1.05, z], [8, 1.05, z], 0.025, rail);
    // Twenty-one bars 0.8 apart run from -8 to 8, the full length of the rail.
    for (const x of row(21, -8, 0.8)) bar(rails, [x, 0.03, z], [x, 1.05, z], 0.014, rail);
  }
  drawTogether(build.shop, rails);
  // What follows is for the night only; by day the terrace ends here.
  if (build.config.timeOfDay !== 'night') return;
  // The lamps on their wire.
  const glow = new THREE.PointLight('#ffc68a', 1.7, 20, 1.4);
  glow.position.set(0, 4.2, -2.5);
  // Replaces the default layer, so the lamp counts only for cameras that have this layer switched
  // on.
  glow.layers.set(ROOM_LAYER);
  group.add(glow);
}
