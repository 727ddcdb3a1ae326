/*
 * Sets up a small three.js viewer and returns three functions that share its camera, controls and
 * model radius through the closure. `show` measures a model and fits target, distances and
 * viewpoint to it; `start` then connects camera changes and page visibility to drawing. Frames are
 * requested one at a time, and a drawn frame asks for the next while the camera still glides.
 */
import {
  ACESFilmicToneMapping,
  Box3,
  Color,
  DirectionalLight,
  HemisphereLight,
  type Object3D,
  PerspectiveCamera,
  PMREMGenerator,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three';
import { OrbitControls } from 'three/addons/controls/OrbitControls.js';
import { RoomEnvironment } from 'three/addons/environments/RoomEnvironment.js';

/** Where the camera stands, seen from the middle of a model that is 3 units large. */
const VIEWPOINTS: Record<string, Vector3> = {
  front: new Vector3(0, 0.8, 3),
  side: new Vector3(3, 0.8, 0),
  back: new Vector3(0, 0.8, -3),
  top: new Vector3(0, 3, 0.01),
  reset: new Vector3(2, 1.2, 3),
};

/** Shows one model in its own size, and draws only when something has changed. */
export function openStage(host: HTMLElement) {
  const renderer = new WebGLRenderer({ antialias: true });
  renderer.setPixelRatio(Math.min(devicePixelRatio, 1.5));
  renderer.toneMapping = ACESFilmicToneMapping;
  host.append(renderer.domElement);

  const scene = new Scene();
  scene.background = new Color('#102820');
  const generator = new PMREMGenerator(renderer);
  const surroundings = new RoomEnvironment();
  // The texture is all the scene needs from here, so the little room and the generator can be
  // released right after.
  scene.environment = generator.fromScene(surroundings, 0.04).texture;
  surroundings.dispose();
  generator.dispose();
  const sun = new DirectionalLight(0xffefd6, 2);
  sun.position.set(-3, 6, 5);
  scene.add(new HemisphereLight(0xfff5e6, 0x193327, 1.5), sun);

  const camera = new PerspectiveCamera(40, 1, 0.01, 200);
  const controls = new OrbitControls(camera, renderer.domElement);
  controls.enableDamping = true;
  let radius = 3;
  let pending = 0;

  function requestDraw(): void {
    // At most one frame is waiting, however many events ask for it.
    if (!pending && !document.hidden) pending = requestAnimationFrame(draw);
  }

  function draw(): void {
    // Cleared first, so that a change reported by `update` can already book the next frame.
    pending = 0;
    // Damping needs an update per frame, and the answer stays true until the movement has died
    // down.
    const isMoving = controls.update();
    renderer.render(scene, camera);
    if (isMoving) requestDraw();
  }

  function angle(viewpoint = 'reset'): void {
    const offset = VIEWPOINTS[viewpoint] ?? VIEWPOINTS.reset!;
    // The offsets are meant for a radius of 3 and grow with it. A longest side of 2 gives radius
    // 3.7, so the front view stands 3.7 in front and about 0.99 above the target.
    camera.position.copy(controls.target).addScaledVector(offset, radius / 3);
    controls.update();
  }

  new ResizeObserver(() => {
    const { clientWidth: width, clientHeight: height } = host;
    // A hidden host has no size, and dividing by its height would spoil the projection.
    if (!width || !height) return;
    renderer.setSize(width, height, false);
    camera.aspect = width / height;
    camera.updateProjectionMatrix();
    requestDraw();
  }).observe(host);

  return {
    angle,
    /** Puts a model into the middle of the picture; answers with its sides. */
    show(model: Object3D): Vector3 {
      scene.add(model);
      const box = new Box3().setFromObject(model);
      const sides = box.getSize(new Vector3());
      radius = 1.85 * Math.max(...sides.toArray());
      // Writes straight into the orbit target. Target, radius and limits must be set before
      // `angle` runs, since it places the camera from them.
      box.getCenter(controls.target);
      controls.minDistance = 0.2 * radius;
      controls.maxDistance = 4 * radius;
      angle();
      return sides;
    },
    /** From here on the picture follows whoever turns it. */
    start(): void {
      controls.addEventListener('change', requestDraw);
      document.addEventListener('visibilitychange', () => {
        if (!document.hidden) return requestDraw();
        cancelAnimationFrame(pending);
        // A cancelled frame never runs `draw`, so without this reset `requestDraw` would wait for
        // it forever.
        pending = 0;
      });
      requestDraw();
    },
  };
}
