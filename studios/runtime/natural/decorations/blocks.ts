/*
 * Builds the set of shape and material makers from which a single decoration is put together.
 * createBlocks closes over the room's tools, the decoration's group and the time of day, and the
 * object it returns is all that a maker of books, lamps or plants works with. The round shapes and
 * the soft box end in mesh, which places the piece, switches its shadows on and hangs it on a
 * parent; the materials end in physical or in the room's own paint. Pictures and stone are drawn
 * on a canvas, with hash in place of chance.
 */
import type * as THREE from 'three';
import { ROOM_LAYER } from '../../natural-context';
import type { Resources } from '../assets';
import type { TimeOfDay } from '../configuration';
import type { MaterialKind, PaintRoom } from '../materials';
import {
  type bar,
  type box,
  type Point,
  type rounded,
  roundedSlab,
  type seam,
  sidesOf,
  tubeSides,
} from '../primitives';

/** What the room hands to the makers of its decorations. */
export interface DecorationTools {
  /** The 3D library. */
  T: typeof THREE;
  material: PaintRoom;
  bar: typeof bar;
  box: typeof box;
  rounded: typeof rounded;
  seam: typeof seam;
  resources: Resources;
  time: TimeOfDay;
}

/** A value from 0 to 1 for two numbers, always the same one: no picture changes from one visit to the next. */
export function hash(x: number, y: number): number {
  // The large factor leaves little but the digits behind the point, and taking off the floor keeps
  // the result at 0 or above and below 1 for negative sines too. Nearby whole numbers thus give
  // unrelated values, while the same pair gives the same value again.
  const value = Math.sin(127.1 * x + 311.7 * y) * 43758.5453;
  return value - Math.floor(value);
}

/**
 * Points run along the outline in the order given, and the radius is measured from the upright
 * axis. An outline that ends where it began gives a wall with thickness; one that starts and ends
 * at radius 0 is closed at the axis.
 */
type Profile = readonly (readonly [radius: number, height: number])[];
type Options = THREE.MeshPhysicalMaterialParameters;

