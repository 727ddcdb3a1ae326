/*
 * Builds the tavern table and the things lying on it as a list of parts, and keeps its flames and
 * runes alive. `parts` makes the shared materials once and hands them to the builders. Whatever
 * has to move later is put into `page.animatedProps`: the rune material directly, the candle's
 * meshes through their `made` callbacks. `step` and `act` find them there and skip what is not
 * there yet. `tavernFrame` can also be used alone, with materials of the caller's choice.
 */
import * as THREE from 'three';
import { interactive as page } from '../page';
import { around, type Part, type Table, type Triple } from './assemble';
import { clouds } from './materials/noise';
import { createTavernRuneStonePBR, createWoodPBR } from './materials/painted';
import { greys, picture } from './materials/sheet';
import { softLight } from './soft-light';
import { box, cone, cylinder, hoop, showing, sphere, upright } from './solids';

type Paint = Record<'oak' | 'iron' | 'rune', THREE.Material>;

/**
 * Counts both the boards in the painted picture and the planks of the table top, so each plank
 * gets a board of its own.
 */
const PLANKS = 6;
/** The oak is painted as six boards side by side; each piece of timber is cut from one of them. */
function sawn(solid: THREE.BufferGeometry, board: number, length: number): THREE.BufferGeometry {
  // Each board starts elsewhere along the grain, so neighbours do not look alike, and 3.4 units of
  // timber use up one picture length. Where the timber stands upright, `upright` has to come
  // before this, since it swaps the two directions that are cut here.
  const start = board * 0.37;
  // Board 0 is the uppermost strip, and numbers from 6 on start again from there. The 0.008
  // trimmed off both edges keeps the seams out: board 2 gets 0.508 to 0.659 of the height.
  const top = 1 - (board % PLANKS) / PLANKS;
  return showing(solid, [start, start + length / 3.4], [top - 1 / PLANKS + 0.008, top - 0.008]);
}

/** The workbench itself. The bare one's planks are a hair more even. */
export function tavernFrame({ oak, iron, rune }: Paint, bare = false): Part[] {
  // Even planks are longer and shifted one way, odd ones shorter and shifted the other, which
  // makes the ends of the table ragged.
  const [long, short, shift] = bare ? [5.52, 5.4, 0.025] : [5.53, 5.39, 0.03];
  const depth = 3.35 / PLANKS;
  const planks = Array.from({ length: PLANKS }, (_, plank): Part => {
    const even = plank % 2 === 0;
    const length = even ? long : short;
    // Thickness and height vary together, so the tops lie between -0.004 and 0.014. The rune slab
    // reaches 0.035 and the iron straps 0.02, so both stay clear of the highest plank. Thinner
    // straps or thicker planks would let the oak show through.
    return {
      solid: sawn(box(length, plank % 3 ? 0.24 : 0.26, depth - 0.028, 0.018), plank, length),
      at: [even ? shift : -shift, even ? -0.116 : -0.124, -1.675 + depth * (plank + 0.5)],
      material: oak,
      shadow: 'CR',
    };
  });
  // The legs end at -0.19, inside the planks, so no gap shows below the top. Their iron shoes
  // reach 0.01 lower than the wood.
  const corners = [-2.1, 2.1].flatMap((x) => [-1.25, 1.25].map((z) => [x, z] as const));
  return [
    ...planks,
    ...[-2.42, 2.42].flatMap((x): Part[] => [
      { solid: box(0.26, 0.27, 3.42, 0.02), at: [x, -0.115, 0], material: iron, shadow: 'C' },
      ...Array.from({ length: 6 }, (_, rivet) => ({
        solid: sphere(0.048, 14, 14),
        at: [x, 0.025, -1.45 + 0.58 * rivet] as Triple,
        material: iron,
      })),
    ]),
    ...corners.flatMap(([x, z], leg): Part[] => [
      {
        solid: sawn(upright(box(0.42, 1.52, 0.42, 0.025)), leg + 1, 1.52),
        at: [x, -0.95, z],
        material: oak,
        shadow: 'C',
      },
      { solid: box(0.46, 0.16, 0.46, 0.015), at: [x, -1.64, z], material: iron },
    ]),
    { solid: sawn(box(4.6, 0.26, 0.28, 0.02), 2, 4.6), at: [0, -1.18, 0], material: oak, shadow: 'C' },
    ...[-1, 1].flatMap((side): Part[] => [
      // Along z the side faces run with the grain.
      { solid: sawn(box(0.3, 0.24, 2.6, 0.02), 4, 2.6), at: [2.1 * side, -1.18, 0], material: oak },
      {
        solid: sawn(upright(box(0.2, 1.1, 0.2, 0.015)), 5, 1.1),
        at: [1.512 * side, -0.68, 0],
        turned: [0, 0, 0.65 * side],
        material: oak,
      },
    ]),
    { solid: box(3.45, 0.06, 2.22), at: [0, 0.005, 0], material: rune, shadow: 'CR' },
  ];
}

