import * as THREE from 'three';
import { backdrop, EVENING } from '../../../objects/kit/light';

/** The painting is a little larger than the shorter side of the window. */
const SHARE = 0.8;

/**
 * Keeps a painted backdrop round, whatever the window's shape, and its middle behind what the camera looks at. Beyond the
 * painting the colour of its edge goes on.
 */
export function hangBackdrop(texture: THREE.Texture, { aspect, view }: THREE.PerspectiveCamera): void {
  const wide = SHARE * Math.max(1, aspect);
  const tall = SHARE * Math.max(1, 1 / aspect);
  const [right, down] = view?.enabled
    ? [view.offsetX / view.fullWidth, view.offsetY / view.fullHeight]
    : [0, 0];
  texture.repeat.set(wide, tall);
  texture.offset.set(0.5 - wide * (0.5 - right), 0.5 - tall * (0.5 + down));
}

let rings: THREE.Texture | undefined;
/** The rings of light that lie behind whatever stands by itself. */
export function eveningRings(camera: THREE.PerspectiveCamera): THREE.Texture {
  rings ??= backdrop(THREE, EVENING);
  hangBackdrop(rings, camera);
  return rings;
}
