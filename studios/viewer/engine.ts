import * as THREE from 'three';
import { OrbitControls } from 'three/examples/jsm/controls/OrbitControls';
import { clamp } from '../../shared/values';
import { createCameraNavigation } from '../runtime/camera-navigation';
import { watchGraphics } from '../runtime/graphics-loss';
import { createMemory } from '../runtime/memory';
import { asPicture, linkInPeace } from '../runtime/shaders';
import { createSparseViewNavigation } from '../runtime/sparse-view';
import { createStillShadows } from '../runtime/still-shadows';
import type { GuardedControls } from './camera-presets';
import { type Engine, report, viewer } from './state';

const GROUND = 0x0a1224;

const lessMotion = matchMedia('(prefers-reduced-motion: reduce)');

const keepShadows = createStillShadows();

let forgetGraphics = () => {};

/** Pictures without any difference after which the viewer rests. */
const CALM = 3;
/** Seconds after which everything that moves on its own has arrived. */
const ARRIVED = 10;

let nextFrame = 0;
let lastFrame = 0;
let calm = 0;
/** Seconds for which the object has been seen. */
let elapsed = 0;

function createRenderer(): THREE.WebGLRenderer {
  try {
    return new THREE.WebGLRenderer({
      antialias: true,
      preserveDrawingBuffer: true,
      powerPreference: 'high-performance',
    });
  } catch {
    throw new Error('Le moteur WebGL n’a pas pu démarrer.');
  }
}

export function ensureEngine(): Engine {
  if (viewer.engine) return viewer.engine;
  const renderer = createRenderer();
  renderer.setPixelRatio(Math.min(devicePixelRatio, innerWidth < 700 ? 1.25 : 1.5));
  renderer.outputEncoding = THREE.sRGBEncoding;
  renderer.toneMapping = THREE.ACESFilmicToneMapping;
  renderer.physicallyCorrectLights = true;
  renderer.shadowMap.enabled = true;
  renderer.shadowMap.type = THREE.PCFSoftShadowMap;
  renderer.debug.checkShaderErrors = false;
  linkInPeace(renderer);
  forgetGraphics = watchGraphics(renderer, (message) => report({ type: 'error', message }));
  document.body.prepend(renderer.domElement);

  const scene = new THREE.Scene();
  scene.background = new THREE.Color(GROUND);
  const camera = new THREE.PerspectiveCamera(40, innerWidth / Math.max(1, innerHeight), 0.02, 250);
  const controls: GuardedControls = new OrbitControls(camera, renderer.domElement);
  Object.assign(controls, { enableDamping: true, dampingFactor: 0.16, minDistance: 0.12, maxDistance: 160 });
  const navigation = createSparseViewNavigation(camera, controls, createCameraNavigation(camera, controls));
  controls.kvCameraNavigation = navigation;
  controls.addEventListener('change', () => {
    navigation.constrain();
    keepDrawing();
  });
  // Some pictures on an object arrive after it.
  THREE.DefaultLoadingManager.onLoad = keepDrawing;

  viewer.engine = { scene, camera, renderer, controls, navigation };
  resize();
  keepDrawing();
  return viewer.engine;
}

/** The part of the window that the application leaves free. */
const freeArea = () => viewer.viewport ?? { x: 0, y: 0, width: innerWidth, height: innerHeight };

/** The canvas covers the window; the picture is framed in its free part. */
export function resize(): void {
  if (!viewer.engine) return;
  const { camera, renderer } = viewer.engine;
  const { x, y, width, height } = freeArea();
  const tall = Math.max(1, height);
  camera.aspect = width / tall;
  camera.setViewOffset(width, tall, -x, -y, innerWidth, innerHeight);
  renderer.setSize(innerWidth, innerHeight, false);
  fitBackdrop();
}

/** The backdrop covers the window without being stretched, its middle as near to the object as it reaches. */
export function fitBackdrop(): void {
  const backdrop = viewer.engine?.scene.background;
  if (!(backdrop instanceof THREE.Texture)) return;
  const { width, height } = backdrop.image as HTMLCanvasElement;
  const scale = Math.max(innerWidth / width, innerHeight / height);
  const across = innerWidth / (width * scale);
  const down = innerHeight / (height * scale);
  const area = freeArea();
  const x = (area.x + area.width / 2) / innerWidth;
  const y = 1 - (area.y + area.height / 2) / innerHeight;
  backdrop.repeat.set(across, down);
  backdrop.offset.set(clamp(0.5 - across * x, 0, 1 - across), clamp(0.5 - down * y, 0, 1 - down));
}

/** After anything that may change the picture: it is drawn until nothing moves any more. */
export function keepDrawing(): void {
  calm = 0;
  if (viewer.engine) nextFrame ||= requestAnimationFrame(run);
}
document.addEventListener('visibilitychange', keepDrawing);

function run(now: number): void {
  nextFrame = 0;
  if (document.hidden || !viewer.isActive) return;
  const step = clamp((now - lastFrame) / 1000, 0, 0.08);
  lastFrame = now;
  drawFrame(step);
  calm = hasMoved() ? 0 : calm + 1;
  if (calm < CALM) nextFrame ||= requestAnimationFrame(run);
}

const { note, hasChanged } = createMemory();
/** What only comes ever nearer to its place has arrived once nobody sees the difference. */
const noteSeen = (value: number) => note(Math.round(value * 5000));

/** Whether anything is elsewhere, or lit otherwise, than in the picture before. */
function hasMoved(): boolean {
  const { scene, camera } = viewer.engine!;
  camera.matrixWorld.elements.forEach(noteSeen);
  scene.traverseVisible((node) => {
    note(node.id);
    noteSeen((node as Partial<THREE.Light>).intensity ?? 0);
    node.matrixWorld.elements.forEach(noteSeen);
  });
  return hasChanged();
}

export function drawFrame(step = 0): void {
  const { engine, object, values, roomContext, roomView } = viewer;
  if (!engine) return;
  const { scene, camera, renderer, controls, navigation } = engine;
  const isStill = viewer.reduceMotion || lessMotion.matches;
  if (!isStill) elapsed += step;
  object?.update(elapsed, isStill ? ARRIVED : step, { camera });
  controls.enableDamping = !isStill;
  controls.autoRotate = Boolean(values.autoOrbit || values.autoRotate) && !isStill;
  controls.update();
  navigation.constrain();
  roomContext?.update(camera, { view: roomView });
  if (scene.fog instanceof THREE.Fog && roomContext) {
    // It begins behind the room, wherever the eye is.
    const size = roomContext.bounds.getSize(new THREE.Vector3()).length();
    scene.fog.near = camera.position.distanceTo(controls.target) + size * 0.3;
    scene.fog.far = scene.fog.near + size * 2.5;
  }
  scene.updateMatrixWorld();
  keepShadows(scene);
  asPicture(() => renderer.render(scene, camera));
}

/** The last object's backdrop went with it. */
export function clearScene(): void {
  if (!viewer.engine) return;
  viewer.engine.scene.background = new THREE.Color(GROUND);
  viewer.engine.scene.environment = null;
  viewer.engine.scene.fog = null;
}

export function releaseEngine(): void {
  if (!viewer.engine) return;
  const { renderer, controls, navigation } = viewer.engine;
  cancelAnimationFrame(nextFrame);
  nextFrame = 0;
  THREE.DefaultLoadingManager.onLoad = () => {};
  navigation.dispose();
  controls.dispose();
  renderer.dispose();
  forgetGraphics();
  renderer.forceContextLoss();
  renderer.domElement.remove();
  viewer.engine = undefined;
}
