/*
 * Composes the short effects, each as a recipe that lays instrument waves onto a blank tape handed
 * in by the caller. Small helpers turn note names, drum hits, sweeps of noise and card flicks into
 * placed waves, and the recipes combine them by start times in seconds. The room comes last,
 * because it echoes only what is already on the tape; a wave laid afterwards would stay dry. Gains
 * matter only relative to each other within a recipe, since the build levels the finished tape.
 * Tapes here are not looped, so whatever runs past the end is cut.
 */
import {
  bell,
  breath,
  fingertip,
  flick,
  guitar,
  handDrum,
  type Instrument,
  kalimba,
  landing,
  marimba,
  vibes,
} from './instruments';
import { addRoom, dice, lay, pitch, type Tape } from './tape';

/**
 * Start and spacing are in seconds, gain is a plain factor on the wave.
 */
interface Phrase {
  at?: number;
  step?: number;
  gain?: number;
}

/** Notes one after the other, "-" for a rest, "C4+E4" for notes together. */
function phrase(tape: Tape, by: Instrument, notes: string, { at = 0, step = 0.1, gain = 1 }: Phrase = {}) {
  // The step spaces the beginnings only, so notes ring on over those that follow. Rests count too:
  // "C4 - E4" at a step of 0.1 puts E4 at 0.2. The position also serves as seed, which gives a
  // repeated guitar note a fresh pluck.
  notes.split(' ').forEach((together, index) => {
    if (together === '-') return;
    for (const note of together.split('+'))
      lay(tape, by(tape.rate, pitch(note), index + 1), at + index * step, gain);
  });
}

/**
 * The pitch doubles as noise seed, so hits of one tuning are the same wave and differ only in
 * gain.
 */
function drum(tape: Tape, frequency: number, at: number, gain = 1) {
  lay(tape, handDrum(tape.rate, frequency, Math.round(frequency)), at, gain);
}

/**
 * The noise band glides between two frequencies in Hz. The peak is a share of the length: 0.45 of
 * 0.2 seconds is loudest at 0.09.
 */
const slide = (
  tape: Tape,
  at: number,
  gain: number,
  from: number,
  to: number,
  seconds = 0.2,
  seed = 3,
  peak = 0.45,
) => lay(tape, breath(tape.rate, { seconds, from, to, width: 0.9, peak, seed }), at, gain);

/** Two halves of a deck falling into each other: flicks that quicken and slow down again. */
function riffle(tape: Tape, at: number, seconds: number, cards: number, seed: number) {
  // Needs at least two cards, as the position divides by one less than their number.
  const random = dice(seed);
  for (let card = 0; card < cards; card++) {
    const t = card / (cards - 1);
    // The sine stretches the gaps at both ends to about 1.57 times the even spacing and shrinks
    // them to 0.43 in the middle. Thirty cards in half a second go from about 27 ms to 7.5 ms,
    // still more than the 6 ms of jitter, so they stay in order.
    const place = at + seconds * (t + 0.09 * Math.sin(2 * Math.PI * t)) + random() * 0.006;
    const gain = (0.35 + 0.3 * Math.sin(Math.PI * t)) * (0.7 + 0.5 * random());
    lay(tape, flick(tape.rate, seed + card, 1700 + 900 * random()), place, gain);
  }
}

/**
 * What each sound is made of. The tunes keep to C major, the key of both ambiences, so that nothing clashes
 * when an effect falls on top of them. Attacks start low on the drum, defences end on an open fifth.
 */
