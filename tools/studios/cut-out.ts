/*
 * Renders the scene once on black and once on white, works out each pixel's opacity from the
 * difference, then crops to the outline and scales the result. The answer is bare base64 without
 * the data URL prefix. The scene's background must be a colour, and it stays white afterwards.
 */
import type * as THREE from 'three';

declare global {
  interface Window {
    cutOut: typeof cutOut;
  }
}

/**
 * A picture of what stands in the scene, on a transparent ground and cut at its outline. It runs in the page, which
 * gets it before anything else.
 */
export function cutOut(renderer: THREE.WebGLRenderer, scene: THREE.Scene, camera: THREE.Camera): string {
  const LONGEST_SIDE = 600;
  const { width, height } = renderer.domElement;
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width, height });
  const ink = canvas.getContext('2d', { willReadFrequently: true })!;
  const ground = scene.background as THREE.Color;
  const shoot = (colour: number) => {
    ground.set(colour);
    renderer.render(scene, camera);
    ink.drawImage(renderer.domElement, 0, 0);
    return ink.getImageData(0, 0, width, height);
  };
  // What changes with the ground behind it is ground.
  const [onBlack, onWhite] = [shoot(0x000000), shoot(0xffffff)];
  const { data } = onBlack;
  let [left, top, right, bottom] = [width, height, 0, 0];
  for (let at = 0; at < data.length; at += 4) {
    // Green speaks for all three channels. A pixel with green 100 on black and 228 on white has a
    // cover of 255 - 128 = 127, and its own green is 100 * 255 / 127, about 201. A cover of 0
    // skips the division.
    const cover = 255 - (onWhite.data[at + 1]! - data[at + 1]!);
    for (const channel of [at, at + 1, at + 2]) data[channel] = cover && (data[channel]! * 255) / cover;
    data[at + 3] = cover;
    // Fainter pixels keep their alpha but do not widen the outline.
    if (cover < 12) continue;
    const [x, y] = [(at / 4) % width, Math.floor(at / 4 / width)];
    left = Math.min(left, x);
    right = Math.max(right, x + 1);
    top = Math.min(top, y);
    bottom = y + 1;
  }
  ink.putImageData(onBlack, 0, 0);

  // An outline of 900 by 450 becomes 600 by 300; a smaller one is enlarged.
  const scale = LONGEST_SIDE / Math.max(right - left, bottom - top);
  const picture = document.createElement('canvas');
  picture.width = Math.round((right - left) * scale);
  picture.height = Math.round((bottom - top) * scale);
  const pen = picture.getContext('2d')!;
  pen.imageSmoothingQuality = 'high';
  pen.drawImage(
    canvas,
    ...([left, top, right - left, bottom - top] as const),
    ...([0, 0, picture.width, picture.height] as const),
  );
  return picture.toDataURL('image/png').split(',')[1]!;
}