/** Shapes and materials for one decoration; whatever names no parent stands in its group. */
export function createBlocks({ T, material, bar, box, resources, time }: DecorationTools, root: THREE.Group) {
  // Read once, when the blocks are made. Materials and lights keep what they were given then, so
  // another time of day needs a new decoration.
  const night = time === 'night';

  function mesh(
    geometry: THREE.BufferGeometry,
    paint: THREE.Material,
    parent: THREE.Object3D = root,
    x = 0,
    y = 0,
    z = 0,
  ) {
    const made = new T.Mesh(geometry, paint);
    made.position.set(x, y, z);
    made.castShadow = made.receiveShadow = true;
    parent.add(made);
    return made;
  }

  // A group without a parent joins the root, so it is one of the children that kvBuildDecoration
  // moves to the floor.
  function group(x = 0, y = 0, z = 0, parent: THREE.Object3D = root) {
    const made = new T.Group();
    made.position.set(x, y, z);
    parent.add(made);
    return made;
  }

  // Left to its default, y is half the height, so the foot stands at 0 of the parent; a y that is
  // passed in is the middle. The number of sides follows the wider end, so a cone is as smooth as
  // its broad rim needs.
  const cylinder = (
    parent: THREE.Object3D,
    top: number,
    bottom: number,
    height: number,
    paint: THREE.Material,
    x = 0,
    y = height / 2,
    z = 0,
    open = false,
  ) =>
    mesh(
      new T.CylinderGeometry(top, bottom, height, sidesOf(Math.max(top, bottom)), 1, open),
      paint,
      parent,
      x,
      y,
      z,
    );

  // The scale works on the finished ball about its own middle, so the place stays put while the
  // shape is flattened or stretched.
  function sphere(
    parent: THREE.Object3D,
    r: number,
    paint: THREE.Material,
    [x, y, z]: Point,
    [sx, sy, sz]: Point = [1, 1, 1],
  ) {
    const made = mesh(
      new T.SphereGeometry(r, sidesOf(r), Math.ceil(sidesOf(r) * 0.6)),
      paint,
      parent,
      x,
      y,
      z,
    );
    made.scale.set(sx, sy, sz);
    return made;
  }

  /** A turned piece. */
  const lathe = (
    parent: THREE.Object3D,
    profile: Profile,
    paint: THREE.Material,
    x = 0,
    y = 0,
    z = 0,
    segments = sidesOf(Math.max(...profile.map(([radius]) => radius))),
  ) => {
    const outline = profile.map(([radius, height]) => new T.Vector2(radius, height));
    return mesh(new T.LatheGeometry(outline, segments), paint, parent, x, y, z);
  };

  function ring(
    parent: THREE.Object3D,
    r: number,
    tube: number,
    paint: THREE.Material,
    x = 0,
    y = 0,
    z = 0,
    vertical = false,
  ) {
    // A torus is made standing upright, facing along z. The quarter turn lays it flat, as rims and
    // hoops need it, unless vertical is asked for.
    const made = mesh(new T.TorusGeometry(r, tube, tubeSides(tube), sidesOf(r)), paint, parent, x, y, z);
    if (!vertical) made.rotation.x = Math.PI / 2;
    return made;
  }

  const curve = (
    parent: THREE.Object3D,
    points: readonly Point[],
    r: number,
    paint: THREE.Material,
    segments = 48,
  ) => {
    // The curve passes through the given points themselves and rounds the way between them. The
    // tube gets half the segments asked for: the default 48 gives 24 pieces.
    const path = new T.CatmullRomCurve3(points.map((point) => new T.Vector3(...point)));
    return mesh(new T.TubeGeometry(path, Math.ceil(segments / 2), r, tubeSides(r)), paint, parent);
  };

  /** A slab with barely softened edges, exactly as high as told. */
  function softBox(
    parent: THREE.Object3D,
    w: number,
    h: number,
    d: number,
    r: number,
    paint: THREE.Material,
    x = 0,
    y = 0,
    z = 0,
  ) {
    // The smallest limit wins, so a thin or narrow slab is not eaten up by its bevel. A book cover
    // of 0.8 by 0.011 by 0.57 gets 0.18 × 0.011 = 0.00198, while a lamp foot 0.14 high stops at
    // 0.006.
    const bevel = Math.min(0.006, 0.18 * h, 0.02 * w, 0.02 * d);
    // The bevel adds its own height above and below, so the depth is shortened by two bevels. The
    // shift then puts the middle of the slab at the y given to mesh.
    const geometry = roundedSlab(w, d, r, { depth: h - 2 * bevel, bevel, segments: 1, corner: 5 });
    return mesh(geometry.translate(0, bevel - h / 2, 0), paint, parent, x, y, z);
  }

  // The options come last and override the defaults, which is how metal, opal and the linings set
  // their own roughness.
  const physical = (colour: string, options: Options = {}) =>
    new T.MeshPhysicalMaterial({
      color: colour,
      roughness: 0.55,
      metalness: 0,
      envMapIntensity: 0.7,
      ...options,
    });
  const metal = (colour = '#b49a64', roughness = 0.32) =>
    physical(colour, { roughness, metalness: 0.82, clearcoat: 0.12, clearcoatRoughness: 0.4 });
  const wood = (colour: string) => material(colour, 'wood');
  const clothOf = (colour: string) => material(colour, 'cloth' satisfies MaterialKind);

  /** The glow of lit cloth, glass or lining: strong at night, hardly there by day. */
  const lit = (colour: string, atNight: number, byDay: number) => ({
    emissive: new T.Color(colour),
    emissiveIntensity: night ? atNight : byDay,
  });
  // Both sides and the glow are written straight onto the material that clothOf returns, not onto
  // a copy.
  const linen = (colour = '#d6c5a4') =>
    Object.assign(clothOf(colour), { side: T.DoubleSide, ...lit('#ffc68b', 0.3, 0.012) });
  const opal = () => physical('#f2e9d4', { roughness: 0.3, clearcoat: 0.2, ...lit('#ffd1a0', 0.85, 0.035) });

  function canvasMap(paint: (ink: CanvasRenderingContext2D, w: number, h: number) => void, w = 512, h = 512) {
    const canvas = document.createElement('canvas');
    // The size must be set before painting, since changing it empties a canvas. The painter is
    // told the size in pixels.
    Object.assign(canvas, { width: w, height: h });
    paint(canvas.getContext('2d')!, w, h);
    const map = new T.CanvasTexture(canvas);
    // The painted colours are sRGB, and without this they would be taken for linear values and
    // come out too pale.
    map.encoding = T.sRGBEncoding;
    map.anisotropy = 4;
    return map;
  }

  function stone(base = '#c3b394') {
    const map = canvasMap((ink, size) => paintStone(ink, size, base));
    // White leaves the painted colours as they are. The same picture serves as relief, so the dark
    // specks sink in a little and the pale ones stand out.
    return physical('#ffffff', { map, bumpMap: map, bumpScale: 0.003, roughness: 0.76 });
  }

  /** A lamp is a light only at night. */
  function light(parent: THREE.Object3D, x: number, y: number, z: number, power = 1.7, range = 10) {
    if (!night) return;
    const lamp = new T.PointLight('#ffc68a', power, range, 1.65);
    lamp.position.set(x, y, z);
    // three.js counts a light only when it shares a layer with the camera, so a camera without
    // ROOM_LAYER is drawn without this lamp.
    lamp.layers.set(ROOM_LAYER);
    parent.add(lamp);
  }

  const bulb = (parent: THREE.Object3D, x: number, y: number, z: number) =>
    sphere(parent, 0.065, opal(), [x, y, z], [0.75, 1, 0.75]);

  /** A lamp shade: a thin cone of cloth with rolled rims, lined and held by three spokes. */
  function shade(
    parent: THREE.Object3D,
    rt: number,
    rb: number,
    h: number,
    y: number,
    cloth: THREE.Material,
    rim: THREE.Material,
  ) {
    const skin = 0.009;
    // Goes round the wall once, from the inner lower edge up the outside and back down, and closes
    // where it began; the cloth is therefore 0.009 thick. Here y is the height of the lower rim,
    // not of the middle.
    const cone: Profile = [
      [rb - skin, 0],
      [rb, 0],
      [rt, h],
      [rt - skin, h],
      [rb - skin, 0],
    ];
    lathe(parent, cone, cloth, 0, y);
    ring(parent, rb, 0.009, rim, 0, y);
    ring(parent, rt, 0.008, rim, 0, y + h);
    const radius = Math.max(0.04, rb - 0.018);
    const lining = physical('#f0e4ca', {
      roughness: 0.82,
      side: T.DoubleSide,
      ...lit('#ffcf91', 0.16, 0),
    });
    // A thin disc just above the lower rim closes the shade from below. The floor of 0.04 keeps
    // its radius positive for a very narrow shade.
    cylinder(parent, radius, radius, 0.008, lining, 0, y + 0.014);
    // The spokes start on the axis, 0.1 above the lower rim, and drop to 0.04 above it, ending
    // 0.02 short of the rim's radius.
    for (const a of [0, 1, 2].map((third) => (third * 2 * Math.PI) / 3))
      bar(
        parent,
        [0, y + 0.1, 0],
        [(rb - 0.02) * Math.cos(a), y + 0.04, (rb - 0.02) * Math.sin(a)],
        0.006,
        rim,
      );
  }

  return {
    T,
    root,
    resources,
    bar,
    box,
    mesh,
    group,
    cylinder,
    sphere,
    lathe,
    ring,
    curve,
    softBox,
    physical,
    metal,
    wood,
    cloth: clothOf,
    lit,
    linen,
    opal,
    stone,
    canvasMap,
    light,
    bulb,
    shade,
  };
}

