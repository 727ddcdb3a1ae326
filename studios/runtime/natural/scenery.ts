/*
 * Builds what lies outside a room as one mesh whose sunlight, shade and night tint are already
 * multiplied into its vertex colours. Apart from the sky, each shape passes through add, which
 * places it, paints it and puts it on a shared list of parts. The sky cloth goes on a second list,
 * since it needs a material that is seen from inside. Call finish last, after at least one shape
 * has been added: it merges the parts and returns that mesh first, then the cloths. The shapes
 * share one stream of chance values, so the order of calls also decides how they look.
 */
import * as THREE from 'three';
import { BufferGeometryUtils } from 'three/examples/jsm/utils/BufferGeometryUtils.js';
import { seeded } from '../../../objects/kit/canvas';

type Triple = [x: number, y: number, z: number];

interface Place {
  at?: Triple;
  scaled?: Triple;
  /** About the vertical axis. */
  turned?: number;
  /** Shines in the dark, and takes no shade. */
  lit?: boolean;
  /** How uneven the colour is, from 0 to 1. */
  uneven?: number;
  /** How far the points of a natural shape lie off their places, as a share of its size. */
  rough?: number;
}

/**
 * Points from the scene towards the light: from the left, above and the front. Unit length makes
 * its dot product with a normal the cosine of the angle between them.
 */
const SUN = new THREE.Vector3(-0.5, 0.75, 0.45).normalize();
/** Nobody measures a room by what lies outside, and the land around a house begins under it. */
const OUTDOORS = { kvEnvironment: true, kvBackground: true, whole: true };
/** Hangs there only while the real sky is not to be seen. */
export const PAINTED_SKY = 'Ciel peint';

/**
 * Multiplied into the linear colour of what is not lit: red keeps a fifth, blue more than half, so
 * the night turns blue.
 */
const NIGHT = new THREE.Color(0.2, 0.27, 0.56);

/** The same value for the same point: where two faces meet, they must not part. */
const scatter = (x: number, y: number, z: number) => {
  // The large factor leaves only the fine digits of the sine to count. Subtracting the floor
  // brings negative values between 0 and 1 as well: -3.2 gives 0.8.
  const value = Math.sin(x * 127.1 + y * 311.7 + z * 74.7) * 43758.5453;
  return value - Math.floor(value);
};

/**
 * What lies outside of a furnished room, as a model of a garden or a street: one thing to draw, with its light painted
 * into its colours. So it is as bright as it was painted, whatever lamps burn inside.
 */
