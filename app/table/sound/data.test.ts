/*
 * Tests loadAudioData on freshly built sound modules: intact ones must give WAV bytes, damaged
 * ones the error of the check that catches them. The modules are imported from disk through a
 * loader passed in place of the default one. Each damaged case changes a few fields of the valid
 * 'tap' module, so nothing else can cause the refusal.
 */
import { fileURLToPath } from 'node:url';
import { beforeAll, expect, test } from 'vitest';
import { buildSounds } from '../../../tools/sounds/build';
import { AUDIO_NAMES, type AudioName, loadAudioData, type SoundModule } from './data';

const folder = new URL('../../../public/assets/audio-data/', import.meta.url);
const shipped = (name: AudioName): Promise<SoundModule> =>
  import(/* @vite-ignore */ fileURLToPath(new URL(`${name}.js`, folder)));

beforeAll(buildSounds, 60_000);

test('every shipped sound arrives whole, as 16-bit WAV', async () => {
  for (const name of AUDIO_NAMES) {
    const view = new DataView(await loadAudioData(name, shipped));
    // With a 44-byte WAV header, byte 40 holds the size of the data and byte 34 the bits per
    // sample, both little-endian. The name stands in the comparison so that a failure tells which
    // sound it was.
    expect([name, view.getUint32(40, true), view.getUint16(34, true)]).toEqual([
      name,
      view.byteLength - 44,
      16,
    ]);
  }
});

const invalid = 'Données audio invalides';
const incomplete = 'Données audio incomplètes';

// Each row must get past the earlier checks. For 43 bytes, ceil(43 / 3) * 4 = 60 characters is the
// right length, so only the minimum size refuses it. Turning the padding into letters keeps the
// text's length, so the surplus shows up only in decoding.
test.each<[string, (sound: SoundModule) => Partial<SoundModule>, string]>([
  ['another file', () => ({ sourceFile: 'assets/audio/turn.wav' }), invalid],
  ['a later format', () => ({ format: 2 }), invalid],
  ['a digest in capitals', ({ sha256 }) => ({ sha256: sha256.toUpperCase() }), invalid],
  ['less than a WAV header', () => ({ byteLength: 43, base64: 'A'.repeat(60) }), invalid],
  ['more than the largest sound', () => ({ byteLength: 20_000_001 }), invalid],
  ['a text cut short', ({ base64 }) => ({ base64: base64.slice(1) }), invalid],
  ['bytes beyond the end', ({ base64 }) => ({ base64: base64.replaceAll('=', 'A') }), incomplete],
  ['a changed byte', ({ base64 }) => ({ base64: `UkLG${base64.slice(4)}` }), 'Empreinte audio invalide'],
])('refuses %s', async (_, damage, message) => {
  const sound = await shipped('tap');
  await expect(loadAudioData('tap', async () => ({ ...sound, ...damage(sound) }))).rejects.toThrow(message);
});

test('asks for no module outside the list', async () => {
  // Had the loader been called, the error would read 'loaded'; the expected message proves that
  // the name is checked first.
  const load = () => Promise.reject(new Error('loaded'));
  await expect(loadAudioData('lounge' as AudioName, load)).rejects.toThrow('Audio inconnu');
});
