import type * as THREE from 'three';
import type { OrbitControls } from 'three/examples/jsm/controls/OrbitControls';
import type { EffectComposer } from 'three/examples/jsm/postprocessing/EffectComposer';
import type { UnrealBloomPass } from 'three/examples/jsm/postprocessing/UnrealBloomPass';
import type { ThemeKey } from '../shared/protocol/studio';

export type { ThemeKey };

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

/** What the lights move towards since the last change of theme. */
export interface LightState {
  dirColor: THREE.Color;
  dirIntensity: number;
  dirPos: THREE.Vector3;
  ambColor: THREE.Color;
  ambIntensity: number;
  bgColor: THREE.Color;
  /** The point light of the page with the furnished tables. */
  pointColor?: THREE.Color;
  pointIntensity?: number;
  pointPos?: THREE.Vector3;
  /** The spot light and the light cone of the page with the bare tables. */
  spotColor?: THREE.Color;
  spotIntensity?: number;
  godRayColor?: THREE.Color;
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
  /** Texts and lights of each theme; their fields differ between the two pages. */
  TABLE_SPECS: Partial<
    Record<
      ThemeKey | 'all',
      { title: string; subtitle: string; lights: { bgColor: number; bloomStrength?: number } }
    >
  >;
  tableModels: Partial<Record<ThemeKey, THREE.Group>>;
  rootTableGroup: THREE.Group;
  targetLightState?: LightState;
  cameraTransition: CameraTransition;
  dirLight: THREE.DirectionalLight;
  rimLight: THREE.DirectionalLight;
  underLight: THREE.PointLight;
  ambientLight: THREE.AmbientLight;
  showParticles: boolean;
  isWireframe: boolean;
  particleSystem: THREE.Points;
  particleVelocities: THREE.Vector3[];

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

/** The parts of the furnished tables that move; a table that was never built has left its keys empty. */
export interface AnimatedProps {
  casinoDynamicStack?: THREE.Object3D;
  casinoChipPulse: number;
  runeSlabMat?: THREE.MeshStandardMaterial;
  candleFlameInner?: THREE.Object3D;
  candleFlameOuter?: THREE.Object3D;
  candleGlow?: THREE.Object3D;
  cyberCoreRings: THREE.Object3D[];
  cyberTimerSegments: THREE.Mesh<THREE.BufferGeometry, THREE.MeshBasicMaterial>[];
  cyberHolos: THREE.Object3D[];
  zenSteamParticles: THREE.Mesh<THREE.BufferGeometry, THREE.MeshBasicMaterial>[];
  zenTimerStone?: THREE.Object3D;
  occultAstrolabeOuter?: THREE.Object3D;
  occultAstrolabeInner?: THREE.Object3D;
  occultSkullFlame?: THREE.Object3D;
  occultHourglass?: THREE.Object3D;
  occultHourglassTargetRot: number;
  occultScaleBeam?: THREE.Object3D;
  occultPanLeft?: THREE.Object3D;
  occultPanRight?: THREE.Object3D;
}

/** A card of the demonstration, on the table or on its way there. */
export interface DealtCard {
  mesh: THREE.Mesh;
  slotIndex: number;
  isFaceUp: boolean;
  animating: boolean;
  progress: number;
  startPos: THREE.Vector3;
  endPos: THREE.Vector3;
  /** About the card's long side: 0 is face up, half a turn face down. */
  startRotZ: number;
  endRotZ: number;
}

/** What only the page with the furnished tables has. */
export interface InteractivePage {
  pointLight: THREE.PointLight;
  animatedProps: AnimatedProps;
  showSockets: boolean;
  gameplayGroup: THREE.Group;
  deckMeshGroup: THREE.Group;
  dealtCards: DealtCard[];
  cardTextures: { back: THREE.Texture; fronts: THREE.Texture[] };
  UNIVERSAL_SOCKETS: Record<'deckPlayer' | 'timerProp' | 'currencyProp', THREE.Vector3> & {
    cardSlots: THREE.Vector3[];
  };
  raycaster: THREE.Raycaster;
  mouse: THREE.Vector2;
  hoveredObject: THREE.Object3D | null;
  socketsHelperGroup: THREE.Group;
  socketDOMLabels: { element: HTMLElement; position: THREE.Vector3 }[];
  frameCount: number;
  lastFpsTime: number;
  updatePBRSettings(): void;
  toggleSocketsOverlay(): void;
  toggleInspector(): void;
  triggerSpecialTableProp(silent?: boolean): void;
  /** Brings whatever was set going on the table to its end at once. */
  restTableProps(): void;
  dealNextCard(silent?: boolean): void;
  flipSingleCard(card: DealtCard): void;
  flipAllDealtCards(): void;
  resetCardsOnTable(silent?: boolean): void;
  buildCasinoTableHD(): void;
  buildTavernTableHD(): void;
  buildCyberTableHD(): void;
  buildZenTableHD(): void;
  buildOccultTableHD(): void;
}

/** The parts and materials of the bare tables that move. */
export interface AnimatedShaders {
  tavernRuneMat?: THREE.MeshStandardMaterial;
  cyberPlayfieldCanvas?: HTMLCanvasElement;
  cyberPlayfieldCtx?: CanvasRenderingContext2D;
  cyberPlayfieldTex?: THREE.CanvasTexture;
  cyberCoreRings: THREE.Object3D[];
  zenWaterRingMat?: THREE.Material;
  occultVelvetMat?: THREE.MeshStandardMaterial;
  occultAstrolabeOuter?: THREE.Object3D;
  occultAstrolabeInner?: THREE.Object3D;
}

/** What only the page with the bare tables has. */
export interface SignaturePage {
  composer?: EffectComposer | null;
  bloomPass?: UnrealBloomPass;
  spotLight: THREE.SpotLight;
  animatedShaders: AnimatedShaders;
  showGodRays: boolean;
  dynamicLightOrbit: boolean;
  godRayConeMesh: THREE.Mesh;
  godRayUniforms: {
    uColor: { value: THREE.Color };
    uTime: { value: number };
    uOpacity: { value: number };
  };
  floorRimMesh: THREE.Mesh<THREE.BufferGeometry, THREE.MeshBasicMaterial>;
  contactShadowMesh: THREE.Mesh;
  SHOWROOM_X_OFFSETS: Record<ThemeKey, number>;
  updateVFXSettings(): void;
  toggleGodRays(): void;
  toggleDynamicLight(): void;
  toggleVFXPanel(): void;
  buildCasinoTableBareHD(): void;
  buildTavernTableBareHD(): void;
  buildCyberTableBareHD(): void;
  buildZenTableBareHD(): void;
  buildOccultTableBareHD(): void;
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

/** The same record for code that runs on one of the two pages alone. */
export const interactive = page as TablePage & InteractivePage & Partial<StudioRuntime>;
export const signature = page as TablePage & SignaturePage & Partial<StudioRuntime>;