/**
 * The inner parts are placed in the dagger's own frame and tilt with it. The half turn points the
 * cone downwards, and its tip at about -0.055 sinks into the plank. The small z scale flattens the
 * four-sided cone into a blade.
 */
function dagger(gold: THREE.Material): Part {
  const steel = new THREE.MeshStandardMaterial({ color: 0xdbeafe, roughness: 0.15, metalness: 0.96 });
  const grip = new THREE.MeshStandardMaterial({ color: 0x451a03, roughness: 0.7 });
  return {
    at: [2.28, 0.02, -1.25],
    turned: [0.22, -0.4, 0.28],
    parts: [
      {
        solid: cone(0.065, 0.55, 4),
        at: [0, 0.22, 0],
        turned: [Math.PI, 0, 0],
        scaled: [1, 1, 0.28],
        material: steel,
        shadow: 'C',
      },
      { solid: box(0.28, 0.04, 0.08), at: [0, 0.48, 0], material: gold },
      { solid: cylinder(0.032, 0.028, 0.22, 12), at: [0, 0.6, 0], material: grip },
      { solid: sphere(0.052), at: [0, 0.73, 0], material: gold },
    ],
  };
}

/** Widest a quarter up, then drawn out into a point. */
export const flame = (radius: number, height: number, sides: number) =>
  new THREE.LatheGeometry(
    [0, 0.55, 0.92, 1, 0.86, 0.62, 0.38, 0.17, 0].map(
      (width, level) => new THREE.Vector2(width * radius, (level / 8 - 0.5) * height),
    ),
    sides,
  );

function candle(iron: THREE.Material): Part {
  const wax = new THREE.MeshStandardMaterial({ color: 0xfef3c7, roughness: 0.42 });
  const props = page.animatedProps;
  return {
    at: [-2.12, 0.04, -1.02],
    parts: [
      { solid: cylinder(0.26, 0.22, 0.05, 24), material: iron, shadow: 'C' },
      { solid: cylinder(0.115, 0.135, 0.52, 24, 0.02), at: [0, 0.26, 0], material: wax, shadow: 'C' },
      ...around(6, (angle, drip): Part => {
        // The drips are 0.15, 0.25 or 0.35 long. Half the length is taken off the height of the
        // centre, so all of them start at 0.48, just under the candle's rim.
        const length = 0.15 + 0.1 * (drip % 3);
        return {
          solid: cylinder(0.022, 0.015, length, 8, 0),
          at: [0.115 * Math.cos(angle), 0.48 - length / 2, 0.115 * Math.sin(angle)],
          material: wax,
        };
      }),
      {
        solid: flame(0.035, 0.14, 12),
        at: [0, 0.59, 0],
        material: new THREE.MeshBasicMaterial({ color: 0xffffff }),
        // Keeps the finished mesh, since `step` scales the flames and the glow separately.
        made: (mesh: THREE.Mesh) => {
          props.candleFlameInner = mesh;
        },
      },
      {
        solid: flame(0.065, 0.24, 16),
        at: [0, 0.62, 0],
        material: softLight(0xff9900, 0.85, 1),
        made: (mesh: THREE.Mesh) => {
          props.candleFlameOuter = mesh;
        },
      },
      {
        solid: sphere(0.22),
        at: [0, 0.62, 0],
        material: softLight(0xff6600, 0.28),
        made: (mesh: THREE.Mesh) => {
          props.candleGlow = mesh;
        },
      },
    ],
  };
}

