import * as THREE from 'three';

/** A lamp panel of the painted studio: an ellipse of light that fades out. */
export interface Softbox {
  at: [x: number, y: number];
  size: [x: number, y: number];
  colour: [red: number, green: number, blue: number];
  strength: number;
  /** How strong it still is two thirds of the way out; without it the light falls evenly. */
  halfway?: number;
}

export interface Panorama {
  /** From the ceiling down to the floor. */
  walls: [position: number, colour: string][];
  innerRadius: number;
  lamps: Softbox[];
}

/** What metal and varnish reflect: a photographer's studio, painted all around the table. */
export function paintEnvironment(
  renderer: THREE.WebGLRenderer,
  { walls, innerRadius, lamps }: Panorama,
): THREE.Texture {
  const canvas = document.createElement('canvas');
  canvas.width = 1024;
  canvas.height = 512;
  const ink = canvas.getContext('2d')!;
  const ground = ink.createLinearGradient(0, 0, 0, canvas.height);
  for (const [position, colour] of walls) ground.addColorStop(position, colour);
  ink.fillStyle = ground;
  ink.fillRect(0, 0, canvas.width, canvas.height);
  for (const { at, size, colour, strength, halfway } of lamps) {
    const light = ink.createRadialGradient(...at, innerRadius, ...at, size[0]);
    light.addColorStop(0, `rgba(${colour},${strength})`);
    if (halfway !== undefined) light.addColorStop(0.65, `rgba(${colour},${halfway})`);
    light.addColorStop(1, `rgba(${colour},0)`);
    ink.fillStyle = light;
    ink.beginPath();
    ink.ellipse(...at, ...size, 0, 0, Math.PI * 2);
    ink.fill();
  }

  const picture = new THREE.CanvasTexture(canvas);
  picture.mapping = THREE.EquirectangularReflectionMapping;
  picture.encoding = THREE.sRGBEncoding;
  const generator = new THREE.PMREMGenerator(renderer);
  const { texture } = generator.fromEquirectangular(picture);
  picture.dispose();
  generator.dispose();
  return texture;
}
