/*
 * Turns a tree of meshes into the JSON and the binary buffer of a glTF file. `writeModel` walks
 * the tree and passes the numbers of each mesh to the buffer from `openBuffer`, which notes where
 * they lie and answers with an index. `describeFinishes` adds the materials, and everything refers
 * to everything else by its position in a list, so the order of entries matters. The buffer is
 * closed only after the last mesh has been stored.
 */
import type { BufferGeometry, Mesh, Object3D } from 'three';

/** What a surface of a model looks like; pictures are addresses beside the model's folder. */
export interface Finish {
  colour: [red: number, green: number, blue: number];
  roughness: number;
  metalness?: number;
  picture?: string;
  relief?: string;
  /** Roughness in the green part and metalness in the blue part of a picture. */
  gloss?: string;
  bothSides?: boolean;
  /** Light of its own. */
  glow?: [red: number, green: number, blue: number];
  opacity?: number;
  /** The soft light along the edges of velvet. */
  sheen?: [red: number, green: number, blue: number];
  /** A layer of varnish, from 0 to 1. */
  coat?: number;
}

const FLOAT = 5126;
/**
 * Keyed by constructor, since `store` finds the code from the kind of array it is given.
 */
const TYPES = new Map<unknown, number>([
  [Float32Array, FLOAT],
  [Uint32Array, 5125],
  [Uint16Array, 5123],
  [Uint8Array, 5121],
  [Int8Array, 5120],
]);
export const TRIANGLES = { vertices: 34962, corners: 34963 };

type Values = Float32Array | Uint32Array | Uint16Array | Uint8Array | Int8Array;

export interface BufferView {
  buffer: number;
  byteOffset: number;
  byteLength: number;
  target?: number;
}

export interface Accessor {
  bufferView: number;
  componentType: number;
  /**
   * Whole elements, not single numbers: 12 floats of width 3 count as 4.
   */
  count: number;
  type: string;
}

/** The one buffer of a file, and the lists that say what lies where in it. */
export function openBuffer() {
  const chunks: Buffer[] = [];
  const bufferViews: BufferView[] = [];
  const accessors: Accessor[] = [];
  // Includes the padding, so it stays a multiple of four and can serve as the offset of the next
  // view.
  let length = 0;

  // Pads the content so that the next view begins at a multiple of four: 10 bytes get 2 more, 12
  // get none. The noted length leaves the padding out.
  function view(content: Uint8Array, marks: object = {}) {
    const padding = Buffer.alloc((4 - (content.length % 4)) % 4);
    bufferViews.push({ buffer: 0, byteOffset: length, byteLength: content.length, ...marks });
    // This shares memory with the caller's array instead of copying it, so the values must not
    // change before `close`.
    chunks.push(Buffer.from(content.buffer, content.byteOffset, content.length), padding);
    length += content.length + padding.length;
    return bufferViews.length - 1;
  }

  // A stride of 0 means tightly packed values. With a stride, the elements are interleaved and
  // counted in bytes: 64 bytes at a stride of 16 are 4 elements.
  function store(values: Values, width: number, target: number, marks = {}, stride = 0) {
    const bytes = new Uint8Array(values.buffer, values.byteOffset, values.byteLength);
    accessors.push({
      bufferView: view(bytes, { target, ...(stride && { byteStride: stride }) }),
      componentType: TYPES.get(values.constructor)!,
      count: stride ? values.byteLength / stride : values.length / width,
      type: width === 1 ? 'SCALAR' : `VEC${width}`,
      ...marks,
    });
    return accessors.length - 1;
  }

  return {
    view,
    vertices: (values: Values, width: number, marks?: object, stride?: number) =>
      store(values, width, TRIANGLES.vertices, marks, stride),
    corners: (values: Uint16Array | Uint32Array) => store(values, 1, TRIANGLES.corners),
    // The lists bear the names that glTF expects, so they can be spread straight into the file.
    close: () => ({ buffer: Buffer.concat(chunks), lists: { accessors, bufferViews } }),
  };
}

