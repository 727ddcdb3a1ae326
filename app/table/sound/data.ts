/**
 * Names the sounds and turns a sound's script module into checked WAV bytes. loadAudioData checks
 * the name, imports the module, tests its fields, decodes the base64 text in blocks and compares
 * the digest, and it rejects at the first step that fails. The list serves both as the type and as
 * the check at run time. wavAddress gives the plain WAV instead, for players that work without an
 * audio graph.
 */
export const AUDIO_NAMES = [
  'tap',
  'card-play',
  'card-draw',
  'shuffle',
  'attack',
  'penalty',
  'stopped',
  'jack-command',
  'defense',
  'turn',
  'victory',
  'round',
  'tinka',
  'zobra',
  'defeat',
  'card-slide',
  'attack-seven',
  'attack-joker',
  'ace',
  'transfer',
  'redirect',
  'bank-empty',
  'bank-refill',
  'message',
  'counterattack',
  'double-zobra',
  'menu-festival',
  'game-reflection',
] as const;

export type AudioName = (typeof AUDIO_NAMES)[number];

/**
 * byteLength is the size after decoding, not the length of the base64 text.
 */
export interface SoundModule {
  format: number;
  sourceFile: string;
  byteLength: number;
  sha256: string;
  base64: string;
}

/** A multiple of four, so that each block decodes by itself. */
const BLOCK = 65_536;
/**
 * Four blocks are 262,144 characters, or 196,608 bytes, decoded before the page gets its turn.
 */
const BLOCKS_AT_A_STRETCH = 4;
const SMALLEST_WAV = 44;
const LARGEST_WAV = 20_000_000;

// The built scripts stand one folder below the page, wherever the page is; in development the server's root
// is the page's own folder.
const root = new URL(import.meta.env.DEV ? '/' : '../', import.meta.url);

export const wavAddress = (name: AudioName) => new URL(`assets/audio/${name}.wav`, root).href;

/**
 * The address is known only at run time, so the bundler is told to leave this import alone.
 */
const importModule = (name: AudioName): Promise<SoundModule> =>
  import(/* @vite-ignore */ new URL(`assets/audio-data/${name}.js`, root).href);

/**
 * The module comes from outside the type checker's reach, so the types are tested too. The text's
 * length fixes the size only to within three bytes: 43, 44 and 45 bytes all take 60 characters.
 * That is why decode counts again.
 */
function isValid(sound: SoundModule, name: AudioName) {
  const { format, sourceFile, byteLength, sha256, base64 } = sound;
  return (
    format === 1 &&
    sourceFile === `assets/audio/${name}.wav` &&
    Number.isInteger(byteLength) &&
    byteLength >= SMALLEST_WAV &&
    byteLength <= LARGEST_WAV &&
    typeof base64 === 'string' &&
    base64.length === Math.ceil(byteLength / 3) * 4 &&
    typeof sha256 === 'string' &&
    /^[0-9a-f]{64}$/.test(sha256)
  );
}

async function decode(base64: string, byteLength: number) {
  // isValid has already limited this size, so a wrong number can't ask for a huge array.
  const bytes = new Uint8Array(byteLength);
  let length = 0;
  for (let start = 0, block = 1; start < base64.length; start += BLOCK, block++) {
    const piece = atob(base64.slice(start, start + BLOCK));
    // Bytes beyond the promised end are not written, but they are still counted below, so that a
    // text that is too long fails as well as one that is too short.
    for (let i = 0; i < piece.length && length + i < byteLength; i++) bytes[length + i] = piece.charCodeAt(i);
    length += piece.length;
    const goesOn = start + BLOCK < base64.length;
    // A timer, unlike a settled promise, lets the page draw and answer in between. After the last
    // block there is nothing to wait for.
    if (goesOn && block % BLOCKS_AT_A_STRETCH === 0) await new Promise((resolve) => setTimeout(resolve, 0));
  }
  if (length !== byteLength) throw new Error('Données audio incomplètes');
  return bytes;
}

async function digest(bytes: Uint8Array<ArrayBuffer>) {
  const hash = new Uint8Array(await crypto.subtle.digest('SHA-256', bytes));
  // The byte 10 must become '0a'; without the padding the text could be shorter than 64 characters
  // and would never match.
  return Array.from(hash, (byte) => byte.toString(16).padStart(2, '0')).join('');
}

/** The WAV bytes of a sound, complete and unchanged, or an error. */
export async function loadAudioData(name: AudioName, load = importModule): Promise<ArrayBuffer> {
  // The type doesn't hold at run time, and the name is about to become part of an address.
  if (!AUDIO_NAMES.includes(name)) throw new Error('Audio inconnu');
  const sound = await load(name);
  if (!isValid(sound, name)) throw new Error('Données audio invalides');
  const bytes = await decode(sound.base64, sound.byteLength);
  // Pages served without encryption have no digests.
  if (globalThis.crypto?.subtle && (await digest(bytes)) !== sound.sha256)
    throw new Error('Empreinte audio invalide');
  return bytes.buffer;
}
