import type {
  BufferGeometry,
  Group,
  InstancedMesh,
  Material,
  Mesh,
  MeshStandardMaterial,
  Object3D,
  Shape,
  Side,
  Texture,
  Vector2,
} from 'three';
import type { Three } from '../contract';
import { createCanvas, type Ink, seeded } from './canvas';
import { metric } from './metric';
import type { Surface } from './surfaces';

export type Point = [x: number, y: number, z: number];

export interface Finish {
  rough?: number;
  metal?: number;
  /** Light of its own, from 0 to about 3. */
  glow?: number;
  opacity?: number;
  /** A layer of varnish, from 0 to 1. */
  coat?: number;
  surface?: Surface;
  relief?: Surface;
  map?: Texture;
  bothSides?: boolean;
  /** Printed paper: shown as bright as it was drawn, also where little light falls. */
  print?: boolean;
}

/** The salons' lamps are strong: paint that reflects this share of them comes out in its own colour. */
const ALBEDO = 0.55;

/** Steps of roughness and of shine, between which the graphics card blends. */
const FINISHES = 16;

/**
 * Makes the meshes of one object and remembers all that the graphics card has to give back.
 * Lengths are metres; a surface's picture covers one square metre.
 */
export function createWorkshop(THREE: Three, seed: number) {
  const random = seeded(seed);
  const owned = new Set<{ dispose(): void }>();
  const own = <T extends { dispose(): void }>(thing: T): T => {
    owned.add(thing);
    return thing;
  };
  const surfaces = new Map<string, Texture>();

  function picture(size: number, draw: (ink: Ink, size: number) => void, colour = true): Texture {
    const { canvas, ink } = createCanvas(size, size);
    draw(ink, size);
    const texture = own(new THREE.CanvasTexture(canvas));
    texture.wrapS = texture.wrapT = THREE.RepeatWrapping;
    texture.anisotropy = 8;
    if (colour) texture.encoding = THREE.sRGBEncoding;
    return texture;
  }

  function surfaceTexture(surface: Surface, colour: number, seen: boolean) {
    const key = `${surface.name}${colour}${seen}`;
    if (!surfaces.has(key)) {
      surfaces.set(
        key,
        picture(512, (ink, size) => surface(ink, size, colour, random), seen),
      );
    }
    return surfaces.get(key)!;
  }

  const linear = (colour: number, share = 1) =>
    new THREE.Color(colour).convertSRGBToLinear().multiplyScalar(share);

  function paint(colour: number, finish: Finish = {}): MeshStandardMaterial {
    const {
      rough = 0.62,
      metal = 0,
      glow = 0,
      opacity = 1,
      coat = 0,
      surface,
      relief,
      map,
      bothSides,
      print,
    } = finish;
    const picturePart = map ?? (surface && surfaceTexture(surface, colour, true));
    // Varnish costs a second layer of light, so only varnished parts pay for it.
    const Paint = coat ? THREE.MeshPhysicalMaterial : THREE.MeshStandardMaterial;
    return own(
      new Paint({
        color: linear(picturePart ? 0xffffff : colour, print ? 0.95 : ALBEDO),
        roughness: rough,
        metalness: metal,
        ...(coat && { clearcoat: coat, clearcoatRoughness: 0.25 }),
        ...(picturePart && { map: picturePart }),
        ...(relief && { bumpMap: surfaceTexture(relief, 0, false), bumpScale: 0.006 }),
        ...(glow && { emissive: linear(colour), emissiveIntensity: glow }),
        ...(opacity < 1 && { transparent: true, opacity, depthWrite: false }),
        side: bothSides ? THREE.DoubleSide : THREE.FrontSide,
      }),
    );
  }

  const mixed = new Map<Side, MeshStandardMaterial>();
  /** One paint for everything without a picture: colours lie in the vertices, roughness and shine in this table. */
  const mixedPaint = {
    material(side: Side): MeshStandardMaterial {
      const known = mixed.get(side);
      if (known) return known;
      const texels = Uint8Array.from({ length: FINISHES ** 2 * 4 }, (_, at) => {
        const steps = [0, Math.floor(at / 4) % FINISHES, Math.floor(at / 4 / FINISHES), FINISHES - 1][
          at % 4
        ]!;
        return (steps * 255) / (FINISHES - 1);
      });
      const finishes = own(new THREE.DataTexture(texels, FINISHES, FINISHES, THREE.RGBAFormat));
      finishes.magFilter = finishes.minFilter = THREE.LinearFilter;
      finishes.needsUpdate = true;
      const made = own(
        new THREE.MeshStandardMaterial({
          ...{ roughness: 1, metalness: 1, vertexColors: true, side },
          ...{ roughnessMap: finishes, metalnessMap: finishes },
        }),
      );
      made.userData.mixed = true;
      mixed.set(side, made);
      return made;
    },
    finishAt: ({ roughness, metalness }: Pick<MeshStandardMaterial, 'roughness' | 'metalness'>) =>
      [roughness, metalness].map((share) => (share * (FINISHES - 1) + 0.5) / FINISHES),
  };

  function mesh(
    geometry: BufferGeometry,
    material: Material,
    at: Point = [0, 0, 0],
    turn: Point = [0, 0, 0],
  ): Mesh {
    const made = new THREE.Mesh(own(geometry), material);
    made.position.set(...at);
    made.rotation.set(...turn);
    made.castShadow = !material.transparent;
    made.receiveShadow = true;
    return made;
  }

  /** A part that can be looked at on its own. */
  function part(name: string, ...children: Object3D[]): Group {
    const group = new THREE.Group();
    group.name = name;
    group.userData.name = name;
    if (children.length) group.add(...children);
    return group;
  }

  /** A closed outline. A point met twice would make thorns in a softened edge. */
  const loop = (points: Vector2[]): Shape =>
    new THREE.Shape(points.filter((point, index) => point.distanceTo(points.at(index - 1)!) > 0.0004));

  const ellipse = (width: number, depth: number, sides = 64) =>
    loop(
      around(
        sides,
        (angle) => new THREE.Vector2((Math.cos(angle) * width) / 2, (Math.sin(angle) * depth) / 2),
      ),
    );

  function rounded(width: number, depth: number, radius: number): Shape {
    const r = Math.min(radius, width / 2, depth / 2);
    const [x, y] = [width / 2 - r, depth / 2 - r];
    const steps = Math.min(16, Math.max(2, Math.ceil(r * 42)));
    const corner = (cx: number, cy: number, start: number) =>
      Array.from({ length: steps + 1 }, (_, index) => {
        const angle = ((start + index / steps) * Math.PI) / 2;
        return new THREE.Vector2(cx + Math.cos(angle) * r, cy + Math.sin(angle) * r);
      });
    return loop([...corner(x, y, 0), ...corner(-x, y, 1), ...corner(-x, -y, 2), ...corner(x, -y, 3)]);
  }

  /** A lying board of any outline, from 0 up to its height, with softened edges. */
  function slab(outline: Shape, height: number, soft = Math.min(0.012, height / 3)) {
    const geometry = new THREE.ExtrudeGeometry(outline, {
      depth: Math.max(0.0005, height - soft * 2),
      bevelEnabled: soft > 0,
      bevelThickness: soft,
      bevelSize: soft,
      bevelOffset: -soft,
      bevelSegments: soft < 0.016 ? 1 : 3,
    });
    geometry.rotateX(-Math.PI / 2);
    geometry.translate(0, soft, 0);
    return metric(geometry);
  }

  /** A box standing on its position, with softened edges. */
  const block = (width: number, height: number, depth: number, soft = 0.012) =>
    slab(rounded(width, depth, soft * 1.5), height, Math.min(soft, height / 2.2, width / 2.2, depth / 2.2));

  /** The same with sharp edges, for small things that come in great numbers. */
  const brick = (width: number, height: number, depth: number) =>
    new THREE.BoxGeometry(width, height, depth).translate(0, height / 2, 0);

  /** As many sides as it takes to look round: a candle needs fewer than a column. */
  const sidesOf = (radius: number) => Math.min(32, Math.round(7 + Math.sqrt(radius) * 34));

  const tubeSides = (radius: number) => Math.round(6 + Math.sqrt(radius) * 14);

  /** A turned piece: its outline as pairs of radius and height, from the bottom up. */
  const turned = (
    outline: [radius: number, height: number][],
    sides = sidesOf(Math.max(...outline.map(([radius]) => radius))),
  ) => {
    const curve = new THREE.SplineCurve(outline.map(([radius, height]) => new THREE.Vector2(radius, height)));
    return new THREE.LatheGeometry(curve.getPoints(outline.length * 3), sides);
  };

  const pole = (radius: number, height: number, top = radius, sides = sidesOf(Math.max(radius, top))) =>
    new THREE.CylinderGeometry(top, radius, height, sides).translate(0, height / 2, 0);

  const ball = (radius: number, sides = sidesOf(radius)) =>
    new THREE.SphereGeometry(radius, sides, Math.ceil(sides * 0.6));

  const ring = (radius: number, thickness: number, arc = Math.PI * 2) =>
    new THREE.TorusGeometry(radius, thickness, tubeSides(thickness), sidesOf(radius) * 2, arc);

  /** A bent tube through the points; a branch ends thinner than it began. */
  const tube = (
    points: Point[],
    radius: number,
    sides = tubeSides(radius),
    end = radius,
    steps = points.length * 5,
  ) => {
    const curve = new THREE.CatmullRomCurve3(points.map((point) => new THREE.Vector3(...point)));
    const geometry = new THREE.TubeGeometry(curve, steps, radius, sides);
    if (end === radius) return geometry;
    const { position } = geometry.attributes;
    const [point, middle] = [new THREE.Vector3(), new THREE.Vector3()];
    for (let index = 0; index < position!.count; index++) {
      const share = Math.floor(index / (sides + 1)) / steps;
      curve.getPointAt(share, middle);
      point.fromBufferAttribute(position!, index).sub(middle);
      point.multiplyScalar(1 + (end / radius - 1) * share).add(middle);
      position!.setXYZ(index, ...point.toArray());
    }
    return geometry;
  };

  /** A straight bar between two points. */
  function bar(material: Material, from: Point, to: Point, radius: number, end = radius): Mesh {
    const start = new THREE.Vector3(...from);
    const way = new THREE.Vector3(...to).sub(start);
    const made = mesh(pole(radius, way.length(), end), material, from);
    made.quaternion.setFromUnitVectors(new THREE.Vector3(0, 1, 0), way.normalize());
    return made;
  }

  /** Hand-sewn dashes along a line; `normal` is the side from which they are seen. */
  function stitches(
    line: Point[],
    material: Material,
    normal: Point = [0, 1, 0],
    size = 0.02,
  ): InstancedMesh {
    const path = new THREE.CatmullRomCurve3(line.map((point) => new THREE.Vector3(...point)));
    const count = Math.max(2, Math.round(path.getLength() / (size * 1.9)));
    const dash = own(new THREE.BoxGeometry(size, size * 0.16, size * 0.2));
    const sewn = own(new THREE.InstancedMesh(dash, material, count));
    const up = new THREE.Vector3(...normal).normalize();
    const basis = new THREE.Matrix4();
    for (let index = 0; index < count; index++) {
      const share = (index + 0.5) / count;
      const along = path.getTangentAt(share);
      const side = along.clone().cross(up).normalize();
      basis.makeBasis(along, side.clone().cross(along), side).setPosition(path.getPointAt(share));
      sewn.setMatrixAt(index, basis);
    }
    return sewn;
  }

  return {
    THREE,
    random,
    stitches,
    own,
    picture,
    paint,
    mixedPaint,
    mesh,
    part,
    metric,
    ellipse,
    rounded,
    slab,
    block,
    brick,
    turned,
    pole,
    ball,
    ring,
    tube,
    bar,
    dispose() {
      for (const thing of owned) thing.dispose();
      owned.clear();
      surfaces.clear();
    },
  };
}

export type Workshop = ReturnType<typeof createWorkshop>;

/** The same thing several times around the middle; the first one in front, then by growing angle. */
export function around<T>(count: number, make: (angle: number, index: number) => T, start = 0): T[] {
  return Array.from({ length: count }, (_, index) => make(start + (index / count) * Math.PI * 2, index));
}
