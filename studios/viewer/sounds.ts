/*
 * Plays a short synthesised tone when a deck of cards is touched, provided its sound setting is
 * on. One audio context is made at the first sound and reused until `closeSound`; each tone gets
 * its own oscillator and gain node, which are disconnected when it ends.
 */
import { viewer } from './state';

interface CardSound {
  wave: OscillatorType;
  pitch: [from: number, to: number, over: number];
  gain: number;
  length: number;
}

const SOUNDS = {
  select: { wave: 'sine', pitch: [520, 780, 0.08], gain: 0.06, length: 0.09 },
  flip: { wave: 'triangle', pitch: [280, 620, 0.14], gain: 0.08, length: 0.15 },
  box: { wave: 'sine', pitch: [160, 340, 0.25], gain: 0.09, length: 0.26 },
} satisfies Record<string, CardSound>;

const SOUND_OF: Record<string, keyof typeof SOUNDS> = {
  flip: 'flip',
  flipCard: 'flip',
  flipAll: 'flip',
  toggleBox: 'box',
};

let audio: AudioContext | undefined;

const isWanted = () =>
  !viewer.isDisposed && viewer.item?.kind === 'cards' && viewer.values.soundEnabled === true;

/** The short sound of a deck that was touched; a device without sound stays quiet. */
export async function playCardSound(action: string): Promise<void> {
  if (!isWanted()) return;
  const { item } = viewer;
  try {
    audio ??= new AudioContext();
    const context = audio;
    await context.resume();
    // Resuming takes time. Meanwhile the context may have been closed, another item shown or the
    // sound switched off, and a late tone would then be out of place.
    if (context !== audio || context.state !== 'running' || item !== viewer.item || !isWanted()) return;
    const { wave, pitch, gain, length }: CardSound = SOUNDS[SOUND_OF[action] ?? 'select'];
    const [from, to, over] = pitch;
    const start = context.currentTime;
    const tone = new OscillatorNode(context, { type: wave, frequency: from });
    const volume = new GainNode(context, { gain });
    // For `flip` the pitch climbs from 280 to 620 Hz in 0.14 s while the volume falls from 0.08 to
    // 0.001 by 0.15 s, when the tone stops. An exponential ramp cannot reach zero, hence 0.001.
    tone.frequency.exponentialRampToValueAtTime(to, start + over);
    volume.gain.exponentialRampToValueAtTime(0.001, start + length);
    tone.connect(volume).connect(context.destination);
    tone.onended = () => {
      tone.disconnect();
      volume.disconnect();
    };
    tone.start(start);
    tone.stop(start + length);
  } catch {
    // Nobody misses it.
  }
}

export function closeSound(): void {
  audio?.close().catch(() => {});
  audio = undefined;
}
