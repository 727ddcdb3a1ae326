export type Wave = Float32Array;

/** What sounds are laid onto. A looped tape carries what runs over its end back to its start. */
export interface Tape {
  rate: number;
  wave: Wave;
  looped: boolean;
}

export const blankTape = (rate: number, frames: number, looped = false): Tape => ({
  rate,
  looped,
  wave: new Float32Array(frames),
});

export function lay({ rate, wave, looped }: Tape, sound: Wave, at: number, gain = 1) {
  let place = Math.round(at * rate);
  for (let i = 0; i < sound.length; i++) {
    wave[place]! += sound[i]! * gain;
    if (++place < wave.length) continue;
    if (!looped) break;
    place = 0;
  }
}

/** The same numbers on every machine: a build must always give the same sounds. */
export function dice(seed: number) {
  let value = seed >>> 0;
  return () => {
    value = (value + 0x6d2b79f5) >>> 0;
    let mixed = Math.imul(value ^ (value >>> 15), value | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

const SEMITONES: Record<string, number> = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 };

/** The frequency of a note such as "A4" or "Bb3". */
export function pitch(note: string) {
  const [, letter, accidental, octave] = /^([A-G])([b#]?)(\d)$/.exec(note)!;
  const key = SEMITONES[letter!]! + (accidental === 'b' ? -1 : accidental ? 1 : 0) + Number(octave) * 12;
  return 440 * 2 ** ((key - 57) / 12);
}

/** In frames: long enough for no click. */
const LEAVING = 600;

const ROOM_LINES = [0.0297, 0.0371, 0.0411, 0.0437, 0.0533, 0.0617, 0.0677, 0.0719];

/**
 * A small wooden room: eight damped echoes that feed each other. A loop is entered some time before its start,
 * so that the start already carries the echo of the end.
 */
export function addRoom(tape: Tape, wet: number, decay: number) {
  const lines = ROOM_LINES.map((seconds) => new Float32Array(Math.round(seconds * tape.rate)));
  const feedback = ROOM_LINES.map((seconds) => 10 ** ((-3 * seconds) / decay));
  const echoes = new Float32Array(lines.length);
  const dry = tape.wave.slice();
  const frames = dry.length;
  const damping = 1 - Math.exp((-2 * Math.PI * 3200) / tape.rate);
  const before = tape.looped ? Math.round(3 * decay * tape.rate) : 0;
  for (let step = 0; step < before + frames; step++) {
    const place = (step - before + frames) % frames;
    let sum = 0;
    for (let n = 0; n < lines.length; n++) {
      const line = lines[n]!;
      echoes[n]! += damping * (line[step % line.length]! * feedback[n]! - echoes[n]!);
      sum += echoes[n]!;
    }
    for (let n = 0; n < lines.length; n++) {
      const line = lines[n]!;
      line[step % line.length] = echoes[n]! - sum / 4 + dry[place]! * 0.35;
    }
    if (step < before) continue;
    let heard = 0;
    for (let n = 0; n < lines.length; n++) heard += n & 2 ? -echoes[n]! : echoes[n]!;
    tape.wave[place] = dry[place]! + heard * wet;
  }
}

/**
 * Lets every piece of a loop whose letter stood there before be the same to the sample. Only while what rang before it
 * dies away, for `settling` frames, may it differ.
 */
export function returnExactly({ wave }: Tape, form: string, frames: number, settling: number) {
  for (let place = 1; place < form.length; place++) {
    const first = form.indexOf(form[place]!);
    if (first === place) continue;
    const comesAlone = form[place - 1] !== form[first - 1];
    const leavesAlone = form[place + 1] !== form[first + 1];
    for (let i = 0; i < frames; i++) {
      const share = Math.min(1, comesAlone ? i / settling : 1, leavesAlone ? (frames - i) / LEAVING : 1);
      const own = wave[place * frames + i]!;
      const former = wave[first * frames + i]!;
      wave[place * frames + i] = share === 1 ? former : own + share * (former - own);
    }
  }
}
