/*
 * Turns a canvas of painted heights into a picture of surface directions. The wrapper reads the
 * bytes back, runs them through the filter and draws the result on a second canvas of the same
 * size. Only the red byte of a point counts as its height, so the heights should be painted in
 * greys.
 */
import type { Texture } from 'three';
import { paintedLater } from './later';
import { drawn } from './sheet';

/**
 * The way a surface faces at each point, as a colour, from the heights around it (Sobel's filter; opposite edges
 * meet). Pictures count their rows downwards and the graphics card upwards, hence the two signs.
 */
export function normalsOf(heights: Uint8ClampedArray, width: number, height: number, strength: number) {
  const normals = new Uint8ClampedArray(heights.length);
  const slope = strength / 255;
  for (let y = 0; y < height; y++) {
    const above = ((y + height - 1) % height) * width;
    const row = y * width;
    const below = ((y + 1) % height) * width;
    for (let x = 0; x < width; x++) {
      // Zero is falsy, so the first column takes width - 1 as its left neighbour.
      const left = (x || width) - 1;
      const right = x + 1 === width ? 0 : x + 1;
      const topLeft = heights[(above + left) * 4]!;
      const topRight = heights[(above + right) * 4]!;
      const lowLeft = heights[(below + left) * 4]!;
      const lowRight = heights[(below + right) * 4]!;
      const beside = heights[(row + right) * 4]! - heights[(row + left) * 4]!;
      const under = heights[(below + x) * 4]! - heights[(above + x) * 4]!;
      const normalX = -(topRight - topLeft + 2 * beside + lowRight - lowLeft) * slope;
      const normalY = (lowLeft - topLeft + 2 * under + lowRight - topRight) * slope;
      // Scales the direction (x, y, 1) to length one and halves it, so that adding 0.5 brings
      // -1..1 into 0..1. A full step up to the right at strength 3.5 gives x = -1020 * 3.5 / 255 =
      // -14, hence red 0 and blue 136.
      const half = 0.5 / Math.sqrt(normalX * normalX + normalY * normalY + 1);
      const at = (row + x) * 4;
      normals[at] = Math.floor((normalX * half + 0.5) * 255);
      normals[at + 1] = Math.floor((normalY * half + 0.5) * 255);
      normals[at + 2] = Math.floor((half + 0.5) * 255);
      normals[at + 3] = 255;
    }
  }
  return normals;
}

export function heightCanvasToNormalTexture(
  paintHeights: () => HTMLCanvasElement,
  strength = 3.5,
  repeatX = 1,
  repeatY = 1,
): Texture {
  return paintedLater(() => {
    const canvas = paintHeights();
    const { width, height } = canvas;
    const heights = canvas.getContext('2d')!.getImageData(0, 0, width, height).data;
    return drawn(width, height, (ink) =>
      ink.putImageData(new ImageData(normalsOf(heights, width, height, strength), width, height), 0, 0),
    );
  }, [repeatX, repeatY]);
}
