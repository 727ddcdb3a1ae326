/*
 * Assembles the record that the other functions of the 3D room work on: renderer, scene, lights,
 * cameras, controls and empty collections. `createRoom` builds these first, then fills in the
 * materials, puts the groups into the scene and connects the canvas events. The handlers pass the
 * room on to functions for dragging, keys and saving the camera. Changes ask for a frame through
 * `requestDraw`.
 */
import {
  ACESFilmicToneMapping,
  Color,
  DirectionalLight,
  Group,
  HemisphereLight,
  OrthographicCamera,
  PCFShadowMap,
  PerspectiveCamera,
  PMREMGenerator,
  PointLight,
  Scene,
  type Texture,
  Vector3,
  WebGLRenderer,
} from 'three';
import { OrbitControls } from 'three/addons/controls/OrbitControls.js';
import { RoomEnvironment } from 'three/addons/environments/RoomEnvironment.js';
import { pointerDown, pointerMove, pointerUp } from './arrange';
import { REACH, saveCamera } from './camera';
import { requestDraw } from './frame';
import { updateFurniture } from './furniture';
import { pressKey } from './keyboard';
import { setupMaterials } from './materials';
import { qualityPolicy } from './quality';
import type { Room, RoomMaterials, RoomMode } from './record';
import { resize } from './resize';
import { isArranging } from './selection';
import { surfaceOf } from './surface';

/**
 * Upper limit for the pixel ratio: a screen with ratio 3 starts at 1.35, which saves many pixels
 * per frame.
 */
const SHARPEST = 1.35;

function createRenderer(): WebGLRenderer {
  const renderer = new WebGLRenderer({ antialias: true, powerPreference: 'high-performance' });
  renderer.setPixelRatio(Math.min(devicePixelRatio || 1, SHARPEST));
  renderer.toneMapping = ACESFilmicToneMapping;
  renderer.shadowMap.enabled = true;
  renderer.shadowMap.type = PCFShadowMap;
  renderer.domElement.className = 'room3d-canvas';
  return renderer;
}

/** Soft light from everywhere, for brass and lacquer to reflect. */
function createReflections(renderer: WebGLRenderer): Texture {
  const generator = new PMREMGenerator(renderer);
  const surroundings = new RoomEnvironment();
  // Just the texture outlives this function; the generator and its scene are released below.
  const { texture } = generator.fromScene(surroundings, 0.04);
  surroundings.dispose();
  generator.dispose();
  return texture;
}

function createScene(renderer: WebGLRenderer): Scene {
  const scene = new Scene();
  scene.background = new Color(0x112a22);
  scene.environment = createReflections(renderer);
  scene.environmentIntensity = 0.55;
  return scene;
}

function createSun(): DirectionalLight {
  const sun = new DirectionalLight(0xffdda5, 2.4);
  sun.position.set(-3, 7, 5);
  sun.castShadow = true;
  const { shadow } = sun;
  shadow.mapSize.set(1024, 1024);
  // Shifts the depth comparison a little, so that lit surfaces do not draw stripes of shadow on
  // themselves.
  shadow.bias = -0.0006;
  // Shadows exist only inside this box of 14 by 14 units. Spread over 1024 pixels, that makes
  // about 0.014 units per shadow pixel; a larger box would blur them.
  Object.assign(shadow.camera, { left: -7, right: 7, top: 7, bottom: -7, near: 0.5, far: 22 });
  return sun;
}

function createControls(camera: PerspectiveCamera, canvas: HTMLCanvasElement): OrbitControls {
  const controls = new OrbitControls(camera, canvas);
  controls.dampingFactor = 0.09;
  controls.rotateSpeed = 0.55;
  // The same limits hold for the arrow keys in `orbitByKey`, so mouse and keyboard cannot reach
  // different views.
  controls.minDistance = REACH.near;
  controls.maxDistance = REACH.far;
  controls.minPolarAngle = REACH.steep;
  controls.maxPolarAngle = REACH.flat;
  controls.target.set(0, 0.8, 0);
  return controls;
}

/** The empty room with its lights and cameras. Nothing has been loaded yet. */
export function createRoom(host: HTMLElement, mode: RoomMode): Room {
  const renderer = createRenderer();
  const canvas = renderer.domElement;
  const camera = new PerspectiveCamera(43, 1, 0.1, 80);
  const lamp = new PointLight(0xffc57f, 25, 11, 2);
  lamp.position.set(3, 2.4, -4.5);

  // Some members need the finished record, so materials begin as an empty object. The empty
  // signature and the ask time of minus infinity mean that nothing has been built or asked yet.
  const room: Room = {
    host,
    mode,
    isPortrait: false,
    isReady: false,
    renderer,
    scene: createScene(renderer),
    camera,
    controls: createControls(camera, canvas),
    overhead: new OrthographicCamera(-5, 5, 5, -5, 0.1, 40),
    fill: new HemisphereLight(0xffebd0, 0x15372b, 1.3),
    sun: createSun(),
    lamp,
    architecture: new Group(),
    furniture: new Group(),
    actors: new Group(),
    signature: '',
    tablePosition: new Vector3(),
    tableScale: new Vector3(1, 1, 1),
    seats: [],
    pickable: [],
    materials: {} as RoomMaterials,
    namedMaterials: new Map(),
    textures: new Map(),
    templates: new Map(),
    library: new Map(),
    wantedModels: [],
    pileDistance: 1.1,
    frame: 0,
    lastDrawn: 0,
    budget: {},
    device: {},
    deviceAsked: Number.NEGATIVE_INFINITY,
    quality: qualityPolicy(),
    // These closures read `room` when they are called, which must not happen before the literal is
    // complete.
    requestDraw: () => requestDraw(room),
    resize: () => resize(room),
    rebuild: () => updateFurniture(room),
  };
  // Has to run before furniture is built, since until now the materials are just the placeholder.
  room.materials = setupMaterials(room);
  room.scene.add(room.fill, room.sun, room.lamp, room.architecture, room.furniture, room.actors);
  listen(room, canvas);
  return room;
}

function listen(room: Room, canvas: HTMLCanvasElement): void {
  room.controls.addEventListener('change', room.requestDraw);
  room.controls.addEventListener('end', () => {
    // While pieces are being arranged, letting go of the mouse does not store a new view.
    if (!isArranging(room)) saveCamera(room);
  });
  canvas.addEventListener('pointerdown', (event) => pointerDown(room, event));
  canvas.addEventListener('pointermove', (event) => pointerMove(room, event));
  canvas.addEventListener('pointerup', (event) => pointerUp(room, event));
  // A cancelled pointer ends the drag like a release; otherwise `room.drag` would stay set and the
  // piece would not be settled.
  canvas.addEventListener('pointercancel', (event) => pointerUp(room, event));
  canvas.addEventListener('keydown', (event) => pressKey(room, event));
  // While the graphics card is away, the flat salon shows again.
  canvas.addEventListener('webglcontextlost', (event) => {
    // Without this the browser does not give the context back, and the restored event would not
    // come.
    event.preventDefault();
    surfaceOf(room)?.classList.remove('room3d-ready');
  });
  canvas.addEventListener('webglcontextrestored', () => {
    // Pictures are sent to the card again by themselves; this one was drawn there.
    room.scene.environment = createReflections(room.renderer);
    surfaceOf(room)?.classList.add('room3d-ready');
    // Nothing is drawn unasked, so the canvas would stay empty until the next change.
    room.requestDraw();
  });
}
