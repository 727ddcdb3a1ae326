import type { DirectionalLight, InstancedMesh, Light, Object3D, SpotLight } from 'three';
import { isMesh } from './camera-navigation';
import { createMemory } from './memory';

type Lamp = Light & Pick<DirectionalLight, 'shadow' | 'target'> & Partial<Pick<SpotLight, 'angle'>>;

const isLamp = (node: Object3D): node is Lamp => 'isLight' in node && node.castShadow;

/**
 * Shadows cost as much as the picture itself, and at a card table next to nothing moves. So they are drawn again only
 * when something that throws one, or a lamp, is no longer where it was. To be called with matrices that are up to date.
 */
export function createStillShadows(): (root: Object3D) => void {
  /** Where everything was when the shadows were last drawn. */
  const { note, hasChanged } = createMemory();
  return (root) => {
    const lamps: Lamp[] = [];
    root.traverseVisible((node) => {
      if (isLamp(node)) {
        lamps.push(node);
        node.target.matrixWorld.elements.forEach(note);
        note(node.angle ?? 0);
      } else if (isMesh(node) && node.castShadow) {
        const { instanceMatrix, count } = node as Partial<InstancedMesh>;
        note(node.geometry.id);
        note(instanceMatrix ? instanceMatrix.version * 1000 + count! : 0);
      } else return;
      note(node.id);
      node.matrixWorld.elements.forEach(note);
    });
    const moved = hasChanged();
    for (const { shadow } of lamps) {
      shadow.autoUpdate = false;
      if (moved) shadow.needsUpdate = true;
    }
  };
}
