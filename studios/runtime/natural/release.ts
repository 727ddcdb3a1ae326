import type {
  BufferGeometry,
  DirectionalLight,
  MeshStandardMaterial,
  Object3D,
  Texture,
  WebGLRenderTarget,
} from 'three';
import { isMesh } from '../camera-navigation';
import { materialsOf } from '../sparse-view';
import type { MarkedTexture } from './assets';

/** Gives back what a room owns; loaded models, their pictures and borrowed shapes stay. */
export function releaseRoom(group: Object3D): void {
  const owned = new Set<BufferGeometry | Texture | MeshStandardMaterial>();
  group.traverse((part) => {
    // A light keeps the picture of its shadows on the graphics card.
    if ('shadow' in part) ((part as DirectionalLight).shadow.map as WebGLRenderTarget | null)?.dispose();
    if (!isMesh(part) || part.userData.sharedAsset) return;
    if (!part.userData.sharedGeometry) owned.add(part.geometry);
    for (const material of materialsOf(part) as MeshStandardMaterial[]) {
      owned.add(material);
      for (const map of [material.map, material.bumpMap, material.normalMap] as (MarkedTexture | null)[])
        if (map && !map.userData?.sharedTexture) owned.add(map);
    }
  });
  for (const thing of owned) thing.dispose();
  group.parent?.remove(group);
}