export const EFFECTS: Record<string, (tape: Tape) => void> = {
  tap: (t) => {
    phrase(t, fingertip, 'A5');
  },
  'card-play': (t) => {
    lay(t, landing(t.rate, 11), 0);
    slide(t, 0.015, 0.35, 2600, 1200, 0.09, 3, 0.2);
  },
  'card-draw': (t) => {
    slide(t, 0, 0.8, 1000, 2200, 0.11, 8);
    lay(t, flick(t.rate, 21), 0.085, 0.55);
  },
  shuffle: (t) => {
    riffle(t, 0.02, 0.5, 30, 40);
    riffle(t, 0.68, 0.42, 28, 90);
    // Sweeps until 1.24, the moment the deck lands.
    slide(t, 1.08, 0.5, 1300, 2600, 0.16);
    lay(t, landing(t.rate, 4), 1.24, 0.9);
  },
  attack: (t) => {
    drum(t, 82, 0);
    drum(t, 98, 0.17, 0.8);
    phrase(t, marimba, 'A4+E4+A3 - G4+D4+G3', { at: 0.02, gain: 0.45 });
    addRoom(t, 0.25, 0.7);
  },
  penalty: (t) => {
    for (let card = 0; card < 3; card++)
      lay(t, landing(t.rate, 30 + card), 0.02 + card * 0.12, 0.7 + card * 0.12);
    // Shares the 0.12 spacing of the landings, so each note follows its card by 10 ms.
    phrase(t, marimba, 'E5 D5 A4+A3', { at: 0.03, step: 0.12, gain: 0.6 });
    addRoom(t, 0.22, 0.8);
  },
  stopped: (t) => {
    phrase(t, marimba, 'G4+D4 G4+D4', { step: 0.14, gain: 0.8 });
    drum(t, 110, 0.14, 0.7);
    addRoom(t, 0.15, 0.5);
  },
  'jack-command': (t) => {
    phrase(t, guitar, 'G3 C4 G4+E4', { step: 0.09, gain: 0.7 });
    phrase(t, kalimba, 'G5', { at: 0.18, gain: 0.45 });
    addRoom(t, 0.25, 0.9);
  },
  defense: (t) => {
    slide(t, 0, 0.5, 900, 3000, 0.18);
    phrase(t, kalimba, 'G4 C5+G5', { at: 0.06, step: 0.09, gain: 0.7 });
    addRoom(t, 0.25, 0.7);
  },
  turn: (t) => {
    phrase(t, kalimba, 'G4 C5', { step: 0.11, gain: 0.8 });
    addRoom(t, 0.2, 0.7);
  },
  victory: (t) => {
    phrase(t, kalimba, 'C5 E5 G5 - E5 G5 C6 - - G5 A5 C6 - C6', { step: 0.13, gain: 0.55 });
    phrase(t, guitar, 'C3+E4+G4 - - - F3+A4+C5 - - - G3+B4+D5 - - - C3+E4+G4+C5', { step: 0.13, gain: 0.45 });
    // Times are multiples of the tunes' 0.13 step, and those at 0, 0.52, 1.04 and 1.56 meet the
    // guitar chords. A new step means new times here.
    for (const [at, tuned] of [
      [0, 82],
      [0.39, 110],
      [0.52, 82],
      [0.91, 110],
      [1.04, 82],
      [1.3, 110],
      [1.56, 73],
    ] as const)
      drum(t, tuned, at, 0.5);
    phrase(t, bell, 'C7 G6 E7', { at: 1.58, step: 0.07, gain: 0.06 });
    addRoom(t, 0.3, 1.3);
  },
  round: (t) => {
    phrase(t, vibes, 'E4+G4 C5', { step: 0.2, gain: 0.55 });
    phrase(t, guitar, 'C3', { gain: 0.4 });
    addRoom(t, 0.25, 0.9);
  },
  tinka: (t) => {
    phrase(t, kalimba, 'E5 A5', { step: 0.13, gain: 0.8 });
    phrase(t, marimba, 'E4 A4', { step: 0.13, gain: 0.5 });
    phrase(t, bell, 'E6 A6', { step: 0.13, gain: 0.2 });
    addRoom(t, 0.22, 0.7);
  },
  zobra: (t) => {
    drum(t, 98, 0, 0.8);
    drum(t, 82, 0.24);
    // The rest moves the closing pair to 0.32, where the marimba joins.
    phrase(t, kalimba, 'G4 C5 E5 - G5+C5', { at: 0, step: 0.08, gain: 0.6 });
    phrase(t, guitar, 'C3+G3+E4+C5', { at: 0.25, gain: 0.5 });
    phrase(t, marimba, 'C4+G4', { at: 0.32, gain: 0.5 });
    phrase(t, bell, 'C6 E6 G6 C7', { step: 0.08, gain: 0.3 });
    addRoom(t, 0.3, 1.1);
  },
  defeat: (t) => {
    phrase(t, guitar, 'E4 D4 C4 - A3 - F3+A3+C4+E4', { step: 0.16, gain: 0.6 });
    phrase(t, vibes, 'A4', { at: 0.98, gain: 0.3 });
    addRoom(t, 0.3, 1.2);
  },
  'card-slide': (t) => {
    slide(t, 0, 1, 2400, 1000, 0.18, 17, 0.08);
  },
  'attack-seven': (t) => {
    slide(t, 0, 0.35, 2600, 900, 0.14);
    drum(t, 98, 0.05, 0.5);
    drum(t, 78, 0.19, 0.45);
    phrase(t, marimba, 'E5+E4 A4+A3', { at: 0.06, step: 0.13, gain: 0.45 });
    addRoom(t, 0.2, 0.6);
  },
  'attack-joker': (t) => {
    drum(t, 98, 0);
    drum(t, 78, 0.24, 0.9);
    phrase(t, marimba, 'A4 C5 B4 E4', { step: 0.08, gain: 0.5 });
    phrase(t, bell, 'E6 B6 G6 D7 A6 E7', { at: 0.05, step: 0.055, gain: 0.09 });
    addRoom(t, 0.2, 0.6);
  },
  ace: (t) => {
    phrase(t, guitar, 'A2+E3', { gain: 0.6 });
    phrase(t, kalimba, 'A4+A5', { at: 0.02, gain: 0.45 });
    drum(t, 73, 0, 0.7);
    addRoom(t, 0.2, 0.7);
  },
  transfer: (t) => {
    slide(t, 0, 0.6, 800, 3200, 0.3);
    phrase(t, marimba, 'E4 G4 A4 D5', { at: 0.03, step: 0.075, gain: 0.65 });
    addRoom(t, 0.2, 0.6);
  },
  redirect: (t) => {
    slide(t, 0, 0.5, 2600, 900, 0.17);
    // Picks up at 900 Hz, where the first sweep ends, with another seed for different noise.
    slide(t, 0.16, 0.6, 900, 3000, 0.2, 6);
    phrase(t, marimba, 'D5 A4 E4 A4', { at: 0.03, step: 0.085, gain: 0.65 });
    addRoom(t, 0.2, 0.6);
  },
  'bank-empty': (t) => {
    phrase(t, marimba, 'D4 A3', { step: 0.13, gain: 0.8 });
    slide(t, 0.02, 0.3, 1800, 700, 0.2);
    addRoom(t, 0.3, 0.5);
  },
  'bank-refill': (t) => {
    riffle(t, 0.01, 0.38, 22, 140);
    lay(t, landing(t.rate, 9), 0.45, 0.9);
    phrase(t, marimba, 'G4 C5', { at: 0.46, step: 0.09, gain: 0.45 });
    addRoom(t, 0.15, 0.6);
  },
  message: (t) => {
    phrase(t, marimba, 'G5 D5', { step: 0.075, gain: 0.7 });
    addRoom(t, 0.12, 0.4);
  },
  counterattack: (t) => {
    slide(t, 0, 0.6, 900, 2800, 0.13);
    drum(t, 82, 0.1);
    drum(t, 110, 0.21, 0.7);
    drum(t, 82, 0.3, 0.9);
    phrase(t, marimba, 'A4 E5 A5+A4', { at: 0.1, step: 0.1, gain: 0.6 });
    addRoom(t, 0.2, 0.6);
  },
  'double-zobra': (t) => {
    // The start time also picks the tune: 0 counts as false and takes the lower one.
    for (const at of [0, 0.3]) {
      drum(t, 98, at, 0.7);
      drum(t, 82, at + 0.16, 0.9);
      phrase(t, kalimba, at ? 'E5 G5 C6' : 'C5 E5 G5', { at, step: 0.08, gain: 0.6 });
    }
    // Falls on the last drum, 0.3 + 0.16.
    phrase(t, guitar, 'C3+G3+E4', { at: 0.46, gain: 0.5 });
    addRoom(t, 0.25, 0.8);
  },
};
