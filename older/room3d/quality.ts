import type { Settings } from '../../shared/protocol/settings';

/** What the device says of itself; a browser may keep any of it to itself. */
export interface DeviceStatus {
  /** In gigabytes. */
  memory?: number;
  cores?: number;
  /** From 2 on the phone is hot. */
  thermal?: number;
  batterySaver?: boolean;
}

export interface QualityInputs extends DeviceStatus {
  choice?: Settings['graphics'];
  /** How many sit at the table; none outside a game. */
  players?: number;
  /** The drawing has proved to be slow. */
  slow?: boolean;
}

export interface QualityDecision {
  tier: 'economy' | 'quality';
  /** The most pixels of the canvas to one of the page, along each side. */
  pixelRatio: number;
  /** Milliseconds between two frames of an animation, at least. */
  frameInterval: number;
  shadows: boolean;
  /** Why, as the settings say it. */
  reason: string;
}

export interface RenderBudget {
  /** Running average of what one render costs, in milliseconds. */
  average?: number | null;
  count?: number;
  /** Stays once it is set, so that the picture does not go back and forth. */
  slow?: boolean;
}

const CROWD = 12;
const SMALL_DEVICE = 4;
const HOT = 2;

export function qualityPolicy({
  choice = 'auto',
  players = 0,
  memory = 8,
  cores = 8,
  thermal = 0,
  batterySaver = false,
  slow = false,
}: QualityInputs = {}): QualityDecision {
  const isHot = thermal >= HOT;
  const isWeak = players > CROWD || memory <= SMALL_DEVICE || cores <= SMALL_DEVICE || slow;
  const isEconomical = isHot || batterySaver || choice === 'economy' || (choice === 'auto' && isWeak);
  if (!isEconomical)
    return { tier: 'quality', pixelRatio: 1.35, frameInterval: 0, shadows: true, reason: 'Détails complets' };

  const reason = isHot
    ? 'Téléphone chaud'
    : batterySaver
      ? 'Économie de batterie'
      : choice === 'economy'
        ? 'Votre choix'
        : 'Fluidité adaptée à votre table';
  return { tier: 'economy', pixelRatio: 0.85, frameInterval: 1000 / 30, shadows: false, reason };
}

const FIRST_VERDICT = 30;
const SLOW_RENDER = 12;

/** Counts one more render. The time between two frames would say nothing: the room is drawn only when it changes. */
export function updateRenderBudget(previous: RenderBudget | undefined, cost: number): RenderBudget {
  const average = previous?.average == null ? cost : previous.average * 0.9 + cost * 0.1;
  const count = (previous?.count ?? 0) + 1;
  return { average, count, slow: !!previous?.slow || (count >= FIRST_VERDICT && average > SLOW_RENDER) };
}
