import { mkdir, writeFile } from 'node:fs/promises';
import { chromium } from '@playwright/test';
import type * as THREE from 'three';
import type { CollectionRuntime } from '../../objects/contract';
import { findChromium } from '../chromium';
import { buildObjects } from './build';
import { modelId, previewPath, SOURCES } from './collections';
import { FONTS, fontPath, readFont } from './fonts';
import { bundleRuntime } from './runtime';

// Photographs the previews of the prepared objects: all of them, or those whose id begins with an argument or whose
// name holds one. Each stands alone on a transparent ground, cut at its outline: the screens bring the ground that
// they need. Beside each stands what it costs to draw in a salon.
//   npm run photograph:objects atelier-seats atelier-tables-04 wagon-salon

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

/** Without accents, capitals and typographic signs, as one types a name in a shell. */
const plain = (text: string) =>
  text
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .replace(/[^a-z\d]+/gi, '-')
    .toLowerCase();

const wanted = process.argv.slice(2).map(plain);
const isWanted = (id: string, name: string) =>
  !wanted.length || wanted.some((word) => id.startsWith(word) || plain(name).includes(word));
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
  const chosen = models
    .map(({ number, name }) => ({ id: modelId(collection, number), name }))
    .filter(({ id, name }) => isWanted(id, name));
  if (!chosen.length) return;
  const page = await browser.newPage({ viewport: { width: 640, height: 480 } });
  page.on('pageerror', (error) => console.error(collection, error));
  page.on('console', (message) => message.type() === 'error' && console.error(collection, message.text()));
  await page.addScriptTag({ path: 'node_modules/three/build/three.js' });
  await page.evaluate(openStudio, { code: await bundleRuntime(collection), fonts });
  for (const { id, name } of chosen) {
    const picture = await page.evaluate(photograph, { id, collection });
    await writeFile(`objects/${previewPath(id)}`, Buffer.from(picture, 'base64'));
    const { triangles, calls } = await page.evaluate(weigh, id);
    console.log(`${id} ${name}: ${triangles} triangles, ${calls} calls`);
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
  const renderer = new THREE.WebGLRenderer({ alpha: true, preserveDrawingBuffer: true });
  // Drawn larger instead of smoothing edges: quicker without a graphics card.
  renderer.setSize(1600, 1200);
  renderer.setClearColor(0, 0);
  renderer.outputEncoding = THREE.sRGBEncoding;
  renderer.toneMapping = THREE.ACESFilmicToneMapping;
  renderer.physicallyCorrectLights = true;
  renderer.shadowMap.enabled = true;
  renderer.shadowMap.type = THREE.PCFSoftShadowMap;
  window.studio = { module, resourceUrls, renderer };
}

/** What the object asks of a graphics card in a salon, each time it is drawn. */
function weigh(id: string) {
  const { THREE, studio } = window;
  const { module, resourceUrls } = studio;
  const object = module.createCollectionObject(THREE, { id, presentation: 'object', resourceUrls });
  let [triangles, calls] = [0, 0];
  object.root.traverseVisible((node) => {
    if (!('isMesh' in node)) return;
    const { geometry, material, count = 1 } = node as THREE.InstancedMesh;
    triangles += ((geometry.index ?? geometry.attributes.position!).count / 3) * count;
    calls += Array.isArray(material) ? geometry.groups.length : 1;
  });
  object.dispose();
  return { triangles, calls };
}

async function photograph({ id, collection }: { id: string; collection: string }) {
  const LONGEST_SIDE = 600;
  const { THREE, studio } = window;
  const { module, resourceUrls, renderer } = studio;
  const scene = new THREE.Scene();
  const camera = new THREE.PerspectiveCamera(40, 4 / 3, 0.02, 250);
  // Cards have no stage when no surface is named; everything else loses its stand below.
  const config = { surface: 'none' };
  const object = module.createCollectionObject(THREE, {
    ...{ id, config, presentation: 'studio', scene, camera, renderer, resourceUrls },
  });
  for (const child of object.root.children) if (child.userData.kvEnvironment) child.visible = false;
  // A seat is known by its own outline, a deck by its box and its back.
  for (const name of ['Repose-pieds', 'Carte', 'Éventail']) {
    const aside = object.root.getObjectByName(name);
    if (aside) aside.parent!.remove(aside);
  }
  const { environment, exposure, fov } = object.renderSettings;
  scene.environment = environment;
  renderer.toneMappingExposure = exposure;
  const { theta, phi, radius, target } = object.framing.default;
  const middle = new THREE.Vector3(...target);
  const away = new THREE.Vector3().setFromSphericalCoords(radius, phi, theta);
  camera.fov = fov;
  camera.updateProjectionMatrix();
  const room = object.root.children.some((child) => 'isMesh' in child && child.name === 'Plancher');
  if (!room && collection !== 'atelier-cards') {
    const bounds = new THREE.Box3();
    for (const child of object.root.children) if (child.type === 'Group') bounds.expandByObject(child);
    bounds.getCenter(middle);
    away.setLength(bounds.getSize(new THREE.Vector3()).length() / 2 / Math.sin((fov * Math.PI) / 360));
  }

  const canvas = document.createElement('canvas');
  const ink = canvas.getContext('2d', { willReadFrequently: true })!;
  const { width, height } = renderer.domElement;

  // Steps back until the whole object is in the picture.
  for (;;) {
    camera.position.copy(middle).add(away);
    camera.lookAt(middle);
    camera.updateMatrixWorld();
    for (let frame = 0; frame < 45; frame++) object.update(0.6, 1 / 60, { camera });
    renderer.render(scene, camera);

    canvas.width = width;
    canvas.height = height;
    ink.drawImage(renderer.domElement, 0, 0);
    const { data } = ink.getImageData(0, 0, width, height);
    let [left, top, right, bottom] = [width, height, 0, 0];
    for (let at = 3; at < data.length; at += 4) {
      if (data[at]! < 12) continue;
      const x = ((at - 3) / 4) % width;
      const y = Math.floor(at / 4 / width);
      left = Math.min(left, x);
      right = Math.max(right, x + 1);
      top = Math.min(top, y);
      bottom = y + 1;
    }
    if (left === 0 || top === 0 || right === width || bottom === height) {
      away.multiplyScalar(1.12);
      continue;
    }
    const scale = LONGEST_SIDE / Math.max(right - left, bottom - top);
    canvas.width = Math.round((right - left) * scale);
    canvas.height = Math.round((bottom - top) * scale);
    ink.imageSmoothingQuality = 'high';
    ink.drawImage(
      renderer.domElement,
      ...([left, top, right - left, bottom - top] as const),
      ...([0, 0, canvas.width, canvas.height] as const),
    );
    // Not released before the page closes: the next object draws with the same compiled shaders.
    return canvas.toDataURL('image/webp', 0.8).split(',')[1]!;
  }
}

await mkdir('objects/previews', { recursive: true });
try {
  await Promise.all(SOURCES.map(photographCollection));
} finally {
  await browser.close();
}
// The registry names each picture with its digest.
await buildObjects();
