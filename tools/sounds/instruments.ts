import { dice, type Wave } from './tape';

export type Instrument = (rate: number, frequency: number, seed?: number) => Wave;

/** Partials as frequency ratio, strength and the seconds in which they fall to a third. */
type Partial = [ratio: number, strength: number, decay: number];

const tone = (rate: number, seconds: number) => new Float32Array(Math.round(seconds * rate));

/** Adds a sine that fades to a third in `decay` seconds. */
function ring(
  wave: Wave,
  rate: number,
  frequency: number,
  strength: number,
  decay = Number.POSITIVE_INFINITY,
) {
  const turn = (2 * Math.PI * frequency) / rate;
  if (turn > Math.PI * 0.9) return;
  // Each value follows from the two before it; this is much quicker than a sine a sample.
  const loss = Math.exp(-1 / (decay * rate));
  const step = 2 * loss * Math.cos(turn);
  let before = 0;
  let now = loss * Math.sin(turn) * strength;
  const frames = Math.min(wave.length, decay * 7 * rate);
  for (let i = 1; i < frames; i++) {
    wave[i]! += now;
    const next = step * now - loss * loss * before;
    before = now;
    now = next;
  }
}

function struck(rate: number, frequency: number, partials: Partial[], attack = 0.002): Wave {
  const wave = tone(rate, Math.max(...partials.map(([, , decay]) => decay)) * 7);
  for (const [ratio, strength, decay] of partials) ring(wave, rate, frequency * ratio, strength, decay);
  const rise = attack * rate;
  for (let i = 0; i < rise; i++) wave[i]! *= i / rise;
  return wave;
}

/** Deep bars ring longer than high ones. */
const length = (frequency: number, seconds: number) => seconds * (440 / frequency) ** 0.4;

export const kalimba: Instrument = (rate, f) =>
  struck(rate, f, [
    [1, 1, length(f, 0.42)],
    [2, 0.16, length(f, 0.2)],
    [3.01, 0.05, 0.1],
    [5.4, 0.07, 0.025],
  ]);

export const marimba: Instrument = (rate, f) =>
  struck(rate, f, [
    [1, 1, length(f, 0.2)],
    [3.93, 0.2, 0.045],
    [9.2, 0.05, 0.012],
  ]);

/** The tone beats slowly against one a few waves higher, as under turning fans. */
export const vibes: Instrument = (rate, f) =>
  struck(
    rate,
    f,
    [
      [1, 1, length(f, 0.95)],
      [1 + 3.1 / f, 0.3, length(f, 0.85)],
      [4, 0.07, 0.3],
    ],
    0.006,
  );

export const bell: Instrument = (rate, f) =>
  struck(rate, f, [
    [1, 1, 0.16],
    [2.76, 0.4, 0.08],
    [1.51, 0.3, 0.1],
  ]);

/** Soft skin on a table top: a knock that is over before one could call it a note. */
export const fingertip: Instrument = (rate, f) =>
  struck(
    rate,
    f,
    [
      [1, 1, 0.007],
      [0.5, 0.5, 0.009],
      [2.7, 0.2, 0.003],
    ],
    0.0008,
  );

/** A nylon string: a burst of soft noise that runs round a loop as long as the note's wave. */
export const guitar: Instrument = (rate, f, seed = 1) => {
  const random = dice(seed * 7919 + Math.round(f));
  const wave = tone(rate, length(f, 1.7));
  const period = rate / f - 0.5;
  const whole = Math.floor(period - 0.1);
  const rest = period - whole;
  const tuning = (1 - rest) / (1 + rest);
  const line = new Float32Array(whole);
  for (let i = 0; i < whole; i++) line[i] = random() * 2 - 1;
  const softness = 1 - Math.exp((-2 * Math.PI * (3.5 * f + 250)) / rate);
  let soft = 0;
  // Softened twice, each time after one round that only listens, so that the ends of the loop meet.
  for (let round = 0; round < 4; round++) {
    for (let i = 0; i < whole; i++) {
      soft += softness * (line[i]! - soft);
      if (round % 2) line[i] = soft;
    }
  }
  const mean = line.reduce((sum, value) => sum + value, 0) / whole;
  const peak = line.reduce((most, value) => Math.max(most, Math.abs(value - mean)), 0);
  for (let i = 0; i < whole; i++) line[i] = (line[i]! - mean) / peak;
  const loss = 10 ** (-3 / (f * length(f, 2.1)));
  let last = line[whole - 1]!;
  let lastIn = last;
  let lastOut = last;
  for (let i = 0; i < wave.length; i++) {
    const value = line[i % whole]!;
    const mellow = loss * 0.5 * (value + last);
    last = value;
    lastOut = tuning * (mellow - lastOut) + lastIn;
    lastIn = mellow;
    line[i % whole] = lastOut;
    wave[i] = value * Math.min(1, i / (0.003 * rate)) * Math.min(1, (wave.length - i) / (0.08 * rate));
  }
  return wave;
};

