/*
 * Builds a card figure as a tree of Three.js groups and sets that tree to its pose for a given
 * second. Building leaves the moving parts in the root's userData, where placing looks them up, so
 * a figure has to be built here before it can be placed. Tint, accessory, number of cards and
 * selection go in at building alone; position, angles, scale and animation are read afresh from
 * the shared pose at each placing.
 */
import * as THREE from 'three';
import { BufferGeometryUtils } from 'three/examples/jsm/utils/BufferGeometryUtils.js';
import {
  type CharacterTextureBundle,
  createArticulated3DSlice,
  createCardTextureCanvas,
  getOrCreateCharacterTextures,
} from './figure-textures';
import type { Accessory, Character3D } from './figures';
import { type CharacterPose, motionOf, perCharState, studio3dState } from './poses';

const WIDTH = 2.05;
const HEIGHT = 3.35;
const RELIEF = 0.42;

const { PI } = Math;

/** The parts of a figure that move of themselves. */
interface Joints {
  torsoPivot: THREE.Group;
  headPivot: THREE.Group;
  valetShield: THREE.Mesh<THREE.BufferGeometry, THREE.MeshBasicMaterial>;
  cardsOrbit: THREE.Group;
}

function mesh(geometry: THREE.BufferGeometry, material: THREE.Material, ...at: [number, number, number]) {
  const made = new THREE.Mesh(geometry, material);
  made.position.set(...at);
  return made;
}

function pedestal(isSelected: boolean): THREE.Mesh {
  const ring = new THREE.TorusGeometry(0.82, isSelected ? 0.055 : 0.03, 16, 48).rotateX(PI / 2);
  const metal = new THREE.MeshStandardMaterial({
    color: isSelected ? '#F59E0B' : '#475569',
    ...{ roughness: 0.25, metalness: 0.85 },
    emissive: isSelected ? '#B45309' : '#000000',
    emissiveIntensity: isSelected ? 0.45 : 0,
  });
  return mesh(ring, metal, 0, -1.58, 0);
}

/** Metal with nothing to mirror would be dark, so it glows a little. */
const gold = () =>
  new THREE.MeshStandardMaterial({
    ...{ color: '#F59E0B', roughness: 0.2, metalness: 0.85 },
    ...{ emissive: '#F59E0B', emissiveIntensity: 0.6 },
  });
const felt = () => new THREE.MeshStandardMaterial({ color: '#0F172A', roughness: 0.4, metalness: 0.3 });
const led = () =>
  new THREE.MeshStandardMaterial({
    color: '#38BDF8',
    emissive: '#0284C7',
    emissiveIntensity: 0.7,
  });

/** What a head can wear, by its height. */
const ACCESSORIES: Partial<Record<Accessory, (head: number) => THREE.Mesh>> = {
  crown: (head) => mesh(new THREE.CylinderGeometry(0.32, 0.28, 0.16, 16), gold(), 0, 0.85 * head, 0.12),
  tophat: (head) => mesh(new THREE.CylinderGeometry(0.34, 0.3, 0.42, 20), felt(), 0, 0.88 * head, 0.12),
  headset: (head) => mesh(new THREE.TorusGeometry(0.38, 0.035, 12, 28, PI), gold(), 0, 0.45 * head, 0.15),
  // Any further back and it would sink into the face.
  visor: (head) => mesh(new THREE.BoxGeometry(0.48, 0.12, 0.12), led(), 0, 0.42 * head, 0.42),
};

function body({ torsoSplitV, headSplitV }: Character3D, textures: CharacterTextureBundle) {
  const slice = (from: number, to: number, relief: number) =>
    createArticulated3DSlice(textures, from, to, WIDTH, HEIGHT, relief);
  const legs = slice(0, torsoSplitV, RELIEF);
  // Heights count from the middle of the figure, with each slice taken as centred on its own
  // origin. Legs 1.5 high would sit at (1.5 - 3.35) / 2 = -0.925 and reach from -1.675 up to
  // -0.175.
  legs.sliceGroup.position.y = (legs.sliceH - HEIGHT) / 2;
  const torso = slice(torsoSplitV, headSplitV, RELIEF * 1.08);
  torso.sliceGroup.position.y = torso.sliceH / 2;
  const head = slice(headSplitV, 1, RELIEF * 1.12);
  head.sliceGroup.position.y = head.sliceH / 2;

  const headPivot = new THREE.Group();
  headPivot.position.y = torso.sliceH;
  headPivot.add(head.sliceGroup);
  const torsoPivot = new THREE.Group();
  // The waist is the top edge of the legs, 1.5 - 1.675 = -0.175 for legs 1.5 high. Torso and head
  // hang from this point, so a lean bends the figure here and carries the head along.
  torsoPivot.position.y = legs.sliceH - HEIGHT / 2;
  torsoPivot.add(torso.sliceGroup, headPivot);
  const bodyRoot = new THREE.Group();
  bodyRoot.add(legs.sliceGroup, torsoPivot);
  return { bodyRoot, torsoPivot, headPivot, headHeight: head.sliceH };
}

