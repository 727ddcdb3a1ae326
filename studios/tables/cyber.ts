/*
 * Builds the hexagonal holotable and moves its lights. `cyber.parts` first puts three empty lists
 * into `page.animatedProps`; the `made` callbacks then fill them with the core rings, the timer
 * lights and the floating screens. `step` turns the rings and lets the screens bob, and `act`
 * recolours the timer lights. Both loop over these lists without a check, so `parts` has to run
 * before them. `cyberFrame` builds the table alone and puts its rings into whichever list it is
 * given.
 */
import * as THREE from 'three';
import { metric } from '../../objects/kit/metric';
import { interactive as page } from '../page';
import { around, type Part, type Table, type Triple } from './assemble';
import { withoutGlare } from './glare';
import { createCarbonWeaveBump, createCyberPlayfieldPBR } from './materials/painted';
import { drawn, picture } from './materials/sheet';
import { box, cylinder, hoop, sphere } from './solids';

/**
 * `SCREENS` repeats this colour and the next as CSS strings for the canvas; a change here has to
 * be made there as well.
 */
const CYAN = 0x00f0ff;
const MAGENTA = 0xff007f;
const HEXAGON: Triple = [1.18, 1, 0.84];

/** Light of its own. Under the bare table's bloom it burns white; without that it keeps its full colour. */
const neon = (color: number, toneMapped = false) => new THREE.MeshBasicMaterial({ color, toneMapped });

type Paint = Record<'carbon' | 'gunmetal' | 'glass' | 'rod', THREE.Material>;

/** The hexagonal holotable itself. The energy rings go into the list as they are made, from the top down. */
export function cyberFrame({ carbon, gunmetal, glass, rod }: Paint, rings: THREE.Object3D[], bare = false) {
  // `bare` goes in as `toneMapped`. The two materials are shared by the corner lights and the
  // rings, which alternate between them by index.
  const cyan = neon(CYAN, bare);
  const magenta = neon(MAGENTA, bare);
  const parts: Part[] = [
    {
      solid: metric(cylinder(2.98, 2.75, 0.26, 6, 0.025), 5),
      scaled: HEXAGON,
      at: [0, -0.13, 0],
      material: carbon,
      shadow: 'CR',
    },
    ...around(
      6,
      (angle, corner): Part[] => {
        // The hexagon's factors are applied to the place only, so the corner blocks are not
        // stretched. At an angle of π/6 this gives x ≈ 2.94 and z ≈ 1.21.
        const [x, z] = [HEXAGON[0] * 2.88 * Math.cos(angle), HEXAGON[2] * 2.88 * Math.sin(angle)];
        // The turn is negative because a positive one about y leads from x towards -z; this way
        // each block faces outwards.
        return [
          {
            solid: box(0.45, 0.28, 0.45, 0.03),
            at: [x, -0.08, z],
            turned: [0, -angle, 0],
            material: gunmetal,
            shadow: 'C',
          },
          { solid: sphere(bare ? 0.055 : 0.06), at: [x, 0.08, z], material: corner % 2 ? magenta : cyan },
        ];
      },
      Math.PI / 6,
    ).flat(),
    {
      solid: cylinder(2.62, 2.62, 0.04, 6),
      scaled: HEXAGON,
      at: [0, -0.005, 0],
      material: glass,
      shadow: 'R',
    },
    { solid: cylinder(0.72, 0.95, 1.48, 6, 0.03), at: [0, -0.95, 0], material: gunmetal, shadow: 'C' },
    ...[-0.55, -0.85, -1.15].map(
      (y, ring): Part => ({
        solid: hoop(0.84 + 0.05 * ring, 0.032, 12, 6),
        at: [0, y, 0],
        material: ring % 2 ? magenta : cyan,
        // The place in this list decides the sense of rotation in `step`, by the same odd and even
        // that chose the colour: cyan rings turn one way, the magenta one the other.
        made: (mesh: THREE.Mesh) => rings.push(mesh),
      }),
    ),
    ...around(
      4,
      (angle): Part[] => {
        const [x, z] = [Math.cos(angle), Math.sin(angle)];
        // Sleeve and rod share place and tilt. The signs lean the top towards the middle and set
        // the foot outwards; at 45° both turns are 0.48 · 0.707 ≈ 0.34 radians.
        const place = { at: [1.35 * x, -0.88, 1.1 * z], turned: [-0.48 * z, 0, 0.48 * x] } as const;
        // The rod is thinner but 0.5 longer than its sleeve, so it sticks out at the ends.
        return [
          { solid: cylinder(0.09, 0.11, 0.85, 16), material: gunmetal, ...(place as object) },
          { solid: cylinder(0.055, 0.055, 1.35, 16), material: rod, ...(place as object) },
        ];
      },
      Math.PI / 4,
    ).flat(),
  ];
  return parts;
}

interface Screen {
  at: Triple;
  turn: number;
  title: string;
  value: string;
  colour: string;
}

/**
 * The order counts: `step` uses a screen's index as its phase, so that they do not bob in unison.
 */
const SCREENS: Screen[] = [
  { at: [-2.12, 0.56, -1.02], turn: 0.52, title: 'SYNC // CHRONO', value: '99.4%', colour: '#00f0ff' },
  { at: [-2.12, 0.56, 0.82], turn: -0.52, title: 'CREDITS // NET', value: '8 420', colour: '#ff007f' },
  { at: [2.12, 0.56, -1.02], turn: -0.52, title: 'OVERDRIVE // IA', value: 'ACTIF', colour: '#00f0ff' },
];

