/*
 * Builds the parts of a low table with its sand garden, a small tree, a tea bowl and four stones,
 * and moves a few of them afterwards. The part list is plain data; only the `made` callbacks reach
 * real meshes, and they store the steam wisps and the first stone in the page's `animatedProps`.
 * `step` and `act` find them there, so they have nothing to move until those callbacks have run.
 * `parts` starts a new wisp list on every call, and has to do so before it calls `matcha`.
 */
import * as THREE from 'three';
import { grass, wood } from '../../objects/kit/surfaces';
import { interactive as page } from '../page';
import type { Part, Table, Triple } from './assemble';
import {
  createBambooPBR,
  createKitPBR,
  createSlatePBR,
  createTatamiPBR,
  createZenSandPBR,
} from './materials/painted';
import { softLight } from './soft-light';
import { box, cylinder, showing, sphere, upright } from './solids';

type Paint = Record<'bamboo' | 'slate' | 'sand' | 'tatami', THREE.Material>;

/** The low table in its garden of sand. */
export function zenFrame({ bamboo, slate, sand, tatami }: Paint): Part[] {
  // Ten parts come out: three slabs, a group of three for each of the two ends, and the mat below.
  // Within a group the quarter turn lays the 2.65 long bar along z, so that it reaches a little
  // past the legs at z -1.25 and 1.25.
  return [
    {
      solid: showing(box(5.35, 0.24, 3.35, 0.025), [0, 1.4], [0, 1.5]),
      at: [0, -0.12, 0],
      material: bamboo,
      shadow: 'CR',
    },
    { solid: box(4.65, 0.03, 2.75, 0.006), at: [0, 0.002, 0], material: sand, shadow: 'R' },
    { solid: box(3.38, 0.045, 2.08), at: [0, 0.012, 0], material: slate, shadow: 'CR' },
    ...[-2.25, 2.25].flatMap((x): Part[] => [
      ...[-1.25, 1.25].map(
        (z): Part => ({
          solid: showing(upright(cylinder(0.12, 0.09, 1.42, 20)), [0, 0.5], [0, 0.25]),
          at: [x, -0.88, z],
          material: bamboo,
          shadow: 'C',
        }),
      ),
      {
        solid: showing(box(2.65, 0.12, 0.18, 0.02), [0, 0.7], [0, 1 / 12]),
        at: [x, -1.55, 0],
        turned: [0, Math.PI / 2, 0],
        material: bamboo,
        shadow: 'C',
      },
    ]),
    { solid: box(4.9, 0.08, 3.1, 0.02), at: [0, -1.65, 0], material: tatami, shadow: 'R' },
  ];
}

/**
 * Groups the pot, trunk and foliage under one position, so the inner coordinates count from the
 * foot of the pot and moving `at` moves the whole tree. All three pads share one foliage material.
 */
function bonsai(): Part {
  const pot = new THREE.MeshPhysicalMaterial({ color: 0x1e3a5f, roughness: 0.2, clearcoat: 0.85 });
  const trunk = new THREE.MeshStandardMaterial({ map: createKitPBR(wood, 0x5c3a21), roughness: 0.85 });
  const foliage = new THREE.MeshStandardMaterial({ map: createKitPBR(grass, 0x2d6a4f), roughness: 0.75 });
  // The trunk leans by -0.25 about z, which brings its top to about x 0.05, y 0.48. The first and
  // largest pad sits there; change the lean or the height and the pads need to follow.
  const pads: [at: Triple, radius: number][] = [
    [[0.08, 0.48, 0], 0.22],
    [[-0.12, 0.42, 0.08], 0.17],
    [[0.16, 0.38, -0.09], 0.15],
  ];
  return {
    at: [-2.12, 0.04, -1.02],
    parts: [
      { solid: cylinder(0.28, 0.22, 0.14, 8, 0.015), at: [0, 0.07, 0], material: pot, shadow: 'C' },
      {
        solid: cylinder(0.045, 0.075, 0.42, 12),
        at: [0, 0.28, 0],
        turned: [0, 0, -0.25],
        material: trunk,
        shadow: 'C',
      },
      ...pads.map(
        ([at, radius]): Part => ({
          solid: needles(radius),
          at,
          scaled: [1.2, 0.48, 1.1],
          material: foliage,
          shadow: 'C',
        }),
      ),
    ],
  };
}

