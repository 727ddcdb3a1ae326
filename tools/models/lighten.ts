import { MeshoptEncoder, MeshoptSimplifier } from 'meshoptimizer';
import { compact, type Surface } from './surface';

/** How far a simpler surface may lie from the drawn one, as a share of its size; and never further, in metres. */
export const SIMPLIFICATION_ERROR = 0.004;
const FURTHEST = 0.0035;
/** Loose parts with less than this share of all that wears the same finish are dust. */
export const DUST = 0.00005;

export const trianglesOf = (surfaces: Surface[]) =>
  surfaces.reduce((sum, { corners }) => sum + corners.length / 3, 0);

/** Takes away what hangs loose and is too small to be seen. */
export function dust(surfaces: Surface[]) {
  const before = trianglesOf(surfaces);
  const parts = surfaces.flatMap((surface) => {
    const loose = looseParts(surface);
    const whole = loose.reduce((sum, { area }) => sum + area, 0);
    return loose.map((part) => ({ ...part, surface, isDust: part.area < whole * DUST }));
  });
  const kept = parts.filter(({ isDust }) => !isDust);
  const left = surfaces.map((surface) =>
    compact(
      surface,
      Uint32Array.from(kept.flatMap((part) => (part.surface === surface ? part.corners : []))),
    ),
  );
  return {
    surfaces: left.filter(({ corners }) => corners.length),
    cleanup: {
      totalComponents: parts.length,
      removedComponents: parts.length - kept.length,
      removedTriangles: before - trianglesOf(left),
      minAreaRatio: DUST,
    },
  };
}

function looseParts({ points, corners }: Surface): { corners: number[]; area: number }[] {
  const owners = MeshoptSimplifier.generatePositionRemap(points, 3);
  const ownerOf = (at: number): number => {
    let owner = owners[at]!;
    while (owners[owner] !== owner) owner = owners[owner]!;
    owners[at] = owner;
    return owner;
  };
  for (let at = 0; at < corners.length; at += 3) {
    const first = ownerOf(corners[at]!);
    for (const other of [corners[at + 1]!, corners[at + 2]!]) owners[ownerOf(other)] = first;
  }
  const parts = new Map<number, { corners: number[]; area: number }>();
  for (let at = 0; at < corners.length; at += 3) {
    const triangle = [corners[at]!, corners[at + 1]!, corners[at + 2]!];
    const owner = ownerOf(triangle[0]!);
    const part = parts.get(owner) ?? { corners: [], area: 0 };
    parts.set(owner, part);
    part.corners.push(...triangle);
    part.area += areaOf(points, triangle);
  }
  return [...parts.values()];
}

function areaOf(points: Float32Array, [a, b, c]: number[]) {
  const side = (from: number, to: number) =>
    [0, 1, 2].map((axis) => points[to * 3 + axis]! - points[from * 3 + axis]!);
  const [[x, y, z], [u, v, w]] = [side(a!, b!), side(a!, c!)] as [number[], number[]];
  return Math.hypot(y! * w! - z! * v!, z! * u! - x! * w!, x! * v! - y! * u!) / 2;
}

/**
 * Leaves out the triangles that nobody would miss; folds, seams and shadows stay, the more so with greater `care`.
 */
export function lighten(surface: Surface, care: number): Surface {
  const { points, normals, uvs, shades, corners } = surface;
  const width = 6;
  const looks = new Float32Array(shades.length * width);
  for (let at = 0; at < shades.length; at++)
    looks.set(
      [...normals.subarray(at * 3, at * 3 + 3), shades[at]!, uvs[at * 2]!, uvs[at * 2 + 1]!],
      at * width,
    );
  const [kept] = MeshoptSimplifier.simplifyWithAttributes(
    corners,
    points,
    3,
    looks,
    width,
    [care, care, care, care * 0.6, 0.001, 0.001],
    null,
    0,
    Math.min(SIMPLIFICATION_ERROR, FURTHEST / MeshoptSimplifier.getScale(points, 3)),
  );
  return compact(surface, inOrder(kept));
}

/** Neighbours follow one another, which packs better and is drawn faster. */
function inOrder(corners: Uint32Array): Uint32Array {
  const ordered = corners.slice();
  const [places] = MeshoptEncoder.reorderMesh(ordered, true, true);
  const points = new Uint32Array(places.length);
  places.forEach((place, point) => {
    if (place < points.length) points[place] = point;
  });
  return ordered.map((place) => points[place]!);
}
