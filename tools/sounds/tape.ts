export type Wave = Float32Array;

/** What sounds are laid onto. A looped tape carries what runs over its end back to its start. */
export interface Tape {
  rate: number;
  channels: Wave[];
  looped: boolean;
}

export function blankTape(rate: number, frames: number, channels: number, looped = false): Tape {
  return { rate, looped, channels: Array.from({ length: channels }, () => new Float32Array(frames)) };
}

export function lay(tape: Tape, wave: Wave, at: number, gain = 1, pan = 0) {
  const start = Math.round(at * tape.rate);
  tape.channels.forEach((channel, side) => {
    const frames = channel.length;
    const share =
      tape.channels.length === 1 ? gain : gain * Math.cos(((side ? 1 - pan : 1 + pan) * Math.PI) / 4);
    for (let i = 0; i < wave.length; i++) {
      let place = start + i;
      if (tape.looped) place = ((place % frames) + frames) % frames;
      else if (place >= frames) break;
      channel[place]! += wave[i]! * share;
    }
  });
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

const ROOM_LINES = [0.0297, 0.0371, 0.0411, 0.0437, 0.0533, 0.0617, 0.0677, 0.0719];

/**
 * A small wooden room: eight damped echoes that feed each other. A loop is sent through twice and only the
 * second pass is kept, so that its start already carries the echo of its end.
 */
export function addRoom(tape: Tape, wet: number, decay: number) {
  const lines = ROOM_LINES.map((seconds) => new Float32Array(Math.round(seconds * tape.rate)));
  const feedback = ROOM_LINES.map((seconds) => 10 ** ((-3 * seconds) / decay));
  const dull = new Float32Array(lines.length);
  const heard = new Float32Array(lines.length);
  const dry = tape.channels.map((channel) => channel.slice());
  const frames = dry[0]!.length;
  const damping = 1 - Math.exp((-2 * Math.PI * 3200) / tape.rate);
  for (let i = 0; i < frames * (tape.looped ? 2 : 1); i++) {
    const place = i % frames;
    let sum = 0;
    lines.forEach((line, n) => {
      dull[n]! += damping * (line[i % line.length]! * feedback[n]! - dull[n]!);
      heard[n] = dull[n]!;
      sum += dull[n]!;
    });
    const shared = sum / 4;
    lines.forEach((line, n) => {
      line[i % line.length] = heard[n]! - shared + dry[n % dry.length]![place]! * 0.35;
    });
    if (tape.looped && i < frames) continue;
    tape.channels.forEach((channel, side) => {
      let echo = 0;
      for (let n = side; n < lines.length; n += tape.channels.length) echo += n & 2 ? -heard[n]! : heard[n]!;
      channel[place] = dry[side]![place]! + echo * wet;
    });
  }
}
