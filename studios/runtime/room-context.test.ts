/*
 * Builds small rooms from a slab and sometimes a wall, and checks what createRoomContext puts
 * around them: part sizes, heights, camera places, rebuilding and disposal. Each test starts from
 * room, which hands back both the root and its slab, so that a test can move the one or repaint
 * the other. Nothing is rendered, so world matrices are current only where the code updates them.
 */
import { BoxGeometry, CylinderGeometry, Group, Mesh, MeshStandardMaterial, Scene, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { createRoomContext } from './room-context';

function room(floor = new BoxGeometry(8, 0.3, 6) as BoxGeometry | CylinderGeometry) {
  const root = new Group();
  const slab = new Mesh(floor, new MeshStandardMaterial({ color: 0x8a5a33 }));
  // Half of the default 0.3 thickness, which puts the walking surface at y = 0.
  slab.position.y = -0.15;
  root.add(slab);
  // The scene gives the room a parent, and that is where the context hangs its own root.
  new Scene().add(root);
  return { root, slab };
}

const sizes = (root: Group) =>
  Object.fromEntries(
    root.children.map((part) => {
      // Sizes are taken along the geometry's own axes, so the position or turn of a mesh doesn't
      // show in them.
      const { geometry } = part as Mesh;
      geometry.computeBoundingBox();
      return [
        part.name,
        geometry
          .boundingBox!.getSize(new Vector3())
          .toArray()
          .map((side) => +side.toFixed(3)),
      ];
    }),
  );

test('a room with an open front gets a foundation, land around it and stairs down', () => {
  const context = createRoomContext(room());
  expect(sizes(context.root)).toMatchObject({
    'Fondation en maçonnerie continue': [7.965, 0.083, 5.965],
    'Escalier posé au terrain': [1.65, 0.36, 0.56],
    'Terrain extérieur continu': [2000, 0, 2000],
  });
  expect(context.floorWorldY).toBeCloseTo(0);
  expect(context.terrainWorldY).toBeCloseTo(-0.335);
  expect(context.viewPreset('exterior')!.position.z).toBeGreaterThan(3);
  // The floor is 8 by 6 around the origin: x = 0.1 · 8, y = 0 + 1.58 and z = 3 − 0.18 · 6 = 1.92.
  expect(context.viewPreset('interior')!.position.distanceTo(new Vector3(0.8, 1.58, 1.92))).toBeCloseTo(0);
  expect(context.viewPreset('auto')).toBeNull();
});

test('a wall at the front leaves no way out and is seen from behind', () => {
  const { root } = room();
  const wall = new Mesh(new BoxGeometry(8, 3, 0.1));
  // The wall fills z from 2.9 to 3, flush with the front edge of the floor.
  wall.position.set(0, 1.5, 2.95);
  root.add(wall);
  const context = createRoomContext({ root });
  expect(Object.keys(sizes(context.root))).not.toContain('Escalier posé au terrain');
  expect(context.viewPreset('exterior')!.position.z).toBeLessThan(-3);
});

test('the stairs of a round house reach its wall', () => {
  const context = createRoomContext(room(new CylinderGeometry(4, 4, 0.3, 64)));
  const stairs = context.root.children.find(({ name }) => name === 'Escalier posé au terrain')!;
  const corner = new Vector3(1.65 / 2, 0, stairs.position.z);
  // With a radius of 4 and a half width of 0.825, both limits hold for a z between about 3.81 and
  // 3.91.
  expect(corner.length(), 'their corners touch the round edge').toBeLessThan(4);
  expect(corner.length()).toBeGreaterThan(3.9);
});

test('the land follows its room and is built anew only with another floor', () => {
  const instance = room();
  const context = createRoomContext(instance);
  const built = [...context.root.children];
  let released = 0;
  for (const part of built) (part as Mesh).geometry.addEventListener('dispose', () => released++);

  instance.root.position.set(5, 1, 0);
  expect(context.update()!.floorWorldY).toBeCloseTo(1);
  context.root.updateWorldMatrix(true, false);
  expect(new Vector3().setFromMatrixPosition(context.root.matrixWorld).toArray()).toEqual([5, 1, 0]);
  expect(context.root.children).toEqual(built);

  // The colour is part of the floor's key and the place of the room is not: the move above kept
  // the parts, this replaces them.
  (instance.slab.material as MeshStandardMaterial).color.set(0x202020);
  context.update();
  expect(context.root.children[0]).not.toBe(built[0]);
  expect(released).toBe(built.length);

  context.dispose();
  expect(context.root.parent).toBeNull();
  expect(context.update()).toBeUndefined();
});

test('a room that stands in a group of its own has no floor to build on', () => {
  const { root } = room();
  // The slab is now a grandchild of the given root, and no floor is found there.
  const context = createRoomContext({ root: new Group().add(root) });
  expect(context.update()).toBeUndefined();
  expect(context.bounds.isEmpty()).toBe(true);
  expect(() => createRoomContext({ root: null })).toThrow('Le salon n’a pas de scène 3D.');
});
