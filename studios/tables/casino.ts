/*
 * Builds the casino table as a nested list of parts and makes its chips hop. `casino.parts`
 * creates the materials and passes them to `casinoFrame`, which can also be built by itself in the
 * finer bare form; rack, chip stacks, glass and the box beside them are added around it. The group
 * of stacks is kept in `page.animatedProps` through the `made` callback. From there `act` starts a
 * pulse at 1, and `step` runs it down to 0 and derives the height of that group from it.
 */
import * as THREE from 'three';
import { interactive as page } from '../page';
import { around, type Part, type Table, type Triple } from './assemble';
import { createCasinoFeltPBR, createLeatherPBR, createWoodPBR } from './materials/painted';
import { box, cylinder, hoop, showing, sphere, upright } from './solids';

/**
 * Stretches round solids along x and z only, so heights stay as given. A disc of radius 2.05 gets
 * half-axes of 2.05 · 1.42 ≈ 2.91 and 2.05 · 0.86 ≈ 1.76.
 */
const OVAL: Triple = [1.42, 1, 0.86];
/** A point on the oval of the table's edge. */
const onOval = (radius: number, angle: number, y: number): Triple => [
  OVAL[0] * radius * Math.cos(angle),
  y,
  OVAL[2] * radius * Math.sin(angle),
];

type Paint = Record<'felt' | 'mahogany' | 'leather' | 'brass' | 'well', THREE.Material>;

/**
 * Positions are relative to the foot's own axis; `casinoFrame` places two of them at x = -1.45 and
 * 1.45. The eight slim columns stand on a true circle of 0.41, since the foot is not stretched to
 * the oval.
 */
function pedestal({ mahogany, brass }: Paint): Part[] {
  return [
    { solid: upright(cylinder(0.38, 0.48, 1.35, 32)), at: [0, -0.95, 0], material: mahogany, shadow: 'C' },
    ...around(8, (angle) => ({
      solid: upright(cylinder(0.04, 0.05, 1.15, 9)),
      at: [0.41 * Math.cos(angle), -0.95, 0.41 * Math.sin(angle)] as Triple,
      material: mahogany,
    })),
    { solid: cylinder(0.68, 0.78, 0.18, 32, 0.02), at: [0, -1.62, 0], material: mahogany, shadow: 'C' },
    { solid: hoop(0.49, 0.045, 16, 32), at: [0, -1.5, 0], material: brass },
  ];
}

/** The oval table itself. The bare one is turned a little more finely. */
export function casinoFrame(paint: Paint, bare = false): Part[] {
  const { felt, mahogany, leather, brass, well } = paint;
  // Large rings and discs are stretched by `scaled`, while the four holders at the end are only
  // moved onto the oval by `onOval` and so stay round. The wooden rail and the cushion have a y
  // factor of their own that flattens them: 0.45 turns the rail's 0.19 tube into about 0.086 above
  // and below its middle.
  return [
    { solid: cylinder(2.05, 2.05, 0.1, 72), scaled: OVAL, at: [0, -0.04, 0], material: felt, shadow: 'R' },
    {
      solid: showing(hoop(2.1, 0.19, bare ? 32 : 28, 96), [0, 4], [0, 0.4]),
      scaled: [OVAL[0], 0.45, OVAL[2]],
      at: [0, 0.01, 0],
      material: mahogany,
      shadow: 'CR',
    },
    ...[1.96, 2.22].map((radius) => ({
      solid: hoop(radius, 0.016, bare ? 14 : 12, 96),
      scaled: OVAL,
      at: [0, 0.092, 0] as Triple,
      material: brass,
    })),
    {
      // The quilting's diamonds come out as wide as high.
      solid: showing(hoop(2.38, 0.26, bare ? 40 : 36, 96), [0, 1], [0, 1 / 3]),
      scaled: [OVAL[0], 0.82, OVAL[2]],
      at: [0, 0.11, 0],
      material: leather,
      shadow: 'CR',
    },
    {
      solid: showing(cylinder(2.22, 2.1, 0.28, 64), [0, 6], [0, 0.3]),
      scaled: OVAL,
      at: [0, -0.2, 0],
      material: mahogany,
      shadow: 'C',
    },
    { parts: pedestal(paint), at: [-1.45, 0, 0] },
    { parts: pedestal(paint), at: [1.45, 0, 0] },
    {
      solid: upright(cylinder(0.11, 0.11, 2.9, 24)),
      at: [0, -1.25, 0],
      turned: [0, 0, Math.PI / 2],
      material: mahogany,
      shadow: 'C',
    },
    {
      solid: hoop(1.85, 0.045, 16, 72),
      scaled: [1.38, 1, 0.78],
      at: [0, -1.42, 0],
      material: brass,
      shadow: 'C',
    },
    ...[0.62, 2.52, 3.76, 5.66].flatMap((angle): Part[] => [
      { solid: cylinder(bare ? 0.17 : 0.18, 0.15, 0.16, 28), at: onOval(2.36, angle, 0.24), material: brass },
      {
        solid: bare ? cylinder(0.14, 0.125, 0.17, 24) : cylinder(0.145, 0.13, 0.17, 24),
        at: onOval(2.36, angle, 0.25),
        material: well,
      },
    ]),
  ];
}

