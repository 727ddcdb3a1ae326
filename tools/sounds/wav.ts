import type { Tape } from './tape';

const CEILING = 0.85;

/** What a phone's small speaker leaves of a sound: little below 350 Hz. */
function throughSmallSpeaker(wave: Float32Array, rate: number) {
  const share = 1 - Math.exp((-2 * Math.PI * 350) / rate);
  let low = 0;
  return wave.map((value) => {
    low += share * (value - low);
    return value - low;
  });
}

/**
 * Brings the loudest twentieth of a second to the wanted loudness, rounds off what would still stick out,
 * and lets a sound that does not loop end in silence.
 */
export function level({ wave, rate, looped }: Tape, loudness: number) {
  const span = Math.round(rate / 20);
  const heard = throughSmallSpeaker(wave, rate);
  let loudest = 0;
  for (let start = 0; start + span <= heard.length; start += span / 2) {
    let power = 0;
    for (let i = start; i < start + span; i++) power += heard[i]! ** 2;
    loudest = Math.max(loudest, Math.sqrt(power / span));
  }
  const gain = 10 ** (loudness / 20) / loudest;
  const fade = looped ? 0 : wave.length / 4;
  wave.forEach((value, i) => {
    const left = Math.min(1, (wave.length - 1 - i) / fade);
    wave[i] = CEILING * Math.tanh((value * gain) / CEILING) * (looped ? 1 : left * left * (3 - 2 * left));
  });
}

/** Several sides are alike. The coarser the step between two values, the better a file can be compressed. */
export function wavFile({ rate, wave }: Tape, sides = 1, step = 1): Buffer {
  const frame = sides * 2;
  const size = wave.length * frame;
  const file = Buffer.alloc(44 + size);
  file.write('RIFF', 0);
  file.writeUInt32LE(36 + size, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20);
  file.writeUInt16LE(sides, 22);
  file.writeUInt32LE(rate, 24);
  file.writeUInt32LE(rate * frame, 28);
  file.writeUInt16LE(frame, 32);
  file.writeUInt16LE(16, 34);
  file.write('data', 36);
  file.writeUInt32LE(size, 40);
  wave.forEach((value, i) => {
    const sample = Math.round((value * 32767) / step) * step;
    for (let side = 0; side < sides; side++) file.writeInt16LE(sample, 44 + i * frame + side * 2);
  });
  return file;
}
