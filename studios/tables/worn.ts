import type { Material, Mesh, MeshStandardMaterial, Object3D } from 'three';

/** The materials that the meshes of a group wear, each once. */
export function materialsOf(root: Object3D | undefined): Set<MeshStandardMaterial> {
  const worn = new Set<Material>();
  root?.traverse((node) => {
    const { material } = node as Mesh;
    for (const one of Array.isArray(material) ? material : [material]) if (one) worn.add(one);
  });
  // The plainer kinds lack some of its fields, which is why they are asked for before they are set.
  return worn as Set<MeshStandardMaterial>;
}
