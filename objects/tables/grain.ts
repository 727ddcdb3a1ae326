import type { BufferGeometry, CylinderGeometry, LatheGeometry, TubeGeometry } from 'three';
import type { Three } from '../contract';
import { keepLaid, smoothed } from '../kit/smooth';

/** How long and how thick around a turned or bent piece is; nothing for all others. */
function roundWood(
  geometry: BufferGeometry,
): { length: number; around: number; upright: boolean } | undefined {
  if (geometry.type === 'CylinderGeometry') {
    const { radiusTop, radiusBottom, height } = (geometry as CylinderGeometry).parameters;
    return { length: height, around: Math.PI * (radiusTop + radiusBottom), upright: true };
  }
  if (geometry.type === 'LatheGeometry') {
    const { points } = (geometry as LatheGeometry).parameters;
    const length = points.reduce((sum, point, at) => sum + point.distanceTo(points[Math.max(0, at - 1)]!), 0);
    return { length, around: Math.PI * 2 * Math.max(...points.map(({ x }) => x)), upright: true };
  }
  if (geometry.type === 'TubeGeometry') {
    const { path, radius } = (geometry as TubeGeometry).parameters;
    return { length: path.getLength(), around: Math.PI * 2 * radius, upright: false };
  }
}

/** What is round in every direction has no edges, however few sides it is made of. */
const ROUND = ['TubeGeometry', 'SphereGeometry', 'TorusGeometry'];

/**
 * Softly shaded, and with the grain of its wood running from end to end, as a joiner cuts it. Edges sharper than
 * `crease` (in radians) stay edges.
 */
export function dressed(THREE: Three, geometry: BufferGeometry, crease: number): BufferGeometry {
  const round = roundWood(geometry);
  if (round) {
    const { uv } = geometry.attributes;
    for (let at = 0; at < uv!.count; at++) {
      const [u, v] = [uv!.getX(at), uv!.getY(at)];
      const [along, across] = round.upright ? [v, u] : [u, v];
      uv!.setXY(at, along * round.length, across * round.around);
    }
    keepLaid(geometry);
  }
  return smoothed(THREE, geometry, ROUND.includes(geometry.type) ? 1.4 : crease);
}
