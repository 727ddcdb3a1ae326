/*
 * Keeps a canvas that serves as a texture and paints it anew for each frame. `liveGlass` has to
 * run first: it leaves canvas, context and texture in `page.animatedShaders`, where the update
 * finds them.
 */
import type { CanvasTexture } from 'three';
import { signature as page } from '../../page';
import { drawn, picture } from '../materials/sheet';

const WIDTH = 1024;
const HEIGHT = 512;

/** The picture under the holotable's glass. It stays blank until its first frame. */
export function liveGlass(): CanvasTexture {
  const canvas = drawn(WIDTH, HEIGHT, () => {});
  // `Object.assign` returns `animatedShaders` itself, so the new texture can be read straight from
  // the result.
  return Object.assign(page.animatedShaders, {
    cyberPlayfieldCanvas: canvas,
    cyberPlayfieldCtx: canvas.getContext('2d')!,
    cyberPlayfieldTex: picture(canvas),
  }).cyberPlayfieldTex;
}

/** Draws the circuit anew, with the band of light that runs over it. */
export function updateCyberPlayfieldShader(elapsed: number): void {
  const { cyberPlayfieldCtx: ink, cyberPlayfieldTex } = page.animatedShaders;
  if (!ink) return;
  // The opaque ground wipes the last frame; without it the translucent lines would pile up.
  ink.fillStyle = '#030812';
  ink.fillRect(0, 0, WIDTH, HEIGHT);
  ink.strokeStyle = 'rgba(0,240,255,.15)';
  ink.lineWidth = 1;
  ink.beginPath();
  for (let x = 0; x < WIDTH; x += 32) {
    ink.moveTo(x, 0);
    ink.lineTo(x, HEIGHT);
  }
  for (let y = 0; y < HEIGHT; y += 32) {
    ink.moveTo(0, y);
    ink.lineTo(WIDTH, y);
  }
  ink.stroke();

  // Runs from -50 to 570 in about 4.4 seconds. The band reaches 45 to each side, so at both ends
  // it lies outside the 512 rows and its jump back is not seen.
  const scan = ((140 * elapsed) % 620) - 50;
  const band = ink.createLinearGradient(0, scan - 45, 0, scan + 45);
  band.addColorStop(0, 'rgba(0,240,255,0)');
  band.addColorStop(0.5, 'rgba(0,240,255,.32)');
  band.addColorStop(1, 'rgba(0,240,255,0)');
  ink.fillStyle = band;
  ink.fillRect(0, scan - 45, WIDTH, 90);

  ink.strokeStyle = '#ff007f';
  ink.lineWidth = 4;
  ink.beginPath();
  ink.moveTo(120, 256);
  ink.lineTo(904, 256);
  ink.stroke();
  ink.lineWidth = 3;
  ink.strokeRect(470, 105, 84, 122);
  ink.strokeStyle = '#00f0ff';
  ink.fillStyle = 'rgba(0,240,255,.1)';
  for (const x of [280, 435, 589, 744]) {
    ink.strokeRect(x - 42, 285, 84, 122);
    ink.fillRect(x - 42, 285, 84, 122);
  }
  // Three uploads a canvas again only when told to.
  cyberPlayfieldTex!.needsUpdate = true;
}
