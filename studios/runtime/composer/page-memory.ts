import type { DirectionalLight, Object3D, Texture, WebGLRenderTarget } from 'three';
import { isMesh } from '../camera-navigation';
import { materialsOf } from '../sparse-view';

const isPicture = (value: unknown): value is Texture =>
  Boolean((value as { isCanvasTexture?: boolean } | undefined)?.isCanvasTexture);

/**
 * Takes what nobody sees off the graphics card, where a phone has little room: pictures, shapes and shadows. All of it
 * goes there again by itself when it is next drawn.
 */
export function restOnGraphicsCard(root: Object3D): void {
  root.traverse((node) => {
    const { shadow } = node as DirectionalLight;
    if (shadow?.map) {
      (shadow.map as WebGLRenderTarget).dispose();
      // Without it the renderer would draw into what was given back.
      Object.assign(shadow, { map: null });
    }
    if (!isMesh(node)) return;
    node.geometry.dispose();
    for (const material of materialsOf(node))
      for (const value of Object.values(material)) if (isPicture(value)) value.dispose();
  });
}
