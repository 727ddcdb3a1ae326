import type * as THREE from 'three';
import type { OrbitControls } from 'three/examples/jsm/controls/OrbitControls';
import type { EffectComposer } from 'three/examples/jsm/postprocessing/EffectComposer';
import type { UnrealBloomPass } from 'three/examples/jsm/postprocessing/UnrealBloomPass';

/** The five tables that a studio page can show; the signature page also shows all of them side by side. */
export type ThemeKey = 'casino' | 'tavern' | 'cyber' | 'zen' | 'occult';

export interface CameraTransition {
  active: boolean;
  startPos: THREE.Vector3;
  endPos: THREE.Vector3;
  startTarget: THREE.Vector3;
  endTarget: THREE.Vector3;
  /** From 0 to 1. */
  progress: number;
  /** In seconds. */
  duration: number;
}

/** What both table pages hold: the scene and what moves in it. */
export interface TablePage {
  scene: THREE.Scene;
  camera: THREE.PerspectiveCamera;
  /** Missing where WebGL can't start. */
  renderer?: THREE.WebGLRenderer;
  controls: OrbitControls;
  clock: THREE.Clock;
  currentTheme: ThemeKey | 'all';
  tableModels: Partial<Record<ThemeKey, THREE.Group>>;
  rootTableGroup: THREE.Group;
  cameraTransition: CameraTransition;
  dirLight: THREE.DirectionalLight;
  rimLight: THREE.DirectionalLight;
  underLight: THREE.PointLight;
  ambientLight: THREE.AmbientLight;
  showParticles: boolean;
  isWireframe: boolean;
  particleSystem: THREE.Points;

  switchTableTheme(theme: ThemeKey | 'all', immediate?: boolean): void;
  setCameraPreset(preset: string): void;
  toggleParticles(): void;
  toggleWireframe(): void;
  toggleAutoRotate(): void;
  /** One frame; it asks for the next one first, with itself as the callback. */
  animate(): void;
  showToast(text: string): void;
  onWindowResize(): void;
}

/** What only the page with the furnished tables has. */
export interface InteractivePage {
  pointLight: THREE.PointLight;
  showSockets: boolean;
  gameplayGroup: THREE.Group;
  updatePBRSettings(): void;
  toggleSocketsOverlay(): void;
  triggerSpecialTableProp(silent?: boolean): void;
  dealNextCard(silent?: boolean): void;
  flipAllDealtCards(): void;
  resetCardsOnTable(silent?: boolean): void;
}

/** What only the page with the bare tables has. */
export interface SignaturePage {
  composer?: EffectComposer;
  bloomPass?: UnrealBloomPass;
  spotLight: THREE.SpotLight;
  showGodRays: boolean;
  dynamicLightOrbit: boolean;
  updateVFXSettings(): void;
  toggleGodRays(): void;
  toggleDynamicLight(): void;
}

/** What the runtime adds to a page; a page also runs with any part of it missing. */
// biome-ignore lint/suspicious/noEmptyInterface: every part of the runtime declares its own functions here.
export interface StudioRuntime {}

/**
 * The one record through which everything of a studio page reaches the rest. The files of a page replace each
 * other's functions by name, so a function is looked up here at the moment of the call and never imported. A part
 * that offers more declares it beside its code: `declare module '../page' { interface StudioRuntime { … } }`.
 */
export type StudioPage = TablePage &
  Partial<InteractivePage> &
  Partial<SignaturePage> &
  Partial<StudioRuntime>;

export const page = window as unknown as StudioPage;