/**
 * Both last arguments are plain numbers, so a swapped roughness and metalness would go unnoticed
 * by the type check. Each call makes a new material; callers make one per row or stack and share
 * it among the chips.
 */
const chipPaint = (color: number, roughness: number, metalness: number) =>
  new THREE.MeshStandardMaterial({ color, roughness, metalness });

/**
 * The place in the list is the row in the rack: x runs from -0.52 to -0.52 + 0.21 · 5 = 0.53. A
 * seventh colour would land at 0.74, beyond the tray's half width of 0.675.
 */
const RACK_COLOURS = [0xdc2626, 0x2563eb, 0x16a34a, 0xfacc15, 0x111827, 0x9333ea];

/**
 * Chips and tray are placed relative to the rack, so moving it takes only the outer `at`. A
 * quarter turn about x stands the chips on edge, and steps of 0.026 along z leave 0.006 between
 * chips 0.02 thick.
 */
const chipRack = (chrome: THREE.Material): Part => ({
  at: [0, 0.04, -1.25],
  parts: [
    { solid: box(1.35, 0.08, 0.36, 0), material: chrome, shadow: 'C', alone: true },
    ...RACK_COLOURS.flatMap((colour, row): Part[] => {
      const material = chipPaint(colour, 0.25, 0.2);
      return Array.from({ length: 8 }, (_, chip) => ({
        solid: cylinder(0.085, 0.085, 0.02, 16, 0.003),
        at: [-0.52 + 0.21 * row, 0.04, -0.1 + 0.026 * chip],
        turned: [Math.PI / 2, 0, 0],
        material,
      }));
    }),
  ],
});

/**
 * x and z are the middle of a stack. Its height follows from the count: the top chip of the 14
 * sits at 0.025 + 0.027 · 13 = 0.376.
 */
const STACKS: [x: number, z: number, chips: number, colour: number][] = [
  [-2.12, 0.82, 12, 0xdc2626],
  [-1.84, 0.96, 8, 0x2563eb],
  [-2.32, 0.56, 14, 0xfacc15],
  [-1.96, 0.52, 10, 0x111827],
  [-2.12, -1.02, 9, 0x16a34a],
];

/** Stacked by hand: no chip lies exactly on the one below. */
function chipStacks(brass: THREE.Material): Part[] {
  const stripe = chipPaint(0xf8fafc, 0.4, 0);
  // Gives a shift of at most 0.007 either way. It is called separately for x and z, so the two are
  // independent.
  const nudge = () => 0.014 * (Math.random() - 0.5);
  const chips = STACKS.flatMap(([x, z, count, colour]) => {
    const body = chipPaint(colour, 0.28, 0.15);
    return Array.from({ length: count }, (_, chip): Part[] => {
      // Chips are 0.026 thick but 0.027 apart; the small gap keeps touching faces from flickering
      // into each other.
      const at: Triple = [x + nudge(), 0.025 + 0.027 * chip, z + nudge()];
      // Body and stripe share this turn and the position above, so the marks stay on their chip.
      // The eight-sided stripe reaches 0.117 at its corners but only about 0.108 at the middle of
      // its sides, which the body's 0.115 hides.
      const turned: Triple = [0, Math.random() * Math.PI, 0];
      return [
        { solid: cylinder(0.115, 0.115, 0.026, 24, 0.003), at, turned, material: body, shadow: 'C' },
        // Its eight corners look out of the chip as the white marks on its edge.
        { solid: cylinder(0.117, 0.117, 0.012, 8, 0), at, turned, material: stripe },
      ];
    }).flat();
  });
  const puck: Part = {
    solid: cylinder(0.14, 0.14, 0.035, 28),
    at: [-1.58, 0.03, 0.72],
    material: brass,
    shadow: 'C',
  };
  // The puck belongs to the same group as the chips and therefore hops with them.
  return [...chips, puck];
}

