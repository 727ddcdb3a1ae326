import {
  BoxGeometry,
  type BufferGeometry,
  CylinderGeometry,
  Group,
  InstancedMesh,
  type Material,
  Mesh,
  MeshStandardMaterial,
  type MeshStandardMaterialParameters,
  type Object3D,
  SphereGeometry,
  type Texture,
} from 'three';
import { mergeStatic } from '../merge';

export type Point = readonly [x: number, y: number, z: number];

/** What the room brings along for its surroundings; each may be missing. */
export interface Supplies {
  /** Of the joinery. */
  wood?: Texture | null;
  parquet?: Texture | null;
  rug?: Texture | null;
  stone?: Texture | null;
  /** Copied for each plant of a garden. */
  plant?: Object3D | null;
}

export type Site = ReturnType<typeof openSite>;

const SEED = 193;

/**
 * A building site: materials, numbers that fall alike at every build, and the tools that place simple shapes.
 * Everything made with them is given back together.
 */
export function openSite({ wood = null, stone = null }: Supplies) {
  const root = new Group();
  const walls: Group[] = [];
  const geometries = new WeakSet<BufferGeometry>();
  const materials = new Map<string, MeshStandardMaterial>();
  /** By size: a lit town has thousands of equal windows. */
  const boxes = new Map<string, BoxGeometry>();
  let state = SEED;

  /** Paints that look alike are one. */
  function paint(color: number, { map = null, ...look }: MeshStandardMaterialParameters = {}) {
    const key = JSON.stringify([color, map?.uuid, look]);
    const known = materials.get(key);
    if (known) return known;
    const material = new MeshStandardMaterial({ color, map, roughness: 0.72, ...look });
    materials.set(key, material);
    return material;
  }

  function add<G extends BufferGeometry>(parent: Object3D, geometry: G, material: Material, at: Point) {
    geometries.add(geometry);
    const mesh = new Mesh(geometry, material);
    mesh.position.set(...at);
    mesh.castShadow = mesh.receiveShadow = true;
    parent.add(mesh);
    return mesh;
  }

  function group(x: number, z: number, turn: number, parent: Object3D = root) {
    const made = new Group();
    made.position.set(x, 0, z);
    made.rotation.y = turn;
    parent.add(made);
    return made;
  }

  return {
    root,
    walls,
    paint,
    add,
    group,
    /** Remembers a geometry that was not added as a mesh of its own. */
    keep: (geometry: BufferGeometry) => geometries.add(geometry),
    finishes: {
      walnut: paint(0x8a795f, { map: wood, roughness: 0.56 }),
      brass: paint(0xc79a4d, { metalness: 0.8, roughness: 0.29 }),
      plaster: paint(0x103a2d),
      travertine: paint(0xddd0ae, { map: stone, roughness: 0.74 }),
      cabinetLight: paint(0xffd496, { emissive: 0xffbe70, emissiveIntensity: 2.1, roughness: 0.5 }),
      glass: paint(0x73a5ad, {
        transparent: true,
        opacity: 0.12,
        metalness: 0.4,
        roughness: 0.15,
        depthWrite: false,
      }),
    },
    random() {
      state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
      return state / 2 ** 32;
    },
    box(parent: Object3D, material: Material, size: Point, at: Point) {
      const key = size.join();
      const geometry = boxes.get(key) ?? new BoxGeometry(...size);
      boxes.set(key, geometry);
      return add(parent, geometry, material, at);
    },
    ball: (parent: Object3D, material: Material, radius: number, at: Point) =>
      add(parent, new SphereGeometry(radius, 14, 10), material, at),
    pole: (parent: Object3D, material: Material, [top, bottom, height]: Point, at: Point) =>
      add(parent, new CylinderGeometry(top, bottom, height, 12), material, at),
    /** Something that is hidden while it stands between the camera and the table. */
    wall(x: number, z: number, turn: number) {
      const made = group(x, z, turn);
      made.userData.wallDirection = made.position.clone().normalize();
      walls.push(made);
      return made;
    },
    /** Something that is hidden from cameras above it. */
    ceiling() {
      const made = group(0, 0, 0);
      made.userData.ceiling = true;
      walls.push(made);
      return made;
    },
    /** Ends the work: what shares a group and a material is drawn as one from here on. */
    finish() {
      join(root);
      const owned: { dispose(): void }[] = [...materials.values()];
      root.traverse((node) => {
        if (!(node instanceof Mesh)) return;
        if (geometries.has(node.geometry) || node.userData.mergedGeometry) owned.push(node.geometry);
        if (node instanceof InstancedMesh) owned.push(node);
      });
      const dispose = () => {
        for (const thing of owned) thing.dispose();
      };
      return { root, walls, dispose };
    },
  };
}

function join(group: Object3D): void {
  for (const child of group.children) if (child instanceof Group) join(child);
  const isApart = (node: Object3D) =>
    node instanceof InstancedMesh || (node instanceof Mesh && [node.material].flat()[0]?.transparent);
  mergeStatic(group, new Set(group.children.filter(isApart)));
}
