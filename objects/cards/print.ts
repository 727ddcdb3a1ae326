import type { CanvasTexture, Material } from 'three';
import type { ObjectOptions } from '../contract';
import { createCanvas, type Ink } from '../kit/canvas';
import { reflections, SHOWCASE } from '../kit/light';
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

/** Metal is seen by what it mirrors: kept from the dimness that suits paper, gold looks like gold. */
export function polish<M extends Material>(material: M, { THREE }: Workshop, { renderer }: ObjectOptions): M {
  if (renderer)
    Object.assign(material, { envMap: reflections(THREE, renderer, SHOWCASE), envMapIntensity: 1 });
  return material;
}

/** Light and shade as on metal that was burnished by hand; laid on what is already drawn, or by itself. */
export function burnish(ink: Ink, size: number, alone = false) {
  const light = (share: number) => `rgba(255, 251, 232, ${share})`;
  const shade = (share: number) => `rgba(${alone ? '12, 10, 22' : '110, 52, 0'}, ${share})`;
  const leaf = ink.createLinearGradient(0, 0, size * 0.7, size);
  [light(0.5), shade(0.16), light(0.62), shade(0.2), light(0.34), shade(0.34)].forEach((colour, index) => {
    leaf.addColorStop(index / 5, colour);
  });
  if (!alone) ink.globalCompositeOperation = 'source-atop';
  ink.fillStyle = leaf;
  ink.fillRect(0, 0, size, size);
}