/** A curved net in front of the figure; it shows only while the figure fends off an attack. */
function shield(): Joints['valetShield'] {
  // A cylinder's angles start at +z, so beginning half the arc earlier centres these 126 degrees
  // on the figure's front.
  const arc = 0.7 * PI;
  const net = new THREE.Mesh(
    new THREE.CylinderGeometry(0.9, 0.7, 1.8, 6, 1, true, -arc / 2, arc),
    new THREE.MeshBasicMaterial({
      color: '#38BDF8',
      ...{ wireframe: true, transparent: true, opacity: 0, depthWrite: false },
    }),
  );
  net.position.z = 0.38;
  return net;
}

const ORBIT_FACES: [rank: string, suit: string, isRed: boolean][] = [
  ['7', '♥', true],
  ['V', '♠', false],
  ['A', '♦', true],
  ['R', '♣', false],
  ['D', '♥', true],
  ['🃏', '★', true],
];

/** Whichever side one sees of a card, its face reads the right way round. */
function orbitingCard(face: THREE.Texture): THREE.Mesh {
  // A material draws front faces only by default, so two planes back to back each show their own
  // picture; a single double-sided plane would look mirrored from behind.
  const [front, back] = [0, PI].map((turn) => new THREE.PlaneGeometry(0.36, 0.54).rotateY(turn));
  const sides = BufferGeometryUtils.mergeBufferGeometries([front!, back!])!;
  return new THREE.Mesh(sides, new THREE.MeshBasicMaterial({ map: face, toneMapped: false }));
}

function orbit(cards: unknown): THREE.Group {
  // A value that doesn't convert to a number counts as 0 and yields an empty group, so the joint
  // exists even without cards.
  const count = Number(cards) || 0;
  const group = new THREE.Group();
  for (let index = 0; index < count; index++) {
    const card = orbitingCard(createCardTextureCanvas(...ORBIT_FACES[index % ORBIT_FACES.length]!));
    const angle = (2 * PI * index) / count;
    card.position.set(0.98 * Math.cos(angle), -0.1 + 0.25 * (index % 2), 0.98 * Math.sin(angle));
    // Turns the flat of the card to the axis: at angle 0 it stands at x = 0.98 and looks along -x,
    // with its other face outwards.
    card.rotation.y = -PI / 2 - angle;
    group.add(card);
  }
  return group;
}

export function buildExact3DCharacterRig(
  charDef: Character3D,
  charState: CharacterPose,
  isSelected: boolean,
): THREE.Group {
  const textures = getOrCreateCharacterTextures(charDef, charState.tintColor);
  const { bodyRoot, torsoPivot, headPivot, headHeight } = body(charDef, textures);
  const wanted = charState.accessory === 'default' ? charDef.defaultAccessory : charState.accessory;
  const accessory = ACCESSORIES[wanted]?.(headHeight);
  if (accessory) headPivot.add(accessory);
  const valetShield = shield();
  const cardsOrbit = orbit(charState.orbitCards);
  // Never drawn, but a finger beside a slim figure still finds it.
  const reach = mesh(new THREE.CylinderGeometry(0.78, 0.78, 3.2, 12), new THREE.Material(), 0, 0, 0);
  reach.material.visible = false;
  reach.userData.charId = charDef.id;

  const root = new THREE.Group();
  root.userData = { charId: charDef.id, joints: { torsoPivot, headPivot, valetShield, cardsOrbit } };
  root.add(pedestal(isSelected), bodyRoot, valetShield, cardsOrbit, reach);
  return root;
}

/** Places a figure as it stands at this second. */
export function applyCharacterTransforms(
  rigGroup: THREE.Group | undefined,
  charId: string,
  timeSec: number,
): void {
  const pose = perCharState[charId];
  if (!rigGroup || !pose) return;
  const { torsoPivot, headPivot, valetShield, cardsOrbit } = rigGroup.userData.joints as Joints;
  const motion = motionOf(charId, pose.animMode, timeSec);
  const isAlone = studio3dState.sceneViewMode === 'solo';
  // Alone, the figure stands in the middle whatever its stored place; posX and posZ stay untouched
  // for the return to the row. Height and bob count in both views.
  rigGroup.position.set(isAlone ? 0 : pose.posX, pose.posY + motion.bob, isAlone ? 0 : pose.posZ);
  rigGroup.scale.setScalar(pose.scale * (isAlone ? 1.25 : 0.92));
  rigGroup.rotation.set(pose.pitchRad, pose.yawRad, 0);
  // Set from the time and not added to, so skipped frames cause no drift; a round takes 2 * PI /
  // 1.1, about 5.7 seconds.
  cardsOrbit.rotation.y = -1.1 * timeSec;
  // Swings between 0.2 and 0.7, so the net never vanishes while the figure shields.
  valetShield.material.opacity = pose.animMode === 'shield' ? 0.45 + 0.25 * Math.sin(6 * timeSec) : 0;
  const arm = THREE.MathUtils.degToRad(pose.armPoseDeg);
  // The arm angle leans the whole torso: 45 degrees are 0.785 rad, which gives 0.275 of pitch and
  // 0.432 of roll before the motion is added.
  torsoPivot.rotation.set(0.35 * arm + motion.torsoPitch, 0, 0.55 * arm + motion.torsoRoll);
  headPivot.rotation.set(motion.headPitch, THREE.MathUtils.degToRad(pose.headYawDeg) + motion.headYaw, 0);
}
