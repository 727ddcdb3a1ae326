import {
  type BufferGeometry,
  CatmullRomCurve3,
  Color,
  type Curve,
  ExtrudeGeometry,
  Group,
  LatheGeometry,
  Mesh,
  MeshStandardMaterial,
  Shape,
  TubeGeometry,
  Vector2,
  Vector3,
} from 'three';

// The room gives wood, brass, velvet and felt its own materials by these names; what has another name keeps its paint.
// A document holds the measures of a shape, not its points, so shapes are moved and turned as meshes only.

type Point = readonly [x: number, y: number, z: number];

const paint = (name: string, color: number, roughness: number, metalness = 0) =>
  new MeshStandardMaterial({ name, color, roughness, metalness });

export const PAINTS = {
  walnut: paint('Walnut', 0x7a4529, 0.46),
  brass: paint('Brass', 0xd5aa58, 0.27, 0.88),
  velvet: paint('Velvet upholstery', 0x17604c, 0.82),
  felt: paint('felt_emerald_play_surface', 0x105342, 1),
  shade: Object.assign(paint('Lamp shade', 0xf7b733, 0.7), { emissive: new Color(0xc47a1c) }),
  clay: paint('Clay', 0xb7532e, 0.85),
  leaf: paint('Leaf', 0x2f9062, 0.6),
  sand: paint('Sand', 0x389e83, 0.9),
  glass: Object.assign(paint('Glass', 0xddf1e6, 0.1), { transparent: true, opacity: 0.3, depthWrite: false }),
};

export function shape(
  geometry: BufferGeometry,
  material: MeshStandardMaterial,
  at: Point = [0, 0, 0],
  turn: Point = [0, 0, 0],
  scale: Point = [1, 1, 1],
): Mesh {
  const mesh = new Mesh(geometry, material);
  mesh.position.set(...at);
  // Leans first, then turns about the vertical.
  mesh.rotation.set(...turn, 'YXZ');
  mesh.scale.set(...scale);
  return mesh;
}

/** A turned piece: its outline as pairs of radius and height, from the bottom up. */
export const turned = (outline: [radius: number, height: number][], sides = 32) =>
  new LatheGeometry(
    outline.map(([radius, height]) => new Vector2(radius, height)),
    sides,
  );

/** A board standing on the ground and facing +z, with soft edges; its outline goes round from the lower left corner. */
export function board(outline: Shape, depth: number, soft: number) {
  return new ExtrudeGeometry(outline, {
    depth: depth - soft * 2,
    bevelEnabled: true,
    bevelThickness: soft,
    bevelSize: soft,
    bevelOffset: -soft,
    bevelSegments: 4,
    curveSegments: 10,
  });
}

/** A rectangle with round corners; the upper ones may be rounder. */
export function rounded(width: number, height: number, radius: number, top = radius): Shape {
  const half = width / 2;
  return new Shape()
    .moveTo(radius - half, 0)
    .lineTo(half - radius, 0)
    .absarc(half - radius, radius, radius, -Math.PI / 2, 0, false)
    .lineTo(half, height - top)
    .absarc(half - top, height - top, top, 0, Math.PI / 2, false)
    .lineTo(top - half, height)
    .absarc(top - half, height - top, top, Math.PI / 2, Math.PI, false)
    .lineTo(-half, radius)
    .absarc(radius - half, radius, radius, Math.PI, Math.PI * 1.5, false);
}

export const tube = (points: Point[], radius: number) =>
  new TubeGeometry(
    new CatmullRomCurve3(points.map((point) => new Vector3(...point))) as Curve<Vector3>,
    points.length * 6,
    radius,
    8,
  );

export const piece = (...parts: Mesh[]): Group => new Group().add(...parts);
