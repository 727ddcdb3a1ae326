import * as THREE from 'three';
import { BufferGeometryUtils } from 'three/examples/jsm/utils/BufferGeometryUtils.js';
import type { RoomBuild } from './build-record';
import type { MaterialKind } from './materials';
import { rounded } from './primitives';

interface Carpet {
  colour: string;
  kind: MaterialKind;
  size: [width: number, depth: number];
  /** How often its picture repeats; only loose carpets have one of their own, and fringes. */
  repeat?: number;
}

const CARPETS: Record<string, Carpet> = {
  wool: { colour: '#b1a58e', kind: 'carpet', size: [15.8, 13.5] },
  jute: { colour: '#8c734b', kind: 'jute', size: [10.8, 8.1], repeat: 3 },
  heritage: { colour: '#8b7955', kind: 'heritage', size: [10.8, 8.1], repeat: 1 },
};
const FRINGES = 90;

/** Lays one picture over the whole carpet, so that its border runs along its edge. */
function spread({ attributes }: THREE.BufferGeometry, width: number, depth: number): void {
  const { position, uv } = attributes;
  for (let at = 0; at < position!.count; at++)
    uv!.setXY(at, position!.getX(at) / width + 0.5, 0.5 - position!.getZ(at) / depth);
}

/** Threads along two edges; they lie on the floor, and nobody sees more of them than their upper side. */
function fringe(width: number, depth: number): THREE.BufferGeometry {
  const threads = [-1, 1].flatMap((side) =>
    Array.from({ length: FRINGES }, (_, i) => {
      const x = -width / 2 + 0.1 + (i * (width - 0.2)) / (FRINGES - 1);
      return new THREE.PlaneGeometry(0.03, 0.16)
        .rotateX(-Math.PI / 2)
        .rotateY(0.1 * Math.sin(i))
        .translate(x, 0.007, side * (depth / 2 + 0.08));
    }),
  );
  return BufferGeometryUtils.mergeBufferGeometries(threads)!;
}

export function rug({ material }: RoomBuild, group: THREE.Object3D, kind: string): void {
  const { colour, kind: weave, size, repeat } = CARPETS[kind]!;
  const [width, depth] = size;
  const wool = material(colour, weave);
  const carpet = rounded(group, width, 0.006, depth, 0.18, wool, 0, 0.002, 0);
  if (!repeat) return;
  wool.map!.repeat.set(repeat, repeat);
  spread(carpet.geometry, width + 0.05, depth + 0.05);

  const thread = new THREE.MeshStandardMaterial({ color: '#b5a27d', roughness: 1 });
  const fringes = new THREE.Mesh(fringe(width, depth), thread);
  group.add(fringes);
}
