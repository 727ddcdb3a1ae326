import * as THREE from 'three';
import { fitDefaultCamera, modelCameraPreset, placeCamera } from './camera-presets';
import { fitBackdrop } from './engine';
import { refreshBounds, standsOnBase } from './navigation';
import { applyRoomPreset, ensureRoomContext, updateSwitcher } from './room-views';
import { isRoom, viewer } from './state';

const INSIDE = ['interior', 'sofa'];
const OUTSIDE = ['overview', 'exterior'];

type Ground = THREE.Mesh<THREE.BufferGeometry, THREE.MeshStandardMaterial>;
/** Lit by the sun of a room, this share of the sky's colour comes out a little lighter than the sky. */
const GROUND_SHARE = 0.5;

/** Around a room the ground of the stage goes on until it is lost in the colour of the sky. */
function openSky(scene: THREE.Scene): void {
  if (!(scene.background instanceof THREE.Texture)) return;
  const backdrop = scene.background.image as HTMLCanvasElement;
  const [red, green, blue] = backdrop.getContext('2d')!.getImageData(0, 0, 1, 1).data;
  // About what the tone curve makes of the backdrop's edge; it reaches neither a plain ground nor fog.
  const sky = new THREE.Color((red! / 255) * 0.45, (green! / 255) * 0.6, (blue! / 255) * 0.9);
  scene.background = sky;
  scene.fog = new THREE.Fog(sky.getHex());
  viewer.roomContext?.root.traverse((node) => {
    if (node.userData.kvTerrain) (node as Ground).material.color.copy(sky).multiplyScalar(GROUND_SHARE);
  });
}

/** Moves the camera to the angle that the settings name. */
export function frameObject(): void {
  const { engine, object, item, values } = viewer;
  if (!engine || !object || !item) return;
  viewer.focus = undefined;
  refreshBounds();
  placeCamera(engine.camera, engine.controls, modelCameraPreset(object, item, values));
}

/** Shows what the object says about its light and its ground; `reframe` also moves the camera. */
export function applyAppearance({ reframe }: { reframe: boolean }): void {
  const { engine, object, item, values } = viewer;
  if (!engine || !object || !item) return;
  const preset = String(values.cameraPreset ?? '');
  if (isRoom()) {
    if (reframe)
      viewer.roomView = INSIDE.includes(preset) ? 'interior' : OUTSIDE.includes(preset) ? 'exterior' : 'auto';
    ensureRoomContext();
  }
  const { scene, camera, renderer, controls, navigation } = engine;
  const { background, environment, exposure, fov } = object.renderSettings;
  if (background) scene.background = background;
  if (isRoom()) openSky(scene);
  fitBackdrop();
  scene.environment = environment ?? null;
  renderer.toneMappingExposure = exposure ?? 1.12;
  camera.fov = fov ?? object.framing.fov ?? 40;
  camera.updateProjectionMatrix();

  if (reframe) {
    frameObject();
    const isUsual =
      ['', 'overview'].includes(preset) && ['duo', undefined].includes(values.cameraMode as string);
    if (!isRoom() && isUsual)
      fitDefaultCamera(camera, controls, object.root, {
        ignoreStudioBase: standsOnBase() && item.kind !== 'cards',
      });
  }
  refreshBounds();
  navigation.constrain();
  if (reframe && ['overview', 'exterior', 'interior'].includes(preset)) applyRoomPreset();
  updateSwitcher();
}
