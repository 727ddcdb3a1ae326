import { guitar, handDrum, kalimba, pad, shaker, vibes } from './instruments';
import { addRoom, dice, lay, pitch, type Tape } from './tape';

const BEATS = 64;

const clock = (tape: Tape) => tape.channels[0]!.length / tape.rate / BEATS;

/** Bass, then the notes that the guitar picks from low to high. One entry a bar of four beats. */
const FESTIVAL_BARS = [
  'C3 G3 C4 E4 G4',
  'A2 A3 C4 E4 A4',
  'F2 A3 C4 F4 A4',
  'G2 G3 B3 D4 G4',
  'C3 G3 C4 E4 G4',
  'A2 A3 C4 E4 A4',
  'D3 A3 D4 F4 A4',
  'G2 G3 B3 D4 F4',
  'F2 A3 C4 F4 A4',
  'G2 G3 B3 D4 G4',
  'E3 G3 B3 E4 G4',
  'A2 A3 C4 E4 A4',
  'F2 A3 C4 F4 A4',
  'G2 G3 B3 D4 G4',
  'C3 G3 C4 E4 G4',
  'C3 G3 C4 D4 G4',
];

/** Short calls of the thumb piano with long rests between them: bar, then eighths of that bar. */
const FESTIVAL_CALLS: Record<number, string> = {
  0: '- - G5 - E5 - G5 -',
  1: 'A5 - - - - - - -',
  4: '- - E5 - G5 - C6 -',
  5: 'A5 - G5 - - - - -',
  7: '- - - - D5 - - -',
  8: '- - C5 - F5 - A5 -',
  9: 'G5 - - - D5 - - -',
  12: '- - A5 - G5 - F5 -',
  13: 'D5 - - - G5 - - -',
  14: 'E5 - - - - - - -',
};

/** Which of the picked notes sounds on each eighth; the second pattern answers the first. */
const PICKING = [
  [0, -1, 2, 3, -1, 4, 3, 1],
  [0, -1, 3, 2, 4, -1, 2, 3],
];

/** A small feast across the yard, heard from the warm room. */
export function menuFestival(tape: Tape) {
  const beat = clock(tape);
  const random = dice(108);
  const loose = () => (random() - 0.5) * 0.012;
  FESTIVAL_BARS.forEach((bar, index) => {
    const start = index * 4 * beat;
    const [bass, ...chord] = bar.split(' ').map(pitch);
    lay(tape, guitar(tape.rate, bass!, index), start, 0.34);
    lay(tape, guitar(tape.rate, bass! * 1.5, index), start + 2.5 * beat, 0.2);
    for (const tone of chord.slice(0, 3)) lay(tape, pad(tape.rate, tone, 4 * beat, 1.2), start - 0.6, 0.045);
    PICKING[index % 2]!.forEach((string, eighth) => {
      const at = start + (eighth * beat) / 2 + (eighth % 2 ? 0.018 : 0) + loose();
      if (string >= 0)
        lay(
          tape,
          guitar(tape.rate, chord[string] ?? chord[3]!, eighth + index),
          at,
          0.13 + 0.05 * random(),
          0.35,
        );
      lay(tape, shaker(tape.rate, index * 8 + eighth), at, eighth % 2 ? 0.03 : 0.016, -0.4);
    });
    lay(tape, handDrum(tape.rate, 73, 3), start + loose(), 0.1, -0.1);
    lay(tape, handDrum(tape.rate, 98, 5), start + 1.5 * beat + loose(), 0.055, -0.2);
    lay(tape, handDrum(tape.rate, 82, 7), start + 3 * beat + loose(), 0.07, -0.1);
    FESTIVAL_CALLS[index]?.split(' ').forEach((note, eighth) => {
      if (note !== '-')
        lay(tape, kalimba(tape.rate, pitch(note)), start + (eighth * beat) / 2 + loose(), 0.12, -0.3);
    });
  });
  addRoom(tape, 0.35, 1.3);
}

/** One chord for two bars: bass, held tones, then the tones that may fall into the silence. */
const REFLECTION_CHORDS = [
  ['F2', 'C4 E4 A4', 'C5 E5 G5 A4'],
  ['C3', 'G3 E4 B4', 'G4 B4 D5 E5'],
  ['D3', 'A3 C4 F4', 'E5 A4 C5 D5'],
  ['A2', 'G3 C4 E4', 'E5 C5 G4 A4'],
  ['F2', 'A3 C4 G4', 'G4 C5 A4 E5'],
  ['G2', 'B3 D4 E4', 'D5 B4 G4 E5'],
  ['E3', 'G3 B3 D4', 'B4 D5 G4 E5'],
  ['A2', 'G3 C4 E4', 'C5 E5 A4 G4'],
] as const;

/** Time to think: slow chords and a few single notes, no beat to count and no tune to wait for. */
export function gameReflection(tape: Tape) {
  const beat = clock(tape);
  const random = dice(76);
  REFLECTION_CHORDS.forEach(([bass, held, falling], index) => {
    const start = index * 8 * beat;
    const drops = falling.split(' ').map(pitch);
    lay(tape, pad(tape.rate, pitch(bass), 8 * beat, 2.6), start - 1.3, 0.13);
    held.split(' ').forEach((note, voice) => {
      lay(tape, pad(tape.rate, pitch(note), 8 * beat, 2.6), start - 1.3, 0.075, (voice - 1) * 0.6);
    });
    lay(tape, guitar(tape.rate, pitch(bass), index), start + 0.02, 0.16, 0.1);
    [0.5, 2.5, 5].forEach((place, turn) => {
      const at = start + (place + (random() < 0.4 ? 0.5 : 0)) * beat + random() * 0.03;
      const side = random() - 0.5;
      lay(tape, vibes(tape.rate, drops[turn]!), at, 0.1 + 0.035 * random(), side);
      if (turn === 1) lay(tape, kalimba(tape.rate, drops[3]!), at + 1.5 * beat, 0.055, -side);
    });
  });
  addRoom(tape, 0.5, 2.4);
}