function whisky(): Part {
  // Glass writes no depth, so that the whisky and the ice in it are seen whichever is drawn first.
  const crystal = new THREE.MeshPhysicalMaterial({
    color: 0xffffff,
    opacity: 0.38,
    transparent: true,
    depthWrite: false,
    side: THREE.DoubleSide,
    roughness: 0.05,
    metalness: 0.1,
    clearcoat: 1,
    // Only what it reflects is seen of the glass.
    transmission: 0.6,
  });
  const drink = new THREE.MeshPhysicalMaterial({
    color: 0xd97706,
    opacity: 0.78,
    transparent: true,
    roughness: 0.1,
  });
  // Radius and angle repeat those of the second holder in `casinoFrame`, about x = -2.72 and z =
  // 1.18, so the two must be changed together. The height from `onOval` is dropped and set below.
  const [x, , z] = onOval(2.36, 2.52, 0);
  return {
    at: [x, 0.36, z],
    parts: [
      { solid: new THREE.CylinderGeometry(0.13, 0.115, 0.28, 24, 1, true), material: crystal, shadow: 'C' },
      { solid: cylinder(0.118, 0.108, 0.14, 20), at: [0, -0.04, 0], material: drink },
      {
        solid: box(0.065, 0.065, 0.065, 0.01),
        at: [-0.025, 0.01, 0.02],
        turned: [0, 0.6, 0.2],
        material: crystal,
      },
      {
        solid: box(0.065, 0.065, 0.065, 0.01),
        at: [0.028, 0.01, -0.02],
        turned: [0.4, 0.6, 0.2],
        material: crystal,
      },
    ],
  };
}

export const casino: Table = {
  parts() {
    // The results of this and the wood painter are spread into material parameters, so their keys
    // must be names that the material knows. Values written after the spread win over those in it.
    const felt = createCasinoFeltPBR();
    const wood = createWoodPBR('#451208', '#240702', '#6e2211');
    const paint = {
      felt: new THREE.MeshStandardMaterial({ ...felt, bumpScale: 0.012, roughness: 0.88, metalness: 0.02 }),
      mahogany: new THREE.MeshPhysicalMaterial({
        ...wood,
        bumpScale: 0.015,
        roughness: 0.14,
        metalness: 0.05,
        clearcoat: 0.95,
        clearcoatRoughness: 0.08,
      }),
      leather: new THREE.MeshPhysicalMaterial({
        color: 0x121418,
        bumpMap: createLeatherPBR(),
        bumpScale: 0.035,
        roughness: 0.36,
        metalness: 0.05,
        clearcoat: 0.28,
        clearcoatRoughness: 0.35,
      }),
      brass: new THREE.MeshStandardMaterial({ color: 0xfbbf24, roughness: 0.16, metalness: 0.92 }),
      well: new THREE.MeshStandardMaterial({ color: 0x0b0d12, roughness: 0.4, metalness: 0.6 }),
    };
    const chrome = new THREE.MeshStandardMaterial({ color: 0xe2e8f0, roughness: 0.12, metalness: 0.95 });
    const acrylic = new THREE.MeshPhysicalMaterial({
      color: 0x1e293b,
      opacity: 0.48,
      transparent: true,
      roughness: 0.08,
      clearcoat: 1,
      transmission: 0.4,
    });
    // The twelve brass balls sit on the cushion's own radius of 2.38. Its crest lies near 0.11 +
    // 0.82 · 0.26 ≈ 0.32, so balls centred at 0.31 are sunk in by more than half.
    return [
      ...casinoFrame(paint),
      ...around(12, (angle) => ({
        solid: sphere(0.032, 12, 12),
        at: onOval(2.38, angle, 0.31),
        material: paint.brass,
      })),
      whisky(),
      chipRack(chrome),
      {
        parts: chipStacks(paint.brass),
        // Chips and puck are wrapped in one part so that a single group can be lifted, without
        // touching the scattered places of the chips.
        made: (stacks: THREE.Group) => {
          page.animatedProps.casinoDynamicStack = stacks;
        },
      },
      { solid: box(0.72, 0.32, 0.98, 0.02), at: [2.12, 0.16, 0.68], material: acrylic, shadow: 'C' },
      { solid: box(0.74, 0.04, 1), at: [2.12, 0.02, 0.68], material: paint.brass },
    ];
  },

  /** A bet makes the stacks hop. */
  step(_, delta) {
    const { animatedProps: props } = page;
    // Without a running pulse or a built stack there is nothing to move; the last step of a hop
    // has already put the stack back at height 0.
    if (props.casinoChipPulse <= 0 || !props.casinoDynamicStack) return;
    // A hop lasts 1 / 2.5 = 0.4 units of `delta`. Stopping at 0 keeps the sine below from going
    // negative and sinking the stack into the felt.
    props.casinoChipPulse = Math.max(0, props.casinoChipPulse - 2.5 * delta);
    // Half a sine wave: height 0 at pulse 1, 0.14 at pulse 0.5 and 0 again at pulse 0, so the hop
    // starts and ends on the table.
    props.casinoDynamicStack.position.y = 0.14 * Math.sin(Math.PI * props.casinoChipPulse);
  },
  act() {
    // The pulse is set, not added to, so quick bets start the hop over and never make it higher.
    page.animatedProps.casinoChipPulse = 1;
  },
};
