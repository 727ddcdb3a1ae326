import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import type { ReferenceModelItem } from '../../older/room3d/model-manifest';
import type { Model } from '../natural/chairs';
import type { Finish } from '../natural/gltf';
import { type Pictures, writeGlb } from './glb';
import { DUST, dust, lighten, SIMPLIFICATION_ERROR, trianglesOf } from './lighten';
import { inOnePiece } from './palette';
import { shade } from './shade';
import { fineSurfaces, type Surface } from './surface';

/** Pictures of surfaces are those of the furnished salon. */
const SURFACES = 'public/studios/natural-assets/surfaces';
const SURFACE_SIZE = 512;
const PALETTE_SIZE = 16;

const sha256 = (content: Buffer) => createHash('sha256').update(content).digest('hex');

/** The longest way from the origin along an axis. */
const reach = (surfaces: Surface[], axis: number) =>
  surfaces.reduce(
    (most, { points }) =>
      points.reduce((far, way, at) => (at % 3 === axis ? Math.max(far, Math.abs(way)) : far), most),
    0,
  );

/**
 * Rooms place a model by the middle of its outline. Two points that belong to no triangle keep that middle at the
 * origin, so that somebody who stretches out his legs still sits on his chair.
 */
function centred(surfaces: Surface[]): Surface[] {
  const [x, z] = [reach(surfaces, 0), reach(surfaces, 2)];
  const [first, ...others] = surfaces as [Surface, ...Surface[]];
  const height = first.points[1]!;
  const longer = (values: Float32Array, ...more: number[]) => Float32Array.from([...values, ...more]);
  return [
    {
      ...first,
      points: longer(first.points, -x, height, -z, x, height, z),
      normals: longer(first.normals, 0, 1, 0, 0, 1, 0),
      uvs: longer(first.uvs, 0, 0, 0, 0),
      shades: longer(first.shades, 1, 1),
    },
    ...others,
  ];
}

export type Facts = Pick<
  ReferenceModelItem,
  | 'originalBytes'
  | 'bytes'
  | 'originalTriangles'
  | 'triangles'
  | 'maxTextureSize'
  | 'simplificationError'
  | 'sha256'
  | 'beforeCleanup'
  | 'cleanup'
>;

/** Faces are looked at more closely than chairs. */
const CARE = { figure: 0.2, furniture: 0.16 };

const NOTHING = { bytes: 0, triangles: 0, sha256: sha256(Buffer.alloc(0)) };

/** Of a model without a file. */
export const NO_FACTS: Facts = {
  ...{ ...NOTHING, originalBytes: 0, originalTriangles: 0, maxTextureSize: 0 },
  simplificationError: SIMPLIFICATION_ERROR,
  beforeCleanup: NOTHING,
  cleanup: { totalComponents: 0, removedComponents: 0, removedTriangles: 0, minAreaRatio: DUST },
};

/** The rooms' lamps are strong: paint that reflects this share of them comes out in its own colour. */
const ALBEDO = 0.68;

const lit = (finishes: Record<string, Finish>): Record<string, Finish> =>
  Object.fromEntries(
    Object.entries(finishes).map(([name, finish]) => {
      const colour = finish.colour.map((part) => part * (finish.metalness ? 1 : ALBEDO));
      return [name, { ...finish, colour: colour as Finish['colour'] }];
    }),
  );

/** From the drawn shapes to the file that is published, with what the manifest says about the way there. */
export function makeModel({ object, finishes: paints }: Model, isOnePiece: boolean) {
  const finishes = lit(paints);
  const write = (parts: Surface[]) => {
    const surfaces = centred(parts);
    if (isOnePiece) {
      const figure = inOnePiece(surfaces, finishes);
      return writeGlb(figure.surfaces, figure.finishes, figure.pictures);
    }
    const names = surfaces.flatMap(({ finish }) => [finishes[finish]!.picture, finishes[finish]!.relief]);
    const pictures: Pictures = {};
    for (const name of names) if (name) pictures[name] = readFileSync(`${SURFACES}/${name}`);
    return writeGlb(surfaces, finishes, pictures);
  };
  const drawn = fineSurfaces(object);
  shade(drawn);
  const light = drawn.map((surface) => lighten(surface, isOnePiece ? CARE.figure : CARE.furniture));
  const { surfaces, cleanup } = dust(light);
  const [original, dusty, file] = [write(drawn), write(light), write(surfaces)];
  const facts: Facts = {
    originalBytes: original.length,
    bytes: file.length,
    originalTriangles: trianglesOf(drawn),
    triangles: trianglesOf(surfaces),
    maxTextureSize: isOnePiece ? PALETTE_SIZE : SURFACE_SIZE,
    simplificationError: SIMPLIFICATION_ERROR,
    sha256: sha256(file),
    beforeCleanup: { bytes: dusty.length, triangles: trianglesOf(light), sha256: sha256(dusty) },
    cleanup,
  };
  return { file, original, facts };
}
