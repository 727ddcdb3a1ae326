// @vitest-environment happy-dom
import { BoxGeometry, Mesh, Object3D, PerspectiveCamera } from 'three';
import { OrbitControls } from 'three/examples/jsm/controls/OrbitControls';
import { beforeEach, describe, expect, it } from 'vitest';
import type { CameraPreset } from '../../shared/object-registry';
import { fitDefaultCamera, modelCameraPreset, moveCamera, placeCamera } from './camera-presets';

/**
 * A level view from distance 2, with a target off the origin so that a forgotten offset would
 * show. Later fields win, so a test names only what it changes.
 */
const preset = (changes: Partial<CameraPreset> = {}): CameraPreset => ({
  ...{ theta: 0, phi: Math.PI / 2, radius: 2, target: [1, 2, 3] },
  ...changes,
});

let camera: PerspectiveCamera;
let controls: OrbitControls;
// Camera and controls are new for each test, because the tests alter their limits, aspect and
// position.
beforeEach(() => {
  camera = new PerspectiveCamera(40, 2);
  controls = new OrbitControls(camera, document.createElement('canvas'));
});
const distance = () => camera.position.distanceTo(controls.target);

describe('the camera of a single object', () => {
  it.each([
    [2, 2],
    [0.5, 2 * 2.2],
    [0.1, 2 * 5.5],
  ])('stands farther back the narrower the picture (%f : 1)', (aspect, expected) => {
    // The factor is 1.1 divided by the aspect, never below 1, and the aspect counts as at least
    // 0.2. An aspect of 0.5 gives 2.2; 0.1 is treated as 0.2 and gives 5.5.
    placeCamera(camera, controls, preset(), aspect);
    expect(controls.target.toArray()).toEqual([1, 2, 3]);
    expect(distance()).toBeCloseTo(expected);
  });

  it('is never exactly overhead, where it would lose its bearings', () => {
    placeCamera(camera, controls, preset({ phi: 0 }));
    expect(controls.getPolarAngle()).toBeCloseTo(0.04);
    // Forty steps of 0.12 make 4.8, more than half a turn, so the last ones must run into the
    // limit.
    for (let step = 0; step < 40; step++) moveCamera(camera, controls, 'tiltDown');
    expect(controls.getPolarAngle()).toBeCloseTo(Math.PI - 0.06);
  });

  it('steps within the limits of its controls and leaves other commands alone', () => {
    controls.minDistance = 1.9;
    placeCamera(camera, controls, preset());
    expect(moveCamera(camera, controls, 'rotateRight')).toBe(true);
    expect(controls.getAzimuthalAngle()).toBeCloseTo(0.22);
    // One step would lead from 2 to 1.6, but the minimum distance holds it at 1.9.
    moveCamera(camera, controls, 'zoomIn');
    expect(distance()).toBeCloseTo(1.9);
    const before = camera.position.clone();
    expect(moveCamera(camera, controls, 'inspectPart')).toBe(false);
    expect(camera.position).toEqual(before);
  });

  it('fits the whole object into the picture', () => {
    // With aspect 1, width and height bind equally. The explicit 2 keeps `placeCamera` from adding
    // distance for a narrow picture.
    camera.aspect = 1;
    placeCamera(camera, controls, preset({ target: [0, 0, 0] }), 2);
    // An object without meshes has empty bounds, so the camera stays put.
    fitDefaultCamera(camera, controls, new Object3D());
    expect(distance()).toBeCloseTo(2);
    fitDefaultCamera(camera, controls, new Object3D().add(new Mesh(new BoxGeometry(1, 1, 1))));
    // The nearest corners lie 0.5 towards the eye and 0.5 to the side; half of the 40 degree field
    // is a ninth of pi. With the margin of 1.13 this is about 2.12.
    expect(distance()).toBeCloseTo((0.5 + 0.5 / Math.tan(Math.PI / 9)) * 1.13);
  });

  it('takes the angle of the object itself before the one that its list names', () => {
    // The radii only tell the presets apart in a failure message, since `toBe` compares identity.
    const [own, listed, usual] = [preset({ radius: 5 }), preset({ radius: 6 }), preset({ radius: 7 })];
    const object = { framing: { default: usual, presets: { top: own, duo: own }, fov: 40 } };
    const model = { presentation: { cameraPresets: { top: listed, sofa: listed } } } as never;
    expect(modelCameraPreset(object, model, { cameraPreset: 'top' })).toBe(own);
    expect(modelCameraPreset(object, model, { cameraPreset: 'sofa', cameraMode: 'duo' })).toBe(listed);
    expect(modelCameraPreset(object, model, { cameraMode: 'duo' })).toBe(own);
    expect(modelCameraPreset(object, model, {})).toBe(usual);
  });
});