/** A skin under the flat hand: the tone drops as the skin comes to rest. */
export const handDrum: Instrument = (rate, f, seed = 1) => {
  const random = dice(seed);
  const wave = tone(rate, 0.6);
  let phase = 0;
  let slap = 0;
  for (let i = 0; i < wave.length; i++) {
    const t = i / rate;
    phase += (2 * Math.PI * f * (1 + 0.7 * Math.exp(-t / 0.018))) / rate;
    slap += 0.2 * (random() * 2 - 1 - slap);
    wave[i] =
      Math.min(1, t / 0.002) * (Math.sin(phase) * Math.exp(-t / 0.09) + 1.5 * slap * Math.exp(-t / 0.018));
  }
  return wave;
};

/** Paper, air, a rattle: noise in a band that moves while it swells and fades, its hiss taken off. */
export function breath(
  rate: number,
  { seconds = 0.2, from = 2000, to = 2000, width = 1, peak = 0.4, seed = 1 },
): Wave {
  const random = dice(seed);
  const wave = tone(rate, seconds);
  let low = 0;
  let band = 0;
  let dull = 0;
  const damping = 1 - Math.exp((-2 * Math.PI * 3000) / rate);
  for (let i = 0; i < wave.length; i++) {
    const t = i / wave.length;
    const reach = 2 * Math.sin((Math.PI * Math.min(from * (to / from) ** t, rate / 6.5)) / rate);
    const high = random() * 2 - 1 - low - width * band;
    band += reach * high;
    low += reach * band;
    dull += damping * (band * width - dull);
    const swell = t < peak ? t / peak : (1 - t) / (1 - peak);
    wave[i] = dull * swell * swell * (3 - 2 * swell);
  }
  return wave;
}

export const shaker = (rate: number, seed: number) =>
  breath(rate, { seconds: 0.085, from: 4300, to: 4900, width: 0.9, peak: 0.35, seed });

/** The edge of a card that springs back. */
export const flick = (rate: number, seed: number, from = 2600) =>
  breath(rate, { seconds: 0.028, from, to: from * 0.6, width: 1.1, peak: 0.06, seed });

/** A card coming to rest on felt. */
export function landing(rate: number, seed: number): Wave {
  const pat = breath(rate, { seconds: 0.09, from: 1500, to: 420, width: 1.3, peak: 0.05, seed });
  const wave = tone(rate, 0.16);
  for (let i = 0; i < wave.length; i++) {
    const t = i / rate;
    wave[i] =
      (pat[i] ?? 0) + 0.5 * Math.min(1, t / 0.003) * Math.sin(2 * Math.PI * 128 * t) * Math.exp(-t / 0.028);
  }
  return wave;
}

/** A held chord tone without edges: three sines a hair apart, with slow ends. */
export function pad(rate: number, frequency: number, seconds: number, slope: number): Wave {
  const wave = tone(rate, seconds + slope);
  ring(wave, rate, frequency * 0.9985, 0.4);
  ring(wave, rate, frequency * 1.0015, 0.4);
  ring(wave, rate, frequency * 2.001, 0.1);
  ring(wave, rate, frequency * 3, 0.03);
  const rise = Math.round(slope * rate);
  for (let i = 0; i < rise; i++) {
    const swell = Math.sin((Math.PI / 2) * (i / rise)) ** 2;
    wave[i]! *= swell;
    wave[wave.length - 1 - i]! *= swell;
  }
  return wave;
}
