import * as THREE from 'three';

/** Everything of a model that wears one finish: its points, and three of them a triangle. */
export interface Surface {
  finish: string;
  points: Float32Array;
  normals: Float32Array;
  uvs: Float32Array;
  /** How much light finds its way to a point, from 0 to 1. */
  shades: Float32Array;
  corners: Uint32Array;
}

type Soup = { points: number[]; uvs: number[] };

/** Splits triangles until no edge is longer than told, so that a surface can be bent and shaded between its corners. */
export function fine(geometry: THREE.BufferGeometry, longest: number): THREE.BufferGeometry {
  const flat = geometry.index ? geometry.toNonIndexed() : geometry;
  let from: Soup = {
    points: Array.from(flat.attributes.position!.array),
    uvs: Array.from(flat.attributes.uv!.array),
  };
  for (let isWhole = false; !isWhole; ) {
    isWhole = true;
    const to: Soup = { points: [], uvs: [] };
    const corner = (at: number) => [
      ...from.points.slice(at * 3, at * 3 + 3),
      ...from.uvs.slice(at * 2, at * 2 + 2),
    ];
    const add = (...corners: number[][]) => {
      for (const [x, y, z, u, v] of corners) {
        to.points.push(x!, y!, z!);
        to.uvs.push(u!, v!);
      }
    };
    for (let at = 0; at < from.points.length / 3; at += 3) {
      const ends = [corner(at), corner(at + 1), corner(at + 2)] as const;
      // Both triangles of an edge measure it alike, so neither leaves a gap.
      const middles = ends.map((end, side) => {
        const next = ends[(side + 1) % 3]!;
        const length = Math.hypot(end[0]! - next[0]!, end[1]! - next[1]!, end[2]! - next[2]!);
        return length > longest * 1.0001 ? end.map((value, part) => (value + next[part]!) / 2) : undefined;
      });
      const split = middles.filter(Boolean).length;
      if (split) isWhole = false;
      if (split === 3) {
        const [ab, bc, ca] = middles as number[][];
        add(ends[0], ab!, ca!, ab!, ends[1], bc!, ca!, bc!, ends[2], ab!, bc!, ca!);
      } else if (split === 0) add(...ends);
      else {
        // Begins at the corner after which the split edges follow one another.
        const first = middles.findIndex((middle, side) => middle && !middles[(side + 2) % 3]);
        const [a, b, c] = [0, 1, 2].map((step) => ends[(first + step) % 3]!);
        const ab = middles[first]!;
        const bc = middles[(first + 1) % 3];
        if (bc) add(ab, b!, bc, a!, ab, bc, a!, bc, c!);
        else add(a!, ab, c!, ab, b!, c!);
      }
    }
    from = to;
  }
  const result = new THREE.BufferGeometry();
  result.setAttribute('position', new THREE.Float32BufferAttribute(from.points, 3));
  result.setAttribute('uv', new THREE.Float32BufferAttribute(from.uvs, 2));
  result.computeVertexNormals();
  return result;
}

/** Where a mesh stands, or all copies of it. */
export function placesOf(mesh: THREE.Mesh): THREE.Matrix4[] {
  if (!(mesh instanceof THREE.InstancedMesh)) return [mesh.matrixWorld];
  return Array.from({ length: mesh.count }, (_, copy) => {
    const place = new THREE.Matrix4();
    mesh.getMatrixAt(copy, place);
    return place.premultiply(mesh.matrixWorld);
  });
}

/** The triangles of a model by finish, each where it stands in the model. */
function soups(model: THREE.Object3D): Map<string, Soup> {
  const found = new Map<string, Soup>();
  const point = new THREE.Vector3();
  model.updateMatrixWorld(true);
  model.traverse((node) => {
    const { geometry, material } = node as THREE.Mesh;
    if (!geometry) return;
    const { name } = material as THREE.Material;
    const soup = found.get(name) ?? { points: [], uvs: [] };
    found.set(name, soup);
    const { position, uv } = fine(geometry, LONGEST).attributes;
    for (const place of placesOf(node as THREE.Mesh))
      for (let at = 0; at < position!.count; at++) {
        point.fromBufferAttribute(position as THREE.BufferAttribute, at).applyMatrix4(place);
        soup.points.push(point.x, point.y, point.z);
        soup.uvs.push(uv!.getX(at), uv!.getY(at));
      }
  });
  return found;
}

