import * as THREE from 'three';
import { BufferGeometryUtils } from 'three/examples/jsm/utils/BufferGeometryUtils.js';
import { page, type ThemeKey } from '../page';
import { materialsOf } from './worn';

export type Triple = [x: number, y: number, z: number];

interface Placed {
  at?: Triple;
  /** About the object's own x, then its y, then its z. */
  turned?: Triple;
  scaled?: Triple;
}

/** One thing to see. */
export interface Solid extends Placed {
  solid: THREE.BufferGeometry;
  material: THREE.Material;
  /** Whether it casts a shadow, receives those of others, or both. */
  shadow?: 'C' | 'R' | 'CR';
  /** Called with the finished mesh, by parts that move later. */
  made?(mesh: THREE.Mesh): void;
  /** Stays a thing of its own: whoever looks for it knows it by its shape. */
  alone?: boolean;
}

/** Parts that stand or move together, placed relative to their group. */
export interface Assembly extends Placed {
  parts: Part[];
  made?(group: THREE.Group): void;
}

export type Part = Solid | Assembly;

/** A table as a studio page builds it, and what happens to it while it is shown. */
export interface Table {
  /** Paints the materials and lists the parts. Called once, when the table is built. */
  parts(): Part[];
  /** Every frame while the table is shown; time and delta in seconds. */
  step?(time: number, delta: number): void;
  /** What the button for the table's props does. */
  act?(): void;
}

function place(object: THREE.Object3D, { at, turned, scaled }: Placed) {
  if (at) object.position.set(...at);
  if (turned) object.rotation.set(...turned);
  if (scaled) object.scale.set(...scaled);
}

function meshOf({ solid, material, shadow }: Solid): THREE.Mesh {
  const mesh = new THREE.Mesh(solid, material);
  mesh.castShadow = Boolean(shadow?.includes('C'));
  mesh.receiveShadow = Boolean(shadow?.includes('R'));
  return mesh;
}

function join(solids: Solid[]): THREE.Mesh {
  const pieces = solids.map((part) => {
    const where = new THREE.Object3D();
    place(where, part);
    where.updateMatrix();
    return (part.solid.index ? part.solid.toNonIndexed() : part.solid.clone()).applyMatrix4(where.matrix);
  });
  return meshOf({ ...solids[0]!, solid: BufferGeometryUtils.mergeBufferGeometries(pieces)! });
}

/**
 * Makes a group of the parts. Those of one material that never move become one mesh: a phone draws a table of ten
 * things much sooner than one of two hundred.
 */
export function assemble(parts: Part[]): THREE.Group {
  const group = new THREE.Group();
  const still = new Map<string, Solid[]>();
  for (const part of parts) {
    if ('parts' in part) {
      const inner = assemble(part.parts);
      place(inner, part);
      part.made?.(inner);
      group.add(inner);
    } else if (part.made || part.alone) {
      const mesh = meshOf(part);
      place(mesh, part);
      part.made?.(mesh);
      group.add(mesh);
    } else {
      const kind = `${part.material.uuid} ${part.shadow}`;
      still.set(kind, [...(still.get(kind) ?? []), part]);
    }
  }
  for (const solids of still.values()) group.add(join(solids));
  return group;
}

/** The lamps over the tables are strong: paint that reflects this share of them comes out in its own colour. */
const ALBEDO = 0.32;

const shareOf = (metalness: number) => ALBEDO + (1 - ALBEDO) * metalness;

/**
 * Under the lamps of a furnished room, which are ordinary ones, the paint of a table reflects more of the light, at most
 * this share. What this returns gives the table back to its own page.
 */
export function lightAsAtHome(root: THREE.Object3D, most: number): () => void {
  const paints = [...materialsOf(root)].flatMap(({ color, metalness }) =>
    metalness === undefined ? [] : [{ color, kept: color.clone(), share: shareOf(metalness) }],
  );
  for (const { color, share } of paints) color.multiplyScalar(Math.max(1, most / share));
  return () => {
    for (const { color, kept } of paints) color.copy(kept);
  };
}

/**
 * Colours are named and painted as a screen shows them, but light is reckoned in its own measure: without this, deep
 * green cloth would come out as mint, and white sand as a lamp.
 */
export function trueColours(root: THREE.Object3D): void {
  for (const { color, emissive, map, emissiveMap, metalness } of materialsOf(root)) {
    color.convertSRGBToLinear();
    // Metal has no paint: it shows what it mirrors. What shines by itself has neither.
    if (metalness !== undefined) color.multiplyScalar(shareOf(metalness));
    emissive?.convertSRGBToLinear();
    for (const picture of [map, emissiveMap]) if (picture) picture.encoding = THREE.sRGBEncoding;
  }
}

/** Builds a table and enters it in the page. Only the casino, which every page starts with, is seen at once. */
export function buildTable(theme: ThemeKey, table: Table): void {
  const group = assemble(table.parts());
  trueColours(group);
  group.visible = theme === 'casino';
  page.tableModels[theme] = group;
  page.rootTableGroup.add(group);
}

/** The same thing several times, spread evenly around the middle from +x on. */
export const around = <T>(count: number, make: (angle: number, index: number) => T, start = 0): T[] =>
  Array.from({ length: count }, (_, index) => make(start + (index / count) * Math.PI * 2, index));