/** A pad of needles: a ball whose skin stands up in tufts, clipped to its size. */
function needles(radius: number): THREE.BufferGeometry {
  // The dents are worked into the round ball, before the caller's `scaled` flattens it to 0.48 of
  // its height.
  const ball = sphere(radius, 30, 22);
  const { position } = ball.attributes;
  const point = new THREE.Vector3();
  for (let index = 0; index < position!.count; index++) {
    point.fromBufferAttribute(position as THREE.BufferAttribute, index);
    // Dividing by the radius makes the pattern independent of size: coordinates run from -9 to 9
    // for a pad of 0.22 as for one of 0.15. The clone matters, because `point` itself is still
    // needed unscaled below.
    const { x, y, z } = point.clone().multiplyScalar(9 / radius);
    // A product of sines and cosines made positive, hence between 0 and 1. It depends on the
    // position alone, so vertices that coincide at the ball's seam move together and leave no gap.
    const tuft = Math.abs(
      Math.sin(x * 1.1 + 1.3 * Math.sin(z)) * Math.sin(z * 1.2 + y) * Math.cos(y * 1.1 + x),
    );
    // The factor lies between 0.84 and 1, so no vertex leaves the ball. With radius 0.22, a tuft
    // of 0 stays at 0.22 and a tuft of 1 sinks to about 0.185.
    point.multiplyScalar(0.84 + 0.16 * (1 - tuft));
    position!.setXYZ(index, ...(point.toArray() as Triple));
  }
  // The vertices have moved, so the normals of the smooth ball no longer fit; without new ones the
  // dents would hardly show in the light.
  ball.computeVertexNormals();
  return ball;
}

/**
 * Reads the page's wisp list right away, so the caller must have replaced that list first. The tea
 * disc lies at 0.10 in the bowl's own height, where the inner wall is about 0.146 wide; its radius
 * of 0.145 just fits and hides that the clay has no floor inside.
 */
function matcha(bamboo: THREE.Material): Part {
  // The lathe makes an open shell, so both sides are drawn; otherwise the wall would vanish where
  // its back faces the eye.
  const bowl = new THREE.MeshPhysicalMaterial({
    color: 0x1c1917,
    roughness: 0.32,
    clearcoat: 0.6,
    side: THREE.DoubleSide,
  });
  const tea = new THREE.MeshStandardMaterial({ color: 0x4d7c0f, roughness: 0.3 });
  // Between -0.04 and 0.04. Only x and z keep this scatter, since `step` overwrites the height.
  const jitter = () => 0.08 * (Math.random() - 0.5);
  const wisps = page.animatedProps.zenSteamParticles;
  return {
    at: [-2.12, 0.02, 0.82],
    parts: [
      { solid: cylinder(0.22, 0.22, 0.025, 24), material: bamboo },
      { solid: hollow(), at: [0, 0.13, 0], material: bowl, shadow: 'C' },
      { solid: new THREE.CircleGeometry(0.145, 20).rotateX(-Math.PI / 2), at: [0, 0.23, 0], material: tea },
      ...Array.from(
        { length: 5 },
        (_, wisp): Part => ({
          solid: sphere(0.045, 12, 12),
          at: [jitter(), 0.28 + 0.09 * wisp, jitter()],
          material: softLight(0xffffff, 0.28),
          made: (mesh: THREE.Mesh) => {
            // Offsets 0, 1.2, 2.4, 3.6 and 4.8 leave 0, 0.2, 0.4, 0.6 and 0.8 after the remainder
            // in `step`, which spreads the five wisps evenly over one rise.
            mesh.userData.offset = 1.2 * wisp;
            wisps.push(mesh as THREE.Mesh<THREE.BufferGeometry, THREE.MeshBasicMaterial>);
          },
        }),
      ),
    ],
  };
}

