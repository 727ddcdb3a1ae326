import type { Mesh, Texture } from 'three';
import type { StudioPage } from '../../studios/page';

/** Runs in the page: every surface has its picture. They are painted one after the other. */
export function isPainted(): boolean {
  const textures: unknown[] = [];
  (window as unknown as StudioPage).scene.traverse((node) => {
    const { material } = node as Mesh;
    for (const one of [material].flat()) textures.push(...Object.values(one ?? {}));
  });
  return textures.every((texture) => !(texture as Texture | null)?.isTexture || (texture as Texture).image);
}
