/*
 * Replaces the separate chairs of a game with instanced meshes, one for each combination of
 * geometry and materials.
 */
import { InstancedMesh, type Material, Mesh, SkinnedMesh } from 'three';
import type { Room } from './record';

/** All chairs of a game are drawn together, one draw for each of their parts. */
export function batchGameChairs({ furniture }: Room): void {
  // The chairs were placed just now, so their world matrices must be computed before they are
  // copied.
  furniture.updateMatrixWorld(true);
  const alike = new Map<string, Mesh[]>();
  for (const chair of furniture.children) {
    if (!chair.userData.sceneKey?.startsWith('seat-')) continue;
    chair.traverse((part) => {
      if (!(part instanceof Mesh) || part instanceof SkinnedMesh) return;
      const materials: Material[] = [part.material].flat();
      const key = [part.geometry, ...materials].map(({ uuid }) => uuid).join();
      alike.set(key, [...(alike.get(key) ?? []), part]);
    });
    // Hidden rather than removed, or the chair would be drawn twice.
    chair.visible = false;
  }
  for (const parts of alike.values()) {
    const [first] = parts;
    const batch = new InstancedMesh(first!.geometry, first!.material, parts.length);
    parts.forEach(({ matrixWorld }, index) => {
      // World matrices fit only while `furniture` itself is not moved, turned or scaled.
      batch.setMatrixAt(index, matrixWorld);
    });
    batch.receiveShadow = true;
    batch.userData.gameChairBatch = true;
    furniture.add(batch);
  }
}
