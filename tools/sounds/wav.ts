import type { Tape } from './tape';

const CEILING = 0.85;

/** What a phone's small speaker leaves of a sound: little below 350 Hz. */
function throughSmallSpeaker(channel: Float32Array, rate: number) {
  const share = 1 - Math.exp((-2 * Math.PI * 350) / rate);
  let low = 0;
  return channel.map((value) => {
    low += share * (value - low);
    return value - low;
  });
}

/**
 * Brings the loudest twentieth of a second to the wanted loudness, rounds off what would still stick out,
 * and lets a sound that does not loop end in silence.
 */
export function level(tape: Tape, loudness: number) {
  const span = Math.round(tape.rate / 20);
  let loudest = 0;
  for (const full of tape.channels) {
    const channel = throughSmallSpeaker(full, tape.rate);
    for (let start = 0; start + span <= channel.length; start += span / 2) {
      let power = 0;
      for (let i = start; i < start + span; i++) power += channel[i]! ** 2;
      loudest = Math.max(loudest, Math.sqrt(power / span));
    }
  }
  const gain = 10 ** (loudness / 20) / loudest;
  for (const channel of tape.channels) {
    const fade = tape.looped ? 0 : channel.length / 4;
    channel.forEach((value, i) => {
      const left = Math.min(1, (channel.length - 1 - i) / fade);
      channel[i] =
        CEILING * Math.tanh((value * gain) / CEILING) * (tape.looped ? 1 : left * left * (3 - 2 * left));
    });
  }
}

/** A file of more sides than the tape has channels repeats them; fewer bits are as many zeros at the end of each sample. */
export function wavFile({ rate, channels }: Tape, sides = channels.length, bits = 16): Buffer {
  const step = 2 ** (16 - bits);
  const frame = sides * 2;
  const size = channels[0]!.length * frame;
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
  for (let side = 0; side < sides; side++) {
    channels[side % channels.length]!.forEach((value, i) => {
      file.writeInt16LE(Math.round((value * 32767) / step) * step, 44 + i * frame + side * 2);
    });
  }
  return file;
}
