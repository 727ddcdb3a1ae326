import * as THREE from 'three';
import { OrbitControls } from 'three/examples/jsm/controls/OrbitControls.js';
import { page } from '../page';
import type { Triple } from './assemble';

interface Stage {
  background: number;
  fog: number;
  /** Vertical field of view in degrees, and how far the camera sees. */
  view: [angle: number, far: number];
  eye: Triple;
  target: Triple;
  exposure: number;
  damping: number;
  /** The lowest the camera may go, as a share of half a turn: it may look at the table's underside. */
  lowest: number;
  farthest: number;
}

/** Scene, camera, renderer and controls: what a table page has before any light falls into it. */
export function setUpStage(stage: Stage): THREE.WebGLRenderer {
  page.scene = new THREE.Scene();
  page.scene.background = new THREE.Color(stage.background);
  page.scene.fog = new THREE.FogExp2(stage.background, stage.fog);

  page.camera = new THREE.PerspectiveCamera(stage.view[0], innerWidth / innerHeight, 0.1, stage.view[1]);
  page.camera.position.set(...stage.eye);

  const renderer = new THREE.WebGLRenderer({ antialias: true, powerPreference: 'high-performance' });
  renderer.setSize(innerWidth, innerHeight);
  renderer.setPixelRatio(Math.min(devicePixelRatio, 2));
  renderer.shadowMap.enabled = true;
  renderer.shadowMap.type = THREE.PCFSoftShadowMap;
  renderer.toneMapping = THREE.ACESFilmicToneMapping;
  renderer.toneMappingExposure = stage.exposure;
  renderer.outputEncoding = THREE.sRGBEncoding;
  document.getElementById('canvas-container')!.append(renderer.domElement);
  // Whoever asks each shader for errors waits for the graphics card, and the application's page with it.
  renderer.debug.checkShaderErrors = false;
  page.renderer = renderer;

  page.controls = new OrbitControls(page.camera, renderer.domElement);
  page.controls.enableDamping = true;
  page.controls.dampingFactor = stage.damping;
  page.controls.maxPolarAngle = Math.PI * stage.lowest;
  page.controls.minDistance = 1.8;
  page.controls.maxDistance = stage.farthest;
  page.controls.target.set(...stage.target);
  return renderer;
}

/** The key light, whose shadows lie on the table. */
export function keyLight(
  colour: number,
  intensity: number,
  at: Triple,
  box: number,
  far: number,
  bias: number,
) {
  const light = new THREE.DirectionalLight(colour, intensity);
  light.position.set(...at);
  light.castShadow = true;
  light.shadow.mapSize.set(1024, 1024);
  Object.assign(light.shadow.camera, { left: -box, right: box, top: box, bottom: -box, near: 1, far });
  light.shadow.bias = bias;
  return light;
}

export function placed<T extends THREE.Object3D>(object: T, ...at: Triple): T {
  object.position.set(...at);
  return object;
}
