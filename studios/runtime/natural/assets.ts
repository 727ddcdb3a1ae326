import * as THREE from 'three';
import { GLTFLoader } from 'three/examples/jsm/loaders/GLTFLoader.js';
import { RGBELoader } from 'three/examples/jsm/loaders/RGBELoader.js';
import { isMesh } from '../camera-navigation';
import type { NaturalRoomConfig } from './configuration';

type Named<Thing> = Partial<Record<string, Thing>>;

/** What the furnished rooms of a page share; it grows and is never given back. */
export interface Resources {
  models: Named<THREE.Group>;
  /** By map: `diffuse`, `normal`, and `arm` with occlusion, roughness and metalness. */
  materials: Named<Named<THREE.Texture>>;
  panoramas: Named<THREE.Texture>;
  environments: Named<THREE.Texture>;
}

export type Asset = { id: string; name: string } & (
  | { type: 'model' | 'panorama'; file: string }
  | { type: 'material'; maps: Record<string, string> }
);

const FOLDER = 'natural-assets/';
const MODEL_HEIGHT = 2.05;

/** How the files are read. */
export const FILES = {
  async manifest(): Promise<{ assets: Asset[] }> {
    const answer = await fetch(`${FOLDER}provenance.json`);
    if (!answer.ok) throw new Error(`Le décor ne peut pas être chargé (${answer.status}).`);
    return answer.json();
  },
  model: async (file: string): Promise<THREE.Object3D> =>
    (await new GLTFLoader().loadAsync(FOLDER + file)).scene,
  picture: (file: string): Promise<THREE.Texture> => new THREE.TextureLoader().loadAsync(FOLDER + file),
  panorama: (file: string): Promise<THREE.Texture> =>
    new RGBELoader().setDataType(THREE.UnsignedByteType).loadAsync(FOLDER + file),
  environment(renderer: THREE.WebGLRenderer, panorama: THREE.Texture): THREE.Texture {
    const generator = new THREE.PMREMGenerator(renderer);
    const { texture } = generator.fromEquirectangular(panorama);
    generator.dispose();
    // The horizon itself is seen by few, and goes to the graphics card again when it is.
    panorama.dispose();
    return texture;
  },
};

function isNeeded({ type, name }: Asset, { inspect, ...config }: NaturalRoomConfig): boolean {
  const shown = (kind: 'plant' | 'frame') => config.decorations.includes(kind) || inspect?.category === kind;
  if (type === 'material') return true;
  if (type === 'panorama') return name === config.timeOfDay || (name === 'day' && shown('frame'));
  const furniture = inspect?.category === 'furniture' ? inspect.model : config.furniture;
  return name === furniture || (name === 'plant' && shown('plant'));
}

/** Pictures carry no marks of their own in this version of the library. */
export type MarkedTexture = THREE.Texture & { userData?: { sharedTexture?: boolean } };

const shared = (texture: THREE.Texture): THREE.Texture =>
  Object.assign(texture, { userData: { sharedTexture: true } });

/** All models are equally high and stand on the middle of their base. */
function anchored(id: string, scene: THREE.Object3D): THREE.Group {
  const box = new THREE.Box3().setFromObject(scene);
  scene.scale.multiplyScalar(MODEL_HEIGHT / (box.max.y - box.min.y));
  box.setFromObject(scene);
  const middle = box.getCenter(new THREE.Vector3());
  scene.position.sub(middle.setY(box.min.y));
  scene.traverse((part) => {
    if (!isMesh(part)) return;
    part.castShadow = part.receiveShadow = true;
    part.userData.sharedAsset = true;
  });
  const anchor = new THREE.Group();
  anchor.name = `Mobilier PBR · ${id}`;
  anchor.userData.asset = id;
  return anchor.add(scene);
}

/** Fetches models, surfaces and panoramas, each of them once a page. */
export function createAssets(files = FILES) {
  const resources: Resources = { models: {}, materials: {}, panoramas: {}, environments: {} };
  const assetLoads = new Map<string, Promise<void>>();
  let manifest: ReturnType<typeof files.manifest> | undefined;

  async function loadMap(map: string, file: string) {
    const texture = shared(await files.picture(file));
    texture.wrapS = texture.wrapT = THREE.RepeatWrapping;
    texture.anisotropy = 4;
    texture.encoding = map === 'diffuse' ? THREE.sRGBEncoding : THREE.LinearEncoding;
    return [map, texture] as const;
  }

  async function load(asset: Asset, renderer: THREE.WebGLRenderer): Promise<void> {
    const { id, name } = asset;
    if (asset.type === 'model') resources.models[name] = anchored(id, await files.model(asset.file));
    else if (asset.type === 'material') {
      const maps = Object.entries(asset.maps).map(([map, file]) => loadMap(map, file));
      resources.materials[name] = Object.fromEntries(await Promise.all(maps));
    } else {
      const panorama = shared(await files.panorama(asset.file));
      resources.panoramas[name] = panorama;
      resources.environments[name] = shared(files.environment(renderer, panorama));
    }
  }

  /** Settles once everything that the configuration needs is there; the first failure fails the call. */
  return async function loadResources(
    renderer: THREE.WebGLRenderer,
    config: NaturalRoomConfig,
  ): Promise<Resources> {
    manifest ??= files.manifest();
    const needed = (await manifest).assets.filter((asset) => isNeeded(asset, config));
    const loads = needed.map((asset) => {
      const running = assetLoads.get(asset.id);
      if (running) return running;
      const started = load(asset, renderer);
      assetLoads.set(asset.id, started);
      // What failed is fetched again by the next room that needs it.
      started.catch(() => assetLoads.delete(asset.id));
      return started;
    });
    await Promise.all(loads);
    return resources;
  };
}
