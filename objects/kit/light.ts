import type { Group, Texture, WebGLRenderer } from 'three';
import type { Three } from '../contract';
import { createCanvas, css } from './canvas';

interface Mood {
  key: number;
  keyPower: number;
  fill: number;
  fillPower: number;
  ground: number;
  skyPower: number;
  /** Behind the object, from the lit middle to the edges; the tone curve makes these colours deeper. */
  backdrop: [number, number, number];
}

const MOODS: Record<string, Mood> = {
  signature: {
    ...{ key: 0xffdcaa, keyPower: 3.5, fill: 0xa9bcff, fillPower: 0.9, ground: 0x7a6050, skyPower: 0.55 },
    backdrop: [0x40539a, 0x2f3c6c, 0x232c4c],
  },
  day: {
    ...{ key: 0xfff6e6, keyPower: 3.9, fill: 0xcfe0ff, fillPower: 1.2, ground: 0x6a6254, skyPower: 1 },
    backdrop: [0x7ba2f4, 0x5474b5, 0x3d537f],
  },
  sunset: {
    ...{ key: 0xffb06a, keyPower: 3.8, fill: 0xff9a84, fillPower: 0.7, ground: 0x4a2418, skyPower: 0.5 },
    backdrop: [0xf47a12, 0x994a21, 0x5c2e20],
  },
  night: {
    ...{ key: 0xffc98a, keyPower: 1.9, fill: 0x6f8cec, fillPower: 0.7, ground: 0x11182e, skyPower: 0.3 },
    backdrop: [0x323e71, 0x252d51, 0x1b223d],
  },
};

/** An evening at cards: little is mirrored, and the room fades into the colour of the page. */
export const EVENING: Mood = {
  ...{ key: 0xffc27a, keyPower: 1.05, fill: 0x6f8cf0, fillPower: 0.27, ground: 0x0d1226, skyPower: 0 },
  backdrop: [0x34437e, 0x2a3463, 0x232c4c],
};
export const EVENING_EXPOSURE = 1.25;

/** What gold wants to see around it: a bright white room, brighter still at the windows. */
export const SHOWCASE: Mood = {
  ...{ key: 0xfff1dc, keyPower: 4.6, fill: 0xffffff, fillPower: 3, ground: 0x7c756c, skyPower: 0 },
  backdrop: [0xf4f0ea, 0xd2cdc8, 0x8a8078],
};

/** The card studio has names of its own for them. */
const ALSO: Record<string, string> = { studio: 'signature', gold: 'sunset', cyber: 'night', daylight: 'day' };

export const moodOf = (name: unknown): Mood => MOODS[ALSO[String(name)] ?? String(name)] ?? MOODS.signature!;

/** One warm lamp from above, a cool window opposite, and a thin light from behind that draws the outline. */
export function studioLights(THREE: Three, reach: number, mood: Mood): Group {
  const lights = new THREE.Group();
  lights.name = 'Éclairage';
  const directed = (colour: number, power: number, x: number, y: number, z: number) => {
    const light = new THREE.DirectionalLight(colour, power);
    light.position.set(x, y, z).multiplyScalar(reach);
    lights.add(light, light.target);
    return light;
  };
  const key = directed(mood.key, mood.keyPower, 1.6, 3, 1.9);
  key.castShadow = true;
  key.shadow.mapSize.set(2048, 2048);
  key.shadow.normalBias = 0.015 * reach;
  key.shadow.radius = 5;
  Object.assign(key.shadow.camera, {
    ...{ left: -1.7 * reach, right: 1.7 * reach, top: 1.7 * reach, bottom: -1.7 * reach },
    ...{ near: 0.2 * reach, far: 8 * reach },
  });
  directed(mood.fill, mood.fillPower, -2.4, 1.3, 1.2);
  directed(mood.fill, mood.fillPower * 1.4, -0.8, 1.6, -2.6);
  lights.add(new THREE.HemisphereLight(0xffffff, mood.ground, mood.skyPower));
  return lights;
}

const reflected = new WeakMap<WebGLRenderer, Map<Mood, Texture>>();

/** What polished parts reflect. Costly to make, so all objects of a page share it as long as its renderer lives. */
export function reflections(THREE: Three, renderer: WebGLRenderer, mood: Mood): Texture {
  const made = reflected.get(renderer) ?? new Map<Mood, Texture>();
  reflected.set(renderer, made);
  if (!made.has(mood)) made.set(mood, reflectRoom(THREE, renderer, mood));
  return made.get(mood)!;
}

/** A dark room with a warm lamp overhead and a tall window. */
function reflectRoom(THREE: Three, renderer: WebGLRenderer, mood: Mood): Texture {
  const scene = new THREE.Scene();
  const geometry = new THREE.BoxGeometry(1, 1, 1);
  const materials = new Set<{ dispose(): void }>();
  const panel = (colour: number, power: number, at: number[], size: number[]) => {
    const material = new THREE.MeshBasicMaterial({ side: THREE.DoubleSide });
    material.color.set(colour).convertSRGBToLinear().multiplyScalar(power);
    materials.add(material);
    const mesh = new THREE.Mesh(geometry, material);
    mesh.position.fromArray(at);
    mesh.scale.fromArray(size);
    scene.add(mesh);
  };
  panel(mood.backdrop[1], 0.8, [0, 0, 0], [20, 12, 20]);
  panel(mood.ground, 0.8, [0, -5.5, 0], [19, 0.4, 19]);
  panel(mood.key, mood.keyPower * 1.6, [2, 5.4, 1], [3, 0.2, 2.4]);
  panel(mood.key, mood.keyPower * 0.7, [9, 1, 3], [0.2, 5, 3]);
  panel(mood.fill, mood.fillPower * 2.4, [-9, 1.5, -1], [0.2, 7, 5]);
  panel(mood.fill, mood.fillPower * 1.2, [0, 2, -9], [9, 2, 0.2]);
  const generator = new THREE.PMREMGenerator(renderer);
  const { texture } = generator.fromScene(scene, 0.03);
  generator.dispose();
  geometry.dispose();
  for (const material of materials) material.dispose();
  return texture;
}

/** The wall behind an object shown alone: flat rings of light, as behind the mascot on the home page. */
export function backdrop(THREE: Three, mood: Mood): Texture {
  const { canvas, ink } = createCanvas(1024, 1024);
  const [middle, , edge] = mood.backdrop;
  ink.fillStyle = css(edge);
  ink.fillRect(0, 0, 1024, 1024);
  for (const radius of [470, 360, 250]) {
    ink.fillStyle = css(middle, 0.34);
    ink.beginPath();
    ink.arc(512, 512, radius, 0, 7);
    ink.fill();
  }
  const texture = new THREE.CanvasTexture(canvas);
  texture.encoding = THREE.sRGBEncoding;
  return texture;
}
