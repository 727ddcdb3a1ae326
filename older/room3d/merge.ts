/*
 * Cuts the number of draws for a piece by joining its direct child meshes, material by material,
 * in the piece's own space.
 */
import { type BufferGeometry, type Material, Mesh, type Object3D } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';

/** Makes one mesh of all direct parts of a piece that share a material; those in `apart` stay as they are. */
export function mergeStatic(piece: Object3D, apart: ReadonlySet<Object3D> = new Set()): void {
  piece.updateWorldMatrix(true, true);
  // Undoes the piece's own place, so that a part's world matrix becomes its matrix within the
  // piece.
  const toPiece = piece.matrixWorld.clone().invert();
  const byMaterial = new Map<Material, Mesh[]>();
  for (const part of piece.children) {
    if (!(part instanceof Mesh) || Array.isArray(part.material) || apart.has(part)) continue;
    byMaterial.set(part.material, [...(byMaterial.get(part.material) ?? []), part]);
  }
  for (const [material, parts] of byMaterial) {
    if (parts.length < 2) continue;
    const copies = parts.map(({ geometry, matrixWorld }: Mesh<BufferGeometry>) => {
      // `mergeGeometries` accepts either all indexed or all plain geometries, so every copy is
      // made plain.
      const copy = geometry.index ? geometry.toNonIndexed() : geometry.clone();
      return copy.applyMatrix4(toPiece.clone().multiply(matrixWorld));
    });
    const whole = mergeGeometries(copies, false);
    // Only the copies go; the originals may be shared with the template that the piece was cloned
    // from.
    for (const copy of copies) copy.dispose();
    // Geometries with different attributes cannot be merged, and their parts then stay as they
    // are.
    if (!whole) continue;
    piece.remove(...parts);
    const merged = new Mesh(whole, material);
    merged.castShadow = merged.receiveShadow = true;
    merged.userData.mergedGeometry = true;
    piece.add(merged);
  }
}