function mug({ oak, iron }: Paint): Part {
  const foam = new THREE.MeshStandardMaterial({
    color: 0xfffbeb,
    bumpMap: picture(greys(clouds(256, 256, 24, 24, 3), 256), [2, 1]),
    bumpScale: 0.006,
    roughness: 0.65,
  });
  // Overlapping balls that merge into one head of foam. The last one sits lower and about 0.205
  // from the axis, so it bulges over the rim, whose radius is 0.21.
  const bubbles: [at: Triple, radius: number][] = [
    [[0, 0.25, 0], 0.19],
    [[0.09, 0.27, 0.08], 0.11],
    [[-0.08, 0.26, -0.07], 0.12],
    [[0.14, 0.18, 0.15], 0.07],
  ];
  return {
    at: [-1.95, 0.24, -0.35],
    parts: [
      // The boards' seams stand upright and become its staves.
      {
        solid: showing(upright(cylinder(0.21, 0.25, 0.48, 20)), [0, 0.3], [0, 2]),
        material: oak,
        shadow: 'C',
      },
      ...[-0.14, 0.12].map((y) => ({
        solid: cylinder(0.235, 0.245, 0.045, 20),
        at: [0, y, 0] as Triple,
        material: iron,
      })),
      {
        solid: new THREE.TorusGeometry(0.14, 0.03, 12, 20, Math.PI),
        at: [-0.22, 0, 0],
        turned: [0, 0, -Math.PI / 2],
        material: iron,
      },
      ...bubbles.map(([at, radius]) => ({ solid: sphere(radius), at, material: foam })),
    ],
  };
}

/** Moves every point of a round solid in or out, by the way it faces: 1 is straight up, -1 straight down. */
function shaped(solid: THREE.BufferGeometry, out: (up: number, angle: number) => number) {
  // Points move only along their ray from the origin, so the solid has to be centred there and
  // must have no point in the origin itself, where the division would fail.
  const { position } = solid.attributes;
  const point = new THREE.Vector3();
  for (let index = 0; index < position!.count; index++) {
    point.fromBufferAttribute(position as THREE.BufferAttribute, index);
    point.multiplyScalar(out(point.y / point.length(), Math.atan2(point.z, point.x)));
    position!.setXYZ(index, point.x, point.y, point.z);
  }
  // Without new normals the folds would still be lit like the smooth solid.
  solid.computeVertexNormals();
  return solid;
}

/** Cloth that is gathered at its neck and sags on the table. */
const bag = () =>
  shaped(sphere(0.25, 60, 24), (up, angle) => {
    // Zero on the lower half and squared above it, so the folds begin softly and are deepest at
    // the neck.
    const gathered = Math.max(0, up) ** 2;
    // Twelve folds and a slight narrowing towards the neck, then the sag: a bulge of at most 1.5
    // percent where `up` is -0.5, gone at -0.8 and -0.2.
    return (
      1 +
      0.07 * gathered * Math.cos(12 * angle) -
      0.06 * gathered +
      0.05 * Math.max(0, 0.3 - Math.abs(up + 0.5))
    );
  });

function frill(): THREE.BufferGeometry {
  // Open at both ends, with 60 sides so that each of the twelve folds has five to bend over.
  const solid = new THREE.CylinderGeometry(0.14, 0.09, 0.12, 60, 4, true);
  const { position } = solid.attributes;
  for (let index = 0; index < position!.count; index++) {
    const [x, y, z] = [position!.getX(index), position!.getY(index), position!.getZ(index)];
    // The wave grows from nothing at the lower edge to 16 percent at the upper one. It has the
    // same count and phase as the folds in `bag`, so the two meet crest to crest at the cord;
    // change them together.
    const out = 1 + 0.16 * (y / 0.12 + 0.5) * Math.cos(12 * Math.atan2(z, x));
    position!.setXYZ(index, x * out, y, z * out);
  }
  solid.computeVertexNormals();
  return solid;
}