/** The bowl's clay: up the outside, over a thin lip and a little way down inside, where the tea stands. */
const hollow = () =>
  new THREE.LatheGeometry(
    (
      [
        [0, -0.12],
        [0.1, -0.12],
        [0.115, -0.1],
        [0.155, 0.02],
        [0.16, 0.112],
        [0.154, 0.12],
        [0.147, 0.112],
        [0.143, 0.06],
      ] as const
    ).map(([radius, y]) => new THREE.Vector2(radius, y)),
    32,
  );

/**
 * The order counts: the first stone is the one that `act` moves. Its x of -2.12 is also that of
 * the tree and the bowl, so it travels in the strip between them.
 */
const STONES: [x: number, z: number, white: boolean, radius: number][] = [
  [-2.12, 0, true, 0.14],
  [-1.85, 1.08, false, 0.11],
  [-1.65, 1.15, true, 0.11],
  [2.12, -0.95, false, 0.13],
];

export const zen: Table = {
  parts() {
    const paint = {
      bamboo: new THREE.MeshPhysicalMaterial({
        ...createBambooPBR('#e5c899', '#cfa972', '#f2dcb6'),
        bumpScale: 0.012,
        roughness: 0.42,
        metalness: 0.02,
        clearcoat: 0.25,
        clearcoatRoughness: 0.4,
      }),
      slate: new THREE.MeshStandardMaterial({
        ...createSlatePBR(),
        color: 0x262d34,
        bumpScale: 0.04,
        roughness: 0.88,
        metalness: 0.04,
      }),
      sand: new THREE.MeshStandardMaterial({ ...createZenSandPBR(), bumpScale: 0.045, roughness: 0.92 }),
      tatami: new THREE.MeshStandardMaterial({
        ...createTatamiPBR(),
        color: 0x9ca37c,
        bumpScale: 0.01,
        roughness: 0.85,
      }),
    };
    const white = new THREE.MeshPhysicalMaterial({ color: 0xf8fafc, roughness: 0.15, clearcoat: 0.9 });
    const black = new THREE.MeshPhysicalMaterial({ color: 0x0f172a, roughness: 0.2, clearcoat: 0.8 });
    const props = page.animatedProps;
    // A fresh list drops the wisps of an earlier table, which `step` would otherwise go on moving.
    props.zenSteamParticles = [];
    return [
      ...zenFrame(paint),
      bonsai(),
      matcha(paint.bamboo),
      ...STONES.map(
        ([x, z, isWhite, radius], index): Part => ({
          solid: sphere(radius, 24, 16),
          at: [x, 0.035, z],
          scaled: [1, 0.42, 1],
          material: isWhite ? white : black,
          shadow: 'C',
          ...(!index && {
            // Only index 0 gets this callback; for the others `!index` is false, and spreading
            // false adds no field.
            made: (stone: THREE.Object3D) => {
              props.zenTimerStone = stone;
            },
          }),
        }),
      ),
    ];
  },

  /** The tea steams: each wisp rises, fades in and out and starts anew. */
  step(time) {
    for (const { position, material, userData } of page.animatedProps.zenSteamParticles) {
      // The fraction of the rise that is done, from 0 up to just below 1. At time 0 the second
      // wisp has 0.2, which puts it at height 0.34.
      const share = (0.35 * time + userData.offset) % 1;
      position.y = 0.25 + 0.45 * share;
      // The sine is 0 at both ends of the rise, so the jump from the top back to the bottom
      // happens while the wisp is invisible.
      material.opacity = 0.32 * Math.sin(Math.PI * share);
    }
  },
  act() {
    const { zenTimerStone } = page.animatedProps;
    // Picks a new z between -0.8 and 0.8 and leaves x and y alone.
    if (zenTimerStone) zenTimerStone.position.z = -0.8 + 1.6 * Math.random();
  },
};
