import { fitDefaultCamera, modelCameraPreset, placeCamera } from './camera-presets';
import { fitBackdrop } from './engine';
import { refreshBounds, standsOnBase } from './navigation';
import { applyRoomPreset, ensureRoomContext, updateSwitcher } from './room-views';
import { isRoom, viewer } from './state';

const INSIDE = ['interior', 'sofa'];
const OUTSIDE = ['overview', 'exterior'];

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