function pouch(gold: THREE.Material): Part {
  // Double-sided because the frill is an open tube whose inside can be seen.
  const suede = new THREE.MeshStandardMaterial({
    color: 0x6b2f11,
    bumpMap: picture(greys(clouds(256, 256, 40, 24, 4), 256), [2, 1]),
    bumpScale: 0.006,
    roughness: 0.78,
    side: THREE.DoubleSide,
  });
  // At most 0.1 radians either way. It is drawn at random, so the coins lie differently each time
  // the table is built.
  const tilt = () => 0.2 * (Math.random() - 0.5);
  return {
    at: [-2.12, 0.04, 0.82],
    parts: [
      {
        solid: bag(),
        scaled: [1.05, 0.85, 1.05],
        at: [0, 0.18, 0],
        material: suede,
        shadow: 'C',
      },
      { solid: frill(), at: [0, 0.4, 0], material: suede },
      { solid: hoop(0.1, 0.012, 8, 32), at: [0, 0.35, 0], material: gold },
      ...Array.from({ length: 14 }, (_, coin): Part => {
        // The fan runs from -0.3 to about 3.78 radians around the pouch. Distance repeats after
        // four coins and height after three, so the same pair comes back only after twelve.
        const angle = (1.4 * Math.PI * coin) / 14 - 0.3;
        const away = 0.24 + 0.08 * (coin % 4);
        return {
          solid: cylinder(0.068, 0.068, 0.02, 20, 0),
          at: [away * Math.cos(angle), 0.015 + 0.018 * (coin % 3), away * Math.sin(angle)],
          turned: [tilt(), Math.random() * Math.PI, tilt()],
          material: gold,
          shadow: 'C',
          alone: true,
        };
      }),
    ],
  };
}

export const tavern: Table = {
  parts() {
    const paint = {
      oak: new THREE.MeshStandardMaterial({
        ...createWoodPBR('#593416', '#2e1706', '#7a4921', PLANKS, true),
        bumpScale: 0.035,
        roughness: 0.82,
        metalness: 0.04,
      }),
      iron: new THREE.MeshStandardMaterial({ color: 0x22262c, roughness: 0.42, metalness: 0.88 }),
      rune: new THREE.MeshStandardMaterial({
        ...createTavernRuneStonePBR(),
        bumpScale: 0.04,
        emissive: 0xff7700,
        emissiveIntensity: 0.85,
        roughness: 0.76,
        metalness: 0.12,
      }),
    };
    // `step` and `act` change the glow on this very material, so the slab must go on using it.
    page.animatedProps.runeSlabMat = paint.rune;
    const gold = new THREE.MeshStandardMaterial({ color: 0xfacc15, roughness: 0.18, metalness: 0.94 });
    return [...tavernFrame(paint), dagger(gold), candle(paint.iron), mug(paint), pouch(gold)];
  },

  step(time, delta) {
    const { candleFlameInner, candleFlameOuter, candleGlow, runeSlabMat } = page.animatedProps;
    // Two waves of unrelated speed hide the repetition. The sum stays within 0.13, so the outer
    // flame's height changes by less than a fifth, and no scale comes near zero.
    const flicker = 0.08 * Math.sin(16 * time) + 0.05 * Math.cos(27 * time);
    candleFlameOuter?.scale.set(1 + flicker, 1 + 1.5 * flicker, 1 + flicker);
    // The inner flame gets thinner as it gets taller, while the outer one swells in all
    // directions.
    candleFlameInner?.scale.set(1 - 0.5 * flicker, 1 + flicker, 1 - 0.5 * flicker);
    candleGlow?.scale.setScalar(1 + 1.6 * flicker);
    // Follows a slow pulse between 0.6 and 1. With a delta of 1/60 it closes 5 percent of the gap;
    // the cap at 1 keeps a long pause from overshooting.
    if (runeSlabMat)
      runeSlabMat.emissiveIntensity +=
        (0.8 + 0.2 * Math.sin(2.5 * time) - runeSlabMat.emissiveIntensity) * Math.min(1, 3 * delta);
  },
  /** The runes flare up and calm down again. */
  act() {
    const { runeSlabMat } = page.animatedProps;
    // Only the jump happens here. The easing in `step` brings the glow down again, so without it
    // the runes would stay bright.
    if (runeSlabMat) runeSlabMat.emissiveIntensity = 2.2;
  },
};
