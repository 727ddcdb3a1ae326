import * as THREE from 'three';
import type { Ink } from '../../../objects/kit/canvas';

/** A painted surface: what it looks like, and how high it lies, in greys. */
export interface Painted {
  colours: HTMLCanvasElement;
  heights: HTMLCanvasElement;
}

export function drawn(width: number, height: number, draw: (ink: Ink) => void): HTMLCanvasElement {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  // Heights are read again. A canvas in the graphics card would make the page wait for each of them.
  draw(canvas.getContext('2d', { willReadFrequently: true })!);
  return canvas;
}

/** Colours a field of values from 0 to 1: the first colour for 0, the last for 1, the others evenly between. */
export function ramp(values: Float32Array, width: number, colours: string[]): HTMLCanvasElement {
  const height = values.length / width;
  return drawn(width, height, (ink) => {
    const image = ink.createImageData(width, height);
    // One 32-bit number a point is three times as quick as its four bytes.
    const pixels = new Uint32Array(image.data.buffer);
    const stops = colours.map((colour) => Number.parseInt(colour.slice(1), 16));
    const shades = Uint32Array.from({ length: 256 }, (_, at) => shade(stops, at / 255));
    for (let at = 0; at < values.length; at++)
      pixels[at] = shades[Math.max(0, Math.min(255, Math.round(values[at]! * 255)))]!;
    ink.putImageData(image, 0, 0);
  });
}

function shade(colours: number[], place: number): number {
  const way = place * (colours.length - 1);
  const step = Math.min(colours.length - 2, Math.floor(way));
  const share = way - step;
  const channel = (shift: number) =>
    Math.round(
      ((colours[step]! >> shift) & 255) * (1 - share) + ((colours[step + 1]! >> shift) & 255) * share,
    );
  return ((255 << 24) | (channel(0) << 16) | (channel(8) << 8) | channel(16)) >>> 0;
}

export const greys = (values: Float32Array, width: number) => ramp(values, width, ['#000000', '#ffffff']);

/** Lays a grey grain over what is drawn: mid-grey changes nothing, the rest darkens or lightens it. */
export function grain(ink: Ink, tile: HTMLCanvasElement, strength: number): void {
  const { width, height } = ink.canvas;
  ink.save();
  ink.resetTransform();
  ink.globalCompositeOperation = 'overlay';
  ink.globalAlpha = strength;
  ink.fillStyle = ink.createPattern(tile, 'repeat')!;
  ink.fillRect(0, 0, width, height);
  ink.restore();
}

/** A texture that has no picture yet. Wrapped, it repeats as often as asked; otherwise it ends at its edge. */
export function blank(repeat?: [x: number, y: number]): THREE.Texture {
  const texture = new THREE.Texture();
  texture.anisotropy = 8;
  if (repeat) {
    texture.wrapS = texture.wrapT = THREE.RepeatWrapping;
    texture.repeat.set(...repeat);
  }
  return texture;
}

/** Hands a canvas to the graphics card. */
export function picture(canvas: HTMLCanvasElement, repeat?: [x: number, y: number]): THREE.Texture {
  const texture = blank(repeat);
  texture.image = canvas;
  texture.needsUpdate = true;
  return texture;
}
