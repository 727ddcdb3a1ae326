import { guitar, handDrum, kalimba, pad, shaker, vibes } from './instruments';
import { addRoom, dice, lay, pitch, returnExactly, type Tape } from './tape';

const BEATS = 64;

/**
 * Plays the pieces of a loop, a letter each, in a room that rings for `decay` seconds. A letter that comes back brings the
 * same samples, which travel only once.
 */
function arrange(
  tape: Tape,
  form: string,
  [wet, decay]: [wet: number, decay: number],
  play: (letter: string, start: number, beat: number) => void,
) {
  const beat = tape.wave.length / tape.rate / BEATS;
  // A whole number of threes: in the text that carries the samples, three frames are the same signs wherever they stand.
  const frames = 3 * Math.floor(tape.wave.length / form.length / 3);
  Array.from(form).forEach((letter, place) => {
    play(letter, (place * frames) / tape.rate, beat);
  });
  addRoom(tape, wet, decay);
  returnExactly(tape, form, frames, (decay / 2) * tape.rate);
}

/** Bass and what the guitar picks from low to high, then a short call of the thumb piano on the eighths of the bar. */
const FESTIVAL: Record<string, [tones: string, call?: string]> = {
  a: ['C3 G3 C4 E4 G4', '- - G5 - E5 - G5 -'],
  b: ['A2 A3 C4 E4 A4', 'A5 - - - - - - -'],
  c: ['F2 A3 C4 F4 A4'],
  d: ['G2 G3 B3 D4 G4'],
  e: ['C3 G3 C4 E4 G4', '- - E5 - G5 - C6 -'],
  f: ['A2 A3 C4 E4 A4', 'A5 - G5 - - - - -'],
  g: ['D3 A3 D4 F4 A4', '- - F5 - A5 - - -'],
  h: ['E3 G3 B3 E4 G4', 'G5 - - - E5 - - -'],
  i: ['F2 A3 C4 F4 A4', '- - A5 - G5 - F5 -'],
  j: ['G2 G3 B3 D4 F4', 'D5 - - - G5 - - -'],
};

/** Which of the picked notes sounds on each eighth; the second pattern answers the first. */
const PICKING = [
  [0, -1, 2, 3, -1, 4, 3, 1],
  [0, -1, 3, 2, 4, -1, 2, 3],
];

/** A small feast across the yard, heard from the warm room: a refrain without words, and between them somebody calls. */
export function menuFestival(tape: Tape) {
  arrange(tape, 'abcdefcdghcdefij', [0.35, 1.3], (letter, start, beat) => {
    const [tones, call = ''] = FESTIVAL[letter]!;
    const seed = letter.charCodeAt(0);
    const random = dice(seed);
    const loose = () => random() * 0.012;
    const [bass, ...chord] = tones.split(' ').map(pitch);
    lay(tape, guitar(tape.rate, bass!, seed), start, 0.34);
    lay(tape, guitar(tape.rate, bass! * 1.5, seed), start + 2.5 * beat, 0.2);
    for (const tone of chord.slice(0, 3)) lay(tape, pad(tape.rate, tone, 4 * beat, 0.9), start, 0.045);
    PICKING[seed % 2]!.forEach((string, eighth) => {
      const at = start + (eighth * beat) / 2 + (eighth % 2 ? 0.018 : 0) + loose();
      if (string >= 0)
        lay(tape, guitar(tape.rate, chord[string] ?? chord[3]!, eighth + seed), at, 0.13 + 0.05 * random());
      lay(tape, shaker(tape.rate, seed * 8 + eighth), at, eighth % 2 ? 0.03 : 0.016);
    });
    lay(tape, handDrum(tape.rate, 73, 3), start + loose(), 0.1);
    lay(tape, handDrum(tape.rate, 98, 5), start + 1.5 * beat + loose(), 0.055);
    lay(tape, handDrum(tape.rate, 82, 7), start + 3 * beat + loose(), 0.07);
    call.split(' ').forEach((note, eighth) => {
      if (/^[A-G]/.test(note))
        lay(tape, kalimba(tape.rate, pitch(note)), start + (eighth * beat) / 2 + loose(), 0.12);
    });
  });
}

/** One chord for two bars: bass, held tones, then the tones that may fall into the silence. */
const REFLECTION: Record<string, [bass: string, held: string, falling: string]> = {
  a: ['F2', 'C4 E4 A4', 'C5 E5 G5 A4'],
  b: ['C3', 'G3 E4 B4', 'G4 B4 D5 E5'],
  c: ['D3', 'A3 C4 F4', 'E5 A4 C5 D5'],
  d: ['A2', 'G3 C4 E4', 'E5 C5 G4 A4'],
  e: ['F2', 'A3 C4 G4', 'G4 C5 A4 E5'],
  f: ['G2', 'B3 D4 E4', 'D5 B4 G4 E5'],
};

/** How long a chord takes to rise before its bass sounds. */
const DAWN = 1.3;

/** Time to think: slow chords and a few single notes, no beat to count and no tune to wait for. */
export function gameReflection(tape: Tape) {
  arrange(tape, 'abcdefcd', [0.5, 2.4], (letter, dawn, beat) => {
    const [bass, held, falling] = REFLECTION[letter]!;
    const seed = letter.charCodeAt(0);
    const random = dice(seed);
    const start = dawn + DAWN;
    const drops = falling.split(' ').map(pitch);
    lay(tape, pad(tape.rate, pitch(bass), 8 * beat, 2 * DAWN), dawn, 0.13);
    for (const note of held.split(' '))
      lay(tape, pad(tape.rate, pitch(note), 8 * beat, 2 * DAWN), dawn, 0.075);
    lay(tape, guitar(tape.rate, pitch(bass), seed), start + 0.02, 0.16);
    [0.5, 2.5, 5].forEach((place, turn) => {
      const at = start + (place + (random() < 0.4 ? 0.5 : 0)) * beat + random() * 0.03;
      lay(tape, vibes(tape.rate, drops[turn]!), at, 0.1 + 0.035 * random());
      if (turn === 1) lay(tape, kalimba(tape.rate, drops[3]!), at + 1.5 * beat, 0.055);
    });
  });
}
