/*
 * Shows a deck or a single special card in 3D on the page's canvas, steered by messages from the
 * parent window. Those messages are looked up in a table of actions that change the configuration,
 * the viewport or the model, and the page answers through tell. Frames are drawn on request only:
 * whatever changes the picture calls ask, and draw asks again while something still moves.
 * Listeners for the parent are attached after the pictures have loaded, so the parent has to wait
 * for 'ready' before it sends anything.
 */
import * as THREE from 'three';
import { OrbitControls } from 'three/examples/jsm/controls/OrbitControls';
import { moodOf, reflections } from '../../objects/kit/light';
import type { Rectangle } from '../../shared/protocol/studio';
import { asRecord, isRecord } from '../../shared/values';
import { page } from '../page';
import { watchGraphics } from '../runtime/graphics-loss';
import '../runtime/scroll-gestures';
import { CARD, type CardMesh, FRONT, kvCardModels } from './models';
import { preparePictures } from './pictures';
import { release } from './release';

/**
 * An unknown tier or spec falls back to the first one in the list. The open value counts only in
 * deck mode, and 'back' is the single card turned round.
 */
interface CardStudioConfig {
  tier: string;
  mode: 'deck' | 'card' | 'back';
  spec: string;
  open: number;
}

/** What the page offers to whoever shows it. */
export interface CardStudio {
  kvCardModels: typeof kvCardModels;
  kvCardStudio: {
    renderer: THREE.WebGLRenderer;
    scene: THREE.Scene;
    camera: THREE.PerspectiveCamera;
    controls: OrbitControls;
    /**
     * Replaced at each show, so it must be read anew rather than kept.
     */
    readonly item: THREE.Group;
    readonly config: CardStudioConfig;
    show(changes: Partial<CardStudioConfig>): void;
    dispose(): void;
  };
}

/** The game's own faces of the special cards. */
const CLASSIC_FACES: Record<string, string> = {
  spec_joker_red: 'joker-red',
  spec_joker_black: 'joker-black',
  spec_ace_spade: 'spades-A',
  spec_seven_heart: 'hearts-7',
  spec_jack_club: 'clubs-J',
  spec_king_diamond: 'diamonds-K',
  spec_queen_heart: 'hearts-Q',
  spec_two_wild: 'spades-2',
};

const EYE = [0, 0.25, 6.5] as const;
/** Frames that are drawn after each kind of input, so that the picture comes to rest. */
const SETTLE = { pointerdown: 1, pointermove: 12, wheel: 15 };
/**
 * Turns are in radians for each key press; at 0.15 a full turn sideways takes about 42 presses.
 */
const ARROWS: Record<string, [axis: 'x' | 'y', turn: number]> = {
  ArrowLeft: ['y', -0.15],
  ArrowRight: ['y', 0.15],
  ArrowUp: ['x', -0.1],
  ArrowDown: ['x', 0.1],
};

/**
 * The fixed fields come last so that the given ones cannot replace them. If the page stands alone,
 * parent is the window itself, and hear drops these messages because their source is not
 * 'korvane-cards-app'.
 */
const tell = (type: string, fields: object = {}) =>
  parent.postMessage({ ...fields, source: 'korvane-cards', type }, location.origin);

const sun = (colour: number, power: number, ...at: [number, number, number]) => {
  // The colours are written as sRGB values, while light is reckoned in linear ones.
  const light = new THREE.DirectionalLight(new THREE.Color(colour).convertSRGBToLinear(), power);
  light.position.set(...at);
  return light;
};

async function loadFaces(anisotropy: number): Promise<Map<string, THREE.Texture>> {
  const loader = new THREE.TextureLoader();
  const loaded = Object.entries(CLASSIC_FACES).map(async ([id, name]) => {
    const texture = await loader.loadAsync(new URL(`../assets/cards/${name}.webp`, location.href).href);
    texture.encoding = THREE.sRGBEncoding;
    texture.anisotropy = anisotropy;
    return [id, texture] as const;
  });
  // One picture that fails to load rejects the whole start, which is then reported as an error and
  // never reaches 'ready'.
  return new Map(await Promise.all(loaded));
}

