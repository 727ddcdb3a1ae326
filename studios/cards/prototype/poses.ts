import { clamp } from '../../../shared/values';
import { type Accessory, CHARACTERS_3D, type Character3D } from './figures';

export const ANIMATIONS = ['idle', 'attack', 'shield', 'victory', 'laugh'] as const;
export type AnimMode = (typeof ANIMATIONS)[number];

/** How a figure stands and what it wears. Angles are radians unless their name ends in `Deg`. */
export interface CharacterPose {
  posX: number;
  posY: number;
  posZ: number;
  yawRad: number;
  pitchRad: number;
  scale: number;
  headYawDeg: number;
  armPoseDeg: number;
  animMode: AnimMode;
  /** #RRGGBB, or null for the portrait's own colours. */
  tintColor: string | null;
  accessory: Accessory;
  orbitCards: number;
}

export type DragMode = 'rotate' | 'move' | 'pose';

export interface Studio3D {
  /** All figures side by side, or the selected one alone. */
  sceneViewMode: 'all' | 'solo';
  dragMode: DragMode;
  /** The one that the controls of the studio act on. */
  selectedCharId: string;
  /** The one beside the game table. */
  equippedCharId: string;
  autoRotate: boolean;
  cameraDist: number;
  isDragging: boolean;
  /** Where the animations begin, on the clock of the frames. */
  clockStart: number;
}

/** Where and how a figure stands before anyone touches it. */
const atRest = ({ defaultX, defaultZ }: Character3D) => ({
  ...{ posX: defaultX, posY: 0, posZ: defaultZ, yawRad: 0, pitchRad: 0.05 },
  ...{ scale: 1, headYawDeg: 0, armPoseDeg: 0 },
});

export const perCharState: Record<string, CharacterPose> = Object.fromEntries(
  CHARACTERS_3D.map((character) => [
    character.id,
    {
      ...atRest(character),
      ...{ animMode: 'idle', tintColor: null, accessory: 'default' },
      orbitCards: character.id === 'pimlo_bot' ? 4 : 2,
    },
  ]),
);

export const studio3dState: Studio3D = {
  sceneViewMode: 'all',
  dragMode: 'rotate',
  selectedCharId: 'pimlo_bot',
  equippedCharId: 'pimlo_bot',
  // Faces are what one comes to see; turning is a press away.
  autoRotate: false,
  cameraDist: 6.8,
  isDragging: false,
  clockStart: performance.now(),
};

/** Puts the figure back; what it wears and plays stays. */
export const resetPose = (character: Character3D) =>
  Object.assign(perCharState[character.id]!, atRest(character));

const clampedTurn = (degrees: number) => clamp(Math.round(degrees), -45, 45);

/** What a drag by so many pixels does to a figure. */
export const DRAGS: Record<
  DragMode,
  (pose: CharacterPose, dx: number, dy: number) => Partial<CharacterPose>
> = {
  rotate: ({ yawRad, pitchRad }, dx, dy) => ({
    yawRad: yawRad + 0.016 * dx,
    pitchRad: clamp(pitchRad + 0.01 * dy, -0.55, 0.55),
  }),
  move: ({ posX, posY }, dx, dy) => ({
    posX: clamp(posX + 0.014 * dx, -4.5, 4.5),
    posY: clamp(posY - 0.014 * dy, -1.5, 2),
  }),
  pose: ({ headYawDeg, armPoseDeg }, dx, dy) => ({
    headYawDeg: clampedTurn(headYawDeg + 0.35 * dx),
    armPoseDeg: clampedTurn(armPoseDeg - 0.35 * dy),
  }),
};

/** What an animation adds to a pose at one moment. */
interface Motion {
  bob: number;
  torsoPitch: number;
  torsoRoll: number;
  headYaw: number;
  headPitch: number;
}

const { sin, cos, abs } = Math;

/** By seconds; the phase lets figures breathe out of step. */
const MOTIONS: Record<AnimMode, (t: number, phase: number) => Partial<Motion>> = {
  idle: (t, phase) => ({
    bob: 0.06 * sin(2.2 * t + phase),
    torsoRoll: 0.03 * sin(1.8 * t + phase),
    headYaw: 0.09 * sin(1.4 * t + phase),
  }),
  attack: (t) => ({
    bob: 0.15 * abs(sin(5 * t)),
    torsoPitch: 0.18 * sin(7 * t),
    torsoRoll: 0.12 * cos(7 * t),
  }),
  shield: (t) => ({ bob: 0.04 * sin(3 * t), torsoPitch: -0.1 }),
  victory: (t) => ({
    bob: 0.38 * abs(sin(6.5 * t)),
    torsoRoll: 0.16 * sin(6.5 * t),
    headPitch: -0.12,
  }),
  laugh: (t) => ({ bob: 0.05 * sin(12 * t), torsoPitch: 0.08 * sin(14 * t), headPitch: 0.18 * sin(14 * t) }),
};

export function motionOf(charId: string, mode: AnimMode, t: number): Motion {
  const phase = 1.1 * CHARACTERS_3D.findIndex(({ id }) => id === charId);
  return { bob: 0, torsoPitch: 0, torsoRoll: 0, headYaw: 0, headPitch: 0, ...MOTIONS[mode]?.(t, phase) };
}