const paintScreen = ({ title, value, colour }: Screen) =>
  // Twice as fine as it is laid out, so that the letters stay sharp from a seat.
  drawn(512, 256, (ink) => {
    // From here on all measures are in a field of 256 by 128, the same 2:1 as the plane of 0.92 by
    // 0.46, so nothing is distorted.
    ink.scale(2, 2);
    ink.fillStyle = 'rgba(4,16,34,.72)';
    ink.fillRect(0, 0, 256, 128);
    ink.fillStyle = 'rgba(255,255,255,.035)';
    for (let y = 0; y < 128; y += 4) ink.fillRect(0, y, 256, 1.5);
    // One colour for both styles: the frame is stroked with it, the title and the bars are filled
    // with it.
    ink.strokeStyle = ink.fillStyle = colour;
    ink.lineWidth = 5;
    ink.strokeRect(4, 4, 248, 120);
    ink.font = 'bold 18px monospace';
    ink.fillText(title, 16, 36);
    ink.globalAlpha = 0.7;
    for (let bar = 0; bar < 10; bar++) {
      // The heights look random but depend only on bar and title length, so a screen is the same
      // at every build. They stay between 5 and 18: for the 14 characters of "SYNC // CHRONO" the
      // first bar is 5 + 13 · |sin 14| ≈ 17.9 high.
      const height = 5 + 13 * Math.abs(Math.sin(bar * 1.7 + title.length));
      ink.fillRect(176 + bar * 6.4, 92 - height, 4, height);
    }
    // Back to full strength, or the value would be as faint as the bars.
    ink.globalAlpha = 1;
    ink.fillStyle = '#fff';
    ink.font = 'bold 44px monospace';
    ink.fillText(value, 16, 92);
  });

const screen = (shown: Screen, gunmetal: THREE.Material): Part[] => [
  {
    solid: new THREE.PlaneGeometry(0.92, 0.46),
    at: shown.at,
    turned: [0, shown.turn, 0],
    material: new THREE.MeshBasicMaterial({
      map: picture(paintScreen(shown)),
      toneMapped: false,
      transparent: true,
      opacity: 0.88,
      side: THREE.DoubleSide,
    }),
    made: (mesh: THREE.Mesh) => {
      // `step` sets the height anew from this base each time. Adding to the current height instead
      // would let the screen drift.
      mesh.userData.baseY = shown.at[1];
      page.animatedProps.cyberHolos.push(mesh);
    },
  },
  // A hair higher than the lights of the timer, which two of them touch.
  { solid: cylinder(0.15, 0.2, 0.06, 6), at: [shown.at[0], 0.032, shown.at[2]], material: gunmetal },
];

export const cyber: Table = {
  parts() {
    const playfield = createCyberPlayfieldPBR();
    const paint = {
      gunmetal: new THREE.MeshStandardMaterial({ color: 0x161f30, roughness: 0.24, metalness: 0.92 }),
      carbon: new THREE.MeshStandardMaterial({
        color: 0x0f141d,
        bumpMap: createCarbonWeaveBump(),
        bumpScale: 0.02,
        roughness: 0.35,
        metalness: 0.65,
      }),
      glass: withoutGlare(
        new THREE.MeshPhysicalMaterial({
          map: playfield,
          emissiveMap: playfield,
          emissive: 0xffffff,
          emissiveIntensity: 0.72,
          roughness: 0.08,
          metalness: 0.3,
          clearcoat: 1,
          clearcoatRoughness: 0.05,
        }),
        0.35,
      ),
      rod: new THREE.MeshStandardMaterial({ color: 0xffffff, roughness: 0.1, metalness: 0.98 }),
    };
    const props = page.animatedProps;
    // Has to come before `cyberFrame`, which receives the ring list itself. New lists also drop
    // the meshes of an earlier build, which `step` and `act` would otherwise go on changing.
    Object.assign(props, { cyberCoreRings: [], cyberTimerSegments: [], cyberHolos: [] });
    return [
      ...cyberFrame(paint, props.cyberCoreRings),
      ...Array.from(
        { length: 8 },
        (_, segment): Part => ({
          solid: box(0.14, 0.05, 0.18),
          at: [-2.22, 0.035, -0.95 + 0.25 * segment],
          material: neon(segment < 6 ? CYAN : MAGENTA),
          // Each light got its own material from `neon`, so `act` can recolour one without the
          // others. The eight run from z = -0.95 to 0.8, the last two in magenta.
          made: (mesh: THREE.Mesh) =>
            props.cyberTimerSegments.push(mesh as THREE.Mesh<THREE.BufferGeometry, THREE.MeshBasicMaterial>),
        }),
      ),
      ...SCREENS.flatMap((shown) => screen(shown, paint.gunmetal)),
    ];
  },

  // Positions follow from the absolute time, not from the last step, so uneven frames add up to no
  // error. A screen swings 0.04 up and down, one radian apart from its neighbour in the list.
  step(time) {
    const { cyberHolos, cyberCoreRings } = page.animatedProps;
    for (const [index, holo] of cyberHolos.entries())
      holo.position.y = holo.userData.baseY + 0.04 * Math.sin(2.6 * time + index);
    for (const [index, ring] of cyberCoreRings.entries()) ring.rotation.y = (index % 2 ? -0.8 : 0.8) * time;
  },
  /** An overload runs through the timer: each light decides anew. */
  act() {
    // About seven lights in ten turn cyan. The constants are sRGB values, so they are converted to
    // the linear ones that the material works with.
    for (const { material } of page.animatedProps.cyberTimerSegments)
      material.color.set(Math.random() > 0.3 ? CYAN : MAGENTA).convertSRGBToLinear();
  },
};