async function start(): Promise<void> {
  // Must come before the first card is built: textures.ts paints only artwork that has finished
  // loading and keeps the result as long as the page lives.
  await preparePictures();
  const canvas = document.querySelector('canvas')!;
  const renderer = new THREE.WebGLRenderer({ canvas, antialias: true });
  // Limits the cost on dense screens: at a ratio of 3 this draws a quarter of the pixels.
  renderer.setPixelRatio(Math.min(devicePixelRatio, 1.5));
  renderer.outputEncoding = THREE.sRGBEncoding;
  renderer.physicallyCorrectLights = true;
  renderer.toneMapping = THREE.LinearToneMapping;
  renderer.toneMappingExposure = 1.7;
  renderer.shadowMap.enabled = true;
  renderer.shadowMap.type = THREE.PCFSoftShadowMap;
  const scene = new THREE.Scene();
  scene.background = new THREE.Color(0x101e41);
  scene.environment = reflections(THREE, renderer, moodOf('studio'));
  const key = sun(0xfffbeb, 1.35, 4, 6, 7);
  key.castShadow = true;
  key.shadow.mapSize.set(1024, 1024);
  key.shadow.normalBias = 0.02;
  key.shadow.radius = 4;
  // The light stands about 10 units from the middle, √(16 + 36 + 49), so the range from 4 to 16
  // reaches some 6 units either way. Parts outside this box cast no shadow. It is set before the
  // first frame, as a later change would need updateProjectionMatrix.
  Object.assign(key.shadow.camera, { left: -3, right: 3, top: 3, bottom: -3, near: 4, far: 16 });
  scene.add(new THREE.AmbientLight(0xffffff, 1.05), key, sun(0x38bdf8, 0.75, -5, -2, 5));
  const camera = new THREE.PerspectiveCamera(40, 1, 0.1, 100);
  // Set before the controls are made, because they remember this position and reset goes back to
  // it.
  camera.position.set(...EYE);
  const controls = new OrbitControls(camera, canvas);
  Object.assign(controls, {
    ...{ enablePan: false, enableDamping: true, dampingFactor: 0.16, minDistance: 3.5, maxDistance: 12 },
  });

  const config: CardStudioConfig = {
    tier: 'tier_1_free',
    mode: 'deck',
    spec: 'spec_joker_red',
    open: 0.35,
  };
  // An empty group, so that the first show has something to release.
  let item = new THREE.Group();
  let isActive = true;
  let isDisposed = false;
  /** On the salon screen every gesture belongs to the model. */
  let hasAllGestures = false;
  let viewport: Rectangle | undefined;
  let pending = 0;
  let settling = 0;

  const forgetGraphics = watchGraphics(renderer, (message) => tell('error', { message }));
  page.kvBindPageScroll!(canvas, tell, undefined, () => hasAllGestures);
  const faces = await loadFaces(Math.min(4, renderer.capabilities.getMaxAnisotropy()));

  function ask(): void {
    // Several requests before the next frame are merged into one drawing.
    if (!pending && !isDisposed) pending = requestAnimationFrame(draw);
  }

  function draw(): void {
    // Cleared first, because controls.update can fire 'change', which calls ask. With the old
    // number still in place that request would be lost.
    pending = 0;
    if (!isActive || isDisposed) return;
    const isMoving = controls.update() as unknown as boolean;
    renderer.render(scene, camera);
    // Tested before the count goes down: a pointerdown sets 1, so one frame draws and asks again,
    // and the next finds 0 and stops unless the damping still moves the camera.
    if (settling > 0 || isMoving) ask();
    settling = Math.max(0, settling - 1);
  }

  function releaseItem(): void {
    scene.remove(item);
    // Frees geometry and materials but leaves the textures, which the next model uses again.
    release(item);
  }

  function show(changes: Partial<CardStudioConfig>): void {
    Object.assign(config, changes);
    releaseItem();
    const { tiers, specials, card, deck } = kvCardModels;
    const tier = tiers.find(({ id }) => id === config.tier) ?? tiers[0]!;
    const special = specials.find(({ id }) => id === config.spec) ?? specials[0]!;
    item = config.mode === 'deck' ? deck(tier, config.open) : card(special, tier, special.id);
    // A copy, because shift empties it and the list of specials must stay whole. Card nodes have
    // to be met in the order of that list and must not outnumber it, or faces would be swapped or
    // an id would be missing.
    const shown = config.mode === 'deck' ? [...specials] : [special];
    item.traverse((node) => {
      node.castShadow = node.receiveShadow = true;
      if (node.name === CARD) showFace(node as CardMesh, shown.shift()!.id);
    });
    item.rotation.y = config.mode === 'back' ? Math.PI : 0;
    scene.add(item);
    controls.target.set(0, 0.15, 0);
    ask();
  }

  function showFace(card: CardMesh, id: string): void {
    // Freed here because release could no longer find the material once it has been replaced. The
    // new one ignores lights and tone mapping, so the artwork keeps its own colours. Each special
    // card needs an entry in CLASSIC_FACES.
    card.material[FRONT]!.dispose();
    card.material[FRONT] = new THREE.MeshBasicMaterial({ map: faces.get(id)!, toneMapped: false });
    card.userData.classicFace = CLASSIC_FACES[id];
  }

  function resize(): void {
    const { x, y, width, height } = viewport ?? { x: 0, y: 0, width: innerWidth, height: innerHeight };
    const tall = Math.max(1, height);
    camera.aspect = width / tall;
    // The canvas covers the window while the model is centred in the viewport. With x 100 and
    // width 400, the view begins at −100, so the middle at 200 appears at 300. This call also
    // applies the new aspect.
    camera.setViewOffset(width, tall, -x, -y, innerWidth, innerHeight);
    renderer.setSize(innerWidth, innerHeight, false);
    ask();
  }

  function reset(): void {
    controls.reset();
    item.rotation.set(0, config.mode === 'back' ? Math.PI : 0, 0);
    ask();
  }

  const actions: Record<string, (message: Record<string, unknown>) => void> = {
    viewport(message) {
      viewport = message.viewport as Rectangle | undefined;
      resize();
    },
    configure(message) {
      hasAllGestures = Boolean(message.universe);
      show(asRecord(message.config));
      // Draws at once instead of waiting for a frame, so that an active studio has its new picture
      // before 'configured' goes out. The requestId is handed back for the parent to match.
      draw();
      tell('configured', { requestId: message.requestId, tier: config.tier });
    },
    flip() {
      item.rotation.y += Math.PI;
      ask();
    },
    reset,
    active({ value }) {
      isActive = Boolean(value);
      if (isActive) ask();
    },
  };

  function hear({ source, origin, data }: MessageEvent): void {
    if (source !== parent || origin !== location.origin || !isRecord(data)) return;
    // Only the table's own keys count, so an inherited name such as 'toString' finds no action.
    if (data.source !== 'korvane-cards-app' || !Object.hasOwn(actions, String(data.action))) return;
    actions[data.action as string]!(data);
  }

  function dispose(): void {
    if (isDisposed) return;
    // Set before anything is freed, so that a late ask or draw does nothing and a second call
    // returns early.
    isDisposed = true;
    cancelAnimationFrame(pending);
    forgetGraphics();
    removeEventListener('message', hear);
    removeEventListener('resize', resize);
    controls.dispose();
    releaseItem();
    // After releaseItem, which leaves textures alone; these belong to this studio and nothing else
    // here frees them.
    for (const texture of faces.values()) texture.dispose();
    renderer.dispose();
    renderer.forceContextLoss();
  }

  for (const [type, frames] of Object.entries(SETTLE))
    canvas.addEventListener(
      type,
      () => {
        settling = frames;
        ask();
      },
      { passive: true },
    );
  canvas.addEventListener('keydown', (event) => {
    // Other keys keep their usual effect. The arrows work only while the canvas has focus, and
    // their scrolling is suppressed.
    if (!Object.hasOwn(ARROWS, event.key)) return;
    event.preventDefault();
    const [axis, turn] = ARROWS[event.key]!;
    item.rotation[axis] += turn;
    ask();
  });
  controls.addEventListener('change', ask);
  document.addEventListener('visibilitychange', () => actions.active!({ value: !document.hidden }));
  addEventListener('resize', resize);
  addEventListener('message', hear);
  // A page that the browser keeps for the way back may be shown again and still needs its
  // graphics, so only a final departure disposes.
  addEventListener('pagehide', ({ persisted }) => persisted || dispose());

  resize();
  show({});
  Object.assign(window, {
    kvCardStudio: {
      ...{ renderer, scene, camera, controls, show, dispose },
      // These two stay getters outside the spread, which would copy the value of the moment and
      // leave item pointing at a released model after the next show.
      get item() {
        return item;
      },
      get config() {
        return config;
      },
    },
  });
  tell('ready');
}

Object.assign(window, { kvCardModels });
start().catch((failure: Error) => tell('error', { message: failure.message }));
