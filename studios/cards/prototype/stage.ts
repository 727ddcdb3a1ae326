import * as THREE from 'three';
import { moodOf, reflections } from '../../../objects/kit/light';
import { frameFence } from '../../runtime/frame-fence';

type Point = [x: number, y: number, z: number];

interface Plan {
  fov: number;
  eye: Point;
  ambient: number;
  /** Colour, power and place of each lamp. */
  lamps: [colour: number, power: number, ...at: Point][];
  /** Whether metal mirrors a room, which takes a while to prepare. */
  isMirrored?: boolean;
  /** How the renderer turns light into colours. */
  colours: Pick<THREE.WebGLRenderer, 'outputEncoding' | 'toneMapping' | 'toneMappingExposure'>;
}

export interface Stage {
  /** Everything that stands on the stage. */
  group: THREE.Group;
  /** From how far one looks. A stage that is narrower than this (width by height) shows everything smaller. */
  look(distance: number, narrowest?: number): void;
  /** What a part under this point of the window, or what it belongs to, is tagged with. */
  pick(x: number, y: number, tag: string): string | undefined;
  /** Costs nothing while the stage can't be seen or the last picture isn't finished. */
  render(): void;
}

/** Puts a stage into a container, behind the controls that lie there. Fails where there are no 3D graphics. */
export function openStage(container: HTMLElement, plan: Plan): Stage {
  const canvas = document.createElement('canvas');
  // The library would complain to the console first.
  const context = canvas.getContext('webgl2', { antialias: true });
  if (!context) throw new Error('No 3D graphics here.');
  const renderer = new THREE.WebGLRenderer({ canvas, context, alpha: true });
  renderer.setPixelRatio(Math.min(devicePixelRatio || 1, 2));
  Object.assign(renderer, plan.colours);
  container.prepend(canvas);

  const scene = new THREE.Scene();
  if (plan.isMirrored) scene.environment = reflections(THREE, renderer, moodOf('studio'));
  scene.add(new THREE.AmbientLight(0xffffff, plan.ambient));
  for (const [colour, power, ...at] of plan.lamps) {
    const lamp = new THREE.DirectionalLight(colour, power);
    lamp.position.set(...at);
    scene.add(lamp);
  }
  const group = new THREE.Group();
  scene.add(group);
  const camera = new THREE.PerspectiveCamera(plan.fov, 1, 0.1, 100);
  camera.position.set(...plan.eye);

  const fence = frameFence(context);
  let restUntil = 0;
  function draw(): void {
    const began = performance.now();
    renderer.render(scene, camera);
    fence.set();
    // Without a graphics card a picture can hold up the whole page, which then gets time for everything else.
    requestAnimationFrame(() => {
      const now = performance.now();
      if (now - began > 100) restUntil = now + Math.min(1500, 2 * (now - began));
    });
  }
  function render(): void {
    if (container.clientWidth && performance.now() >= restUntil && fence.isReady()) draw();
  }

  let narrowest = 0;
  function aim(): void {
    camera.zoom = narrowest ? Math.min(1, camera.aspect / narrowest) : 1;
    camera.updateProjectionMatrix();
  }

  function handleResize3DCanvases(): void {
    const { clientWidth, clientHeight } = container;
    if (!clientWidth) return;
    camera.aspect = clientWidth / clientHeight;
    aim();
    // This wipes the picture.
    renderer.setSize(clientWidth, clientHeight, false);
    draw();
  }
  new ResizeObserver(handleResize3DCanvases).observe(container);

  const ray = new THREE.Raycaster();
  return {
    ...{ group, render },
    look(distance, widest = 0) {
      camera.position.z = distance;
      narrowest = widest;
      aim();
    },
    pick(x, y, tag) {
      const { left, top, width, height } = canvas.getBoundingClientRect();
      // The last picture may be older than what stands here now.
      for (const part of [camera, group]) part.updateMatrixWorld();
      ray.setFromCamera({ x: (2 * (x - left)) / width - 1, y: 1 - (2 * (y - top)) / height }, camera);
      for (const hit of ray.intersectObject(group, true)) {
        for (let part: THREE.Object3D | null = hit.object; part; part = part.parent)
          if (part.userData[tag]) return part.userData[tag];
      }
      return undefined;
    },
  };
}
