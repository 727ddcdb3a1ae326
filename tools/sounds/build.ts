import { createHash } from 'node:crypto';
import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import { gameReflection, menuFestival } from './ambiences';
import { EFFECTS } from './effects';
import { blankTape, type Tape } from './tape';
import { level, wavFile } from './wav';

const SOURCES = fileURLToPath(new URL('.', import.meta.url));
const ASSETS = fileURLToPath(new URL('../../public/assets/', import.meta.url));
const STAMP = `${ASSETS}audio-data/stamp`;

/** Name, frames, frames a second, and how loud its loudest moment is (dB below full scale). */
type Sound = [name: string, frames: number, rate: number, loudness: number];

const SHEET: Sound[] = [
  ['tap', 2640, 24000, -20],
  ['card-play', 12800, 32000, -19],
  ['card-draw', 12800, 32000, -22],
  ['shuffle', 36000, 24000, -21],
  ['attack', 24000, 24000, -15],
  ['penalty', 28800, 24000, -16],
  ['stopped', 20400, 24000, -16],
  ['jack-command', 26400, 24000, -16],
  ['defense', 27200, 32000, -17],
  ['turn', 19200, 24000, -18],
  ['victory', 81600, 24000, -13],
  ['round', 31200, 24000, -17],
  ['tinka', 20400, 24000, -15],
  ['zobra', 43200, 24000, -12.5],
  ['defeat', 52800, 24000, -17],
  ['card-slide', 12800, 32000, -23],
  ['attack-seven', 27200, 32000, -16],
  ['attack-joker', 27200, 32000, -16],
  ['ace', 20400, 24000, -16],
  ['transfer', 27200, 32000, -17],
  ['redirect', 27200, 32000, -17],
  ['bank-empty', 18000, 24000, -18],
  ['bank-refill', 26401, 24000, -19],
  ['message', 13201, 24000, -18],
  ['counterattack', 27200, 32000, -15],
  ['double-zobra', 38400, 32000, -14],
  ['menu-festival', 1137778, 32000, -21.7],
  ['game-reflection', 1616842, 32000, -24],
];

/** How far apart the values of a sound lie: far below what one hears in a quiet room, and it travels as half as much. */
const EFFECT_STEP = 32;
/** The loops are by far the largest sounds. The table's music, which has more silence in it, gets the finer steps. */
const AMBIENCES: Record<string, [play: (tape: Tape) => void, step: number]> = {
  'menu-festival': [menuFestival, 128],
  'game-reflection': [gameReflection, 96],
};

function synthesise([name, frames, rate, loudness]: Sound) {
  const ambience = AMBIENCES[name];
  const tape = blankTape(rate, frames, !!ambience);
  const [play, step] = ambience ?? [EFFECTS[name]!, EFFECT_STEP];
  play(tape);
  level(tape, loudness);
  return wavFile(tape, ambience ? 2 : 1, step);
}

async function sourceDigest() {
  const hash = createHash('sha256');
  for (const file of (await readdir(SOURCES)).sort())
    if (!file.endsWith('.test.ts')) hash.update(file).update(await readFile(SOURCES + file));
  return hash.digest('hex');
}

/** Makes the sound files and the modules that carry them, unless those at hand come from these sources. */
export async function buildSounds(): Promise<void> {
  const stamp = await sourceDigest();
  if ((await readFile(STAMP, 'utf8').catch(() => '')) === stamp) return;
  for (const folder of ['audio', 'audio-data']) await mkdir(ASSETS + folder, { recursive: true });
  const assets = [];
  for (const sound of SHEET) {
    const [name] = sound;
    const wav = synthesise(sound);
    const facts = {
      sourceFile: `assets/audio/${name}.wav`,
      byteLength: wav.length,
      sha256: createHash('sha256').update(wav).digest('hex'),
    };
    const module = `assets/audio-data/${name}.js`;
    const constants = Object.entries({ format: 1, ...facts, base64: wav.toString('base64') });
    const text = constants
      .map(([key, value]) => `export const ${key} = ${JSON.stringify(value)};\n`)
      .join('');
    await writeFile(`${ASSETS}audio/${name}.wav`, wav);
    await writeFile(`${ASSETS}audio-data/${name}.js`, text);
    assets.push({ name, module, ...facts });
  }
  const manifest = {
    format: 1,
    encoding: 'base64',
    purpose: 'Public Web Audio asset packaging, not encryption or copy protection',
    assets,
  };
  await writeFile(`${ASSETS}audio-data/manifest.json`, `${JSON.stringify(manifest, null, 2)}\n`);
  await writeFile(STAMP, stamp);
}

if (process.argv[1] === fileURLToPath(import.meta.url)) await buildSounds();
