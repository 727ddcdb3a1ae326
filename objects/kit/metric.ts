import type { BufferGeometry } from 'three';

/** Lays pictures over a geometry as if projected from its six sides, one picture every metre or as told. */
export function metric<T extends BufferGeometry>(geometry: T, every = 1): T {
  const { position, normal, uv } = geometry.attributes;
  for (let index = 0; uv && index < position!.count; index++) {
    const [x, y, z] = [position!.getX(index), position!.getY(index), position!.getZ(index)].map(
      (way) => way / every,
    ) as [number, number, number];
    const [nx, ny, nz] = [normal!.getX(index), normal!.getY(index), normal!.getZ(index)].map(Math.abs);
    if (ny! >= nx! && ny! >= nz!) uv.setXY(index, x, -z);
    else if (nx! > nz!) uv.setXY(index, z, y);
    else uv.setXY(index, x, y);
  }
  return geometry;
}
