import type { CanvasTexture } from 'three';
import { createCanvas, type Ink } from '../kit/canvas';
import type { Finish, Workshop } from '../kit/workshop';

/** A card in the studio, in its units of about an inch. */
export const CARD_WIDTH = 2.5;
export const CARD_HEIGHT = 3.5;

export const PRINT: Finish = { rough: 0.5, coat: 0.25, print: true };

/** A picture of any size: cards are not square, and memory is short on phones. */
export function print(
  { THREE, own }: Workshop,
  width: number,
  height: number,
  draw: (ink: Ink) => void,
): CanvasTexture {
  const { canvas, ink } = createCanvas(width, height);
  draw(ink);
  const texture = own(new THREE.CanvasTexture(canvas));
  texture.anisotropy = 8;
  texture.encoding = THREE.sRGBEncoding;
  return texture;
}
