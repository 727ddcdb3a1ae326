import { mkdir, writeFile } from 'node:fs/promises';
import { chromium } from '@playwright/test';
import type * as THREE from 'three';
import type { CollectionRuntime } from '../../objects/contract';
import { findChromium } from '../chromium';
import { modelId, previewPath, SOURCES } from './collections';
import { FONTS, fontPath, readFont } from './fonts';
import { bundleRuntime } from './runtime';

// Photographs the previews of the prepared objects: all of them, or those whose id begins with an argument.
//   npx tsx tools/objects/photograph.ts atelier-seats atelier-tables-04

interface Studio {
  module: CollectionRuntime;
  resourceUrls: Record<string, string>;
  renderer: THREE.WebGLRenderer;
}
declare global {
  interface Window {
    THREE: typeof THREE;
    studio: Studio;
  }
}

const wanted = process.argv.slice(2);
const browser = await chromium.launch({
  executablePath: findChromium(),
  args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--ignore-gpu-blocklist'],
});

const fonts = Object.fromEntries(
  await Promise.all(
    FONTS.map(async (font) => [fontPath(font), (await readFont(font)).toString('base64')] as const),
  ),
);

async function photographCollection({ id: collection, models }: (typeof SOURCES)[number]) {
  const ids = models
    .map((_, index) => modelId(collection, index + 1))
    .filter((id) => !wanted.length || wanted.some((start) => id.startsWith(start)));
  if (!ids.length) return;
  const page = await browser.newPage({ viewport: { width: 480, height: 360 } });
  page.on('pageerror', (error) => console.error(collection, error));
  page.on('console', (message) => message.type() === 'error' && console.error(collection, message.text()));
  await page.addScriptTag({ path: 'node_modules/three/build/three.js' });
  await page.evaluate(openStudio, { code: await bundleRuntime(collection), fonts });
  for (const id of ids) {
    const picture = await page.evaluate(photograph, { id, collection });
    await writeFile(`objects/${previewPath(id)}`, Buffer.from(picture, 'base64'));
  }
  await page.close();
}

async function openStudio({ code, fonts }: { code: string; fonts: Record<string, string> }) {
  const address = URL.createObjectURL(new Blob([code], { type: 'text/javascript' }));
  const module: CollectionRuntime = await import(address);
  const resourceUrls = Object.fromEntries(
    Object.entries(fonts).map(([path, data]) => [path, `data:font/ttf;base64,${data}`]),
  );
  await module.prepareCollectionAssets({ resourceUrls, document });
  const { THREE } = window;
  const renderer = new THREE.WebGLRenderer({ preserveDrawingBuffer: true });
  // Drawn at twice the size instead of smoothing edges: quicker without a graphics card.
  renderer.setSize(960, 720);
  renderer.outputEncoding = THREE.sRGBEncoding;
  renderer.toneMapping = THREE.ACESFilmicToneMapping;
  renderer.physicallyCorrectLights = true;
  renderer.shadowMap.enabled = true;
  renderer.shadowMap.type = THREE.PCFSoftShadowMap;
  window.studio = { module, resourceUrls, renderer };
}

async function photograph({ id, collection }: { id: string; collection: string }) {
  const { THREE, studio } = window;
  const { module, resourceUrls, renderer } = studio;
  const scene = new THREE.Scene();
  const camera = new THREE.PerspectiveCamera(40, 4 / 3, 0.02, 250);
  const object = module.createCollectionObject(THREE, {
    ...{ id, config: {}, presentation: 'studio', scene, camera, renderer, resourceUrls },
  });
  const { background, environment, exposure, fov } = object.renderSettings;
  scene.background = background;
  scene.environment = environment;
  renderer.toneMappingExposure = exposure;
  const { theta, phi, radius, target } = object.framing.default;
  const middle = new THREE.Vector3(...target);
  const away = new THREE.Vector3().setFromSphericalCoords(radius, phi, theta);
  camera.fov = fov;
  const room = object.root.children.some((child) => 'isMesh' in child && child.name === 'Plancher');
  if (!room && collection !== 'atelier-cards') {
    // As the object viewer does: keep the direction, fill the frame with the object.
    const bounds = new THREE.Box3();
    for (const child of object.root.children) if (child.type === 'Group') bounds.expandByObject(child);
    bounds.getCenter(middle);
    const direction = away.clone().normalize();
    const right = new THREE.Vector3(0, 1, 0).cross(direction).normalize();
    const up = direction.clone().cross(right);
    const tall = Math.tan((fov * Math.PI) / 360);
    let distance = 0.2;
    for (let corner = 0; corner < 8; corner++) {
      const point = new THREE.Vector3(
        corner & 1 ? bounds.max.x : bounds.min.x,
        corner & 2 ? bounds.max.y : bounds.min.y,
        corner & 4 ? bounds.max.z : bounds.min.z,
      ).sub(middle);
      const near = point.dot(direction);
      distance = Math.max(
        distance,
        near + Math.abs(point.dot(right)) / (tall * (4 / 3)),
        near + Math.abs(point.dot(up)) / tall,
      );
    }
    away.setLength(distance * 0.98);
  }
  camera.position.copy(middle).add(away);
  camera.lookAt(middle);
  camera.updateProjectionMatrix();
  camera.updateMatrixWorld();
  for (let frame = 0; frame < 45; frame++) object.update(0.6, 1 / 60, { camera });
  renderer.render(scene, camera);

  const canvas = document.createElement('canvas');
  canvas.width = 480;
  canvas.height = 360;
  const ink = canvas.getContext('2d')!;
  ink.imageSmoothingQuality = 'high';
  ink.drawImage(renderer.domElement, 0, 0, 480, 360);
  // Not released before the page closes: the next object draws with the same compiled shaders.
  return canvas.toDataURL('image/webp', 0.84).split(',')[1]!;
}

await mkdir('objects/previews', { recursive: true });
try {
  await Promise.all(SOURCES.map(photographCollection));
} finally {
  await browser.close();
}