/** The materials of a file; `image` says where a picture is found. */
export function describeFinishes(finishes: Record<string, Finish>, image: (picture: string) => object) {
  // Each picture appears once, however many finishes use it. Its position serves as the index of
  // both texture and image, so the two lists below must keep this order.
  const pictures = [
    ...new Set(Object.values(finishes).flatMap(({ picture, relief, gloss }) => [picture, relief, gloss])),
  ].filter((picture) => picture !== undefined);
  const texture = (picture: string) => ({ index: pictures.indexOf(picture) });
  return {
    materials: Object.entries(finishes).map(([name, finish]) => {
      // The metalness has to be written even when a finish has none, because glTF takes a missing
      // factor as 1, fully metal.
      const {
        colour,
        roughness,
        metalness = 0,
        opacity = 1,
        picture,
        relief,
        gloss,
        glow,
        sheen,
        coat,
      } = finish;
      // Spreading an undefined value adds nothing, so a key appears only where the finish asks for
      // it.
      return {
        name,
        pbrMetallicRoughness: {
          baseColorFactor: [...colour, opacity],
          metallicFactor: metalness,
          roughnessFactor: roughness,
          ...(picture && { baseColorTexture: texture(picture) }),
          ...(gloss && { metallicRoughnessTexture: texture(gloss) }),
        },
        ...(relief && { normalTexture: texture(relief) }),
        ...(finish.bothSides && { doubleSided: true }),
        ...(glow && { emissiveFactor: glow }),
        ...(opacity < 1 && { alphaMode: 'BLEND' }),
        ...((sheen || coat) && {
          extensions: {
            ...(sheen && { KHR_materials_sheen: { sheenColorFactor: sheen, sheenRoughnessFactor: 0.5 } }),
            ...(coat && {
              KHR_materials_clearcoat: { clearcoatFactor: coat, clearcoatRoughnessFactor: 0.2 },
            }),
          },
        }),
      };
    }),
    ...(pictures.length && {
      textures: pictures.map((_, source) => ({ source, sampler: 0 })),
      images: pictures.map(image),
      samplers: [{ magFilter: 9729, minFilter: 9987, wrapS: 10497, wrapT: 10497 }],
    }),
  };
}

/** The least and the greatest coordinates of points. */
export function limitsOf(points: ArrayLike<number>) {
  const [min, max] = [
    [Infinity, Infinity, Infinity],
    [-Infinity, -Infinity, -Infinity],
  ];
  for (let at = 0; at < points.length; at++) {
    // Rounded to the precision that is stored, because the limits must match the numbers in the
    // buffer; 0.1, for one, becomes slightly more than 0.1.
    const value = Math.fround(points[at]!);
    min![at % 3] = Math.min(min![at % 3]!, value);
    max![at % 3] = Math.max(max![at % 3]!, value);
  }
  return { min, max };
}

/**
 * Writes the meshes of a model as glTF 2.0 with one plain buffer: every mesh one node with one primitive, its place
 * worked into its points. A mesh names its finish by the name of its material.
 */
export function writeModel(model: Object3D, finishes: Record<string, Finish>) {
  // No renderer has run here to bring the world matrices up to date.
  model.updateMatrixWorld(true);
  const file = openBuffer();
  const meshes: object[] = [];
  const nodes: object[] = [];
  const names = Object.keys(finishes);

  function write(geometry: BufferGeometry, material: string) {
    const { position, normal, uv } = geometry.attributes;
    const floats = (values: ArrayLike<number>) => Float32Array.from(values);
    const attributes = {
      POSITION: file.vertices(floats(position!.array), 3, limitsOf(position!.array)),
      NORMAL: file.vertices(floats(normal!.array), 3),
      TEXCOORD_0: file.vertices(floats(uv!.array), 2),
    };
    // Without an index, every three points in a row are a triangle, so the corners simply count
    // up.
    const corners = geometry.index?.array ?? Array.from({ length: position!.count }, (_, at) => at);
    // The corners are stored in 16 bits, where larger numbers would wrap around: 65,536 would
    // become 0 and point to the wrong place.
    if (position!.count > 65_535) throw new Error(`${material}: too many points for one mesh`);
    const indices = file.corners(Uint16Array.from(corners));
    // The materials are written in the order of the same keys, so the position of a name is its
    // index. A name that is no key would give -1.
    return { primitives: [{ attributes, indices, material: names.indexOf(material) }] };
  }

  model.traverse((node) => {
    const { geometry, material, name } = node as Mesh;
    if (!geometry) return;
    // Meshes may share a geometry, as the two feet of the table do, so each places a copy of its
    // own. The normals are turned along with the points, and the node needs no matrix.
    const placed = geometry.clone().applyMatrix4(node.matrixWorld);
    // The index is read before the mesh is added in the next line; swapping the two would point
    // each node one too far.
    nodes.push({ ...(name && { name }), mesh: meshes.length });
    meshes.push(write(placed, (material as { name: string }).name));
  });

  const { buffer, lists } = file.close();
  const json = {
    asset: { version: '2.0', generator: 'Korvane' },
    scene: 0,
    scenes: [{ nodes: nodes.map((_, index) => index) }],
    nodes,
    meshes,
    ...describeFinishes(finishes, (picture) => ({ uri: `../surfaces/${picture}` })),
    ...lists,
    buffers: [{ uri: 'model.bin', byteLength: buffer.length }],
  };
  return { json: JSON.stringify(json), buffer };
}
