/*
 * Builds the altar and its props as a list of parts, each a solid with a place, a material and
 * sometimes a `made` callback. `occultFrame` makes the altar alone and takes its materials and a
 * place to keep the rings from the caller, so the signature page can dress it in its own way;
 * `occult` adds the skull, the hourglass and the scale. The `made` callbacks leave what moves in
 * `page.animatedProps`. From there `step` turns and flickers it by the clock, and `act` sets a new
 * goal for the hourglass and tilts the beam.
 */
import * as THREE from 'three';
import { roundedRectangle } from '../../objects/kit/canvas';
import { metric } from '../../objects/kit/metric';
import { plaster } from '../../objects/kit/surfaces';
import { interactive as page } from '../page';
import { around, type Part, type Table } from './assemble';
import { createOccultVelvetPBR, createRockPBR } from './materials/painted';
import { drawn, picture } from './materials/sheet';
import { softLight } from './soft-light';
import { box, cylinder, hoop, sphere, washer } from './solids';
import { flame } from './tavern';

const BONE = 0xe2dccb;

type Paint = Record<'rock' | 'shard' | 'gold' | 'velvet', THREE.Material>;

/** What turns on the velvet, by the names that both pages keep it under. */
type Astrolabe = Partial<Record<'occultAstrolabeOuter' | 'occultAstrolabeInner', THREE.Object3D>>;

/** The altar itself. */
export function occultFrame(
  { rock, shard, gold, velvet }: Paint,
  astrolabe: Astrolabe,
  bare = false,
): Part[] {
  // The gold rings lie at 0.025 and 0.026, or at 0.026 and 0.027 on the bare table. The inner one
  // is a hair higher in both cases.
  const lift = bare ? 0.001 : 0;
  // Heights are measured from the top of the slab: 0.3 thick with its middle at -0.15, it ends at
  // 0. The twelve stones follow an ellipse of 2.62 by 1.62, just within the slab's half width of
  // 2.675 and half depth of 1.65, so they touch the long edges in the middle and leave the corners
  // free.
  return [
    { solid: metric(box(5.35, 0.3, 3.3, 0.03), 2), at: [0, -0.15, 0], material: rock, shadow: 'CR' },
    ...around(
      12,
      (angle, chunk): Part => ({
        solid: metric(new THREE.DodecahedronGeometry(0.26), 1.4),
        at: [2.62 * Math.cos(angle), -0.14, 1.62 * Math.sin(angle)],
        turned: [chunk, 0.5 * chunk, 0],
        scaled: [1.2, 0.6, 1.2],
        material: shard,
      }),
    ),
    ...[-1.65, 1.65].flatMap((x): Part[] => [
      {
        solid: metric(cylinder(0.52, 0.65, 1.4, 8, 0.02), 2),
        at: [x, -0.92, 0],
        material: rock,
        shadow: 'C',
      },
      { solid: hoop(0.56, 0.035, 12, 8), at: [x, -0.55, 0], material: gold },
    ]),
    { solid: metric(box(4.6, 0.2, 2.6, 0.03), 2), at: [0, -1.6, 0], material: rock, shadow: 'R' },
    { solid: box(3.55, 0.03, 2.42, 0.008), at: [0, 0.008, 0], material: velvet, shadow: 'R' },
    {
      solid: washer(0.88, 0.93, 48),
      at: [0, 0.025 + lift, 0],
      material: gold,
      // Kept in the object that the caller handed over, not in a fixed one: `animatedProps` on one
      // page, `animatedShaders` on the other. Each page's `step` must look in the same object.
      made: (ring: THREE.Mesh) => {
        astrolabe.occultAstrolabeOuter = ring;
      },
    },
    {
      solid: washer(0.52, 0.56, 6),
      at: [0, 0.026 + lift, 0],
      material: gold,
      made: (ring: THREE.Mesh) => {
        astrolabe.occultAstrolabeInner = ring;
      },
    },
  ];
}

/** Old bone with the nose's hollow, and the seams where its plates have grown together. */
const paintCranium = () =>
  drawn(512, 512, (ink) => {
    plaster(ink, 512, BONE, Math.random);
    ink.fillStyle = ink.strokeStyle = '#1a100c';
    // The hollow is centred on x 128, a quarter of the way round the sheet. With three's usual
    // mapping of a sphere that is the side towards +z, where `skull` also puts the sockets. Move
    // one and the other has to follow.
    ink.fill(new Path2D('M128 292Q138 306 138 324Q132 330 128 320Q124 330 118 324Q118 306 128 292Z'));
    // Set only after the nose is filled, so that the hollow stays opaque and just the seams are
    // faint.
    ink.globalAlpha = 0.45;
    for (const x of [20, 236]) {
      // A new path for each seam. Otherwise the second stroke would go over the first seam again
      // and make it darker.
      ink.beginPath();
      ink.moveTo(x, 250);
      // Heights divisible by ten swing 3 to the left, those between swing 3 to the right, and the
      // whole seam leans by a tenth of its climb. At y 245 that gives x + 3.5, at the last point,
      // y 95, x + 18.5.
      for (let y = 250; y > 90; y -= 5) ink.lineTo(x + (y % 10 ? 3 : -3) + (250 - y) * 0.1, y);
      ink.stroke();
    }
  });