export function createScenery(isNight: boolean) {
  const parts: THREE.BufferGeometry[] = [];
  const backcloths: THREE.Mesh[] = [];
  // One stream for the whole scenery: a draw added or left out changes what later shapes get.
  const random = seeded(31);

  // Roughens, places and then paints, in this order: roughness is measured from the shape's own
  // centre, but light and height need the final points. A shape without an index is changed
  // itself, so a caller must not use it again.
  function add(shape: THREE.BufferGeometry, colour: number, place: Place = {}): void {
    const { at = [0, 0, 0], scaled = [1, 1, 1], turned = 0, lit = false, uneven = 0.06, rough = 0 } = place;
    // Merging takes either only indexed shapes or none, and some polyhedra come without an index.
    const geometry = shape.index ? shape.toNonIndexed() : shape;
    // Merging also wants the same attributes on every part, so texture coordinates and the like
    // go.
    for (const name of Object.keys(geometry.attributes))
      if (name !== 'position' && name !== 'normal') geometry.deleteAttribute(name);
    const { position, normal } = geometry.attributes as Record<string, THREE.BufferAttribute>;
    const point = new THREE.Vector3();
    if (rough)
      for (let index = 0; index < position!.count; index++) {
        point.fromBufferAttribute(position!, index);
        // Moves a point along its line from the shape's origin. A roughness of 0.34 gives factors
        // from 0.83 to 1.17. Corners repeated by several triangles get the same factor and stay
        // joined.
        point.multiplyScalar(1 + rough * (scatter(point.x, point.y, point.z) - 0.5));
        position!.setXYZ(index, ...(point.toArray() as Triple));
      }
    const turn = new THREE.Quaternion().setFromAxisAngle(new THREE.Vector3(0, 1, 0), turned);
    // Scales, then turns, then moves. The normals are turned along, so the light below falls on
    // the shape as it stands.
    geometry.applyMatrix4(
      new THREE.Matrix4().compose(new THREE.Vector3(...at), turn, new THREE.Vector3(...scaled)),
    );
    geometry.computeBoundingBox();
    const { min, max } = geometry.boundingBox!;
    const own = new THREE.Color(colour).convertSRGBToLinear();
    const colours = new Float32Array(position!.count * 3);
    const tone = new THREE.Color();
    for (let index = 0; index < position!.count; index++) {
      // Taken out as numbers, because point is filled with the normal further down.
      const { x, y, z } = point.fromBufferAttribute(position!, index);
      tone.copy(own);
      const speck = 1 + uneven * 2 * (scatter(x, y, z) - 0.5);
      if (isNight && !lit) tone.multiply(NIGHT);
      if (!lit) {
        // Sides turned away from the sun count as 0, not as negative light.
        const facing = Math.max(0, point.fromBufferAttribute(normal!, index).normalize().dot(SUN));
        // What stands on the ground is darker at its foot.
        const rise = max.y - min.y > 0.3 ? (y - min.y) / (max.y - min.y) : 1;
        // Away from the sun and at the foot 0.45 * 0.72 = 0.324 of the colour remains; facing it
        // at the top, all of it, before the speck. Shapes no higher than 0.3 have no dark foot, so
        // flat ground keeps its tone.
        tone.multiplyScalar((0.45 + 0.55 * facing) * (0.72 + 0.28 * rise) * speck);
      }
      tone.toArray(colours, index * 3);
    }
    geometry.setAttribute('color', new THREE.BufferAttribute(colours, 3));
    geometry.deleteAttribute('normal');
    parts.push(geometry);
  }

  // The place names the middle of the underside, hence the half height added. An at within more
  // would replace it altogether.
  const block = (w: number, h: number, d: number, colour: number, at: Triple, more: Place = {}) =>
    add(new THREE.BoxGeometry(w, h, d), colour, { at: [at[0], at[1] + h / 2, at[2]], ...more });

  /** Something painted on a wall that faces +z. */
  const sign = (w: number, h: number, colour: number, at: Triple, lit = false) =>
    add(new THREE.PlaneGeometry(w, h), colour, { at: [at[0], at[1] + h / 2, at[2]], lit });

  /** Ground with round corners and a cut edge of earth. */
  function ground(w: number, d: number, colour: number, [x, y, z]: Triple, thickness = 0.5, corner = 2.4) {
    const outline = new THREE.Shape();
    // Centres of the corner arcs, which the outline joins with straight lines. A width of 10 with
    // corners of 2.4 puts them 2.6 from the middle; the corner must not exceed half of either
    // side.
    const [half, deep] = [w / 2 - corner, d / 2 - corner];
    outline.absarc(half, deep, corner, 0, Math.PI / 2, false);
    outline.absarc(-half, deep, corner, Math.PI / 2, Math.PI, false);
    outline.absarc(-half, -deep, corner, Math.PI, Math.PI * 1.5, false);
    outline.absarc(half, -deep, corner, Math.PI * 1.5, Math.PI * 2, false);
    // Extrusion runs along z; the turn makes that upwards, and the shift lowers the slab until its
    // upper face lies at top.
    const lay = (depth: number, paint: number, top: number) =>
      add(
        new THREE.ExtrudeGeometry(outline, { depth, bevelEnabled: false, curveSegments: 8 })
          .rotateX(-Math.PI / 2)
          .translate(0, -depth, 0),
        paint,
        { at: [x, top, z], uneven: 0.04 },
      );
    lay(0.12, colour, y);
    // Begins exactly where the coloured layer ends, so with the usual thickness the ground reaches
    // 0.62 down.
    lay(thickness, 0x6b4a33, y - 0.12);
  }

  /** Something flat and round on the ground. */
  const disc = (radius: number, colour: number, at: Triple, scaled?: Triple) =>
    add(new THREE.CircleGeometry(radius, 20).rotateX(-Math.PI / 2), colour, {
      at,
      uneven: 0,
      ...(scaled && { scaled }),
    });

  const bulb = (radius: number, colour: number, at: Triple) =>
    add(new THREE.OctahedronGeometry(radius), isNight ? colour : 0xf7ecd0, { at, lit: isNight });

  /** The shade on the ground under something. */
  const shade = (x: number, z: number, radius: number, colour = 0x6f8f4a, y = 0) =>
    disc(radius, colour, [x + radius * 0.25, y + 0.015, z + radius * 0.1]);

  // Takes one draw, for the turn, so that clumps of the same form don't look alike.
  function leaves(radius: number, colour: number, at: Triple, scaled: Triple = [1, 1, 1]) {
    const clump = new THREE.IcosahedronGeometry(radius, 1);
    add(clump, colour, { at, scaled, turned: random() * 6, rough: 0.34, uneven: 0.16 });
  }

  /** A crown of several clumps, the upper ones in the light. */
  function tree(x: number, z: number, height: number, greens: number[], trunk = 0x6a4c34, y = 0) {
    shade(x, z, height * 0.3, undefined, y);
    add(new THREE.CylinderGeometry(height * 0.022, height * 0.04, height * 0.6, 6), trunk, {
      at: [x, y + height * 0.3, z],
    });
    const clumps = 6;
    for (let index = 0; index < clumps; index++) {
      const share = index / (clumps - 1);
      // Steps of 2.4 radians, about 137 degrees, with some chance added: clumps that follow each
      // other land on different sides of the trunk.
      const way = index * 2.4 + random();
      // Narrows the crown upwards: a tree of height 5 has its lowest clump 0.85 from the trunk and
      // its highest 0.17.
      const reach = height * 0.17 * (1 - share * 0.8);
      // With three greens, clumps 0 and 1 take the first, 2 and 3 the second, 4 and 5 the last.
      // The cap is for the top clump, whose share of 1 would point past the end.
      leaves(
        height * (0.2 - share * 0.05),
        greens[Math.min(greens.length - 1, Math.floor(share * greens.length))]!,
        [x + Math.cos(way) * reach, y + height * (0.52 + share * 0.34), z + Math.sin(way) * reach],
        [1, 0.86, 1],
      );
    }
  }

  function cypress(x: number, z: number, height: number, colour: number, y = 0) {
    shade(x, z, height * 0.13, undefined, y);
    // Half the outline from foot to tip, in shares of the height: a cypress of 4 is widest, 0.54,
    // at 1.12 above the ground.
    const shape = new THREE.LatheGeometry(
      [
        [0.02, 0],
        [0.11, 0.06],
        [0.135, 0.28],
        [0.1, 0.62],
        [0.045, 0.88],
        [0, 1],
      ].map(([radius, up]) => new THREE.Vector2(radius! * height, up! * height)),
      9,
    );
    add(shape, colour, { at: [x, y, z], rough: 0.1, uneven: 0.2 });
  }

  function hedge(w: number, h: number, d: number, colour: number, at: Triple) {
    // Divided into pieces, since roughness can only move corners that exist: a width of 3 gets
    // four.
    const shape = new THREE.BoxGeometry(w, h, d, Math.ceil(w * 1.2), 2, Math.ceil(d * 1.2));
    add(shape, colour, { at: [at[0], at[1] + h / 2, at[2]], rough: 0.035, uneven: 0.2 });
  }

  /** Loose flowers between two corners. */
  function flowers(count: number, [fromX, fromZ]: number[], [toX, toZ]: number[], colours: number[], y = 0) {
    for (let index = 0; index < count; index++) {
      const size = 0.08 + random() * 0.09;
      add(new THREE.OctahedronGeometry(size), colours[index % colours.length]!, {
        at: [
          fromX! + random() * (toX! - fromX!),
          y + 0.1 + random() * 0.3,
          fromZ! + random() * (toZ! - fromZ!),
        ],
        uneven: 0.1,
      });
    }
  }

  interface House {
    x: number;
    z: number;
    w: number;
    h: number;
    wall: number;
    shutters: number;
    /**
     * Colour of the awning. Without it, or with 0, the house gets a door instead of a shop window.
     */
    shop?: number;
  }

  /** A narrow house with its face towards +z: a shop or a door below, shuttered windows above, a slate roof. */
  function house({ x, z, w, h, wall, shutters, shop }: House) {
    const depth = 2.6;
    // A little in front of the wall. Frames, shutters, panes and bars lie at growing distances
    // from here, so that no two surfaces share a plane and flicker.
    const face = z + depth / 2 + 0.05;
    block(w, h, depth, wall, [x, 0, z]);
    block(w + 0.16, 0.16, depth + 0.2, 0xe9dcc2, [x, h, z]);
    // A cylinder of four sides is a pyramid without its tip; the eighth of a turn sets its sides
    // along the walls. Its base is about 1.02 wide, so scaling by the width nearly covers the
    // house.
    const roof = new THREE.CylinderGeometry(0.5, 0.72, 1, 4, 1).rotateY(Math.PI / 4);
    add(roof, 0x5b6f8c, { at: [x, h + 0.95, z], scaled: [w * 0.98, 1.6, depth * 0.98] });
    // By day the stream is not touched, so shapes added later draw other values than at night.
    const glass = () => (isNight && random() < 0.62 ? 0xffc76e : isNight ? 0x223061 : 0x7fa0b4);
    const columns = Math.max(2, Math.round(w / 1.5));
    // The ground floor and the cornice take 2.5: a height of 7 gives two rows of windows, one
    // below 4.5 none.
    for (let floor = 0; floor < Math.floor((h - 2.5) / 2); floor++)
      for (let column = 0; column < columns; column++) {
        const at = x - w / 2 + ((column + 0.5) * w) / columns;
        const up = 2.9 + floor * 2.1;
        sign(0.74, 1.34, 0xf5ead2, [at, up - 0.06, face]);
        const pane = glass();
        // Only the warm panes shine. The dark ones are dimmed like the wall.
        sign(0.58, 1.2, pane, [at, up, face + 0.04], isNight && pane === 0xffc76e);
        for (const side of [-1, 1]) sign(0.3, 1.26, shutters, [at + side * 0.5, up - 0.03, face + 0.03]);
        sign(0.05, 1.2, 0xf5ead2, [at, up, face + 0.07]);
      }
    if (shop) {
      sign(w * 0.84, 1.7, 0x3b2c28, [x, 0.2, face]);
      sign(w * 0.74, 1.3, isNight ? 0xffd08a : 0x9fb7bd, [x, 0.42, face + 0.04], isNight);
      const awning = new THREE.BoxGeometry(w * 0.9, 0.08, 1);
      awning.rotateX(0.38);
      add(awning, shop, { at: [x, 2.16, face + 0.45] });
      // Bands a tenth of the width, two tenths apart: for a width of 4 they lie at -1.2, -0.4, 0.4
      // and 1.2. They are slightly thicker than the awning, so they show on top of it.
      for (let stripe = 0; stripe < 4; stripe++) {
        const band = new THREE.BoxGeometry((w * 0.9) / 9, 0.1, 1.01).rotateX(0.38);
        add(band, 0xfff3dc, { at: [x + (stripe - 1.5) * ((w * 0.9) / 4.5), 2.17, face + 0.45] });
      }
    } else {
      sign(0.96, 1.96, 0xf5ead2, [x, 0.02, face]);
      sign(0.76, 1.84, shutters, [x, 0.02, face + 0.04]);
    }
  }

  function lantern(x: number, z: number, y = 0) {
    add(new THREE.CylinderGeometry(0.045, 0.07, 3.4, 6), 0x26333f, { at: [x, y + 1.7, z] });
    bulb(0.26, 0xffdc96, [x, y + 3.55, z]);
  }

  /** A painted sky, like the cloth at the back of a stage. */
  function sky(radius: number, h: number, [x, y, z]: Triple): void {
    // An open arc of 2.8 radians around the -z direction, with inner rings of points to carry the
    // gradient.
    const cloth = new THREE.CylinderGeometry(radius, radius, h, 24, 3, true, Math.PI - 1.4, 2.8);
    const [high, low] = isNight ? [0x0f1a45, 0x3a4a8c] : [0x74aed6, 0xb6d0d8];
    const { position } = cloth.attributes;
    const colours = new Float32Array(position!.count * 3);
    const tone = new THREE.Color();
    const top = new THREE.Color(high).convertSRGBToLinear();
    // Height runs from -h/2 to h/2 here and gives a blend from 0 to 1. This holds only before the
    // cloth is moved.
    for (let at = 0; at < position!.count; at++)
      tone
        .setHex(low)
        .convertSRGBToLinear()
        .lerp(top, position!.getY(at) / h + 0.5)
        .toArray(colours, at * 3);
    cloth.setAttribute('color', new THREE.BufferAttribute(colours, 3));
    // Moving the axis forward by the radius leaves the middle of the cloth at z, with its ends
    // curving towards +z.
    cloth.translate(x, y + h / 2, z + radius);
    const paint = new THREE.MeshBasicMaterial({
      ...{ vertexColors: true, toneMapped: false, fog: false, side: THREE.BackSide },
    });
    const mesh = new THREE.Mesh(cloth, paint);
    mesh.name = PAINTED_SKY;
    Object.assign(mesh.userData, OUTDOORS);
    backcloths.push(mesh);
  }

  function finish(): THREE.Mesh[] {
    // Works because add leaves each part without an index and with position and colour only.
    const geometry = BufferGeometryUtils.mergeBufferGeometries(parts)!;
    const paint = new THREE.MeshBasicMaterial({ vertexColors: true, toneMapped: false, fog: false });
    const mesh = new THREE.Mesh(geometry, paint);
    mesh.name = 'Dehors';
    Object.assign(mesh.userData, OUTDOORS);
    return [mesh, ...backcloths];
  }

  return {
    ...{ random, block, ground, disc, bulb, shade },
    ...{ sky, leaves, tree, cypress, hedge, flowers, house, lantern, finish },
  };
}

export type Scenery = ReturnType<typeof createScenery>;
