/*
 * Packs each surface's points, normals, shades and corners into one buffer and wraps that in a
 * binary container behind a JSON description. Vertex data, corners and pictures must all be in the
 * open buffer before it is closed, since closing yields the lists that the packing step and the
 * description build on.
 */
import { describeFinishes, type Finish, limitsOf, openBuffer } from '../natural/gltf';
import { PACKED, pack } from './pack';
import type { Surface } from './surface';

/** Pictures by name, as they come from their files. */
export type Pictures = Record<string, Buffer>;

const JSON_PART = 0x4e4f534a;
const BINARY_PART = 0x004e4942;
const NEEDED = ['KHR_mesh_quantization', PACKED];

/** What little light reaches is warm, as in a room of wood. */
const DARKEST = [0.34, 0.27, 0.25];

/** Writes surfaces and their pictures as one file of binary glTF 2.0, each surface one node. */
export function writeGlb(surfaces: Surface[], finishes: Record<string, Finish>, pictures: Pictures): Buffer {
  const file = openBuffer();
  // Each mesh takes its place in the list as its material number, so every surface needs a finish
  // of its own here; a shared one would shift the numbers.
  const worn = Object.fromEntries(surfaces.map(({ finish }) => [finish, finishes[finish]!]));
  const meshes = surfaces.map(({ finish, points, normals, uvs, shades, corners }, material) => {
    const { picture, relief, gloss } = worn[finish]!;
    const ways = new Int8Array(shades.length * 4);
    const tones = new Uint8Array(shades.length * 4);
    for (let at = 0; at < shades.length; at++) {
      // A fourth byte per normal stays zero and keeps each entry on a four-byte step; 0.6 becomes
      // 76.
      ways.set(
        Array.from(normals.subarray(at * 3, at * 3 + 3), (way) => Math.round(way * 127)),
        at * 4,
      );
      // Shade 0 gives 86, 68, 63 instead of black, as fractions are cut off.
      tones.set([...DARKEST.map((dark) => 255 * (dark + (1 - dark) * shades[at]!)), 255], at * 4);
    }
    const attributes = {
      POSITION: file.vertices(points, 3, limitsOf(points)),
      NORMAL: file.vertices(ways, 3, { normalized: true }, 4),
      COLOR_0: file.vertices(tones, 4, { normalized: true }),
      ...((picture || relief || gloss) && {
        TEXCOORD_0: file.vertices(uvs, 2),
      }),
    };
    // Sixteen bits do up to 65,535 points, whose highest index is then 65,534.
    const indices = file.corners(shades.length > 65_535 ? corners : Uint16Array.from(corners));
    return { primitives: [{ attributes, indices, material }] };
  });
  const materials = describeFinishes(worn, (picture) => ({
    bufferView: file.view(pictures[picture]!),
    mimeType: picture.endsWith('.png') ? 'image/png' : 'image/jpeg',
  }));
  const { buffer, lists } = file.close();
  const { content, ...places } = pack(buffer, lists.accessors, lists.bufferViews);
  const extensions = new Set(materials.materials.flatMap(({ extensions = {} }) => Object.keys(extensions)));
  const description = {
    asset: { version: '2.0', generator: 'Korvane' },
    extensionsUsed: [...NEEDED, ...extensions],
    extensionsRequired: NEEDED,
    scene: 0,
    scenes: [{ nodes: meshes.map((_, index) => index) }],
    nodes: surfaces.map(({ finish }, mesh) => ({ name: finish, mesh })),
    meshes,
    ...materials,
    ...lists,
    ...places,
  };
  const text = Buffer.from(JSON.stringify(description));
  // Chunks must fill whole words: 10 bytes of text get two spaces, 12 get none.
  const parts = [
    [JSON_PART, Buffer.concat([text, Buffer.alloc((4 - (text.length % 4)) % 4, ' ')])],
    [BINARY_PART, content],
  ] as const;
  const chunks = parts.flatMap(([kind, part]) => [words(part.length, kind), part]);
  // The sum starts at 12 for the letters, version and length in front.
  const length = chunks.reduce((sum, chunk) => sum + chunk.length, 12);
  return Buffer.concat([Buffer.from('glTF'), words(2, length), ...chunks]);
}

function words(...values: number[]): Buffer {
  const bytes = Buffer.alloc(values.length * 4);
  values.forEach((value, index) => {
    bytes.writeUInt32LE(value, index * 4);
  });
  return bytes;
}