/** Two rows of teeth on each side of the jaw. */
const paintJaw = () =>
  drawn(128, 128, (ink) => {
    plaster(ink, 128, BONE, Math.random);
    ink.strokeStyle = '#2a1c14';
    ink.lineWidth = 2.5;
    ink.beginPath();
    for (let tooth = 0; tooth < 8; tooth++) roundedRectangle(ink, [9 + tooth * 14, 58, 13, 23], 5);
    // The lower row begins 7 further right, half of the 14 from tooth to tooth, so each of its
    // seven teeth sits below a gap of the upper eight.
    for (let tooth = 0; tooth < 7; tooth++) roundedRectangle(ink, [16 + tooth * 14, 83, 13, 20], 5);
    ink.stroke();
  });

/**
 * Cranium and jaw have a painted sheet each, hence two bone materials. The candle's foot, at 0.36,
 * is sunk into the cranium, whose top is at 0.43, so no gap shows where the wax meets the curve.
 */
function skull(): Part {
  const bone = (map: THREE.Texture) =>
    new THREE.MeshStandardMaterial({ map, roughness: 0.52, metalness: 0.05 });
  // A basic material takes no light, so the sockets stay dark even under the lamp. They are balls,
  // not holes: their fronts reach z 0.208, about 0.02 out of the bone around them.
  const socket = new THREE.MeshBasicMaterial({ color: 0x090408 });
  const wax = new THREE.MeshStandardMaterial({ color: 0x991b1b, roughness: 0.4 });
  return {
    at: [2.15, 0.02, -1.05],
    turned: [0, -0.55, 0],
    parts: [
      {
        solid: sphere(0.21, 24, 20),
        at: [0, 0.22, -0.03],
        scaled: [0.92, 1, 1.12],
        material: bone(picture(paintCranium())),
        shadow: 'C',
      },
      { solid: box(0.22, 0.14, 0.22, 0.04), at: [0, 0.09, 0.06], material: bone(picture(paintJaw())) },
      ...[-0.075, 0.075].map(
        (x): Part => ({ solid: sphere(0.048, 12, 12), at: [x, 0.21, 0.16], material: socket }),
      ),
      { solid: cylinder(0.055, 0.065, 0.24, 16, 0.012), at: [0, 0.48, -0.02], material: wax },
      {
        solid: flame(0.038, 0.14, 12),
        at: [0, 0.66, -0.02],
        material: softLight(0xff5500, 1, 0.7),
        made: (mesh: THREE.Mesh) => {
          page.animatedProps.occultSkullFlame = mesh;
        },
      },
    ],
  };
}

/**
 * Everything is laid out around the glass's neck at y 0, so a half turn about z ends in the same
 * outline. The bulbs sit 0.14 above and below, the upper one turned over, and their points meet at
 * 0. `bulb` is a constant declared further down, so this may run only once the module has loaded.
 */
function hourglass(gold: THREE.Material, bone: THREE.Material): Part {
  const glass = new THREE.MeshPhysicalMaterial({
    color: 0xfbbf24,
    opacity: 0.58,
    transparent: true,
    roughness: 0.1,
    clearcoat: 1,
  });
  return {
    at: [-2.12, 0.36, -1.02],
    parts: [
      ...[-0.3, 0.3].map(
        (y): Part => ({ solid: cylinder(0.22, 0.22, 0.05, 24), at: [0, y, 0], material: gold }),
      ),
      ...around(
        4,
        (angle): Part => ({
          solid: cylinder(0.02, 0.02, 0.6, 12),
          at: [0.17 * Math.cos(angle), 0, 0.17 * Math.sin(angle)],
          material: bone,
        }),
      ),
      { solid: bulb(), at: [0, 0.14, 0], turned: [Math.PI, 0, 0], material: glass },
      { solid: bulb(), at: [0, -0.14, 0], material: glass },
    ],
    // The whole group is kept, not a single mesh, so that caps, pillars and glass turn as one.
    made: (group: THREE.Group) => {
      page.animatedProps.occultHourglass = group;
    },
  };
}

