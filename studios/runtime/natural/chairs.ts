/*
 * Rings the table with chairs. One pattern is cloned from the loaded model of that name or,
 * failing that, put together from bars, slabs and seams, and each seat gets a clone of it. The
 * table's measured size decides the radii of the ellipse. The finished row goes into the build's
 * list of equal pieces, so the chairs must stay alike in shape.
 */
import * as THREE from 'three';
import { clamp } from '../../../shared/values';
import { page } from '../../page';
import { chairRing } from '../chair-ring';
import type { RoomBuild } from './build-record';
import { texture } from './materials';
import { markModel } from './model-settings';
import { bar, merged, type Point, rounded, seam } from './primitives';

const SIDES = [-1, 1] as const;
const MOST_SEATS = 20;

/** Back of cane between two posts. */
function caneBack(chair: THREE.Group, wood: THREE.Material, thread: THREE.Material): void {
  for (const side of SIDES)
    bar(chair, [side * 0.4, 0.91, -0.35], [side * 0.4, 2.02, -0.45], 0.037, wood, 0.045);
  bar(chair, [-0.4, 2.02, -0.45], [0.4, 2.02, -0.45], 0.05, wood);
  bar(chair, [-0.4, 1.35, -0.4], [0.4, 1.35, -0.4], 0.04, wood);
  const map = texture('cloth', '#c3ac7f');
  map.repeat.set(8, 8);
  const cane = new THREE.MeshStandardMaterial({
    map,
    bumpMap: map,
    bumpScale: 0.02,
    roughness: 1,
    side: THREE.DoubleSide,
  });
  const panel = new THREE.Mesh(new THREE.PlaneGeometry(0.72, 0.6, 10, 10), cane);
  panel.position.set(0, 1.68, -0.43);
  // Leans the cane back with the posts, which recede by 0.1 over a height of 1.11, a slope of
  // about 0.09.
  panel.rotation.x = -0.09;
  panel.castShadow = true;
  chair.add(panel);
  for (let i = 0; i < 12; i++) {
    const y = 1.4 + 0.048 * i;
    bar(chair, [-0.35, y, -0.435], [0.35, y, -0.435], 0.004, thread);
  }
}

/** Padded back between two armrests. */
function paddedBack(
  chair: THREE.Group,
  wood: THREE.Material,
  fabric: THREE.Material,
  thread: THREE.Material,
): void {
  rounded(chair, 0.96, 0.22, 1.08, 0.19, fabric, 0, 1.65, -0.42).rotation.x = Math.PI / 2 + 0.1;
  for (const x of [-0.5, 0.5]) {
    for (const z of [-0.25, 0.26]) bar(chair, [x, 0.94, z], [x, 1.4, z], 0.025, wood);
    rounded(chair, 0.16, 0.15, 0.84, 0.07, wood, x, 1.44, 0);
  }
  const edge: Point[] = [
    [-0.35, 1.21, -0.265],
    [-0.38, 1.7, -0.31],
    [-0.3, 2.08, -0.33],
    [0.3, 2.08, -0.33],
    [0.38, 1.7, -0.31],
    [0.35, 1.21, -0.265],
  ];
  seam(chair, edge, thread);
}

/** A chair that faces +z: the loaded model of that name, or one built here. */
export function chair({ resources, material }: RoomBuild, id: string): THREE.Group {
  // A clone shares geometry and materials with the loaded model, so altering either on one chair
  // would alter them all.
  const model = resources.models[id];
  if (model) return model.clone();

  const made = new THREE.Group();
  const wood = material(id === 'oak' ? '#ad8454' : '#573c2b', 'wood');
  const fabric = material(id === 'linen' ? '#c0b296' : '#b5a17d');
  const thread = new THREE.MeshStandardMaterial({ color: '#9b8969', roughness: 1 });
  // The legs splay: 0.39 under the seat becomes about 0.413 on the floor.
  for (const x of [-0.39, 0.39])
    for (const z of [-0.34, 0.34]) bar(made, [1.06 * x, 0, 1.08 * z], [x, 0.91, z], 0.035, wood, 0.055);
  rounded(made, 0.96, 0.12, 0.86, 0.13, wood, 0, 0.9, 0);
  rounded(made, 0.92, 0.15, 0.83, 0.14, fabric, 0, 1.02, 0);
  // The last point repeats the first, which closes the seam into a loop.
  const around = [
    [-0.36, 0.32],
    [0, 0.36],
    [0.36, 0.32],
    [0.4, 0],
    [0.36, -0.31],
    [-0.36, -0.31],
    [-0.4, 0],
    [-0.36, 0.32],
  ].map(([x, z]): Point => [x!, 1.1, z!]);
  seam(made, around, thread, 0.004);
  if (id === 'oak') caneBack(made, wood, thread);
  else paddedBack(made, wood, fabric, thread);
  return merged(made);
}

/**
 * Without a table the size is zero. Without the page's own measure the whole object counts, hidden
 * parts included.
 */
const sizeOf = (table: THREE.Object3D | undefined): THREE.Vector3 => {
  if (!table) return new THREE.Vector3();
  const bounds = page.kvVisibleGameBounds?.(table) ?? new THREE.Box3().setFromObject(table);
  return bounds.getSize(new THREE.Vector3());
};

/** Puts a chair at every seat, in an ellipse around the table and facing it; the first one stands in front. */
export function seatTable(build: RoomBuild, root: THREE.Object3D, table: THREE.Object3D | undefined): void {
  const { game, furniture, seats, size } = build.config;
  const count = clamp(Math.trunc(seats), 0, MOST_SEATS);
  // Takes the table's scale out again: one that measures 6 at size 2 counts as 3.
  const { x: rx, z: rz } = chairRing(sizeOf(table).divideScalar(size));
  // Two players face each other over the long side, where the cards lie between them.
  const first = game && count === 2 ? 0 : Math.PI / 2;
  const pattern = chair(build, furniture);
  const chairs: THREE.Object3D[] = [];
  for (let seatIndex = 0; seatIndex < count; seatIndex++) {
    // Four seats stand at 90, 180, 270 and 360 degrees: front, left, back, right.
    const angle = first + (2 * Math.PI * seatIndex) / count;
    const seat = pattern.clone();
    seat.name = 'Siège naturel';
    // Cloning copies the user data, so each seat keeps its own index.
    Object.assign(seat.userData, { seat: true, seatIndex });
    seat.position.set(rx * Math.cos(angle), 0, rz * Math.sin(angle));
    seat.rotation.y = Math.atan2(-seat.position.x, -seat.position.z);
    // From 13 seats on the chairs shrink to leave room. A loaded model carries its own scale on an
    // inner object, so setting this one doesn't undo it.
    seat.scale.setScalar(count > 12 ? 0.8 : 1);
    root.add(markModel(seat, `furniture-${furniture}`));
    chairs.push(seat);
  }
  build.equals.push(chairs);
}
