/*
 * Encodes the buffer views of a glTF model with meshoptimizer and packs them into one new buffer.
 * Views that an accessor points to are squeezed and the others are copied, and both pass through
 * one helper that hands out offsets in order. The returned content, views and buffer list belong
 * together, because the views name their buffers by index.
 */
import { MeshoptEncoder } from 'meshoptimizer';
import { type Accessor, type BufferView, TRIANGLES } from '../natural/gltf';

export const PACKED = 'EXT_meshopt_compression';
/** Lengths keep so many binary digits: a fifth of a millimetre goes astray at most. */
const DIGITS = 14;

/** Squeezes points and triangles to about a third; pictures are small already. */
export function pack(buffer: Buffer, accessors: Accessor[], bufferViews: BufferView[]) {
  const chunks: Buffer[] = [];
  let length = 0;
  function place(content: Uint8Array) {
    // Zeros fill up to the next multiple of four, 10 bytes to 12, so that the next chunk starts
    // aligned; the recorded byteLength stays 10.
    const chunk = Buffer.concat([content, Buffer.alloc((4 - (content.length % 4)) % 4)]);
    const marks = { buffer: 0, byteOffset: length, byteLength: content.length };
    chunks.push(chunk);
    length += chunk.length;
    return marks;
  }
  const views = bufferViews.map((view, index) => {
    const content = buffer.subarray(view.byteOffset, view.byteOffset + view.byteLength);
    const accessor = accessors.find(({ bufferView }) => bufferView === index);
    if (!accessor) return { ...view, ...place(content) };
    const { count, componentType } = accessor;
    // Holds for a tightly filled view with a single accessor: 1200 bytes for 100 points make a
    // stride of 12.
    const byteStride = view.byteLength / count;
    const isCorners = view.target === TRIANGLES.corners;
    const mode = isCorners ? 'TRIANGLES' : 'ATTRIBUTES';
    const isLengths = componentType === 5126;
    // Copying gives the floats a buffer of their own that starts at zero; the buffer behind a
    // subarray may hold far more.
    const values = isLengths
      ? MeshoptEncoder.encodeFilterExp(
          new Float32Array(Uint8Array.from(content).buffer),
          count,
          byteStride,
          DIGITS,
          'SharedComponent',
        )
      : Uint8Array.from(content);
    const packed = place(MeshoptEncoder.encodeGltfBuffer(values, count, byteStride, mode));
    return {
      ...view,
      buffer: 1,
      extensions: {
        [PACKED]: { ...packed, byteStride, count, mode, ...(isLengths && { filter: 'EXPONENTIAL' }) },
      },
    };
  });
  return {
    content: Buffer.concat(chunks),
    bufferViews: views,
    // Readers that know the packing never ask for the second buffer.
    buffers: [
      { byteLength: length },
      { byteLength: buffer.length, extensions: { [PACKED]: { fallback: true } } },
    ],
  };
}