/** Blown glass: a cone with a full belly, its point up. */
const bulb = () =>
  new THREE.LatheGeometry(
    (
      [
        [0, -0.14],
        [0.13, -0.14],
        [0.155, -0.11],
        [0.16, -0.06],
        [0.14, 0],
        [0.09, 0.06],
        [0.035, 0.11],
        [0.012, 0.14],
      ] as const
    ).map(([radius, y]) => new THREE.Vector2(radius, y)),
    24,
  );

/**
 * The beam is a group of its own with its origin at y 0.74, near the top of the post, so turning
 * it tilts it about that point. Rods and pans belong to the group and lean with it; foot and post
 * stay still. Each rod is 0.34 long and centred at -0.17, so it runs from the beam down to its pan
 * at -0.34.
 */
const scale = (gold: THREE.Material): Part => ({
  at: [-2.12, 0.04, 0.82],
  parts: [
    { solid: cylinder(0.2, 0.26, 0.08, 24, 0.02), at: [0, 0.04, 0], material: gold },
    { solid: cylinder(0.032, 0.048, 0.75, 16), at: [0, 0.4, 0], material: gold },
    {
      at: [0, 0.74, 0],
      parts: [
        { solid: cylinder(0.02, 0.02, 0.86, 16), turned: [0, 0, Math.PI / 2], material: gold },
        ...[-0.4, 0.4].flatMap((x): Part[] => [
          { solid: cylinder(0.008, 0.008, 0.34, 8, 0), at: [x, -0.17, 0], material: gold },
          { solid: cylinder(0.16, 0.1, 0.035, 24), at: [x, -0.34, 0], material: gold },
        ]),
      ],
      made: (beam: THREE.Group) => {
        page.animatedProps.occultScaleBeam = beam;
      },
    },
  ],
});

export const occult: Table = {
  parts() {
    const velvet = createOccultVelvetPBR();
    const gold = new THREE.MeshStandardMaterial({ color: 0xd99b26, roughness: 0.24, metalness: 0.9 });
    const bone = new THREE.MeshStandardMaterial({ color: BONE, roughness: 0.52, metalness: 0.05 });
    const rock = new THREE.MeshStandardMaterial({
      ...createRockPBR('#18161c', '#0b0a0e', '#2b2833'),
      bumpScale: 0.045,
      roughness: 0.78,
      metalness: 0.18,
    });
    // The stones share the slab's very material here, so a change to one shows on both. The
    // velvet's picture also serves as its emissive map: the cloth glows where the picture is
    // bright, even in shadow.
    const paint = {
      ...{ rock, shard: rock, gold },
      velvet: new THREE.MeshStandardMaterial({
        map: velvet,
        emissiveMap: velvet,
        emissive: 0xf59e0b,
        emissiveIntensity: 0.52,
        roughness: 0.82,
      }),
    };
    return [...occultFrame(paint, page.animatedProps), skull(), hourglass(gold, bone), scale(gold)];
  },

  step(time, delta) {
    const props = page.animatedProps;
    // The angles come straight from the time instead of being added up, so the frame rate has no
    // say in them. The outer ring takes about 28.6 seconds for a turn, the inner one about 18 the
    // other way.
    if (props.occultAstrolabeOuter) props.occultAstrolabeOuter.rotation.y = 0.22 * time;
    if (props.occultAstrolabeInner) props.occultAstrolabeInner.rotation.y = -0.35 * time;
    const turn = props.occultHourglass?.rotation;
    // Covers a share of what is left in each frame: with a delta of 0.016 that is 8 percent. The
    // cap of 1 keeps a long frame from overshooting the goal. The goal must be a number before the
    // first step, or the rotation becomes NaN for good.
    if (turn) turn.z += (props.occultHourglassTargetRot - turn.z) * Math.min(1, 5 * delta);
    // Swings between 0.88 and 1.12 almost three times a second. The height gets 1.2 times as much,
    // so the flame stays slender.
    const size = 1 + 0.12 * Math.sin(18 * time);
    props.occultSkullFlame?.scale.set(size, 1.2 * size, size);
  },
  /** The hourglass turns over, and the scale weighs anew. */
  act() {
    const props = page.animatedProps;
    // The goal only grows, so the glass keeps turning the same way, and presses during a turn add
    // up.
    props.occultHourglassTargetRot += Math.PI;
    // At most 0.225 either way, about 13 degrees. The beam takes its new tilt at once, without
    // easing.
    if (props.occultScaleBeam) props.occultScaleBeam.rotation.z = 0.45 * (Math.random() - 0.5);
  },
};