/** Edges that turn by less than this are round, the others are edges. */
const CREASE = Math.cos((42 * Math.PI) / 180);

/** Joins the corners that meet and lets light run over soft edges. */
function smooth(finish: string, { points, uvs }: Soup): Surface {
  const count = points.length / 3;
  const places = new Map<string, number>();
  const placeOf = new Uint32Array(count);
  const faces: number[][] = [];
  for (let at = 0; at < count; at++) {
    const key = [0, 1, 2].map((axis) => Math.round(points[at * 3 + axis]! * 2e4)).join();
    let place = places.get(key);
    if (place === undefined) {
      place = places.size;
      places.set(key, place);
      faces.push([]);
    }
    placeOf[at] = place;
    faces[place]!.push(Math.floor(at / 3));
  }
  const [a, b, c] = [new THREE.Vector3(), new THREE.Vector3(), new THREE.Vector3()];
  /** Long as the triangle is large. */
  const ways = Array.from({ length: count / 3 }, (_, face) => {
    for (const [corner, vector] of [a, b, c].entries()) vector.fromArray(points, face * 9 + corner * 3);
    return b.clone().sub(a).cross(c.clone().sub(a));
  });
  const units = ways.map((way) => way.clone().normalize());

  const made = { points: [] as number[], normals: [] as number[], uvs: [] as number[] };
  const corners: number[] = [];
  const known = new Map<string, number>();
  const sum = new THREE.Vector3();
  for (let face = 0; face < ways.length; face++) {
    const places = [0, 1, 2].map((corner) => placeOf[face * 3 + corner]!);
    if (new Set(places).size < 3) continue;
    for (const [corner, place] of places.entries()) {
      sum.set(0, 0, 0);
      for (const other of faces[place]!) if (units[face]!.dot(units[other]!) > CREASE) sum.add(ways[other]!);
      sum.normalize();
      const at = face * 3 + corner;
      const uv = uvs.slice(at * 2, at * 2 + 2);
      const key = [
        place,
        ...sum.toArray().map((way) => Math.round(way * 50)),
        ...uv.map((part) => Math.round(part * 2000)),
      ].join();
      let index = known.get(key);
      if (index === undefined) {
        index = known.size;
        known.set(key, index);
        made.points.push(...points.slice(at * 3, at * 3 + 3));
        made.normals.push(...sum.toArray());
        made.uvs.push(...uv);
      }
      corners.push(index);
    }
  }
  return {
    finish,
    points: Float32Array.from(made.points),
    normals: Float32Array.from(made.normals),
    uvs: Float32Array.from(made.uvs),
    shades: new Float32Array(known.size).fill(1),
    corners: Uint32Array.from(corners),
  };
}

/** Longer edges could not hold the shadows that fall across them, in metres. */
const LONGEST = 0.06;

/** All surfaces of a model, in triangles small enough to be shaded. */
export const fineSurfaces = (model: THREE.Object3D): Surface[] =>
  [...soups(model)].map(([finish, soup]) => smooth(finish, soup));

/** The same surface with the points it still uses. */
export function compact(surface: Surface, corners: Uint32Array): Surface {
  const kept: number[] = [];
  const moved = new Map<number, number>();
  const renumbered = corners.map((corner) => {
    if (!moved.has(corner)) {
      moved.set(corner, kept.length);
      kept.push(corner);
    }
    return moved.get(corner)!;
  });
  const pick = (values: Float32Array, width: number) =>
    Float32Array.from(kept.flatMap((at) => Array.from(values.subarray(at * width, (at + 1) * width))));
  return {
    finish: surface.finish,
    points: pick(surface.points, 3),
    normals: pick(surface.normals, 3),
    uvs: pick(surface.uvs, 2),
    shades: pick(surface.shades, 1),
    corners: renumbered,
  };
}