/**
 * Taken from what createBlocks returns, so a new maker reaches the decorations once it is added to
 * that object.
 */
export type Blocks = ReturnType<typeof createBlocks>;

/** Specks and long soft veins. */
function paintStone(ink: CanvasRenderingContext2D, size: number, base: string): void {
  ink.fillStyle = base;
  ink.fillRect(0, 0, size, size);
  // Each speck takes its colour, place and size from different second numbers for hash; sharing
  // one would tie them together and show as a pattern.
  for (let j = 0; j < 6000; j++) {
    ink.fillStyle = hash(j, 1) > 0.3 ? 'rgba(77,61,39,0.12)' : 'rgba(255,246,214,0.3)';
    ink.fillRect(size * hash(j, 2), size * hash(j, 5), 1 + 3 * hash(j, 8), 0.5 + 1.4 * hash(j, 3));
  }
  ink.strokeStyle = 'rgba(100,81,58,0.065)';
  // The veins are 25 pixels apart whatever the size: the last is centred on 525, which covers the
  // 512 canvas to its lower edge, but a larger one would stay bare below.
  for (let i = 0; i < 22; i++) {
    ink.lineWidth = 1 + 3 * hash(i, 9);
    ink.beginPath();
    for (let x = 0; x <= size; x += 12)
      ink.lineTo(x, 25 * i + 9 * Math.sin(0.009 * x + i) + 3 * Math.sin(0.035 * x + i));
    ink.stroke();
  }
}
