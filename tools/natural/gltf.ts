import type { BufferGeometry, Mesh, Object3D } from 'three';

/** What a surface of a model looks like; pictures are addresses beside the model's folder. */
export interface Finish {
  colour: [red: number, green: number, blue: number];
  roughness: number;
  metalness?: number;
  picture?: string;
  relief?: string;
  bothSides?: boolean;
}

const FLOAT = 5126;
const SHORT = 5123;
const TRIANGLES = { vertices: 34962, corners: 34963 };

/**
 * Writes the meshes of a model as glTF 2.0 with one plain buffer: every mesh one node with one primitive, its place
 * worked into its points. A mesh names its finish by the name of its material.
 */
export function writeModel(model: Object3D, finishes: Record<string, Finish>) {
  model.updateMatrixWorld(true);
  const chunks: Buffer[] = [];
  let length = 0;
  const bufferViews: object[] = [];
  const accessors: object[] = [];
  const meshes: object[] = [];
  const nodes: object[] = [];
  const names = Object.keys(finishes);
  const pictures = [
    ...new Set(Object.values(finishes).flatMap(({ picture, relief }) => [picture, relief])),
  ].filter((picture) => picture !== undefined);

  function store(
    values: Float32Array | Uint16Array,
    type: string,
    width: number,
    target: number,
    limits = {},
  ) {
    const bytes = Buffer.from(values.buffer, values.byteOffset, values.byteLength);
    bufferViews.push({ buffer: 0, byteOffset: length, byteLength: bytes.length, target });
    const padding = Buffer.alloc((4 - (bytes.length % 4)) % 4);
    chunks.push(bytes, padding);
    length += bytes.length + padding.length;
    accessors.push({
      bufferView: bufferViews.length - 1,
      componentType: values instanceof Float32Array ? FLOAT : SHORT,
      count: values.length / width,
      type,
      ...limits,
    });
    return accessors.length - 1;
  }

  function write(geometry: BufferGeometry, material: string) {
    const { position, normal, uv } = geometry.attributes;
    geometry.computeBoundingBox();
    const { min, max } = geometry.boundingBox!;
    const floats = (values: ArrayLike<number>) => Float32Array.from(values);
    const limits = { min: min.toArray().map(Math.fround), max: max.toArray().map(Math.fround) };
    const attributes = {
      POSITION: store(floats(position!.array), 'VEC3', 3, TRIANGLES.vertices, limits),
      NORMAL: store(floats(normal!.array), 'VEC3', 3, TRIANGLES.vertices),
      TEXCOORD_0: store(floats(uv!.array), 'VEC2', 2, TRIANGLES.vertices),
    };
    const corners = geometry.index?.array ?? Array.from({ length: position!.count }, (_, at) => at);
    if (position!.count > 65_535) throw new Error(`${material}: too many points for one mesh`);
    const indices = store(Uint16Array.from(corners), 'SCALAR', 1, TRIANGLES.corners);
    return { primitives: [{ attributes, indices, material: names.indexOf(material) }] };
  }

  model.traverse((node) => {
    const { geometry, material, name } = node as Mesh;
    if (!geometry) return;
    const placed = geometry.clone().applyMatrix4(node.matrixWorld);
    nodes.push({ ...(name && { name }), mesh: meshes.length });
    meshes.push(write(placed, (material as { name: string }).name));
  });

  const texture = (picture: string) => ({ index: pictures.indexOf(picture) });
  const json = {
    asset: { version: '2.0', generator: 'Korvane' },
    scene: 0,
    scenes: [{ nodes: nodes.map((_, index) => index) }],
    nodes,
    meshes,
    materials: Object.entries(finishes).map(([name, finish]) => ({
      name,
      pbrMetallicRoughness: {
        baseColorFactor: [...finish.colour, 1],
        metallicFactor: finish.metalness ?? 0,
        roughnessFactor: finish.roughness,
        ...(finish.picture && { baseColorTexture: texture(finish.picture) }),
      },
      ...(finish.relief && { normalTexture: texture(finish.relief) }),
      ...(finish.bothSides && { doubleSided: true }),
    })),
    ...(pictures.length && {
      textures: pictures.map((_, source) => ({ source, sampler: 0 })),
      images: pictures.map((picture) => ({ uri: `../surfaces/${picture}` })),
      samplers: [{ magFilter: 9729, minFilter: 9987, wrapS: 10497, wrapT: 10497 }],
    }),
    accessors,
    bufferViews,
    buffers: [{ uri: 'model.bin', byteLength: length }],
  };
  return { json: JSON.stringify(json), buffer: Buffer.concat(chunks) };
}
