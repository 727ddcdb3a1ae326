/*
 * Checks each environment as a finished scene: its name, its walls and panes, the sameness of two
 * builds, and who disposes of what. Listeners for the dispose event collect in one set whatever
 * was given back, and this is compared with the meshes in the scene and with the supplied things.
 * A second test pins the number of floor boards and their first tones.
 */
import {
  BoxGeometry,
  type BufferGeometry,
  Group,
  InstancedMesh,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  Texture,
} from 'three';
import { expect, test } from 'vitest';
import { createRoomEnvironment, ROOM_ENVIRONMENTS } from './environments';

const meshes = (root: Object3D) => {
  const found: Mesh[] = [];
  root.traverse((node) => {
    if (node instanceof Mesh) found.push(node);
  });
  return found;
};
/**
 * One number for each mesh, the sum of its position values, in the order of traversal, so two
 * builds can be compared as short lists.
 */
const shape = (root: Object3D) =>
  meshes(root).map(({ geometry }) =>
    Array.from(geometry.attributes.position!.array).reduce((sum, value) => sum + value, 0),
  );

/** A leaf and its pot, whose geometry and materials belong to somebody else. */
function potted() {
  const parts = [0, 1].map(() => new Mesh<BufferGeometry>(new BoxGeometry(), new MeshStandardMaterial()));
  const plant = new Group().add(...parts);
  return { plant, things: parts.flatMap(({ geometry, material }) => [geometry, material]) };
}

// The walls include bookcases and ceilings: four walls and two bookcases give 6, the glass roof
// makes it 7, four columns and a pergola give 5. A glazed wall has 7 panes; the night has two such
// walls, the aurora three. An unknown id ends up as the lounge.
test.each([
  { id: 'background-lounge', walls: 6, ceilings: 0, panes: 0 },
  { id: 'background-night', walls: 6, ceilings: 0, panes: 14 },
  { id: 'background-aurora', walls: 7, ceilings: 1, panes: 21 },
  { id: 'background-garden', walls: 5, ceilings: 1, panes: 0 },
  { id: 'background-unknown', walls: 6, ceilings: 0, panes: 0 },
])('$id stands alike every time, with walls that can be hidden, and gives back what it made', (sought) => {
  const wood = new Texture();
  const { plant, things } = potted();
  const gone = new Set<unknown>();
  const watch = (thing: { addEventListener(type: 'dispose', then: () => void): void }) =>
    thing.addEventListener('dispose', () => gone.add(thing));
  for (const thing of [wood, ...things] as Texture[]) watch(thing);

  const build = createRoomEnvironment(sought.id, { wood, plant });
  const { root, walls } = build;
  expect(root.name).toBe(ROOM_ENVIRONMENTS.find((id) => id === sought.id) ?? 'background-lounge');
  expect(walls).toHaveLength(sought.walls);
  expect(walls.filter(({ userData }) => userData.ceiling)).toHaveLength(sought.ceilings);
  // The direction is the unit vector of the position, so this product is the distance from the
  // centre, 7 for a plain wall.
  for (const { userData, position } of walls)
    if (!userData.ceiling) expect(userData.wallDirection.dot(position)).toBeGreaterThan(6);
  const glass = meshes(root).filter(({ material }) => (material as MeshStandardMaterial).opacity === 0.12);
  expect(glass).toHaveLength(sought.panes);
  expect(shape(root)).toEqual(shape(createRoomEnvironment(sought.id, { wood, plant }).root));

  // In the garden the plant's parts are in the scene too, but they are the caller's, so they are
  // left out of what must go.
  const own = meshes(root)
    .flatMap(({ geometry, material }) => [geometry, material as MeshStandardMaterial])
    .filter((thing) => !things.includes(thing));
  for (const thing of own) watch(thing as MeshStandardMaterial);
  build.dispose();
  expect(own.filter((thing) => !gone.has(thing))).toEqual([]);
  expect([wood, ...things].filter((thing) => gone.has(thing))).toEqual([]);
});

test('the parquet covers the room with boards of slightly different tones', () => {
  const boards = meshes(createRoomEnvironment('background-lounge').root).find(
    (mesh): mesh is InstancedMesh => mesh instanceof InstancedMesh,
  )!;
  expect(boards.count).toBe(2185);
  // The very first numbers that fall at every build.
  const tones = [0, 1].map((board) => boards.instanceColor!.getX(board));
  // This holds only while the floor is the first to draw from the sequence: 0.31087 gives a tone
  // of about 0.7933.
  expect(tones[0]).toBeCloseTo(0.7 + 0.3 * 0.31087, 4);
  expect(tones[1]).toBeCloseTo(0.7 + 0.3 * 0.78439, 4);
});
