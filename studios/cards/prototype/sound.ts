import { audioSettings } from './state';

export type SoundKind = 'card' | 'draw' | 'penalty' | 'defense' | 'tinka' | 'zobra' | 'reaction';

interface Recipe {
  wave: OscillatorType;
  /** The first frequency, then how and when the following ones are reached. */
  start: number;
  course: [by: 'ramp' | 'line' | 'step', frequency: number, at: number][];
  stop: number;
}

const RECIPES: Record<SoundKind, Recipe> = {
  card: { wave: 'triangle', start: 320, course: [['ramp', 580, 0.09]], stop: 0.1 },
  draw: { wave: 'sine', start: 260, course: [['ramp', 190, 0.11]], stop: 0.12 },
  penalty: { wave: 'sawtooth', start: 180, course: [['line', 120, 0.24]], stop: 0.26 },
  defense: { wave: 'triangle', start: 440, course: [['ramp', 880, 0.18]], stop: 0.2 },
  tinka: { wave: 'sine', start: 523.25, course: [['step', 659.25, 0.08]], stop: 0.25 },
  zobra: {
    wave: 'triangle',
    start: 523.25,
    course: [
      ['step', 659.25, 0.09],
      ['step', 783.99, 0.18],
      ['step', 1046.5, 0.27],
    ],
    stop: 0.45,
  },
  reaction: { wave: 'sine', start: 600, course: [['ramp', 920, 0.14]], stop: 0.15 },
};

const REACH = {
  ramp: 'exponentialRampToValueAtTime',
  line: 'linearRampToValueAtTime',
  step: 'setValueAtTime',
} as const;

let audioCtx: AudioContext | null = null;

const levelOf = (kind: SoundKind) =>
  Math.max(0.02, kind === 'reaction' ? audioSettings.react * 0.22 : audioSettings.sfx * 0.25);

/** Plays an effect made on the spot. A machine without sound plays on in silence. */
export function playSynthSound(kind: SoundKind): void {
  try {
    // Browsers hold back what sounds before the first tap, and would play it late.
    if (navigator.userActivation?.hasBeenActive === false) return;
    audioCtx ??= new AudioContext();
    if (audioCtx.state === 'suspended') audioCtx.resume().catch(() => {});
    const { wave, start, course, stop } = RECIPES[kind];
    const now = audioCtx.currentTime;
    const gain = new GainNode(audioCtx);
    gain.gain.setValueAtTime(levelOf(kind), now);
    gain.gain.exponentialRampToValueAtTime(0.001, now + stop);
    const oscillator = new OscillatorNode(audioCtx, { type: wave });
    oscillator.frequency.setValueAtTime(start, now);
    for (const [by, frequency, at] of course) oscillator.frequency[REACH[by]](frequency, now + at);
    oscillator.connect(gain).connect(audioCtx.destination);
    oscillator.start(now);
    oscillator.stop(now + stop);
  } catch {
    // No sound here: the game goes on without it.
  }
}
